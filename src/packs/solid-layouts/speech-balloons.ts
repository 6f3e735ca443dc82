/** The lyric is said out loud, and a crowd answers. */
import type { Cut, DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, contrast, E, h, mix, r, rr, rs, TAU } from '../../core'
import {
  faceCache,
  firstOK,
  fitted,
  flat,
  furniture,
  gIn,
  isPort,
  lightOf,
  remaining,
  restBox,
  shortSide,
  standsAt,
  textOnPlate,
} from '../../kit'
import { chunkText } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { splitLines } from '../../text'
import { carriedFrom, clockwise, copySize, fadingBrush, inkCorners, roundedRect } from './kit'
import { blockOfRows } from './rows'

type SpeechShape = 'round' | 'rect' | 'shout'

interface Speech {
  shape: SpeechShape
  x: number
  y: number
  w: number
  h: number
  /** 1 when the tail sits right of the middle, -1 left of it. */
  side: number
}

/** A speech balloon and its tail, whose tip points down and back to the middle. */
const speechPts = ({ shape, x, y, w, h: high, side }: Speech): [balloon: Point[], tail: Point[]] => {
  const tail = clockwise([
    [x + 0.12 * w * side, y + 0.37 * high],
    [x + 0.08 * w * side, y + 0.8 * high],
    [x + 0.2 * w * side, y + 0.37 * high],
  ])
  if (shape === 'rect') return [roundedRect([x - w / 2, y - high / 2, w, high], 0.35 * high, 4), tail]
  const steps = shape === 'shout' ? 22 : 36
  const balloon = Array.from({ length: steps }, (_, i): Point => {
    const spike = shape === 'shout' ? (i % 2 ? 0.8 : 1.12) : 1
    const angle = (TAU * i) / steps
    return [x + (spike * w * Math.cos(angle)) / 2, y + (spike * high * Math.sin(angle)) / 2]
  })
  return [balloon, tail]
}

const REACTIONS = ['…', '！？', '♪', '？', '！', '…！', '♡']

const lineFragments = faceCache<string[]>(100)

/** The line in pieces of about four characters. */
const fragmentsOf = ({ lineText, text }: Cut): string[] =>
  lineFragments.getOrMake(`${lineText}|${text}`, () => {
    const chunks = [lineText || text, text].flatMap((part) => chunkText(flat(part)))
    return [...new Set(chunks.flatMap((chunk) => splitLines(chunk, 4).split('\n')).filter(Boolean))]
  })

/** Where a balloon lies, and how large it is. */
type Room = Omit<Speech, 'shape' | 'side'>

/** The places of a loose grid that lie clear of the large balloon, in the order in which they are taken. */
const placesAround = (env: DrawEnv, about: Room) => {
  const { W, H, cut } = env
  const { seed } = cut
  const port = isPort(env)
  const [columns, rows] = port ? [3, 8] : [6, 5]
  const cell = { w: (0.8 * W) / columns, h: (0.8 * H) / rows }
  const clear = { w: about.w / 2 + (port ? 0.12 : 0.07) * W, h: about.h / 2 + (port ? 0.04 : 0.07) * H }
  const places = Array.from({ length: columns * rows }, (_, i) => {
    const [gx, gy] = [i % columns, Math.floor(i / columns)]
    const x = 0.1 * W + (gx + 0.5) * cell.w + 0.04 * W * rs(seed, gx, gy, 1)
    const y = 0.1 * H + (gy + 0.5) * cell.h + 0.03 * H * rs(seed, gx, gy, 2)
    return { x, y, turn: r(seed, gx, gy, 3) }
  })
  const free = places
    .filter(({ x, y }) => Math.abs(x - about.x) >= clear.w || Math.abs(y - about.y) >= clear.h)
    .sort((a, b) => a.turn - b.turn)
  return { cell, free }
}

type CrowdParams = { sf: FontKey; style: string; count: number }

/**
 * Small balloons around the large one `about`: each pops up, lives a while, and comes back elsewhere with
 * other words.
 */
const drawCrowd = (env: DrawEnv, about: Room, size: number, { sf, style, count }: CrowdParams) => {
  const { cut, sc, ltb } = env
  const { seed, dur } = cut
  const { cell, free } = placesAround(env, about)
  const pieces = fragmentsOf(cut)
  const small = Math.max(1.4 * copySize(env), Math.min(0.42 * size, 0.05 * shortSide(env)))
  const life = clamp(0.7 * dur, 1.2, 3)
  const brush = furniture(env, { font: sf, track: 0.04, align: 'center' })
  const line = Math.max(1.2, 0.0025 * shortSide(env))
  for (const [i, place] of free.slice(0, count).entries()) {
    const since = ltb - 0.05 - r(seed, i, 5) * Math.min(0.6, 0.25 * dur)
    const past = Math.max(0, Math.floor(since / life)) // lives that it has had
    const age = since - past * life
    const e = E.outBack(age / 0.22, 2.2) * (1 - E.inCubic((age - life + 0.2) / 0.2)) * remaining(env)
    if (e <= 0.01) continue
    const key = 7 * i + past
    const spoken = h(seed, key, 41) % 10 < 6 ? pieces[h(seed, key, 42) % pieces.length] : undefined
    const text = spoken ?? REACTIONS[h(seed, key, 43) % REACTIONS.length]
    const print = { size: small * rr(0.8, 1.15, seed, i, past) }
    const x = place.x + 0.18 * cell.w * rs(seed, i, past, 44)
    const y = place.y + 0.14 * cell.h * rs(seed, i, past, 45)
    const [balloon, tail] = speechPts({
      shape: r(seed, i, past, 8) < 0.5 ? 'rect' : 'round',
      x,
      y,
      w: (brush.widthOf(text, print) + 1.4 * print.size) * e,
      h: 2 * print.size * e,
      side: x < about.x ? 1 : -1,
    })
    const filled = style === 'filled' || (style === 'mixed' && r(seed, i, 9) < 0.45)
    brush.polys([balloon, tail], filled ? mix(sc.bg, sc.fg, 0.14) : sc.bg, 0.95)
    if (!filled) brush.strokes([[...balloon, balloon[0]], tail], sc.sub, line, 0.95)
    const color = filled ? sc.fg : sc.sub
    brush.label(text, x, y, { ...print, color, alpha: clamp(2 * e - 1) })
  }
}

/** How much larger a balloon must be, or else the outer letters are lost on the ground. */
const growthFor = (lyric: TextItem, shape: SpeechShape, wide: number, high: number): number => {
  if (shape === 'rect') return 1
  const corners = inkCorners(lyric).map(([x, y]) => Math.hypot((2 * x) / wide, (2 * y) / high))
  return Math.max(1, ...corners)
}

const SPEAKS = 0.12 // seconds into the cut

/** The lyric in one large speech balloon; around it small ones keep popping up with words of the line. */
export const crowdBubbles = layout({
  name: '吹き出しの群れ',
  tags: ['pop', 'emotional', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  busy: true,
  enterBias: { cut: 1.8, pop: 1.6, blur: 0.8, slice: 0.3, wipe: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    sf: rng.pick(fontsOf(style, ['body', 'display'])), // of the small balloons
    big: rng.pick(['round', 'round', 'rect', 'shout']) as SpeechShape,
    style: rng.pick(['mixed', 'outline', 'filled']), // of the small balloons
    count: rng.int(10, 16),
    side: rng.pick([1, -1]), // of the large balloon's tail
  }),

  buildUp: (env) => standsAt(env, SPEAKS),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, big, side } = cut.params
    const port = isPort(env)
    const text = blockOfRows(cut.text, port ? 5 : 8)
    const set = { text, font, track: 0.03, lead: 1.15, x: W / 2, y: 0 }
    const { size } = fitted(set, (port ? 0.62 : 0.46) * W, (port ? 0.22 : 0.3) * H, 0.15 * shortSide(env))
    const lyric = restBox({ ...set, size })
    const [wide, high] = [lyric.w + 1.4 * size, lyric.h + 1.1 * size]
    const k = growthFor({ ...set, size }, big, wide, high)
    const whole = { x: W / 2, y: H / 2 - 0.05 * high, w: k * wide, h: k * high }
    if (env.pass === 'main') drawCrowd(env, whole, size, cut.params)

    const light = lightOf(sc)
    const colour = firstOK([sc.accent, light], (c) => contrast(c, sc.bg) >= 1.8, light)
    const q = E.outBack((lt - 0.05) / 0.3, 1.8) * (1 - 0.2 * E.inCubic(pOut))
    const [sx, sy] = big === 'shout' ? [1.25, 1.3] : [1, 1]
    const balloon = speechPts({ ...whole, shape: big, side, w: q * sx * whole.w, h: q * sy * whole.h })
    fadingBrush(env).polys(balloon, colour, 1, { ghosts: gIn(env) })
    const print = {
      size: size * Math.min(1, q + 0.2),
      y: whole.y,
      color: textOnPlate(colour, sc),
      plate: colour,
    }
    return mainDraw(env, { ...set, ...print, ...carriedFrom(env, SPEAKS) })
  },
})
