/**
 * What fills a printed page about its lyric: copy to be read, copy too small to be read, dots and stripes.
 */

import type { DrawEnv, TextItem } from '../../contract'
import { clamp, DEG, r, rr, wordSpaced } from '../../core'
import { metrics } from '../../fonts'
import {
  type Brush,
  clipped,
  type Disc,
  fastRow,
  type Polyline,
  type Rect,
  type Segment,
  wrap,
} from '../../kit'
import { rowAdvance } from './kit'

type CopyPrint = Pick<TextItem, 'text' | 'font' | 'size' | 'color' | 'alpha'>

interface Copy {
  /** The middle of the first row, where it begins. */
  x: number
  y: number
  w: number
  rows: number
  /** From row to row. */
  pitch: number
  seed: number
  /** How much of it is there, 0 to 1: the rows come one after another. */
  reveal: number
}

/** A word with the space after it; in a line that mixes scripts, each kana and kanji on its own. */
const WORD_OR_KANJI = /(?:[^\s\u3000-\u30ff\p{sc=Han}]+|\S)\s*/gu

/**
 * A column of copy, justified, that repeats a text over and over; it has paragraphs. A row has as many
 * characters as it would have kana, but words that spaces set apart stay whole.
 */
export const bodyRows = (env: DrawEnv, print: CopyPrint, copy: Copy): void => {
  const { font, size, alpha = 1 } = print
  const { x, y, w, rows, pitch, seed, reveal } = copy
  const units = print.text.match(wordSpaced(print.text) ? WORD_OR_KANJI : /./gu) ?? []
  if (env.pass !== 'main' || !units.length || w < 2 * size) return
  const full = Math.max(2, Math.floor(w / (1.04 * size * metrics.adv(font, 'あ'))))
  let next = seed % units.length
  for (let row = 0; row < Math.min(rows, 80); row++) {
    const shown = clamp(1.2 * reveal * rows - row)
    if (!shown) return
    const ends = row === rows - 1 || r(seed, row, 5) < 0.14 // a paragraph
    const room = ends ? Math.max(2, Math.floor(full * rr(0.3, 0.8, seed, row, 6))) : full
    const letters: string[] = []
    do {
      letters.push(...units[next])
      next = (next + 1) % units.length
    } while (letters.length + [...units[next].trimEnd()].length <= room)
    const text = letters.join('').trimEnd()
    const track = ends ? 0.04 : (w / size - rowAdvance(text, font)) / Math.max(1, [...text].length - 1)
    fastRow(env, { ...print, text, x, y: y + row * pitch, track, alpha: alpha * shown })
  }
}

interface Writing {
  /** From row to row. */
  pitch: number
  seed: number
  /** In columns from the right. */
  vertical?: boolean
  /** How much of it is there, 0 to 1: the rows come one after another. */
  reveal?: number
}

/** Writing too small to be read fills a rectangle: a row is a dashed line. It has paragraphs. */
export const greek = (
  brush: Brush,
  [x, y, w, h]: Rect,
  color: string,
  a: number,
  { pitch, seed, vertical = false, reveal = 1 }: Writing,
): void => {
  const size = pitch / 1.45
  const [length, breadth] = vertical ? [h, w] : [w, h]
  const n = Math.min(160, Math.floor(breadth / pitch))
  const ends = (row: number) => r(seed, row, 3) < 0.12 // a paragraph
  const rows: Segment[] = []
  for (let i = 0; i < n && i < 1.1 * n * reveal; i++) {
    const from = i === 0 || ends(i - 1) ? 1.02 * size : 0
    const to = ends(i) ? length * rr(0.2, 0.75, seed, i, 4) : length
    if (to - from <= size) continue
    const at = (i + 0.5) * pitch
    rows.push(vertical ? [x + w - at, y + from, x + w - at, y + to] : [x + from, y + at, x + to, y + at])
  }
  // One by one: the surface has a quick way for a dashed line that is straight.
  for (const row of rows) {
    brush.segs([row], color, Math.max(1, 0.72 * size), a, { dash: [0.78 * size, 0.24 * size] })
  }
}

/** The dots that lead from an entry to its number, to the right or down, about `step` apart. */
export const leaderDots = ([x0, y0, x1, y1]: Segment, step: number, radius: number): Disc[] => {
  const n = Math.min(200, Math.floor(Math.max(x1 - x0, y1 - y0) / step))
  if (n < 1) return []
  return Array.from({ length: n + 1 }, (_, i) => {
    return [x0 + ((x1 - x0) * i) / n, y0 + ((y1 - y0) * i) / n, radius] as const
  })
}

/**
 * Slanted stripes over a rectangle, each `wide` and as far from the next. A growing `run` moves them to the
 * right.
 */
export const stripes = (
  { ctx }: DrawEnv,
  brush: Brush,
  [x, y, w, h]: Rect,
  color: string,
  wide: number,
  angle = 45,
  run = 0,
): void => {
  const lean = h * Math.tan(angle * DEG)
  const first = x - Math.abs(lean)
  const last = x + w - Math.min(0, lean) // the foot of the stripe that reaches the right edge
  const n = Math.min(160, Math.ceil((last - first) / (2 * wide)) + 2)
  const list = Array.from({ length: n }, (_, i): Polyline => {
    const foot = first + 2 * wide * (i - 1) + wrap(run, 2 * wide)
    return [
      [foot, y + h],
      [foot + wide, y + h],
      [foot + wide + lean, y],
      [foot + lean, y],
    ]
  })
  clipped(ctx, x, y, w, h, () => brush.polys(list, color))
}
