/*
 * Finds the events whose time span holds the moment, looks up the effect registered for each, and
 * draws them in turn straight onto the frame. Each effect therefore works on what the ones before
 * it left, and the order of events shows in the result. All of them share one info object and the
 * stage's spare pictures.
 */
import type { FxEvent, FxInfo, Plan } from '../contract'
import { clamp, ensure } from '../core'
import { entryOf } from '../registry'
import { alphaGuard } from './alpha-guard'
import { guarded } from './guard'
import type { Moment } from './moment'
import { copyTo, plain } from './pixels'
import type { Stage } from './surfaces'

/** Events that show now, in their order; a short one shows in one frame at least. */
const activeEvents = ({ events, fps }: Pick<Plan, 'events' | 'fps'>, t: number): FxEvent[] =>
  events.filter((event) => t >= event.t && t < event.t + Math.max(event.dur, 1 / fps))

/** Lays the screen effects over the finished frame, one over the other. */
export const drawEffects = (stage: Stage, m: Moment): void => {
  const { ctx, cw, ch, plan, opt, sc, t, scale, allowFilter } = m
  const active = activeEvents(plan, t).flatMap((event) => {
    const entry = entryOf('fx', event.type)
    return entry?.draw ? [{ event, entry }] : []
  })
  if (!active.length) return

  // One effect that asks for a copy is enough to size the scratch picture for all; otherwise `S`
  // is null.
  const copied = active.some(({ entry }) => entry.scratch)
  const info: FxInfo = {
    cw,
    ch,
    S: copied ? ensure(stage.scratch, cw, ch) : null,
    sc,
    st: plan.style,
    step: Math.floor(24 * t),
    t,
    scale,
    renderer: stage,
    allowFilter,
    opt,
    transparent: Boolean(opt.transparent),
    tmp: (w, h) => ensure(stage.tiny, w, h),
    tmp2: (w, h) => ensure(stage.small2, w, h),
  }
  for (const { event, entry } of active) {
    // Progress from 0 to 1: an event at 10 s that lasts 0.5 s stands at 0.4 when `t` is 10.2. The
    // floor of 0.001 keeps an event without duration from dividing by zero.
    const k = clamp((t - event.t) / Math.max(event.dur, 0.001))
    const draw = () => {
      // Copied anew for each effect that asks, so that it reads the frame with the earlier effects
      // on it.
      if (entry.scratch) copyTo(stage.scratch, ctx.canvas)
      guarded(ctx, () => entry.draw?.(plain(ctx), event, k, info), 'fx', event.type)
    }
    if (opt.transparent) alphaGuard(stage, ctx, info.S, sc.bg, draw)
    else draw()
  }
}
