/** Curves of what comes and goes: 0 at both ends. */
import { clamp, E, type Ease } from '../core'

/** Up until `top`, and down from there or, when it lasts, from `until`. */
export const swell = (
  k: number,
  top: number,
  until = top,
  rise: Ease = E.outCubic,
  fall: Ease = E.inCubic,
): number => {
  if (k < top) return rise(k / top)
  return k > until ? 1 - fall((k - until) / (1 - until)) : 1
}

/** Evenly up and down again. */
export const bell = (k: number): number => Math.sin(Math.PI * clamp(k))
