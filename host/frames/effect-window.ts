import type { Plan } from '../../src/contract'
import { lastAtOrBefore } from '../../src/core'
import { finite } from '../outside-data'

/**
 * Gives the plan as the renderer needs it at a time: with the events that can still show then, and no others.
 */
export type EffectWindow = (time: number) => Plan

/** How long chroma spikes and shakes go on to show, however short they are. */
const AFTERGLOW = 14 / 24

export const createTessikEffectWindow = (plan: Plan): EffectWindow => {
  const { events } = plan
  const span = events.reduce((most, { dur }) => (finite(dur) ? Math.max(most, dur) : most), AFTERGLOW) + 0.1
  const firstAfter = (time: number) => lastAtOrBefore(events, time, ({ t }) => t) + 1

  // One view for good: the renderer remembers things by plan.
  const view: Plan = { ...plan, events: [] }
  let first = 0
  let end = 0
  return (time) => {
    const from = firstAfter(time - Math.max(span, 1 / plan.fps + 0.1))
    const to = firstAfter(time)
    if (from !== first || to !== end) view.events = events.slice(from, to)
    first = from
    end = to
    view.fps = plan.fps // the host may change it while the song runs
    return view
  }
}
