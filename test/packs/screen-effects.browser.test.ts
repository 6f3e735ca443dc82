/*
 * Renders whole frames with screen effects and compares their pixels. `picture` draws a plan at a
 * moment on a new canvas through one shared `Renderer`, so anything an effect leaves behind in the
 * renderer or the caches can show up in a later frame. The effects are tested for repeatable
 * output and visible change, and some also for hiding the picture at a cut. A separate table
 * checks how `huePair` picks two hues from a colour scheme.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Cut, FrameOptions, FxEvent, Plan } from '../../src/contract'
import { caches, mk } from '../../src/core'
import { horror } from '../../src/packs/horror'
import { looks } from '../../src/packs/looks'
import { registerPack } from '../../src/packs/pack'
import { screenEffects } from '../../src/packs/screen-effects'
import { huePair } from '../../src/packs/screen-effects/kit'
import { FXE, order } from '../../src/registry'
import { Renderer } from '../../src/render'
import { difference, strict } from '../motion/stage'
import { song } from '../render/small-song'

// The packs must be registered before the tables below are built: `order('fx')` and `FXE` are read
// while the file loads, not when a test runs.
registerPack(horror)
registerPack(looks)
registerPack(screenEffects)

const renderer = new Renderer()
const warn = vi.spyOn(console, 'warn')
beforeEach(() => void warn.mockClear())
afterEach(() => expect(warn).not.toHaveBeenCalled()) // a failing effect is only reported

/** A frame of the plan's size, with nothing left open on its surface. */
const picture = (plan: Plan, t: number, opt?: FrameOptions) => {
  const ctx = mk(plan.W, plan.H).getContext('2d', { willReadFrequently: true })!
  const state = { depth: 0 }
  renderer.frame(strict(ctx, state), plan, t, opt)
  expect(state.depth).toBe(0)
  return ctx.getImageData(0, 0, plan.W, plan.H).data
}

const START = 0.3
const OUTPUTS: FrameOptions[] = [{}, { transparent: true, fast: true }]
/**
 * `dur` counts in twenty-fourths, so an effect without one lasts 6 / 24 = 0.25.
 */
const eventOf = (type: string, t = START): FxEvent => ({ t, type, amp: 1, dur: (FXE[type].dur ?? 6) / 24 })

/** A block of the lyric's colour, off the middle. */
const frame = (W: number, H: number, events: FxEvent[], cut?: Partial<Cut>) =>
  song([{ params: { x: W / 8, y: H / 8 }, ...cut }], { W, H, events })

test.each(order('fx').filter((key) => FXE[key].draw))(
  '%s draws at any moment and size, each time alike, and leaves no trace',
  (key) => {
    // Holds the strongest change over all sizes and moments. An effect may be invisible at its
    // first instant or on 9 by 7 pixels, as long as it shows clearly somewhere in the opaque
    // output.
    let most = 0
    for (const [W, H] of [
      [240, 135],
      [75, 135],
      [9, 7],
    ]) {
      for (const opt of OUTPUTS) {
        const calm = picture(frame(W, H, []), START, opt)
        for (const start of [START, START + 0.1]) {
          const event = eventOf(key, start)
          for (const k of [0, 0.1, 0.3, 0.5, 0.8, 0.99]) {
            const t = start + k * event.dur
            const drawn = picture(frame(W, H, [event]), t, opt)
            for (const cache of caches) cache.clear() // nothing may hang on what was drawn before
            expect(difference(drawn, picture(frame(W, H, [event]), t, opt))).toBe(0)
            if (!opt.transparent) most = Math.max(most, difference(drawn, calm))
          }
        }
        // The same frame without the event, drawn after the effect, must match the one drawn
        // before it; otherwise the effect has left something in the shared renderer.
        expect(difference(picture(frame(W, H, []), START, opt), calm)).toBe(0)
      }
    }
    expect(most).toBeGreaterThan(20)
  },
)

test.each(['panelWipe', 'irisTrans', 'doors', 'blindsTrans', 'blackFrame', 'whiteFrame', 'tvStatic'])(
  '%s hides the picture just as the cut changes',
  (key) => {
    for (const start of [0.2, 0.3, 0.4, 0.5]) {
      const event = eventOf(key, start)
      // `pre` is the lead of the effect over the cut, in twenty-fourths. Taking off 1e-6 gives the
      // last moment before the change.
      const cut = start + FXE[key].pre! / 24 - 1e-6
      const [here, elsewhere] = [10, 120].map((x) =>
        picture(frame(240, 135, [event], { params: { x, y: 60 } }), cut),
      )
      // The two frames differ only in where the lyric stands, at x 10 or 120. If the effect covers
      // the picture, that cannot be seen and they come out nearly equal.
      expect(difference(here, elsewhere)).toBeLessThan(3)
    }
  },
)

const GREY = '#808080'
const greys = { bg: '#000000', fg: '#FFFFFF', accent: GREY, accent2: GREY, ghostA: GREY, ghostB: GREY }

test.each<[string, object, number[]]>([
  ['nothing but greys', {}, [330, 195]],
  ['one hue', { accent: '#FF0000' }, [0, 170]],
  ['two reds on either side of 0', { accent: '#FF0000', accent2: '#FF0040' }, [0, 170]],
  ['a weaker second hue', { accent: '#4060A0', accent2: '#FF0000' }, [0, 220]],
])('two tones for a scheme of %s', (_, colours, hues) => {
  // `colours` is spread last so that it overrides the greys. #FF0040 has a hue of about 345, 15
  // degrees from red across 0, so it counts as the same hue and 170 is supplied as the second.
  // #4060A0 has hue 220 but less saturation than the red, so it comes second although it is the
  // accent.
  const scheme = { sub: GREY, ink: GREY, dim: GREY, ...greys, ...colours }
  expect(huePair(scheme)).toEqual(hues)
})
