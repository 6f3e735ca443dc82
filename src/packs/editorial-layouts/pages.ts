/** The lyric as on a printed page: with a large initial, or set into a page full of text. */
import type { DrawEnv, FontKey } from '../../contract'
import { E, wordSpaced } from '../../core'
import { metrics } from '../../fonts'
import {
  altCopy,
  arrivalOf,
  box,
  faceCache,
  fastRow,
  flat,
  furniture,
  isPort,
  lineNo,
  nonLatinReading,
  presence,
  ramp,
  remaining,
  rowW,
  shortSide,
  smallSize,
  splitK,
  textOnPlateTwoTone,
  widthOf,
} from '../../kit'
import { chunkText } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { fitSize, glyphCount, splitLines, unionBB } from '../../text'

const LEAD = 1.3
const TRACK = 0.04

/** How high so many lines of text stand, × their size. */
const highOf = (lines: number) => (lines - 1) * LEAD + 1

/** A text set beside its initial, which is `tall` lines high. */
interface Paragraph {
  lines: string[]
  tall: number
  size: number
}

const settings = faceCache<Paragraph>(200)

/** The lines and the size that fill the column best. Breaks inside a phrase count against them. */
const setBeside = (
  text: string,
  { font, initial, W, H, column }: { font: FontKey; initial: number; W: number; H: number; column: number },
): Paragraph => {
  const n = glyphCount(text)
  const short = Math.min(W, H)
  const widthIn = (line: string) => [...line].reduce((em, ch) => em + metrics.adv(font, ch) + TRACK, -TRACK)
  const sizeOf = (lines: string[], tall: number) => {
    const room = lines.map((line, i) => {
      const beside = i < tall ? (initial * highOf(tall)) / 0.86 + 0.5 : 0
      return column / (widthIn(line) + beside)
    })
    return Math.min(0.12 * short, (0.62 * H) / highOf(Math.max(lines.length, tall)), ...room)
  }

  let end = 0
  const phraseEnds = new Set(chunkText(text).map((phrase) => (end += glyphCount(phrase))))
  const broken = new Set(Array.from({ length: Math.max(1, n) }, (_, i) => splitLines(text, i + 1)))
  // Where no break will do; a single long word would leave the frame at the usual size.
  let best: Paragraph = { lines: [text], tall: 2, size: Math.min(0.06 * short, sizeOf([text], 2)) }
  let bestScore = 0
  for (const lines of [...broken].map((setting) => setting.split('\n'))) {
    const lone = lines.some((line) => glyphCount(line) < 2)
    if (n >= 4 ? lines.length < 2 || lone : lines.length > 1) continue
    let at = 0
    const cuts = lines.slice(0, -1).filter((line) => {
      at += glyphCount(line)
      return !phraseEnds.has(at) && !wordSpaced(line)
    })
    for (const tall of n <= 10 ? [2] : [3, 2]) {
      const size = sizeOf(lines, tall)
      const score = size * 0.82 ** cuts.length * (1 - 0.1 * Math.max(0, lines.length - tall))
      if (score <= bestScore) continue
      bestScore = score
      best = { lines, tall, size }
    }
  }
  return best
}

/** The lyric's first character, how wide it is in em, and the rest as it is set beside it. */
const paragraphOf = (env: DrawEnv<{ font: FontKey; capFont: FontKey }>) => {
  const { W, H, cut } = env
  const { font, capFont } = cut.params
  const [first = '', ...rest] = cut.text.trim()
  const text = rest.join('').trim()
  const column = (isPort(env) ? 0.84 : 0.66) * W
  const initial = metrics.adv(capFont, first || ' ') || 1
  const setting = settings.getOrMake([font, capFont, W, H, first, text].join('|'), () =>
    setBeside(text, { font, initial, W, H, column }),
  )
  return { first, initial, ...setting }
}

/** The `mi` of line i beside the initial. */
const lineTurn = (i: number): number => 2 + 2 * i

/** A rule over the paragraph grows from the left, and one under it from the right. */
const drawParagraphRules = (
  env: DrawEnv,
  left: number,
  width: number,
  above: number,
  below: number,
  thick: number,
) => {
  const drawn = width * presence(env, E.inOutCubic, 0.6, 0.05)
  if (drawn <= 0) return
  const both = [
    [left, above, left + drawn, above],
    [left + width - drawn, below, left + width, below],
  ] as const
  furniture(env).segs(both, env.sc.fg, thick, 0.9)
}

/** Small print under the paragraph: the line's number on the left, how it reads on the right. */
const drawFootLine = (env: DrawEnv, left: number, width: number, below: number) => {
  const { cut, sc } = env
  const small = 0.9 * smallSize(env)
  const brush = furniture(env, { size: small })
  const alpha = presence(env, E.outCubic, 0.4, 0.3)
  const y = below + 1.3 * small
  const number = `No.${lineNo(cut)}`
  const copy = nonLatinReading(cut.text) ?? altCopy(cut) ?? number
  const room = width - brush.widthOf(number) - small
  brush.label(number, left, y, { color: sc.accent, alpha })
  brush.label(brush.shortened(copy, room), left + width, y, { align: 'right', alpha })
}

/** The first character stands large beside the lines of the rest, between two rules. */
export const dropCap = layout({
  name: '大きな頭文字',
  tags: ['editorial', 'emotional', 'calm'],
  fits: (n) => n >= 3 && n <= 24,
  portrait: 0.8,
  enterBias: { blur: 1.4, wipe: 1.3, type: 1.2 },

  plan: (rng, _input, style) => ({
    capFont: rng.pick(fontsOf(style, ['serif', 'display'])),
    font: rng.pick(fontsOf(style, ['serif', 'body', 'display'])),
    cap: rng.pick(['fill', 'accent', 'outline']),
    rules: rng.chance(0.65),
    meta: rng.chance(0.7), // the line's number and reading below
  }),

  buildUp: (env) => arrivalOf(env, lineTurn(paragraphOf(env).lines.length - 1)),

  render(env) {
    const { W, H, cut, sc } = env
    const { capFont, font, cap, rules, meta } = cut.params
    const { first, initial, lines, tall, size } = paragraphOf(env)

    const capSize = (size * highOf(tall)) / 0.86
    const besideX = initial * capSize + 0.5 * size
    const indent = (i: number) => (i < tall ? besideX : 0)
    const widths = lines.map((line, i) => indent(i) + widthOf({ text: line, font, size, track: TRACK }))
    const width = Math.max(besideX + size, ...widths)
    const height = size * highOf(Math.max(lines.length, tall))
    const left = (W - width) / 2
    const top = (H - height) / 2 - (meta ? 0.3 * size : 0)
    const capY = top + (size * highOf(tall)) / 2

    if (env.pass === 'main') {
      const [above, below] = [top - 0.45 * size, top + height + 0.45 * size]
      if (rules) drawParagraphRules(env, left, width, above, below, Math.max(1.5, 0.02 * size))
      if (meta) drawFootLine(env, left, width, below)
    }

    const look = cap === 'outline' ? { fill: false, stroke: Math.max(2, 0.014 * capSize) } : {}
    const shown = mainDraw(env, {
      text: first,
      font: capFont,
      size: capSize,
      x: left + (initial * capSize) / 2,
      y: capY + 0.02 * capSize,
      color: cap === 'accent' ? sc.accent : sc.fg,
      ...look,
    })
    // Few lines are spread over the initial's height.
    const pitch = LEAD * size * (lines.length < tall ? 1.15 : 1)
    const firstY = lines.length <= tall ? capY - ((lines.length - 1) / 2) * pitch : top + size / 2
    const boxes = lines.map((line, i) => {
      const place = { x: left + indent(i), y: firstY + i * pitch, align: 'left' } as const
      return mainDraw(env, { text: line, font, size, track: TRACK, ...place, color: sc.fg, mi: lineTurn(i) })
    })
    return boxes.reduce(unionBB, shown) ?? box(left, top, left + width, top + height)
  },
})

interface Page {
  x: number
  y: number
  w: number
  h: number
  rows: number
  /** Characters in a row. */
  per: number
}

/** Rows of the line's own text from edge to edge of the page; those from `from` to `to` stay free. */
const fillPage = (env: DrawEnv, page: Page, font: FontKey, from: number, to: number) => {
  const { cut, sc, lt } = env
  const pitch = page.h / page.rows
  const size = 0.6 * pitch
  const source = flat(cut.lineText || cut.text)
  const letters = [...source, ...(wordSpaced(source) ? ' / ' : '。')]
  let next = 0
  for (let row = 0; row < page.rows; row++) {
    if (row >= from && row < to) continue
    const text = Array.from({ length: page.per }, () => letters[next++ % letters.length]).join('')
    const track = (page.w - rowW(text, font, size)) / (page.per - 1) / size
    const alpha = 0.34 * ramp(lt, 0.018 * row, 0.2) * remaining(env)
    fastRow(env, {
      text,
      font,
      size,
      x: page.x,
      y: page.y + (row + 0.5) * pitch,
      track,
      color: sc.sub,
      alpha,
    })
  }
}

const MARK = { from: 0.05, takes: 0.5 } // seconds
const LINE_WAIT = 3 // staggers from the first line to the second

/** The page, and the lyric as it spans it: in one line or, where that would be small, in two. */
const pageOf = (env: DrawEnv<{ font: FontKey; fillFont: FontKey; dens: number }>) => {
  const { W, H, cut } = env
  const { font, fillFont, dens } = cut.params
  const [x, y, w, h] = [0.08 * W, 0.09 * H, 0.84 * W, 0.82 * H]
  const rows = Math.max(8, Math.round(h / (shortSide(env) * dens)))
  const pitch = h / rows
  const per = Math.max(4, Math.floor(w / (0.6 * pitch * metrics.adv(fillFont, 'あ') * 1.06)))

  const text = cut.text.trim()
  const n = glyphCount(text)
  const sizeOf = (line: string, most: number) =>
    Math.min(most, fitSize(line, font, w, most, { track: TRACK }))
  const alone = sizeOf(text, (n <= 5 ? 3.4 : 2.6) * pitch)
  const halves = alone < 1.6 * pitch && n >= 4 ? splitK(text, 2) : []
  const lines = halves.length === 2 ? halves : [text]
  const size = halves.length === 2 ? Math.min(...halves.map((line) => sizeOf(line, 2.4 * pitch))) : alone
  return { page: { x, y, w, h, rows, per }, pitch, lines, size }
}

/**
 * What sets the lyric off from the page: a band, two bars or square brackets. `em` is its first line's size.
 */
const markLyric = (env: DrawEnv, mark: string, { x, w }: Page, y0: number, y1: number, em: number) => {
  const { sc } = env
  const drawn = presence(env, E.inOutExpo, MARK.takes, MARK.from)
  if (mark === 'band') {
    env.rect(x - 0.2 * em, y0 - 0.2 * em, (w + 0.4 * em) * drawn, y1 - y0 + 0.4 * em, sc.accent, 1, false)
  } else if (mark === 'under') {
    const thick = Math.max(3, 0.05 * em)
    env.rect(x, y1 + 0.2 * em, w * drawn, thick, sc.accent)
    env.rect(x + w * (1 - drawn), y0 - 0.2 * em - thick, w * drawn, thick, sc.accent)
  } else {
    const arm = 0.45 * em * drawn
    const brackets = [-1, 1].map((side) => {
      const at = x + w / 2 + side * (w / 2 + 0.14 * em)
      const [above, below] = [y0 - 0.16 * em, y1 + 0.16 * em]
      return [
        [at - side * arm, above] as const,
        [at, above] as const,
        [at, below] as const,
        [at - side * arm, below] as const,
      ]
    })
    furniture(env).strokes(brackets, sc.accent, Math.max(2, 0.04 * em))
  }
}

/** The lyric spans a page that is full of its line, in rows kept free for it. */
export const justified = layout({
  name: '版面',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 22,
  busy: true,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fillFont: rng.pick(fontsOf(style, ['body', 'serif'])),
    mark: rng.pick(['band', 'under', 'bracket']),
    pos: rng.pick([0.28, 0.5, 0.66]), // of the lyric, down the page
    dens: rng.range(0.062, 0.078), // a row's height, × the short side
  }),

  buildUp(env) {
    // The lyric is seen only on its band, whose last hundredth takes a fifth of the time.
    const banded = env.cut.params.mark === 'band' ? MARK.from + 0.8 * MARK.takes : 0
    return Math.max(banded, arrivalOf(env, LINE_WAIT * (pageOf(env).lines.length - 1)))
  },

  render(env) {
    const { cut, sc } = env
    const { font, fillFont, mark, pos } = cut.params
    const { page, pitch, lines, size } = pageOf(env)
    const { x, y, w, h, rows, per } = page
    const high = lines.length * size + (lines.length - 1) * 0.25 * pitch
    const span = Math.ceil(high / pitch + 0.8) // rows that stay free
    const from = Math.round(pos * (rows - span))
    const middle = y + (from + span / 2) * pitch
    const [y0, y1] = [middle - high / 2, middle + high / 2]

    if (env.pass === 'main') {
      fillPage(env, page, fillFont, from, from + span)
      const brush = furniture(env, { size: Math.max(11, 0.28 * pitch), track: 0 })
      const alpha = presence(env, E.outCubic, 0.4, 0.1)
      brush.label(`No.${lineNo(cut)}`, x, y - 0.45 * pitch, { alpha })
      brush.label(`${rows} × ${per}`, x + w, y + h + 0.45 * pitch, { align: 'right', alpha })
    }
    markLyric(env, mark, page, y0, y1, size)

    const set = {
      font,
      size,
      color: mark === 'band' ? textOnPlateTwoTone(sc.accent, sc) : sc.fg,
      plate: mark === 'band' ? sc.accent : undefined,
    }
    const boxes = lines.map((line, i) => {
      const letters = [...line].length
      const lyric = { ...set, text: line, x, y: y0 + size / 2 + i * (size + 0.25 * pitch), mi: LINE_WAIT * i }
      if (lines.length > 1) {
        return mainDraw(env, { ...lyric, track: TRACK, x: i ? x + w : x, align: i ? 'right' : 'left' })
      }
      if (letters < 2) return mainDraw(env, { ...lyric, x: x + w / 2 })
      const track = (w - widthOf({ ...set, text: line })) / size / (letters - 1)
      return mainDraw(env, { ...lyric, track, align: 'left' })
    })
    return boxes.reduce(unionBB, null) ?? box(x, y0, x + w, y1)
  },
})
