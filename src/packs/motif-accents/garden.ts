/** What grows, and what the wind carries: a vine, leaves, seeds, smoke, fireflies. */
import type { Point } from '../../contract'
import { clamp, DEG, E, lerp, lum, mix, noise1, r, rr, rs } from '../../core'
import {
  type AccentEnv,
  clearOf,
  type Disc,
  part,
  pivoted,
  placedPts,
  pointAt,
  ROUND,
  ray,
  reentering,
  type Segment,
  wrap,
} from '../../kit'
import { motif } from './kit'

const STEP = 7 // of a vine's path, in units

/** A pointed leaf of this length from (x, y). */
const blade = (x: number, y: number, angle: number, length: number): Point[] => {
  const edge = (side: number) =>
    Array.from({ length: 9 }, (_, i): Point => {
      return [(length * i) / 8, side * 0.3 * length * Math.sin((Math.PI * i) / 8)]
    })
  // The second edge goes back without its two ends, which it shares with the first, so the outline
  // has 16 points and none twice.
  return placedPts([...edge(1), ...edge(-1).slice(1, -1).reverse()], x, y, angle)
}

/** A vine winds in from a corner of the frame, until it meets the lyric or an edge. */
const vinePath = (
  { W, H, short, u, box }: AccentEnv,
  seed: number,
  right: boolean,
  low: boolean,
): Point[] => {
  const root: Point = [right ? 0.92 * W : 0.08 * W, low ? H + 4 * u : -4 * u]
  // About 61 degrees from the horizontal, into the frame and towards its middle. The first step
  // rises or drops by some 6 units, enough to bring the vine in from its root 4 units outside.
  let heading = Math.atan2(low ? -1 : 1, right ? -0.55 : 0.55) / DEG
  const path = [root]
  while (path.length * STEP * u < 0.62 * short) {
    const grown = STEP * (path.length - 1)
    // The bends add up from step to step, so a small change here moves the whole rest of the vine.
    // `grown` is in units and not in pixels, so the bends don't change with the size of the frame,
    // and time plays no part, so the path holds still while the vine grows along it.
    heading += (0.05 * Math.sin(grown / 90 + (seed % 7)) + 0.03 * noise1(grown / 60, seed)) / DEG
    const [x, y] = pointAt(...path[path.length - 1], heading, STEP * u)
    // The step that would come too near the lyric or leave the frame is not added, so the path may
    // end well short of its full length, even at the root alone.
    if (clearOf(box, x, y, 22 * u, 1) < 1 || x < 4 || x > W - 4 || y < -8 || y > H + 8) break
    path.push([x, y])
  }
  return path
}

/** The leaves and curls that have sprung from it, on either side in turn, when `e` of it has grown. */
const sprouts = (path: Point[], e: number, seed: number, u: number) => {
  const leaves: Point[][] = []
  const curls: Point[][] = []
  for (let k = 1; k <= 11; k++) {
    // Sprouts are 0.083 of the path apart and the shift is at most 0.02 either way, so they stay
    // in order. That is why the loop can stop at the first one that hasn't opened.
    const at = k / 12 + 0.02 * rs(seed, k, 1)
    const q = E.outBack((e - at) / 0.12, 1.8)
    if (q <= 0) break
    // The last two points of the path cut off at this place give the direction of the stem there,
    // so the path needs two points at least; `vines` skips those with fewer than 6.
    const [[fromX, fromY], [x, y]] = part(path, 0, at).slice(-2)
    const direction = Math.atan2(y - fromY, x - fromX) / DEG
    const side = k % 2 ? 1 : -1
    // Sprouts 3, 7 and 11 become curls and the other eight leaves.
    if (k % 4 < 3) {
      leaves.push(blade(x, y, direction + (0.95 * side) / DEG, (17 + 12 * r(seed, k, 2)) * u * q))
      continue
    }
    const out = direction + (1.2 * side) / DEG
    const middle = pointAt(x, y, out, 12 * u)
    const curl = Array.from({ length: 29 }, (_, j): Point => {
      // The circle's centre lies 12 units off the stem and the curl starts on the side facing it,
      // so it touches the stem. It then winds 8 radians, about one and a quarter turns, while the
      // radius shrinks to 1.8 units.
      return pointAt(...middle, out + 180 + (side * 8 * j) / 28 / DEG, 12 * u * (1 - (0.85 * j) / 28))
    })
    curls.push(part(curl, 0, q))
  }
  return { leaves, curls }
}

/** A vine with leaves and curls grows in from a corner of the frame, and stops short of the lyric. */
export const vines = motif({
  name: '蔓',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, brush, P) {
    const { ctx, sc, lt, ltb, u, hair } = env
    for (let vine = 0; vine < (P.big ? 2 : 1); vine++) {
      const seed = P.seed + 17 * vine
      const opposite = vine > 0
      // For the second vine both comparisons flip, which puts it in the diagonally opposite
      // corner.
      const path = vinePath(env, seed, P.right !== opposite, P.low !== opposite)
      const e = E.outCubic(lt - 0.12 * vine)
      if (path.length < 6 || e <= 0) continue

      const { leaves, curls } = sprouts(path, e, seed, u)
      // Stem, leaves and curls sway as one about the root, so the sprouts stay attached.
      pivoted(ctx, path[0], 1.2 * Math.sin(0.9 * ltb + vine), 1, () => {
        const stem = part(path, 0, e)
        brush.stroke(stem, sc.fg, hair(1.7, 1.2), 0.9, ROUND)
        brush.polys(leaves, mix(sc.accent, sc.fg, 0.15), 0.9)
        brush.strokes(curls, sc.fg, hair(1.2), 0.85, ROUND)
        // A bud leads the growing tip and goes once the vine is complete.
        if (e < 1) brush.dots([[...stem[stem.length - 1], 2.4 * u]], sc.accent)
      })
    }
  },
})

/** The lobes of a maple leaf: their angles from its tip, and their lengths. */
const LOBES = [
  [-125, 0.36],
  [-82, 0.66],
  [-42, 0.9],
  [0, 1],
  [42, 0.9],
  [82, 0.66],
  [125, 0.36],
]
/** A point of a leaf 1 long whose tip is up. */
const onLeaf = (angle: number, radius: number) => pointAt(0, 0, angle - 90, radius)
/**
 * The outline runs from the left lobe over the tip to the right one, seven points to a lobe.
 * Between neighbours it dips to 0.3 at the angle halfway, so at -21 degrees between the lobes at
 * -42 and 0. The last lobe instead runs in to the foot of the leaf, at 0.1.
 */
const MAPLE = LOBES.flatMap(([angle, length], i): Point[] => {
  const lobe = [
    [-17, 0.6],
    [-11, 0.64],
    [-6, 0.84],
    [0, 1],
    [6, 0.84],
    [11, 0.64],
    [17, 0.6],
  ].map(([off, f]) => onLeaf(angle + off, f * length))
  const next = LOBES[i + 1]
  if (next) return [...lobe, onLeaf((angle + next[0]) / 2, 0.3)]
  return [...lobe, onLeaf((angle + 180) / 2, 0.1), onLeaf(180, 0.1)]
})
const VEINS = [
  [0, 0.82],
  [-42, 0.7],
  [42, 0.7],
  [-82, 0.5],
  [82, 0.5],
].map(([angle, length]) => [[0, 0], onLeaf(angle, length)] as Point[])
/**
 * Below the origin, since the tip points up and y grows downwards.
 */
const STALK: Point[] = [
  [0, 0.05],
  [0.06, 0.42],
]

/** Maple leaves swing down like pendulums, and fade where they would pass the lyric. */
export const momiji = motif({
  name: '紅葉',
  tags: ['emotional', 'calm'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { seed, n, big }) {
    const { W, H, sc, lt, ltb, u, hair, box } = env
    const colors = [sc.accent, mix(sc.accent, sc.fg, 0.3), mix(sc.accent, sc.bg, 0.3)]
    const count = 4 + n + (big ? 1 : 0)
    for (let i = 0; i < count; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const grown = E.outCubic((lt - 0.35 * chance(1)) / 0.45)
      if (grown <= 0) continue
      // The first leaf is a third larger than its draw, so one stands out.
      const size = (40 + 26 * chance(2)) * u * (i ? 1 : 1.35)
      const rate = 1.3 + 0.9 * chance(4)
      const phase = rate * ltb + 2 * Math.PI * chance(5)
      const swing = (26 + 34 * chance(8)) * u
      // A leaf swings about a column of its own, shifted a little, so the leaves stay spread over
      // the width.
      const x = (W * (i + 0.5 + 0.4 * rs(seed, i, 7))) / count + swing * Math.sin(phase)
      const fallen = chance(6) * (H + 4 * size) + (38 + 30 * chance(3)) * u * ltb
      const y = reentering(fallen, H, 2 * size) - 0.25 * swing * Math.abs(Math.cos(phase))
      const clear = clearOf(box, x, y, 12 * u + 0.5 * size, 30 * u)
      if (clear <= 0.02) continue

      const a = 0.92 * clear
      const tilt = 40 * rs(seed, i, 9) + 38 * Math.sin(phase)
      // Narrowing the leaf makes it seem to turn in the air. Taking half the advance off the phase
      // makes this run at half the rate of the swing, so the two don't repeat together.
      const facing = 0.55 + 0.45 * Math.abs(Math.cos(phase - 0.5 * rate * ltb))
      const leaf = (pts: Point[]) =>
        placedPts(
          pts.map(([px, py]): Point => [px * facing, py]),
          x,
          y,
          tilt,
          size * grown,
        )
      const color = colors[i % 3]
      brush.polys([leaf(MAPLE)], color, a)
      brush.strokes(VEINS.map(leaf), sc.bg, hair(0.9), 0.45 * a)
      brush.stroke(leaf(STALK), color, hair(1.4), a, ROUND)
    }
  },
})

/**
 * Dandelion seeds drift by on the wind, clear of the lyric; or out of a puffball at the edge of the frame.
 */
export const dandelion = motif({
  name: '綿毛',
  tags: ['calm', 'emotional'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { seed, n, right, big }) {
    const { W, H, sc, lt, ltb, u, hair, box, margin } = env
    const way = right ? 1 : -1
    // The puffball stands on the side the wind comes from, so its seeds have the frame's width
    // ahead of them.
    const ball: Point = [right ? 0.1 * W : 0.9 * W, 0.84 * H - margin]
    const hairs: Segment[] = []
    const tips: Disc[] = []
    const seeds: Segment[] = []

    for (let i = 0; i < 6 + 2 * n + (big ? 3 : 0); i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const speed = (40 + 50 * chance(2)) * u
      const bob = Math.sin(ltb * (1 + chance(7)) + 6 * chance(8))
      let at: Point
      if (big) {
        const trip = (0.9 * W) / speed
        // A seed sets out at its own moment of the trip and starts again after 0.9 W, so there is
        // a steady stream. In its first 0.15 s it is left out, as it would still lie over the
        // ball.
        const age = wrap(ltb + chance(4) * trip, trip)
        if (age < 0.15) continue
        const flown = speed * age
        // The bobbing comes in over the first second, so the seed leaves from the ball and not
        // from beside it.
        at = [ball[0] + way * flown, ball[1] - 0.38 * flown + 14 * u * bob * clamp(age)]
      } else {
        const x = chance(3) * W + way * speed * (ltb + 8 * chance(4))
        const y = H * (0.12 + 0.76 * chance(5)) - (18 + 20 * chance(6)) * u * ltb + 18 * u * bob
        at = [reentering(x, W, 60 * u), reentering(y, H, 40 * u)]
      }
      // Unlike the maple leaves, a seed near the lyric is dropped whole and not faded, because all
      // seeds share the same three strokes below and their opacity.
      if (clearOf(box, ...at, 14 * u, 26 * u) < 0.6) continue

      const scale = (0.8 + 0.5 * chance(9)) * u * E.outCubic((lt - 0.35 * chance(1)) / 0.4)
      const tilt = 12 * way + 18 * Math.sin(1.2 * ltb + i)
      // Takes two points in the seed's own space, where the shaft runs up from 2 to -24 and the
      // seed hangs below, down to 10.
      const line = (...ends: [Point, Point]): Segment => {
        const [[x0, y0], [x1, y1]] = placedPts(ends, ...at, tilt, scale)
        return [x0, y0, x1, y1]
      }
      hairs.push(line([0, 2], [0, -24]))
      // Thirteen filaments fan out over the top of the shaft, the middle one straight up.
      for (let angle = -174; angle <= -6; angle += 14) {
        const [x, y] = pointAt(0, 0, angle, 17)
        const filament = line([0, -24], [x, 0.75 * y - 24])
        hairs.push(filament)
        tips.push([filament[2], filament[3], 1.1 * scale])
      }
      seeds.push(line([0, 2], [0, 10]))
    }

    if (big) {
      const g = E.outCubic(lt / 0.5)
      const stem = Array.from({ length: 13 }, (_, i): Point => {
        // `g` scales the whole curve, so the stem rises from below the frame as it bends, and its
        // last point carries the head along.
        const f = (g * i) / 12
        return [ball[0] - way * 8 * u * Math.sin(2 * f), lerp(H + 4 * u, ball[1], f)]
      })
      const head = stem[12]
      brush.stroke(stem, sc.sub, 1.6 * u, 0.9, ROUND)
      brush.dots([[...head, 4 * u * g]], sc.sub)
      for (let k = 0; k < 30; k++) {
        // The draw depends on the seed and the spoke alone, so the same gaps stay from frame to
        // frame.
        if (r(seed, k, 44) < 0.25) continue // flown already
        const spoke = ray(...head, 12 * k, 0, 30 * u * g)
        hairs.push(spoke)
        tips.push([spoke[2], spoke[3], 1.3 * u])
      }
    }
    brush.segs(hairs, sc.fg, hair(0.9), 0.7)
    brush.dots(tips, sc.fg, 0.8)
    brush.segs(seeds, sc.accent, 2.2 * u, 0.9, ROUND)
  },
})

/** Smoke curls up behind the lyric in fine strands: from a stick of incense, or out of nowhere. */
export const smoke = motif({
  name: '煙',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, u, margin, dark }, brush, P) {
    const incense = P.v % 2 === 1
    const tip: Point = [P.right ? 0.88 * W : 0.12 * W, H - margin - 90 * u]
    if (incense) {
      brush.segs([[...tip, tip[0] + 1.5 * u, H - 0.4 * margin]], sc.sub, 2 * u, 0.8)
      brush.dots([[...tip, 6 * u]], sc.accent, 0.15 * (0.7 + 0.3 * Math.sin(7 * ltb)))
      brush.dots([[...tip, 2.4 * u]], sc.accent)
    }
    // In units of 8 below, the strands grow to 72% of the frame's height in the first second.
    const risen = 0.72 * H * E.outCubic(lt)
    for (let wisp = 0; wisp < (incense ? 1 : 2 + (P.n % 2)); wisp++) {
      const seed = P.seed + 31 * wisp
      const [x, y] = incense ? tip : [W * rr(0.15, 0.85, P.seed, wisp, 1), H + 10 * u]
      for (let j = 0; j < 4; j++) {
        const strand: Point[] = []
        for (let d = 0; d <= risen / u; d += 8) {
          const curl =
            noise1(d / 130 - 0.8 * ltb + 0.45 * j, seed) + 0.4 * Math.sin(d / 75 - 1.5 * ltb + 0.8 * j)
          // The strands fan out and sway more as they rise: the curl is scaled by 6 units at the
          // foot and by 74 at a height of 400.
          strand.push([x + ((j - 1.5) * 0.035 * d + (6 + 0.17 * d) * curl) * u, y - d * u])
        }
        const quarter = strand.length / 4
        for (let q = 0; q < 4; q++) {
          // A piece takes in the first point of the next, so there is no gap where the opacity
          // steps down, from 0.6 to 0.47, 0.34 and 0.21 before the other factors.
          const piece = strand.slice(Math.floor(q * quarter), Math.floor((q + 1) * quarter) + 1)
          const a = (dark ? 0.5 : 0.6) * (0.6 - 0.13 * q) * (1 - 0.18 * j)
          brush.stroke(piece, dark ? sc.fg : sc.sub, (1.7 - 0.25 * j) * u, a, ROUND)
        }
      }
    }
  },
})

/** Fireflies wander about the lyric, glow and go out, and never cross it. */
export const fireflies = motif({
  name: '蛍',
  tags: ['emotional', 'calm'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { seed, n }) {
    const { W, H, sc, lt, ltb, u, box, margin, dark } = env
    // The second accent is used only on a dark scheme, and only if it is at least as light as the
    // first.
    const color = dark && lum(sc.accent2) >= lum(sc.accent) ? sc.accent2 : sc.accent
    for (let i = 0; i < Math.min(16, 9 + 2 * n); i++) {
      const chance = (salt: number) => r(seed, i, salt)
      // The place depends on time alone, so the streak below can ask where the firefly was a
      // quarter of a second ago without any stored state.
      const at = (t: number): Point => {
        const angle = 2 * Math.PI * chance(2) + 1.6 * noise1(0.18 * t + 3.1 * i, seed)
        const reach = 0.55 + 0.45 * chance(3) + 0.12 * noise1(0.3 * t + 5.3 * i, seed + 1)
        const x = box.mx + Math.cos(angle) * (W / 2 - margin) * reach
        const y = box.my + Math.sin(angle) * (H / 2 - margin) * reach
        // The path is centred on the lyric's box, which may lie off the middle of the frame, so
        // the clamp keeps at least half a margin from the edges.
        return [clamp(x, margin / 2, W - margin / 2), clamp(y, margin / 2, H - margin / 2)]
      }
      const here = at(ltb)
      const near = clearOf(box, ...here, 10 * u, 34 * u)
      // The negative half of the sine is cut off, so a firefly is out for half of its cycle, and
      // squaring makes it light up softly. The 0.15 on the next line leaves a faint glow in
      // between.
      const blink = Math.max(0, Math.sin(ltb * (1.6 + 1.4 * chance(4)) + 6 * chance(5))) ** 2
      const a = clamp((lt - 0.4 * chance(1)) / 0.4) * near * (0.85 * blink + 0.15)
      if (near <= 0.02) continue
      brush.dots([[...here, 20 * u]], color, 0.1 * a)
      brush.dots([[...here, 8.5 * u]], color, 0.26 * a)
      brush.segs([[...at(ltb - 0.25), ...here]], color, 1.2 * u, 0.2 * a, ROUND)
      // The core stays brighter than the halo, but still goes to 0 with it: at a = 0.1 it is 0.415
      // * 0.3, about 0.12, and from a third upwards the second factor is 1.
      brush.dots([[...here, 3 * u]], color, (0.35 + 0.65 * a) * Math.min(1, 3 * a))
    }
  },
})
