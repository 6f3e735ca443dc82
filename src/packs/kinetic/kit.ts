import { clamp } from '../../core'

/** A push that swings out: 1 until it starts, then back and forth and less and less. `time` since then, in seconds. */
export const spring = (time: number, decay = 7, pace = 18): number =>
  time > 0 ? Math.exp(-decay * time) * Math.cos(pace * time) : 1

/** 0 at both ends of a move and 1 in its middle. */
export const bellK = (progress: number): number => Math.sin(Math.PI * clamp(progress))
