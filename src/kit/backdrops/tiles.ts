/**
 * Patterns that fill the frame. Only one period is painted, on a tile of whole device pixels: the surface
 * repeats it as fast as it copies a finished picture, and no seam shows.
 */
import type { Ctx, DrawEnv, Picture } from '../../contract'
import { pictureCache, saved } from '../../core'
import { painted } from '../sprites'

export const tileCache = pictureCache(40)

/**
 * One period of a pattern, w x h design pixels. `paint` draws whatever reaches into it, also from beyond its
 * edges. The key names every colour and shape; the size is added to it.
 */
export const tileCv = (
  env: DrawEnv,
  key: string,
  w: number,
  h: number,
  paint: (pen: Ctx) => void,
): Picture => {
  const pw = Math.max(1, Math.round(w * env.scale))
  const ph = Math.max(1, Math.round(h * env.scale))
  return tileCache.getOrMake(`${key}|${pw}x${ph}`, () =>
    painted(pw, ph, (pen) => {
      pen.scale(pw / w, ph / h)
      paint(pen)
    }),
  )
}

/**
 * Fills the frame, or the path that `trace` makes, with a tile: its point (ox, oy) lies in the frame's top
 * left corner. Like a plate, it moves by whole device pixels.
 */
export const fillTile = (env: DrawEnv, tile: Picture, ox: number, oy: number, trace?: () => void): void => {
  const { ctx, W, H } = env
  const { a, d, e, f } = ctx.getTransform()
  saved(ctx, () => {
    ctx.beginPath()
    if (trace) trace()
    else ctx.rect(0, 0, W, H)
    // The path keeps its place; only the tiles are laid out in device pixels.
    ctx.setTransform(1, 0, 0, 1, Math.round(e - ox * a), Math.round(f - oy * d))
    ctx.fillStyle = ctx.createPattern(tile, 'repeat')!
    ctx.fill()
  })
}
