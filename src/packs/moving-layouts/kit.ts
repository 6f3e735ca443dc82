import type { BeatInfo, Cut, DrawEnv } from '../../contract'
import { isLatin, isPunct, wordSpaced } from '../../core'
import { pool } from '../../fonts'
import { beatOf, evenLines, slotsOf, splitK, strip } from '../../kit'

/**
 * What streams, reels and boards run through: the line's own characters, and half of its script's common
 * ones.
 */
export const poolOf = ({ lineText, text }: Cut): string[] => [
  ...[...strip(lineText + text)].filter((ch) => !isLatin(ch) && !isPunct(ch)),
  ...[...pool('kana')].filter((_, i) => i % 2 === 0),
]

/**
 * The beat now. Without music, or with beats too fast to follow, one every `period` seconds from `start` on.
 */
export const beatFrom = (
  { beat, lt }: Pick<DrawEnv, 'beat' | 'lt'>,
  start: number,
  period: number,
): BeatInfo => beatOf({ beat: beat && beat.len > 0.2 ? beat : null, ltb: lt - start }, period)

/**
 * The text's places in one row or, in a tall frame with more than `most` of them, in two. Word-spaced text
 * parts only between its words, so a single word keeps its one row.
 */
export const slotRows = ({ W, H, cut }: Pick<DrawEnv, 'W' | 'H' | 'cut'>, most: number): string[][] => {
  const slots = slotsOf(cut.text)
  if (W >= H || slots.length <= most) return [slots]
  if (wordSpaced(cut.text)) return splitK(cut.text, 2, { atLeast: 2 }).map(slotsOf)
  const half = Math.ceil(slots.length / 2)
  return [slots.slice(0, half), slots.slice(half)]
}

/** A glyph's own key, bubble, window or flap: its place among all of them, and its middle. */
export interface Cell {
  ch: string
  i: number
  x: number
  y: number
}

interface CellSet {
  /** Cells in a row, at most. */
  most: number
  /** A cell's height, the gap to the next and, of every other row, the way aside: × its width. */
  aspect: number
  gap: number
  aside?: number
  /** Its width, at most. */
  widest: number
}

/** The text in balanced rows of cells as large as the frame has room for. Spaces have cells too. */
export const cellRows = (
  { W, H }: Pick<DrawEnv, 'W' | 'H'>,
  text: string,
  { most, aspect, gap, aside = 0, widest }: CellSet,
): { cells: Cell[]; k: number } => {
  const slots = slotsOf(text)
  const rows = slots.length
    ? evenLines(slots.join(''), Math.ceil(slots.length / Math.ceil(slots.length / most)))
    : []
  const off = rows.length > 1 ? aside : 0
  const longest = Math.max(1, ...rows.map((row) => [...row].length))
  const wide = longest + (longest - 1) * gap + 2 * off
  const tall = rows.length * aspect + (rows.length - 1) * 1.6 * gap
  const k = Math.min((0.86 * W) / wide, (0.7 * H) / Math.max(aspect, tall), widest)

  const cells = rows.flatMap((row, r) =>
    [...row].map((ch, j, { length }) => ({
      ch,
      i: 0,
      x: W / 2 + ((j - (length - 1) / 2) * (1 + gap) + (r % 2 ? off : -off)) * k,
      y: H / 2 + (r - (rows.length - 1) / 2) * (aspect + 1.6 * gap) * k,
    })),
  )
  return { cells: cells.map((cell, i) => ({ ...cell, i })), k }
}
