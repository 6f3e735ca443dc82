/**
 * Glyphs that keep time with the music: they hop, ride a rubber band that is plucked, stand on an equaliser.
 */
import type { DrawEnv, Point } from '../../contract'
import { clamp, DEG, E, lerp, noise1, r, rr, TAU } from '../../core'
import {
  arrivalOf,
  ellipsePts,
  fitted,
  flat,
  furniture,
  type GlyphPoint,
  glyphPts,
  mainLines,
  plateCol,
  presence,
  type Rect,
  ramp,
  remaining,
  shortSide,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { beatFrom, slotRows } from './kit'

const CROUCH = 0.07 // seconds
const LANDING = 0.13
const RESTING = -1

/** Seconds since glyph i of n left the ground, by how the line hops. It crouches a little before. */
const sinceTakeoff = (env: DrawEnv, i: number, n: number, mode: string, tempo: number, air: number) => {
  const { seed } = env.cut
  const t = env.lt - 0.25
  if (t <= -0.1) return RESTING
  if (mode === 'beat') {
    const { since, index } = beatFrom(env, 0.25, tempo)
    return wrap(index, n) === i ? since : RESTING
  }
  if (mode === 'wave') {
    const wait = Math.min(0.09, 0.9 / n)
    const period = Math.max(2.2 * tempo, n * wait + air + 0.35)
    const own = t - i * wait + CROUCH
    return own < 0 ? RESTING : wrap(own, period) - CROUCH
  }
  const period = rr(0.9, 1.7, seed, i, 7)
  const own = t + r(seed, i, 8) * period
  return own < period ? RESTING : wrap(own, period) - CROUCH
}

/** How high a glyph is, 0 to 1, how far it leans to one side, then the other, and how it is squashed. */
const hopAt = (since: number, air: number) => {
  if (since >= 0 && since < air) {
    const u = since / air
    return { up: 4 * u * (1 - u), lean: Math.sin(TAU * u), sx: 0.94, sy: 1.08 }
  }
  const bend = (from: number, length: number) => Math.sin(Math.PI * ramp(since, from, length))
  const low = bend(-CROUCH, CROUCH)
  const landed = bend(air, LANDING)
  return { up: 0, lean: 0, sx: 1 + 0.08 * low + 0.2 * landed, sy: 1 - 0.1 * low - 0.24 * landed }
}

/** The ground under each line of glyphs: a stroke or a row of dots that grows from the left. */
const drawGroundLines = (env: DrawEnv, glyphs: GlyphPoint[], size: number, dotted: boolean) => {
  const { sc, lt } = env
  const brush = furniture(env).fainter(remaining(env))
  const grown = E.outExpo(ramp(lt, 0, 0.5))
  const width = Math.max(1.5, 0.0022 * shortSide(env))
  for (const li of new Set(glyphs.map((glyph) => glyph.li))) {
    const own = glyphs.filter((glyph) => glyph.li === li)
    const x0 = Math.min(...own.map(({ x, w }) => x - w / 2)) - 0.35 * size
    const x1 = Math.max(...own.map(({ x, w }) => x + w / 2)) + 0.35 * size
    const y = own[0].y + 0.6 * size
    if (dotted) {
      const gaps = Math.max(4, Math.round((x1 - x0) / (0.25 * size)))
      const there = Array.from({ length: Math.floor(gaps * grown) + 1 }, (_, j) => j / gaps)
      const dots = there.map((f) => [lerp(x0, x1, f), y, 1.2 * width] as const)
      brush.dots(dots, sc.sub, 0.8)
    } else brush.segs([[x0, y, lerp(x0, x1, grown), y]], sc.sub, width, 0.7)
  }
}

/** The glyphs hop on a line on the ground: in a wave, one on every beat, or each as it likes. */
export const bounceLine = layout({
  name: '跳ねる',
  tags: ['pop'],
  fits: (n) => n >= 2 && n <= 16,
  enterBias: { drop: 1.8, pop: 1.5, cut: 1.2, slice: 0.4, stretch: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    mode: rng.pick(['wave', 'wave', 'beat', 'hop']),
    hop: rng.range(0.38, 0.6), // height, × size
    tempo: rng.range(0.42, 0.6), // seconds
    shadow: rng.chance(0.7),
    line: rng.pick(['line', 'line', 'dots', 'none']),
    tilt: rng.chance(0.5), // glyphs rock in the air
  }),

  buildUp: (env) => arrivalOf(env, glyphCount(env.cut.text) - 1),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, mode, hop, tempo, shadow, line, tilt } = cut.params
    const text = mainLines(env, cut.text, 11, 6)
    const single = !text.includes('\n')
    const set = { text, font, track: 0.1, lead: 2, x: W / 2, y: (single ? 0.53 : 0.5) * H }
    const block = fitted(set, 0.84 * W, (single ? 0.3 : 0.52) * H, 0.2 * H)
    const { size } = block
    const glyphs = glyphPts(block)
    const n = glyphs.length
    const air = clamp(0.62 * tempo, 0.22, 0.34)

    const brush = furniture(env)
    const arrived = presence(env, E.outExpo, 0.5)
    const boxes = glyphs.map(({ ch, x, y, i }) => {
      const { up, lean, sx, sy } = hopAt(sinceTakeoff(env, i, n, mode, tempo, air), air)
      if (shadow) {
        const near = 1 - 0.55 * up
        const half = 0.34 * size * near * sx
        const disc = ellipsePts(x, y + 0.56 * size, half, half / 5, 0, 0, 360)
        brush.polys([disc], sc.sub, 0.28 * near * arrived)
      }
      return mainDraw(env, {
        text: ch,
        font,
        size,
        x,
        y: y + (0.5 * (1 - sy) - up * hop) * size,
        sx,
        sy,
        rot: tilt ? (i % 2 ? 7 : -7) * lean : 0,
        color: mode === 'beat' && up > 0 ? sc.accent : sc.fg,
        mi: i,
      })
    })
    if (line !== 'none') drawGroundLines(env, glyphs, size, line === 'dots')
    return boxes.reduce(unionBB, null)
  },
})

/**
 * What holds an end of the band: `q` of it is there. `beside` gives the points across the band from there.
 */
const drawAnchor = (
  env: DrawEnv,
  kind: string,
  beside: (off: number) => Point,
  size: number,
  q: number,
  width: number,
) => {
  const [x, y] = beside(0)
  const { accent, fg } = env.sc
  const brush = furniture(env)
  const both = { ghosts: true }
  if (kind === 'dot') brush.dots([[x, y, size * q]], accent, 1, both)
  else if (kind === 'ring') {
    brush.rings([[x, y, 1.3 * size * q]], accent, 1.3 * width, 1, both)
    brush.dots([[x, y, 0.45 * size * q]], fg)
  } else {
    const head = beside(-3.2 * size)
    brush.segs([[...head, x, y]], fg, width, q)
    brush.dots([[...head, 0.9 * size * q]], accent, 1, both)
    brush.dots([[x, y, 0.4 * size * q]], fg)
  }
}

/** How far aside the band's middle is now. It is plucked `far` on the beat, or `every` so many seconds. */
const pluckedAside = (env: DrawEnv, every: number, far: number): number => {
  const { lt } = env
  const first = 0.45 // seconds
  if (lt < first) return 0
  const beat = lt > 0.5 ? env.beat : null
  const pluck = beatFrom({ beat, lt }, first, every)
  const toMusic = pluck === beat
  const strength = toMusic && pluck.index % 2 ? 0.55 : 1
  const swing = Math.cos(22 * pluck.since) * Math.exp(-pluck.since / 0.42)
  return far * strength * swing
}

const BAND_WAIT = 0.5 // staggers from glyph to glyph

/** The lyric on a rubber band, whose ends spring apart; afterwards it is plucked again and again. */
export const elastic = layout({
  name: 'ゴム',
  tags: ['pop', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 12,
  portrait: 0.85,
  enterBias: { cut: 1.6, stretch: 0.3, pop: 1.2 },

  plan: (rng, { n, W, H }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    orient: H > W ? (n > 5 ? ('v' as const) : rng.pick(['v', 'v', 'h'])) : rng.pick(['h', 'h', 'diag']),
    ang: rng.range(6, 12) * rng.pick([1, -1]), // of "diag", degrees
    every: rng.range(1.1, 1.6), // seconds between plucks
    amp: rng.range(0.3, 0.45), // of a pluck, × size
    anchor: rng.pick(['dot', 'ring', 'pin']),
  }),

  buildUp: (env) => arrivalOf(env, BAND_WAIT * (glyphCount(env.cut.text) - 1)),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, orient, ang, every, amp, anchor } = cut.params
    const vertical = orient === 'v'
    const turn = orient === 'diag' ? ang : 0
    const set = { text: vertical ? flat(cut.text) : cut.text.trim(), font, vertical, track: 0.08, x: 0, y: 0 }
    const block = vertical
      ? fitted(set, 0.3 * W, 0.58 * H, 0.2 * H)
      : fitted(set, (W < H ? 0.7 : 0.62) * W, 0.22 * H, 0.2 * H)
    const { size } = block
    const glyphs = glyphPts(block)
    if (!glyphs.length) return null
    const along = (i: number) => (vertical ? glyphs[i].y : glyphs[i].x)
    const long = (i: number) => (vertical ? glyphs[i].h : glyphs[i].w)
    const last = glyphs.length - 1
    const [first, end] = [along(0) - long(0) / 2, along(last) + long(last) / 2]

    const since = lt - 0.02
    const sprung = since > 0 ? 1 - Math.exp(-since / 0.1) * Math.cos(15 * since) : 0
    const stretch = Math.max(0.04, sprung) * (1 + 0.6 * E.inCubic(pOut))
    const reach = ((end - first) / 2 + 0.85 * size) * stretch

    const wave = pluckedAside(env, every, amp * size)
    const length = Math.max(1, 2 * reach)
    /** How far the band, which swings between its ends, is aside at u from its middle. */
    const aside = (u: number) => wave * Math.sin((Math.PI * (u + reach)) / length)
    /** The point u along the band and v across it. */
    const place = (u: number, v = aside(u)): Point => {
      if (vertical) return [W / 2 + v, H / 2 + u]
      const [cos, sin] = [Math.cos(turn * DEG), Math.sin(turn * DEG)]
      return [W / 2 + u * cos - v * sin, H / 2 + u * sin + v * cos]
    }

    const width = Math.max(1.5, 0.03 * size)
    const ends = [
      [-reach, first * stretch - 0.12 * size],
      [end * stretch + 0.12 * size, reach],
    ].map(([from, to]) => Array.from({ length: 13 }, (_, i) => place(lerp(from, to, i / 12))))
    furniture(env).strokes(ends, sc.sub, width, 0.9 * presence(env, E.outExpo, 0.3))

    const boxes = glyphs.map(({ ch, i }) => {
      const u = along(i) * stretch
      const [x, y] = place(u)
      const slope = Math.atan2(aside(u + 0.01 * length) - aside(u - 0.01 * length), 0.02 * length) / DEG
      const longer = clamp(stretch, 0.15, 1.6)
      const [sx, sy] = vertical ? [longer ** -0.5, longer] : [longer, longer ** -0.5]
      const glyph = { text: ch, font, size, x, y, vertical, sx, sy, rot: vertical ? -slope : slope + turn }
      return mainDraw(env, { ...glyph, color: sc.fg, mi: BAND_WAIT * i })
    })
    const held = E.outBack(ramp(lt, 0, 0.2), 2) * remaining(env)
    for (const at of held > 0 ? [-reach, reach] : []) {
      drawAnchor(env, anchor, (off) => place(at, off), Math.max(5, 0.1 * size), held, width)
    }
    return boxes.reduce(unionBB, null)
  },
})

/** How far an equaliser's bar is up at a place, `ago` seconds before now: 0.06 to 1. */
const levelAt = (env: DrawEnv, tempo: number, at: number, ago = 0): number => {
  const { cut, ltb } = env
  const { seed } = cut
  const beat = beatFrom({ beat: env.beat, lt: ltb - ago }, 0, tempo)
  const toMusic = beat === env.beat
  const least = toMusic ? 0.4 : 0.3
  const kick = Math.exp(-7 * beat.since) * lerp(least, 1, r(seed, beat.index, Math.round(3 * at)))
  const steady = 0.55 + 0.3 * noise1(3.1 * (ltb - ago) + 0.83 * at, seed)
  const loud = env.energy === null ? 1 : 0.45 + 0.75 * env.energy
  return clamp((0.75 * steady + 0.45 * kick) * loud, 0.06, 1)
}

const barRows = (env: DrawEnv): string[][] => slotRows(env, 6)

/** Every glyph rides on its bar of a spectrum equaliser, which jumps on the beat. */
export const equalizer = layout({
  name: 'イコライザー',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 12,
  portrait: 0.9,
  enterBias: { cut: 1.5, pop: 1.3, drop: 1.2, slice: 0.4, wipe: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    style: rng.pick(['bars', 'blocks', 'blocks', 'mirror']),
    thin: rng.pick([0, 2, 3]), // thin bars beside each glyph's own
    peaks: rng.chance(0.7), // caps that sink slowly
    col: rng.pick(['accent', 'accent', 'duo', 'fg']),
    tempo: rng.range(0.42, 0.55), // seconds from beat to beat
  }),

  buildUp: (env) => arrivalOf(env, barRows(env).flat().length - 1),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, style, thin, peaks, col, tempo } = cut.params
    const rows = barRows(env)
    const places = Math.max(...rows.map(({ length }) => length))
    if (!places) return null
    const two = rows.length > 1
    const pitch = (0.86 * W) / places
    const size = Math.min(0.78 * pitch, (two ? 0.1 : 0.14) * H)
    const wide = Math.min(0.6 * pitch, 1.15 * size)
    const most = (two ? 0.26 : 0.44) * H - 0.4 * size // a bar's height
    const hair = Math.max(1, 0.0016 * shortSide(env))
    const left = remaining(env)
    const grown = E.outExpo(ramp(env.lt, 0, 0.45))
    const shown = grown * left
    const first = plateCol([sc.accent, sc.fg], sc)
    const second = plateCol([sc.accent2, sc.sub, sc.fg], sc)
    const brush = furniture(env)

    /** A bar stands on `base`: solid, over a short reflection, or of blocks whose top ones change colour. */
    const drawBar = (middle: number, base: number, w: number, high: number, colour: string, a: number) => {
      const x = middle - w / 2
      if (style === 'blocks') {
        const block = Math.max(4, 0.14 * pitch)
        const loud = Math.floor((0.72 * most) / block) + 1
        const blocks = Array.from({ length: Math.floor(high / block) }, (_, k): Rect => {
          return [x, base - (k + 0.86) * block, w, 0.72 * block]
        })
        brush.rects(blocks.slice(0, loud), colour, a)
        brush.rects(blocks.slice(loud), second, a)
        return
      }
      brush.rects([[x, base - high, w, high]], colour, a)
      if (style === 'mirror') brush.rects([[x, base + 2 * hair, w, 0.35 * high]], colour, 0.22 * a)
    }

    const boxes = rows.flatMap((row, number) => {
      const base = (two ? (number ? 0.84 : 0.47) : 0.74) * H
      const x0 = W / 2 - (row.length * pitch) / 2
      const level = (at: number, ago?: number) => levelAt(env, tempo, at + 7 * number, ago)
      if (env.pass === 'main') {
        const start = x0 - 0.2 * pitch
        const end = start + (row.length + 0.4) * pitch * grown
        brush.segs([[start, base, end, base]], sc.sub, hair, 0.7 * left)
        for (let k = 0; k < thin * row.length; k++) {
          const at = Math.floor(k / thin) + ((k % thin) + 1) / (thin + 1)
          drawBar(x0 + at * pitch, base, 0.06 * pitch, 0.8 * most * level(at + 0.5) * shown, sc.sub, 0.55)
        }
      }
      return row.map((ch, j) => {
        if (ch === ' ') return null
        const x = x0 + (j + 0.5) * pitch
        const high = most * level(j + 0.5) * shown
        const colour = col === 'fg' ? sc.fg : col === 'duo' && j % 2 ? second : first
        drawBar(x, base, wide, high, colour, col === 'fg' ? 0.35 : 0.9)
        let top = base - high
        if (peaks) {
          const lately = [0, 1, 2, 3, 4, 5].map((k) => level(j + 0.5, 0.1 * k) - 0.055 * k)
          const cap = Math.max(3, 0.05 * pitch)
          top = base - most * Math.max(...lately) * shown - 0.04 * pitch - cap
          brush.rects([[x - wide / 2, top, wide, cap]], sc.fg, 0.9 * shown)
        }
        const y = top - 0.62 * size // above the cap, which would pass through it
        return mainDraw(env, { text: ch, font, size, x, y, color: sc.fg, mi: number * rows[0].length + j })
      })
    })
    return boxes.reduce(unionBB, null)
  },
})
