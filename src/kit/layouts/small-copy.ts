/**
 * What the small print about the lyric says: its line, its reading. The number of its line is in `captions`.
 */
import type { Cut } from '../../contract'
import { romaji } from '../../core'
import { hasLatin, strip } from './texts'

/** The whole line, where the cut shows only a part of it. */
export const wholeLine = ({ lineText, text }: Pick<Cut, 'lineText' | 'text'>): string | null =>
  lineText && strip(lineText) !== strip(text) ? lineText : null

/** Something more to say beside the lyric: its whole line, its note, or how it reads. */
export const altCopy = (cut: Cut): string | null => wholeLine(cut) || cut.note || nonLatinReading(cut.text)

const reading = (text: string): string | null => romaji(strip(text))?.toUpperCase() || null

/** How a text with kana in it is read, in capitals; none where a kanji or a mark stands in the way. */
export const kanaReading = (text: string): string | null => (/[ぁ-ヿ]/.test(text) ? reading(text) : null)

/** The same for any text without Latin letters: digits read as they stand. */
export const nonLatinReading = (text: string): string | null => (hasLatin(text) ? null : reading(text))
