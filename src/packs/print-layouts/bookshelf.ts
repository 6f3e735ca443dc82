/** The lyric as the title on the spine of a book, among others on a shelf or in a pile. */
import type { BBox, DrawEnv } from '../../contract'
import { clamp, E, mix, padNumber, rs, sum } from '../../core'
import {
  type Brush,
  clipped,
  flat,
  furniture,
  hasLatin,
  isPort,
  miAt,
  plateCol,
  plateHold,
  presence,
  type Rect,
  ramp,
  shortSide,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount } from '../../text'
import { columnCells, fittedLines, kanjiNum, wordwiseLines } from './kit'

type Library = {
  font: string
  variant: string
  books: number[][]
  hero: string
  vol: number
}

/** When the lyric begins on a shelf, in seconds; in a pile as much later as its book comes. */
const TITLE_AT = 0.3
const PILE_APART = 0.09

/** The books that are drawn; the lyric's is the one `at` the middle. */
const booksOf = ({ variant, books }: Library) => {
  const drawn = variant === 'pile' ? books.slice(0, 6) : books
  return { books: drawn, at: Math.floor(drawn.length / 2) }
}

const titleAt = (params: Library): number =>
  TITLE_AT + (params.variant === 'pile' ? PILE_APART * booksOf(params).at : 0)

/** The colours of a book: of its cover, and of all that is printed on it. */
interface Cover {
  cover: string
  print: string
}

/** The covers, the one at `at` in the lyric's colours. */
const coversOf = ({ sc, cut }: DrawEnv<Library>, at: number): Cover[] => {
  const { bg, fg, sub, accent, accent2, ink, dim } = sc
  const tones = [
    mix(bg, fg, 0.18),
    mix(bg, sub, 0.45),
    mix(bg, accent, 0.35),
    dim,
    mix(bg, fg, 0.32),
    mix(bg, accent2, 0.3),
  ]
  const titled = plateCol(cut.params.hero === 'accent' ? [accent, ink] : [ink, accent], sc)
  return cut.params.books.map(([_wide, _high, tone], i) => {
    const cover = i === at ? titled : tones[tone % 6]
    return { cover, print: i === at ? textOnPlate(titled, sc) : mix(cover, fg, 0.3) }
  })
}

/** The spine of a book that stands, with two bands at its head and two at its foot. */
const drawSpine = (brush: Brush, [x, y, w, h]: Rect, { cover, print }: Cover) => {
  const bands = [0.06, 0.08, 0.92, 0.94].map((at): Rect => [x, y + at * h, w, Math.max(2, 0.012 * h)])
  brush.rects([[x, y, w, h]], cover)
  brush.rects(bands, print, 0.75)
}

/** On the other books a bar may stand for the title, and a dot under it for the publisher's mark. */
const markSpine = (brush: Brush, [x, y, w, h]: Rect, [_wide, tall, _tone, mark]: number[], print: string) => {
  if (mark) brush.rects([[x + 0.38 * w, y + 0.16 * h, 0.24 * w, h * (0.25 + 0.3 * tall)]], print, 0.55)
  if (mark === 2) brush.dots([[x + w / 2, y + 0.84 * h, 0.14 * w]], print, 0.55)
}

/** The lyric's has its volume on a label at `head`, and a ring near its foot. `size` is the lyric's. */
const numberSpine = (
  { cut, st }: DrawEnv<Library>,
  brush: Brush,
  [x, y, w, h]: Rect,
  { cover, print }: Cover,
  head: number,
  size: number,
) => {
  const middle = x + w / 2
  const number = { font: styleFont(st, 'serif'), size: 0.46 * size, track: 0, color: cover }
  brush.rects([[x + 0.2 * w, head, 0.6 * w, 0.8 * size]], print)
  brush.label(kanjiNum(cut.params.vol), middle, head + 0.4 * size, { ...number, align: 'center' })
  brush.rings([[middle, y + 0.87 * h - 0.3 * size, 0.26 * size]], print, Math.max(1.5, 0.04 * size))
}

/** Books rise from behind the shelf, the lyric's first, which is then drawn a little out of the row. */
const drawShelf = (env: DrawEnv<Library>): BBox | null => {
  const { ctx, W, H, cut, sc, lt, pOut } = env
  const { font } = cut.params
  const port = isPort(env)
  const short = shortSide(env)
  const { books, at } = booksOf(cut.params)
  const covers = coversOf(env, at)

  const text = flat(cut.text)
  const n = glyphCount(text)
  const columns = n > (port ? 12 : 10) ? 2 : 1
  const title = {
    text: columns > 1 ? wordwiseLines(text, Math.ceil(n / 2)) : text,
    font,
    vertical: true,
    align: 'left',
    lead: 1.24,
    track: 0.02,
  } as const
  const per = Math.max(...title.text.split('\n').map(columnCells))
  const floor = (port ? 0.84 : 0.88) * H
  const highest = (port ? 0.7 : 0.78) * H
  const most = columns > 1 ? 0.09 : port ? 0.14 : 0.115 // × the short side
  const size = Math.min((0.76 * highest) / (1.02 * Math.max(per, 3) + 1.9), most * short)
  const high = Math.min(highest, ((1.02 * per + 1.9) * size) / 0.76)
  const widths = books.map(([wide], i) => size * (i === at ? (columns > 1 ? 2.9 : 1.75) : 0.9 + 0.8 * wide))

  const gone = E.inCubic(pOut)
  const brush = furniture(env).fainter(1 - 0.4 * gone)
  const shelf = 0.94 * W * presence(env, E.outExpo, 0.4)
  furniture(env).rects([[0.03 * W, floor, shelf, Math.max(4, 0.008 * short)]], sc.sub)

  let x = (W - widths.reduce((total, w) => total + w + 2, 0)) / 2
  let shown: BBox | null = null
  for (const [i, w] of widths.entries()) {
    const left = x
    x += w + 2
    const risen = E.outExpo(ramp(lt, 0.03 + 0.05 * Math.abs(i - at), 0.4))
    if (!risen || x < 0 || left > W) continue
    const { cover, print } = covers[i]
    const [, tall] = books[i]
    const h = i === at ? high : Math.min(highest, high * (0.7 + 0.3 * tall))
    const lift = i === at ? 0.6 * size * E.inOutCubic(ramp(lt, 0.35, 0.4)) * (1 - gone) : 0
    const top = floor - h * risen - lift + 1.05 * h * gone
    clipped(ctx, -W, -H, 3 * W, H + floor - 1, () => {
      const spine: Rect = [left, top, w, h]
      drawSpine(brush, spine, covers[i])
      if (i !== at) return markSpine(brush, spine, books[i], print)
      const head = top + 0.11 * h
      numberSpine(env, brush, spine, covers[i], head, size)
      const place = { x: left + w / 2, y: head + 1.2 * size, color: print, plate: cover }
      shown = mainDraw(env, {
        ...title,
        size,
        ...place,
        mi: miAt(env, titleAt(cut.params)),
        noHold: plateHold(env),
      })
    })
  }
  return shown
}

/** Books drop onto a pile, spines to the viewer; the lyric's lies in the middle. */
const drawPile = (env: DrawEnv<Library>): BBox | null => {
  const { W, H, cut, sc, lt, pOut } = env
  const { font, vol } = cut.params
  const short = shortSide(env)
  const { books, at } = booksOf(cut.params)
  const covers = coversOf(env, at)
  const widest = isPort(env) ? 0.84 * W : Math.min(0.62 * W, 1.1 * H)
  const title = fittedLines({ text: cut.text, font, track: 0.04 }, 0.78 * widest, 0.16 * H, 1, 0.12 * short)
  const heights = books.map(([wide], i) => (i === at ? 1.7 * title.size : (0.045 + 0.05 * wide) * H))
  const total = sum(heights)

  const gone = E.inCubic(pOut)
  const floor = H / 2 + total / 2 + 0.03 * H
  const rule = [0.08 * W, floor, 0.92 * W, floor] as const
  furniture(env).segs([rule], sc.sub, Math.max(2, 0.003 * short), presence(env, E.outExpo, 0.4))

  let slot = floor
  let shown: BBox | null = null
  for (const [i, [, tall, tone]] of books.entries()) {
    const h = heights[i]
    slot -= h
    const e = E.outCubic(ramp(lt, 0.04 + PILE_APART * i, 0.3))
    if (!e) continue
    const { cover, print } = covers[i]
    const w = i === at ? widest : widest * (0.72 + 0.26 * tall)
    const x = W / 2 + 0.05 * widest * rs(tone, i, 3)
    const top = slot - 0.6 * H * (1 - e) - 0.02 * H * gone * (books.length - i)
    const [left, middle] = [x - w / 2, top + h / 2]
    const brush = furniture(env, { track: 0 }).fainter(clamp(3 * e) * (1 - gone))
    brush.rects([[left, top, w, h - 2]], cover)
    const bands = [0.06, 0.93].map((f) => [left + f * w, top, Math.max(2, 0.008 * w), h - 2] as const)
    brush.rects(bands, i === at ? print : mix(cover, sc.fg, 0.35), 0.7)
    if (i !== at) {
      brush.rects([[x - 0.22 * w, top + 0.42 * h, 0.3 * w * tall, 0.16 * h]], print, 0.7)
      continue
    }
    const number = { size: 0.24 * h, rot: -90, align: 'center', color: print } as const
    brush.label(padNumber(vol), left + 0.965 * w, middle, number)
    const place = { x: x - 0.02 * w, y: middle, color: print, plate: cover }
    shown = mainDraw(env, { ...title, ...place, mi: miAt(env, titleAt(cut.params)), noHold: plateHold(env) })
  }
  return shown
}

/** The lyric down the spine of a book on a shelf, or along the spine of one in a pile. */
export const bookSpine = layout({
  name: '背表紙',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  portrait: 1.1,
  treat: 'safe',
  enterBias: { wipe: 1.3, blur: 1.2, cut: 1.2 },

  plan(rng, input, style): Library {
    const count = isPort(input) ? rng.int(5, 7) : rng.int(8, 12)
    return {
      font: rng.pick(fontsOf(style, ['serif', 'display'])),
      variant: hasLatin(input.text) ? 'pile' : rng.pick(['shelf', 'shelf', 'pile']),
      // Each one's width and height, as factors, the tone of its cover and the mark on it.
      books: Array.from({ length: count }, () => [
        rng.range(0.5, 1),
        rng.range(0.62, 0.92),
        rng.int(0, 5),
        rng.int(0, 3),
      ]),
      hero: rng.pick(['accent', 'ink']), // the colour that the lyric's book prefers
      vol: rng.int(1, 24),
    }
  },

  buildUp: ({ cut }) => titleAt(cut.params) + cut.inDur,

  render: (env) => (env.cut.params.variant === 'pile' ? drawPile(env) : drawShelf(env)),
})
