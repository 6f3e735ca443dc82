/** The sky: moons, clouds, mist, stars and sunlight. */
import type { DecorParams, Point } from '../../contract'
import { clamp, E, h, lerp, r, rr } from '../../core'
import {
  type AccentEnv,
  arcPts,
  type Brush,
  clipped,
  cross,
  type Disc,
  ellipsePts,
  freeRects,
  part,
  placedPts,
  pointAt,
  type Rect,
  ROUND,
  ray,
  spot,
  styleFont,
  wrap,
} from '../../kit'
import { motif } from './kit'

/** The bumps of a cloud in old prints: where along it, and how large for its height. */
const BUMPS = [
  [0.22, 0.5],
  [0.48, 0.78],
  [0.74, 0.55],
  [0.9, 0.32],
]

/** Such a cloud on a base line from (x, y), and the curl at its left end. */
const curledCloud = (x: number, y: number, length: number, height: number) => ({
  top: Array.from({ length: 45 }, (_, i): Point => {
    // The 45 points include both ends of the base line, so the top closes along it into a shape
    // that can be filled.
    const at = (length * i) / 44
    // Each bump is a circle centred on the base line, and this is the square of its height above
    // `at`; the tallest one wins. Where no circle reaches, the 0 keeps the line on the base. With
    // length 3.3 and height 0.7, the second bump peaks 0.546 up at 1.584, and the line stays flat
    // until 0.376.
    const covering = BUMPS.map(([f, radius]) => (radius * height) ** 2 - (at - f * length) ** 2)
    return [x + at, y - Math.sqrt(Math.max(0, ...covering))]
  }),
  curl: Array.from({ length: 31 }, (_, i): Point => {
    // The spiral makes 400 degrees, a little over one turn, while its radius shrinks from 0.3 to
    // 0.066 of the height. It starts at 90 degrees so that it grows out of the base line.
    const [dx, dy] = pointAt(0, 0, 90 + (400 * i) / 30, 0.3 * height * (1 - (0.78 * i) / 30))
    return [x - 0.05 * height - 1.1 * dx, y - 0.3 * height + dy]
  }),
})

/** A moon about the origin, lit on its left. */
const crescent = (radius: number): Point[] => [
  ...arcPts(0, 0, radius, 60, 300, 40),
  ...ellipsePts(0.42 * radius, 0, 0.62 * 1.12 * radius, 0.93 * radius, 0, 300, 60, 40),
]

/** A full or crescent moon within a halo; a curling cloud drifts across it, and a smaller one above. */
export const tsukiKumo = motif({
  name: '月に雲',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { W, sc, lt, ltb, short, u, hair, dark } = env
    const radius = 0.064 * short
    const place = spot(env, 4.6 * radius, 2.9 * radius, P, 24 * u)
    const brush = given.faintUnless(place.ok)
    // The moon moves off the place's middle towards the nearer side of the frame, and the cloud
    // later comes in from the opposite direction.
    const side = place.cx < W / 2 ? -1 : 1
    const cx = place.cx + 0.9 * radius * side
    const cy = place.y + 1.3 * radius

    const e = E.outCubic(lt / 0.6)
    const grown = radius * (0.85 + 0.15 * e)
    const moon = P.v % 2 ? crescent(grown) : arcPts(0, 0, grown, 0, 360, 64)
    brush.polys([placedPts(moon, cx, cy)], dark ? sc.fg : sc.accent, 0.95 * e)
    const halo = E.inOutCubic((lt - 0.1) / 0.7)
    // The inner halo closes into a full circle, while the outer one stops after 200 degrees and
    // stays open.
    brush.arcs([[cx, cy, 1.28 * radius, -90, 360 * halo - 90]], sc.sub, hair(), 0.5)
    brush.arcs([[cx, cy, 1.5 * radius, 90, 200 * halo + 90]], sc.sub, hair(0.8), 0.3)

    const length = 3.3 * radius
    const height = 0.7 * radius
    // The sine is a lasting sway of up to 0.35 radii. The last term is the entrance, an offset of
    // 1.4 radii that is gone once `e` reaches 1.
    const drift = 0.35 * radius * Math.sin(0.5 * ltb + 6 * P.r) - side * (1 - e) * 1.4 * radius
    const start = cx - 0.55 * length + drift
    const near = curledCloud(start, cy + 0.62 * radius, length, height)
    const written = E.inOutCubic((lt - 0.2) / 0.7)
    // Filling in the background colour hides the part of the moon behind the cloud, so this must
    // come after moon and halo but before the cloud's own lines. The fill is complete when half of
    // the outline is written.
    brush.polys([near.top], sc.bg, clamp(2 * written))
    const lines = [near.top, near.curl].map((pts) => part(pts, 0, written))
    brush.strokes(lines, sc.fg, hair(1.4), 0.9, ROUND)
    // The inner contour is the top line again, lowered and without its ends, so that it stays
    // within the cloud.
    const within = near.top.slice(6, 40).map(([x, y]): Point => [x, y + 0.28 * height])
    brush.stroke(part(within, 0, written), sc.sub, hair(), 0.5)

    // The far cloud sways against the near one at 0.6 of its drift. The 0.275 is half of its 0.55
    // length, which turns the wanted middle into a left end. It gets no fill, so it covers
    // nothing.
    const farX = cx + 0.2 * radius * side - 0.6 * drift - 0.275 * length
    const far = curledCloud(farX, cy - 0.9 * radius, 0.55 * length, 0.55 * height)
    const later = E.inOutCubic((lt - 0.35) / 0.7)
    const outline = [far.top, far.curl].map((pts) => part(pts, 0, later))
    brush.strokes(outline, sc.sub, hair(1.1), 0.7, ROUND)
  },
})

/**
 * Mist in stepped bands with round ends, as on gilded screens, drifts in from both sides behind the lyric.
 */
export const kasumi = motif({
  name: '霞',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, short, u, hair, dark }, brush, { seed, n, right }) {
    const height = 0.046 * short
    const step = 0.8 * height
    const count = n % 2 ? 3 : 2
    for (let k = 0; k < count; k++) {
      const chance = (salt: number) => r(seed, k, salt)
      // Successive bands take opposite sides, and `right` decides which side goes first.
      const side = (k + Number(right)) % 2 ? 1 : -1
      const e = E.outCubic((lt - 0.12 * k) / 0.8)
      const w = W * (0.34 + 0.22 * chance(1))
      // At rest a band's middle is 0.2 to 0.38 of the width from the frame's middle; it enters
      // from 0.25 further out, then creeps slowly outwards again.
      const away = 0.2 + 0.18 * chance(3) + 0.25 * (1 - e)
      const cx = W * (0.5 + side * away) + side * 7 * u * ltb
      // Each band has its own equal share of the height and strays by at most 0.08 H from the
      // middle of it. With two bands, the middles lie about 0.25 H and 0.75 H.
      const top = H * ((k + 0.5) / count + 0.16 * (chance(2) - 0.5)) - height / 2
      const bottom = top + height

      const upper = w * (0.45 + 0.2 * chance(4))
      const off = (chance(5) < 0.5 ? -0.22 : 0.22) * w
      const left = cx + off - upper / 2
      // The fifth number is the corner radius, half the height for round ends. The steps reach a
      // little into the main band, so that no seam shows between them.
      const band: Rect[] = [
        [cx - w / 2, top, w, height, height / 2],
        [left, top - step + 1, upper, step + 2, step / 2],
      ]
      if (chance(7) < 0.6) {
        const lower = w * (0.3 + 0.2 * chance(6))
        // The lower step is shifted the opposite way to the upper one, which gives the band its
        // staggered outline.
        band.push([cx - 0.8 * off - lower / 2, bottom - 1, lower, 0.85 * step + 2, 0.42 * step])
      }
      brush.rects(band, sc.dim, (dark ? 0.9 : 0.75) * e)

      const ridge: Point[] = [
        [left + step / 2, top - step + 1],
        [left + upper - step / 2, top - step + 1],
      ]
      const foot: Point[] = [
        [cx + w / 2 - height / 2, bottom],
        [cx - w / 2 + height / 2, bottom],
      ]
      // The lines start 0.3 and 0.4 after their own band does. They span only the straight stretch
      // between the round ends, the upper one written from the left and the lower from the right.
      const drawn = (from: number) => E.inOutCubic((lt - from - 0.12 * k) / 0.6)
      brush.stroke(part(ridge, 0, drawn(0.3)), sc.accent, hair(1.2), 0.75 * e)
      brush.stroke(part(foot, 0, drawn(0.4)), sc.accent, hair(1.2), 0.7 * 0.75 * e)
    }
  },
})

/** The puffs of a cumulus cloud 1 wide: how far from its middle, how large, how many radii above its base. */
const PUFFS = [
  [-0.38, 0.15, 0.3],
  [-0.21, 0.22, 0.5],
  [0.02, 0.26, 0.75],
  [0.23, 0.2, 0.5],
  [0.39, 0.13, 0.3],
  [-0.07, 0.19, 1.35],
]

/** The circles that make a cloud on the line y = base, and what is to be seen of their outlines. */
const cumulus = (cx: number, base: number, w: number, seed: number) => {
  // Sizes vary by up to a tenth but depend only on the seed and the index, so the cloud keeps its
  // shape from frame to frame.
  const circles = PUFFS.map(([at, size, height], i): Disc => {
    const radius = size * w * rr(0.9, 1.1, seed, i, 1)
    return [cx + at * w, base - height * radius, radius]
  })
  const lines: Point[][] = []
  for (const circle of circles) {
    // Walking round the circle, a run of visible points is collected and closed off whenever a
    // point falls below the base or inside another circle. One circle can thus yield several
    // separate lines.
    let line: Point[] = []
    for (const point of [...arcPts(...circle, 180, 360, 40), ...arcPts(...circle, 0, 180, 20)]) {
      const [px, py] = point
      const covered = circles.some((other) => {
        // The half unit of tolerance keeps points that lie barely inside a neighbour, so that the
        // outlines still meet where two circles cross.
        return other !== circle && Math.hypot(px - other[0], py - other[1]) < other[2] - 0.5
      })
      if (py <= base && !covered) line.push(point)
      else if (line.length) {
        lines.push(line)
        line = []
      }
    }
    lines.push(line)
  }
  const feet = circles.flatMap(([x, y, radius]) => {
    // Half the chord that the base line cuts from the circle. With radius 10 and the middle 5
    // above the base it is about 8.66. The last puff sits 1.35 radii up, never touches the base
    // and so gives no feet.
    const half = Math.sqrt(Math.max(0, radius ** 2 - (base - y) ** 2))
    return half ? [x - half, x + half] : []
  })
  lines.push([
    [Math.min(...feet), base],
    [Math.max(...feet), base],
  ])
  return { circles, lines }
}

/** Puffy clouds in line art drift through the widest free band about the lyric. */
export const cloudPuffs = motif({
  name: '雲',
  tags: ['calm', 'pop', 'emotional'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, brush, { seed, n, right }) {
    const { ctx, sc, lt, ltb, u, hair } = env
    // Bands above or below the lyric will do in any shape, those beside it only if they are taller
    // than wide.
    const sky = freeRects(env, 20 * u).find(
      (band) => band.side === 't' || band.side === 'b' || band.h > band.w,
    )
    if (!sky) return
    const count = n % 2 ? 3 : 2
    for (let i = 0; i < count; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const wanted = clamp(0.42 * sky.w * (0.6 + 0.4 * chance(1)), 90 * u, 260 * u)
      // A cloud needs up to 0.56 of its width in height, so a band 84 high allows at most 150.
      // Below 50 `u` it is left out rather than drawn tiny.
      const full = Math.min(wanted, sky.h / 0.56)
      const q = E.outBack((lt - 0.12 * i) / 0.45, 1.5)
      if (full < 50 * u || q <= 0) continue
      const way = (right ? 1 : -1) * (i % 2 ? -1 : 1) // each against the one before
      const lane = sky.w * ((i + 0.5) / count + 0.25 * (chance(2) - 0.5))
      const drift = way * (6 + 8 * chance(3)) * u * ltb
      // The middle wraps at 0.2 of a width beyond either end of the band. Clouds that are not
      // wholly inside are skipped below, so the jump from one end to the other is never seen.
      const cx = sky.x - 0.2 * full + wrap(lane + drift + 0.2 * full, sky.w + 0.4 * full)
      const fromEnd = Math.min(cx - sky.x, sky.x + sky.w - cx) - full / 2
      if (fromEnd < 0) continue
      const bob = 2 * u * Math.sin(0.8 * ltb + i)
      // The tallest puff can rise to 0.5005 of the width, which fits in the 0.52 kept above the
      // base; `chance(4)` shares out only the height left over.
      const base = sky.y + 0.52 * full + chance(4) * Math.max(0, sky.h - 0.56 * full) + bob

      const w = full * (0.6 + 0.4 * q)
      const { circles, lines } = cumulus(cx, base, w, seed + i)
      // The circles reach below the base, so the fill is clipped there to give the cloud a flat
      // underside.
      clipped(ctx, cx - w, base - w, 2 * w, w, () => brush.dots(circles, sc.dim, 0.5))
      brush.strokes(lines, sc.fg, hair(1.6, 1.2), 0.9, ROUND)
      // The third of `PUFFS` is the largest, and it carries the shading arc; reordering that table
      // would move the arc.
      const [x, y, radius] = circles[2]
      const shade = [x - 0.1 * radius, y + 0.12 * radius, 0.55 * radius, 200, 290] as const
      brush.arcs([shade], sc.sub, hair(), 0.6)
    }
  },
})

/**
 * Radius in `u` and opacity by size; the index matches the groups in `stars`.
 */
const STARS = [
  { radius: 1.2, a: 0.45 },
  { radius: 1.9, a: 0.65 },
  { radius: 2.8, a: 0.9 },
]

/** Every 2.4 seconds a star shoots down across the upper sky, with a tail that thins out. */
const drawShootingStar = (
  { W, H, ltb, short, u }: AccentEnv,
  brush: Brush,
  P: DecorParams,
  color: string,
) => {
  const { seed } = P
  const since = ltb - 0.6 - 0.8 * P.r
  const cycle = Math.floor(since / 2.4)
  // The flight fills only the first 0.55 of each cycle. At `since` 5 the cycle is 2 and 0.2 of it
  // has passed, so `t` is about 0.36; from 1 on nothing is drawn until the next cycle.
  const t = (since - 2.4 * cycle) / 0.55
  if (since < 0 || t >= 1) return
  // With the cycle in the seed, each star gets a new start and direction but keeps them throughout
  // its flight.
  const start: Point = [W * rr(0.15, 0.85, seed, cycle, 1), H * rr(0.05, 0.4, seed, cycle, 2)]
  const way = r(seed, cycle, 3) < 0.5 ? 25 : 155
  const head = 0.35 * short * E.outCubic(t)
  // The tail has no length at either end of the flight and is longest halfway. It is drawn in six
  // pieces, each thinner and fainter than the one before it.
  const tail = 0.35 * 0.35 * short * Math.sin(Math.PI * t)
  for (let j = 0; j < 6; j++) {
    const left = 1 - j / 6
    const piece = ray(...start, way, head - (tail * j) / 6, head - (tail * (j + 1)) / 6)
    brush.segs([piece], color, 1.4 * u * left, 0.8 * left, ROUND)
  }
}

/** A night sky behind the lyric: stars of three sizes twinkle, and now and then one shoots across. */
export const starField = motif({
  name: '星空',
  tags: ['calm', 'emotional'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw(env, given, P) {
    const { W, H, sc, lt, ltb, u, hair, dark } = env
    const { seed } = P
    const color = dark ? sc.fg : sc.sub
    const brush = given.fainter(dark ? 1 : 0.7)
    const stars: Disc[][] = [[], [], []]
    for (let i = 0; i < Math.min(160, 90 + 25 * P.n); i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const there = clamp((lt - 0.5 * chance(1)) / 0.3)
      const twinkle = 0.5 + 0.5 * Math.sin(ltb * (1.5 + 3 * chance(4)) + 6 * chance(5))
      // Both tests read the same value, so about 60% of the stars are small, 30% medium and 10%
      // large.
      const size = chance(6) < 0.6 ? 0 : chance(6) < 0.9 ? 1 : 2
      const at: Point = [W * chance(2), H * chance(3)]
      stars[size].push([...at, STARS[size].radius * u * (0.6 + 0.4 * twinkle) * there])
      // About half of the large stars also get a cross, which grows and brightens with the
      // twinkle.
      if (size < 2 || chance(7) >= 0.5) continue
      const flare = twinkle * there
      brush.segs(cross(...at, (7 + 7 * flare) * u), color, hair(0.8), 0.5 * flare)
    }
    for (const [i, { a }] of STARS.entries()) brush.dots(stars[i], color, a)

    drawShootingStar(env, brush, P, color)
  },
})

/**
 * The order must match the phases of `litPart`, since one index serves both.
 */
const PHASES = ['新月', '三日月', '上弦', '十三夜', '満月', '居待月', '下弦', '有明']

/** What of the moon is lit in a phase, 0 to 7 from new moon on: about the origin, 1 in radius. */
const litPart = (phase: number): Point[] => {
  const side = phase <= 4 ? 1 : -1
  const dark = Math.cos((Math.PI * phase) / 4) // where the shadow's edge stands, of the lit half's radius
  const half = arcPts(0, 0, 1, -90, 90, 16)
  // The way back along the half circle is squeezed to form the shadow's edge. Phase 0 gives 1, so
  // both edges coincide and nothing is lit; phase 2 gives 0, a straight edge; phase 4 gives -1, a
  // full disc. Later phases are the same shapes mirrored.
  const edge = half.toReversed().map(([x, y]): Point => [x * dark, y])
  return [...half, ...edge].map(([x, y]) => [side * x, y])
}

/** Over the lyric or, for `low`, under it; on its other side near the frame's edge; else anywhere. */
const rowSpot = (env: AccentEnv, width: number, height: number, P: DecorParams) => {
  const { W, H, u, box, margin } = env
  const gap = 26 * u
  const topOf = (under: boolean) => (under ? box.y1 + gap : box.y0 - gap - height)
  const keeps = (top: number, free: number) => top >= free && top + height <= H - free
  // The wanted side must leave 0.6 of the margin free. If it doesn't, the other side is tried, and
  // the looser 0.4 is then enough before `spot` has to find a place.
  const y = topOf(keeps(topOf(P.low), 0.6 * margin) ? P.low : !P.low)
  if (!keeps(y, 0.4 * margin)) return spot(env, width, height, P, gap)
  return { x: clamp(box.mx - width / 2, margin, W - margin - width), y, ok: true }
}

/** The phases of the moon in a row over the lyric; a ring slides to tonight's, and its name is told. */
export const moonPhases = motif({
  name: '月齢',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, st, lt, cut, short, u, hair, small } = env
    const radius = 0.025 * short
    const pitch = 2.8 * radius
    const size = 0.95 * small
    const w = 7 * pitch + 2 * radius
    const place = rowSpot(env, w, 2 * radius + 2.6 * size, P)
    const brush = given.faintUnless(place.ok)
    const x = place.x + radius
    const y = place.y + radius

    const moons = PHASES.map((_, k): Disc => {
      return [x + k * pitch, y, radius * E.outBack((lt - 0.05 * k) / 0.3, 1.8)]
    })
    brush.rings(moons, sc.sub, hair(), 0.8)
    // The new moon is skipped because its lit part has no area, hence the `i + 1`. Each shape is
    // scaled by its ring's current radius, so the two grow together.
    const lit = moons.slice(1).map(([mx, my, grown], i) => placedPts(litPart(i + 1), mx, my, 0, grown))
    brush.polys(lit, sc.fg, 0.92)

    // Taken from the cut's seed, the phase stays the same for the whole cut.
    const tonight = h(cut.seed, 3) % 8
    const at = tonight * E.inOutCubic((lt - 0.25) / 0.7)
    const ringX = x + at * pitch
    brush.rings([[ringX, y, 1.45 * radius]], sc.accent, hair(1.6, 1.2), E.outExpo((lt - 0.2) / 0.3))
    const rule = y + 1.8 * radius
    brush.segs([[place.x, rule, place.x + w * E.outExpo((lt - 0.1) / 0.5), rule]], sc.sub, hair(), 0.5)
    brush.segs([[ringX, rule - 3 * u, ringX, rule + 3 * u]], sc.accent, hair(1.4))
    // While the ring slides, the label names the moon nearest to it, at half strength; it
    // brightens only after 0.9, when the phase reached by then is settled.
    brush.label(PHASES[Math.round(at)], ringX, rule + 1.1 * size, {
      font: styleFont(st, 'serif'),
      size,
      align: 'center',
      color: sc.fg,
      track: 0.2,
      alpha: lerp(0.5, 1, clamp((lt - 0.9) / 0.3)),
    })
  },
})

/** Broad rays turn about a sun that stands just outside the frame, behind the lyric. */
export const sunRays = motif({
  name: '陽射し',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, short, hair, dark }, brush, P) {
    // Every third variant puts the sun below the middle of the bottom edge, the others just beyond
    // a corner.
    const [x, y] =
      P.v % 3 === 2 ? [0.5 * W, 1.08 * H] : [P.right ? 1.02 * W : -0.02 * W, P.low ? 1.03 * H : -0.03 * H]
    const count = 16 + 4 * P.n
    // A little more than the frame's diagonal, so that rays from a corner still cover the opposite
    // one.
    const reach = 1.05 * Math.hypot(W, H) * E.outCubic(lt / 0.8)
    const turn = 30 * P.r + (P.right ? -2.2 : 2.2) * ltb
    const rays = Array.from({ length: count }, (_, i): Point[] => {
      const angle = turn + (360 * i) / count
      // Each ray is half as wide as the spacing, so rays and gaps are equal. With `n` 2 there are
      // 24 rays, 15 degrees apart and 7.5 wide.
      return [[x, y], pointAt(x, y, angle, reach), pointAt(x, y, angle + 180 / count, reach)]
    })
    if (P.accent) brush.polys(rays, sc.accent, dark ? 0.07 : 0.09)
    else brush.polys(rays, sc.dim, dark ? 0.45 : 0.6)

    const radius = 0.13 * short * E.outBack(lt / 0.5, 1.4)
    brush.rings([[x, y, radius]], sc.accent, hair(1.4), 0.5)
    brush.rings([[x, y, 1.18 * radius]], sc.accent, hair(), 0.25)
    brush.dots([[x, y, 0.8 * radius]], sc.accent, 0.12)
  },
})
