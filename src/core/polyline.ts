import { clamp, lerp } from './math'

/** The contract's `Point`: core imports nothing. */
type Point = readonly [x: number, y: number]

/** What lies between two fractions of a polyline's length; nothing unless e1 is the larger. */
export const part = (pts: readonly Point[], e0: number, e1: number): Point[] => {
  const ends = [0]
  for (let i = 1; i < pts.length; i++) {
    ends.push(ends[i - 1] + Math.hypot(pts[i][0] - pts[i - 1][0], pts[i][1] - pts[i - 1][1]))
  }
  const length = ends[ends.length - 1]
  const [from, to] = [clamp(e0) * length, clamp(e1) * length]
  if (!(to > from)) return []
  const at = (distance: number): Point => {
    const next = ends.findIndex((end, k) => k > 0 && end >= distance)
    const i = next < 0 ? ends.length - 1 : next
    const f = clamp((distance - ends[i - 1]) / Math.max(1e-6, ends[i] - ends[i - 1]))
    return [lerp(pts[i - 1][0], pts[i][0], f), lerp(pts[i - 1][1], pts[i][1], f)]
  }
  return [at(from), ...pts.filter((_, i) => ends[i] > from && ends[i] < to), at(to)]
}
