import type { Cut, DrawEnv, Glyph, TextItem } from '../../contract'
import { isLatin, isPunct } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import { strip } from '../../kit'

interface Placed {
  /** The glyph's centre in the frame. */
  x: number
  y: number
  rot?: number
  s?: number
  a?: number
  color?: string
}

/** Characters that each stand where `place` says, or are left out: one item, in the main pass, without motion. */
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

/** What streams, reels and boards run through: the line's own characters, and half of its script's common ones. */
export const poolOf = ({ lineText, text }: Cut): string[] => [
  ...[...strip(lineText + text)].filter((ch) => !isLatin(ch) && !isPunct(ch)),
  ...[...pool('kana')].filter((_, i) => i % 2 === 0),
]
