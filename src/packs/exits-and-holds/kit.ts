import type { DrawEnv } from '../../contract'
import { h } from '../../core'

/** One of two ways, -1 or 1, alike for all items of the cut. `k` tells the exits' choices apart. */
export const sideOf = ({ cut }: Pick<DrawEnv, 'cut'>, k: number): number => (h(cut.seed, k, 991) & 1 ? 1 : -1)
