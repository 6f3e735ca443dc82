import type { LyricItem } from '../contract'
import { resetLayout } from '../text/layout'

/** Sets the text larger or smaller, and its letters farther apart by `track` em. */
export const resizeText = (it: LyricItem, factor: number, track = 0) => {
  it.size *= factor
  it.track += track
  resetLayout(it)
}

/** Draws the text out along its line and across it. */
export const stretch = (it: LyricItem, sx: number, sy = 1) => {
  it.sx *= sx
  it.sy *= sy
  resetLayout(it)
}
