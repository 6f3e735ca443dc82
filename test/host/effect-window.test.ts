/*
 * Checks which events the window around a moment lets through. Each test builds a small plan, asks
 * the function made from it for a time, and looks at the events in the view it returns. Covered
 * are the window's edges, what stays the same between calls, and a very long plan.
 */
import { expect, test } from 'vitest'
import { createTessikEffectWindow } from '../../host/frames/effect-window'
import type { FxEvent, Plan } from '../../src/contract'
import { r } from '../../src/core'

const planOf = (events: Partial<FxEvent>[], fps = 60) => ({ events, fps, seed: 7 }) as Plan

test('whatever can still show is there, and hardly more', () => {
  const events = Array.from({ length: 400 }, (_, i) => ({ t: r(i) * 200, type: 'x', amp: 1, dur: r(i, 1) }))
  events.sort((a, b) => a.t - b.t)
  const framePlan = createTessikEffectWindow(planOf(events))
  for (let time = -1; time < 205; time += 0.31) {
    const shown = framePlan(time).events
    // An event counts as active for its own length, but for no less than 14/24 s, about 0.583.
    const active = events.filter(({ t, dur }) => t <= time && time - t <= Math.max(dur, 14 / 24))
    expect(active.filter((event) => !shown.includes(event))).toEqual([])
    expect(shown.filter(({ t }) => t > time || time - t > 1.1)).toEqual([])
  }
})

test.each([
  { what: 'spikes and shakes', events: [{ t: 1, dur: 0.1 }], fps: 60, reach: 14 / 24 + 0.1 },
  { what: 'a length that is no number', events: [{ t: 1, dur: Number.NaN }], fps: 60, reach: 14 / 24 + 0.1 },
  { what: 'a frame a second', events: [{ t: 1, dur: 0.1 }], fps: 1, reach: 1.1 },
])('reaches back: $what', ({ events, fps, reach }) => {
  const framePlan = createTessikEffectWindow(planOf(events, fps))
  const count = (time: number) => framePlan(time).events.length
  // With a reach of 0.683 the times are 0.999, 1, 1.682 and 1.684: just before the start, the
  // start itself, and a millisecond to either side of the end.
  expect([0.999, 1, 1 + reach - 0.001, 1 + reach + 0.001].map(count)).toEqual([0, 1, 1, 0])
})

test('the view stays the same record, and follows the plan in its frame rate', () => {
  const plan = planOf([{ t: 1, dur: 0.1 }])
  const framePlan = createTessikEffectWindow(plan)
  const view = framePlan(1)
  const { events } = view
  plan.fps = 30
  expect(framePlan(1.1)).toBe(view)
  expect(view).toMatchObject({ fps: 30, seed: 7 })
  expect(view.events).toBe(events)
  // Emptying the view must leave the plan's own list whole, so the two cannot be one array.
  expect(framePlan(0).events).toEqual([])
  expect(plan.events).toHaveLength(1)
})

test('a song may have more events than a call takes arguments', () => {
  // Events start a second apart, so at 7 just one is in reach. Spreading the whole list into a
  // single call would throw a RangeError.
  const plan = planOf(Array.from({ length: 300_000 }, (_, t) => ({ t, dur: 0.1 })))
  expect(createTessikEffectWindow(plan)(7).events).toHaveLength(1)
})
