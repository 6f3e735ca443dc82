/** The lyric printed on cloth that moves: a flag in the wind, a waving ribbon. */
import type { DrawEnv, FontKey, Point } from '../../contract'
import { clamp, contrast, DEG, E, lerp, TAU } from '../../core'
import {
  box,
  clippedTo,
  darkOf,
  fitted,
  furniture,
  gIn,
  isPort,
  lightOf,
  placed,
  plateCol,
  pointAt,
  remaining,
  shortSide,
  standsAt,
  textOnPlate,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, layoutText, unionBB } from '../../text'
import {
  carriedFrom,
  endOf,
  type Face,
  fadingBrush,
  lyricOn,
  settled,
  shade,
  sideBySide,
  travel,
} from './kit'
import { blockOfRows, rowsOf } from './rows'

/** The flag at a place along its length. */
interface Fold {
  x: number
  top: number
  bottom: number
  /** How steeply it turns away from the viewer, and how much taller it looks where it comes near. */
  slope: number
  near: number
}

interface Cloth {
  /** Where it is fixed, the side it flies to, and its size when it hangs flat. */
  x: number
  y: number
  side: number
  length: number
  breadth: number
  /** How much of its length there is, 0 to 1. */
  open: number
  wind: number
  /** Height of the waves. */
  swell: number
}

const FOLDS = 30

/**
 * The folds from the pole to the end: two waves run along the cloth, and grow with the distance from the
 * pole.
 */
const foldsOf = ({ x, y, side, length, breadth, open, wind, swell }: Cloth, t: number): Fold[] => {
  const speed = 3.2 * wind
  const depth = (u: number) =>
    swell * Math.max(0, u) ** 0.85 * Math.sin(1.05 * TAU * u - speed * t) +
    0.35 * swell * u * Math.sin(1.3 * TAU * u - 0.7 * speed * t + 1.3)
  let distance = 0
  return Array.from({ length: FOLDS + 1 }, (_, i) => {
    const u = (open * i) / FOLDS
    const slope = (depth(u + 0.01) - depth(u - 0.01)) / 0.02 / length
    if (i) distance += (length * open) / FOLDS / Math.hypot(1, slope)
    const near = 1 + depth(u) / (1.3 * length)
    const top = y + 0.05 * breadth * u * u - 0.12 * depth(u) - ((near - 1) * breadth) / 2
    return { x: x + side * distance, top, bottom: top + breadth * near, slope, near }
  })
}

/** The cloth at u of its full length, of which `open` is there. */
const foldAt = (folds: readonly Fold[], open: number, u: number): Fold => {
  const f = clamp(u / open) * FOLDS
  const i = Math.min(FOLDS - 1, Math.floor(f))
  const between = (key: keyof Fold) => lerp(folds[i][key], folds[i + 1][key], f - i)
  return {
    x: between('x'),
    top: between('top'),
    bottom: between('bottom'),
    slope: between('slope'),
    near: between('near'),
  }
}

type Flag = { font: FontKey; trim: string; tail: string; side: number }

/** The flag's size, the lyric as it is printed there, and at what part of the length its middle lies. */
const flagOf = (env: DrawEnv, { font, trim, tail }: Flag) => {
  const { W, H, cut } = env
  const port = isPort(env)
  const n = glyphCount(cut.text)
  const text = blockOfRows(cut.text, port || n <= 5 ? 5 : Math.max(4, Math.ceil(n / 2)))
  const length = (port ? 0.78 : 0.62) * W
  const breadth = Math.min((port ? 0.34 : 0.52) * H, 0.64 * length)
  const [wide, high] = [tail === 'swallow' ? 0.66 : 0.78, trim === 'bands' ? 0.58 : 0.68]
  const set = { text, font, track: 0.04, lead: 1.15, x: 0, y: 0 }
  const block = fitted(set, wide * length, high * breadth, 0.42 * breadth)
  const middle = (tail === 'swallow' ? 0.46 : 0.52) + (trim === 'edge' ? 0.03 : 0)
  return { length, breadth, block, middle }
}

/** The glyphs enter from the pole outward, behind the end of the cloth. */
const printedAt = (u: number): number => 0.1 + 0.6 * u

/** A line from the pole to the end, at v of the way from the cloth's upper edge to its lower. */
const lineAlong = (folds: readonly Fold[], v: number): Point[] =>
  folds.map((fold) => [fold.x, lerp(fold.top, fold.bottom, v)])

/** The cloth from one fold to another, and a little more above and below. */
const stripPts = (a: Fold, b: Fold): Point[] => [
  [a.x, a.top - 4],
  [b.x, b.top - 4],
  [b.x, b.bottom + 4],
  [a.x, a.bottom + 4],
]

/** All round the cloth; a swallow's tail has a notch in its end. */
const outlineOf = (folds: readonly Fold[], tail: string): Point[] => {
  const notch = foldAt(folds, 1, 0.86)
  const notched: Point[] = tail === 'swallow' ? [[notch.x, (notch.top + notch.bottom) / 2]] : []
  return [...lineAlong(folds, 0), ...notched, ...lineAlong(folds, 1).reverse()]
}

/** Light on the folds that turn one way, shade on the others. It spills over the cloth's edges: clip it. */
const shadeFolds = (env: DrawEnv, folds: readonly Fold[], side: number) => {
  const { sc } = env
  const brush = fadingBrush(env)
  for (let i = 0; i < FOLDS; i++) {
    const [a, b] = [folds[i], folds[i + 1]]
    const light = clamp((-0.9 * side * (a.slope + b.slope)) / 2, -0.4, 0.2)
    if (Math.abs(light) < 0.02) continue
    brush.polys([stripPts(a, b)], light < 0 ? darkOf(sc) : lightOf(sc), 0.8 * Math.abs(light))
  }
}

/** The cloth with its trim, and light and shade on its folds. */
const drawCloth = (env: DrawEnv, folds: readonly Fold[], colour: string, { trim, tail, side }: Flag) => {
  const { ctx, sc } = env
  const outline = outlineOf(folds, tail)
  const second = colour === sc.accent && contrast(sc.fg, colour) > 1.5 ? textOnPlate(colour, sc) : sc.accent
  const brush = fadingBrush(env)
  brush.polys([outline], colour)
  clippedTo(ctx, outline, () => {
    const band = (from: number, to: number) => [...lineAlong(folds, from), ...lineAlong(folds, to).reverse()]
    const atPole = { ...folds[0], x: folds[0].x - 2 * side }
    if (trim === 'bands') brush.polys([band(0.08, 0.15), band(0.85, 0.92)], second)
    if (trim === 'edge') brush.polys([stripPts(atPole, folds[3])], second)
    shadeFolds(env, folds, side)
  })
}

const poleWidth = (env: DrawEnv): number => Math.max(3, 0.011 * shortSide(env))

/** The pole, from the knob at its head down out of the frame. */
const drawPole = (env: DrawEnv, [x, y]: Point, a: number) => {
  const { H, sc } = env
  const thick = poleWidth(env)
  const brush = furniture(env)
  brush.rects([[x - thick / 2, y, thick, 1.2 * H]], sc.sub, a)
  brush.dots([[x, y, 1.5 * thick]], sc.accent, a)
}

/** The two rings that hold the cloth's first fold to the pole. */
const drawEyelets = (env: DrawEnv, { top, bottom }: Fold, { x, side, breadth }: Cloth) => {
  const thick = poleWidth(env)
  const heights = [top + 0.04 * breadth, bottom - 0.04 * breadth]
  const rings = heights.map((y) => [x + 0.2 * side * thick, y, 0.9 * thick] as const)
  furniture(env).rings(rings, env.sc.sub, Math.max(1, 0.3 * thick), remaining(env))
}

/** How print lies on the cloth, at u of its length and v of its breadth. */
const faceOnCloth = (folds: readonly Fold[], { open, side }: Cloth, u: number, v: number): Face => {
  const at = (share: number) => foldAt(folds, open, share)
  const fold = at(u)
  const [before, after] = [at(u - 0.01), at(u + 0.01)]
  const rise = (after.top + after.bottom - before.top - before.bottom) / 2
  const across = 1 / Math.hypot(1, fold.slope)
  const skew = (side * across * rise) / (Math.abs(after.x - before.x) + 0.001)
  return [across, skew, 0, fold.near, fold.x, lerp(fold.top, fold.bottom, v)]
}

/** The lyric on a flag that unfurls from its pole, or is hoisted, and ripples in the wind. */
export const flag = layout({
  name: 'はためく旗',
  tags: ['emotional', 'pop', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 1.6, blur: 1.2, pop: 0.6, slice: 0.3, wipe: 0.6 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    mode: rng.pick(['unfurl', 'unfurl', 'raise']),
    cloth: rng.pick(['accent', 'ink', 'accent']),
    trim: rng.pick(['none', 'bands', 'edge']),
    tail: rng.pick(['rect', 'rect', 'swallow']),
    wind: rng.range(0.7, 1.15),
    side: rng.pick([1, 1, -1]), // it flies to the right or to the left
  }),

  buildUp(env) {
    const { length, block, middle } = flagOf(env, env.cut.params)
    return standsAt(env, printedAt(middle + widthOf(block) / 2 / length))
  },

  render(env) {
    const { W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, mode, cloth, wind, side } = cut.params
    const { length, breadth, block, middle } = flagOf(env, cut.params)
    const pole = W / 2 - side * (length / 2 + 0.03 * W)
    const top = H / 2 - breadth / 2 - 0.03 * H

    const hoisted = mode === 'raise'
    const left = remaining(env)
    const leaving = E.inCubic(pOut)
    const unfurled = hoisted ? 1 : E.outCubic((lt - 0.05) / 0.75)
    const open = Math.max(0.001, unfurled * (hoisted ? 1 : 1 - leaving))
    const y = hoisted ? top + (0.55 * (1 - E.outCubic(lt / 0.8)) + 0.6 * leaving) * H : top
    const swell = 0.1 * breadth * wind * (0.5 + 0.7 * fx.motion) * (1 + 1.2 * (1 - unfurled))
    const flying = { x: pole, y, side, length, breadth, open, wind, swell }
    const folds = foldsOf(flying, ltb)

    const standing = E.outCubic(lt / 0.3) * (hoisted ? 1 - E.inCubic(2 * pOut - 1) : left)
    drawPole(env, [pole, top - 0.3 * breadth], standing)
    if (unfurled * left <= 0.001 || y > 1.2 * H) return null

    const plate = plateCol(cloth === 'ink' ? [sc.ink, sc.accent] : [sc.accent, sc.ink], sc)
    const textColour = textOnPlate(plate, sc)
    drawCloth(env, folds, plate, cut.params)
    drawEyelets(env, folds[0], flying)

    const boxes = layoutText(block).map(({ ch, x: gx, y: gy }) => {
      const u = middle + (side * gx) / length
      if (ch === ' ' || u > open) return null
      const face = faceOnCloth(folds, flying, u, 0.5 + gy / breadth)
      const glyph = { text: ch, font, size: block.size, x: 0, y: 0, color: textColour, plate }
      return lyricOn(env, face, { ...glyph, ...carriedFrom(env, printedAt(u)) })
    })
    const end = folds[FOLDS]
    const [near, far] = [Math.min(pole, end.x), Math.max(pole, end.x)]
    return boxes.reduce(unionBB, null) ?? box(near, folds[0].top, far, folds[0].bottom)
  },
})

const STRANDS = 64
const HALF = 0.72 // of a ribbon's breadth, × the size of its glyphs

/**
 * How a ribbon lies at a fraction of its length: 1 shows its front, 0 is edge-on, -1 shows its back, as both
 * ends do.
 */
const twistAt = (f: number): number => {
  const away = Math.abs(f - 0.5)
  return away < 0.33 ? 1 : Math.cos((Math.PI * (away - 0.33)) / 0.17)
}

/** A place on the ribbon, with the two edges there. */
interface Strand {
  x: number
  y: number
  angle: number
  twist: number
  /** -1 at the ribbon's first end and 1 at its last, else 0. */
  end: number
  a: Point
  b: Point
}

const bandPts = (strands: readonly Strand[]): Point[] => [
  ...strands.map(({ a }) => a),
  ...strands.map(({ b }) => b).reverse(),
]

/** The stretches that show one side each; they meet in a strand. */
const stretchesOf = (strands: readonly Strand[]): Strand[][] => {
  const showsBack = ({ twist }: Strand) => twist < 0
  const sides = [strands.slice(0, 1)]
  for (let i = 1; i < strands.length; i++) {
    const [last, next] = [strands[i - 1], strands[i]]
    if (showsBack(last) === showsBack(next)) sides[sides.length - 1].push(next)
    else sides.push([last, next])
  }
  return sides.filter(({ length }) => length > 1)
}

/** Draws what is there of a ribbon for glyphs of a size: front and back, dark at the twists, tails. */
const drawRibbon = (env: DrawEnv, strands: readonly Strand[], colour: string, size: number) => {
  const { ctx, sc } = env
  const brush = furniture(env)
  const back = shade(sc, colour, -0.42)
  placed(ctx, 0.1 * size, 0.14 * size, 0, 1, () => brush.polys([bandPts(strands)], darkOf(sc), 0.22))
  for (const side of stretchesOf(strands)) {
    const front = side[Math.floor(side.length / 2)].twist >= 0
    brush.polys([bandPts(side)], front ? colour : back, 1, { ghosts: front && gIn(env) })
    const edge = side.filter(({ twist }) => twist > 0.6).map(({ a }) => a)
    if (front) brush.stroke(edge, shade(sc, colour, 0.3), Math.max(1, 0.02 * size), 0.8)
  }
  for (let i = 1; i < strands.length; i++) {
    const seen = Math.abs(strands[i - 1].twist + strands[i].twist) / 2
    if (seen <= 0.97) brush.polys([bandPts(strands.slice(i - 1, i + 1))], darkOf(sc), 0.4 * (1 - seen))
  }
  const tails = strands
    .filter(({ end }) => end)
    .map(({ x, y, angle, end, a, b }): Point[] => {
      const [dx, dy] = pointAt(0, 0, angle / DEG, 1.3 * end * HALF * size)
      return [a, [a[0] + dx, a[1] + dy], [x + 0.45 * dx, y + 0.45 * dy], [b[0] + dx, b[1] + dy], b]
    })
  brush.polys(tails, shade(sc, back, -0.12))
}

/** The lyric's rows, a ribbon each; the size of their glyphs, and the ribbons' width from end to end. */
const ribbonsOf = (env: DrawEnv, font: FontKey) => {
  const { W, H, cut } = env
  const texts = isPort(env) ? rowsOf(cut.text, 6, 3) : rowsOf(cut.text, 10, 2)
  const rows = texts.map((text) => sideBySide(text, font, 1.05))
  const span = 0.82 * W
  const longest = Math.max(1, ...rows.map(({ length }) => length))
  const size = Math.min(0.16 * shortSide(env), (0.58 * span) / longest, (0.62 * H) / 2.3 / rows.length)
  return { rows, span, size, longest: longest * size }
}

const LAG = 2.1 // from one ribbon's wave to the next one's, radians
const OPENS = 0.75 // seconds

const opensFrom = (row: number): number => 0.12 * row

/** How late the place at f of a ribbon's length opens: 0 first, 1 last. */
const lateness = (reveal: string, f: number): number => (reveal === 'left' ? f : 2 * Math.abs(f - 0.5))

const entersAt = (row: number, late: number): number => opensFrom(row) + 0.6 * late

type Ribbons = ReturnType<typeof ribbonsOf>

/** How far ribbon r hangs below its middle, `across` from the frame's, at a time. */
type Sag = (r: number, across: number, t: number) => number

/** The ribbons wave, each behind the one above, and lean in turn to either side. */
const sagOf = (
  { H, fx }: DrawEnv,
  { rows, span }: Ribbons,
  { amp, freq, ph, tilt }: { amp: number; freq: number; ph: number; tilt: number },
): Sag => {
  const waves = amp * H * (rows.length > 1 ? 0.55 : 1)
  const slant = Math.tan(tilt * DEG)
  return (r, across, t) => {
    const phase = ph + LAG * r + 0.54 * fx.motion * t
    const wave = Math.sin(TAU * freq * (0.5 + across / span) + phase)
    return waves * (1 + 0.12 * Math.sin(1.1 * t + r)) * wave + across * (r % 2 ? -slant : slant)
  }
}

/** From one ribbon to the next: further where its waves would carry it over the letters of the one above. */
const pitchOf = (env: DrawEnv, { rows, size }: Ribbons, sag: Sag): number => {
  const moments = [0, 0.25, 0.5, 0.75, 1].map((f) => f * endOf(env))
  const closing = rows
    .slice(0, -1)
    .flatMap(({ things }, r) =>
      things.flatMap(({ at }) => moments.map((t) => sag(r, at * size, t) - sag(r + 1, at * size, t))),
    )
  return Math.max(2.35 * size, (HALF + 0.5) * size + Math.max(0, ...closing))
}

/** The places along a ribbon's path that have opened. */
const strandsOf = (path: ReturnType<typeof travel>, size: number, isOpen: (f: number) => boolean): Strand[] =>
  Array.from({ length: STRANDS + 1 }, (_, i) => i / STRANDS)
    .filter(isOpen)
    .map((f): Strand => {
      const { x, y, angle } = path.at(f * path.length)
      const twist = twistAt(f)
      const [a, b] = [90, -90].map((turn) => pointAt(x, y, angle / DEG + turn, HALF * size * twist))
      return { x, y, angle, twist, end: Math.trunc(2 * f - 1), a, b }
    })

/** The lyric runs along the flat middle of waving ribbons, whose ends twist over into notched tails. */
export const ribbon = layout({
  name: 'リボン',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 16,
  portrait: 0.7,
  treat: 'safe',
  enterBias: { cut: 1.8, blur: 1.2, pop: 0.8, slice: 0.3, stretch: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    amp: rng.range(0.05, 0.1), // height of the waves, × H
    freq: rng.range(0.55, 0.9), // waves on a ribbon
    ph: rng.range(0, 6), // where they begin, radians
    col: rng.pick(['accent', 'accent', 'ink']),
    reveal: rng.pick(['center', 'left']), // where it opens from
    tilt: rng.range(-6, 6), // degrees; every other ribbon leans the other way
  }),

  buildUp(env) {
    const { font, reveal } = env.cut.params
    const { rows, span, longest } = ribbonsOf(env, font)
    const last = rows.length - 1
    const enters = entersAt(last, lateness(reveal, 0.5 + longest / 2 / span))
    return Math.max(opensFrom(last) + settled(OPENS), standsAt(env, enters))
  },

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut } = env
    const { font, col, reveal } = cut.params
    const ribbons = ribbonsOf(env, font)
    const { rows, span, size } = ribbons
    const plate = plateCol(col === 'ink' ? [sc.ink, sc.accent] : [sc.accent, sc.ink], sc)
    const textColour = textOnPlate(plate, sc)

    const sag = sagOf(env, ribbons, cut.params)
    const pitch = pitchOf(env, ribbons, sag)

    const boxes = rows.flatMap(({ things }, r) => {
      const middle = H / 2 + (r - (rows.length - 1) / 2) * pitch
      const path = travel(
        Array.from({ length: 91 }, (_, i): Point => {
          const across = span * (i / 90 - 0.5)
          return [W / 2 + across, middle + sag(r, across, ltb)]
        }),
      )
      const open = E.inOutCubic((lt - opensFrom(r)) / OPENS) * (1 - E.inCubic(pOut))
      const isOpen = (f: number) => open > 0 && lateness(reveal, f) <= open
      drawRibbon(env, strandsOf(path, size, isOpen), plate, size)

      return things.map(({ ch, at }) => {
        const f = 0.5 + (at * size) / path.length
        if (!isOpen(f)) return null
        const { x, y, angle } = path.at(f * path.length)
        const glyph = {
          text: ch,
          font,
          size,
          x,
          y,
          rot: angle / DEG,
          sy: twistAt(f),
          color: textColour,
          plate,
        }
        return mainDraw(env, { ...glyph, ...carriedFrom(env, entersAt(r, lateness(reveal, f))) })
      })
    })
    return boxes.reduce(unionBB, null)
  },
})
