/**
 * The lyric's type itself: the bodies of its glyphs, one of them in several sizes, marks as large as
 * pictures.
 */
import { clamp, E, mix, padNumber } from '../../core'
import {
  cornerSpot,
  glyphLines,
  inkBox,
  isVert,
  type LyricBox,
  presence,
  type Segment,
  styleFont,
} from '../../kit'
import { glyphCount } from '../../text'
import { accent, keyChar } from './kit'

/** Where the glyphs of a line begin and end; of a lyric whose glyphs nobody knows, as if all were alike. */
const edgesOf = (
  glyphs: { x0: number; x1: number }[] | undefined,
  { x0, w }: LyricBox,
  text: string,
): number[] => {
  const n = clamp(glyphCount(text), 1, 16)
  const edges =
    glyphs?.flatMap((glyph) => [glyph.x0, glyph.x1]) ??
    Array.from({ length: n + 1 }, (_, i) => x0 + (i * w) / n)
  return edges
    .sort((a, b) => a - b)
    .filter((edge, i) => !i || edge - edges[i - 1] > 3)
    .slice(0, 34)
}

/** Hairlines run from the edges of every glyph's body to the edges of the frame. */
export const tyGlyphBody = accent({
  name: '字割り線',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, brush) {
    const { W, H, sc, cut, lt, u, hair, box, small } = env
    if (isVert(box)) return
    const { x0, y0, x1, y1, w, h } = box
    const margin = 0.6 * env.margin
    const gap = 10 * u + 0.06 * h
    const lines = glyphLines(box)
    const run = (from: number, to: number, i: number) =>
      from + (to - from) * E.outExpo((lt - 0.015 * i) / 0.7)
    const above = edgesOf(lines[0], box, cut.text)
    const below = edgesOf(lines[lines.length - 1], box, cut.text)
    const down = [
      ...above.map((x, i): Segment => [x, y0 - gap, x, run(y0 - gap, Math.min(margin, y0 - gap), i)]),
      ...below.map((x, i): Segment => [x, y1 + gap, x, run(y1 + gap, Math.max(H - margin, y1 + gap), i)]),
    ]
    const drawn = presence(env, E.outExpo, 0.8, 0.1)
    const across = [y0, y1].flatMap((y): Segment[] => [
      [x0 - gap, y, x0 - gap - Math.max(0, x0 - gap - margin) * drawn, y],
      [x1 + gap, y, x1 + gap + Math.max(0, W - margin - x1 - gap) * drawn, y],
    ])
    brush.segs([...down, ...across], sc.sub, hair(0.9), 0.45)

    const size = 0.75 * small
    if (y0 - gap <= margin + 2 * size) return
    const measures = `${padNumber(glyphCount(cut.text))} / W${Math.round(w / u)}`
    brush.label(measures, above[0] + 4 * u, y0 - gap - 0.8 * size, { size, color: sc.accent, alpha: drawn })
  },
})

/** The lyric's key character in five falling sizes on one line, each with its size in points. */
export const tyTypeScale = accent({
  name: '級数見本',
  tags: ['editorial', 'graphic'],
  w: 0.8,
  layer: 'front',
  draw(env, brush, P) {
    const { sc, st, cut, u, hair, small } = env
    const text = keyChar(cut.text)
    if (!text) return
    const font = styleFont(st, P.v % 2 ? 'serif' : 'display')
    const sizes = [1, 0.72, 0.52, 0.37, 0.26].map((share) => 91.8 * u * share)
    const note = 0.7 * small
    const width = sizes.reduce((sum, size) => sum + 1.18 * size, 0)
    const place = cornerSpot(env, width, sizes[0] + 2.2 * note, P, 1, 14 * u)
    if (!place.ok) return
    const base = place.y + 0.95 * sizes[0]
    let { x } = place
    for (const [i, size] of sizes.entries()) {
      const alpha = E.outCubic((env.lt - 0.1 - 0.07 * i) / 0.3)
      const glyph = { font, size, align: 'center', track: 0, color: i ? sc.sub : sc.fg, alpha } as const
      brush.label(text, x + size / 2, base - 0.46 * size, glyph)
      const print = { size: note, align: 'center', track: 0.05, alpha: 0.9 * alpha } as const
      brush.label(String(Math.round((0.75 * size) / u)), x + size / 2, base + 1.1 * note, print)
      x += 1.18 * size
    }
    const rule = base + 0.25 * note
    brush.segs(
      [[place.x, rule, place.x + width * presence(env, E.outExpo, 0.6), rule]],
      sc.accent,
      hair(),
      0.8,
    )
  },
})

/** Corner brackets, with the width of their stroke in em, and quotation marks, which have none. */
const PAIRS = [
  ['「', '」', 0.1],
  ['『', '』', 0.2],
  ['“', '”', 0],
] as const

/** Huge, faint corner brackets or quotation marks slide in from outside and clasp the lyric. */
export const tyBigPunct = accent({
  name: '大きな約物',
  tags: ['editorial', 'emotional', 'graphic'],
  w: 0.9,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, scheme, st, lt, box } = env
    const [opening, closing, stroke] = PAIRS[P.v % 3]
    const font = styleFont(st, 'serif')
    const [a, b] = [inkBox(font, opening), inkBox(font, closing)]
    // In em: quotation marks stand beside the lyric, brackets reach over its corners.
    const gap = 0.04
    const beside = gap + (stroke || a.r - a.l)
    const over = stroke && gap + stroke

    const short = Math.min(W, H)
    const wanted = clamp(box.h * (stroke ? 2.1 : 1.6), 0.22 * short, 0.55 * short)
    const free = [box.x0, W - box.x1, ...(stroke ? [box.y0, H - box.y1] : [])]
    const most = (Math.min(...free) - 0.4 * env.margin) / beside
    const size = Math.min(wanted, Math.max(0.1 * short, most))
    const shown = E.outCubic(lt / 0.7)
    const away = 0.25 * size * (1 - shown)
    const color = P.accent ? mix(scheme.bg, scheme.accent, 0.42) : mix(scheme.bg, scheme.fg, 0.2)
    const print = { font, size, align: 'center', track: 0, color, alpha: shown } as const
    brush.label(opening, box.x0 - (beside + a.l) * size - away, box.y0 - (over + a.t) * size - away, print)
    brush.label(closing, box.x1 + (beside - b.r) * size + away, box.y1 + (over - b.b) * size + away, print)
  },
})
