/** Copies of the lyric lead into the depth: they fly out of it, or stand in a row behind it. */
import type { TextItem } from '../../contract'
import { DEG, E, lerp, mix, smooth } from '../../core'
import {
  fitted,
  furniture,
  mainLines,
  presence,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'

/** Copies of the lyric fly out of it without end, or into it, ever larger and often turning. */
export const zoomRepeat = layout({
  name: '連続拡大',
  tags: ['glitch', 'emotional', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 12,
  emph: 1.5,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    dir: rng.pick([1, 1, -1]), // out of the lyric, or into it
    style: rng.pick(['alt', 'alt', 'outline', 'fill']),
    twist: rng.chance(0.35) ? rng.range(3, 7) * rng.pick([1, -1]) : 0, // degrees from copy to copy
    q: rng.range(1.38, 1.6), // a copy's size, × the next smaller one's
    speed: rng.range(0.35, 0.6), // copies a second
  }),

  render(env) {
    const { W, H, cut, sc, lt, ltb } = env
    const { font, dir, style, twist, q, speed } = cut.params
    const set = { text: mainLines(env, cut.text, 9, 5), font, track: 0.03, lead: 1.1, x: W / 2, y: H / 2 }
    const lyric: TextItem = { ...fitted(set, 0.64 * W, 0.3 * H, 0.2 * H), color: sc.fg }
    if (env.pass !== 'main') return mainDraw(env, lyric)

    const { w, h } = restBox(lyric)
    const top = Math.log(2.6 * Math.max(W / w, H / h)) / Math.log(q)
    const arrived = E.outExpo(ramp(lt, 0, 0.5))
    const travel = dir * (ltb * speed + (1 - arrived) * 1.5)
    const passed = Math.floor(travel)
    const shown = 0.7 * presence(env, E.outExpo, 0.5)
    for (let k = Math.min(9, Math.ceil(top) + 1); k >= 0; k--) {
      const level = k + travel - passed
      const alpha = smooth(0.3, 0.95, level) * (1 - smooth(0.35 * top, top, level)) * shown
      if (alpha < 0.02) continue
      const size = lyric.size * q ** level
      // Its number stays with a copy on its way.
      const outlined = style === 'outline' || (style === 'alt' && (k - passed) % 2 === 0)
      const look = outlined
        ? { fill: false, stroke: Math.max(1.2, 0.01 * size), color: sc.sub, alpha: 0.75 * alpha }
        : { color: mix(sc.bg, sc.sub, 0.16), alpha }
      env.draw({ ...set, ...look, size, rot: twist * level, ghost: false })
    }
    // A rim of the ground's colour keeps the lyric off the copies.
    mainDraw(env, {
      ...lyric,
      color: sc.bg,
      fill: false,
      stroke: 0.2 * lyric.size,
      ghost: false,
      plain: true,
    })
    return mainDraw(env, lyric)
  },
})

/** A row of copies recedes behind the lyric towards a point that sways; often rails lead there. */
export const depthStack = layout({
  name: '奥行き重ね',
  tags: ['graphic', 'emotional', 'glitch'],
  fits: (n) => n >= 1 && n <= 12,
  emph: 1.3,

  plan: (rng, _input, style) => ({
    ang: rng.pick([-150, -120, -60, -30, 30, 60, 120, 150, -90, 90]) + rng.range(-12, 12), // degrees
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    copies: rng.int(5, 8),
    dist: rng.range(0.42, 0.62), // of the point, × the short side
    style: rng.pick(['outline', 'outline', 'dim', 'lines']),
    sway: rng.chance(0.7),
  }),

  render(env) {
    const { W, H, cut, sc, ltb } = env
    const { ang, font, copies, dist, style, sway } = cut.params
    const short = shortSide(env)
    const [dx, dy] = [Math.cos(ang * DEG), Math.sin(ang * DEG)]
    const [x, y] = [W / 2 - 0.05 * short * dx, H / 2 - 0.05 * short * dy]
    const set = { text: mainLines(env, cut.text, 9, 5), font, track: 0.03, lead: 1.1, x, y }
    const lyric: TextItem = { ...fitted(set, 0.66 * W, 0.3 * H, 0.2 * H), color: sc.fg }
    if (env.pass !== 'main') return mainDraw(env, lyric)

    const farX = x + dist * short * dx + (sway ? 0.05 * short * Math.sin(0.7 * ltb) : 0)
    const farY = y + dist * short * dy + (sway ? 0.035 * short * Math.cos(0.55 * ltb) : 0)
    const depth = presence(env, E.outCubic, 0.7)
    const left = remaining(env)
    /** Copy k, the first being the nearest: its scale and its middle. */
    const place = (k: number) => {
      const scale = 1 / (1 + 0.26 * k * depth)
      return { scale, x: lerp(farX, x, scale), y: lerp(farY, y, scale) }
    }
    if (style === 'lines' && depth > 0.01) {
      const { w, h } = restBox(lyric)
      const last = place(copies)
      const rails = [-0.5, 0.5].flatMap((i) =>
        [-0.5, 0.5].map((j): Segment => {
          return [x + i * w, y + j * h, last.x + i * w * last.scale, last.y + j * h * last.scale]
        }),
      )
      furniture(env).segs(rails, sc.sub, Math.max(1, 0.0013 * short), 0.5 * left)
    }
    for (let k = copies; k > 0 && depth > 0.001; k--) {
      const { scale, ...at } = place(k)
      const size = lyric.size * scale
      const far = k / copies
      const lines = { fill: false, stroke: Math.max(1, 0.014 * size), color: k > 1 ? sc.sub : sc.accent }
      const look =
        style === 'dim'
          ? { color: mix(sc.bg, sc.sub, 0.55 - 0.4 * far), alpha: left }
          : { ...lines, alpha: (0.85 - 0.6 * far) * left }
      env.draw({ ...set, ...at, ...look, size, ghost: false })
    }
    return mainDraw(env, lyric)
  },
})
