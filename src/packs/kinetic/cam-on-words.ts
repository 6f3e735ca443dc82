/** The frame answers each word as it lands. */
import type { DrawEnv } from '../../contract'
import { clamp, E, lerp, r, rs } from '../../core'
import { bell, KM, wrap } from '../../kit'
import { cam } from '../../recipe'
import { spring } from './kit'
import { curIdx, wordTimes } from './word-timing'

/** The word that landed last: its number of n, the seconds since then, and since the last of all. */
const landed = (env: DrawEnv) => {
  const times = wordTimes(env)
  const k = Math.max(0, curIdx(times, env.lt))
  return { times, n: times.length, k, since: env.lt - times[k], done: env.lt - times[times.length - 1] }
}

/** The frame steps on with each word, as the eye does, and returns to the middle. */
export const knReadPan = cam({
  name: '読み追い',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.8,
  plan: (rng) => ({ a: rng.range(0.026, 0.036) }), // × W
  get(env, { a }) {
    const { n, k, since, done } = landed(env)
    const K = KM(env)
    const way = a * env.W * K
    if (n < 2) {
      const slow = E.inOutSine(env.lt / Math.max(0.4, env.cut.dur))
      return { s: 1.03, x: way * (0.5 - slow) }
    }
    const at = (i: number) => way * (1 - (2 * i) / (n - 1))
    const x = k ? lerp(at(k - 1), at(k), E.outBack(since / 0.2, 1.8)) : way
    const whip = k ? bell(since / 0.14) * K : 0
    return { s: 1.035, x: x * (1 - E.inOutCubic((done - 0.55) / 0.5)), skx: -2.5 * whip, blur: 3 * whip }
  },
})

/** Each word kicks the frame over to the other side; the last one sets it level. */
export const knTiltKick = cam({
  name: '語で傾く',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  plan: (rng) => ({ dir: rng.pick([1, -1]), a: rng.range(2.4, 3.4) }), // degrees
  get(env, { dir, a }) {
    const { n, k, since } = landed(env)
    const lean = a * dir * Math.min(1, KM(env))
    const target = (i: number) => (i < 0 || i >= n - 1 ? 0 : i % 2 ? -lean : lean)
    const rot = target(k) + (target(k - 1) - target(k)) * spring(since, 7, 17)
    return { rot: clamp(rot, -5, 5), s: 1.03 + 0.004 * Math.abs(rot) }
  },
})

/** The frame turns over like a card as the cut begins, and flinches at each word. */
export const knCardFlip = cam({
  name: 'カード返し',
  tags: ['pop', 'graphic'],
  w: 0.7,
  strong: true,
  plan: (rng) => ({ vert: rng.chance(0.3), dir: rng.pick([1, -1]) }),
  get(env, { vert, dir }) {
    const { W, H, lt } = env
    const K = Math.min(1, KM(env))
    const angle = (Math.PI / 2) * (1 - E.outBack(lt / 0.42, 1.7))
    const turned = Math.sin(angle)
    const flinch = (time: number) => 1 - 0.1 * K * bell((lt - time) / 0.24)
    const face = wordTimes(env)
      .slice(1)
      .reduce((size, time) => size * flinch(time), Math.max(0.04, Math.cos(angle)))
    if (vert) return { sy: face, s: 1.01, y: -0.02 * H * turned }
    return { sx: face, s: 1.01, skx: 2.8 * turned * dir * K, x: 0.02 * W * turned * dir }
  },
})

/** Each word, and then each beat, kicks the frame askew, to one side and the other. */
export const knShearKick = cam({
  name: 'シアーキック',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ a: rng.range(5, 8) }), // degrees
  get(env, { a }) {
    const { k, since, done } = landed(env)
    const { beat } = env
    const kick = beat && beat.len > 0.2 && done > 0.3 ? beat : { since, index: k }
    const left = Math.exp(-8 * kick.since) * Math.cos(22 * kick.since) * (kick.index % 2 ? 1 : -1)
    const push = Math.min(1.1, KM(env)) * left
    return { skx: a * push, x: 0.006 * env.W * push, s: 1.02 }
  },
})

const SIZES = [1, 1.12, 1.05, 1.14, 1.08, 1.13]

/** Each word is framed anew, closer or to one side, in a hard cut; then the frame returns to the middle. */
export const knJumpCut = cam({
  name: 'ジャンプカット',
  tags: ['pop', 'glitch', 'editorial'],
  w: 0.7,
  plan: (rng) => ({ s0: rng.int(0, 99) }),
  get(env, { s0 }) {
    const { W, H, cut } = env
    const { n, k, done } = landed(env)
    if (n < 2 || done > 0.5) return { s: 1.02 }
    const K = Math.min(1, KM(env))
    const seed = (cut.seed | 0) + s0
    const side = k ? (k % 2 ? 1 : -1) : 0
    return {
      s: 1 + (SIZES[(k + wrap(seed, 3)) % SIZES.length] - 1) * K,
      x: side * (0.5 + 0.5 * r(seed, k, 1)) * 0.04 * W * K,
      y: rs(seed, k, 2) * 0.035 * H * K,
    }
  },
})

/** The cut rushes up from far away, twisting, and locks in. */
export const knRushIn = cam({
  name: '奥から突進',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.7,
  strong: true,
  plan: (rng) => ({ z: rng.range(0.66, 0.76), r: rng.range(-4, 4) }), // its size at first, and degrees
  get(env, { z, r: twist }) {
    const K = Math.min(1, KM(env))
    const q = env.lt / 0.34
    if (q >= 1) return { s: 1 + 0.01 * clamp((env.lt - 0.34) / Math.max(0.3, env.cut.dur)) }
    const left = 1 - E.outCubic(q)
    return { s: lerp(1 - (1 - z) * K, 1, E.outBack(q, 1.9)), rot: twist * left * K, blur: 9 * K * left }
  },
})
