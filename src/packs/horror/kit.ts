/** What the set's recipes share: its darkness, its television snow, and the dates that its cameras print. */
import type { DrawEnv, Glyph, GlyphOp, LyricItem, Picture, Rng, Scheme, StylePack } from '../../contract'
import { h, mix, padNumber, r, saved } from '../../core'
import { flat, greyTile, isDark, lBox, type Rect } from '../../kit'
import { fontsOf } from '../../styles'
import { splitLines } from '../../text'

/** The colour of darkness over the scheme's ground. */
export const nightOf = ({ bg }: Scheme): string => mix(bg, '#000000', isDark(bg) ? 0.72 : 0.9)

/** Four tiles of television snow, named by any whole number: show another with every step. */
const snow =
  (w: number, high: number, darker: number, salt: number) =>
  (k: number): Picture =>
    greyTile(`snow|${salt}|${k & 3}`, w, high, (x, y) => r(w * y + x, k & 3, salt) ** darker)

export const snowTile = snow(128, 96, 1.3, 5511)
const coarseTile = snow(96, 72, 1.4, 4411)

/**
 * Covers a rectangle with coarse snow, in the main pass. Two screens with seeds of their own don't show the
 * same.
 */
export const drawSnow = (env: DrawEnv, [x, y, w, high]: Rect, a: number, seed: number): void => {
  const { ctx, pass, step } = env
  if (pass !== 'main' || !(a > 0.003)) return
  const left = Math.floor(32 * r(seed, step, 1))
  const top = Math.floor(24 * r(seed, step, 2))
  saved(ctx, () => {
    ctx.globalAlpha = Math.min(1, a)
    ctx.imageSmoothingEnabled = false
    ctx.drawImage(coarseTile(step + seed), left, top, 96 - left, 72 - top, x, y, w, high)
  })
}

/** The lyric in lines of about `per` characters. */
export const inLines = (text: string, per: number): string => splitLines(flat(text), per)

/** A day between 1987 and 2005, as "1994/07/23". */
export const fakeDate = (seed: number, between = '/'): string =>
  [1987 + (h(seed, 1) % 19), padNumber(1 + (h(seed, 2) % 12)), padNumber(1 + (h(seed, 3) % 28))].join(between)

/** A clock that stood between two and four in the morning, `t` seconds later. */
export const fakeTime = (seed: number, t = 0): string => {
  const time = 7200 + (h(seed, 4) % 7200) + Math.floor(Math.max(0, t))
  return [Math.floor(time / 3600) % 24, Math.floor(time / 60) % 60, time % 60]
    .map((n) => padNumber(n))
    .join(':')
}

/** A face that looks written by hand, or one of the style's quieter ones. */
export const handOf = (rng: Rng, style: StylePack): string =>
  rng.chance(0.75) ? 'klee' : rng.pick(fontsOf(style, ['body', 'serif']))

/** A glyph's width as it turns about: edge on, it is still a thin line. */
export const neverFlat = (wide: number): number => (Math.abs(wide) < 0.04 ? 0.04 : wide)

/** Draws the line out sideways about its middle, glyph by glyph. At -1 it stands there as in a mirror. */
export const mirrored = (it: LyricItem, wide: number): ((g: Glyph) => GlyphOp) => {
  const { cx } = lBox(it)
  return (g) => ({ sx: neverFlat(wide), dx: (cx - g.x * it.sx) * (1 - wide) })
}
