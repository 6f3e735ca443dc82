import type { DrawEnv } from '../contract'
import { clamp, E, type Ease } from '../core'

/** 0 until `from`, 1 once `length` has passed, evenly in between. */
export const ramp = (time: number, from: number, length: number): number =>
  clamp((time - from) / Math.max(0.01, length))

/** How much is left of a prop while the cut leaves: 1 until then, 0 at the end. */
export const remaining = ({ pOut }: Pick<DrawEnv, 'pOut'>): number => 1 - E.inCubic(pOut)

/** How far a prop is there that comes within `length` seconds and leaves with the cut. */
export const presence = (env: Pick<DrawEnv, 'lt' | 'pOut'>, ease: Ease, length: number, from = 0): number =>
  ease(ramp(env.lt, from, length)) * remaining(env)

export const fade = (env: Pick<DrawEnv, 'lt' | 'pOut'>): number => presence(env, E.outCubic, 0.3)
