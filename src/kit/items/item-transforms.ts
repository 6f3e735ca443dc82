/** Changes of a whole item that leave a point of it where it was: mostly its middle. */
import type { LyricItem } from '../../contract'
import { resizeText, stretch } from '../../motion'
import { resetLayout } from '../../text'
import { lBox, turned } from './item-space'

/** Moves the item along its own axes. */
export const moveLocal = (it: Pick<LyricItem, 'x' | 'y' | 'rot'>, dx: number, dy: number): void => {
  const [x, y] = turned(dx, dy, it.rot)
  it.x += x
  it.y += y
}

/** Turns the item about a point of it; or whatever else has a place and a turn. */
export const rotateAbout = (
  it: Pick<LyricItem, 'x' | 'y' | 'rot'>,
  deg: number,
  x: number,
  y: number,
): void => {
  moveLocal(it, x, y)
  it.rot += deg
  moveLocal(it, -x, -y)
}

/** Draws the text out, about a point of the item. Letters grow with their spaces; the em stays. */
export const scaleAbout = (
  it: LyricItem,
  kx: number,
  ky: number,
  { cx: x, cy: y }: { cx: number; cy: number } = lBox(it),
): void => {
  moveLocal(it, x * (1 - kx), y * (1 - ky))
  stretch(it, kx, ky)
}

/** Sets the text larger or smaller, about its middle. */
export const sizeAbout = (it: LyricItem, k: number): void => {
  if (k === 1) return
  const { cx, cy } = lBox(it)
  moveLocal(it, cx * (1 - k), cy * (1 - k))
  resizeText(it, k)
}

/** Sets the letters `track` em apart, about the text's middle. */
export const setTrack = (it: LyricItem, track: number): void => {
  const before = lBox(it)
  it.track = track
  resetLayout(it)
  const after = lBox(it)
  moveLocal(it, before.cx - after.cx, before.cy - after.cy)
}
