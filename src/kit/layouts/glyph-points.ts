import type { TextItem } from '../../contract'
import { layoutText } from '../../text'
import { isBlank } from '../items/glyph-lists'

/** A glyph of a block of text, its centre and box in the frame. */
export interface GlyphPoint {
  ch: string
  x: number
  y: number
  w: number
  h: number
  /** Its line, its place there with spaces counted, and its number in the text without them. */
  li: number
  ci: number
  i: number
}

/**
 * Where a block's glyphs stand, spaces left out: for layouts that set the block first and then draw every
 * glyph as an item of its own. The block must be upright.
 */
export const glyphPts = (it: TextItem): GlyphPoint[] => {
  const { x, y, sx = 1, sy = 1 } = it
  return layoutText(it)
    .filter(({ ch }) => !isBlank(ch))
    .map((g, i) => ({
      ch: g.ch,
      x: x + g.x * sx,
      y: y + g.y * sy,
      w: g.w * sx,
      h: g.h * sy,
      li: g.li,
      ci: g.ci,
      i,
    }))
}
