import { isHira, isKanji, isKata, isLatin, isPunct } from '../core'
import { segLocale } from '../fonts'

/** Space, punctuation, with kanji, hiragana, katakana, with Latin letters or digits, anything else. */
export type SegType = 'S' | 'P' | 'K' | 'H' | 'T' | 'L' | 'O'

export const segType = (text: string): SegType => {
  const chars = [...text]
  if (/^\s+$/.test(text)) return 'S'
  if (chars.every(isPunct)) return 'P' // ー and ・ too
  if (chars.some(isKanji)) return 'K'
  if (chars.every((ch) => isHira(ch) || ch === 'ー')) return 'H'
  if (chars.every(isKata)) return 'T'
  return chars.some(isLatin) ? 'L' : 'O'
}

/** Runs of one script, a kanji run with the hiragana that ends it: for platforms without a word segmenter. */
export const scriptRuns = (text: string): string[] => {
  const runs: string[] = []
  let before: SegType | null = null
  for (const ch of text) {
    const type = segType(ch)
    if (type === before || (before === 'K' && type === 'H')) runs.push(runs.pop() + ch)
    else runs.push(ch)
    before = type
  }
  return runs
}

/** Slow to make, so made once per locale; null where the platform has none. */
const segmenters = new Map<string, Intl.Segmenter | null>()

const segmenterOf = (locale: string): Intl.Segmenter | null => {
  let segmenter = segmenters.get(locale)
  if (segmenter === undefined) {
    try {
      segmenter = new Intl.Segmenter(locale, { granularity: 'word' })
    } catch {
      segmenter = null
    }
    segmenters.set(locale, segmenter)
  }
  return segmenter
}

/** Some segmenters take the square of a text's length in time. No line that is sung is longer than this. */
const STRETCH = /.{1,400}/gsu

/** The text's words in the lyric's language, with the spaces and signs between them: joined, the text. */
export const segments = (text: string): string[] => {
  const segmenter = segmenterOf(segLocale())
  if (!segmenter) return scriptRuns(text)
  const stretches = text.match(STRETCH) ?? []
  return stretches.flatMap((stretch) => Array.from(segmenter.segment(stretch), ({ segment }) => segment))
}
