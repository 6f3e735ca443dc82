/** How the solid layouts part a lyric: into groups of words with as even a number of glyphs as can be. */
import { needsSpaces, wordSpaced } from '../../core'
import { faceCache, flat, strip } from '../../kit'
import { chunkText, partsAtSpacesOnly } from '../../lyrics'
import { glyphCount, splitLines } from '../../text'

interface Word {
  text: string
  /** A space follows it in the lyric. */
  spaced: boolean
}

/** The word cut in two where that hurts least. One with spaced letters parts only between its chunks. */
const splitWord = (word: string): string[] =>
  wordSpaced(word) ? chunkText(word) : splitLines(word, Math.ceil([...word].length / 2)).split('\n')

const wordsOf = (lyric: string): Word[] => {
  const spaced = needsSpaces(lyric) && /\s/.test(lyric)
  return (spaced ? lyric.split(/\s+/) : chunkText(strip(lyric))).map((text) => ({ text, spaced }))
}

const glyphsIn = ({ text }: Word): number => glyphCount(text)

/** Neighbouring words in k groups of the most even weight; of two ways alike, the one that parts earlier. */
const evenGroups = (words: Word[], k: number): Word[][] => {
  const n = words.length
  const count = Math.min(k, n)
  const before = [0]
  for (const [i, word] of words.entries()) before.push(before[i] + (glyphsIn(word) + 0.4))
  const target = before[n] / count

  // For q groups of the first i words: the least cost, and where the last group then starts.
  const table = Array.from({ length: count + 1 }, (_, q) =>
    before.map((_weight, i) => ({ cost: q || i ? Number.POSITIVE_INFINITY : 0, start: 0 })),
  )
  for (let q = 1; q <= count; q++) {
    for (let end = q; end <= n; end++) {
      for (let start = q - 1; start < end; start++) {
        const off = before[end] - before[start] - target
        const cost = table[q - 1][start].cost + off * off
        if (cost < table[q][end].cost) table[q][end] = { cost, start }
      }
    }
  }

  const groups: Word[][] = []
  for (let q = count, end = n; q > 0; end = table[q--][end].start) {
    groups.unshift(words.slice(table[q][end].start, end))
  }
  return groups
}

const groupsOf = (lyric: string, k: number): Word[][] => {
  const words = wordsOf(lyric)
  if (partsAtSpacesOnly(lyric)) return evenGroups(words, k) // not even a number among its words is cut
  const whole = new Set<string>()

  /** The longest of these words that may yet be cut, if it has `least` glyphs. */
  const longest = (among: Word[], least: number): Word | undefined => {
    const lengths = among.map((word) => (whole.has(word.text) ? 0 : glyphsIn(word)))
    const most = Math.max(...lengths)
    return most < least ? undefined : among[lengths.indexOf(most)]
  }
  /** Puts the word's parts in its place, or finds that it has none. */
  const split = (word: Word): boolean => {
    const parts = splitWord(word.text).map((text, i, { length }) => {
      return { text, spaced: word.spaced && i === length - 1 }
    })
    if (parts.length < 2) whole.add(word.text)
    else words.splice(words.indexOf(word), 1, ...parts)
    return parts.length > 1
  }

  for (let i = 0; i < 20 && words.length < k; i++) {
    const word = longest(words, 2)
    if (!word) break
    split(word)
  }
  let groups = evenGroups(words, k)
  for (let i = 0; i < 3; i++) {
    const lengths = groups.map((group) => glyphCount(groupText(group)))
    const most = Math.max(...lengths)
    if (most <= 1.7 * Math.min(...lengths) + 1) break
    const word = longest(groups[lengths.indexOf(most)], 4)
    if (!word || !split(word)) break
    groups = evenGroups(words, k)
  }
  return groups
}

const groupText = (group: Word[]): string =>
  group
    .map(({ text, spaced }) => (spaced ? `${text} ` : text))
    .join('')
    .trimEnd()

const chunks = faceCache<string[]>(300)

/**
 * The text in k chunks, or in fewer when its words don't part. Text that spaces its words parts only between
 * them and keeps its spaces; Japanese closes up.
 */
export const chunksK = (text: string, k: number): string[] => {
  const lyric = text.trim()
  const count = Math.min(k, glyphCount(lyric))
  if (count <= 1) return [flat(lyric)]
  return [...chunks.getOrMake(`${count}|${lyric}`, () => groupsOf(lyric, count).map(groupText))]
}

/**
 * The lyric in even rows of about `per` glyphs, `most` rows at the most. Where each glyph becomes a thing,
 * the spaces in a row are places that stay empty.
 */
export const rowsOf = (text: string, per: number, most = Number.POSITIVE_INFINITY): string[] =>
  chunksK(text, Math.min(most, Math.ceil(glyphCount(text) / per)))

/** The same rows as one text. */
export const blockOfRows = (text: string, per: number): string => rowsOf(text, per).join('\n')
