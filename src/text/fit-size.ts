import type { FontKey, TextItem } from '../contract'
import { measure } from './layout'

/** The size at which the text fills the box, one way or the other. */
export const fitSize = (
  text: string,
  font: FontKey | undefined,
  maxW: number,
  maxH: number,
  opt?: Partial<TextItem>,
): number => {
  const { w, h } = measure({ text, font, size: 100, x: 0, y: 0, track: 0, ...opt })
  return 100 * Math.min(maxW / Math.max(1, w), maxH / Math.max(1, h))
}
