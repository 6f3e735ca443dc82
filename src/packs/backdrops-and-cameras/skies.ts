/** Skies and what stands against them: flat, faint shapes and lights. */
import type { Ctx, DrawEnv } from '../../contract'
import { clamp, DEG, E, lum, mix, noise1, r, rgba, rr, saved, TAU } from '../../core'
import {
  backdrop,
  bgT,
  clipped,
  fadeIn,
  fillDown,
  glow,
  glowOf,
  isDark,
  layC,
  linear,
  pathDisc,
  shortSide,
  strewn,
  wrap,
} from '../../kit'

const dot = (ctx: Ctx, x: number, y: number, half: number) =>
  ctx.fillRect(x - half, y - half, 2 * half, 2 * half)

/** Three depths of stars in the fill colour; the nearest are round, and half of those have rays. */
const drawStars = (env: DrawEnv, seed: number, ang: number, spd: number, e: number) => {
  const { ctx, W, H, sc, t } = env
  const U = shortSide(env)
  const dark = isDark(sc.bg)
  for (const [layer, [count, size, speed, strength]] of [
    [90, 0.0013, 0.006, 0.45],
    [46, 0.002, 0.018, 0.65],
    [18, 0.0032, 0.045, 0.85],
  ].entries()) {
    const way = t * U * speed * spd
    for (let i = 0; i < strewn(env, count); i++) {
      // Their field is a tenth larger than the frame, so that none appears inside it.
      const x = wrap(1.1 * W * r(seed, layer, i, 1) + way * Math.cos(ang), 1.1 * W) - 0.05 * W
      const y = wrap(1.1 * H * r(seed, layer, i, 2) + way * Math.sin(ang), 1.1 * H) - 0.05 * H
      const radius = U * size * (0.6 + 0.8 * r(seed, layer, i, 3))
      const twinkle = 0.5 + 0.5 * Math.sin(t * (1.1 + 2.6 * r(seed, layer, i, 4)) + 1.7 * i)
      const alpha = strength * (0.45 + 0.55 * twinkle) * e * (dark ? 1 : 0.65)
      ctx.globalAlpha = alpha
      if (layer < 2) {
        dot(ctx, x, y, radius)
        continue
      }
      ctx.beginPath()
      pathDisc(ctx, x, y, radius)
      ctx.fill()
      if (r(seed, 2, i, 5) >= 0.5) continue
      const arm = radius * (4 + 3 * twinkle)
      const thick = Math.max(0.6, 0.25 * radius)
      ctx.globalAlpha = alpha / 2
      ctx.fillRect(x - arm, y - thick / 2, 2 * arm, thick)
      ctx.fillRect(x - thick / 2, y - arm, thick, 2 * arm)
    }
  }
}

/** Every 3.4 seconds, most times, a star shoots across the upper sky. */
const drawShootingStar = (env: DrawEnv, seed: number, colour: string, e: number) => {
  const { ctx, W, H, t } = env
  const U = shortSide(env)
  const turn = Math.floor(t / 3.4)
  const q = (t - 3.4 * turn - 1.5 * r(seed, turn, 8)) / 0.75
  if (q <= 0 || q >= 1 || r(seed, turn, 9) >= 0.85) return
  const angle = rr(20, 38, seed, turn, 3) * DEG
  const dx = Math.cos(angle) * (r(seed, turn, 4) < 0.5 ? 1 : -1)
  const dy = Math.sin(angle)
  const way = 0.55 * U * E.outQuad(q)
  const tail = 0.16 * U * Math.sin(Math.PI * q)
  const x = W * rr(0.15, 0.7, seed, turn, 1) + dx * way
  const y = H * rr(0.05, 0.35, seed, turn, 2) + dy * way
  ctx.globalAlpha = 1
  ctx.strokeStyle = linear(
    ctx,
    [x, y],
    [x - dx * tail, y - dy * tail],
    [
      [0, rgba(colour, 0.8 * e * (1 - 0.6 * q))],
      [1, rgba(colour, 0)],
    ],
  )
  ctx.lineWidth = Math.max(1, 0.002 * U)
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(x, y)
  ctx.lineTo(x - dx * tail, y - dy * tail)
  ctx.stroke()
}

/** Three depths of twinkling stars that drift past, and now and then a shooting star. */
export const starfield = backdrop({
  name: '星空',
  tags: ['emotional', 'calm'],
  w: 0.9,
  plan: (rng) => ({
    ang: rng.range(-0.3, 0.3) + (rng.chance(0.5) ? Math.PI : 0),
    spd: rng.range(0.8, 1.3),
    shoot: rng.chance(0.75),
  }),
  draw(env, { seed, ang, spd, shoot }) {
    const { ctx, sc } = env
    const e = fadeIn(env, 0.9)
    const dark = isDark(sc.bg)
    const colour = dark ? mix(sc.bg, sc.fg, 0.92) : lum(sc.bg) < 0.78 ? '#FFFFFF' : layC(sc, 0.5)
    ctx.fillStyle = colour
    drawStars(env, seed, ang, spd, e)
    if (shoot) drawShootingStar(env, seed, colour, e)
  },
})

/** The moon or the sun: its middle and radius, and how far it has faded in. */
interface Orb {
  seed: number
  e: number
  x: number
  y: number
  R: number
}

/** A few stars twinkle in the upper sky, none of them near the moon. */
const drawStarsAround = (env: DrawEnv, moon: Orb) => {
  const { ctx, W, H, sc, t } = env
  const { seed, e, R } = moon
  const U = shortSide(env)
  const dark = isDark(sc.bg)
  ctx.fillStyle = layC(sc, dark ? 0.55 : 0.2)
  for (let i = 0; i < strewn(env, 28); i++) {
    const x = W * r(seed, i, 1)
    const y = 0.62 * H * r(seed, i, 2)
    if (Math.hypot(x - moon.x, y - moon.y) < 2.2 * R) continue
    ctx.globalAlpha = e * (0.4 + 0.2 * Math.sin(t * rr(0.8, 2.4, seed, i, 4) + i))
    dot(ctx, x, y, U * rr(0.001, 0.0024, seed, i, 3))
  }
}

/** A halo that breathes. */
const drawHalo = ({ ctx, sc, t }: DrawEnv, { e, x, y, R }: Orb, halo: string) => {
  const dark = isDark(sc.bg)
  const breath = 0.9 + 0.1 * Math.sin(0.7 * t)
  ctx.globalAlpha = e
  glow(
    ctx,
    x,
    y,
    3.4 * R,
    [
      [0, rgba(halo, (dark ? 0.35 : 0.5) * breath)],
      [0.3, rgba(halo, (dark ? 0.1 : 0.18) * breath)],
      [1, rgba(halo, 0)],
    ],
    0.9 * R,
  )
}

/** A full moon with its craters, or a crescent that opens towards `side`. */
const drawMoon = (
  { ctx, sc }: DrawEnv,
  { seed, e, x, y, R }: Orb,
  face: string,
  crescent: boolean,
  side: number,
) =>
  saved(ctx, () => {
    ctx.globalAlpha = e
    if (crescent) {
      // A shadow lies over it that nothing shows of but its edge.
      ctx.beginPath()
      ctx.rect(x - 2 * R, y - 2 * R, 4 * R, 4 * R)
      pathDisc(ctx, x + 0.42 * R * side, y - 0.22 * R, 0.9 * R)
      ctx.clip('evenodd')
    }
    ctx.fillStyle = face
    ctx.beginPath()
    pathDisc(ctx, x, y, R)
    ctx.fill()
    if (crescent) return
    ctx.fillStyle = mix(face, sc.bg, 0.22)
    ctx.beginPath()
    for (let i = 0; i < 6; i++) {
      const angle = TAU * r(seed, i, 11)
      const far = 0.7 * R * Math.sqrt(r(seed, i, 12))
      pathDisc(ctx, x + far * Math.cos(angle), y + far * Math.sin(angle), R * rr(0.08, 0.2, seed, i, 13))
    }
    ctx.fill()
  })

/** Three thin clouds pass at the height of the moon. */
const drawCloudStreaks = (env: DrawEnv, moon: Orb) => {
  const { ctx, W, sc, t } = env
  const { seed, e, R } = moon
  const U = shortSide(env)
  const dark = isDark(sc.bg)
  ctx.globalAlpha = 0.7 * e
  ctx.fillStyle = layC(sc, dark ? 0.07 : 0.05)
  for (let i = 0; i < 3; i++) {
    const w = U * rr(0.4, 0.7, seed, i, 21)
    const h = U * rr(0.02, 0.03, seed, i, 22)
    const loop = W + 2 * w
    const way = t * U * rr(0.025, 0.045, seed, i, 24)
    const x = wrap(((i + 0.5 * r(seed, i, 23)) * loop) / 3 + way, loop) - w
    const y = moon.y + 0.8 * R * (i - 1) + R * rr(-0.2, 0.3, seed, i, 25)
    ctx.beginPath()
    ctx.roundRect(x, y, w, h, h / 2)
    ctx.roundRect(x + w * rr(0.15, 0.4, seed, i, 26), y - 0.75 * h, 0.45 * w, 0.9 * h, 0.45 * h)
    ctx.roundRect(x + w * rr(0.35, 0.6, seed, i, 27), y + 0.7 * h, 0.5 * w, 0.8 * h, 0.4 * h)
    ctx.fill()
  }
}

/** A full moon or a crescent in its halo, with a few stars and streaks of cloud. */
export const nightMoon = backdrop({
  name: '月夜',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    side: rng.pick([1, -1]),
    R: rng.range(0.11, 0.15),
    phase: rng.pick(['full', 'crescent', 'crescent']),
    k: rng.range(0.18, 0.26),
  }),
  draw(env, { seed, side, phase, k, ...P }) {
    const { W, H, sc } = env
    const e = fadeIn(env, 1.2)
    const dark = isDark(sc.bg)
    const tall = H > W
    const moon: Orb = {
      seed,
      e,
      x: W * (0.5 + side * (tall ? 0.2 : 0.3)),
      y: H * (tall ? 0.2 : 0.27) + 0.06 * H * (1 - e),
      R: P.R * shortSide(env),
    }
    const shine = glowOf(sc)
    const light = shine === sc.fg ? sc.fg : mix(sc.fg, shine, 0.3)
    const face = dark ? mix(sc.bg, light, k) : mix(sc.bg, '#FFFFFF', 0.55)
    const halo = dark ? face : mix(sc.bg, '#FFFFFF', 0.7)

    drawStarsAround(env, moon)
    drawHalo(env, moon, halo)
    drawMoon(env, moon, face, phase === 'crescent', side)
    drawCloudStreaks(env, moon)
  },
})

/** House number b of a layer of the town, and where it stands. */
interface House {
  seed: number
  layer: number
  b: number
  x: number
  top: number
  width: number
  height: number
}

/** Adds a house's outline: some have a narrower top storey, some a mast. */
const pathHouse = (env: DrawEnv, bodies: Path2D, { seed, layer, b, x, top, width, height }: House) => {
  const U = shortSide(env)
  const tiered = r(seed, layer, b, 4) < 0.35
  bodies.rect(x, top, width, height + 2)
  if (tiered) bodies.rect(x + 0.2 * width, top - 0.12 * height, 0.6 * width, 0.12 * height + 1)
  if (r(seed, layer, b, 5) < 0.25) {
    const mast = (tiered ? 0.32 : 0.2) * height
    bodies.rect(x + width / 2 - 1, top - mast, Math.max(1.5, 0.002 * U), 0.2 * height)
  }
}

/** Adds those of a house's windows that are lit: about the share `win` of them. */
const pathLitWindows = (
  env: DrawEnv,
  windows: Path2D,
  { seed, layer, b, x, top, width, height }: House,
  win: number,
) => {
  const { t } = env
  const U = shortSide(env)
  const cw = 0.022 * U
  const ch = 0.03 * U
  const columns = Math.floor((width - 0.4 * cw) / cw)
  const rows = Math.min(30, Math.floor((height - ch) / ch))
  const left = x + (width - columns * cw) / 2 + 0.3 * cw
  for (let i = 0; i < columns; i++) {
    for (let j = 0; j < rows; j++) {
      // Every four seconds, each at its own moment, someone decides anew.
      const turn = Math.floor(0.25 * t + 7 * r(seed, layer, b, i, j))
      if (r(seed + turn, 97 * layer + b, i, j) > win) continue
      windows.rect(left + i * cw, top + 0.7 * ch + j * ch, 0.4 * cw, 0.45 * ch)
    }
  }
}

/** A town in two depths, passing slowly, whose windows go on and off. */
export const skyline = backdrop({
  name: '街並み',
  tags: ['emotional', 'editorial', 'pop'],
  w: 0.8,
  plan: (rng) => ({
    k: rng.range(0.08, 0.11),
    dir: rng.pick([1, -1]),
    win: rng.range(0.22, 0.34), // how many windows are lit
  }),
  draw(env, { seed, k, dir, win }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.9)
    const dark = isDark(sc.bg)
    const shine = dark ? glowOf(sc) : sc.accent
    fillDown(env, H / 2, H, [
      [0, rgba(shine, 0)],
      [1, rgba(shine, (dark ? 0.1 : 0.08) * e)],
    ])

    const lamp = dark ? mix(sc.bg, shine, 0.4) : mix(layC(sc, 1.1 * k), '#FFFFFF', 0.55)
    const loop = 1.5 * Math.max(W, H)
    for (const [layer, [tone, low, high, speed]] of [
      [0.6, 0.12, 0.34, 0.012],
      [1.1, 0.06, 0.2, 0.03],
    ].entries()) {
      const scrolled = wrap(t * U * speed * dir, loop)
      const bodies = new Path2D()
      const windows = new Path2D()

      for (let b = 0, x = 0; x < loop && b < 80; b++) {
        const width = U * rr(0.05, 0.12, seed, layer, b, 1)
        const height = H * rr(low, high, seed, layer, b, 3) * (W < H ? 0.75 : 1)
        for (const at of [x - scrolled, x - scrolled + loop]) {
          if (at >= W || at + width <= 0) continue
          const house = { seed, layer, b, x: at, top: H - height + 0.25 * H * (1 - e), width, height }
          pathHouse(env, bodies, house)
          pathLitWindows(env, windows, house, win)
        }
        x += width + U * rr(0, 0.012, seed, layer, b, 2)
      }
      ctx.globalAlpha = 1
      ctx.fillStyle = layC(sc, k * tone)
      ctx.fill(bodies)
      ctx.globalAlpha = layer ? 0.8 : 0.5
      ctx.fillStyle = lamp
      ctx.fill(windows)
    }
  },
})

/** The sun in its glow, as far as it is above the horizon. */
const drawSun = ({ ctx, W }: DrawEnv, { e, x, y, R }: Orb, colour: string, horizon: number) =>
  clipped(ctx, 0, 0, W, horizon, () => {
    glow(
      ctx,
      x,
      y,
      3 * R,
      [
        [0, rgba(colour, 0.45 * e)],
        [1, rgba(colour, 0)],
      ],
      R,
    )
    ctx.globalAlpha = e
    ctx.fillStyle = colour
    ctx.beginPath()
    pathDisc(ctx, x, y, R)
    ctx.fill()
  })

/** The sun's glitter on the water: broken lines that grow shorter and fainter towards the viewer. */
const drawGlitter = (env: DrawEnv, { seed, e, x, R }: Orb, colour: string, horizon: number) => {
  const { ctx, H, t } = env
  const U = shortSide(env)
  ctx.fillStyle = colour
  for (let j = 0; j < 18; j++) {
    const q = j / 18
    const at = horizon + 0.012 * U * (j + 1) ** 1.3
    if (at > H) break
    const half = R * (1.25 - 0.6 * q) * (0.55 + 0.45 * noise1(1.3 * t + 1.9 * j, seed))
    const left = x + 0.18 * R * noise1(0.9 * t + 2.7 * j, seed + 3) - half
    const gap = 0.2 + 0.15 * noise1(1.7 * t + 3.3 * j, seed + 9)
    const thick = Math.max(1.2, 0.0035 * U * (1 + 0.1 * j))
    ctx.globalAlpha = e * 0.75 * (1 - q) * (0.6 + 0.4 * noise1(2 * t + j, seed + 5))
    ctx.fillRect(left, at, half * (1 - gap), thick)
    ctx.fillRect(left + half * (1 + gap), at, half * (1 - gap), thick)
  }
}

/** Faint lines drift over the sea, to the left and to the right in turns. */
const drawSwell = (env: DrawEnv, { seed, e }: Orb, horizon: number) => {
  const { ctx, W, H, sc, t } = env
  const U = shortSide(env)
  ctx.globalAlpha = 0.8 * e
  ctx.fillStyle = layC(sc, 0.08)
  for (let j = 0; j < 7; j++) {
    const way = 0.03 * U * t * (j % 2 ? 1 : -1)
    const left = wrap(way + W * r(seed, j, 31), 1.4 * W) - 0.2 * W
    const at = horizon + (H - horizon) * (0.12 + 0.13 * j)
    ctx.fillRect(left, at, U * rr(0.15, 0.4, seed, j, 32), Math.max(1, 0.0018 * U))
  }
}

/** A low sun that sinks towards the sea, with its glitter on the water. */
export const sunsetSun = backdrop({
  name: '夕日',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.8,
  plan: (rng) => ({
    hz: rng.range(0.7, 0.76), // × H
    R: rng.range(0.12, 0.16),
    cx: rng.pick([rng.range(0.22, 0.34), rng.range(0.66, 0.78)]), // × W
    k: rng.range(0.28, 0.36),
  }),
  draw(env, { seed, cx, k, ...P }) {
    const { ctx, W, H, sc } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.2)
    const dark = isDark(sc.bg)
    const tall = W < H
    const horizon = H * P.hz * (tall ? 0.97 : 1)
    const R = P.R * U
    const x = W * (tall ? 0.5 + 0.6 * (cx - 0.5) : cx)
    const y = horizon - 0.5 * R + 0.35 * R * clamp(bgT(env) / 14) + 0.9 * R * (1 - e)
    const light = dark ? glowOf(sc) : sc.accent
    const colour = mix(sc.bg, light, dark ? k : 0.7 * k)
    const sun: Orb = { seed, e, x, y, R }

    fillDown(env, horizon - H / 2, horizon, [
      [0, rgba(light, 0)],
      [1, rgba(light, (dark ? 0.12 : 0.1) * e)],
    ])

    drawSun(env, sun, colour, horizon)
    ctx.globalAlpha = e
    ctx.fillStyle = layC(sc, 0.14)
    ctx.fillRect(0, horizon - 0.5, W, Math.max(1, 0.0016 * U))

    drawGlitter(env, sun, colour, horizon)
    drawSwell(env, sun, horizon)
  },
})
