import type { Group, StylePack, Weights } from '../contract'

/**
 * What a style likes and avoids, written as a table: each group, then the keys it weighs. A key that is named
 * twice keeps its last weight, so that styles may share a table and differ from it.
 *
 *     layout  huge 1.8, tile 0.4
 *     decor   petals 1.6
 */
export const preferences = (table: string): Pick<StylePack, 'bias' | 'decor'> => {
  const groups: Partial<Record<Group, Weights>> = {}
  let weights: Weights = {}
  for (const [, word, weight] of table.matchAll(/([a-z]\w*) *([\d.]*)/gi)) {
    if (weight) weights[word] = Number(weight)
    else weights = groups[word as Group] ??= {}
  }
  const { layout = {}, enter = {}, exit = {}, decor = {}, ...others } = groups
  return { bias: { layout, enter, exit, ...others }, decor }
}
