import type { Ctx } from '../contract'
import { DEG, saved } from '../core'

/** Draws a group about the origin, which stands at (x, y), turned by `rot` degrees and scaled. */
export const placed = (ctx: Ctx, x: number, y: number, rot: number, scale: number, draw: () => void): void =>
  saved(ctx, () => {
    ctx.translate(x, y)
    ctx.rotate(rot * DEG)
    ctx.scale(scale, scale)
    draw()
  })

/** Draws what lies inside a rectangle. */
export const clipped = <R>(ctx: Ctx, x: number, y: number, w: number, h: number, draw: () => R): R =>
  saved(ctx, () => {
    ctx.beginPath()
    ctx.rect(x, y, w, h)
    ctx.clip()
    return draw()
  })
