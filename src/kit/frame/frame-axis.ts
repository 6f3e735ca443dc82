import type { Point } from '../../contract'

/** The frame as it is for what runs along one of its sides, whichever that is. */
export interface FrameAxis {
  /** The side it runs along, and the other one. */
  length: number
  breadth: number
  point(along: number, across: number): Point
  rect(along: number, across: number, length: number, breadth: number): [number, number, number, number]
}

/** Along x or down y; backwards, 0 lies at the far side. */
export const frameAxis = (
  { cw, ch }: { cw: number; ch: number },
  axis: 'x' | 'y',
  backwards = false,
): FrameAxis => {
  const [length, breadth] = axis === 'x' ? [cw, ch] : [ch, cw]
  return {
    length,
    breadth,
    point(along, across) {
      const at = backwards ? length - along : along
      return axis === 'x' ? [at, across] : [across, at]
    },
    rect(along, across, l, b) {
      const at = backwards ? length - along - l : along
      return axis === 'x' ? [at, across, l, b] : [across, at, b, l]
    },
  }
}
