import type { BeatInfo, Cut, Plan } from '../contract'
import { lastAtOrBefore } from '../core'

const startOf = (cut: Cut) => cut.start
const itself = (time: number) => time

/**
 * The cut that shows at a time. Where cuts overlap it is the one that began last, and nothing after its end.
 */
export const cutAt = (plan: Pick<Plan, 'cuts'>, t: number): Cut | null => {
  const cut = plan.cuts[lastAtOrBefore(plan.cuts, t, startOf)]
  return cut && t < cut.end ? cut : null
}

export const beatAt = (beats: readonly number[], t: number): BeatInfo | null => {
  const index = lastAtOrBefore(beats, t, itself)
  if (index < 0) return null
  const beat = beats[index]
  const len = index + 1 < beats.length ? beats[index + 1] - beat : index > 0 ? beat - beats[index - 1] : 0.5
  return { since: t - beat, len: Math.max(0.2, len), index }
}

/** The time of the last beat at or before t. */
export const prevBeat = (beats: readonly number[], t: number): number | null =>
  beats[lastAtOrBefore(beats, t, itself)] ?? null
