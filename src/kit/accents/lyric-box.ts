/** Where the lyric stands, and what is near it. */
import type { BBox, Cut, DrawEnv, Point } from '../../contract'
import { clamp } from '../../core'
import { centerBB } from '../../text'

/** Trap: (cx, cy) is the origin of the text; the middle of the box is (mx, my). */
export interface LyricBox extends BBox {
  w: number
  h: number
  mx: number
  my: number
}

/** The corners of a box, clockwise from the top left: 1 stands for right or below, -1 for left or above. */
export const CORNERS = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const

type Edges = Pick<BBox, 'x0' | 'y0' | 'x1' | 'y1'>

export const spanned = (box: BBox): LyricBox => {
  const { x0, y0, x1, y1 } = box
  return { ...box, w: x1 - x0, h: y1 - y0, mx: (x0 + x1) / 2, my: (y0 + y1) / 2 }
}

const isUsable = ({ x0, y0, x1, y1 }: Edges) => Number.isFinite(x0 + x1 + y0 + y1) && x1 > x0 && y1 > y0

/** The part of lo..hi that lies within a tenth of the frame's side from it; all of it when none does. */
const nearFrame = (lo: number, hi: number, side: number) => {
  const from = Math.max(lo, -0.1 * side)
  const to = Math.min(hi, 1.1 * side)
  return to > from ? [from, to] : [lo, hi]
}

/**
 * Tells the accents in front where the lyric is, and remembers it by cut for when the layout draws nothing.
 * They go along with a lyric that leaves; with `held` they stay where it stood when it began to.
 */
export const lyricBoxes = (held = false) => {
  const known = new WeakMap<Cut, LyricBox>()
  return (env: DrawEnv, given: BBox | null | undefined): LyricBox => {
    const last = known.get(env.cut)
    const usable = given && isUsable(given) ? given : null
    if (last && (!usable || (held && env.pOut > 0))) return last
    if (!usable) return spanned(centerBB(env, null))
    const [x0, x1] = nearFrame(usable.x0, usable.x1, env.W)
    const [y0, y1] = nearFrame(usable.y0, usable.y1, env.H)
    const box = spanned({ ...usable, x0, y0, x1, y1 })
    known.set(env.cut, box)
    return box
  }
}

/** Text set in columns. */
export const isVert = ({ w, h }: LyricBox): boolean => h > 1.25 * w

/** Whether a rectangle, given by its edges, comes as near to the box as `pad`. */
export const hitBB = (x0: number, y0: number, x1: number, y1: number, box: Edges, pad = 0): boolean =>
  x0 <= box.x1 + pad && x1 >= box.x0 - pad && y0 <= box.y1 + pad && y1 >= box.y0 - pad

/** 0 for a point less than `pad` from the box, 1 once it is `soft` farther. */
export const clearOf = (box: Edges, x: number, y: number, pad: number, soft: number): number => {
  const dx = Math.max(box.x0 - pad - x, 0, x - box.x1 - pad)
  const dy = Math.max(box.y0 - pad - y, 0, y - box.y1 - pad)
  return clamp(Math.hypot(dx, dy) / soft)
}

/** The point `f` (0 to 1) of the way round the box, `pad` outside it: clockwise from the top left. */
export const onRim = ({ x0, y0, x1, y1 }: Edges, pad: number, f: number): Point => {
  const [left, top, right, bottom] = [x0 - pad, y0 - pad, x1 + pad, y1 + pad]
  const [w, h] = [right - left, bottom - top]
  const d = 2 * (w + h) * f
  if (d < w) return [left + d, top]
  if (d < w + h) return [right, top + d - w]
  if (d < 2 * w + h) return [right - (d - w - h), bottom]
  return [left, bottom - (d - 2 * w - h)]
}

/**
 * The boxes of the lyric's glyphs, line by line, as they are read: columns from the right. None for a lyric
 * of several items, which has one box in all.
 */
export const glyphLines = (box: LyricBox): Edges[][] => {
  const vert = isVert(box)
  const lines: { at: number; glyphs: Edges[] }[] = []
  for (const { x, y, w, h } of box.boxes) {
    const at = vert ? x : y
    const near = 0.4 * (vert ? w : h)
    let line = lines.find((known) => Math.abs(known.at - at) < near)
    if (!line) lines.push((line = { at, glyphs: [] }))
    const [mx, my] = [box.cx + x, box.cy + y]
    line.glyphs.push({ x0: mx - w / 2, y0: my - h / 2, x1: mx + w / 2, y1: my + h / 2 })
  }
  lines.sort((a, b) => (vert ? b.at - a.at : a.at - b.at))
  return lines.map(({ glyphs }) => glyphs.sort((a, b) => (vert ? a.y0 - b.y0 : a.x0 - b.x0)))
}
