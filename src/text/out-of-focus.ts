import type { DrawEnv, PieceFn, TextItem } from '../contract'
import { clamp } from '../core'
import type { Area } from './area'
import { type LayerPicture, layerCv, onLayers, type Sharp, soften } from './layers'
import type { Matrix } from './matrix'
import { inkedBy, type PlacedGlyph } from './place-glyphs'

/** What the glyphs ink, in whole pixels and as far as it can be seen. */
const inkedArea = (it: TextItem, glyphs: PlacedGlyph[], space: Matrix, seen: Area, flight: number): Area => {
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

type PaintGlyphs = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix) => void

/** Paints glyphs on a layer, and tells which part of the space's pixels it shows. */
const drawSharp = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  [a, b, c, d, e, f]: Matrix,
  seen: Area,
  paint: PaintGlyphs,
): Sharp => {
  // How far pieces fly shows only when they are drawn. Mostly they rest, and the first layer is right.
  let flight = 0
  const pieceFn: PieceFn = (i, j, piece, ox, oy, g) => {
    const to = it.pieceFn!(i, j, piece, ox, oy, g)
    if (to) flight = Math.max(flight, Math.hypot(to.dx, to.dy) + it.size * (to.s * to.st - 1))
    return to
  }
  const sharpItem = { ...it, shadow: null, pieceFn: it.pieceFn && pieceFn }
  const draw = (reach: number) => {
    const area = inkedArea(sharpItem, glyphs, [a, b, c, d, e, f], seen, reach)
    const pen = layerCv('sharp', area.x1 - area.x0, area.y1 - area.y0)
    pen.imageSmoothingQuality = 'medium' // for pieces, which are much finer pictures
    paint(env.derive({ ctx: pen }), sharpItem, glyphs, [a, b, c, d, e - area.x0, f - area.y0])
    return { layer: pen.canvas, area }
  }
  const atRest = draw(0)
  return flight > 0 ? draw(flight) : atRest
}

/** Glyphs painted by themselves, so that one may take away what others have painted. */
export const onLayer = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  space: Matrix,
  paint: PaintGlyphs,
): LayerPicture | null => {
  const { width, height } = env.ctx.canvas
  const frame = { x0: 0, y0: 0, x1: width, y1: height }
  const { layer, area } = onLayers(() => drawSharp(env, it, glyphs, space, frame, paint))
  const { x0, y0, x1, y1 } = area
  return x0 < x1 && y0 < y1 ? { layer, w: x1 - x0, h: y1 - y0, x: x0, y: y0, part: 1 } : null
}

/** Glyphs out of focus by so many device pixels, in their own colours or in one. */
export const outOfFocus = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  space: Matrix,
  blur: number,
  paint: PaintGlyphs,
  colour?: string,
): LayerPicture | null =>
  soften(env.ctx, space, blur, (coarse, seen) => drawSharp(env, it, glyphs, coarse, seen, paint), colour)
