/** Lines that a pen scribbles about the lyric. */
import type { Point } from '../../contract'
import { clamp, E, lerp, noise1, rs } from '../../core'
import {
  type AccentEnv,
  type Brush,
  nearBB,
  part,
  placedPts,
  pointAt,
  ROUND,
  type Segment,
  strip,
  styleFont,
} from '../../kit'
import { accent } from './kit'

/** An uneven ring about the lyric; what goes round again runs a little outside. */
const handLoop = ({ W, H, u, box }: AccentEnv, seed: number, clockwise: boolean, turns: number): Point[] => {
  const { mx, my } = box
  const [w, h] = [box.w / 2, box.h / 2]
  const pad = 14 * u + 0.16 * Math.min(w, h)
  const most = 1.03 + 0.05 * (turns - 0.85) // how far out the pen comes, × the ring
  const roomX = Math.max(0.9 * w, (Math.min(mx, W - mx) - 10 * u) / most)
  const roomY = Math.max(0.9 * h, (Math.min(my, H - my) - 10 * u) / most)
  let [a, b] = [Math.min(1.22 * w + pad, roomX), Math.min(1.22 * h + pad, roomY)]
  if ((w / a) ** 2 + (h / b) ** 2 > 1) {
    // The corners of the lyric's box would stick out: the ring bulges where the frame leaves room.
    const bulge = (side: number, f: number) =>
      (0.96 * side) / Math.sqrt(Math.max(0.06, 1 - f * f)) + 0.3 * pad
    if (a === roomX) b = Math.min(roomY, bulge(h, w / a))
    else a = Math.min(roomX, bulge(w, h / b))
  }
  const loop = Array.from({ length: 141 }, (_, i): Point => {
    const turned = (turns * i) / 140
    const wobble = 0.03 * noise1((6 * i) / 140 + (seed % 97), seed)
    const [x, y] = pointAt(0, 0, clockwise ? 360 * turned - 144 : -36 - 360 * turned, 1)
    const reach = 1 + wobble + 0.05 * Math.max(0, turned - 0.85)
    return [x * a * reach, y * b * reach]
  })
  return placedPts(loop, mx, my, 2 * rs(seed, 1))
}

/** A pen rings the lyric, once or nearly twice. */
export const scribbleCircle = accent({
  name: '手描きの囲み',
  tags: ['pop', 'emotional', 'editorial'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { sc, lt, u, dark } = env
    const loop = handLoop(env, P.seed, P.right, P.v % 2 ? 1.85 : 1.12)
    const drawn = part(loop, 0, E.inOutCubic((lt - 0.05) / 0.6))
    brush.stroke(drawn, P.accent || !dark ? sc.accent : sc.fg, 3 * u, 0.95, ROUND)
  },
})

/** A pen underlines the lyric: with two swipes, a wave or a zigzag. Columns are marked at their right. */
export const scribbleUnder = accent({
  name: '手描き下線',
  tags: ['pop', 'emotional', 'editorial'],
  w: 1.1,
  layer: 'front',
  draw(env, brush, P) {
    const { seed, v } = P
    const { sc, lt, u, box, dark } = env
    const upright = box.h > 1.3 * box.w
    const [start, end] = upright ? [box.y0, box.y1] : [box.x0, box.x1]
    const base = upright ? box.x1 + 14 * u + 0.1 * box.w : box.y1 + 14 * u + 0.14 * box.h
    const length = end - start
    /** `n` + 1 points; `at` tells how far along the text each is, and how far from it. */
    const line = (n: number, salt: number, at: (t: number, i: number) => Point) =>
      Array.from({ length: n + 1 }, (_, i): Point => {
        const t = i / n
        const [along, away] = at(t, i)
        const across = base + away + 3 * u * noise1(3 * t + 7 * salt, seed)
        return upright ? [across, start + along] : [start + along, across]
      })

    const swipes = () => [
      line(24, 1, (t) => [(length + 16 * u) * t - 8 * u, 5 * u * Math.sin(Math.PI * t) - 4 * u * t]),
      line(16, 2, (t) => [length * (0.18 + 0.78 * t), 11 * u + 4 * u * Math.sin(Math.PI * t)]),
    ]
    const wave = () => {
      const waves = length / clamp(length / 22, 30 * u, 64 * u)
      const steps = Math.ceil(length / (5 * u))
      return [line(steps, 3, (t) => [length * t, 5 * u * Math.sin(2 * Math.PI * waves * t)])]
    }
    const zigzag = () => [
      line(5, 5, (t, i) => [length * (i % 2 ? 0.96 : 0.04) + 8 * u * rs(seed, i, 4), 14 * u * t]),
    ]
    const color = P.accent || !dark ? sc.accent : sc.fg
    const seconds = v % 3 === 2 ? 0.55 : 0.35
    for (const [m, pts] of [swipes, wave, zigzag][v % 3]().entries()) {
      const drawn = part(pts, 0, E.inOutCubic((lt - 0.05 - 0.28 * m) / seconds))
      brush.stroke(drawn, color, (m ? 2.6 : 3.4) * u, 0.95, ROUND)
    }
  },
})

/** A word of the width w about (cx, cy); the pen goes over it from x0 to x1. */
interface Draft {
  cx: number
  cy: number
  w: number
  size: number
  x0: number
  x1: number
}

/** The pen strikes the word out: `twice` with a slanting line, else with one zigzag. */
const strikeOut = ({ sc, lt, u }: AccentEnv, brush: Brush, { cy, size, x0, x1 }: Draft, twice: boolean) => {
  const slanting: Point[][] = [
    [
      [x0, cy - 0.05 * size],
      [x1, cy - 0.12 * size],
    ],
    [
      [x0 + 4 * u, cy + 0.1 * size],
      [x1 - 2 * u, cy + 0.02 * size],
    ],
  ]
  const zigzag = Array.from({ length: 7 }, (_, i): Point => {
    return [lerp(x0, x1, i / 6), cy + (i % 2 ? -0.28 : 0.28) * size]
  })
  const struck = (twice ? slanting : [zigzag]).map((pts, m) => {
    return part(pts, 0, E.inOutCubic((lt - 0.3 - 0.14 * m) / 0.25))
  })
  brush.strokes(struck, sc.accent, 2.4 * u, 0.95, ROUND)
}

/** A bent arrow goes from the word to the side of the lyric that faces it. */
const drawArrow = ({ sc, lt, u, box }: AccentEnv, brush: Brush, { cx, cy, w, size, x0, x1 }: Draft) => {
  const above = cy + 0.6 * size < box.y0
  const below = cy - 0.6 * size > box.y1
  const left = cx < box.x0
  const [fromX, fromY, toX, toY] =
    above || below
      ? [
          cx + 0.25 * w,
          cy + (above ? 0.75 : -0.75) * size,
          clamp(cx + 0.35 * w, box.x0 + 10 * u, box.x1 - 10 * u),
          above ? box.y0 - 6 * u : box.y1 + 6 * u,
        ]
      : [
          left ? x1 + 2 * u : x0 - 2 * u,
          cy + 0.3 * size,
          left ? box.x0 - 6 * u : box.x1 + 6 * u,
          clamp(cy + size, box.y0 + 10 * u, box.y1 - 10 * u),
        ]
  const [dx, dy] = [toX - fromX, toY - fromY]
  const distance = Math.hypot(dx, dy)
  if (distance <= 14 * u || distance >= 260 * u) return
  const arrow = Array.from({ length: 13 }, (_, i): Point => {
    const t = i / 12
    const bend = 0.5 * t * (1 - t) // a quarter of the way aside, at the curve's handle
    return [fromX + dx * t - dy * bend, fromY + dy * t + dx * bend]
  })
  const grown = E.outCubic((lt - 0.6) / 0.3)
  brush.stroke(part(arrow, 0, grown), sc.accent, 2 * u, 0.9, ROUND)
  if (grown <= 0.95) return
  const [x, y] = arrow[10]
  const barbs = [-1, 1].map((side): Segment => {
    const back = Math.atan2(y - toY, x - toX) + 0.5 * side
    return [toX, toY, toX + 9 * u * Math.cos(back), toY + 9 * u * Math.sin(back)]
  })
  brush.segs(barbs, sc.accent, 2 * u, 0.9, ROUND)
}

/**
 * A word of the lyric, written small beside it, is struck out as in a draft; an arrow points to the lyric.
 */
export const crossOut = accent({
  name: '推敲の走り書き',
  tags: ['editorial', 'emotional'],
  w: 0.4,
  layer: 'front',
  draw(env, given, P) {
    const { st, cut, lt, u, box } = env
    const first = [...strip(cut.words[0] ?? '')]
    const text = [...strip(cut.text)]
    const word = first.length >= 2 && first.length <= 4 ? first : text.slice(0, 2 + (P.v % 3))
    if (!text.length) return
    const size = clamp(0.3 * box.h, 22 * u, 46 * u)
    const print = { font: styleFont(st, 'serif'), size, track: 0.1, align: 'center' } as const
    const w = given.widthOf(word.join(''), print)
    const { cx, cy, ok } = nearBB(env, w + 24 * u, 1.8 * size, { ...P, low: false }, 16 * u)
    const brush = given.faintUnless(ok, 0.4)
    brush.label(word.join(''), cx, cy, { ...print, alpha: E.outExpo(lt / 0.2) })

    const draft = { cx, cy, w, size, x0: cx - w / 2 - 6 * u, x1: cx + w / 2 + 6 * u }
    strikeOut(env, brush, draft, P.v % 2 === 1)
    drawArrow(env, brush, draft)
  },
})
