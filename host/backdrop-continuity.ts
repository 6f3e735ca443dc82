import type { Ctx, Cut, FrameOptions, FrameRenderer, Plan } from '../src/contract'
import { lastAtOrBefore } from '../src/core'
import { carryRun, runStart, sameBackdrop } from '../src/kit/backdrops/run-clock'
import { stepDur } from '../src/planner'
import { entryOf } from '../src/registry'
import { cutAt } from '../src/render'

/**
 * Keeps the scenery of a song while no lyric shows: between two lines, before the first and after the last.
 */
export interface BackdropContinuity {
  /** The cut whose backdrop stands behind a time without lyric. */
  cutAt(time: number): Cut | null
  /** Draws that backdrop over the whole frame. False when a cut shows, or no backdrop is there. */
  draw(
    renderer: Pick<FrameRenderer, 'frame'>,
    ctx: Ctx,
    time: number,
    options: FrameOptions & { motion: boolean },
  ): boolean
}

/** Seconds after which a backdrop has arrived. */
const ARRIVED = 1

const hasBackdrop = ({ bg }: Cut): boolean => bg !== 'none' && entryOf('bg', bg) !== undefined

/** A backdrop that was in view right before its cut begins does not arrive again. */
const carryRuns = (plan: Plan): void => {
  let scenery = plan.cuts.find(hasBackdrop)
  let before: Cut | undefined
  for (const cut of plan.cuts) {
    const inView = cut.start > (before?.end ?? 0) ? scenery : before
    if (inView === cut) carryRun(cut, cut.start - ARRIVED)
    else if (inView && sameBackdrop(inView, cut)) carryRun(cut, runStart(plan, inView))
    if (hasBackdrop(cut)) scenery = cut
    before = cut
  }
}

/** The cut as if it went on for ever, without lyric and accents. */
const emptied = (plan: Plan, cut: Cut): Cut => {
  const params = { variant: 'quiet', showTitle: false }
  const empty: Cut = { ...cut, index: 0, end: Infinity, outDur: 0, layout: 'interlude', params, decor: [] }
  carryRun(empty, runStart(plan, cut))
  return empty
}

export const createTessikBackdropContinuity = (plan: Plan): BackdropContinuity => {
  carryRuns(plan)
  const backdrops = plan.cuts.filter(hasBackdrop).map((cut) => emptied(plan, cut))
  const backdropAt = (time: number): Cut | null =>
    backdrops[
      Math.max(
        0,
        lastAtOrBefore(backdrops, time, ({ start }) => start),
      )
    ] ?? null

  return {
    cutAt: backdropAt,
    draw(renderer, ctx, time, { motion, ...options }) {
      const step = stepDur(plan.fx, plan.fps)
      const now = Math.floor(time / step + 1e-6) * step
      const cut = cutAt(plan, now) ? null : backdropAt(now)
      if (!cut) return false
      // One drawing later than need be: the renderer steps back to the last one, which may lie before the
      // cut.
      const arrived = runStart(plan, cut) + ARRIVED + step
      const moment = Math.max(arrived, motion ? now : cut.start + cut.dur)
      renderer.frame(ctx, { ...plan, cuts: [cut], events: [] }, moment, options)
      return true
    },
  }
}
