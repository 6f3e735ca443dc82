/** Glyphs that come and go one after another. */
import type { Glyph, GlyphFn, GlyphOp, LyricItem } from '../../contract'
import { clamp, r } from '../../core'
import { HIDDEN } from '../../glyphs'

/** Where a glyph stands in its turn: 0 goes first, 1 last. Spaces take a turn like any glyph. */
export type Order = (i: number, n: number, g: Glyph) => number

/** In reading order, against it, and from the middle to both ends. */
export const ordLR = (i: number, n: number): number => (n > 1 ? i / (n - 1) : 0)
export const ordRL = (i: number, n: number): number => (n > 1 ? 1 - i / (n - 1) : 0)
export const ordC = (i: number, n: number): number => (n > 1 ? Math.abs((2 * i) / (n - 1) - 1) : 0)

/** In any order, the same in every frame. The salt keeps recipes from choosing alike. */
export const ordAny =
  ({ seed }: Pick<LyricItem, 'seed'>, salt: number) =>
  (i: number): number =>
    r(seed, i, salt)

/** The progress of one among many, `k` being its order: it waits up to `spread` of the whole time. */
export const stg = (p: number, k: number, spread: number): number => clamp((p - spread * k) / (1 - spread))

/** Where a glyph is on its way, from 0 to 1; both ends are left out. */
type Pose = (q: number, g: Glyph) => GlyphOp

/** One after another, glyphs take the poses and come to rest. They are hidden until their turn. */
export const arriving =
  (p: number, order: Order, spread: number, pose: Pose): GlyphFn =>
  (i, g, n) => {
    const q = stg(p, order(i, n, g), spread)
    if (q <= 0) return HIDDEN
    return q < 1 ? pose(q, g) : null
  }

/** One after another, glyphs leave their rest through the poses and are gone. */
export const leaving =
  (p: number, order: Order, spread: number, pose: Pose): GlyphFn =>
  (i, g, n) => {
    const q = stg(p, order(i, n, g), spread)
    if (q >= 1) return HIDDEN
    return q > 0 ? pose(q, g) : null
  }

/** One after another, glyphs go through the poses, and are not seen before or after: for copies. */
export const passing =
  (p: number, order: Order, spread: number, pose: Pose): GlyphFn =>
  (i, g, n) => {
    const q = stg(p, order(i, n, g), spread)
    return q > 0 && q < 1 ? pose(q, g) : HIDDEN
  }
