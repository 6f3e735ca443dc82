import type { BBox, DrawEnv, TextItem } from '../../contract'
import { clamp, E, padNumber, r, rgba, saved, wordSpaced } from '../../core'
import {
  type Brush,
  box,
  flat,
  furniture,
  hasLatin,
  isPort,
  linear,
  lineNo,
  nonLatinReading,
  type Print,
  plateCol,
  plateHold,
  type Rect,
  ramp,
  rectPts,
  restBox,
  shortSide,
  strip,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { splitLines } from '../../text'
import {
  castShadow,
  darkestOf,
  deckCopy,
  firstOf,
  fittedLines,
  metaLine,
  paperEdge,
  paperOf,
  uncoveredAt,
} from './kit'
import { bodyRows } from './ornaments'

/** Seconds until the pages are there, and until a plate has covered the lyric's. */
const FADES_IN = 0.28
const PLATE_RISES = 0.45

/** What the plan has chosen. */
type Feature = {
  font: string
  qf: string
  variant: string
  folio: number
  kicker: string
  seed: number
  img: string
}

/** A page with what its print has in common. */
interface Page {
  rect: Rect
  /** The type area. */
  x: number
  y: number
  w: number
  h: number
  /** The size of small print, paint for it, and paint for the page itself. */
  small: number
  brush: Brush
  sheet: Brush
  paper: ReturnType<typeof paperOf>
}

/** The page's number, in the margin at its foot. */
const drawFolio = (
  { rect, x, y, small, brush }: Page,
  text: string,
  align: 'left' | 'right',
  print: Print,
) => {
  const [left, top, wide, high] = rect
  const [outer, foot] = [0.5 * (x - left), top + high - 0.45 * (y - top)]
  const fine = { size: 0.85 * small, track: 0, alpha: 0.8, align }
  brush.label(text, align === 'left' ? left + outer : left + wide - outer, foot, { ...fine, ...print })
}

/** The picture that heads or ends the copy: a sun, bars or an arch on a block of colour. */
const drawPicture = (
  env: DrawEnv,
  { brush, paper }: Page,
  [x, y, w, h]: Rect,
  kind: string,
  seed: number,
) => {
  const { sc } = env
  const ground = plateCol([kind === 'sun' ? darkestOf(sc) : sc.accent, sc.ink, sc.fg], sc, paper.fill, 1.8)
  const motif = plateCol([sc.accent, sc.accent2, paper.fill], sc, ground)
  brush.rects([[x, y, w, h]], ground)
  if (kind === 'sun') brush.dots([[x + 0.62 * w, y + 0.52 * h, 0.3 * Math.min(w, h)]], motif)
  else if (kind === 'arc') {
    brush.arcs([[x + 0.5 * w, y + 1.02 * h, 0.7 * h, 180, 360]], motif, Math.max(3, 0.09 * h))
  } else {
    const bars = [0, 1, 2, 3, 4].map((i): Rect => {
      const low = 0.5 * r(seed, i, 9)
      return [x + w * (0.12 + 0.16 * i), y + (0.25 + low) * h, 0.08 * w, 0.75 * (1 - low) * h]
    })
    brush.rects(bars, motif)
  }
}

/** The page that unfolds: a picture, two columns of copy and, beside a plate, a pull quote. */
const drawCopyPage = (env: DrawEnv<Feature>, page: Page, opened: number) => {
  const { cut, st } = env
  const { qf, variant, folio, seed, img } = cut.params
  const { x, y, w, h, small, brush, paper } = page
  const [, , wide] = page.rect
  const plate = variant === 'plate'
  const pictureH = (plate ? 0.3 : 0.46) * h
  drawPicture(env, page, [x, plate ? y + h - pictureH : y, w, pictureH], img, seed)

  const size = clamp(0.022 * wide, 9, 20)
  let copyY = plate ? y + 2 * small : y + pictureH + 2 * size
  let copyH = h - pictureH - 2 * size
  const quote = plate && deckCopy(cut)
  if (quote) {
    const set = { text: `「${quote}」`, font: qf, lead: 1.3, track: 0 }
    const block = fittedLines(set, w, 0.42 * (h - pictureH - 3 * small), 3, 0.07 * wide)
    const quoteH = 1.3 * block.size * block.text.split('\n').length
    brush.label(block.text, x, copyY + quoteH / 2, { ...block, color: paper.accent })
    copyY += quoteH + 0.8 * block.size
    copyH = y + h - pictureH - size - copyY
  }
  const line = flat(cut.lineText || cut.text)
  const print = {
    text: line + (wordSpaced(line) ? '. ' : '。'),
    font: styleFont(st, 'body'),
    size,
    color: paper.text,
    alpha: 0.55 * brush.a,
  }
  const columnW = (w - 1.5 * size) / 2
  const pitch = 1.75 * size
  const rows = Math.floor(copyH / pitch)
  for (const k of [0, 1]) {
    const column = { x: x + k * (columnW + 1.5 * size), y: copyY, w: columnW, rows, pitch }
    bodyRows(env, print, { ...column, seed: seed + 77 * k, reveal: opened })
  }
  drawFolio(page, padNumber(folio + 1, 3), 'right', { color: paper.text })
}

/** Small columns of the line, from the right, to stand beside the lyric. */
const drawSmallColumns = (env: DrawEnv, { brush, paper, rect }: Page, [x, y, w, h]: Rect, seed: number) => {
  const { cut, st } = env
  const size = clamp(0.024 * rect[2], 9, 20)
  const letters = [...flat(cut.lineText || cut.text), '。']
  const per = Math.floor(h / size)
  const columns = Array.from({ length: Math.floor(w / (1.7 * size)) }, (_column, i) => {
    const length = r(seed, i, 5) < 0.2 ? Math.ceil(per * 0.6) : per // a paragraph ends
    return Array.from({ length }, (_, j) => letters[(seed + i * per + j) % letters.length]).join('')
  })
  const set = {
    font: styleFont(st, 'body'),
    size,
    lead: 1.7,
    vertical: true,
    align: 'left',
    track: 0,
  } as const
  const width = columns.length * 1.7 * size
  brush.label(columns.join('\n'), x + w - width / 2, y, { ...set, color: paper.text, alpha: 0.55 })
}

/** The largest that the lyric is set, × the short side. */
const LARGEST = 0.15

/** The spread stays whole until late in the exit. */
const staying = ({ pOut }: DrawEnv): number => 1 - clamp((pOut - 0.72) / 0.28)

/** Answers with a box even while the lyric is not there. */
const showLyric = (env: DrawEnv, lyric: TextItem, otherwise: BBox = restBox(lyric)): BBox =>
  mainDraw(env, { ...lyric, noHold: plateHold(env) }) ?? otherwise

/** A plate of full colour rises over the page, with the lyric at its foot and a huge faint initial. */
const drawPlatePage = (env: DrawEnv<Feature>, page: Page): BBox => {
  const { cut, sc, lt } = env
  const { font, folio, kicker } = cut.params
  const { x, y, w, h, small, brush, sheet, paper } = page
  const [left, top, wide, high] = page.rect
  const plate = plateCol([darkestOf(sc), sc.accent, sc.ink], sc, paper.fill, 2.2)
  const color = textOnPlate(plate, sc)
  const risen = E.inOutCubic(ramp(lt, 0, PLATE_RISES)) * staying(env)
  sheet.rects([[left, top + high * (1 - risen), wide, high * risen]], plate)
  const initial = { font, size: 0.7 * high, color, alpha: 0.07 * risen, align: 'center' } as const
  furniture(env).label(firstOf(strip(cut.text), 1), left + 0.62 * wide, top + 0.36 * high, initial)
  brush.label(`${kicker}  —  No.${lineNo(cut)}`, x, y + 0.5 * small, { color })

  const set = { text: cut.text, font, lead: 1.12, track: 0.02, color, plate, align: 'left' } as const
  const lyric = { ...fittedLines(set, w, 0.5 * h, 4, LARGEST * shortSide(env)), x, y: 0 }
  const lowerHalf = box(x, top + high / 2, x + w, y + h)
  const shown = showLyric(env, { ...lyric, y: y + h - 2 * small - restBox(lyric).h / 2 }, lowerHalf)
  drawFolio(page, padNumber(folio, 3), 'left', { color })
  return shown
}

const ruleWidth = (env: DrawEnv): number => Math.max(2, 0.0028 * shortSide(env))

/** The lyric in columns from the right, and beside it small print under a rule. */
const drawColumnsPage = (env: DrawEnv<Feature>, page: Page): BBox => {
  const { cut } = env
  const { font, folio, kicker, seed } = cut.params
  const { x, y, w, h, small, brush, paper } = page
  const { text: color, fill: plate } = paper
  const set = { text: flat(cut.text), font, lead: 1.25, track: 0.04, color, plate, vertical: true }
  const lyric = fittedLines(set, (isPort(env) ? 0.6 : 0.55) * w, 0.86 * h, 3, LARGEST * shortSide(env))
  const { w: lyricW } = restBox({ ...lyric, x: 0, y: 0 })
  const shown = showLyric(env, { ...lyric, align: 'left', x: x + w - lyricW / 2, y: y + 2.2 * small })

  const [free, copyH] = [w - lyricW - 0.8 * lyric.size, 0.55 * h]
  if (free > 3 * small) drawSmallColumns(env, page, [x, y + h - copyH, free, copyH], seed)
  const ruleY = y + h - copyH - small
  brush.segs([[x, ruleY, x + free * brush.a, ruleY]], paper.accent, ruleWidth(env))
  brush.label(kicker, x + w, y + 0.5 * small, { color: paper.accent, align: 'right' })
  drawFolio(page, padNumber(folio, 3), 'right', { color })
  return shown
}

/** The lyric as a headline between its kicker and a rule, over a lead of up to three lines. */
const drawHeadlinePage = (env: DrawEnv<Feature>, page: Page): BBox => {
  const { cut, st, lt } = env
  const { font, folio, kicker } = cut.params
  const { x, y, w, h, small, brush, sheet, paper } = page
  const [, , wide] = page.rect
  const { text: color, fill: plate } = paper
  brush.rects([[x, y + 0.1 * small, 0.8 * small, 0.8 * small]], paper.accent)
  brush.label(`${kicker}  No.${lineNo(cut)}`, x + 1.4 * small, y + 0.5 * small, { color })

  const set = { text: cut.text, font, lead: 1.1, track: 0.01, color, plate, align: 'left' } as const
  const lyric = { ...fittedLines(set, w, 0.52 * h, 4, LARGEST * shortSide(env)), x, y: 0 }
  const { h: lyricH } = restBox(lyric)
  const shown = showLyric(env, { ...lyric, y: y + 2.4 * small + lyricH / 2 })

  const ruleY = y + 2.4 * small + lyricH + 0.35 * lyric.size
  const ruled = w * E.inOutCubic(ramp(lt, 0.15, 0.6)) * staying(env)
  sheet.segs([[x, ruleY, x + ruled, ruleY]], color, ruleWidth(env), 0.9)

  const size = clamp(0.034 * wide, 11, 30)
  const per = Math.max(4, Math.floor(w / (1.05 * size)))
  const copy = deckCopy(cut) ?? metaLine(cut)
  const deck = splitLines(copy, per).split('\n').slice(0, 3)
  const lead = { font: styleFont(st, 'serif'), size, lead: 1.55, track: 0, color, alpha: 0.75 }
  brush.label(deck.join('\n'), x, ruleY + size * (1.2 + 0.78 * (deck.length - 1)), lead)

  const reading = firstOf(nonLatinReading(cut.text) ?? 'TESSIK', 18)
  drawFolio(page, `${padNumber(folio, 3)}   ${reading}`, 'left', { track: 0.1, color })
  return shown
}

/** The two pages, which meet in the middle of the frame, and how far the one with the copy is turned. */
const spreadOf = (env: DrawEnv<Feature>) => {
  const { W, H, cut, sc, lt, pOut } = env
  const port = isPort(env)
  const columns = cut.params.variant === 'vertical' && !hasLatin(cut.text)
  const tall = Math.min(0.84 * H, (W * 0.44) / 0.72)
  const w = port ? 0.88 * W : 0.72 * tall
  const h = port ? Math.min(0.445 * H, 1.02 * w) : tall
  // The lyric stands above the gutter, to its left or, in columns, to its right.
  const [x, y] = port ? [(W - w) / 2, H / 2 - h] : [W / 2 - (columns ? 0 : w), (H - h) / 2]
  const [copyX, copyY] = port ? [x, H / 2] : [W / 2 - (columns ? w : 0), y]

  const there = E.outCubic(ramp(lt, 0, FADES_IN)) * staying(env)
  const opened = E.inOutCubic(ramp(lt, 0.06, 0.5))
  const turned = opened * (1 - 2 * E.inOutCubic(pOut)) // below 0 the page lies on the lyric's

  const paper = paperOf(sc)
  const small = clamp(0.03 * w, 11, 26)
  const sheet = furniture(env).fainter(there)
  const pageAt = (left: number, top: number, printed: number): Page => {
    const brush = furniture(env, { size: small, track: 0.2 }).fainter(printed)
    const area = { x: left + 0.1 * w, y: top + 0.075 * h, w: 0.8 * w, h: 0.85 * h }
    return { rect: [left, top, w, h], ...area, small, brush, sheet, paper }
  }
  const lyricPage = pageAt(x, y, E.outCubic(ramp(lt, 0.12, 0.4)) * staying(env))
  const copyPage = pageAt(copyX, copyY, there * clamp((turned - 0.3) / 0.5))
  return { lyricPage, copyPage, columns, opened, turned, sheet }
}
type Spread = ReturnType<typeof spreadOf>

/** Draws on the page that turns about the gutter. */
const folded = (env: DrawEnv, turned: number, draw: () => void) => {
  const { ctx, W, H } = env
  const port = isPort(env)
  saved(ctx, () => {
    ctx.translate(W / 2, H / 2)
    ctx.scale(port ? 1 : turned, port ? turned : 1)
    ctx.translate(-W / 2, -H / 2)
    draw()
  })
}

const edgeWidth = (env: DrawEnv): number => Math.max(1, 0.0014 * shortSide(env))

/** The shadows of both pages, and on its own the paper of the lyric's. */
const laySpread = (env: DrawEnv, { lyricPage, copyPage, turned, sheet }: Spread) => {
  const edge = paperEdge(env.sc)
  const depth = 0.016 * shortSide(env)
  castShadow(env, [0.6 * depth, depth], (colour, a) => {
    sheet.rects([lyricPage.rect], colour, a)
    if (turned > 0) folded(env, turned, () => sheet.rects([copyPage.rect], colour, a))
  })
  sheet.rects([lyricPage.rect], lyricPage.paper.fill)
  if (edge) sheet.frames([lyricPage.rect], edge, edgeWidth(env), 0.7)
}

/** The page that turns, darker the more it stands up: its front has the copy, its back is blank. */
const drawTurningPage = (env: DrawEnv<Feature>, { copyPage, columns, opened, turned, sheet }: Spread) => {
  const { sc } = env
  const [left, top, w, h] = copyPage.rect
  const front = turned > 0
  const edge = paperEdge(sc)
  const corners = rectPts(left, top, w, h)
  const first = isPort(env) ? 1 : columns ? 2 : 0 // its edge begins and ends at the gutter
  const outerSides = [...corners.slice(first), ...corners.slice(0, first)]
  folded(env, turned, () => {
    sheet.rects([copyPage.rect], copyPage.paper.fill)
    if (edge) sheet.stroke(outerSides, edge, edgeWidth(env), 0.7)
    if (front && copyPage.brush.a > 0.01) drawCopyPage(env, copyPage, opened)
    sheet.rects([copyPage.rect], darkestOf(sc), (front ? 0.35 : 0.3) * (1 - Math.abs(turned)))
  })
}

/** A soft shade where the pages meet. */
const drawGutter = (env: DrawEnv, { rect: [x, y, w, h], sheet, paper }: Page) => {
  const { ctx, W, H } = env
  const half = 0.07 * w
  const [clear, dark] = [rgba(paper.text, 0), rgba(paper.text, 0.28)]
  const stops = [
    [0, clear],
    [0.5, dark],
    [1, clear],
  ] as const
  if (isPort(env)) {
    const shade = linear(ctx, [0, H / 2 - half], [0, H / 2 + half], stops)
    env.rect(x, H / 2 - half, w, 2 * half, shade, 0.5 * sheet.a, false)
  } else {
    const shade = linear(ctx, [W / 2 - half, 0], [W / 2 + half, 0], stops)
    env.rect(W / 2 - half, y, 2 * half, h, shade, 0.5 * sheet.a, false)
  }
}

/**
 * An open magazine: the lyric on one page, and out of the gutter unfolds the other, with a picture and copy.
 */
export const magazine = layout<Feature>({
  name: '見開き',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n <= 18,
  enterBias: { blur: 1.3, wipe: 1.3, type: 1.2, cut: 1.2 },
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'serif'])),
    qf: rng.pick(fontsOf(style, ['serif'])), // of the pull quote
    variant: rng.pick(['headline', 'vertical', 'plate']),
    folio: 2 * rng.int(6, 90), // the lyric's page
    kicker: rng.pick(['FEATURE', 'ESSAY', 'INTERVIEW', 'COLUMN', 'STORY']),
    seed: rng.int(1, 9999),
    img: rng.pick(['sun', 'bars', 'arc']),
  }),

  buildUp: ({ cut }) =>
    Math.max(cut.inDur, cut.params.variant === 'plate' ? uncoveredAt(0, PLATE_RISES) : FADES_IN),

  render(env) {
    const spread = spreadOf(env)
    const { lyricPage, columns, turned } = spread
    const plate = env.cut.params.variant === 'plate'
    laySpread(env, spread)
    if (turned > 0 && env.pass === 'main') drawTurningPage(env, spread)
    drawGutter(env, lyricPage)
    const shown = (plate ? drawPlatePage : columns ? drawColumnsPage : drawHeadlinePage)(env, lyricPage)
    if (turned < 0) drawTurningPage(env, spread) // it shuts over the lyric
    return shown
  },
})
