import type { FontKey } from '../contract'
import { faceOf } from './language-faces'

/** The canvas `font` of a key at `px`. */
export const fontCSS = (key: FontKey | undefined, px: number): string => {
  const { weight, family, fb } = faceOf(key)
  return `${weight} ${px.toFixed(2)}px ${family},${fb}`
}
