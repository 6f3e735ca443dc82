/** What surrounds the lyric: rays, rings and orbits. */
import type { Point } from '../../contract'
import { clamp, DEG, E, lerp, r, rr, rs, sum } from '../../core'
import { type Arc, beatOf, clearOf, type Disc, ellipsePts, pointAt, ROUND, type Segment } from '../../kit'
import { accent, superR } from './kit'

/** Short dashes burst from the lyric's outline, and pulse with the beat. */
export const lineBurst = accent({
  name: '放射線',
  tags: ['pop', 'graphic', 'emotional'],
  w: 1.1,
  layer: 'front',
  draw(env, brush, { seed, n, big }) {
    const { sc, lt, ltb, pOut, beat, u, box } = env
    const pad = 18 * u + 0.14 * box.h
    const [a, b] = [0.54 * box.w + pad, 0.56 * box.h + pad]
    // Points stand 2 degrees apart, and the 181st, at 360 degrees, repeats the first. That closes
    // the outline, so `piece + 1` below finds a point even for the last piece.
    const outline = Array.from({ length: 181 }, (_, i) => {
      return pointAt(box.mx, box.my, 2 * i, superR(a, b, 2 * i))
    })
    const lengths = outline.slice(1).map(([x, y], i) => Math.hypot(x - outline[i][0], y - outline[i][1]))
    const length = sum(lengths)
    // One dash for every 34 u of outline, held between 24 and 76 before `n` scales it: 1700 u give
    // 50, and n = 2 makes the factor 1, so 50 remain.
    const count = Math.round(clamp(length / (34 * u), 24, 76) * (0.8 + 0.1 * n))
    const pulse = beat ? Math.exp(-7 * beat.since) : 0.5 + 0.5 * Math.sin(5 * ltb)

    const dashes: Segment[][] = [[], []]
    let piece = 0
    let before = 0 // the outline's length up to this piece
    for (let i = 0; i < count; i++) {
      // Each dash is shifted about the middle of its slot. With `rs` inside ±1 the shift is at
      // most 0.3 of a slot, so the places rise with `i` and stay below `length`. The walk below
      // relies on both, since `piece` never goes back.
      const place = ((i + 0.5 + 0.3 * rs(seed, i, 1)) / count) * length
      while (before + lengths[piece] < place) before += lengths[piece++]
      const [x0, y0] = outline[piece]
      const [x1, y1] = outline[piece + 1]
      const f = (place - before) / lengths[piece]
      // The outline runs clockwise on the screen, so (dy, -dx) points away from the lyric: at the
      // far right it heads down, which gives (1, 0). Walking the outline the other way would turn
      // the dashes inwards.
      const [nx, ny] = [(y1 - y0) / lengths[piece], (x0 - x1) / lengths[piece]] // outwards
      const [x, y] = [lerp(x0, x1, f), lerp(y0, y1, f)]
      const from = 8 * u * r(seed, i, 2) + 60 * u * E.inCubic(pOut)
      const full = rr(10, 30, seed, i, 3) * u * (big ? 1.5 : 1) * (1 + 0.2 * pulse * r(seed, i, 4))
      const to = from + full * E.outExpo((lt - 0.18 * r(seed, i, 5)) / 0.35)
      if (to > from) dashes[i % 6 ? 0 : 1].push([x + nx * from, y + ny * from, x + nx * to, y + ny * to])
    }
    brush.segs(dashes[0], sc.fg, 1.6 * u, 0.85, ROUND)
    brush.segs(dashes[1], sc.accent, 2.4 * u, 1, ROUND)
  },
})

/** The focus lines of a manga rush in from the edges of the frame and stop short of the lyric. */
export const speedCorner = accent({
  name: '集中線',
  tags: ['pop', 'emotional', 'glitch'],
  w: 0.9,
  layer: 'front',
  draw(env, brush, { seed, n, corner }) {
    const { W, H, sc, lt, pOut, step, u, box, dark } = env
    const { mx, my } = box
    const pad = 30 * u + 0.2 * box.h
    const [a, b] = [0.55 * box.w + pad, 0.575 * box.h + pad]
    const wedges: Point[][] = []
    for (let i = 0; i < 80 + 22 * n; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      let angle = 360 * chance(1)
      if (corner) {
        // `k` picks a corner: 0 is the upper left, 1 the upper right, 2 the lower left, 3 the
        // lower right. The lines then spread up to 0.35 radians, about 20 degrees, to both sides
        // of that diagonal.
        const k = Math.floor(4 * chance(2))
        const diagonal = Math.atan2(k < 2 ? -H : H, k % 2 ? W : -W)
        angle = (diagonal + 0.7 * (chance(3) - 0.5)) / DEG
      }
      const [cos, sin] = pointAt(0, 0, angle, 1)
      // How far the ray runs from the lyric's middle to the first side of the frame it meets, with
      // 4 added so that the wedge's base lies outside. With 960 to the right and cos 0.8 that is
      // 1205, with 540 below and sin 0.6 about 907, so 907 counts.
      const edge = Math.min(
        ((cos > 0 ? W - mx : mx) + 4) / Math.abs(cos),
        ((sin > 0 ? H - my : my) + 4) / Math.abs(sin),
      )
      const outline = superR(a, b, angle)
      const inner = outline + 20 + 0.35 * chance(4) * Math.max(0, edge - outline)
      if (edge - inner < 30 * u) continue
      const reached = (0.85 + 0.15 * r(seed, i, step)) * E.outExpo((lt - 0.15 * chance(5)) / 0.3)
      // The inner lerp brings the tip in from the edge, the outer one takes it back there at the
      // end. As `reached` depends on `step`, the tips tremble in between.
      const tip = lerp(lerp(edge, inner, reached), edge, E.inCubic(pOut))
      if (edge - tip < 4 * u) continue
      const half = (1.2 + 4.5 * chance(6)) * u
      const [x, y] = [mx + cos * edge, my + sin * edge]
      wedges.push([
        [x - sin * half, y + cos * half],
        [x + sin * half, y - cos * half],
        [mx + cos * tip, my + sin * tip],
      ])
    }
    brush.polys(wedges, dark ? sc.fg : sc.ink, 0.8)
  },
})

/** Dots circle the lyric on a slanting orbit, and pass behind it. */
export const orbitDots = accent({
  name: '周回する点',
  tags: ['calm', 'emotional', 'graphic'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, lt, ltb, pOut, u, hair, box } = env
    const tall = box.h > 1.2 * box.w
    const near = (side: number) => Math.max(0.9 * side, 50 * u)
    const wide = (side: number, frame: number) => Math.min(0.58 * side + 50 * u, 0.47 * frame)
    const rx = tall ? near(box.w) : wide(box.w, W)
    const ry = tall ? wide(box.h, H) : near(box.h)
    const orbit = (from: number, to: number, steps: number) =>
      ellipsePts(box.mx, box.my, rx, ry, 22 * (P.r - 0.5), from, to, steps)
    // The accent belongs to the front layer, so passing behind is feigned: path, trails and dots
    // are left out wherever this test fails near the lyric's box.
    const inFront = ([x, y]: Point) => clearOf(box, x, y, 8 * u, 1) > 0
    const segmentsOf = (pts: Point[]): Segment[] =>
      pts.slice(1).flatMap((to, i) => (inFront(pts[i]) && inFront(to) ? [[...pts[i], ...to]] : []))

    const start = 360 * P.r
    const e = E.inOutCubic(lt / 0.7)
    const path = orbit(start, start + 360, 160).slice(0, 1 + 160 * e)
    brush.segs(segmentsOf(path), sc.sub, hair(), 0.55)

    const count = 2 + (P.n % 3)
    for (let d = 0; d < count; d++) {
      const [color, size] = d ? [sc.fg, 3.2 * u] : [sc.accent, 5 * u]
      const rate = (0.35 + 0.22 * d) / DEG // degrees a second
      const speed = (P.right ? 1 : -1) * rate * (1 + 2 * E.inCubic(pOut))
      const angle = start + (360 * d) / count + speed * ltb
      // The trail begins at the dot and runs back against its motion by 0.45 radians, about 26
      // degrees. Its first piece is therefore the widest, and `left` thins the rest towards 0.
      const trail = orbit(angle, angle - (Math.sign(speed) * 0.45) / DEG, 10)
      for (const k of trail.keys()) {
        const left = 1 - k / 10
        brush.segs(segmentsOf(trail.slice(k, k + 2)), color, 0.8 * size * left, 0.6 * left * e)
      }
      if (inFront(trail[0])) brush.dots([[...trail[0], size * e]], color)
    }
  },
})

/** Thin rings ripple out from the middle of the frame with every beat, behind the lyric. */
export const beatRing = accent({
  name: '拍の輪',
  tags: ['pop', 'emotional', 'calm'],
  w: 1,
  layer: 'back',
  subtle: true,
  draw(env, given, P) {
    const { W, H, sc, lt, short, u } = env
    const { since, len } = beatOf(env, 0.5)
    const inner = 0.2 * short
    const outer = 0.55 * Math.hypot(W, H)
    const color = P.accent ? sc.accent : sc.sub
    const brush = given.fainter((P.accent ? 0.45 : 0.4) * E.outCubic(lt / 0.4))
    const ring = (radius: number): Disc => [W / 2, H / 2, radius]

    for (let k = 0; k < 3; k++) {
      // Ring `k` set out `k` beats ago and lives for three. With `since` 0.25 and `len` 0.5, p is
      // 0.17, 0.5 and 0.83. At the next beat each ring's p passes to the following `k`, so the
      // motion stays smooth without any stored state.
      const p = (since + k * len) / (3 * len)
      // Beyond 1 the base of the power below would be negative and the result NaN.
      if (p >= 1) continue
      const radius = lerp(inner, outer, E.outCubic(p))
      const a = (1 - p) ** 1.6
      if (P.v % 2) {
        const arcs = Array.from({ length: 48 }, (_, i): Arc => [...ring(radius), 7.5 * i, 7.5 * i + 4])
        brush.arcs(arcs, color, 1.4 * u, a)
      } else brush.rings([ring(radius)], color, (1 + 1.5 * (1 - p)) * u, a)
    }
    const pulse = Math.exp(-9 * since)
    brush.rings([ring(inner * (1 + 0.03 * pulse))], color, (1 + 2.2 * pulse) * u, 0.6)
  },
})
