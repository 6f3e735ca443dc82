import type { TextItem } from '../contract'
import { widthOf } from './layouts/texts'

/** x brought into 0..span by whole spans. */
export const wrap = (x: number, span: number): number => ((x % span) + span) % span

/**
 * Where a thing is that leaves a side of the frame, `pad` beyond its end, and comes back in at its beginning.
 */
export const reentering = (x: number, side: number, pad: number): number =>
  wrap(x + pad, side + 2 * pad) - pad

/** How far a row that repeats `unit` moves until it looks the same again. */
export const periodOf = (unit: string, row: Omit<TextItem, 'text' | 'x' | 'y'>): number => {
  // Measured inside a row: a unit alone lacks the space to its neighbour, and may be typeset otherwise.
  const width = (repeats: number) => widthOf({ ...row, text: unit.repeat(repeats) })
  return width(4) - width(3)
}
