/** The lyric as the bobs of pendulums. */
import type { BBox, DrawEnv, FontKey, Params, Point } from '../../contract'
import { clamp, contrast, DEG, E, mix, TAU } from '../../core'
import {
  darkOf,
  fitted,
  flat,
  gIn,
  isPort,
  lightOf,
  placed,
  plateCol,
  pointAt,
  type Rect,
  remaining,
  type Segment,
  shortSide,
  standsAt,
  strip,
  textOnPlate,
  widthOf,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { carriedFrom, fadingBrush } from './kit'
import { chunksK } from './rows'

interface Swing extends Params {
  font: FontKey
  period: number
  amp: number
  side: number
}

const ballFills = (i: number): number => 0.15 + 0.05 * i
const bobFills = (i: number): number => 0.12 + 0.05 * i

/** A swing in degrees, or less where letters with `room` to the edge would leave a tall frame. */
const swingInFrame = (swing: number, room: number, length: number): number =>
  Math.min(swing, Math.asin(clamp(room / length)) / DEG)

/**
 * Sparks fly where the ball that comes back strikes the row of n: the first one a quarter of a period on,
 * then the last. `phase` goes from 0 to 2 in a period.
 */
const drawSparks = (
  env: DrawEnv,
  balls: { i: number; x: number; cy: number }[],
  n: number,
  r: number,
  phase: number,
) => {
  for (const { i, x, cy } of balls) {
    const first = i === 0
    if (!first && i < n - 1) continue
    const strength = 1 - Math.abs(phase - (first ? 0.5 : 1.5)) / 0.08
    const into = first ? r : -r
    const sparks = [-1, 0, 1].map((q): Segment => {
      return [x + 1.2 * into, cy + 0.5 * r * q, x + 1.55 * into, cy + 0.9 * r * q]
    })
    if (strength > 0) fadingBrush(env).segs(sparks, env.sc.accent, Math.max(1.5, 0.05 * r), strength)
  }
}

/** A Newton's cradle: the glyphs on balls in a row, of which only the first and the last swing, in turn. */
const drawCradle = (env: DrawEnv, glyphs: string[], { font, period, amp }: Swing): (BBox | null)[] => {
  const { W, H, sc, fx, lt, ltb } = env
  const n = glyphs.length
  const short = shortSide(env)
  const r = Math.min((0.84 * W) / (2.02 * n + 1.2), 0.13 * H, 0.12 * short)
  const length = Math.min(0.42 * H, 5.2 * r)
  const barY = H / 2 - 0.62 * length
  const foot = barY + length + r + 0.06 * H
  const half = (n - 1) * r + 2.6 * r
  const line = Math.max(1, 0.0015 * short)
  const plate = plateCol([sc.ink, sc.fg], sc)
  const brush = fadingBrush(env)

  const standing = E.outCubic(lt / 0.45)
  const frame: Point[] = [
    [W / 2 - half, foot],
    [W / 2 - half, barY],
    [W / 2 + half, barY],
    [W / 2 + half, foot],
  ]
  brush.stroke(frame, sc.sub, Math.max(2, 0.006 * short), standing)
  brush.rects([[W / 2 - half - 0.7 * r, foot, 2 * half + 1.4 * r, 0.28 * r, 0.1 * r]], sc.sub, standing)

  // The first ball is lifted, and let go at 0.75 s.
  const since = ltb - 0.75
  const free = since > 0
  const lifted = free ? 1 : E.inOutCubic((lt - 0.25) / 0.45)
  const swing = free ? -Math.cos((TAU * since) / period) : -1
  const widest = swingInFrame(amp * (0.6 + 0.5 * fx.motion), W / 2 - (n - 1 + 0.6) * r, length)
  const reach = widest * (1 - 0.25 * clamp(since / 6)) * lifted
  const angleOf = (i: number) => {
    if (n === 1) return reach * swing
    return reach * (i === 0 ? Math.min(0, swing) : i === n - 1 ? Math.max(0, swing) : 0)
  }
  const balls = glyphs.flatMap((ch, i) => {
    const down = E.outBack((lt - 0.05 * i) / 0.35, 1.4)
    const x = W / 2 + (2 * i - n + 1) * r
    const angle = angleOf(i)
    const [cx, cy] = pointAt(x, barY, 90 - angle, length * down)
    return down > 0 ? [{ ch, i, x, angle, cx, cy }] : []
  })
  const strings = balls.flatMap(({ x, cx, cy }): Segment[] => [
    [x - 0.85 * r, barY, cx, cy],
    [x + 0.85 * r, barY, cx, cy],
  ])
  const discs = balls.map(({ cx, cy }) => [cx, cy, 0.985 * r] as const)
  brush.segs(strings, sc.sub, line, 0.9)
  brush.dots(discs, plate, 1, { ghosts: gIn(env) })
  const shines = balls.map(({ cx, cy }) => [cx - 0.35 * r, cy - 0.38 * r, 0.2 * r] as const)
  brush.dots(shines, lightOf(sc), 0.35)
  brush.rings(discs, mix(plate, darkOf(sc), 0.4), line)

  if (free) drawSparks(env, balls, n, r, wrap((2 * since) / period, 2))

  return balls.map(({ ch, i, angle, cx, cy }) => {
    const glyph = {
      text: ch,
      font,
      size: 1.08 * r,
      x: cx,
      y: cy,
      rot: -angle,
      color: textOnPlate(plate, sc),
      plate,
    }
    return mainDraw(env, { ...glyph, ...carriedFrom(env, ballFills(i)) })
  })
}

/**
 * Pendulums of growing length from one pivot, so that the lyric reads downwards: glyphs on discs, or words on
 * plates.
 */
const drawHanging = (env: DrawEnv, items: string[], plates: boolean, swing: Swing): (BBox | null)[] => {
  const { ctx, W, H, sc, fx, lt, ltb, pOut } = env
  const { font, period, side } = swing
  const k = items.length
  const short = shortSide(env)
  const room = { w: (isPort(env) ? 0.8 : 0.56) * W, h: (0.62 * 0.8 * H) / (k + 1) }
  const sizes = items.map((text) => fitted({ text, font, track: 0.03 }, room.w, room.h, 0.14 * short).size)
  const step = plates ? 1.75 * Math.min(...sizes) : Math.min((0.84 * H) / (k + 1.2), 0.2 * W)
  const size = plates ? step / 1.75 : 0.84 * step
  const shortest = plates ? Math.max(0.9 * H - step * k, 2 * size) : 1.4 * step
  const longest = shortest + step * (k - 1)
  const plate = plateCol([sc.ink, sc.fg], sc)
  const brush = fadingBrush(env)
  const top = 0.06 * H

  const there = E.outCubic(lt / 0.45)
  const beam = 0.12 * short * there * remaining(env)
  const thick = Math.max(3, 0.005 * short)
  brush.dots([[W / 2, top, Math.max(3, 0.008 * short)]], sc.accent, there)
  brush.rects([[W / 2 - beam / 2, top - Math.max(2, 0.003 * short), beam, thick]], sc.sub, there)

  const reach = (plates ? 5 : 7) * (0.5 + 0.7 * fx.motion)
  const released = E.inOutCubic((lt - 0.1) / 0.6)
  const bobs = items.flatMap((text, i) => {
    const length = shortest + step * i
    const grown = length * E.outCubic((lt - 0.04 * i) / 0.4)
    const speed = TAU / (1.6 * period * Math.sqrt(length / longest)) // the longer, the slower
    const toEdge = (W - widthOf({ text, font, size, track: 0.03 })) / 2
    const swung =
      swingInFrame(reach, toEdge, length) * released * Math.cos(speed * Math.max(0, ltb - 0.2)) +
      E.inCubic(pOut) * 30 * (0.5 + i / k)
    const angle = side * swung
    const [x, y] = pointAt(W / 2, top, 90 - angle, grown)
    const string: Segment = [W / 2, top, x, y - (plates ? 0.62 : 0.55) * size]
    const colour = i % 2 && contrast(sc.accent, sc.bg) > 1.6 ? sc.accent : plate
    return grown > 0 ? [{ text, i, angle, x, y, string, colour }] : []
  })
  // All strings first: none may cross a glyph.
  brush.segs(
    bobs.map(({ string }) => string),
    sc.sub,
    Math.max(1, 0.0015 * short),
    0.75,
  )
  return bobs.map(({ text, i, angle, x, y, colour }) => {
    const lyric = {
      text,
      font,
      track: 0.03,
      size: plates ? size : 0.78 * size,
      color: textOnPlate(colour, sc),
      plate: colour,
    }
    if (plates) {
      const [w, h] = [widthOf(lyric) + 0.8 * size, 1.24 * size]
      const rect: Rect = [-w / 2, -h / 2, w, h, 0.14 * h]
      placed(ctx, x, y, -angle, 1, () => {
        brush.rects([rect], colour, 1, { ghosts: gIn(env) })
        brush.dots([[0, (0.12 - 0.5) * h, Math.max(2, 0.06 * size)]], sc.bg)
      })
    } else brush.dots([[x, y, 0.62 * size]], colour, 1, { ghosts: gIn(env) })
    const place = { x, y: plates ? y + 0.06 * size : y, rot: -angle }
    return mainDraw(env, { ...lyric, ...place, ...carriedFrom(env, bobFills(i)) })
  })
}

/** What swings, and how: too many balls become a fan, and too many of those plates. */
const bobsOf = (env: DrawEnv, { mode, chunks }: { mode: string; chunks: string[] }) => {
  const { text } = env.cut
  const glyphs = [...strip(text)]
  if (mode === 'cradle' && glyphs.length <= (isPort(env) ? 6 : 9)) return { kind: 'balls', items: glyphs }
  if (mode !== 'chunks' && glyphs.length <= 13) return { kind: 'discs', items: glyphs }
  return { kind: 'plates', items: (chunks.length ? chunks : chunksK(text, 3)).map(flat) }
}

/** The lyric swings: on the balls of a Newton's cradle, on a fan of pendulums, or word by word on plates. */
export const pendulum = layout({
  name: '振り子',
  tags: ['calm', 'pop', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  portrait: 1.2,
  treat: 'safe',
  enterBias: { cut: 2, drop: 1.4, pop: 1.2, blur: 0.8, slice: 0.2, wipe: 0.3, stretch: 0.3 },

  plan: (rng, input, style) => {
    const { text, n } = input
    const port = isPort(input)
    const single = !/\s/.test(text.trim()) // words stay whole
    const modes = [
      ...(single && n <= (port ? 5 : 8) ? ['cradle', 'cradle'] : []),
      ...(single && n <= 12 ? ['fan', port ? 'fan' : 'chunks'] : []),
      ...(n >= 4 ? ['chunks'] : []),
    ]
    const count = clamp(Math.ceil(n / 4), 2, 4)
    return {
      mode: rng.pick(modes.length ? modes : ['chunks']),
      chunks: chunksK(text, count),
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      period: rng.range(1.05, 1.4), // seconds
      amp: rng.range(22, 30), // of the cradle, degrees
      phase: rng.range(0, 6), // nothing reads it, but what is drawn next hangs on it
      side: rng.pick([1, -1]), // to which the pendulums swing first, and leave
    }
  },

  buildUp(env) {
    const { kind, items } = bobsOf(env, env.cut.params)
    return standsAt(env, (kind === 'balls' ? ballFills : bobFills)(items.length - 1))
  },

  render(env) {
    const { text, params } = env.cut
    if (!glyphCount(text)) return null
    const { kind, items } = bobsOf(env, params)
    const boxes =
      kind === 'balls' ? drawCradle(env, items, params) : drawHanging(env, items, kind === 'plates', params)
    return boxes.reduce(unionBB, null)
  },
})
