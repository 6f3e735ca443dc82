/**
 * Rooms that one would rather leave. The dark comes in from the edges; the middle stays clear for the lyric.
 */
import type { Point } from '../../contract'
import { clamp, E, h, lerp, mix, noise1, r, rr } from '../../core'
import {
  backdrop,
  bgT,
  type Disc,
  drawLow,
  faded,
  fadeIn,
  furniture,
  glow,
  isDark,
  layC,
  lightOf,
  pointAt,
  radial,
  shortSide,
  wrap,
} from '../../kit'
import { nightOf } from './kit'

/**
 * How bright a failing lamp is. It stutters for a sixth of a second now and then, the more often the higher
 * `rate`.
 */
const lamp = (t: number, seed: number, rate = 1): number => {
  const tick = Math.floor(24 * t + 1e-6)
  if (r(seed, Math.floor(tick / 4), 7) >= 0.1 * rate) return 0.88 + 0.12 * r(seed, tick, 9)
  return r(seed, tick, 8) < 0.5 ? 0.15 : 0.55
}

/** A fluorescent tube above the frame is about to give out. */
export const hrFailingLamp = backdrop({
  name: '切れかけの灯',
  tags: ['horror', 'emotional'],
  w: 0.9,
  subtle: true,
  plan: (rng) => ({
    x: rng.range(0.35, 0.65), // × W
    rate: rng.range(0.7, 1.3),
  }),
  draw(env, { seed, rate, x: across }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env)
    const dark = isDark(sc.bg)
    const level = lamp(t, seed, rate)
    const light = lightOf(sc)
    const night = nightOf(sc)
    const x = W * across
    const far = Math.hypot(W, H)
    drawLow(env, 6, (pen) => {
      const [near, halfway] = dark ? [0.16, 0.04] : [0.3, 0.08]
      glow(
        pen,
        x,
        -0.1 * U,
        0.9 * far,
        faded(level * e, [0, near, light], [0.5, halfway, light], [1, 0, light]),
      )
      const gloom = faded((0.75 - 0.25 * level) * e, [0, 0, night], [1, 1, night])
      pen.fillStyle = radial(pen, W / 2, H / 2, 0.6 * far, gloom, 0.3 * U)
      pen.fillRect(0, 0, W, H)
    })
    ctx.globalAlpha = (0.25 + 0.5 * level) * e
    ctx.fillStyle = layC(sc, dark ? 0.35 : 0.15)
    ctx.fillRect(x - 0.12 * U, 0.012 * U, 0.24 * U, Math.max(2, 0.006 * U))
  },
})

/** One walks down a corridor, past doors, towards a light that stutters. */
export const hrCorridor = backdrop({
  name: '暗い廊下',
  tags: ['horror', 'graphic'],
  w: 0.8,
  plan: (rng) => ({
    vx: rng.range(0.44, 0.56), // × W and × H, where it leads
    vy: rng.range(0.44, 0.54),
    spd: rng.range(0.25, 0.45),
    doors: rng.chance(0.75),
  }),
  draw(env, { seed, vx, vy, spd, doors }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env)
    const dark = isDark(sc.bg)
    const x = W * vx
    const y = H * vy
    const light = lightOf(sc)
    const shine = (dark ? 0.22 : 0.3) * lamp(t, seed + 1) * e
    // The whole round of it: kept to the back wall's proportions, it has hard sides in a tall frame.
    glow(ctx, x, y, 3 * Math.max(0.08 * W, 0.1 * H), faded(shine, [0, 1, light], [1, 0, light]))

    /** The corridor's cross-section: its back wall at the depth 0, the frame at 1. */
    const section = (z: number) => ({
      left: lerp(x - 0.08 * W, 0, z),
      right: lerp(x + 0.08 * W, W, z),
      top: lerp(y - 0.1 * H, 0, z),
      floor: lerp(y + 0.1 * H, H, z),
    })
    const back = section(0)
    ctx.beginPath()
    ctx.rect(back.left, back.top, back.right - back.left, back.floor - back.top)
    for (const side of ['left', 'right'] as const) {
      for (const edge of ['top', 'floor'] as const) {
        ctx.moveTo(back[side], back[edge])
        ctx.lineTo(side === 'left' ? 0 : W, edge === 'top' ? 0 : H)
      }
    }
    for (let k = 0; k < 7; k++) {
      const way = wrap(k / 7 + 0.12 * bgT(env) * spd, 1)
      const far = section(way ** 2.2)
      for (const edge of ['top', 'floor'] as const) {
        ctx.moveTo(far.left, far[edge])
        ctx.lineTo(far.right, far[edge])
      }
      const passed = way + 0.05 >= 1
      if (!doors || k % 2 || passed) continue
      const near = section((way + 0.05) ** 2.2)
      for (const side of ['left', 'right'] as const) {
        ctx.moveTo(far[side], far.floor)
        ctx.lineTo(far[side], lerp(far.top, far.floor, 0.25))
        ctx.lineTo(near[side], lerp(near.top, near.floor, 0.25))
        ctx.lineTo(near[side], near.floor)
      }
    }
    ctx.globalAlpha = e
    ctx.strokeStyle = layC(sc, dark ? 0.28 : 0.22)
    ctx.lineWidth = Math.max(1.2, 0.0026 * U)
    ctx.stroke()

    const night = nightOf(sc)
    const gloom = faded(0.55 * e, [0, 0, night], [1, 1, night])
    ctx.globalAlpha = 1
    ctx.fillStyle = radial(ctx, x, y, 0.65 * Math.hypot(W, H), gloom, 0.2 * U)
    ctx.fillRect(0, 0, W, H)
  },
})

/** Damp stains creep in from the edges, with speckles around them. */
export const hrMold = backdrop({
  name: '広がる染み',
  tags: ['horror', 'emotional'],
  w: 0.7,
  subtle: true,
  plan: (rng) => ({ n: rng.int(3, 5), k: rng.range(0.08, 0.14) }),
  draw(env, { seed, n, k }) {
    const { W, H, sc } = env
    const brush = furniture(env)
    const { bg, fg, sub, accent2 = sub } = sc
    const U = shortSide(env)
    const shown = bgT(env)
    const dark = isDark(bg)
    const stain = dark ? mix(bg, mix(fg, accent2, 0.5), k) : mix(bg, mix(sub, '#000000', 0.3), 1.4 * k)
    const rim = dark ? mix(bg, fg, 1.6 * k) : mix(bg, '#000000', 1.3 * k)
    for (let i = 0; i < n; i++) {
      const f = r(seed, i, 2)
      const [x, y] = [
        [f * W, 0],
        [W, f * H],
        [f * W, H],
        [0, f * H],
      ][h(seed, i, 1) % 4]
      const crept = 0.35 + 0.65 * E.outCubic(clamp(shown / rr(8, 14, seed, i, 4)))
      const radius = U * rr(0.25, 0.5, seed, i, 3) * crept * E.outCubic(clamp(shown / 0.8))
      const edge = Array.from({ length: 36 }, (_, j): Point => {
        const uneven = 0.7 + 0.45 * noise1(0.45 * j, seed + i) + 0.04 * Math.sin(0.3 * shown + j)
        return pointAt(x, y, 10 * j, radius * uneven)
      })
      env.blob(edge, stain, 0.9)
      brush.stroke(edge, rim, Math.max(1, 0.003 * U), 0.6, { close: true })
      const speckles = Array.from({ length: 14 }, (_, j): Disc => {
        const away = radius * rr(1.02, 1.25, seed, i, j, 6)
        return [...pointAt(x, y, 360 * r(seed, i, j, 5), away), U * rr(0.002, 0.008, seed, i, j, 7)]
      })
      brush.dots(speckles, stain, 0.9)
    }
  },
})
