/*
 * Measures how long a cut arrives and leaves. A length function in the registry replaces the
 * built-in formula, but a 'cut' entrance stays at 0.12 before scaling.
 */
import { clamp } from '../core'
import { entryOf } from '../registry'

/** Lengths of a cut's entrance and exit, with n glyphs; together at most 0.92 of the cut. */
export const durs = (
  enter: string,
  exit: string,
  dur: number,
  n: number,
): [inDur: number, outDur: number] => {
  const arriving = entryOf('enter', enter)
  let inDur = clamp(0.36 * dur, 0.12, 0.6)
  if (enter === 'type') inDur = clamp(0.055 * n + 0.1, 0.15, 0.65 * dur)
  if (enter === 'assemble') inDur = clamp(0.45 * dur, 0.22, 0.75)
  if (arriving?.inDur) inDur = arriving.inDur(dur, n)
  if (enter === 'cut') inDur = 0.12

  const leaving = entryOf('exit', exit)
  let outDur = exit === 'cut' ? 0 : clamp(0.3 * dur, 0.14, 0.55)
  if (exit === 'explode' || exit === 'fall' || exit === 'drift') outDur = clamp(0.38 * dur, 0.25, 0.7)
  if (leaving?.outDur) outDur = leaving.outDur(dur, n)

  const sum = inDur + outDur
  // Shrinks both in proportion: at dur 0.2 the lower limits 0.12 and 0.14 sum to 0.26, above
  // 0.184, and become about 0.085 and 0.099.
  const scale = sum > 0.92 * dur ? (0.92 * dur) / sum : 1
  return [inDur * scale, outDur * scale]
}
