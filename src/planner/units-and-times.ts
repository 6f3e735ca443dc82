import type { LineOverride, LyricLanguage, LyricLine } from '../contract'
import { clamp, lastAtOrBefore, lerp, sum } from '../core'
import { chunkText, groupTexts, partition, phraseChunks, splitToCount } from '../lyrics'
import type { Unit } from './song'

/** The pieces that a line may be cut between. */
export const chunksOf = ({ manual, text }: LyricLine, lang: LyricLanguage): string[] => {
  if (manual) return manual
  return lang === 'en' ? phraseChunks(chunkText(text)) : chunkText(text)
}

/** Longer parts last longer; a recap lasts a quarter longer than they do on the average. */
export const weighed = (parts: Omit<Unit, 'weight'>[]): Unit[] => {
  const lengthOf = (text: string): number => Array.from(text).length + 1.6
  const lengths = parts.filter(({ recap }) => !recap).map(({ text }) => lengthOf(text))
  const mean = sum(lengths) / lengths.length
  return parts.map((part) => ({ ...part, weight: part.recap ? 1.25 * mean : lengthOf(part.text) }))
}

interface Cutting {
  /** Seconds that the lyric shows. */
  span: number
  density: number
  own: LineOverride
  kime: boolean
  centerFree: boolean
}

const cutCount = (chunks: number, { span, density, own, kime, centerFree }: Cutting): number => {
  if (own.single || kime) return 1
  const most = chunks >= 2 && span > 2 ? chunks + 1 : chunks
  const count = clamp(Math.round(span / lerp(1.3, 0.5, density)), 1, Math.max(1, most))
  // Each of the two halves needs words of its own.
  return centerFree ? Math.max(1, Math.min(count, Math.floor(chunks / 2))) : count
}

/** Groups the line's chunks into as many units as it has time for. */
export const groupIntoUnits = (text: string, chunks: string[], cutting: Cutting): Unit[] => {
  const fixed = Math.min(12, Math.trunc(Math.max(0, cutting.own.cuts ?? 0)))
  const pieces = fixed ? splitToCount(chunks, fixed) : chunks
  const count = fixed || cutCount(chunks.length, cutting)
  const groups = Math.min(count, pieces.length)
  const texts = groups > 1 ? groupTexts(text, partition(pieces, groups)) : [text]
  const parts = texts.map((part) => ({ text: part, recap: false }))
  if (!fixed && texts.length > 1 && count > texts.length) parts.push({ text, recap: true })
  return weighed(parts)
}

/** The nearest beat if it is close, the earlier of two; else the time itself. Beats are sorted. */
const snap = (t: number, beats: readonly number[]): number => {
  const i = lastAtOrBefore(beats, t, (beat) => beat)
  const [before = Number.NEGATIVE_INFINITY, after = Number.POSITIVE_INFINITY] = [beats[i], beats[i + 1]]
  const nearest = t - before <= after - t ? before : after
  return Math.abs(t - nearest) < 0.13 ? nearest : t
}

/** Where units begin and end, by weight, moved to nearby beats; they keep 0.22 s apart where they can. */
export const boundsOf = (units: Unit[], start: number, end: number, beats: readonly number[]): number[] => {
  const total = sum(units.map(({ weight }) => weight))
  const bounds = [start]
  for (const { weight } of units) bounds.push(bounds[bounds.length - 1] + ((end - start) * weight) / total)
  bounds[units.length] = end
  for (let k = 1; k < units.length; k++) {
    bounds[k] = clamp(snap(bounds[k], beats), bounds[k - 1] + 0.22, bounds[k + 1] - 0.22)
  }
  return bounds
}
