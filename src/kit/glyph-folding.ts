import type { GlyphFn, GlyphOp } from '../contract'
import { combineChar, HIDDEN } from '../glyphs'

const flat = (k = 1) => Math.abs(k) < 0.004
const shut = (span?: [number, number]) => span !== undefined && span[1] <= span[0]

const nothingLeft = ({ a = 1, s, sx, sy, clipX, clipY }: GlyphOp) =>
  a <= 0.003 || flat(s) || flat(sx) || flat(sy) || shut(clipX) || shut(clipY)

/** Hides a glyph that has no width, no height or no window left: the text would draw it whole. */
const honest =
  (fn: GlyphFn): GlyphFn =>
  (i, g, n) => {
    const op = fn(i, g, n)
    return op && nothingLeft(op) ? HIDDEN : op
  }

const parts = new WeakMap<GlyphFn, readonly GlyphFn[]>()

/** The functions that were folded into one, and those that were not. */
export const partsOf = (fns: readonly GlyphFn[]): GlyphFn[] => fns.flatMap((fn) => parts.get(fn) ?? fn)

/** One glyph function out of several, in which what has shrunk to nothing is gone. */
export const folded = (fns: readonly GlyphFn[]): GlyphFn => {
  const all = partsOf(fns)
  const fn = honest(combineChar(all.map(honest)) ?? (() => null))
  parts.set(fn, all)
  return fn
}
