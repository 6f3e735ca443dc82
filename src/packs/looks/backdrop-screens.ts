/**
 * Screens, and drawings made for them: bars and bands that roll, a grid that runs to the horizon, cells of
 * noise.
 */
import type { DrawEnv } from '../../contract'
import { clamp, lerp, noise1, r, rgba, rr, rs, TAU } from '../../core'
import {
  backdrop,
  bgT,
  clipped,
  fadeIn,
  fillDown,
  layC,
  pathDisc,
  pathPoly,
  shortSide,
  tintC,
  vgrad,
  wrap,
} from '../../kit'

/** Bars of many heights roll down the frame, as on a television out of tune. */
export const tvBars = backdrop({
  name: 'テレビの帯',
  tags: ['glitch', 'graphic', 'emotional'],
  w: 0.6,
  plan: (rng) => ({
    n: rng.int(4, 7),
    spd: rng.range(0.05, 0.14), // × H a second
    k: rng.range(0.06, 0.09),
  }),
  draw(env, { seed, n, spd, k }) {
    const { ctx, W, H, sc, t } = env
    for (let i = 0; i < n; i++) {
      const rolled = t * spd * (0.5 + r(seed, i, 2)) + 1.4 * r(seed, i, 3)
      const y = H * (wrap(rolled, 1.4) - 0.2)
      ctx.fillStyle = i % 3 ? layC(sc, k * (0.6 + 0.8 * r(seed, i, 4))) : tintC(sc, 1.7 * k)
      ctx.fillRect(0, y, W, H * rr(0.02, 0.15, seed, i, 1))
      if (r(seed, i, 5) >= 0.5) continue
      ctx.fillStyle = layC(sc, 1.4 * k)
      ctx.fillRect(0, y - 0.012 * H, W, Math.max(1.5, 0.002 * H))
    }
  },
})

/** Two or three soft bands wander down the frame, each with a bright lower edge. */
export const scanBars = backdrop({
  name: '走査線の帯',
  tags: ['calm', 'glitch', 'editorial'],
  w: 0.9,
  subtle: true,
  plan: (rng) => ({
    n: rng.int(2, 3),
    spd: rng.range(0.06, 0.12), // × H a second
    k: rng.range(0.05, 0.08),
  }),
  draw(env, { seed, n, spd, k }) {
    const { ctx, W, H, sc, t } = env
    for (let i = 0; i < n; i++) {
      const height = H * (0.12 + 0.12 * r(seed, i, 1))
      const way = t * spd * (0.8 + 0.4 * r(seed, i, 2)) + 1.5 * r(seed, i, 3)
      const y = H * (wrap(way, 1.5) - 0.3)
      fillDown(env, y, y + height, [
        [0, rgba(sc.fg, 0)],
        [0.85, rgba(sc.fg, k)],
        [1, rgba(sc.fg, 0)],
      ])
      ctx.fillStyle = rgba(sc.fg, 1.6 * k)
      ctx.fillRect(0, y + 0.86 * height, W, Math.max(1.5, 0.0018 * H))
    }
  },
})

/** The focus lines of a manga panel, drawn anew with every step around a clear middle. */
export const speedLines = backdrop({
  name: '集中線',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.7,
  plan: (rng) => ({
    n: rng.int(90, 140),
    k: rng.range(0.2, 0.28),
    clear: rng.range(0.3, 0.36), // × W and × H
  }),
  draw(env, { seed, n, k, clear }) {
    const { ctx, W, H, sc, step } = env
    const open = clear * (1 + 0.6 * (1 - fadeIn(env, 0.3)))
    const reach = 0.6 * Math.hypot(W, H)
    const at = (angle: number, rx: number, ry: number) =>
      [W / 2 + rx * Math.cos(angle), H / 2 + ry * Math.sin(angle)] as const
    ctx.beginPath()
    for (let i = 0; i < n; i++) {
      const angle = ((i + 0.8 * r(seed, i, step, 1)) / n) * TAU
      const tip = open * (1 + 0.5 * r(seed, i, step, 2))
      const half = (TAU / n / 2) * (0.15 + 0.45 * r(seed, i, step, 3))
      pathPoly(ctx, [
        at(angle, W * tip, 1.05 * H * tip),
        at(angle - half, reach, reach),
        at(angle + half, reach, reach),
      ])
    }
    ctx.fillStyle = layC(sc, k)
    ctx.fill()
  },
})

/** A sun that swells up behind the horizon, cut by stripes of the ground. */
const drawSlicedSun = (env: DrawEnv, horizon: number, colour: string, e: number) => {
  const { ctx, W, sc } = env
  const R = 0.2 * shortSide(env)
  const y = horizon - 0.35 * R
  clipped(ctx, 0, 0, W, horizon, () => {
    ctx.fillStyle = colour
    ctx.beginPath()
    pathDisc(ctx, W / 2, y, R * e)
    ctx.fill()
    ctx.fillStyle = sc.bg
    for (let i = 0; i < 5; i++) {
      ctx.fillRect(W / 2 - R, y + R * (0.1 + 0.18 * i), 2 * R, 0.03 * R * (1 + 0.6 * i))
    }
  })
}

/** The floor's lines, as a new path: 25 that fan out from the horizon, and those across that come nearer. */
const pathFloor = ({ ctx, W, H, t }: DrawEnv, horizon: number, spd: number) => {
  const spacing = 0.18 // × W
  ctx.beginPath()
  for (let i = -12; i <= 12; i++) {
    ctx.moveTo(W * (0.5 + 0.06 * spacing * i), horizon)
    ctx.lineTo(W * (0.5 + 1.6 * spacing * i), 1.3 * H)
  }
  for (let j = 0; j < 26; j++) {
    const depth = j + 1 - wrap(t * spd, 1)
    const below = (0.9 * (H - horizon)) / depth
    if (depth <= 0.2 || horizon + below > H + 2 || below < 1.5) continue
    ctx.moveTo(0, horizon + below)
    ctx.lineTo(W, horizon + below)
  }
}

/** A grid of lines runs towards the viewer from under a glowing horizon, where a sliced sun may stand. */
export const retroGrid = backdrop({
  name: 'レトロ格子',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.6,
  plan: (rng) => ({
    hz: rng.range(0.56, 0.64), // × H, the horizon
    spd: rng.range(0.4, 0.8), // lines a second
    sun: rng.chance(0.4),
    k: rng.range(0.38, 0.5),
  }),
  draw(env, { hz, spd, sun, k }) {
    const { ctx, W, H, sc } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.6)
    const horizon = H * hz
    const colour = tintC(sc, k)

    if (sun) drawSlicedSun(env, horizon, tintC(sc, 0.45 * k), e)
    pathFloor(env, horizon, spd)
    ctx.strokeStyle = vgrad(ctx, horizon, H, [
      [0, rgba(colour, 0)],
      [0.3, rgba(colour, 0.55 * e)],
      [1, rgba(colour, e)],
    ])
    ctx.lineWidth = Math.max(1.5, 0.0025 * U)
    ctx.stroke()

    ctx.fillStyle = vgrad(ctx, horizon - 0.1 * H, horizon, [
      [0, rgba(colour, 0)],
      [1, rgba(colour, 0.35 * e)],
    ])
    ctx.fillRect(0, horizon - 0.1 * H, W, 0.1 * H)
    ctx.globalAlpha = 0.8 * e
    ctx.fillStyle = colour
    ctx.fillRect(0, horizon - 1, W, 2)
  },
})

/** Patches of square cells that come and go; now and then a row jumps aside. */
export const noiseField = backdrop({
  name: 'ノイズの揺らぎ',
  tags: ['glitch', 'emotional'],
  w: 0.6,
  plan: (rng) => ({
    n: rng.int(14, 22), // cells on the short side
    k: rng.range(0.05, 0.085),
    th: rng.range(0.56, 0.66),
  }),
  draw(env, { seed, n, k, th }) {
    const { ctx, W, H, sc, t, step } = env
    const cell = shortSide(env) / n
    const least = th + 0.4 * (1 - clamp(bgT(env) / 0.3))
    // Three levels, and the accent.
    const cells = [0.6 * k, k, 1.6 * k].map((tone) => ({ colour: layC(sc, tone), path: new Path2D() }))
    cells.push({ colour: tintC(sc, 0.3), path: new Path2D() })
    for (let j = 0; j * cell < H; j++) {
      const aside = r(seed, j, step, 7) < 0.05 ? Math.round(4 * rs(seed, j, step, 8)) : 0
      for (let i = 0; i * cell < W; i++) {
        const across = noise1(0.23 * i + 0.7 * t, seed + 31 * j)
        const down = noise1(0.29 * j - 0.5 * t, seed + 17 * i + 999)
        const v = 0.5 + lerp(across, down, 0.4) / 2 + 0.12 * (r(seed, i, j, step) - 0.5)
        if (v < least) continue
        const level = r(seed, i, j, step >> 1) < 0.01 ? 3 : v > th + 0.2 ? 2 : v > th + 0.1 ? 1 : 0
        cells[level].path.rect((i + aside) * cell, j * cell, cell - 1, cell - 1)
      }
    }
    for (const { colour, path } of cells) {
      ctx.fillStyle = colour
      ctx.fill(path)
    }
  },
})
