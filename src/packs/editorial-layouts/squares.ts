/** One glyph a square: in a grid, on manuscript paper. */
import type { DrawEnv } from '../../contract'
import { clamp, E, isKanji, isPunct, isSmallKana, padNumber } from '../../core'
import {
  arrivalOf,
  box,
  evenLines,
  flat,
  furniture,
  isPort,
  lineNo,
  part,
  presence,
  ramp,
  rectPts,
  remaining,
  type Segment,
  shortSide,
  strip,
  textOnPlateTwoTone,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { turnInColumn } from './kit'

/** The glyph that stands out: one of the kanji, or else of those that are neither marks nor small. */
const keyGlyphOf = (glyphs: string[], choice: number): number => {
  const all = glyphs.map((_, i) => i)
  const kanji = all.filter((i) => isKanji(glyphs[i]))
  const letters = all.filter((i) => !isPunct(glyphs[i]) && !isSmallKana(glyphs[i]))
  const pool = [kanji, letters].find(({ length }) => length) ?? all
  return pool[choice % pool.length]
}

/**
 * The lyric in even rows of squares; a word that spaces set apart stays whole. A square holds the number of
 * its glyph, and none between words and after a row's end.
 */
const squaresOf = (env: DrawEnv) => {
  const lyric = flat(env.cut.text)
  const n = Math.max(1, [...lyric].length)
  const most = isPort(env) ? (n <= 8 ? 4 : 5) : n <= 10 ? 10 : 8
  const lines = evenLines(lyric, Math.ceil(n / Math.ceil(n / most))).map((line) => [...line])
  const columns = Math.max(...lines.map(({ length }) => length))
  let placed = 0
  const squares = lines.flatMap((line) =>
    Array.from({ length: columns }, (_, i) => (line[i]?.trim() ? placed++ : null)),
  )
  return { rows: lines.length, columns, squares }
}

const SQUARE_WAIT = 0.03 // seconds from square to square
const PLATE_TAKES = 0.28
const plateFrom = (square: number): number => SQUARE_WAIT * square + 0.08

/**
 * The glyphs stand in the squares of a grid that is drawn one after another; one square is full of colour.
 */
export const gridCells = layout({
  name: '升目',
  tags: ['graphic', 'editorial', 'pop'],
  fits: (n) => n >= 2 && n <= 18,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    gap: rng.pick([0, 0, 0.1, 0.16]), // between the squares, × their side
    acc: rng.int(0, 99), // chooses the coloured one
    fill: rng.pick(['outline', 'outline', 'ink']),
    nums: rng.chance(0.6),
  }),

  buildUp(env) {
    const { acc, fill } = env.cut.params
    const glyphs = [...strip(env.cut.text)]
    const last = squaresOf(env).squares.indexOf(fill === 'ink' ? glyphs.length - 1 : keyGlyphOf(glyphs, acc))
    // A glyph in the ground's colour is seen only on its plate, which is full when half its time is over.
    const plated = plateFrom(last) + PLATE_TAKES / 2
    return Math.max(plated, arrivalOf(env, glyphs.length - 1))
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, gap, acc, fill, nums } = cut.params
    const glyphs = [...strip(cut.text)]
    if (!glyphs.length) return null
    const { rows, columns, squares } = squaresOf(env)
    const [wide, high] = [columns, rows].map((count) => count + (count - 1) * gap) // sides
    const side = Math.min((0.86 * W) / wide, (0.72 * H) / high, 0.3 * shortSide(env))
    const [left, top] = [(W - wide * side) / 2, (H - high * side) / 2]
    const key = keyGlyphOf(glyphs, acc)
    const plateOf = (glyph: number) => (glyph === key ? sc.accent : fill === 'ink' ? sc.ink : null)
    const place = (square: number) => {
      const pitch = side * (1 + gap)
      return [left + (square % columns) * pitch, top + Math.floor(square / columns) * pitch]
    }

    const number = Math.max(10, 0.1 * side)
    const brush = furniture(env, { size: number, track: 0 })
    for (const [i, glyph] of squares.entries()) {
      const drawn = presence(env, E.inOutCubic, 0.35, SQUARE_WAIT * i)
      if (drawn <= 0) continue
      const [x, y] = place(i)
      const empty = glyph === null
      const plate = empty ? null : plateOf(glyph)
      if (plate) {
        const full = side * E.outBack(ramp(lt, plateFrom(i), PLATE_TAKES), 1.6) * remaining(env)
        const inset = (side - full) / 2
        env.rect(x + inset, y + inset, full, full, plate, 1, glyph === key)
      }
      const rim = [...rectPts(x, y, side, side), [x, y] as const]
      brush.stroke(
        part(rim, 0, drawn),
        empty ? sc.sub : sc.fg,
        Math.max(1.5, 0.012 * side),
        empty ? 0.35 : 0.9,
      )
      if (nums && !empty) {
        const color = plate ? textOnPlateTwoTone(plate, sc) : sc.sub
        const alpha = 0.85 * clamp(1.5 * drawn - 0.5)
        brush.label(padNumber(glyph + 1), x + 0.6 * number, y + 1.1 * number, { color, alpha })
      }
    }

    const boxes = glyphs.map((text, i) => {
      const [x, y] = place(squares.indexOf(i))
      const plate = plateOf(i)
      const color = plate ? textOnPlateTwoTone(plate, sc) : sc.fg
      const middle = { x: x + side / 2, y: y + 0.52 * side }
      return mainDraw(env, { text, font, size: 0.64 * side, ...middle, color, plate, mi: i })
    })
    return boxes.reduce(unionBB, null) ?? box(left, top, W - left, H - top)
  },
})

/** How far small kana and stops move towards the upper right of their square, × its side. */
const towardsCorner = (ch: string): number => (isSmallKana(ch) ? 0.1 : '、。，．'.includes(ch) ? 0.28 : 0)

/** The sheet, and the lyric in its `lines`. Columns count from the right; writing begins in the `first`. */
const sheetOf = (env: DrawEnv<{ indent: boolean; pad: number }>) => {
  const { W, H, cut } = env
  const { indent, pad } = cut.params
  const lyric = `${indent ? '\u3000' : ''}${flat(cut.text)}`
  const count = [...lyric].length
  const most = isPort(env) ? 14 : 10
  const spare = count < most ? 1 : 0
  const wanted = Math.max(7, Math.ceil(count / Math.max(1, Math.ceil(count / most))) + spare)
  const lines = evenLines(lyric, wanted).map((line) => [...line.trim()])
  if (indent) lines[0].unshift('\u3000') // put back: breaking between words trims it off
  const written = lines.length
  const rows = Math.max(wanted, ...lines.map(({ length }) => length)) // words stay whole
  const side = Math.min((0.78 * H) / rows, (0.9 * W) / ((written + 2) * 1.3))
  const pitch = 1.3 * side
  const columns = Math.max(written + 2, Math.min(Math.floor((0.92 * W) / pitch), written + 2 * pad))
  const first = Math.floor((columns - written) / 2)
  const [width, height] = [columns * pitch - 0.3 * side, rows * side]
  const [left, top] = [(W - width) / 2, (H - height) / 2]
  const columnX = (c: number) => left + width - side - c * pitch
  return { lines, rows, columns, first, side, left, top, width, height, columnX }
}

/** Columns of squares grow downward, the fainter the further from the writing; small print stands below. */
const drawManuscriptPaper = (env: DrawEnv, sheet: ReturnType<typeof sheetOf>, colour: string) => {
  const { lines, rows, columns, first, side, left, top, width, height, columnX } = sheet
  const line = Math.max(1.5, 0.02 * side)
  const size = Math.max(11, 0.14 * side)
  const brush = furniture(env, { size, color: colour, track: 0 })
  for (let c = 0; c < columns; c++) {
    const grown = height * presence(env, E.inOutCubic, 0.45, 0.035 * c)
    if (grown <= 0) continue
    const x = columnX(c)
    const far = Math.abs(c - first - (lines.length - 1) / 2) / Math.max(1, columns / 2)
    const strength = 0.85 * (1 - 0.6 * far)
    const across: Segment[] = []
    for (let r = 0; r <= rows && r * side <= grown + 0.5; r++) {
      across.push([x, top + r * side, x + side, top + r * side])
    }
    const down = [x, x + side].map((edge): Segment => [edge, top, edge, top + grown])
    brush.segs([...down, across[0], ...across.slice(rows)], colour, line, strength)
    brush.segs(across.slice(1, rows), colour, line, 0.8 * strength)
  }
  const alpha = 0.8 * presence(env, E.outCubic, 0.4, 0.3)
  const y = top + height + 1.4 * size
  brush.label(`(${rows}×${columns})`, left, y, { alpha })
  brush.label(`No.${lineNo(env.cut)}`, left + width, y, { align: 'right', alpha })
}

/** The lyric is written on manuscript paper, a glyph a square, in columns from the right. */
export const genkou = layout({
  name: '原稿用紙',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.8,
  fits: (n) => n <= 22,
  portrait: 1.2,
  enterBias: { type: 2.2, blur: 1.4, assemble: 1.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif'])),
    lineC: rng.pick(['accent', 'sub']),
    indent: rng.chance(0.5), // by a square
    pad: rng.int(2, 4), // empty columns wanted on either side
  }),

  buildUp: (env) => arrivalOf(env, glyphCount(env.cut.text) - 1),

  render(env) {
    const { cut, sc } = env
    const { font, lineC } = cut.params
    const sheet = sheetOf(env)
    const { lines, first, side, top, height, columnX } = sheet
    if (env.pass === 'main') drawManuscriptPaper(env, sheet, sc[lineC])

    const glyphs = lines.flatMap((line, c) =>
      line.map((text, r) => ({ text, x: columnX(first + c) + side / 2, y: top + (r + 0.5) * side })),
    )
    const boxes = glyphs
      .filter(({ text }) => text.trim())
      .map(({ text, x, y }, mi) => {
        const nudge = towardsCorner(text) * side
        const place = { x: x + nudge, y: y - nudge, rot: turnInColumn(text) }
        return mainDraw(env, { text, font, size: 0.8 * side, ...place, color: sc.fg, mi })
      })
    const [last, right] = [columnX(first + lines.length - 1), columnX(first) + side]
    return boxes.reduce(unionBB, null) ?? box(last, top, right, top + height)
  },
})
