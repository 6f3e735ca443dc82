/** Text that shows glyph by glyph, and of each only a part. */
import type { BBox, LyricItem, Point } from '../../contract'
import { SPARED } from '../../glyphs'
import { measured } from '../../text'
import { boxAbout } from '../layouts/boxes'
import { pathPoly } from '../paths'
import { cutTo } from '../shapes'
import { restingGlyphs, type SeenGlyph } from './glyph-lists'
import { type Order, stg } from './glyph-order'
import { clipLocal } from './item-space'

/** The cell that a glyph is uncovered in, wider than its box: strokes stand out. */
export const cellOf = ({ size }: LyricItem, { x, y, w, h }: SeenGlyph): BBox =>
  boxAbout(x, y, w + 0.24 * size, h + 0.24 * size)

/**
 * Uncovers the glyphs one after another, each in its own cell: of one on its way, only what lies in a shape
 * shows. Its points must go round clockwise.
 */
export const uncovering = (
  it: LyricItem,
  p: number,
  order: Order,
  spread: number,
  shapeOf: (q: number, glyph: SeenGlyph) => readonly Point[],
): void => {
  // The edge of one that has yet to come may reach into the cell beside it.
  it.charFns.push((i, g, n) => (stg(p, order(i, n, g), spread) > 0 ? null : SPARED))
  clipLocal(it, (ctx) => {
    const { N } = measured(it).lay
    for (const glyph of restingGlyphs(it)) {
      const q = stg(p, order(glyph.g.i, N, glyph.g), spread)
      const cell = cellOf(it, glyph)
      const { x0, y0, x1, y1 } = cell
      if (q >= 1) ctx.rect(x0, y0, x1 - x0, y1 - y0)
      else if (q > 0) pathPoly(ctx, cutTo(shapeOf(q, glyph), cell))
    }
  })
}
