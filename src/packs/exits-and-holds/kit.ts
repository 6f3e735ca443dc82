import type { DrawEnv, LyricItem } from '../../contract'
import { lerp, r } from '../../core'
import { type Order, orderOf, sideChooser } from '../../kit'

/** One of two ways, -1 or 1, alike for all items of the cut. */
export const sideOf = sideChooser(991)

/** In reading order along the cut, or against it when `side` is -1, but for a share of chance. */
export const roughly = (env: DrawEnv, it: LyricItem, chance: number, salt: number, side = 1): Order => {
  const reading = orderOf(env, it, side)
  return (i, n, g) => lerp(reading(i, n, g), r(it.seed, i, salt), chance)
}
