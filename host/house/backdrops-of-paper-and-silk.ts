/** Sheets that lie over each other. */
import type { Point } from '../../src/contract'
import { clamp, mix, noise1, r, saved, TAU } from '../../src/core'
import { backdrop, faded, fadeIn, isDark, linear, shortSide, wrap } from '../../src/kit'
import { sideColours } from './colours-and-light'

/**
 * Hills cut out of paper, each with its shadow on the one behind; they pass at the pace of their distance.
 */
export const svPaperHills = backdrop({
  name: '切り絵の丘',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  plan: (rng) => ({
    n: rng.int(4, 5),
    top: rng.range(0.5, 0.6), // × H, the farthest ridge
    spd: rng.range(0.012, 0.022), // × W a second
  }),
  draw(env, { seed, n, top, spd }) {
    const { ctx, W, H, sc, t, scale, allowFilter } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.2)
    const dark = isDark(sc.bg)
    const colours = sideColours(sc)
    const shadow = dark ? '#000000' : mix(sc.fg, sc.bg, 0.4)
    const depth = dark ? 0.35 : 0.16
    // A shadow is the hill, raised and blurred. Only its fringe shows: that is drawn row by row.
    const [raised, blur] = [0.006 * U * scale, 0.008 * U * scale] // device pixels
    // Rows needed, in device pixels. With U = 1080 and scale 1, raised is 6.48 and blur 8.64,
    // which gives 26 rows. The falloff is half at `raised` and about 2% at the last row, so the
    // cut doesn't show. Without filters each row has full strength, and the shadow ends hard.
    const reach = Math.ceil(raised + (allowFilter ? 2.25 * blur : 0))
    const shade = (up: number) => (allowFilter ? 1 / (1 + Math.exp((1.7 * (up - raised)) / blur)) : 1)
    // Just under one device pixel, as the rows lie one apart: wider strokes would overlap and
    // darken each other.
    ctx.lineWidth = 0.999 / scale
    for (let i = 0; i < n; i++) {
      const near = i / (n - 1)
      // While `e` grows the hills come up into place, the farthest from 0.2 H lower, the nearest
      // from 0.1 H.
      const base = H * (top + 0.32 * near + 0.2 * (1 - e) * (1 - 0.5 * near))
      const height = H * (0.07 - 0.025 * near)
      // In frame widths; the nearest hill passes 3.5 times as fast as the farthest (1.4 against
      // 0.4).
      const passed = t * spd * (0.4 + near)
      const phase = 50 * r(seed, i, 1)
      const ridge = new Path2D()
      for (let j = 0; j <= 90; j++) {
        const x = (j / 90) * (W + 20) - 10
        const u = x / W + passed
        const rise =
          0.6 * Math.sin(TAU * u * (1.1 + 0.35 * i) + phase) + 0.4 * noise1(4 * u + phase, seed + i)
        ridge.lineTo(x, base - height * rise)
      }
      // A copy, so that `ridge` stays open and its shadow strokes don't run down the sides and
      // along the foot.
      const hill = new Path2D(ridge)
      hill.lineTo(W + 10, H + 10)
      hill.lineTo(-10, H + 10)
      ctx.strokeStyle = shadow
      for (let up = reach; up >= 0; up--) {
        ctx.globalAlpha = depth * shade(up)
        saved(ctx, () => {
          ctx.translate(0, -up / scale)
          ctx.stroke(ridge)
        })
      }
      // Filled after its own shadow, the hill covers what falls below its ridge, and the shadow
      // stays on the hills behind.
      ctx.globalAlpha = 1
      ctx.fillStyle = mix(sc.bg, colours[i % colours.length], 0.2 + 0.32 * near)
      ctx.fill(hill)
    }
  },
})

/** Broad ribbons of silk that fold slowly; a gleam travels along them. */
export const svSilk = backdrop({
  name: '絹',
  tags: ['emotional', 'calm', 'graphic'],
  w: 0.9,
  plan: (rng) => ({
    n: rng.int(3, 4),
    tilt: rng.range(-0.25, 0.25),
    spd: rng.range(0.12, 0.2),
  }),
  draw(env, { seed, n, tilt, spd }) {
    const { ctx, W, H, sc, t } = env
    const e = fadeIn(env, 1.2)
    const dark = isDark(sc.bg)
    const colours = sideColours(sc, 1.2)
    // Longer than the frame is wide, so that the tilted ribbons still reach past both sides.
    const span = 1.3 * W
    ctx.translate(W / 2, H / 2)
    ctx.rotate(tilt)
    ctx.translate(-span / 2, -H / 2)
    ctx.lineWidth = Math.max(1, 0.0015 * shortSide(env))
    for (let k = 0; k < n; k++) {
      const colour = colours[k % colours.length]
      const phase = 9 * r(seed, k, 2)
      const upper = new Path2D()
      const lower: Point[] = []
      for (let j = 0; j <= 72; j++) {
        const u = j / 72
        const fold = 0.12 * Math.sin(2.6 * u + phase - 0.08 * t) + 0.04 * Math.sin(4.2 * u + spd * t + phase)
        const y = H * (0.25 + (0.5 * (k + 0.5)) / n + fold)
        // Runs from 0.35 to 1: the ribbon narrows as if it turned, but never closes.
        const turn = 0.35 + 0.65 * (0.5 + 0.5 * Math.cos(5.1 * u + phase + 0.1 * t))
        const half = (H * (0.1 + 0.08 * r(seed, k, 1)) * turn) / 2
        upper.lineTo(u * span, y - half)
        // Kept from right to left, so that the outline goes back along the lower edge without
        // crossing itself.
        lower.unshift([u * span, y + half])
      }
      const lo = mix(sc.bg, colour, dark ? 0.35 : 0.28)
      const hi = mix(colour, '#FFFFFF', dark ? 0.15 : 0.45)
      // Runs from -0.2 to 1.2 in 28 seconds, each ribbon 6 seconds ahead of the one before.
      const gleam = wrap(0.05 * t + 0.3 * k, 1.4) - 0.2
      // The clamps keep the three moving stops in order between 0.12 and 0.89. A gleam at 0.5
      // gives 0.42, 0.5 and 0.58; one at -0.2 waits at 0.13, 0.14 and 0.15.
      const stops = faded(
        1,
        [0, 0, lo],
        [0.12, 0.9, lo],
        [clamp(gleam - 0.08, 0.13, 0.86), 0.9, lo],
        [clamp(gleam, 0.14, 0.87), 0.95, hi],
        [clamp(gleam + 0.08, 0.15, 0.88), 0.9, lo],
        [0.89, 0.9, lo],
        [1, 0, lo],
      )
      ctx.fillStyle = linear(ctx, [0, 0], [span, 0], stops)
      ctx.globalAlpha = e * (dark ? 0.7 : 0.8)
      const ribbon = new Path2D(upper)
      for (const point of lower) ribbon.lineTo(...point)
      ctx.fill(ribbon)
      ctx.globalAlpha = 0.5 * e
      ctx.strokeStyle = hi
      ctx.stroke(upper)
    }
  },
})
