import type { Ctx, DrawEnv, Picture } from '../contract'
import { clamp, ensure, mk, pictureCache, saved } from '../core'
import { type Area, SPREAD, wider } from './area'
import { type Matrix, matrixOf } from './matrix'

const layers = pictureCache(36)

/** Whoever draws on a layer may need others for it: a blurred glyph in a blurred text does. */
let depth = 0
/**
 * Layers take turns, two for each pass: one that the surface has yet to paint would be copied as it changes.
 */
let turn = 0

export const onLayers = <R>(draw: () => R): R => {
  depth++
  turn = (turn + 1) % 6
  try {
    return draw()
  } finally {
    depth--
  }
}

/** An empty layer, little larger than asked for. */
export const layerCv = (name: 'sharp' | 'soft', w: number, h: number): Ctx => {
  const layer = layers.getOrMake(`${name} ${depth} ${turn}`, () => mk(1, 1))
  const pen = ensure(layer, Math.ceil(w / 64) * 64, Math.ceil(h / 64) * 64).getContext('2d')!
  pen.reset()
  return pen
}

/** A picture `part` times as coarse as the surface, and where its corner lies there. */
export interface LayerPicture {
  layer: Picture
  w: number
  h: number
  x: number
  y: number
  part: number
}

/** What is drawn on a layer, and which part of the pixels it was drawn for that is. */
export interface Sharp {
  layer: Picture
  area: Area
}

/** Text that is turned, if by too little to be seen, may stand between two rows of pixels. */
const BETWEEN_ROWS = 0.0006

/**
 * A picture out of focus by so many device pixels, in its own colours or in one. `draw` is told in which
 * space to draw, and what can be seen of that: it is so coarse that the blur is always the same few of its
 * pixels. Nobody can tell, and it takes a fraction of the time.
 */
export const soften = (
  { canvas }: Ctx,
  [a, b, c, d, e, f]: Matrix,
  blur: number,
  draw: (space: Matrix, seen: Area) => Sharp,
  colour?: string,
): LayerPicture | null => {
  // In coarse pixels. Half a pixel comes from stretching, as much from drawing half a pixel beside; only more
  // blur needs a filter, which takes longest.
  const own = blur < 1.2 ? 0.5 : blur < 2.5 ? Math.SQRT1_2 : 1.5
  const beside = own === Math.SQRT1_2 ? 0.5 : 0
  const part = Math.min(8, blur / own)
  const rest = own > 1 ? Math.sqrt((blur / part) ** 2 - 0.25) : 0
  const reach = Math.ceil(SPREAD * rest) + 1

  // The coarse pixels go with the text: on a grid of the surface's, it would shimmer when it moves.
  const [x, y] = [Math.round(e / part), Math.round(f / part)]
  const space: Matrix = [a / part, b / part || BETWEEN_ROWS, c / part, d / part, x, y]
  const frame = { x0: 0, y0: 0, x1: Math.ceil(canvas.width / part), y1: Math.ceil(canvas.height / part) }

  return onLayers(() => {
    const { layer, area } = draw(space, wider(frame, reach))
    const [inkW, inkH] = [area.x1 - area.x0, area.y1 - area.y0]
    if (!inkW || !inkH) return null
    const [w, h] = [inkW + 2 * reach, inkH + 2 * reach]
    const pen = layerCv('soft', w, h)
    if (rest) pen.filter = `blur(${rest.toFixed(2)}px)`
    pen.drawImage(layer, 0, 0, inkW, inkH, reach + beside, reach + beside, inkW, inkH)
    if (colour) {
      pen.filter = 'none'
      pen.globalCompositeOperation = 'source-in'
      pen.fillStyle = colour
      pen.fillRect(0, 0, w, h)
    }
    const [left, top] = [area.x0 - reach - x - beside, area.y0 - reach - y - beside]
    return { layer: pen.canvas, w, h, x: e + left * part, y: f + top * part, part }
  })
}

/** Puts such a picture on a surface, moved by (dx, dy) device pixels. */
export const putPicture = (ctx: Ctx, { layer, w, h, x, y, part }: LayerPicture, dx = 0, dy = 0): void =>
  saved(ctx, () => {
    ctx.resetTransform()
    ctx.globalAlpha = 1
    ctx.drawImage(layer, 0, 0, w, h, x + dx, y + dy, w * part, h * part)
  })

/**
 * Draws out of focus whatever `draw` draws within a box, on the surface that it is given. Returns what puts
 * it on the environment's own.
 */
export const drawnSoftly = (
  env: DrawEnv,
  blur: number,
  box: Area,
  draw: (env: DrawEnv) => void,
): (() => void) => {
  const { ctx, scale } = env
  const from = matrixOf(ctx)
  const picture = soften(ctx, from, blur * scale, ([a, b, c, d, e, f], seen) => {
    const xs = [box.x0, box.x1].flatMap((x) => [box.y0, box.y1].map((y) => a * x + c * y + e))
    const ys = [box.x0, box.x1].flatMap((x) => [box.y0, box.y1].map((y) => b * x + d * y + f))
    const x0 = clamp(Math.floor(Math.min(...xs)), seen.x0, seen.x1)
    const y0 = clamp(Math.floor(Math.min(...ys)), seen.y0, seen.y1)
    const x1 = clamp(Math.ceil(Math.max(...xs)), seen.x0, seen.x1)
    const y1 = clamp(Math.ceil(Math.max(...ys)), seen.y0, seen.y1)
    const pen = layerCv('sharp', x1 - x0, y1 - y0)
    pen.setTransform(a, b, c, d, e - x0, f - y0)
    draw(env.derive({ ctx: pen }))
    return { layer: pen.canvas, area: { x0, y0, x1, y1 } }
  })
  return () => {
    const now = matrixOf(ctx)
    if (picture) putPicture(ctx, picture, now[4] - from[4], now[5] - from[5])
  }
}
