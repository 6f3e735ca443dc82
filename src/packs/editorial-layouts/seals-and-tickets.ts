/** The lyric with printed matter: an artist's seal, an admission ticket. */
import type { DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, E, fmtTime, isKanji, isPunct, isSmallKana, lerp, padNumber, rr, rs } from '../../core'
import {
  arcPts,
  type Brush,
  box,
  brk,
  fitted,
  flat,
  furniture,
  isPort,
  lineNo,
  placed,
  type Rect,
  ramp,
  remaining,
  restBox,
  shortSide,
  strip,
  textOnPlateTwoTone,
  wornSquare,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure } from '../../text'

/** What is carved on the seal: up to four kanji, a very short lyric whole, or its first two letters. */
const sealGlyphs = (text: string): string[] => {
  const all = [...strip(text)]
  const letters = all.filter((ch) => !isPunct(ch) && !isSmallKana(ch))
  const kanji = letters.filter(isKanji)
  if (kanji.length > 1 || (kanji.length === 1 && letters.length > 4)) return kanji.slice(0, 4)
  if (letters.length <= 4) return letters.length ? letters : all.slice(0, 1)
  return letters.slice(0, 2)
}

/** A square seal about the origin: solid and cut out, or only its lines. */
const drawSeal = (env: DrawEnv, side: number, font: FontKey, solid: boolean, alpha: number) => {
  const { cut, sc } = env
  const { seed } = cut
  const edge = wornSquare(side, 11, (k, i) => (k % 3 ? -0.014 : 0.014) * side * rs(seed, i, k + 1, 3))
  const brush = furniture(env, { font, align: 'center', track: 0 })
  if (solid) brush.polys([edge], sc.accent, alpha, { ghosts: true })
  else brush.stroke(edge, sc.accent, 0.07 * side, alpha, { close: true, ghosts: true })

  const glyphs = sealGlyphs(cut.text)
  const columns = glyphs.length > 2 ? 2 : 1
  const rows = Math.ceil(glyphs.length / columns)
  const inner = (solid ? 0.8 : 0.72) * side
  const [w, h] = [inner / columns, inner / rows]
  const size = 0.92 * Math.min(w, h)
  const sx = Math.min(clamp(w / h, 0.8, 1.7), w / size)
  for (const [i, ch] of glyphs.entries()) {
    const x = (columns - Math.floor(i / rows) - 0.5) * w - inner / 2
    const y = ((i % rows) + 0.5) * h - inner / 2
    brush.label(ch, x, y, { size, sx, color: solid ? sc.bg : sc.accent, alpha })
  }
  if (!solid) return
  const specks = Array.from({ length: 12 }, (_, i) => {
    const [x, y] = [0.46 * side * rs(seed, i, 5), 0.46 * side * rs(seed, i, 6)]
    return [x, y, side * rr(0.004, 0.012, seed, i, 7)] as const
  })
  brush.dots(specks, sc.bg, 0.9 * alpha)
}

/** The lyric, and the side and the middle of the seal that goes with it. */
interface Sealed {
  lyric: TextItem
  side: number
  sealAt: Point
}

/** In one column or two, with the seal to the left of the last one's foot. */
const inColumns = (env: DrawEnv, text: string, font: FontKey): Sealed => {
  const { W, H, sc } = env
  const n = glyphCount(text)
  const columns = (n > (isPort(env) ? 8 : 6) ? brk(text, Math.ceil(n / 2)) : text).split('\n')
  const lead = 1.35
  const set = { font, lead, vertical: true, align: 'left', color: sc.fg } as const
  const lengths = columns.map((column) => measure({ ...set, text: column, size: 100, x: 0, y: 0 }).h / 100)
  const most = Math.max(...lengths) // em
  const per = Math.max(...columns.map(glyphCount))
  const inFrame = (0.8 * H) / most // spaces are not counted: with many of them the column would leave it
  const size = Math.min(
    (0.7 * H) / Math.max(per, 2.5),
    inFrame,
    0.2 * shortSide(env),
    (0.3 * W) / columns.length,
  )
  const side = (n <= 2 ? 1.35 : 1.5) * size
  const half = (1 + (columns.length - 1) * lead) * (size / 2)
  const x = W / 2 + 0.45 * side + (columns.length - 1) * (lead / 2) * size
  const y = (H - most * size) / 2 - 0.25 * side
  const foot = y + Math.max(lengths[lengths.length - 1] * size, 0.5 * side)
  const lyric = { ...set, text: columns.join('\n'), size, x, y }
  return { lyric, side, sealAt: [x - half - 0.72 * side, foot + 0.1 * side] }
}

/** In one line, with the seal behind its end. */
const inLine = (env: DrawEnv, text: string, font: FontKey): Sealed => {
  const { W, H, sc } = env
  const line = fitted({ text, font, color: sc.fg }, 0.6 * W, 0.3 * H, 0.17 * shortSide(env))
  const side = 1.7 * line.size
  const lyric = { ...line, x: W / 2 - 0.5 * side, y: H / 2 }
  return { lyric, side, sealAt: [restBox(lyric).x1 + 0.75 * side, H / 2 + 0.3 * line.size] }
}

/** The lyric in a line or in columns, and an artist's seal that is stamped beside it once it has arrived. */
export const hanko = layout({
  name: '落款',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 10,
  portrait: 1.2,
  emph: 1.3,
  enterBias: { blur: 1.6, wipe: 1.3, type: 1.2 },

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['serif'])),
    sealFont: rng.pick(fontsOf(style, ['serif', 'display'])),
    vert: isPort(input) || rng.chance(0.6),
    seal: rng.pick(['haku', 'shu', 'haku']), // solid, or lines
    rot: rng.range(-7, 7),
  }),

  render(env) {
    const { ctx, cut, lt, step } = env
    const { font, sealFont, vert, seal, rot } = cut.params
    const text = flat(cut.text)
    if (!text) return null
    const { lyric, side, sealAt } = vert ? inColumns(env, text, font) : inLine(env, text, font)
    const block = restBox(lyric)
    const shown = mainDraw(env, lyric)

    const since = (lt - 0.7 * cut.inDur - 0.08) / 0.2 // 1 as it lands
    if (since > 0) {
      const jolt = since > 1 && since < 1.8 ? rs(step, 91) * 0.015 * side * (1.8 - since) : 0
      const scale = lerp(1.55, 1, E.outBack(since, 1.4))
      placed(ctx, sealAt[0] + jolt, sealAt[1], rot, scale, () =>
        drawSeal(env, side, sealFont, seal === 'haku', clamp(3 * since) * remaining(env)),
      )
    }
    return shown && block
  },
})

/**
 * The two parts of a ticket of w x h about the origin, which tears at x: there it has a notch above and
 * below.
 */
const ticketParts = (w: number, h: number, x: number): { main: Point[]; stub: Point[] } => {
  const [left, right, top, bottom] = [-w / 2, w / 2, -h / 2, h / 2]
  const round = 0.05 * h
  const notch = 0.075 * h
  const arc = (cx: number, cy: number, radius: number, from: number, to: number) =>
    arcPts(cx, cy, radius, from, to, 6)
  return {
    main: [
      ...arc(left + round, top + round, round, 180, 270),
      ...arc(x, top, notch, 180, 90),
      ...arc(x, bottom, notch, 270, 180),
      ...arc(left + round, bottom - round, round, 90, 180),
    ],
    stub: [
      ...arc(right - round, top + round, round, 270, 360),
      ...arc(right - round, bottom - round, round, 0, 90),
      ...arc(x, bottom, notch, 360, 270),
      ...arc(x, top, notch, 90, 0),
    ],
  }
}

/** Bars from the height y0 to y1, always the same for a number. */
const barcode = (serial: number, x: number, w: number, y0: number, y1: number, unit: number): Rect[] => {
  const bars: Rect[] = []
  for (let i = 0, y = y0; i < 40; i++) {
    const thick = unit * rr(0.006, 0.02, serial, i, 3)
    if (y + thick > y1) break
    bars.push([x, y, w, thick])
    y += thick + unit * rr(0.006, 0.016, serial, i, 4)
  }
  return bars
}

/** A ticket of w x h about the origin, whose stub begins at `tear`. */
interface Ticket {
  brush: Brush
  w: number
  h: number
  tear: number
  /** The margins of its main part. */
  left: number
  right: number
  /** Of the small print. */
  size: number
  /** Of what stands out, and of the rest. */
  color: string
  fine: string
}

type TicketEnv = DrawEnv<{ label: string; serial: number }>

/** The stub is read sideways: the label, the serial number and its bars. */
const printStub = ({ cut }: TicketEnv, { brush, w, h, tear, size, color }: Ticket) => {
  const { label, serial } = cut.params
  const at = (share: number) => tear + (0.5 + share) * 0.22 * w
  const print = { rot: -90, align: 'center' } as const
  brush.label(label, at(-0.22), 0, { ...print, track: 0.25, color })
  const number = `No.${padNumber(serial, 6)}`
  brush.label(number, at(0.02), 0, { ...print, size: 0.8 * size, track: 0.12, alpha: 0.8 })
  brush.rects(barcode(serial, at(0.18), 0.16 * 0.22 * w, -0.35 * h, 0.35 * h, h), color, 0.85)
}

/** The perforation, and a rule above and below the title; outside them the label, the seat and the time. */
const printFace = ({ cut }: TicketEnv, { brush, h, tear, left, right, size, fine }: Ticket) => {
  const { label, serial } = cut.params
  const holes = Array.from(
    { length: 16 },
    (_, i) => [tear - 1, (0.05 * i - 0.38) * h, 2.5, 0.025 * h] as const,
  )
  brush.rects(holes, fine, 0.7)
  const rules = [-0.26, 0.26].map((at) => [left, at * h, right, at * h] as const)
  brush.segs(rules, fine, 1.2, 0.6)

  const seat = [
    `GATE ${'ABCDEF'[serial % 6]}`,
    `ROW ${padNumber(1 + (serial % 30))}`,
    `SEAT ${padNumber(1 + (Math.floor(serial / 8) % 40))}`,
  ].join('   ')
  brush.label(`${label}  ·  No.${lineNo(cut)}`, left, -0.36 * h, { track: 0.2 })
  const time = fmtTime(cut.start)
  const foot = Math.min(
    0.9 * size,
    ((right - left) / brush.widthOf(`${seat}   ${time}`, { track: 0.15 })) * size,
  )
  brush.label(seat, left, 0.36 * h, { size: foot, track: 0.15 })
  brush.label(time, right, 0.36 * h, { size: foot, align: 'right' })
}

const RISE = 0.5 // seconds; the ticket is up after half of them, and then settles

/** The lyric is the title of an admission ticket, whose stub tears off as the cut leaves. */
export const ticket = layout({
  name: 'チケット',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.6,
  fits: (n) => n <= 18,
  portrait: 0.6,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fill: rng.pick(['accent', 'ink', 'outline']),
    tilt: rng.range(-5, 5),
    label: rng.pick(['ADMIT ONE', 'LIVE', 'TICKET']),
    serial: rng.int(1, 999999), // gives the gate, the row, the seat and the bars as well
  }),

  buildUp: ({ cut }) => Math.max(RISE / 2, cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, fill, tilt } = cut.params
    const port = isPort(env)
    const w = Math.min((port ? 0.9 : 0.74) * W, 1.9 * H)
    const h = Math.min((port ? 0.46 : 0.38) * w, 0.5 * H)
    const tear = 0.28 * w // where the stub begins
    const parts = ticketParts(w, h, tear)
    const outlined = fill === 'outline'
    const plate = fill === 'accent' ? sc.accent : sc.ink
    const color = outlined ? sc.fg : textOnPlateTwoTone(plate, sc)
    const fine = outlined ? sc.sub : color

    const risen = E.outBack(ramp(lt, 0, RISE), 1.2)
    const gone = E.inCubic(pOut)
    const x = W / 2
    const y = H / 2 + (1 - risen) * 0.7 * H
    const size = Math.max(11, 0.07 * h)
    const brush = furniture(env, { size, color: fine }).fainter(clamp(3 * risen) * (1 - gone))
    const [left, right] = [0.12 * h - w / 2, tear - 0.12 * h]
    const card = { brush, w, h, tear, left, right, size, color, fine }
    const paper = (shape: Point[]) => {
      if (outlined) brush.stroke(shape, sc.fg, Math.max(2, 0.012 * h), 1, { close: true })
      else brush.polys([shape], plate)
    }

    const shown = placed(ctx, x, y, tilt * (1 - 0.5 * gone) + 10 * (1 - risen), 1, () => {
      placed(ctx, 0.12 * w * gone, 0.2 * h * gone, 12 * gone, 1, () => {
        paper(parts.stub)
        printStub(env, card)
      })

      paper(parts.main)
      printFace(env, card)
      const title = {
        text: brk(cut.text, port ? 6 : 9),
        font,
        track: 0.03,
        lead: 1.1,
        align: 'left',
        color,
        plate: outlined ? undefined : plate,
      } as const
      return mainDraw(env, { ...fitted(title, right - left, 0.44 * h, 0.3 * h), x: left, y: 0 })
    })
    return shown && box(x - w / 2, y - h / 2, x + w / 2, y + h / 2)
  },
})
