import type { Ctx, Point } from '../contract'
import { rgba } from '../core'

export type Stop = readonly [offset: number, colour: string]

export type LightStop = readonly [offset: number, alpha: number, colour: string]

/** The stops of a light that is there as far as `a` says: every alpha times it. */
export const faded = (a: number, ...stops: LightStop[]): Stop[] =>
  stops.map(([offset, alpha, colour]) => [offset, rgba(colour, alpha * a)])

const stopped = (gradient: CanvasGradient, stops: readonly Stop[]): CanvasGradient => {
  for (const [offset, colour] of stops) gradient.addColorStop(offset, colour)
  return gradient
}

export const linear = (ctx: Ctx, [x0, y0]: Point, [x1, y1]: Point, stops: readonly Stop[]): CanvasGradient =>
  stopped(ctx.createLinearGradient(x0, y0, x1, y1), stops)

/** Down the frame, from the height y0 to y1. */
export const vgrad = (ctx: Ctx, y0: number, y1: number, stops: readonly Stop[]): CanvasGradient =>
  linear(ctx, [0, y0], [0, y1], stops)

/** Around a point, clockwise from an angle in radians; null where the surface has none of these. */
export const conic = (
  ctx: Ctx,
  angle: number,
  x: number,
  y: number,
  stops: readonly Stop[],
): CanvasGradient | null =>
  ctx.createConicGradient ? stopped(ctx.createConicGradient(angle, x, y), stops) : null

/** Rings about a point, from the radius r0 to r. */
export const radial = (
  ctx: Ctx,
  x: number,
  y: number,
  r: number,
  stops: readonly Stop[],
  r0 = 0,
): CanvasGradient => stopped(ctx.createRadialGradient(x, y, r0, x, y, r), stops)

/**
 * Light about a point: the stops go from the radius r0 to r, and the last one must be clear. Where it covers
 * much of the frame and has more than two stops, it belongs on a low layer.
 */
export const glow = (ctx: Ctx, x: number, y: number, r: number, stops: readonly Stop[], r0 = 0): void => {
  ctx.fillStyle = radial(ctx, x, y, r, stops, r0)
  ctx.fillRect(x - r, y - r, 2 * r, 2 * r)
}
