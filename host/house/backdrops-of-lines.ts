/** Lines and dots, fainter than anything that the lyric wears. */
import type { DrawEnv } from '../../src/contract'
import { mix, noise1, r, rgba, TAU } from '../../src/core'
import {
  backdrop,
  cached,
  conic,
  drawLow,
  fadeIn,
  glow,
  isDark,
  layC,
  painted,
  shortSide,
  stamped,
  strokeFine,
  tintC,
} from '../../src/kit'
import { calm, drawStill, sheenOn, sideColours, wedge } from './colours-and-light'

/** A record about (x, y): the radii of its edge and its label, and a disc of any radius about its middle. */
const recordAt = ({ W, H }: DrawEnv, x: number, y: number) => {
  const edge = 0.95 * Math.hypot(W, H)
  const label = 0.3 * edge
  const disc = (radius: number) => {
    const path = new Path2D()
    path.arc(x, y, radius, 0, TAU)
    return path
  }
  return { x, y, edge, label, disc }
}
type Vinyl = ReturnType<typeof recordAt>

/** The record with its grooves, its label and its hole; `k` is how strong the grooves are. */
const drawRecord = (env: DrawEnv, { x, y, edge, label, disc }: Vinyl, seed: number, k: number): void => {
  const { sc } = env
  const U = shortSide(env)
  drawStill(env, `svGrooves ${seed} ${x} ${y} ${k} ${sc.bg} ${sc.fg} ${sc.accent}`, (pen) => {
    pen.fillStyle = layC(sc, 0.3 * k)
    pen.fill(disc(edge))
    let radius = 1.25 * label
    for (let i = 0; i < 90 && radius < edge; i++) {
      const gap = r(seed, i, 3) < 0.08
      radius += U * (gap ? 0.03 : 0.0105)
      pen.strokeStyle = layC(sc, k * (gap ? 0.3 : 0.75 + 0.5 * r(seed, i, 4)))
      strokeFine(env.derive({ ctx: pen }), disc(radius), Math.max(1, 0.0014 * U))
    }
    pen.fillStyle = tintC(sc, 0.22)
    pen.fill(disc(label))
    pen.fillStyle = sc.bg
    pen.fill(disc(0.012 * U))
  })
}

/** Two gleams lie opposite each other on the grooves, `turned` by so many radians. Leaves a clip set. */
const drawGleams = (env: DrawEnv, { x, y, edge, label, disc }: Vinyl, turned: number): void => {
  const { ctx, sc } = env
  const clear = rgba(sheenOn(sc), 0)
  const light = rgba(sheenOn(sc), isDark(sc.bg) ? 0.09 : 0.32)
  ctx.beginPath()
  wedge(ctx, x, y, 2 * edge, turned, turned + 0.09 * TAU)
  wedge(ctx, x, y, 2 * edge, turned + 0.5 * TAU, turned + 0.59 * TAU)
  ctx.clip()
  drawLow(env, 6, (pen) => {
    const sheen = conic(pen, turned, x, y, [
      [0, clear],
      [0.04, light],
      [0.09, clear],
      [0.5, clear],
      [0.54, light],
      [0.59, clear],
      [1, clear],
    ])
    if (!sheen) return
    const ring = disc(edge)
    ring.addPath(disc(label))
    pen.fillStyle = sheen
    pen.fill(ring, 'evenodd')
  })
}

/** The edge of a huge record: its grooves stand in groups, like songs, and two gleams turn over them. */
export const svGrooves = backdrop({
  name: 'レコード溝',
  tags: ['calm', 'emotional', 'graphic'],
  w: 0.8,
  plan: (rng) => ({
    side: rng.pick([
      [1.12, 1.1],
      [-0.12, 1.1],
      [1.15, -0.1],
      [0.5, 1.55],
    ]), // × W, × H
    spd: rng.range(0.05, 0.09), // turns a second
    k: rng.range(0.2, 0.26),
  }),
  draw(env, { seed, side, spd, k }) {
    const { ctx, W, H, t } = env
    const record = recordAt(env, W * side[0], H * side[1])
    ctx.globalAlpha = fadeIn(env, 1)
    drawRecord(env, record, seed, k)
    drawGleams(env, record, TAU * spd * t)
  },
})

/** Halftone dots that swell along a wave. */
export const svHalftoneWave = backdrop({
  name: '網点の波',
  tags: ['graphic', 'pop', 'calm'],
  w: 0.8,
  plan: (rng) => ({
    ang: rng.range(-0.6, 0.6),
    freq: rng.range(1.4, 2.4), // waves in the short side
    spd: rng.range(0.25, 0.45), // waves a second
    k: rng.range(0.16, 0.22),
    acc: rng.chance(0.5),
  }),
  draw(env, { ang, freq, spd, k, acc }) {
    const { W, H, sc, t, scale } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.9)
    const cell = U / 22
    const most = 0.46 * cell * scale
    const colour = acc ? tintC(sc, 1.4 * k) : layC(sc, k)
    const dots = Array.from({ length: 33 }, (_, step) => {
      const radius = (most * step) / 32
      const half = Math.ceil(radius)
      return cached(`dot ${colour} ${radius}`, () =>
        painted(2 * half, 2 * half, (pen) => {
          pen.fillStyle = colour
          pen.arc(half, half, radius, 0, TAU)
          pen.fill()
        }),
      )
    })
    stamped(env, (stamp) => {
      for (let j = 0; j <= Math.ceil(H / cell); j++) {
        for (let i = 0; i <= Math.ceil(W / cell); i++) {
          const x = (i + (j & 1) / 2) * cell
          const y = j * cell
          const u = (x * Math.cos(ang) + y * Math.sin(ang)) / U
          const v = (y * Math.cos(ang) - x * Math.sin(ang)) / U
          const wave = Math.sin(TAU * (freq * u - spd * t) + 0.9 * Math.sin(3 * v + 0.2 * t))
          const size = (0.5 + 0.5 * wave) ** 1.6 * e
          if (0.46 * size >= 0.05) stamp(dots[Math.round(32 * size)], x, y)
        }
      }
    })
    calm(env, 0.75, 0.42)
  },
})

/** Long strands side by side that bend with a slow current; one in seven is coloured. */
export const svFlowLines = backdrop({
  name: '流線',
  tags: ['calm', 'graphic', 'emotional'],
  w: 0.8,
  plan: (rng) => ({
    n: rng.int(26, 36),
    bend: rng.range(0.08, 0.14), // × H
    spd: rng.range(0.08, 0.14),
    acc: rng.int(0, 5),
  }),
  draw(env, { seed, n, bend, spd, acc }) {
    const { ctx, W, H, sc, t } = env
    const drawn = fadeIn(env, 1.1) * (W + 40)
    for (let i = 0; i < n; i++) {
      const v = i / (n - 1)
      const strand = new Path2D()
      for (let j = 0; j <= 64 && (j / 64) * (W + 40) <= drawn; j++) {
        const x = (j / 64) * (W + 40) - 20
        const u = x / W
        const current =
          Math.sin(3.2 * u + 2.4 * v + spd * t) +
          0.6 * noise1(2.2 * u + 0.05 * t, seed + Math.floor(4 * v)) +
          0.4 * Math.sin(5 * v - 0.07 * t)
        strand.lineTo(x, H * (1.2 * v - 0.1 + bend * current))
      }
      ctx.strokeStyle = i % 7 === acc ? tintC(sc, 0.4) : layC(sc, 0.1 + 0.06 * Math.sin(9 * v + 0.3 * t))
      strokeFine(env, strand, Math.max(1, 0.0016 * shortSide(env)))
    }
  },
})

/** A faint orrery: small bodies on tilted orbits about a glowing sun. */
export const svOrbits = backdrop({
  name: '軌道',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  plan: (rng) => ({
    cx: rng.range(0.25, 0.75), // × W
    cy: rng.range(0.42, 0.58), // × H
    tilt: rng.range(0.32, 0.48),
    rot: rng.range(-0.35, 0.35),
    n: rng.int(5, 7),
  }),
  draw(env, { seed, cx, cy, tilt, rot, n }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.2)
    const colours = sideColours(sc)
    const width = Math.max(1, 0.0015 * U)
    const body = (x: number, y: number, radius: number, colour: string) => {
      ctx.fillStyle = colour
      ctx.beginPath()
      ctx.arc(x, y, radius, 0, TAU)
      ctx.fill()
    }
    ctx.translate(W * cx, H * cy)
    ctx.rotate(rot)
    ctx.lineWidth = width
    const [sun] = colours
    glow(ctx, 0, 0, 0.16 * U, [
      [0, rgba(sun, 0.5 * e)],
      [1, rgba(sun, 0)],
    ])
    ctx.globalAlpha = e
    body(0, 0, 0.018 * U, mix(sc.bg, sun, 0.75))
    for (let i = 0; i < n; i++) {
      const rest = 0.12 + 0.105 * i // × U
      const R = U * rest * (0.6 + 0.4 * e)
      ctx.globalAlpha = 1
      ctx.strokeStyle = layC(sc, 0.26 - 0.014 * i)
      ctx.setLineDash(i % 3 === 2 ? [3 * width, 5 * width] : [])
      ctx.beginPath()
      ctx.ellipse(0, 0, R, R * tilt, 0, 0, TAU)
      ctx.stroke()

      // The farther out, the slower. The orbit's size at rest counts: else all would race while it opens.
      const angle = TAU * (r(seed, i, 1) + t / (18 * (rest / 0.12) ** 1.5))
      const near = Math.sin(angle) > 0
      const radius = U * (0.004 + 0.007 * r(seed, i, 2))
      ctx.globalAlpha = e
      body(
        R * Math.cos(angle),
        R * tilt * Math.sin(angle),
        near ? radius : 0.8 * radius,
        near ? mix(sc.bg, colours[(i + 1) % colours.length], 0.75) : layC(sc, 0.3),
      )
    }
  },
})
