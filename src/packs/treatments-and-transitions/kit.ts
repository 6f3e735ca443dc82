import type { Rng } from '../../contract'
import { type FrameAxis, frameAxis, type TransEnv } from '../../kit'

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

/** Lays a colour over a part of the frame. */
export const tint = (
  { ctx }: Pick<TransEnv, 'ctx'>,
  colour: string,
  alpha: number,
  area: readonly [x: number, y: number, w: number, h: number],
): void => {
  if (alpha <= 0) return
  ctx.globalAlpha = alpha
  ctx.fillStyle = colour
  ctx.fillRect(...area)
  ctx.globalAlpha = 1
}
