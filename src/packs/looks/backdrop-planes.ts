/** Large, plain surfaces: halves, bars, one character, one light. */
import type { Scheme } from '../../contract'
import { clamp, DEG, E, isPunct, lerp, mix } from '../../core'
import {
  backdrop,
  bgT,
  drawLow,
  faded,
  fadeIn,
  glow,
  isDark,
  layC,
  linear,
  pathPoly,
  radial,
  shortSide,
  tintC,
  vgrad,
} from '../../kit'
import { fontsOf } from '../../styles'

/** The tone of half a frame: a little of the lyric's colour, or more of the accent. */
const toneOf = (sc: Scheme, { c, k }: { c: string; k: number }): string =>
  c === 'tint' ? tintC(sc, 1.8 * k) : layC(sc, k)

/** The upper or the lower half in another tone: it slides in, and its edge bobs a little. */
export const splitH = backdrop({
  name: '上下二色',
  tags: ['graphic', 'editorial', 'calm'],
  w: 0.9,
  plan: (rng) => ({
    side: rng.pick([1, -1]), // 1 below
    pos: rng.range(0.42, 0.6), // × H
    c: rng.pick(['lay', 'lay', 'tint']),
    k: rng.range(0.08, 0.12),
  }),
  draw(env, { side, pos, ...tone }) {
    const { ctx, W, H, sc, t } = env
    const e = E.outExpo(clamp(bgT(env) / 0.5))
    const outside = side > 0 ? H : 0
    const edge = lerp(outside, H * (pos + 0.012 * Math.sin(0.5 * t)), e)
    ctx.fillStyle = toneOf(sc, tone)
    ctx.fillRect(0, edge, W, outside - edge)
    ctx.globalAlpha = 0.6 * e
    ctx.fillStyle = tintC(sc, 0.45)
    ctx.fillRect(0, edge - 1, W, 2)
  },
})

/** The left or the right side in another tone: it slides in, and its edge slants. */
export const splitDiag = backdrop({
  name: '斜め二色',
  tags: ['graphic', 'pop'],
  w: 1,
  plan: (rng) => ({
    side: rng.pick([1, -1]), // 1 on the right
    pos: rng.range(0.42, 0.58), // × W
    ang: rng.range(14, 30) * rng.pick([1, -1]), // degrees from the vertical
    c: rng.pick(['lay', 'lay', 'tint']),
    k: rng.range(0.08, 0.12),
  }),
  draw(env, { side, pos, ang, ...tone }) {
    const { ctx, W, H, sc, t } = env
    const e = E.outExpo(clamp(bgT(env) / 0.5))
    const middle = W * (pos + 0.9 * (1 - e) * side + 0.01 * Math.sin(0.5 * t))
    const lean = (Math.tan(ang * DEG) * H) / 2
    const outside = side > 0 ? W + 10 : -10
    ctx.beginPath()
    pathPoly(ctx, [
      [middle - lean, -1],
      [middle + lean, H + 1],
      [outside, H + 1],
      [outside, -1],
    ])
    ctx.fillStyle = toneOf(sc, tone)
    ctx.fill()
    ctx.globalAlpha = 0.6 * e
    ctx.strokeStyle = tintC(sc, 0.45)
    ctx.lineWidth = 2
    ctx.beginPath()
    ctx.moveTo(middle - lean, -1)
    ctx.lineTo(middle + lean, H + 1)
    ctx.stroke()
  },
})

/** A soft band of colour that sways to and fro, and slowly turns. */
export const gradientSweep = backdrop({
  name: 'グラデ',
  tags: ['calm', 'emotional', 'pop'],
  w: 1,
  subtle: true,
  plan: (rng) => ({
    spd: rng.range(0.25, 0.5),
    k: rng.range(0.16, 0.26),
    c: rng.pick(['accent', 'accent', 'accent2', 'fg'] as const),
    a0: rng.range(0, 6.28),
  }),
  draw(env, { spd, k, c, a0 }) {
    const { ctx, W, H, sc, t } = env
    const angle = a0 + 0.12 * t
    const dx = (Math.cos(angle) * Math.hypot(W, H)) / 2
    const dy = (Math.sin(angle) * Math.hypot(W, H)) / 2
    const colour = mix(sc.bg, sc[c] ?? sc.accent, k)
    const crest = 0.5 + 0.32 * Math.sin(t * spd)
    const e = fadeIn(env, 0.6)
    ctx.imageSmoothingEnabled = false // quicker, and as smooth as the surface can show
    drawLow(env, 3, (pen) => {
      pen.fillStyle = linear(
        pen,
        [W / 2 - dx, H / 2 - dy],
        [W / 2 + dx, H / 2 + dy],
        faded(e, [0, 0, colour], [crest, 1, colour], [1, 0, colour]),
      )
      pen.fillRect(0, 0, W, H)
    })
  },
})

/** A pool of light wanders behind the lyric, with the beam it comes from; around it, it is darker. */
export const spotlight = backdrop({
  name: 'スポットライト',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.9,
  subtle: true,
  plan: (rng) => ({ beam: rng.chance(0.6), k: rng.range(0.1, 0.16) }),
  draw(env, { seed, beam, k }) {
    const { ctx, W, H, sc, t } = env
    const U = shortSide(env)
    const e = fadeIn(env, 0.6)
    const dark = isDark(sc.bg)
    const light = dark ? sc.fg : '#FFFFFF'
    const x = W * (0.5 + 0.2 * Math.sin(0.31 * t + (seed % 7)))
    const y = H * (0.52 + 0.08 * Math.sin(0.23 * t + (seed % 5)))
    const R = 0.62 * U
    drawLow(env, 4, (pen) => {
      const shade = faded(e, [0, 0, '#000000'], [1, dark ? 0.35 : 0.14, '#000000'])
      pen.fillStyle = radial(pen, x, y, 1.7 * R, shade, 0.3 * R)
      pen.fillRect(0, 0, W, H)
      glow(pen, x, y, R, faded(k * e, [0, 1, light], [0.6, 0.5, light], [1, 0, light]))
    })
    if (!beam) return
    const from = (x + W / 2) / 2
    ctx.fillStyle = vgrad(ctx, 0, y, faded(k * e, [0, 0.7, light], [1, 0, light]))
    ctx.beginPath()
    pathPoly(ctx, [
      [from - 0.04 * U, -2],
      [from + 0.04 * U, -2],
      [x + 0.75 * R, y],
      [x - 0.75 * R, y],
    ])
    ctx.fill()
  },
})

/** The line's first character, larger than the frame, breathing. */
export const bigChar = backdrop({
  name: '巨大文字',
  tags: ['editorial', 'emotional', 'graphic', 'calm'],
  w: 1,
  subtle: true,
  plan: (rng) => ({
    side: rng.pick([-1, 1]),
    font: rng.pick(['display', 'serif'] as const),
    outline: rng.chance(0.3),
    k: rng.range(0.07, 0.1),
  }),
  draw(env, { side, font, outline, k }) {
    const { W, H, sc, st, cut, t } = env
    const characters = [...(cut.lineText || cut.text).replace(/\s/g, '')]
    const text = characters.find((ch) => !isPunct(ch)) ?? characters[0]
    if (!text) return
    const e = fadeIn(env, 0.7)
    const size = 0.6 * Math.max(W, H) * (1.06 - 0.06 * e + 0.015 * Math.sin(0.3 * t))
    env.draw({
      text,
      font: fontsOf(st, [font])[0],
      size,
      x: W * (0.5 + 0.2 * side + 0.01 * Math.sin(0.2 * t)),
      y: 0.53 * H,
      rot: 4 * side,
      color: layC(sc, k),
      alpha: e,
      ghost: false,
      ...(outline && { fill: false, stroke: Math.max(2, 0.006 * size), strokeColor: layC(sc, 2.4 * k) }),
    })
  },
})

/** Cinema bars close in from above and below. */
export const letterbox = backdrop({
  name: 'シネスコ帯',
  tags: ['emotional', 'editorial', 'calm'],
  w: 0.6,
  plan: (rng) => ({ k: rng.range(0.085, 0.11), line: rng.chance(0.6) }),
  draw(env, { k, line }) {
    const { ctx, W, H, sc } = env
    const dark = isDark(sc.bg)
    const height = H * (W >= H ? k : 0.05) * E.outExpo(clamp(bgT(env) / 0.55))
    if (height < 0.5) return
    ctx.fillStyle = dark ? mix(sc.bg, '#000000', 0.85) : mix(sc.fg, '#000000', 0.3)
    ctx.fillRect(0, -1, W, height + 1)
    ctx.fillRect(0, H - height, W, height + 1)
    // In the dark, nothing else would show where they end.
    if (!line && !dark) return
    const thick = Math.max(1.2, 0.0015 * H)
    ctx.fillStyle = dark ? layC(sc, 0.3) : tintC(sc, 0.6)
    ctx.fillRect(0, height, W, thick)
    ctx.fillRect(0, H - height - thick, W, thick)
  },
})
