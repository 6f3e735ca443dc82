/** A cut's lyric word by word: which words there are, and when each of them arrives. */
import type { Cut, DrawEnv } from '../../contract'
import { clamp, needsSpaces, wordSpaced } from '../../core'
import { faceCache, strip } from '../../kit'
import { chunkText } from '../../lyrics'
import { glyphCount, splitLines } from '../../text'

/** In two: at the space nearest to the middle, else where a line would break. Some words stay whole. */
export const splitUnit = (unit: string): string[] => {
  const text = unit.trim()
  const spaces = Array.from(text.matchAll(/\s/g), ({ index }) => index)
  if (spaces.length) {
    const off = (index: number) => Math.abs(index - text.length / 2)
    const at = spaces.reduce((a, b) => (off(b) < off(a) ? b : a))
    return [text.slice(0, at).trim(), text.slice(at).trim()]
  }
  const [first, ...rest] = splitLines(text, Math.ceil([...text].length / 2)).split('\n')
  return rest.length ? [first, rest.join('')] : [text]
}

/** What stands between two words of a lyric that are put together. */
export const spaceIn = (text: string): string => (needsSpaces(text) ? ' ' : '')

/** Joins neighbours, the shortest first, until there are no more than `most`. */
const joined = (words: string[], most: number, space: string): string[] => {
  const units = [...words]
  while (units.length > most) {
    const pairs = units.slice(1).map((unit, i) => glyphCount(units[i] + unit))
    const at = pairs.indexOf(Math.min(...pairs))
    units.splice(at, 2, units[at] + space + units[at + 1])
  }
  return units
}

const unitsByText = faceCache<readonly string[]>(400)

/**
 * The cut's words, or neighbours together: at most `most`, and at least `least` if the lyric has them. Never
 * none.
 */
export const unitsOf = (
  { text, words }: Pick<Cut, 'text' | 'words'>,
  most = 6,
  least = 1,
): readonly string[] =>
  unitsByText.getOrMake([most, least, text, ...words].join('\n'), () => {
    const whole = (parts: string[]) => parts.map((part) => part.trim()).filter(Boolean)
    const given = whole(words)
    const spelled = given.length > 0 && strip(given.join('')) === strip(text)
    const units = joined(spelled ? given : whole(chunkText(text)), most, spaceIn(text))
    if (!units[0]) return ['…']

    while (units.length < least) {
      const lengths = units.map((unit) => (wordSpaced(unit) && !/\s/.test(unit) ? 1 : glyphCount(unit)))
      const longest = Math.max(...lengths)
      const at = lengths.indexOf(longest)
      const parts = longest > 1 ? splitUnit(units[at]) : []
      if (parts.length < 2) break
      units.splice(at, 1, ...parts)
    }
    return units
  })

interface Spread {
  /** The last word arrives within this part of the cut. */
  frac?: number
  /** Seconds between two words, at most. */
  gap?: number
}

/**
 * When each of n words arrives, in seconds from the cut's start: on the beats that lie close enough, or
 * evenly.
 */
export const onsets = (
  { cut, plan }: Pick<DrawEnv, 'cut' | 'plan'>,
  n: number,
  spread: Spread = {},
): number[] => {
  const { frac = 0.5, gap = 0.38 } = spread
  const { start, dur } = cut
  const span = Math.min(frac * dur, (n - 1) * gap)
  const even = Array.from({ length: n }, (_, i) => (i ? (span * i) / (n - 1) : 0))

  const struck = [0]
  for (const beat of plan.beats) {
    const at = beat - start
    if (struck.length === n || at > 0.72 * dur) break
    if (at > 0.12 && at - struck[struck.length - 1] >= 0.2) struck.push(at)
  }
  const inTime = struck[struck.length - 1] <= Math.max(1.35 * span, 0.55 * dur)
  return struck.length === n && inTime ? struck : even
}

interface TimedWords {
  words: readonly string[]
  times: number[]
  /** When the last one arrives. */
  end: number
}

/** A layout's words, as `unitsOf` finds them, with their onsets. */
export const timedWords = (
  env: Pick<DrawEnv, 'cut' | 'plan'>,
  { most, least = 2, ...spread }: Spread & { most: number; least?: number },
): TimedWords => {
  const words = unitsOf(env.cut, most, least)
  const times = onsets(env, words.length, spread)
  return { words, times, end: times[words.length - 1] }
}

/**
 * When the words of a cut land, for what goes with them whatever the layout does: six at most, two in a long
 * cut.
 */
export const wordTimes = (env: Pick<DrawEnv, 'cut' | 'plan'>): number[] => {
  const { words, dur } = env.cut
  return onsets(env, clamp(words.length, dur > 1.2 ? 2 : 1, 6))
}

/** The word that arrived last, from 0; -1 before the first. */
export const curIdx = (times: readonly number[], time: number): number =>
  times.findLastIndex((onset) => time >= onset)
