/** Light that falls in, floats or is broken into colours. */
import type { Ctx } from '../../src/contract'
import { DEG, mix, r, rgba, saved, TAU } from '../../src/core'
import {
  backdrop,
  clipped,
  conic,
  drawLow,
  fadeIn,
  fillDown,
  glow,
  isDark,
  linear,
  pointAt,
  type Stop,
  shortSide,
  vgrad,
  wrap,
} from '../../src/kit'
import { calm, coloursOf, fieryOf, halo, shine, wedge } from './colours-and-light'

/** Slanted bars of light, as through a blind, that drift and breathe; dust hangs in them. */
export const svBlindLight = backdrop({
  name: 'ブラインド光',
  tags: ['emotional', 'calm'],
  w: 0.9,
  plan: (rng) => ({
    ang: rng.range(0.42, 0.62) * rng.pick([1, -1]),
    n: rng.int(6, 9),
    x: rng.range(0.15, 0.6), // × W, where the bars begin
    k: rng.range(0.5, 0.7),
  }),
  draw(env, { seed, ang, n, k, ...P }) {
    const { ctx, W, H, sc, t } = env
    const { bg, fg, accent, accent2 = accent } = sc
    const U = shortSide(env)
    const e = fadeIn(env, 1.4)
    const dark = isDark(bg)
    const light = dark ? mix(accent, fg, 0.5) : mix('#FFFFFF', accent2, 0.12)
    ctx.globalAlpha = 0.8 * e
    ctx.fillStyle = dark ? mix(bg, accent2, 0.1) : mix(bg, fg, 0.06)
    ctx.fillRect(0, 0, W, H)
    ctx.globalAlpha = 1

    const pitch = 0.13 * U
    const length = 1.3 * Math.hypot(W, H)
    const breath = 0.85 + 0.15 * Math.sin(0.5 * t)
    const intoTheRoom = (pen: Ctx) => {
      pen.translate(W * (P.x + 0.03 * Math.sin(0.07 * t)), -0.1 * H)
      pen.rotate(ang)
    }
    const bars = Array.from({ length: n }, (_, i): Stop[] => {
      const a = k * (dark ? 0.3 : 0.95) * (1 - (0.55 * i) / n) * breath * e
      const width = 0.66 * (0.9 + 0.1 * r(seed, i, 2))
      return [
        [(i + 0.02) / n, rgba(light, 0)],
        [(i + 0.18) / n, rgba(light, a)],
        [(i + 0.02 + width) / n, rgba(light, a)],
        [(i + 0.18 + width) / n, rgba(light, 0)],
      ]
    })
    saved(ctx, () => {
      intoTheRoom(ctx)
      ctx.beginPath()
      ctx.rect(0, -length, n * pitch, 2 * length)
    })
    ctx.clip()
    drawLow(env, 6, (pen) => {
      intoTheRoom(pen)
      // They come from far above: none may begin within the frame.
      pen.fillStyle = linear(pen, [0, 0], [n * pitch, 0], bars.flat())
      pen.fillRect(0, -length, n * pitch, 2 * length)
      pen.globalCompositeOperation = 'destination-in'
      pen.fillStyle = vgrad(pen, 0, length, [
        [0, rgba(light, 1)],
        [0.55, rgba(light, 0.6)],
        [1, rgba(light, 0)],
      ])
      pen.fillRect(0, -length, n * pitch, 2 * length)
    })

    intoTheRoom(ctx)
    ctx.fillStyle = light
    for (let i = 0; i < 26; i++) {
      const glint = 0.25 + 0.35 * Math.sin(t * (1 + r(seed, i, 9)) + i)
      if (glint <= 0) continue
      const x = r(seed, i, 5) * n * pitch + 0.006 * U * t * (0.5 + r(seed, i, 6))
      const y = r(seed, i, 7) * 0.7 * length + 0.012 * U * t * r(seed, i, 8)
      ctx.globalAlpha = glint * e * (dark ? 0.8 : 1)
      ctx.beginPath()
      ctx.arc(wrap(x, n * pitch), wrap(y, 0.7 * length), U * (0.0012 + 0.002 * r(seed, i, 10)), 0, TAU)
      ctx.fill()
    }
  },
})

/**
 * How high something stands that has risen by `way` x H, and comes up from below again once it is `above` x H
 * over the frame. Whatever reaches farther than that leaves the frame all the same before it turns back.
 */
const risen = (H: number, way: number, above: number, reach: number): number => {
  const below = Math.max(0.15 * H, reach)
  return H + below - wrap(way * H, H + below + Math.max(above * H, reach))
}

/** Large spheres of clear glass that rise slowly; the middle stays calm. */
export const svGlassOrbs = backdrop({
  name: '硝子玉',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  plan: (rng) => ({ n: rng.int(5, 7) }),
  draw(env, { seed, n }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.2)
    const dark = isDark(sc.bg)
    const colours = coloursOf(sc, 1.2)
    const [first, second = first] = colours
    ctx.globalAlpha = e
    fillDown(env, 0, H, [
      [0, mix(sc.bg, first, dark ? 0.12 : 0.08)],
      [1, mix(sc.bg, second, dark ? 0.2 : 0.12)],
    ])

    const orbs = Array.from({ length: n }, (_, i) => {
      const radius = U * (0.08 + 0.2 * r(seed, i, 1) ** 1.5)
      const speed = 0.03 + 0.05 * r(seed, i, 2)
      const x = W * (1.1 * r(seed, i, 3) - 0.05) + 0.06 * U * Math.sin(speed * t + i)
      const bob = 0.03 * U * Math.cos(1.3 * speed * t + i)
      const y = risen(H, r(seed, i, 4) + 0.12 * speed * t, 0.15, radius + 0.03 * U) + bob
      return { x, y, radius, colour: colours[i % colours.length] }
    }).sort((a, b) => a.radius - b.radius)

    for (const { x, y, radius, colour } of orbs) {
      const body = ctx.createRadialGradient(x - 0.25 * radius, y - 0.3 * radius, 0.1 * radius, x, y, radius)
      body.addColorStop(0, rgba(colour, dark ? 0.04 : 0.06))
      body.addColorStop(0.75, rgba(colour, dark ? 0.14 : 0.16))
      body.addColorStop(0.97, rgba(mix(colour, '#FFFFFF', 0.3), dark ? 0.5 : 0.42))
      body.addColorStop(1, rgba(colour, 0))
      ctx.fillStyle = body
      ctx.beginPath()
      ctx.arc(x, y, radius, 0, TAU)
      ctx.fill()
      ctx.fillStyle = rgba('#FFFFFF', dark ? 0.35 : 0.6)
      ctx.beginPath()
      ctx.ellipse(x - 0.38 * radius, y - 0.45 * radius, 0.22 * radius, 0.1 * radius, -0.6, 0, TAU)
      ctx.fill()
      shine(
        ctx,
        x + 0.25 * radius,
        y + 0.55 * radius,
        0.4 * radius,
        mix(colour, '#FFFFFF', 0.5),
        dark ? 0.3 : 0.25,
      )
    }
    calm(env, 0.3)
  },
})

/** Paper lanterns that rise through the dusk and flicker; the middle stays calm. */
export const svLanterns = backdrop({
  name: '灯籠',
  tags: ['emotional', 'calm'],
  w: 0.85,
  plan: (rng) => ({
    n: rng.int(14, 20),
    spd: rng.range(0.012, 0.02), // × H a second
  }),
  draw(env, { seed, n, spd }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.4)
    const dark = isDark(sc.bg)
    const colours = coloursOf(sc, 1.2)
    const [first, second = first] = colours
    const warm = mix(fieryOf(colours), '#FFC46B', 0.45)
    ctx.globalAlpha = e
    fillDown(env, 0, H, [
      [0, sc.bg],
      [0.65, mix(sc.bg, second, dark ? 0.22 : 0.16)],
      [1, mix(sc.bg, warm, dark ? 0.3 : 0.22)],
    ])
    let strength = e // of the lantern drawn last: so strong is the light of the next one
    for (let i = 0; i < n; i++) {
      const near = r(seed, i, 1)
      const size = U * (0.018 + 0.05 * near ** 2)
      const x = W * r(seed, i, 3) + 0.02 * U * (1 + near) * Math.sin(0.3 * t + 1.7 * i)
      const y = risen(H, r(seed, i, 2) + spd * (0.5 + near) * t, 0.2, 3.2 * size)
      const flicker = 0.85 + 0.15 * Math.sin(t * (2 + 3 * r(seed, i, 4)) + i)
      ctx.globalAlpha = (dark ? 0.5 : 0.35) * flicker * e * strength
      halo(env, x, y, 3.2 * size, warm)

      const w = 0.8 * size
      const top = y - 0.55 * size
      const foot = y + 0.55 * size
      strength = e * (0.55 + 0.45 * near)
      ctx.globalAlpha = strength
      ctx.fillStyle = vgrad(ctx, top, foot, [
        [0, mix(warm, '#FFFFFF', 0.55)],
        [0.7, warm],
        [1, mix(warm, sc.bg, 0.35)],
      ])
      ctx.beginPath()
      ctx.moveTo(x - 0.42 * w, top)
      ctx.lineTo(x + 0.42 * w, top)
      ctx.quadraticCurveTo(x + 0.62 * w, y, x + 0.5 * w, foot)
      ctx.lineTo(x - 0.5 * w, foot)
      ctx.quadraticCurveTo(x - 0.62 * w, y, x - 0.42 * w, top)
      ctx.fill()
    }
    calm(env, 0.25)
  },
})

/** The angle that each colour of the fan takes, in radians. */
const SPREAD = 0.045
const SPECTRUM = ['#FF5A6E', '#FF9F43', '#FFE15A', '#5BE08A', '#4FC3FF', '#8F7BFF']

/** A white beam meets a small prism, and leaves it as a fan of colours that sways. */
export const svPrism = backdrop({
  name: 'プリズム',
  tags: ['emotional', 'graphic', 'pop'],
  w: 0.85,
  plan: (rng) => ({
    ox: rng.range(0.08, 0.3) * rng.pick([1, -1]), // × W, from the left edge or the right
    oy: rng.range(0.15, 0.35), // × H
    sway: rng.range(0.05, 0.1),
  }),
  draw(env, { ox, oy, sway }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 1.6)
    const dark = isDark(sc.bg)
    const left = ox > 0
    const x = W * (left ? ox : 1 + ox)
    const y = H * oy
    ctx.globalCompositeOperation = dark ? 'lighter' : 'source-over'

    ctx.strokeStyle = dark ? mix(sc.fg, '#FFFFFF', 0.5) : '#FFFFFF'
    ctx.lineWidth = 0.012 * U
    ctx.globalAlpha = e * (dark ? 0.2 : 0.35)
    ctx.beginPath()
    ctx.moveTo(left ? -0.2 * U : W + 0.2 * U, y - 0.25 * U)
    ctx.lineTo(x, y)
    ctx.stroke()

    // Its colours part a little before the middle of the prism, where they are as wide as the beam together.
    const reach = 1.2 * Math.hypot(W, H)
    const middle = (left ? 0.28 : Math.PI - 0.28) + sway * Math.sin(0.18 * t)
    const [fromX, fromY] = pointAt(x, y, middle / DEG, -0.04 * U)
    ctx.globalAlpha = e
    clipped(ctx, left ? x : 0, 0, left ? W - x : x, H, () => {
      ctx.beginPath()
      wedge(ctx, fromX, fromY, reach, middle - 3 * SPREAD, middle + 4 * SPREAD)
      ctx.clip()
      drawLow(env, 4, (pen) => {
        const at = (i: number) => (SPREAD * i) / TAU
        const fan = conic(pen, middle - 3 * SPREAD, fromX, fromY, [
          [0, rgba(SPECTRUM[0], 0)],
          ...SPECTRUM.map((pure, i): Stop => [at(i + 1), mix(pure, sc.bg, dark ? 0.25 : 0.35)]),
          [at(7), rgba(SPECTRUM[5], 0)],
        ])
        if (!fan) return
        pen.fillStyle = fan
        pen.fillRect(0, 0, W, H)
        pen.globalCompositeOperation = 'destination-in'
        glow(pen, fromX, fromY, reach, [
          [0, rgba('#000000', dark ? 0.35 : 0.5)],
          [0.6, rgba('#000000', dark ? 0.12 : 0.18)],
          [1, rgba('#000000', 0)],
        ])
      })
    })

    ctx.globalCompositeOperation = 'source-over'
    ctx.globalAlpha = 0.8 * e
    const glass = dark ? '#FFFFFF' : sc.fg
    ctx.beginPath()
    for (const corner of [-90, 30, 150]) ctx.lineTo(...pointAt(x, y, corner + (0.05 * t) / DEG, 0.05 * U))
    ctx.closePath()
    ctx.fillStyle = rgba(glass, 0.12)
    ctx.fill()
    ctx.strokeStyle = rgba(glass, 0.5)
    ctx.lineWidth = Math.max(1, 0.0018 * U)
    ctx.stroke()
  },
})
