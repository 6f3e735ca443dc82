/** What the pack's printed things have in common: their paper, the lyric set on it, and what else it says. */
import type { Cut, DrawEnv, Scheme, TextItem } from '../../contract'
import { clamp, contrast, E, fmtTime, lum, mix, padNumber, wordSpaced } from '../../core'
import {
  altCopy,
  type Brush,
  brk,
  darkest,
  faceCache,
  flat,
  lightest,
  type Polyline,
  placed,
  plateCol,
  type Rect,
  ramp,
  restBox,
  shortSide,
  textOnPlate,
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

/**
 * The thin edge that a thing of a colour needs where it would be lost on the ground; none where it stands
 * out.
 */
export const edgeOf = (colour: string, sc: Scheme): string | null =>
  contrast(colour, sc.bg) < 1.4 ? mix(colour, textOnPlate(colour, sc), 0.35) : null

/** Fills the shape that `paint` draws as the shadow of something flat, which falls `depth` down. */
export const castShadow = (
  { ctx, sc }: DrawEnv,
  depth: number,
  paint: (colour: string, a: number) => void,
): void => placed(ctx, 0.6 * depth, depth, 0, 1, () => paint(darkestOf(sc), lum(sc.bg) > 0.5 ? 0.22 : 0.5))

/** Lays something flat on the ground, given by its rectangle or its corners: shadow, colour and edge. */
export const layFlat = (
  env: DrawEnv,
  brush: Brush,
  shape: Rect | Polyline,
  colour: string,
  depth = 0.012 * shortSide(env),
): void => {
  const isRect = (given: Rect | Polyline): given is Rect => typeof given[0] === 'number'
  const paint = (c: string, a = 1) =>
    isRect(shape) ? brush.rects([shape], c, a) : brush.polys([shape], c, a)
  const edge = edgeOf(colour, env.sc)
  const width = Math.max(1, 0.0014 * shortSide(env))
  castShadow(env, depth, paint)
  paint(colour)
  if (!edge) return
  if (isRect(shape)) brush.frames([shape], edge, width)
  else brush.stroke(shape, edge, width, 1, { close: true })
}

// --------------------------------------------------------------------------------------------- the lyric

type Unset = Omit<TextItem, 'size' | 'x' | 'y'>

const blocks = faceCache<{ text: string; size: number }>('blocks of print', 600)

const setInto = (it: Unset, w: number, h: number, most: number) => {
  const sizeOf = (text: string) => fitSize(text, it.font, w, h, { ...it, text })
  const text = it.text.trim()
  const n = glyphCount(text)
  let best = { text, size: sizeOf(text) }
  let bestScore = best.size
  const parts = it.vertical ? n / 2 : n // two columns of one glyph would be read from the left
  for (let per = 2; per <= Math.min(most, parts); per++) {
    const broken = brk(text, Math.ceil(n / per))
    const lines = broken.split('\n')
    if (lines.length < 2 || lines.length > most) continue
    const size = sizeOf(broken)
    const lone = n > 2 && lines.some((line) => glyphCount(line) < 2)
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

/**
 * Text in the middle of a rectangle, in the columns in which it comes out largest; English stands in rows.
 * `above` is how much of the height that it leaves free lies over it.
 */
export const inColumns = <I extends Unset>(
  it: I,
  [x, y, w, h]: Rect,
  columns: number,
  most?: number,
  above = 0.5,
): I & { size: number; x: number; y: number } => {
  const rows = wordSpaced(it.text)
  const lead = rows ? 1.2 : it.lead
  const set = fittedLines(
    rows ? { ...it, lead } : { ...it, vertical: true, align: 'left' },
    w,
    h,
    rows ? 4 : columns,
    most,
  )
  const block = { ...set, x: x + w / 2, y: 0 }
  const { y0, y1 } = restBox(block)
  return { ...block, y: y - y0 + above * (h - (y1 - y0)) }
}

/** The pieces of a lyric that a plan has found, or the lyric whole where it found none. */
export const piecesOr = (pieces: readonly string[], text: string): string[] => {
  const filled = pieces.map(flat).filter(Boolean)
  return filled.length ? filled : [flat(text)]
}

// --------------------------------------------------------------------------------- what else the print says

/** The line's number, as a number and as "03". The title card counts as the first line. */
export const lineN = ({ line }: Pick<Cut, 'line'>): number => Math.max(0, Math.trunc(line)) + 1
export const lineNo = (cut: Pick<Cut, 'line'>): string => padNumber(lineN(cut))

/**
 * More copy to go with the lyric: the whole line, where the cut is a part of it, its note, or how it reads.
 */
export const deckCopy = (cut: Cut): string | null => {
  const copy = altCopy(cut)
  return copy && flat(copy)
}

/** "No.03  ／  00:12.50  ／  7字" */
export const metaLine = ({ line, start, text }: Cut): string =>
  [`No.${lineNo({ line })}`, fmtTime(start), glyphCount(text) + (wordSpaced(text) ? ' CHARS' : '字')].join(
    '  ／  ',
  )

const KANJI = [...'〇一二三四五六七八九']

/** "二十一"; from a hundred on in digits. */
export const kanjiNum = (n: number): string => {
  const whole = Math.max(0, Math.trunc(n))
  if (whole < 10) return KANJI[whole]
  if (whole > 99) return String(whole)
  const [tens, ones] = [Math.floor(whole / 10), whole % 10]
  return `${tens > 1 ? KANJI[tens] : ''}十${ones ? KANJI[ones] : ''}`
}

/**
 * The times of the main pass. Windows that open over the lyric go by these, so that they cut its colour
 * ghosts, which lag, just as they cut the lyric.
 */
export const steady = ({ ltb, cut }: Pick<DrawEnv, 'ltb' | 'cut'>) => ({
  lt: ltb,
  pOut: cut.outDur > 0 ? clamp((ltb - cut.dur + cut.outDur) / cut.outDur) : 0,
})

/**
 * How far paper is open that opens `from` seconds into the cut, for `takes`, and shuts within a part of the
 * exit.
 */
export const openness = (
  env: Pick<DrawEnv, 'ltb' | 'cut'>,
  from: number,
  takes: number,
  [shuts, shut]: readonly [from: number, to: number],
): number => {
  const { lt, pOut } = steady(env)
  return E.inOutCubic(ramp(lt, from, takes)) * (1 - E.inOutCubic(ramp(pOut, shuts, shut - shuts)))
}
