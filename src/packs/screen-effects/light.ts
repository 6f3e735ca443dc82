/** Light that falls on the picture. */
import type { Picture } from '../../contract'
import { clamp, DEG, E, h, mix, r, rgba, rr, rs, saved, TAU } from '../../core'
import {
  bell,
  drawZoomed,
  faded,
  glow,
  type LightStop,
  layLight,
  pathDisc,
  pathPoly,
  pointAt,
  radial,
  swell,
} from '../../kit'
import { blank, flood, plain } from '../../render/pixels'
import { effect, vivid } from './kit'

/** The picture's bright parts glow up and fade. */
export const bloomFlash = effect({
  name: 'ブルーム',
  tags: ['pop', 'emotional', 'calm'],
  w: 1,
  dur: 6,
  mid: true,
  scratch: true,
  draw(env) {
    const { cw, ch, S, sc, k, amp, dark, allowFilter, tmp, tmp2 } = env
    const fading = (x: number) => 1 - (1 - x) ** 1.5
    const a = clamp(amp, 0.5, 1.3) * swell(k, 0.12, 0.12, E.outCubic, fading)
    if (a < 0.02) return
    // Draws the picture into a small surface and hands the pen back with its settings reset for
    // the next use. Where filters are not allowed, the shrinking alone has to soften it.
    const soft = (surface: Picture, blur: number, picture: Picture) => {
      const { width, height } = surface
      const pen = blank(surface, width, height)
      pen.imageSmoothingQuality = 'medium' // or thin strokes flicker
      if (allowFilter) pen.filter = `blur(${blur.toFixed(1)}px)`
      pen.drawImage(picture, 0, 0, width, height)
      return plain(pen)
    }
    const part = (of: number, least: number) =>
      [Math.max(least, Math.round(cw / of)), Math.max(least, Math.round(ch / of))] as const
    const glowing = soft(tmp(...part(6, 4)), Math.max(1, cw / 1320), S)
    // Made from the glow before that is dimmed, and on a second surface, because it is drawn back
    // into the first one below. With cw 1920 the glow is 320 pixels wide and the haze 80.
    const haze = soft(tmp2(...part(24, 2)), 1.5, glowing.canvas)

    // Both are put together small, and screened over the frame at once.
    const [near, far, spread] = dark ? [a, 1.25 * a, 1.05] : [0.75 * a, 0.5 * a, 1.04]
    // destination-in keeps the colours and scales their opacity, which sets the glow's own
    // strength before the haze is added to it.
    flood(glowing, '#000', Math.min(1, near), 'destination-in')
    glowing.globalCompositeOperation = 'screen'
    glowing.globalAlpha = Math.min(1, far)
    drawZoomed({ ctx: glowing }, haze.canvas, spread)
    if (dark) flood(glowing, sc.fg, 0.1 * a, 'screen')
    layLight(env, 'screen', (pen) => pen.drawImage(glowing.canvas, 0, 0, cw, ch))
  },
})

/** Shafts of light from near the middle grow and turn a little. */
export const lightRays = effect({
  name: '光芒',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.9,
  dur: 8,
  mid: true,
  draw({ ctx, cw, ch, sc, k, amp, seed, step, dark, light, short }) {
    const a = clamp(amp, 0.5, 1.2) * bell(k) ** 0.6 * (0.9 + 0.1 * r(step, 5))
    if (a < 0.02) return
    const x = cw * (0.5 + 0.12 * rs(seed, 1))
    const y = ch * (0.42 + 0.1 * rs(seed, 2))
    const reach = Math.hypot(cw, ch) * (0.4 + 0.6 * E.outCubic(k))
    // The rays are laid out in degrees, 360 * i / n apart, so these radians are divided by DEG.
    const turn = (r(seed, 4) * TAU + 0.22 * k * (r(seed, 7) < 0.5 ? 1 : -1)) / DEG
    const colour = mix(dark ? sc.fg : vivid(sc), '#ffffff', dark ? 0.3 : 0.35)

    ctx.globalCompositeOperation = light
    ctx.beginPath()
    const n = 12 + (h(seed, 3) % 8)
    for (let i = 0; i < n; i++) {
      const angle = turn + (360 * i) / n + (0.12 * rs(seed, i, 5)) / DEG
      // 180 / n is half of a ray's share of the circle, and taking 0.14 to 0.45 of it leaves gaps
      // between rays. With n 12, a ray is 4.2 to 13.5 degrees wide out of 30.
      const half = (180 / n) * rr(0.14, 0.45, seed, i, 6)
      pathPoly(ctx, [[x, y], pointAt(x, y, angle - half, reach), pointAt(x, y, angle + half, reach)])
    }
    const shaft = faded(a, [0, 0.55, colour], [0.3, 0.24, colour], [1, 0, colour])
    ctx.fillStyle = radial(ctx, x, y, reach, shaft)
    // The rays form one path and are filled together, so where jitter makes two overlap their
    // light is not added twice.
    ctx.fill()
    glow(ctx, x, y, 0.3 * short, faded(a, [0, 0.4, colour], [1, 0, colour]))
  },
})

/** The long streak of a cinema lens slides sideways, with a hot core; on dark grounds the lens mirrors it. */
export const anamorphic = effect({
  name: 'アナモフレア',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.8,
  dur: 7,
  mid: true,
  draw({ ctx, cw, ch, sc, k, amp, seed, step, dark, light, short }) {
    const a = clamp(amp, 0.5, 1.2) * bell(k) ** 0.5 * (0.88 + 0.12 * r(step, 7))
    if (a < 0.02) return
    const colour = vivid(sc)
    const way = r(seed, 3) < 0.5 ? 1 : -1
    const x = cw * (0.5 + 0.22 * rs(seed, 2) + 0.14 * (k - 0.5) * way)
    const y = ch * (0.5 + 0.1 * rs(seed, 1))
    /** Light about the point, drawn out to an ellipse. */
    const flare = (rx: number, ry: number, ...stops: LightStop[]) =>
      saved(ctx, () => {
        ctx.translate(x, y)
        ctx.scale(rx, ry)
        // A glow of radius 1, stretched by the scale above into an ellipse. `saved` undoes the
        // scaling, so the next flare starts from frame coordinates again.
        glow(ctx, 0, 0, 1, faded(a, ...stops))
      })

    ctx.globalCompositeOperation = light
    if (dark) {
      flare(0.8 * cw, 0.05 * short, [0, 0.55, colour], [0.4, 0.18, colour], [1, 0, colour])
      const hot = mix(colour, '#ffffff', 0.5)
      flare(0.62 * cw, 0.0065 * short, [0, 0.95, '#ffffff'], [0.5, 0.6, hot], [1, 0, colour])
      flare(0.07 * short, 0.07 * short, [0, 0.8, '#ffffff'], [1, 0, '#ffffff'])
      ctx.fillStyle = rgba(colour, 0.14 * a)
      // Reflections lie on the line from the light through the middle of the frame, on the far
      // side. With x at 0.6 cw, factor 1.1 puts one at 0.5 - 0.11 = 0.39 cw.
      for (const [factor, radius] of [
        [0.55, 0.03],
        [1.1, 0.06],
        [1.7, 0.02],
      ]) {
        ctx.beginPath()
        pathDisc(ctx, cw / 2 + (cw / 2 - x) * factor, ch / 2 + (ch / 2 - y) * factor, radius * short)
        ctx.fill()
      }
    } else {
      const pale = mix(colour, '#ffffff', 0.2)
      flare(0.85 * cw, 0.06 * short, [0, 0.7, pale], [0.45, 0.25, pale], [1, 0, pale])
      flare(0.65 * cw, 0.008 * short, [0, 1, colour], [0.6, 0.6, colour], [1, 0, colour])
      flare(0.05 * short, 0.05 * short, [0, 0.5, colour], [1, 0, colour])
    }
  },
})

/** A few stars with eight points flash up around the lyric, one after the other. */
export const starGlint = effect({
  name: 'キラッ',
  tags: ['pop', 'emotional'],
  w: 0.8,
  dur: 9,
  mid: true,
  draw({ ctx, cw, ch, sc, k, amp, seed, dark, short }) {
    const colour = vivid(sc)
    const [spreadX, spreadY] = ch > cw ? [0.3, 0.14] : [0.34, 0.1]
    const n = 2 + (h(seed, 1) % 3)
    for (let i = 0; i < n; i++) {
      // The star's own time from 0 to 1; outside that it is skipped. Starts are 0.16 apart plus a
      // little chance, and a life lasts 0.55: star 1 begins between k 0.16 and 0.22 and is gone
      // between 0.71 and 0.77.
      const life = (k - 0.16 * i - 0.06 * r(seed, i, 4)) / 0.55
      if (life <= 0 || life >= 1) continue
      const grown = bell(life) ** 0.8
      const radius = short * (0.1 + 0.07 * r(seed, i, 5)) * grown * clamp(amp, 0.6, 1.3)
      if (radius < 0.5) continue
      const x = cw * (0.5 + spreadX * rs(seed, i, 2))
      const y = ch * (0.5 + spreadY * rs(seed, i, 3))
      const turn = 12 * rs(seed, i, 6) + 30 * life

      ctx.globalCompositeOperation = dark ? 'screen' : 'source-over'
      glow(ctx, x, y, 0.6 * radius, faded(grown, [0, 0.55, colour], [1, 0, colour]))
      // Back to plain painting, or on dark grounds the star's body would be screened into its own
      // glow.
      ctx.globalCompositeOperation = 'source-over'
      ctx.fillStyle = dark ? '#ffffff' : colour
      ctx.beginPath()
      const reach = [1, 0.07, 0.42, 0.07] // a long tip, a notch, a short tip, a notch
      // Sixteen points 22.5 degrees apart run through `reach` four times, which puts long tips 90
      // degrees apart and short ones halfway between.
      pathPoly(
        ctx,
        Array.from({ length: 16 }, (_, j) => pointAt(x, y, turn + 22.5 * j, radius * reach[j % 4])),
      )
      ctx.fill()
      ctx.fillStyle = '#ffffff'
      ctx.beginPath()
      pathDisc(ctx, x, y, 0.08 * radius)
      ctx.fill()
    }
  },
})

/** One beat of the heart, over x from 0 to 1: quickly there, and slowly gone. */
const throb = (x: number) => swell(x, 0.22, 0.22, E.outCubic, E.inOutCubic)

/** Colour closes in from the edges twice, like a double heartbeat, and the picture comes a little nearer. */
export const heartbeat = effect({
  name: '鼓動',
  tags: ['emotional', 'calm'],
  w: 0.8,
  dur: 10,
  mid: true,
  scratch: true,
  draw(env) {
    const { cw, ch, S, sc, k, amp, dark, light, short } = env
    // The first beat fills k 0 to 0.36, the second, weaker one 0.44 to 1. The larger of the two
    // drives zoom, colour and clear centre alike, so they move as one.
    const p = Math.max(throb(k / 0.36), 0.8 * throb((k - 0.44) / 0.56)) * clamp(amp, 0.5, 1.2)
    if (p < 0.01) return
    // Has to come before the colour, which the enlarged picture would otherwise cover.
    drawZoomed(env, S, 1 + 0.03 * p)
    const colour = mix(vivid(sc), '#000000', dark ? 0.1 : 0.25)
    const peak = p * (dark ? 0.55 : 0.8)
    const stops = faded(peak, [0, 0, colour], [0.6, 0.4, colour], [1, 1, colour])
    // The clear centre shrinks as the beat grows, from 0.52 of the short side to 0.32 at p 1.
    const clear = short * (0.52 - 0.2 * p)
    layLight(env, light, (pen) => {
      pen.fillStyle = radial(pen, cw / 2, ch / 2, Math.hypot(cw, ch) / 2, stops, clear)
      pen.fillRect(0, 0, cw, ch)
    })
  },
})
