/** Text that comes or goes in strips and squares. */
import type { LyricItem } from '../../contract'
import type { Extent } from './item-space'

/**
 * Cuts the item into n upright strips of the frame, each moved down by its own distance. Nothing of it shows
 * beside them: the area must hold all its ink.
 */
export const cutUp = (
  it: LyricItem,
  { x0, w }: Pick<Extent, 'x0' | 'w'>,
  n: number,
  down: (k: number) => number,
  overlap = 0.6, // pixels
): void => {
  const width = w / n
  // Each lies a little under the next, so that no seam shows.
  it.vbands = Array.from({ length: n }, (_, k) => [x0 + k * width, x0 + (k + 1) * width + overlap, down(k)])
}

/** The same with level strips, each moved to the side. What stands out above and below them stays. */
export const cutAcross = (
  it: LyricItem,
  { y0, h }: Pick<Extent, 'y0' | 'h'>,
  n: number,
  aside: (k: number) => number,
  overlap = 0.5,
): void => {
  const height = h / n
  it.bands = Array.from({ length: n }, (_, k) => [y0 + k * height, y0 + (k + 1) * height + overlap, aside(k)])
}

/** How many squares of about `cell` cover an area. They grow by `step` while there are more than `most`. */
export const squares = (w: number, h: number, cell: number, most: number, step = 1.25) => {
  let size = cell
  while ((w / size) * (h / size) > most) size *= step
  return { cell: size, nx: Math.ceil(w / size), ny: Math.ceil(h / size) }
}
