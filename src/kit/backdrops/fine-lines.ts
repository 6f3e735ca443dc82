import type { DrawEnv, Point } from '../../contract'
import { saved, TAU } from '../../core'

/** The surface, or a path that is kept. */
type Pen = Pick<Path2D, 'moveTo' | 'lineTo' | 'quadraticCurveTo'>

/** A curve that follows a line of points and rounds its corners. One that ends where it began is closed. */
export const curveThrough = (path: Pen, points: readonly Point[]): void => {
  const last = points.length - 1
  const closed = points[0][0] === points[last][0] && points[0][1] === points[last][1]
  const middle = (i: number): [number, number] => {
    const [x0, y0] = points[i]
    const [x1, y1] = points[i + 1]
    return [(x0 + x1) / 2, (y0 + y1) / 2]
  }
  path.moveTo(...(closed ? middle(0) : points[0]))
  for (let i = 1; i < last; i++) path.quadraticCurveTo(...points[i], ...middle(i))
  if (closed) path.quadraticCurveTo(...points[last], ...middle(0))
  else path.lineTo(...points[last])
}

/**
 * Strokes a thin line out of lines one device pixel wide, laid side by side. It looks the same, and takes a
 * fifth of the time: the surface has a quick way for these, and a slow one for all that are wider.
 */
export const strokeFine = (env: DrawEnv, path: Path2D, width: number): void => {
  const { ctx, scale } = env
  const wide = width * scale
  if (wide <= 1 || wide > 4) {
    ctx.lineWidth = width
    ctx.stroke(path)
    return
  }
  const copies = Math.ceil(2 * wide) - 1
  const aside = (wide - 1) / 1.7 / scale
  ctx.lineWidth = 0.999 / scale
  for (let i = 0; i < copies; i++) {
    const angle = 0.3 + (i * TAU) / copies
    saved(ctx, () => {
      ctx.translate(aside * Math.cos(angle), aside * Math.sin(angle))
      ctx.stroke(path)
    })
  }
}
