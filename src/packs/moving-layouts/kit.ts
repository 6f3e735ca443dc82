import type { BeatInfo, Cut, DrawEnv, Glyph, GlyphOp, TextItem } from '../../contract'
import { isLatin, isPunct } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import { beatOf, strip } from '../../kit'

interface Placed extends GlyphOp {
  /** The glyph's centre in the frame. */
  x: number
  y: number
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

/** The beat now. Without music, or with beats too fast to follow, one every `period` seconds from `start` on. */
export const beatFrom = ({ beat, lt }: DrawEnv, start: number, period: number): BeatInfo =>
  beatOf({ beat: beat && beat.len > 0.2 ? beat : null, ltb: lt - start }, period)
