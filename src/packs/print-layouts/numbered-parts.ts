/**
 * The lyric in parts that are counted: as the entries of a table of contents, or each beside a large numeral.
 */
import type { BBox, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, E, lerp, padNumber, wordSpaced } from '../../core'
import {
  arrivalOf,
  type Brush,
  box,
  charUnits,
  clipped,
  fitted,
  flat,
  furniture,
  hasLatin,
  isPort,
  type Print,
  presence,
  type Rect,
  ramp,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
  tipPts,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { columnCells, forcedChunks, piecesOr } from './kit'
import { leaderDots } from './ornaments'

/** From one part's entrance to the next, in steps of the stagger. */
const MI_APART = 3

const lastPartStands = (env: DrawEnv<{ chunks: string[] }>): number =>
  arrivalOf(env, MI_APART * (env.cut.params.chunks.length - 1))

/** An entry of the table of contents: a part of the lyric, or a faint one before and after these. */
interface Entry {
  text: string
  page: string
  /** When it comes, in seconds. */
  from: number
  /** Its number among the parts of the lyric; none for a faint entry. */
  i?: number
}

interface Table {
  font: FontKey
  entries: Entry[]
  /** The part that is being sung. */
  now: number
  mark: string
}

/** Columns from the right, whose leaders run down to the page numbers. */
const tableInColumns = (env: DrawEnv, { font, entries, now }: Table): BBox | null => {
  const { W, H, sc, st } = env
  const small = smallSize(env)
  const brush = furniture(env, { track: 0, vertical: true })
  const n = entries.length
  const columnW = Math.min((0.86 * W) / (n + 1), 0.22 * shortSide(env))
  const right = (W + (n + 1.2) * columnW) / 2
  const [top, bottom] = [0.14 * H, 0.86 * H]
  const pageY = bottom - 2.7 * small
  const longest = Math.max(...entries.map(({ text }) => columnCells(text)))
  const size = Math.min(0.7 * columnW, ((bottom - top) * 0.62) / longest / 1.03)
  const { accent } = sc

  const title = { font: styleFont(st, 'serif'), size: 0.5 * columnW, track: 0.6, color: sc.fg }
  const ruleX = right - 1.05 * columnW
  const ruled = (bottom - top) * presence(env, E.inOutCubic, 0.6, 0.05)
  brush.label('目次', right - 0.45 * columnW, top, { ...title, alpha: presence(env, E.outCubic, 0.4) })
  brush.segs([[ruleX, top, ruleX, top + ruled]], sc.fg, Math.max(1.2, 0.0016 * shortSide(env)))

  const boxes = entries.map(({ text, page, from, i }, column) => {
    const x = right - (1.7 + column) * columnW
    if (i === undefined) {
      const faint = brush.fainter(0.5 * presence(env, E.outCubic, 0.4, from))
      const leader: Segment = [x, top + 1.2 * size, x, bottom - 3.5 * small]
      faint.label(text, x, top, { font: styleFont(st, 'serif'), size: 0.6 * size })
      faint.dots(leaderDots(leader, 0.6 * small, Math.max(1, 0.07 * small)), sc.sub)
      faint.label(page, x, pageY, { size: 0.9 * small })
      return null
    }
    const current = i === now
    const alpha = presence(env, E.outCubic, 0.5, from)
    const set = { text: flat(text), font, size, track: 0.03, vertical: true, align: 'left' } as const
    const shown = mainDraw(env, { ...set, x, y: top, color: sc.fg, mi: MI_APART * i })
    const dotsY = top + (columnCells(text) * 1.03 + 0.4) * size
    const leader: Segment = [x, dotsY, x, lerp(dotsY, pageY - 0.9 * small, alpha)]
    brush.dots(leaderDots(leader, 0.6 * small, Math.max(1.2, 0.08 * small)), current ? accent : sc.sub, alpha)
    brush.label(page, x, pageY, { color: current ? accent : sc.fg, alpha })
    if (current) {
      const bar: Rect = [x - 0.5 * columnW, top - 1.6 * small, columnW, 0.35 * small]
      brush.rects([bar], accent, clamp(2 * alpha - 0.5))
    }
    return shown
  })
  return boxes.reduce(unionBB, null) ?? box(right - (1.2 + n) * columnW, top, right, bottom)
}

/** The title over a table in rows, and the rules that grow above and below it from opposite ends. */
const drawTableFrame = (env: DrawEnv, brush: Brush, [left, top, w, high]: Rect) => {
  const { sc, st } = env
  const small = smallSize(env)
  const right = left + w
  const headY = top - 2.8 * small
  const headed = presence(env, E.outCubic, 0.4)
  const title = { font: styleFont(st, 'serif'), size: 2.1 * small, track: 0.5, color: sc.fg, alpha: headed }
  brush.label('目次', left, headY - 0.2 * small, title)
  brush.label('CONTENTS', right, headY, { size: 0.85 * small, track: 0.3, align: 'right', alpha: headed })
  const width = Math.max(1.2, 0.0016 * shortSide(env))
  const ruled = w * presence(env, E.inOutCubic, 0.6, 0.05)
  const foot = top + high + 0.2 * small
  brush.segs([[left, headY + 1.4 * small, left + ruled, headY + 1.4 * small]], sc.fg, 1.6 * width)
  brush.segs([[right - ruled, foot, right, foot]], sc.fg, width, 0.7)
}

/** A bar, a triangle or a dot stands before the row that is being sung, whose text has the `size`. */
const markEntry = (env: DrawEnv, brush: Brush, mark: string, [x, y]: Point, size: number) => {
  const { accent } = env.sc
  const small = smallSize(env)
  if (mark === 'bar') brush.rects([[x - 1.1 * small, y - 0.45 * size, 0.35 * small, 0.9 * size]], accent)
  else if (mark === 'tri') brush.polys([tipPts(x - 0.4 * small, y, 0, 0.9 * small, small)], accent)
  else brush.dots([[x - 0.9 * small, y, 0.3 * small]], accent)
}

/** Numbered rows, whose leaders run right to the page numbers. */
const tableInRows = (env: DrawEnv, { font, entries, now, mark }: Table): BBox | null => {
  const { W, H, sc, st } = env
  const small = smallSize(env)
  const brush = furniture(env, { track: 0 })
  const { accent } = sc
  const serif = styleFont(st, 'serif')
  const w = (isPort(env) ? 0.84 : 0.66) * W
  const left = (W - w) / 2
  const [numberW, pageW] = [3.4, 5] // the columns before and behind the entries, × the small size
  const [textX, pageX] = [left + numberW * small, left + w]
  const texts = entries.filter(({ i }) => i !== undefined)
  const k = Math.max(1, texts.length)
  const faintH = 2.6 * small
  const faints = entries.length - texts.length

  const most = Math.min((0.66 * H - faints * faintH) / k, 0.26 * shortSide(env))
  const set = { font, track: 0.03, align: 'left', color: sc.fg } as const
  const room = 0.92 * (w - (numberW + pageW + 2) * small)
  const size = Math.min(
    0.64 * most,
    ...texts.map(({ text }) => fitted({ ...set, text }, room, 0.7 * most).size),
  )
  const rowH = Math.max(1.62 * size, 2.4 * small)
  const high = k * rowH + faints * faintH
  const top = (H - high) / 2 + 1.8 * small

  drawTableFrame(env, brush, [left, top, w, high])

  let bottom = top
  const boxes = entries.map(({ text, page, from, i }) => {
    const own = i === undefined ? faintH : rowH
    const y = bottom + own / 2
    bottom += own
    if (i === undefined) {
      const faint = brush.fainter(0.45 * presence(env, E.outCubic, 0.4, from))
      const leader: Segment = [textX + 3.4 * small, y + 0.3 * small, pageX - pageW * small, y + 0.3 * small]
      faint.label(`${text}章`, textX, y, { font: serif, size: 1.1 * small })
      faint.dots(leaderDots(leader, 0.55 * small, Math.max(1, 0.07 * small)), sc.sub)
      faint.label(page, pageX, y, { align: 'right' })
      return null
    }
    const current = i === now
    const alpha = presence(env, E.outCubic, 0.5, from)
    const color = current ? accent : sc.sub
    brush.label(padNumber(i + 1), left, y, { size: 1.2 * small, color, alpha })
    const shown = mainDraw(env, { ...set, text, size, x: textX, y, mi: MI_APART * i })
    const dotsX = textX + widthOf({ ...set, text, size }) + 0.8 * small
    const dotsY = y + 0.3 * size
    const leader: Segment = [dotsX, dotsY, lerp(dotsX, pageX - pageW * small, alpha), dotsY]
    brush.dots(leaderDots(leader, 0.55 * small, Math.max(1.2, 0.08 * small)), color, alpha)
    brush.label(page, pageX, y, { size: 1.4 * small, align: 'right', color: current ? accent : sc.fg, alpha })
    if (current) markEntry(env, brush.fainter(clamp(2 * alpha - 0.4)), mark, [left, y], size)
    return shown
  })
  return boxes.reduce(unionBB, null) ?? box(left, top, left + w, top + high)
}

/**
 * The lyric as a table of contents, with leaders to page numbers and a mark at the entry that is being sung.
 */
export const contents = layout({
  name: '目次',
  tags: ['editorial', 'calm'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 20,
  enterBias: { wipe: 1.5, type: 1.3, slice: 1.2 },

  plan: (rng, input, style) => {
    const { text, n } = input
    const k = n <= 4 ? 1 : n <= 9 ? 2 : n <= 14 ? 3 : 4
    return {
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      chunks: forcedChunks(text, k),
      variant: isPort(input) || hasLatin(text) ? 'rows' : rng.pick(['rows', 'rows', 'tate']),
      page0: rng.int(3, 40),
      step: rng.int(6, 22), // pages to the next entry
      mark: rng.pick(['bar', 'tri', 'dot']),
      ctx: rng.chance(0.75), // faint entries before and after
    }
  },

  buildUp: (env) => lastPartStands(env),

  render(env) {
    const { cut, lt, pace } = env
    const { font, variant, page0, step, mark, ctx } = cut.params
    const parts = piecesOr(cut.params.chunks, cut.text)
    const k = parts.length
    const now = Math.min(k - 1, Math.floor(ramp(lt / pace, 0, Math.max(0.3, 0.92 * cut.dur)) * k))
    const upright = variant === 'tate'
    const first = upright ? 0.15 : 0.1
    const entries: Entry[] = parts.map((text, i) => {
      return { text, page: padNumber(page0 + i * step, 3), from: first + 0.1 * i, i }
    })
    if (ctx) {
      entries.unshift({ text: '序', page: '000', from: 0.05 })
      entries.push({ text: '終', page: padNumber(page0 + k * step + 14, 3), from: 0.1 + 0.1 * k })
    }
    const table = { font, entries, now, mark }
    return upright ? tableInColumns(env, table) : tableInRows(env, table)
  },
})

/** Where a part of the lyric stands, and its numeral, which rises into a window. */
interface PartPlace {
  x: number
  y: number
  numeral: { x: number; y: number }
  window: Rect
}

type Counted = {
  chunks: string[]
  font: string
  numFont: string
  variant: string
  num: string
  label: string
}

/** The parts of a numbered lyric, and what its three arrangements measure and paint with. */
const listOf = (env: DrawEnv<Counted>) => {
  const { cut, sc } = env
  const { chunks, font, numFont } = cut.params
  const parts = piecesOr(chunks, cut.text)
  const short = shortSide(env)
  const small = smallSize(env)
  const set = { font, track: 0.02, align: 'left', color: sc.fg } as const
  return {
    parts,
    set,
    small,
    brush: furniture(env, { size: 0.85 * small, track: 0.3 }),
    fine: Math.max(1.2, 0.0018 * short),
    /** How wide a numeral is, in em. */
    numeralEm: widthOf({ text: '00', font: numFont, size: 100, track: -0.02 }) / 100,
    /** The size at which every part fits into w x h. */
    sizeIn: (w: number, h: number) =>
      Math.min(...parts.map((text) => fitted({ ...set, text }, w, h, 0.2 * short).size)),
  }
}
type List = ReturnType<typeof listOf>

/** Draws its rules and labels, and answers with the sizes of parts and numerals and where they stand. */
type Arrangement = (
  env: DrawEnv<Counted>,
  list: List,
) => { size: number; numeralSize: number; places: PartPlace[] }

/** Down a flight of steps, each part over a giant numeral. */
const inSteps: Arrangement = (env, { parts, set, numeralEm, sizeIn }) => {
  const { W, H } = env
  const k = parts.length
  const port = isPort(env)
  const w = (port ? 0.8 : 0.66) * W
  const rowH = ((port ? 0.66 : 0.72) * H) / k
  const size = sizeIn(0.8 * w, 0.62 * rowH)
  const numeralSize = Math.min(1.02 * rowH, 0.5 * shortSide(env))
  const half = (numeralEm * numeralSize) / 2
  const places = parts.map((text, i): PartPlace => {
    const width = widthOf({ ...set, text, size })
    const aside = k > 1 ? (i / (k - 1) - 0.5) * 0.2 * w : 0
    const x = (W - width) / 2 + aside
    const y = H / 2 + (i - (k - 1) / 2) * rowH
    const numeralX = clamp(x + 0.3 * Math.min(width, 2 * half), 0.04 * W + half, 0.96 * W - half)
    return { x, y, numeral: { x: numeralX, y }, window: [0, y - 0.75 * rowH, W, 1.5 * rowH] }
  })
  return { size, numeralSize, places }
}

/** Side by side between hairlines, each part under its label, its numeral and a rule. */
const inColumns: Arrangement = (env, { parts, small, brush, fine, sizeIn }) => {
  const { W, H, cut, sc } = env
  const w = (0.86 * W) / parts.length
  const size = sizeIn(0.86 * w, 0.3 * H)
  const numeralSize = Math.min(0.42 * w, Math.max(1.5 * size, 0.14 * shortSide(env)), 0.3 * H)
  const top = (H - 1.05 * numeralSize - 1.4 * size) / 2 + small
  const ruleY = top + 1.05 * numeralSize
  const places = parts.map((_, i): PartPlace => {
    const left = 0.07 * W + i * w
    const x = left + 0.07 * w
    const ruled = presence(env, E.inOutCubic, 0.6, 0.1 + 0.08 * i)
    const alpha = presence(env, E.outCubic, 0.4, 0.1 + 0.1 * i)
    const reach = 0.28 * H * ruled
    if (i) brush.segs([[left, H / 2 - reach, left, H / 2 + reach]], sc.sub, fine, 0.7)
    brush.segs([[x, ruleY, x + 0.82 * w * ruled, ruleY]], sc.fg, 1.4 * fine)
    brush.label(cut.params.label, x, top - 0.9 * small, { color: i ? sc.sub : sc.accent, alpha })
    const window: Rect = [left, top, w, 1.02 * numeralSize]
    return { x, y: ruleY + 0.85 * size, numeral: { x, y: top + 0.5 * numeralSize }, window }
  })
  return { size, numeralSize, places }
}

/** In rows between hairlines, each part behind its numeral. */
const inRows: Arrangement = (env, { parts, small, brush, fine, numeralEm, sizeIn }) => {
  const { W, H, cut, sc } = env
  const k = parts.length
  const port = isPort(env)
  const w = (port ? 0.86 : 0.7) * W
  const left = (W - w) / 2
  const rowH = Math.min(((port ? 0.62 : 0.72) * H) / k, (port ? 0.3 : 0.34) * shortSide(env))
  const numeralSize = (port ? 0.56 : 0.72) * rowH
  const x = left + (numeralEm + 0.3) * numeralSize
  const top = (H - k * rowH) / 2
  const places = parts.map((_, i): PartPlace => {
    const y = top + (i + 0.5) * rowH
    const ruled = w * presence(env, E.inOutCubic, 0.6, 0.06 + 0.08 * i)
    if (!i) brush.segs([[left + w - ruled, top, left + w, top]], sc.fg, 1.6 * fine)
    brush.segs([[left, y + rowH / 2, left + ruled, y + rowH / 2]], sc.sub, fine, 0.8)
    const window: Rect = [left - 2, y - rowH / 2 + 2, x - left, rowH - 4]
    return { x, y, numeral: { x: left, y: y + 0.02 * numeralSize }, window }
  })
  const alpha = presence(env, E.outCubic, 0.4, 0.1)
  brush.label(cut.params.label, left + w, top - 0.9 * small, { align: 'right', color: sc.accent, alpha })
  return { size: sizeIn(0.96 * (left + w - x), 0.6 * rowH), numeralSize, places }
}

/** How the numerals are printed. Giant ones are always hollow. */
const numeralPrint = ({ cut, sc }: DrawEnv<Counted>, size: number): Print => {
  const { numFont, variant, num } = cut.params
  const face = { font: numFont, size, track: -0.02 }
  const hollow = (width: number) => ({ ...face, fill: false, stroke: Math.max(1.5, width * size) })
  const color = num === 'accent' ? sc.accent : sc.fg
  if (variant === 'behind') return { ...hollow(0.008), color, alpha: 0.55, align: 'center' }
  if (num === 'dim') return { ...face, color: sc.sub, alpha: 0.45 }
  return { ...(num === 'outline' ? hollow(0.012) : face), color }
}

/**
 * The lyric in up to four parts, each with a large numeral: side by side, in rows, or down a flight of steps.
 */
export const numbered = layout<Counted>({
  name: '番号付き',
  tags: ['graphic', 'editorial', 'pop'],
  fits: (n) => n >= 2 && n <= 18,
  enterBias: { slice: 1.3, wipe: 1.3, drop: 1.2 },

  plan: (rng, input, style) => {
    const { text, n } = input
    const k = n <= 7 ? 2 : n <= 12 ? 3 : 4
    return {
      chunks: n <= 3 && !wordSpaced(text) ? charUnits(text).slice(0, 3) : forcedChunks(text, k),
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      numFont: rng.pick(fontsOf(style, ['display'])),
      variant: rng.pick([isPort(input) ? 'rows' : 'cols', 'rows', 'behind']),
      num: rng.pick(['outline', 'accent', 'dim']),
      label: rng.pick(['STEP', 'PART', 'No.', 'SCENE']),
    }
  },

  buildUp: (env) => lastPartStands(env),

  render(env) {
    const { ctx, cut, lt, pOut } = env
    const { variant } = cut.params
    const list = listOf(env)
    const { parts, set, brush } = list
    if (!parts.length) return null
    const columns = variant === 'cols' && !isPort(env) && parts.length <= 3
    const arrange = variant === 'behind' ? inSteps : columns ? inColumns : inRows
    const { size, numeralSize, places } = arrange(env, list)
    const print = numeralPrint(env, numeralSize)

    const boxes = places.map(({ x, y, numeral, window }, i) => {
      const [left, top, wide, high] = window
      const sunk = 1 - E.outExpo(ramp(lt, 0.04 + 0.1 * i, 0.55)) + E.inCubic(pOut)
      if (sunk < 1) {
        clipped(ctx, left, top, wide, high, () => {
          brush.label(padNumber(i + 1), numeral.x, numeral.y + 1.1 * sunk * numeralSize, print)
        })
      }
      return mainDraw(env, { ...set, text: parts[i], size, x, y, mi: MI_APART * i })
    })
    return boxes.reduce(unionBB, null)
  },
})
