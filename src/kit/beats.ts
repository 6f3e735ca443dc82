import type { BeatInfo, DrawEnv } from '../contract'
import { wrap } from './scrolling'

/** The beat now. Without music analysed, one every `period` seconds from the cut's start. */
export const beatOf = ({ beat, ltb }: Pick<DrawEnv, 'beat' | 'ltb'>, period: number): BeatInfo =>
  beat ?? { since: wrap(ltb, period), len: period, index: Math.floor(ltb / period) }

/**
 * Seconds since the last beat, as this pass sees it. Without music analysed, one comes every `period`
 * seconds.
 */
export const beatSince = (
  { beat, lt, ltb }: Pick<DrawEnv, 'beat' | 'lt' | 'ltb'>,
  period: number,
): number => {
  if (!beat) return wrap(lt, period)
  const since = beat.since - Math.max(0, ltb - lt)
  return since < 0 ? since + beat.len : since // it still lags behind that beat
}
