import { clamp, TAU } from './math'

/** A curve over a progress: exactly 0 for x <= 0 and exactly 1 for x >= 1. */
export type Ease = (x: number) => number

const square = (x: number): number => x * x
const cube = (x: number): number => x * x * x

export const E = {
  lin: (x: number): number => clamp(x),
  inQuad: (x: number): number => square(clamp(x)),
  outQuad: (x: number): number => 1 - square(1 - clamp(x)),
  inCubic: (x: number): number => cube(clamp(x)),
  outCubic: (x: number): number => 1 - cube(1 - clamp(x)),
  inOutCubic: (x: number): number => (x < 0.5 ? 4 * cube(clamp(x)) : 1 - cube(2 - 2 * clamp(x)) / 2),
  outExpo: (x: number): number => (x >= 1 ? 1 : 1 - 2 ** (-10 * clamp(x))),
  inExpo: (x: number): number => (x <= 0 ? 0 : 2 ** (10 * clamp(x) - 10)),
  inOutExpo: (x: number): number => {
    if (x <= 0) return 0
    if (x >= 1) return 1
    return x < 0.5 ? 2 ** (20 * x - 10) / 2 : (2 - 2 ** (10 - 20 * x)) / 2
  },
  /** Shoots past 1 and settles; `s` is the overshoot: 1.9 rises to 1.12. */
  outBack: (x: number, s = 1.9): number => {
    if (x <= 0) return 0 // the sum below misses 0 by a rounding error for some overshoots
    if (x >= 1) return 1
    return 1 + (s + 1) * cube(x - 1) + s * square(x - 1)
  },
  outElastic: (x: number): number => {
    if (x <= 0) return 0
    if (x >= 1) return 1
    return 2 ** (-10 * x) * Math.sin(((10 * x - 0.75) * TAU) / 3) + 1
  },
  inOutSine: (x: number): number => (1 - Math.cos(Math.PI * clamp(x))) / 2,
} satisfies Record<string, Ease>

/** A ball that drops from 0 to 1 and bounces there three times. */
export const outBounce: Ease = (x) => {
  const hop = (top: number, rest: number) => 7.5625 * (clamp(x) - top / 2.75) ** 2 + rest
  if (x < 1 / 2.75) return hop(0, 0)
  if (x < 2 / 2.75) return hop(1.5, 0.75)
  if (x < 2.5 / 2.75) return hop(2.25, 0.9375)
  return hop(2.625, 0.984375)
}
