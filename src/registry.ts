/*
 * Keeps the drawing entries of ten groups, one table and one pick order to each group.
 * Registration writes an entry into its group's table and, unless the entry is marked special,
 * appends its key to the order, so special entries can be looked up by key but never come up in a
 * walk of the order. The tables and orders are shared, mutable module state, filled in place, so
 * the sequence of registrations decides the sequence of picks.
 */
import type { Group, Groups, MoodTag } from './contract'

type Table<G extends Group> = Record<string, Groups[G]>

export const LAYOUTS: Table<'layout'> = {}
export const ENTER: Table<'enter'> = {}
export const HOLD: Table<'hold'> = {}
export const EXIT: Table<'exit'> = {}
export const DECOR: Table<'decor'> = {}
export const TREAT: Table<'treat'> = {}
export const BG: Table<'bg'> = {}
export const CAMERA: Table<'cam'> = {}
export const FXE: Table<'fx'> = {}
export const TRANS: Table<'trans'> = {}

/** The keys that random picks walk, in this order: the order is part of every plan. */
export const LAYOUT_ORDER: string[] = []
export const ENTER_ORDER: string[] = []
export const HOLD_ORDER: string[] = []
export const EXIT_ORDER: string[] = []
export const DECOR_ORDER: string[] = []
export const TREAT_ORDER: string[] = []
export const BG_ORDER: string[] = []
export const CAMERA_ORDER: string[] = []
export const FXE_ORDER: string[] = []
export const TRANS_ORDER: string[] = []

/**
 * Holds the very objects exported above, not copies, so a registration through here shows in both.
 */
const GROUPS: { [G in Group]: { table: Table<G>; order: string[] } } = {
  layout: { table: LAYOUTS, order: LAYOUT_ORDER },
  enter: { table: ENTER, order: ENTER_ORDER },
  hold: { table: HOLD, order: HOLD_ORDER },
  exit: { table: EXIT, order: EXIT_ORDER },
  decor: { table: DECOR, order: DECOR_ORDER },
  treat: { table: TREAT, order: TREAT_ORDER },
  bg: { table: BG, order: BG_ORDER },
  cam: { table: CAMERA, order: CAMERA_ORDER },
  fx: { table: FXE, order: FXE_ORDER },
  trans: { table: TRANS, order: TRANS_ORDER },
}

export const GROUP_KEYS = Object.keys(GROUPS) as Group[]

const groupOf = <G extends Group>(group: G) => {
  // An own-property test, so that an inherited name such as "toString" throws too.
  if (!Object.hasOwn(GROUPS, group)) throw new Error(`unknown group ${group}`)
  return GROUPS[group]
}

export const registry = <G extends Group>(group: G): Table<G> => groupOf(group).table
/**
 * Hands out the live array: sorting or editing the result would change later picks.
 */
export const order = (group: Group): string[] => groupOf(group).order

/** The entry under a key that may come from anywhere: "constructor" is no recipe. */
export const entryOf = <G extends Group>(group: G, key: string | null | undefined): Groups[G] | undefined => {
  const { table } = GROUPS[group]
  return key && Object.hasOwn(table, key) ? (table[key] as Groups[G]) : undefined
}

/** Puts the engine's own entries in place; these carry no pack. */
export const registerCore = <G extends Group>(group: G, entries: Table<G>) => {
  const { table, order: keys } = groupOf(group)
  for (const [key, entry] of Object.entries(entries) as [string, Groups[G]][]) {
    table[key] = entry
    // Nothing here looks for a key already listed, so a key passed twice would stand twice in the
    // order.
    if (!entry.special) keys.push(key)
  }
}

export const register = <G extends Group>(
  group: G,
  key: string,
  def: Groups[G],
  pack?: string,
): Groups[G] => {
  const { table, order: keys } = groupOf(group)
  if (!def?.name) throw new Error(`${group}.${key}: name is required`)
  const held = entryOf(group, key)
  // A pack may register its own key again without a warning.
  if (held && held.pack !== pack) console.warn(`TESSIK: ${group}.${key} is being replaced`)
  // Written onto the caller's object: the argument wins, then a pack the entry already names, then
  // 'core'.
  def.pack = pack ?? def.pack ?? 'core'
  table[key] = def
  // A replaced entry keeps its old place in the order.
  if (!def.special && !keys.includes(key)) keys.push(key)
  return def
}

export const registerAll = <G extends Group>(group: G, defs: Table<G>, pack?: string) => {
  // A nameless entry throws here and leaves those before it registered.
  for (const [key, def] of Object.entries(defs) as [string, Groups[G]][]) register(group, key, def, pack)
}

/** Keys of a group's pick order whose entries carry the mood. */
export const taggedWith = (group: Group, mood: MoodTag): string[] =>
  order(group).filter((key) => entryOf(group, key)?.tags?.includes(mood))
