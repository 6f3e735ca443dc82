/** Office things that make a sheet of paper of the frame, or of the place around the lyric. */
import type { Cut, Point } from '../../contract'
import { clamp, DEG, E, h, padNumber, r, rs } from '../../core'
import {
  type AccentEnv,
  arcPts,
  type Brush,
  type Disc,
  type FrameAxis,
  hitBB,
  lineNo,
  part,
  placed,
  placedPts,
  type Rect,
  ROUND,
  ray,
  type Segment,
  styleFont,
  wrap,
} from '../../kit'
import { fromEdge, fromMiddle, inkOn, motif, type Side } from './kit'

/** The ruled page of a notebook behind the lyric, with a margin line, and a header for number and date. */
export const ruledLines = motif({
  name: '罫線ノート',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, cut, short, u, hair, small, dark }, brush, { seed, right, v }) {
    const pitch = 0.078 * short
    const top = pitch * (1.6 + 0.4 * (r(seed, 1) - 0.5))
    const rows = Math.min(40, Math.floor((H - top) / pitch) + 1)
    const rules = Array.from({ length: rows }, (_, i): Segment => {
      return [0, top + i * pitch, W * E.inOutCubic((lt - 0.025 * i) / 0.6), top + i * pitch]
    })
    const a = dark ? 0.36 : 0.42
    if (v % 2) brush.segs(rules, sc.sub, 1.4 * hair(1.2), a, { dash: [2 * u, 7 * u] })
    else brush.segs(rules, sc.sub, hair(1.2), a)

    const x = right ? 0.91 * W : 0.09 * W
    const end = H * E.inOutCubic((lt - 0.1) / 0.7)
    const strong = dark ? 0.55 : 0.6
    brush.segs([[x, 0, x, end]], sc.accent, hair(1.2), strong)
    const second = x + (right ? -5 : 5) * u
    if (v % 3 === 2) brush.segs([[second, 0, second, end]], sc.accent, hair(1.2), 0.7 * strong)

    const date = `${padNumber(1 + (h(seed, 4) % 12))} . ${padNumber(1 + (h(seed, 3) % 28))}`
    const header = `No.  ${lineNo(cut)}      Date   ${date}`
    brush.label(header, right ? 0.06 * W : 0.94 * W, top - 0.35 * pitch, {
      size: 0.95 * small,
      align: right ? 'left' : 'right',
      track: 0.1,
      alpha: 0.6 * E.outExpo((lt - 0.4) / 0.4),
    })
  },
})

/**
 * Seconds since the lyric had nearly arrived: what sits on the frame's edge waits longer for it than others.
 */
const sinceArrival = ({ lt }: AccentEnv, { inDur }: Cut) => lt - 0.9 * Math.min(inDur, 0.6)

/** The frame's edges, the upright ones first, and of each pair the wanted one. */
const edgesByWish = (right: boolean, low: boolean): Side[] => [
  ...(right ? (['r', 'l'] as const) : (['l', 'r'] as const)),
  ...(low ? (['b', 't'] as const) : (['t', 'b'] as const)),
]

/** The first of the edges on which the lyric leaves a stretch free. */
const freeEdge = (
  env: AccentEnv,
  sides: Side[],
  pad: number,
  stretch: (edge: FrameAxis, side: Side) => Rect,
): Side | undefined =>
  sides.find((side) => {
    const [x, y, width, height] = stretch(fromEdge(env, side), side)
    return !hitBB(x, y, x + width, y + height, env.box, pad)
  })

/** A hole, punched by `q`, with chips that fly off meanwhile; `reinforced`, it has a broad ring round it. */
const drawHole = (
  { sc, u, hair }: AccentEnv,
  brush: Brush,
  [x, y, radius]: Disc,
  q: number,
  reinforced: boolean,
) => {
  const size = radius * (1 + 0.35 * (1 - E.outCubic(q)))
  if (reinforced) brush.rings([[x, y, 1.85 * size]], sc.sub, 0.75 * radius, 0.18 * q)
  brush.dots([[x, y, size]], sc.dim, 0.95 * q)
  brush.rings([[x, y, size]], sc.fg, hair(1.2), 0.9 * q)
  brush.arcs([[x, y, 0.76 * size, 200, 290]], sc.sub, 2 * u, 0.6 * q)
  if (q <= 0 || q >= 1) return
  const from = 1.3 * radius + 8 * u * q
  const chips = [0, 1, 2, 3, 4, 5].map((k) => ray(x, y, 60 * k + 0.3 / DEG, from, from + 5 * u))
  brush.segs(chips, sc.accent, hair(1.2), 1 - q)
}

/**
 * Filing holes are punched along an edge that the lyric leaves free, with rings round them and their
 * distance.
 */
export const punchHoles = motif({
  name: 'パンチ穴',
  tags: ['editorial', 'calm', 'graphic'],
  w: 0.7,
  layer: 'front',
  draw(env, brush, { right, low, v }) {
    const { ctx, sc, cut, short, u, hair, margin } = env
    const lt = sinceArrival(env, cut)
    if (lt <= 0) return
    const radius = 0.016 * short
    const three = v % 3 === 2
    const pitch = (three ? 0.8 : 1) * 260 * u
    const half = three ? pitch : pitch / 2
    const inset = 0.9 * margin + radius // of the line of holes
    const side = freeEdge(env, edgesByWish(right, low), 6 * u, (edge) => {
      const from = edge.breadth / 2 - half - 3 * radius
      return edge.rect(inset - 5 * radius, from, 10 * radius, 2 * half + 6 * radius)
    })
    if (!side) return
    const { breadth, point } = fromEdge(env, side)
    const middle = breadth / 2

    const guide = (breadth / 2) * E.inOutCubic(lt / 0.7)
    const depth = inset + 3.4 * radius
    const cutLine: Segment = [...point(depth, middle - guide), ...point(depth, middle + guide)]
    brush.segs([cutLine], sc.sub, hair(1.2), 0.5, { dash: [6 * u, 6 * u] })

    for (const [i, along] of (three ? [-half, 0, half] : [-half, half]).entries()) {
      const q = clamp((lt - 0.08 - 0.14 * i) / 0.22)
      drawHole(env, brush, [...point(inset, middle + along), radius], q, v % 2 === 0)
    }

    const e = E.outExpo((lt - 0.4) / 0.4)
    const size = 0.72 * env.small
    const line = inset + 2.3 * radius
    const measure = [-1, 1].flatMap((way): Segment[] => {
      const [from, to, end] = [2.4 * size, half * e, half].map((off) => middle + way * off)
      return [
        [...point(line, from), ...point(line, to)],
        [...point(line - 3 * u, end), ...point(line + 3 * u, end)],
      ]
    })
    if (e > 0) brush.segs(measure, sc.sub, hair(1.2), 0.85)
    placed(ctx, ...point(line, middle), side === 'l' || side === 'r' ? -90 : 0, 1, () => {
      brush.label(three ? '108mm' : '80mm', 0, 0, { size, align: 'center', track: 0.1, alpha: e })
    })
  },
})

/** The corner of two sheets, one on the other, that reach from it in the direction (sx, sy). */
const sheetCorner = (
  { sc, u, hair }: AccentEnv,
  brush: Brush,
  [x, y]: Point,
  sx: number,
  sy: number,
  length: number,
  e: number,
) => {
  const sheet = (off: number, leg: number, a: number) => {
    const corner: Point = [x + sx * off, y + sy * off]
    const edges: Point[] = [[corner[0] + sx * leg, corner[1]], corner, [corner[0], corner[1] + sy * leg]]
    brush.stroke(fromMiddle(edges, e), sc.sub, hair(), a)
  }
  sheet(5 * u, 0.8 * length, 0.35)
  sheet(0, length, 0.8)
}

/** A staple is pressed down, by `q`; until it sits, four ticks fly off it. */
const drawStaple = (
  env: AccentEnv,
  brush: Brush,
  [cx, cy]: Point,
  angle: number,
  length: number,
  q: number,
) => {
  const { ctx, sc, u, hair } = env
  placed(ctx, cx, cy, angle + 14 * (1 - q), 1 + 0.6 * (1 - E.outCubic(q)), () => {
    const half = length / 2
    const thick = 2.6 * u
    const a = clamp(3 * q)
    const wire = (dx: number, dy: number): Rect => [dx - half, dy - thick, length, 2 * thick, thick]
    const leg = (end: number): Rect => [end - 1.5 * u, -1.6 * thick, 3 * u, 3.2 * thick]
    brush.rects([wire(2 * u, 2.5 * u)], sc.sub, 0.3 * a)
    brush.rects([wire(0, 0)], sc.fg, 0.95 * a)
    const shine: Segment = [1.5 * thick - half, -0.3 * thick, half - 1.5 * thick, -0.3 * thick]
    brush.segs([shine], sc.bg, hair(0.8), 0.45 * a)
    brush.rects([leg(-half), leg(half)], sc.fg, 0.8 * a)
  })
  if (q === 1) return
  const from = (9 + 12 * q) * u
  const ticks = [62, 118, 242, 298].map((off) => ray(cx, cy, angle + off, from, from + 7 * u))
  brush.segs(ticks, sc.accent, hair(1.4), 1 - q, ROUND)
}

/** The lyric lies on a sheet: a staple clicks into one corner, and another may be folded over. */
export const staple = motif({
  name: 'ホチキス',
  tags: ['editorial', 'pop', 'emotional'],
  w: 0.7,
  layer: 'front',
  settles: true,
  draw(env, brush, { right, low, v }) {
    const { W, H, sc, lt, short, u, hair, box, margin } = env
    const length = 0.058 * short
    const pad = 0.7 * length + 14 * u + 0.04 * box.h
    const [sx, sy] = [right ? 1 : -1, low ? 1 : -1]
    const m = margin / 2
    const x = clamp(right ? box.x1 + pad : box.x0 - pad, m, W - m)
    const y = clamp(low ? box.y1 + pad : box.y0 - pad, m, H - m)
    const e = E.inOutCubic(lt / 0.5)
    const leg = Math.min(3.4 * length, 0.45 * Math.max(box.w, box.h))
    sheetCorner(env, brush, [x, y], -sx, -sy, leg, e)

    const fold = 0.7 * length * E.outExpo((lt - 0.3) / 0.4)
    const ear: Point = [
      right ? box.x0 - 0.6 * pad : box.x1 + 0.6 * pad,
      low ? box.y0 - 0.6 * pad : box.y1 + 0.6 * pad,
    ]
    const earInFrame = ear[0] > m && ear[0] < W - m && ear[1] > m && ear[1] < H - m
    if (v % 2 && fold > 1 && earInFrame) {
      const at = (dx: number, dy: number): Point => [ear[0] + sx * dx, ear[1] + sy * dy]
      const edge = 0.7 * leg * e
      brush.stroke([at(edge, 0), at(fold, 0), at(0, fold), at(0, edge)], sc.sub, hair(), 0.8)
      brush.stroke([at(fold, 0), at(fold, fold), at(0, fold)], sc.sub, hair(), 0.55)
    }

    const q = clamp((lt - 0.3) / 0.18)
    const place: Point = [x - 0.3 * length * sx, y - 0.3 * length * sy]
    if (q > 0) drawStaple(env, brush, place, -45 * sx * sy, length, q) // across the corner
  },
})

/** The wire of a paper clip, from its inner end to its outer one: about its middle, 3 high. */
const CLIP: Point[] = [
  [-0.2, -0.55],
  ...arcPts(0.05, 0.95, 0.25, 180, 0, 14),
  ...arcPts(-0.02, -1.08, 0.32, 0, -180, 14),
  ...arcPts(0.06, 1.12, 0.4, 180, 0, 14),
  [0.46, -0.65],
]

/** The lyric lies on a sheet, and a paper clip of one line of wire grips its upper or lower edge. */
export const paperClip = motif({
  name: 'クリップ',
  tags: ['editorial', 'pop', 'emotional'],
  w: 0.7,
  layer: 'front',
  settles: true,
  draw(env, brush, { seed, right, low }) {
    const { W, H, sc, lt, short, u, hair, box, margin } = env
    const unit = 0.035 * short
    const height = 3.3 * unit
    const below = low && H - box.y1 > 1.2 * height + margin
    const [sx, sy] = [right ? 1 : -1, below ? 1 : -1]
    const pad = 0.42 * height + 10 * u + 0.03 * box.h
    const y = below ? box.y1 + pad : Math.max(margin / 2 + 0.55 * height, box.y0 - pad)
    const aside = 26 * u + 0.02 * box.w
    const x = clamp(right ? box.x1 + aside : box.x0 - aside, margin / 2, W - margin / 2)
    const leg = Math.min(7 * unit, Math.max(0.45 * box.w, 4 * unit))
    sheetCorner(env, brush, [x, y], -sx, -sy, leg, E.inOutCubic(lt / 0.45))

    const cx = clamp(x - 0.42 * leg * sx, margin, W - margin)
    const slide = 24 * u * (1 - E.outCubic((lt - 0.1) / 0.45))
    const cy = y + sy * (0.12 * height - slide)
    const wire = below ? CLIP.map(([px, py]): Point => [px, -py]) : CLIP
    const bent = placedPts(wire, cx, cy, 7 * sx + 5 * rs(seed, 1), unit)
    const shown = part(bent, 0, E.inOutCubic((lt - 0.1) / 0.6))
    brush.stroke(shown, sc.fg, hair(2.1, 1.4), 0.95, ROUND)
    const shine = shown.map(([px, py]): Point => [px - 0.8 * u, py - 0.8 * u])
    brush.stroke(shine, sc.bg, hair(0.7), 0.35, ROUND)
  },
})

const TABS = [
  ['01', '02', '03', '04', '05'],
  ['あ', 'か', 'さ', 'た', 'な'],
  ['A', 'B', 'C', 'D', 'E'],
]

/** Divider tabs slide in from an edge that the lyric leaves free; the one of the current line stands out. */
export const indexTabs = motif({
  name: '見出しタブ',
  tags: ['editorial', 'pop', 'graphic'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { right, low, v }) {
    const { sc, st, cut, short, u, hair, small } = env
    const lt = sinceArrival(env, cut)
    if (lt <= 0) return
    const length = 0.066 * short
    const depth = 0.8 * length
    const pitch = length + 6 * u
    const span = 5 * pitch - 6 * u
    const upright = low ? 0.58 : 0.42
    const start = ({ breadth }: FrameAxis, on: Side) =>
      breadth * (on === 't' || on === 'b' ? 0.5 : upright) - span / 2
    const taken = (axis: FrameAxis, on: Side) => axis.rect(0, start(axis, on), depth + 22 * u, span)
    const side = freeEdge(env, edgesByWish(right, false), 26 * u, taken)
    if (!side) return
    const edge = fromEdge(env, side)
    const first = start(edge, side)

    for (const [i, label] of TABS[v % 3].entries()) {
      const q = E.outBack((lt - 0.06 * i) / 0.35, 1.3)
      if (q <= 0) continue
      const current = i === wrap(cut.line, 5)
      const out = (depth + (current ? 16 * u : 0)) * q
      const tab: Rect = [...edge.rect(-12 * u, first + i * pitch, out + 12 * u, length), 6 * u]
      brush.rects([tab], current ? sc.accent : sc.dim, current ? 0.95 : 0.9)
      if (!current) brush.frames([tab], sc.sub, hair(), 0.7)
      const [x, y] = edge.point(out - 0.5 * depth, first + i * pitch + length / 2)
      const size = 1.05 * small
      const face = label.length > 1 ? { size } : { size: 1.15 * size, font: styleFont(st, 'body') }
      const color = current ? inkOn(sc.accent, sc) : sc.fg
      const alpha = clamp(2 * (q - 0.5))
      brush.label(label, x, y, { ...face, color, align: 'center', track: 0.04, alpha })
    }
    const half = (edge.breadth / 2) * E.outExpo((lt - 0.1) / 0.5)
    const middle = first + span / 2
    const fold: Segment = [...edge.point(1.5 * u, middle - half), ...edge.point(1.5 * u, middle + half)]
    brush.segs([fold], sc.sub, hair(), 0.5)
  },
})
