/*
 * Chooses a cut's accents and treatment and a line's background by weighted draws. Treatment and
 * background first roll whether there is one at all and otherwise give 'none'; accents first draw
 * their number. The histories passed in lower the weight of what was used lately.
 */
import type { DecorParams, FxSettings, LayoutEntry, Rng, StylePack } from '../contract'
import { entryOf } from '../registry'
import { candidates, type Enabled, novelty, type Picked, pickWeighted } from './candidates'
import { decorParams } from './decor-params'

/** Up to three accents, each once, in drawing order. */
export const pickDecor = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  { decor }: Pick<FxSettings, 'decor'>,
  layout: string,
  history: readonly Picked[] = [],
): DecorParams[] => {
  // With `decor` 0.5 the product runs from 0.63 to 1.61, so one or two accents; with 1, one to
  // three; with 0, none.
  const count = Math.round(decor * 2.8 * rng.range(0.45, 1.15)) // drawn also when nothing can be chosen
  const recent = history.slice(-2).flatMap((cut) => cut.decor)
  const busy = entryOf('layout', layout)?.busy
  let left = candidates('decor', enabled, null, (key, { layer, subtle, w }) => {
    if (busy && layer === 'back' && !subtle) return null
    // The style's weight wins even when it is 0. An unlisted entry with `w` 1 gets 0.5, and 0.175
    // if one of the last two cuts had it.
    const weight = st.decor[key] ?? (w === undefined ? 0.35 : w / 2)
    return recent.includes(key) ? weight * 0.35 : weight
  })

  const chosen: DecorParams[] = []
  while (chosen.length < count && left.length) {
    const key = rng.wpick(left)
    left = left.filter(([other]) => other !== key)
    chosen.push(decorParams(rng, key))
  }
  return chosen
}

export const pickTreat = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  { decor = 0.5 }: Partial<FxSettings>,
  layout: Pick<LayoutEntry, 'treat'> | undefined,
  emph: boolean,
  history: readonly Picked[],
): string => {
  // Returns before the roll, so such a layout takes no draw from `rng` here.
  if (layout?.treat === false) return 'none'
  if (!rng.chance(0.18 + 0.42 * decor + (emph ? 0.15 : 0))) return 'none'
  const fresh = novelty(history, 'treat')
  const treatments = candidates('treat', enabled, st, (key, treat, base) => {
    if (key === 'none' || (layout?.treat === 'safe' && !treat.safe)) return null
    return base * fresh(key)
  })
  return pickWeighted(rng, treatments, 'none')
}

/** `history` holds the backgrounds of the lines so far. */
export const pickBg = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  { decor = 0.5, bgSwitch = 0.35 }: Partial<FxSettings>,
  history: readonly string[],
): string => {
  // The defaults give 0.2 + 0.175 + 0.07, a chance of 0.445.
  if (!rng.chance(0.2 + 0.35 * decor + 0.2 * bgSwitch)) return 'none'
  const recent = history.slice(-3)
  const backgrounds = candidates('bg', enabled, st, (key, _bg, base) => {
    if (key === 'none') return null
    return base * (recent.includes(key) ? 0.25 : 1)
  })
  return pickWeighted(rng, backgrounds, 'none')
}
