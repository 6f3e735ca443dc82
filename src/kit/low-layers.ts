import type { Ctx, DrawEnv } from '../contract'
import { mk } from '../core'
import { pictureCache } from './sprites'

const layers = pictureCache('low layers', 4)

/**
 * Draws soft, large things on a surface `div` times as coarse and lays it over the frame. `draw` works in
 * design pixels; `q` is how many of the coarse pixels one of them has.
 */
export const drawLow = (env: DrawEnv, div: number, draw: (pen: Ctx, q: number) => void): void => {
  const { ctx, W, H, scale } = env
  const w = Math.max(8, Math.ceil((W * scale) / div))
  const h = Math.max(8, Math.ceil((H * scale) / div))
  const layer = layers.getOrMake(`${w}x${h}`, () => mk(w, h))
  const pen = layer.getContext('2d')!
  pen.reset()
  pen.scale(w / W, h / H)
  draw(pen, w / W)
  ctx.imageSmoothingEnabled = true
  ctx.drawImage(layer, 0, 0, W, H)
}
