/** Further copies of an item, and items that are drawn in parts. */
import type { BBox, DrawEnv, GlyphFn, LyricItem, TextItem } from '../contract'
import { drawFx } from '../motion'
import { drawItem } from '../text'
import { folded, partsOf } from './glyph-folding'
import { clipped } from './groups'
import { addPost, addPre } from './item-hooks'
import { inFrame } from './item-space'
import { drawLow } from './low-layers'

/** What makes a copy all one colour, however the item and its glyphs are painted. For hooks. */
export const inOneColour = ({ charFn }: LyricItem, color: string): Partial<TextItem> => ({
  color,
  strokeColor: color,
  gradient: undefined,
  pattern: undefined,
  shadow: null,
  extrude: null,
  charFn: (i, g, n) => {
    const op = charFn?.(i, g, n)
    return op?.color ? { ...op, color: undefined } : op
  },
})

/** What makes a copy an outline in one colour, and nothing else. For hooks. */
export const outlined = (color: string, stroke: number): Partial<TextItem> => ({
  color,
  strokeColor: color,
  stroke,
  fill: false,
  dash: undefined,
  gradient: undefined,
  pattern: undefined,
  shadow: null,
  extrude: null,
  blur: 0,
})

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

/** Glyphs that are less out of focus than `blur`, all in focus: blurred by that much, nobody can tell. */
const focused =
  (fn: GlyphFn, blur: number): GlyphFn =>
  (i, g, n) => {
    const op = fn(i, g, n)
    return op?.blur && op.blur < blur ? { ...op, blur: undefined } : op
  }

type SoftCopy = Partial<TextItem> & { blur: number }

/**
 * The same out of focus, for light and shadow under the text, in pieces while that is. Drawn coarsely, which
 * nobody can tell, it costs a fraction of a blur or a shadow of the item's own.
 */
export const drawSoftTwin = (env: DrawEnv, it: LyricItem, changes: SoftCopy): void => {
  const twin = { ...it, ...BARE, pieceFn: it.pieceFn, ...changes }
  if (twin.charFn) twin.charFn = focused(twin.charFn, changes.blur)
  const blur = changes.blur * env.scale // device pixels
  const box = drawFx(env.derive({ hideText: true }), twin)
  if (!box || !env.allowFilter || blur < 4) {
    drawFx(env, twin)
    return
  }
  const div = blur < 8 ? 2 : 4
  const draw = () => drawLow(env, div, (ctx) => drawFx(env.derive({ ctx, scale: env.scale / div }), twin))
  const { x0, y0, w, h } = inFrame(twin, box, 3 * changes.blur)
  // The box tells nothing of pieces, which fly anywhere.
  if (twin.pieceFn) draw()
  else clipped(env.ctx, x0, y0, w, h, draw)
}

/** Lays light or shadow of one colour under the text. The colour ghosts have none. */
export const addSoftTwin = (
  env: DrawEnv,
  it: LyricItem,
  color: string,
  copy: (size: number) => SoftCopy,
): void =>
  addPre(it, () => {
    if (env.pass === 'main') drawSoftTwin(env, it, { ...inOneColour(it, color), ...copy(it.size) })
  })

/** The item's glyph functions in one, `fn` in place of `own`: what a copy does where the item does `own`. */
export const instead = ({ charFns }: LyricItem, own: GlyphFn | null, fn?: GlyphFn): GlyphFn => {
  const others = partsOf(charFns).filter((given) => given !== own)
  return folded(fn ? [...others, fn] : others)
}

/** Draws a copy that does `fn` where the item does `own`. For hooks. */
export const copyDraw = (
  env: DrawEnv,
  it: LyricItem,
  own: GlyphFn | null,
  fn?: GlyphFn,
  changes?: Partial<TextItem>,
): BBox | null => drawItem(env, copyOf(it, { charFn: instead(it, own, fn), ...changes }))

/** Shows the item in parts: it does `own` itself, and a copy over it does each of `others`. */
export const withCopies = (
  env: DrawEnv,
  it: LyricItem,
  own: GlyphFn,
  others: readonly GlyphFn[],
  changes?: Partial<TextItem>,
): void => {
  it.charFns.push(own)
  addPost(it, () => {
    for (const fn of others) copyDraw(env, it, own, fn, changes)
  })
}
