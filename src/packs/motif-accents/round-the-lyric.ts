/** Instruments that aim at the lyric: a compass, a lock-on, a circuit. */
import type { DecorParams, Point } from '../../contract'
import { clamp, E, h, lerp, padNumber, r, rs } from '../../core'
import {
  type AccentEnv,
  type Brush,
  type Disc,
  glyphLines,
  isVert,
  part,
  ROUND,
  type Segment,
  strip,
  styleFont,
  tipPts,
  wrap,
} from '../../kit'
import { fromEdge, motif, type Side } from './kit'

const CARDINALS: Record<number, string> = { 0: 'N', 90: 'E', 180: 'S', 270: 'W' }

/** A scale of 100 degrees and the width w on the line y = base, of which `half` shows either side of cx. */
interface Tape {
  cx: number
  base: number
  w: number
  half: number
  heading: number
  /** Of its figures. */
  size: number
}

/** Ticks and figures, fainter towards the ends, over the fixed pointer. */
const drawScale = ({ sc, u, hair }: AccentEnv, brush: Brush, { cx, base, w, half, heading, size }: Tape) => {
  const ticks: Segment[][] = [[], [], []]
  for (let d = 5 * Math.ceil((heading - 50) / 5); d <= heading + 50; d += 5) {
    const x = cx + ((d - heading) * w) / 100
    if (Math.abs(x - cx) > half) continue
    const out = Math.abs(x - cx) / (w / 2)
    ticks[out < 0.5 ? 0 : out < 0.8 ? 1 : 2].push([x, base, x, base - (d % 15 ? 6 : 12) * u])
    if (d % 15 || out >= 0.92) continue
    const degrees = wrap(d, 360)
    const cardinal = CARDINALS[degrees]
    brush.label(cardinal ?? padNumber(degrees, 3), x, base - 12 * u - 0.75 * size, {
      size,
      align: 'center',
      color: cardinal ? sc.accent : sc.sub,
      track: 0.04,
      alpha: Math.min(1.2 * (1 - out), 1 / brush.a), // no more than opaque
    })
  }
  for (const [i, a] of [0.9, 0.55, 0.22].entries()) brush.segs(ticks[i], sc.fg, hair(), a)
  brush.segs([[cx - half, base, cx + half, base]], sc.sub, hair(), 0.6)
  brush.polys([tipPts(cx, base + 3 * u, -90, 7.8 * u, 12 * u)], sc.accent)
}

/** The heading in a frame under the pointer; `compact`, at the end of the scale. */
const drawHeading = (
  env: AccentEnv,
  brush: Brush,
  { cx, base, half, heading, size }: Tape,
  compact: boolean,
) => {
  const { sc, lt, u, hair } = env
  const figures = { size: 1.1 * size, align: 'center', color: sc.fg } as const
  const readout = `${padNumber(heading, 3)}°`
  const plate = brush.widthOf(readout, figures) + 14 * u
  const open = E.outExpo((lt - 0.25) / 0.3)
  const x = compact ? cx + half + 12 * u : cx - plate / 2
  const y = base + (compact ? -6 * u - 0.8 * size : 14.8 * u)
  const middle = y + 0.8 * size
  brush.frames([[x, y, plate, 1.6 * size * open, 2 * u]], sc.fg, hair())
  brush.label(readout, x + plate / 2, middle, { ...figures, alpha: clamp((open - 0.6) / 0.4) })
  const tag = { size: 0.72 * size, align: 'right', track: 0.2, alpha: open } as const
  brush.label('HDG', compact ? cx - half - 10 * u : x - 8 * u, middle, tag)
}

/** A compass scale runs under a fixed pointer, over the lyric or under it, with the heading in figures. */
export const headingTape = motif({
  name: '方位テープ',
  tags: ['glitch', 'graphic', 'editorial'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { W, H, lt, ltb, pOut, u, box, margin, small } = env
    const size = 0.85 * small
    const gap = 22 * u
    const roomy = 3.6 * size + 16 * u
    const above = box.y0 - gap - 0.6 * margin
    const below = H - 0.6 * margin - box.y1 - gap
    const [wanted, other] = P.low ? [below, above] : [above, below]
    const low = wanted < roomy && other > wanted ? !P.low : P.low
    const room = low ? below : above
    const compact = room < roomy
    const height = compact ? 1.4 * size + 18 * u : roomy
    const off = gap + Math.max(0, 0.35 * (room - height))
    const top = low ? box.y1 + off : Math.max(0.6 * margin, box.y0 - off - height)
    const brush = given.faintUnless(room >= 0.8 * height)

    const w = Math.min(0.56 * W, 620 * u)
    const cx = clamp(box.mx, margin + w / 2, W - margin - w / 2)
    const half = (w / 2) * E.outExpo(lt / 0.55) * (1 - 0.7 * E.inCubic(pOut))
    const sway = 18 * Math.sin(0.6 * ltb + 5 * P.r)
    const heading = wrap(360 * P.r + (P.right ? 7 : -7) * ltb + sway, 360)
    const base = top + 1.4 * size + 14 * u

    const tape = { cx, base, w, half, heading, size }
    drawScale(env, brush, tape)
    drawHeading(env, brush, tape, compact)
  },
})

/** Where a glyph begins and ends in the direction of its line. */
interface Stretch {
  from: number
  to: number
}

const HOP = 0.34 // seconds from glyph to glyph

/** The glyphs of a lyric of n characters, line by line. */
const stretchesOf = (box: AccentEnv['box'], vert: boolean, n: number): Stretch[][] => {
  const lines = glyphLines(box).map((glyphs) =>
    glyphs.map(({ x0, y0, x1, y1 }): Stretch => (vert ? { from: y0, to: y1 } : { from: x0, to: x1 })),
  )
  if (!lines.length) {
    // Of a lyric of several items only the box is known.
    const [from, length] = vert ? [box.y0, box.h] : [box.x0, box.w]
    const count = clamp(n, 1, 12)
    const edge = (i: number) => from + (length * i) / count
    lines.push(Array.from({ length: count }, (_, i) => ({ from: edge(i), to: edge(i + 1) })))
  }
  return lines
}

/**
 * The readout follows the glyph at `middle`, outside brackets that stand `pad` off the lyric: beside a
 * column, else above or below on a leader, with the character itself.
 */
const drawLockReadout = (
  env: AccentEnv,
  brush: Brush,
  readout: string,
  character: string,
  middle: number,
  pad: number,
) => {
  const { W, H, sc, st, lt, u, hair, box, margin } = env
  const size = 0.9 * env.small
  const e = E.outExpo((lt - 0.2) / 0.25)
  const print = { size, color: sc.fg, track: 0.12, alpha: e }
  if (isVert(box)) {
    const y = clamp(middle, margin, H - margin)
    const right = box.x1 + pad + 16 * u + brush.widthOf(readout, print) < W - 0.4 * margin
    const x = right ? box.x1 + pad + 12 * u : box.x0 - pad - 12 * u
    brush.label(readout, x, y, { ...print, align: right ? 'left' : 'right' })
    return
  }
  const x = clamp(middle, margin, W - margin)
  const low = box.y0 - pad - 14 * u - size <= 0.4 * margin
  const [near, far] = [pad + 2 * u, pad + (low ? 14 : 10) * u]
  const level = (out: number) => (low ? box.y1 + out : box.y0 - out)
  brush.segs([[x, level(near), x, level(far)]], sc.accent, hair(), e)
  const y = level(far + 0.6 * size)
  brush.label(readout, x + 6 * u, y, print)
  const glyph = { font: styleFont(st, 'body'), size: 1.1 * size, color: sc.accent, alpha: e }
  brush.label(character, x - 6 * u, y, { ...glyph, align: 'right' })
}

/** Brackets hop from glyph to glyph along the lyric's edges, and leave a tick at each they have locked on. */
export const glyphLock = motif({
  name: '文字ロック',
  tags: ['glitch', 'graphic', 'editorial'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, brush, { seed }) {
    const { sc, cut, lt, u, hair, box } = env
    const vert = isVert(box)
    const text = [...strip(cut.text)]
    const lines = stretchesOf(box, vert, text.length)
    const [first, last] = [lines[0], lines[lines.length - 1]]

    const since = Math.max(0, lt - 0.15)
    const hop = Math.floor(since / HOP)
    const index = (i: number, line: Stretch[]) => wrap(i + (h(seed, 1) % 3), line.length)
    const target = (i: number, line: Stretch[]): Stretch => {
      const [before, now] = [line[index(hop ? i - 1 : i, line)], line[index(i, line)]]
      const moved = E.outExpo((since - HOP * hop) / 0.16)
      return { from: lerp(before.from, now.from, moved), to: lerp(before.to, now.to, moved) }
    }

    /** A point `out` from the first line's outer edge, or the last line's. */
    const at = (along: number, out: number, ofLast = false): Point => {
      if (vert) return [ofLast ? box.x0 - out : box.x1 + out, along]
      return [along, ofLast ? box.y1 + out : box.y0 - out]
    }
    const pad = 12 * u + 0.07 * (vert ? box.w : box.h)
    const closed = E.outExpo(lt / 0.3)
    const slack = 10 * u * (1 - closed)
    const brackets = ({ from, to }: Stretch, ofLast: boolean) => {
      const leg = Math.min(0.36 * (to - from), 22 * u)
      return [
        { corner: from - 3 * u - slack, inner: leg },
        { corner: to + 3 * u + slack, inner: -leg },
      ].map(({ corner, inner }) => [
        at(corner, 0.2 * pad + slack, ofLast),
        at(corner, pad + slack, ofLast),
        at(corner + inner, pad + slack, ofLast),
      ])
    }
    const active = target(hop, first)
    brush.strokes(brackets(active, false), sc.accent, hair(1.9, 1.2), closed)
    brush.strokes(brackets(target(hop + 2, last), true), sc.fg, hair(1.9, 1.2), 0.8 * closed)
    const visited = Array.from({ length: Math.min(first.length, hop + 1) }, (_, j): Segment => {
      const { from, to } = first[index(j, first)]
      const middle = (from + to) / 2
      return [...at(middle, 0.45 * pad), ...at(middle, 0.45 * pad + 5 * u)]
    })
    brush.segs(visited, sc.sub, hair(), 0.6)

    const locked = index(hop, first)
    const readout = `TGT ${padNumber(locked + 1)}/${padNumber(first.length)}`
    drawLockReadout(env, brush, readout, text[locked] ?? '', (active.from + active.to) / 2, pad)
  },
})

/** Bundle k of tracks: they cross the `room` from an edge to the lyric, and close up at a bend with vias. */
const tracksFrom = (env: AccentEnv, side: Side, room: number, k: number, P: DecorParams) => {
  const { u, box } = env
  const { seed } = P
  const { breadth, point } = fromEdge(env, side)
  const [from, to] = side === 'l' || side === 'r' ? [box.y0, box.y1] : [box.x0, box.x1]
  const middle = clamp((from + to) / 2, 60 * u, breadth - 60 * u)
  const count = 4 + (P.n % 3)
  const pitch = clamp((to - from) / count, 10 * u, 22 * u)
  const spread = pitch * (0.6 + 0.8 * P.r) // by how much wider they start
  const bend = room * (0.45 + 0.15 * rs(seed, k, 2))

  const traces: Point[][] = []
  const vias: Disc[] = []
  for (let i = 0; i < count; i++) {
    const place = i - (count - 1) / 2
    const end = middle + place * pitch
    const most = room - 34 * u // so that the bend fits in
    const aside = clamp(place * spread + 3 * u * rs(seed, i, 1), -most, most)
    const d = Math.abs(aside)
    const start = clamp(bend - d / 2, 10 * u, room - 14 * u - d)
    traces.push([
      point(-6 * u, end + aside),
      point(start, end + aside),
      point(start + d, end),
      point(room - (i % 2 ? 14 * u : 0), end),
    ])
    if (d > 3 * u) vias.push([...point(start, end + aside), 2.6 * u])
  }
  return { traces, vias }
}

/** Printed circuit tracks run from an edge of the frame to the lyric, and pulses travel along them. */
export const circuit = motif({
  name: '回路',
  tags: ['glitch', 'graphic'],
  w: 0.9,
  layer: 'front',
  settles: true,
  draw(env, brush, P) {
    const { W, H, sc, lt, ltb, u, hair, box } = env
    const { seed } = P
    const gap = 18 * u + 0.05 * Math.min(box.w, box.h)
    const rooms = { l: box.x0, r: W - box.x1, t: box.y0, b: H - box.y1 }
    const roomOf = (side: Side) => rooms[side] - gap
    const sides = (['l', 'r', 't', 'b'] as const).toSorted((a, b) => roomOf(b) - roomOf(a))
    const wanted = P.right ? 'r' : 'l'
    if (roomOf(wanted) > 140 * u) sides.sort((a, b) => Number(b === wanted) - Number(a === wanted))
    const used = sides.slice(0, P.big && roomOf(sides[1]) > 140 * u ? 2 : 1)

    for (const [k, side] of used.entries()) {
      const room = roomOf(side)
      if (room < 70 * u) continue
      const { traces, vias } = tracksFrom(env, side, room, k, P)
      const drawn = traces.map((trace, i) => part(trace, 0, E.inOutCubic((lt - 0.06 * i - 0.1 * k) / 0.6)))
      brush.strokes(drawn, sc.sub, hair(1.3), 0.85)
      const e = E.outExpo((lt - 0.55) / 0.3)
      const ends = (radius: number) => traces.map((trace): Disc => [...trace[3], radius * u * e])
      brush.rings(ends(4), sc.fg, hair(1.2))
      brush.dots(ends(1.6), sc.accent)
      const pierced = vias.map(([x, y, radius]): Disc => [x, y, radius * e])
      brush.rings(pierced, sc.sub, hair(), 0.8)

      const pulses = traces.map((trace, i) => {
        const period = 1.3 + 0.8 * r(seed, i, 5)
        const cycles = (ltb - 0.7) / period - r(seed, i, 6)
        return cycles < 0 ? [] : part(trace, (cycles % 1) - 0.1, cycles % 1)
      })
      brush.strokes(pulses, sc.accent, 2.4 * u, 1, ROUND)
    }
  },
})
