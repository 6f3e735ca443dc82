/** Balloons of both kinds: the lyric's glyphs as toy balloons on strings, the lyric in a speech balloon. */
import type { Cut, DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, contrast, DEG, E, h, lerp, mix, r, rr, rs, TAU } from '../../core'
import {
  faceCache,
  firstOK,
  fitted,
  flat,
  furniture,
  gIn,
  isPort,
  lightOf,
  miAt,
  ramp,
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
import { glyphCount, splitLines, unionBB } from '../../text'
import { safeStroke } from './ink-maps'
import {
  carriedFrom,
  clockwise,
  copySize,
  fadingBrush,
  fattened,
  inkCorners,
  objCols,
  roundedRect,
  settled,
  shade,
  sideBySide,
} from './kit'
import { blockOfRows, rowsOf } from './rows'

const RISES = 0.45 // seconds

const risesFrom = ({ dur, text }: Cut, q: number): number =>
  0.05 + q * clamp((0.3 * dur) / glyphCount(text), 0.03, 0.08)

/** Every glyph is a balloon on a string; they rise, bob and sway, tied in a bunch or free, and fly away. */
export const balloons = layout({
  name: '文字風船',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: false,
  enterBias: { cut: 1.8, pop: 1.5, drop: 0.6, blur: 0.8, slice: 0.2, wipe: 0.2, assemble: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    tie: rng.pick(['bunch', 'bunch', 'free']),
    arc: rng.range(0.02, 0.06), // of each row, × H
    colOff: rng.int(0, 4), // the first colour
    mono: rng.chance(0.3), // all in one colour
  }),

  buildUp: (env) => standsAt(env, risesFrom(env.cut, glyphCount(env.cut.text) - 1), settled(RISES)),

  render(env) {
    const { W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, tie, arc, colOff, mono } = cut.params
    const { seed } = cut
    if (!glyphCount(cut.text)) return null
    const port = isPort(env)
    const rows = (port ? rowsOf(cut.text, 4) : rowsOf(cut.text, 7, 2)).map((row) =>
      sideBySide(row, font, 1.2),
    )
    const longest = Math.max(1, ...rows.map(({ length }) => length))
    const size = Math.min(
      0.26 * shortSide(env),
      (0.56 * H) / (1.25 * rows.length + 0.3),
      (0.84 * W) / longest,
    )
    const colours = objCols(sc)
    const fly = 0.9 * H * E.inCubic(pOut)
    const knotY = 0.93 * H - fly
    const lively = 0.4 + fx.motion

    const floating = rows
      .flatMap(({ things, length }, row) => things.map((thing) => ({ ...thing, row, length })))
      .map(({ ch, at, row, length }, q) => {
        const phase = TAU * r(seed, q, 1)
        const from = risesFrom(cut, q)
        const risen = ramp(lt, from, RISES)
        const line = 0.4 * H + (row - (rows.length - 1) / 2) * 1.3 * size
        const bob = 0.05 * size * lively * Math.sin(1.4 * ltb + phase)
        const arch = arc * H * (1 - ((2 * at) / length) ** 2)
        const rot = 5 * lively * Math.sin(0.8 * ltb + 1.3 * phase) + 4 * rs(seed, q, 3)
        const x = W / 2 + at * size + 0.03 * size * Math.sin(0.9 * ltb + phase)
        const y = line - arch + bob + 0.35 * H * (1 - E.outCubic(risen)) - fly * (0.8 + 0.4 * r(seed, q, 2))
        const knot: Point = [x - 0.58 * size * Math.sin(rot * DEG), y + 0.58 * size * Math.cos(rot * DEG)]
        const colour = colours[(colOff + (mono ? 0 : q)) % colours.length]
        return { ch, q, from, risen, x, y, rot, knot, colour }
      })
      .filter(({ risen }) => risen > 0)

    const brush = fadingBrush(env)
    const width = Math.max(1, 0.0016 * shortSide(env))
    for (const { q, risen, x, knot, colour } of floating) {
      const [kx, ky] = knot
      const end = [kx + 0.2 * size * Math.sin(1.1 * ltb + q), Math.min(1.05 * H, ky + 0.3 * H)]
      const [ex, ey] = tie === 'free' ? end : [W / 2 + 0.06 * (x - W / 2), knotY]
      const string = Array.from({ length: 11 }, (_, k): Point => {
        const f = k / 10
        const wiggle = 0.2 * size * f * (1 - f) * Math.sin(7 * f + 2 * ltb + q)
        return [lerp(kx, ex, f) + wiggle, lerp(ky, ey, f) + 0.25 * size * Math.sin(Math.PI * f)]
      })
      const tip: Point[] = [
        [kx - 0.05 * size, ky + 0.07 * size],
        [kx + 0.05 * size, ky + 0.07 * size],
        [kx, ky - 0.02 * size],
      ]
      brush.stroke(string, sc.sub, width, 0.85 * risen)
      brush.polys([tip], shade(sc, colour, -0.35), risen)
    }
    if (tie !== 'free') brush.dots([[W / 2, knotY, 0.05 * size]], sc.sub, E.outExpo(ramp(lt, 0.2, 0.3)))

    const boxes = floating.map(({ ch, from, risen, x, y, rot, colour }) => {
      const sz = size * (0.3 + 0.7 * E.outBack(risen, 2.2))
      const glyph = { text: ch, font, size: sz, rot }
      const rim = fattened(0.13 * sz, shade(sc, colour, -0.38))
      brush.label(ch, x, y, { ...glyph, ...rim, align: 'center' })
      const body = { ...glyph, ...fattened(safeStroke(env, ch, font, 0.065) * sz, colour), x, y }
      const shown = mainDraw(env, { ...body, plain: true, mi: miAt(env, from) })
      brush.label(ch, x - 0.02 * sz, y - 0.03 * sz, {
        ...glyph,
        color: lightOf(sc),
        align: 'center',
        alpha: 0.3 * Math.min(1, 2 * risen),
        charFn: () => ({ s: 0.93, clipY: [-0.75, -0.22] }),
      })
      brush.dots([[x - 0.22 * sz, y - 0.26 * sz, 0.045 * sz]], lightOf(sc), 0.7 * risen)
      return shown
    })
    return boxes.reduce(unionBB, null)
  },
})

type Shape = 'round' | 'rect' | 'shout'

interface Speech {
  shape: Shape
  x: number
  y: number
  w: number
  h: number
  /** 1 when the tail sits right of the middle, -1 left of it. */
  side: number
}

/** A speech balloon and its tail, whose tip points down and back to the middle. */
const speechPts = ({ shape, x, y, w, h, side }: Speech): [balloon: Point[], tail: Point[]] => {
  const tail = clockwise([
    [x + 0.12 * w * side, y + 0.37 * h],
    [x + 0.08 * w * side, y + 0.8 * h],
    [x + 0.2 * w * side, y + 0.37 * h],
  ])
  if (shape === 'rect') return [roundedRect([x - w / 2, y - h / 2, w, h], 0.35 * h, 4), tail]
  const steps = shape === 'shout' ? 22 : 36
  const balloon = Array.from({ length: steps }, (_, i): Point => {
    const spike = shape === 'shout' ? (i % 2 ? 0.8 : 1.12) : 1
    const angle = (TAU * i) / steps
    return [x + (spike * w * Math.cos(angle)) / 2, y + (spike * h * Math.sin(angle)) / 2]
  })
  return [balloon, tail]
}

const REACTIONS = ['…', '！？', '♪', '？', '！', '…！', '♡']

const fragments = faceCache<string[]>(100)

/** The line in pieces of about four characters. */
const fragmentsOf = ({ lineText, text }: Cut): string[] =>
  fragments.getOrMake(`${lineText}|${text}`, () => {
    const chunks = [lineText || text, text].flatMap((part) => chunkText(flat(part)))
    return [...new Set(chunks.flatMap((chunk) => splitLines(chunk, 4).split('\n')).filter(Boolean))]
  })

type CrowdParams = { sf: FontKey; style: string; count: number }

/**
 * Small balloons around the large one `about`: each pops up, lives a while, and comes back elsewhere with
 * other words.
 */
const drawCrowd = (
  env: DrawEnv,
  about: Omit<Speech, 'shape' | 'side'>,
  size: number,
  { sf, style, count }: CrowdParams,
) => {
  const { W, H, cut, sc, ltb } = env
  const { seed, dur } = cut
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

/** How much larger a balloon of w x h must be, or else the outer letters are lost on the ground. */
const growthFor = (lyric: TextItem, shape: Shape, w: number, h: number): number => {
  if (shape === 'rect') return 1
  const corners = inkCorners(lyric).map(([x, y]) => Math.hypot((2 * x) / w, (2 * y) / h))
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
    big: rng.pick(['round', 'round', 'rect', 'shout']) as Shape,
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
