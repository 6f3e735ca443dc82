import type { TextItem } from '../contract'
import { E, lerp } from '../core'
import { itemBox } from '../text'

/**
 * An edge behind a bar that crosses the item, from a little before it to a little past it. What it has
 * passed shows when the text arrives, what lies ahead when it leaves.
 */
export const wipeText = (it: TextItem, p: number, leftward: boolean, leaving: boolean) => {
  const { x0, x1, h } = itemBox(it)
  const margin = 0.2 * it.size
  const from = leftward ? x1 + margin : x0 - margin
  const to = leftward ? x0 - margin : x1 + margin
  const edge = lerp(from, to, E.inOutExpo(p))
  const leftShows = leftward === leaving
  it.clip = leftShows ? [Math.min(from, to) - 4000, edge] : [edge, Math.max(from, to) + 4000]
  it.wipeBar = p < 1 ? { x: edge, h: h * 1.3 + margin } : null
}
