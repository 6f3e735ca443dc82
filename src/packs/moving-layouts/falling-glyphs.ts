/** The lyric's glyphs come down from above: in streams of characters, or on strings. */
import type { Cut, DrawEnv, Point } from '../../contract'
import { clamp, DEG, E, h, lerp, mix, r, rr, rs, TAU } from '../../core'
import {
  fitted,
  flat,
  furniture,
  type GlyphPoint,
  gIn,
  glyphPts,
  mainLines,
  miAt,
  placed,
  plateCol,
  plateHold,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { poolOf, slotRows } from './kit'

const HANGING_COLUMN = { vertical: true, align: 'left', ghost: false } as const

/** Columns of characters with a bright head run down the frame, and dim where the lyric stands. */
const drawStreams = (
  env: DrawEnv,
  pool: string[],
  cell: number,
  inLyric: (x: number, y: number) => boolean,
  { rf, density, speed }: { rf: string; density: number; speed: number },
) => {
  const { W, H, cut, sc, ltb, step } = env
  const { seed } = cut
  const alpha = E.outCubic(ramp(ltb, 0, 0.35)) * remaining(env)
  if (alpha <= 0.01) return
  const columns = Math.floor(W / cell)
  const rows = Math.ceil(H / cell)
  const size = 0.72 * cell
  const print = { font: rf, size, track: (cell - size) / size, color: sc.sub, alpha } // a glyph a cell
  for (let c = 0; c < columns; c++) {
    if (r(seed, c, 1) > density) continue
    const v = rr(8, 16, seed, c, 2) * speed // rows a second
    const length = rr(6, 15, seed, c, 3)
    const period = rows + length + rr(2, 0.8 * rows, seed, c, 4)
    const head = ((ltb * v + r(seed, c, 5) * period) % period) - 1
    const first = Math.max(0, Math.ceil(head - length))
    const last = Math.min(rows - 1, Math.floor(head))
    if (last < first) continue

    const x = (W - columns * cell) / 2 + (c + 0.5) * cell
    const characters = Array.from({ length: last - first + 1 }, (_, i) => {
      const row = first + i
      const turn = Math.floor((step + (h(seed, row, c) % 16)) / 14) // each changes at a time of its own
      return pool[h(seed, c, row, turn) % pool.length]
    })
    const charFn = (i: number) => {
      const behind = head - first - i
      const dim = inLyric(x, (first + i + 0.5) * cell) ? 0.22 : 1
      if (behind < 1) return { a: dim, color: sc.fg }
      return { a: dim * (0.1 + 0.6 * (1 - behind / length) ** 1.4) }
    }
    const y = (first + 0.5) * cell - size / 2
    env.draw({ ...HANGING_COLUMN, ...print, text: characters.join(''), x, y, charFn })
  }
}

/**
 * A glyph on its way down with a trail of characters, and the trail as it dies away: u = 1 as the glyph
 * lands.
 */
const drawDrop = (
  env: DrawEnv,
  { ch, i, x, y }: GlyphPoint,
  u: number,
  lyric: { font: string; size: number; vertical: boolean },
  trail: { pool: string[]; font: string; size: number; color: string },
) => {
  const { cut, sc, step } = env
  const pitch = 1.12 * trail.size
  const head = lerp(-2 * pitch, y, E.inQuad(u))
  const size = u < 1 ? lerp(trail.size, lyric.size, u ** 3) : lyric.size
  const characters = Array.from({ length: 8 }, (_, k) => {
    return trail.pool[h(cut.seed, i, 7 - k, Math.floor(step / 2)) % trail.pool.length]
  })
  const { font, color } = trail
  const alpha = Math.min(1, 2 - u) * remaining(env)
  const print = { text: characters.join(''), font, size: trail.size, track: 0.12, color, alpha }
  const charFn = (k: number) => ({ a: 0.95 * ((k + 1) / 8) ** 1.6 })
  env.draw({ ...HANGING_COLUMN, ...print, x, y: head - size / 2 - 8 * pitch, charFn })
  if (u < 1)
    env.draw({ ...lyric, text: ch, size, x, y: head, color: sc.fg, alpha: 0.6 + 0.4 * u, ghost: false })
}

/** Seconds that a glyph falls, until the first one lands, and from there to the last one. */
const rainTimes = ({ dur }: Cut) => {
  const fall = clamp(0.1 * dur, 0.14, 0.26)
  return { fall, first: 0.05 + fall, span: clamp(0.2 * dur, 0.1, 0.5) }
}

/** Streams of characters rain down; each glyph of the lyric falls out of one and locks in with a flash. */
export const rain = layout({
  name: '文字の雨',
  tags: ['glitch', 'graphic', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 16,
  busy: true,
  enterBias: {
    cut: 2.4,
    flicker: 1.4,
    scramble: 1.4,
    blur: 1.1,
    type: 0.3,
    wipe: 0.4,
    slice: 0.4,
    stretch: 0.5,
    assemble: 0.5,
  },

  plan: (rng, { n, W, H }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    rf: style.fonts.mono?.includes('dot') && rng.chance(0.5) ? 'dot' : rng.pick(fontsOf(style, ['body'])),
    orient: n <= 7 && rng.chance(H > W ? 0.6 : 0.3) ? 'v' : 'h',
    density: rng.range(0.5, 0.72), // share of the columns that run
    speed: rng.range(0.85, 1.25),
    tint: rng.pick(['sub', 'sub', 'accent']), // of the falling trails
    order: rng.pick(['ltr', 'random', 'random']), // in which a line's glyphs land
  }),

  buildUp({ cut }) {
    const { first, span } = rainTimes(cut)
    return first + (glyphCount(cut.text) > 1 ? span : 0) + cut.inDur
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, rf, orient, tint, order } = cut.params
    const { seed } = cut
    const vertical = orient === 'v'
    const text = vertical ? flat(cut.text) : mainLines(env, cut.text, 11, 6)
    const set = { text, font, vertical, track: 0.1, lead: 1.25, x: W / 2, y: H / 2 }
    const block = vertical
      ? fitted(set, 0.5 * W, 0.8 * H, 0.15 * H)
      : fitted(set, 0.84 * W, 0.5 * H, 0.24 * H)
    const { size } = block
    const glyphs = glyphPts(block)
    const n = glyphs.length

    const landing = glyphs.map(({ i }) => i)
    if (vertical) landing.reverse()
    else if (order === 'random') landing.sort((a, b) => r(seed, a, 31) - r(seed, b, 31))
    const { fall, first, span } = rainTimes(cut)
    const times = glyphs.map(({ i }) => first + (span * landing.indexOf(i)) / Math.max(1, n - 1))

    if (env.pass === 'main') {
      const pool = poolOf(cut)
      const cell = clamp(0.036 * shortSide(env), 16, 64)
      const rest = restBox(block)
      const inLyric = (x: number, y: number) =>
        Math.abs(x - W / 2) < rest.w / 2 + 0.3 * size && Math.abs(y - H / 2) < rest.h / 2 + 0.3 * size
      drawStreams(env, pool, cell, inLyric, cut.params)
      const trail = { pool, font: rf, size: clamp(0.32 * size, 0.8 * cell, 1.5 * cell), color: sc[tint] }
      for (const glyph of glyphs) {
        const u = 1 + (lt - times[glyph.i]) / fall
        if (u > 0 && u < 2) drawDrop(env, glyph, u, { font, size, vertical }, trail)
      }
    }
    return glyphs
      .map(({ ch, x, y, i }) => {
        const flash = ramp(lt, times[i], 0.45)
        const color = flash < 1 ? mix(sc.accent, sc.fg, E.outCubic(flash)) : sc.fg
        return mainDraw(env, { text: ch, font, size, x, y, vertical, color, mi: miAt(env, times[i]) })
      })
      .reduce(unionBB, null)
  },
})

/** How high slot u (0 to 1) of its row hangs off the middle, × H; `dir` turns the arc and the stair over. */
const heightAt = (shape: string, u: number, dir: number, phase: number) => {
  if (shape === 'wave') return 0.08 * Math.sin(2.2 * Math.PI * u + phase)
  return dir * (shape === 'stair' ? 0.2 * (u - 0.5) : 0.13 * (Math.sin(Math.PI * u) - 0.55))
}

/** A glyph's string: its angle, and its stretch after a jerk. `sway` and `kick` are in degrees. */
const swinging = (env: DrawEnv, i: number, length: number, since: number, sway: number, kick: number) => {
  const { H, cut, ltb } = env
  const pace = TAU / (1.5 * Math.sqrt(length / (0.45 * H)))
  const angle = sway * Math.sin(pace * ltb + 6 * r(cut.seed, i, 5))
  if (since <= 0) return { angle, stretch: 1 }
  const push = r(cut.seed, i, 6) < 0.5 ? kick : -kick
  return {
    angle: angle + push * Math.exp(-since / 0.7) * Math.sin(1.3 * pace * since),
    stretch: 1 + 0.05 * Math.exp(-since / 0.18) * Math.cos(30 * since),
  }
}

const hangingRows = (env: DrawEnv): string[][] => slotRows(env, 5)

/** When the glyph in place i of n is down, in seconds. */
const letDownAt = ({ dur }: Cut, i: number, n: number): number =>
  0.12 + i * clamp((0.35 * dur) / n, 0.03, 0.08)

type HangingParams = Record<'dir' | 'amp' | 'kick' | 'ph', number> & {
  shape: string
  tag: boolean
  rail: boolean
}

/** The glyphs on their strings as they swing now. `along` gives the point so far down a glyph's string. */
const mobileOf = (env: DrawEnv<HangingParams>) => {
  const { W, H, cut, lt } = env
  const { shape, dir, tag, rail, amp, kick, ph } = cut.params
  const rows = hangingRows(env)
  const slots = rows.flatMap((line, row) => line.map((ch, j) => ({ ch, row, j })))
  const n = slots.length
  if (!n) return null
  const twoRows = rows.length > 1
  const per = Math.max(...rows.map(({ length }) => length))
  const pitch = twoRows ? (0.84 * W) / (per + 0.5) : (0.88 * W) / per
  const size = Math.min((tag ? 0.76 : 0.84) * pitch, 0.19 * shortSide(env))
  const tagH = 1.36 * size
  const hook = tag ? 0.4 * tagH : 0.56 * size // from the string's end to the glyph's middle
  const railY = rail ? 0.075 * H : -2

  const hang = ({ ch, row, j }: (typeof slots)[number], i: number) => {
    const count = rows[row].length
    const u = count > 1 ? j / (count - 1) : 0.5
    const off = shape === 'random' ? 0.08 * rs(cut.seed, i, 3) : heightAt(shape, u, dir, ph)
    const dev = clamp(off * (twoRows ? 0.45 : 1), -0.14, 0.14) * H
    const x = W / 2 + (j - (count - 1) / 2) * pitch + (twoRows ? (row - 0.5) * 0.5 * pitch : 0)
    const y = twoRows ? (row ? 0.64 : 0.4) * H + 0.5 * dev : 0.52 * H + dev
    const length = Math.max(0.06 * H, y - hook - railY)

    const arrival = letDownAt(cut, i, n)
    const aside = (pitch / length / DEG) * (row ? 0.5 : 1) // carries it aside by about one pitch
    const { angle, stretch } = swinging(env, i, length, lt - arrival, amp * aside, kick * aside)
    const string = length * stretch * E.outCubic(ramp(lt, arrival - 0.3, 0.3))
    const along = (distance: number): Point => [
      x + Math.sin(angle * DEG) * distance,
      railY + Math.cos(angle * DEG) * distance,
    ]
    return { ch, i, x, arrival, angle, string, along }
  }
  const hung = slots.map(hang).filter(({ ch }) => ch !== ' ')
  return { hung, size, tagH, hook, railY }
}

type Mobile = NonNullable<ReturnType<typeof mobileOf>>

/** The strings: from the frame's upper edge, or from pins on a rail that grows from its middle. */
const drawStrings = (env: DrawEnv, { hung, railY }: Mobile, rail: boolean) => {
  const { W, sc, lt } = env
  const short = shortSide(env)
  const left = remaining(env)
  const brush = furniture(env)
  const strings = hung.filter(({ string }) => string > 0)
  const segments = strings.map(({ x, string, along }): Segment => [x, railY, ...along(string)])
  const pins = strings.map(({ x }) => [x, railY, Math.max(2.5, 0.004 * short)] as const)
  const half = 0.52 * W * E.outExpo(ramp(lt, 0, 0.45))
  const bar: Segment = [W / 2 - half, railY, W / 2 + half, railY]
  if (rail) brush.segs([bar], sc.sub, Math.max(1.2, 0.0022 * short), 0.8 * left)
  brush.segs(segments, sc.sub, Math.max(1, 0.0016 * short), 0.9 * left)
  if (rail) brush.dots(pins, sc.fg, left)
}

/**
 * Every glyph is let down on a string, one after another, and keeps swinging; often it is printed on a tag.
 */
export const hanging = layout({
  name: '吊り下げ',
  tags: ['pop', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 12,
  portrait: 0.8,
  treat: 'safe',
  enterBias: { drop: 1.8, pop: 1.3, cut: 1.5, slice: 0.3, wipe: 0.3, stretch: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    shape: rng.pick(['arc', 'wave', 'random', 'stair']),
    dir: rng.pick([1, -1]), // of the arc and the stair
    tag: rng.chance(0.35),
    rail: rng.chance(0.6),
    amp: rng.range(0.06, 0.11), // of the swing, × pitch
    kick: rng.range(0.16, 0.26), // of the swing as a glyph arrives, × pitch
    ph: rng.range(0, 6), // of the wave
  }),

  buildUp(env) {
    const n = Math.max(1, hangingRows(env).flat().length)
    return letDownAt(env.cut, n - 1, n) + env.cut.inDur
  },

  render(env) {
    const { ctx, cut, sc, lt } = env
    const { font, tag, rail } = cut.params
    const mobile = mobileOf(env)
    if (!mobile) return null
    const { hung, size, tagH, hook } = mobile
    const tagW = 1.12 * size
    const left = remaining(env)
    if (env.pass === 'main') drawStrings(env, mobile, rail)

    const boxes = hung.map(({ ch, i, arrival, angle, string, along }) => {
      if (lt < arrival) return null
      const [x, y] = along(string + hook)
      const glyph = { text: ch, font, size, x, y, rot: -angle, color: sc.fg, mi: miAt(env, arrival) }
      if (!tag) return mainDraw(env, glyph)

      const plate = plateCol(i % 2 ? [sc.accent, sc.ink] : [sc.ink, sc.fg], sc)
      const open = E.outBack((lt - arrival) / 0.18, 1.4) * left
      if (open > 0) {
        placed(ctx, x, y, -angle, open, () => {
          env.rrect(-tagW / 2, -tagH / 2, tagW, tagH, 0.12 * tagW, plate, 1, gIn(env))
          env.circle(0, -0.4 * tagH, Math.max(2, 0.055 * size), sc.bg, null, 1, 1, false)
        })
      }
      const [px, py] = along(string + hook + 0.06 * tagH)
      const print = { color: textOnPlate(plate, sc), plain: true, noHold: plateHold(env) }
      return mainDraw(env, { ...glyph, ...print, size: 0.8 * size, x: px, y: py })
    })
    return boxes.reduce(unionBB, null)
  },
})
