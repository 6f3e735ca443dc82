/** Letters that are drawn, or bordered, with strokes. Widths and distances are shares of the text's size. */
import type { DrawEnv, LyricItem } from '../../contract'
import { contrast, h, lum, mix, r, rgba } from '../../core'
import {
  accentFor,
  addPost,
  addPre,
  alive,
  type Direction,
  drawTwin,
  firstOK,
  flatIn,
  inOneColour,
  inPieces,
  isDark,
  sized,
} from '../../kit'
import { resizeText } from '../../motion'
import { treat } from '../../recipe'
import { glyphCount } from '../../text'
import { addUnder, mayCopy, shifted } from './kit'

/**
 * The text's outline once more, so wide, in one colour. Trap: in a face whose strokes cross, a thin one keeps
 * outside of the letter, unless `more` asks for `strokeCentred`.
 */
const drawOutline = (
  env: DrawEnv,
  it: LyricItem,
  color: string,
  stroke: number,
  more: Partial<LyricItem> = {},
) => drawTwin(env, it, { ...flatIn(color), fill: false, strokeUnder: false, stroke, ...more })

/** Neon tubes in the shape of the letters, that shine, and now and then flicker. */
export const neonOutline = treat({
  name: 'ネオン管',
  tags: ['glitch', 'emotional', 'pop'],
  w: 0.8,
  plan: (rng) => ({ k: rng.range(0.024, 0.032), fl: rng.chance(0.75) }),
  apply(env, it, { k, fl }) {
    if (!alive(it, 0.5) || inPieces(env, it)) return
    const { cut, sc, step } = env
    const { bg, accent, accent2, ghostA, ghostB } = sc
    const text = it.color
    const dark = isDark(bg)
    const shines = (c: string) =>
      dark ? lum(c) > lum(bg) + 0.15 && contrast(c, text) >= 1.2 : contrast(c, bg) >= 1.8
    const light = firstOK([accent, accent2, ghostA, ghostB], shines, text)
    it.fill = false
    it.strokeColor = dark ? mix(text, '#FFFFFF', 0.4) : text
    sized(it, (size) => ({
      stroke: Math.max(1.4, size * k),
      shadow: { color: rgba(light, dark ? 1 : 0.7), blur: 0.07 * size },
    }))
    addUnder(env, it, () => {
      const shadow = { color: rgba(light, 0.9), blur: 0.16 * it.size }
      drawOutline(env, it, light, 4.5 * k * it.size, { alpha: it.alpha * (dark ? 0.22 : 0.16), shadow })
    })
    if (!fl) return
    const seed = h(cut.seed, Math.trunc(it.mi ?? 0) + 3, 41)
    it.charFns.push((i) => {
      const chance = r(seed, i, step)
      return chance < 0.05 ? { a: chance < 0.03 ? 0.22 : 0.6 } : null
    })
  },
})

/** Every stem is thickened by a stroke of its own colour. */
export const fauxBold = treat({
  name: '極太',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.5,
  safe: true,
  plan: (rng) => ({ k: rng.range(0.035, 0.05) }),
  apply(env, it, { k }) {
    if (!alive(it)) return
    it.strokeColor = it.color
    resizeText(it, 1, k)
    sized(it, (size) => ({ stroke: inPieces(env, it) ? 0 : Math.max(1, size * k) }))
  },
})

/** A hairline runs just inside every stroke. */
export const inline = treat({
  name: 'インライン',
  tags: ['editorial', 'pop', 'graphic'],
  w: 0.6,
  plan: (rng) => ({ a: rng.range(0.017, 0.022), b: rng.range(0.016, 0.021), c: rng.chance(0.3) }),
  apply(env, it, { a, b, c }) {
    if (!alive(it) || inPieces(env, it)) return
    const { bg, accent, accent2 } = env.sc
    const text = it.color
    const line = c ? firstOK([accent, accent2], (colour) => contrast(colour, text) >= 2, bg) : bg
    addPost(it, () => {
      if (env.pass !== 'main' || !mayCopy(env, it)) return
      drawOutline(env, it, line, 2 * (a + b) * it.size)
      drawOutline(env, it, text, 2 * a * it.size, { strokeCentred: true }) // gives the letter its edge back
    })
  },
})

/** The letters are a sticker, cut out with a broad paper border and put on a little askew. */
export const sticker = treat({
  name: 'シール縁',
  tags: ['pop', 'graphic'],
  w: 0.8,
  plan: (rng) => ({
    k: rng.range(0.13, 0.17), // the border
    rot: rng.range(2, 4) * (rng.chance(0.5) ? 1 : -1), // degrees
    sh: rng.range(0.035, 0.05), // how far its shadow falls
  }),
  apply(env, it, { k, rot, sh }) {
    if (!alive(it)) return
    const { bg, fg, ink, sub, accent, accent2, ghostA, ghostB } = env.sc
    const text = it.color
    const paper = firstOK([ink, fg, sub], (c) => lum(c) > 0.78, '#FFFFFF')
    const keyline = firstOK(
      [accent, accent2, ghostB, ghostA],
      (c) => contrast(c, paper) >= 2.2 && contrast(c, text) >= 1.8,
      '#111111',
    )
    const keylined = contrast(text, paper) < 2.5
    it.plate = keylined ? keyline : paper
    const longColumn = it.vertical && glyphCount(it.text) > 4
    if (!longColumn) it.rot += Math.trunc(it.mi ?? 0) % 2 ? -0.7 * rot : rot
    addPre(it, () => {
      if (env.pass !== 'main' || inPieces(env, it)) return
      const { size } = it
      const shadow = {
        color: `rgba(0, 0, 0, ${isDark(bg) ? 0.6 : 0.32})`,
        blur: 0.05 * size,
        dx: 0.015 * size,
        dy: sh * size,
      }
      // With its border in its colour, a recoloured letter would be a blot.
      const border = (colour: string, width: number, more?: Partial<LyricItem>) =>
        drawOutline(env, it, colour, width * size, { ...inOneColour(it, colour), ...more })
      border(mix(paper, '#000000', 0.16), k + 0.016, { shadow })
      border(paper, k)
      if (keylined) border(keyline, 0.07)
    })
  },
})

/** A hollow outline, and beside it the colour that has been printed off register. */
export const outlineOffset = treat({
  name: '版ズレ袋文字',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    d: rng.range(0.055, 0.08),
    dir: rng.pick<Direction>([
      [1, 1],
      [1, 1],
      [-1, 1],
      [1, 0.35],
      [0.4, 1],
    ]),
    k: rng.range(0.022, 0.03),
  }),
  apply(env, it, { d, dir, k }) {
    if (!alive(it) || inPieces(env, it)) return
    const colour = accentFor(env.sc, it.color, 1.4)
    it.fill = false
    it.strokeColor = it.color
    sized(it, (size) => ({ stroke: Math.max(1.4, size * k) }))
    addUnder(env, it, () => {
      const solid = { ...flatIn(colour), fill: true, stroke: 0 }
      drawTwin(env, it, { ...solid, ...shifted(it, dir, d * it.size) })
    })
  },
})
