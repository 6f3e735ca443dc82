import type { BBox, TextItem } from '../../contract'
import { fitSize, itemBox } from '../../text'

/** The item at the size at which it fills w x h, but no larger than `most`. */
export const fitted = <I extends Omit<TextItem, 'size' | 'x' | 'y'>>(
  it: I,
  w: number,
  h: number,
  most = Number.POSITIVE_INFINITY,
): I & { size: number } => ({
  ...it,
  size: Math.min(most, fitSize(it.text, it.font, w, h, { ...it, size: 100 })),
})

/**
 * Where an item stands when nothing moves it: for what is drawn about it, and for a layout to answer with
 * while `mainDraw` shows nothing yet. Ask before the draw, which changes the item.
 */
export const restBox = (it: TextItem): BBox & { w: number; h: number } => ({
  ...itemBox({ ...it }),
  boxes: [],
})
