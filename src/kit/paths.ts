/** Shapes added to the path that is being made: many of one colour are painted at once. */
import type { Point } from '../contract'
import { TAU } from '../core'

/** The surface, or a path that is kept. */
type Pen = Pick<Path2D, 'moveTo' | 'lineTo' | 'arc' | 'closePath'>

/** An open line through the points. */
export const pathLine = (pen: Pen, points: readonly Point[]): void => {
  for (const [i, [x, y]] of points.entries()) pen[i ? 'lineTo' : 'moveTo'](x, y)
}

export const pathPoly = (pen: Pen, points: readonly Point[]): void => {
  pathLine(pen, points)
  pen.closePath()
}

export const pathDisc = (pen: Pen, x: number, y: number, radius: number): void => {
  pen.moveTo(x + radius, y)
  pen.arc(x, y, radius, 0, TAU)
}
