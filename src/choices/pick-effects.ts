import type { FxSettings, LayoutEntry, Rng, StylePack } from '../contract'
import { order } from '../registry'
import { candidates, type Enabled, novelty, type Picked, pickWeighted } from './candidates'

export const pickCam = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  { motion = 0.7 }: Partial<FxSettings>,
  layout: Pick<LayoutEntry, 'cam'> | undefined,
  emph: boolean,
  history: readonly Picked[],
): string => {
  const fresh = novelty(history, 'cam')
  const moves = candidates('cam', enabled, st, (key, cam, base) => {
    let w = base * fresh(key)
    if (cam.strong) w *= 0.25 + 0.9 * motion + (emph ? 0.6 : 0)
    if (layout?.cam === false && key !== 'push') w *= 0.05
    return w
  })
  return pickWeighted(rng, moves, 'push')
}

/** How this cut takes over from the last one; mostly it just does. */
export const pickTrans = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  { motion = 0.7 }: Partial<FxSettings>,
  emph: boolean,
  history: readonly Picked[],
): string | null => {
  if (!order('trans').length) return null
  if (!rng.chance(0.1 + 0.22 * motion + (emph ? 0.08 : 0))) return null
  const fresh = novelty(history, 'trans')
  const transitions = candidates('trans', enabled, st, (key, _trans, base) => base * fresh(key))
  return pickWeighted(rng, transitions, null)
}

/**
 * A screen effect for a cut's edge or its middle. The built-in ones are placed by rules of their own.
 * `history` holds the effects at edges so far.
 */
export const pickFx = (
  rng: Rng,
  st: StylePack,
  enabled: Enabled,
  { motion = 0.7, glitch = 0.55 }: Partial<FxSettings>,
  emph: boolean,
  history: readonly string[],
  kind: 'edge' | 'mid',
): string | null => {
  const atEdge = 0.12 + 0.38 * glitch + 0.12 * motion + (emph ? 0.15 : 0)
  if (!rng.chance(kind === 'edge' ? atEdge : 0.05 + 0.2 * glitch)) return null
  const recent = history.slice(-3)
  const effects = candidates('fx', enabled, st, (key, fx, base) => {
    if (fx.builtin || (kind === 'edge' ? fx.edge === false : !fx.mid)) return null
    let w = base
    if (recent.includes(key)) w *= 0.2
    if (fx.glitchy) w *= 0.3 + 1.4 * glitch
    return w
  })
  return pickWeighted(rng, effects, null)
}
