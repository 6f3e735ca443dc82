/** The lyric's glyphs or words along a guide: down a staircase, in a zigzag, over an arc, round a spiral. */
import type { BBox, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, DEG, E, fmtTime, lerp, padNumber, wordSpaced } from '../../core'
import {
  altCopy,
  arrivalOf,
  box,
  caption,
  charUnits,
  fitted,
  flat,
  furniture,
  isPort,
  lineNo,
  nonLatinReading,
  part,
  pointAt,
  presence,
  ramp,
  ray,
  remaining,
  type Segment,
  shortSide,
  smallSize,
  splitK,
  strip,
  styleFont,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { turnInColumn } from './kit'

/** The `buildUp` of characters that come one after another, spaces keeping their turn. */
const lastCharacterStands = (env: DrawEnv, text: string): number => arrivalOf(env, [...text].length - 1)

const STEP_WAIT = 2 // staggers from step to step

const stepsOf = (text: string, n: number, tall: boolean): string[] => {
  if (wordSpaced(text)) return splitK(text, tall ? 6 : 4)
  if (n <= (tall ? 9 : 6)) return charUnits(text)
  return splitK(text, tall ? Math.min(6, Math.ceil(n / 2.6)) : n <= 10 ? 3 : 4)
}

/** The steps in measures of their own, which `toX`, `toY` and the factor `k` turn into the frame's. */
const stairOf = (
  env: DrawEnv<{ units: string[]; dir: string; flip: boolean; shrink: number; font: FontKey }>,
) => {
  const { W, H, cut } = env
  const { units, dir, flip, shrink, font } = cut.params
  const texts = units.length ? units : [strip(cut.text)]
  const n = texts.length
  const tall = isPort(env)
  const up = dir === 'up' && !tall
  // The last step has half the first one's size, at least.
  const ratio = n > 1 ? Math.max(shrink, 0.5 ** (1 / (n - 1))) : 1
  const run = up ? 1 : tall ? 0.5 : 0.92 // of its width that a step stands out from the next

  // Laid out from the first step's left end at 100 px, then fitted into the frame.
  let pen = { x: 0, y: 0 }
  const steps = texts.map((text, i) => {
    const size = 100 * ratio ** i
    const w = widthOf({ text, font, size, track: 0.02 })
    const step = { text, size, w, ...pen }
    const rise = (1.05 * (size + ratio * size)) / 2
    pen = { x: pen.x + run * w + 0.14 * size, y: up ? pen.y - rise : pen.y + rise }
    return step
  })
  const right = Math.max(...steps.map(({ x, w }) => x + w))
  const top = Math.min(...steps.map(({ y, size }) => y - size / 2))
  const bottom = Math.max(...steps.map(({ y, size }) => y + 0.62 * size))
  const k = Math.min((0.86 * W) / right, (0.78 * H) / (bottom - top), (0.3 * shortSide(env)) / 100)
  const toX = (x: number) => {
    const place = W / 2 + (x - right / 2) * k
    return flip ? W - place : place
  }
  const toY = (y: number) => H / 2 + (y - (top + bottom) / 2) * k
  return { steps, k, right, top, bottom, toX, toY }
}

type Stair = ReturnType<typeof stairOf>

const TREAD = 0.58 // below a step's middle, × its size

/** One line runs under each step and on to the next. */
const drawTreads = (env: DrawEnv, { steps, k, toX, toY }: Stair, drawn: number) => {
  const path = steps.flatMap(({ x, y, size, w }, i): Point[] => {
    const level = toY(y + TREAD * size)
    const next = steps[i + 1]
    const end = next ? next.x - 0.07 * size : x + w + 0.14 * size
    return [
      [toX(i ? x - 0.07 * steps[i - 1].size : -0.14 * size), level],
      [toX(end), level],
    ]
  })
  furniture(env).stroke(part(path, 0, drawn), env.sc.accent, Math.max(2, 2.2 * k))
}

/** Each step's number appears under its tread as the line comes by. */
const numberSteps = (env: DrawEnv, { steps, toX, toY }: Stair, drawn: number, fromRight: boolean) => {
  const small = 0.85 * smallSize(env)
  const brush = furniture(env, { size: small, track: 0, align: fromRight ? 'right' : 'left' })
  for (const [i, { x, y, size }] of steps.entries()) {
    const alpha = clamp(1.5 * (drawn * steps.length - i))
    brush.label(padNumber(i + 1), toX(x), toY(y + TREAD * size) + 1.1 * small, { alpha })
  }
}

/**
 * Glyphs or words go down the frame in steps, or up, each smaller than the one before, over a line that
 * climbs along.
 */
export const staircase = layout({
  name: '階段',
  tags: ['graphic', 'pop', 'editorial'],
  fits: (n) => n >= 2 && n <= 18,

  plan(rng, input, style) {
    const tall = isPort(input)
    return {
      units: stepsOf(input.text, input.n, tall),
      dir: tall ? 'down' : rng.pick(['down', 'down', 'up']),
      flip: !tall && rng.chance(0.22), // from the right
      shrink: rng.range(0.82, 0.9), // from step to step
      font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
      tread: rng.pick(['line', 'line', 'none']),
      nums: rng.chance(0.55),
    }
  },

  buildUp: (env) => arrivalOf(env, STEP_WAIT * Math.max(0, env.cut.params.units.length - 1)),

  render(env) {
    const { W, cut, sc, lt } = env
    const { flip, font, tread, nums } = cut.params
    const stair = stairOf(env)
    const { steps, k, right, top, bottom, toX, toY } = stair
    const drawn = E.inOutCubic(ramp(lt, 0, Math.max(0.5, 1.6 * cut.inDur))) * remaining(env)
    if (env.pass === 'main' && drawn > 0) {
      if (tread !== 'none') drawTreads(env, stair, drawn)
      if (nums) numberSteps(env, stair, drawn, flip)
    }
    const boxes = steps.map(({ text, size, w, x, y }, i) => {
      const left = toX(flip ? x + w : x)
      const set = { font, size: size * k, track: 0.02, align: 'left', color: sc.fg } as const
      return mainDraw(env, { text, ...set, x: left, y: toY(y), mi: STEP_WAIT * i })
    })
    const half = (right * k) / 2
    return boxes.reduce(unionBB, null) ?? box(W / 2 - half, toY(top), W / 2 + half, toY(bottom))
  },
})

const RAILS = { over: [-1], under: [1], both: [1, -1] }

/**
 * The glyphs swing from side to side of a middle line, between rails that do the same out to the frame's
 * edges.
 */
export const zigzag = layout({
  name: 'ジグザグ',
  tags: ['pop', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 3 && n <= 16,

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    orient: isPort(input) && input.n > 5 ? 'v' : 'h',
    amp: rng.range(0.24, 0.34), // × size
    phase: rng.pick([1, -1]),
    rails: rng.pick(['under', 'both', 'under', 'over']),
    tilt: rng.chance(0.35),
  }),

  buildUp: (env) => lastCharacterStands(env, flat(env.cut.text)),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, orient, amp, phase, rails, tilt } = cut.params
    const vertical = orient === 'v'
    const glyphs = [...flat(cut.text)]
    const n = glyphs.length
    const [length, across] = vertical ? [H, W] : [W, H]
    const size = Math.min(((vertical ? 0.78 : 0.8) * length) / 1.08 / n, 0.2 * shortSide(env))
    const pitch = 1.08 * size

    /** Place i along the zigzag, also before the lyric and behind it; `off` moves it across. */
    const place = (i: number, off = 0): Point => {
      const u = length / 2 + (i - (n - 1) / 2) * pitch
      const v = across / 2 + (i % 2 ? phase : -phase) * amp * size + off
      return vertical ? [v, u] : [u, v]
    }

    const drawn = E.inOutCubic(ramp(lt, 0, Math.max(0.45, 1.5 * cut.inDur))) * remaining(env)
    if (env.pass === 'main' && drawn > 0) {
      const brush = furniture(env)
      const reach = (0.46 * length) / pitch // places from the middle to the margin
      const first = Math.ceil((n - 1) / 2 - reach)
      const width = Math.max(2, 0.03 * size)
      for (const [j, side] of RAILS[rails].entries()) {
        const off = side * size * (0.52 + 0.9 * amp)
        const rail = Array.from({ length: n - 2 * first }, (_, i) => place(first + i, off))
        const ends = [rail[0], ...(drawn > 0.98 ? [rail[Math.floor(drawn * (rail.length - 1))]] : [])]
        const colour = j ? sc.sub : sc.accent
        brush.stroke(part(rail, 0, drawn), colour, width)
        const dots = ends.map(([x, y]) => [x, y, 2.2 * width] as const)
        brush.dots(dots, colour)
      }
    }

    const boxes = glyphs.map((text, i) => {
      if (text === ' ') return null
      const [x, y] = place(i)
      const lean = tilt ? (i % 2 ? 6 : -6) * phase : 0
      const rot = vertical ? turnInColumn(text) - lean : lean
      return mainDraw(env, { text, font, size, x, y, rot, color: sc.fg, mi: i })
    })
    const [u, v] = [(n * pitch) / 2, (amp + 0.5) * size]
    const [halfW, halfH] = vertical ? [v, u] : [u, v]
    return boxes.reduce(unionBB, null) ?? box(W / 2 - halfW, H / 2 - halfH, W / 2 + halfW, H / 2 + halfH)
  },
})

/** The arc for n glyphs: `span` degrees of a circle of radius R about (x, y). Guides are `width` thick. */
const arcOf = (env: DrawEnv<{ span: number }>, n: number) => {
  const { W, H, cut } = env
  const span = Math.min(cut.params.span, Math.max(50, 30 * n))
  const hollow = span >= 140 // room for the caption inside
  const em = ((span / n) * DEG) / 1.1 // a glyph's size, × radius
  const chord = 2 * Math.sin(Math.min(span / 2, 90) * DEG) // × radius
  const foot = Math.cos((span / 2) * DEG) // how high above the middle the arc ends, × radius
  const R = Math.min(
    (0.86 * W) / (chord + em),
    (0.66 * H) / (1 - foot + 1.3 * em + (hollow ? 0 : 0.18)),
    (0.21 * shortSide(env)) / em,
  )
  const size = R * em
  const small = smallSize(env)
  const end = 0.55 * size - R * foot // of the arc, below the circle's middle
  const captionY = hollow ? Math.max(0, -R * foot - 0.1 * R) : end + 1.6 * small
  const x = W / 2
  const y = H / 2 - (Math.max(end, captionY + 2.2 * small) - (R + 0.8 * size)) / 2
  const width = Math.max(1.2, 0.018 * size)
  return { n, x, y, R, span, size, chord, end, hollow, captionY, width }
}

type Rainbow = ReturnType<typeof arcOf>

/** Two lines along the arc, or one with ticks between the glyphs, open from its top between two dots. */
const drawArcGuides = (env: DrawEnv, { n, x, y, R, span, size, width }: Rainbow, guide: string) => {
  const { sc, lt } = env
  const open = E.inOutCubic(ramp(lt, 0, 0.7)) * remaining(env)
  if (open <= 0) return
  const brush = furniture(env)
  const half = (span / 2 + 3) * open
  const [inner, outer] = [R - 0.72 * size, R + 0.74 * size]
  const ring = (radius: number, alpha: number) =>
    brush.arcs([[x, y, radius, -90 - half, -90 + half]], sc.sub, width, alpha)
  if (guide === 'double') {
    ring(outer, 0.9)
    ring(inner, 0.6)
  } else {
    ring(inner, 0.8)
    const ticks: Segment[] = []
    for (let i = 0; i <= n; i++) {
      const angle = ((i - n / 2) * span) / n
      const length = (i % 2 ? 0.12 : 0.22) * size
      if (Math.abs(angle) <= half + 0.01) ticks.push(ray(x, y, angle - 90, inner, inner - length))
    }
    brush.segs(ticks, sc.sub, width, 0.8)
  }
  const ends = [-half, half].map((angle) => [...pointAt(x, y, angle - 90, outer), 0.05 * size] as const)
  brush.dots(ends, sc.accent)
}

/** A caption under the arc, or inside it, over a short rule. */
const drawArcCaption = (env: DrawEnv, arc: Rainbow, under: 'copy' | 'romaji' | 'no') => {
  const { W, cut, sc, st, lt } = env
  const { x, y, R, size, hollow, captionY, width } = arc
  const alpha = E.outCubic(ramp(lt, 0.25, 0.4)) * remaining(env)
  if (alpha <= 0.01) return
  const small = smallSize(env)
  const copy = {
    copy: altCopy(cut) ?? `No.${lineNo(cut)}`,
    romaji: nonLatinReading(cut.text) ?? altCopy(cut) ?? `No.${lineNo(cut)}`,
    no: `No.${lineNo(cut)}  —  ${fmtTime(cut.start)}`,
  }[under]
  const most = hollow ? 1.6 * (R - size) : 0.7 * W
  const print = { text: copy, font: styleFont(st, 'body'), track: 0.12, color: sc.sub, alpha }
  const set = fitted(print, most, 2 * small, 1.15 * small)
  caption(env, { ...set, x, y: y + captionY })
  const half = (Math.min(0.5 * most, 1.4 * size) * alpha) / 2
  const ruleY = y + captionY + 1.1 * set.size
  furniture(env).segs([[x - half, ruleY, x + half, ruleY]], sc.accent, Math.max(2, 1.4 * width), alpha)
}

/**
 * The glyphs stand on an arc like a rainbow, between guides that open from its top; a caption hangs under it.
 */
export const arcTop = layout({
  name: '虹の弧',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 3 && n <= 16,

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'display'])),
    span: isPort(input) ? rng.range(150, 190) : rng.range(105, 145), // degrees, at most
    guide: rng.pick(['double', 'ticks', 'double']),
    under: rng.pick(['copy', 'romaji', 'no']),
  }),

  buildUp: (env) => lastCharacterStands(env, env.cut.text.trim()),

  render(env) {
    const { cut, sc } = env
    const { font, guide, under } = cut.params
    const glyphs = [...cut.text.trim()]
    const n = Math.max(1, glyphs.length)
    const arc = arcOf(env, n)
    const { x, y, R, span, size, chord, end } = arc
    if (env.pass === 'main') {
      drawArcGuides(env, arc, guide)
      drawArcCaption(env, arc, under)
    }

    const boxes = glyphs.map((text, i) => {
      if (!text.trim()) return null
      const rot = ((i - (n - 1) / 2) * span) / n
      const [gx, gy] = pointAt(x, y, rot - 90, R)
      return mainDraw(env, { text, font, size, x: gx, y: gy, rot, color: sc.fg, mi: i })
    })
    const half = (R * chord + size) / 2
    return boxes.reduce(unionBB, null) ?? box(x - half, y - R - size / 2, x + half, y + end)
  },
})

/**
 * The glyphs wind inward on a spiral that slowly turns. A short lyric goes on in repeats that grow fainter.
 */
export const spiral = layout({
  name: '螺旋',
  tags: ['emotional', 'graphic', 'calm'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 16,

  plan: (rng, { n }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    dir: rng.pick([1, -1]), // clockwise from the top, or the other way round from the bottom
    speed: rng.range(4, 9), // degrees a second
    guide: rng.chance(0.7),
    fill: n <= 7 ? 'repeat' : n <= 11 ? rng.pick(['repeat', 'single']) : 'single',
  }),

  buildUp: (env) => lastCharacterStands(env, flat(env.cut.text)),

  render(env) {
    const { W, H, cut, sc, lt, ltb } = env
    const { font, dir, speed, guide, fill } = cut.params
    const lyric = [...flat(cut.text)]
    const n = lyric.length
    if (!n) return null
    const short = shortSide(env)
    const repeats = fill === 'single' || n >= 40 ? 0 : Math.max(1, Math.ceil(20 / (n + 1)) - 1)
    const glyphs = [
      ...lyric,
      ...Array<string[]>(repeats)
        .fill(['・', ...lyric])
        .flat(),
    ]
    const count = glyphs.length

    const narrows = fill === 'single' ? 0.58 : 0.8 // by so much of the radius, all the way in
    const em = Math.min(0.42, 0.92 * Math.sqrt((5.82 * narrows) / count)) // a glyph's size, × its radius
    const step = (1.08 * em) / DEG // degrees from glyph to glyph
    const outer = (0.45 * short) / (1 + 0.55 * em)
    const radius = (i: number) => outer * (1 - (narrows * i) / count)
    // The middle of the lyric stands upright, and so reads from the left either way.
    const start = -dir * (90 + Math.min(((n - 1) * step) / 2, 70))

    const rest = glyphs
      .map((_, i) => {
        const [x, y] = pointAt(0, 0, start + dir * i * step, radius(i))
        const half = (em * radius(i)) / 2
        return box(x - half, y - half, x + half, y + half)
      })
      .reduce<BBox | null>(unionBB, null)!
    const [x, y] = [W / 2 - rest.cx, H / 2 - rest.cy]
    const turned = start + (ltb / env.pace - cut.dur / 2) * speed * dir

    if (env.pass === 'main') {
      const brush = furniture(env)
      if (guide) {
        const line = Array.from({ length: 101 }, (_, k) => {
          const i = (k / 100) * (count - 0.5)
          return pointAt(x, y, turned + dir * i * step, radius(i) * (1 + 0.62 * em))
        })
        const drawn = part(line, 0, presence(env, E.inOutCubic, 0.9))
        brush.stroke(drawn, sc.sub, Math.max(1.2, 0.0016 * short), 0.55)
      }
      const dot = E.outBack(ramp(lt, 0, 0.35), 2) * remaining(env)
      brush.dots([[x, y, 0.008 * short * dot]], sc.accent)
    }

    const boxes = glyphs.map((text, i) => {
      if (text === ' ') return null
      const angle = turned + dir * i * step
      const [gx, gy] = pointAt(x, y, angle, radius(i))
      const glyph = { text, font, size: em * radius(i), x: gx, y: gy, rot: angle + 90 * dir }
      if (i < n) return mainDraw(env, { ...glyph, color: sc.fg, mi: i, noHold: true })
      const shown = ramp(lt, 0.15 + 0.025 * (i - n), 0.25) * remaining(env)
      const alpha = shown * lerp(0.22, 0.7, radius(i) / outer)
      if (alpha > 0.01) env.draw({ ...glyph, color: sc.sub, alpha, ghost: false })
      return null
    })
    return boxes.reduce(unionBB, null) ?? box(x + rest.x0, y + rest.y0, x + rest.x1, y + rest.y1)
  },
})
