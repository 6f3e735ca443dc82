/*
 * Asks the registered cameras for their move at given moments, without any canvas, and checks that
 * the answer hangs on the moment and not on earlier calls. The helper at builds a bare environment
 * from a scene, with beats and lag relative to the cut, and jumps samples it by hundredths of a
 * second to find sudden zooms. The remaining tests pin down how single cameras follow beats.
 */
import { expect, test } from 'vitest'
import type { CamResult, Cut, DrawEnv, Params } from '../../src/contract'
import { rng } from '../../src/core'
import { PACKS } from '../../src/packs'
import { registerPack } from '../../src/packs/pack'
import { CAMERA, order } from '../../src/registry'
import { beatAt } from '../../src/render/find-cut'
import { STYLES } from '../../src/styles'

for (const pack of PACKS) registerPack(pack)

interface Scene {
  dur?: number
  /** Seconds from the cut's start. */
  beats?: number[]
  motion?: number
  /** How far the pass is behind. */
  lag?: number
}

/**
 * Well away from 0, so a camera that mixes up the cut's time with the song's gives a different
 * result.
 */
const START = 60

/** What a camera asks for `lt` seconds into a cut. */
const at = (key: string, lt: number, P: Params, scene: Scene = {}): CamResult => {
  const { dur = 3, beats = [], motion = 0.8, lag = 0 } = scene
  const cut = { start: START, dur, end: START + dur, seed: 4e9, text: '夜空に', words: ['夜空', 'に'] } as Cut
  // Scenes give beats from the cut's start; plans hold them in song time.
  const plan = { beats: beats.map((since) => START + since), cuts: [cut] }
  const beat = beatAt(plan.beats, START + lt)
  // In a lagging pass lt, t and step run behind, while ltb and the beat above stay at the true
  // moment.
  const time = { lt: lt - lag, ltb: lt, t: START + lt - lag, step: Math.floor(12 * (START + lt - lag)) }
  const env = { W: 1920, H: 1080, cut, plan, beat, fx: { motion }, ...time } as DrawEnv
  // A camera may return nothing, which counts as no move.
  return CAMERA[key].get(env, P) ?? {}
}

test.each(order('cam'))('%s moves by the moment alone', (key) => {
  const scenes = [0, 0.7, 1].flatMap((motion) => [
    { motion, dur: 0.2 },
    { motion },
    { motion, beats: [-0.2, 0.3, 0.8, 1.3], lag: 0.07 },
  ])
  for (const [seed, scene] of scenes.entries()) {
    const params = CAMERA[key].plan?.(rng(seed), STYLES.noir) ?? {}
    // For the scene of 0.2 s the later moments lie past the end, where the values must still be
    // finite.
    const moments = [0, 0.02, 0.1, 0.4, 0.8, 1.52, 2.45, 3]
    const there = moments.map((lt) => at(key, lt, params, scene))
    // Asked again in reverse order, so a camera that keeps state between calls would answer
    // differently.
    const back = moments.toReversed().map((lt) => at(key, lt, params, scene))
    expect(back.toReversed()).toEqual(there)
    for (const move of there) expect(Object.values(move).every(Number.isFinite)).toBe(true)
  }
})

/** The moments, in hundredths of a second, at which a camera comes closer by more than a little. */
const jumps = (key: string, params: Params, scene: Scene) => {
  const found: number[] = []
  for (let i = 1; i < 100 * (scene.dur ?? 3); i++) {
    // Compares the scale with that of 0.01 s earlier; a gain above 0.012 is a jump, while slow
    // drift stays below.
    const closer = at(key, i / 100, params, scene).s! - at(key, (i - 1) / 100, params, scene).s!
    if (closer > 0.012) found.push(i)
  }
  return found
}

test.each<[string, Params, Scene, number[]]>([
  ['stepZoom', { n: 3, a: 0.04 }, { dur: 2 }, [51, 101, 151]],
  // The first beat comes too early, the third too soon after the second; no step makes up for them.
  ['stepZoom', { n: 3, a: 0.04 }, { dur: 2, beats: [0.1, 0.5, 0.6, 1.5] }, [51, 151]],
  ['crashZoom', { at: 0.65, a: 0.1 }, { dur: 0.7 }, [36]],
  ['crashZoom', { at: 0.65, a: 0.1 }, { dur: 1 }, [66]],
  ['crashZoom', { at: 0.65, a: 0.1 }, { dur: 3 }, [241]],
])('%s %o in %o', (key, params, scene, expected) => {
  const found = jumps(key, params, scene)
  // A jump can spread over several hundredths; only the first of each run is kept, so 51, 52, 53
  // counts as 51.
  expect(found.filter((moment) => !found.includes(moment - 1))).toEqual(expected)
})

// The cut lasts 3 s and the snap is planned half way, at 1.5 s. The beat at 1.2 s is near enough
// to draw it there; those at 0.9 and 2.4 s are too far off.
test.each([
  [[0.9, 1.2], 1.2], // 40 % of the cut
  [[0.9, 2.4], 1.5],
  [[], 1.5],
])('with beats at %o the frame snaps over after %f s', (beats, snap) => {
  const x = (lt: number) => at('snapPan', lt, { dir: 1, a: 0.03, at: 0.5 }, { beats }).x!
  // The offset changes sides: positive just before the snap, negative 0.17 s after it.
  expect([snap - 0.01, snap + 0.17].map((lt) => Math.sign(x(lt)))).toEqual([1, -1])
})

test('a ghost feels the beat as late as it runs', () => {
  const beats = [0, 0.5, 1, 1.5]
  const punch = (lt: number, lag: number) => at('beatPunch', lt, { a: 0.04 }, { beats, lag }).s
  // 1.02 s with a lag of 0.06 is 0.96 s, before the beat at 1 s. The environment already holds
  // that beat, yet the ghost must still answer to the one at 0.5 s.
  for (const lt of [1.02, 1.3]) expect(punch(lt, 0.06)).toBeCloseTo(punch(lt - 0.06, 0)!)
})
