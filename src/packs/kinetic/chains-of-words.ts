/**
 * The words arrive one by one and build something that makes room for each: a pile, a chain of right angles.
 */
import type { BBox, DrawEnv, FontKey, GlyphOp, Point } from '../../contract'
import { clamp, E, lerp, sum } from '../../core'
import { metrics } from '../../fonts'
import {
  arcPts,
  bell,
  box,
  furniture,
  isPort,
  miAt,
  middleBox,
  ramp,
  remaining,
  type Segment,
  shortSide,
  standsAt,
  toD,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { spring, stressColour } from './kit'
import { emWidth } from './word-flow'
import { curIdx, timedWords } from './word-timing'

/**
 * Words one under another, as wide as the room, but none much larger than another. Heights from the middle.
 */
const piled = (env: DrawEnv, widths: number[], room: number) => {
  const { W, H } = env
  const high = (isPort(env) ? 0.66 : 0.8) * H
  const most = Math.min(0.34 * H, 0.44 * W)
  const filling = (wide: number) => {
    const free = widths.map((width) => Math.min(most, wide / width))
    const sizes = free.map((size) => Math.min(size, 2.2 * Math.min(...free)))
    const gap = 0.08 * sizes[0]
    return { wide, sizes, gap, h: sum(sizes) + gap * (sizes.length - 1) }
  }
  let pile = filling(room)
  const narrow = (passes: number) => {
    for (let i = 0; i < passes && pile.h > high; i++) pile = filling((pile.wide * high) / pile.h)
  }
  narrow(4)
  if (pile.h > H) narrow(16) // very short words are still at their largest, and would leave the frame

  const { sizes, gap, h } = pile
  const lines = sizes.map((size, i) => ({ size, y: sum(sizes.slice(0, i)) + gap * i + (size - h) / 2 }))
  return { lines, gap, w: Math.max(...sizes.map((size, i) => size * widths[i])) }
}

/** How a word comes onto the pile: `far` falls from 1 to 0, and neighbours come from opposite sides. */
const LANDINGS: Record<'scale' | 'drop' | 'side', (q: number, far: number, side: number) => GlyphOp> = {
  scale: (q, far, side) => ({ s: 1 + 1.6 * far, a: clamp(5 * q), rot: 8 * far * side }),
  drop: (q) => ({ dy: -0.7 * (1 - q) ** 2 }), // × H
  side: (_q, far, side) => ({ dx: 0.9 * far * side }), // × W
}

const SLAM = 0.24 // seconds

const stackedWords = (env: DrawEnv) => timedWords(env, { most: isPort(env) ? 6 : 5, frac: 0.42, gap: 0.32 })

/** The words slam in one by one and pile up; the pile makes room for each, and jolts as it lands. */
export const knSlamStack = layout({
  name: '積み上げ',
  tags: ['pop', 'graphic'],
  w: 1.1,
  fits: (n) => n >= 2 && n <= 18,
  enterBias: { cut: 3, blur: 0.7, pop: 0.8, slice: 0.3, wipe: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    align: rng.pick(['center', 'center', 'left', 'right']),
    from: rng.pick(['scale', 'scale', 'drop', 'side']),
    acc: rng.int(0, 5), // the word in the accent's colour, counted round and round
    tilt: rng.chance(0.35) ? rng.range(2, 4) * rng.pick([1, -1]) : 0, // degrees
    rule: rng.chance(0.55), // between the words
  }),

  buildUp: (env) => standsAt(env, stackedWords(env).end, SLAM),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, align, from, acc, tilt, rule } = cut.params
    const { words, times } = stackedWords(env)
    const last = curIdx(times, lt)
    if (last < 0) return null

    const widths = words.map((word) => emWidth(word, font, 0.02))
    const pileOf = (count: number) => piled(env, widths.slice(0, count), (tilt ? 0.8 : 0.86) * W)
    const now = pileOf(last + 1)
    const before = last ? pileOf(last) : now
    const since = lt - times[last]
    const moved = E.outExpo(since / 0.34)
    const knocked = since > 0.12 && since < 0.72
    const knock = knocked ? 0.07 * now.lines[last].size * spring(since - 0.12, 9, 26) : 0
    const lines = now.lines.map((line, i) => {
      if (i === last) return line
      const was = before.lines[i]
      return { size: lerp(was.size, line.size, moved), y: lerp(was.y, line.y, moved) + knock }
    })
    const w = lerp(before.w, now.w, moved)
    const left = (W - w) / 2

    if (rule && !tilt) {
      const rules = lines.slice(0, -1).map(({ size, y }, i): Segment => {
        const drawn = w * E.outExpo(ramp(lt, times[i + 1] + 0.05, 0.35)) * remaining(env)
        const under = H / 2 + y + (size + now.gap) / 2
        return [left, under, left + drawn, under]
      })
      furniture(env).segs(rules, sc.sub, Math.max(1.5, 0.003 * shortSide(env)), 0.8)
    }

    const x = { left, center: W / 2, right: left + w }[align]
    const middle = { x: W / 2, y: H / 2, rot: tilt }
    const boxes = lines.map(({ size, y }, i) => {
      const q = clamp((lt - times[i]) / SLAM)
      const side = i % 2 ? 1 : -1
      const { dx = 0, dy = 0, s = 1, a = 1, rot = 0 } = LANDINGS[from](q, 1 - E.outExpo(q), side)
      const place = toD(middle, x - W / 2 + dx * W, y + dy * H)
      return mainDraw(env, {
        text: words[i],
        font,
        size: size * s,
        track: 0.02,
        x: place[0],
        y: place[1],
        align,
        rot: tilt + rot,
        alpha: a,
        color: words.length > 1 && i === acc % words.length ? stressColour(sc) : sc.fg,
        mi: miAt(env, times[i]),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

interface Link {
  text: string
  /** Its length and its middle, in em, and the way it is read, in degrees. */
  w: number
  x: number
  y: number
  rot: number
}

/** Each word turns off at the last glyph of the one before it: to the side `sgn`, and back. */
const chainOf = (words: readonly string[], font: FontKey, sgn: number): Link[] => {
  let [x0, y0] = [0, 0]
  return words.map((text, i) => {
    const w = emWidth(text, font, 0.03)
    const from = { x: x0, y: y0, rot: i % 2 ? 90 * sgn : 0 }
    const start = i ? 0.62 : 0
    const [x, y] = toD(from, start + w / 2, 0)
    const lastGlyph = metrics.adv(font, [...text].at(-1)!)
    ;[x0, y0] = toD(from, start + w - lastGlyph / 2, 0)
    return { text, w, x, y, rot: from.rot }
  })
}

/** What the frame shows: the point in its middle, how far the picture is turned, and pixels per em. */
interface View {
  x: number
  y: number
  rot: number
  zoom: number
}

const viewOfAll = ({ W, H }: Pick<DrawEnv, 'W' | 'H'>, chain: Link[]): View => {
  const boxes = chain.map(({ x, y, w, rot }) => {
    const [dx, dy] = rot ? [0.55, w / 2] : [w / 2, 0.55]
    return box(x - dx, y - dy, x + dx, y + dy)
  })
  const { x0, y0, x1, y1, cx, cy } = boxes.reduce<BBox | null>(unionBB, null)!
  const zoom = Math.min((0.84 * W) / (x1 - x0), (0.78 * H) / (y1 - y0), 0.3 * H)
  return { x: cx, y: cy, rot: 0, zoom }
}

/** On the way from one view to another the picture steps back a little. */
const viewBetween = (a: View, b: View, e: number): View => ({
  x: lerp(a.x, b.x, e),
  y: lerp(a.y, b.y, e),
  rot: lerp(a.rot, b.rot, e),
  zoom: a.zoom * (b.zoom / a.zoom) ** e * (1 - 0.22 * bell(e)),
})

const STEP_BACK = 0.5 // seconds

/** The words, and when the picture begins to step back from the last of them. */
const chainedWords = (env: DrawEnv) => {
  const { dur, outDur } = env.cut
  const { words, times, end } = timedWords(env, { most: 4, frac: 0.46, gap: 0.5 })
  return { words, times, end, stepsBack: Math.min(end + 0.62, Math.max(end + 0.3, dur - outDur - 0.55)) }
}

/**
 * The words turn corner after corner, and the picture with them, so that each is read level; at last all are
 * seen.
 */
export const knQuarterTurn = layout({
  name: '直角ターン',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 16,
  portrait: 0.9,
  enterBias: { cut: 3, pop: 0.8, blur: 0.8, slice: 0.2, wipe: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    sgn: rng.pick([1, -1]), // the chain runs down, or up
    acc: rng.int(0, 3), // the word in the accent's colour, counted round and round
    joint: rng.chance(0.6), // a mark at each corner
  }),

  buildUp(env) {
    const { words, end, stepsBack } = chainedWords(env)
    return standsAt(env, end, words.length > 1 ? stepsBack + STEP_BACK - end : 0)
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, sgn, acc, joint } = cut.params
    const { words, times, stepsBack } = chainedWords(env)
    const chain = chainOf(words, font, sgn)
    const last = curIdx(times, lt)
    if (last < 0) return null

    const viewOf = (i: number): View => {
      const { x, y, w, rot } = chain[i]
      return { x, y, rot: -rot, zoom: Math.min((0.76 * W) / w, 0.3 * H, 0.42 * W) }
    }
    let view = viewOf(last)
    if (lt > stepsBack) {
      view = viewBetween(view, viewOfAll(env, chain), E.inOutCubic((lt - stepsBack) / STEP_BACK))
    } else if (last) view = viewBetween(viewOf(last - 1), view, E.inOutCubic((lt - times[last]) / 0.36))

    const { rot, zoom } = view
    const seen = (x: number, y: number): Point =>
      toD({ x: W / 2, y: H / 2, rot }, (x - view.x) * zoom, (y - view.y) * zoom)
    const brush = furniture(env)
    let union: BBox | null = null
    for (let i = 0; i <= last; i++) {
      const word = chain[i]
      const q = clamp((lt - times[i]) / 0.22)
      const [x, y] = seen(word.x, word.y)
      const shown = mainDraw(env, {
        text: word.text,
        font,
        size: zoom * (i ? lerp(0.3, 1, E.outBack(q, 2.2)) : 1),
        track: 0.03,
        x,
        y,
        rot: word.rot + rot,
        alpha: i ? clamp(4 * q) : 1,
        color: i === acc % words.length ? stressColour(sc) : sc.fg,
        mi: miAt(env, times[i]),
      })
      union = unionBB(union, shown)
      if (!joint || !i) continue
      const side = 0.16 * zoom * E.outBack(1.3 * q, 2) * remaining(env)
      const corner = seen(...toD(chain[i - 1], chain[i - 1].w / 2 + 0.35, 0))
      if (side > 0.5) brush.polys([arcPts(...corner, side / Math.SQRT2, rot, rot + 360, 4)], sc.accent)
    }
    return union ?? middleBox(env)
  },
})
