/*
 * Tests at which moment of the song each pass of a frame is drawn, and how a camera moves the
 * block. The `seen` layout draws like `block`, but first notes its environment in the shared list
 * `seen`, which is emptied before each test and on each call of `passesAt`. The tests shoot a
 * small song and then read that list or the pixels.
 */
import { beforeEach, expect, test } from 'vitest'
import type { DrawEnv, Plan } from '../../src/contract'
import { cam } from '../../src/recipe'
import { register } from '../../src/registry'
import { block, shoot, song } from './small-song'

let seen: DrawEnv[] = []
register('layout', 'seen', {
  ...block,
  render(env) {
    seen.push(env.derive({}))
    return block.render(env)
  },
})
beforeEach(() => {
  seen = []
})

const frames = (n: number) => expect.closeTo(n / 24, 6)
const fxOf = (changes: Partial<Plan['fx']>) => ({ ...song([]).fx, ...changes })

test('the ghosts trail the lyric across a cut, each in its own colours', () => {
  const plan = song([{ layout: 'seen' }, { layout: 'seen' }], { fx: fxOf({ chroma: 0.7, koma: 24 }) })
  const passesAt = (t: number) => {
    seen = []
    shoot(plan, t)
    return seen.map(({ pass, cut, lt, ltb, passColor }) => [pass, cut.index, lt, ltb, passColor])
  }
  // At t = 1 the red ghost lags by 0.8 of a frame and the blue one by 1.6, so both still show cut
  // 0. One frame later they stand at 24.2 and 23.4 frames: red has crossed the cut at 24, blue has
  // not.
  expect(passesAt(1)).toEqual([
    ['B', 0, frames(22.4), frames(24), '#0000FF'],
    ['A', 0, frames(23.2), frames(24), '#FF0000'],
    ['main', 1, frames(0), frames(0), null],
  ])
  expect(passesAt(1 + 1 / 24).map(([pass, cut]) => [pass, cut])).toEqual([
    ['B', 0],
    ['A', 1],
    ['main', 1],
  ])
  expect(passesAt(2).map(([pass]) => pass)).toEqual(['B', 'A']) // they outlive the last cut
})

test('lyrics move by the animation step, effects by the song', () => {
  const plan = song([{ layout: 'seen' }], {
    fps: 60,
    events: [{ t: 0.5, type: 'flash', amp: 1, dur: 0.2 }],
  })
  const [a, b] = [shoot(plan, 0.5), shoot(plan, 0.53)]
  expect(seen.map(({ t, step }) => [t, step])).toEqual([
    [0.5, 6],
    [0.5, 6],
  ])
  expect(a.at(5, 5)[0]).toBeGreaterThan(b.at(5, 5)[0])

  plan.fx = fxOf({ koma: 0 })
  // With no animation step the time falls on the song's own 60 frames: 0.53 * 60 = 31.8 gives
  // frame 31.
  shoot(plan, 0.53)
  expect(seen.at(-1)).toMatchObject({ t: expect.closeTo(31 / 60), step: 12 }) // flicker keeps to 24 a second
})

test('a camera turns and zooms about the middle', () => {
  const at = (get: () => object) => {
    register('cam', 'test', cam({ name: '試', get }), 'test')
    const shot = shoot(song([{ cam: 'test' }]), 0)
    const lit = [...shot.pixels.keys()].filter((i) => i % 4 === 0 && shot.pixels[i] > 100).map((i) => i / 4)
    const xs = lit.map((i) => i % 160)
    const ys = lit.map((i) => Math.floor(i / 160))
    return [Math.min(...xs), Math.min(...ys), Math.max(...xs) + 1, Math.max(...ys) + 1]
  }
  expect(at(() => ({}))).toEqual([60, 30, 100, 60])
  // The block, 40 by 30 about (80, 45), becomes 80 by 30 and then moves 5 to the right: 45 to 125.
  expect(at(() => ({ s: 2, sy: 0.5, x: 5 }))).toEqual([45, 30, 125, 60])
  expect(at(() => ({ rot: 90 }))).toEqual([65, 25, 95, 65])
  expect(at(() => ({ x: 10, rot: 180 }))).toEqual([70, 30, 110, 60])
  expect(at(() => ({ skx: 45, y: -15 }))).toEqual([45, 15, 115, 45])
})
