import type { Group, Groups, Rng, StylePack } from '../contract'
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
type Candidates = [key: string, weight: number][]

/** In these groups a key that the map lacks is off, in the others it is on. */
const LISTED_ONLY = new Set<Group>(['layout', 'enter', 'exit', 'decor'])

interface Candidate<G extends Group> {
  entry: Groups[G]
  /** The style's weight for it, in place of its own. */
  base: number
  /** Kept for every pick: a song makes a thousand, each of a hundred candidates and more. */
  weighed: Candidates[number]
}
interface Pool {
  st: StylePack | null
  candidates: Candidate<Group>[]
}
const pools = new WeakMap<Record<string, boolean>, Pool>()

/** A group's entries that are on, gathered once per plan. */
const switchedOn = (group: Group, switches: Record<string, boolean>, st: StylePack | null): Pool => {
  const kept = pools.get(switches)
  if (kept?.st === st) return kept
  const unlisted = !LISTED_ONLY.has(group)
  const bias = st?.bias[group] ?? {}
  const candidates = order(group).flatMap((key): Candidate<Group>[] => {
    const entry = entryOf(group, key)
    if (!entry || !(switches[key] ?? unlisted)) return []
    return [{ entry, base: bias[key] ?? entry.w ?? 1, weighed: [key, 0] }]
  })
  const pool = { st, candidates }
  pools.set(switches, pool)
  return pool
}

/**
 * The entries a pick may draw, weighed; `weigh` leaves out what does not qualify by returning null. The list
 * holds until the group is asked again.
 */
export const candidates = <G extends Group>(
  group: G,
  enabled: Enabled,
  st: StylePack | null,
  weigh: (key: string, entry: Groups[G], base: number) => number | null,
): Candidates => {
  const list: Candidates = []
  for (const { entry, base, weighed } of switchedOn(group, enabled[group], st).candidates) {
    const weight = weigh(weighed[0], entry as Groups[G], base)
    if (weight === null) continue
    weighed[1] = weight
    list.push(weighed)
  }
  return list
}

/** One draw, or none and the stand-in when there is nothing to choose from. */
export const pickWeighted = <T extends string | null>(
  rng: Rng,
  from: Candidates,
  otherwise: T,
): string | T => (from.length ? rng.wpick(from) : otherwise)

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
