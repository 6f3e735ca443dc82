import type { DrawEnv, FontKey } from '../contract'
import { clamp } from '../core'
import { FONTS, hasFont } from '../fonts'

/** How far the lettering of a cut with weight growth has grown: hairline at 0, heavy at 1. */
export const weightNow = ({ cut, ltb }: Pick<DrawEnv, 'cut' | 'ltb'>): number => {
  const span = clamp(cut.dur / 2, 0.5, 1.4)
  const k = clamp(ltb / span)
  return 0.001 + (1 - (1 - k) ** 3) * 0.999
}

/** The canvas `font` of the variable face nearest to a key, grown to `e`. */
export const varFontCSS = (key: FontKey | undefined, px: number, e: number): string => {
  const entry = hasFont(key) ? FONTS[key] : null
  const serif = entry?.kind === 'mincho'
  const weight = Math.round(serif ? 200 + 700 * e : 100 + 800 * e)
  return `${weight} ${px.toFixed(2)}px "Noto ${serif ? 'Serif' : 'Sans'} JP",${entry?.fb ?? 'sans-serif'}`
}
