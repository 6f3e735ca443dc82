/** Whoever holds the camera is not well. */
import { E, noise1, r, rs } from '../../core'
import { cuOf, KM } from '../../kit'
import { cam } from '../../recipe'

/** A hand that trembles with fear, and flinches now and then. */
export const hrNervous = cam({
  name: '怯えた手持ち',
  tags: ['horror', 'glitch', 'emotional'],
  w: 0.9,
  plan: (rng) => ({ f: rng.range(0.9, 1.3), jerk: rng.range(0.6, 1) }),
  get(env, { f, jerk }) {
    const { W, H, lt, cut } = env
    const K = KM(env)
    const drift = (rate: number, salt: number) => noise1(rate * f * lt, cut.seed + salt)
    const cycle = Math.floor(lt / 1.6)
    // Each window of 1.6 has at most one flinch, begun within its first 0.96. At least 0.64 is
    // left for it to die down, to about 0.3 percent of its strength, so the next window starts
    // without a visible jump.
    const since = lt - 1.6 * cycle - 0.96 * r(cut.seed, cycle, 5)
    const flinches = since > 0 && r(cut.seed, cycle, 6) < 0.65 * jerk
    const flinch = (salt: number) => (flinches ? rs(cut.seed, cycle, salt) * Math.exp(-9 * since) : 0)
    return {
      x: W * K * (0.009 * (0.6 * drift(1.7, 0) + 0.4 * drift(5.3, 1)) + 0.025 * flinch(7)),
      y:
        H *
        K *
        (0.011 * (0.6 * drift(1.4, 2) + 0.4 * drift(4.7, 3)) + 0.004 * Math.sin(2.2 * lt) + 0.03 * flinch(8)),
      rot: K * (1.2 * drift(1.1, 4) + 3 * flinch(9)),
      s: 1.03,
    }
  },
})

/** Comes slowly closer, and halfway through suddenly hangs askew. */
export const hrDutchSnap = cam({
  name: '不意の傾き',
  tags: ['horror', 'emotional', 'graphic'],
  w: 0.7,
  strong: true,
  plan: (rng) => ({
    at: rng.range(0.45, 0.65), // × the cut
    a: rng.range(3, 4.8) * rng.pick([1, -1]), // degrees
  }),
  get(env, { at, a }) {
    const K = KM(env)
    // With a cut of 4 and `at` 0.5 the snap runs from 2 to 2.1. `outBack` swings past 1 before it
    // settles, so the picture tips too far and comes back. The tilt stops growing at `K` 1, while
    // zoom and shift go on with it.
    const snapped = E.outBack((env.lt - env.cut.dur * at) / 0.1, 2.5)
    return {
      s: 1 + 0.045 * K * E.inOutSine(cuOf(env)) + 0.02 * K * snapped,
      rot: a * Math.min(1, K) * snapped,
      y: -0.006 * env.H * K * snapped,
    }
  },
})
