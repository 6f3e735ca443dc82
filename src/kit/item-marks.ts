import type { DrawEnv, LyricItem } from '../contract'
import { clamp, saved } from '../core'
import { measured } from '../glyphs'
import { restingGlyphs, type SeenGlyph } from './glyph-lists'
import { type Order, stg } from './glyph-order'
import { addPost, addPre } from './item-hooks'
import { dBox, type Extent, inItem, lBox } from './item-space'

/** Draws marks in the item's space. `alpha` is the text's own: multiply by it. */
type Marks = (box: Extent, alpha: number) => void

const drawMarks = (env: DrawEnv, it: LyricItem, marks: Marks) => {
  const alpha = clamp(it.alpha)
  if (env.pass === 'main') inItem(env, it, () => marks(lBox(it), alpha > 0.01 ? alpha : 0))
}

/** Draws marks under the text, or over it. The colour ghosts have none. */
export const preLocal = (env: DrawEnv, it: LyricItem, marks: Marks): void =>
  addPre(it, () => drawMarks(env, it, marks))
export const postLocal = (env: DrawEnv, it: LyricItem, marks: Marks): void =>
  addPost(it, () => drawMarks(env, it, marks))

/**
 * Draws marks over the text for each glyph on its way, in a recipe that lets them come or go one after another. They
 * stand where the glyph is at rest.
 */
export const glyphMarks = (
  env: DrawEnv,
  it: LyricItem,
  p: number,
  order: Order,
  spread: number,
  mark: (q: number, glyph: SeenGlyph, alpha: number) => void,
): void =>
  postLocal(env, it, (_box, alpha) => {
    const { N } = measured(it).lay
    for (const glyph of restingGlyphs(it)) {
      const q = stg(p, order(glyph.g.i, N, glyph.g), spread)
      if (q > 0 && q < 1) mark(q, glyph, alpha)
    }
  })

type Rect = readonly [x: number, y: number, w: number, h: number]

/**
 * Draws marks that belong to the text, in its own space: under the clips, stripes and blur that the recipes of
 * the moment put on the item, they are cut, slid and blurred with it. For hooks, which run outside of those.
 */
export const withFx = (env: DrawEnv, it: LyricItem, draw: () => void): void => {
  const { ctx, W, H, scale, allowFilter } = env
  const cut = (...areas: Rect[]) => {
    ctx.beginPath()
    for (const area of areas) ctx.rect(...area)
    ctx.clip()
  }
  const stripe = (dx: number, dy: number, ...areas: Rect[]) =>
    saved(ctx, () => {
      cut(...areas)
      ctx.translate(dx, dy)
      inItem(env, it, draw)
    })

  saved(ctx, () => {
    if (allowFilter && it.blur > 0.4) {
      const { x0, y0, w, h } = dBox(it, it.size + 3 * it.blur)
      cut([x0, y0, w, h]) // a filter works on all that the clip leaves open
      ctx.filter = `blur(${(it.blur * scale).toFixed(1)}px)`
    }
    if (it.clip) cut([it.clip[0], -H, it.clip[1] - it.clip[0], 3 * H])
    if (it.clipY) cut([-W, it.clipY[0], 3 * W, it.clipY[1] - it.clipY[0]])
    if (it.clipFn) {
      ctx.beginPath()
      it.clipFn(ctx, env, it)
      ctx.clip()
    }
    if (it.vbands?.length) {
      for (const [x0, x1, dy] of it.vbands) stripe(0, dy, [x0, -2 * H, x1 - x0, 5 * H])
    } else if (it.bands?.length) {
      for (const [y0, y1, dx] of it.bands) stripe(dx, 0, [-2 * W, y0, 5 * W, y1 - y0])
      const top = it.bands[0][0]
      const bottom = it.bands[it.bands.length - 1][1]
      stripe(0, 0, [-2 * W, -3 * H, 5 * W, top + 3 * H], [-2 * W, bottom, 5 * W, 4 * H])
    } else inItem(env, it, draw)
  })
}
