import type { GlyphFn, GlyphOp, PieceFn, PieceTransform } from '../contract'

/** What a glyph function returns for a glyph that is not to be seen. */
export const HIDDEN: GlyphOp = Object.freeze({ hide: true })

/** The same for one that still counts as a part of its line: boxes and marks take it in. */
export const SPARED: GlyphOp = Object.freeze({ spare: true })

/** A moved piece; what is left out stays as it is. */
export const PT = (dx = 0, dy = 0, rot = 0, s = 1, st = 1, sdir = 0, a = 1): PieceTransform => ({
  dx,
  dy,
  rot,
  s,
  st,
  sdir,
  a,
})

/**
 * A piece at rest. Return this very record: a glyph whose pieces all answer with it is drawn as text, while
 * a fresh `PT()` has it drawn piece by piece.
 */
export const PID: PieceTransform = Object.freeze(PT())

type Span = [number, number]

const overlap = (a: Span | undefined, b: Span): Span => (a ? [Math.max(a[0], b[0]), Math.min(a[1], b[1])] : b)

const addTo = (sum: GlyphOp, op: GlyphOp) => {
  sum.dx! += op.dx ?? 0
  sum.dy! += op.dy ?? 0
  sum.rot! += op.rot ?? 0
  sum.s! *= op.s ?? 1
  sum.a! *= op.a ?? 1
  if (op.sx !== undefined) sum.sx = (sum.sx ?? 1) * op.sx
  if (op.sy !== undefined) sum.sy = (sum.sy ?? 1) * op.sy
  if (op.skew) sum.skew = (sum.skew ?? 0) + op.skew
  if (op.blur) sum.blur = (sum.blur ?? 0) + op.blur
  if (op.ch !== undefined) sum.ch = op.ch
  if (op.color !== undefined) sum.color = op.color
  if (op.tint) sum.tint = op.tint
  if (op.plate) sum.plate = op.plate
  if (op.outline) sum.outline = true
  if (op.spare) sum.spare = true
  if (op.clipX) sum.clipX = overlap(sum.clipX, op.clipX)
  if (op.clipY) sum.clipY = overlap(sum.clipY, op.clipY)
}

/**
 * One glyph function out of several: offsets add up, factors multiply, the last text and colour win, masks
 * overlap, and the first to hide a glyph has the last word.
 */
export const combineChar = (fns: readonly GlyphFn[]): GlyphFn | null => {
  if (fns.length < 2) return fns[0] ?? null
  return (i, g, n) => {
    let sum: GlyphOp | undefined
    for (const fn of fns) {
      const op = fn(i, g, n)
      if (!op) continue
      if (op.hide) return op
      sum ??= { dx: 0, dy: 0, rot: 0, s: 1, a: 1 }
      addTo(sum, op)
    }
    return sum
  }
}

/** One piece function out of several: as for glyphs, and the strongest stretch wins. */
export const combinePiece = (fns: readonly PieceFn[]): PieceFn | null => {
  if (fns.length < 2) return fns[0] ?? null
  return (i, j, piece, ox, oy, g) => {
    let sum: PieceTransform | undefined
    for (const fn of fns) {
      const pt = fn(i, j, piece, ox, oy, g)
      if (!pt) return null
      if (pt === PID) continue
      sum ??= PT()
      sum.dx += pt.dx
      sum.dy += pt.dy
      sum.rot += pt.rot
      sum.s *= pt.s
      sum.a *= pt.a
      if (pt.st > sum.st) {
        sum.st = pt.st
        sum.sdir = pt.sdir
      }
    }
    return sum ?? PID
  }
}
