import type { Rng } from '../../contract'
import { type FrameAxis, frameAxis, type TransEnv } from '../../kit'

export { tint } from '../../kit'

/** Which way something travels: to the left, to the right, up or down. */
export type Way = 'L' | 'R' | 'U' | 'D'

/** One of the ways, by the weight of each. */
export const dirPick = (rng: Rng, L: number, R: number, U: number, D: number): Way =>
  rng.wpick<Way>([
    ['L', L],
    ['R', R],
    ['U', U],
    ['D', D],
  ])

/** The frame in the direction of travel: 0 is where it begins. */
export const along = (env: TransEnv<{ dir: Way }>): FrameAxis => {
  const { dir } = env.P
  return frameAxis(env, dir === 'L' || dir === 'R' ? 'x' : 'y', dir === 'L' || dir === 'U')
}
