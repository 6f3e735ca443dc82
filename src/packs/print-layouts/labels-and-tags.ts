/** The lyric on what tells one thing from another: a warning label, a price tag, a name tag. */
import type { BBox, DrawEnv, Point, Scheme, TextItem } from '../../contract'
import { clamp, E, fmtTime, mix, r } from '../../core'
import {
  type Brush,
  boxAbout,
  clipped,
  fitted,
  furniture,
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
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { castShadow, darkestOf, dropShadow, faintEdge, fittedLines, layFlat, paperOf } from './kit'
import { stripes } from './ornaments'

/**
 * Each pair is English first, Japanese second, the order in which render unpacks it. Render
 * indexes with word % 4, so a fifth pair would stay unreachable until that 4 and the bounds for
 * word in plan change with it.
 */
const WARNINGS = [
  ['WARNING', '警告'],
  ['CAUTION', '注意'],
  ['DANGER', '危険'],
  ['NOTICE', 'お知らせ'],
]

/** A warning triangle of the size `s` about (x, y), whose mark blinks. */
const drawTriangle = (
  brush: Brush,
  x: number,
  y: number,
  s: number,
  fill: string,
  mark: string,
  lit: number,
) => {
  // The apex lies 0.52 * s above y and the base 0.46 * s below it, so for s = 100 the triangle is
  // 98 high and 116 wide before its outline is added.
  const corners: Point[] = [
    [x, y - 0.52 * s],
    [x + 0.58 * s, y + 0.46 * s],
    [x - 0.58 * s, y + 0.46 * s],
  ]
  brush.polys([corners], fill)
  // The outline has the colour of the fill, so it thickens the shape instead of bordering it.
  brush.stroke(corners, fill, Math.max(2, 0.1 * s), 1, { close: true })
  // Only the bar and the dot below it take `lit`; the triangle keeps its full strength while its
  // mark blinks.
  brush.rects([[x - 0.055 * s, y - 0.24 * s, 0.11 * s, 0.42 * s, 0.05 * s]], mark, lit)
  brush.dots([[x, y + 0.3 * s, 0.065 * s]], mark, lit)
}

/** Seconds until a warning label has popped in, and until its lyric begins. */
const [POPS, WARNS_AT] = [0.32, 0.12]

/** A warning label about the origin, and what it is printed with. */
interface Warning {
  brush: Brush
  label: Rect
  english: string
  japanese: string
  /**
   * Named for its role, not its hue: render has plateCol choose it from the scheme's accent,
   * second accent and ink. Text on it has to use `onRed`.
   */
  red: string
  onRed: string
  ink: string
  /** How bright the mark in its triangle is. */
  lit: number
}

/** Stripes run along the top and the bottom. Answers, as the other two designs, with the lyric's room. */
const printStripes = (
  env: DrawEnv,
  { brush, label, english, japanese, red, onRed, ink, lit }: Warning,
): Rect => {
  const { sc, ltb } = env
  const [left, top, w, h] = label
  // The candidates are matched against ink, not against the paper, because the stripes are painted
  // on a band of ink.
  const hazard = plateCol([sc.accent, sc.accent2, paperOf(sc).fill], sc, ink, 1.8)
  const band = 0.11 * h
  // The label is centred on the origin, so -top is its lower edge. With h = 100 the bands are 11
  // high and run from -48 to -37 and from 37 to 48. The second number of each pair is a direction:
  // the two bands run opposite ways.
  for (const [y, run] of [
    [top + 2, 1],
    [-top - band - 2, -1],
  ]) {
    const area = [left + 2, y, w - 4, band] as const
    brush.rects([area], ink)
    stripes(env, brush, area, hazard, 0.7 * band, 45, 1.2 * band * run * ltb)
  }
  drawTriangle(brush, 0, top + band + 0.16 * h, 0.2 * h, red, onRed, lit)
  const heading = `${japanese}　${english}`
  brush.label(heading, 0, top + band + 0.33 * h, { size: 0.06 * h, track: 0.2, color: ink })
  // The room starts under the heading and ends one band above the lower edge: with h = 100 it goes
  // from -1 to 39, 40 high.
  return [left, top + band + 0.38 * h, w, 0.62 * h - 2 * band]
}

/** A coloured panel down the left side. */
const printPanel = (env: DrawEnv, { brush, label, english, red, onRed, lit }: Warning): Rect => {
  const { ctx } = env
  const [left, top, w, h] = label
  const panel = (isPort(env) ? 0.3 : 0.26) * w
  // The whole label is painted but clipped to the panel, so its left corners keep the label's
  // rounding while the inner side stays straight.
  clipped(ctx, left, top, panel, h, () => brush.rects([label], red))
  const x = left + panel / 2
  // The two colours change places here, since the triangle stands on the coloured panel: it is
  // filled with `onRed`, and its mark shows the panel's colour.
  drawTriangle(brush, x, top + 0.42 * h, 0.68 * panel, onRed, red, lit)
  brush.label(english, x, top + 0.78 * h, { size: 0.14 * panel, color: onRed })
  return [left + panel, top, w - panel, h]
}

/** A coloured band along the top. */
const printHeader = (
  { ctx, lt }: DrawEnv,
  { brush, label, english, japanese, red, onRed, lit }: Warning,
): Rect => {
  const [left, top, w, h] = label
  const band = 0.26 * h
  clipped(ctx, left, top, w, band, () => brush.rects([label], red))
  // This fade is laid over the one the brush already has, so the triangle and the heading come in
  // after the band they stand on.
  const headed = brush.fainter(E.outCubic(ramp(lt, 0.06, 0.35)))
  const y = top + 0.52 * band
  drawTriangle(headed, left + 0.75 * band, y, 0.72 * band, onRed, red, lit)
  const heading = { text: `${english}  ${japanese}`, font: 'gothic_black', track: 0.12 }
  // The triangle ends about 1.2 bands from the left and the heading begins at 1.45. A width of w -
  // 1.8 * band then leaves 0.35 of a band free at the right.
  const { text, ...print } = fitted(heading, w - 1.8 * band, band, 0.46 * band)
  headed.label(text, left + 1.45 * band, y, { ...print, align: 'left', color: onRed })
  return [left, top + band, w, h - band]
}

/**
 * The lyric on a hazard label that pops in and blinks: under a headline, between running stripes, or beside a
 * panel.
 */
export const warningLabel = layout({
  name: '警告ラベル',
  tags: ['graphic', 'glitch', 'pop'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 1.5, flicker: 1.5, pop: 1.3, blur: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    variant: rng.pick(['header', 'stripe', 'side']),
    word: rng.int(0, 3),
    tilt: rng.range(-3, 3), // degrees
  }),

  // Has to use the same start as the miAt call in render: the lyric begins at 0.12 s, so an inDur
  // of 0.4 gives 0.52 s.
  buildUp: ({ cut }) => WARNS_AT + cut.inDur,

  render(env) {
    const { ctx, W, H, cut, sc, st, lt, pOut } = env
    const { font, variant, word, tilt } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const small = smallSize(env)
    const { fill } = paperOf(sc)
    const dark = darkestOf(sc)
    const red = plateCol([sc.accent, sc.accent2, sc.ink], sc, fill)
    const ink = plateCol([dark, sc.ink, sc.fg], sc, fill, 3)
    const onRed = textOnPlate(red, sc)
    const [english, japanese] = WARNINGS[word % 4]

    const popped = E.outBack(ramp(lt, 0, POPS), 1.5)
    // For the first 0.9 s time is cut into steps of 0.12 s, and the odd ones are dim: at 0.15 s
    // the step is 1 and the mark is at 0.25, at 0.3 s the step is 2 and it is at full strength.
    // Afterwards it stays lit.
    const lit = lt < 0.9 && Math.floor(lt / 0.12) % 2 ? 0.25 : 1
    // The easing overshoots 1, which suits tilt and scale but not opacity, hence the clamp. The
    // factor 3 makes the label opaque once `popped` reaches a third.
    const there = clamp(3 * popped) * (1 - E.inCubic(pOut))
    if (there <= 0.01) return null
    const brush = furniture(env, { font: 'gothic_black', size: 0.8 * small, align: 'center' }).fainter(there)

    // The second limit keeps the label inside a wide, low frame. At 1920 by 1080 the width is
    // 1497.6 and the height 748.8; at 1080 by 1920 they are 972 and about 758.
    const w = port ? 0.9 * W : Math.min(0.78 * W, 1.55 * H)
    const h = (port ? 0.78 : 0.5) * w
    const [left, top] = [-w / 2, -h / 2]
    const label = [left, top, w, h, 0.04 * h] as const
    // Inside the callback the origin is the centre of the frame, which the three designs rely on.
    // The label starts 4 degrees past its tilt at 0.85 of its size, and reaches both final values
    // when `popped` is 1.
    const shown = placed(ctx, W / 2, H / 2, tilt + 4 * (1 - popped), 0.85 + 0.15 * popped, () => {
      layFlat(env, brush, label, fill, 0.014 * short)
      brush.frames([label], ink, Math.max(3, 0.004 * short))

      const design = variant === 'stripe' ? printStripes : variant === 'side' ? printPanel : printHeader
      // The design has to run before the lyric is fitted: it paints its furniture and answers with
      // the rectangle that is left over. A variant other than stripe or side gets the header.
      const [x, y, wide, high] = design(env, { brush, label, english, japanese, red, onRed, ink, lit })
      const set = { text: cut.text, font, lead: 1.08, track: 0.02, color: ink, plate: fill }
      const lyric = fittedLines(set, 0.86 * wide, 0.66 * high, port ? 3 : 2, 0.2 * short)
      // Header and panel lift the lyric a little above the middle, since the reference line is
      // printed at the foot of their room. The stripes have no such line, so there it is centred.
      const middle = y + (variant === 'stripe' ? 0.5 : 0.46) * high
      const drawn = mainDraw(env, {
        ...lyric,
        x: x + wide / 2,
        y: middle,
        mi: miAt(env, WARNS_AT),
        noHold: plateHold(env),
      })
      if (variant !== 'stripe') {
        const reference = `No.${lineNo(cut)}  —  ${fmtTime(cut.start)}`
        const print = { font: styleFont(st, 'mono'), track: 0.2, align: 'right', color: ink } as const
        const alpha = 0.6 * remaining(env)
        brush.label(reference, x + wide - small, y + high - 0.9 * small, { ...print, alpha })
      }
      return drawn
    })
    return shown && boxAbout(W / 2, H / 2, w, h)
  },
})

/** Seconds until a price tag is in its place, and until its lyric begins. */
const [ARRIVES, OFFERED_AT] = [0.45, 0.2]

/**
 * A comma goes before each group of three digits counted from the end, and \B prevents one at the
 * very start: 12800 becomes ¥12,800, while 580 stays ¥580.
 */
const yen = (price: number): string => `¥${String(price).replace(/\B(?=(\d{3})+$)/g, ',')}`

/**
 * `was` is the old price and `swing` a signed angle in degrees; only the hanging tag reads these
 * two. A `col` other than accent means a tag in the paper's colour.
 */
type Price = { price: number; font: string; variant: string; was: number; col: string; swing: number }

/** The colours of a tag: its own, of the text on it, of its edge if it needs one, and of its price. */
const tagColours = (sc: Scheme, col: string) => {
  const tag = col === 'accent' ? plateCol([sc.accent, sc.ink], sc) : paperOf(sc).fill
  const color = textOnPlate(tag, sc)
  return {
    tag,
    color,
    edge: faintEdge(tag, sc, 1.4),
    red: plateCol([sc.accent, sc.accent2, color], sc, tag, 1.8),
  }
}

/** On a shelf: the product under a headline, its price and a barcode. */
const drawShelfLabel = (env: DrawEnv<Price>, brush: Brush): BBox | null => {
  const { W, H, cut, sc, st, lt, pOut } = env
  const { price, font, col } = cut.params
  const { tag, color, edge, red } = tagColours(sc, col)
  const port = isPort(env)
  const small = smallSize(env)
  const w = port ? 0.9 * W : Math.min(0.8 * W, 1.8 * H)
  const h = (port ? 0.5 : 0.34) * w
  const x = (W - w) / 2
  // The label starts 0.3 * H below its resting place, rises a little past it and settles; on the
  // way out it sinks by 0.1 * H. Everything below is placed from this y, so it all moves together.
  const y = (H - h) / 2 + 0.3 * H * (1 - E.outBack(ramp(lt, 0, ARRIVES), 1.3)) + 0.1 * H * E.inCubic(pOut)
  const label = [x, y, w, h, 0.03 * h] as const
  const head = 0.2 * h
  const body = styleFont(st, 'body')
  layFlat(env, brush, label, tag)
  if (edge) brush.frames([label], edge, 1.5)
  brush.rects([[x, y, w, head]], red)
  const headline = {
    font: body,
    size: 0.5 * head,
    track: 0.2,
    align: 'left',
    color: textOnPlate(red, sc),
  } as const
  brush.label(`お買い得  ·  No.${lineNo(cut)}`, x + 0.03 * w, y + head / 2, headline)

  // A wide frame gives the lyric the left 62% and leaves the right to the price; a tall one gives
  // it 90% of the width and puts the price underneath. With h = 100 the room is 60 high in the
  // first case and 42 in the second.
  const [wide, high] = [(port ? 0.9 : 0.62) * w, (port ? 0.62 : 0.8) * h - head]
  const set = { text: cut.text, font, lead: 1.05, align: 'left', color, plate: tag } as const
  const lyric = fittedLines(set, 0.92 * wide, 0.86 * high, 2, 0.3 * h)
  const drawn = mainDraw(env, {
    ...lyric,
    x: x + 0.04 * w,
    y: y + head + high / 2,
    mi: miAt(env, OFFERED_AT),
    noHold: plateHold(env),
  })

  const shown = clamp(presence(env, E.outBack, 0.35, 0.3))
  // Tied to the lyric's fitted size as well, so that a long product name in small type is not
  // outdone by its price.
  const size = Math.min((port ? 0.26 : 0.3) * (h - head), 0.8 * lyric.size)
  const priceY = port ? y + 0.76 * h : y + head + 0.44 * (h - head)
  const right = { align: 'right', track: 0 } as const
  const big = { ...right, font: 'gothic_black', size: size * shown, color: red, alpha: shown }
  // A new brush, because `shown` already brings the prices in and out; the brush passed in would
  // add its own fade to that.
  const prices = furniture(env)
  prices.label(yen(price), x + 0.96 * w, priceY, big)
  const taxed = { ...right, font: body, size: 0.9 * small, color, alpha: 0.8 * shown }
  prices.label('税込', x + 0.96 * w, priceY + 0.62 * size, taxed)

  const bars: Rect[] = []
  // Thickness and gap come from the price and the index, not from time, so the bars hold still
  // between frames. With r at 0.5 a bar and its gap take 0.0075 * w, and the width limit ends the
  // loop after 30 bars.
  for (let i = 0, at = 0; i < 36 && at < 0.22 * w; i++) {
    const thick = w * (0.002 + 0.004 * r(price, i, 3))
    bars.push([x + 0.04 * w + at, y + 0.82 * h, thick, 0.09 * h])
    at += thick + w * (0.002 + 0.003 * r(price, i, 4))
  }
  brush.rects(bars, color, 0.8)
  return drawn && boxAbout(W / 2, y + h / 2, w, h)
}

/** On a string: it falls, swings to rest, and has its old price struck out. */
const drawHangingTag = (env: DrawEnv<Price>, brush: Brush): BBox | null => {
  const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
  const { price, font, was, col, swing } = cut.params
  const { tag, color, edge, red } = tagColours(sc, col)
  const port = isPort(env)
  const short = shortSide(env)
  const w = port ? 0.62 * W : Math.min(0.34 * W, 0.46 * H)
  const h = 1.45 * w
  const [x, y] = [W / 2 + (port ? 0 : 0.04 * W), 0.08 * H]
  const string = (port ? 0.12 : 0.1) * H
  const top = string + 0.05 * w
  const gone = E.inCubic(pOut)
  const time = Math.max(0, lt)
  // A swing that dies away: with 15 degrees it is at about -4 after 0.6 s and under 1 after a
  // second. `time` is held at 0 or above because the exponential would exceed 1 before the start.
  // The exit fades this term out while the next line turns the tag by up to 1.5 times `swing`.
  const swings = swing * Math.exp(-2.2 * time) * Math.cos(5.2 * time) * (1 - gone)
  const turn = swings + 1.2 * Math.sin(1.1 * ltb) + 1.5 * swing * gone
  const fall = 0.4 * H * (1 - E.outBack(ramp(lt, 0, ARRIVES), 1.4))

  // Painted outside the callback, so the point the string hangs from neither falls nor turns.
  brush.dots([[x, y, 0.008 * short]], sc.sub)
  // The origin is the point of suspension, so the turn swings string and tag together about it,
  // and y runs down along the string.
  const shown = placed(ctx, x, y - fall, turn, 1, () => {
    const loop: Point[] = [
      [0, 0],
      [-0.1 * w, string],
      [0, string + 0.12 * w],
      [0.1 * w, string],
    ]
    const corner = 0.22 * w
    const outline: Point[] = [
      [corner - w / 2, top],
      [w / 2 - corner, top],
      [w / 2, top + corner],
      [w / 2, top + h],
      [-w / 2, top + h],
      [-w / 2, top + corner],
    ]
    const hole = [0, top + 0.13 * w, 0.045 * w] as const
    // The string goes first: its lowest point lies 0.07 * w below the tag's upper edge and is
    // covered by the tag.
    brush.stroke(loop, sc.sub, Math.max(1.5, 0.002 * short), 1, { close: true })
    castShadow(env, [0.008 * short, 0.012 * short], (c, a) => brush.polys([outline], c, a))
    brush.polys([outline], tag)
    if (edge) brush.stroke(outline, edge, 1.5, 1, { close: true })
    // Nothing is cut out: the hole is a dot in the background colour, so it has to follow the
    // tag's fill.
    brush.dots([hole], sc.bg)
    brush.rings([hole], mix(tag, color, 0.3), Math.max(1.5, 0.012 * w))

    const room = 0.8 * w
    const set = { text: cut.text, font, lead: 1.08, color, plate: tag }
    // Heights are shares of h from the tag's top: the lyric is centred at 0.36 and at most 0.4
    // high, so it ends by 0.56, above the rule at 0.62, the old price at 0.71 and the new one at
    // 0.86.
    const lyric = fittedLines(set, room, 0.4 * h, 3, 0.3 * w)
    const still = { plain: true, noHold: true, mi: miAt(env, OFFERED_AT) }
    const drawn = mainDraw(env, { ...lyric, x: 0, y: top + 0.36 * h, ...still })

    const rule = top + 0.62 * h
    brush.segs([[-room / 2, rule, room / 2, rule]], color, Math.max(1, 0.0015 * short), 0.5)
    const there = clamp(presence(env, E.outBack, 0.35, 0.35))
    const old = { size: 0.1 * w, track: 0, color, alpha: 0.6 * there }
    const oldY = top + 0.71 * h
    const prices = furniture(env, { align: 'center' })
    prices.label(yen(was), 0, oldY, old)
    const struck = brush.widthOf(yen(was), old) + 0.4 * old.size
    // The line grows from the left: its right end is at -struck / 2 when `there` is 0, and at
    // +struck / 2 when it is 1. `struck` is the measured text plus 0.2 of its size on either side.
    prices.segs([[-struck / 2, oldY, struck * (there - 0.5), oldY]], red, Math.max(2, 0.12 * old.size))
    const big = { font: 'gothic_black', size: 0.17 * w * there, track: 0, color: red, alpha: there }
    prices.label(yen(price), 0, top + 0.86 * h, big)
    return drawn
  })
  return shown && boxAbout(x, y + string + h / 2, w, h)
}

/**
 * The lyric is the product on a price tag that hangs on a string, or on the label of a supermarket's shelf.
 */
export const priceTag = layout<Price>({
  name: '値札',
  tags: ['pop', 'graphic'],
  w: 0.6,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',
  enterBias: { pop: 1.5, cut: 1.3, drop: 1.2, slice: 0.5 },

  plan(rng, _input, style) {
    const price = rng.pick([980, 1280, 1980, 2480, 3300, 4980, 580, 12800])
    // The old price is rounded to tens: 980 times 1.3 is 1274, which gives 1270. The sign of
    // `swing` is picked apart from its size, so the tag starts well off the vertical on either
    // side.
    return {
      price,
      font: rng.pick(fontsOf(style, ['display', 'body'])),
      variant: rng.pick(['hang', 'hang', 'shelf']),
      was: 10 * Math.round((price * rng.range(1.25, 1.6)) / 10),
      col: rng.pick(['card', 'accent']),
      swing: rng.range(10, 18) * rng.pick([1, -1]), // degrees
    }
  },

  buildUp: ({ cut }) => OFFERED_AT + cut.inDur,

  render(env) {
    const brush = furniture(env).fainter(clamp(3 * ramp(env.lt, 0, ARRIVES)) * remaining(env))
    if (brush.a <= 0.01) return null
    return env.cut.params.variant === 'shelf' ? drawShelfLabel(env, brush) : drawHangingTag(env, brush)
  },
})

/** Seconds until a name tag has settled, and until its lyric begins. */
const [SETTLES, NAMED_AT] = [0.5, 0.3]

/**
 * Only the pupil's badge prints `grade` and `cls`, though plan draws them for the sticker too.
 */
type Badge = { font: string; variant: string; tilt: number; grade: number; cls: number }

/** A sticker that says hello over a white field. Answers with the lyric as it stands there. */
const drawSticker = (env: DrawEnv<Badge>, brush: Brush, badge: Rect, band: string): TextItem => {
  const { cut, sc, st } = env
  const [left, top, w, h] = badge
  const head = 0.3 * h
  const print = { align: 'center', color: textOnPlate(band, sc) } as const
  brush.rects([badge], band)
  // The field spans from 0.3 to 0.88 of the height, leaving the band's colour as a border at the
  // sides and the foot. The lyric is centred on it at 0.59.
  brush.rects([[left + 0.035 * w, top + head, 0.93 * w, 0.58 * h]], paperOf(sc).fill)
  brush.label('HELLO', 0, top + 0.4 * head, {
    ...print,
    font: 'gothic_black',
    size: 0.52 * head,
    track: 0.08,
  })
  const ask = { font: styleFont(st, 'body'), size: 0.2 * head, track: 0.15 }
  brush.label('my name is', 0, top + 0.82 * head, { ...print, ...ask })
  const set = { text: cut.text, font: cut.params.font, lead: 1.05 }
  // Nothing of the lyric is painted yet: nameTag adds colour, plate and timing to this item and
  // passes it to mainDraw. The rotation sets the name slightly askew on its field.
  return { ...fittedLines(set, 0.84 * w, 0.46 * h, 2, 0.36 * h), x: 0, y: top + head + 0.29 * h, rot: -2 }
}

/** A pupil's badge under its pin, with grade and class. Answers with the lyric as it stands there. */
const drawSchoolBadge = (env: DrawEnv<Badge>, brush: Brush, badge: Rect, band: string): TextItem => {
  const { cut, sc, st } = env
  const { font, grade, cls } = cut.params
  const { fill, text: color } = paperOf(sc)
  const short = shortSide(env)
  const [left, top, w, h] = badge
  brush.rects([badge], fill)
  brush.frames([badge], band, Math.max(4, 0.014 * w))
  // The pin lies above the badge's upper edge, outside its rectangle.
  const pinY = top - 0.06 * h
  brush.segs([[left + 0.2 * w, pinY, left + 0.8 * w, pinY]], sc.sub, Math.max(3, 0.004 * short))
  brush.dots([[left + 0.8 * w, pinY, 0.008 * short]], sc.sub)

  // The rows follow from the badge's top: grade and class at 0.2 * h, the rule at 0.29, the
  // caption at 0.39. The name is centred at 0.66 and at most 0.44 high, so it starts no higher
  // than 0.44.
  const [x, row] = [left + 0.08 * w, top + 0.2 * h]
  const ruleY = row + 0.09 * h
  brush.label(`${grade} ねん\u3000${cls} くみ`, x, row, { font, size: 0.1 * h, color })
  brush.segs([[left + 0.06 * w, ruleY, left + 0.94 * w, ruleY]], band, Math.max(2, 0.003 * short))
  brush.label('なまえ', x, row + 0.19 * h, { font: styleFont(st, 'body'), size: 0.07 * h, color: band })
  brush.dots([[left + 0.88 * w, row, 0.08 * h]], band)
  const set = { text: cut.text, font, lead: 1.05 }
  return { ...fittedLines(set, 0.84 * w, 0.44 * h, 2, 0.34 * h), x: 0, y: top + 0.66 * h }
}

/** The lyric is the name on a badge that drops in: a sticker that says hello, or a pupil's badge. */
export const nameTag = layout<Badge>({
  name: '名札',
  tags: ['pop', 'emotional'],
  w: 0.6,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',
  enterBias: { cut: 1.4, type: 1.3, pop: 1.2, slice: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.chance(0.6) ? 'klee' : rng.pick(fontsOf(style, ['display', 'body'])),
    variant: rng.pick(['hello', 'hello', 'school']),
    tilt: rng.range(-6, 6), // degrees
    grade: rng.int(1, 6),
    cls: rng.int(1, 4),
  }),

  buildUp: ({ cut }) => NAMED_AT + cut.inDur,

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { variant, tilt } = cut.params
    const { fill, text: color } = paperOf(sc)
    const school = variant === 'school'
    const w = isPort(env) ? 0.86 * W : Math.min(0.62 * W, 1.2 * H)
    const h = (school ? 0.56 : 0.66) * w
    const band = plateCol([sc.accent, sc.accent2, sc.ink], sc, fill)

    const e = ramp(lt, 0, SETTLES)
    const settled = E.outBack(e, 1.6)
    const gone = E.inCubic(pOut)
    // The fade-in uses the plain ramp, not the overshooting `settled`, and is complete a third of
    // the way in. Fading out waits for the second half of the exit, so the badge is seen sliding
    // off first.
    const brush = furniture(env, { track: 0 }).fainter(clamp(3 * e) * (1 - ramp(pOut, 0.5, 0.5)))
    if (brush.a <= 0.01) return null
    const x = W / 2 + 0.1 * W * gone
    const y = H / 2 - 0.35 * H * (1 - settled) + 0.5 * H * gone
    // The badge comes in at -25 degrees from 0.35 * H above its place, rests at `tilt`, and leaves
    // turned a further 18 degrees, down and to the right.
    const turn = tilt * settled - 25 * (1 - settled) + 18 * gone

    const badge: Rect = [-w / 2, -h / 2, w, h, 0.08 * h]
    const shown = placed(ctx, x, y, turn, 1, () => {
      dropShadow(env, brush, badge, 0.014 * shortSide(env))
      // Both functions paint the badge and answer with the lyric's item, so mainDraw has to come
      // after them for the name to lie on top. Its plate is the paper's fill, on which the name
      // stands in either design.
      const lyric = (school ? drawSchoolBadge : drawSticker)(env, brush, badge, band)
      return mainDraw(env, { ...lyric, color, plate: fill, mi: miAt(env, NAMED_AT), noHold: plateHold(env) })
    })
    return shown && boxAbout(x, y, w, h)
  },
})
