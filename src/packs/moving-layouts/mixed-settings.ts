/** One lyric set in several ways: large and small, upright and level, in one face after another. */
import type { BBox, DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, E, fmtTime, isHira, isKanji, isPunct, isSmallKana, lerp, mix, padNumber } from '../../core'
import { faceOf, hasFont } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import {
  arrivalOf,
  fitted,
  flat,
  furniture,
  glyphPts,
  kanaReading,
  lineNo,
  mainLines,
  part,
  presence,
  type Rect,
  ramp,
  remaining,
  restBox,
  shortSide,
  singleSpaced,
  splitL,
  styleFont,
} from '../../kit'
import { partsAtSpacesOnly, segments } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'

/** Small print runs down from (x, y), typed out `from` so many seconds on, in at least so many `strokes`. */
const typeOut = (env: DrawEnv, print: TextItem, from: number, strokes: number) => {
  // Line breaks are left out of this count, because they take no keystroke of their own.
  const characters = [...print.text.replaceAll('\n', '')].length // spaces are typed too
  // The 0.99 lets the last character appear just before the 0.7 seconds are over: ten characters
  // give floor(10.99) = 10 at the end, and the tenth is already there at 91% of the time. Where
  // `strokes` exceeds the character count, the print is complete earlier still.
  const count = Math.floor(ramp(env.lt, from, 0.7) * (Math.max(strokes, characters) + 0.99))
  // The whole text is handed over in every frame and the characters still to come are only hidden,
  // so those already typed keep their places.
  const charFn = (i: number) => (i < count ? null : HIDDEN)
  // Latin print is a row on its side: upright signs between turned letters would look lost.
  const vertical = /[^ -~\n]/.test(print.text)
  // One character outside printable ASCII is enough to set the entire print upright.
  const turned = { vertical, rot: vertical ? 0 : 90, align: 'left' } as const
  // What follows `print` in this object wins over it, so an `align` or `alpha` given by a caller
  // has no effect.
  env.draw({ ...print, ...turned, lead: 1.7, alpha: 0.9 * remaining(env), ghost: false, charFn })
}

/**
 * The lyric in one tall column, and small columns beside it that are typed out: its line, then how it reads.
 */
export const columnsBig = layout({
  name: '大小縦組',
  tags: ['editorial', 'calm', 'emotional'],
  fits: (n) => n >= 1 && n <= 10,
  portrait: 1.4,

  // An entry listed twice in a pick carries double weight, so the small columns stand on the left
  // about two times in three.
  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fs: rng.pick(fontsOf(style, ['serif', 'body'])), // of the small columns
    side: rng.pick(['left', 'left', 'right']), // where these stand
    rule: rng.chance(0.7),
    mark: rng.pick(['bar', 'dot', 'none']),
    off: rng.range(-0.05, 0.05), // × W
  }),

  render(env) {
    const { W, H, cut, sc, st, lt } = env
    const { font, fs, side, rule, mark, off } = cut.params
    const tall = W < H
    const short = shortSide(env)
    const left = remaining(env)
    // The sign of the direction from the lyric to the small columns; the horizontal offsets of the
    // columns and the rule are multiplied by it, so one formula serves both sides.
    const out = side === 'left' ? -1 : 1
    // The lyric moves away from the side where the columns stand: in a wide frame to 0.58 W when
    // they are on the left, and to 0.4 W when they are on the right.
    const place = out < 0 ? (tall ? 0.62 : 0.58) : tall ? 0.38 : 0.4
    const x = (place + off) * W
    const set = { text: singleSpaced(cut.text), font, vertical: true, track: 0.02, x, y: H / 2, color: sc.fg }
    const lyric = fitted(set, (tall ? 0.44 : 0.3) * W, 0.84 * H, 0.42 * H)
    const { size } = lyric
    // The small columns, the rule and the marks hang from `top`, and `h` sets how long the columns
    // and the rule may get.
    const { h, y0: top } = restBox(lyric)
    const shown = mainDraw(env, lyric)

    // The columns get smaller where there is not enough room beside the large one.
    const usual = clamp(0.031 * short, 14, 44)
    // Characters per column follow from the usual size, before any shrinking: with h = 600 and a
    // short side of 1080, usual is 33.5 and the limit is floor(552 / 1.08 / 33.5) = 15. Shrinking
    // later only shortens the columns. An empty `lineText` falls back to the lyric.
    const text = splitL(flat(cut.lineText || cut.text), Math.max(4, Math.floor((0.92 * h) / 1.08 / usual)))
    const columns = text.split('\n').length
    // From the edge of the large column to the frame's edge on that side, less a margin of 3% of
    // W.
    const room = (out < 0 ? x : W - x) - 0.5 * size - 0.03 * W
    // The divisor is the width of everything beside the lyric in units of `small`: 1.9 to the
    // first column, 1.7 for each column and 0.6 before the reading, then half the reading's own
    // width, 0.36. That makes 2.86 + 1.7 × columns, just under the 3 allowed. Changing the offsets
    // below means changing this too.
    const small = Math.min(usual, room / (1.7 * columns + 3))
    const first = x + out * (0.5 * size + 1.9 * small)
    const block = { text, font: fs, size: small, track: 0.06, color: sc.fg }
    // `x` is the middle of the whole block, so it lies half a column step (0.85) beyond the first
    // column for each further one.
    typeOut(env, { ...block, x: first + out * (columns - 1) * 0.85 * small, y: top }, 0.18, glyphCount(text))
    const reading = kanaReading(cut.text)
    // Only a missing reading or note is passed over here; an empty note would still be used.
    const said = reading ?? cut.note ?? `No.${lineNo(cut)} ${fmtTime(cut.start)}`
    const under = {
      text: said,
      font: reading ? styleFont(st, 'mono') : fs,
      size: 0.72 * small,
      color: sc.sub,
    }
    const beyond = first + out * (1.7 * columns + 0.6) * small
    // The two extra strokes finish the reading sooner: eight characters without spaces are
    // complete at 8 / 10.99 of the 0.7 seconds, about 0.51 seconds after it begins.
    typeOut(env, { ...under, track: 0.18, x: beyond, y: top }, 0.35, glyphCount(said) + 2)

    const brush = furniture(env)
    const between = x + out * (0.5 * size + 0.85 * small)
    const drawn = h * E.outCubic(ramp(lt, 0.1, 0.6))
    const width = Math.max(1, 0.0014 * short)
    if (rule) brush.segs([[between, top, between, top + drawn]], sc.sub, width, 0.7 * left)
    // It overshoots 1 before settling, which gives the bar and the dot their pop, and it falls
    // back to nothing as the cut leaves.
    const popped = E.outBack(ramp(lt, 0.15, 0.3), 2) * left
    const bar = [x - size / 2, top - 0.28 * size, size * popped, Math.max(3, 0.06 * size)] as const
    const dot = [between, top - 0.9 * small, 0.28 * small * popped] as const
    if (mark === 'bar') brush.rects([bar], sc.accent, 1, { ghosts: true })
    if (mark === 'dot') brush.dots([dot], sc.accent, 1, { ghosts: true })
    return shown
  },
})

const SPEC_FONTS: FontKey[] = [
  'gothic_black',
  'mincho',
  'round',
  'dot',
  'brush',
  'pop',
  'dela',
  'tokumin',
  'zenkaku',
  'gothic_light',
  'mincho_black',
  'sansui',
  'mincho_light',
]

/** The cells of a specimen sheet of w x h, the lyric's own first. */
const sheetCells = (grid: string, w: number, h: number, gutter: number, rows: number): Rect[] => {
  // Cells are measured from the sheet's own corner; the caller adds the margins. The lyric's cell
  // must stay at index 0, since the caller gives that one the main face.
  if (grid === 'g2') {
    const [cw, ch] = [(w - gutter) / 2, (h - gutter) / 2]
    return [0, 1, 2, 3].map((i) => [(i % 2) * (cw + gutter), Math.floor(i / 2) * (ch + gutter), cw, ch])
  }
  // The first cell covers two columns and two rows with the gutter between them, and five small
  // cells fill the right column and the bottom row around it.
  if (grid === 'g3') {
    const [cw, ch] = [(w - 2 * gutter) / 3, (h - 2 * gutter) / 3]
    const small = [
      [2, 0],
      [2, 1],
      [0, 2],
      [1, 2],
      [2, 2],
    ].map(([column, row]): Rect => [column * (cw + gutter), row * (ch + gutter), cw, ch])
    return [[0, 0, 2 * cw + gutter, 2 * ch + gutter], ...small]
  }
  // The first row is 2.2 units high and the others one each, so four rows share h / 5.2: the
  // second starts at 2.2 units and the last ends at 5.2.
  const unit = h / (rows + 1.2)
  return Array.from({ length: rows }, (_, i) => [0, i ? (i + 1.2) * unit : 0, w, i ? unit : 2.2 * unit])
}

/** A specimen sheet: the lyric in its own face, and smaller in others, each with its number and name. */
export const typeSpecimen = layout({
  name: '書体見本',
  tags: ['editorial', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 8,

  plan(rng, { W, H }, style) {
    const main = rng.pick(fontsOf(style, ['display', 'serif']))
    // The main face is taken out so that the sheet doesn't show it twice, and so are faces that
    // aren't available.
    const fonts = SPEC_FONTS.filter((key) => key !== main && hasFont(key))
    // A shuffle from the end down, so that the first six faces are a random choice. The largest
    // grid needs five besides the main one.
    for (let i = fonts.length - 1; i > 0; i--) {
      const j = rng.int(0, i)
      ;[fonts[i], fonts[j]] = [fonts[j], fonts[i]]
    }
    return {
      main,
      fonts: fonts.slice(0, 6),
      grid: H > W ? ('list' as const) : rng.pick(['g2', 'g3', 'list']),
      num: rng.int(1, 30), // of the first face
    }
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { main, fonts, grid, num } = cut.params
    const short = shortSide(env)
    const left = remaining(env)
    const small = clamp(0.017 * short, 11, 24)
    const fine = Math.max(1, 0.0014 * short)
    const brush = furniture(env, { size: small, track: 0.08 })
    const list = grid === 'list'
    const gutter = (grid === 'g2' ? 0.02 : 0.018) * short
    const cells = sheetCells(grid, 0.86 * W, 0.8 * H, gutter, W < H ? 5 : 4)

    const boxes = cells.map(([cx, cy, w, h], i): BBox | null => {
      // Cells start 0.07 seconds apart, the sixth at 0.41. Until its start a cell draws nothing.
      const from = 0.06 + 0.07 * i
      if (lt <= from) return null
      const there = E.outCubic(ramp(lt, from, 0.4)) * left
      const [x, y] = [cx + 0.07 * W, cy + 0.1 * H]
      const font = i ? fonts[i - 1] : main
      const colour = i ? sc.sub : sc.accent
      const drawn = w * E.outExpo(ramp(lt, from, 0.5))
      brush.segs([[x, y, x + drawn, y]], colour, i ? fine : 3 * fine, (i ? 0.6 : 1) * left)
      const { name, label, weight } = faceOf(font)
      const caption = `${padNumber(num + i)}  ${(name ?? label).toUpperCase()}  ${weight ?? ''}`
      brush.label(caption, x, y + 1.1 * small, { color: colour, alpha: there })

      // The height left for the sample once the caption above it has its space.
      const high = h - (list ? 1.8 : 2.8) * small
      const wide = list ? (i ? 0.8 : 1) * w : 0.9 * w
      const set = { text: cut.text.trim(), font, track: 0.02 }
      const item = fitted(set, wide, (list ? 0.78 : 0.7) * high, (i ? 0.14 : 0.3) * H)
      const place = list
        ? {
            align: 'left' as const,
            x: x + (i ? 0.2 * w : 0),
            y: y + (i ? h / 2 + 0.3 * small : 1.8 * small + high / 2),
          }
        : { x: x + w / 2, y: y + 2.2 * small + high / 2 }
      // Only the lyric's own cell goes through the main drawing and yields a box; the other
      // samples are decoration and yield null.
      if (!i) return mainDraw(env, { ...item, ...place, color: sc.fg })
      // Samples rise into place from 1.5 caption sizes below, and sink again on leaving, because
      // `there` includes the fade-out.
      const lower = (1 - there) * 1.5 * small
      env.draw({ ...item, ...place, y: place.y + lower, color: sc.sub, alpha: 0.9 * there, ghost: false })
      return null
    })
    const around = { x0: 0.07 * W, y0: 0.1 * H, x1: 0.93 * W, y1: 0.9 * H }
    // Null until the first cell has begun. After that the lyric's box carries the bounds of the
    // whole sheet, which match the margins of 7% and 10% used above.
    return boxes[0] && { ...boxes[0], around }
  },
})

/** The glyph that stands for the lyric: its first kanji, or else its first that is no mark. */
const keyGlyphAt = (characters: string[]): number => {
  // A kanji wins wherever it stands: in ああ、空 the result is 3, though the first kana is at 0. With
  // neither kind found both searches give -1, and the result is 0.
  const kanji = characters.findIndex(isKanji)
  const plain = characters.findIndex((ch) => ch.trim() && !isPunct(ch) && !isSmallKana(ch))
  return Math.max(0, kanji < 0 ? plain : kanji)
}

/**
 * Both `buildUp` and `render` use this, so the time reckoned for the arrival matches the last
 * glyph's delay.
 */
const GLYPH_WAIT = 0.6 // staggers from glyph to glyph

/** One kanji fills the frame, pale; the lyric stands small before it, with the same kanji in the accent. */
export const kanjiFocus = layout({
  name: '一字強調',
  tags: ['emotional', 'editorial', 'calm'],
  fits: (n) => n >= 2 && n <= 16,
  emph: 1.6,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])), // of the large one
    fs: rng.pick(fontsOf(style, ['serif', 'display', 'body'])),
    mode: rng.pick(['dim', 'outline', 'tint']),
    pos: rng.pick(['center', 'side', 'side']),
    low: rng.chance(0.45),
    dots: rng.chance(0.7),
    dir: rng.pick([1, -1]), // the large one's side
  }),

  buildUp: (env) => arrivalOf(env, GLYPH_WAIT * (glyphCount(env.cut.text) - 1)),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, fs, mode, pos, low, dots, dir } = cut.params
    const tall = W < H
    const aside = pos === 'side' && !tall
    const characters = [...cut.text.trim()]
    const at = keyGlyphAt(characters)
    // `at` counts characters, spaces included, while the glyphs of the laid-out block are numbered
    // by themselves; counting the glyphs before it converts one to the other.
    const focus = glyphCount(characters.slice(0, at).join(''))
    const left = remaining(env)

    // The large glyph shrinks from 108% to 100% over the cut's length, and over at least half a
    // second in a very short one.
    const settled = 1.08 - 0.08 * E.outCubic(ramp(lt / env.pace, 0, Math.max(0.5, cut.dur)))
    const large = (tall ? 1.05 * W : 1.02 * H) * settled * (1 + 0.04 * E.inCubic(pOut))
    const alpha = presence(env, E.outCubic, 0.8)
    const look =
      mode === 'outline'
        ? { fill: false, stroke: Math.max(1.2, 0.004 * large), color: sc.sub, alpha: 0.7 * alpha }
        : { color: mode === 'dim' ? mix(sc.bg, sc.fg, 0.13) : mix(sc.bg, sc.accent, 0.22), alpha }
    // Large glyph and lyric shift to opposite sides: in a frame 1920 wide with dir 1, the glyph's
    // centre is at 1344 and the lyric's at about 730. A tall frame keeps both centred.
    const largeX = W / 2 + (aside ? dir * 0.2 * W : 0)
    env.draw({ text: characters[at] ?? '', font, size: large, x: largeX, y: H / 2, ...look, ghost: false })

    const set = { text: mainLines(env, cut.text, 16, 8), font: fs, track: 0.14, lead: 1.5 }
    const middle = { x: W / 2 - (aside ? dir * 0.12 * W : 0), y: (low ? 0.74 : 0.5) * H }
    const block = fitted({ ...set, ...middle }, (aside ? 0.44 : 0.7) * W, 0.2 * H, 0.075 * shortSide(env))
    const { size } = block
    const brush = furniture(env)
    // Each glyph is drawn as a text of its own, which allows its own colour and delay; the boxes
    // are joined again afterwards.
    const boxes = glyphPts(block).map(({ ch, x, y, i }) => {
      const color = i === focus ? sc.accent : sc.fg
      const shown = mainDraw(env, { text: ch, font: fs, size, x, y, color, mi: GLYPH_WAIT * i })
      const dot = 0.075 * size * E.outBack(ramp(lt, 0.35, 0.25), 2) * left
      if (dots && i === focus) brush.dots([[x, y - 0.78 * size, dot]], sc.accent, 1, { ghosts: true })
      return shown
    })
    const all = boxes.reduce(unionBB, null)
    if (all) {
      const y = all.y1 + 0.7 * size
      const end = lerp(all.x0, all.x1, presence(env, E.outExpo, 0.6, 0.2))
      brush.segs([[all.x0, y, end, y]], sc.sub, Math.max(1, 0.0013 * shortSide(env)), 0.6)
    }
    return all
  },
})

/**
 * Where a lyric bends best, near `target` characters: between its words, and never before a mark. English and
 * Korean words stay whole: a lyric of one such word does not bend.
 */
const bendOf = (characters: string[], target: number): number => {
  let end = 0
  // Running totals of the segment lengths, counted in code points like `characters`, so they can
  // be compared with its indices.
  const ends = new Set(segments(characters.join('')).map((segment) => (end += [...segment].length)))
  // Scores a bend just before character k. Take 夜空を見上げて with a target of 4.2: k = 3 loses 1.44 for
  // distance but gains 1.5 for passing from hiragana to kanji, so it beats k = 4 at -0.24 even
  // without the bonus for a word's end.
  const merit = (k: number) => {
    const [a, b] = [characters[k - 1], characters[k]]
    let points = -1.2 * Math.abs(k - target)
    if (ends.has(k)) points += 2
    if (a === ' ' || b === ' ') points += 3
    if (isSmallKana(b) || isPunct(b)) points -= 8
    if (isSmallKana(a)) points -= 3
    if (isHira(a) && !isHira(b)) points += 1.5
    return points
  }
  const inWord = (k: number) => {
    const pair = characters[k - 1] + characters[k]
    return partsAtSpacesOnly(pair) && !/\s/.test(pair)
  }
  // Index 0 is dropped because a bend there would leave the first arm empty.
  const places = characters.map((_, k) => k).filter((k) => k && !inWord(k))
  // Ties go to the earlier place. With no place to bend, the full length is returned and the
  // second arm is empty.
  return places.reduce((a, b) => (merit(b) > merit(a) ? b : a), places[0] ?? characters.length)
}

/** A small square pops up outside the lyric's bend; if `lined`, a line is drawn round the bend through it. */
const drawBracket = (env: DrawEnv, [from, corner, to]: Point[], size: number, lined: boolean) => {
  const { sc, lt } = env
  const brush = furniture(env)
  if (lined) {
    const line = part([from, corner, to], 0, presence(env, E.outCubic, 0.7, 0.15))
    brush.stroke(line, sc.sub, Math.max(1.2, 0.0016 * shortSide(env)), 0.8)
  }
  const side = 0.12 * size * E.outBack(ramp(lt, 0.3, 0.25), 2) * remaining(env)
  // Centred on the corner, so the square grows evenly in all directions.
  const square = [corner[0] - side / 2, corner[1] - side / 2, side, side] as const
  brush.rects([square], sc.accent, 1, { ghosts: true })
}

/**
 * `buildUp` and the second arm's delay share this value and must agree.
 */
const ARM_WAIT = 3 // staggers from the first arm to the second

/** The lyric turns a corner: a row that goes on as a column, or a column as a row, with a bracket outside. */
export const halfVertical = layout({
  name: '縦横混植',
  tags: ['editorial', 'graphic'],
  fits: (n) => n >= 3 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    shape: rng.pick(['rowCol', 'rowCol', 'colRow']),
    guide: rng.pick(['bracket', 'tick', 'bracket']),
  }),

  buildUp: (env) => arrivalOf(env, ARM_WAIT),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, shape, guide } = cut.params
    const rowFirst = shape === 'rowCol'
    const characters = [...singleSpaced(cut.text)]
    // More of it lies along the frame's long side.
    const share = W < H ? (rowFirst ? 0.38 : 0.62) : rowFirst ? 0.6 : 0.4
    const bend = bendOf(characters, share * characters.length)
    // Trimming drops a space at the bend, which would otherwise push the second arm away from the
    // corner.
    const arms = [characters.slice(0, bend), characters.slice(bend)].map((arm) => arm.join('').trim())
    const set = { font, track: 0.06, align: 'left' as const, color: sc.fg }
    // Both arms are measured at size 100, so that dividing by 100 gives their extent per unit of
    // size.
    const [a, b] = [!rowFirst, rowFirst].map((vertical, i) =>
      measure({ ...set, text: arms[i], vertical, size: 100, x: 0, y: 0 }),
    )
    const wide = (rowFirst ? a.w : 125 + b.w) / 100 // × size
    // The second arm begins 1.25 sizes past the first one's outer edge, hence the 125. With a row
    // of 4 sizes over a column of 3, `high` is 4.25, and a 1920 × 1080 frame allows min(394, 203,
    // 281) = 203.
    const high = (rowFirst ? 125 + b.h : a.h) / 100
    const size = Math.min((0.82 * W) / wide, (0.8 * H) / high, 0.26 * shortSide(env))
    const [x0, y0] = [(W - wide * size) / 2, (H - high * size) / 2]

    const row = { ...set, size, x: x0, y: y0 + size / 2 }
    const column = { ...set, size, vertical: true, x: x0 + size / 2, y: y0 }
    const first = { ...(rowFirst ? row : column), text: arms[0] }
    // The second arm lines up with this glyph's centre. The fallbacks below stand in when the
    // first arm has no glyph.
    const last = glyphPts(first).at(-1)
    const [cx, cy] = rowFirst ? [last?.x ?? x0 + size / 2, row.y] : [column.x, last?.y ?? y0 + size / 2]
    const second = rowFirst
      ? { ...column, x: cx, y: y0 + 1.25 * size }
      : { ...row, x: x0 + 1.25 * size, y: cy }
    const boxes = [
      mainDraw(env, { ...first, mi: 0 }),
      mainDraw(env, { ...second, text: arms[1], mi: ARM_WAIT }),
    ]

    const away = 0.42 * size
    // The corner lies outside the bend, up and to the right of a row that turns down, or down and
    // to the left of a column that turns right.
    const corner: Point = rowFirst
      ? [cx + size / 2 + 0.55 * away, y0 - 0.55 * away]
      : [x0 - 0.55 * away, cy + size / 2 + 0.55 * away]
    const [from, to]: Point[] = rowFirst
      ? [
          [x0 - 0.3 * away, corner[1]],
          [corner[0], y0 + high * size + 0.3 * away],
        ]
      : [
          [corner[0], y0 - 0.3 * away],
          [x0 + wide * size + 0.3 * away, corner[1]],
        ]
    drawBracket(env, [from, corner, to], size, guide === 'bracket')
    return boxes.reduce(unionBB, null)
  },
})
