/** The lyric in the middle, and its line in small glyphs that travel around it in depth. */
import type { Cut, DrawEnv, FontKey } from '../../contract'
import { clamp, DEG, E, r, saved, smooth, TAU } from '../../core'
import { metrics } from '../../fonts'
import {
  ellipsePts,
  fitted,
  flat,
  furniture,
  kanaReading,
  mainLines,
  pathText,
  ramp,
  remaining,
  restBox,
  shortSide,
  singleSpaced,
  styleFont,
  wholeLine,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'

interface Ring {
  /** What it spells, over and over. */
  unit: string[]
  font: FontKey
  size: number
  rx: number
  ry: number
  tilt: number
  /** Degrees a second. */
  turn: number
}

/** The half of a ring in front of the lyric, or the one behind it: a thin line and the glyphs on it. */
const drawHalf = (env: DrawEnv, ring: Ring, front: boolean, shown: number, clip?: () => void) => {
  const { ctx, W, H, cut, sc, ltb } = env
  const { unit, font, size, rx, ry, tilt, turn } = ring
  const [x, y] = [W / 2, H / 2]
  saved(ctx, () => {
    clip?.()
    const line = ellipsePts(x, y, rx, ry, tilt, front ? 0 : 180, front ? 180 : 360, 40)
    const width = Math.max(1, 0.0016 * shortSide(env))
    furniture(env).stroke(line, sc.sub, width, (front ? 0.65 : 0.4) * shown)
  })

  const round = Math.PI * (3 * (rx + ry) - Math.sqrt((3 * rx + ry) * (rx + 3 * ry)))
  const fitting = Math.floor(round / (1.7 * size))
  const count = Math.min(44, Math.max(unit.length, fitting))
  const glyphs = Array.from({ length: count }, (_, i) => unit[i % unit.length])
  const start = ltb * turn * DEG + TAU * r(cut.seed, 9)
  const [cos, sin] = [Math.cos(tilt * DEG), Math.sin(tilt * DEG)]
  const place = (i: number) => {
    const angle = start - (TAU * i) / count // in front it is read from the left
    const z = Math.sin(angle)
    const inFront = z >= 0
    if (inFront !== front) return null
    const depth = (z + 1) / 2 // 0 at the back, 1 in front
    const [dx, dy] = [Math.cos(angle) * rx, z * ry]
    return {
      x: x + dx * cos - dy * sin,
      y: y + dx * sin + dy * cos,
      s: 0.55 + 0.62 * depth,
      a: (0.18 + 0.82 * depth ** 1.3) * shown,
      color: glyphs[i] === '・' ? sc.accent : depth > 0.5 ? sc.fg : sc.sub,
    }
  }
  pathText(env, glyphs, { font, size }, place)
}

/** What the first ring spells, and the second. */
const ringTexts = (cut: Cut, unit: string): string[] => {
  const own = flat(cut.text)
  const line = flat(wholeLine(cut) ?? '')
  const words = cut.words.length > 1 ? `${cut.words.join('・')}・` : null
  const reading = kanaReading(own)
  return [
    `${unit === 'line' && line && [...line].length <= 40 ? line : own}・`,
    reading ? `${reading} ・ ` : (words ?? `${own} ・ `),
  ]
}

type RingParams = { fo: FontKey; variant: string; tilt: number; speed: number; unit: string }

/** One ring that clears a block of type of `size`, or two that cross like an atom's. */
const ringsAbout = (
  env: DrawEnv<RingParams>,
  block: { w: number; h: number },
  size: number,
  grown: number,
) => {
  const { W, cut, st } = env
  const { fo, variant, tilt, speed, unit } = cut.params
  const short = shortSide(env)
  const texts = ringTexts(cut, unit)
  const atom = variant === 'atom'
  const wide = variant === 'wide'
  const rx = clamp(
    Math.max(block.w / 2 + (wide ? 1.4 : 1.05) * size, (wide ? 0.44 : 0.36) * short),
    0.2 * short,
    0.47 * W,
  )
  return (atom ? [0, 1] : [0]).map((k): Ring => {
    const least = rx * (atom ? 0.36 : wide ? 0.2 : 0.27)
    const ry = Math.min(0.62 * rx, Math.max(least, block.h / 2 + (k ? 0.75 : 0.5) * size))
    const steep = 0.6 * Math.abs(tilt) + 8
    return {
      unit: [...texts[k]],
      font: k ? styleFont(st, 'mono') : fo,
      size: clamp((wide ? 0.05 : 0.042) * short, 14, 64) * (k ? 0.82 : 1),
      rx: rx * grown,
      ry: ry * grown,
      tilt: atom ? (k ? -steep : steep) : tilt,
      turn: speed * (k ? -0.8 : 1),
    }
  })
}

/** One or two tilted rings of small glyphs circle the lyric: behind it, and round in front of it. */
export const orbit = layout({
  name: '周回',
  tags: ['calm', 'graphic', 'emotional'],
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fo: rng.pick(fontsOf(style, ['body', 'serif', 'display'])), // of the ring
    variant: rng.pick(['ring', 'ring', 'atom', 'wide']),
    tilt: rng.range(5, 13) * rng.pick([1, -1]),
    speed: rng.range(22, 40) * rng.pick([1, -1]), // degrees a second
    unit: rng.pick(['line', 'self', 'line']), // what the ring spells
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font } = cut.params
    const set = { text: mainLines(env, cut.text, 10, 5), font, track: 0.04, lead: 1.15 }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, (W < H ? 0.64 : 0.54) * W, 0.3 * H, 0.19 * H)
    if (env.pass !== 'main') return mainDraw(env, lyric)

    const { size } = lyric
    const block = restBox(lyric)
    const arrived = E.outExpo(ramp(lt, 0, 0.7))
    const grown = (0.7 + 0.3 * arrived) * (1 + 0.25 * pOut)
    const rings = ringsAbout(env, block, size, grown)
    const shown = arrived * remaining(env)
    for (const ring of rings) drawHalf(env, ring, false, shown)
    const box = mainDraw(env, lyric)
    const { x0, y0, x1, y1 } = box ?? block
    const offTheLyric = () => {
      ctx.beginPath()
      ctx.rect(-W, -H, 3 * W, 3 * H)
      ctx.rect(x0 - 0.12 * size, y0 - 0.1 * size, x1 - x0 + 0.24 * size, y1 - y0 + 0.2 * size)
      ctx.clip('evenodd')
    }
    for (const ring of rings) drawHalf(env, ring, true, shown, offTheLyric)
    return box
  },
})

interface TunnelFrame {
  /** Half its width, and half its height. */
  a: number
  b: number
  /** Of its type. */
  size: number
  alpha: number
  /** Stays with a frame on its way. */
  number: number
}

/** Letters run clockwise round a frame's four edges, between a rule above and one below. */
const drawLetteredFrame = (
  env: DrawEnv<{ font: FontKey; style: string }>,
  letters: string[],
  { a, b, size, alpha, number }: TunnelFrame,
  width: number,
) => {
  const { W, H, cut, sc } = env
  const { font, style } = cut.params
  const color = number % 3 ? sc.fg : sc.accent
  const outlined = style === 'outline' || (style === 'alt' && number % 2 === 0)
  const lettering = outlined ? { fill: false, stroke: Math.max(1, 0.035 * size), strokeColor: color } : {}
  const print = { font, size, track: 0.06, alpha, color, ghost: false, ...lettering }
  const inset = 0.62 * size
  let next = 7 * number
  const edge = (length: number, x: number, y: number, rot: number) => {
    let text = ''
    for (let used = 0, taken = 0; taken < 80; taken++) {
      const ch = letters[wrap(next + taken, letters.length)]
      used += metrics.adv(font, ch) * size * 1.06
      if (used > length) {
        next += taken
        break
      }
      text += ch
    }
    env.draw({ ...print, text, x: W / 2 + x, y: H / 2 + y, rot })
  }
  // Any longer, the edges' glyphs would collide in the corners.
  edge(2 * a - 3.8 * inset, 0, inset - b, 0)
  edge(2 * b - 3.8 * inset, a - inset, 0, 90)
  edge(2 * a - 3.8 * inset, 0, b - inset, 180)
  edge(2 * b - 3.8 * inset, inset - a, 0, -90)
  const rule = (y: number) => [W / 2 - a, y, 2 * a, width] as const
  furniture(env).rects([rule(H / 2 - b), rule(H / 2 + b - width)], sc.sub, 0.5 * alpha)
}

/** Frames lettered with the line nest around the lyric and grow out of it without end, or close in on it. */
export const tunnel = layout({
  name: 'トンネル',
  tags: ['glitch', 'graphic', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 14,
  emph: 1.3,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])), // of the frames
    fontC: rng.pick(fontsOf(style, ['display', 'serif'])),
    q: rng.range(1.42, 1.62), // a frame's size, × the next smaller one's
    speed: rng.range(0.22, 0.42) * rng.pick([1, 1, -1]), // frames a second
    style: rng.pick(['outline', 'fill', 'alt']),
    unit: rng.pick(['line', 'text', 'line']), // what the frames spell
    persp: rng.chance(0.65), // rails from the frame's corners
  }),

  render(env) {
    const { W, H, cut, sc, lt, ltb } = env
    const { fontC, q, speed, unit, persp } = cut.params
    const short = shortSide(env)
    const set = { text: mainLines(env, cut.text, 10, 5), font: fontC, track: 0.05, lead: 1.15 }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, (W < H ? 0.44 : 0.5) * W, 0.26 * H, 0.16 * H)
    if (env.pass !== 'main') return mainDraw(env, lyric)

    // The smallest frame holds the lyric; frame L levels up is q ** L times as large.
    const { w, h } = restBox(lyric)
    const halfW = w / 2 + 0.55 * lyric.size
    const halfH = h / 2 + 0.5 * lyric.size
    const aspect = W >= H ? W / H : Math.min(0.95, Math.sqrt((halfW / halfH) * (W / H)))
    const smallest = Math.max(halfW, halfH * aspect, 0.06 * W)
    const top = Math.log((0.66 * Math.max(W, H * aspect)) / smallest) / Math.log(q)

    const arrived = E.outExpo(ramp(lt, 0, 0.6))
    const shown = arrived * remaining(env)
    const travel = ltb * speed + (1 - arrived) * 1.2 * Math.sign(speed)
    const passed = Math.floor(travel)
    const width = Math.max(1, 0.0015 * short)
    if (persp) {
      const corners = [-1, 1].flatMap((sx) => [-1, 1].map((sy) => [sx, sy]))
      const rails = corners.map(([sx, sy]) => {
        const [x, y] = [W / 2 + sx * smallest, H / 2 + (sy * smallest) / aspect]
        return [W / 2 + 0.75 * sx * W, H / 2 + 0.75 * sy * H, x, y] as const
      })
      furniture(env).segs(rails, sc.sub, width, 0.28 * shown)
    }

    const line = (unit === 'line' && wholeLine(cut)) || cut.text
    const letters = [...`${singleSpaced(line)}\u3000`]
    for (let k = Math.ceil(top) + 1; k >= 0; k--) {
      const level = k + travel - passed - 1
      if (level < 0 || level > top + 0.2) continue
      const a = smallest * q ** level
      const b = a / aspect
      const size = Math.min(0.15 * Math.min(a, b), 0.11 * short)
      const alpha = smooth(0, 0.9, level) * (0.3 + 0.7 * clamp((1.4 * level) / top)) * shown
      if (size < 3 || alpha < 0.02) continue

      drawLetteredFrame(env, letters, { a, b, size, alpha, number: k - passed }, width)
    }
    return mainDraw(env, lyric)
  },
})
