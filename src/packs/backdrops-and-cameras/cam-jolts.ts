import type { DrawEnv } from '../../contract'
import { clamp, E, rs, TAU } from '../../core'
import { beatSince, bell, cuOf, KM } from '../../kit'
import { cam } from '../../recipe'

/** The cut opens rolled over, and snaps level. */
export const barrelRoll = cam({
  name: 'バレルロール',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.5,
  strong: true,
  // The roll in degrees, its length in seconds.
  plan: (rng) => ({ dir: rng.pick([1, -1]), a: rng.range(70, 110), d: rng.range(0.42, 0.55) }),
  get(env, { dir, a, d }) {
    const K = Math.min(1, KM(env))
    const q = env.lt / d
    if (q >= 1) return {}
    return {
      rot: dir * a * K * (1 - E.outBack(q, 1.3)),
      s: 1 - 0.12 * K * bell(1.25 * q),
      blur: 9 * K * clamp(1 - 2.2 * q),
    }
  },
})

/** Spirals in on the lyric. */
export const spiralIn = cam({
  name: '渦ズーム',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.6,
  // Where it starts, in radians, and how long it takes.
  plan: (rng) => ({ dir: rng.pick([1, -1]), a0: rng.range(0, 6.28), d: rng.range(0.9, 1.3) }),
  get(env, { dir, a0, d }) {
    const { W, H, lt } = env
    const K = KM(env)
    const q = E.outCubic(lt / d)
    const left = K * (1 - q)
    const angle = a0 + dir * q * 0.8 * TAU
    return {
      x: 0.03 * W * left * Math.cos(angle),
      y: 0.035 * H * left * Math.sin(angle),
      rot: -7 * dir * left,
      s: 1 - 0.08 * left + 0.015 * K * cuOf(env),
    }
  },
})

/** When to snap, in seconds from the cut's start: on a beat near its middle, or after the part `at` of it. */
const snapTime = ({ cut, plan }: DrawEnv, at: number): number => {
  const { start, dur } = cut
  const beat = plan.beats.find((b) => b - start >= 0.38 * dur && b - start <= 0.72 * dur)
  return beat === undefined ? dur * at : beat - start
}

/** Holds the lyric on one side, then whips it over to the other. */
export const snapPan = cam({
  name: 'スナップパン',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.7,
  plan: (rng) => ({ dir: rng.pick([1, -1]), a: rng.range(0.024, 0.032), at: rng.range(0.45, 0.6) }), // a × W
  get(env, { dir, a, at }) {
    const { W, lt, cut } = env
    const K = KM(env)
    const u = cuOf(env)
    const side = W * a * K * dir
    if (cut.dur < 1.1) return { x: 0.5 * side * (1 - 2 * u), s: 1.02 }
    const whip = (lt - snapTime(env, at)) / 0.16
    const drift = 0.005 * W * K * dir * (u - 0.5)
    return {
      x: side * (1 - 2 * E.inOutCubic(whip)) - drift,
      s: 1.02 + 0.015 * bell(whip),
      skx: -5 * dir * K * bell(whip),
      blur: 14 * K * bell(whip),
    }
  },
})

/** Everything rumbles, and jolts on every beat. */
export const earthquake = cam({
  name: '地震',
  tags: ['glitch', 'pop', 'emotional'],
  w: 0.5,
  strong: true,
  plan: (rng) => ({ per: rng.range(0.55, 0.8), a: rng.range(0.85, 1.1) }),
  get(env, { per, a }) {
    const { W, H, step, cut } = env
    const K = KM(env) * a
    const hit = K * Math.exp(-7 * beatSince(env, per))
    const amount = 0.14 * K + hit
    return {
      x: rs(cut.seed, step, 11) * 0.005 * W * amount,
      y: rs(cut.seed, step, 12) * 0.014 * H * amount,
      rot: rs(cut.seed, step, 13) * 0.45 * amount,
      s: 1.02 + 0.012 * hit,
      blur: 1.5 * hit,
    }
  },
})

/** The lyric lands like jelly, and wobbles again on the beats. */
export const jelly = cam({
  name: 'ぷるん',
  tags: ['pop', 'graphic'],
  w: 0.7,
  plan: (rng) => ({ a: rng.range(0.045, 0.065), f: rng.range(18, 24) }),
  get(env, { a, f }) {
    const { H, lt, beat } = env
    const K = KM(env)
    const since = beatSince(env, 0.6)
    const again = beat && beat.len > 0.2 && lt > 0.6 ? 0.45 * Math.exp(-7 * since) * Math.cos(f * since) : 0
    const wobble = K * (Math.exp(-5 * lt) * Math.cos(f * lt) + again)
    return { sx: 1 + a * wobble, sy: 1 - 0.9 * a * wobble, y: 0.008 * H * wobble, s: 1.01 }
  },
})
