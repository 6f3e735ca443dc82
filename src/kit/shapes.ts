/** Points of curves and shapes, for whoever fills, strokes or writes them on. Angles in degrees. */
import type { Point } from '../contract'
import { DEG, lerp, TAU } from '../core'
import { clipHalf, type Polygon } from '../glyphs'
import type { Segment } from './brush'

export { part } from '../core/polyline'

/** A regular hexagon is so many of its sides wide; a triangle is half as many high. */
export const ROOT3 = Math.sqrt(3)

/** A direction across the frame; the longer side of it is 1. */
export type Direction = [x: number, y: number]

const spread = <R>(steps: number, at: (f: number) => R): R[] =>
  Array.from({ length: steps + 1 }, (_, i) => at(i / steps))

/** The ellipse turned by `rot`, from a0 to a1. */
export const ellipsePts = (
  x: number,
  y: number,
  rx: number,
  ry: number,
  rot: number,
  a0: number,
  a1: number,
  steps = 48,
): Point[] => {
  const [cos, sin] = [Math.cos(rot * DEG), Math.sin(rot * DEG)]
  return spread(steps, (f) => {
    const angle = lerp(a0, a1, f) * DEG
    const [dx, dy] = [rx * Math.cos(angle), ry * Math.sin(angle)]
    return [x + dx * cos - dy * sin, y + dx * sin + dy * cos]
  })
}

/** From a0 to a1. Few steps make it a polygon: 6 over a whole turn a hexagon. */
export const arcPts = (x: number, y: number, r: number, a0: number, a1: number, steps = 48): Point[] =>
  ellipsePts(x, y, r, r, 0, a0, a1, steps)

export const bezierPts = (p0: Point, p1: Point, p2: Point, p3: Point, steps = 20): Point[] =>
  spread(steps, (t) => {
    const u = 1 - t
    const at = (k: 0 | 1) => u ** 3 * p0[k] + 3 * u * u * t * p1[k] + 3 * u * t * t * p2[k] + t ** 3 * p3[k]
    return [at(0), at(1)]
  })

/** The corners, clockwise from the top left. */
export const rectPts = (x: number, y: number, w: number, h: number): Point[] => [
  [x, y],
  [x + w, y],
  [x + w, y + h],
  [x, y + h],
]

/** What of a shape lies in a box: nothing, or its corners. */
export const cutTo = (
  shape: readonly Point[],
  { x0, y0, x1, y1 }: { x0: number; y0: number; x1: number; y1: number },
): Point[] => {
  const beside = clipHalf(clipHalf(shape as Polygon, 1, 0, x0, 1), 1, 0, x1, -1)
  return clipHalf(clipHalf(beside, 0, 1, y0, 1), 0, 1, y1, -1)
}

/** A square about the origin, clockwise from the top left. `worn` moves point i of side k off its edge. */
export const wornSquare = (side: number, steps: number, worn: (k: number, i: number) => number): Point[] =>
  [0, 90, 180, 270].flatMap((turn, k) => {
    const edge = Array.from({ length: steps }, (_, i): Point => {
      return [(side * i) / steps - side / 2, worn(k, i) - side / 2]
    })
    return placedPts(edge, 0, 0, turn)
  })

/** A star whose first tip points at `rot`, and whose notches lie on the radius `inner`. */
export const starPts = (x: number, y: number, outer: number, inner: number, tips = 5, rot = -90): Point[] =>
  Array.from({ length: 2 * tips }, (_, i) => pointAt(x, y, rot + (180 * i) / tips, i % 2 ? inner : outer))

/** A heart whose tip stands `s` below its middle. */
export const heartPts = (x: number, y: number, s: number, n = 28): Point[] =>
  Array.from({ length: n }, (_, i) => {
    const t = (TAU * i) / n
    const up = 13 * Math.cos(t) - 5 * Math.cos(2 * t) - 2 * Math.cos(3 * t) - Math.cos(4 * t)
    return [x + (s * 16 * Math.sin(t) ** 3) / 17, y - (s * up) / 17]
  })

/** A triangle with its tip at (x, y), pointing at `angle`. */
export const tipPts = (x: number, y: number, angle: number, length: number, width: number): Point[] => {
  const [cos, sin] = [Math.cos(angle * DEG), Math.sin(angle * DEG)]
  const base = (side: number): Point => [
    x - length * cos - (side * width * sin) / 2,
    y - length * sin + (side * width * cos) / 2,
  ]
  return [[x, y], base(1), base(-1)]
}

/** The point that lies `distance` from (x, y) in a direction. */
export const pointAt = (x: number, y: number, angle: number, distance: number): Point => [
  x + distance * Math.cos(angle * DEG),
  y + distance * Math.sin(angle * DEG),
]

/** A stroke away from (x, y), between two distances: a tick of a dial, a spark. */
export const ray = (x: number, y: number, angle: number, from: number, to: number): Segment => {
  const [cos, sin] = pointAt(0, 0, angle, 1)
  return [x + from * cos, y + from * sin, x + to * cos, y + to * sin]
}

/** An upright cross, `r` to each side. */
export const cross = (x: number, y: number, r: number): Segment[] => [
  [x - r, y, x + r, y],
  [x, y - r, x, y + r],
]

/** The points turned about the origin, scaled and moved to (x, y). */
export const placedPts = (pts: readonly Point[], x: number, y: number, rot = 0, scale = 1): Point[] => {
  const [cos, sin] = [scale * Math.cos(rot * DEG), scale * Math.sin(rot * DEG)]
  return pts.map(([px, py]) => [x + px * cos - py * sin, y + px * sin + py * cos])
}
