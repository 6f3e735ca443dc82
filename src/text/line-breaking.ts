import { isHira, isPunct, isSmallKana, wordSpaced } from '../core'

/** Code points, white space left out. */
export const glyphCount = (text: string): number => [...text.replace(/\s/g, '')].length

// White space, ideographs, kana and their punctuation: beside these, text that spaces its words may break.
const OPEN = /[\s\u2e80-\u30ff\u31f0-\u9fff\uf900-\uffef\u{20000}-\u{3ffff}]/u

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
  const spaced = wordSpaced(text)
  const fits = (k: number) => !spaced || (chars[k].trim() && (OPEN.test(chars[k - 1]) || OPEN.test(chars[k])))

  const lines: string[] = []
  const number = Math.ceil(count / maxPer)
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
    if (!place) continue
    lines.push(chars.slice(start, place).join('').trim())
    start = place
  }
  lines.push(chars.slice(start).join('').trim())
  return lines.filter(Boolean).join('\n')
}
