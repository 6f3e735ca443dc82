import type { Ctx, DrawEnv, Glyph, LyricItem, Point, TextItem } from '../../contract'
import { lum } from '../../core'
import { clipHalf, measured, type Polygon } from '../../glyphs'
import {
  arriving,
  clipLocal,
  drawTwin,
  type Extent,
  type Order,
  pathPoly,
  rectPts,
  restingGlyphs,
  type SeenGlyph,
  stg,
} from '../../kit'
import { glyphCount } from '../../text'

/** The colour of light too strong to look at: white, or on a light ground the accent. */
export const hotOf = ({ sc }: Pick<DrawEnv, 'sc'>): string => (lum(sc.bg) < 0.5 ? '#ffffff' : sc.accent)

/** Every second glyph of a line; where a layout makes each an item of its own, every second item. */
export const isOdd = ({ text, mi = 0 }: LyricItem, { ci }: Glyph): boolean =>
  (ci + (glyphCount(text) > 1 ? 0 : Math.round(mi))) % 2 === 1

/** Only flat text comes in pieces. Any other needs another way to arrive. */
export const hasPieces = ({ fill, gradient }: LyricItem): boolean => fill !== false && !gradient

/** How far neighbouring cut-outs reach into each other, so that no seam shows: little more than a pixel. */
export const seamOf = ({ scale }: Pick<DrawEnv, 'scale'>): number => 1.2 / scale

/** A shape in the item's space, by the text's box. */
export type Shape = (ctx: Ctx, box: Extent) => void

/** Draws the item once more, as far as it lies in a shape. For hooks. */
export const drawWithin = (
  env: DrawEnv,
  it: LyricItem,
  shape: Shape,
  changes: Partial<TextItem> = {},
): void => {
  const copy = { ...it, ...changes }
  clipLocal(copy, shape)
  drawTwin(env, copy, changes)
}

/** The cell that a glyph is uncovered in, `pad` wider than its box. */
export const cellOf = ({ x, y, w, h }: SeenGlyph, pad: number): Point[] =>
  rectPts(x - w / 2 - pad, y - h / 2 - pad, w + 2 * pad, h + 2 * pad)

/** What of a shape lies in a glyph's cell. */
const inCell = (shape: readonly Point[], { x, y, w, h }: SeenGlyph, pad: number): Point[] => {
  let rest = shape as Polygon
  for (const side of [-1, 1]) {
    rest = clipHalf(rest, 1, 0, x + side * (w / 2 + pad), -side)
    rest = clipHalf(rest, 0, 1, y + side * (h / 2 + pad), -side)
  }
  return rest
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
  pad: number,
  shapeOf: (q: number, glyph: SeenGlyph) => Point[],
): void => {
  it.charFns.push(arriving(p, order, spread, () => ({}))) // the next one's edge may reach into this cell
  clipLocal(it, (ctx) => {
    const { N } = measured(it).lay
    for (const glyph of restingGlyphs(it)) {
      const q = stg(p, order(glyph.g.i, N, glyph.g), spread)
      if (q > 0) pathPoly(ctx, q < 1 ? inCell(shapeOf(q, glyph), glyph, pad) : cellOf(glyph, pad))
    }
  })
}
