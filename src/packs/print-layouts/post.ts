/** The lyric sent by post: on a sheet of stamps, on a postcard. */
import type { BBox, DrawEnv, Point } from '../../contract'
import { clamp, E, fmtTime, lerp, mix, TAU } from '../../core'
import {
  type Brush,
  boxAbout,
  furniture,
  hasLatin,
  isPort,
  lineNo,
  miAt,
  placed,
  plateCol,
  plateHold,
  presence,
  type Rect,
  ramp,
  remaining,
  type Segment,
  shortSide,
  smallSize,
  strip,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { columnCells, dropShadow, firstOf, fittedColumns, fittedLines, layPaper, paperOf } from './kit'
import { leaderDots } from './ornaments'

/** Punches the holes between so many stamps, and all around them; the holes are `pitch` apart. */
const perforate = (
  brush: Brush,
  [x, y, w, h]: Rect,
  pitch: number,
  colour: string,
  { cols = 1, rows = 1, hole = 0.35 } = {}, // the holes' radius, × the pitch
): void => {
  const lines: Segment[] = []
  for (let c = 0; c <= cols; c++) lines.push([x + (c * w) / cols, y, x + (c * w) / cols, y + h])
  for (let r = 0; r <= rows; r++) lines.push([x, y + (r * h) / rows, x + w, y + (r * h) / rows])
  brush.dots(
    lines.flatMap((line) => leaderDots(line, 0.99 * pitch, hole * pitch)),
    colour,
  )
}

/** A wave along x, from `from` to `to`. */
const wave = (from: number, to: number, y: number, rise: number, periods: number, steps: number): Point[] =>
  Array.from({ length: steps + 1 }, (_, i) => {
    return [lerp(from, to, i / steps), y + rise * Math.sin((TAU * periods * i) / steps)]
  })

interface SmallPrint {
  font: string
  motif: string
  val: number
  /** The lyric's first character. */
  ch: string
}

/** What is printed on a small stamp of the side q: a little picture and its price. */
const printStamp = (
  brush: Brush,
  x: number,
  y: number,
  q: number,
  color: string,
  { font, motif, val, ch }: SmallPrint,
) => {
  const line = Math.max(1.5, 0.03 * q)
  const print = { track: 0, color } as const
  if (motif === 'circle') brush.rings([[x, y + 0.08 * q, 0.24 * q]], color, line, 0.6)
  else if (motif === 'wave') {
    brush.stroke(wave(x - 0.35 * q, x + 0.35 * q, y + 0.1 * q, 0.08 * q, 1.5, 16), color, line, 0.6)
  } else brush.label(ch, x, y + 0.08 * q, { ...print, font, size: 0.45 * q, align: 'center', alpha: 0.5 })
  brush.label(String(val), x - 0.42 * q, y - 0.37 * q, { ...print, size: 0.16 * q, alpha: 0.9 })
}

/** Seconds until the lyric on the large stamp begins. */
const PRINTED_AT = 0.15

type Stamps = {
  font: string
  cols: number
  rows: number
  hc: number
  hr: number
  val: number
  motif: string
  tear: boolean
}

/** Where the stamps lie, the cells that the large one takes, and the colour of the holes between them. */
const sheetOf = ({ W, H, cut, sc }: DrawEnv<Stamps>) => {
  const { cols, rows, hc, hr } = cut.params
  const { fill, text } = paperOf(sc)
  const cell = Math.min((0.86 * W) / (cols + 0.4), (0.84 * H) / (rows + 0.6))
  const [w, h] = [cols * cell, rows * cell]
  const [left, top] = [(W - w) / 2, (H - h) / 2 + 0.1 * cell]
  const [wide, high] = rows > cols ? [2, 3] : [3, 2]
  const span = { column: Math.min(hc, cols - wide), row: Math.min(hr, rows - high), wide, high }
  return { left, top, w, h, cell, span, hole: sc.bg === fill ? mix(fill, text, 0.2) : sc.bg }
}
type Sheet = ReturnType<typeof sheetOf>

/** The small stamps pop up in a wave from the upper left, and shrink away as the cut leaves. */
const drawSmallStamps = (env: DrawEnv<Stamps>, { left, top, cell, span }: Sheet) => {
  const { cut, sc, lt } = env
  const { font, cols, rows, val, motif } = cut.params
  const { column, row, wide, high } = span
  const { fill, text } = paperOf(sc)
  const brush = furniture(env)
  const tones = [
    plateCol([sc.accent], sc, fill, 1.3),
    mix(fill, text, 0.18),
    plateCol([sc.accent2, sc.sub], sc, fill, 1.3),
    mix(fill, sc.accent, 0.45),
  ]
  const small = { font, motif, val, ch: firstOf(strip(cut.text), 1) }
  for (let r = 0; r < rows; r++) {
    for (let c = 0; c < cols; c++) {
      const taken = c >= column && c < column + wide && r >= row && r < row + high
      const e = E.outBack(ramp(lt, 0.05 + 0.03 * (c + r), 0.3), 1.5) * remaining(env)
      if (taken || e <= 0.01) continue
      const [x, y, q] = [left + (c + 0.5) * cell, top + (r + 0.5) * cell, 0.8 * cell * e]
      const tone = tones[(c + 2 * r) % 4]
      brush.rects([[x - q / 2, y - q / 2, q, q]], tone)
      if (e > 0.6) printStamp(brush, x, y, q, textOnPlate(tone, sc), small)
    }
  }
}

/** The large stamp pops up with the lyric on it; it leaves by fading, or is torn out. */
const drawLargeStamp = (env: DrawEnv<Stamps>, { left, top, cell, span, hole }: Sheet): BBox | null => {
  const { ctx, cut, sc, lt, pOut } = env
  const { font, val, tear } = cut.params
  const { fill } = paperOf(sc)
  const popped = E.outBack(ramp(lt, 0.12, 0.35), 1.3)
  const torn = tear ? E.inCubic(pOut) : 0
  const [w, h] = [span.wide * cell, span.high * cell]
  const [x, y] = [left + span.column * cell + w / 2, top + span.row * cell + h / 2]
  const side = Math.min(w, h)
  const plate = plateCol([sc.accent, sc.ink], sc, fill, 1.8)
  const textColour = textOnPlate(plate, sc)
  const brush = furniture(env).fainter(clamp(2 * popped) * (tear ? 1 - ramp(pOut, 0.6, 0.4) : remaining(env)))
  const [turn, scale] = [14 * torn - 6 * (1 - popped), 0.9 + 0.1 * popped + 0.06 * torn]
  const shown = placed(ctx, x + 0.4 * cell * torn, y - 0.8 * cell * torn, turn, scale, () => {
    const stamp = [-w / 2, -h / 2, w, h] as const
    const inset = 0.07 * side
    if (torn) dropShadow(env, brush, stamp, 0.02 * shortSide(env) * (1 + 2 * torn))
    brush.rects([stamp], fill)
    perforate(brush, stamp, 0.1 * cell, hole, { hole: 0.42 })
    brush.rects([[inset - w / 2, inset - h / 2, w - 2 * inset, h - 2 * inset]], plate)
    brush.label(String(val), 0.126 * side - w / 2, 0.168 * side - h / 2, {
      size: 0.1 * side,
      track: 0,
      color: textColour,
    })
    const number = { size: 0.045 * side, track: 0.3, align: 'right', color: textColour, alpha: 0.8 } as const
    brush.label(`LYRIC  ${lineNo(cut)}`, w / 2 - 0.126 * side, h / 2 - 0.133 * side, number)
    const lyric = fittedLines(
      { text: cut.text, font, lead: 1.08, color: textColour, plate },
      0.76 * w,
      0.56 * h,
      3,
      0.34 * side,
    )
    return mainDraw(env, {
      ...lyric,
      x: 0,
      y: 0.03 * side,
      mi: miAt(env, PRINTED_AT),
      noHold: plateHold(env),
    })
  })
  return shown && boxAbout(x, y, w, h)
}

/** A sheet of stamps pops up one by one; the lyric stands on a large one, which is torn out as it leaves. */
export const stampSheet = layout<Stamps>({
  name: '切手シート',
  tags: ['pop', 'graphic', 'calm'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 12,
  treat: 'safe',
  enterBias: { pop: 1.4, cut: 1.3, blur: 1.1 },

  plan(rng, input, style) {
    const port = isPort(input)
    return {
      font: rng.pick(fontsOf(style, ['display', 'serif'])),
      cols: port ? 3 : 5,
      rows: port ? 5 : 3,
      hc: port ? rng.int(0, 1) : 1, // where the large stamp begins: its column and row
      hr: port ? 1 : rng.int(0, 1),
      val: rng.pick([63, 84, 94, 110, 120, 140]), // yen
      motif: rng.pick(['circle', 'wave', 'char']), // on the small ones
      tear: rng.chance(0.6),
    }
  },

  buildUp: ({ cut }) => PRINTED_AT + cut.inDur,

  render(env) {
    const { cut, sc, lt, pOut } = env
    const { cols, rows, val } = cut.params
    const brush = furniture(env).fainter(E.outCubic(ramp(lt, 0, 0.35)) * (1 - ramp(pOut, 0.5, 0.5)))
    if (brush.a <= 0.01) return null

    const sheet = sheetOf(env)
    const { left, top, w, h, cell, hole } = sheet
    const margin = 0.2 * cell
    layPaper(env, brush, [left - margin, top - 1.8 * margin, w + 2 * margin, h + 2.8 * margin])
    const size = Math.min(0.8 * smallSize(env), 0.7 * margin)
    const imprint = `TESSIK POST  ·  ${val} × ${cols * rows - 3}  ·  No.${lineNo(cut)}`
    brush.label(imprint, left, top - 0.9 * margin, { size, track: 0.2, color: paperOf(sc).text, alpha: 0.7 })

    drawSmallStamps(env, sheet)
    perforate(brush.fainter(0.9), [left, top, w, h], 0.1 * cell, hole, { cols, rows })
    return drawLargeStamp(env, sheet)
  },
})

/** A stamp with a picture and its price, in the corner of a card. */
const drawStamp = (env: DrawEnv, brush: Brush, [x, y, w, h]: Rect, picture: string, val: number) => {
  const { sc } = env
  const { fill } = paperOf(sc)
  const plate = plateCol([sc.accent2, sc.accent, sc.ink], sc, fill, 1.5)
  const textColour = textOnPlate(plate, sc)
  const at = (right: number, down: number): Point => [x + right * w, y + down * h]
  brush.rects([[x, y, w, h]], plate)
  perforate(brush, [x, y, w, h], 0.1 * w, fill)
  if (picture === 'circle') brush.dots([[...at(0.5, 0.56), 0.26 * w]], textColour, 0.8)
  else if (picture === 'mount') brush.polys([[at(0.12, 0.78), at(0.5, 0.3), at(0.88, 0.78)]], textColour, 0.8)
  else
    brush.stroke(
      wave(x + 0.12 * w, x + 0.88 * w, y + 0.6 * h, 0.08 * h, 1, 12),
      textColour,
      Math.max(2, 0.05 * w),
    )
  brush.label(String(val), ...at(0.1, 0.14), { size: 0.2 * w, track: 0, color: textColour })
}

/** Seven boxes for the postal code, with a dash behind the third; `right` is where they end. */
const drawZip = (
  brush: Brush,
  right: number,
  top: number,
  side: number,
  zip: string,
  print: { font: string; color: string; red: string },
) => {
  const gap = 0.22 * side
  const { font, color, red } = print
  const lefts = [...zip].map((_, i) => right - (7 - i) * (side + gap) - (i < 3 ? 1.5 * gap : 0))
  const width = Math.max(1.2, 0.06 * side)
  brush.frames(
    lefts.map((x) => [x, top, side, 1.25 * side, 0.08 * side] as const),
    red,
    width,
  )
  brush.segs([[lefts[3] - 2.2 * gap, top + 0.62 * side, lefts[3] - 0.6 * gap, top + 0.62 * side]], red, width)
  for (const [i, digit] of [...zip].entries()) {
    const look = { font, size: 0.8 * side, track: 0, color, alpha: 0.9 }
    brush.label(digit, lefts[i] + side / 2, top + 0.66 * side, { ...look, align: 'center' })
  }
}

/**
 * A postmark of the radius r about the origin: the time between two bars in a ring, and waves to its right.
 */
const drawPostmark = (brush: Brush, r: number, time: string, color: string) => {
  brush.rings([[0, 0, r]], color, Math.max(1.5, 0.05 * r))
  brush.rings([[0, 0, 0.8 * r]], color, Math.max(1, 0.025 * r))
  brush.label(time, 0, 0, { size: 0.26 * r, track: 0, align: 'center', color })
  const bars = [-0.36, 0.36].map((y): Segment => [-0.8 * r, y * r, 0.8 * r, y * r])
  brush.segs(bars, color, Math.max(1, 0.025 * r))
  const waves = [-0.32, 0, 0.32].map((y) => wave(1.15 * r, 3.15 * r, y * r, 0.08 * r, (20 * 0.9) / TAU, 20))
  brush.strokes(waves, color, Math.max(1.5, 0.04 * r))
}

/** Dotted lines to write on. */
const drawDottedLines = (env: DrawEnv, brush: Brush, lines: Segment[], color: string) => {
  const small = smallSize(env)
  const dots = lines.flatMap((line) => leaderDots(line, 0.45 * small, Math.max(1, 0.05 * small)))
  brush.dots(dots, color, 0.3)
}

/** Seconds until a postcard has slid in, and until the writing on it begins. */
const SLIDES = 0.55
const WRITTEN_AT = 0.3

type Ink = { font: string; color: string; plate: string }

/** A card of the width w about the origin: its margin, and where its stamp and it itself end below. */
type Card = { w: number; margin: number; under: number; foot: number }

/** The lyric in columns over four dotted lines, with a 様 after it as behind a name. */
const writeDown = (env: DrawEnv, brush: Brush, { w, margin, under, foot }: Card, ink: Ink): BBox | null => {
  const [top, bottom] = [under + 2.4 * smallSize(env), foot - 1.4 * margin]
  const lines = [0.84, 0.64, 0.44, 0.24].map((at): Segment => [(at - 0.5) * w, top, (at - 0.5) * w, bottom])
  drawDottedLines(env, brush, lines, ink.color)
  const set = { text: env.cut.text, ...ink, lead: 1.3, track: 0.06 }
  const { block, h } = fittedColumns(set, 0.5 * w, 0.84 * (bottom - top), 2, 0.2 * w)
  const { size } = block
  const [x, y] = [(0.62 - 0.5) * w, top + 0.3 * Math.max(0, bottom - top - h - 1.3 * size)]
  const shown = mainDraw(env, { ...block, x, y, mi: miAt(env, WRITTEN_AT), noHold: plateHold(env) })
  const columns = block.text.split('\n')
  const last = columns.length - 1
  const end = y + 1.06 * size * columnCells(columns[last])
  brush.label('様', x - 0.65 * size * last, end + 0.75 * size, {
    ...ink,
    size: 0.7 * size,
    track: 0,
    align: 'center',
  })
  return shown
}

/** The lyric on the second of four dotted lines, and the third. */
const writeAcross = (env: DrawEnv, brush: Brush, { w, margin, under, foot }: Card, ink: Ink): BBox | null => {
  const top = under + 1.8 * smallSize(env)
  const pitch = (foot - margin - top) / 4
  const lines = [1, 2, 3, 4].map(
    (i): Segment => [margin - w / 2, top + i * pitch, w / 2 - margin, top + i * pitch],
  )
  drawDottedLines(env, brush, lines, ink.color)
  const set = { text: env.cut.text, ...ink, lead: 1.2, track: 0.02, align: 'left' } as const
  const block = fittedLines(set, w - 2.4 * margin, 2.4 * pitch, 2, 1.05 * pitch)
  const y = top + (block.text.includes('\n') ? 2.5 : 2) * pitch - 0.3 * block.size
  const place = { x: 1.2 * margin - w / 2, y, lead: pitch / block.size }
  return mainDraw(env, { ...block, ...place, mi: miAt(env, WRITTEN_AT), noHold: plateHold(env) })
}

/** A postcard slides in, with the lyric written on its lines; once that is done, its stamp is cancelled. */
export const postcard = layout({
  name: 'はがき',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 18,
  treat: 'safe',
  enterBias: { blur: 1.3, type: 1.3, wipe: 1.2 },

  plan: (rng, _input, style) => ({
    font: rng.chance(0.4) ? 'klee' : rng.pick(fontsOf(style, ['serif', 'display'])),
    tilt: rng.range(-5, 5), // degrees
    val: rng.pick([63, 85, 110]), // yen
    zip: Array.from({ length: 7 }, () => rng.int(0, 9)).join(''),
    mark: rng.range(-18, 18), // the postmark's turn, degrees
    stamp: rng.pick(['circle', 'mount', 'wave']),
  }),

  buildUp: ({ cut }) => Math.max(SLIDES, WRITTEN_AT + cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, st, lt, pOut } = env
    const { font, tilt, val, zip, mark, stamp } = cut.params
    const { fill, text: color } = paperOf(sc)
    const port = isPort(env)
    const small = smallSize(env)
    const w = port ? Math.min(0.8 * W, (0.8 * H) / 1.48) : Math.min(0.66 * W, 0.84 * H * 1.48)
    const h = port ? 1.48 * w : w / 1.48
    const side = Math.min(w, h)
    const [left, top] = [-w / 2, -h / 2]
    const margin = 0.07 * side
    const stampW = 0.2 * side
    const stampH = 1.2 * stampW

    const arrived = E.outCubic(ramp(lt, 0, SLIDES))
    const gone = E.inCubic(pOut)
    const x = W / 2 - 0.4 * W * (1 - arrived) + 0.3 * W * gone
    const y = H / 2 + 0.05 * H * (1 - arrived)
    const brush = furniture(env)
    const there = clamp(2 * arrived) * (1 - gone)
    if (there <= 0.01) return null

    const shown = placed(ctx, x, y, tilt - 18 * (1 - arrived) + 10 * gone, 1, () => {
      const card = brush.fainter(there)
      layPaper(env, card, [left, top, w, h, 0.012 * w], 0.016 * shortSide(env))
      drawStamp(env, card, [left + margin, top + margin, stampW, stampH], stamp, val)
      const title = { track: 0.5, align: 'center', color, alpha: 0.75 } as const
      const under = top + margin + stampH
      if (port) {
        const serif = { font: styleFont(st, 'serif'), size: 1.2 * small }
        card.label('郵便はがき', 0, under + 0.9 * small, { ...title, ...serif })
      } else card.label('POST CARD', -0.04 * w, top + 0.75 * margin, { ...title, size: 0.9 * small })

      const coded = brush.fainter(presence(env, E.outCubic, 0.4, 0.25))
      const red = plateCol([sc.accent, sc.accent2, color], sc, fill, 1.8)
      drawZip(coded, w / 2 - margin, top + 0.9 * margin, 0.062 * side, zip, { font, color, red })

      const ruled = brush.fainter(presence(env, E.outCubic, 0.5, 0.2))
      const write = port && !hasLatin(cut.text) ? writeDown : writeAcross
      const message = write(env, ruled, { w, margin, under, foot: h / 2 }, { font, color, plate: fill })

      const since = (lt - cut.inDur - 0.2) / 0.18 // 1 as the postmark has landed
      if (since > 0) {
        const inked = brush.fainter(0.85 * clamp(3 * since) * remaining(env))
        const [markX, markY] = [left + margin + 0.95 * stampW, top + margin + 0.62 * stampH]
        placed(ctx, markX, markY, mark, lerp(1.4, 1, E.outBack(since, 1.3)), () =>
          drawPostmark(inked, 0.62 * stampW, fmtTime(cut.start), color),
        )
      }
      return message
    })
    return shown && boxAbout(x, y, w, h)
  },
})
