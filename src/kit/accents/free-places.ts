/** Where an accent finds room around the lyric. */
import type { DecorParams } from '../../contract'
import { clamp } from '../../core'
import type { AccentEnv } from './accents'
import { hitBB } from './lyric-box'

/** A rectangle that was found for an accent. */
export interface Place {
  x: number
  y: number
  /** Its middle. */
  cx: number
  cy: number
  /** Clear of the lyric; where nothing is, accents draw faintly: see `Brush.faintUnless`. */
  ok: boolean
  /** The side taken: 1 right or below, -1 left or above. */
  sx: number
  sy: number
}

type Room = Pick<AccentEnv, 'W' | 'H' | 'box' | 'margin'>
type Wish = Pick<DecorParams, 'right' | 'low' | 'corner' | 'v'>
type Heading = readonly [sx: number, sy: number]

/** The four sides, the wanted one first; then its neighbour across, or the one above or below it. */
const sides = ({ right, low }: Pick<Wish, 'right' | 'low'>, acrossFirst: boolean): Heading[] => {
  const sx = right ? 1 : -1
  const sy = low ? 1 : -1
  const across: Heading = [-sx, sy]
  const over: Heading = [sx, -sy]
  return [[sx, sy], ...(acrossFirst ? [across, over] : [over, across]), [-sx, -sy]]
}

const place = (x: number, y: number, w: number, h: number, ok: boolean, [sx, sy]: Heading): Place => {
  return { x, y, cx: x + w / 2, cy: y + h / 2, ok, sx, sy }
}

/**
 * A place of w x h in a corner of the frame: the first that is clear of the lyric by `pad`, or else the one
 * that covers least of it.
 */
export const cornerSpot = (
  { W, H, box, margin }: Room,
  w: number,
  h: number,
  wish: Pick<Wish, 'right' | 'low'>,
  margins = 1,
  pad = 8,
): Place => {
  const m = margins * margin
  const corners = sides(wish, true).map((side) => {
    const x = side[0] > 0 ? W - m - w : m
    const y = side[1] > 0 ? H - m - h : m
    return place(x, y, w, h, !hitBB(x, y, x + w, y + h, box, pad), side)
  })
  const covered = ({ x, y }: Place) =>
    Math.max(0, Math.min(x + w, box.x1) - Math.max(x, box.x0)) *
    Math.max(0, Math.min(y + h, box.y1) - Math.max(y, box.y0))
  return corners.find(({ ok }) => ok) ?? corners.reduce((a, b) => (covered(b) < covered(a) ? b : a))
}

/** A place of w x h right beside the lyric, `gap` from it; in a corner of the frame when there is none. */
export const nearBB = (env: Room, w: number, h: number, wish: Wish, gap: number): Place => {
  const { W, H, box } = env
  const m = 0.8 * env.margin
  for (const side of sides(wish, wish.corner)) {
    const [right, low] = [side[0] > 0, side[1] > 0]
    const flush = { x: right ? box.x1 - w : box.x0, y: low ? box.y1 - h : box.y0 }
    const outside = { x: right ? box.x1 + gap : box.x0 - gap - w, y: low ? box.y1 + gap : box.y0 - gap - h }
    const over = { x: flush.x, y: outside.y }
    const beside = { x: outside.x, y: flush.y }
    for (const at of wish.v % 2 ? [beside, over, outside] : [over, beside, outside]) {
      const x = clamp(at.x, m, Math.max(m, W - m - w))
      const y = clamp(at.y, m, Math.max(m, H - m - h))
      if (!hitBB(x, y, x + w, y + h, box, 0.4 * gap)) return place(x, y, w, h, true, side)
    }
  }
  return cornerSpot(env, w, h, wish)
}

/** In a corner of the frame or beside the lyric, as the accent's choices say. */
export const spot = (env: Room, w: number, h: number, wish: Wish, gap: number): Place =>
  wish.corner ? cornerSpot(env, w, h, wish) : nearBB(env, w, h, wish, gap)

/** A stretch of the frame that the lyric leaves free: above it, below, left or right. */
interface Band {
  x: number
  y: number
  w: number
  h: number
  side: 't' | 'b' | 'l' | 'r'
}

/** The free bands, `gap` from the lyric, the roomiest first. They overlap in the corners. */
export const freeRects = ({ W, H, box, margin }: Room, gap: number): Band[] => {
  const m = 0.8 * margin
  const [w, h] = [W - 2 * m, H - 2 * m]
  const [right, below] = [box.x1 + gap, box.y1 + gap]
  const bands: Band[] = [
    { side: 't', x: m, y: m, w, h: box.y0 - gap - m },
    { side: 'b', x: m, y: below, w, h: H - m - below },
    { side: 'l', x: m, y: m, w: box.x0 - gap - m, h },
    { side: 'r', x: right, y: m, w: W - m - right, h },
  ]
  const room = (band: Band) => Math.min(band.w, 1.5 * band.h)
  return bands.filter((band) => band.w > 30 && band.h > 30).sort((a, b) => room(b) - room(a))
}
