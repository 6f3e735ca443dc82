import type { Cut } from '../../contract'
import { lineNumber, nonLatinReading, wholeLine } from '../../kit'

/** Something more to say beside the lyric: its whole line, its note, how it reads or its number. */
export const altCopy = (cut: Cut): string =>
  wholeLine(cut) || cut.note || nonLatinReading(cut.text) || `No.${lineNumber(cut)}`
