import type { Group, Groups, StylePack } from '../contract'
import { registerAll } from '../registry'
import { addStyles } from '../styles'

export type Pack = { [G in Group]?: Record<string, Groups[G]> } & {
  /** The name its entries are registered under. */
  name: string
  styles?: Record<string, StylePack>
}

/**
 * Puts recipes into their pick order. `keys` names every one, and `modules` hold them, each under its key:
 *
 *     inOrder('riseMask dropMask iris', masks, openings)
 *
 * The order is part of every plan, so a recipe that is not listed, or listed and not there, is an error.
 */
export const inOrder = <E>(keys: string, ...modules: Record<string, E>[]): Record<string, E> => {
  const recipes = new Map(modules.flatMap((module) => Object.entries(module)))
  const ordered: Record<string, E> = {}
  for (const key of keys.match(/\w+/g) ?? []) {
    const recipe = recipes.get(key)
    if (!recipe) throw new Error(`${key} is listed, but nobody wrote it`)
    ordered[key] = recipe
    recipes.delete(key)
  }
  if (recipes.size) throw new Error(`not in the pick order: ${[...recipes.keys()].join(' ')}`)
  return ordered
}

export const registerPack = ({ name, styles = {}, ...groups }: Pack): void => {
  for (const [group, entries] of Object.entries(groups)) registerAll(group as Group, entries as never, name)
  addStyles(styles)
}
