import type { Ctx, Paint, Picture } from '../contract'
import { ensure } from '../core'

export const penOf = (picture: Picture): Ctx => picture.getContext('2d')!

/** Device pixels as they are: nothing turned, faded, blended or filtered. */
export const plain = (ctx: Ctx): Ctx => {
  ctx.setTransform(1, 0, 0, 1, 0, 0)
  ctx.globalAlpha = 1
  ctx.globalCompositeOperation = 'source-over'
  ctx.filter = 'none'
  ctx.imageSmoothingEnabled = true
  ctx.imageSmoothingQuality = 'low'
  return ctx
}

/** Covers the whole surface, and leaves it neither faded nor blended. */
export const flood = (
  ctx: Ctx,
  paint: Paint,
  alpha = 1,
  blend: GlobalCompositeOperation = 'source-over',
): void => {
  ctx.globalAlpha = alpha
  ctx.globalCompositeOperation = blend
  ctx.fillStyle = paint
  ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height)
  ctx.globalAlpha = 1
  ctx.globalCompositeOperation = 'source-over'
}

/** Takes the colours away and leaves how bright they are: any grey does that. */
export const drain = (ctx: Ctx, a = 1): void => flood(ctx, '#808080', a, 'saturation')

/** The picture at w x h and empty, and what to draw on it with. */
export const blank = (picture: Picture, w: number, h: number): Ctx => {
  const ctx = plain(penOf(ensure(picture, w, h)))
  ctx.clearRect(0, 0, w, h)
  return ctx
}

/** Makes the picture the same as another, pixel for pixel. */
export const copyTo = (picture: Picture, from: Picture): Picture => {
  blank(picture, from.width, from.height).drawImage(from, 0, 0)
  return picture
}

/**
 * Draws a whole picture blurred by so many pixels. A small copy looks the same in a quarter of the time:
 * shrinking and stretching it blur by half of the small copy's pixel, and the filter does the rest.
 */
export const drawBlurred = (ctx: Ctx, picture: Picture, blur: number, spare: Picture): void => {
  const { width, height } = picture
  const part = blur < 1.2 ? 1 : blur < 4 ? 2 : 4
  if (part === 1) {
    ctx.filter = `blur(${blur.toFixed(1)}px)`
    ctx.drawImage(picture, 0, 0)
    ctx.filter = 'none'
    return
  }
  const w = Math.ceil(width / part)
  const h = Math.ceil(height / part)
  const small = blank(spare, w, h)
  small.imageSmoothingQuality = 'medium' // or thin strokes flicker
  small.filter = `blur(${Math.sqrt((blur / part) ** 2 - 0.25).toFixed(2)}px)`
  small.drawImage(picture, 0, 0, w, h)
  ctx.drawImage(spare, 0, 0, width, height)
}
