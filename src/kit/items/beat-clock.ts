import type { BeatInfo, DrawEnv } from '../../contract'
import { wrap } from '../layouts/scrolling'

/** The beat now. Without music analysed, one every `period` seconds from the cut's start. */
export const beatOf = ({ beat, ltb }: Pick<DrawEnv, 'beat' | 'ltb'>, period: number): BeatInfo =>
  beat ?? { since: wrap(ltb, period), len: period, index: Math.floor(ltb / period) }
