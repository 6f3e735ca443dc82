/**
 * Further copies of an item. They stand in the frame as the item does, and show in every pass that it shows
 * in; they go without its hooks, trails and pieces.
 *
 *   helper                  called in   clips  stripes   for
 *   drawItem(copyOf(…))     a hook      no     no        what stays whole while the text is cut
 *   copyDraw                a hook      no     no        the same, its glyphs doing something else
 *   withCopies              `apply`     no     no        several of those over the text: it adds the hook
 *   drawTwin                a hook      yes    yes       what comes and goes with the text: outlines, shadows
 *   inParts, breakUp        `apply`     own    yes       shards, each cut to its shape (item-parts.ts)
 *
 * No copy has a treatment's plates or its further slices. `copyDraw` allows for both; one made with `copyOf`
 * takes `offPlates(env, instead(it, null))` as its `charFn`.
 */
import type { BBox, DrawEnv, Glyph, GlyphFn, GlyphOp, LyricItem, TextItem } from '../../contract'
import { contrast } from '../../core'
import { combineChar } from '../../glyphs'
import { asGiven, drawFx } from '../../motion'
import { drawItem, measured } from '../../text'
import { glyphList, glyphPos, linePoint, type SeenGlyph } from './glyph-lists'
import { addPost } from './item-hooks'

/** What paints a copy flat in one colour, but for glyphs that have another from their functions. */
export const flatIn = (color: string): Partial<TextItem> => ({
  color,
  strokeColor: color,
  gradient: undefined,
  pattern: undefined,
  paint: undefined,
  shadow: null,
  extrude: null,
})

/**
 * What makes a copy all one colour, however the item and its glyphs are painted. For hooks, and for copies that
 * stand by themselves: glyphs that have the ground's colour on their plates would vanish there.
 */
export const inOneColour = ({ charFn }: LyricItem, color: string): Partial<TextItem> => ({
  ...flatIn(color),
  charFn: (i, g, n) => {
    const op = charFn?.(i, g, n)
    return op?.color ? { ...op, color: undefined } : op
  },
})

/**
 * For copies that go without the plates of a treatment: glyphs that are cut out of a plate have the ground's
 * colour, and would vanish. They get the copy's own.
 */
export const offPlates =
  ({ sc }: Pick<DrawEnv, 'sc'>, fn: GlyphFn | null | undefined): GlyphFn =>
  (i, g, n) => {
    const op = fn?.(i, g, n)
    return op?.color && contrast(op.color, sc.bg) < 1.5 ? { ...op, color: undefined } : op
  }

/** What makes a copy an outline in one colour, and nothing else. For hooks. */
export const outlined = (color: string, stroke: number): Partial<TextItem> => ({
  ...flatIn(color),
  stroke,
  fill: false,
  dash: undefined,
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

/** Until all recipes have run, the glyph functions are not merged: a copy made then would not move. */
const bare = (it: LyricItem): LyricItem => {
  if (it.charFn === undefined) throw new Error('Copy an item in a hook: addPre or addPost')
  return { ...it, ...BARE }
}

/** The item once more, whole, its glyphs where the recipes have put them. For hooks. */
export const copyOf = (it: LyricItem, changes: Partial<TextItem> = {}): LyricItem =>
  Object.assign(bare(it), UNCUT, changes)

/** Draws the item once more, cut and slid as it is itself. For hooks. */
export const drawTwin = (env: DrawEnv, it: LyricItem, changes: Partial<TextItem>): BBox | null =>
  drawFx(env, Object.assign(bare(it), changes))

const slices = new WeakSet<GlyphFn>()

/**
 * Lets the item itself show only a slice of its glyphs, while a hook draws the rest. Copies made with `instead`
 * have no such hook, and so show them whole.
 */
export const showSlice = (it: LyricItem, slice: GlyphFn): void => {
  slices.add(slice)
  it.charFns.push(slice)
}

/** The item's glyph functions in one, `fn` in place of `own`: what a copy does where the item does `own`. */
export const instead = ({ charFns }: LyricItem, own: GlyphFn | null, fn?: GlyphFn): GlyphFn | null => {
  const others = charFns.filter((added) => asGiven(added) !== own && !slices.has(asGiven(added)))
  return combineChar(fn ? [...others, fn] : others)
}

/** A treatment's plates go with the item's own glyphs. Gives the test whether a copy's glyph lies on any. */
const plateTest = (it: LyricItem) => {
  const { size, vertical, charFn } = it
  let plated: SeenGlyph[] | undefined // few items have any: found when first asked for
  return (g: Glyph, { dx = 0, dy = 0 }: GlyphOp): boolean => {
    plated ??= glyphList(it).filter(({ g: own }) => charFn?.(own.i, own, measured(it).lay.N)?.plate)
    const [x, y] = glyphPos(g, it)
    return plated.some((plate) => {
      const [along, across] = linePoint(vertical, x + dx - plate.x, y + dy - plate.y).map(Math.abs)
      return along < (vertical ? plate.h : plate.w) / 2 + 0.1 * size && across < 0.4 * size
    })
  }
}

/**
 * Draws a copy that does `fn` where the item does `own`. Its glyphs keep the colour that they have on their
 * plates only while they lie on them. For hooks.
 */
export const copyDraw = (
  env: DrawEnv,
  it: LyricItem,
  own: GlyphFn | null,
  fn?: GlyphFn,
  changes?: Partial<TextItem>,
): BBox | null => {
  const asPlated = instead(it, own, fn)
  const asUnplated = combineChar([offPlates(env, instead(it, own)), ...(fn ? [fn] : [])])
  const liesOnPlate = plateTest(it)
  const charFn: GlyphFn = (i, g, n) => {
    const op = asPlated?.(i, g, n)
    return op?.plate && !liesOnPlate(g, op) ? asUnplated?.(i, g, n) : op
  }
  return drawItem(env, copyOf(it, { charFn, ...changes }))
}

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
