/** Every glyph has a thing of its own: a key that is typed, a bubble that rises. */
import type { Cut, DrawEnv, Scheme } from '../../contract'
import { clamp, E, h, isKanji, isPunct, isSmallKana, lerp, mix, r, romaji, rr, rs, TAU } from '../../core'
import {
  type Brush,
  type Disc,
  darkOf,
  furniture,
  gIn,
  isBlank,
  lightOf,
  miAt,
  placed,
  plateCol,
  plateHold,
  presence,
  type Rect,
  ramp,
  remaining,
  shortSide,
  slotsOf,
  textOnPlate,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { beatFrom, type Cell, cellRows } from './kit'

/** How far a key is down, 0 to 1, `since` it was struck. */
const pressed = (since: number): number => {
  if (since < 0) return 0
  return since < 0.05 ? since / 0.05 : 1 - ramp(since, 0.09, 0.13)
}

/** A key's face, its sides and the print on it. */
const keyColours = (sc: Scheme, style: string, coloured: boolean): [string, string, string] => {
  const [light, dark] = [lightOf(sc), darkOf(sc)]
  if (coloured) {
    const face = plateCol([sc.accent, sc.ink], sc)
    return [face, mix(face, dark, 0.4), textOnPlate(face, sc)]
  }
  if (style === 'dark') return [mix(dark, light, 0.16), mix(dark, light, 0.06), light]
  return [light, mix(light, dark, 0.32), dark]
}

const keysOf = (env: DrawEnv<{ stagger: boolean }>) => {
  const { W, H, cut } = env
  return cellRows(env, cut.text, {
    most: W < H ? 4 : slotsOf(cut.text).length > 8 ? 5 : 10,
    aspect: 1.06,
    gap: 0.16,
    aside: cut.params.stagger ? 0.25 : 0,
    widest: 0.26 * shortSide(env),
  })
}

/** When key i of n is struck, in seconds. */
const typedAt = ({ dur }: Cut, i: number, n: number): number => 0.14 + i * clamp((0.38 * dur) / n, 0.05, 0.13)

const KEY = { deep: 0.15, corner: 0.16, inset: 0.09 } // × a key's width

/** The board under keys that are k wide unrolls downward. */
const drawBoard = (env: DrawEnv, cells: Cell[], k: number) => {
  const { sc } = env
  const [deep, corner] = [KEY.deep * k, KEY.corner * k]
  const [xs, ys] = [cells.map(({ x }) => x), cells.map(({ y }) => y)]
  const reach = k / 2 + 0.22 * k
  const [x0, y0] = [Math.min(...xs) - reach, Math.min(...ys) - reach]
  const wide = Math.max(...xs) + reach - x0
  const high = Math.max(...ys) + reach + deep - y0
  const board: Rect = [x0, y0, wide, high * presence(env, E.outExpo, 0.35), 1.4 * corner]
  furniture(env).rects([board], mix(sc.bg, sc.fg, 0.1))
  furniture(env).frames([board], sc.sub, 1)
}

interface Key {
  colours: ReturnType<typeof keyColours>
  /** How far it is pressed down, in pixels. */
  sunk: number
  outlined: boolean
  /** What is printed in its corner. */
  reading: string
}

/** A key about the origin, k wide: its sides, its shoulders and its face. */
const drawKey = (env: DrawEnv, k: number, { colours, sunk, outlined, reading }: Key) => {
  const [face, side, print] = colours
  const [deep, corner, inset] = [KEY.deep * k, KEY.corner * k, KEY.inset * k]
  const brush = furniture(env).fainter(remaining(env))
  const layer = (into: number, down: number, high: number, radius: number): Rect => {
    return [into - k / 2, down - k / 2, k - 2 * into, high, radius]
  }
  const top = layer(inset, sunk + 0.35 * inset, k - 2.1 * inset, 0.7 * corner)
  brush.rects([layer(0, 0.35 * deep, k + 0.65 * deep, corner)], side, 1, { ghosts: gIn(env) })
  brush.rects([layer(0.5 * inset, sunk, k - 0.9 * inset, 0.85 * corner)], mix(face, side, 0.35))
  brush.rects([top], face)
  if (outlined) brush.frames([top], env.sc.sub, 1)
  const small = { size: 0.13 * k, track: 0, color: print, alpha: 0.7 }
  if (reading) brush.label(reading, 1.9 * inset - k / 2, 1.7 * inset - k / 2 + sunk, small)
}

/** The lyric is typed on keys, a glyph on each; afterwards now one goes down, now another. */
export const keycaps = layout({
  name: 'キーキャップ',
  tags: ['pop', 'graphic'],
  w: 0.6,
  fits: (n) => n >= 1 && n <= 10,
  treat: 'safe',
  enterBias: { cut: 2.5, pop: 1.2, blur: 0.6, slice: 0.3, wipe: 0.3, stretch: 0.3, assemble: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    style: rng.pick(['light', 'light', 'dark']),
    stagger: rng.chance(0.6), // rows stand aside, as on a keyboard
    accent: rng.int(0, 20), // the coloured key
    legend: rng.chance(0.7), // how each is read, in its corner
    plate: rng.chance(0.45),
  }),

  buildUp(env) {
    const n = Math.max(1, keysOf(env).cells.length)
    return typedAt(env.cut, n - 1, n) + env.cut.inDur
  },

  render(env) {
    const { ctx, cut, sc, lt } = env
    const { font, style, accent, legend, plate } = cut.params
    const { seed } = cut
    const { cells, k } = keysOf(env)
    const n = cells.length
    if (!n) return null
    const left = remaining(env)
    if (plate) drawBoard(env, cells, k)

    const again = typedAt(cut, n, n) + 0.3
    const { since, index } = beatFrom(env, again, 0.55)
    const struck = lt > again ? h(seed, index, 3) % n : -1
    const boxes = cells.map(({ ch, i, x, y }) => {
      const popped = E.outBack(ramp(lt, 0.025 * i, 0.2), 1.6)
      if (isBlank(ch) || popped <= 0 || left <= 0) return null
      const typed = typedAt(cut, i, n)
      const down = Math.max(pressed(lt - typed), struck === i ? pressed(since) : 0)
      const coloured = n > 2 && i === accent % n
      const colours = keyColours(sc, style, coloured)
      const [face, , print] = colours
      const sunk = 0.75 * (KEY.deep * k) * down
      const outlined = style === 'dark' && !coloured
      const reading = legend && lt > typed ? (romaji(ch)?.toUpperCase() ?? '') : ''
      placed(ctx, x, y, 0, popped, () => drawKey(env, k, { colours, sunk, outlined, reading }))
      return mainDraw(env, {
        text: ch,
        font,
        size: 0.52 * k * Math.min(1, popped),
        x,
        y: y + (sunk * popped - 0.03 * k) * Math.min(1, popped),
        color: print,
        plate: face,
        noHold: plateHold(env),
        mi: miAt(env, typed),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** Small rings that rise behind the lyric. */
const drawMotes = (env: DrawEnv) => {
  const { W, H, cut, sc, ltb } = env
  const { seed } = cut
  const short = shortSide(env)
  const brush = furniture(env).fainter(0.45 * presence(env, E.outExpo, 0.5))
  for (let m = 0; m < 14; m++) {
    const speed = rr(0.05, 0.12, seed, m, 1) // × H a second
    const y = 1.08 * H - wrap(ltb * speed + 1.2 * r(seed, m, 2), 1.2) * H
    const x = rr(0.04, 0.96, seed, m, 3) * W + 0.012 * short * Math.sin(1.7 * ltb + m)
    const radius = rr(0.006, 0.02, seed, m, 4) * short
    brush.rings([[x, y, radius]], sc.sub, Math.max(1, 0.12 * radius))
  }
}

/** A soap bubble that is `R` large now and `radius` at rest: its film, its rim, a shine and a glint. */
const drawSoap = (brush: Brush, [x, y, R]: Disc, radius: number, colour: string, ghosts: boolean) => {
  brush.dots([[x, y, R]], colour, 0.07)
  brush.rings([[x, y, R]], colour, Math.max(1.2, 0.035 * radius), 0.85, { ghosts })
  brush.arcs([[x, y, 0.78 * R, 200, 245]], colour, Math.max(1.5, 0.07 * radius), 0.9)
  brush.dots([[x + 0.52 * R, y - 0.52 * R, Math.max(1.5, 0.05 * radius)]], colour, 0.9)
}

const bubblesOf = (env: DrawEnv) =>
  cellRows(env, env.cut.text, {
    most: env.W < env.H ? 4 : 7,
    aspect: 1.1,
    gap: 0.12,
    aside: 0.25,
    widest: 0.3 * shortSide(env),
  })

const BLOWING = 0.3 // seconds; a bubble is whole after a third of them, and then settles
const blownAt = ({ seed }: Cut, i: number): number => 0.04 + 0.05 * i + 0.08 * r(seed, i, 6)

/** How fast the bubbles rise, in pixels a second: as wanted, unless the glyphs would then leave the frame. */
const risingSpeed = ({ dur }: Cut, wanted: number, cells: Cell[], k: number): number => {
  const room = Math.min(...cells.map(({ y }) => y)) - 0.45 * k
  return clamp(room / (1.3 * dur), 0, wanted) // the fastest rises 1.3 times as fast
}

/** Every glyph floats in a bubble of its own, of soap or solid; they wobble, rise and swell as they leave. */
export const bubbles = layout({
  name: '泡',
  tags: ['pop', 'calm'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 12,
  treat: 'safe',
  enterBias: { pop: 1.6, cut: 1.5, blur: 1.2, slice: 0.3, wipe: 0.3, stretch: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    style: rng.pick(['soap', 'soap', 'solid', 'mixed']),
    rise: rng.range(0.018, 0.035), // × H a second
    wob: rng.range(0.6, 1.2),
    motes: rng.chance(0.75),
  }),

  buildUp(env) {
    const { cut } = env
    const starts = bubblesOf(env).cells.map(({ i }) => blownAt(cut, i))
    return Math.max(0, ...starts) + Math.max(BLOWING / 3, cut.inDur)
  },

  render(env) {
    const { H, cut, sc, lt, ltb, pOut } = env
    const { font, style, rise, wob, motes } = cut.params
    const { seed } = cut
    const { cells, k } = bubblesOf(env)
    if (!cells.length) return null
    if (motes && env.pass === 'main') drawMotes(env)

    const lift = (-risingSpeed(cut, rise * H, cells, k) * ltb) / env.pace
    const swell = 1 + 0.35 * E.outCubic(pOut)
    const brush = furniture(env).fainter(remaining(env))
    const ghosts = gIn(env)
    const boxes = cells.map(({ ch, i, ...cell }) => {
      const from = blownAt(cut, i)
      if (isBlank(ch) || lt <= from) return null
      const grown = E.outBack(ramp(lt, from, BLOWING), 2.2)
      const large = isKanji(ch) ? 1 : isSmallKana(ch) || isPunct(ch) ? 0.7 : 0.86
      const radius = 0.5 * k * large * lerp(0.94, 1.06, r(seed, i, 5))
      const phase = TAU * r(seed, i, 7)
      const x = cell.x + 0.1 * radius * Math.sin(1.6 * wob * ltb + phase) + 0.1 * k * rs(seed, i, 8)
      const sway = 0.06 * radius * Math.cos(1.2 * ltb + phase) + 0.14 * k * rs(seed, i, 10)
      const y = cell.y + lift * (0.7 + 0.6 * r(seed, i, 9)) + sway

      const bubble = [x, y, radius * grown * swell] as const
      const solid = style === 'solid' || (style === 'mixed' && r(seed, i, 11) < 0.4)
      const fill = plateCol(i % 3 === 1 ? [sc.accent, sc.ink] : [sc.ink, sc.accent], sc)
      if (solid) brush.dots([bubble], fill, 1, { ghosts })
      else drawSoap(brush, bubble, radius, sc.fg, ghosts)
      const color = solid ? textOnPlate(fill, sc) : sc.fg
      const glyph = {
        text: ch,
        font,
        size: 1.05 * radius * Math.min(1, grown),
        x,
        y,
        color,
        plate: solid ? fill : undefined,
      }
      return mainDraw(env, { ...glyph, noHold: plateHold(env), mi: miAt(env, from) })
    })
    return boxes.reduce(unionBB, null)
  },
})
