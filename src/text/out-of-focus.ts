import type { Ctx, DrawEnv, Picture, PieceFn, TextItem } from '../contract'
import { cache, clamp, ensure, mk, saved } from '../core'
import { type Area, SPREAD, wider } from './area'
import type { Matrix } from './matrix'
import { inkedBy, type PlacedGlyph } from './place-glyphs'

const layers = cache<string, Picture>(
  'text layers',
  36,
  Infinity,
  () => 0,
  (cv) => ensure(cv, 1, 1),
)

/** Whoever draws on a layer may need others for it: a blurred glyph in a blurred text does. */
let depth = 0
/** Layers take turns, two for each pass: one that the surface has yet to paint would be copied as it changes. */
let turn = 0

const onLayers = <R>(draw: () => R): R => {
  depth++
  turn = (turn + 1) % 6
  try {
    return draw()
  } finally {
    depth--
  }
}

/** An empty layer, little larger than asked for. */
const layerCv = (name: 'sharp' | 'soft', w: number, h: number): Ctx => {
  const layer = layers.getOrMake(`${name} ${depth} ${turn}`, () => mk(1, 1))
  const pen = ensure(layer, Math.ceil(w / 64) * 64, Math.ceil(h / 64) * 64).getContext('2d')!
  pen.reset()
  return pen
}

/** What the glyphs ink, in whole pixels and as far as it can be seen. */
const inkOf = (it: TextItem, glyphs: PlacedGlyph[], space: Matrix, seen: Area, flight: number): Area => {
  let [x0, y0, x1, y1] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const glyph of glyphs) {
    const inked = inkedBy(it, glyph, space, flight)
    x0 = Math.min(x0, inked.x0)
    y0 = Math.min(y0, inked.y0)
    x1 = Math.max(x1, inked.x1)
    y1 = Math.max(y1, inked.y1)
  }
  return {
    x0: clamp(Math.floor(x0), seen.x0, seen.x1),
    y0: clamp(Math.floor(y0), seen.y0, seen.y1),
    x1: clamp(Math.ceil(x1), seen.x0, seen.x1),
    y1: clamp(Math.ceil(y1), seen.y0, seen.y1),
  }
}

type Paint = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix) => void

/** Paints glyphs on a layer, and tells which part of the space's pixels it shows. */
const drawSharp = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  [a, b, c, d, e, f]: Matrix,
  seen: Area,
  paint: Paint,
): { layer: Picture; area: Area } => {
  // How far pieces fly shows only when they are drawn. Mostly they rest, and the first layer is right.
  let flight = 0
  const pieceFn: PieceFn = (i, j, piece, ox, oy, g) => {
    const to = it.pieceFn!(i, j, piece, ox, oy, g)
    if (to) flight = Math.max(flight, Math.hypot(to.dx, to.dy) + it.size * (to.s * to.st - 1))
    return to
  }
  const sharpItem = { ...it, shadow: null, pieceFn: it.pieceFn && pieceFn }
  const draw = (reach: number) => {
    const area = inkOf(sharpItem, glyphs, [a, b, c, d, e, f], seen, reach)
    const pen = layerCv('sharp', area.x1 - area.x0, area.y1 - area.y0)
    pen.imageSmoothingQuality = 'medium' // for pieces, which are much finer pictures
    paint(env.derive({ ctx: pen }), sharpItem, glyphs, [a, b, c, d, e - area.x0, f - area.y0])
    return { layer: pen.canvas, area }
  }
  const atRest = draw(0)
  return flight > 0 ? draw(flight) : atRest
}

/** A picture `part` times as coarse as the surface, and where its corner lies there. */
export interface GlyphPicture {
  layer: Picture
  w: number
  h: number
  x: number
  y: number
  part: number
}

/** Glyphs painted by themselves, so that one may take away what others have painted. */
export const onLayer = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  space: Matrix,
  paint: Paint,
): GlyphPicture | null => {
  const { width, height } = env.ctx.canvas
  const frame = { x0: 0, y0: 0, x1: width, y1: height }
  const { layer, area } = onLayers(() => drawSharp(env, it, glyphs, space, frame, paint))
  const { x0, y0, x1, y1 } = area
  return x0 < x1 && y0 < y1 ? { layer, w: x1 - x0, h: y1 - y0, x: x0, y: y0, part: 1 } : null
}

/** Text that is turned, if by too little to be seen, may stand between two rows of pixels. */
const BETWEEN_ROWS = 0.0006

/**
 * Glyphs out of focus by so many device pixels, in their own colours or in one. They are drawn so coarsely that
 * the blur is always the same few of their own pixels: nobody can tell, and it takes a fraction of the time.
 * The picture is good until the next one is made.
 */
export const outOfFocus = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  [a, b, c, d, e, f]: Matrix,
  blur: number,
  paint: Paint,
  colour?: string,
): GlyphPicture | null => {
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
  const { width, height } = env.ctx.canvas
  const frame = { x0: 0, y0: 0, x1: Math.ceil(width / part), y1: Math.ceil(height / part) }

  return onLayers(() => {
    const { layer, area } = drawSharp(env, it, glyphs, space, wider(frame, reach), paint)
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
export const putPicture = (ctx: Ctx, { layer, w, h, x, y, part }: GlyphPicture, dx = 0, dy = 0): void =>
  saved(ctx, () => {
    ctx.resetTransform()
    ctx.globalAlpha = 1
    ctx.drawImage(layer, 0, 0, w, h, x + dx, y + dy, w * part, h * part)
  })
