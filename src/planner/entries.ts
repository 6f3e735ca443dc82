import { decorParams } from '../choices'
import type { DecorParams, Group, LayoutPlanInput, Params, Rng, StylePack } from '../contract'
import { entryOf } from '../registry'

/** The key, if an entry stands behind it: choices made by hand may name recipes that are gone. */
export const registered = (group: Group, key: string | null | undefined): string | undefined =>
  key && entryOf(group, key) ? key : undefined

/** What a recipe draws for a cut; an empty record for one that plans nothing. */
export const paramsOf = (
  group: 'treat' | 'bg' | 'cam' | 'trans',
  key: string,
  rng: Rng,
  style: StylePack,
): Params => entryOf(group, key)?.plan?.(rng, style) ?? {}

export const layoutParams = (key: string, rng: Rng, input: LayoutPlanInput, style: StylePack): Params =>
  entryOf('layout', key)?.plan(rng, input, style) ?? {}

/** The accents that someone chose for a line. */
export const decorByHand = (keys: string[], rng: Rng): DecorParams[] =>
  keys.filter((key) => registered('decor', key)).map((key) => decorParams(rng, key))
