/** Ink that hangs together: its outermost pixels, and how many solid ones it has. */
interface Blot {
  x0: number
  y0: number
  x1: number
  y1: number
  area: number
}

/** A square raster: each pixel's alpha, row by row. The outermost pixels must be empty. */
export interface Raster {
  alpha: Uint8Array
  side: number
}

const SOLID = 60 // the alpha from which on ink connects

const widen = (blot: Blot, x0: number, y0: number, x1: number, y1: number) => {
  blot.x0 = Math.min(blot.x0, x0)
  blot.y0 = Math.min(blot.y0, y0)
  blot.x1 = Math.max(blot.x1, x1)
  blot.y1 = Math.max(blot.y1, y1)
}

/** Floods solid ink with the numbers 1, 2, ... in the order in which its rows are met. */
const numberBlots = ({ alpha, side }: Raster, labels: Int32Array, stack: Int32Array): Blot[] => {
  const blots: Blot[] = []
  let height = 0
  const reach = (at: number) => {
    if (labels[at] || alpha[at] < SOLID) return
    labels[at] = blots.length
    stack[height++] = at
  }
  for (let start = 0; start < alpha.length; start++) {
    if (labels[start] || alpha[start] < SOLID) continue
    const blot = { x0: side, y0: side, x1: 0, y1: 0, area: 0 }
    blots.push(blot)
    reach(start)
    while (height) {
      const at = stack[--height]
      const x = at % side
      const y = (at - x) / side
      blot.area++
      widen(blot, x, y, x, y)
      for (let row = at - side; row <= at + side; row += side) {
        reach(row - 1)
        reach(row)
        reach(row + 1)
      }
    }
  }
  return blots
}

/** Gives soft pixels to the ink beside them, one pixel deep. */
const takeEdge = ({ alpha, side }: Raster, labels: Int32Array, stack: Int32Array, blots: Blot[]) => {
  let count = 0
  for (let at = 0; at < alpha.length; at++) {
    if (!alpha[at] || labels[at]) continue
    // A negative number was given in this same pass and does not spread yet.
    let label = labels[at - 1]
    if (label <= 0) label = labels[at + 1]
    if (label <= 0) label = labels[at - side]
    if (label <= 0) label = labels[at + side]
    if (label <= 0) continue
    labels[at] = -label
    stack[count++] = at
    const x = at % side
    const y = (at - x) / side
    widen(blots[label - 1], x, y, x, y)
  }
  while (count) labels[stack[--count]] *= -1
}

const distance = (x: number, y: number, { x0, y0, x1, y1 }: Blot) =>
  Math.max(x0 - x, 0, x - x1) ** 2 + Math.max(y0 - y, 0, y - y1) ** 2

/** For every blot the one it belongs to: itself, or for a speck the nearest that is none. */
const joinSpecks = (blots: Blot[], leastArea: number): Blot[] => {
  const large = blots.filter((blot) => blot.area >= leastArea)
  return blots.map((speck) => {
    if (speck.area >= leastArea || !large.length) return speck
    const x = (speck.x0 + speck.x1) / 2
    const y = (speck.y0 + speck.y1) / 2
    const home = large.reduce((best, blot) => (distance(x, y, blot) < distance(x, y, best) ? blot : best))
    widen(home, speck.x0, speck.y0, speck.x1, speck.y1)
    return home
  })
}

/**
 * Finds the parts of a raster that hang together, with their soft edges. Parts of fewer than `leastArea`
 * pixels join the nearest larger one. `owner(at)` tells whose a pixel is.
 */
export const connectedInk = (raster: Raster, leastArea: number) => {
  const labels = new Int32Array(raster.alpha.length)
  const stack = new Int32Array(raster.alpha.length)
  const blots = numberBlots(raster, labels, stack)
  takeEdge(raster, labels, stack, blots)
  takeEdge(raster, labels, stack, blots)
  const owners = joinSpecks(blots, leastArea)
  return {
    parts: blots.filter((blot, i) => owners[i] === blot),
    owner: (at: number): Blot | undefined => owners[labels[at] - 1],
  }
}
