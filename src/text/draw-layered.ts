import type { DrawEnv, Picture, PieceFn, TextItem } from '../contract'
import { cache, clamp, ensure, mk, saved } from '../core'
import { type Area, blurWithin, SPREAD, wider } from './area'
import type { Matrix } from './matrix'
import { paintGlyphs } from './paint-glyphs'
import { inkedBy, type PlacedGlyph } from './place-glyphs'

/** The main pass alone casts shadows. */
const shadowOf = (env: DrawEnv, it: TextItem) => (env.pass === 'main' ? it.shadow : null)

export const setShadow = (env: DrawEnv, it: TextItem): void => {
  const shadow = shadowOf(env, it)
  if (!shadow) return
  const { ctx, scale, allowFilter } = env
  const { color = 'rgba(0,0,0,0.6)', blur = 0, dx = 0, dy = 0 } = shadow
  ctx.shadowColor = color
  ctx.shadowBlur = allowFilter ? blur * scale : 0
  ctx.shadowOffsetX = dx * scale
  ctx.shadowOffsetY = dy * scale
}

const blurOf = ({ blur = 0 }: TextItem) => (blur > 0.4 ? blur : 0)

/** Whether the item is blurred or casts a wide shadow. */
export const isSoft = (env: DrawEnv, it: TextItem): boolean =>
  env.allowFilter && (blurOf(it) > 0 || (shadowOf(env, it)?.blur ?? 0) * env.scale > 6)

const layers = cache<string, Picture>(
  'text layer',
  1,
  Infinity,
  () => 0,
  (cv) => ensure(cv, 1, 1),
)

/**
 * The one layer, little larger than asked for: putting a surface on another and then changing it copies the
 * whole of it.
 */
const layerCv = ({ x0, y0, x1, y1 }: Area): Picture => {
  const layer = layers.getOrMake('', () => mk(1, 1))
  return ensure(layer, Math.ceil((x1 - x0) / 64) * 64, Math.ceil((y1 - y0) / 64) * 64)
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

/**
 * Draws a soft item: sharp on a layer first, which is then put in place with one blur and one shadow. Glyph
 * by glyph, in three passes a frame, that would take seconds.
 */
export const drawItemLayered = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix): void => {
  const { ctx, scale } = env
  const blur = blurOf(it) * scale
  const { blur: shade = 0, dx = 0, dy = 0 } = shadowOf(env, it) ?? {}
  const reach = SPREAD * (blur + (shade / 2) * scale) + Math.max(Math.abs(dx), Math.abs(dy)) * scale
  const seen = wider({ x0: 0, y0: 0, x1: ctx.canvas.width, y1: ctx.canvas.height }, Math.ceil(reach))

  // How far pieces fly shows only when they are drawn. Mostly they rest, and the first layer is right.
  let flight = 0
  const pieceFn: PieceFn = (i, j, piece, ox, oy, g) => {
    const to = it.pieceFn!(i, j, piece, ox, oy, g)
    if (to) flight = Math.max(flight, Math.hypot(to.dx, to.dy) + it.size * (to.s * to.st - 1))
    return to
  }
  const sharpItem = { ...it, shadow: null, pieceFn: it.pieceFn && pieceFn }
  const drawSharp = (area: Area): Picture => {
    const { x0, y0, x1, y1 } = area
    const layer = layerCv(area)
    const sharp = layer.getContext('2d')!
    saved(sharp, () => {
      sharp.clearRect(0, 0, x1 - x0, y1 - y0)
      const [a, b, c, d, e, f] = space
      paintGlyphs(env.derive({ ctx: sharp }), sharpItem, glyphs, [a, b, c, d, e - x0, f - y0])
    })
    return layer
  }

  let area = inkOf(sharpItem, glyphs, space, seen, 0)
  let layer = drawSharp(area)
  if (flight > 0) {
    area = inkOf(sharpItem, glyphs, space, seen, flight)
    layer = drawSharp(area)
  }

  const { x0, y0, x1, y1 } = area
  if (x0 === x1 || y0 === y1) return
  saved(ctx, () => {
    ctx.resetTransform()
    ctx.globalAlpha = 1
    if (it.blend) ctx.globalCompositeOperation = it.blend
    if (blur) blurWithin(ctx, blur, wider(area, reach))
    setShadow(env, it)
    ctx.drawImage(layer, 0, 0, x1 - x0, y1 - y0, x0, y0, x1 - x0, y1 - y0)
  })
}
