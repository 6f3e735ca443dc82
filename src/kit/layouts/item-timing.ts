/** When the items of a layout that brings them one by one come, and what becomes of what they stand on. */
import type { DrawEnv } from '../../contract'

/** The `mi` of an item whose entrance begins `t` seconds into the cut. */
export const miAt = ({ cut }: Pick<DrawEnv, 'cut'>, t: number): number =>
  Math.max(0, t) / Math.max(0.005, cut.stagger || 0.04)

/** When an item with this `mi` has arrived, in seconds: the `buildUp` of a layout whose last item it is. */
export const arrivalOf = ({ cut }: Pick<DrawEnv, 'cut'>, mi: number): number => mi * cut.stagger + cut.inDur

/** When text stands that sets out at `from`: after its way of `way` seconds, and after its entrance. */
export const standsAt = ({ cut }: Pick<DrawEnv, 'cut'>, from: number, way = 0): number =>
  from + Math.max(way, cut.inDur)

const IN_PLACE = new Set(['still', 'jitter', 'breathe', 'glitchtick'])

/** The `noHold` of text on a plate, a key or a cell: no hold may carry it off there. */
export const plateHold = ({ cut }: Pick<DrawEnv, 'cut'>): boolean => !IN_PLACE.has(cut.hold)

/**
 * Whether plates show in the colour-ghost passes: only as they fly in, for their ghosts must not outlive
 * them.
 */
export const gIn = ({ lt, pOut }: Pick<DrawEnv, 'lt' | 'pOut'>): boolean => lt < 0.6 && pOut <= 0
