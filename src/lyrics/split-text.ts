import type { LyricLanguage } from '../contract'
import { closedUp, sum, wordSpaced } from '../core'
import { glyphCount } from '../text/line-breaking'
import { chunkText, middleOf, partsAtSpacesOnly, phraseChunks } from './chunks'
import { segments } from './segments'

/**
 * What a piece may be split between: its words, else its characters. An English or Korean word stays whole.
 */
const partsOf = (piece: string): string[] => {
  const words = piece.trim().split(/\s+/)
  return words.length > 1 || partsAtSpacesOnly(piece) ? words : [...words[0]]
}

const halve = (piece: string): [string, string] => {
  const parts = partsOf(piece)
  const middle = Math.ceil(parts.length / 2)
  if (/\s/.test(piece.trim())) return [parts.slice(0, middle).join(' '), parts.slice(middle).join(' ')]
  const words = segments(piece.trim())
  const at = words.length > 1 ? middleOf(words.map((word) => [...word].length)).at : middle
  return [parts.slice(0, at).join(''), parts.slice(at).join('')]
}

/** Splits the largest pieces until there are n, or nothing is left to split. */
export const splitToCount = (chunks: string[], n: number): string[] => {
  const pieces = [...chunks]
  const enough = Math.min(n, chunks.length + 64)
  while (pieces.length < enough) {
    const sizes = pieces.map((piece) => partsOf(piece).length)
    const largest = Math.max(...sizes)
    if (largest < 2) break
    const at = sizes.indexOf(largest)
    pieces.splice(at, 1, ...halve(pieces[at]))
  }
  return pieces
}

/** Neighbouring chunks in k groups of about equal length, none of them empty. */
export const partition = (chunks: string[], k: number): string[][] => {
  const lengths = chunks.map((chunk) => [...chunk].length + 1)
  const target = sum(lengths) / k
  const groups: string[][] = []
  let group: string[] = []
  let length = 0
  chunks.forEach((chunk, i) => {
    const full = length + lengths[i] / 2 > target
    const needed = chunks.length - i < k - groups.length
    if (group.length && groups.length < k - 1 && (full || needed)) {
      groups.push(group)
      group = []
      length = 0
    }
    group.push(chunk)
    length += lengths[i]
  })
  return group.length ? [...groups, group] : groups
}

/** The line's text group by group of its chunks, as it is written: with the spaces it has. */
export const writtenTexts = (line: string, groups: readonly string[][]): string[] => {
  const chars = [...line]
  let end = 0
  return groups.map((group) => {
    const start = end
    for (let left = glyphCount(group.join('')); left > 0 && end < chars.length; end++) {
      if (chars[end].trim()) left--
    }
    return chars.slice(start, end).join('').trim()
  })
}

/** The same, but a group that holds no English or Korean closes up. */
export const groupTexts = (line: string, groups: readonly string[][]): string[] =>
  writtenTexts(line, groups).map((text) => (wordSpaced(text) ? text : closedUp(text)))

/** What the second half may not begin with: signs, small kana, and what belongs to the word before it. */
const HEAD_BAD = new Set(
  '、。，．,.!?！？…・ーっッゃゅょャュョぁぃぅぇぉァィゥェォをがはにでとのへもやよね」』）)',
)

/** The two halves that stand on either side of an empty centre; what is too short stands on both. */
export const splitHalf = (text: string, lang: LyricLanguage): [string, string] => {
  const line = text.trim()
  const chunks = lang === 'en' ? phraseChunks(chunkText(line)) : chunkText(line)
  if (chunks.length > 1) {
    const { k } = middleOf(chunks.map(glyphCount))
    const [first, second] = groupTexts(line, [chunks.slice(0, k), chunks.slice(k)])
    return [first, second]
  }

  const [first, second] =
    glyphCount(line) > 3 && !/^[A-Za-z\d'’-]+$/.test(line) ? splitToCount([line], 2) : [line]
  if (second === undefined) return [line, line]
  if (/\s/.test(line)) return [first, second]
  const tail = [...second]
  let moved = ''
  while (tail.length > 1 && moved.length < 3 && HEAD_BAD.has(tail[0])) moved += tail.shift()
  return [first + moved, tail.join('')]
}
