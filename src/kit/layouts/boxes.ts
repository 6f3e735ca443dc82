import type { BBox, DrawEnv } from '../../contract'

/** A box by its edges: what a layout answers with when its lyric has none of its own. */
export const box = (x0: number, y0: number, x1: number, y1: number): BBox => ({
  x0,
  y0,
  x1,
  y1,
  cx: (x0 + x1) / 2,
  cy: (y0 + y1) / 2,
  boxes: [],
})

/** The box of a thing of w x h with its middle at (x, y). */
export const boxAbout = (x: number, y: number, w: number, h: number): BBox =>
  box(x - w / 2, y - h / 2, x + w / 2, y + h / 2)

/** Stands in for a lyric on the move that is nowhere in the frame. */
export const middleBox = ({ W, H }: Pick<DrawEnv, 'W' | 'H'>): BBox => box(0.3 * W, 0.4 * H, 0.7 * W, 0.6 * H)
