import type { Glyph, GlyphOp, LyricItem } from '../../contract'
import { measured } from '../../glyphs'
import { byLine } from './glyph-ops'

/**
 * Sets each glyph at a size of its own, close up to its neighbours and on one foot with them. Every line stays where it
 * was: at its start, its end or its middle, as the text is aligned. Ask when the text is drawn: its size may change
 * until then.
 */
export const inSizes = (it: LyricItem, scaleOf: (g: Glyph) => number): GlyphOp[] => {
  const { vertical, align, size, track, sx, sy } = it
  const [u, length] = vertical ? (['y', 'h'] as const) : (['x', 'w'] as const)
  const { lay } = measured(it)
  const ops: GlyphOp[] = []
  for (const first of lay.filter(({ ci }) => !ci)) {
    const line = lay.slice(first.i, first.i + first.n)
    const last = line[line.length - 1]
    const [start, end] = [first[u] - first[length] / 2, last[u] + last[length] / 2]
    const gap = track * size
    const long = line.reduce((sum, g) => sum + g[length] * scaleOf(g), gap * (line.length - 1))
    let pen = (start + end - long) / 2
    if (align === 'left') pen = start
    if (align === 'right' && !vertical) pen = end - long
    for (const g of line) {
      const s = scaleOf(g)
      const along = (pen + (g[length] * s) / 2 - g[u]) * (vertical ? sy : sx)
      const below = vertical ? 0 : 0.36 * (1 - s) * g.h * sy
      ops[g.i] = { ...byLine(vertical, g, { along, below }), s }
      pen += g[length] * s + gap
    }
  }
  return ops
}
