import { h, r } from './hash'

/**
 * A seeded generator: equal seeds give equal sequences. Every call of any kind takes exactly one step, so
 * that a change inside one draw leaves the later ones as they were; one more or one fewer shifts them all.
 */
export interface Rng {
  /** Uniform in [0, 1). */
  (): number
  /** One element; repeat a value in the list to weigh it. */
  pick<const T extends string>(list: readonly T[]): T
  pick<T>(list: readonly T[]): T
  /** One key out of [key, weight] pairs, as likely as its weight; the first when all weigh 0. */
  wpick<K extends string>(pairs: readonly (readonly [key: K, weight: number])[]): K
  wpick<K>(pairs: readonly (readonly [key: K, weight: number])[]): K
  /** True with probability p: always from 1 on, never at 0. */
  chance(p: number): boolean
  /** Uniform in [lo, hi). */
  range(lo: number, hi: number): number
  /** A whole number from lo to hi, both included. */
  int(lo: number, hi: number): number
}

export const rng = (seed: number): Rng => {
  let state = h(seed)
  const next = (): number => {
    state = (state + 0x9e3779b9) | 0
    return r(state)
  }
  return Object.assign(next, {
    pick: <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)],
    wpick: <K>(pairs: readonly (readonly [K, number])[]): K => {
      let total = 0
      for (const [, weight] of pairs) total += weight
      const target = next() * total
      let sum = 0
      for (const [key, weight] of pairs) {
        sum += weight
        if (target < sum) return key
      }
      return pairs[0][0]
    },
    chance: (p: number): boolean => next() < p,
    range: (lo: number, hi: number): number => lo + (hi - lo) * next(),
    int: (lo: number, hi: number): number => lo + Math.floor(next() * (hi - lo + 1)),
  })
}
