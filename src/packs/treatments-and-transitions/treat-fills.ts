/** What the letters are filled with. Stops run down each of them, from its head to its foot. */
import { clamp, contrast, E, fitContrast, lerp, lum, mix, smooth, TAU } from '../../core'
import { accentFor, alive, firstOK, inPieces, isDark, ramp, remaining, sized, wrap } from '../../kit'
import { keepGradientReadable } from '../../motion'
import { treat } from '../../recipe'
import { isPlated, toldApart } from './kit'

type Stops = [offset: number, colour: string][]

const CLEAR = 'rgba(0, 0, 0, 0)'

/** Letters of polished metal, with a hard horizon across them. */
export const chrome = treat({
  name: 'クローム',
  tags: ['pop', 'graphic'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['silver', 'silver', 'sunset']),
    h: rng.range(0.5, 0.56), // the horizon
  }),
  apply(env, it, { v, h }) {
    if (!alive(it) || inPieces(env, it)) return
    const text = it.color
    const light = lum(text) > 0.42
    const bright = (k: number) => mix(text, '#FFFFFF', k)
    const dark = (k: number) => mix(text, '#000000', k)
    const accent = accentFor(env.sc, text, 1.3)
    const ground =
      v === 'sunset'
        ? [mix(accent, '#FFFFFF', 0.5), accent]
        : [bright(light ? 0.75 : 0.42), dark(light ? 0.12 : 0.25)]
    const horizon = dark(light ? 0.62 : 0.45)
    it.gradient = [
      [0.08, light ? '#FFFFFF' : bright(0.55)],
      [h, light ? dark(0.42) : text],
      [h, horizon],
      [h + 0.03, horizon],
      [h + 0.03, ground[0]],
      [0.94, ground[1]],
    ]
    it.strokeColor = dark(light ? 0.7 : 0.35)
    sized(it, (size) => ({ stroke: Math.max(1.2, 0.022 * size) }))
  },
})

/** The scheme's colours drift through the letters, or step on from letter to letter. */
export const rainbow = treat({
  name: '虹色',
  tags: ['pop', 'emotional'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['drift', 'drift', 'steps']),
    sp: rng.range(0.28, 0.45), // colours from letter to letter
    dir: rng.chance(0.5) ? 1 : -1,
  }),
  apply(env, it, { v, sp, dir }) {
    if (!alive(it) || isPlated(env, it)) return
    const { sc, ltb } = env
    const { bg, fg, accent, accent2, ghostA, ghostB, sub } = sc
    const others = toldApart([accent, accent2, ghostA, ghostB, sub], bg, 1.8, 1.25, [it.color])
    const colours = [it.color, ...others]
    if (colours.length < 3) colours.push(fitContrast(mix(accent, accent2 || fg, 0.5), bg, 2))

    const n = colours.length
    const from = Math.trunc(it.mi ?? 0) // the next item of a layout goes on from here
    it.charFns.push((i) => {
      if (v === 'steps') return { color: colours[wrap(i + from + Math.floor(2.2 * ltb) * dir, n)] }
      const place = wrap((i + from) * sp - 0.75 * ltb * dir, n)
      const k = Math.min(Math.floor(place), n - 1)
      return { color: mix(colours[k], colours[(k + 1) % n], smooth(0.3, 0.7, place - k)) }
    })
  },
})

/** Hollow letters fill up with water to a level that bobs, and run dry as they leave. */
export const waterline = treat({
  name: '水位',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.6,
  plan: (rng) => ({
    lvl: rng.range(0.46, 0.58),
    c: rng.int(0, 1), // the water is of an accent's colour, or of the text's
    k: rng.range(0.02, 0.026), // the outline, × size
  }),
  apply(env, it, { lvl, c, k }) {
    if (!alive(it, 0.5) || inPieces(env, it)) return
    const { sc, lt, ltb, pass } = env
    const text = it.color
    const water = c ? accentFor(sc, text, 1.3) : text
    const surface = mix(water, '#FFFFFF', isDark(water) ? 0.35 : 0.5)
    const full = E.inOutCubic(ramp(lt, it.delay + 0.05, 0.8)) * remaining(env)
    const bobbing = 0.022 * Math.sin(2.6 * ltb + Math.trunc(it.mi ?? 0)) * full
    const level = lerp(1.02, lvl, full) + bobbing // above 1 the letters are empty
    const stops: Stops = [
      [0, CLEAR],
      [clamp(level), CLEAR],
      [clamp(level), surface],
      [clamp(level + 0.025), surface],
      [clamp(level + 0.025), water],
      [1, water],
    ]
    // The last stop reaches on below the letter: the tails of empty ones would be full.
    it.gradient = level < 1 ? stops : [CLEAR, CLEAR]
    keepGradientReadable(it)
    if (pass !== 'main') it.fill = false
    it.strokeColor = text
    sized(it, (size) => ({ stroke: Math.max(1.3, size * k) }))
  },
})

/** A glint passes down through the letters again and again, or a tide rises and falls in them. */
export const gradientSweep = treat({
  name: '光沢スイープ',
  tags: ['pop', 'emotional'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['glint', 'glint', 'tide']),
    per: rng.range(1.5, 2.3), // seconds
    ph: rng.range(0, 1),
  }),
  apply(env, it, { v, per, ph }) {
    if (!alive(it) || inPieces(env, it)) return
    const { sc, ltb } = env
    const text = it.color
    const turns = ltb / per + ph
    if (v === 'tide') {
      const water = accentFor(sc, text, 1.5)
      const surface = mix(water, '#FFFFFF', 0.45)
      const level = 0.52 + 0.3 * Math.sin(TAU * turns)
      it.gradient = [
        [0, text],
        [level - 0.02, text],
        [level - 0.02, surface],
        [level + 0.01, surface],
        [level + 0.01, water],
        [1, water],
      ]
      keepGradientReadable(it)
      return
    }
    const { bg, accent, accent2, ghostA, ghostB } = sc
    const shows = (c: string) => lum(c) > 0.3 && contrast(c, text) >= 1.3
    const shine =
      lum(text) > 0.6
        ? firstOK([accent, accent2, ghostA, ghostB], shows, mix(text, bg, 0.45))
        : mix(text, '#FFFFFF', 0.72)
    const at = 1.7 * wrap(turns, 1) - 0.35
    const width = 0.13
    const stops: Stops = [
      [at - width, text],
      [at, shine],
      [at + 0.35 * width, shine],
      [at + 1.2 * width, text],
    ]
    it.gradient = [
      [0, text],
      ...stops.map(([offset, colour]): Stops[0] => [clamp(offset), colour]),
      [1, text],
    ]
  },
})
