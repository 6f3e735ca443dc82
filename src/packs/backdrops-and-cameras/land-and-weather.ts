/** The sea, mountains, and what falls from the sky or crosses it. */
import type { DrawEnv } from '../../contract'
import { clamp, DEG, E, h, lum, mix, noise1, r, rgba, rr, rs, TAU } from '../../core'
import {
  backdrop,
  cached,
  fadeIn,
  fillDown,
  glow,
  isDark,
  layC,
  painted,
  pathDisc,
  shortSide,
  strewn,
  strokeFine,
  wrap,
} from '../../kit'

/** Lines of waves that come in from the horizon, higher and bolder the nearer they are. */
export const oceanWaves = backdrop({
  name: '海の波',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    n: rng.int(9, 13),
    hz: rng.range(0.48, 0.58), // × H, the horizon
    k: rng.range(0.12, 0.17),
    dir: rng.pick([1, -1]),
  }),
  // Goes from the horizon down to the lower edge. Nothing is kept between frames: the shape of a
  // line follows from `t`, the plan and the seed.
  draw(env, { seed, n, hz, k, dir }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.9)
    // One point for about 1.2% of the short side, within limits. At W = 1920 and U = 1080 that is
    // 1920 / 12.96, so 148.
    const points = clamp(Math.round(W / (0.012 * U)), 60, 200)
    ctx.globalAlpha = e
    ctx.lineCap = ctx.lineJoin = 'round'
    for (let i = 0; i < n; i++) {
      const near = (i + 1) / n
      // The power crowds the lines together at the horizon. With n = 10 and hz = 0.5 the first
      // lies at 0.514 H and the last at H. The second term holds them lower while `e` is below 1,
      // the near ones most.
      const base = H * (hz + (1 - hz) * near ** 1.55) + 0.15 * H * near * (1 - e)
      const height = U * (0.004 + 0.028 * near ** 1.4)
      const length = W * (0.07 + 0.3 * near)
      const way = t * (0.9 + 0.5 * r(seed, i, 1)) * dir
      const phase = TAU * r(seed, i, 2)
      const wave = new Path2D()
      for (let j = 0; j <= points; j++) {
        const x = (W * j) / points
        const u = (TAU * x) / length
        // Here `way` has the other sign than in the main wave, so the ripple runs against the
        // swell and the outline keeps changing.
        const ripple = 0.35 * Math.sin(2.3 * u + 1.3 * way + 2 * phase)
        const wind = 0.2 * noise1((3 * x) / U + 0.4 * t, seed + i)
        // On an empty path `lineTo` only sets the starting point, so no `moveTo` is needed.
        wave.lineTo(x, base + height * (Math.sin(u - way + phase) + ripple + wind))
      }
      ctx.strokeStyle = layC(sc, k * (0.45 + 0.75 * near))
      strokeFine(env, wave, Math.max(1, U * (0.0014 + 0.0035 * near)))
    }
  },
})

/**
 * The plan of `rainWindow` with its seed, shared by both painters below: `n` is for the streaks in
 * the air, `drops` for those on the glass, and `k` sets the strength of both.
 */
interface Rain {
  seed: number
  ang: number
  n: number
  k: number
  drops: number
}

/** Streaks of rain that fall aslant. */
const drawRain = (env: DrawEnv, { seed, ang, n, k }: Rain, e: number) => {
  const { ctx, W, H, sc, t } = env
  const U = shortSide(env)
  // Pixels sideways for each pixel down: 0.176 at 10 degrees, and negative when the rain leans to
  // the left.
  const slope = Math.tan(ang * DEG)
  // The streaks form one path with a single stroke, so they do not get denser where they cross.
  ctx.beginPath()
  for (let i = 0; i < strewn(env, n); i++) {
    const speed = H * rr(1.3, 2.1, seed, i, 1)
    const length = H * rr(0.03, 0.09, seed, i, 2)
    // Runs from -length to H: a streak has left the frame at the bottom before it comes in again
    // from above the top.
    const y = wrap(r(seed, i, 4) * (H + length) + t * speed, H + length) - length
    // They start as far beside the frame as the wind carries them.
    const x = r(seed, i, 3) * (W + H * Math.abs(slope)) - Math.max(0, H * slope) + y * slope
    ctx.moveTo(x, y)
    ctx.lineTo(x + length * slope, y + length)
  }
  ctx.globalAlpha = 0.85 * e
  ctx.strokeStyle = layC(sc, k)
  ctx.lineWidth = Math.max(1, 0.0016 * U)
  ctx.stroke()
}

/** Drops on the glass: each swells where it is, and then runs down and leaves a track. */
const drawDrops = (env: DrawEnv, { seed, k, drops }: Rain, e: number) => {
  const { ctx, W, H, sc, t } = env
  const U = shortSide(env)
  const water = layC(sc, 1.5 * k)
  const gleam = isDark(sc.bg) ? layC(sc, 3.5 * k) : mix(sc.bg, '#FFFFFF', 0.7)
  for (let i = 0; i < drops; i++) {
    const life = rr(3.5, 6.5, seed, i, 11)
    const lives = t / life + r(seed, i, 12)
    // The whole part counts the lives of this drop, the rest is its age. With a life of 5 and an
    // offset of 0.3, t = 6 gives 1.5: turn 1, half over.
    const turn = Math.floor(lives)
    const u = lives - turn
    // `turn` is part of the seed here, so the drop comes back at another place in its next life.
    // Its size and lifetime leave `turn` out and stay the same.
    const x0 = W * rr(0.03, 0.97, seed, i, turn, 13)
    const y0 = H * rr(0.04, 0.7, seed, i, turn, 14)
    const radius = U * rr(0.008, 0.019, seed, i, 15) * (0.65 + 0.35 * clamp(u / 0.6))
    const a = e * clamp(u / 0.08)

    // The drop rests for the first 60% of its life and runs in what is left. At u = 0.8, q is 0.5.
    // By q = 1 it is 1.15 H below its start, out of the frame, so it needs no fading out.
    const q = clamp((u - 0.6) / 0.4)
    const y = y0 + 1.15 * H * E.inQuad(q)
    const x = q ? x0 + 0.006 * U * Math.sin(18 * q + i) : x0
    if (q) {
      ctx.globalAlpha = 0.55 * e * (1 - 0.5 * q)
      ctx.strokeStyle = water
      ctx.lineWidth = 0.45 * radius
      ctx.beginPath()
      ctx.moveTo(x0, y0)
      ctx.quadraticCurveTo(x0 + 0.004 * U * Math.sin(i), (y0 + y) / 2, x, y - 0.8 * radius)
      ctx.stroke()
    }
    // This comes after the track on purpose: the track is still to be seen when the drop itself
    // has left the frame.
    if (y - radius > H) continue
    ctx.globalAlpha = 0.9 * a
    ctx.fillStyle = water
    ctx.beginPath()
    ctx.ellipse(x, y, 0.9 * radius, radius, 0, 0, TAU)
    ctx.fill()
    ctx.globalAlpha = 0.7 * a
    ctx.fillStyle = gleam
    ctx.beginPath()
    pathDisc(ctx, x - 0.3 * radius, y - 0.35 * radius, 0.28 * radius)
    ctx.fill()
  }
}

/** Slanting rain behind a window; drops gather on the glass, and run down when they are heavy. */
export const rainWindow = backdrop({
  name: '雨の窓',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    ang: rng.range(4, 13) * rng.pick([1, -1]), // degrees from the vertical
    n: rng.int(100, 140),
    k: rng.range(0.15, 0.2),
    drops: rng.int(16, 24),
  }),
  draw(env, rain) {
    const { ctx, H, sc } = env
    const e = fadeIn(env, 0.6)
    // Holds for the streaks and for the tracks of the drops; neither painter sets it.
    ctx.lineCap = 'round'

    drawRain(env, rain, e)
    // `drawRain` leaves its own alpha behind. The gradient already has `e` in its colours and
    // would be dimmed twice.
    ctx.globalAlpha = 1
    fillDown(env, 0.62 * H, H, [
      [0, rgba(sc.fg, 0)],
      [1, rgba(sc.fg, 0.05 * e)],
    ])

    drawDrops(env, rain, e)
  },
})

/** A soft dot, `half` pixels from its middle to its rim. */
const softDot = (colour: string, half: number) =>
  cached(`soft dot ${colour} ${half}`, () =>
    painted(2 * half, 2 * half, (pen) =>
      glow(pen, half, half, half, [
        [0, colour],
        [0.45, rgba(colour, 0.75)],
        [1, rgba(colour, 0)],
      ]),
    ),
  )

/** Snow in three depths, swaying as it falls. */
export const snowLayers = backdrop({
  name: '雪',
  tags: ['calm', 'emotional'],
  w: 0.9,
  plan: (rng) => ({
    wind: rng.range(-0.45, 0.45), // sideways, × the speed of the fall
    dens: rng.range(0.85, 1.2),
  }),
  draw(env, { seed, wind, dens }) {
    const { ctx, W, H, sc, t, scale } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1)
    // White flakes would hardly show on a very light ground, so they take a tone of the scheme
    // there.
    const colour = lum(sc.bg) < 0.88 ? mix(sc.bg, '#FFFFFF', 0.92) : layC(sc, 0.35)
    // From many small, slow flakes to a few large, fast ones. The sizes are half widths, × U; the
    // fall is × H for each unit of `t`.
    for (const [layer, [count, size, fall, sway, strength]] of [
      [70, 0.0045, 0.05, 0.012, 0.5],
      [36, 0.009, 0.09, 0.02, 0.6],
      [11, 0.02, 0.16, 0.035, 0.32],
    ].entries()) {
      // One picture serves the whole layer. 1.3 is the upper end of the factor for `half` below,
      // so flakes are scaled down from it.
      const flake = softDot(colour, Math.ceil(1.3 * U * size * scale))
      const speed = H * fall
      for (let i = 0; i < strewn(env, count * dens); i++) {
        const half = U * size * (0.7 + 0.6 * r(seed, layer, i, 1))
        const swing = U * sway * Math.sin(t * rr(0.5, 1.3, seed, layer, i, 2) + i)
        const fallen = t * speed * (0.8 + 0.4 * r(seed, layer, i, 4))
        // The loop is 1.2 H long and begins 0.1 H above the frame. A flake reaches at most 0.026 U
        // from its middle, so its jump from bottom to top is out of sight.
        const y = wrap(1.2 * H * r(seed, layer, i, 3) + fallen, 1.2 * H) - 0.1 * H
        const x = wrap(1.1 * W * r(seed, layer, i, 5) + t * speed * wind + swing, 1.1 * W) - 0.05 * W
        ctx.globalAlpha = strength * e * (0.6 + 0.4 * r(seed, layer, i, 6))
        ctx.drawImage(flake, x - half, y - half, 2 * half, 2 * half)
      }
    }
  },
})

/** Flat, puffy clouds in three bands that pass at the pace of their distance. */
export const cloudLayers = backdrop({
  name: '雲',
  tags: ['calm', 'emotional', 'pop'],
  w: 0.8,
  plan: (rng) => ({ dir: rng.pick([1, -1]), k: rng.range(0.06, 0.09) }),
  draw(env, { seed, dir, k }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1)
    for (const [layer, [top, bottom, size, speed, tone]] of [
      [0.1, 0.3, 0.55, 0.012, 0.55],
      [0.3, 0.55, 0.8, 0.026, 0.8],
      [0.72, 0.98, 1.15, 0.05, 1.1],
    ].entries()) {
      const usual = 0.5 * U * size
      const loop = W + 2.4 * usual
      ctx.beginPath()
      for (let c = 0; c < 4; c++) {
        const width = usual * rr(0.75, 1.2, seed, layer, c, 1)
        // Each cloud has a quarter of the loop and is shifted by up to 0.6 of that. As a layer
        // moves at one speed, the gaps last.
        const passed = ((c + 0.6 * r(seed, layer, c, 2)) * loop) / 4 + t * U * speed * dir
        // Starting 1.2 widths to the left hides the cloud with its overhanging puffs. The loop
        // ends at least 0.96 × `usual` past the right edge, so the jump back is hidden as well.
        const x = wrap(passed, loop) - 1.2 * width
        const base = H * rr(top, bottom, seed, layer, c, 3) + 0.05 * H * (layer + 1) * (1 - e)
        const puffs = 5 + (h(seed, layer, c) % 3)
        let low = width
        for (let p = 0; p < puffs; p++) {
          const f = (p + 0.5) / puffs
          const breath = 1 + 0.04 * Math.sin(0.6 * t + p + c)
          // Arched over the cloud: the factor is 1.8 in the middle, but about 1.07 for the first
          // of five puffs.
          const round = (0.75 + 1.05 * Math.sin(Math.PI * f)) * (0.85 + 0.3 * r(seed, layer, c, p, 4))
          const radius = (width / puffs) * round * breath
          pathDisc(ctx, x + width * (f + 0.03 * rs(seed, layer, c, p, 5)), base - radius, radius)
          low = Math.min(low, radius)
        }
        // The puffs stand on `base`, and this fills the notches between them to make the underside
        // flat. It goes from the middle of the first to that of the last, no higher than the
        // smallest radius, so that its corners stay hidden.
        ctx.rect(x + (0.5 * width) / puffs, base - low, width * (1 - 1 / puffs), low)
      }
      // A layer is filled once as one path, so overlapping puffs do not get denser.
      ctx.fillStyle = layC(sc, k * tone)
      ctx.fill()
    }
  },
})

/** How high a range stands at u, from 0 to 1: four octaves of noise, folded so that the crests are sharp. */
const crestAt = (u: number, seed: number): number => {
  let sum = 0
  let all = 0
  for (let o = 0, a = 1, f = 1; o < 4; o++, a *= 0.48, f *= 2.2) {
    sum += a * (1 - Math.abs(noise1(u * f, seed + 7 * o)))
    all += a
  }
  // `sum / all` is a weighted mean. Up to 0.4 it counts as flat ground, and from about 0.956 as
  // full height.
  return clamp(1.8 * (sum / all - 0.4))
}

/** Mountain ranges behind each other, with mist between them. */
export const mountains = backdrop({
  name: '山並み',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    n: rng.int(3, 4),
    k: rng.range(0.07, 0.1),
    dir: rng.pick([1, -1]),
    mist: rng.chance(0.7),
  }),
  draw(env, { seed, n, k, dir, mist }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.1)
    // In an upright frame the ranges are lower, × H, and stand a little further down.
    const tall = H > W
    const points = clamp(Math.round(W / (0.01 * U)), 60, 220)
    for (let ridge = 0; ridge < n; ridge++) {
      const near = n > 1 ? ridge / (n - 1) : 1
      const base = H * ((tall ? 0.68 : 0.64) + 0.14 * near) + 0.3 * H * (1 - e) * (1 - 0.4 * near)
      const height = H * (tall ? 0.17 : 0.3) * (1 - 0.35 * near)
      // Nearer ranges pass faster: with three, the last goes at three times the pace of the first.
      // 7.3 sets them apart in the noise.
      const passed = 0.012 * t * (ridge + 1) * dir + 7.3 * ridge
      const width = U * (0.42 + 0.2 * (1 - near))
      ctx.beginPath()
      ctx.moveTo(-2, H + 2)
      for (let j = 0; j <= points; j++) {
        const x = (W * j) / points
        const rise = crestAt(x / width + passed, seed + 31 * ridge)
        // Squaring flattens the valleys more than the peaks: 0.5 becomes 0.25, while 1 stays.
        ctx.lineTo(x, base - height * rise ** 2)
      }
      ctx.lineTo(W + 2, H + 2)
      ctx.fillStyle = layC(sc, k * (0.45 + 0.75 * near))
      ctx.fill()
      // The mist parts a range from the next one, so the nearest gets none.
      if (!mist || ridge === n - 1) continue
      const top = base - 0.25 * height
      // The middle stop lies 0.06 H below `base`. With a height of 0.3 H the mist begins 0.075 H
      // above `base` and is at its full 0.55 after 0.135 H.
      fillDown(env, top, top + H, [
        [0, rgba(sc.bg, 0)],
        [0.06 + (0.25 * height) / H, rgba(sc.bg, 0.55)],
        [1, rgba(sc.bg, 0.55)],
      ])
    }
  },
})
