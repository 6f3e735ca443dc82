import type { Glyph, GlyphOp, LyricItem } from '../../contract'
import { turned } from './item-space'

type Span = readonly [number, number]

/** A glyph's `clipX` or `clipY` that cuts nothing off. */
export const OPEN: [number, number] = [-2, 2]

/**
 * Lets a glyph be seen only through a window that stands still while `op` moves and scales the glyph. The
 * window reaches over `x` and `y` of the item's space; it is open to the sides that are left out.
 */
export const throughWindow = (it: LyricItem, g: Glyph, op: GlyphOp, x?: Span, y?: Span): GlyphOp => {
  const { dx = 0, dy = 0, s = 1, sx = 1, sy = 1 } = op
  const kx = it.sx * s * sx
  const ky = it.sy * s * sy
  const share = (span: Span | undefined, centre: number, length: number): [number, number] =>
    span ? [(span[0] - centre) / length, (span[1] - centre) / length] : OPEN
  const gx = (g.x + g.vx) * it.sx + dx
  const gy = (g.y + g.vy) * it.sy + dy
  if (!g.r90) return { ...op, clipX: share(x, gx, g.w * kx), clipY: share(y, gy, g.h * ky) }
  // A glyph on its side: its own right is the item's down, its own down the item's left.
  const [right, left] = share(x, gx, -g.w * ky)
  return { ...op, clipX: share(y, gy, g.h * kx), clipY: x ? [left, right] : OPEN }
}

/**
 * Shows only a part of a glyph, between two places on its way from left to right, or from top to bottom: -0.5
 * and 0.5 are its edges.
 */
export const shownPart = ({ r90 }: Glyph, x?: [number, number], y?: [number, number]): GlyphOp => {
  if (!r90) return { clipX: x, clipY: y }
  return { clipX: y, clipY: x && [-x[1], -x[0]] } // a glyph on its side
}

/** Draws out a glyph across the item and down it, also one on its side. */
export const drawnOut = ({ r90 }: Glyph, wide: number, high: number): GlyphOp =>
  r90 ? { sx: high, sy: wide } : { sx: wide, sy: high }

interface LineMove {
  /** On in the line, and down from it: to the left of a column. */
  along?: number
  below?: number
  /** Scales in these directions. Never 0: see `GlyphOp`. */
  long?: number
  high?: number
}

/** Moves and draws out a glyph by the directions of its line, also one on its side. */
export const byLine = (
  vertical: boolean | undefined,
  g: Glyph,
  { along = 0, below = 0, long = 1, high = 1 }: LineMove,
): GlyphOp =>
  vertical
    ? { dx: -below, dy: along, ...drawnOut(g, high, long) }
    : { dx: along, dy: below, ...drawnOut(g, long, high) }

/** Moves a glyph to the right and down in the frame, however the text lies. */
export const frameMove = ({ rot }: Pick<LyricItem, 'rot'>, right: number, down: number): GlyphOp => {
  const [dx, dy] = turned(right, down, -rot)
  return { dx, dy }
}

/** Turns a glyph about a point, given from its centre. */
export const hinged = (rot: number, x: number, y: number): GlyphOp => {
  const [tx, ty] = turned(x, y, rot)
  return { rot, dx: x - tx, dy: y - ty }
}

/** A sign in a glyph's place: one for a letter is as narrow as the letter, so that signs don't overlap. */
export const signFor = ({ w, h: high }: Glyph, size: number, ch: string): GlyphOp => ({
  ch,
  sx: Math.min(1, (1.2 * Math.min(w, high)) / size),
})
