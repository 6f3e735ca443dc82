/** Flat shapes in the scheme's colours: scattered, striped, dotted, folded, stacked. */
import type { Point } from '../../contract'
import { clamp, contrast, DEG, E, lerp, mix, r } from '../../core'
import {
  type AccentEnv,
  arcPts,
  type Brush,
  CORNERS,
  clearOf,
  clipped,
  cornerSpot,
  type Disc,
  hitBB,
  onRim,
  part,
  placed,
  placedPts,
  ROUND,
  type Segment,
  spot,
} from '../../kit'
import { fromMiddle, motif } from './kit'

/** The upper or the lower half of a disc. */
const halfDisc = (x: number, y: number, radius: number, upper = true): Point[] =>
  upper ? arcPts(x, y, radius, 180, 360, 28) : arcPts(x, y, radius, 0, 180, 28)

interface Piece {
  brush: Brush
  color: string
  /** It is some two of these wide; its lines have the width `lw`, its dots the radius `dot`. */
  s: number
  lw: number
  dot: number
  /** How much of its lines is drawn, and how far a shape has popped up. */
  e: number
  pop: number
}

/** Each about the origin. */
const PIECES: ((piece: Piece) => void)[] = [
  ({ brush, color, s, lw, e }) => {
    const squiggle = Array.from({ length: 25 }, (_, j): Point => {
      return [(j / 24 - 0.5) * 2.6 * s, 0.28 * s * Math.sin((3 * Math.PI * j) / 24)]
    })
    brush.stroke(part(squiggle, 0, e), color, lw, 1, ROUND)
  },
  ({ brush, color, s, lw, e }) => {
    const zigzag = Array.from(
      { length: 7 },
      (_, j): Point => [(j / 6 - 0.5) * 2.4 * s, (j % 2 ? -0.3 : 0.3) * s],
    )
    brush.stroke(part(zigzag, 0, e), color, lw, 1, ROUND)
  },
  ({ brush, color, s, lw, pop }) => {
    brush.stroke(arcPts(0, 0, 0.8 * s * pop, -90, 270, 3), color, 0.8 * lw, 1, ROUND)
  },
  ({ brush, color, s, dot, pop }) => {
    const grid = Array.from({ length: 9 }, (_, j): Disc => {
      return [((j % 3) - 1) * 0.5 * s, (Math.floor(j / 3) - 1) * 0.5 * s, dot * pop]
    })
    brush.dots(grid, color)
  },
  ({ brush, color, s, pop }) => brush.polys([halfDisc(0, 0, 0.7 * s * pop)], color),
  ({ brush, color, s, lw, e }) => {
    const hatch = [-0.45, 0, 0.45].map((x): Segment => {
      return [(x - 0.3 * e) * s, 0.5 * e * s, (x + 0.3 * e) * s, -0.5 * e * s]
    })
    brush.segs(hatch, color, 0.9 * lw, 1, ROUND)
  },
]

/** Squiggles, zigzags, triangles, dots and half discs lie scattered round the lyric. */
export const memphis = motif({
  name: 'メンフィス',
  tags: ['pop', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, brush, { seed, n, v }) {
    const { ctx, W, H, sc, lt, ltb, short, u, box } = env
    const s = 0.036 * short
    const count = 5 + n
    for (let i = 0; i < count; i++) {
      const [px, py] = onRim(box, 34 * u + 0.22 * box.h, (i + 0.2 + 0.6 * r(seed, i, 1)) / count)
      const x = clamp(px, 1.6 * s, W - 1.6 * s)
      const y = clamp(py, 1.6 * s, H - 1.6 * s)
      const q = clamp((lt - 0.04 - 0.06 * i) / 0.4)
      if (q <= 0 || clearOf(box, x, y, 1.3 * s, 1) < 1) continue
      const color = [sc.accent, sc.accent2, sc.fg][i % 3]
      placed(ctx, x, y, 360 * r(seed, i, 3) + 6 * Math.sin(1.3 * ltb + i), 1, () => {
        const grown = { e: E.inOutCubic(q), pop: E.outBack(q, 2) }
        PIECES[(i + v) % 6]({ brush, color, s, lw: 3.4 * u, dot: 2.6 * u, ...grown })
      })
    }
  },
})

/** A folded ribbon in two colours unrolls from beyond the frame into one of its corners. */
export const zigzagRibbon = motif({
  name: 'ジグザグリボン',
  tags: ['pop', 'graphic'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { W, sc, lt, short, u, hair } = env
    const w = 0.3 * short
    const h = 0.42 * w
    const { x, y, ok, sx, sy } = cornerSpot(env, w, h, P, 0.6)
    const brush = given.faintUnless(ok, 0.3)
    const from: Point = [sx > 0 ? W + 20 * u : -20 * u, y + (sy > 0 ? 0.75 : 0.25) * h]
    const to: Point = [sx > 0 ? x : x + w, y + (sy > 0 ? 0.2 : 0.8) * h]
    const length = Math.hypot(to[0] - from[0], to[1] - from[1])
    const across: Point = [(from[1] - to[1]) / length, (to[0] - from[0]) / length]
    const fold = (j: number): Point => {
      const out = (j % 2 ? 0.22 : -0.22) * h
      return [lerp(from[0], to[0], j / 7) + across[0] * out, lerp(from[1], to[1], j / 7) + across[1] * out]
    }
    const lean = 0.35 * across[0]
    const thick = (0.3 * h) / Math.hypot(lean, 1)
    const under = ([px, py]: Point): Point => [px + lean * thick, py + thick]

    const unrolled = 7 * E.outCubic(lt / 0.6)
    const faces: Point[][][] = [[], []]
    const rims: Point[][] = []
    for (let j = 0; j < unrolled; j++) {
      const panel = part([fold(j), fold(j + 1)], 0, unrolled - j)
      const lower = panel.map(under)
      faces[j % 2].push([...panel, ...lower.toReversed()])
      rims.push(panel, lower)
    }
    const two = contrast(sc.accent2, sc.bg) > 1.6 && sc.accent2 !== sc.accent
    brush.polys(faces[1], two ? sc.accent2 : mix(sc.accent, sc.bg, 0.4), 0.95)
    brush.polys(faces[0], sc.accent, 0.95)
    brush.strokes(rims, sc.bg, hair(0.8), 0.25)
  },
})

/** A patch of dots beside the lyric, over which a wave runs. */
export const polkaPatch = motif({
  name: '水玉',
  tags: ['pop', 'graphic', 'calm'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, lt, ltb, short, u } = env
    const pitch = 0.03 * short
    const columns = 6 + P.n
    const rows = 3 + (P.v % 2)
    const w = (columns - 0.5) * pitch
    const h = (0.87 * (rows - 1) + 1) * pitch
    const place = spot(env, w, h, P, 24 * u)
    const brush = given.faintUnless(place.ok)
    const usual: Disc[] = []
    const hot: Disc[] = []
    for (let j = 0; j < rows; j++) {
      for (let i = 0; i < columns - (j % 2); i++) {
        const x = place.x + (i + (j % 2 ? 1 : 0.5)) * pitch
        const y = place.y + (0.87 * j + 0.5) * pitch
        const out = Math.hypot((x - place.cx) / (w / 2), (y - place.cy) / (h / 2))
        if (P.v % 3 === 2 && out ** 2 > 1.05) continue
        const d = j + (P.right ? i : columns - i)
        const beat = 0.5 + 0.5 * Math.sin(3.2 * ltb - 0.7 * d)
        const size = 0.42 * pitch * (0.35 + 0.65 * beat) * E.outBack((lt - 0.03 * d) / 0.3, 2)
        ;(beat > 0.93 && (i + j) % 3 === 0 ? hot : usual).push([x, y, size])
      }
    }
    const [color, other] = P.accent ? [sc.accent, sc.fg] : [sc.fg, sc.accent]
    brush.dots(usual, color, 0.9)
    brush.dots(hot, other)
  },
})

/** A disc of stripes under a rim, with a second outline aside; or half of it, under a rainbow of lines. */
export const stripeCircle = motif({
  name: '縞の円',
  tags: ['graphic', 'pop'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { ctx, sc, lt, ltb, short, u, hair } = env
    const full = 0.062 * short
    const place = spot(env, 2.4 * full, 2.4 * full, P, 22 * u)
    const brush = given.faintUnless(place.ok)
    const [cx, cy] = [place.cx - 3 * u, place.cy - 3 * u]
    const radius = full * E.outBack(lt / 0.45, 1.5)
    const half = P.v % 2 === 1
    brush.rings([[cx + 7 * u, cy + 7 * u, radius]], sc.sub, hair(), 0.7 * clamp((lt - 0.2) / 0.3))

    // The stripes end on the circle by themselves: a round clip would take ten times as long.
    const turn = 45 + (half ? 0 : (P.right ? 18 : -18) * ltb)
    const slide = half ? (14 * u * ltb) % (8 * u) : 0
    const stripes: Point[][] = []
    for (let x = slide - 80 * u; x < radius; x += 8 * u) {
      const [x0, x1] = [Math.max(x - 1.6 * u, -radius), Math.min(x + 1.6 * u, radius)]
      if (x0 >= x1) continue
      const [y0, y1] = [x0, x1].map((at) => Math.sqrt(radius ** 2 - at ** 2))
      const stripe: Point[] = [
        [x0, -y0],
        [x1, -y1],
        [x1, y1],
        [x0, y0],
      ]
      stripes.push(placedPts(stripe, cx, cy, turn))
    }
    if (half) {
      clipped(ctx, cx - radius, cy, 2 * radius, radius, () => brush.polys(stripes, sc.accent))
      const end = 180 + 180 * E.inOutCubic((lt - 0.2) / 0.5)
      const lines = [0.25, 0.5, 0.75].map((f) => [cx, cy, f * radius, 180, end] as const)
      brush.arcs(lines, sc.fg, hair(1.1), 0.8)
      brush.segs([[cx - radius, cy, cx + radius, cy]], sc.fg, hair(1.2))
    } else brush.polys(stripes, sc.accent)
    brush.rings([[cx, cy, radius]], sc.fg, hair(1.5))
  },
})

/** Draws half discs in a place: its left edge, its middle and its foot, and the radius of the largest. */
type Arrangement = (
  env: AccentEnv,
  brush: Brush,
  place: { x: number; cx: number; cy: number; foot: number; radius: number },
) => void

/** How far the half disc has popped up whose turn is k. */
const sprungUp = ({ lt }: AccentEnv, k: number) => E.outBack((lt - 0.08 * k) / 0.35, 1.6)

const drawRim = ({ sc, hair }: AccentEnv, brush: Brush, disc: Point[]) =>
  brush.stroke(disc, sc.fg, hair(1.6, 1.2), 1, { join: 'round', close: true })

/** Four domes sway on top of each other, solid and hollow in turn. */
const stackOfDomes: Arrangement = (env, brush, { cx, foot, radius }) => {
  const { sc, ltb, u } = env
  let base = foot
  for (let k = 0; k < 4; k++) {
    const size = radius * (1 - 0.2 * k) * sprungUp(env, k)
    if (size <= 0) break
    const dome = halfDisc(cx + 2 * u * k * Math.sin(1.2 * ltb + k), base, size)
    if (k % 2) drawRim(env, brush, dome)
    else brush.polys([dome], k ? sc.fg : sc.accent, 0.95)
    base -= 0.62 * size
  }
}

/** Domes and bowls bob in turn along a line. */
const rowOfBowls: Arrangement = (env, brush, { x, cy, radius }) => {
  const { sc, lt, ltb, u, hair } = env
  for (let k = 0; k < 6; k++) {
    const size = 0.6 * radius * sprungUp(env, k)
    if (size <= 0) break
    const at = x + (0.6 + 1.2 * k) * radius
    const disc = halfDisc(at, cy + 2 * u * Math.sin(2 * ltb + k), size, k % 2 === 0)
    if (k % 3 === 2) drawRim(env, brush, disc)
    else brush.polys([disc], k % 3 ? sc.accent2 : sc.accent, k % 3 ? 0.9 : 0.95)
  }
  brush.segs([[x, cy, x + 7.4 * radius * E.outExpo(lt / 0.5), cy]], sc.fg, hair(), 0.6)
}

/** Four arches rock over a small dome, on a rule. */
const nestedArches: Arrangement = (env, brush, { cx, foot, radius }) => {
  const { sc, lt, ltb, u, hair } = env
  const rock = 3 * Math.sin(0.8 * ltb)
  for (let k = 0; k < 4; k++) {
    const sweep = 180 * E.outCubic(sprungUp(env, 4 - k))
    const arch = [cx, foot, radius * (1 - 0.18 * k), 180 + rock, 180 + rock + sweep] as const
    if (sweep > 0) brush.arcs([arch], k % 2 ? sc.accent : sc.fg, 3 * u)
  }
  brush.polys([halfDisc(cx, foot, 0.28 * radius * sprungUp(env, 0))], sc.accent)
  const rule: Segment = [cx - 1.1 * radius, foot, cx + 1.1 * radius, foot]
  brush.segs([rule], sc.fg, hair(), 0.7 * E.outExpo(lt / 0.4))
}

/** Each with the room it takes, in radii. */
const ARRANGEMENTS = [
  { w: 2.2, h: 2.5, draw: stackOfDomes },
  { w: 7.4, h: 1.3, draw: rowOfBowls },
  { w: 2.2, h: 1.2, draw: nestedArches },
]

/**
 * Half discs beside the lyric: a swaying stack of domes, a row of bowls and domes, or arches in each other.
 */
export const halfCircles = motif({
  name: '半円の積層',
  tags: ['graphic', 'pop', 'calm'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { short, u } = env
    const radius = 0.058 * short
    const { w, h, draw } = ARRANGEMENTS[P.v % 3]
    const place = spot(env, w * radius, h * radius, P, 24 * u)
    draw(env, given.faintUnless(place.ok), { ...place, foot: place.y + h * radius, radius })
  },
})

/** Line ornaments as on an old cinema's front grow in the corners of the frame, each with three jewels. */
export const decoCorners = motif({
  name: '装飾コーナー',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.9,
  layer: 'front',
  draw(env, brush, { big, corner }) {
    const { W, H, sc, lt, short, u, hair, box, margin } = env
    const length = 0.15 * short
    const step = 9 * u
    const diagonal = corner ? 0 : 1 // every second corner, from this one on
    const corners = CORNERS.filter((_, i) => big || i % 2 === diagonal)
    for (const [k, [sx, sy]] of corners.entries()) {
      const x = sx > 0 ? W - 0.7 * margin : 0.7 * margin
      const y = sy > 0 ? H - 0.7 * margin : 0.7 * margin
      /** A point this far into the frame from both of its edges. */
      const at = (dx: number, dy: number): Point => [x - sx * dx, y - sy * dy]
      const [ix, iy] = at(length, length)
      if (hitBB(Math.min(x, ix), Math.min(y, iy), Math.max(x, ix), Math.max(y, iy), box, 6 * u)) continue
      const since = lt - 0.06 * k

      const e = E.outCubic(since / 0.55)
      const outer = [at(length, 0), at(0, 0), at(0, length)]
      const inner = [
        at(0.62 * length, step),
        at(2 * step, step),
        at(2 * step, 2 * step),
        at(step, 2 * step),
        at(step, 0.62 * length),
      ]
      brush.stroke(fromMiddle(outer, e), sc.fg, hair(1.3), 0.85)
      brush.stroke(fromMiddle(inner, e), sc.fg, hair(1.3), 0.6)
      const open = E.outCubic((since - 0.15) / 0.5)
      const radius = 0.42 * length
      const inwards = Math.atan2(-sy, -sx) / DEG
      const arc = (reach: number, half: number) =>
        [x, y, reach, inwards - half * open, inwards + half * open] as const
      brush.arcs([arc(radius, 45)], sc.fg, hair(1.3), 0.5)
      brush.arcs([arc(radius + 5 * u, 27)], sc.sub, hair(0.8), 0.5)

      const size = u * E.outBack((since - 0.35) / 0.3, 2)
      const diamond = ([px, py]: Point, units: number) => arcPts(px, py, units * size, 0, 270, 3)
      brush.polys([diamond(at(length, 0), 4), diamond(at(0, length), 4)], sc.accent)
      brush.polys([diamond(at(radius / Math.SQRT2, radius / Math.SQRT2), 5.5)], sc.fg, 0.9)
      brush.dots([[...at(3.4 * step, 3.4 * step), 1.8 * size]], sc.accent)
    }
  },
})
