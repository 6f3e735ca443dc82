/** What all items of a cut have in common, whether it shows as one or glyph by glyph. */
import type { DrawEnv, Glyph, LyricItem } from '../../contract'
import { clamp, r } from '../../core'
import { glyphCount, measured } from '../../text'
import { ordLR } from './glyph-order'

/** -1 or 1, alike for all items of the cut. The salt keeps recipes from choosing alike. */
export const dirOf = ({ cut }: Pick<DrawEnv, 'cut'>, salt: number): number =>
  r(cut.seed, salt, 5) < 0.5 ? -1 : 1

/** The number of characters that the cut shows, at least 1. */
export const cutN = ({ cut }: Pick<DrawEnv, 'cut'>): number => Math.max(1, glyphCount(cut.text))

/** A single glyph out of a longer lyric: some layouts make every one an item of its own. */
export const isSingle = (env: DrawEnv, it: LyricItem): boolean => measured(it).lay.N === 1 && cutN(env) > 1

/** A glyph's number in the whole cut, from 0: a single glyph has its place among the items. */
export const indexOf = (env: DrawEnv, { mi = 0 }: LyricItem): ((i: number, n: number) => number) => {
  const alone = clamp(Math.round(mi), 0, cutN(env) - 1)
  return (i, n) => (n > 1 ? i : alone)
}

/**
 * In reading order along the whole cut, or against it when `side` is -1. A single glyph takes its turn by its
 * place among the items.
 */
export const orderOf = (
  env: DrawEnv,
  { mi = 0 }: LyricItem,
  side = 1,
): ((i: number, n: number, g?: Glyph) => number) => {
  const alone = clamp(ordLR(mi, cutN(env)))
  return (i, n) => {
    const reading = n > 1 ? ordLR(i, n) : alone
    return side > 0 ? reading : 1 - reading
  }
}
