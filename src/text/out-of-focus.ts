import type { Ctx, Picture } from '../contract'
import { cache, ensure, mk, saved } from '../core'
import { type Area, blurWithin, SPREAD } from './area'
import type { Matrix } from './matrix'

const layers = cache<string, Picture>(
  'glyph layer',
  1,
  Infinity,
  () => 0,
  (cv) => ensure(cv, 1, 1),
)

/**
 * Blurs by `px` device pixels what `draw` draws, all of which must fall into the area. A wide blur is made on a
 * coarse layer, which nobody can tell, in half the time: `draw` is told where to draw, and what `space` is there.
 */
export const outOfFocus = (
  ctx: Ctx,
  px: number,
  area: Area,
  space: Matrix,
  draw: (pen: Ctx, space: Matrix) => void,
): void => {
  if (px < 4) {
    saved(ctx, () => {
      blurWithin(ctx, px, area)
      draw(ctx, space)
    })
    return
  }
  const div = px < 8 ? 2 : 4
  const reach = SPREAD * px // beyond it, nothing shows in the picture
  const { width, height } = ctx.canvas
  const x0 = Math.floor(Math.max(area.x0, -reach))
  const y0 = Math.floor(Math.max(area.y0, -reach))
  const w = Math.ceil((Math.min(area.x1, width + reach) - x0) / div)
  const h = Math.ceil((Math.min(area.y1, height + reach) - y0) / div)
  if (w <= 0 || h <= 0) return

  const layer = layers.getOrMake('', () => mk(1, 1))
  const pen = ensure(layer, Math.ceil(w / 64) * 64, Math.ceil(h / 64) * 64).getContext('2d')!
  pen.reset()
  pen.filter = `blur(${(px / div).toFixed(1)}px)`
  const [a, b, c, d, e, f] = space
  draw(pen, [a / div, b / div, c / div, d / div, (e - x0) / div, (f - y0) / div])
  saved(ctx, () => {
    ctx.resetTransform()
    ctx.globalAlpha = 1
    ctx.drawImage(layer, 0, 0, w, h, x0, y0, w * div, h * div)
  })
}
