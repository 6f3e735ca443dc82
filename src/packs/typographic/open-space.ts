/** The lyric with much room about it, and in small print its line and its time. */
import type { BBox } from '../../contract'
import { E, fmtTime, lerp, padNumber } from '../../core'
import {
  accentOn,
  arrivalOf,
  fitted,
  kanaReading,
  lineNo,
  mainLines,
  presence,
  ramp,
  shortSide,
  slotsOf,
  splitL,
  styleFont,
} from '../../kit'
import { partsAtSpacesOnly } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'
import { hair, noteBrush, noteSize } from './kit'

/**
 * The glyphs are spread evenly over the whole width of the frame, over a rule; in a tall one down its height.
 */
export const tyFullTrack = layout({
  name: '全幅字送り',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1,
  fits: (n) => n >= 3 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
    caps: rng.chance(0.8), // the captions
    rule: rng.chance(0.75),
  }),

  // Render numbers the glyphs from 0 and gives spaces no number, so the last turn is the glyph
  // count less one. Both must count alike.
  buildUp: (env) => arrivalOf(env, glyphCount(env.cut.text) - 1),

  render(env) {
    const { W, H, cut, sc, st } = env
    const { font, caps, rule } = cut.params
    const tall = W < H
    const vertical = tall && !partsAtSpacesOnly(cut.text) // else ー and brackets would lie across their column
    const slots = slotsOf(cut.text)
    const n = slots.length
    // Blank share left at both ends of the long side, which is the height in a tall frame and the
    // width otherwise.
    const edge = tall ? 0.08 * H : 0.06 * W
    const length = tall ? H : W
    // Room for one slot; the 1 keeps an empty text from dividing by zero. With 10 slots in 1920 ×
    // 1080, edge is 115.2 and pitch 169, so size is 135 and margin 183. The centres then lie 173
    // apart, which leaves about 37 between glyphs.
    const pitch = (length - 2 * edge) / Math.max(1, n)
    const size = Math.min(0.8 * pitch, tall ? Math.min(0.24 * W, 0.11 * H) : 0.2 * H)
    const margin = edge + size / 2 // to the middle of the first glyph

    let union: BBox | null = null
    let mi = 0
    // A space uses up its place i along the line but no turn in mi, so it shows as a gap without
    // making the next glyph arrive later.
    for (const [i, text] of slots.entries()) {
      if (text === ' ') continue
      // A single slot would give 0 / 0 here, so it goes to the middle instead.
      const at = lerp(margin, length - margin, n > 1 ? i / (n - 1) : 0.5)
      const [x, y] = tall ? [W / 2, at] : [at, H / 2]
      const item = { text, font, size, x, y, vertical, color: sc.fg, mi: mi++ }
      union = unionBB(union, mainDraw(env, item))
    }

    const brush = noteBrush(env)
    const drawn = presence(env, E.outExpo, 0.8, 0.05)
    // The rule grows from the middle of the frame both ways and stops at the centres of the
    // outermost glyphs, not at their edges.
    const half = (length / 2 - margin) * drawn
    const [across, down] = [W / 2 + 0.7 * size, H / 2 + 0.68 * size]
    if (rule && tall) brush.segs([[across, H / 2 - half, across, H / 2 + half]], sc.sub, hair(env), 0.6)
    else if (rule) brush.segs([[W / 2 - half, down, W / 2 + half, down]], sc.sub, hair(env), 0.6)
    if (!caps) return union

    // The captions fade in with the same value that lengthens the rule, even where no rule is
    // drawn.
    const faint = brush.fainter(0.9 * drawn)
    const [number, time] = [`No.${lineNo(cut)}`, fmtTime(cut.start)]
    if (tall) {
      faint.label(number, W / 2 - 0.7 * size, margin - 0.9 * size, { align: 'right' })
      faint.label(time, W / 2 + 0.7 * size, H - margin + 0.9 * size)
    } else {
      const y = H / 2 - 0.62 * size - noteSize(env)
      const place = `${number}  ${time}`
      const print = { font: styleFont(st, 'body'), track: 0.14 }
      const line = slotsOf(cut.lineText || cut.text)
        .slice(0, 40)
        .join('')
      // What is left between the margins once number and time have their width and three note
      // sizes of air. The line is shortened with the same print it is drawn in, as another font or
      // tracking would make this width wrong.
      const room = W - 2 * margin - faint.widthOf(place) - 3 * noteSize(env) // or it would run into the time
      faint.label(faint.shortened(line, room, print), margin, y, print)
      faint.label(place, W - margin, y, { align: 'right' })
    }
    return union
  },
})

/** Beside the lyric stands how many glyphs it has, in large figures that count up as it arrives. */
export const tyStatCount = layout({
  name: '字数表示',
  tags: ['editorial', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    nf: rng.pick(fontsOf(style, ['display', 'mono'])), // of the figures
    acc: rng.chance(0.5),
  }),

  render(env) {
    const { W, H, cut, sc, st, lt } = env
    const { font, nf, acc } = cut.params
    const tall = W < H
    const left = 0.08 * W
    const set = {
      text: mainLines(env, cut.text, 8, 5),
      font,
      lead: 1.2,
      track: 0.03,
      align: 'left',
      color: sc.fg,
    } as const
    // The limits keep the lyric clear of the rule: in a wide frame it ends by 0.58 W, before the
    // rule at 0.65 W; in a tall one it is at most 0.42 H high around 0.36 H, so it ends by 0.57 H,
    // above the rule at 0.62 H.
    const block = tall ? fitted(set, 0.84 * W, 0.42 * H, 0.18 * W) : fitted(set, 0.5 * W, 0.54 * H, 0.2 * H)

    const brush = noteBrush(env)
    const drawn = presence(env, E.outExpo, 0.7, 0.05)
    const reach = 0.22 * H * drawn
    const rule = tall
      ? ([left, 0.62 * H, left + 0.84 * W * drawn, 0.62 * H] as const)
      : ([0.65 * W, H / 2 - reach, 0.65 * W, H / 2 + reach] as const)
    brush.segs([rule], sc.sub, hair(env), 0.7)
    const box = mainDraw(env, { ...block, x: left, y: (tall ? 0.36 : 0.5) * H })

    const [x, y] = tall ? [left, 0.72 * H] : [0.69 * W, 0.45 * H]
    // Sized on two fixed digits, not on the running count, so the figures keep one size while they
    // count. Two digits are enough because fits stops at 16 glyphs.
    const figures = fitted(
      { text: '00', font: nf },
      0.93 * W - x,
      Number.POSITIVE_INFINITY,
      tall ? 0.3 * W : 0.26 * H,
    )
    const { size } = figures
    // Worked out afresh from lt, with no state kept between frames. The easing makes it run fast
    // at first: for 12 glyphs, halfway through the ramp gives 12 × 0.875 = 10.5, shown as 11.
    const count = Math.round(glyphCount(cut.text) * E.outCubic(ramp(lt, 0.1, 0.9)))
    const note = noteSize(env)
    // True for pure ASCII. One accented letter or curly apostrophe is enough to get the label with
    // 文字, which is set in the style's body font.
    const latin = /^[\0-\x7f]*$/.test(cut.text)
    const shown = brush.fainter(drawn)
    shown.label(padNumber(count), x, y, { font: nf, size, track: 0, color: acc ? accentOn(sc) : sc.fg })
    if (latin) shown.label('CHARACTERS', x, y + 0.62 * size)
    else shown.label('文字 / CHARACTERS', x, y + 0.62 * size, { font: styleFont(st, 'body') })
    const place = `LINE ${lineNo(cut)}  ─  ${fmtTime(cut.start)}`
    shown.label(place, x, y + 0.62 * size + 1.8 * note, { size: 0.85 * note, alpha: 0.8 })
    // The box covers the lyric alone; figures and notes are left out of it.
    return box
  },
})

/** Where the lyric stands, in parts of the frame, and whether that is at its right side. */
const PLACES = {
  tr: { x: 0.92, y: 0.2, right: true },
  br: { x: 0.92, y: 0.8, right: true },
  bl: { x: 0.08, y: 0.8, right: false },
  lc: { x: 0.08, y: 0.5, right: false },
} as const

/** The lyric stands small at the edge of an empty frame; a line runs out of it into the space. */
export const tyMargin = layout({
  name: '余白',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 18,
  emph: 0.4,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'body', 'display'])),
    pos: rng.pick(['bl', 'bl', 'tr', 'br', 'lc']),
    mark: rng.chance(0.7), // a square at the end of the line
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, pos, mark } = cut.params
    // Each pos that plan can pick needs an entry in PLACES.
    const { right, ...place } = PLACES[pos]
    const [x, y] = [place.x * W, place.y * H]
    // The first number is larger than the second so that a lyric slightly over the line length is
    // not broken for a glyph or two: in a wide frame 14 glyphs stay on one line, while 15 are
    // split at about 12.
    const [most, per] = W < H ? [9, 8] : [14, 12] // glyphs in one line, and in each of several
    const isLong = glyphCount(cut.text) > most
    const align = right ? 'right' : 'left'
    const set = {
      text: isLong ? splitL(cut.text.trim(), per) : cut.text.trim(),
      font,
      track: 0.1,
      lead: 1.4,
      align,
      color: sc.fg,
    } as const
    const item = { ...fitted(set, 0.66 * W, 0.22 * H, 0.068 * shortSide(env)), x, y }
    const { size } = item
    // Measured after fitting, since the line, the caption and the reading are all placed from the
    // block's final width and height.
    const { w, h } = measure(item)
    const box = mainDraw(env, item)

    const brush = noteBrush(env)
    const drawn = presence(env, E.outExpo, 0.9, 0.2)
    const way = right ? -1 : 1
    // The text grows away from its edge, so way points from the anchor into the empty space and
    // the line starts 0.8 of a glyph past the text's far end.
    const from = x + way * (w + 0.8 * size)
    const far = (right ? 0.08 : 0.92) * W
    // Multiplying by way makes the distance positive on either side. With less than a twentieth of
    // the width left, or text reaching beyond far, neither line nor square is drawn.
    if (way * (far - from) > 0.05 * W) {
      // The moving end carries the square, which is centred on it and so travels outwards as the
      // line grows.
      const end = lerp(from, far, drawn)
      const square = 0.16 * size
      brush.segs([[from, y, end, y]], sc.sub, hair(env), 0.6)
      if (mark) brush.rects([[end - square / 2, y - square / 2, square, square]], accentOn(sc), drawn)
    }

    const note = 0.9 * noteSize(env)
    const caption = `${lineNo(cut)}  —  ${fmtTime(cut.start)}`
    // Offset from the block's top edge, as the reading below is from its bottom edge, so both make
    // way when the lyric takes several lines.
    brush.label(caption, x, y - h / 2 - 1.4 * note, { align, size: note, alpha: 0.9 * drawn })
    const reading = kanaReading(cut.text)
    const print = { align, size: 0.9 * note, track: 0.3, alpha: 0.75 * drawn } as const
    if (reading) brush.label(reading, x, y + h / 2 + 1.3 * note, print)
    return box
  },
})
