import type { DrawEnv } from '../../contract'
import { clamp } from '../../core'

/** The frame, or the side band that the cut lives in: of a layout's environment or of its plan's input. */
type Frame = Pick<DrawEnv, 'W' | 'H'>

/** What sizes are fractions of where neither the width nor the height decides. */
export const shortSide = ({ W, H }: Frame): number => Math.min(W, H)

/** A tall frame; one that is nearly square still counts as wide. */
export const isPort = ({ W, H }: Frame): boolean => H > 1.08 * W

/** The size of small print about the lyric. */
export const smallSize = (frame: Frame): number => clamp(0.024 * shortSide(frame), 14, 34)
