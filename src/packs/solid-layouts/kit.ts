/**
 * What the solid layouts have in common: rows of glyphs that each become a thing, and print on faces seen at
 * an angle.
 */
import type { BBox, Cut, DrawEnv, FontKey, Point, Scheme, TextItem } from '../../contract'
import { clamp, isLatin, isPunct, isSmallKana, lerp, mix, saved } from '../../core'
import { metrics, pool } from '../../fonts'
import {
  arcPts,
  type Brush,
  box,
  darkOf,
  distinct,
  flat,
  furniture,
  hasLatin,
  kanaReading,
  lightOf,
  lineNo,
  miAt,
  type Print,
  plateHold,
  type Rect,
  rectPts,
  remaining,
  shortSide,
  strip,
  wholeLine,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layoutText } from '../../text'

// ---------------------------------------------------------------------------------------------- the lyric

/**
 * The glyphs of rows in cells of one size. `across` and `down` lead from the middle of the rows to the
 * cell's, in cells.
 */
export const gridCells = (rows: readonly string[]) =>
  rows
    .flatMap((row, r) =>
      [...row].map((ch, j, { length }) => {
        return { ch, row: r, j, across: j - (length - 1) / 2, down: r - (rows.length - 1) / 2 }
      }),
    )
    .filter(({ ch }) => ch !== ' ')
    .map((cell, i) => ({ ...cell, i }))

/** How many cells the longest row has, empty ones too. */
export const longestOf = (rows: readonly string[]): number => Math.max(...rows.map((row) => [...row].length))

/** A glyph's advance in em. Between words it is the same in every face. */
export const glyphAdvance = (font: FontKey, ch: string): number => (ch === ' ' ? 0.34 : metrics.adv(font, ch))

/**
 * A row's glyphs as things side by side, each with the room that its advance takes, times `pitch`. All in em.
 */
export const sideBySide = (row: string, font: FontKey, pitch: number, sizeOf = (_ch: string) => 1) => {
  let length = 0
  const slots = [...row].map((ch, i) => {
    const size = sizeOf(ch)
    const w = pitch * size * glyphAdvance(font, ch)
    length += w
    return { ch, i, size, at: length - w / 2 }
  })
  /** `at` is where its middle lies, from the row's own middle. */
  const things = slots.filter(({ ch }) => ch !== ' ').map((slot) => ({ ...slot, at: slot.at - length / 2 }))
  return { length, things }
}

/** How far each glyph's ink reaches, roughly, from the text's middle: across and down, both positive. */
export const inkCorners = (it: TextItem): Point[] =>
  layoutText(it).map(({ x, y, w, h }) => [Math.abs(x) + 0.42 * w, Math.abs(y) + 0.42 * h])

/** How a lyric in kana is read. */
export const readingOf = ({ text }: Pick<Cut, 'text'>): string | null =>
  hasLatin(text) ? null : kanaReading(text)

/** More copy for another side of the thing: the whole line, how it reads, or else its number. */
export const sideCopy = (cut: Cut): string => {
  const line = wholeLine(cut)
  return line ? flat(line) : (readingOf(cut) ?? `No.${lineNo(cut)}`)
}

/** The size of that copy, and of other small print. */
export const copySize = (env: DrawEnv): number => clamp(0.024 * shortSide(env), 13, 32)

/** The copy, or so many of its characters with an ellipsis as the last. */
export const cutAfter = (text: string, most: number): string => {
  const characters = [...text]
  return characters.length > most ? `${characters.slice(0, most - 1).join('')}…` : text
}

/** Glyphs for fillers and decoys: the line's own, and a third of its script's common ones. */
export const poolOf = ({ lineText, text }: Pick<Cut, 'lineText' | 'text'>): string[] => [
  ...[...strip(lineText + text)].filter((ch) => !isPunct(ch) && !isSmallKana(ch) && !isLatin(ch)),
  ...[...pool('hira')].filter((_, i) => i % 3 === 0),
]

// ------------------------------------------------------------------------------------------------- the clock

/** The timing of text on a thing: it enters `from` seconds into the cut, and no hold carries it off. */
export const carriedFrom = (env: DrawEnv, from: number) => ({ mi: miAt(env, from), noHold: plateHold(env) })

/** When a movement of so many seconds that eases out is as good as done. */
export const settled = (seconds: number): number => 0.6 * seconds

/** The motion index of the glyph that comes last, where `miOf` gives that of a row's glyph i. */
export const lastMi = (rows: readonly string[], miOf: (row: number, i: number) => number): number =>
  Math.max(...rows.map((text, row) => miOf(row, [...text].length - 1)))

/**
 * The cut's end on the layout's clock. A thing that takes the lyric away by itself counts back from here, so
 * that in a hurried cut it doesn't leave before it has come.
 */
export const endOf = ({ cut, pace }: DrawEnv): number => cut.dur * pace

/**
 * The `buildUp` of such a thing, whose lyric `stands` after so many seconds: if it `leaves` for longer than
 * the cut's exit takes, the lyric must be there so much earlier.
 */
export const beforeLeaving = ({ cut }: DrawEnv, stands: number, leaves: number): number =>
  stands + Math.max(0, leaves - cut.outDur)

// ----------------------------------------------------------------------------------------------- the colours

/** Paints for the things about the lyric, which fade as the cut leaves. */
export const fadingBrush = (env: DrawEnv, print?: Print): Brush =>
  furniture(env, print).fainter(remaining(env))

/** A colour of the thing's, as its sides have it: lit above 0, in the shade below. */
export const shade = (sc: Scheme, colour: string, s: number): string =>
  mix(colour, s < 0 ? darkOf(sc) : lightOf(sc), Math.min(0.9, Math.abs(s)))

/** What toys are painted in: the scheme's colours that stand out from its ground. */
export const objCols = ({ bg, fg, ink, sub, accent, accent2 }: Scheme): string[] => {
  const found = distinct([accent, fg, accent2, ink, sub], bg, 1.7)
  return found.length ? found : [fg]
}

// ------------------------------------------------------------------------------------------- thick letters

/** The look of a glyph that is fattened by a stroke so many pixels wide, all in one colour. */
export const fattened = (stroke: number, color: string) => ({
  color,
  stroke,
  strokeColor: color,
  strokeUnder: true,
})

// ----------------------------------------------------------------------------------------------- the faces

/**
 * How a flat face lies in the frame: where one step right on it leads to, and one step down; then its origin.
 */
export type Face = readonly [xx: number, xy: number, yx: number, yy: number, x: number, y: number]

/** Points of a face, in the frame. */
export const onFace = ([a, b, c, d, e, f]: Face, points: readonly Point[]): Point[] =>
  points.map(([x, y]) => [a * x + c * y + e, b * x + d * y + f])

/** Draws what lies flat on a face, about its origin. */
export const printed = <R>({ ctx }: Pick<DrawEnv, 'ctx'>, face: Face, draw: () => R): R =>
  saved(ctx, () => {
    ctx.transform(...face)
    return draw()
  })

/**
 * Draws an item of lyric flat on a face, about its origin. Returns the upright box around it in the frame, or
 * null while it doesn't show.
 */
export const lyricOn = (env: DrawEnv, face: Face, it: TextItem): BBox | null => {
  const [, , , , x, y] = face
  const { ctx } = env
  // Its motion may go by where it is in the frame: there it is drawn, and the face is laid about that place.
  const shown = printed(env, face, () => {
    ctx.translate(-x, -y)
    return mainDraw(env, { ...it, x: it.x + x, y: it.y + y })
  })
  if (!shown) return null
  const { x0, y0, x1, y1 } = shown
  const corners = onFace(face, rectPts(x0 - x, y0 - y, x1 - x0, y1 - y0))
  const [xs, ys] = [corners.map(([cx]) => cx), corners.map(([, cy]) => cy)]
  return box(Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys))
}

// -------------------------------------------------------------------------------------------- the outlines

/** A line of points to travel along: its length, and the place and direction at a distance from its start. */
export const travel = (points: readonly Point[]) => {
  const ends = [0]
  for (const [i, [x, y]] of points.slice(1).entries()) {
    ends.push(ends[i] + Math.hypot(x - points[i][0], y - points[i][1]))
  }
  const length = ends[ends.length - 1]
  return {
    length,
    at(distance: number) {
      const s = clamp(distance, 0, length)
      const next = ends.findIndex((end) => end >= s)
      const i = Math.max(1, next)
      const [[x0, y0], [x1, y1]] = [points[i - 1], points[i]]
      const f = (s - ends[i - 1]) / Math.max(1e-9, ends[i] - ends[i - 1])
      return { x: lerp(x0, x1, f), y: lerp(y0, y1, f), angle: Math.atan2(y1 - y0, x1 - x0) }
    },
  }
}

/** The outline of a rectangle with round corners, clockwise from the right end of its upper edge. */
export const roundedRect = ([x, y, w, h]: Rect, radius: number, steps = 5): Point[] => {
  const r = Math.min(radius, w / 2, h / 2)
  return [
    ...arcPts(x + w - r, y + r, r, -90, 0, steps),
    ...arcPts(x + w - r, y + h - r, r, 0, 90, steps),
    ...arcPts(x + r, y + h - r, r, 90, 180, steps),
    ...arcPts(x + r, y + r, r, 180, 270, steps),
  ]
}

/** The shape drawn clockwise. In one path, shapes that turn opposite ways would cut holes into each other. */
export const clockwise = (shape: readonly Point[]): Point[] => {
  const turn = shape.reduce((sum, [x, y], i) => {
    const [nextX, nextY] = shape[(i + 1) % shape.length]
    return sum + x * nextY - nextX * y
  }, 0)
  return turn < 0 ? [...shape].reverse() : [...shape]
}
