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
    if (op.hide || !(a > 0.002)) continue
    const s = op.s ?? 1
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
      scaleX: sx * s * g.fs * (op.sx || 1),
      scaleY: sy * s * g.fs * (op.sy || 1),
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

/** What a glyph may ink, with all that hangs on it, and `more`: strokes overhang the em, `ch` may be a word. */
export const inkedBy = (it: TextItem, glyph: PlacedGlyph, space: Matrix, more = 0): Area => {
  const { size, stroke = 0, extrude, shadow } = it
  const { ch, scaleX, scaleY } = glyph
  const own = (0.2 + 0.5 * ch.length) * size * Math.max(Math.abs(scaleX), Math.abs(scaleY))
  const reach = own + stroke + throwOf(extrude) + throwOf(shadow) + 1.5 * (shadow?.blur ?? 0) + more
  const [a, b, c, d, x, y] = moved(space, glyph.x, glyph.y)
  const dx = (Math.abs(a) + Math.abs(c)) * reach
  const dy = (Math.abs(b) + Math.abs(d)) * reach
  return { x0: x - dx, y0: y - dy, x1: x + dx, y1: y + dy }
}
