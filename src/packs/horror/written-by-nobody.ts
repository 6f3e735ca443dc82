/**
 * Glyphs with a will of their own: they fill a wall, are spelled on a spirit board, or one of them goes
 * wrong.
 */
import type { BBox, Cut, DrawEnv, GlyphFn, Point, TextItem } from '../../contract'
import { clamp, E, h, isKanji, isKata, isPunct, lerp, mix, padNumber, r, rr, rs, sum } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  arrivalOf,
  type Brush,
  bell,
  box,
  boxAbout,
  fitted,
  flat,
  furniture,
  glyphPts,
  hasLatin,
  hitBB,
  isBlank,
  isDark,
  isPort,
  miAt,
  pointAt,
  presence,
  ramp,
  remaining,
  restBox,
  shortSide,
  strip,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { handOf, inLines } from './kit'

const MOST_GLYPHS = 420 // on the wall

interface Scrawl {
  x: number
  y: number
  size: number
}

/** Where the wall has room for the lyric in small, row by row, clear of the lyric itself. */
const scrawls = ({ W, H, cut }: DrawEnv, unit: string, font: string, rows: number, clear: BBox): Scrawl[] => {
  const { seed } = cut
  const em = widthOf({ text: unit, font, size: 100, track: 0.02 }) / 100
  const usual = Math.min((0.58 * H) / rows, (0.62 * W) / em) // longer copies would leave a tall wall empty
  const pitch = usual / 0.58
  const found: Scrawl[] = []
  for (let row = 0; (row + 0.9) * pitch < H; row++) {
    const y = (row + 0.5 + 0.12 * rs(seed, row, 1)) * pitch
    let x = 0.03 * W + 2 * usual * r(seed, row, 2)
    for (let k = 0; k < 16 && x < 0.97 * W; k++) {
      const size = usual * rr(0.75, 1.3, seed, row, k, 3)
      const w = em * size
      const hasRoom = x + w < 1.02 * W && !hitBB(x, y - 0.6 * size, x + w, y + 0.6 * size, clear)
      if (hasRoom) found.push({ x: x + w / 2, y, size })
      x += w + usual * rr(0.4, 1.4, seed, row, k, 4)
    }
  }
  const most = clamp(Math.floor(MOST_GLYPHS / Math.max(1, glyphCount(unit))), 8, 64)
  if (found.length <= most) return found
  return Array.from({ length: most }, (_, i) => found[Math.floor((i * found.length) / most)])
}

/**
 * Somebody writes the lyric on the wall, over and over, ever faster and sometimes in red, all round the
 * lyric.
 */
export const hrWallScrawl = layout({
  name: '壁の落書き',
  tags: ['horror', 'glitch'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 14,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    hand: handOf(rng, style),
    rows: rng.int(7, 10),
    mainHand: rng.chance(0.4), // the lyric is written by the same hand
    red: rng.range(0.06, 0.16), // of the copies
    rise: rng.range(0.55, 0.8), // how long it goes on, × the cut
  }),

  render(env) {
    const { W, H, cut, sc, ltb } = env
    const { font, hand, rows, mainHand, red, rise } = cut.params
    const { seed } = cut
    const unit = flat(cut.text)
    const set = {
      text: inLines(unit, isPort(env) ? 5 : 10),
      font: mainHand ? hand : font,
      track: 0.04,
      lead: 1.1,
    }
    const lyric = fitted({ ...set, x: W / 2, y: H / 2, color: sc.fg }, 0.8 * W, 0.3 * H, 0.2 * H)
    const { x0, y0, x1, y1 } = restBox(lyric)
    const [padX, padY] = [0.4 * lyric.size, 0.35 * lyric.size]

    const clear = box(x0 - padX, y0 - padY, x1 + padX, y1 + padY)
    const copies = env.pass === 'main' && unit ? scrawls(env, unit, hand, rows, clear) : []
    const letters = [...unit].flatMap((ch, i) => (isBlank(ch) ? [] : [i]))
    const n = letters.length
    const span = Math.max(0.6, rise * cut.dur)
    let glyphs = 0
    for (const [q, { x, y, size }] of copies.entries()) {
      const written = ramp(ltb, span * (q / copies.length) ** 0.62, 0.3)
      glyphs += n
      if (!written || glyphs > MOST_GLYPHS) break
      const own = h(seed, q, 9)
      const angry = r(own, 5) < red
      const last = letters[Math.ceil(written * n) - 1]
      const charFn: GlyphFn = (i) =>
        i <= last
          ? { dy: 0.12 * size * rs(own, i, 7), rot: 9 * rs(own, i, 8), s: 1 + 0.12 * rs(own, i, 10) }
          : HIDDEN
      env.draw({
        text: unit,
        font: hand,
        size,
        x,
        y,
        track: 0.02,
        ghost: false,
        charFn,
        rot: 5 * rs(own, 6),
        color: angry ? sc.accent : sc.sub,
        alpha: (angry ? 0.7 : 0.42) * remaining(env),
      })
    }
    return mainDraw(env, lyric)
  },
})

const BOARDS = {
  kana: [
    'あいうえおかきくけこさしすせそた',
    'ちつてとなにぬねのはひふへほまみ',
    'むめもやゆよらりるれろわをん',
  ],
  latin: ['ABCDEFGHIJKLM', 'NOPQRSTUVWXYZ', '1234567890'],
}

const WIDE_BOARD = 0.52 // its height, × its width

interface BoardCell {
  ch: string
  x: number
  y: number
  rot: number
}

/**
 * Where a board's letters stand, from its middle, × its width and × its height: two arcs over a straight row.
 */
const boardCells = (rows: readonly string[]): BoardCell[] =>
  rows.flatMap((row, k) => {
    const letters = [...row]
    return letters.map((ch, i) => {
      const at = i / (letters.length - 1) - 0.5
      if (k === 2) return { ch, x: 0.6 * at, y: 0.3, rot: 0 }
      const lean = (k ? 96 : 112) * at
      const [x, y] = pointAt(0, 0, lean - 90, 0.64 - 0.17 * k)
      return { ch, x: 0.78 * x, y: 0.52 + 0.04 * k + (0.62 / WIDE_BOARD) * y, rot: 0.7 * lean }
    })
  })

/** The cell of a glyph. One that is not on the board, such as a kanji, has some other's. */
const cellFor = (cells: readonly BoardCell[], ch: string, chance: number): BoardCell => {
  const kana = /[ァ-ヶ]/.test(ch) ? String.fromCharCode(ch.charCodeAt(0) - 0x60) : ch
  return cells.find((cell) => cell.ch === kana.toUpperCase()) ?? cells[chance % cells.length]
}

const FIRST_LETTER = 0.25 // seconds

/** When the spelling ends: never before it begins, or a short cut would be spelled backwards. */
const spelledAt = ({ dur }: Cut) => Math.max(FIRST_LETTER, 0.5 * dur)

/**
 * When each glyph is spelled: the first after a quarter of a second, the last at half the cut, with uneven
 * pauses.
 */
const spellingTimes = (cut: Cut, n: number, uneven: number): number[] => {
  const { seed } = cut
  const pauses = Array.from({ length: n }, (_, i) => 0.35 + 2 * uneven * r(seed, i, 51))
  const all = sum(pauses)
  let passed = 0
  return pauses.map((pause) => FIRST_LETTER + ((spelledAt(cut) - FIRST_LETTER) * (passed += pause)) / all)
}

/** The pointer about the letter that it shows in its window. It has five corners and is three `unit` wide. */
const drawPointer = (
  brush: Brush,
  x: number,
  y: number,
  unit: number,
  fill: string,
  edge: string,
  line: number,
) => {
  const outline = [
    [0, -1.3],
    [1.5, 1.4],
    [0.9, 2.3],
    [-0.9, 2.3],
    [-1.5, 1.4],
  ].map(([aside, down]): Point => [x + aside * unit, y + down * unit])
  brush.polys([outline], fill, 0.85)
  brush.stroke(outline, edge, line, 1, { close: true })
  brush.rings([[x, y + 0.25 * unit, 0.62 * unit]], edge, line)
}

const boardLine = (env: DrawEnv) => Math.max(1, 0.0018 * shortSide(env))

/** The board in the frame: its middle, size and colour, and the size and the places of its letters. */
const boardOf = (env: DrawEnv, latin: boolean) => {
  const { W, H, sc } = env
  const tall = isPort(env)
  const w = Math.min(0.88 * W, (tall ? 0.62 : 1.2) * H)
  const high = (tall ? 0.72 : WIDE_BOARD) * w
  const [x, y] = [W / 2, (tall ? 0.34 : 0.36) * H]
  const plate = mix(sc.bg, sc.fg, isDark(sc.bg) ? 0.07 : 0.06)
  const size = (latin ? 0.1 : 0.085) * WIDE_BOARD * w // larger ones would overlap on a tall board's arcs
  const cells = boardCells(latin ? BOARDS.latin : BOARDS.kana).map((cell) => {
    return { ...cell, x: x + cell.x * w, y: y + cell.y * high }
  })
  return { x, y, w, high, plate, size, cells }
}

type Board = ReturnType<typeof boardOf>

/** The board with its letters, "YES" and "NO" above them and "GOOD BYE" below. */
const drawBoard = (env: DrawEnv, brush: Brush, { x, y, w, high, plate, size, cells }: Board) => {
  const { sc } = env
  const board = [x - w / 2, y - high / 2, w, high, 0.14 * high] as const
  brush.rects([board], plate)
  brush.frames([board], mix(sc.bg, sc.sub, 0.6), boardLine(env))
  const print = { size, color: mix(plate, sc.fg, 0.55) }
  for (const cell of cells) brush.label(cell.ch, cell.x, cell.y, { ...print, rot: cell.rot })
  const word = { ...print, size: 0.9 * size, track: 0.2 }
  brush.label('YES', x - 0.36 * w, y - 0.36 * high, word)
  brush.label('NO', x + 0.36 * w, y - 0.36 * high, word)
  brush.label('GOOD BYE', x, y + 0.42 * high, { ...word, track: 0.3 })
}

/** The pointer glides to each character by its time, and the letter under its window lights up. */
const drawSpelling = (env: DrawEnv, brush: Brush, board: Board, characters: string[], times: number[]) => {
  const { cut, sc, ltb } = env
  const { x, y, high, plate, size, cells } = board
  const seed = cut.seed | 0
  const moveOf = (i: number) => clamp(0.75 * (times[i] - (times[i - 1] ?? 0)), 0.01, 0.4) // seconds
  const current = times.findLastIndex((time, i) => ltb >= time - moveOf(i))
  const targets = characters.map((ch, i) => cellFor(cells, ch, h(seed, i, 52)))
  const rest = { x, y: y + 0.1 * high }
  const target = targets[current]
  const [from, to] = [targets[current - 1] ?? rest, target ?? rest]
  const way = target ? E.inOutCubic((ltb - times[current]) / moveOf(current) + 1) : 1
  // It is never quite still.
  const aside = 0.06 * high * bell(way) + 0.12 * size * Math.sin(2.1 * ltb + seed)
  const px = lerp(from.x, to.x, way) + aside
  const py = lerp(from.y, to.y, way) + 0.1 * size * Math.cos(1.7 * ltb + seed)
  drawPointer(brush, px, py, 1.2 * size, mix(plate, sc.fg, 0.12), sc.fg, 1.4 * boardLine(env))
  if (target && Math.hypot(target.x - px, target.y - py) < 0.8 * size) {
    brush.label(target.ch, target.x, target.y, { size: 1.25 * size, color: sc.accent, rot: target.rot })
  }
}

/**
 * On a spirit board the pointer wanders from letter to letter, and the lyric appears below as it is spelled.
 */
export const hrOuija = layout({
  name: '降霊盤',
  tags: ['horror'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 14,
  portrait: 0.8,

  plan: (rng, { text }, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    fontB: rng.pick(fontsOf(style, ['serif'])), // of the board
    jit: rng.range(0.45, 0.9), // how unevenly it spells
    latin: hasLatin(text),
  }),

  buildUp: ({ cut }) => spelledAt(cut) + cut.inDur,

  render(env) {
    const { W, H, cut, sc } = env
    const { font, fontB, jit, latin } = cut.params
    const tall = isPort(env)
    const brush = furniture(env, { font: fontB, align: 'center', track: 0 }).fainter(
      presence(env, E.outCubic, 0.35),
    )

    const board = boardOf(env, latin)
    drawBoard(env, brush, board)
    const characters = [...strip(cut.text)]
    const times = spellingTimes(cut, characters.length, jit)
    drawSpelling(env, brush, board, characters, times)

    const row = (tall ? 0.74 : 0.8) * H
    const n = characters.length
    const text = n > (tall ? 6 : 12) ? inLines(cut.text, Math.ceil(n / 2)) : flat(cut.text)
    const set = { text, font, track: 0.18, lead: 1.2, x: W / 2, y: row }
    const block = fitted(set, 0.86 * W, (tall ? 0.26 : 0.2) * H, 0.13 * H)
    const boxes = glyphPts(block).map(({ ch, x, y, i }) =>
      mainDraw(env, { text: ch, font, size: block.size, x, y, color: sc.fg, mi: miAt(env, times[i]) }),
    )
    return boxes.reduce<BBox | null>(unionBB, null) ?? boxAbout(W / 2, row, 0.6 * W, 2 * block.size)
  },
})

/**
 * Which glyph goes wrong, by its place in the text: one that is easily told from the others, if there is any.
 */
const wrongOf = (text: string, choose: (last: number) => number): number => {
  const letters = [...text].flatMap((ch, i) => (isBlank(ch) || isPunct(ch) ? [] : [{ ch, i }]))
  const clear = letters.filter(({ ch }) => isKanji(ch) || isKata(ch) || hasLatin(ch))
  const pool = clear.length ? clear : letters
  return pool.length ? pool[choose(pool.length - 1)].i : 0
}

/** The glyphs stand there calmly, numbered. After a while one of them turns, sinks and twitches. */
export const hrWrongOne = layout({
  name: '一字だけ違う',
  tags: ['horror', 'editorial', 'calm'],
  fits: (n) => n >= 2 && n <= 16,

  plan: (rng, { text }, style) => ({
    wrong: wrongOf(flat(text), (last) => rng.int(0, last)),
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    ang: rng.pick([28, 90, 180, -90, -35]), // how far it turns, degrees
    red: rng.chance(0.35),
    nums: rng.chance(0.7),
    sink: rng.range(0.06, 0.2), // × size
  }),

  buildUp: (env) => arrivalOf(env, glyphCount(env.cut.text) - 1),

  render(env) {
    const { W, H, cut, sc, lt, pace, step } = env
    const { wrong, font, ang, red, nums, sink } = cut.params
    const { seed, dur } = cut
    const text = flat(cut.text)
    const set = { text: inLines(text, isPort(env) ? 5 : 9), font, track: 0.22, lead: 1.5 }
    const block = fitted({ ...set, x: W / 2, y: H / 2 }, 0.82 * W, 0.46 * H, 0.2 * H)
    const { size } = block
    const glyphs = glyphPts(block)
    const characters = [...text]
    const before = wrong < characters.length ? characters.slice(0, wrong) : []
    const which = Math.min(glyphCount(before.join('')), glyphs.length - 1)

    const turning = lt / pace - 0.35 * dur // seconds
    const q = E.inOutSine(turning / Math.max(0.5, 0.45 * dur))
    const twitch = turning > 0 && r(seed, Math.floor(step / 2), 71) < 0.07 ? 14 * rs(seed, step, 72) : 0
    const changed: Partial<TextItem> = {
      rot: ang * q + twitch,
      color: red ? mix(sc.fg, sc.accent, q) : sc.fg,
      noHold: true,
    }
    const boxes = glyphs.map(({ ch, x, y, i }) => {
      const glyph = { text: ch, font, size, x, y, color: sc.fg, mi: i }
      if (i !== which) return mainDraw(env, glyph)
      const place = { x: x + 0.015 * size * q * rs(seed, Math.floor(step / 4), 73), y: y + sink * size * q }
      return mainDraw(env, { ...glyph, ...place, ...changed })
    })

    const shown = presence(env, E.outCubic, 0.3, 0.8 * cut.inDur)
    const brush = furniture(env, { size: clamp(0.14 * size, 9, 22), align: 'center' }).fainter(shown)
    for (const { x, y, i } of nums ? glyphs : []) {
      if (i === which && turning > 0.3) brush.label('??', x, y + 0.72 * size, { color: sc.accent })
      else brush.label(padNumber(i + 1), x, y + 0.72 * size, { alpha: 0.7 })
    }
    return boxes.reduce<BBox | null>(unionBB, null)
  },
})
