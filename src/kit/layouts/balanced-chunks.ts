/**
 * Parts a lyric into pieces of about equal length: between its words and, where these are too few, inside
 * them.
 */
import { isHira, isKanji, isPunct, isSmallKana, sum, wordSpaced } from '../../core'
import {
  chunkText,
  groupTexts,
  hasIdeographOrKana,
  partsAtSpacesOnly,
  segments,
  writtenTexts,
} from '../../lyrics'
import { glyphCount } from '../../text'
import { singleSpaced, strip } from './texts'

/** What no piece may begin with. */
const isBad = (ch: string): boolean => ch === ' ' || isSmallKana(ch) || isPunct(ch)

/** The text's glyphs, each with the small kana and marks that follow it. */
export const charUnits = (text: string): string[] => {
  const units: string[] = []
  for (const ch of strip(text)) {
    if (isBad(ch) && units.length) units.push(units.pop() + ch)
    else units.push(ch)
  }
  return units
}

/** How well a text parts between the characters a and b; at a joint one word ends and the next begins. */
const merit = (a: string, b: string, joint: boolean): number => {
  let points = joint ? 2 : 0
  if (a === ' ' || (isPunct(a) && a !== 'ー')) points += 5
  if (isBad(b)) points -= 6
  if (isHira(a) && !isHira(b) && !isBad(b)) points += 3
  if (isHira(a) && isHira(b) && !joint) points -= 2.5
  if (isKanji(a) && isHira(b)) points -= joint ? 0.5 : 2.5
  if (isKanji(a) && isKanji(b)) points -= 2
  return points
}

/**
 * The word in two, where that does no harm: only a kanji may stand alone. By force it parts where it hurts
 * least.
 */
const split2 = (word: string, force = false): string[] => {
  const chars = [...word]
  const n = chars.length
  const joints = new Set<number>()
  let end = 0
  for (const segment of segments(word)) joints.add((end += [...segment].length))

  let at = 0
  let best = Number.NEGATIVE_INFINITY
  for (let c = 1; c < n; c++) {
    const [a, b] = [chars[c - 1], chars[c]]
    if (!force && ((c === 1 && !isKanji(a)) || (c === n - 1 && !isKanji(b)))) continue
    if (wordSpaced(a) && wordSpaced(b)) continue // the Love of Loveを stays whole
    const points = merit(a, b, joints.has(c)) - 0.9 * Math.abs(c - n / 2)
    if (points > best) {
      best = points
      at = c
    }
  }
  if (!force && best < -1.5) return [word]
  return [chars.slice(0, at), chars.slice(at)].map((part) => part.join('').trim()).filter(Boolean)
}

/**
 * Neighbouring words in k groups, as even as can be; of two ways that are alike the one that parts earlier.
 */
const evenGroups = (words: string[], k: number): string[][] => {
  const weights = words.map((word) => glyphCount(word) + 0.5)
  const target = sum(weights) / k
  const off = (start: number, end?: number) => (sum(weights.slice(start, end)) - target) ** 2

  let best: { cost: number; cuts: number[] } = { cost: Number.POSITIVE_INFINITY, cuts: [] }
  let steps = 0 // long texts have more ways than there is time for
  const search = (cuts: number[], cost: number) => {
    if (++steps > 5000) return
    const start = cuts.at(-1) ?? 0
    const left = k - 1 - cuts.length
    if (!left) {
      const total = cost + off(start)
      if (total < best.cost) best = { cost: total, cuts }
      return
    }
    for (let end = start + 1; end <= words.length - left; end++)
      search([...cuts, end], cost + off(start, end))
  }
  search([], 0)
  return [0, ...best.cuts].map((start, i) => words.slice(start, best.cuts[i]))
}

export interface Parting {
  /** With fewer pieces than this, Japanese and Chinese are cut by force. */
  atLeast?: number
  /**
   * Judges word by word, not the text as a whole: a Japanese word may part beside English ones, and one with a
   * Latin letter in it never does.
   */
  byWord?: boolean
}

/**
 * The text in k pieces, or in fewer when its words don't part. A text with English or Korean in it parts at
 * its spaces, and keeps the others.
 */
export const splitK = (text: string, k: number, { atLeast = 0, byWord = false }: Parting = {}): string[] => {
  const line = singleSpaced(text)
  const spaced = wordSpaced(line)
  const words = spaced ? line.split(' ') : chunkText(line)
  const wanted = Math.max(1, Math.min(k, glyphCount(line)))
  const whole = new Set<string>()

  /** Parts the longest of these words, or finds that it must stay whole. False when there is none left. */
  const partLongest = (among: string[], least: number): boolean => {
    const lengths = among.map((one) => (whole.has(one) ? 0 : glyphCount(one)))
    const length = Math.max(...lengths)
    if (length < least) return false
    const word = among[lengths.indexOf(length)]
    const partable = !spaced || (byWord && hasIdeographOrKana(word) && !wordSpaced(word))
    const uncuttable = byWord ? !partable : partsAtSpacesOnly(word)
    let parts = partable ? split2(word) : [word]
    if (parts.length < 2 && words.length < atLeast && !uncuttable) parts = split2(word, true)
    if (parts.length < 2) whole.add(word)
    else words.splice(words.indexOf(word), 1, ...parts)
    return true
  }

  for (let i = 0; i < 16 && words.length < wanted; i++) if (!partLongest(words, 2)) break
  if (words.length <= wanted) return words

  let groups = evenGroups(words, wanted)
  for (let i = 0; i < 3; i++) {
    const lengths = groups.map((group) => glyphCount(group.join('')))
    const most = Math.max(...lengths)
    if (most <= 1.7 * Math.min(...lengths) + 1 || !partLongest(groups[lengths.indexOf(most)], 3)) break
    groups = evenGroups(words, wanted)
  }
  return spaced ? writtenTexts(line, groups) : groupTexts(line, groups)
}
