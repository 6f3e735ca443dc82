/** Traces of something else in the frame. Those before the lyric keep off it. */
import type { Point } from '../../contract'
import { clamp, E, h, mix, noise1, r, rr, rs, saved } from '../../core'
import {
  type AccentEnv,
  type Arc,
  accentOn,
  accentsOf,
  clippedTo,
  type Disc,
  faded,
  furniture,
  hitBB,
  isDark,
  layC,
  lightOf,
  part,
  pathPoly,
  pointAt,
  ray,
  remaining,
  type Segment,
  shortSide,
  spanned,
  turned,
  vgrad,
  wrap,
} from '../../kit'
import { centerBB } from '../../text'
import { nightOf, snowTile } from './kit'

/**
 * `boxOf` builds the lyric's box that the draw methods read as `env.box`: its corners to keep off
 * it, its middle `mx`, `my` to centre on it or look at it.
 */
const accent = accentsOf({ boxOf: (env, given) => spanned(centerBB(env, given)) })

/** Claws have scratched the frame, near its corners: four gouges each time. */
export const hrScratches = accent({
  name: '引っ掻き傷',
  tags: ['horror', 'glitch'],
  w: 0.9,
  layer: 'front',
  draw(env, _brush, { seed, n, v }) {
    const { W, H, sc, lt, box } = env
    const U = shortSide(env)
    for (let g = 0; g < n; g++) {
      const torn = E.outExpo((lt - 0.08 - 0.18 * g) / 0.16) * remaining(env)
      if (!torn) continue
      // The lowest bit picks the side, the next one top or bottom. With `v` 2, the first set is
      // corner 2, lower left, and the next corner 3, lower right. No corner repeats within four
      // sets.
      const corner = (g + v) % 4
      const [right, low] = [corner % 2 > 0, corner > 1]
      const length = U * rr(0.28, 0.42, seed, g, 1)
      const onFallingDiagonal = right === low // the upper left corner, or the lower right
      const lean = rr(55, 75, seed, g, 2) * (onFallingDiagonal ? 1 : -1)
      const x = W * rr(right ? 0.72 : 0.1, right ? 0.9 : 0.28, seed, g, 3)
      let y = H * rr(low ? 0.72 : 0.12, low ? 0.88 : 0.28, seed, g, 4)
      const half = length / 2
      // Tested as a square around the set's middle. If it touches the lyric, the set moves only up
      // or down, to 0.6 of its length beyond the box: half for itself, the rest as a gap. The max
      // and min keep it from being drawn back towards the lyric.
      if (hitBB(x - half, y - half, x + half, y + half, box, 0.02 * U)) {
        y = low ? Math.max(y, box.y1 + 0.6 * length) : Math.min(y, box.y0 - 0.6 * length)
      }
      const colour = g % 2 ? accentOn(sc) : sc.fg
      for (let k = 0; k < 4; k++) {
        // Only `long` grows with `torn`; `from` does not, so each gouge stays fixed at one end
        // while the other runs out. No random value here depends on the step, or the scratches
        // would jitter.
        const long = length * (0.75 + 0.3 * r(seed, g, k, 5)) * torn
        const from = length * (0.1 * r(seed, g, k, 6) - 0.5)
        const gouge = Array.from({ length: 11 }, (_, i): Point => {
          const across = (k - 1.5) * 0.042 * U + 0.004 * U * rs(seed, g, k, i)
          const [dx, dy] = turned(across, -from - (long * i) / 10, lean)
          return [x + dx, y + dy]
        })
        for (let i = 0; i < 10; i++) {
          // One stroke has one width, so each gouge is ten short ones. With `U` 1080 the first is
          // about 1.9 wide and the fifth about 11.7; the added 0.5 keeps the end pieces from
          // having no width.
          const broad = Math.max(1, 0.011 * U * Math.sin((Math.PI * (i + 0.5)) / 10)) // most so in its middle
          env.line(gouge.slice(i, i + 2), colour, broad, 0.85, false)
        }
      }
    }
  },
})

/** A magic circle draws itself behind the lyric, and turns slowly. */
export const hrSigil = accent({
  name: '魔法陣',
  tags: ['horror', 'graphic'],
  w: 0.7,
  layer: 'back',
  subtle: true,
  draw(env, brush, { seed, right }) {
    const { sc, lt, ltb, box } = env
    const U = shortSide(env)
    const { mx, my } = box
    // Grows with the longer side of the lyric but stops at 0.46 of the short side of the frame.
    // With `U` 1080 and a box of 600 by 200 it is 372 + 86.4 = 458.4, under the limit of 496.8.
    const radius = Math.min(0.46 * U, 0.62 * Math.max(box.w, box.h) + 0.08 * U)
    const drawn = E.inOutSine(lt / 1.2)
    const colour = layC(sc, isDark(sc.bg) ? 0.3 : 0.28)
    const line = Math.max(1.2, 0.0022 * U)
    const turn = (right ? -4 : 4) * ltb

    const ring = (share: number, from: number): Arc => [mx, my, share * radius, from, from + 360 * drawn]
    brush.arcs([ring(1, -90)], colour, 1.4 * line)
    brush.arcs([ring(0.9, 90)], colour, line)
    brush.arcs([ring(0.62, -90)], colour, line, 0.8)
    // Steps of three around seven corners visit 0, 3, 6, 2, 5, 1, 4 and 0 again: a star in one
    // unbroken line. The eighth point closes it, and `part` can then reveal it from start to end.
    const star = Array.from({ length: 8 }, (_, i) => {
      return pointAt(mx, my, turn - 90 + (360 * ((3 * i) % 7)) / 7, 0.9 * radius)
    })
    brush.stroke(part(star, 0, clamp((lt - 0.3) / 1.2)), colour, line)

    const [marks, knots]: [Segment[], Disc[]] = [[], []]
    // The count follows `drawn`, so the marks appear one after another around the circle. They
    // turn against the star at 0.6 of its speed. Kind 3 draws nothing and leaves a gap.
    for (let i = 0; i < 42 * drawn; i++) {
      const angle = (360 * i) / 42 - 0.6 * turn
      const kind = h(seed, i, 3) % 4
      const [x, y] = pointAt(mx, my, angle, 0.95 * radius)
      if (kind === 0) marks.push(ray(mx, my, angle, 0.915 * radius, 0.985 * radius))
      if (kind === 1) knots.push([x, y, 0.012 * radius])
      if (kind === 2) marks.push(ray(x, y, angle + 90, -0.018 * radius, 0.018 * radius))
    }
    brush.segs(marks, colour, line)
    brush.rings(knots, colour, line)
  },
})

/** How far the eye is open. It blinks three times, and never at the same moments. */
const eyeOpen = ({ lt, ltb }: AccentEnv, seed: number): number => {
  let open = E.outCubic((lt - 0.2) / 0.6)
  for (let k = 0; k < 3; k++) {
    // The three blinks fall within 0.9 to 3.9, 2.2 to 5.2 and 3.5 to 6.5. Each shuts the eye fully
    // at its moment and lets go 0.08 to either side. Multiplying lets blinks overlap without harm.
    const blink = 0.9 + 3 * r(seed, k, 5) + 1.3 * k
    open *= clamp(Math.abs(ltb - blink) / 0.08)
  }
  return open
}

/** An eye opens near a corner, and does not let go of the lyric. */
export const hrWatchEye = accent({
  name: '見ている目',
  tags: ['horror', 'graphic'],
  w: 0.8,
  layer: 'front',
  draw(env, fading, { seed, right, low, big }) {
    const { ctx, W, H, sc, lt, ltb, box } = env
    const U = shortSide(env)
    const w = U * (big ? 0.22 : 0.16)
    const high = 0.26 * w
    const line = Math.max(1.2, 0.003 * U)
    const x = right ? W - 0.07 * U - w / 2 : 0.07 * U + w / 2
    let y = low ? H - 0.08 * U - high : 0.08 * U + high
    // `high` is half the eye's height. The eye moves away from the lyric, but its middle is not
    // pushed nearer than 1.2 `high` to the frame's edge: staying in the picture goes before
    // clearing the text.
    if (hitBB(x - w / 2, y - high, x + w / 2, y + high, box, 0.02 * U)) {
      y = low
        ? Math.max(y, Math.min(H - 1.2 * high, box.y1 + 1.6 * high))
        : Math.min(y, Math.max(1.2 * high, box.y0 - 1.6 * high))
    }
    const open = eyeOpen(env, seed) * remaining(env)
    // Covers the time before the eye opens, the depth of a blink and the end of leaving. The lids
    // would lie on each other then, so a single line stands for them; it fades in over the first
    // 0.2.
    if (open <= 0.01) {
      fading.segs([[x - w / 2, y, x + w / 2, y]], sc.fg, line, 0.8 * clamp(lt / 0.2))
      return
    }

    const brush = furniture(env) // it leaves by closing
    // The sine is 0 at both ends, so the upper and lower lids meet in the same two corners however
    // far the eye is open.
    const lid = (way: number) =>
      Array.from({ length: 17 }, (_, i): Point => {
        return [x + w * (i / 16 - 0.5), y + way * high * open * Math.sin((Math.PI * i) / 16)]
      })
    const [upper, lower] = [lid(-1), lid(1)]
    const [dx, dy] = [box.mx - x, box.my - y]
    const far = Math.max(1, Math.hypot(dx, dy))
    // Scales the direction to the lyric so that its length is at most 1, and less when the lyric
    // is near. With `U` 1000 and an offset of 300, 400, `far` is 500 and the gaze is 0.3, 0.4. The
    // minimum of 1 in `far` avoids dividing by zero.
    const look = Math.min(1, far / U) / far
    const restless = 0.03 * w * noise1(0.8 * ltb, seed)
    const iris = [x + 0.18 * w * dx * look + restless, y + 0.3 * high * dy * look] as const
    // The lower lid is reversed so that the outline runs once around the eye instead of crossing
    // itself. The lids are stroked afterwards, outside the clip, or half their width would be cut
    // off.
    clippedTo(ctx, [...upper, ...lower.toReversed()], () => {
      brush.rings([[...iris, 0.78 * high]], sc.fg, line)
      brush.dots([[...iris, 0.34 * high]], isDark(sc.bg) ? sc.accent : sc.fg)
    })
    brush.stroke(upper, sc.fg, 1.3 * line)
    brush.stroke(lower, sc.fg, line)
    const lashes = [0.2, 0.35, 0.5, 0.65, 0.8].map((f): Segment => {
      const [fromX, fromY] = upper[Math.round(16 * f)]
      return [fromX, fromY, fromX + (f - 0.5) * 0.12 * w, fromY - 0.35 * high * open]
    })
    brush.segs(lashes, sc.fg, 0.8 * line, 0.8)
  },
})

/** Scraps of television snow flicker near the edges of the frame. */
export const hrStaticPatch = accent({
  name: '砂嵐の欠片',
  tags: ['horror', 'glitch'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { seed, n }) {
    const { ctx, W, H, lt, step, box } = env
    const U = shortSide(env)
    // `drawImage` does not go through the brush, so the brush's fade has to be worked into
    // `globalAlpha` by hand.
    const there = brush.a * E.outCubic(lt / 0.2)
    saved(ctx, () => {
      ctx.imageSmoothingEnabled = false
      for (let k = 0; k < 3 + 2 * n; k++) {
        // `chance` stays the same for a patch throughout and gives its size and place; `now`
        // changes with each step and makes it flicker. Swapping them would send the patches all
        // over the frame.
        const chance = (salt: number) => r(seed, k, salt)
        const now = (salt: number) => r(seed, k, step, salt)
        if (now(1) < 0.35) continue
        const [w, high] = [U * (0.06 + 0.14 * chance(2)), U * (0.02 + 0.05 * chance(3))]
        // 0 is the upper edge, 1 the lower, 2 the left and 3 the right, in the order of the list
        // below. `inset` is the distance from that edge.
        const edge = h(seed, k, 4) % 4
        const inset = edge < 2 ? H * (0.02 + 0.16 * chance(7)) : W * (0.01 + 0.09 * chance(7))
        const along = [chance(5) * (W - w), chance(6) * (H - high)]
        const at = [
          [along[0], inset],
          [along[0], H - high - inset],
          [inset, along[1]],
          [W - w - inset, along[1]],
        ][edge]
        const [x, y] = [at[0] + 0.02 * U * rs(seed, k, Math.floor(step / 2), 8), at[1]]
        if (hitBB(x, y, x + w, y + high, box, 0.02 * U)) continue
        ctx.globalAlpha = there * (0.45 + 0.4 * now(11))
        // The window of 48 by 24 starts at most at 63, 47, so it reaches as far as 111, 71 in the
        // tile. Keep these numbers in step with the tile's size.
        const from = [Math.floor(64 * now(9)), Math.floor(48 * now(10))] as const
        ctx.drawImage(snowTile(step + k), ...from, 48, 24, x, y, w, high)
      }
    })
  },
})

/** A shaft of light falls into the room behind the lyric, and dust sinks through it. */
export const hrDustBeam = accent({
  name: '光の筋と埃',
  tags: ['horror', 'calm', 'emotional'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw(env, fading, { seed, right }) {
    const { ctx, W, H, sc, lt, ltb } = env
    const U = shortSide(env)
    const dark = isDark(sc.bg)
    const light = lightOf(sc)
    const brush = fading.fainter(E.outCubic(lt / 0.8))
    const from = (right ? 0.78 : 0.22) * W
    const slant = (right ? -0.28 : 0.28) * W
    const beam: Point[] = [
      [from - 0.06 * W, -2],
      [from + 0.06 * W, -2],
      [from + slant + 0.17 * W, H + 2],
      [from + slant - 0.17 * W, H + 2],
    ]
    // On a light ground the beam would hardly show, so the room around it is darkened. The beam
    // lies inside the rectangle in the same path, and the even-odd rule leaves it unfilled.
    if (!dark) {
      saved(ctx, () => {
        ctx.globalAlpha = 0.12 * brush.a
        ctx.fillStyle = nightOf(sc)
        ctx.beginPath()
        ctx.rect(-10, -10, W + 20, H + 20)
        pathPoly(ctx, beam)
        ctx.fill('evenodd')
      })
    }
    const shine = faded((dark ? 0.1 : 0.22) * brush.a, [0, 1, light], [1, 0, light])
    env.poly(beam, vgrad(ctx, 0, H, shine), 1, false)
    clippedTo(ctx, beam, () => {
      for (let i = 0; i < 46; i++) {
        // The wrap brings a mote that has reached the floor back in at the top. `width` follows
        // the beam, from 0.12 of `W` above to 0.34 below; the clip cuts off what sways beyond it.
        const sunk = wrap(r(seed, i, 1) + ltb * rr(0.004, 0.02, seed, i, 2), 1)
        const width = W * (0.12 + 0.22 * sunk)
        const aside = (r(seed, i, 3) - 0.5) * width + 0.01 * U * Math.sin(0.7 * ltb + i)
        const mote: Disc = [from + slant * sunk + aside, sunk * H, U * rr(0.0012, 0.0035, seed, i, 4)]
        const glint = (0.35 + 0.35 * Math.sin(1.5 * ltb + i)) * (1 - 0.6 * sunk)
        brush.dots([mote], dark ? light : sc.sub, glint)
      }
    })
  },
})

/** Something dark seeps in along the upper edge of the frame and runs down. It stops over the lyric. */
export const hrDrips = accent({
  name: '垂れる墨',
  tags: ['horror', 'emotional'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, { seed, n }) {
    const { W, sc, lt, box } = env
    const U = shortSide(env)
    const band = 0.03 * U * E.outCubic(lt / 0.4)
    // Runs from right to left, because the polygon's first two points go from left to right above
    // the frame; otherwise the outline would cross itself.
    const ragged = Array.from({ length: 41 }, (_, i): Point => {
      return [W * (1 - i / 40), band * (0.6 + 0.6 * r(seed, 40 - i, 1))]
    })
    const ink = isDark(sc.bg) ? mix(sc.accent, sc.bg, 0.35) : nightOf(sc)
    brush.polys([[[-4, -4], [W + 4, -4], ...ragged]], ink, 0.9)
    for (let k = 0; k < 7 + 3 * n; k++) {
      const x = W * (0.03 + 0.94 * r(seed, k, 2))
      const grown = E.outCubic((lt - 0.8 * r(seed, k, 3)) / (2.5 + 3 * r(seed, k, 4)))
      const over = x > box.x0 - 0.03 * U && x < box.x1 + 0.03 * U
      // A run above the lyric has to end 0.05 `U` before it. With `U` 1000, `band` 30 and the box
      // at 300, `room` is 220 and the tip stops at 250. At least one `band` of room is left even
      // when the lyric is high up.
      const room = over ? Math.max(2 * band, box.y0 - 0.05 * U) - band : Number.POSITIVE_INFINITY
      const length = Math.min(U * rr(0.06, 0.3, seed, k, 5) * grown, room)
      if (length <= 1) continue
      const half = U * rr(0.004, 0.012, seed, k, 6)
      const tip = band + length
      const run: Point[] = [
        [x - half, band / 2],
        [x + half, band / 2],
        [x + 0.7 * half, tip],
        [x - 0.7 * half, tip],
      ]
      brush.polys([run], ink, 0.9)
      brush.dots([[x, tip, 1.35 * half]], ink, 0.9)
    }
  },
})

/** Cracks run into the picture from a corner, and branch. They stop short of the lyric. */
export const hrCracks = accent({
  name: 'ひび割れ',
  tags: ['horror', 'graphic', 'glitch'],
  w: 0.7,
  layer: 'front',
  draw(env, brush, { seed, right, low }) {
    const { W, H, sc, lt, box } = env
    const U = shortSide(env)
    const grown = E.outCubic(lt / 1.6)
    const line = Math.max(1, 0.0018 * U)
    const corner: Point = [right ? W : 0, low ? H : 0]

    /** Draws a crack and what branches off it. The finer ones begin later. */
    const crack = (from: Point, way: number, length: number, depth: number, id: number) => {
      // Each root makes one crack, two branches and four twigs. The ids stay distinct, as root 1
      // leads to 4 and 5, so no two cracks share their random values. Every piece bends from
      // `way`, not from the piece before, which keeps a crack from curling.
      const points = [from]
      for (let i = 0; i < 7; i++) {
        const angle = way + 0.5 * rs(seed, id, i, 1)
        const [x, y] = points[i]
        const next: Point = [x + (length / 7) * Math.cos(angle), y + (length / 7) * Math.sin(angle)]
        if (hitBB(...next, ...next, box, 0.03 * U)) break
        points.push(next)
      }
      // Full growth shows 1, 0.95 and 0.9 of the three depths. Branches start once `grown` passes
      // about 0.21, twigs at about 0.36.
      brush.stroke(
        part(points, 0, grown * (1 + 0.2 * depth) - 0.25 * depth),
        sc.fg,
        line * (1.4 - 0.35 * depth),
        0.75,
      )
      if (depth === 2) return
      for (const k of [0, 1]) {
        const last = points.length - 1
        // A crack stopped at once by the lyric has only its starting point, and `last` is 0. The
        // inner max then prevents a remainder by zero, and the outer min keeps the index valid.
        const at = Math.min(last, 2 + (h(seed, id, k, 3) % Math.max(1, last)))
        const aside = (k ? 0.6 : -0.6) * rr(0.6, 1.2, seed, id, k, 4)
        crack(points[at], way + aside, length / 2, depth + 1, 3 * id + k + 1)
      }
    }
    const inward = Math.atan2(H / 2 - corner[1], W / 2 - corner[0])
    for (let root = 0; root < 3; root++) {
      const way = inward + 0.35 * (root - 1) + 0.15 * rs(seed, root, 9)
      crack(corner, way, U * rr(0.28, 0.42, seed, root, 10), 0, root + 1)
    }
  },
})
