/** Line figures that are traced beside the lyric or in a corner of the frame, and stay in motion. */
import type { Point } from '../../contract'
import { clamp, E, noise1, r, rr, rs } from '../../core'
import {
  arcPts,
  bell,
  cross,
  type Disc,
  lineNo,
  nearBB,
  part,
  placedPts,
  pointAt,
  ROUND,
  type Segment,
  spot,
  wrap,
} from '../../kit'
import { accent } from './kit'

/** Nested squares, slowly turning; or a tunnel of them that never ends. */
export const concentricSquares = accent({
  name: '同心四角',
  tags: ['graphic', 'calm', 'editorial'],
  w: 1,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, ltb, short, u, hair } = env
    const size = 0.17 * short
    const { cx, cy, ok } = spot(env, 1.2 * size, 1.2 * size, P, 24 * u)
    const brush = given.faintUnless(ok)
    const count = 5 + P.n
    const tunnel = P.v % 2 === 1
    for (let i = 0; i < count; i++) {
      // `depth` is 0 for the outermost square. Outside the tunnel, five squares measure 1, 0.83,
      // 0.66, 0.48 and 0.31 of the full size.
      const depth = i / count
      // In the tunnel a square grows from 8 to 100 percent of the size and then starts over.
      // `depth` spaces the squares out along that way, and one round takes 1 / 0.18, about 5.6, of
      // `ltb`.
      const grown = wrap(depth + 0.18 * ltb, 1)
      const half = (size / 2) * (tunnel ? 0.08 + 0.92 * grown : 1 - 0.86 * depth)
      const turn = tunnel ? (P.r > 0.5 ? 45 : 0) : i * (6 + 8 * P.r) + (P.right ? 7 : -7) * ltb
      // `half` is half a side, so the corners lie at `half` times the root of 2. Four steps over
      // 360 degrees end on the first corner again, and the 45 keeps the sides level at `turn` 0.
      const square = arcPts(cx, cy, half * Math.SQRT2, turn + 45, turn + 405, 4)
      const [color, lw] = i === P.n ? [sc.accent, 1.6] : [sc.fg, 1]
      const a = (1 - 0.55 * depth) * (tunnel ? bell(grown) : 1)
      brush.stroke(part(square, 0, E.outExpo((lt - 0.045 * i) / 0.5)), color, lw * hair(1.2), a)
    }
    brush.dots([[cx, cy, 2.4 * u]], sc.accent, E.outExpo((lt - 0.3) / 0.3))
  },
})

/** A triangle with a corner up, traced from there. */
const triangle = (x: number, y: number, radius: number, turn: number) =>
  arcPts(x, y, radius, turn - 90, turn + 270, 3)

/**
 * Two triangles turn against each other: about the whole lyric, or small, with a solid one that circles them.
 */
export const triangleSpin = accent({
  name: '回転三角',
  tags: ['graphic', 'pop', 'glitch'],
  w: 0.9,
  layer: 'front',
  ghosts: true,
  draw(env, given, P) {
    const { W, H, sc, lt, ltb, pOut, short, u, hair, box } = env
    const way = P.right ? 1 : -1
    const traced = (delay: number) => E.outExpo((lt - delay) / 0.6)
    const e = traced(0)

    // Half the box's diagonal plus a gap is a circle that holds the lyric however the triangles
    // turn. A box of 600 by 200 with `u` 1 gives 334, so corners 668 out, where a frame 1920 wide
    // allows 1190. A larger lyric gets the small figure below.
    const inner = Math.hypot(box.w, box.h) / 2 + 18 * u
    if (P.big && 2 * inner < 0.62 * Math.max(W, H)) {
      const radius = 2 * inner * (1 + 0.08 * E.inCubic(pOut)) // the sides pass the middle at half of it
      // While it is traced, the first triangle also turns through its last 70 degrees. The second
      // takes -0.6 of that turn, so it goes the other way and slower; the 60 sets its corners
      // between those of the first at `turn` 0.
      const turn = way * (5 * ltb - 70 * (1 - e)) + 120 * P.r
      const first = triangle(box.mx, box.my, radius, turn)
      const second = triangle(box.mx, box.my, 1.07 * radius, 60 - 0.6 * turn)
      given.stroke(part(first, 0, e), sc.fg, hair(1.4), 0.75)
      given.stroke(part(second, 0, traced(0.12)), P.accent ? sc.accent : sc.sub, hair(1.4), 0.45)
      return
    }

    const size = 0.19 * short
    const place = spot(env, size, size, P, 24 * u)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    // With a corner up, a triangle reaches twice as far above its centre as below, so it is moved
    // down a little. Turned corner down, it ends at 0.06 + 0.42 = 0.48 of `size`, still within
    // half of it.
    const cy = place.cy + 0.06 * size
    const radius = 0.42 * size
    const outer = triangle(cx, cy, radius, way * (16 * ltb - 90 * (1 - e)) + 120 * P.r)
    const within = triangle(cx, cy, 0.62 * radius, 60 - way * (24 * ltb - 140 * (1 - e)))
    brush.stroke(part(outer, 0, e), sc.fg, 1.1 * hair(1.4))
    brush.stroke(part(within, 0, traced(0.1)), sc.sub, hair(1.4), 0.8)
    const solid = 0.13 * radius * E.outBack((lt - 0.25) / 0.35, 1.8)
    const at = pointAt(cx, cy, 50 * ltb * way + 360 * P.r, 1.18 * radius)
    if (solid > 0) brush.polys([triangle(...at, solid, 90 * ltb * way)], sc.accent, 1, { ghosts: true })
    brush.dots([[cx, cy, 2.2 * u]], sc.accent, e)
  },
})

/**
 * The radius grows evenly with the angle, about the origin. 3.5 turns give 140 steps of 9 degrees,
 * and dividing by the rounded `steps` makes the last point land on the full angle and radius.
 */
const roundSpiral = (radius: number, turns: number): Point[] => {
  const steps = Math.round(40 * turns)
  return Array.from({ length: steps + 1 }, (_, i) => {
    return pointAt(0, 0, (360 * turns * i) / steps, (radius * i) / steps)
  })
}

const squareSpiral = (radius: number, turns: number): Point[] => {
  const legs = Math.round(4 * turns)
  const pts: Point[] = [[0, 0]]
  for (let k = 0; k < legs; k++) {
    // Each pass adds one point, so `pts[k]` is the end of the leg before. 3 turns give 12 legs of
    // 1, 1, 2, 2 and so on up to 6, 6 times `radius / 6`, the last as long as `radius`.
    pts.push(pointAt(...pts[k], 90 * k, ((2 * radius) / legs) * (Math.floor(k / 2) + 1)))
  }
  return pts
}

/** A spiral, round or square, is traced from its middle outwards, and vanishes the same way. */
export const spiralLine = accent({
  name: '渦巻き',
  tags: ['graphic', 'pop', 'calm'],
  w: 0.8,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, ltb, pOut, short, u } = env
    const radius = 0.085 * short
    const { cx, cy, ok } = nearBB(env, 2.3 * radius, 2.3 * radius, P, 20 * u)
    const brush = given.faintUnless(ok)
    const spiral = (P.v % 2 ? squareSpiral : roundSpiral)(radius, 3 + 0.5 * P.n)
    const turned = placedPts(spiral, cx, cy, (P.right ? 18 : -18) * ltb + 360 * P.r)
    // Leaving moves the start of the shown part and not its end, so the dot stays at the outer
    // tip. Once nothing is left there is no end point, and neither line nor dot is drawn.
    const shown = part(turned, E.inCubic(pOut), E.inOutCubic(lt / 0.7))
    const end = shown.at(-1)
    if (!end) return
    brush.stroke(shown, sc.fg, 1.4 * u, 0.85, ROUND)
    brush.dots([[...end, 3.2 * u]], sc.accent)
  },
})

/** Rows of plus signs; a cross wanders through them like a cursor. */
export const plusGrid = accent({
  name: 'プラス格子',
  tags: ['graphic', 'editorial', 'calm'],
  w: 1,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, ltb, short, u, hair } = env
    const columns = 4 + P.n + (P.v % 3)
    const rows = 2 + (P.v % 2) + (P.big ? 1 : 0)
    const pitch = 0.034 * short
    const arm = 0.22 * pitch
    const place = spot(env, (columns - 1) * pitch + 2 * arm, (rows - 1) * pitch + 2 * arm, P, 26 * u)
    const brush = given.faintUnless(place.ok)

    // -1 matches no cell, so the cursor waits for the plus signs to grow. In 5 columns and 3 rows
    // the last one starts at 0.03 * 6 = 0.18 and is done at 0.48. The cursor then moves row by
    // row, 7 cells per unit of `ltb`.
    const lit = lt > 0.5 ? Math.floor(7 * ltb + 50 * P.r) % (columns * rows) : -1
    const marks: Segment[] = []
    for (let k = 0; k < columns * rows; k++) {
      const [i, j] = [k % columns, Math.floor(k / columns)]
      const [x, y] = [place.x + arm + i * pitch, place.y + arm + j * pitch]
      if (k !== lit) {
        marks.push(...cross(x, y, arm * E.outBack((lt - 0.03 * (i + j)) / 0.3, 2)))
        continue
      }
      const s = 1.5 * arm
      const diagonals: Segment[] = [
        [x - s, y - s, x + s, y + s],
        [x - s, y + s, x + s, y - s],
      ]
      brush.segs(diagonals, sc.accent, 1.8 * u)
    }
    brush.segs(marks, sc.sub, hair(1.3))
  },
})

/** From the first star on always to the nearest that is left. */
const nearestFirst = ([first, ...rest]: Point[]): Point[] => {
  // `rest` is a new array, so taking stars out leaves the caller's list alone. At least one star
  // is needed, and of two at the same distance the earlier in the list wins.
  const path = [first]
  while (rest.length) {
    const [x, y] = path[path.length - 1]
    const distance = (star: Point) => Math.hypot(star[0] - x, star[1] - y)
    const nearest = rest.reduce((a, b) => (distance(b) < distance(a) ? b : a))
    path.push(nearest)
    rest.splice(rest.indexOf(nearest), 1)
  }
  return path
}

/** A constellation: stars come out one after another, joined by thin lines, and the brightest twinkle. */
export const constellation = accent({
  name: '星座',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.9,
  layer: 'front',
  draw(env, given, P) {
    const { sc, lt, ltb, cut, short, u, hair, small } = env
    const { seed } = P
    const w = 0.3 * short
    const h = 0.62 * w
    const { x, y, ok } = spot(env, w, h, P, 30 * u)
    const brush = given.faintUnless(ok)

    // Sorting by a number that depends on seed and cell alone gives the same shuffle at every
    // draw, and no two stars share a cell.
    const cells = [...Array(12).keys()].sort((a, b) => r(seed, a, 1) - r(seed, b, 1)) // 4 columns, 3 rows
    const stars = cells.slice(0, 5 + P.n).map((cell, i): Point => {
      const [column, row] = [cell % 4, Math.floor(cell / 4)]
      return [
        x + (w * (column + 0.5 + 0.35 * rs(seed, i, 2))) / 4,
        y + (h * (row + 0.5 + 0.35 * rs(seed, i, 3))) / 3,
      ]
    })
    const path = nearestFirst(stars.sort((a, b) => a[0] - b[0]))
    const fork = path[Math.floor(path.length / 2)]
    // The side branch leaves the middle star of the path for the other half of the area: near the
    // top if that star lies low, else near the bottom.
    const spur: Point = [x + w * rr(0.3, 0.7, seed, 9), y + h * (fork[1] > y + h / 2 ? 0.08 : 0.92)]
    const lines = [
      part(path, 0, E.inOutCubic((lt - 0.1) / 0.8)),
      part([fork, spur], 0, clamp((lt - 0.6) / 0.4)),
    ]
    brush.strokes(lines, sc.sub, hair(), 0.7)

    // The crosses are painted while the discs are still being gathered, so the discs come to lie
    // on top.
    const discs = [...path, spur].map((star, i): Disc => {
      const bright = r(seed, i, 4) < 0.3
      if (bright && i % 2 === 0) {
        const twinkle = 0.65 + 0.35 * noise1(2.5 * ltb + 3 * i, seed)
        brush.segs(cross(...star, 11 * u * twinkle), sc.accent, hair(), twinkle)
      }
      return [...star, (bright ? 3.6 : 2.2) * u * E.outBack((lt - 0.06 * i) / 0.3, 2)]
    })
    brush.dots(discs, sc.fg)
    const [first] = path
    const print = { size: 0.72 * small, alpha: E.outExpo((lt - 0.5) / 0.3) }
    brush.label(`C-${lineNo(cut)}`, first[0] + 8 * u, first[1] - 12 * u, print)
  },
})
