import type { Ctx, Cut, FrameOptions, Plan } from '../../src/contract'
import { lastAtOrBefore } from '../../src/core'
import { runStart, sameBackdrop } from '../../src/kit/backdrops/run-clock'
import { stepDur } from '../../src/planner'
import { entryOf } from '../../src/registry'
import { cutAt, type Renderer } from '../../src/render'

/**
 * Keeps the scenery of a song while no lyric shows: between two lines, before the first and after the last.
 */
export interface BackdropContinuity {
  /** The cut whose backdrop stands behind a time without lyric. */
  cutAt(time: number): Cut | null
  /** Draws that backdrop over the whole frame. False when a cut shows, or no backdrop is there. */
  draw(
    renderer: Pick<Renderer, 'scenery'>,
    ctx: Ctx,
    time: number,
    options: FrameOptions & { motion: boolean },
  ): boolean
}

/** Seconds after which a backdrop has arrived. */
const ARRIVED = 1

const hasBackdrop = ({ bg }: Cut): boolean => bg !== 'none' && entryOf('bg', bg) !== undefined

/** A backdrop that the continuity has in view right before its cut begins does not arrive again. */
export const carryBackdropsAcrossGaps = (plan: Plan): void => {
  let scenery = plan.cuts.find(hasBackdrop)
  let before: Cut | undefined
  for (const cut of plan.cuts) {
    const inView = cut.start > (before?.end ?? 0) ? scenery : before
    if (inView === cut) cut.bgSince = cut.start - ARRIVED
    else if (inView && sameBackdrop(inView, cut)) cut.bgSince = runStart(plan, inView)
    if (hasBackdrop(cut)) scenery = cut
    before = cut
  }
}

export const createTessikBackdropContinuity = (plan: Plan): BackdropContinuity => {
  const backdrops = plan.cuts.filter(hasBackdrop)
  const backdropAt = (time: number): Cut | null => {
    const last = lastAtOrBefore(backdrops, time, ({ start }) => start)
    return backdrops[Math.max(0, last)] ?? null
  }

  return {
    cutAt: backdropAt,
    draw(renderer, ctx, time, { motion, ...options }) {
      const step = stepDur(plan.fx, plan.fps)
      const now = Math.floor(time / step + 1e-6) * step
      const cut = cutAt(plan, now) ? null : backdropAt(now)
      if (!cut) return false
      const moment = Math.max(runStart(plan, cut) + ARRIVED, motion ? now : cut.end)
      renderer.scenery(ctx, plan, cut, moment, options)
      return true
    },
  }
}
