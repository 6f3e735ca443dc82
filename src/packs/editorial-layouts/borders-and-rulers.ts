/** The lyric in the middle, and about it lines that measure it or run around the frame. */
import type { BBox, DrawEnv, Point, TextItem } from '../../contract'
import { clamp, E, lerp } from '../../core'
import {
  brk,
  clipped,
  cross,
  fastRow,
  fitted,
  flat,
  furniture,
  isPort,
  part,
  placed,
  presence,
  ramp,
  rectPts,
  remaining,
  restBox,
  rowPeriod,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
  tipPts,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { centerBB, glyphCount, measure } from '../../text'

/** The band of small type, `margin` inside the frame, and the corners of its middle line. */
const borderOf = (env: DrawEnv) => {
  const { W, H } = env
  const margin = 0.045 * shortSide(env)
  const size = 0.024 * shortSide(env)
  const corners = rectPts(margin, margin, W - 2 * margin, H - 2 * margin)
  return { margin, size, band: 1.7 * size, corners }
}

type Border = ReturnType<typeof borderOf>

/** The line runs along each side of the border; the sides are uncovered one after another. */
const drawRunningType = (
  env: DrawEnv<{ edgeFont: 'body' | 'mono'; sep: string; speed: number }>,
  { margin, size, band, corners }: Border,
) => {
  const { ctx, W, H, cut, sc, st, ltb } = env
  const { edgeFont, sep, speed } = cut.params
  const row = { font: styleFont(st, edgeFont), size, track: 0.08, color: sc.sub, alpha: 0.85 }
  const unit = flat(cut.lineText || cut.text) + sep
  const period = rowPeriod(unit, row.font, size, row.track)
  const travelled = wrap(ltb * speed * 0.07 * shortSide(env), period)
  for (const [side, [x, y]] of corners.entries()) {
    const length = (side % 2 ? H : W) - 2 * margin - 2 * band
    const drawn = length * presence(env, E.inOutCubic, 0.5, 0.07 * side)
    const text = unit.repeat(Math.min(60, Math.ceil(length / period) + 2))
    placed(ctx, x, y, 90 * side, 1, () =>
      clipped(ctx, band, -band / 2, drawn, band, () =>
        fastRow(env, { ...row, text, x: band + travelled - period, y: 0 }),
      ),
    )
  }
}

/** A square or a cross pops up in each corner. */
const drawCornerMarks = (env: DrawEnv, { size, corners }: Border, kind: string) => {
  const { sc, lt } = env
  const brush = furniture(env)
  const mark = size * E.outBack(ramp(lt, 0.1, 0.3), 2) * remaining(env)
  if (kind === 'square') {
    const side = 0.55 * mark
    const squares = corners.map(([x, y]) => [x - side / 2, y - side / 2, side, side] as const)
    brush.rects(squares, sc.accent)
  } else {
    const crosses = corners.flatMap(([x, y]) => cross(x, y, 0.6 * mark))
    brush.segs(crosses, sc.accent, Math.max(1.5, 0.08 * size))
  }
}

/** A fine line is drawn round the inside of the type. */
const drawInnerLine = (env: DrawEnv, { margin, band }: Border) => {
  const { W, H, sc } = env
  const inset = margin + 0.95 * band
  const rim = rectPts(inset, inset, W - 2 * inset, H - 2 * inset)
  const line = part([...rim, rim[0]], 0, presence(env, E.inOutCubic, 0.8, 0.15))
  furniture(env).stroke(line, sc.sub, 1.2, 0.45)
}

/** The line in small type runs around the frame without end, between marks in its corners. */
export const edgeFrame = layout({
  name: '外周',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 0.9,
  fits: (n) => n <= 16,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    edgeFont: rng.pick(['body', 'mono']),
    sep: rng.pick(['\u3000／\u3000', '\u3000・\u3000', '\u3000—\u3000']),
    speed: rng.range(0.6, 1.2) * rng.pick([1, -1]), // clockwise or the other way
    corner: rng.pick(['square', 'cross']),
    inner: rng.chance(0.6), // a line inside the type
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, corner, inner } = cut.params
    const short = shortSide(env)
    if (env.pass === 'main') {
      const border = borderOf(env)
      drawRunningType(env, border)
      drawCornerMarks(env, border, corner)
      if (inner) drawInnerLine(env, border)
    }
    const set = { text: brk(cut.text, isPort(env) ? 6 : 11), font, track: 0.04, lead: 1.15 }
    const lyric = fitted({ ...set, x: W / 2, y: H / 2, color: sc.fg }, 0.72 * W, 0.5 * H, 0.22 * short)
    return centerBB(env, mainDraw(env, lyric))
  },
})

const hairline = (env: DrawEnv) => Math.max(1.2, 0.0016 * shortSide(env))

interface Dimension {
  /** The stretch that is measured, and how far across it the block's edge lies. */
  from: number
  to: number
  edge: number
  /** From the edge to the dimension line; its sign says to which side. */
  off: number
  /** Along the height: the line runs down, and its value is read along it. */
  upright: boolean
  unit: string
}

/** A dimension line as in a technical drawing: it grows from its middle, and its value counts along. */
const drawDimension = (
  env: DrawEnv,
  { from, to, edge, off, upright, unit }: Dimension,
  drawn: number,
  gap: number,
) => {
  const { sc } = env
  const size = 0.9 * smallSize(env)
  const width = hairline(env)
  const brush = furniture(env, { size, track: 0.08, align: 'center', color: sc.accent })
  const side = Math.sign(off)
  const level = edge + off
  const point = (along: number, across: number): Point => (upright ? [across, along] : [along, across])
  const line = (a0: number, c0: number, a1: number, c1: number): Segment => [
    ...point(a0, c0),
    ...point(a1, c1),
  ]

  const aside = [from, to].map((at) => line(at, edge + side * gap, at, level + side * 0.6 * size))
  brush.segs(aside, sc.sub, width, 0.8)
  const middle = (from + to) / 2
  const half = (drawn * (to - from)) / 2
  brush.segs([line(middle - half, level, middle + half, level)], sc.sub, width)
  const heads = [-1, 1].map((end) => {
    const angle = (upright ? 90 : 0) + (end < 0 ? 180 : 0)
    return tipPts(...point(middle + end * half, level), angle, 0.7 * size, 0.7 * 0.7 * size)
  })
  brush.polys(heads, sc.sub)

  const [x, y] = point(middle, level + side * (upright ? 1.1 : 0.95) * size)
  const rot = upright ? 90 * side : 0
  brush.label(`${Math.round(2 * half)} ${unit}`, x, y, { rot, alpha: clamp(2 * drawn - 0.3) })
}

/**
 * A rail with a tick for every glyph, and their number: below the last line of the text, or above the first.
 */
const drawGlyphScale = (env: DrawEnv, lyric: TextItem, below: boolean, drawn: number) => {
  const { sc, cut } = env
  const { y0, y1, cx } = restBox(lyric)
  const { lay } = measure(lyric)
  const li = below ? lay[lay.length - 1]?.li : 0
  const glyphs = lay.filter((g) => g.li === li && g.ch !== ' ')
  if (!glyphs.length) return
  const edges = glyphs.map(({ x, w }) => cx + x - w / 2)
  const last = glyphs[glyphs.length - 1]
  const [start, end] = [edges[0], cx + last.x + last.w / 2]
  const reached = lerp(start, end, drawn)

  const size = 0.9 * smallSize(env)
  const out = below ? 1 : -1
  const y = (below ? y1 : y0) + out * 0.28 * lyric.size
  const marks = [...edges.filter((x) => x <= reached + 0.5), end]
  const ticks = marks.map((x): Segment => [x, y, x, y + out * 0.5 * size])
  const alpha = clamp(1.6 * drawn - 0.4)
  const brush = furniture(env, { size, track: 0.08, align: below ? 'left' : 'right' }).fainter(alpha)
  brush.segs([[start, y, reached, y], ...ticks], sc.sub, hairline(env), 0.7)
  brush.label(`n=${glyphCount(cut.text)}`, below ? start : end, y + out * 1.4 * size)
}

/** Dashed lines along the block's four edges grow from the middle of the frame. */
const drawGuides = (env: DrawEnv, { x0, y0, x1, y1 }: BBox, drawn: number) => {
  const { W, H, sc } = env
  const [w, h] = [0.47 * W * drawn, 0.47 * H * drawn]
  const down = [x0, x1].map((x): Segment => [x, H / 2 - h, x, H / 2 + h])
  const across = [y0, y1].map((y): Segment => [W / 2 - w, y, W / 2 + w, y])
  furniture(env).segs([...down, ...across], sc.sub, 1, 0.35, { dash: [8, 8] })
}

/** The lyric is measured like a part in a technical drawing: its width, its height, its glyphs. */
export const ruler = layout({
  name: '寸法線',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 0.8,
  fits: (n) => n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
    dims: rng.pick(['topRight', 'bottomLeft']), // where the dimension lines are
    ticks: rng.chance(0.7),
    guides: rng.chance(0.8),
    unit: rng.pick(['px', 'pt', 'px']),
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, dims, ticks, guides, unit } = cut.params
    const set = { text: brk(cut.text, isPort(env) ? 6 : 12), font, track: 0.04, lead: 1.15 }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, 0.66 * W, 0.34 * H, 0.19 * shortSide(env))
    const { size } = lyric
    const block = restBox(lyric)
    const { x0, y0, x1, y1 } = block
    const top = dims === 'topRight'

    const drawn = presence(env, E.inOutCubic, 0.75, 0.08)
    if (env.pass === 'main' && drawn > 0) {
      if (guides) drawGuides(env, block, drawn)
      const side = top ? 1 : -1
      const gap = 0.08 * size
      const across = { from: x0, to: x1, edge: top ? y0 : y1, off: -0.55 * side * size, upright: false, unit }
      const down = { from: y0, to: y1, edge: top ? x1 : x0, off: 0.5 * side * size, upright: true, unit }
      drawDimension(env, across, drawn, gap)
      drawDimension(env, down, drawn, gap)

      if (ticks) drawGlyphScale(env, lyric, top, drawn)
    }
    return mainDraw(env, lyric) ?? block
  },
})
