/** Balloons of both kinds: the lyric's glyphs as toy balloons on strings, the lyric in a speech balloon. */
import type { Cut, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, contrast, DEG, E, h, lerp, mix, r, rr, rs, saved, TAU } from '../../core'
import {
  brk,
  faceCache,
  firstOK,
  fitted,
  flat,
  furniture,
  gIn,
  isPort,
  lightOf,
  miAt,
  onPlate,
  pathDisc,
  ramp,
  remaining,
  restBox,
  shortSide,
  smallSize,
  textOnPlate,
} from '../../kit'
import { chunkText } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { clockwise, objCols, rimOf, roundedRect, rowsOf, shade, sideBySide } from './kit'

/** Every glyph is a balloon on a string; they rise, bob and sway, tied in a bunch or free, and fly away. */
export const balloons = layout({
  name: '文字風船',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: false,
  enterBias: { cut: 1.8, pop: 1.5, drop: 0.6, blur: 0.8, slice: 0.2, wipe: 0.2, assemble: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    tie: rng.pick(['bunch', 'bunch', 'free']),
    arc: rng.range(0.02, 0.06), // of each row, × H
    colOff: rng.int(0, 4), // the first colour
    mono: rng.chance(0.3), // all in one colour
  }),

  render(env) {
    const { ctx, W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, tie, arc, colOff, mono } = cut.params
    const { seed, dur } = cut
    const n = glyphCount(cut.text)
    if (!n) return null
    const port = isPort(env)
    const rows = (port ? rowsOf(cut.text, 4) : rowsOf(cut.text, 7, 2)).map((row) =>
      sideBySide(row, font, 1.2),
    )
    const longest = Math.max(1, ...rows.map(({ length }) => length))
    const size = Math.min(
      0.26 * shortSide(env),
      (0.56 * H) / (1.25 * rows.length + 0.3),
      (0.84 * W) / longest,
    )
    const colours = objCols(sc)
    const fly = 0.9 * H * E.inCubic(pOut)
    const knotY = 0.93 * H - fly
    const lively = 0.4 + fx.motion
    const between = clamp((0.3 * dur) / n, 0.03, 0.08)

    const floating = rows
      .flatMap(({ things, length }, row) => things.map((thing) => ({ ...thing, row, length })))
      .map(({ ch, at, row, length }, q) => {
        const phase = TAU * r(seed, q, 1)
        const from = 0.05 + q * between
        const risen = ramp(lt, from, 0.45)
        const line = 0.4 * H + (row - (rows.length - 1) / 2) * 1.3 * size
        const bob = 0.05 * size * lively * Math.sin(1.4 * ltb + phase)
        const arch = arc * H * (1 - ((2 * at) / length) ** 2)
        const rot = 5 * lively * Math.sin(0.8 * ltb + 1.3 * phase) + 4 * rs(seed, q, 3)
        const x = W / 2 + at * size + 0.03 * size * Math.sin(0.9 * ltb + phase)
        const y = line - arch + bob + 0.35 * H * (1 - E.outCubic(risen)) - fly * (0.8 + 0.4 * r(seed, q, 2))
        const knot: Point = [x - 0.58 * size * Math.sin(rot * DEG), y + 0.58 * size * Math.cos(rot * DEG)]
        const colour = colours[(colOff + (mono ? 0 : q)) % colours.length]
        return { ch, q, from, risen, x, y, rot, knot, colour }
      })
      .filter(({ risen }) => risen > 0)

    const brush = furniture(env)
    brush.a = remaining(env)
    const width = Math.max(1, 0.0016 * shortSide(env))
    for (const { q, risen, x, knot, colour } of floating) {
      const [kx, ky] = knot
      const end = [kx + 0.2 * size * Math.sin(1.1 * ltb + q), Math.min(1.05 * H, ky + 0.3 * H)]
      const [ex, ey] = tie === 'free' ? end : [W / 2 + 0.06 * (x - W / 2), knotY]
      const string = Array.from({ length: 11 }, (_, k): Point => {
        const f = k / 10
        const wiggle = 0.2 * size * f * (1 - f) * Math.sin(7 * f + 2 * ltb + q)
        return [lerp(kx, ex, f) + wiggle, lerp(ky, ey, f) + 0.25 * size * Math.sin(Math.PI * f)]
      })
      const tip: Point[] = [
        [kx - 0.05 * size, ky + 0.07 * size],
        [kx + 0.05 * size, ky + 0.07 * size],
        [kx, ky - 0.02 * size],
      ]
      brush.stroke(string, sc.sub, width, 0.85 * risen)
      brush.polys([tip], shade(sc, colour, -0.35), risen)
    }
    if (tie !== 'free') brush.dots([[W / 2, knotY, 0.05 * size]], sc.sub, E.outExpo(ramp(lt, 0.2, 0.3)))

    const boxes = floating.map(({ ch, from, risen, x, y, rot, colour }) => {
      const sz = size * (0.3 + 0.7 * E.outBack(risen, 2.2))
      const glyph = { text: ch, font, size: sz, rot }
      brush.label(ch, x, y, { ...rimOf(sc, glyph, colour), align: 'center' })
      const shown = mainDraw(env, { ...glyph, x, y, color: colour, plain: true, mi: miAt(env, from) })
      const gloss = { ...glyph, color: lightOf(sc), align: 'center' } as const
      brush.label(ch, x - 0.02 * sz, y - 0.03 * sz, {
        ...gloss,
        alpha: 0.3 * Math.min(1, 2 * risen),
        charFn: () => ({ s: 0.93, clipY: [-0.75, -0.22] }),
      })
      saved(ctx, () => {
        ctx.beginPath()
        pathDisc(ctx, x - 0.22 * sz, y - 0.26 * sz, 0.07 * sz)
        ctx.clip()
        brush.label(ch, x, y, { ...gloss, alpha: 0.7 * risen })
      })
      return shown
    })
    return boxes.reduce(unionBB, null)
  },
})

type Shape = 'round' | 'rect' | 'shout'

interface Speech {
  shape: Shape
  x: number
  y: number
  w: number
  h: number
  /** 1 when the tail sits right of the middle, -1 left of it. */
  side: number
}

/** A speech balloon and its tail, whose tip points down and back to the middle. */
const speechPts = ({ shape, x, y, w, h, side }: Speech): [balloon: Point[], tail: Point[]] => {
  const base = shape === 'shout' ? 0.25 : 0.37
  const tail = clockwise([
    [x + 0.12 * w * side, y + base * h],
    [x + 0.2 * w * side, y + base * h],
    [x + 0.08 * w * side, y + 0.8 * h],
  ])
  if (shape === 'rect') return [roundedRect([x - w / 2, y - h / 2, w, h], 0.35 * h, 8), tail]
  const steps = shape === 'shout' ? 22 : 36
  const balloon = Array.from({ length: steps }, (_, i): Point => {
    const spike = shape === 'shout' ? (i % 2 ? 0.8 : 1.12) : 1
    const angle = (TAU * i) / steps
    return [x + (spike * w * Math.cos(angle)) / 2, y + (spike * h * Math.sin(angle)) / 2]
  })
  return [balloon, tail]
}

const REACTIONS = ['…', '！？', '♪', '？', '！', '…！', '♡']

const fragments = faceCache<string[]>('fragments of lines', 100)

/** The line in pieces of about four characters. */
const fragmentsOf = ({ lineText, text }: Cut): string[] =>
  fragments.getOrMake(`${lineText}|${text}`, () => {
    const chunks = [lineText || text, text].flatMap((part) => chunkText(flat(part)))
    return [...new Set(chunks.flatMap((chunk) => brk(chunk, 4).split('\n')).filter(Boolean))]
  })

type CrowdParams = { sf: FontKey; style: string; count: number }

/**
 * Small balloons around the large one `about`: each pops up, lives a while, and comes back elsewhere with
 * other words.
 */
const drawCrowd = (env: DrawEnv, about: Speech, size: number, { sf, style, count }: CrowdParams) => {
  const { W, H, cut, sc, ltb } = env
  const { seed, dur } = cut
  const port = isPort(env)
  const [columns, rows] = port ? [3, 8] : [6, 5]
  const cell = { w: (0.8 * W) / columns, h: (0.8 * H) / rows }
  const clear = { w: about.w / 2 + (port ? 0.12 : 0.07) * W, h: about.h / 2 + (port ? 0.04 : 0.07) * H }
  const tip = { x: about.x + 0.08 * about.w * about.side, y: about.y + 0.8 * about.h }
  const places = Array.from({ length: columns * rows }, (_, i) => {
    const [gx, gy] = [i % columns, Math.floor(i / columns)]
    const [cx, cy] = [0.1 * W + (gx + 0.5) * cell.w, 0.1 * H + (gy + 0.5) * cell.h]
    const x = cx + 0.04 * W * rs(seed, gx, gy, 1)
    const y = cy + 0.03 * H * rs(seed, gx, gy, 2)
    return { x, y, cx, cy, turn: r(seed, gx, gy, 3) }
  })
  const free = places
    .filter(({ x, y }) => Math.abs(x - about.x) >= clear.w || Math.abs(y - about.y) >= clear.h)
    .filter(({ cx, cy }) => {
      const [dx, dy] = [Math.abs(cx - about.x) - about.w / 2, Math.abs(cy - about.y) - about.h / 2]
      return dx >= 0.4 * cell.w || dy >= 0.34 * cell.h
    })
    .filter(({ cx, cy }) => Math.abs(cx - tip.x) >= cell.w / 2 || cy - cell.h / 2 >= tip.y || cy < about.y)
    .sort((a, b) => a.turn - b.turn)

  const pieces = fragmentsOf(cut)
  const small = Math.max(1.4 * smallSize(env), Math.min(0.42 * size, 0.05 * shortSide(env)))
  const life = clamp(0.7 * dur, 1.2, 3)
  const brush = furniture(env, { font: sf, track: 0.04, align: 'center' })
  const line = Math.max(1.2, 0.0025 * shortSide(env))
  for (const [i, place] of free.slice(0, count).entries()) {
    const since = ltb - 0.05 - r(seed, i, 5) * Math.min(0.6, 0.25 * dur)
    const past = Math.max(0, Math.floor(since / life)) // lives that it has had
    const age = since - past * life
    const e = E.outBack(age / 0.22, 2.2) * (1 - E.inCubic((age - life + 0.2) / 0.2)) * remaining(env)
    if (e <= 0.01) continue
    const key = 7 * i + past
    const spoken = h(seed, key, 41) % 10 < 6 ? pieces[h(seed, key, 42) % pieces.length] : undefined
    const text = spoken ?? REACTIONS[h(seed, key, 43) % REACTIONS.length]
    const em = brush.widthOf(text, { size: 1 }) + 1.4
    const print = { size: Math.min(small * rr(0.8, 1.15, seed, i, past), (0.96 * cell.w) / em) }
    const w = em * print.size
    // It stays in its cell, so that none covers another.
    const [mx, my] = [(cell.w - w) / 2, cell.h / 2 - 1.6 * print.size]
    const x = place.x + 0.18 * cell.w * rs(seed, i, past, 44)
    const y = place.y + 0.14 * cell.h * rs(seed, i, past, 45)
    const balloon: Speech = {
      shape: r(seed, i, past, 8) < 0.5 ? 'rect' : 'round',
      x: clamp(x, place.cx - mx, place.cx + mx),
      y: clamp(y, place.cy - my, place.cy + my),
      w: w * e,
      h: 2 * print.size * e,
      side: place.x < about.x ? 1 : -1,
    }
    const outline = speechPts(balloon)
    const filled = style === 'filled' || (style === 'mixed' && r(seed, i, 9) < 0.45)
    if (!filled) brush.strokes(outline, sc.sub, 2 * line, 1, { close: true, join: 'round' })
    brush.polys(outline, filled ? mix(sc.bg, sc.fg, 0.14) : sc.bg)
    const color = filled ? sc.fg : sc.sub
    brush.label(text, balloon.x, balloon.y, { ...print, color, alpha: clamp(2 * e - 1) })
  }
}

/** The lyric in one large speech balloon; around it small ones keep popping up with words of the line. */
export const crowdBubbles = layout({
  name: '吹き出しの群れ',
  tags: ['pop', 'emotional', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  busy: true,
  enterBias: { cut: 1.8, pop: 1.6, blur: 0.8, slice: 0.3, wipe: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    sf: rng.pick(fontsOf(style, ['body', 'display'])), // of the small balloons
    big: rng.pick(['round', 'round', 'rect', 'shout']) as Shape,
    style: rng.pick(['mixed', 'outline', 'filled']), // of the small balloons
    count: rng.int(10, 16),
    side: rng.pick([1, -1]), // of the large balloon's tail
  }),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, big, side } = cut.params
    const port = isPort(env)
    const text = rowsOf(cut.text, port ? 5 : 8).join('\n')
    const set = { text, font, track: 0.03, lead: 1.15, x: W / 2, y: 0 }
    const most = fitted(set, (port ? 0.62 : 0.46) * W, (port ? 0.22 : 0.3) * H, 0.15 * shortSide(env)).size
    const em = restBox({ ...set, size: 1 })
    const [wide, high] = [em.w + 1.4, em.h + 1.1]
    const k = big === 'rect' ? 1 : Math.max(1, Math.hypot(em.w / wide, em.h / high)) // a round one holds the corners, too
    const [w, h] = big === 'shout' ? [1.25 * k * wide, 1.3 * k * high] : [k * wide, k * high]
    const size = Math.min(most, ((big === 'shout' ? 0.82 : 0.92) * W) / w, (0.46 * H) / h) // the crowd needs room
    const whole = { shape: big, x: W / 2, y: H / 2 - 0.05 * high * size, w: w * size, h: h * size, side }
    if (env.pass === 'main') drawCrowd(env, whole, size, cut.params)

    const light = lightOf(sc)
    const colour = firstOK([sc.accent, light], (c) => contrast(c, sc.bg) >= 1.8, light)
    const q = E.outBack((lt - 0.05) / 0.3, 1.8) * (1 - 0.2 * E.inCubic(pOut))
    const balloon = speechPts({ ...whole, w: q * whole.w, h: q * whole.h })
    const brush = furniture(env)
    brush.a = remaining(env)
    brush.polys(balloon, colour, 1, { ghosts: gIn(env) })
    const print = { size: size * Math.min(1, q + 0.2), y: whole.y, color: textOnPlate(colour, sc) }
    return mainDraw(env, { ...set, ...print, ...onPlate(env, 0.12) })
  },
})
