import type { Ctx, GlyphLogEntry } from '../contract'
import { DEG } from '../core'

/** From a space to device pixels: a, b, c, d, e, f as the canvas has them. */
export type Matrix = GlyphLogEntry['m']

export const matrixOf = (ctx: Ctx): Matrix => {
  const { a, b, c, d, e, f } = ctx.getTransform()
  return [a, b, c, d, e, f]
}

/** The space moved to (x, y), then turned and sheared by degrees, then scaled. */
export const moved = (m: Matrix, x: number, y: number, rot = 0, skew = 0, sx = 1, sy = 1): Matrix => {
  const cos = Math.cos(rot * DEG)
  const sin = Math.sin(rot * DEG)
  const shear = Math.tan(skew * DEG)
  const xx = cos * sx
  const yx = sin * sx
  const xy = (cos * shear - sin) * sy
  const yy = (sin * shear + cos) * sy
  return [
    m[0] * xx + m[2] * yx,
    m[1] * xx + m[3] * yx,
    m[0] * xy + m[2] * yy,
    m[1] * xy + m[3] * yy,
    m[0] * x + m[2] * y + m[4],
    m[1] * x + m[3] * y + m[5],
  ]
}

export const enterSpace = (ctx: Ctx, m: Matrix): void => {
  ctx.setTransform(m[0], m[1], m[2], m[3], m[4], m[5])
}
