/**
 * The lyric's type itself: the bodies of its glyphs, one of them in several sizes, marks as large as
 * pictures.
 */
import { clamp, E, lerp, mix, padNumber, sum } from '../../core'
import { cornerSpot, type LyricBox, presence, type Segment, shortSide, styleFont } from '../../kit'
import { glyphCount } from '../../text'
import { accent, keyChar } from './kit'

/** Where the lyric's glyphs begin and end; of one whose glyphs nobody knows, as if all were alike. */
const edgesOf = ({ x0, x1, w, cx, boxes }: LyricBox, text: string): number[] => {
  const bodies = boxes.length > 40 ? [] : boxes.map((g) => [cx + g.x - g.w / 2, cx + g.x + g.w / 2])
  const known = bodies.filter(([left, right]) => left > x0 - 4 && right < x1 + 4).flat()
  const n = clamp(glyphCount(text), 1, 16)
  const all = known.length ? known : Array.from({ length: n + 1 }, (_, i) => x0 + (i * w) / n)
  const edges: number[] = []
  for (const edge of all.sort((a, b) => a - b)) {
    if (!edges.length || edge - edges[edges.length - 1] > 3) edges.push(edge)
  }
  return edges.slice(0, 34)
}

/** Hairlines run from the edges of every glyph's body to the edges of the frame. */
export const tyGlyphBody = accent({
  name: '字割り線',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.9,
  layer: 'front',
  draw(env, brush) {
    const { W, H, sc, cut, lt, u, hair, box, small } = env
    const { x0, y0, x1, y1, w, h } = box
    if (h > 1.3 * w) return
    const margin = 0.6 * env.margin
    const gap = 10 * u + 0.06 * h
    const edges = edgesOf(box, cut.text)
    const run = (from: number, to: number) =>
      edges.map((x, i): Segment => [x, from, x, lerp(from, to, E.outExpo((lt - 0.015 * i) / 0.7))])
    const down = [
      ...(y0 - gap > margin ? run(y0 - gap, margin) : []),
      ...(y1 + gap < H - margin ? run(y1 + gap, H - margin) : []),
    ]
    const drawn = presence(env, E.outExpo, 0.8, 0.1)
    const across = [y0, y1].flatMap((y): Segment[] => [
      [x0 - gap, y, lerp(x0 - gap, margin, drawn), y],
      [x1 + gap, y, lerp(x1 + gap, W - margin, drawn), y],
    ])
    brush.segs([...down, ...across], sc.sub, hair(0.9), 0.45)

    const size = 0.75 * small
    if (y0 - gap <= margin + 2 * size) return
    const measures = `${padNumber(glyphCount(cut.text))} / W${Math.round(w / u)}`
    const alpha = E.outExpo((lt - 0.1) / 0.8)
    brush.label(measures, edges[0] + 4 * u, y0 - gap - 0.8 * size, { size, color: sc.accent, alpha })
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
    const sizes = [1, 0.72, 0.52, 0.37, 0.26].map((share) => 0.085 * shortSide(env) * share)
    const note = 0.7 * small
    const width = sum(sizes.map((size) => 1.18 * size))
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

/**
 * Where the marks stand, in em, so that their ink lies against the lyric's corners: out from its sides, and
 * down from its top and from its foot. `high` is their size, × the lyric's height.
 */
const BRACKETS = { high: 2.1, beside: 0.24, top: 0.36, foot: -0.36 }
const QUOTES = { high: 1.6, beside: 0.26, top: 0.42, foot: 0.12 }

const PAIRS = [
  ['「', '」', BRACKETS],
  ['『', '』', BRACKETS],
  ['“', '”', QUOTES],
] as const

/** Huge, faint corner brackets or quotation marks slide in from outside and clasp the lyric. */
export const tyBigPunct = accent({
  name: '大きな約物',
  tags: ['editorial', 'emotional', 'graphic'],
  w: 0.9,
  layer: 'front',
  draw(env, brush, P) {
    const { scheme, st, lt, box } = env
    const [opening, closing, { high, beside, top, foot }] = PAIRS[P.v % 3]
    const font = styleFont(st, 'serif')
    const size = clamp(high * box.h, 0.22 * shortSide(env), 0.55 * shortSide(env))
    const shown = E.outCubic(lt / 0.7)
    const away = 0.25 * size * (1 - shown)
    const color = P.accent ? mix(scheme.bg, scheme.accent, 0.42) : mix(scheme.bg, scheme.fg, 0.2)
    const print = { font, size, align: 'center', track: 0, color, alpha: shown } as const
    brush.label(opening, box.x0 - beside * size - away, box.y0 + top * size - away, print)
    brush.label(closing, box.x1 + beside * size + away, box.y1 + foot * size + away, print)
  },
})
