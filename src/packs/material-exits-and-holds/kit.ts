import type { DrawEnv, Glyph, GlyphFn, GlyphOp, LyricItem, Point, TextItem } from '../../contract'
import { lum, r } from '../../core'
import {
  addPost,
  type Extent,
  flatIn,
  glyphMarks,
  glyphPos,
  isSingle,
  lBox,
  moveLocal,
  type Order,
  offPlates,
  orderOf,
  placed,
  rectPts,
  type SeenGlyph,
  sideChooser,
  stg,
  throughWindow,
  toL,
  turned,
} from '../../kit'
import { resizeText } from '../../motion'
import { measured } from '../../text'

/** One of two ways, -1 or 1, alike for all items of the cut. */
export const sideOf = sideChooser(1991)

/** A chance from 0 to 1, alike for all items of the cut. */
export const chanceOf = ({ cut }: Pick<DrawEnv, 'cut'>, k: number): number => r(cut.seed, k, 1993)

/** Light shines on such a ground; on a lighter one it takes a colour. */
export const darkGround = ({ sc }: Pick<DrawEnv, 'sc'>): boolean => lum(sc.bg) < 0.5

/** How far the item itself is: lines go all at once, single glyphs one after another. */
export const ownTurn = (
  env: DrawEnv,
  it: LyricItem,
  p: number,
  spread: number,
  order: (i: number, n: number) => number = orderOf(env, it),
): number => (isSingle(env, it) ? stg(p, order(0, 1), spread) : p)

/** Whether the item shows what the cut has only once: any line does, and the first of single glyphs. */
export const isFirst = (env: DrawEnv, it: LyricItem): boolean =>
  !isSingle(env, it) || Math.round(it.mi ?? 0) === 0

/**
 * Where glyphs go their way together: the block of text or, where a layout makes every glyph an item of its
 * own, the frame. Points count from its middle, on in the lines and down from them, as `byLine` does.
 */
export const stageOf = (env: DrawEnv, it: LyricItem, turn = 0) => {
  const { W, H } = env
  const { vertical, rot } = it
  const single = isSingle(env, it)
  const box = lBox(it)
  const angle = turn + (single ? -rot : vertical ? 90 : 0)
  const centre: Point = single ? toL(it, W / 2, H / 2) : [box.cx, box.cy]
  return {
    single,
    vertical: vertical && !single,
    /** Its length along the lines, and its height. */
    length: single ? W : vertical ? box.h : box.w,
    height: single ? H : vertical ? box.w : box.h,
    placeOf: (g: Glyph): Point => {
      const [x, y] = single ? [0, 0] : glyphPos(g, it)
      return turned(x - centre[0], y - centre[1], -angle)
    },
    /** A way on the stage, for a glyph. */
    way: (along: number, below: number): GlyphOp => {
      const [dx, dy] = turned(along, below, angle)
      return { dx, dy }
    },
    /** A point of the stage, in the item. */
    toItem: (along: number, below: number): Point => {
      const [x, y] = turned(along, below, angle)
      return [centre[0] + x, centre[1] + y]
    },
  }
}

/** Lets a glyph on its way be seen only between two places along its line, in the item's space. */
export const seenAlong = (
  it: LyricItem,
  vertical: boolean | undefined,
  g: Glyph,
  op: GlyphOp,
  span: readonly [number, number],
): GlyphOp => (vertical ? throughWindow(it, g, op, undefined, span) : throughWindow(it, g, op, span))

/**
 * Draws marks for each glyph on its way, about the place where it rested and upright in the frame. They lean
 * with slanted text, whose glyphs rise at that slant and would leave them behind.
 */
export const uprightMarks = (
  env: DrawEnv,
  it: LyricItem,
  p: number,
  order: Order,
  spread: number,
  mark: (q: number, glyph: SeenGlyph) => void,
): void =>
  glyphMarks(env, it, p, order, spread, (q, glyph) =>
    placed(env.ctx, glyph.x, glyph.y, -it.rot, 1, () => mark(q, glyph)),
  )

/** What gives a copy another colour. Outlines and glyphs that have one of their own keep it. For hooks. */
export const refilled = (env: DrawEnv, it: LyricItem, color: string): Partial<TextItem> => ({
  ...flatIn(color),
  charFn: offPlates(env, it.charFn),
  strokeColor: it.strokeColor,
})

/** Draws marks in the frame, over the text. The colour ghosts have none. */
export const frameMarks = (env: DrawEnv, it: LyricItem, draw: () => void): void => {
  if (env.pass === 'main') addPost(it, draw)
}

/** Gives the glyphs their poses. A single one takes its pose as a whole item, with all that hangs on it. */
export const poseGlyphs = (env: DrawEnv, it: LyricItem, pose: GlyphFn): void => {
  if (!isSingle(env, it)) {
    it.charFns.push(pose)
    return
  }
  const { dx = 0, dy = 0, rot = 0, s = 1, a = 1 } = pose(0, measured(it).lay[0], 1) ?? {}
  moveLocal(it, dx, dy)
  resizeText(it, s)
  it.rot += rot
  it.alpha *= a
}

/** From where to where a box of the frame reaches in a direction, and across it. */
export const reachOf = ({ x0, y0, w, h: high }: Pick<Extent, 'x0' | 'y0' | 'w' | 'h'>, angle: number) => {
  const corners = rectPts(x0, y0, w, high).map(([x, y]) => turned(x, y, -angle))
  const us = corners.map(([u]) => u)
  const cs = corners.map(([, c]) => c)
  return { u0: Math.min(...us), u1: Math.max(...us), c0: Math.min(...cs), c1: Math.max(...cs) }
}
