import type { BBox, DrawEnv, Point, Scheme } from '../../contract'
import { clamp, contrast, E, lerp, mix, saved } from '../../core'
import {
  type Brush,
  boxAbout,
  firstOK,
  furniture,
  isPort,
  miAt,
  pivoted,
  plateCol,
  plateHold,
  presence,
  type Rect,
  ramp,
  remaining,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { darkestOf, drawPaper, dropShadow, fittedLines, paperOf } from './kit'

const WEEKDAYS = [...'日月火水木金土']
const DAYS = ['SUN', 'MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT']
const MONTHS = [
  ...['JANUARY', 'FEBRUARY', 'MARCH', 'APRIL', 'MAY', 'JUNE'],
  ...['JULY', 'AUGUST', 'SEPTEMBER', 'OCTOBER', 'NOVEMBER', 'DECEMBER'],
]
const MONTH_LENGTHS = [31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31]
/** The six days of luck, which go round. */
const LUCK = ['大安', '赤口', '先勝', '友引', '先負', '仏滅']

type Page = {
  font: string
  variant: string
  /** 0 for January. */
  month: number
  /** The weekday of the 1st, 0 for Sunday. */
  off: number
  /** The day that the title card shows. */
  day: number
  /** How many the month has, if it can have so many. */
  days: number
}

/** In seconds: a pad fades in; in a month the day's cell grows, and the lyric begins in it. */
const [FADES_IN, GROWS_AT, GROWS, WRITTEN_AT] = [0.3, 0.12, 0.35, 0.2]

/**
 * The day that the song has come to: one more with every line, and from the 1st again after the month's last.
 */
const today = ({ cut }: DrawEnv<Page>): { date: number; weekday: number; days: number } => {
  const { off, day, month } = cut.params
  const days = Math.min(cut.params.days, MONTH_LENGTHS[month]) // drawn apart, they would give February a 31st
  const date = ((day + Math.trunc(cut.line)) % days) + 1
  return { date, weekday: (off + date - 1) % 7, days }
}

/**
 * The colour a weekday is printed in: Sundays are red, Saturdays blue, if the scheme has two such colours.
 */
const dayColour = (sc: Scheme, weekday: number): string => {
  const { fill, text } = paperOf(sc)
  if (weekday === 0) return plateCol([sc.accent, sc.accent2], sc, fill, 2.2)
  return weekday === 6 ? plateCol([sc.accent2, sc.accent], sc, fill, 2.2) : text
}

/** A pad's page is printed from `left` to `right`, and from `top`, under the binding; the pad is h from y. */
type PadArea = Record<'left' | 'right' | 'top' | 'y' | 'h', number>

/** At the head of the page the month by number and name, and in a red frame the day's luck. */
const printPadHead = (env: DrawEnv<Page>, print: Brush, { left, right, top, h }: PadArea) => {
  const { cut, sc, st } = env
  const { month } = cut.params
  const { date } = today(env)
  const small = smallSize(env)
  const number = String(month + 1)
  const big = { size: 0.1 * h }
  const name = left + print.widthOf(number, big) + 0.02 * h
  const mono = styleFont(st, 'mono')
  print.label(number, left, top + 0.09 * h, big)
  print.label(MONTHS[month], name, top + 0.1 * h, { font: mono, size: 0.9 * small, track: 0.3, alpha: 0.8 })
  const red = dayColour(sc, 0)
  const serif = styleFont(st, 'serif')
  const luck = [right - 3.2 * small, top + 0.06 * h, 3.2 * small, 1.6 * small, 0.2 * small] as const
  print.frames([luck], red, Math.max(1.5, 0.08 * small))
  const luckPrint = { font: serif, size: 1.05 * small, align: 'center', color: red } as const
  print.label(LUCK[(date + month) % 6], right - 1.6 * small, luck[1] + 0.8 * small, luckPrint)
}

/** At its foot, under a rule, the weekday in Japanese, and the date with the weekday in English. */
const printPadFoot = (env: DrawEnv<Page>, print: Brush, { left, right, y, h }: PadArea, color: string) => {
  const { sc, st } = env
  const { date, weekday } = today(env)
  const small = smallSize(env)
  const [serif, mono] = [styleFont(st, 'serif'), styleFont(st, 'mono')]
  print.segs(
    [[left, y + 0.8 * h, right, y + 0.8 * h]],
    paperOf(sc).text,
    Math.max(1, 0.0015 * shortSide(env)),
    0.5,
  )
  print.label(`${WEEKDAYS[weekday]}曜日`, left, y + 0.88 * h, { font: serif, size: 1.5 * small, color })
  const foot = { font: mono, size: 1.1 * small, track: 0.2, align: 'right', color } as const
  print.label(`${date}  ${DAYS[weekday]}`, right, y + 0.88 * h, foot)
}

/** The dark strip with two holes that holds the pages together. */
const drawBinding = (sc: Scheme, brush: Brush, [x, y, w, h]: Rect) => {
  const stands = (c: string) => contrast(c, sc.bg) >= 1.5 && contrast(c, paperOf(sc).fill) >= 1.8
  const colour = firstOK([darkestOf(sc), sc.ink, sc.accent, sc.sub], stands, sc.sub)
  const holes = [0.3, 0.7].map((at) => [x + at * w, y + h / 2, 0.22 * h] as const)
  brush.rects([[x - 0.02 * w, y, 1.04 * w, h]], colour)
  brush.dots(holes, sc.bg)
}

/**
 * A pad with a page for every day: the lyric stands in place of the date, and the page is torn off as it
 * leaves.
 */
const drawPad = (env: DrawEnv<Page>): BBox | null => {
  const { ctx, W, H, cut, sc, lt, pOut } = env
  const { font, day } = cut.params
  const { fill, text } = paperOf(sc)
  const { date, weekday, days } = today(env)
  const port = isPort(env)
  const short = shortSide(env)
  const w = port ? 0.84 * W : Math.min(0.6 * W, 0.86 * H * 0.95)
  const h = port ? Math.min(0.7 * H, 1.3 * w) : 0.84 * H
  const [x, y] = [(W - w) / 2, (H - h) / 2 + 0.03 * h]
  const binding = 0.08 * h
  const top = y + binding
  const page = [x, top, w, h - binding] as const
  const [left, right] = [x + 0.07 * w, x + 0.93 * w]
  const area = { left, right, top, y, h }

  const brush = furniture(env, { font, track: 0, color: text }).fainter(E.outCubic(ramp(lt, 0, FADES_IN)))
  for (const i of [3, 2, 1]) {
    brush.rects([[x + 2 * i, top, w, h - binding + 0.006 * short * i]], mix(fill, text, 0.08 * i))
  }
  dropShadow(env, brush, [x, y, w, h])
  brush.rects([page], fill)
  const next = { size: 0.3 * h, color: dayColour(sc, (weekday + 1) % 7), alpha: 0.18 }
  brush.label(String((date % days) + 1), W / 2, y + 0.55 * h, { ...next, align: 'center' })

  const torn = E.inCubic(pOut)
  const [hinge, turn] = day % 2 ? [x + 0.1 * w, 28] : [x + 0.9 * w, -28]
  const shown = pivoted(ctx, [hinge, top], turn * torn, 1, () => {
    ctx.translate(0, 0.6 * h * torn ** 2)
    const leaf = brush.fainter(1 - ramp(pOut, 0.7, 0.3))
    drawPaper(sc, leaf, page)

    const print = leaf.fainter(E.outCubic(ramp(lt, 0.1, 0.4)))
    printPadHead(env, print, area)

    const wanted = dayColour(sc, weekday)
    const color = contrast(wanted, fill) >= 3 ? wanted : text
    const set = { text: cut.text, font, lead: 1.08, track: 0.02, color, plate: fill }
    const lyric = fittedLines(set, right - left, 0.46 * h, 3, 0.24 * short)
    const drawn = mainDraw(env, { ...lyric, x: W / 2, y: top + 0.47 * h, noHold: plateHold(env) })

    printPadFoot(env, print, area, color)
    return drawn
  })

  drawBinding(sc, brush, [x, y, w, binding])
  return shown
}

/** A month's grid of five weeks, under a `head` with the weekdays, and how far the day's cell has grown. */
const monthOf = (env: DrawEnv<Page>) => {
  const { W, H, cut, lt } = env
  const port = isPort(env)
  const small = smallSize(env)
  const w = port ? 0.9 * W : Math.min(0.84 * W, 1.5 * H)
  const cell = w / 7
  const row = (port ? 1 : 0.72) * cell
  const head = 2.2 * small
  const left = (W - w) / 2
  const top = (H - 5 * row - head - 3 * small) / 2 + 3 * small + head
  /** Where a day's cell begins. A sixth week goes into the first, which then has room. */
  const cornerOf = (date: number): Point => {
    const place = cut.params.off + date - 1
    return [left + (place % 7) * cell, top + (Math.floor(place / 7) % 5) * row]
  }
  return { left, top, w, cell, row, head, cornerOf, zoom: E.inOutCubic(ramp(lt, GROWS_AT, GROWS)) }
}
type Month = ReturnType<typeof monthOf>

/** The month's number and name, over the names of the weekdays. */
const drawMonthHead = (env: DrawEnv<Page>, { left, top, cell, head }: Month) => {
  const { cut, sc, lt } = env
  const { font, month } = cut.params
  const small = smallSize(env)
  const brush = furniture(env)
  const there = E.outCubic(ramp(lt, 0, FADES_IN)) * remaining(env)
  const number = String(month + 1)
  const title = { font, size: 2.6 * small, track: 0, color: sc.fg }
  brush.label(number, left, top - head - 1.7 * small, { ...title, alpha: there })
  const name = left + brush.widthOf(number, title) + 0.6 * small
  brush.label(MONTHS[month], name, top - head - 1.3 * small, { size: small, track: 0.4, alpha: there })
  const weekend = [sc.accent, contrast(sc.accent2, sc.bg) > 1.6 ? sc.accent2 : sc.sub]
  for (const [c, weekdayName] of DAYS.entries()) {
    const color = c === 0 ? weekend[0] : c === 6 ? weekend[1] : sc.sub
    const print = { size: 0.8 * small, track: 0.2, align: 'center', color, alpha: there } as const
    brush.label(weekdayName, left + (c + 0.5) * cell, top - 0.45 * head, print)
  }
}

/** The rules between the weeks and all the other days, which dim as the day's cell grows. */
const drawOtherDays = (env: DrawEnv<Page>, { left, top, w, cell, row, cornerOf, zoom }: Month) => {
  const { cut, sc, lt } = env
  const { off } = cut.params
  const { date, days } = today(env)
  const brush = furniture(env)
  const dimmed = 1 - 0.55 * zoom
  for (let r = 0; r <= 5; r++) {
    const drawn = w * presence(env, E.inOutCubic, 0.4, 0.03 * r)
    brush.segs([[left, top + r * row, left + drawn, top + r * row]], sc.sub, 1, 0.45 * dimmed)
  }
  const size = Math.min(0.28 * row, 0.24 * cell)
  for (let q = 1; q <= days; q++) {
    if (q === date) continue
    const [x, y] = cornerOf(q)
    const alpha = 0.8 * ramp(lt, 0.02 + 0.006 * (off + q - 1), 0.15) * remaining(env) * dimmed
    const color = (off + q - 1) % 7 ? sc.fg : sc.accent
    brush.label(String(q), x + 0.08 * cell, y + 0.22 * row, { size, track: 0, color, alpha })
  }
}

/** The day's cell grows into a coloured panel in the middle, with the lyric. */
const drawDayPanel = (env: DrawEnv<Page>, { top, w, cell, row, cornerOf, zoom }: Month): BBox | null => {
  const { ctx, W, H, cut, sc, lt } = env
  const { font } = cut.params
  const { date, weekday } = today(env)
  const short = shortSide(env)
  const [pw, ph] = isPort(env) ? [0.84 * W, 0.34 * H] : [Math.min(0.7 * W, 0.9 * w), 0.5 * H]
  const middle = top + 2.5 * row
  const [fromX, fromY] = cornerOf(date)
  const [x, y] = [lerp(fromX, (W - pw) / 2, zoom), lerp(fromY, middle - ph / 2, zoom)]
  const [wide, high] = [lerp(cell, pw, zoom), lerp(row, ph, zoom)]
  const panel = plateCol([sc.accent, sc.ink], sc)
  const color = textOnPlate(panel, sc)
  const field = furniture(env).fainter(clamp(lt / 0.12) * remaining(env))
  dropShadow(env, field.fainter(zoom), [x, y, wide, high], 0.015 * short)
  field.rects([[x, y, wide, high]], panel)
  const day = { size: Math.max(0.28 * row, (0.12 * ph * wide) / pw), track: 0, color }
  field.label(String(date), x + 0.04 * wide, y + 0.13 * high, day)
  const weekdayPrint = { size: Math.max(6, (0.06 * ph * wide) / pw), track: 0.3, color, alpha: zoom } as const
  field.label(DAYS[weekday], x + 0.96 * wide, y + 0.12 * high, { ...weekdayPrint, align: 'right' })

  // The lyric is set for the panel as it will be, and grows with it.
  const set = { text: cut.text, font, lead: 1.08, track: 0.02, color, plate: panel }
  const lyric = fittedLines(set, 0.88 * pw, 0.62 * ph, 3, 0.2 * short)
  const shown = saved(ctx, () => {
    ctx.translate(x, y)
    ctx.scale(wide / pw, high / ph)
    return mainDraw(env, {
      ...lyric,
      x: pw / 2,
      y: 0.57 * ph,
      mi: miAt(env, WRITTEN_AT),
      noHold: plateHold(env),
    })
  })
  return shown && boxAbout(W / 2, middle, pw, ph)
}

/** A month's grid, in which the day grows into a panel with the lyric. */
const drawMonth = (env: DrawEnv<Page>): BBox | null => {
  const month = monthOf(env)
  drawMonthHead(env, month)
  drawOtherDays(env, month)
  return drawDayPanel(env, month)
}

/**
 * The lyric on a day of the calendar: a page of a pad, or a field of a month. The day goes on with every
 * line.
 */
export const calendar = layout<Page>({
  name: 'カレンダー',
  tags: ['pop', 'editorial', 'calm'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { pop: 1.3, cut: 1.3, zoom: 1.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    variant: rng.pick(['month', 'himekuri']),
    month: rng.int(0, 11),
    off: rng.int(0, 6),
    day: rng.int(3, 27),
    days: rng.pick([30, 31]),
  }),

  buildUp: ({ cut }) =>
    cut.params.variant === 'month'
      ? Math.max(GROWS_AT + GROWS, WRITTEN_AT + cut.inDur)
      : Math.max(FADES_IN, cut.inDur),

  render: (env) => (env.cut.params.variant === 'month' ? drawMonth(env) : drawPad(env)),
})
