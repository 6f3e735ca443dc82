import type { Group, Groups, RegistryEntry, Rng, StylePack } from '../contract'
import { entryOf, order } from '../registry'

/**
 * Which entries random picks may use: a value for every key of every group's order. Made afresh for each
 * plan, and left alone from the first pick on.
 */
export type Enabled = Record<Group, Record<string, boolean>>

/** What was picked for one lyric cut. Later picks look back on it. */
export interface Picked {
  layout: string
  enter: string
  exit: string
  hold: string
  treat: string
  cam: string
  trans: string | null
  decor: string[]
}

/** [key, weight] in pick order, as `wpick` takes them. */
export type Candidates = [key: string, weight: number][]

/** In these groups a key that the map lacks is off, in the others it is on. */
const LISTED_ONLY = new Set<Group>(['layout', 'enter', 'exit', 'decor'])

type Pool = [key: string, entry: Groups[Group]][]
const pools = new WeakMap<Record<string, boolean>, Pool>()

/** A group's entries that are on, gathered once per plan: thousands of picks walk them. */
const poolOf = (group: Group, switches: Record<string, boolean>): Pool => {
  let pool = pools.get(switches)
  if (!pool) {
    const unlisted = !LISTED_ONLY.has(group)
    pool = order(group).flatMap((key) => {
      const entry = entryOf(group, key)
      return entry && (switches[key] ?? unlisted) ? [[key, entry]] : []
    })
    pools.set(switches, pool)
  }
  return pool
}

/** The entries a pick may draw, weighed; `weigh` leaves out what does not qualify by returning null. */
export const candidates = <G extends Group>(
  group: G,
  enabled: Enabled,
  weigh: (key: string, entry: Groups[G]) => number | null,
): Candidates => {
  const list: Candidates = []
  for (const [key, entry] of poolOf(group, enabled[group])) {
    const weight = weigh(key, entry as Groups[G])
    if (weight !== null) list.push([key, weight])
  }
  return list
}

/** One draw, or none and the stand-in when there is nothing to choose from. */
export const draw = <T extends string | null>(rng: Rng, from: Candidates, otherwise: T): string | T =>
  from.length ? rng.wpick(from) : otherwise

/** The style's weight for an entry, in place of the entry's own. */
export const baseWeight = ({ bias }: StylePack, group: Group, key: string, { w }: RegistryEntry): number =>
  bias[group]?.[key] ?? w ?? 1

/** What the last six cuts used weighs less: a fifth for each of the last two, 0.6 for each one before. */
export const novelty = (
  history: readonly Picked[],
  group: Exclude<keyof Picked, 'decor'>,
): ((key: string) => number) => {
  const factors = new Map<string | null, number>()
  for (let age = 1; age <= Math.min(6, history.length); age++) {
    const used = history[history.length - age][group]
    factors.set(used, (factors.get(used) ?? 1) * (age <= 2 ? 0.2 : 0.6))
  }
  return (key) => factors.get(key) ?? 1
}
