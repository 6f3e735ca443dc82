/*
 * Checks that a picture depends only on its plan and its time, even when recipes throw. Broken
 * recipes of several groups are registered, and a song that uses one is compared with a sound song
 * that lacks it; the distance must be 0. The last test draws the same frames forwards and then in
 * mixed order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Ctx, Cut, Plan } from '../../src/contract'
import { bg, cam, decor, fx, layout, trans } from '../../src/recipe'
import { register } from '../../src/registry'
import { apart, block, shoot, song } from './small-song'

/** Fails at the worst moment: between a save and its restore, with the surface turned, clipped and faded. */
const fail = (ctx: Ctx): never => {
  ctx.save()
  ctx.scale(0.1, 0.1)
  // Two saves are open when the error comes, so a caller that restores only once would keep the
  // tiny scale.
  ctx.save()
  ctx.beginPath()
  ctx.rect(0, 0, 1, 1)
  ctx.clip()
  ctx.globalAlpha = 0.1
  ctx.globalCompositeOperation = 'xor'
  ctx.filter = 'blur(9px)'
  throw new Error('broken')
}
register('bg', 'broken', bg({ name: '壊', draw: ({ ctx }) => fail(ctx) }))
register('cam', 'broken', cam({ name: '壊', get: ({ ctx }) => fail(ctx) }))
register('trans', 'broken', trans({ name: '壊', draw: fail }))
register('fx', 'broken', fx({ name: '壊', draw: fail }))
register('layout', 'broken', layout({ ...block, render: ({ ctx }) => fail(ctx) }))
// Draws no lyric, which is what a failing layout must amount to; the comparison below uses it.
register('layout', 'empty', layout({ ...block, render: () => null }))
register('decor', 'brokenBack', decor({ name: '壊', layer: 'back', draw: ({ ctx }) => fail(ctx) }))
register('decor', 'brokenFront', decor({ name: '壊', layer: 'front', draw: ({ ctx }) => fail(ctx) }))
register(
  'decor',
  'bar',
  decor({ name: '棒', layer: 'front', draw: (env) => env.rect(5, 5, 30, 9, '#FF0000') }),
)

const accents = (...ids: string[]) => ids.map((id) => ({ id })) as Cut['decor']

const warn = vi.spyOn(console, 'warn')
// Calls from earlier tests must be forgotten, since one test expects that there was no warning.
beforeEach(() => {
  warn.mockReset().mockReturnValue()
})

const decorated: Partial<Cut> = { decor: accents('bar') }

// The label holds the first arguments of the expected warning; the error itself follows them. In
// the decor row the bar stands after two broken accents and must still be drawn.
test.each<[label: unknown[], broken: Partial<Cut>, without: Partial<Cut>, events?: Plan['events']]>([
  [['bg', 'broken'], { bg: 'broken' }, {}],
  [[], { decor: accents('brokenBack', 'brokenFront', 'bar') }, {}],
  [['layout', 'broken'], { layout: 'broken' }, { layout: 'empty' }],
  [['trans', 'broken'], { trans: 'broken' }, {}],
  [['fx', 'broken'], {}, {}, [{ t: 1, type: 'broken', amp: 1, dur: 0.5 }]],
])('a failing recipe costs its own marks and nothing else: %j', (label, broken, without, events = []) => {
  const sound = song([decorated, { ...decorated, ...without }])
  const failing = song([decorated, { ...decorated, ...broken }], { events })
  for (const opt of [{}, { transparent: true }]) {
    // Time 1.1 lies in the cut and the event that fail. The shot at 0.5 shows the sound cut before
    // them, taken after the failure, so any state left behind would show there.
    expect(apart(shoot(failing, 1.1, opt), shoot(sound, 1.1, opt))).toBe(0)
    expect(apart(shoot(failing, 0.5, opt), shoot(sound, 0.5, opt))).toBe(0)
  }
  expect(warn).toHaveBeenCalledWith(...label, expect.objectContaining({ message: 'broken' }))
})

test('a camera that fails stands still, and says nothing', () => {
  expect(apart(shoot(song([{ ...decorated, cam: 'broken' }]), 0.5), shoot(song([decorated]), 0.5))).toBe(0)
  expect(warn).not.toHaveBeenCalled()
})

test('frames look the same in any order', () => {
  register('trans', 'over', trans({ name: '重', draw: (ctx, A, _B, p) => ctx.drawImage(A, 90 * p, 0) }))
  // Blur and rotation change all through the cut, so a frame that reused an earlier camera would
  // look different.
  register('cam', 'soft', cam({ name: '焦', get: ({ lt }) => ({ blur: 6 - 6 * lt, rot: 9 * lt }) }))
  const { style, fx: dials } = song([])
  const plan = song(
    [
      { cam: 'soft', ...decorated },
      { trans: 'over', scheme: 1 },
      { params: { x: 9, y: 9 }, trans: 'over' },
    ],
    {
      style: { ...style, texture: { grain: 1, paper: 1, scan: 1 } },
      fx: { ...dials, chroma: 1, texture: 1 },
      events: ['slice', 'shake', 'block', 'mosaic', 'zoom'].map((type, i) => ({
        t: i / 2,
        type,
        amp: 1,
        dur: 0.4,
      })),
    },
  )
  // Eighteen times from 0 to about 2.83 s pass through all three cuts, both transitions and the
  // five events.
  const times = [...Array(18).keys()].map((i) => i / 6)
  const forwards = times.map((t) => shoot(plan, t))
  // The order jumps about and also runs backwards, as in 9, 8, 7, so anything carried over from
  // the previous frame would show.
  for (const i of [17, 3, 9, 8, 7, 16, 0, 12, 1, 6, 13])
    expect(apart(shoot(plan, times[i]), forwards[i])).toBe(0)
})
