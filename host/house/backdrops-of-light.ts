/** Light that falls in, floats or is broken into colours. */
import type { Ctx, DrawEnv } from '../../src/contract'
import { DEG, mix, r, rgba, TAU } from '../../src/core'
import {
  backdrop,
  faded,
  fadeIn,
  fillDown,
  isDark,
  pointAt,
  radial,
  shortSide,
  vgrad,
  wrap,
} from '../../src/kit'
import { calm, halo, shine, sideColours, wedge } from './colours-and-light'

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
    ctx.translate(W * (P.x + 0.03 * Math.sin(0.07 * t)), -0.1 * H)
    ctx.rotate(ang)
    for (let i = 0; i < n; i++) {
      const a = k * (dark ? 0.3 : 0.95) * (1 - (0.55 * i) / n) * breath * e
      ctx.fillStyle = vgrad(ctx, 0, length, faded(a, [0, 1, light], [0.55, 0.6, light], [1, 0, light]))
      ctx.fillRect(i * pitch, 0, 0.66 * pitch * (0.9 + 0.1 * r(seed, i, 2)), length)
    }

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

interface Orb {
  x: number
  y: number
  radius: number
  colour: string
}

/** A sphere of glass: clear in the middle, with a bright rim, a highlight, and the light that it gathers. */
const drawOrb = (ctx: Ctx, { x, y, radius, colour }: Orb, dark: boolean): void => {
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
    const colours = sideColours(sc, 1.2)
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

    for (const orb of orbs) drawOrb(ctx, orb, dark)
    calm(env, 0.3)
  },
})

/** A lantern's paper body about (x, y), brightest at the top. */
const drawLantern = ({ ctx, sc }: DrawEnv, x: number, y: number, size: number, warm: string): void => {
  const w = 0.8 * size
  const top = y - 0.55 * size
  const foot = y + 0.55 * size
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
    const [first, second = first] = sideColours(sc, 1.2)
    const warm = mix(first, '#FFC46B', 0.45)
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

      strength = e * (0.55 + 0.45 * near)
      ctx.globalAlpha = strength
      drawLantern(env, x, y, size, warm)
    }
    calm(env, 0.25)
  },
})

/** The angle that each colour of the fan takes, in radians. */
const RAY_ANGLE = 0.045
const SPECTRUM = ['#FF5A6E', '#FF9F43', '#FFE15A', '#5BE08A', '#4FC3FF', '#8F7BFF']

/** Where the prism stands, on a dark ground or a light one, and how far it has faded in. */
interface Prism {
  x: number
  y: number
  left: boolean
  dark: boolean
  e: number
}

/** The white beam, from the nearer side of the frame. */
const drawBeam = (env: DrawEnv, { x, y, left, dark, e }: Prism): void => {
  const { ctx, W, sc } = env
  const U = shortSide(env)
  ctx.strokeStyle = dark ? mix(sc.fg, '#FFFFFF', 0.5) : '#FFFFFF'
  ctx.lineWidth = 0.012 * U
  ctx.globalAlpha = e * (dark ? 0.2 : 0.35)
  ctx.beginPath()
  ctx.moveTo(left ? -0.2 * U : W + 0.2 * U, y - 0.25 * U)
  ctx.lineTo(x, y)
  ctx.stroke()
}

/** The colours fan out across the frame, and sway. */
const drawFan = ({ ctx, W, H, sc, t }: DrawEnv, { x, y, left, dark, e }: Prism, sway: number): void => {
  const reach = 1.2 * Math.hypot(W, H)
  const middle = (left ? 0.28 : Math.PI - 0.28) + sway * Math.sin(0.18 * t)
  const [near, far] = dark ? [0.35, 0.12] : [0.5, 0.18]
  ctx.globalAlpha = 1
  for (const [i, pure] of SPECTRUM.entries()) {
    const colour = mix(pure, sc.bg, dark ? 0.25 : 0.35)
    const from = middle + (i - 2.5) * RAY_ANGLE
    ctx.fillStyle = radial(ctx, x, y, reach, faded(e, [0, near, colour], [0.6, far, colour], [1, 0, colour]))
    ctx.beginPath()
    wedge(ctx, x, y, reach, from, from + 1.15 * RAY_ANGLE)
    ctx.fill()
  }
}

/** The prism itself: a small triangle that turns slowly. */
const drawGlass = (env: DrawEnv, { x, y, dark, e }: Prism): void => {
  const { ctx, sc, t } = env
  const U = shortSide(env)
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
}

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
    const { ctx, W, H, sc } = env
    const dark = isDark(sc.bg)
    const left = ox > 0
    const prism = { x: W * (left ? ox : 1 + ox), y: H * oy, left, dark, e: fadeIn(env, 1.6) }
    ctx.globalCompositeOperation = dark ? 'lighter' : 'source-over'
    drawBeam(env, prism)
    drawFan(env, prism, sway)
    ctx.globalCompositeOperation = 'source-over'
    drawGlass(env, prism)
  },
})
