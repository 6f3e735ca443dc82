/** Light in a camera, and what sparkles and pops up about the lyric. */
import type { Point } from '../../contract'
import { clamp, contrast, E, lum, r, rgba, rr, rs, saved } from '../../core'
import {
  arcPts,
  clearOf,
  cross,
  firstOK,
  glow,
  heartPts,
  linear,
  onRim,
  placed,
  placedPts,
  reentering,
  type Segment,
  starPts,
} from '../../kit'
import { accent } from './kit'

/** Coloured light leaks in from one edge of the frame, swells and fades, at times with a slanting beam. */
export const lightLeak = accent({
  name: '光漏れ',
  tags: ['emotional', 'calm', 'pop'],
  w: 1,
  layer: 'back',
  subtle: true,
  draw({ ctx, W, H, sc, lt, ltb, dark }, brush, P) {
    const { seed, right, low } = P
    // Screen adds next to nothing with a dark colour, and multiply next to nothing with one close
    // to white, so such colours are passed over; `second` falls back on `first`.
    const shines = (c: string) => (dark ? lum(c) > 0.2 : lum(c) < 0.85)
    const first = firstOK([sc.accent, sc.accent2], shines, sc.sub)
    const second = firstOK([sc.accent2], shines, first)
    const breath = 0.85 + 0.15 * Math.sin(1.4 * ltb + 6 * P.r)
    // The brush's own alpha is multiplied in here because the light is painted straight on `ctx`,
    // not through the brush. The breath swings between 0.7 and 1.
    const a = brush.a * E.outCubic(lt / 0.6) * breath * (dark ? 0.5 : 0.28)
    const drift = (P.corner ? 18 : -18) * ltb
    const long = Math.max(W, H)
    const [edge, outwards] = right ? [W, 1] : [0, -1]

    const leak = (colour: string, alpha: number, x: number, y: number, radius: number) =>
      glow(ctx, x, y, radius, [
        [0, rgba(colour, alpha)],
        [0.35, rgba(colour, alpha / 2)],
        [1, rgba(colour, 0)],
      ])
    saved(ctx, () => {
      ctx.globalCompositeOperation = dark ? 'screen' : 'multiply'
      const y = (low ? 0.95 : 0.05) * H + drift
      // The main leak is centred outside the frame and the weaker one just inside: on the right of
      // a landscape frame 1920 wide, at 2016 and 1882. `drift` enters with opposite signs, so they
      // slide in opposite directions.
      leak(first, a, edge + 0.05 * long * outwards, y, long * rr(0.42, 0.6, seed, 1))
      const y2 = H * rr(0.3, 0.7, seed, 2) - drift
      leak(second, 0.8 * a, edge - 0.02 * long * outwards, y2, long * rr(0.22, 0.32, seed, 3))
      // This leaves only the callback; an odd `v` goes on to add the beam.
      if (P.v % 2 === 0) return
      placed(ctx, (right ? 0.82 : 0.18) * W, H / 2, 14 * outwards, 1, () => {
        const [from, to] = [drift / 2 - 0.12 * W, drift / 2 + 0.12 * W]
        ctx.fillStyle = linear(
          ctx,
          [from, 0],
          [to, 0],
          [
            [0, rgba(first, 0)],
            [0.5, rgba(first, a / 2)],
            [1, rgba(first, 0)],
          ],
        )
        // Twice as tall as the frame, so that the slanting ends stay out of sight.
        ctx.fillRect(from, -H, to - from, 2 * H)
      })
    })
  },
})

/** Lights out of focus, round or six-sided, gather into sight and rise slowly behind the lyric. */
export const bokeh = accent({
  name: 'ボケ玉',
  tags: ['emotional', 'calm', 'pop'],
  w: 1,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, short, u, dark }, brush, { seed, n, v }) {
    const colors = [sc.accent, sc.accent2, sc.fg]
    for (let i = 0; i < 8 + 3 * n; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const focus = E.outCubic((lt - 0.4 * chance(1)) / 0.6)
      // Squaring the chance makes small lights more common: 0.5 gives 0.044 of `short`, where the
      // limit is 0.1. A light starts at 1.5 times this radius and shrinks to it as it comes into
      // focus.
      const rest = (0.025 + 0.075 * chance(2) ** 2) * short
      const radius = rest * (1.5 - 0.5 * focus)
      const x = W * chance(3) + Math.sin(0.5 * ltb + 6 * chance(4)) * 14 * u
      // Takes `rest` and not `radius`, so that the margin for coming back in does not change while
      // the light is still shrinking.
      const y = reentering(H * chance(5) - (6 + 12 * chance(6)) * u * ltb, H, rest)
      const a = (dark ? 0.06 + 0.1 * chance(7) : 0.05 + 0.07 * chance(7)) * focus
      const color = colors[i % 3]
      if (v % 2) {
        const hexagon = arcPts(x, y, radius, 15, 375, 6)
        brush.polys([hexagon], color, a)
        brush.stroke(hexagon, color, 1.4 * u, 1.4 * a, { close: true })
      } else {
        brush.dots([[x, y, radius]], color, a)
        brush.rings([[x, y, 0.97 * radius]], color, 1.6 * u, 1.3 * a)
      }
    }
  },
})

/** A star of four tips whose sides are hollow. */
const glintPts = (x: number, y: number, size: number): Point[] => {
  // Built about the origin, because the factor 0.65 below pulls a point towards the origin; the
  // shape is moved to its place only afterwards. One point is added after each of the star's own,
  // which doubles their number.
  const star = starPts(0, 0, size, 0.2 * size, 4, 0)
  const hollow = star.flatMap(([ax, ay], i): Point[] => {
    const [bx, by] = star[(i + 1) % star.length]
    return [
      [ax, ay],
      [0.65 * ((ax + bx) / 2), 0.65 * ((ay + by) / 2)], // the middle of a side, pulled in
    ]
  })
  return placedPts(hollow, x, y)
}

/** Sparkles flash on and off close to the lyric, one larger than the rest. */
export const twinkle = accent({
  name: 'きらめき',
  tags: ['pop', 'emotional', 'calm'],
  w: 1,
  layer: 'front',
  draw(env, brush, { seed, n, big }) {
    const { W, H, sc, lt, ltb, u, hair, box } = env
    const count = 3 + n + (big ? 1 : 0)
    const flares: Segment[] = []
    const glints: Point[][][] = [[], []]
    for (let i = 0; i < count; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const [rimX, rimY] = onRim(box, 16 * u + 0.12 * box.h, (i + 0.6 * chance(1)) / count)
      const x = clamp(rimX + 14 * u * rs(seed, i, 2), 16 * u, W - 16 * u)
      const y = clamp(rimY + 14 * u * rs(seed, i, 3), 16 * u, H - 16 * u)
      // Clamping to the frame can push a sparkle back onto a large lyric, and one that is not
      // clear of it is left out. The others keep their places, as their chances depend on `seed`
      // and `i` alone.
      if (clearOf(box, x, y, 4 * u, 1) < 1) continue

      const delay = 0.3 * chance(6)
      const popped = E.outBack((lt - delay) / 0.3, 2)
      // The squared sine repeats with each whole `cycle`, so a sparkle flashes every 1.3 to 2.1 of
      // `ltb`, and `level` sinks to 0.25 rather than to nothing.
      const cycle = (ltb - delay) / (1.3 + 0.8 * chance(5)) + chance(7)
      const level = 0.25 + 0.75 * Math.sin(Math.PI * cycle) ** 2
      // The flashing takes over after 0.6, when even the latest sparkle, with a delay of 0.3 and
      // 0.3 for growing, has reached its size.
      const scale = (lt > 0.6 ? Math.min(popped, level) : popped) * brush.a
      if (scale <= 0.02) continue
      const size = (i ? 13 + 12 * chance(4) : 30) * u * scale
      flares.push(...cross(x, y, 1.9 * size))
      glints[i % 3 ? 0 : 1].push(glintPts(x, y, size))
    }
    brush.segs(flares, sc.fg, hair(0.9), 0.5)
    brush.polys(glints[0], sc.fg)
    brush.polys(glints[1], sc.accent)
  },
})

/** Little hearts and stars pop up about the lyric and bob there, some of them outlines. */
export const heartsStars = accent({
  name: 'ハートと星',
  tags: ['pop', 'emotional'],
  w: 0.9,
  layer: 'front',
  ghosts: true,
  draw(env, brush, { seed, n, v, big }) {
    const { W, H, sc, lt, ltb, pOut, u, box } = env
    const count = 3 + n + (big ? 1 : 0)
    const third = firstOK([sc.accent2], (c) => contrast(c, sc.bg) > 1.8, sc.accent)
    const colors = [sc.accent, sc.fg, third]
    for (let i = 0; i < count; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const [rimX, rimY] = onRim(box, 26 * u + 0.15 * box.h, (i + 0.3 + 0.4 * chance(1)) / count)
      const x = clamp(rimX, 24 * u, W - 24 * u)
      const y = clamp(rimY, 24 * u, H - 24 * u)
      if (clearOf(box, x, y, 6 * u, 1) < 1) continue

      // Leaving shrinks the shapes towards nothing, and those at 0.01 or less are skipped.
      const popped = E.outBack((lt - 0.05 - 0.07 * i) / 0.3, 2.4) * (1 - E.inCubic(pOut))
      const size = (i ? 18 + 14 * chance(2) : 36) * u * popped
      if (popped <= 0.01) continue
      // `v % 3` of 0 gives hearts, 1 gives stars, and 2 gives both in turn, with a heart for `i`
      // 0.
      const star = v % 3 === 1 || (v % 3 === 2 && i % 2 === 1)
      const shape = star ? starPts(0, 0, size, 0.45 * size) : heartPts(0, 0, size)
      const turn = 10 * Math.sin(2 * ltb + i) + 15 * rs(seed, i, 3)
      const pts = placedPts(shape, x, y + 3 * u * Math.sin(3 * ltb + 1.7 * i), turn)
      if (chance(4) < 0.35) brush.stroke(pts, colors[i % 3], 2.2 * u, 1, { close: true, join: 'round' })
      else brush.polys([pts], colors[i % 3], 1, { ghosts: true })
    }
  },
})
