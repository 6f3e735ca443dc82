import type { BBox, DrawEnv, LayoutEntry } from '../contract'
import { clamp } from '../core'

/** 1, unless the last letter would stand for less than a quarter of the cut before the exit begins. */
const paceOf = (entry: LayoutEntry, env: DrawEnv): number => {
  const { dur, outDur } = env.cut
  const room = Math.max(0.75 * dur - outDur, 0.1 * dur) // a long exit leaves no such quarter
  const needed = entry.buildUp?.(env) ?? 0
  return room > 0 && needed > room ? needed / room : 1
}

/** Draws a layout on its own clock: the cut's, or as much faster as it takes for the lyric to be read. */
export const renderLayout = (entry: LayoutEntry, env: DrawEnv): BBox | null => {
  const pace = paceOf(entry, env)
  if (pace === 1) return entry.render(env) ?? null
  const lt = env.lt * pace
  const pIn = clamp(lt / Math.max(0.01, env.cut.inDur))
  return entry.render(env.derive({ lt, ltb: env.ltb * pace, pIn, pace })) ?? null
}
