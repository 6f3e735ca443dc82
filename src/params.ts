import type { Param, Params, Rng, StylePack } from './contract'

/** A generator that always gives the middle of the range and the first of the list. */
export const MIDDLE: Rng = Object.assign(() => 0.5, {
  pick: <T>(list: readonly T[]) => list[0],
  wpick: <K>(pairs: readonly (readonly [K, number])[]) => pairs[0][0],
  chance: (p: number) => p > 0.5,
  range: (lo: number, hi: number) => (lo + hi) / 2,
  int: (lo: number, hi: number) => Math.floor((lo + hi) / 2),
})

const alike = (given: Param | undefined, usual: Param) => {
  if (given === undefined || (typeof given === 'number' && !Number.isFinite(given))) return false
  return given === null || usual === null || typeof given === typeof usual
}

const completed = new WeakMap<Params, { entry: object; params: Params }>()

/**
 * A recipe's params, whole. What a cut lacks, or has of another type or not finite, is planned down the
 * middle (`planned` runs the recipe's `plan` with `MIDDLE`), so that no recipe has to ask. All else stands as
 * it was given. The same record gives the same answer, by identity.
 */
export const completeParams = (entry: object, given: Params, planned: () => Params | undefined): Params => {
  const kept = completed.get(given)
  if (kept?.entry === entry) return kept.params
  const lacking = Object.entries(planned() ?? {}).filter(([key, usual]) => !alike(given[key], usual))
  const params = lacking.length ? { ...given, ...Object.fromEntries(lacking) } : given
  completed.set(given, { entry, params })
  return params
}

/** Stands for params that a cut lacks. One record for good, so that what is completed from it is kept. */
export const NO_PARAMS: Params = {}

/** What a cut carries for its treatment, background, camera or transition, whole. */
export const paramsFor = (
  entry: { plan?(rng: Rng, st: StylePack): Params },
  given: Params | undefined,
  st: StylePack,
): Params => completeParams(entry, given ?? NO_PARAMS, () => entry.plan?.(MIDDLE, st))
