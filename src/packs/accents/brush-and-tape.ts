/** Brush, marker pen and masking tape. */
import type { BBox, Point, Scheme } from '../../contract'
import { contrast, E, lerp, lum, mix, noise1, r, rr, rs, saved } from '../../core'
import { best, CORNERS, firstOK, glyphLines, isVert, placed, ROUND, type Segment } from '../../kit'
import { accent } from './kit'

/** The first of the colours, and the most of it, on which the lyric still reads where it lies twice. */
const legible = (
  { bg, fg }: Scheme,
  colours: string[],
  most: number,
): { color: string; a: number } | null => {
  for (const color of colours) {
    if (contrast(color, bg) < 1.15) continue
    for (let a = most; a >= 0.2; a -= 0.07) {
      const twice = 1 - (1 - a) ** 2
      if (contrast(mix(bg, color, twice), fg) >= 3) return { color, a }
    }
  }
  return null
}

const BRISTLES = 22

/** A broad, dry brush sweeps across behind the lyric and ends in a flick. */
export const brushStroke = accent({
  name: '筆の払い',
  tags: ['emotional', 'editorial', 'pop'],
  w: 1,
  layer: 'back',
  draw({ W, H, sc, lt, short, u }, brush, { seed, right, low, v }) {
    const { accent2, ghostA, ghostB, sub, dim } = sc
    const ink =
      v % 3 === 1
        ? legible(sc, [dim, accent2, sub], 0.9)
        : legible(sc, [sc.accent, accent2, ghostA, ghostB, sub, dim], 0.55)
    if (!ink) return

    const thick = short * rr(0.11, 0.16, seed, 1)
    const middle = H * (0.5 + (low ? 1 : -1) * rr(0, 0.05, seed, 2)) + (H > W ? 0 : 0.1 * thick)
    const ends = [W * rr(0.06, 0.16, seed, 3), W * rr(0.84, 0.95, seed, 4)]
    const tilt = 0.35 * thick * rs(seed, 5)
    const bow = 0.25 * thick * rs(seed, 6)
    const head = E.outCubic(lt / 0.5)

    const thin: Point[][] = []
    const heavy: Point[][] = []
    for (let j = 0; j < BRISTLES; j++) {
      const chance = (salt: number) => r(seed, j, salt)
      const across = j / (BRISTLES - 1) - 0.5
      const rim = 2 * Math.abs(across)
      const from = 0.05 * chance(1) + 0.06 * rim * rim
      const to = Math.min(head, 1 - rim * rr(0.12, 0.4, seed, j, 2) - 0.06 * chance(3))
      const dry = chance(4) < 0.45 ? rr(0.55, 0.9, seed, j, 5) : 2 // where it runs out of ink for a moment
      const wet = dry + 0.03 + 0.05 * chance(6)
      const at = (t: number, k: number): Point => {
        const along = right ? t : 1 - t
        const bent = tilt * (along - 0.5) + bow * Math.sin(Math.PI * along)
        const flick = 1 - 0.55 * t ** 3
        return [
          lerp(ends[0], ends[1], along),
          middle + bent + across * thick * flick + 0.8 * u * rs(seed, j, k, 8),
        ]
      }
      const strokes: Point[][] = [[], []]
      for (let k = 0; k <= 26; k++) {
        const t = lerp(from, to, k / 26)
        if (t < dry) strokes[0].push(at(t, k))
        else if (t > wet) strokes[1].push(at(t, k))
      }
      if (to > from) (rim > 0.6 || chance(7) < 0.3 ? thin : heavy).push(...strokes)
    }
    brush.strokes(thin, ink.color, (1.3 * thick) / BRISTLES, ink.a, ROUND)
    brush.strokes(heavy, ink.color, (2.2 * thick) / BRISTLES, ink.a, ROUND)
  },
})

/** The band that a marker has left on a line of glyphs when `e` of its swipe is done. */
const markerBand = (
  line: readonly Pick<BBox, 'x0' | 'y0' | 'x1' | 'y1'>[],
  upright: boolean,
  e: number,
  u: number,
  seed: number,
): Point[] => {
  const x0 = Math.min(...line.map((glyph) => glyph.x0))
  const x1 = Math.max(...line.map((glyph) => glyph.x1))
  const y0 = Math.min(...line.map((glyph) => glyph.y0))
  const y1 = Math.max(...line.map((glyph) => glyph.y1))
  const thick = upright ? x1 - x0 : y1 - y0
  const [first, last] = upright ? [y0, y1] : [x0, x1]
  const from = first - 0.12 * thick
  const to = lerp(from, last + 0.12 * thick, e)
  const slant = 0.18 * thick
  /** An edge of the band: `across` the text, from one place along it to another. */
  const edge = (across: number, a: number, b: number, salt: number) =>
    Array.from({ length: 15 }, (_, i): Point => {
      const along = lerp(a, b, i / 14)
      const at = across + 1.5 * u * noise1((4 * i) / 14 + salt, seed)
      return upright ? [at, along] : [along, at]
    })
  const [high, deep] = upright
    ? [x1 + 0.06 * thick, x0 + 0.52 * thick]
    : [y0 + 0.46 * thick, y1 + 0.06 * thick]
  return [...edge(high, from + slant, to, 0), ...edge(deep, e < 1 ? to : to - slant, from, 9)]
}

/** A marker pen swipes over the lower half of every line of the lyric, which stays sharp. */
export const highlightMark = accent({
  name: '蛍光マーカー',
  tags: ['pop', 'editorial', 'emotional'],
  w: 1,
  layer: 'front',
  draw({ ctx, sc, lt, u, box, dark }, brush, { seed }) {
    const { bg, fg, accent2, ghostA, ghostB, sub } = sc
    const lightens = lum(fg) > lum(bg)
    const colours = [sc.accent, accent2, ghostA, ghostB, sub].filter((c) => {
      return lightens ? lum(c) > lum(bg) + 0.06 : lum(c) < lum(bg) - 0.06
    })
    if (!colours.length) return
    const strong = colours.find((c) => contrast(c, fg) >= 1.6)
    const color = strong ?? best(colours, fg)

    const upright = isVert(box)
    const glyphs = glyphLines(box)
    const lines = glyphs.length ? glyphs : [[box]] // a lyric of several items has one box in all
    const bands: Point[][] = []
    for (const [m, line] of lines.slice(0, 4).entries()) {
      const e = E.inOutCubic((lt - 0.1 - 0.22 * m) / 0.4)
      if (e > 0) bands.push(markerBand(line, upright, e, u, seed))
    }
    saved(ctx, () => {
      ctx.globalCompositeOperation = lightens ? 'screen' : 'multiply'
      brush.polys(bands, color, (dark ? 0.6 : 0.62) * (strong ? 1 : 0.7))
    })
  },
})

/** Strips of masking tape, plain or printed, hold the lyric by its corners. */
export const tapePieces = accent({
  name: 'マスキングテープ',
  tags: ['pop', 'emotional', 'editorial'],
  w: 0.9,
  layer: 'front',
  draw({ ctx, sc, lt, short, u, box, dark }, brush, P) {
    const { seed } = P
    const length = 0.115 * short * (0.9 + 0.2 * P.r)
    const width = 0.4 * length
    const [halfL, halfW] = [length / 2, width / 2]
    const second = firstOK([sc.accent2], (c) => contrast(c, sc.bg) > 1.6, sc.sub)
    const color = [second, sc.accent, sc.sub][P.v % 3]
    const diagonal = P.right ? -1 : 1 // 1: from the upper left to the lower right
    const corners = CORNERS.filter(([sx, sy]) => P.big || sx * sy === diagonal)

    for (const [m, [sx, sy]] of corners.entries()) {
      const e = E.outCubic((lt - 0.08 - 0.1 * m) / 0.25)
      if (e <= 0) continue
      /** A torn end, from the top down. */
      const end = (side: number, salt: number) =>
        Array.from({ length: 6 }, (_, i): Point => {
          const notch = i % 2 ? 3 * u : 0
          return [side * (halfL - notch) + 2 * u * rs(seed, m, i, salt), (width * i) / 5 - halfW]
        })
      const x = (sx < 0 ? box.x0 : box.x1) + 0.55 * width * sx
      const y = (sy < 0 ? box.y0 : box.y1) + 0.55 * width * sy
      const turn = 10 * rs(seed, m, 1) + 10 * sx * (1 - e) - 40 * sx * sy
      placed(ctx, x, y, turn, 1.2 - 0.2 * e, () => {
        brush.polys([[...end(-1, 2), ...end(1, 3).reverse()]], color, 0.62 * e)
        if (P.v % 3 === 1) return
        const stripes: Segment[] = [] // they rise at 45 degrees
        const inner = halfL - 3 * u
        for (let foot = -halfL - width; foot < halfL + width; foot += 9 * u) {
          const [from, to] = [Math.max(foot, -inner), Math.min(foot + width, inner)]
          if (from < to) stripes.push([from, halfW - (from - foot), to, halfW - (to - foot)])
        }
        brush.segs(stripes, dark ? sc.bg : sc.fg, 2 * u, 0.14 * e)
      })
    }
  },
})
