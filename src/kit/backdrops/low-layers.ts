/**
 * Soft and large things, painted small and stretched over the frame. What takes long about them is every
 * pixel they cover, above all of a gradient with more than two stops.
 */
import type { Ctx, DrawEnv } from '../../contract'
import { mk, pictureCache, saved } from '../../core'
import { type Stop, vgrad } from '../gradients'
import type { Extent } from '../items/item-space'

const layers = pictureCache(4)

/**
 * The pen of a layer of w x h pixels, and the layer. They are everybody's: draw, lay it over the frame,
 * forget it.
 */
const layerOf = (w: number, h: number): Ctx => {
  const pen = layers.getOrMake(`${w}x${h}`, () => mk(w, h)).getContext('2d')!
  pen.reset()
  return pen
}

/** `draw` works in design pixels, on pixels `div` times as coarse as the frame's. */
export const drawLow = (env: DrawEnv, div: number, draw: (pen: Ctx) => void): void => {
  const { ctx, W, H, scale } = env
  const w = Math.max(8, Math.ceil((W * scale) / div))
  const h = Math.max(8, Math.ceil((H * scale) / div))
  const pen = layerOf(w, h)
  pen.scale(w / W, h / H)
  draw(pen)
  ctx.drawImage(pen.canvas, 0, 0, W, H)
}

/** Fills the frame from the height y0 to y1 with a gradient between them, by a single column. */
export const fillDown = (env: DrawEnv, y0: number, y1: number, stops: readonly Stop[]): void => {
  const { ctx, W, H, scale } = env
  const h = Math.max(1, Math.round(H * scale))
  const pen = layerOf(1, h)
  pen.scale(1, h / H)
  pen.fillStyle = vgrad(pen, y0, y1, stops)
  pen.fillRect(0, y0, 1, y1 - y0)
  ctx.drawImage(pen.canvas, 0, 0, W, H)
}

/**
 * Draws an area of the frame in squares of one colour each, so many design pixels wide. `draw` gets an
 * environment that paints them.
 */
export const drawCoarse = (
  env: DrawEnv,
  { x0, y0, w, h }: Pick<Extent, 'x0' | 'y0' | 'w' | 'h'>,
  square: number,
  draw: (coarse: DrawEnv) => void,
): void => {
  const side = Math.max(square, w / 360, h / 360)
  const nx = Math.ceil(w / side)
  const ny = Math.ceil(h / side)
  const pen = layerOf(64 * Math.ceil(nx / 64), 64 * Math.ceil(ny / 64))
  pen.scale(1 / side, 1 / side)
  pen.translate(-x0, -y0)
  draw(env.derive({ ctx: pen, scale: 1 / side, allowFilter: false, glyphLog: null }))
  saved(env.ctx, () => {
    env.ctx.imageSmoothingEnabled = false
    env.ctx.drawImage(pen.canvas, 0, 0, nx, ny, x0, y0, nx * side, ny * side)
  })
}
