/**
 * Marks: what a recipe draws under or over an item's text, and is no copy of it (for those: item-copies.ts).
 *
 *   helper                called in   space   passes  clips  stripes   for
 *   addPre, addPost       `apply`     frame   all     no     no        the bare hooks (item-hooks.ts)
 *   preLocal, postLocal   `apply`     item    main    no     no        bars, sparks, dust about the text
 *   glyphMarks            `apply`     item    main    no     no        the same for each glyph on its way
 *   drawMarks             a hook      item    main    no     no        the same, drawn at once
 *   withClips             a hook      item    all     yes    no        what is uncovered with the text
 *   withFx                a hook      item    all     yes    yes       what is part of it, and blurs with it
 *
 * The item's space turns and leans with the text; that of the `Unskewed` ones only turns.
 */
import type { DrawEnv, LyricItem } from '../../contract'
import { clamp } from '../../core'
import { inStripes, withinClips } from '../../motion'
import { drawnSoftly, measured } from '../../text'
import { restingGlyphs, type SeenGlyph } from './glyph-lists'
import { type Order, stg } from './glyph-order'
import { addPost, addPre } from './item-hooks'
import { type Extent, inItem, lBox, unskewed } from './item-space'

/** Draws marks in the item's space. `alpha` is the text's own: multiply by it. */
export type Marks = (box: Extent, alpha: number) => void

/** Draws marks at once, in the main pass only. For hooks. */
export const drawMarks = (env: DrawEnv, it: LyricItem, marks: Marks): void => {
  const alpha = clamp(it.alpha)
  if (env.pass === 'main') inItem(env, it, () => marks(lBox(it), alpha > 0.01 ? alpha : 0))
}

/** Draws marks under the text, or over it. The colour ghosts have none. */
export const preLocal = (env: DrawEnv, it: LyricItem, marks: Marks): void =>
  addPre(it, () => drawMarks(env, it, marks))
export const postLocal = (env: DrawEnv, it: LyricItem, marks: Marks): void =>
  addPost(it, () => drawMarks(env, it, marks))

/** The same over the text, for marks that do not lean with it. */
export const postUnskewed = (env: DrawEnv, it: LyricItem, marks: Marks): void =>
  addPost(it, () => drawMarks(env, unskewed(it), marks))

const perGlyph =
  (over: typeof postLocal) =>
  (
    env: DrawEnv,
    it: LyricItem,
    p: number,
    order: Order,
    spread: number,
    mark: (q: number, glyph: SeenGlyph, alpha: number) => void,
  ): void =>
    over(env, it, (_box, alpha) => {
      const { N } = measured(it).lay
      for (const glyph of restingGlyphs(it)) {
        const q = stg(p, order(glyph.g.i, N, glyph.g), spread)
        if (q > 0 && q < 1) mark(q, glyph, alpha)
      }
    })

/**
 * Draws marks over the text for each glyph on its way, in a recipe that lets them come or go one after
 * another. They stand where the glyph is at rest.
 */
export const glyphMarks = perGlyph(postLocal)
export const glyphMarksUnskewed = perGlyph(postUnskewed)

/**
 * Draws marks that belong to the text, in its own space: they are cut, slid and blurred as the recipes of the
 * moment do it with the text. For hooks, which run outside of that. Trap: draw with the environment that is
 * given, and on its surface: blurred marks are drawn elsewhere first. They may lie up to `reach` em outside
 * of the text.
 */
export const withFx = (env: DrawEnv, it: LyricItem, draw: (env: DrawEnv) => void, reach = 0.6): void => {
  const soft = env.allowFilter && it.blur * env.scale > 0.6
  const box = lBox(it, reach * it.size)
  const paint = soft ? inItem(env, it, () => drawnSoftly(env, it.blur, box, draw)) : () => draw(env)
  withinClips(env, it, () => inStripes(env, it, () => inItem(env, it, paint)))
}

/** The same for marks that are only cut as the text is: they stay sharp, and in one piece. */
export const withClips = (env: DrawEnv, it: LyricItem, draw: () => void): void =>
  withinClips(env, it, () => inItem(env, it, draw))
