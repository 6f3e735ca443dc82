import type { BBox, DrawEnv } from '../contract'

type MaybeBox = BBox | null | undefined

/** The box around two boxes, either of which may be missing. */
export const unionBB = (a: MaybeBox, b: MaybeBox): BBox | null => {
  if (!a || !b) return a ?? b ?? null
  const x0 = Math.min(a.x0, b.x0)
  const y0 = Math.min(a.y0, b.y0)
  const x1 = Math.max(a.x1, b.x1)
  const y1 = Math.max(a.y1, b.y1)
  return { x0, y0, x1, y1, cx: (x0 + x1) / 2, cy: (y0 + y1) / 2, boxes: [] }
}

/** The box, or one over the middle of the frame to stand in for it. */
export const centerBB = ({ W, H }: Pick<DrawEnv, 'W' | 'H'>, box: MaybeBox): BBox =>
  box ?? { x0: 0.35 * W, y0: 0.4 * H, x1: 0.65 * W, y1: 0.6 * H, cx: W / 2, cy: H / 2, boxes: [] }
