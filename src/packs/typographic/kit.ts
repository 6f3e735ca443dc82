/** The lyric as a specimen: its key glyph, its lines, and the notes and rules that a typesetter makes. */
import type { Cut, DrawEnv } from '../../contract'
import { clamp, isKanji, isPunct, isSmallKana } from '../../core'
import { accentsOf, type Brush, furniture, isBlank, lyricBoxes, shortSide, slotsOf, strip } from '../../kit'
import { glyphCount } from '../../text'

/** The width of a fine rule. */
export const hair = (env: DrawEnv): number => Math.max(1, 0.0014 * shortSide(env))

export const noteSize = (env: DrawEnv): number => clamp(0.018 * shortSide(env), 11, 22)

/** Draws rules and small notes, in the main pass only. */
export const noteBrush = (env: DrawEnv): Brush => furniture(env, { size: noteSize(env), track: 0.12 })

/** The way to write an accent of this set. Its accent colours show on the ground. */
export const accent = accentsOf({ boxOf: lyricBoxes(), contrast: 1.8, small: 11, track: 0.12 })

/** The characters of the line that the cut belongs to. */
export const lineOf = ({ lineText, text }: Pick<Cut, 'lineText' | 'text'>): string[] =>
  slotsOf(lineText || text)

const isPlain = (ch: string) => !isBlank(ch) && !isPunct(ch) && !isSmallKana(ch)

/**
 * The character that stands for a text where it is shown alone: its first kanji, or else the first that is no
 * mark.
 */
export const keyChar = (text: string): string | undefined => {
  const characters = [...strip(text)]
  return characters.find(isKanji) ?? characters.find(isPlain) ?? characters[0]
}

/** Where the run of kanji that holds character i ends: the place behind it. */
export const kanjiEnd = (characters: readonly string[], i: number): number => {
  const end = characters.findIndex((ch, k) => k >= i && !isKanji(ch))
  return end < 0 ? characters.length : end
}

/**
 * The character that a lyric is set around: the first of its longest run of kanji, else the first that is no
 * mark. In the mode "mid" the one nearest to the middle.
 */
export const keyIndex = (characters: readonly string[], mode = 'kanji'): number => {
  const places = characters.map((_, i) => i)
  const plain = places.filter((i) => isPlain(characters[i]))
  if (mode === 'mid' && plain.length) {
    const middle = Math.floor((characters.length - 1) / 2)
    const off = (i: number) => Math.abs(i - middle - 0.1) // of two alike the one behind it
    return plain.reduce((a, b) => (off(b) < off(a) ? b : a))
  }
  const run = (i: number) => kanjiEnd(characters, i) - i
  const longest = places.reduce((a, b) => (run(b) > run(a) ? b : a), 0)
  return run(longest) > 0 ? longest : (plain[0] ?? 0)
}

/** The words of a line of English or Korean, each with the space before it. */
export const spacedWords = (text: string): string[] =>
  text
    .trim()
    .split(/\s+/)
    .map((word, i) => (i ? ` ${word}` : word))

/** Words in at most `count` lines of about equal length. A word brings the space before it. */
export const groupLines = (words: readonly string[], count: number): string[] => {
  const total = glyphCount(words.join(''))
  const lines: string[] = []
  let line = ''
  let length = 0
  for (const [i, word] of words.entries()) {
    const own = glyphCount(word)
    line += word
    length += own
    const full = length >= (total * (lines.length + 1)) / count - 0.4 * own
    if (i === words.length - 1 || (full && lines.length < count - 1)) {
      lines.push(line.trim())
      line = ''
    }
  }
  return lines.filter(Boolean)
}
