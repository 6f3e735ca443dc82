import type { DrawEnv, Glyph, GlyphOp, TextItem } from '../../contract'
import { HIDDEN } from '../../glyphs'

interface Placed extends GlyphOp {
  /** The glyph's centre in the frame. */
  x: number
  y: number
}

/**
 * Characters that each stand where `place` says, or are left out: one item, in the main pass, without motion.
 */
export const pathText = (
  env: DrawEnv,
  characters: readonly string[],
  set: Omit<TextItem, 'text' | 'x' | 'y'>,
  place: (i: number, g: Glyph) => Placed | null,
): void => {
  env.draw({
    ...set,
    text: characters.join(''),
    x: 0,
    y: 0,
    ghost: false,
    charFn(i, g) {
      const placed = place(i, g)
      return placed ? { ...placed, dx: placed.x - g.x, dy: placed.y - g.y } : HIDDEN
    },
  })
}
