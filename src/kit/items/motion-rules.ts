/** What holds for all the exits, or all the holds, of a pack: its index puts them through here. */
import type { DrawEnv, ExitEntry, HoldEntry, MotionEntry } from '../../contract'
import { clamp, h } from '../../core'

/** How far things move, by the project's motion: 1 as it comes, 0 for none, at most 1.6. */
export const motionK = ({ fx }: Pick<DrawEnv, 'fx'>): number => clamp(fx.motion / 0.7, 0, 1.6)

/**
 * Makes a pack's `sideOf`: one of two ways, -1 or 1, alike for all items of the cut. `salt` tells the packs
 * apart, `k` the choices of their recipes.
 */
export const sideChooser =
  (salt: number) =>
  ({ cut }: Pick<DrawEnv, 'cut'>, k: number): number =>
    h(cut.seed, k, salt) & 1 ? 1 : -1

const applied = <E extends MotionEntry>(
  entries: Record<string, E>,
  wrap: (apply: E['apply']) => E['apply'],
): Record<string, E> =>
  Object.fromEntries(
    Object.entries(entries).map(([key, entry]) => [key, { ...entry, apply: wrap(entry.apply) }]),
  )

/** Nothing is left at the end of an exit. */
export const leavingNothing = (exits: Record<string, ExitEntry>): Record<string, ExitEntry> =>
  applied(exits, (apply) => (env, it, p, times) => {
    if (p < 0.998) apply(env, it, p, times)
    else it.alpha = 0
  })

/** Holds get their amount times the project's motion, and are left out while that is next to nothing. */
export const byMotion = (holds: Record<string, HoldEntry>): Record<string, HoldEntry> =>
  applied(holds, (apply) => (env, it, amount, times) => {
    const k = amount * motionK(env)
    if (k >= 0.01) apply(env, it, k, times)
  })
