import type { Measure, TextItem } from '../contract'
import { measure } from './layout'

/** The item's measure, kept on it until `resetLayout`: a recipe that resizes the text has it taken anew. */
export const measured = (it: TextItem): Measure => (it._m ??= measure(it))

/** How an item stands to its x: columns are centred on it, whatever holds along them. */
export const alignX = (it: TextItem) => (it.vertical ? 'center' : it.align)

/** Where an item stands before it is turned. */
export const itemBox = (it: TextItem) => {
  const { w, h } = measured(it)
  const align = alignX(it)
  const x0 = align === 'left' ? it.x : it.x - (align === 'right' ? w : w / 2)
  const y0 = it.vertical && it.align === 'left' ? it.y : it.y - h / 2
  return { x0, y0, x1: x0 + w, y1: y0 + h, w, h, cx: x0 + w / 2, cy: y0 + h / 2 }
}
