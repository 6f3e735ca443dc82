import type { Point } from '../../contract'

/**
 * Which edges of a cell a level crosses, in pairs, by the corners that lie above it: 8 for top left, 4 top
 * right, 2 bottom right, 1 bottom left. The edges are 0 top, 1 right, 2 bottom, 3 left.
 */
const MS = ' 32 21 31 01 0132 02 30 30 02 3021 01 31 21 32 '.split(' ').map((edges) => [...edges].map(Number))

/**
 * The lines along which a field of heights, `nx` in a row, passes a level, in cells of the field. One that
 * closes ends where it began.
 */
export const contours = (heights: Float32Array, nx: number, level: number): Point[][] => {
  // An edge is known by the point above or left of it: twice its index, and one more when it leads down.
  const joined = new Map<number, number[]>()
  const join = (edge: number, next: number) => {
    const others = joined.get(edge)
    if (others) others.push(next)
    else joined.set(edge, [next])
  }
  for (let at = 0; at < heights.length - nx; at++) {
    if (at % nx === nx - 1) continue
    const corners =
      (heights[at] > level ? 8 : 0) +
      (heights[at + 1] > level ? 4 : 0) +
      (heights[at + nx + 1] > level ? 2 : 0) +
      (heights[at + nx] > level ? 1 : 0)
    if (corners === 0 || corners === 15) continue
    const edges = [2 * at, 2 * at + 3, 2 * (at + nx), 2 * at + 1]
    const crossed = MS[corners]
    for (let i = 0; i < crossed.length; i += 2) {
      join(edges[crossed[i]], edges[crossed[i + 1]])
      join(edges[crossed[i + 1]], edges[crossed[i]])
    }
  }

  const crossing = (edge: number): Point => {
    const at = edge >> 1
    const x = at % nx
    const y = Math.floor(at / nx)
    const next = heights[at + (edge & 1 ? nx : 1)]
    const part = (level - heights[at]) / (next - heights[at])
    return edge & 1 ? [x, y + part] : [x + part, y]
  }
  const follow = (from: number): Point[] => {
    const line = [crossing(from)]
    for (let edge = from; ; ) {
      const next = joined.get(edge)!.pop()
      if (next === undefined) return line
      const back = joined.get(next)!
      back.splice(back.indexOf(edge), 1)
      line.push(crossing(next))
      edge = next
    }
  }
  const lines: Point[][] = []
  // First those that begin at the border; what is left then closes.
  for (const [edge, others] of joined) if (others.length === 1) lines.push(follow(edge))
  for (const [edge, others] of joined) if (others.length) lines.push(follow(edge))
  return lines
}
