/*
 * Checks what one call of `draw` does to the page: which time and options the renderer gets, when
 * a call needs no new picture, which colour surrounds the canvas, and what happens on failure.
 * `setUp` builds a page state whose renderer only notes its arguments, and `drawAt` sets the time
 * before drawing, because `draw` reads it from the anchor. The document and the list of messages
 * to the parent are shared; the list is emptied before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { draw } from '../../host/frames/draw-frame'
import type { PageState } from '../../host/page-state'
import type { Cut, FrameOptions, Plan } from '../../src/contract'

const page = { documentElement: { style: { backgroundColor: '' } }, hidden: false }
const sent: string[] = []

beforeEach(() => {
  vi.stubGlobal('document', page)
  vi.stubGlobal('parent', { postMessage: ({ type }: { type: string }) => sent.push(type) })
  sent.length = 0
})
afterEach(() => void vi.unstubAllGlobals())

const cut = (start: number, end: number, more: object = {}) =>
  ({ start, end, dur: end - start, inDur: 0.08, outDur: 0.25, scheme: 1, layout: 'center', ...more }) as Cut

/** A page that shows a title, a bound line, a gap and an interlude, and notes what it is asked to draw. */
const setUp = ({ tier = 0, motion = true, koma = 0, ...settings } = {}) => {
  const scene = {
    time: 0,
    views: [] as Plan[],
    frames: [] as { t: number; options: FrameOptions }[],
    gaps: 0,
  }
  // The title runs from 0 to 2, the bound line from 2 to 4 and the interlude from 6 to 9, which
  // leaves a gap from 4 to 6.
  const cuts = [cut(0, 2), cut(2, 4, { ondelLyric: {} }), cut(6, 9, { layout: 'interlude', scheme: 2 })]
  for (const [index, one] of cuts.entries()) one.index = index
  const plan = {
    W: 1920,
    H: 1080,
    fps: 60,
    fx: { koma },
    cuts,
    style: { schemes: [{ bg: '#000000' }, { bg: '#111111' }] },
  }
  const state = {
    canvas: { width: 960, height: 540 },
    renderer: {
      frame(_ctx: unknown, view: Plan, t: number, options: FrameOptions) {
        scene.views.push(view)
        scene.frames.push({ t, options })
      },
    },
    anchor: { time: () => scene.time },
    driver: { tier: () => tier, stop() {} },
    settings: { quality: 'auto', transparent: false, ...settings },
    clock: { frameIntervalMs: 0, motion },
    show: {
      plan,
      framePlan: () => plan,
      restingCuts: [],
      backdrop: { cutAt: () => cuts[0], draw: () => scene.time > 4 && scene.time < 6 },
    },
    staticTime: Number.NEGATIVE_INFINITY,
    drawing: false,
    colour: '',
  } as unknown as PageState
  const drawAt = (time: number) => {
    scene.time = time
    return draw(state)
  }
  return Object.assign(scene, { state, drawAt })
}

test.each([
  { tier: 0, leavesOut: [] },
  { tier: 1, leavesOut: ['fast', 'noGhost'] },
  { tier: 2, leavesOut: ['fast', 'noGhost', 'noTrans'] },
  { tier: 3, leavesOut: ['fast', 'noGhost', 'noTrans', 'noPost', 'bare'] },
  { quality: 'lite', leavesOut: ['fast', 'noGhost'] },
  { motion: false, leavesOut: ['fast', 'noGhost'] },
  { transparent: true, leavesOut: ['transparent'] },
])('%o', ({ leavesOut, ...options }) => {
  const scene = setUp(options)
  expect(scene.drawAt(1)).toBe(true)
  const [{ options: asked }] = scene.frames
  // Collects the names of the options that are exactly true, so `scale`, a number, stays out of
  // the list.
  expect(
    Object.entries(asked)
      .flatMap(([key, on]) => (on === true ? [key] : []))
      .sort(),
  ).toEqual(leavesOut.sort())
  // The canvas is 960 wide and the plan 1920, hence one half.
  expect(asked.scale).toBe(0.5)
})

test.each([
  { what: 'every moment is a picture', options: {}, over: [0, 1], frames: 120 },
  { what: 'stepped motion has 12 a second', options: { koma: 12 }, over: [0, 1], frames: 12 },
  { what: 'but a line of the host follows the clock', options: { koma: 12 }, over: [2, 3], frames: 120 },
  { what: 'at rest a cut is one picture', options: { motion: false }, over: [0, 2], frames: 1 },
  { what: 'and a line of the host 30 a second', options: { motion: false }, over: [2, 3], frames: 30 },
])('$what', ({ options, over: [from, to], frames }) => {
  const scene = setUp(options)
  // Asks 120 times a second. The small shift keeps each moment clear of a boundary between two
  // pictures, where rounding could put it on either side, and the margin in the condition prevents
  // an extra step from accumulated error.
  for (let time = from; time < to - 1e-6; time += 1 / 120) scene.drawAt(time + 1e-4)
  expect(scene.frames).toHaveLength(frames)
})

test('at rest a cut is shown as it stands before it leaves, without effects', () => {
  const scene = setUp({ motion: false })
  for (const time of [0.1, 2.1, 6.1]) scene.drawAt(time)
  const [title, line, interlude] = scene.frames.map(({ t }) => t)
  // The cut ends at 2 and needs 0.25 s to leave; 1/24 s before that, at about 1.708, it still
  // stands complete. The interlude has no such moment and keeps the time of the clock.
  expect(title).toBeCloseTo(2 - 0.25 - 1 / 24)
  expect(line).toBeCloseTo(4 - 0.25 - 1 / 24)
  expect(interlude).toBeCloseTo(6.1)
  for (const { events, cuts } of scene.views) {
    expect(events).toEqual([])
    // Compared by identity, to show that the prepared cuts are used and not the moving ones.
    expect(cuts).toBe(scene.state.show!.restingCuts)
  }
})

test('at rest a cut that the next one overlaps is shown as it stands before that begins', () => {
  const scene = setUp({ motion: false })
  // The second cut now begins while the first is still on, so the picture is taken at 1 - 1/24,
  // about 0.958, and not at 1.708.
  scene.state.show!.plan.cuts[1].start = 1
  scene.drawAt(0.2)
  expect(scene.frames[0].t).toBeCloseTo(1 - 1 / 24)
})

test('the page around the canvas takes the ground of the cut, or of the scenery in a gap', () => {
  const scene = setUp()
  const colours = [1, 5, 7].map((time) => {
    scene.drawAt(time)
    return page.documentElement.style.backgroundColor
  })
  // Scheme numbers wrap around the list: with two schemes, number 2 of the interlude is the first,
  // #000000. In the gap at 5 the colour comes from the cut that the scenery names.
  expect(colours).toEqual(['#111111', '#111111', '#000000'])
  scene.state.settings.transparent = true
  scene.drawAt(8)
  // A transparent page must also remove the colour set by earlier frames, or it would cover what
  // lies behind.
  expect(page.documentElement.style.backgroundColor).toBe('')
})

test('a frame that fails ends the show, and the host is told once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const scene = setUp()
  scene.state.renderer.frame = () => {
    throw new Error('no surface')
  }
  // The first call fails and ends the show; the second finds nothing to draw and must not report
  // again. The `drawing` mark has to be cleared even though the renderer threw.
  expect([scene.drawAt(1), scene.drawAt(1.5)]).toEqual([false, false])
  expect(scene.state.drawing).toBe(false)
  expect(sent).toEqual(['ondel:tessik:error'])
  expect(warn).toHaveBeenCalledOnce()
})
