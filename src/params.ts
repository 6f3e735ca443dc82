import type { Param, Params, Rng } from './contract'
import { hasFont } from './fonts'

/** Every word that the plan under way could have picked. */
const offered = new Set<unknown>()

const firstOf = <T>(list: readonly T[]): T => {
  for (const value of list) offered.add(value)
  return list[0]
}

/** A generator that always gives the middle of the range and the first of the list. */
export const MIDDLE: Rng = Object.assign(() => 0.5, {
  pick: firstOf,
  wpick: <K>(pairs: readonly (readonly [K, number])[]) => firstOf(pairs.map(([key]) => key)),
  chance: (p: number) => p > 0.5,
  range: (lo: number, hi: number) => (lo + hi) / 2,
  int: (lo: number, hi: number) => Math.floor((lo + hi) / 2),
})

const alike = (given: Param | undefined, usual: Param) => {
  if (given === undefined || (typeof given === 'number' && !Number.isFinite(given))) return false
  return given === null || usual === null || typeof given === typeof usual
}

/** A recipe knows the words of its own lists, and any face. */
const understood = (given: Param, usual: Param) =>
  !offered.has(usual) || offered.has(given) || hasFont(String(given))

const completed = new WeakMap<Params, { entry: object; params: Params }>()

/**
 * A recipe's params, whole. A cut may carry another recipe's params, or none; what is missing or of another
 * kind is planned down the middle (`planned` runs the recipe's `plan` with `MIDDLE`), so that no recipe has
 * to ask. The same record gives the same answer, by identity.
 */
export const completeParams = (entry: object, given: Params, planned: () => Params | undefined): Params => {
  const kept = completed.get(given)
  if (kept?.entry === entry) return kept.params
  offered.clear()
  const usual = planned() ?? {}
  const keys = Object.keys(usual)
  let params = given
  if (!keys.every((key) => alike(given[key], usual[key]))) {
    const foreign = keys.filter(
      (key) => !alike(given[key], usual[key]) || !understood(given[key], usual[key]),
    )
    params = { ...given, ...Object.fromEntries(foreign.map((key) => [key, usual[key]])) }
  }
  completed.set(given, { entry, params })
  return params
}
