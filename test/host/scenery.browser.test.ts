/*
 * Checks that backdrops stay on screen through the silences around cuts. play runs a plan as a row
 * of frames: the renderer draws first, then the continuity fills in where no cut stands, and a
 * corner of the canvas is measured. The glow backdrop notes its times in asked, which play empties
 * before each run. The renderer and the canvas are shared by the tests.
 */
import { expect, test } from 'vitest'
import {
  carryBackdropsAcrossGaps,
  createTessikBackdropContinuity,
} from '../../host/frames/backdrop-continuity'
import type { Cut, Plan } from '../../src/contract'
import { mix, mk } from '../../src/core'
import { backdrop } from '../../src/kit/backdrops/backdrops'
import { bgT, fadeIn } from '../../src/kit/backdrops/run-clock'
import { register } from '../../src/registry'
import { Renderer } from '../../src/render'
import { H, song, W } from '../render/small-song'

/** It arrives in 0.6 s, and says when it was asked for. */
let asked: { since: number; t: number }[] = []
const glow = backdrop({
  name: '光',
  plan: () => ({}),
  draw(env) {
    asked.push({ since: bgT(env), t: env.t })
    env.rect(0, 0, W, H, mix(env.sc.bg, '#E0A060', fadeIn(env)))
  },
})
register('bg', 'glow', glow, 'test')

const renderer = new Renderer()
const surface = mk(W, H).getContext('2d', { willReadFrequently: true })!
const glowing = { bg: 'glow', bgP: { seed: 1 } }

/** Plays a song as the host does, and tells how bright a corner is at each time. */
const play = (plan: Plan, times: number[], motion = true): number[] => {
  // Changes the plan in place, so it comes before the continuity is made from the same plan.
  carryBackdropsAcrossGaps(plan)
  const continuity = createTessikBackdropContinuity(plan)
  asked = []
  return times.map((t) => {
    renderer.frame(surface, plan, t)
    continuity.draw(renderer, surface, t, { motion })
    const { data } = surface.getImageData(0, 0, 40, 20)
    // The mean takes in the alpha bytes too: opaque black gives 255 / 4 = 63.75, so the 100 asked
    // for below needs colour.
    return data.reduce((sum, value) => sum + value, 0) / data.length
  })
}

/**
 * The start is included and the end is not: 0 to 6 in steps of 1/24 gives 144 times.
 */
const every = (step: number, from: number, to: number) =>
  Array.from({ length: Math.round((to - from) / step) }, (_, i) => from + i * step)

/**
 * slice drops the first level, so index i in levels is the one just before.
 */
const largestStep = (levels: number[]): number =>
  Math.max(...levels.slice(1).map((level, i) => Math.abs(level - levels[i])))

const texture = { grain: 0.6, paper: 0.5, scan: 0 }

/** Two lines of lyric with silence before, between and after them. */
const silences = (second: Partial<Cut> = glowing): Plan => {
  // Silence lies before 1, from 2 to 2.6 and after 3.6; the times in the tests are chosen around
  // these.
  const plan = song([
    { start: 1, end: 2, ...glowing },
    { start: 2.6, end: 3.6, ...second },
  ])
  return { ...plan, fx: { ...plan.fx, texture: 1, koma: 0 }, style: { ...plan.style, texture } }
}

test('the scenery stands from the first frame to the last, and does not blink where lyric comes and goes', () => {
  const levels = play(silences(), every(1 / 24, 0, 6))
  expect(levels[0]).toBeGreaterThan(100)
  expect(largestStep(levels)).toBeLessThan(3)
})

test('another backdrop arrives anew', () => {
  // The second cut starts at 2.6 with another seed, which is enough to make it another backdrop,
  // so its arrival shows as a jump.
  const levels = play(silences({ ...glowing, bgP: { seed: 2 } }), every(1 / 24, 2.3, 2.9))
  expect(largestStep(levels)).toBeGreaterThan(20)
})

test('it moves on with the song, and stands still when the host wants no motion', () => {
  // All three times lie in the silence between the cuts, where the continuity does the drawing.
  play(silences(), [2.1, 2.3, 2.5])
  const [first, second, third] = asked.map(({ t }) => t)
  expect([second - first, third - second].map((step) => step.toFixed(1))).toEqual(['0.2', '0.2'])
  play(silences(), [2.1, 2.3, 2.5], false)
  expect(new Set(asked.map(({ t }) => t)).size).toBe(1)
})

test('without a backdrop nothing is drawn, and a cut is left alone', () => {
  const plan = silences()
  const continuity = createTessikBackdropContinuity(plan)
  const drawn = (t: number) => continuity.draw(renderer, surface, t, { motion: true })
  // True is expected in the silences at 0.5, 2.3 and 9, false inside the cuts at 1.5 and 3.
  expect([0.5, 1.5, 2.3, 3, 9].map(drawn)).toEqual([true, false, true, false, true])
  const bare = createTessikBackdropContinuity(song([{}, { bg: 'gone' }]))
  expect(bare.cutAt(5)).toBeNull()
  expect(bare.draw(renderer, surface, 5, { motion: true })).toBe(false)
})
