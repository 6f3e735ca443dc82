/** Family crests, and the patterns of cloth and paper. */
import type { Point } from '../../contract'
import { clamp, DEG, E, lerp, rr, rs } from '../../core'
import {
  type Arc,
  arcPts,
  clipped,
  part,
  placed,
  placedPts,
  pointAt,
  type Segment,
  spot,
  styleFont,
} from '../../kit'
import { motif } from './kit'

/** A circle traced from its point nearest the crest's middle. */
const circle = (angle: number, distance: number, radius: number, steps: number) =>
  arcPts(...pointAt(0, 0, angle, distance), radius, angle + 180, angle + 540, steps)

const centre = (radius: number) => arcPts(0, 0, radius, -90, 270, 20)

/** A comma that starts with its head at `from` and thins out clockwise. */
const comma = (from: number): Point[] => {
  const edge = (side: number) =>
    Array.from({ length: 31 }, (_, i) => {
      const s = i / 30
      return pointAt(0, 0, from + 150 * s, 0.38 + 0.46 * s + side * 0.27 * (1 - s) ** 0.85)
    })
  const [outer, inner] = [edge(1), edge(-1)]
  const head = arcPts(...pointAt(0, 0, from, 0.38), 0.27, from + 180, from + 360, 16)
  return [...outer, ...inner.reverse(), ...head.slice(1, -1), outer[0]]
}

/** Outlines about the crest's middle, which reach 1 from it. */
const CRESTS: { name: string; outlines: Point[][] }[] = [
  { name: '丸に三つ巴', outlines: [-90, 30, 150].map(comma) },
  { name: '丸に七宝', outlines: [...[0, 90, 180, 270].map((a) => circle(a, 0.5, 0.5, 40)), centre(0.13)] },
  {
    name: '丸に梅鉢',
    outlines: [...[-90, -18, 54, 126, 198].map((a) => circle(a, 0.6, 0.3, 32)), centre(0.17)],
  },
  { name: '丸に輪違い', outlines: [180, 0].map((a) => circle(a, 0.3, 0.55, 48)) },
  { name: '丸に三つ輪', outlines: [-90, 30, 150].map((a) => circle(a, 0.4, 0.46, 40)) },
]

/** A family crest is traced within two rings beside the lyric, and named. */
export const kamon = motif({
  name: '家紋',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, st, lt, ltb, short, u, hair } = env
    const radius = 0.075 * short
    const size = 0.85 * env.small
    const place = spot(env, 2.3 * radius, 2.3 * radius + 2.2 * size, P, 24 * u)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    const cy = place.y + 1.15 * radius

    const round = 360 * E.inOutCubic(lt / 0.6)
    brush.arcs([[cx, cy, radius, -90, round - 90]], sc.fg, hair(1.5))
    brush.arcs([[cx, cy, 0.9 * radius, 90, round + 90]], sc.fg, hair(0.8), 0.55)

    const variant = P.v % CRESTS.length
    const { name, outlines } = CRESTS[variant]
    let turn = -70 * (1 - E.outExpo(lt / 0.9))
    if (variant === 0) turn += 120 * P.r
    if (variant === 0 || variant === 4) turn += (P.right ? 8 : -8) * ltb
    const traced = outlines.map((outline, i) => {
      const written = E.inOutCubic((lt - 0.12 - 0.07 * i) / 0.55)
      return part(placedPts(outline, cx, cy, turn, 0.8 * radius), 0, written)
    })
    brush.strokes(traced, P.accent ? sc.accent : sc.fg, 1.1 * hair(1.5), 1, { join: 'round' })
    brush.dots([[cx, cy, 2.2 * u]], sc.accent, E.outExpo((lt - 0.5) / 0.3))
    brush.label(name, cx, cy + radius + 1.35 * size, {
      font: styleFont(st, 'serif'),
      size,
      align: 'center',
      track: 0.32,
      alpha: E.outCubic((lt - 0.45) / 0.4),
    })
  },
})

/** The next row's scales lie this far from a scale of radius 1, and so many degrees below the level. */
const NEXT_ROW = { distance: Math.hypot(1, 0.5), angle: Math.atan(0.5) / DEG }

/** What the next row leaves to be seen of the four arcs of a scale: their radii, and where they begin. */
const SCALE_ARCS = [1, 0.75, 0.5, 0.25].map((radius) => {
  const covered = Math.acos(clamp((radius ** 2 + 0.25) / (2 * NEXT_ROW.distance * radius), -1, 1)) / DEG
  return { radius, from: 180 + Math.max(0, covered - NEXT_ROW.angle) }
})

/** Overlapping waves spread behind the lyric from a corner of the frame, and drift along. */
export const seigaiha = motif({
  name: '青海波',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, short, u, hair, dark }, brush, { seed, right, low, accent }) {
    const radius = 0.05 * short
    const w = W * rr(0.42, 0.62, seed, 1)
    const h = H * rr(0.45, 0.65, seed, 2)
    const front = 1.3 * E.outCubic(lt)
    const drift = (right ? -1 : 1) * ((7 * u * ltb) % (2 * radius))
    const left = (right ? W - w : 0) - 2 * radius + drift
    const top = low ? H - h : -radius
    const rows = Math.min(80, Math.ceil((2 * h) / radius) + 2)
    const columns = Math.min(60, Math.ceil(w / (2 * radius)) + 2)

    const bands: Arc[][] = [[], [], [], []] // the faintest first
    for (let row = 0; row < rows; row++) {
      for (let column = 0; column < columns; column++) {
        const x = left + (2 * column + (row % 2)) * radius
        const y = top + (row * radius) / 2
        const d = Math.hypot((x - (right ? W : 0)) / w, (y - (low ? H : 0)) / h)
        const strength = clamp(1 - d) ** 0.6 * clamp(3 * (front - d))
        if (strength <= 0.04) continue
        const band = bands[Math.min(3, Math.floor(4 * strength))]
        for (const arc of SCALE_ARCS) band.push([x, y, radius * arc.radius, arc.from, 540 - arc.from])
      }
    }
    const a = (accent ? 0.5 : 0.46) * (dark ? 1 : 0.8)
    for (const [i, band] of bands.entries()) {
      brush.arcs(band, accent ? sc.accent : sc.sub, hair(1.3), (a * (i + 1)) / 4)
    }
  },
})

/** What of a line lies in the circle about the origin. A round clip would take ten times as long. */
const chord = ([x0, y0, x1, y1]: Segment, radius: number): Segment[] => {
  const [dx, dy] = [x1 - x0, y1 - y0]
  const square = dx * dx + dy * dy
  const middle = -(x0 * dx + y0 * dy) / square
  const half = Math.sqrt(middle ** 2 - (x0 * x0 + y0 * y0 - radius * radius) / square)
  const [from, to] = [Math.max(0, middle - half), Math.min(1, middle + half)]
  return from < to ? [[x0 + dx * from, y0 + dy * from, x0 + dx * to, y0 + dy * to]] : []
}

/** Triangles about the origin that fill the radius `full`, and the leaves that `bloom` in them. */
const hempLattice = (full: number, bloom: number) => {
  const side = full / 3.2
  const row = (side * Math.sqrt(3)) / 2
  const edges: Segment[] = []
  const leaves: Segment[] = []
  const addLeaves = (...corners: Point[]) => {
    const mx = (corners[0][0] + corners[1][0] + corners[2][0]) / 3
    const my = (corners[0][1] + corners[1][1] + corners[2][1]) / 3
    for (const [x, y] of corners) leaves.push([mx, my, lerp(mx, x, bloom), lerp(my, y, bloom)])
  }
  const n = Math.ceil((1.5 * full) / side) + 1
  for (let j = -n; j <= n; j++) {
    for (let i = -n; i <= n; i++) {
      const [x, y] = [(i + j / 2) * side, j * row]
      if (Math.hypot(x, y) > 1.45 * full) continue
      const next: Point = [x + side, y]
      const below: Point = [x + side / 2, y + row]
      edges.push([x, y, ...next], [...next, ...below], [...below, x, y])
      addLeaves([x, y], next, below)
      addLeaves(next, below, [x + 1.5 * side, y + row])
    }
  }
  return { edges, leaves }
}

/** The hemp-leaf lattice shows through an opening behind the lyric, and turns slowly. */
export const asanoha = motif({
  name: '麻の葉',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ ctx, W, H, sc, lt, ltb, pOut, short, u, hair, dark }, brush, P) {
    const { seed } = P
    const full = short * rr(0.27, 0.36, seed, 1)
    const radius = full * E.outCubic(lt / 0.8) * (1 + 0.06 * E.inCubic(pOut))
    if (radius < 2) return
    const [sx, sy] = [P.right ? 1 : -1, P.low ? 1 : -1]
    const tall = H > 1.1 * W
    const cx = W * (0.5 + sx * (tall ? 0.14 : 0.22)) + (tall ? 0 : 0.04 * W * rs(seed, 2))
    const cy = H * (0.5 + sy * (tall ? 0.16 : 0.07))

    const { edges, leaves } = hempLattice(full, E.outCubic((lt - 0.15) / 0.8))
    const color = P.accent ? sc.accent : sc.sub
    const lw = hair(1.1)
    const a = dark ? 0.3 : 0.34
    const shown = (lines: Segment[]) => (P.corner ? lines : lines.flatMap((line) => chord(line, radius)))
    const lattice = () =>
      placed(ctx, cx, cy, 60 * P.r + 2.5 * ltb, 1, () => {
        brush.segs(shown(edges), color, lw, 0.8 * a)
        brush.segs(shown(leaves), color, lw, a)
      })
    if (P.corner) clipped(ctx, cx - radius, cy - radius, 2 * radius, 2 * radius, lattice)
    else lattice()

    const written = E.inOutCubic(lt / 0.9)
    if (P.corner) {
      const square = arcPts(cx, cy, radius * Math.SQRT2, -135, 225, 4)
      brush.stroke(part(square, 0, written), color, 1.3 * lw, 1.6 * a)
    } else {
      brush.arcs([[cx, cy, radius, -90, 360 * written - 90]], color, 1.3 * lw, 1.6 * a)
      const rim: Arc = [cx, cy, radius + 7 * u, 90, 300 * written + 90]
      brush.arcs([rim], color, hair(0.8), 0.9 * a)
    }
  },
})
