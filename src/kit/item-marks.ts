import type { DrawEnv, LyricItem } from '../contract'
import { clamp } from '../core'
import { measured } from '../glyphs'
import { inStripes, withinClips } from '../motion'
import { restingGlyphs, type SeenGlyph } from './glyph-lists'
import { type Order, stg } from './glyph-order'
import { clipped } from './groups'
import { addPost, addPre } from './item-hooks'
import { dBox, type Extent, inItem, lBox } from './item-space'

/** Draws marks in the item's space. `alpha` is the text's own: multiply by it. */
export type Marks = (box: Extent, alpha: number) => void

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

/**
 * Draws marks that belong to the text, in its own space: under the clips, stripes and blur that the recipes of
 * the moment put on the item, they are cut, slid and blurred with it. For hooks, which run outside of those.
 */
export const withFx = (env: DrawEnv, it: LyricItem, draw: () => void): void => {
  const { ctx, scale, allowFilter } = env
  const show = () => withinClips(env, it, () => inStripes(env, it, () => inItem(env, it, draw)))
  if (!allowFilter || it.blur <= 0.4) {
    show()
    return
  }
  const { x0, y0, w, h } = dBox(it, it.size + 3 * it.blur)
  clipped(ctx, x0, y0, w, h, () => {
    ctx.filter = `blur(${(it.blur * scale).toFixed(1)}px)`
    show()
  })
}
