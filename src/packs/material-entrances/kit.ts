import type {
  Ctx,
  DrawEnv,
  Glyph,
  GlyphFn,
  LyricItem,
  PieceShape,
  PieceTransform,
  TextItem,
} from '../../contract'
import { lum } from '../../core'
import { PID } from '../../glyphs'
import { clipLocal, drawTwin, type Extent } from '../../kit'
import { glyphCount, measured } from '../../text'

/** The colour of light too strong to look at: white, or on a light ground the accent. */
export const hotOf = ({ sc }: Pick<DrawEnv, 'sc'>): string => (lum(sc.bg) < 0.5 ? '#ffffff' : sc.accent)

/** Every second glyph of a line; where a layout makes each an item of its own, every second item. */
export const isOdd = ({ text, mi = 0 }: LyricItem, { ci }: Glyph): boolean =>
  (ci + (glyphCount(text) > 1 ? 0 : Math.round(mi))) % 2 === 1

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

/**
 * Brings in the strokes of the text: each takes the poses while its progress goes from 0 to 1. Text that does
 * not come in pieces has a function for its glyphs, `whole`, and does that instead.
 */
export const strokeByStroke = (
  it: LyricItem,
  p: number,
  whole: GlyphFn | null,
  progress: (i: number, n: number, j: number, piece: PieceShape) => number,
  pose: (q: number, i: number, j: number, ox: number, oy: number, g: Glyph) => PieceTransform,
): void => {
  if (p >= 1) return // entrances in pieces are asked for more than their time
  if (whole) {
    it.charFns.push(whole)
    return
  }
  const { N } = measured(it).lay
  it.pieceFns.push((i, j, piece, ox, oy, g) => {
    const q = progress(i, N, j, piece)
    if (q <= 0) return null
    return q < 1 ? pose(q, i, j, ox, oy, g) : PID
  })
}
