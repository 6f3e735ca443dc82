import type { DrawEnv } from '../../contract'
import { E, noise1 } from '../../core'
import { cuOf, KM } from '../../kit'
import { cam } from '../../recipe'

/** Starts close and draws back. */
export const pullOut = cam({
  name: '引き',
  tags: ['calm', 'emotional', 'editorial'],
  plan: (rng) => ({ a: rng.range(0.06, 0.09) }),
  get: (env, { a }) => ({ s: 1 + a * KM(env) * (1 - E.outCubic(cuOf(env))) }),
})

/** Moves in faster and faster. */
export const dollyIn = cam({
  name: 'ドリー',
  tags: ['emotional', 'calm', 'editorial'],
  plan: (rng) => ({ a: rng.range(0.08, 0.11) }),
  get(env, { a }) {
    const K = KM(env)
    const q = E.inCubic(cuOf(env))
    return { s: 1 + Math.min(0.14, a * K) * q, y: -0.008 * env.H * K * q }
  },
})

/** A way of -1 to 1 across the cut: nearly even, with soft ends. */
const panP = (env: DrawEnv): number => {
  const u = cuOf(env)
  return 2 * (0.6 * u + 0.4 * E.inOutSine(u)) - 1
}

/** The lyric travels to the right. */
export const panL = cam({
  name: '左パン',
  tags: ['calm', 'editorial', 'emotional', 'graphic'],
  w: 0.9,
  plan: (rng) => ({ a: rng.range(0.018, 0.028) }), // × W
  get: (env, { a }) => ({ x: panP(env) * a * env.W * KM(env), s: 1.02 }),
})

/** The lyric travels to the left. */
export const panR = cam({
  name: '右パン',
  tags: ['calm', 'editorial', 'emotional', 'graphic'],
  w: 0.9,
  plan: (rng) => ({ a: rng.range(0.018, 0.028) }), // × W
  get: (env, { a }) => ({ x: -panP(env) * a * env.W * KM(env), s: 1.02 }),
})

/** The lyric travels down. */
export const tiltUp = cam({
  name: 'ティルト',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  plan: (rng) => ({ a: rng.range(0.02, 0.03) }), // × H
  get: (env, { a }) => ({ y: panP(env) * a * env.H * KM(env), s: 1.02 }),
})

/** Drifts towards a corner, and closer. */
export const driftDiag = cam({
  name: '斜めドリフト',
  tags: ['calm', 'emotional', 'editorial', 'graphic'],
  plan: (rng) => ({ dx: rng.pick([1, -1]), dy: rng.pick([1, -1]) }),
  get(env, { dx, dy }) {
    const K = KM(env)
    const u = cuOf(env)
    const v = 0.5 * E.inOutSine(u) + 0.5 * u
    return {
      x: (v - 0.5) * 0.035 * env.W * K * dx,
      y: (v - 0.5) * 0.03 * env.H * K * dy,
      s: 1.02 + 0.025 * K * v,
    }
  },
})

/** Leans over, and stays so. */
export const dutch = cam({
  name: 'ダッチ',
  tags: ['emotional', 'glitch', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ dir: rng.pick([1, -1]), a: rng.range(2.5, 4.5) }), // degrees
  get(env, { dir, a }) {
    const K = KM(env)
    const leant = E.inOutSine(env.lt / Math.max(0.3, 0.8 * env.cut.dur))
    return { rot: dir * Math.min(5, a * K) * leant, s: 1 + 0.03 * K * cuOf(env) }
  },
})

/** Rolls evenly from one side over to the other. */
export const roll = cam({
  name: 'ロール',
  tags: ['emotional', 'calm', 'glitch'],
  w: 0.8,
  plan: (rng) => ({ dir: rng.pick([1, -1]), a: rng.range(2.5, 4) }), // degrees
  get: (env, { dir, a }) => ({ rot: dir * (cuOf(env) - 0.5) * a * KM(env), s: 1.025 }),
})

/** Somebody holds it, and breathes. */
export const handheld = cam({
  name: '手持ち',
  tags: ['emotional', 'calm', 'editorial'],
  plan: (rng) => ({ f: rng.range(0.8, 1.3) }),
  get(env, { f }) {
    const { W, H, lt, cut } = env
    const K = KM(env)
    const sway = (rate: number, salt: number) => noise1(rate * f * lt, cut.seed + salt)
    return {
      x: (0.7 * sway(1.1, 0) + 0.3 * sway(2.9, 1)) * 0.007 * W * K,
      y: (0.7 * sway(0.9, 2) + 0.3 * sway(3.3, 3)) * 0.009 * H * K,
      rot: 0.7 * sway(0.8, 4) * K,
      s: 1.012,
    }
  },
})
