/** Waves, rain and bubbles. */
import type { Point } from '../../contract'
import { clamp, DEG, E, lerp, r, rr } from '../../core'
import {
  type AccentEnv,
  bezierPts,
  type Disc,
  ellipsePts,
  hitBB,
  part,
  pointAt,
  ROUND,
  ray,
  type Segment,
  wrap,
} from '../../kit'
import { motif } from './kit'

/** The lines of a breaking wave w x h whose top stands over (x, y). */
const breaker = (x: number, y: number, w: number, h: number) => {
  // The curl's centre is 0.6h above the foot and its radius 0.4h, so its top lies exactly at y -
  // h, where `back` ends.
  const middle = y - 0.6 * h // of the curl
  const back = bezierPts([x - w / 2, y], [x - 0.18 * w, y], [x - 0.28 * w, y - h], [x, y - h], 16)
  // The curl leaves the top at turn 0 and keeps its full radius for a quarter turn, to the point
  // where `face` begins. From there it winds inwards: at turn 260 the radius is 0.4h * 0.6 =
  // 0.24h, and at the final 430 it is 0.08h.
  const curl = Array.from({ length: 30 }, (_, i): Point => {
    const turn = (430 * (i + 1)) / 30
    return pointAt(x, middle, turn - 90, 0.4 * h * (1 - 0.8 * Math.max(0, (turn - 90) / 340)))
  })
  const water = [0.7, 0.44].map((k) => {
    const from: Point = [x - w / 2 + 0.12 * w * (1 - k), y]
    return bezierPts(
      from,
      [x - 0.2 * w, y],
      [x - 0.24 * w, y - k * h],
      [x - 0.02 * w, y - (k - 0.08) * h],
      12,
    )
  })
  // Crest and face stay separate lines so that both can be drawn on at once. The face ends at x +
  // w / 2, where the back of a neighbour one width on has its foot.
  return {
    crest: [...back, ...curl],
    face: bezierPts(
      [x + 0.4 * h, middle],
      [x + 0.42 * h, middle + 0.35 * h],
      [x + 0.3 * w, y],
      [x + w / 2, y],
      12,
    ),
    water,
  }
}

/** A row of curling waves, as in old prints, rises along the foot of the frame and throws up spray. */
export const namiGashira = motif({
  name: '波頭',
  tags: ['emotional', 'editorial', 'graphic'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, brush, P) {
    const { W, H, sc, lt, ltb, pOut, short, u, hair, box, margin } = env
    const sea = H - 0.6 * margin
    const room = sea - box.y1 - 26 * u
    // Below this room nothing is drawn. Above it, h takes at most 0.72 of the room, so even the
    // highest spray, about 1.2h + 3u over the base, stays under the lyric.
    if (room < 34 * u) return
    const h = Math.min(0.085 * short, 0.72 * room)
    const w = 2.3 * h
    // Larger y is lower: the row starts 1.2h down and comes up within 0.6 s, then sinks by 0.8h as
    // `pOut` runs to 1.
    const base = sea + (1 - E.outCubic(lt / 0.6)) * 1.2 * h + E.inCubic(pOut) * 0.8 * h
    const run = wrap((P.right ? 16 : -16) * u * ltb, w)
    const drawn = E.inOutCubic((lt - 0.05) / 0.8)

    const waves: Point[][] = []
    const water: Point[][] = []
    const spray: Disc[] = []
    // Before `run` is added, centres go from -1.5w to at least W + 0.5w, so the sideways drift
    // opens no gap at either edge.
    for (let i = -1; i <= Math.ceil(W / w) + 1; i++) {
      const x = (i - 0.5) * w + run
      const y = base + 0.04 * h * Math.sin(1.6 * ltb + 0.9 * i)
      const height = h * (0.82 + 0.18 * Math.sin(1.7 * i + 6 * P.r))
      const wave = breaker(x, y, w, height)
      waves.push(part(wave.crest, 0, drawn), part(wave.face, 0, drawn))
      water.push(...wave.water.map((line) => part(line, 0, drawn)))
      for (let k = 0; k < 4; k++) {
        const twinkle = 0.5 + 0.5 * Math.sin(5 * ltb + 3 * i + 2 * k)
        const dx = 0.36 * height + (0.12 * k + 0.06) * 0.45 * w
        const dy = (k % 2 ? 1.1 : 1.2) * height + 1.5 * u * k
        spray.push([x + dx, y - dy, (1.2 + 1.2 * twinkle) * u])
      }
    }
    brush.strokes(waves, sc.fg, hair(1.5), 0.9, ROUND)
    brush.strokes(water, sc.sub, hair(), 0.6, ROUND)
    // Spray waits for the crests: it is invisible until `drawn` passes 0.8, at half strength at
    // 0.9 and full at 1.
    brush.dots(spray, sc.accent, 0.9 * clamp((drawn - 0.8) / 0.2))
    const seaLevel: Segment = [margin / 2, base + 3 * u, W - margin / 2, base + 3 * u]
    brush.segs([seaLevel], sc.sub, hair(0.8), 0.5 * drawn)
  },
})

/** Raindrops fall on a sheet of water behind the lyric, and rings spread from each. */
export const rainRipples = motif({
  name: '雨の波紋',
  tags: ['calm', 'emotional'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, u, hair, dark }, given, { seed, n }) {
    const rings: Point[][][] = [[], [], []] // the faintest first
    const streaks: Segment[] = []
    for (let i = 0; i < 9 + 3 * n; i++) {
      const period = 1.5 + 0.9 * r(seed, i, 1)
      // A random head start within the period keeps the drops from falling in step.
      const time = ltb + period * r(seed, i, 2)
      const cycle = Math.floor(time / period)
      const since = time - cycle * period - 0.22 // since it landed
      // The cycle is part of the key, so a drop keeps its place and size throughout one fall but
      // gets new ones for the next.
      const chance = (salt: number) => r(seed, i, cycle, salt)
      // 0 is the most distant drop (0.6H, scale 0.45) and 1 the nearest (0.97H, scale 1). The
      // square term favours distance: a chance of 0.5 gives 0.425.
      const far = 0.3 * chance(4) ** 2 + 0.7 * chance(4)
      const depth = 0.45 + 0.55 * far
      const x = W * rr(0.03, 0.97, seed, i, cycle, 3)
      const y = H * lerp(0.6, 0.97, far)
      if (since < 0) {
        // `since` is negative here: at -0.11 the streak's tip is 0.09H above the landing point,
        // and it reaches y just as the rings begin.
        const end = y + (since / 0.22) * 0.18 * H
        streaks.push([x, end - 26 * u * depth, x, end])
        continue
      }
      for (let j = 0; j < 3; j++) {
        const p = (since - 0.14 * j) / 1.1
        if (p <= 0 || p >= 1) continue
        const radius = (70 + 90 * chance(5)) * u * depth * E.outCubic(p) * (1 - 0.18 * j)
        const strength = (1 - p) ** 1.4
        const flat = 0.26 * (0.8 + 0.4 * depth) * radius
        const ring = ellipsePts(x, y, radius, flat, 0, 0, 360, 36)
        // Rings are grouped by strength so that one stroke call with one alpha serves each group:
        // p = 0.2 gives 0.73 and the strongest group, p = 0.5 gives 0.38 and the middle one.
        rings[strength > 0.6 ? 2 : strength > 0.3 ? 1 : 0].push(ring)
      }
    }
    const brush = given.fainter(E.outCubic(lt / 0.4) * (dark ? 0.55 : 0.6))
    const color = dark ? sc.fg : sc.sub
    for (const [i, a] of [0.22, 0.5, 0.8].entries()) brush.strokes(rings[i], color, hair(1.1), a)
    brush.segs(streaks, color, hair(1.1), 0.6, ROUND)
  },
})

/**
 * Bubble i of those that rise over and over, from below the frame or blown from the lyric's upper edge:
 * where it is, seconds `since` it started, the `life` after which it pops, and how far it has swollen.
 */
const bubbleAt = ({ W, H, lt, ltb, u, box, margin }: AccentEnv, seed: number, i: number) => {
  const pad = 10 * u
  const blown = r(seed, i, 9) < 0.4 && box.y0 - margin > pad + 30 * u
  const [first, second] = [r(seed, i, 1), r(seed, i, 2)]
  const period = blown ? 2.2 + 1.2 * first : 3.4 + 1.6 * first
  // Blown bubbles wait their turn, hence the null below while time is negative; the others begin
  // part of the way through a cycle, so some are already up at the start.
  const time = blown ? ltb - 0.1 - 1.4 * second : ltb + period * second
  if (time < 0) return null
  const cycle = Math.floor(time / period)
  const since = time - cycle * period
  const chance = (salt: number) => r(seed, i, cycle, salt)

  const radius = (14 + 30 * chance(3) ** 2) * u * (blown ? 0.8 : 1)
  const speed = (blown ? 45 + 40 * chance(4) : 60 + 60 * chance(4)) * u
  let x = margin + (W - 2 * margin) * chance(5)
  let start = H + radius + pad
  // Life ends at least 0.4 s before the period does, and 0.3 s for blown bubbles. The pop in
  // `bubbles` takes 0.24 s, so a smaller reserve would cut it off.
  let life = 2.2 + chance(6) * (period - 2.6)
  if (blown) {
    // The inner maximum keeps the range from reversing when the lyric is narrower than the bubble.
    x = lerp(box.x0 + radius, Math.max(box.x0 + radius, box.x1 - radius), chance(5))
    start = box.y0 - radius - pad
    life = Math.min(period - 0.3, (start + radius) / speed)
  } else if (x + radius + 16 * u > box.x0 - pad && x - radius - 16 * u < box.x1 + pad) {
    // A bubble whose path, with 16u of sway on either side, would meet the lyric pops once its top
    // is `pad` below it.
    life = Math.min(life, (start - box.y1 - pad - radius) / speed)
  }
  // Capping at `life` holds the bubble still while it pops, as both the height and the sway depend
  // on `risen`.
  const risen = Math.min(since, life)
  const y = start - speed * risen
  x += 16 * u * Math.sin(1.4 * risen + 6 * chance(7)) * (blown ? clamp(risen) : 1)
  const fresh = cycle === 0 && period * second <= 0.4
  return { x, y, radius, since, life, swollen: blown ? since / 0.45 : fresh ? lt / 0.35 : 1 }
}

/** Soap bubbles rise about the lyric, some blown from its upper edge, and pop before they touch it. */
export const bubbles = motif({
  name: 'シャボン玉',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { seed, n }) {
    const { sc, u, hair, box } = env
    const films: Point[][] = []
    const shimmers: Point[][] = []
    const shines: Point[][] = []
    const glints: Disc[] = []
    for (let i = 0; i < Math.min(14, 7 + 2 * n); i++) {
      const bubble = bubbleAt(env, seed, i)
      if (!bubble) continue
      const { x, y, radius, since, life, swollen } = bubble
      if (since >= life) {
        const popped = (since - life) / 0.24
        if (popped >= 1) continue
        const from = radius * lerp(1, 1.6, popped)
        const drops = Array.from({ length: 8 }, (_, k) => {
          // The drops start on a circle that widens to 1.6 radii while they shorten from 5u to
          // nothing. Dividing by DEG turns i radians into degrees, which gives each bubble its own
          // rotation.
          return ray(x, y, 45 * k + i / DEG, from, from + 5 * u * (1 - popped))
        })
        brush.segs(drops, sc.fg, hair(1.2), 0.9 * (1 - popped), ROUND)
        continue
      }
      const size = radius * E.outBack(swollen, 1.6)
      const wobble = 0.05 * Math.sin(5 * since + i)
      const [rx, ry] = [size * (1 + wobble), size * (1 - wobble)]
      // Swelling and wobble alter the outline, so the actual extent is tested, and a bubble within
      // 5u of the lyric is left out for this frame.
      if (hitBB(x - rx, y - ry, x + rx, y + ry, box, 5 * u)) continue
      films.push(ellipsePts(x, y, rx, ry, 0, 0, 360, 32))
      shimmers.push(ellipsePts(x, y, 0.8 * rx, 0.8 * ry, 0, 200, 262, 10))
      shines.push(ellipsePts(x, y, 0.8 * rx, 0.8 * ry, 0, 292, 330, 8))
      glints.push([x - 0.36 * rx, y - 0.44 * ry, (1.6 * u * size) / radius])
    }
    brush.strokes(films, sc.fg, hair(1.2), 0.7)
    brush.strokes(shimmers, sc.accent2, 1.8 * u, 0.8, ROUND)
    brush.strokes(shines, sc.fg, 1.6 * u, 0.7, ROUND)
    brush.dots(glints, sc.fg, 0.9)
  },
})
