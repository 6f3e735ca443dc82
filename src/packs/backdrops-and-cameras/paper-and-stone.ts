/** Paper that is torn or cut, and polished stone. */
import type { Ctx, Point } from '../../contract'
import { clamp, contrast, E, hex, lerp, mix, noise1, r, rs, TAU } from '../../core'
import {
  backdrop,
  bgT,
  blit,
  fadeIn,
  fbm2,
  firstOK,
  isDark,
  layC,
  noise2,
  painted,
  pathPoly,
  plate,
  shortSide,
  tintC,
} from '../../kit'

interface TornEdge {
  /** The ends of the torn edge, × W and × H. */
  from: Point
  to: Point
  /** Towards the side that the sheet covers. */
  out: Point
}

/**
 * The ends lie outside 0 to 1, so that a tear crosses the border of the frame. Each set has two
 * edges because `tornPaper` mixes two tones and picks them by index.
 */
const TORN_EDGES: Record<string, TornEdge[]> = {
  tb: [
    { from: [-0.05, 0.83], to: [1.05, 0.79], out: [0, 1] },
    { from: [-0.05, 0.13], to: [1.05, 0.17], out: [0, -1] },
  ],
  diag: [
    { from: [-0.05, 0.58], to: [0.5, 1.05], out: [-0.7, 0.7] },
    { from: [0.55, -0.05], to: [1.05, 0.48], out: [0.7, -0.7] },
  ],
  side: [
    { from: [0.13, -0.05], to: [0.1, 1.05], out: [-1, 0] },
    { from: [0.9, -0.05], to: [0.87, 1.05], out: [1, 0] },
  ],
}

/** The black shadow of a sheet, so far off its place. */
const sheetShadow = (
  ctx: Ctx,
  sheet: Path2D,
  [dx, dy]: Point,
  alpha: number,
  rule: CanvasFillRule = 'nonzero',
) => {
  // Moved back by hand below. Alpha ends at 1, which the callers need, as they fill the sheet
  // itself next. `rule` has to be the one they fill with, or the shadow gets another shape.
  ctx.translate(dx, dy)
  ctx.fillStyle = '#000000'
  ctx.globalAlpha = alpha
  ctx.fill(sheet, rule)
  ctx.translate(-dx, -dy)
  ctx.globalAlpha = 1
}

/** Two torn sheets that slide in from opposite sides and leave the middle free. */
export const tornPaper = backdrop({
  name: '破れ紙',
  tags: ['editorial', 'emotional', 'pop'],
  w: 0.7,
  // `tb` stands twice in the list and so has two places of four.
  plan: (rng) => ({
    v: rng.pick(['tb', 'tb', 'diag', 'side']),
    k: rng.range(0.05, 0.08),
  }),
  draw(env, { seed, v, k }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const dark = isDark(sc.bg)
    const tones = dark ? [layC(sc, k), tintC(sc, 1.6 * k)] : [mix(sc.bg, '#FFFFFF', 0.5), layC(sc, k)]
    const far = Math.hypot(W, H)
    // Sheets from the sides would leave little room in an upright frame, so it gets those from
    // above and below.
    for (const [i, { from, to, out }] of TORN_EDGES[v === 'side' && H > W ? 'tb' : v].entries()) {
      // The second sheet sets out 0.12 after the first; they arrive at 0.6 and 0.72.
      const arrived = E.outCubic(clamp((bgT(env) - 0.12 * i) / 0.6))
      const aside = 0.35 * U * (1 - arrived) + 0.004 * U * Math.sin(0.5 * t + 2 * i)
      const dx = (to[0] - from[0]) * W
      const dy = (to[1] - from[1]) * H
      const length = Math.hypot(dx, dy)
      // For the first `tb` edge at 1920 × 1080 the length is about 2112, which makes 218 steps.
      const steps = Math.min(260, Math.ceil(length / (0.009 * U)))
      /** A point along the edge, so far beyond it. */
      const at = (u: number, depth: number): Point => [
        from[0] * W + dx * u + out[0] * (depth + aside),
        from[1] * H + dy * u + out[1] * (depth + aside),
      ]
      // Long bends, short ones and a jitter at each point. `t` is left out, so the tear keeps its
      // shape while the sheet moves, and the bright rim below can follow the same depths.
      const depths = Array.from({ length: steps + 1 }, (_, j) => {
        const u = j / steps
        const worn = 0.018 * noise1(9 * u, seed + 17 * i) + 0.007 * noise1(45 * u, seed + 5 * i)
        return U * (worn + 0.0035 * rs(seed, i, j))
      })
      // Widens the far side by 0.2 of the diagonal at both ends, so that the sheet also covers the
      // corners of the frame.
      const beyond = (0.2 * far) / length
      const sheet = new Path2D()
      pathPoly(sheet, [
        ...depths.map((depth, j) => at(j / steps, depth)),
        at(1 + beyond, far),
        at(-beyond, far),
      ])
      // Falls towards the free middle and a bit down. For `tb` these nearly cancel at the lower
      // sheet, 0.0008 U, and add up at the upper one, 0.0088 U.
      const shadow: Point = [-0.004 * U * out[0], -0.004 * U * out[1] + 0.0048 * U]
      sheetShadow(ctx, sheet, shadow, dark ? 0.35 : 0.1)
      ctx.fillStyle = tones[i]
      ctx.fill(sheet)

      ctx.beginPath()
      // Half the line's usual width outside the tear, so the rim borders on the sheet and hardly
      // covers it.
      for (const [j, depth] of depths.entries()) ctx.lineTo(...at(j / steps, depth - 0.002 * U))
      ctx.strokeStyle = dark ? layC(sc, 2.4 * k) : mix(tones[i], '#FFFFFF', 0.75)
      ctx.lineWidth = Math.max(1, 0.004 * U)
      ctx.lineJoin = 'round'
      ctx.stroke()
    }
  },
})

/** Frames of cut paper behind each other, with rounded openings whose edges wander. */
export const paperCut = backdrop({
  name: '切り絵',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.7,
  plan: (rng) => ({
    L: rng.int(3, 4), // sheets
    lobes: rng.int(5, 9),
    k: rng.range(0.06, 0.09),
    acc: rng.chance(0.5),
    p: rng.range(2.4, 3.2), // 2 is an ellipse; the more, the squarer
  }),
  // Goes from the farthest sheet to the nearest. The openings grow from 0.41 W to 0.58 W on the
  // way, so a rim of each sheet stays visible inside the next.
  draw(env, { seed, L, lobes, k, acc, p }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const dark = isDark(sc.bg)
    for (let i = 0; i < L; i++) {
      const near = L > 1 ? i / (L - 1) : 1
      // The openings begin 1.7 times as large and close in, each sheet 0.1 later than the one
      // behind it.
      const open = 1 + 0.7 * (1 - E.outCubic(clamp((bgT(env) - 0.1 * i) / 0.8)))
      const rx = W * (0.41 + 0.17 * near) * open
      const ry = H * (0.38 + 0.17 * near) * open
      const phase = TAU * r(seed, i, 1)
      const sway = 0.25 * t * (i % 2 ? 1 : -1)
      const x = W / 2 + 0.006 * U * (i + 1) * Math.sin(0.35 * t + i)
      const y = H / 2 + 0.004 * U * (i + 1) * Math.cos(0.3 * t + i)
      // The angle is multiplied by whole numbers in both waves, so the outline meets itself after
      // the last point.
      const edge = Array.from({ length: 144 }, (_, j): Point => {
        const angle = (TAU * j) / 144
        const wave =
          1 +
          0.035 * Math.sin((lobes + i) * angle + phase + sway) +
          0.014 * Math.sin((2 * lobes + 3) * angle - 1.3 * phase - 0.7 * sway)
        // A power below 1 pushes the corners out: with p = 3, the 0.707 at 45 degrees becomes
        // 0.794. The sign is put back afterwards, since a broken power of a negative number is
        // NaN.
        const squared = (v: number) => Math.sign(v) * Math.abs(v) ** (2 / p)
        return [x + rx * squared(Math.cos(angle)) * wave, y + ry * squared(Math.sin(angle)) * wave]
      })
      const sheet = new Path2D()
      // The sheet reaches a whole frame beyond each side, which keeps the outer border of its
      // shifted shadow out of view. Under `evenodd` the opening is a hole whichever way round it
      // is drawn.
      sheet.rect(-W, -H, 3 * W, 3 * H)
      pathPoly(sheet, edge)
      sheetShadow(ctx, sheet, [0.0036 * U, 0.009 * U], dark ? 0.32 : 0.12, 'evenodd')
      const hue = acc && i % 2 ? sc.accent : sc.fg
      const step = (i + 1) / L
      if (dark) ctx.fillStyle = mix(sc.bg, hue, k * (0.5 + 0.7 * step))
      else if (i % 2) ctx.fillStyle = mix(sc.bg, hue, k * (0.6 + 0.5 * step))
      else ctx.fillStyle = mix(sc.bg, '#FFFFFF', 0.35 * (0.6 + 0.5 * step))
      ctx.fill(sheet, 'evenodd')
    }
  },
})

/**
 * `ang` is in radians, `freq` counts waves over the square, `turb` says how far noise bends them,
 * in radians of the wave, and `acc` switches on the finer veins.
 */
interface Veins {
  seed: number
  ang: number
  freq: number
  turb: number
  acc: boolean
}

/**
 * Pixels of the square that the marble is worked out on, and how many of them share a point of its slow
 * noise.
 */
const SIDE = 440
/**
 * Has to divide `SIDE` evenly, as the grid below needs a whole number of cells.
 */
const COARSE = 4

/** A smooth field over the square; `at` gives it for a point from 0 to 1. */
const fieldOf = (at: (u: number, v: number) => number) => {
  // One more point than the 110 cells, because the last cell also needs its right and lower
  // neighbours. Noise is thus worked out at 12,321 points instead of 193,600.
  const across = SIDE / COARSE + 1
  const known = Float32Array.from({ length: across * across }, (_, i) =>
    at(((i % across) * COARSE) / SIDE, (Math.floor(i / across) * COARSE) / SIDE),
  )
  // Blends the four grid points around a pixel. x and y must stay below `SIDE`: at 440 it would
  // read beyond the row or the grid.
  return (x: number, y: number): number => {
    const fx = (x % COARSE) / COARSE
    const i = Math.floor(y / COARSE) * across + Math.floor(x / COARSE)
    const above = lerp(known[i], known[i + 1], fx)
    return lerp(above, lerp(known[i + across], known[i + across + 1], fx), (y % COARSE) / COARSE)
  }
}

/** Straight waves, bent by noise. There is a vein wherever they pass through zero. */
const wavesOf = (angle: number, many: number, bend: (u: number, v: number) => number) =>
  fieldOf((u, v) => (u * Math.cos(angle) + v * Math.sin(angle)) * TAU * many + bend(u, v))

/** To the fourth power, many times as fast as the operator. */
const fourth = (v: number): number => v * v * v * v

/** Thin veins with a faint halo, clouds, and finer veins of a second colour under them. */
const marbleOf = ({ seed, ang, freq, turb, acc }: Veins, colour: string, second: string) =>
  painted(SIDE, SIDE, (pen) => {
    const image = new ImageData(SIDE, SIDE)
    const a = hex(colour)
    const b = hex(second)
    const cloud = fieldOf((u, v) => {
      return 0.22 * clamp((fbm2(2.7 * u + 11, 2.7 * v, seed + 21, 2) - 0.42) * 1.6)
    })
    const uneven = fieldOf((u, v) => 0.45 + 0.55 * noise2(6.6 * u + 3, 6.6 * v, seed + 3))
    const waves = wavesOf(ang, freq, (u, v) => turb * fbm2(3 * u, 3 * v, seed, 4))
    const fineWaves = wavesOf(ang + 1.1, 1.6 * freq, (u, v) => {
      return 1.3 * turb * fbm2(4.2 * u + 5, 4.2 * v, seed + 9)
    })
    for (let y = 0, p = 0; y < SIDE; y++) {
      for (let x = 0; x < SIDE; x++, p += 4) {
        // 1 where the wave passes through zero, and 0 at its crests and troughs.
        const vein = 1 - Math.abs(Math.sin(waves(x, y)))
        const halo = fourth(vein)
        // The 14th power of `vein`, which leaves a narrow line: 0.9 drops to 0.23, while `halo` is
        // still 0.66.
        const thin = halo * halo * halo * vein * vein
        const main = Math.min(1, thin * uneven(x, y) + 0.08 * halo + cloud(x, y))
        const fine = acc ? fourth(1 - Math.abs(Math.sin(fineWaves(x, y)))) : 0
        // Takes only a share of what `main` leaves free, so alpha cannot exceed 1.
        const under = 0.5 * (1 - main) * fine * fine * fine
        const alpha = main + under
        // The colour leans to the second by its share of the alpha. Where there is no stone at
        // all, `|| 1` avoids dividing zero by zero.
        for (let i = 0; i < 3; i++) image.data[p + i] = lerp(a[i], b[i], under / (alpha || 1))
        image.data[p + 3] = 255 * alpha
      }
    }
    pen.putImageData(image, 0, 0)
  })

/** Marble, which slides slowly under the lyric. */
export const marble = backdrop({
  name: '大理石',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.7,
  plan: (rng) => ({
    ang: rng.range(0, 3.14),
    freq: rng.range(1.4, 2.2),
    turb: rng.range(7, 10),
    k: rng.range(0.17, 0.22),
    acc: rng.chance(0.5),
    dir: rng.pick([1, -1]),
  }),
  draw(env, { k, dir, ...veins }) {
    const { ctx, sc, t } = env
    const { seed, ang, freq, turb, acc } = veins
    const margin = 0.12 * shortSide(env)
    const second = firstOK([sc.accent], (c) => contrast(c, sc.bg) > 1.3, sc.accent2 ?? sc.fg)
    // Names what the pixels depend on, colours included. `k` and `dir` matter only when the plate
    // is laid down, so they are left out.
    const key = `marble ${[seed, ang, freq, turb, acc, sc.fg, second]}`
    const stone = plate(env, key, 2 * margin, 2 * margin, (pen, w, h) => {
      // A square over the longer side, cropped on the other, so the veins are not stretched.
      const side = Math.max(w, h)
      pen.imageSmoothingQuality = 'high'
      pen.drawImage(marbleOf(veins, sc.fg, second), (w - side) / 2, (h - side) / 2, side, side)
    })
    ctx.globalAlpha = k * fadeIn(env, 1) * (isDark(sc.bg) ? 1 : 0.8)
    const phase = seed % 13
    // Both offsets stay between 0.1 and 1.9 margins, within the two margins that the plate is
    // given to spare.
    blit(
      env,
      stone,
      margin * (1 + 0.9 * Math.sin(0.06 * t * dir + phase)),
      margin * (1 + 0.9 * Math.cos(0.045 * t + 2 * phase)),
    )
  },
})
