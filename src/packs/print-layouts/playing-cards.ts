import type { BBox, DrawEnv, Point } from '../../contract'
import { clamp, contrast, DEG, E, TAU } from '../../core'
import {
  type Brush,
  boxAbout,
  firstOK,
  flat,
  furniture,
  isPort,
  miAt,
  placed,
  plateCol,
  plateHold,
  pointAt,
  ramp,
  shortSide,
  styleFont,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { fittedColumns, layFlat, paperOf } from './kit'

/** A little picture, `w` wide, about (0, y): the sun over the sea, waves, or mountains. */
const drawLandscape = (brush: Brush, art: string, y: number, w: number, colour: string, ground: string) => {
  if (art === 'sun') {
    brush.dots([[0, y, 0.26 * w]], colour, 0.9)
    brush.rects([[-w / 2, y + 0.2 * w, w, 0.05 * w]], ground, 0.6)
  } else if (art === 'wave') {
    const waves = [0, 1, 2].map((j) =>
      Array.from({ length: 21 }, (_, m): Point => {
        return [w * (m / 20 - 0.5), y + 0.14 * w * j + 0.05 * w * Math.sin((1.5 * TAU * m) / 20)]
      }),
    )
    brush.strokes(waves, colour, Math.max(3, 0.03 * w), 0.9)
  } else {
    const ridge: Point[] = [
      [-0.5, 0.3],
      [-0.1, -0.25],
      [0.1, 0.02],
      [0.25, -0.12],
      [0.5, 0.3],
    ]
    brush.polys([ridge.map(([right, down]): Point => [right * w, y + down * w])], colour, 0.9)
  }
}

/** Seconds from when a card is dealt until it lands, and until its lyric begins. */
const [FLIES, VERSE_AT] = [0.28, 0.2]

/** A card's width, × its height. */
const ASPECT = 0.72

type Game = { font: string; variant: string; from: number; tilt: number; art: string }

/** The measures of a card, and the colours of its frame, of its face and of the print on that. */
const cardOf = (env: DrawEnv<Game>) => {
  const { W, H, cut, sc } = env
  const { accent, accent2, ink } = sc
  const { fill, text } = paperOf(sc)
  const single = cut.params.variant === 'single'
  const h = isPort(env)
    ? Math.min((single ? 0.72 : 0.42) * H, ((single ? 0.8 : 0.56) * W) / ASPECT)
    : Math.min(0.8 * H, single ? Infinity : (0.9 * W) / 2.2 / ASPECT)
  const stands = (c: string) => contrast(c, fill) >= 1.3 && contrast(c, sc.bg) >= 1.3
  const frame = firstOK([accent, accent2, ink, text], stands, text)
  const red = plateCol([accent, accent2, text], sc, fill, 1.7)
  return { w: ASPECT * h, h, single, frame, fill, text, red }
}
type Card = ReturnType<typeof cardOf>

/** Ten short rays fly off the place where a card lands, as `burst` goes from 0 to 1. */
const drawBurst = (env: DrawEnv, { w, h }: Card, [x, y]: Point, burst: number) => {
  if (burst <= 0 || burst >= 1) return
  const short = shortSide(env)
  const diagonal = Math.hypot(w, h)
  const near = diagonal * (0.55 + 0.1 * burst)
  const far = near + 0.05 * short * (1 - burst)
  // They stand on an ellipse of the card's proportions.
  const rays = Array.from({ length: 10 }, (_, j) => {
    const [right, down] = pointAt(0, 0, 36 * j + 0.3 / DEG, 1.4 / diagonal)
    return [x + right * near * w, y + down * near * h, x + right * far * w, y + down * far * h] as const
  })
  furniture(env).segs(rays, env.sc.sub, Math.max(2, 0.003 * short), 1 - burst)
}

/** Card i flies in from the side and lands with a bump, with what `print` puts on it about the origin. */
const deal = (
  env: DrawEnv<Game>,
  card: Card,
  i: number,
  [x, y]: Point,
  print: (brush: Brush) => BBox | null,
): BBox | null => {
  const { ctx, W, H, cut, lt, pOut } = env
  const { from, tilt } = cut.params
  const { w, h, frame, fill } = card
  const landing = 0.12 * i + FLIES
  const since = lt - landing
  drawBurst(env, card, [x, y], (since + 0.02) / 0.25)
  const e = ramp(lt, landing - FLIES, FLIES)
  if (!e) return null

  const away = 1 - E.outCubic(e)
  const gone = E.inCubic(pOut)
  const bump = since > 0 ? 0.02 * Math.exp(-14 * since) * Math.sin(40 * since) : 0
  const turn = 35 * away * from + tilt * (i ? -0.6 : 1)
  const brush = furniture(env, { align: 'center', track: 0 }).fainter(clamp(3 * e) * (1 - gone))
  return placed(ctx, x + 0.7 * W * away * from, y + 0.15 * H * gone, turn, 1, () => {
    ctx.scale(1 + bump, 1 - bump)
    const rim = 0.06 * w
    layFlat(env, brush, [-w / 2, -h / 2, w, h, 0.05 * w], frame, 0.014 * shortSide(env))
    brush.rects([[rim - w / 2, rim - h / 2, w - 2 * rim, h - 2 * rim, 0.03 * w]], fill)
    return print(brush)
  })
}

/** The lyric in columns, in the middle of its card; on a single one under the ring. */
const writeVerse = (env: DrawEnv<Game>, { w, h, single, fill, text }: Card): BBox | null => {
  const { cut } = env
  const set = {
    text: flat(cut.text),
    font: cut.params.font,
    lead: 1.3,
    track: 0.05,
    color: text,
    plate: fill,
  }
  const room = single ? h - 0.72 * w : 0.8 * h
  const verse = fittedColumns(set, 0.72 * w, room, 3, 0.3 * w)
  const y = single ? 0.58 * w - h / 2 + 0.3 * (room - verse.h) : -verse.h / 2
  return mainDraw(env, { ...verse.block, x: 0, y, mi: miAt(env, VERSE_AT), noHold: plateHold(env) })
}

/** The lyric's first glyph in a red ring, in the card's upper right. */
const ringFirstGlyph = ({ cut }: DrawEnv<Game>, brush: Brush, { w, h, fill, red }: Card) => {
  const [first = ''] = flat(cut.text)
  const [x, y, radius] = [0.2 * w, 0.3 * w - h / 2, 0.2 * w]
  brush.dots([[x, y, radius]], fill)
  brush.rings([[x, y, radius]], red, Math.max(3, 0.02 * w))
  brush.label(first, x, y, { font: cut.params.font, size: 1.3 * radius, color: red })
}

/** One card in the middle has both the first glyph and the lyric. */
const dealSingle = (env: DrawEnv<Game>, card: Card): BBox | null => {
  const { W, H } = env
  const shown = deal(env, card, 0, [W / 2, H / 2], (brush) => {
    ringFirstGlyph(env, brush, card)
    return writeVerse(env, card)
  })
  return shown && boxAbout(W / 2, H / 2, card.w, card.h)
}

/** The card to be read, and to its left or under it the one to be caught, with a picture. */
const dealPair = (env: DrawEnv<Game>, card: Card): BBox | null => {
  const { W, H, cut, sc, st } = env
  const { w, h, fill, text, red } = card
  const gap = 0.18 * w
  const [dx, dy] = isPort(env) ? [0, -(h + gap) / 2] : [(w + gap) / 2, 0]
  const shown = deal(env, card, 0, [W / 2 + dx, H / 2 + dy], (brush) => {
    const mark = { font: styleFont(st, 'serif'), size: 0.1 * w, color: red }
    brush.label('読', 0.34 * w, 0.16 * w - h / 2, mark)
    return writeVerse(env, card)
  })
  deal(env, card, 1, [W / 2 - dx, H / 2 - dy], (brush) => {
    const colour = plateCol([sc.accent2, sc.accent, sc.sub], sc, fill, 1.3)
    ringFirstGlyph(env, brush, card)
    drawLandscape(brush, cut.params.art, 0.12 * h, 0.66 * w, colour, text)
    return null
  })
  return shown && boxAbout(W / 2 + dx, H / 2 + dy, w, h)
}

/**
 * Cards of a game are slapped down: one to be read, with the lyric, and one to be caught, with its first
 * glyph.
 */
export const karuta = layout<Game>({
  name: 'かるた札',
  tags: ['pop', 'emotional', 'editorial'],
  w: 0.6,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 1.6, pop: 1.2, blur: 0.6, slice: 0.5 },

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    variant: rng.pick(isPort(input) ? ['single', 'pair'] : ['pair', 'pair', 'single']),
    from: rng.pick([1, -1]), // the right, or the left
    tilt: rng.range(-4, 4), // degrees
    art: rng.pick(['sun', 'wave', 'mount']),
  }),

  buildUp: ({ cut }) => Math.max(FLIES, VERSE_AT + cut.inDur),

  render(env) {
    const card = cardOf(env)
    return card.single ? dealSingle(env, card) : dealPair(env, card)
  },
})
