import type { BBox, Glyph, GlyphOp, TextItem } from '../contract'
import type { Area } from './area'
import { layoutText } from './layout'
import { type Matrix, moved } from './matrix'

/** A glyph to be painted: its centre and box in the item, its total turn and scale, its alpha. */
export interface PlacedGlyph {
  x: number
  y: number
  w: number
  h: number
  g: Glyph
  op: GlyphOp
  ch: string
  a: number
  rot: number
  scaleX: number
  scaleY: number
}

const UNCHANGED: GlyphOp = Object.freeze({})

const hasNoBreadth = (scale = 1) => Math.abs(scale) < 0.004
const isShut = (mask?: [number, number]) => mask !== undefined && mask[1] <= mask[0]

/** Whether nothing is left to see of a glyph: hidden, shrunk to a point, edge-on or behind a shut mask. */
const isGone = ({ hide, s, sx, sy, clipX, clipY }: GlyphOp): boolean =>
  Boolean(hide) || hasNoBreadth(s) || hasNoBreadth(sx) || hasNoBreadth(sy) || isShut(clipX) || isShut(clipY)

/** The glyphs that will be seen, each where its layout and the item's glyph function put it. */
export const placeGlyphs = (it: TextItem, alpha: number): PlacedGlyph[] => {
  const lay = it._lay ?? layoutText(it)
  const sx = it.sx || 1
  const sy = it.sy || 1
  const placed: PlacedGlyph[] = []
  for (const g of lay) {
    if (g.ch === ' ' || g.ch === '\u3000') continue
    const op = it.charFn?.(g.i, g, lay.N) ?? UNCHANGED
    const a = alpha * (op.a ?? 1)
    if (!(a > 0.002) || isGone(op)) continue
    const { s = 1 } = op
    placed.push({
      x: (g.x + g.vx) * sx + (op.dx ?? 0),
      y: (g.y + g.vy) * sy + (op.dy ?? 0),
      w: Math.abs(g.w * sx * s),
      h: Math.abs(g.h * sy * s),
      g,
      op,
      ch: op.ch ?? g.ch,
      a,
      rot: (op.rot ?? 0) + (g.r90 ? 90 : 0),
      scaleX: sx * s * g.fs * (op.sx ?? 1),
      scaleY: sy * s * g.fs * (op.sy ?? 1),
    })
  }
  return placed
}

/** The box of an item's glyphs, as if it were not turned; none when there are none. */
export const boxOf = ({ x, y }: TextItem, glyphs: PlacedGlyph[]): BBox | null => {
  if (!glyphs.length) return null
  let [x0, y0, x1, y1] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const g of glyphs) {
    x0 = Math.min(x0, g.x - g.w / 2)
    y0 = Math.min(y0, g.y - g.h / 2)
    x1 = Math.max(x1, g.x + g.w / 2)
    y1 = Math.max(y1, g.y + g.h / 2)
  }
  return { x0: x + x0, y0: y + y0, x1: x + x1, y1: y + y1, cx: x, cy: y, boxes: glyphs }
}

const throwOf = (offset: { dx?: number; dy?: number } | null | undefined) =>
  Math.abs(offset?.dx ?? 0) + Math.abs(offset?.dy ?? 0)

/** What a glyph may ink, with all that hangs on it, and `more`. `ch` may be a word. */
export const inkedBy = (it: TextItem, glyph: PlacedGlyph, space: Matrix, more = 0): Area => {
  const { size, stroke = 0, extrude, shadow } = it
  const { ch, op, rot, scaleX, scaleY } = glyph
  // Latin letters stand out above and below the em.
  const em = ((ch < '\u2e80' ? 0.25 : 0.05) + 0.5 * ch.length) * size
  const around = stroke + throwOf(extrude) + throwOf(shadow) + 1.5 * (shadow?.blur ?? 0) + more
  const own = moved(space, glyph.x, glyph.y, rot, op.skew, scaleX, scaleY)
  const dx = (Math.abs(own[0]) + Math.abs(own[2])) * em + (Math.abs(space[0]) + Math.abs(space[2])) * around
  const dy = (Math.abs(own[1]) + Math.abs(own[3])) * em + (Math.abs(space[1]) + Math.abs(space[3])) * around
  return { x0: own[4] - dx, y0: own[5] - dy, x1: own[4] + dx, y1: own[5] + dy }
}
