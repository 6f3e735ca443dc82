import type { DecorParams, Point, Scheme } from '../../contract'
import { clamp, lum } from '../../core'
import {
  type AccentEnv,
  accentsOf,
  type FrameAxis,
  frameAxis,
  lyricBoxes,
  type Place,
  part,
  spot,
} from '../../kit'

/**
 * The way to write an accent of this pack. It stays where it is while the lyric leaves, and an accent colour
 * that hardly shows on the ground gives way to the lyric's.
 */
export const motif = accentsOf({ boxOf: lyricBoxes(true), contrast: 1.5 })

/** The colour of letters on a `plate`: black on one lighter than `light`, else that of the ground. */
export const inkOn = (plate: string, sc: Scheme, light = 0.55): string =>
  lum(plate) > light ? '#000000' : sc.bg

/** A place of w x h in the middle under the lyric, or over it for `low`; else wherever there is one. */
export const bandSpot = (
  env: AccentEnv,
  w: number,
  h: number,
  P: DecorParams,
  gap: number,
): Pick<Place, 'x' | 'y' | 'cx' | 'cy' | 'ok'> => {
  const { W, H, box } = env
  const m = 0.8 * env.margin
  const [over, under] = [box.y0 - gap - h, box.y1 + gap]
  const y = (P.low ? [over, under] : [under, over]).find((top) => top >= m && top + h <= H - m)
  if (y === undefined) return spot(env, w, h, P, gap)
  const x = clamp(box.mx - w / 2, m, W - m - w)
  return { x, y, cx: x + w / 2, cy: y + h / 2, ok: true }
}

export type Side = 'l' | 'r' | 't' | 'b'

/**
 * The frame seen from one of its edges: how far in a point lies from it comes first, then its place along it.
 */
export const fromEdge = ({ W, H }: Pick<AccentEnv, 'W' | 'H'>, side: Side): FrameAxis =>
  frameAxis({ cw: W, ch: H }, side === 'l' || side === 'r' ? 'x' : 'y', side === 'r' || side === 'b')

/** What has been drawn of a line that grows from its middle to both ends. */
export const fromMiddle = (pts: readonly Point[], e: number): Point[] => part(pts, 0.5 - e / 2, 0.5 + e / 2)
