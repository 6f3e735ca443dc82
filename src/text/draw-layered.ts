import type { DrawEnv, Picture, TextItem } from '../contract'
import { cache, ensure, mk, saved } from '../core'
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

// One for all items, as large as the largest needed so far.
const layers = cache<string, Picture>(
  'text layer',
  1,
  Infinity,
  () => 0,
  (cv) => ensure(cv, 1, 1),
)

const layerFor = (width: number, height: number): Picture => {
  const layer = layers.getOrMake('', () => mk(width, height))
  return ensure(layer, Math.max(layer.width, width), Math.max(layer.height, height))
}

/** What the glyphs ink, in whole pixels, as far as it can be seen. */
const inkOf = (it: TextItem, glyphs: PlacedGlyph[], space: Matrix, seen: Area): Area => {
  let [x0, y0, x1, y1] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const glyph of glyphs) {
    const inked = inkedBy(it, glyph, space)
    x0 = Math.min(x0, inked.x0)
    y0 = Math.min(y0, inked.y0)
    x1 = Math.max(x1, inked.x1)
    y1 = Math.max(y1, inked.y1)
  }
  return {
    x0: Math.max(seen.x0, Math.floor(x0)),
    y0: Math.max(seen.y0, Math.floor(y0)),
    x1: Math.min(seen.x1, Math.ceil(x1)),
    y1: Math.min(seen.y1, Math.ceil(y1)),
  }
}

/**
 * Draws a soft item: sharp on a layer first, which is then put in place with one blur and one shadow. Glyph
 * by glyph, in three passes a frame, that would take seconds.
 */
export const drawLayered = (env: DrawEnv, it: TextItem, glyphs: PlacedGlyph[], space: Matrix): void => {
  const { ctx, scale } = env
  const blur = blurOf(it) * scale
  const { blur: shade = 0, dx = 0, dy = 0 } = shadowOf(env, it) ?? {}
  const reach = Math.ceil(
    SPREAD * (blur + (shade / 2) * scale) + Math.max(Math.abs(dx), Math.abs(dy)) * scale,
  )
  const seen = wider({ x0: 0, y0: 0, x1: ctx.canvas.width, y1: ctx.canvas.height }, reach)
  const inked = inkOf(it, glyphs, space, seen)

  // Pieces may fly anywhere, though mostly they rest.
  const { x0, y0, x1, y1 } = it.pieceFn ? seen : inked
  if (x0 >= x1 || y0 >= y1) return
  const layer = layerFor(x1 - x0, y1 - y0)
  const sharp = layer.getContext('2d')!
  const broken = saved(sharp, () => {
    sharp.clearRect(0, 0, x1 - x0, y1 - y0)
    const [a, b, c, d, e, f] = space
    return paintGlyphs(env.derive({ ctx: sharp }), { ...it, shadow: null }, glyphs, [
      a,
      b,
      c,
      d,
      e - x0,
      f - y0,
    ])
  })

  const shown = broken ? seen : inked
  const w = shown.x1 - shown.x0
  const h = shown.y1 - shown.y0
  if (w <= 0 || h <= 0) return
  saved(ctx, () => {
    ctx.resetTransform()
    ctx.globalAlpha = 1
    if (it.blend) ctx.globalCompositeOperation = it.blend
    if (blur) blurWithin(ctx, blur, wider(shown, reach))
    setShadow(env, it)
    ctx.drawImage(layer, shown.x0 - x0, shown.y0 - y0, w, h, shown.x0, shown.y0, w, h)
  })
}
