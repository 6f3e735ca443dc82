/**
 * What is drawn before and after an item's text. Hooks run when the item is drawn, after all recipes have
 * changed it: read its size and place there and then. `env.lt` is the cut's clock again.
 */
import type { BBox, LyricItem, TextItem } from '../../contract'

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

/** Fades the fill down to a share of itself, and with it the block whose face it is. The outline stays. */
export const fadeFill = (it: LyricItem, share: number): void => {
  it.fillAlpha = (it.fillAlpha ?? 1) * share
  addPre(it, () => {
    if (it.extrude) it.extrude = { ...it.extrude, a: (it.extrude.a ?? 1) * share }
  })
}
