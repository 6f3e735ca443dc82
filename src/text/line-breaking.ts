import { isHira, isPunct, isSmallKana, sum, wordSpaced } from '../core'

/** Code points, white space left out. */
export const glyphCount = (text: string): number => [...text.replace(/\s/g, '')].length

// Ideographs, kana and their punctuation: beside these, text that spaces its words may break as well.
const BREAKS_ANYWHERE = /[\u2e80-\u30ff\u31f0-\u9fff\uf900-\uffef\u{20000}-\u{3ffff}]/u

/** How many lines the words take when none is longer than `most` characters. */
const linesTaken = (lengths: number[], most: number): number => {
  let lines = 0
  let filled = most
  for (const length of lengths) {
    filled += 1 + length
    if (filled <= most) continue
    lines++
    filled = length
  }
  return lines
}

/** Words in `number` lines, as even as can be; in fewer where one more would not shorten the longest. */
const wordLines = (words: string[], number: number): string => {
  const lengths = words.map((word) => [...word].length)
  let most = Math.max(...lengths, Math.floor(sum(lengths) / number))
  while (linesTaken(lengths, most) > number) most++
  // From every word on: its lines, and what they cost.
  const rest = [...words, ''].map(() => ({ text: '', cost: Number.POSITIVE_INFINITY }))
  rest[words.length].cost = 0
  for (let from = words.length - 1; from >= 0; from--) {
    let line = words[from]
    for (let to = from + 1; to <= words.length; to++) {
      const length = [...line].length
      if (length > most) break
      const cost = 1e6 + length ** 2 + rest[to].cost
      if (cost < rest[from].cost)
        rest[from] = { text: rest[to].text ? `${line}\n${rest[to].text}` : line, cost }
      line += ` ${words[to]}`
    }
  }
  return rest[0].text
}

/** As plain punctuation, a bracket would be left alone at a line's end or start, apart from what it holds. */
const partsBracket = (a: string, b: string): boolean =>
  '「『（【〈《〔［'.includes(a) || '」』）】〉》〕］'.includes(b)

/** How well a line breaks `distance` characters from its ideal place, between a and b. */
const score = (a: string, b: string, distance: number): number => {
  let points = 3 - distance
  if (isHira(a) && !isHira(b)) points += 3
  if (isPunct(a) || a === ' ' || a === '\u3000') points += 5
  if (isSmallKana(b) || 'ー、。'.includes(b)) points -= 6
  return points
}

/**
 * Breaks text into balanced lines of about `maxPer` characters. Words that spaces set apart stay whole,
 * however long.
 */
export const splitLines = (text: string, maxPer: number): string => {
  const chars = [...text]
  const count = chars.length
  if (count <= maxPer) return text
  const number = Math.ceil(count / maxPer)
  const spaced = wordSpaced(text)
  if (spaced && !BREAKS_ANYWHERE.test(text)) return wordLines(text.trim().split(/\s+/), number)
  const isOpen = (ch: string) => !ch.trim() || BREAKS_ANYWHERE.test(ch)
  const fits = (k: number) => {
    const [a, b] = [chars[k - 1], chars[k]]
    return !partsBracket(a, b) && (!spaced || (b.trim() && (isOpen(a) || isOpen(b))))
  }

  const lines: string[] = []
  let start = 0
  for (let l = 1; l < number; l++) {
    const target = Math.round((count / number) * l)
    let place = 0
    let best = -1
    for (let k = Math.max(start + 1, target - 3); k <= Math.min(count - 1, target + 3); k++) {
      const points = fits(k) ? score(chars[k - 1], chars[k], Math.abs(k - target)) : -1
      if (points > best) {
        best = points
        place = k
      }
    }
    // Nothing good nearby: the nearest place where a break is possible at all.
    for (let d = 0; !place && target > start && d < count; d++) {
      place = [target - d, target + d].find((k) => k > start && k < count && fits(k)) ?? 0
    }
    if (!place && target > start) break // there is none: rather a line fewer
    if (!place) continue
    lines.push(chars.slice(start, place).join('').trim())
    start = place
  }
  lines.push(chars.slice(start).join('').trim())
  return lines.filter(Boolean).join('\n')
}
