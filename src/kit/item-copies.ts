/** Further copies of an item, and items that are drawn in parts. */
import type { BBox, DrawEnv, GlyphFn, LyricItem, TextItem } from '../contract'
import { drawFx } from '../motion'
import { drawItem } from '../text'
import { folded, partsOf } from './glyph-folding'
import { clipped } from './groups'
import { addPost } from './item-hooks'
import { inFrame } from './item-space'
import { drawLow } from './low-layers'

/** In one colour, whatever the item is filled with. */
export const FLAT = {
  gradient: undefined,
  pattern: undefined,
  patternBg: undefined,
  shadow: null,
  extrude: null,
} satisfies Partial<TextItem>

/** Hooks, trails and pieces are the item's alone; a kept layout may not suit the copy. */
const BARE = {
  pre: null,
  post: null,
  streak: null,
  echo: null,
  pieceFn: null,
  wipeBar: null,
  cursorAt: undefined,
  _lay: null,
  _m: null,
} satisfies Partial<TextItem>

const UNCUT = { clip: null, clipY: null, clipFn: null, bands: null, vbands: null } satisfies Partial<TextItem>

/** The item once more, whole, its glyphs where the recipes have put them. For hooks. */
export const copyOf = (it: LyricItem, changes: Partial<TextItem> = {}): LyricItem => ({
  ...it,
  ...BARE,
  ...UNCUT,
  ...changes,
})

/** Draws the item once more, cut and slid as it is itself. For hooks. */
export const drawTwin = (env: DrawEnv, it: LyricItem, changes: Partial<TextItem>): BBox | null =>
  drawFx(env, { ...it, ...BARE, ...changes })

/**
 * The same out of focus, for light and shadow under the text: drawn coarsely, which nobody can tell, it costs a
 * fraction of a blur or a shadow of the item's own.
 */
export const drawSoftTwin = (
  env: DrawEnv,
  it: LyricItem,
  changes: Partial<TextItem> & { blur: number },
): void => {
  const blur = changes.blur * env.scale // device pixels
  const box = drawTwin(env.derive({ hideText: true }), it, changes)
  if (!box || !env.allowFilter || blur < 4) {
    drawTwin(env, it, changes)
    return
  }
  const { x0, y0, w, h } = inFrame({ ...it, ...changes }, box, 3 * changes.blur)
  clipped(env.ctx, x0, y0, w, h, () => {
    drawLow(env, blur < 8 ? 2 : 4, (ctx, scale) => drawTwin(env.derive({ ctx, scale }), it, changes))
  })
}

/** The item's glyph functions in one, `fn` in place of `own`: what a copy does where the item does `own`. */
export const instead = ({ charFns }: LyricItem, own: GlyphFn | null, fn?: GlyphFn): GlyphFn => {
  const others = partsOf(charFns).filter((given) => given !== own)
  return folded(fn ? [...others, fn] : others)
}

/** Draws the item in parts: it shows the first itself, copies over it show the others. */
export const inParts = (
  env: DrawEnv,
  it: LyricItem,
  [own, ...others]: GlyphFn[],
  changes?: Partial<TextItem>,
): void => {
  it.charFns.push(own)
  addPost(it, () => {
    for (const part of others) drawItem(env, copyOf(it, { charFn: instead(it, own, part), ...changes }))
  })
}
