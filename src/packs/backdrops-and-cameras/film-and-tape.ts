/** What a picture is recorded on. */
import type { DrawEnv } from '../../contract'
import { clamp, E, mix, r, rgba, rr, rs } from '../../core'
import {
  backdrop,
  bgT,
  cached,
  fadeIn,
  frameAxis,
  hash2,
  isDark,
  layC,
  lightOn,
  painted,
  shortSide,
  vgrad,
  wrap,
} from '../../kit'

/** The film runs along the frame's longer side. */
const filmAxis = ({ W, H }: DrawEnv) => frameAxis({ cw: W, ch: H }, H > W ? 'y' : 'x')

/** The film's two edges, with running holes and frame marks. They slide in as `e` goes to 1. */
const drawPerforation = (env: DrawEnv, spd: number, dir: number, e: number) => {
  const { ctx, sc, t } = env
  const U = shortSide(env)
  const dark = isDark(sc.bg)
  const { length, breadth, rect } = filmAxis(env)
  const band = 0.085 * U
  const outside = 1.3 * band * (1 - e)
  const pitch = 0.62 * band
  const run = t * pitch * spd * dir
  const edge = Math.max(1, 0.002 * U)

  for (const far of [false, true]) {
    /** A rectangle of the band: `depth` counts from the frame's edge. */
    const cell = (along: number, depth: number, l: number, d: number, round = 0) =>
      ctx.roundRect(...rect(along, far ? breadth - depth - d + outside : depth - outside, l, d), round)
    const fill = (colour: string, add: () => void) => {
      ctx.fillStyle = colour
      ctx.beginPath()
      add()
      ctx.fill()
    }
    fill(layC(sc, dark ? 0.05 : 0.13), () => cell(0, 0, length, band))
    fill(dark ? layC(sc, 0.17) : mix(sc.bg, '#FFFFFF', 0.55), () => {
      for (let at = wrap(run, pitch) - pitch; at < length; at += pitch) {
        cell(at + 0.16 * band, 0.19 * band, 0.3 * band, 0.38 * band, 0.06 * band)
      }
    })
    fill(layC(sc, dark ? 0.12 : 0.22), () => {
      cell(0, band - edge, length, edge)
      for (let at = wrap(run, 4 * pitch) - 4 * pitch; at < length; at += 4 * pitch) {
        cell(at, 0.08 * band, edge, 0.2 * band)
      }
    })
  }
}

/** Scratches across the film and specks of dust, others with every step. */
const drawWear = (env: DrawEnv, seed: number, e: number) => {
  const { ctx, W, H, sc, step } = env
  const U = shortSide(env)
  const dark = isDark(sc.bg)
  const { length, breadth, rect } = filmAxis(env)
  ctx.fillStyle = layC(sc, dark ? 0.35 : 0.3)
  for (let i = 0; i < 3; i++) {
    if (r(seed, step, i, 1) > 0.55) continue
    const at = length * r(seed, Math.floor(step / 4), i, 2) + 0.004 * U * rs(seed, step, i, 3)
    ctx.globalAlpha = e * rr(0.1, 0.22, seed, step, i, 5)
    ctx.fillRect(...rect(at, 0, Math.max(1, U * rr(0.0008, 0.002, seed, step, i, 4)), breadth))
  }
  ctx.globalAlpha = 0.25 * e
  for (let i = 0; i < 6; i++) {
    if (r(seed, step, i, 6) > 0.5) continue
    const size = U * rr(0.001, 0.003, seed, step, i, 7)
    ctx.fillRect(W * r(seed, step, i, 8), H * r(seed, step, i, 9), 2 * size, 1.4 * size)
  }
}

/** A film runs along the frame's two long edges, with scratches and dust on the picture. */
export const filmStrip = backdrop({
  name: 'フィルム',
  tags: ['editorial', 'emotional', 'glitch'],
  w: 0.7,
  plan: (rng) => ({
    dir: rng.pick([1, -1]),
    spd: rng.range(0.6, 1.2), // holes a second
    scratch: rng.chance(0.7),
  }),
  draw(env, { seed, dir, spd, scratch }) {
    const e = E.outExpo(clamp(bgT(env) / 0.55))
    drawPerforation(env, spd, dir, e)
    if (scratch) drawWear(env, seed, e)
  },
})

/** The snow of an empty tape, with bright runs where it dropped out. There are three of them. */
const tapeNoise = (colour: string, w: number, h: number, variant: number) =>
  cached(`tape noise ${colour} ${w}x${h} ${variant}`, () =>
    painted(w, h, (pen) => {
      pen.fillStyle = colour
      pen.fillRect(0, 0, w, h)
      const image = pen.getImageData(0, 0, w, h)
      for (let y = 0; y < h; y++) {
        const row = 0.35 + 0.65 * hash2(3, y, 13 * variant + 1)
        for (let x = 0; x < w; x++) {
          const grain = hash2(x >> 1, y, 7 * variant + 2) ** 3
          const dropout = hash2(x >> 4, y, 5 * variant + 3) > 0.94
          const n = dropout ? Math.max(grain, 0.55 + 0.45 * hash2(x, y, variant + 9)) : grain
          image.data[4 * (y * w + x) + 3] = 255 * n * row
        }
      }
      pen.putImageData(image, 0, 0)
    }),
  )

/** A soft shine over the band of noise that begins at y, and three bright streaks in it. */
const drawBandLight = (env: DrawEnv, seed: number, y: number, height: number, e: number) => {
  const { ctx, W, sc, step } = env
  const U = shortSide(env)
  const dark = isDark(sc.bg)
  ctx.globalAlpha = e
  const light = lightOn(sc)
  ctx.fillStyle = vgrad(ctx, y - 0.6 * height, y + 1.4 * height, [
    [0, rgba(light, 0)],
    [0.4, rgba(light, dark ? 0.05 : 0.1)],
    [1, rgba(light, 0)],
  ])
  ctx.fillRect(0, y - 0.6 * height, W, 2 * height)

  ctx.globalAlpha = 0.5 * e
  ctx.fillStyle = layC(sc, dark ? 0.3 : 0.2)
  for (let i = 0; i < 3; i++) {
    const at = y + height * r(seed, step >> 1, i, 4)
    const width = W * rr(0.2, 0.6, seed, step, i, 6)
    ctx.fillRect(0.6 * W * r(seed, step, i, 5), at, width, Math.max(1, 0.0016 * U))
  }
}

/** A band of noise rolls through the picture, and its lower edge is torn. */
export const vhsBand = backdrop({
  name: 'VHSノイズ',
  tags: ['glitch', 'emotional'],
  w: 0.6,
  plan: (rng) => ({
    h: rng.range(0.07, 0.12), // × H
    spd: rng.range(0.08, 0.16) * rng.pick([1, -1]), // × H a second
    k: rng.range(0.22, 0.32),
  }),
  draw(env, { seed, spd, k, ...P }) {
    const { ctx, W, H, sc, t, step, scale } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.3)
    const dark = isDark(sc.bg)
    const grain = 0.5 * Math.min(1, scale) // pixels of noise per design pixel
    const w = Math.max(64, Math.ceil(W * grain))
    const h = Math.max(32, Math.ceil(0.2 * H * grain))
    const noise = tapeNoise(dark ? sc.fg : mix(sc.fg, sc.bg, 0.2), w, h, step % 3)
    const strength = k * e * (dark ? 1 : 0.75)
    const height = P.h * H
    const y = wrap(t * H * spd + r(seed, 1) * H, 1.3 * H) - 0.15 * H

    ctx.imageSmoothingEnabled = false
    const rows = Math.min(h, Math.ceil(height * grain))
    const first = Math.floor(r(seed, step, 2) * Math.max(1, h - rows))
    ctx.globalAlpha = strength
    const shaken = 0.01 * U * rs(seed, step, 3)
    ctx.drawImage(noise, 0, first, w, rows, shaken, y, W, height)

    drawBandLight(env, seed, y, height, e)

    // Where the heads change over, the last lines are pushed aside, the uppermost most.
    ctx.globalAlpha = 0.9 * strength
    const strip = 0.028 * H
    for (let row = 0; row < 4; row++) {
      const aside = 0.03 * U * rs(seed, step, row, 7) + (0.02 * U * (4 - row)) / 4
      const from = (first + 3 * row) % Math.max(1, h - 2)
      ctx.drawImage(noise, 0, from, w, 2, aside, H - strip + (strip * row) / 4, W, strip / 4 + 0.5)
    }
  },
})
