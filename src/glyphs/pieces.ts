import type { PieceShape } from '../contract'

/** A stroke, radical or dot of a glyph. Lengths in em; `area` leaves out soft edges and merged specks. */
export interface GlyphPiece extends PieceShape {
  /** Counts up while the engine runs, so it depends on what was drawn before: hash with `key`. */
  id: number
  /** The same in every run: from the character and the piece's place in it. */
  key: number
  /** White, with the ink's coverage as alpha; exactly as large as the piece. */
  cv: HTMLCanvasElement
  /** Pixels of `cv` per em. */
  res: number
  /** Kept by `fragments`. */
  frags?: Fragment[]
}

export interface DecomposedGlyph {
  ch: string
  /** Pixels per em. */
  res: number
  /** Largest first; none for a glyph without ink. */
  pieces: GlyphPiece[]
  /** Kept by `fragList`. */
  frags?: (GlyphPiece | GlyphFragment)[]
}

export type Polygon = [x: number, y: number][]

/** A convex part of a piece: vertices in em from the piece's centre, and their average. */
export interface Fragment {
  poly: Polygon
  cx: number
  cy: number
}

/**
 * A fragment as piece functions and drawing meet it: (fx, fy) from its piece's centre, (cx, cy) from the
 * glyph's.
 */
export interface GlyphFragment extends PieceShape {
  src: GlyphPiece
  poly: Polygon
  fx: number
  fy: number
}
