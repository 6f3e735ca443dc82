import { clamp, DEG, E, noise1, TAU } from '../../core'
import { cuOf, KM } from '../../kit'
import { cam } from '../../recipe'

/** Goes round in a small ellipse, rolling with it. */
export const orbitDrift = cam({
  name: '周回',
  tags: ['calm', 'emotional', 'graphic'],
  w: 0.8,
  // Where it starts, in radians, and how far it goes in a second.
  plan: (rng) => ({ dir: rng.pick([1, -1]), a0: rng.range(0, 6.28), sp: rng.range(1.1, 1.6) }),
  get(env, { dir, a0, sp }) {
    const { W, H, lt } = env
    const amount = KM(env) * E.outCubic(lt / 0.7)
    const angle = a0 + dir * sp * lt
    return {
      x: 0.016 * W * amount * Math.cos(angle),
      y: 0.02 * H * amount * Math.sin(angle),
      rot: 0.9 * amount * dir * Math.sin(angle),
      s: 1.02,
    }
  },
})

/** The lyric hangs from a point high above and swings. */
export const pendulumSway = cam({
  name: '振り子',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.7,
  // The swing in degrees, its period in seconds.
  plan: (rng) => ({ a: rng.range(1.8, 2.6), per: rng.range(2, 3), side: rng.pick([1, -1]) }),
  get(env, { a, per, side }) {
    const { W, lt } = env
    const calmer = 0.75 + 0.25 * Math.exp(-0.6 * lt)
    const rot = a * KM(env) * side * Math.cos((TAU * lt) / per) * calmer
    const rope = 0.62 * W
    return { x: -rope * Math.sin(rot * DEG), y: -rope * (1 - Math.cos(rot * DEG)), rot, s: 1.02 }
  },
})

/** Floats about without aim. */
export const floatNoise = cam({
  name: '浮遊',
  tags: ['calm', 'emotional'],
  w: 0.9,
  plan: (rng) => ({ f: rng.range(0.8, 1.2) }),
  get(env, { f }) {
    const { W, H, lt, cut } = env
    const K = KM(env)
    const t = lt * f
    const seed = cut.seed + 7
    return {
      x: noise1(0.6 * t, seed) * 0.02 * W * K,
      y: (0.7 * noise1(0.5 * t + 5, seed + 1) + 0.3 * Math.sin(1.3 * t)) * 0.024 * H * K,
      rot: noise1(0.3 * t + 9, seed + 2) * 1.3 * K,
      s: 1.025 + 0.012 * Math.sin(0.8 * t),
    }
  },
})

/** Creeps closer while the picture wavers more and more. */
export const vertigo = cam({
  name: 'めまい',
  tags: ['emotional', 'glitch'],
  w: 0.6,
  plan: (rng) => ({ dir: rng.pick([1, -1]), a: rng.range(0.05, 0.07) }),
  get(env, { dir, a }) {
    const { lt } = env
    const amount = KM(env) * E.inOutSine(cuOf(env))
    const waver = Math.sin(2.3 * lt)
    return {
      s: 1 + a * amount,
      sx: 1 + 0.03 * amount * waver,
      sy: 1 - 0.026 * amount * waver,
      skx: 2.2 * amount * Math.sin(1.7 * lt) * dir,
      rot: 0.8 * amount * Math.sin(1.1 * lt + 1) * dir,
    }
  },
})

/** The lyric rises into the frame and settles. */
export const tiltDown = cam({
  name: 'ティルトダウン',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.8,
  plan: (rng) => ({ a: rng.range(0.024, 0.032) }), // × H
  get(env, { a }) {
    const q = E.outCubic(cuOf(env))
    return { y: env.H * a * KM(env) * (1.2 - 1.6 * q), s: 1.035 - 0.02 * q }
  },
})

/** Pulls the lyric into focus. */
export const focusIn = cam({
  name: 'ピント合わせ',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.9,
  plan: (rng) => ({ d: rng.range(0.5, 0.8), b: rng.range(10, 15) }), // seconds, design pixels
  get(env, { d, b }) {
    const K = KM(env)
    const left = 1 - E.outCubic(env.lt / d)
    return { blur: left * b * Math.min(1, K), s: 1 + 0.03 * left + 0.012 * K * cuOf(env) }
  },
})

/** Loses the focus towards the end of the cut. */
export const rackFocus = cam({
  name: 'ピンぼけ',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.6,
  plan: (rng) => ({ b: rng.range(5, 8), at: rng.range(0.6, 0.7) }), // design pixels, × the cut
  get(env, { b, at }) {
    const { H, lt, cut } = env
    const K = KM(env)
    const from = Math.max(cut.dur * at, cut.dur - 0.9)
    const q = E.inOutSine(clamp((lt - from) / Math.max(0.2, cut.dur - from)))
    return { blur: q * b * Math.min(1, K), s: 1.01 - 0.02 * q * K, y: 0.004 * H * q }
  },
})
