import type { DrawEnv, TextItem } from '../contract'
import { saved } from '../core'
import { type LayerPicture, putPicture } from './layers'
import type { Matrix } from './matrix'
import { outOfFocus } from './out-of-focus'
import { paintGlyphs } from './paint-glyphs'
import type { PlacedGlyph } from './place-glyphs'

/** Has what it is given painted once, or several times, each time clipped and moved another way. */
export type InParts = (paint: () => void) => void

/** Lets `draw` put the item on the surface, moved by (dx, dy) device pixels, in every part. */
const put = (
  { ctx }: DrawEnv,
  { blend }: TextItem,
  inParts: InParts,
  draw: (dx: number, dy: number) => void,
) => {
  const from = ctx.getTransform()
  inParts(() => {
    const { e, f } = ctx.getTransform()
    saved(ctx, () => {
      if (blend) ctx.globalCompositeOperation = blend
      draw(e - from.e, f - from.f)
    })
  })
}

/** What the item's shadow is like, in device pixels. The main pass alone casts any. */
const shadowOf = ({ pass, scale, allowFilter }: DrawEnv, { shadow }: TextItem) => {
  if (pass !== 'main' || !shadow) return null
  const { color = 'rgba(0,0,0,0.6)', blur = 0, dx = 0, dy = 0 } = shadow
  return { color, blur: allowFilter ? blur * scale : 0, dx: dx * scale, dy: dy * scale }
}

/** In device pixels. Less than this cannot be seen. */
const blurOf = ({ scale, allowFilter }: DrawEnv, { blur = 0 }: TextItem) =>
  allowFilter && blur * scale > 0.6 ? blur * scale : 0

/** Draws an item glyph by glyph, each with its shadow. */
const drawItemPlainly = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  [a, b, c, d, e, f]: Matrix,
  inParts: InParts,
): void => {
  const { ctx } = env
  const shadow = shadowOf(env, it)
  put(env, it, inParts, (dx, dy) => {
    if (shadow) {
      ctx.shadowColor = shadow.color
      ctx.shadowBlur = shadow.blur
      ctx.shadowOffsetX = shadow.dx
      ctx.shadowOffsetY = shadow.dy
    }
    paintGlyphs(env, it, glyphs, [a, b, c, d, e + dx, f + dy])
  })
}

/**
 * Draws a soft item: its shadow and itself, each as one picture. Glyph by glyph, in three passes a frame,
 * that would take seconds.
 */
const drawItemLayered = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  space: Matrix,
  inParts: InParts,
): void => {
  const putSoft = (picture: LayerPicture | null) => {
    if (picture) put(env, it, inParts, (dx, dy) => putPicture(env.ctx, picture, dx, dy))
  }
  const blur = blurOf(env, it)
  const shadow = shadowOf(env, it)
  if (shadow) {
    const [a, b, c, d, e, f] = space
    const at: Matrix = [a, b, c, d, e + shadow.dx, f + shadow.dy]
    const spread = Math.hypot(blur, shadow.blur / 2)
    putSoft(outOfFocus(env, it, glyphs, at, spread, paintGlyphs, shadow.color))
  }
  if (blur) putSoft(outOfFocus(env, it, glyphs, space, blur, paintGlyphs))
  else drawItemPlainly(env, { ...it, shadow: null }, glyphs, space, inParts)
}

/** Puts an item's glyphs on the surface, `space` being the item's own. */
export const putItem = (
  env: DrawEnv,
  it: TextItem,
  glyphs: PlacedGlyph[],
  space: Matrix,
  inParts: InParts,
): void => {
  const soft = blurOf(env, it) > 0 || (shadowOf(env, it)?.blur ?? 0) > 6
  const draw = soft ? drawItemLayered : drawItemPlainly
  draw(env, it, glyphs, space, inParts)
}
