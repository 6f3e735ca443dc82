/**
 * What camera moves go by. Each pass asks for its own moment, so that the colour ghosts trail along the same
 * path.
 */
import type { DrawEnv } from '../../contract'
import { clamp } from '../../core'

/** How far a camera moves, by the project's motion: 0 for none, 1.25 for all. */
export const KM = ({ fx }: Pick<DrawEnv, 'fx'>): number => clamp(1.25 * fx.motion, 0, 1.25)

/** The cut's progress, from 0 to 1; one of an instant does not get there. */
export const cuOf = ({ lt, cut }: Pick<DrawEnv, 'lt' | 'cut'>): number => clamp(lt / Math.max(0.3, cut.dur))
