import type { Cut } from '../../contract'
import { lineNumber, nonLatinReading, wholeLine } from '../../kit'

/** Something more to say beside the lyric: its whole line, its note, how it reads, or else its number. */
export const altCopy = (cut: Cut, otherwise = `No.${lineNumber(cut)}`): string =>
  wholeLine(cut) || cut.note || nonLatinReading(cut.text) || otherwise
