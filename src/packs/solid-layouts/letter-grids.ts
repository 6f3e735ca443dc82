/** The lyric in the squares of a paper's puzzle corner: a crossword, a word search. */
import type { Cut, DrawEnv } from '../../contract'
import { clamp, DEG, E, h, lum, mix, r } from '../../core'
import {
  box,
  darkOf,
  flat,
  furniture,
  gIn,
  isPort,
  lightOf,
  pathText,
  placed,
  presence,
  type Rect,
  ramp,
  remaining,
  type Segment,
  shortSide,
  standsAt,
  styleFont,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { carriedFrom, copySize, cutAfter, fadingBrush, longestOf, poolOf, readingOf } from './kit'
import { rowsOf } from './rows'

interface Square {
  row: number
  column: number
  black: boolean
  /** The lyric's glyph, its number in the lyric, its entry and its place there. */
  ch?: string
  i: number
  entry: number
  j: number
  /** A glyph in pencil. */
  pencilled?: string
  /** Where an entry begins. */
  number?: number
}

/** The squares of a crossword, row by row. */
type Grid = { squares: Square[]; columns: number }

const squareAt = ({ squares, columns }: Grid, row: number, column: number): Square | undefined =>
  column >= 0 && column < columns ? squares[row * columns + column] : undefined

const isWhite = (grid: Grid, row: number, column: number) => squareAt(grid, row, column)?.black === false

/** Numbers the squares where a word begins, across or down. */
const numberEntries = (grid: Grid) => {
  let number = 0
  for (const at of grid.squares) {
    const { row, column } = at
    const across = !isWhite(grid, row, column - 1) && isWhite(grid, row, column + 1)
    const down = !isWhite(grid, row - 1, column) && isWhite(grid, row + 1, column)
    if (!at.black && (across || down)) at.number = ++number
  }
}

/** Fills up to so many words in with pencil, down through glyphs of the lyric. */
const pencilIn = (cut: Cut, grid: Grid, crossings: number) => {
  const { seed } = cut
  const pool = poolOf(cut)
  for (const { row, column, entry, j } of grid.squares.filter(({ ch }) => ch)) {
    if (!crossings || r(seed, entry, j, 5) > 0.45) continue
    let [top, bottom] = [row, row]
    while (isWhite(grid, top - 1, column)) top--
    while (isWhite(grid, bottom + 1, column)) bottom++
    if (bottom - top < 2) continue
    crossings--
    for (let y = top; y <= bottom; y++) {
      const crossed = squareAt(grid, y, column)!
      if (!crossed.ch) crossed.pencilled = pool[h(seed, y, column, 6) % pool.length]
    }
  }
}

/**
 * A crossword with each row of the lyric as an entry on a line of its own. Between words a square is black.
 */
const crosswordOf = (
  cut: Cut,
  rows: string[],
  [columns, lines]: readonly [number, number],
  { dens, fill }: { dens: number; fill: number },
): Square[] => {
  const { seed } = cut
  const squares = Array.from({ length: lines * columns }, (_, at): Square => {
    return { row: Math.floor(at / columns), column: at % columns, black: false, i: -1, entry: -1, j: -1 }
  })
  const grid = { squares, columns }

  const caps: (Square | undefined)[] = []
  let i = 0
  for (const [entry, text] of rows.entries()) {
    const { length } = [...text]
    const row = rows.length > 1 ? 1 + (entry * (lines - 3)) / (rows.length - 1) : Math.floor(lines / 2)
    const aside = h(seed, length) % 2 && columns - length > 2 ? 1 : 0
    const start = Math.floor((columns - length) / 2) - aside
    caps.push(squareAt(grid, row, start - 1), squareAt(grid, row, start + length))
    for (const [j, ch] of [...text].entries()) {
      const at = squareAt(grid, row, start + j)!
      if (ch === ' ') caps.push(at)
      else Object.assign(at, { ch, i: i++, entry, j })
    }
  }
  // The pattern looks the same upside down, but for the ends of the entries.
  const key = ({ row, column }: Square) => 64 * row + column
  for (const [index, at] of squares.entries()) {
    const opposite = squares[squares.length - 1 - index]
    if (!at.ch && !opposite.ch) at.black = r(seed, Math.min(key(at), key(opposite)), 3) < dens
  }
  for (const cap of caps) if (cap) cap.black = true

  numberEntries(grid)
  pencilIn(cut, grid, fill * rows.length)
  return squares
}

interface Clues {
  x: number
  y: number
  size: number
  /** From the first group to the second one beside it; 0 puts it below. */
  apart: number
}

const drawClues = (env: DrawEnv, squares: Square[], { x, y, size, apart }: Clues) => {
  const { cut, sc, st } = env
  const first = squares.find(({ i }) => i === 0)?.number ?? 1
  const numbered = squares.filter(({ number }) => number).length
  const clue = cut.note || readingOf(cut) || `(${glyphCount(cut.text)})`
  const body = { font: styleFont(st, 'body'), color: sc.fg }
  const lines = [
    { text: 'ヨコのカギ', color: sc.accent, dx: 0, dy: 0 },
    { text: `${first}  ${clue}`, ...body, dx: 0, dy: apart ? 1.7 : 1.9 },
    { text: 'タテのカギ', color: sc.accent, dx: apart, dy: apart ? 0 : 4.6 },
    { text: `${numbered > 3 ? 3 : 2}  ─`, ...body, color: sc.sub, dx: apart, dy: apart ? 1.7 : 6.5 },
  ]
  const brush = furniture(env, { size, track: 0.08 }).fainter(presence(env, E.outCubic, 0.4, 0.35))
  for (const { text, dx, dy, ...look } of lines) {
    brush.label(cutAfter(text, 22), x + dx, y + dy * size, look)
  }
}

const TYPES_FROM = 0.25 // seconds

const keystroke = ({ dur, text }: Cut): number => clamp((0.4 * dur) / glyphCount(text), 0.04, 0.11)
const typedAt = (cut: Cut, i: number): number => TYPES_FROM + i * keystroke(cut)

/** How the grid is printed: its upper left corner, the side of a square, the width of a rule, its colours. */
type Sheet = { x0: number; y0: number; cell: number; line: number; paper: string; ink: string }

const rectOn = ({ x0, y0, cell }: Sheet, { row, column }: Square): Rect => [
  x0 + column * cell,
  y0 + row * cell,
  cell,
  cell,
]

/** A row of the grid without the lyric: the tint where it is typed, black squares, rules, numbers, pencil. */
const drawSquares = (env: DrawEnv, sheet: Sheet, squares: Square[], row: number, shown: number) => {
  const { cut, sc, st, lt } = env
  const { cell, line, paper, ink } = sheet
  const brush = fadingBrush(env)
  const rect = (square: Square) => rectOn(sheet, square)
  const typed = Math.floor((lt - TYPES_FROM) / keystroke(cut))
  const current = squares.find(({ i }) => i >= 0 && i === typed)
  const inRow = squares.filter((square) => square.row === row)
  const white = inRow.filter(({ black }) => !black)
  const lyric = white.filter(({ ch }) => ch)
  if (typed >= glyphCount(cut.text)) brush.rects(lyric.map(rect), sc.accent, 0.12)
  if (current && lyric[0]?.entry === current.entry) brush.rects(lyric.map(rect), sc.accent, 0.2)
  if (current?.row === row) brush.rects([rect(current)], sc.accent, 0.5)
  brush.rects(inRow.filter(({ black }) => black).map(rect), ink, shown)
  const edges = white.flatMap((square): Segment[] => {
    const [x, y] = rect(square)
    return [
      [x, y + cell, x + cell, y + cell],
      [x + cell, y, x + cell, y + cell],
    ]
  })
  brush.segs(edges, ink, 0.6 * line, 0.55 * shown)
  for (const square of white) {
    const { number, pencilled } = square
    const [x, y] = rect(square)
    const small = { size: 0.2 * cell, track: 0, color: ink, alpha: 0.8 * shown }
    if (number) brush.label(String(number), x + 0.07 * cell, y + 0.15 * cell, small)
    if (!pencilled) continue
    brush.label(pencilled, x + 0.5 * cell, y + 0.56 * cell, {
      font: styleFont(st, 'body'),
      size: 0.46 * cell,
      align: 'center',
      color: mix(paper, ink, 0.38),
      alpha: E.outExpo(ramp(lt, 0.3 + 0.03 * row, 0.3)),
    })
  }
}

/** The lyric is typed into the across entries of a small crossword, among words in pencil, with its clues. */
export const crossword = layout({
  name: 'クロスワード',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.7,
  fits: (n) => n >= 2 && n <= 16,
  portrait: 0.7,
  treat: 'safe',
  enterBias: { cut: 3, type: 0.6, flicker: 0.6, blur: 0.4, slice: 0.2, wipe: 0.2, stretch: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    dens: rng.range(0.14, 0.22), // of the black squares
    fill: rng.int(2, 3), // words in pencil for each entry
    clue: rng.chance(0.8),
  }),

  buildUp: (env) => standsAt(env, typedAt(env.cut, glyphCount(env.cut.text) - 1)),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, clue } = cut.params
    const port = isPort(env)
    const n = glyphCount(cut.text)
    if (!n) return null
    const rows = rowsOf(cut.text, port ? 7 : 12)
    const columns = Math.max(longestOf(rows) + 2, port ? 7 : 9)
    const lines = rows.length > 1 ? Math.max(7, 2 * rows.length + 1) : port ? 7 : 5
    const squares = crosswordOf(cut, rows, [columns, lines], cut.params)

    const below = clue && H > 0.7 * W // the clues stand under the grid, or else beside it
    const aside = clue && !below ? 0.24 * W : 0
    const cell = Math.min(
      (0.88 * W - aside) / columns,
      ((below ? 0.64 : 0.8) * H) / lines,
      0.14 * shortSide(env),
    )
    const print = Math.max(1.15 * copySize(env), 0.24 * cell)
    const [wide, high] = [columns * cell, lines * cell]
    const [x0, y0] = [(W - wide - aside) / 2, (H - high - (below ? 5 * print : 0)) / 2]

    const [paper, ink] = [lightOf(sc), darkOf(sc)]
    const line = Math.max(1, 0.035 * cell)
    const there = presence(env, E.outCubic, 0.35)
    const brush = fadingBrush(env)
    brush.rects([[x0 - 2 * line, y0 - 2 * line, wide + 4 * line, high * there + 4 * line]], ink)
    brush.rects([[x0, y0, wide, high * there]], paper, 1, { ghosts: gIn(env) })

    const sheet = { x0, y0, cell, line, paper, ink }
    // The paper unrolls downward, and up again.
    for (let row = 0; row < there * lines; row++)
      drawSquares(env, sheet, squares, row, clamp(there * lines - row))

    const place = below
      ? { x: x0, y: y0 + high + 1.6 * print, apart: 0.55 * wide }
      : { x: x0 + wide + 0.035 * W, y: y0 + print, apart: 0 }
    if (clue) drawClues(env, squares, { ...place, size: print })

    const boxes = squares.map((square) => {
      const { ch, i } = square
      if (!ch) return null
      const [x, y] = rectOn(sheet, square)
      const glyph = {
        text: ch,
        font,
        size: 0.7 * cell,
        x: x + 0.5 * cell,
        y: y + 0.56 * cell,
        color: ink,
        plate: paper,
      }
      return mainDraw(env, { ...glyph, ...carriedFrom(env, typedAt(cut, i)) })
    })
    return boxes.reduce(unionBB, null) ?? box(x0, y0, x0 + wide, y0 + high)
  },
})

/** A stretch of squares: its first one, where it leads, and how many it has. */
interface Run {
  row: number
  column: number
  down: number
  across: number
  length: number
}

/** The columns and lines of a grid for a lyric of n squares: about 150 at the most. */
const gridFor = (env: DrawEnv, n: number, dir: string, pad: number): [columns: number, lines: number] => {
  // More than 18 only for a lyric that needs them.
  const atMost = (squares: number) => Math.max(n, Math.min(18, squares))
  if (dir === 'd') return [atMost(n + 2), atMost(Math.min(n + 2, Math.floor(150 / (n + 2))))]
  const long = n + 2 * pad
  if (dir === 'v') {
    const columns = clamp(Math.round((1.1 * long * env.W) / env.H), 5, 18)
    const lines = atMost(Math.min(long, Math.max(n + 1, Math.floor(150 / columns))))
    return [Math.min(columns, Math.max(5, Math.floor(150 / lines))), lines]
  }
  const port = isPort(env)
  const columns = atMost(port && long > 9 ? n + 1 : long)
  const lines = port ? Math.max(7, Math.round(1.4 * long)) : Math.max(5, Math.round(0.5 * long))
  return [columns, Math.min(lines, clamp(Math.floor(150 / columns), 5, 18))]
}

/** Where a lyric of so many squares lies: about the middle of the grid, across, down or diagonally. */
const hide = ({ seed }: Cut, length: number, dir: string, columns: number, lines: number): Run => {
  const aside = (h(seed, 1) % 3) - 1
  const [down, across] = { v: [1, 0], d: [1, 1] }[dir] ?? [0, 1]
  const start = (squares: number, along: number) =>
    along ? Math.floor((squares - length) / 2) : Math.floor(squares / 2) + aside
  return { row: start(lines, down), column: start(columns, across), down, across, length }
}

const FINDS_FROM = 0.35 // seconds

const sweepOf = ({ dur }: Cut): number => clamp(0.3 * dur, 0.35, 0.8)
const writtenAt = (i: number): number => 0.1 + 0.02 * i

const squaresOf = ({ row, column, down, across, length }: Run) =>
  Array.from({ length }, (_, i) => ({ row: row + i * down, column: column + i * across }))

/** A word search in the frame: its size in squares, the side of one, and where the middle of each lies. */
interface LetterGrid {
  columns: number
  lines: number
  cell: number
  middleOf: (square: { row: number; column: number }) => { x: number; y: number }
}

/** The outline of a marker drawn over a run, which may end within a square, and its ink. */
const drawMarker = (
  env: DrawEnv,
  { cell, middleOf }: LetterGrid,
  run: Run,
  colour: string,
  ink: number,
  a: number,
) => {
  const brush = furniture(env)
  const { x, y } = middleOf(run)
  const angle = Math.atan2(run.down, run.across) / DEG
  const reach = (run.length - 1) * cell * Math.hypot(run.down, run.across)
  const half = 0.42 * cell
  const shape = [-half, -half, reach + 2 * half, 2 * half, half] as const
  placed(env.ctx, x, y, angle, 1, () => {
    if (ink) brush.rects([shape], colour, ink * a)
    brush.frames([shape], colour, Math.max(1.5, 0.06 * cell), a)
  })
}

/** Faint outlines of words that were found before, but none over the squares that the lyric has `taken`. */
const drawFoundWords = (
  env: DrawEnv,
  grid: LetterGrid,
  taken: Set<number>,
  decoys: number,
  there: number,
) => {
  const { seed } = env.cut
  const { columns, lines } = grid
  for (let d = 0; d < decoys; d++) {
    const length = 3 + (h(seed, d, 22) % 2)
    const column = h(seed, d, 23) % Math.max(1, columns - length)
    const run = { row: h(seed, d, 21) % lines, column, down: 0, across: 1, length }
    const free = squaresOf(run).every((at) => !taken.has(at.row * columns + at.column))
    if (free) drawMarker(env, grid, run, env.sc.sub, 0, 0.5 * there)
  }
}

/** A letter in every square that the lyric has not `taken`. They come row by row from the top. */
const writeOtherLetters = (
  env: DrawEnv,
  grid: LetterGrid,
  taken: Set<number>,
  font: string,
  there: number,
) => {
  const { cut, sc } = env
  const { seed } = cut
  const { columns, lines, cell, middleOf } = grid
  const pool = poolOf(cut)
  const others = Array.from({ length: columns * lines }, (_, at) => at)
    .filter((at) => !taken.has(at))
    .map((at) => ({ row: Math.floor(at / columns), column: at % columns }))
  const letters = others.map(({ row, column }) => pool[h(seed, row, column, 9) % pool.length])
  const left = remaining(env)
  pathText(env, letters, { font, size: 0.56 * cell, color: sc.sub }, (i) => {
    const a = clamp(there * (lines + 2) - others[i].row) * 0.75 * left
    return { ...middleOf(others[i]), a }
  })
}

/** The lyric hides in a grid of letters, until a marker is drawn along it and it lights up. */
export const wordSearch = layout({
  name: '文字探し',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.7,
  fits: (n) => n >= 2 && n <= 14,
  treat: 'safe',
  enterBias: { cut: 3, flicker: 0.8, blur: 0.6, slice: 0.2, wipe: 0.2, stretch: 0.2, assemble: 0.3 },

  plan: (rng, input, style) => {
    const { n } = input
    const dirs = ['h', 'h', ...(isPort(input) && n <= 14 ? ['v', 'v', 'v'] : []), ...(n <= 8 ? ['d'] : [])]
    return {
      font: rng.pick(fontsOf(style, ['display', 'body'])),
      gf: rng.pick(fontsOf(style, ['body', 'display'])), // of the other letters
      dir: rng.pick(dirs), // across, down or diagonally
      decoys: rng.int(1, 3), // words that were found before
      pad: rng.int(1, 3), // squares beside the lyric
    }
  },

  buildUp: (env) =>
    Math.max(FINDS_FROM + sweepOf(env.cut), standsAt(env, writtenAt([...flat(env.cut.text)].length - 1))),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, gf, dir, decoys, pad } = cut.params
    const n = glyphCount(cut.text)
    if (!n) return null
    const characters = [...flat(cut.text)] // between words a square stays empty
    const way = n <= (dir === 'v' ? 14 : 9) ? dir : 'h'
    const [columns, lines] = gridFor(env, characters.length, way, pad)
    const path = hide(cut, characters.length, way, columns, lines)
    const cell = Math.min((0.86 * W) / columns, (0.8 * H) / lines, 0.16 * shortSide(env))
    const [x0, y0] = [(W - columns * cell) / 2, (H - lines * cell) / 2]
    const grid: LetterGrid = {
      columns,
      lines,
      cell,
      middleOf: ({ row, column }) => ({ x: x0 + (column + 0.5) * cell, y: y0 + (row + 0.5) * cell }),
    }

    const there = presence(env, E.outCubic, 0.4)
    const brush = furniture(env)
    const [wide, high] = [(columns + 0.7) * cell, (lines + 0.7) * cell]
    const panel = [x0 - 0.35 * cell, y0 - 0.35 * cell, wide, high, 0.3 * cell] as const
    brush.rects([panel], mix(sc.bg, sc.fg, lum(sc.bg) < 0.5 ? 0.06 : 0.05), there)
    brush.frames([panel], mix(sc.bg, sc.fg, 0.2), Math.max(1, 0.0018 * shortSide(env)), there)

    const taken = new Set(squaresOf(path).map(({ row, column }) => row * columns + column))
    drawFoundWords(env, grid, taken, decoys, there)
    writeOtherLetters(env, grid, taken, gf, there)

    const swept = E.inOutCubic(ramp(lt, FINDS_FROM, sweepOf(cut))) * (1 - E.inCubic(1.3 * pOut))
    const reached = swept * (path.length - 1) // squares beyond the first
    if (swept > 0) drawMarker(env, grid, { ...path, length: 1 + reached }, sc.accent, 0.3, remaining(env))
    const boxes = squaresOf(path).map((at, i) => {
      const ch = characters[i]
      if (ch === ' ') return null
      const lit = clamp((reached - i + 0.6) / 0.6)
      const look = { color: lit > 0.5 ? sc.fg : sc.sub, alpha: 0.75 + 0.25 * lit }
      const glyph = { text: ch, font, size: cell * (0.56 + 0.08 * lit), ...grid.middleOf(at), ...look }
      return mainDraw(env, { ...glyph, ...carriedFrom(env, writtenAt(i)) })
    })
    return boxes.reduce(unionBB, null) ?? box(x0, y0, x0 + columns * cell, y0 + lines * cell)
  },
})
