import type { DrawEnv } from '../contract'
import { E } from '../core'
import { ramp, remaining } from '../kit'

/** How far an accent is there: it comes within `length` seconds and leaves with the cut. */
export const presence = (env: DrawEnv, ease: (x: number) => number, length: number, from = 0): number =>
  ease(ramp(env.lt, from, length)) * remaining(env)

export const fade = (env: DrawEnv): number => presence(env, E.outCubic, 0.3)
