/**
 * How long the backdrop has been showing. Cuts that follow each other with the same backdrop and the same
 * seed are one run: it fades in once, and goes on across them.
 */
import type { Cut, DrawEnv, Plan } from '../../contract'
import { clamp, E } from '../../core'

const starts = new WeakMap<Cut, number>()

export const sameBackdrop = (a: Cut, b: Cut): boolean => a.bg === b.bg && a.bgP?.seed === b.bgP?.seed

/** When the run that a cut belongs to began. */
export const runStart = ({ cuts }: Pick<Plan, 'cuts'>, cut: Cut): number => {
  const known = cut.bgSince ?? starts.get(cut)
  if (known !== undefined) return known
  let { start } = cut
  for (let i = cut.index - 1; i >= 0 && i < cuts.length; i--) {
    const before = cuts[i]
    if (!sameBackdrop(before, cut) || Math.abs(before.end - start) >= 0.06) break
    start = before.start
  }
  starts.set(cut, start)
  return start
}

/** Seconds since the run began. */
export const bgT = ({ t, cut, plan }: Pick<DrawEnv, 't' | 'cut' | 'plan'>): number =>
  cut ? t - runStart(plan, cut) : t

/** 0 when the run begins, 1 once `d` seconds have passed. */
export const fadeIn = (env: DrawEnv, d = 0.6): number => E.outCubic(clamp(bgT(env) / d))
