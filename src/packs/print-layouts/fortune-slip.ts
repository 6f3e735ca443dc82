/*
 * Lays a lyric out as the poem on a paper slip that opens from the right edge, or from the top in
 * portrait. `render` works out the full slip and how much of it is open, paints that much paper,
 * and clips the print to it, so the print keeps its place while the slip unfolds. One of two
 * printers sets number, luck, poem and matters inside the margins, and both leave the lyric to
 * `writePoem`. The box that `writePoem` gets from `mainDraw` is what `render` returns; the creases
 * go on last, over the print.
 */
import type { BBox, DrawEnv } from '../../contract'
import { E, mix } from '../../core'
import {
  type Brush,
  clipped,
  furniture,
  isPort,
  lineN,
  miAt,
  plateCol,
  plateHold,
  type Rect,
  ramp,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { fittedColumns, kanjiNum, layPaper, openness, paperOf, uncoveredAt } from './kit'
import { greek } from './ornaments'

const RANKS = ['大吉', '吉', '中吉', '小吉', '末吉', '大吉'] // the best of luck comes twice as often
const MATTERS = ['願望', '待人', '失物', '旅行', '商売', '学問', '恋愛', '健康']

type Fortune = { font: string; rank: string; cats: string[] }

/** The slip without its margins, and the colours it is printed in. */
interface Slip {
  inner: Rect
  margin: number
  /** Width of a rule. */
  line: number
  /**
   * Colour of the frames, rules, headings and the band behind the luck. It is chosen from the
   * accents and the text colour, so it need not be red.
   */
  red: string
}

/** In seconds: when the slip begins to unfold, how long that takes, and when the poem begins. */
const [UNFOLDS_AT, UNFOLDS] = [0.03, 0.55]
/**
 * Both `writePoem` and `buildUp` read the start from here; if they differed, the build-up would no
 * longer end with the lyric's entrance.
 */
const poemAt = (env: DrawEnv): number => (isPort(env) ? 0.25 : 0.22)

/** The lyric in columns, in the middle of where the slip has its poem. */
const writePoem = (env: DrawEnv<Fortune>, [x, y, w, h]: Rect, most: number): BBox | null => {
  const { cut, sc } = env
  const set = {
    text: cut.text,
    font: cut.params.font,
    lead: 1.35,
    track: 0.06,
    color: paperOf(sc).text,
    plate: paperOf(sc).fill,
  }
  const poem = fittedColumns(set, w, h, 3, most)
  // x is the middle of the area but y is the top of the block, hence the halved remainder of the
  // height.
  const place = { x: x + w / 2, y: y + (h - poem.h) / 2 }
  return mainDraw(env, { ...poem.block, ...place, mi: miAt(env, poemAt(env)), noHold: plateHold(env) })
}

/**
 * Read in columns from the right: the slip's number, the luck it brings, the poem, and four matters in a
 * square.
 */
const printWide = (env: DrawEnv<Fortune>, brush: Brush, { inner, margin, line, red }: Slip): BBox | null => {
  const { cut, sc, st } = env
  const { rank, cats } = cut.params
  const { text } = paperOf(sc)
  const small = smallSize(env)
  const [x, y, w, h] = inner
  const serif = { font: styleFont(st, 'serif'), vertical: true, track: 0 } as const

  const column = 0.14 * h
  const number = `第${kanjiNum(lineN(cut))}番`
  // The column's width decides until the number has ten characters; from there on the height does,
  // as 0.8 h / 10 is less than 0.084 h.
  const size = Math.min(0.6 * column, (0.8 * h) / number.length)
  brush.label(number, x + w - 0.6 * column, y + 0.06 * h, { ...serif, size, color: text })

  const band = 1.2 * column
  const bandX = x + w - 1.1 * column - 0.4 * margin - band
  brush.rects([[bandX, y + 0.04 * h, band, 0.92 * h]], red)
  const luck = { size: Math.min(0.7 * band, (0.8 * h) / rank.length), track: 0.2, align: 'center' } as const
  brush.label(rank, bandX + band / 2, y + h / 2, { ...serif, ...luck, color: textOnPlate(red, sc) })

  const matters = 0.3 * w
  const from = x + matters + margin
  // The poem gets what the band and the matters leave over. With an inner area of 1000 by 400 and
  // a margin of 25, the band starts at 861.2 and the poem runs from 325 to 836.2.
  const shown = writePoem(env, [from, y + 0.05 * h, bandX - margin - from, 0.9 * h], 0.3 * h)

  const divider = x + matters + 0.5 * margin
  brush.rects(
    [
      [divider - line / 2, y, line, h],
      [x, y + h / 2 - 0.3 * line, matters, 0.6 * line],
    ],
    red,
  )
  for (const [i, matter] of cats.entries()) {
    // Even indices go to the right half and odd ones to the left, so the four run top right, top
    // left, bottom right, bottom left.
    const middle = x + matters - ((i % 2) + 0.5) * (matters / 2)
    const top = y + Math.floor(i / 2) * (h / 2) + 0.8 * small
    brush.label(matter, middle + 0.12 * matters, top, {
      ...serif,
      size: 1.05 * small,
      color: red,
    })
    // The copy ends 0.04 of the square's width past the middle, which keeps it left of the heading
    // at 0.12.
    const copy = [middle - 0.24 * matters, top, 0.28 * matters, h / 2 - 2 * small] as const
    greek(brush, copy, text, 0.35, { pitch: 0.9 * small, seed: i + 7, vertical: true })
  }
  return shown
}

/** The same from top to bottom. */
const printTall = (env: DrawEnv<Fortune>, brush: Brush, { inner, margin, line, red }: Slip): BBox | null => {
  const { cut, sc, st } = env
  const { rank, cats } = cut.params
  const { text } = paperOf(sc)
  const small = smallSize(env)
  const [x, y, w, h] = inner
  const middle = x + w / 2
  const serif = { font: styleFont(st, 'serif'), track: 0.3, align: 'center' } as const

  const head = 0.1 * h
  const band = 1.2 * head
  brush.label(`第${kanjiNum(lineN(cut))}番`, middle, y + 0.45 * head, {
    ...serif,
    size: 0.5 * head,
    color: text,
  })
  brush.rects([[middle - 0.2 * w, y + head, 0.4 * w, band]], red)
  const luck = { ...serif, size: 0.62 * band, color: textOnPlate(red, sc) }
  brush.label(rank, middle, y + head + band / 2, luck)

  // Number and band take 0.22 h and the matters 0.2 h, so the poem has 0.58 h less a margin at
  // either end. The rule below runs through the middle of the lower margin.
  const top = y + head + band + margin
  const foot = y + 0.8 * h - margin
  const shown = writePoem(env, [x + 0.08 * w, top, 0.84 * w, foot - top], 0.3 * w)

  brush.rects([[x, foot + 0.5 * margin - line / 2, w, line]], red)
  for (const [i, matter] of cats.entries()) {
    const cell = w / 4
    // Cells are counted from the right edge, as the columns are read.
    const at = x + w - (i + 0.5) * cell
    const print = { ...serif, vertical: true, align: 'left', track: 0, size: small } as const
    brush.label(matter, at + 0.22 * cell, foot + margin, { ...print, color: red })
    const copy = [at - 0.4 * cell, foot + margin, 0.5 * cell, 0.2 * h - margin] as const
    greek(brush, copy, text, 0.35, { pitch: 0.8 * small, seed: i + 7, vertical: true })
  }
  return shown
}

/** A fortune slip from a shrine unfolds; the lyric is its poem. */
export const omikuji = layout<Fortune>({
  name: 'おみくじ',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  portrait: 1.1,
  treat: 'safe',
  enterBias: { wipe: 1.5, blur: 1.3, type: 1.2 },

  plan(rng, _input, style) {
    // `splice` takes each pick out of the list, so no matter comes twice on a slip. It works on a
    // copy because `MATTERS` is shared by all slips.
    const matters = [...MATTERS]
    return {
      font: rng.chance(0.4) ? 'brush' : rng.pick(fontsOf(style, ['serif'])),
      rank: rng.pick(RANKS),
      cats: [0, 0, 0, 0].map(() => matters.splice(rng.int(0, matters.length - 1), 1)[0]),
    }
  },

  buildUp: (env) => Math.max(uncoveredAt(UNFOLDS_AT, UNFOLDS), poemAt(env) + env.cut.inDur),

  render(env) {
    const { ctx, W, H, sc, lt, pOut } = env
    const { fill, text } = paperOf(sc)
    const port = isPort(env)
    const short = shortSide(env)
    const brush = furniture(env).fainter(E.outCubic(ramp(lt, 0, 0.2)) * (1 - ramp(pOut, 0.75, 0.25)))
    if (brush.a <= 0.01) return null

    const w = port ? 0.84 * W : Math.min(0.88 * W, 1.7 * H)
    const h = port ? Math.min(0.82 * H, 1.7 * w) : Math.min(0.66 * H, 0.46 * w)
    const [x, y] = [(W - w) / 2, (H - h) / 2]
    // At least 0.12 of the slip shows, even before it unfolds and while it leaves.
    const open = Math.max(0.12, openness(env, UNFOLDS_AT, UNFOLDS, [0.1, 0.9]))
    const seen: Rect = port ? [x, y, w, h * open] : [x + w * (1 - open), y, w * open, h]
    layPaper(env, brush, seen)

    const margin = 0.05 * Math.min(w, h)
    const line = Math.max(1.5, 0.002 * short)
    const red = plateCol([sc.accent, sc.accent2, text], sc, fill, 1.7)
    const inset = (by: number): Rect => [x + by, y + by, w - 2 * by, h - 2 * by]
    const [seenX, seenY, seenW, seenH] = seen
    const shown = clipped(ctx, seenX, seenY, seenW, seenH, () => {
      brush.frames([inset(margin)], red, 1.8 * line)
      brush.frames([inset(1.35 * margin)], red, 0.7 * line)
      // The inner area starts at two margins, clear of the second frame at 1.35.
      return (port ? printTall : printWide)(env, brush, { inner: inset(2 * margin), margin, line, red })
    })
    // Only creases on the open part are drawn. At 0.6 open, portrait has those at 0.25 and 0.5,
    // landscape those at 0.5 and 0.75.
    const folds = [0.25, 0.5, 0.75].filter((at) => (port ? at < open : at > 1 - open))
    const creases = folds.map((at) =>
      port ? ([x, y + at * h, x + w, y + at * h] as const) : ([x + at * w, y, x + at * w, y + h] as const),
    )
    brush.segs(creases, mix(fill, text, 0.12), 1, 0.8)
    return shown
  },
})
