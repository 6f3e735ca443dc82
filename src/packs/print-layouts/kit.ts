/** What the pack's printed things have in common: their paper, the lyric set on it, and what else it says. */
import type { Cut, DrawEnv, FontKey, Point, Scheme, TextItem } from '../../contract'
import { clamp, contrast, E, fmtTime, lum, mix, sum } from '../../core'
import { metrics } from '../../fonts'
import {
  altCopy,
  type Brush,
  brk,
  darkest,
  faceCache,
  flat,
  hasLatin,
  lightest,
  lineNo,
  placed,
  plateCol,
  type Rect,
  ramp,
  restBox,
  shortSide,
  splitK,
  textOnPlate,
  wholeLine,
} from '../../kit'
import { fitSize, glyphCount, TYPESET } from '../../text'

// --------------------------------------------------------------------------------------------- the paper

const colours = ({ bg, fg, ink, sub, accent, accent2, dim }: Scheme): string[] =>
  [bg, fg, ink, sub, accent, accent2, dim].filter(Boolean)

export const lightestOf = (sc: Scheme): string => lightest(...colours(sc))
export const darkestOf = (sc: Scheme): string => darkest(...colours(sc))

/** White paper, as far as the scheme has any, and the colours that it is printed in. */
export const paperOf = (sc: Scheme) => {
  const fill = lightestOf(sc)
  const text = textOnPlate(fill, sc)
  return {
    fill,
    text,
    accent: plateCol([sc.accent, sc.accent2, sc.ink], sc, fill, 2),
  }
}

/** The edge of white paper that would be lost on the ground; none where it stands out. */
export const paperEdge = (sc: Scheme): string | null => {
  const { fill, text } = paperOf(sc)
  return contrast(fill, sc.bg) < 1.4 ? mix(fill, text, 0.35) : null
}

/** The same for a thing of any colour with less than the `least` contrast: `tint` of it in the lyric's. */
export const faintEdge = (colour: string, { bg, fg }: Scheme, least: number, tint = 0.4): string | null =>
  contrast(colour, bg) < least ? mix(fg, colour, tint) : null

/** Fills the shape that `paint` draws as the shadow of something flat, which falls so far right and down. */
export const castShadow = (
  { ctx, sc }: DrawEnv,
  [right, down]: Point,
  paint: (colour: string, a: number) => void,
): void => placed(ctx, right, down, 0, 1, () => paint(darkestOf(sc), lum(sc.bg) > 0.5 ? 0.22 : 0.5))

/** The shadow of a rectangle, which falls `depth` down. */
export const dropShadow = (env: DrawEnv, brush: Brush, rect: Rect, depth = 0.012 * shortSide(env)): void =>
  castShadow(env, [0.6 * depth, depth], (colour, a) => brush.rects([rect], colour, a))

/** Lays something flat on the ground, over its shadow. */
export const layFlat = (env: DrawEnv, brush: Brush, rect: Rect, colour: string, depth?: number): void => {
  dropShadow(env, brush, rect, depth)
  brush.rects([rect], colour)
}

/** White paper, with its edge where it needs one. */
export const drawPaper = (sc: Scheme, brush: Brush, rect: Rect): void => {
  const edge = paperEdge(sc)
  brush.rects([rect], paperOf(sc).fill)
  if (edge) brush.frames([rect], edge, 1.2)
}

/** Lays it down over its shadow. */
export const layPaper = (env: DrawEnv, brush: Brush, rect: Rect, depth?: number): void => {
  dropShadow(env, brush, rect, depth)
  drawPaper(env.sc, brush, rect)
}

// --------------------------------------------------------------------------------------------- the lyric

/** How many cells of a column upright glyphs take. A space between words takes a part of one. */
export const columnCells = (text: string): number => glyphCount(text) + 0.3 * (text.split(' ').length - 1)

/** How wide a row is without any letter spacing, in em. */
export const rowAdvance = (text: string, font: FontKey | undefined): number =>
  sum([...text].map((ch) => metrics.adv(font, ch)))

/** So many characters from a text's beginning. */
export const firstOf = (text: string, n: number): string => [...text].slice(0, n).join('')

type Unset = Omit<TextItem, 'size' | 'x' | 'y'>

const blocks = faceCache<{ text: string; size: number }>(600)

const setInto = (it: Unset, w: number, h: number, most: number) => {
  const sizeOf = (setting: string) => fitSize(setting, it.font, w, h, { ...it, text: setting })
  const text = it.text.trim()
  const n = glyphCount(text)
  let best = { text, size: sizeOf(text) }
  let bestScore = best.size
  for (let count = 2; count <= Math.min(most, n); count++) {
    const broken = wordwiseLines(text, Math.ceil(n / count))
    const lines = broken.split('\n')
    if (lines.length > most) continue
    const size = sizeOf(broken)
    const lone = lines.length > 1 && n > 2 && lines.some((line) => glyphCount(line) < 2)
    const score = size * (1 - 0.06 * (lines.length - 1)) * (lone ? 0.8 : 1)
    if (score <= bestScore) continue
    bestScore = score
    best = { text: broken, size }
  }
  return best
}

/**
 * The item broken into the lines, at most `lines`, in which it comes out largest in w x h, and at that size,
 * but no larger than `most`. Of vertical text the lines are columns.
 */
export const fittedLines = <I extends Unset>(
  it: I,
  w: number,
  h: number,
  lines: number,
  most = Number.POSITIVE_INFINITY,
): I & { size: number } => {
  const { text, font, track, lead, vertical, sx } = it
  const key = [text, font, track, lead, vertical, sx, Math.trunc(w), Math.trunc(h), lines, TYPESET].join('|')
  const set = blocks.getOrMake(key, () => setInto(it, w, h, lines))
  return { ...it, text: set.text, size: Math.min(most, set.size) }
}

/** The same for text set in columns, which begin at its y; with the width and the height that it takes. */
export const fittedColumns = <I extends Unset>(
  it: I,
  w: number,
  h: number,
  columns: number,
  most?: number,
) => {
  const set = { ...it, text: flat(it.text), vertical: true, align: 'left' as const }
  const block = fittedLines(set, w, h, columns, most)
  const taken = restBox({ ...block, x: 0, y: 0 })
  return { block, w: taken.w, h: taken.h }
}

/** The pieces of a lyric that a plan has found, or the lyric whole where it found none. */
export const piecesOr = (pieces: readonly string[], text: string): string[] =>
  (pieces.length ? pieces : [text.trim()]).filter(Boolean)

// --------------------------------------------------------------------------------- what else the print says

/**
 * More copy to go with the lyric: the whole line, where the cut is a part of it, its note, or how it reads.
 */
export const deckCopy = (cut: Cut): string | null => {
  const line = wholeLine(cut)
  return line ? flat(line) : altCopy(cut)
}

/** "No.03  ／  00:12.50  ／  7字" */
export const metaLine = ({ line, start, text }: Cut): string =>
  [`No.${lineNo({ line })}`, fmtTime(start), glyphCount(text) + (hasLatin(text) ? ' CHARS' : '字')].join(
    '  ／  ',
  )

const KANJI_DIGITS = [...'〇一二三四五六七八九']

/** "二十一"; from a hundred on in digits. */
export const kanjiNum = (n: number): string => {
  const whole = Math.max(0, Math.trunc(n))
  if (whole < 10) return KANJI_DIGITS[whole]
  if (whole > 99) return String(whole)
  const [tens, ones] = [Math.floor(whole / 10), whole % 10]
  return `${tens > 1 ? KANJI_DIGITS[tens] : ''}十${ones ? KANJI_DIGITS[ones] : ''}`
}

/**
 * When the lyric lies free under something that opens `from` seconds into the cut, for `takes`. It slows down
 * towards its end, and in the last quarter of its time uncovers only margins.
 */
export const uncoveredAt = (from: number, takes: number): number => from + 0.75 * takes

/**
 * How far paper is open that opens `from` seconds into the cut, for `takes`, and shuts within a part of the
 * exit. It goes by the times of the main pass, and so cuts the colour ghosts, which lag, just as the lyric.
 */
export const openness = (
  { ltb, pace, cut }: Pick<DrawEnv, 'ltb' | 'pace' | 'cut'>,
  from: number,
  takes: number,
  [shuts, shut]: readonly [from: number, to: number],
): number => {
  const pOut = cut.outDur > 0 ? clamp((ltb / pace - cut.dur + cut.outDur) / cut.outDur) : 0
  return E.inOutCubic(ramp(ltb, from, takes)) * (1 - E.inOutCubic(ramp(pOut, shuts, shut - shuts)))
}

/** The text in k pieces, or in fewer when its words don't part. The whole pack judges word by word. */
export const wordwiseChunks = (text: string, k: number): string[] => splitK(text, k, { byWord: true })

/** The same, if need be by force; a word with a Latin letter in it stays whole all the same. */
export const forcedChunks = (text: string, k: number): string[] =>
  splitK(text, k, { atLeast: k, byWord: true })

/** Balanced lines of about `per` glyphs, by the same rule. */
export const wordwiseLines = (text: string, per: number): string => brk(text, per, { byWord: true })
