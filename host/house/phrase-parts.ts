/** A phrase in two halves, or in up to three parts. */
import { isHira, isPunct, isSmallKana, needsSpaces, sum, wordSpaced } from '../../src/core'
import { hasLatin, isBlank } from '../../src/kit'
import { chunkText } from '../../src/lyrics'

/** A space, or Japanese and Chinese: beside these, text that spaces its words may part. */
const PARTABLE = /[\s\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}]/u

/** The phrase parted near its middle. One glyph has no second half, nor has a single word of English. */
export const halves = (text: string): [first: string, second: string] => {
  const characters = [...text]
  const n = characters.length
  const spaced = wordSpaced(text)
  let best = { at: n, score: Number.NEGATIVE_INFINITY }
  for (let at = 1; at < n; at++) {
    const [before, after] = [characters[at - 1], characters[at]]
    const tearsWord = spaced && !PARTABLE.test(before + after)
    if (tearsWord) continue
    let score = -Math.abs(at - n / 2)
    if (isBlank(before)) score += 6
    if (isHira(before) && !isHira(after)) score += 3
    if (isSmallKana(after) || isPunct(after)) score -= 8
    if (score > best.score) best = { at, score }
  }
  return [characters.slice(0, best.at).join('').trim(), characters.slice(best.at).join('').trim()]
}

/** Parts of about equal length, of whole words: up to three for five words or more, else up to two. */
export const chunks3 = (text: string): string[] => {
  const words = chunkText(text)
    .map((word) => word.trim())
    .filter(Boolean)
  if (words.length < 2) return [text]
  const wanted = words.length >= 5 ? 3 : 2
  const lengths = words.map((word) => [...word].length)
  const total = sum(lengths)

  const parts = ['']
  let [rest, count] = [text, 0]
  for (const [i, word] of words.entries()) {
    const keepsSpace = needsSpaces(text) && /^\s/.test(rest)
    parts[parts.length - 1] += keepsSpace || hasLatin(word) ? ` ${word}` : word
    rest = rest.slice(rest.indexOf(word) + word.length)
    count += lengths[i]
    if (parts.length < wanted && count >= (total * parts.length) / wanted) parts.push('')
  }
  return parts.map((part) => part.trim()).filter(Boolean)
}
