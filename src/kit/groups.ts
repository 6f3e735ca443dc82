import type { Ctx, Point } from '../contract'
import { DEG, saved } from '../core'
import { pathPoly } from './paths'

/** Draws a group about the origin, which stands at (x, y), turned by `rot` degrees and scaled. */
export const placed = <R>(ctx: Ctx, x: number, y: number, rot: number, scale: number, draw: () => R): R =>
  saved(ctx, () => {
    ctx.translate(x, y)
    ctx.rotate(rot * DEG)
    ctx.scale(scale, scale)
    return draw()
  })

/** Draws what stands in the frame turned and scaled about one of its points. */
export const pivoted = <R>(ctx: Ctx, [x, y]: Point, rot: number, scale: number, draw: () => R): R =>
  placed(ctx, x, y, rot, scale, () => {
    ctx.translate(-x, -y)
    return draw()
  })

/** Draws what lies inside a rectangle. */
export const clipped = <R>(ctx: Ctx, x: number, y: number, w: number, h: number, draw: () => R): R =>
  saved(ctx, () => {
    ctx.beginPath()
    ctx.rect(x, y, w, h)
    ctx.clip()
    return draw()
  })

/** Draws what lies inside a shape, given by its corners. */
export const clippedTo = <R>(ctx: Ctx, corners: readonly Point[], draw: () => R): R =>
  saved(ctx, () => {
    ctx.beginPath()
    pathPoly(ctx, corners)
    ctx.clip()
    return draw()
  })
