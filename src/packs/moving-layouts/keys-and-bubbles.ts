/** Every glyph has a thing of its own: a key that is typed, a bubble that rises. */
import type { DrawEnv, Scheme } from '../../contract'
import { clamp, E, h, isKanji, isPunct, isSmallKana, lerp, mix, r, romaji, rr, rs, TAU } from '../../core'
import {
  darkOf,
  furniture,
  gIn,
  isBlank,
  lightOf,
  miAt,
  plateCol,
  plateHold,
  presence,
  type Rect,
  ramp,
  remaining,
  shortSide,
  textOnPlate,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { beatFrom, cellRows } from './kit'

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

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, style, stagger, accent, legend, plate } = cut.params
    const { seed } = cut
    const many = [...cut.text.trim()].length > 8
    const { cells, k } = cellRows(env, cut.text, {
      most: W < H ? 4 : many ? 5 : 10,
      aspect: 1.06,
      gap: 0.16,
      aside: stagger ? 0.25 : 0,
      widest: 0.26 * shortSide(env),
    })
    const n = cells.length
    if (!n) return null
    const deep = 0.15 * k
    const corner = 0.16 * k
    const inset = 0.09 * k
    const left = remaining(env)
    const brush = furniture(env)
    brush.a = left

    if (plate) {
      const [xs, ys] = [cells.map(({ x }) => x), cells.map(({ y }) => y)]
      const [x0, y0] = [Math.min(...xs) - 0.72 * k, Math.min(...ys) - 0.72 * k]
      const wide = Math.max(...xs) + 0.72 * k - x0
      const high = Math.max(...ys) + 0.72 * k + deep - y0
      const board: Rect = [x0, y0, wide, high * presence(env, E.outExpo, 0.35), 1.4 * corner]
      brush.rects([board], mix(sc.bg, sc.fg, 0.1))
      brush.frames([board], sc.sub, 1)
    }

    const wait = clamp((0.38 * cut.dur) / n, 0.05, 0.13)
    const again = 0.14 + n * wait + 0.3
    const { since, index } = beatFrom(env, again, 0.55)
    const struck = lt > again ? h(seed, index, 3) % n : -1
    const boxes = cells.map(({ ch, i, x, y }) => {
      const popped = E.outBack(ramp(lt, 0.025 * i, 0.2), 1.6)
      if (isBlank(ch) || popped <= 0 || left <= 0) return null
      const typed = 0.14 + i * wait
      const down = Math.max(pressed(lt - typed), struck === i ? pressed(since) : 0)
      const coloured = n > 2 && i === accent % n
      const [face, side, print] = keyColours(sc, style, coloured)
      const sunk = 0.75 * deep * down
      const part = (into: number, top: number, high: number, radius: number): Rect => {
        return [
          x + (into - k / 2) * popped,
          y + (top - k / 2) * popped,
          (k - 2 * into) * popped,
          high * popped,
          radius * popped,
        ]
      }
      const top = part(inset, sunk + 0.35 * inset, k - 2.1 * inset, 0.7 * corner)
      brush.rects([part(0, 0.35 * deep, k + 0.65 * deep, corner)], side, 1, { ghosts: gIn(env) })
      brush.rects([part(0.5 * inset, sunk, k - 0.9 * inset, 0.85 * corner)], mix(face, side, 0.35))
      brush.rects([top], face)
      if (style === 'dark' && !coloured) brush.frames([top], sc.sub, 1)
      if (legend && lt > typed) {
        const [lx, ly] = [x + 1.9 * inset - k / 2, y + 1.7 * inset - k / 2 + sunk]
        brush.label(romaji(ch)?.toUpperCase() ?? '', lx, ly, {
          size: 0.13 * k,
          track: 0,
          color: print,
          alpha: 0.7,
        })
      }
      return mainDraw(env, {
        text: ch,
        font,
        size: 0.52 * k * Math.min(1, popped),
        x,
        y: y + (sunk - 0.03 * k) * popped,
        color: print,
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
  const motes = Array.from({ length: 14 }, (_, m) => {
    const speed = rr(0.05, 0.12, seed, m, 1) // × H a second
    const y = 1.08 * H - wrap(ltb * speed + 1.2 * r(seed, m, 2), 1.2) * H
    const x = rr(0.04, 0.96, seed, m, 3) * W + 0.012 * short * Math.sin(1.7 * ltb + m)
    return [x, y, rr(0.006, 0.02, seed, m, 4) * short] as const
  })
  furniture(env).rings(motes, sc.sub, Math.max(1, 0.0016 * short), 0.45 * presence(env, E.outExpo, 0.5))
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

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut } = env
    const { font, style, rise, wob, motes } = cut.params
    const { seed, dur } = cut
    const { cells, k } = cellRows(env, cut.text, {
      most: W < H ? 4 : 7,
      aspect: 1.1,
      gap: 0.12,
      aside: 0.25,
      widest: 0.3 * shortSide(env),
    })
    if (!cells.length) return null
    if (motes && env.pass === 'main') drawMotes(env)

    // They pass the middle halfway through, and a long cut does not carry them out of the frame.
    const room = Math.min(...cells.map(({ y }) => y)) - 0.75 * k
    const travel = Math.min(rise * H * dur, Math.max(0, 1.5 * room))
    const lift = travel * (0.5 - ltb / dur)
    const swell = 1 + 0.35 * E.outCubic(pOut)
    const brush = furniture(env)
    brush.a = remaining(env)
    const ghosts = gIn(env)

    const floating = cells
      .filter(({ ch }) => !isBlank(ch))
      .map(({ ch, i, x, y }) => {
        const from = 0.04 + 0.05 * i + 0.08 * r(seed, i, 6)
        const grown = E.outBack(ramp(lt, from, 0.3), 2.2)
        const large = isKanji(ch) ? 1 : isSmallKana(ch) || isPunct(ch) ? 0.7 : 0.86
        const radius = 0.5 * k * large * lerp(0.94, 1.06, r(seed, i, 5))
        const phase = TAU * r(seed, i, 7)
        const cx = x + 0.1 * radius * Math.sin(1.6 * wob * ltb + phase) + 0.1 * k * rs(seed, i, 8)
        const sway = 0.06 * radius * Math.cos(1.2 * ltb + phase) + 0.14 * k * rs(seed, i, 10)
        const cy = y + lift * (0.7 + 0.6 * r(seed, i, 9)) + sway
        const solid = style === 'solid' || (style === 'mixed' && r(seed, i, 11) < 0.4)
        const fill = plateCol(i % 3 === 1 ? [sc.accent, sc.ink] : [sc.ink, sc.accent], sc)
        const size = 1.05 * radius * Math.min(1, grown)
        return { ch, from, size, x: cx, y: cy, R: radius * grown * swell, fill: solid ? fill : null }
      })

    const soap = floating.filter(({ fill }) => !fill)
    const films = soap.map(({ x, y, R }) => [x, y, R] as const)
    const shines = soap.map(({ x, y, R }) => [x, y, 0.78 * R, 200, 245] as const)
    const glints = soap.map(({ x, y, R }) => [x + 0.52 * R, y - 0.52 * R, 0.05 * R] as const)
    brush.dots(films, sc.fg, 0.07)
    brush.rings(films, sc.fg, Math.max(1.2, 0.016 * k), 0.85, { ghosts })
    brush.arcs(shines, sc.fg, Math.max(1.5, 0.032 * k), 0.9)
    brush.dots(glints, sc.fg, 0.9)
    const boxes = floating.map(({ ch, from, size, x, y, R, fill }) => {
      if (fill) brush.dots([[x, y, R]], fill, 1, { ghosts })
      const color = fill ? textOnPlate(fill, sc) : sc.fg
      const glyph = { text: ch, font, size, x, y, color }
      return mainDraw(env, { ...glyph, noHold: plateHold(env), mi: miAt(env, from) })
    })
    return boxes.reduce(unionBB, null)
  },
})
