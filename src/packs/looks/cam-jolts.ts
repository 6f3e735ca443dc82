/*
 * Turns the time since the cut began, since a beat or since a chosen moment into the scale, shift,
 * tilt and blur of the current frame. Nothing is kept between frames: get works from env and the
 * numbers that plan drew, so the same input gives the same pose. KM(env) scales the moves, and
 * caps hold the strongest zooms.
 */
import type { DrawEnv } from '../../contract'
import { clamp, E, rs } from '../../core'
import { beatSince, KM } from '../../kit'
import { cam } from '../../recipe'

/** Jumps closer on every beat. */
export const beatPunch = cam({
  name: '拍でズーム',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.9,
  plan: (rng) => ({ a: rng.range(0.03, 0.045) }),
  get(env, { a }) {
    // The punch decays exponentially: with beatSince at 0.25, about a tenth is left.
    const punch = KM(env) * Math.exp(-9 * beatSince(env, 0.5))
    return { s: 1 + a * punch, y: -0.004 * env.H * punch }
  },
})

/** Springs as the cut lands. */
export const bounce = cam({
  name: 'バウンス',
  tags: ['pop', 'graphic'],
  w: 0.9,
  plan: (rng) => ({ a: rng.range(0.045, 0.065) }),
  get(env, { a }) {
    const { H, lt } = env
    const left = KM(env) * Math.exp(-5.5 * lt)
    // The cosine starts the scale at its smallest while the sine starts the shift at zero. One
    // swing lasts about 0.39 s, by which time some 12% of the strength is left.
    return { s: 1 - a * left * Math.cos(16 * lt), y: -0.012 * H * left * Math.sin(16 * lt) }
  },
})

/** The cut whips in from one side of the frame, in a blur. */
export const whipIn = cam({
  name: 'ホイップイン',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.7,
  strong: true,
  plan: (rng) => ({ dir: rng.pick(['L', 'R', 'L', 'R', 'U', 'D']), d: rng.range(0.16, 0.24) }),
  get(env, { dir, d }) {
    const { W, H, lt } = env
    const K = KM(env)
    const left = 1 - E.outExpo(lt / 0.3)
    if (left <= 0.001) return {}
    const way = (dir === 'L' || dir === 'U' ? -1 : 1) * left * K
    const from = dir === 'L' || dir === 'R' ? { x: W * d * way, skx: 9 * way } : { y: 0.7 * H * d * way }
    return { ...from, s: 1 + 0.04 * left, blur: 22 * K * left }
  },
})

/** Draws back for an instant, then rams into the lyric and trembles. */
export const crashZoom = cam({
  name: 'クラッシュズーム',
  tags: ['pop', 'glitch', 'emotional'],
  w: 0.6,
  strong: true,
  plan: (rng) => ({ at: rng.range(0.6, 0.75), a: rng.range(0.08, 0.11) }),
  get(env, { at, a }) {
    const { W, H, lt, step } = env
    const { dur, seed } = env.cut
    const K = KM(env)
    // Cuts under 0.8 s are hit halfway; in longer ones the hit comes no earlier than 0.6 s before
    // the end. With dur 3 and at 0.7, that is max(2.1, 2.4) = 2.4 s.
    const since = lt - (dur < 0.8 ? dur / 2 : Math.max(dur * at, dur - 0.6))
    if (since < 0) return { s: 1 - 0.008 * K * clamp((since + 0.25) / 0.25) }
    const q = E.outExpo(since / 0.1)
    const tremble = 0.004 * K * q * Math.exp(-6 * since)
    // The blur peaks 0.05 s after the hit and is gone by 0.13 s.
    return {
      s: 1 + Math.min(0.12, a * K) * q,
      x: rs(seed, step, 1) * W * tremble,
      y: rs(seed, step, 2) * H * tremble,
      blur: 12 * K * Math.max(0, 1 - Math.abs(since - 0.05) / 0.08),
    }
  },
})

/** The cut lands with a violent shake that dies away. */
export const shakeHard = cam({
  name: '強い揺れ',
  tags: ['glitch', 'pop', 'emotional'],
  w: 0.6,
  strong: true,
  get(env) {
    const { W, H, lt, step, cut } = env
    // The offsets change only with step, while this envelope shrinks continuously.
    const left = KM(env) * Math.exp(-4.5 * lt)
    if (left < 0.01) return {}
    return {
      x: rs(cut.seed, step, 1) * 0.022 * W * left,
      y: rs(cut.seed, step, 2) * 0.02 * H * left,
      rot: rs(cut.seed, step, 3) * 1.6 * left,
      s: 1 + 0.03 * left,
      blur: 2.5 * left,
    }
  },
})

/** When to step closer, in seconds from the cut's start: on beats that are far enough apart, or evenly. */
const stepTimes = ({ cut, plan }: DrawEnv, n: number): number[] => {
  const { start, end, dur } = cut
  const times: number[] = []
  for (const beat of plan.beats) {
    if (beat <= start + 0.2 || beat >= end - 0.15) continue
    const at = beat - start
    // Comparing with the last kept time alone relies on beats being in ascending order.
    if (!times.length || at - times[times.length - 1] >= 0.3) times.push(at)
    if (times.length === n) break
  }
  // Even one usable beat rules out the even spacing, so there may be fewer than n steps. Without
  // any, dur 1.2 and n 2 give 0.4 and 0.8.
  return times.length ? times : Array.from({ length: n }, (_, i) => (dur * (i + 1)) / (n + 1))
}

/** Comes closer in two or three hard steps. */
export const stepZoom = cam({
  name: '段階ズーム',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  plan: (rng) => ({ n: rng.int(2, 3), a: rng.range(0.035, 0.045) }),
  get(env, { n, a }) {
    const K = KM(env)
    let s = 1
    let blur = 0
    for (const time of stepTimes(env, n)) {
      const since = env.lt - time
      if (since < 0) continue
      // Steps already passed stay in the sum, so the zoom climbs and never falls back.
      s += a * K * E.outExpo(since / 0.07)
      blur += 5 * K * (1 - clamp(since / 0.06))
    }
    return { s: Math.min(1.15, s), blur }
  },
})
