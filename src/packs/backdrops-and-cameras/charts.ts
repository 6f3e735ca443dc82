/** Lines that measure something: heights, levels. */
import type { DrawEnv, Point } from '../../contract'
import { clamp, E, noise1, rgba } from '../../core'
import {
  backdrop,
  fadeIn,
  fbm1,
  fbm2,
  layC,
  noise2,
  pathLine,
  pathPoly,
  shortSide,
  strokeFine,
  tintC,
} from '../../kit'
import { contours } from './contours'

/** The heights of a drifting land at nx by ny points, row by row; the larger `fs`, the smaller its hills. */
const terrainOf = ({ t }: DrawEnv, seed: number, fs: number, nx: number, ny: number) => {
  const heights = new Float32Array(nx * ny)
  for (let j = 0; j < ny; j++) {
    for (let i = 0; i < nx; i++) {
      // The factors 0.8 and 0.6 turn the grid without stretching it, since their squares add up to
      // 1, so the noise does not line up with the frame. The caller spaces its points a 24th of
      // the short side apart, which makes `fs` the noise units across that side.
      const x = ((0.8 * i - 0.6 * j) * fs) / 24
      const y = ((0.6 * i + 0.8 * j) * fs) / 24
      const warp = 0.35 * noise2(0.7 * y, 0.7 * x, seed + 5)
      const v = fbm2(x + 0.035 * t + warp, y - 0.025 * t, seed)
      // Spreads the noise about its middle, so that 0.7 becomes 0.92, and lets heights pass a
      // little beyond 0 and 1.
      heights[j * nx + i] = clamp(2.1 * (v - 0.5) + 0.5, -0.2, 1.2)
    }
  }
  return heights
}

/** A contour map whose heights slowly rise and drift; every fourth line is bolder. */
export const topoLines = backdrop({
  name: '等高線',
  tags: ['calm', 'editorial', 'graphic'],
  w: 0.8,
  plan: (rng) => ({
    n: rng.int(10, 14),
    fs: rng.range(1.2, 1.7),
    k: rng.range(0.11, 0.15),
    acc: rng.chance(0.3),
  }),
  draw(env, { seed, n, fs, k, acc }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.9)
    const cell = U / 24
    const nx = Math.ceil(W / cell) + 1
    const ny = Math.ceil(H / cell) + 1

    const heights = terrainOf(env, seed, fs, nx, ny)

    // A line keeps its number as it rises, and every fourth one is bold.
    const rise = 0.06 * t + 2 * (1 - e)
    // Only the fraction of `rise` moves the levels, and the whole part renumbers them. At 2.3, m =
    // 6 lies at 6.3 / n with number 4; at 3, m = 7 lies at 7 / n and carries on as number 4, still
    // bold.
    const passed = Math.floor(rise)
    const [fine, bold] = [new Path2D(), new Path2D()]
    for (let m = -1; m <= n + 1; m++) {
      const path = (m - passed) % 4 ? fine : bold
      for (const line of contours(heights, nx, (m + rise - passed) / n)) {
        pathLine(
          path,
          line.map(([x, y]) => [x * cell, y * cell]),
        )
      }
    }
    ctx.globalAlpha = e
    ctx.lineCap = ctx.lineJoin = 'round'
    ctx.strokeStyle = layC(sc, k)
    strokeFine(env, fine, Math.max(1, 0.0018 * U))
    ctx.strokeStyle = acc ? tintC(sc, 2.2 * k) : layC(sc, 1.6 * k)
    strokeFine(env, bold, Math.max(1.5, 0.0036 * U))
  },
})

/** Ridgelines behind each other, like the traces of a far signal. */
export const ridgePlot = backdrop({
  name: '稜線グラフ',
  tags: ['editorial', 'emotional', 'calm'],
  w: 0.7,
  plan: (rng) => ({
    n: rng.int(18, 26),
    k: rng.range(0.15, 0.2),
    amp: rng.range(0.07, 0.1), // × H
    mode: rng.pick(['center', 'center', 'wide']),
    spd: rng.range(0.18, 0.3),
  }),
  draw(env, { seed, n, k, mode, spd, ...P }) {
    const { ctx, W, H, sc, st, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1)
    const left = 0.06 * W
    const width = 0.88 * W
    const points = clamp(Math.round(width / (0.012 * U)), 60, 170)
    const amp = P.amp * H * (W < H ? 0.6 : 1)

    const onPaper = sc.paper || st.texture.paper > 0.5
    ctx.fillStyle = rgba(sc.bg, onPaper ? 0.72 : 0.9)
    ctx.strokeStyle = layC(sc, k)
    ctx.lineJoin = 'round'
    for (let i = 0; i < n; i++) {
      const base = (0.2 + (0.74 * i) / (n - 1)) * H
      // The ridges grow one after another from the top: one halfway down starts once `e` passes
      // 0.19 and is full at about 0.81. All are full when `e` is 1.
      const growth = E.outCubic(clamp(1.6 * e - (0.6 * i) / n))
      const ridge = Array.from({ length: points + 1 }, (_, j): Point => {
        const u = j / points
        const envelope =
          mode === 'wide'
            ? 0.3 + 0.7 * Math.sin(Math.PI * u) ** 2
            : 0.08 + 0.92 * Math.exp(-(((u - 0.5) / 0.16) ** 2))
        // The power flattens middling values and spares the peaks: 0.5 falls to about 0.19, while
        // 1 stays 1.
        const v = (0.5 + 0.5 * fbm1(7 * u + spd * t + 0.41 * i, seed + 7 * i)) ** 2.4
        // The fine tremble is not scaled by `growth`, so a ridge that has yet to rise is already a
        // faintly uneven line.
        const rise = 2.2 * amp * envelope * v * growth + 0.002 * H * noise1(40 * u + i, seed)
        return [left + u * width, base - rise]
      })
      // Its body veils the ridges behind it.
      ctx.beginPath()
      pathPoly(ctx, [[left, base + 1], ...ridge, [left + width, base + 1]])
      ctx.fill()
      // The ridge gets a path of its own, because stroking the body would also draw its sides and
      // base.
      const trace = new Path2D()
      pathLine(trace, ridge)
      strokeFine(env, trace, Math.max(1, 0.0022 * U))
    }
  },
})
