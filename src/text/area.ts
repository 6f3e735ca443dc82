import type { Ctx } from '../contract'

/** A rectangle in device pixels. */
export interface Area {
  x0: number
  y0: number
  x1: number
  y1: number
}

export const wider = ({ x0, y0, x1, y1 }: Area, by: number): Area => ({
  x0: x0 - by,
  y0: y0 - by,
  x1: x1 + by,
  y1: y1 + by,
})

/** How far a blur spreads, in its own unit. */
export const SPREAD = 3

/**
 * Blurs by `px` device pixels what is drawn next, all of which must fall into the area. A filter works on
 * everything that the clip leaves open: without this one, every glyph would cost a frame's blur.
 */
export const blurWithin = (ctx: Ctx, px: number, { x0, y0, x1, y1 }: Area): void => {
  ctx.resetTransform()
  ctx.beginPath()
  ctx.rect(Math.floor(x0), Math.floor(y0), Math.ceil(x1 - x0) + 1, Math.ceil(y1 - y0) + 1)
  ctx.clip()
  ctx.filter = `blur(${px.toFixed(1)}px)`
}
