/** Where an item's glyphs and lines stand, in the item's own space. */
import type { Glyph, LyricItem, Point } from '../../contract'
import { measured } from '../../text'
import type { Extent } from './item-space'

/** A space: it takes a place in the text and shows nothing. */
export const isBlank = (ch: string): boolean => ch === ' ' || ch === '\u3000'

/** A glyph's centre at rest. Vertical text nudges small kana and commas in their cells. */
export const glyphPos = (g: Glyph, { sx, sy }: Pick<LyricItem, 'sx' | 'sy'>): Point => [
  (g.x + g.vx) * sx,
  (g.y + g.vy) * sy,
]

/** How far on in its line a glyph's centre is. */
export const glyphAlong = (
  g: Glyph,
  { vertical, sx, sy }: Pick<LyricItem, 'vertical' | 'sx' | 'sy'>,
): number => (vertical ? (g.y + g.vy) * sy : (g.x + g.vx) * sx)

export interface SeenGlyph {
  g: Glyph
  x: number
  y: number
  w: number
  h: number
  /** What the recipes of the moment give it. */
  s: number
  rot: number
  a: number
}

/**
 * The glyphs that show, with their motion: for hooks, since the recipes must have had their say. `nudged` is
 * for marks on the ink itself; those in a row leave it out.
 */
export const glyphList = (it: LyricItem, nudged = true): SeenGlyph[] => {
  const { lay } = measured(it)
  const seen: SeenGlyph[] = []
  for (const g of lay) {
    if (isBlank(g.ch)) continue
    const { hide, dx = 0, dy = 0, s = 1, rot = 0, a = 1 } = it.charFn?.(g.i, g, lay.N) ?? {}
    if (hide) continue
    const [x, y] = nudged ? glyphPos(g, it) : [g.x * it.sx, g.y * it.sy]
    seen.push({ g, x: x + dx, y: y + dy, w: g.w * it.sx, h: g.h * it.sy, s, rot, a })
  }
  return seen
}

/** The glyphs at rest, whether or not they show. */
export const restingGlyphs = (it: LyricItem): SeenGlyph[] => glyphList({ ...it, charFn: null })

/** A line of text, or a column: from `a0` to `a1` in its direction, at `c` across it. */
export interface LineSpan {
  li: number
  a0: number
  a1: number
  c: number
  /** Its glyphs. */
  n: number
}

/** The lines, as far as their glyphs show. While glyphs come and go, a mark along these does so with them. */
export const lineSpans = (it: Omit<LyricItem, 'charFns' | 'pieceFns'>): LineSpan[] => {
  const { vertical, sx, sy, charFn } = it
  const { lay } = measured(it)
  const spans = new Map<number, LineSpan>()
  for (const g of lay) {
    if (isBlank(g.ch)) continue
    const op = charFn?.(g.i, g, lay.N)
    if (op?.hide || (op?.a ?? 1) < 0.05) continue
    const [u, half, c] = vertical
      ? [g.y * sy, (g.h * sy) / 2, g.x * sx]
      : [g.x * sx, (g.w * sx) / 2, g.y * sy]
    const span = spans.get(g.li) ?? { li: g.li, a0: u - half, a1: u + half, c, n: 0 }
    span.a0 = Math.min(span.a0, u - half)
    span.a1 = Math.max(span.a1, u + half)
    span.n++
    spans.set(g.li, span)
  }
  return [...spans.values()]
}

/** The lines at rest, whether or not their glyphs show. */
export const lines = (it: LyricItem): LineSpan[] => lineSpans({ ...it, charFn: null })

/**
 * How far from the middle of its line something beside it may reach, in em: halfway to the next line, where
 * these are set tight.
 */
export const lineReach = ({ text, lead }: Pick<LyricItem, 'text' | 'lead'>, usual: number): number =>
  text.includes('\n') ? Math.min(usual, (lead || 1.3) / 2) : usual

/** The point `u` in the direction of the lines and `c` across them. */
export const linePoint = (vertical: boolean | undefined, u: number, c: number): Point =>
  vertical ? [c, u] : [u, c]

/** A rectangle from `u0` to `u1` in the direction of the lines and from `c0` to `c1` across them. */
export const lineRect = (
  vertical: boolean | undefined,
  u0: number,
  u1: number,
  c0: number,
  c1: number,
): [x: number, y: number, w: number, h: number] =>
  vertical ? [c0, u0, c1 - c0, u1 - u0] : [u0, c0, u1 - u0, c1 - c0]

/** From where to where a box reaches in the direction of the lines and across them, widened by `pad`. */
export const lineExtent = (
  vertical: boolean | undefined,
  { x0, y0, x1, y1 }: Pick<Extent, 'x0' | 'y0' | 'x1' | 'y1'>,
  pad = 0,
) => {
  const [u0, c0] = linePoint(vertical, x0 - pad, y0 - pad)
  const [u1, c1] = linePoint(vertical, x1 + pad, y1 + pad)
  return { u0, u1, c0, c1 }
}

/** For each glyph, how far along its line its centre lies, from 0 to 1. */
export const lineFracs = (it: LyricItem): number[] => {
  const { lay } = measured(it)
  const [u, length] = it.vertical ? (['y', 'h'] as const) : (['x', 'w'] as const)
  const ends = new Map<number, [start: number, end: number]>()
  for (const g of lay) {
    const [start, end] = ends.get(g.li) ?? [Infinity, -Infinity]
    ends.set(g.li, [Math.min(start, g[u] - g[length] / 2), Math.max(end, g[u] + g[length] / 2)])
  }
  return lay.map((g) => {
    const [start, end] = ends.get(g.li)!
    return (g[u] - start) / Math.max(1, end - start)
  })
}
