/** Sun and moon over still water. */
import type { DrawEnv } from '../../src/contract'
import { mix, r, rgba, saved, TAU } from '../../src/core'
import { backdrop, fadeIn, fillDown, isDark, shortSide, vgrad, wrap } from '../../src/kit'
import { discStrength, drawStill, glowAbout, halo, shine, sideColours } from './colours-and-light'

/** So much of a disc shows, even where the sky alone leaves the letters no contrast to spare. */
const FAINTEST = 0.2

/** A sun or a moon of the radius R at (x, y) over the horizon, and how far the scene has faded in. */
interface Horizon {
  x: number
  y: number
  R: number
  horizon: number
  e: number
  seed: number
}

/** The sun's disc, shaded from crown to foot; bands of haze rise through its lower half. */
const drawBandedSun = (
  env: DrawEnv,
  { x, y, R }: Horizon,
  [crown, foot]: [string, string],
  haze: string,
  bands: number,
): void => {
  const { ctx, t } = env
  const U = shortSide(env)
  saved(ctx, () => {
    ctx.beginPath()
    ctx.arc(x, y, R, 0, TAU)
    ctx.clip()
    ctx.fillStyle = vgrad(ctx, y - R, y + R, [
      [0, crown],
      [1, foot],
    ])
    ctx.fillRect(x - R, y - R, 2 * R, 2 * R)
    ctx.fillStyle = haze
    // Each band becomes the one above it as it rises: kept as they are, all would jump back at once.
    const risen = wrap((0.01 * U * t) / (R / bands), 1)
    for (let i = 0; i < bands; i++) {
      const low = (i - risen) / bands
      ctx.fillRect(x - R, y + R * (0.05 + 0.95 * low), 2 * R, R * (0.02 + 0.07 * low))
    }
  })
}

/** Dashes of light widen from under the sun towards the viewer; the horizon is a line of the same light. */
const drawGlitter = (env: DrawEnv, { x, R, horizon, e, seed }: Horizon, light: string): void => {
  const { ctx, W, H, t } = env
  const U = shortSide(env)
  ctx.fillStyle = light
  for (let i = 0; i < 46; i++) {
    const k = i / 46
    const width = U * (0.02 + 0.06 * r(seed, i, 2)) * (1 - 0.4 * k)
    const middle = x + (r(seed, i, 1) - 0.5) * 2 * R * (0.6 + 1.6 * k) + 0.01 * U * Math.sin(0.8 * t + i)
    ctx.globalAlpha = e * (0.5 + 0.25 * Math.sin(1.6 * t + 2.3 * i)) * (1 - 0.7 * k)
    ctx.fillRect(middle - width / 2, horizon + (H - horizon) * k ** 1.4 + 2, width, Math.max(1, 0.003 * U))
  }
  ctx.globalAlpha = 0.6 * e
  ctx.fillRect(0, horizon, W, Math.max(1, 0.0015 * U))
}

/** A low sun, cut into bands, and its glitter on the sea. */
export const svSunsetSea = backdrop({
  name: '夕凪',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  plan: (rng) => ({
    sx: rng.range(0.25, 0.75), // × W
    horizon: rng.range(0.6, 0.68), // × H
    bands: rng.int(4, 6),
  }),
  draw(env, { seed, sx, bands, ...P }) {
    const { ctx, W, H, sc, t } = env
    const { bg } = sc
    const U = shortSide(env)
    const e = fadeIn(env, 1.4)
    const dark = isDark(bg)
    const [sun, second = sun] = sideColours(sc, 1.2)
    const horizon = H * P.horizon
    const haze = mix(bg, second, dark ? 0.45 : 0.35)
    const R = 0.2 * U
    const x = W * sx
    const y = horizon - R * (0.55 + 0.05 * Math.sin(0.15 * t)) + (1 - e) * R
    const scene = { x, y, R, horizon, e, seed }

    const toned = (colour: string, sky: string) => {
      const strength = Math.max(FAINTEST, discStrength(sc, sky, colour))
      return { strength, colour: mix(sky, colour, strength) }
    }
    // The disc is judged where it rests, so that it keeps its strength while it rises and bobs.
    const crown = toned(mix(sun, '#FFFFFF', 0.45), mix(bg, haze, 1 - (1.55 * R) / horizon))
    const foot = toned(mix(sun, second, 0.6), haze)

    ctx.globalAlpha = e
    fillDown(env, 0, horizon, [
      [0, bg],
      [1, haze],
    ])
    ctx.globalAlpha = e * (dark ? 0.45 : 0.35) * glowAbout((crown.strength + foot.strength) / 2)
    halo(env, x, y, 2.6 * R, sun)
    ctx.globalAlpha = e
    drawBandedSun(env, scene, [crown.colour, foot.colour], haze, bands)

    const sea = mix(bg, second, dark ? 0.18 : 0.14)
    fillDown(env, horizon, H, [
      [0, mix(sea, haze, 0.5)],
      [1, mix(bg, sea, 0.5)],
    ])
    drawGlitter(env, scene, mix(sun, '#FFFFFF', 0.4))
  },
})

/** The moon's image on the water, broken into swaying dashes. */
const drawReflection = (env: DrawEnv, { x, R, horizon, e }: Horizon, moon: string): void => {
  const { ctx, H, t } = env
  const U = shortSide(env)
  ctx.fillStyle = moon
  for (let i = 0; i < 40; i++) {
    const k = i / 40
    const width = R * (0.6 + 2.2 * k) * (0.5 + 0.5 * Math.abs(Math.sin(0.7 * t + 1.3 * i)))
    const middle = x + 0.25 * R * (1 + k) * Math.sin(0.9 * t + 0.8 * i)
    ctx.globalAlpha = e * (0.6 - 0.45 * k)
    ctx.fillRect(
      middle - width / 2,
      horizon + (H - horizon) * k ** 1.3 + 0.004 * U,
      width,
      Math.max(1, 0.0035 * U),
    )
  }
}

/** Three flat rings spread on the water in turn, and fade. */
const drawRipples = (env: DrawEnv, { horizon, e, seed }: Horizon, moon: string): void => {
  const { ctx, W, H, t } = env
  const U = shortSide(env)
  ctx.strokeStyle = rgba(moon, 0.18)
  ctx.lineWidth = Math.max(1, 0.0012 * U)
  for (let i = 0; i < 3; i++) {
    const age = wrap(0.12 * t + i / 3, 1)
    const radius = 0.6 * U * age
    ctx.globalAlpha = e * (1 - age)
    ctx.beginPath()
    ctx.ellipse(
      W * (0.3 + 0.4 * r(seed, i, 9)),
      horizon + 0.55 * (H - horizon),
      radius,
      0.12 * radius,
      0,
      0,
      TAU,
    )
    ctx.stroke()
  }
}

/** A moon over still water, its image broken by ripples, and slow rings on the water. */
export const svMoonWater = backdrop({
  name: '月の水面',
  tags: ['emotional', 'calm'],
  w: 0.85,
  plan: (rng) => ({
    mx: rng.range(0.22, 0.78), // × W
    horizon: rng.range(0.58, 0.66), // × H
  }),
  draw(env, { seed, mx, ...P }) {
    const { ctx, W, H, sc } = env
    const { bg } = sc
    const U = shortSide(env)
    const e = fadeIn(env, 1.4)
    const dark = isDark(bg)
    const [first, second = first] = sideColours(sc, 1.2)
    const moon = mix(dark ? sc.fg : '#FFFFFF', first, 0.15)
    const horizon = H * P.horizon
    const x = W * mx
    const y = 0.24 * H
    const R = 0.085 * U
    const [zenith, haze] = [mix(bg, second, dark ? 0.1 : 0.12), mix(bg, first, dark ? 0.22 : 0.2)]
    const sky = mix(zenith, haze, y / horizon)
    const strength = Math.max(FAINTEST, discStrength(sc, sky, moon))
    const face = mix(sky, moon, strength)

    ctx.globalAlpha = e
    const key = `svMoonWater ${seed} ${x} ${horizon} ${bg} ${moon} ${first} ${second} ${strength}`
    drawStill(env, key, (pen) => {
      pen.fillStyle = vgrad(pen, 0, horizon, [
        [0, zenith],
        [1, haze],
      ])
      pen.fillRect(0, 0, W, horizon)
      pen.fillStyle = vgrad(pen, horizon, H, [
        [0, mix(bg, first, dark ? 0.12 : 0.1)],
        [1, bg],
      ])
      pen.fillRect(0, horizon, W, H - horizon)
      shine(pen, x, y, 5 * R, moon, (dark ? 0.35 : 0.5) * glowAbout(strength))
      const disc = (dx: number, dy: number, radius: number) => {
        pen.beginPath()
        pen.arc(x + dx, y + dy, radius, 0, TAU)
        pen.fill()
      }
      pen.fillStyle = face
      disc(0, 0, R)
      pen.fillStyle = rgba(mix(face, bg, 0.25), 0.35)
      for (let i = 0; i < 4; i++) {
        disc((r(seed, i, 1) - 0.5) * R, (r(seed, i, 2) - 0.5) * R, R * (0.08 + 0.12 * r(seed, i, 3)))
      }
      pen.globalAlpha = 0.5
      pen.fillStyle = moon
      pen.fillRect(0, horizon, W, Math.max(1, 0.0012 * U))
    })

    const scene = { x, y, R, horizon, e, seed }
    drawReflection(env, scene, moon)
    drawRipples(env, scene, moon)
  },
})
