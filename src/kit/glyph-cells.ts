/** Text that shows glyph by glyph, and of each only a part. */
import type { LyricItem, Point } from '../contract'
import { clipHalf, measured, type Polygon } from '../glyphs'
import { restingGlyphs, type SeenGlyph } from './glyph-lists'
import { arriving, type Order, stg } from './glyph-order'
import { clipLocal } from './item-space'
import { rectPts } from './outlines'
import { pathPoly } from './paths'

/** The cell that a glyph is uncovered in, wider than its box: strokes stand out. Clockwise from the top left. */
export const cellOf = ({ size }: LyricItem, { x, y, w, h }: SeenGlyph): Point[] => {
  const pad = 0.12 * size
  return rectPts(x - w / 2 - pad, y - h / 2 - pad, w + 2 * pad, h + 2 * pad)
}

/** What of a shape lies in a cell. */
const within = ([[left, top], , [right, foot]]: readonly Point[], shape: readonly Point[]): Point[] => {
  const beside = clipHalf(clipHalf(shape as Polygon, 1, 0, left, 1), 1, 0, right, -1)
  return clipHalf(clipHalf(beside, 0, 1, top, 1), 0, 1, foot, -1)
}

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
  it.charFns.push(arriving(p, order, spread, () => ({}))) // the next one's edge may reach into this cell
  clipLocal(it, (ctx) => {
    const { N } = measured(it).lay
    for (const glyph of restingGlyphs(it)) {
      const q = stg(p, order(glyph.g.i, N, glyph.g), spread)
      const cell = cellOf(it, glyph)
      if (q > 0) pathPoly(ctx, q < 1 ? within(cell, shapeOf(q, glyph)) : cell)
    }
  })
}
