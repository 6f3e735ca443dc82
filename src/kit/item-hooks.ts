/**
 * What is drawn before and after an item's text. Hooks run when the item is drawn, after all recipes have
 * changed it: read its size and place there and then. `env.lt` is the cut's clock again.
 */
import type { BBox, Ctx, DrawEnv, LyricItem, TextItem } from '../contract'
import { clamp } from '../core'
import { type Extent, inItem, lBox } from './item-space'

/** Draws under the text, over what earlier recipes draw there. */
export const addPre = (it: LyricItem, hook: () => void): void => {
  const { pre } = it
  it.pre = (env, drawn) => {
    pre?.(env, drawn)
    hook()
  }
}

/** Draws over the text. */
export const addPost = (it: LyricItem, hook: (box: BBox | null) => void): void => {
  const { post } = it
  it.post = (env, drawn, box) => {
    post?.(env, drawn, box)
    hook(box)
  }
}

/** Gives the item fields that depend on its size: now, and again once recipes have done with that. */
export const sized = (it: LyricItem, fields: (size: number) => Partial<TextItem>): void => {
  const set = () => void Object.assign(it, fields(it.size))
  set()
  addPre(it, set)
}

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

/** Shows only what lies in the shapes that `path` adds, in the item's space: nothing when it adds none. */
export const clipLocal = (it: LyricItem, path: (ctx: Ctx, box: Extent) => void): void => {
  it.clipFn = (ctx) => {
    ctx.rect(0, 0, 0, 0)
    inItem({ ctx }, it, () => path(ctx, lBox(it)))
  }
}
