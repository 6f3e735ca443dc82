/** The lyric printed on cloth that moves: a flag in the wind, a waving ribbon. */
import type { DrawEnv, Point } from '../../contract'
import { clamp, contrast, DEG, E, lerp, mix, rgba, TAU } from '../../core'
import {
  box,
  clippedTo,
  darkOf,
  firstOK,
  fitted,
  furniture,
  gIn,
  isPort,
  lightOf,
  linear,
  onPlate,
  placed,
  plateCol,
  pointAt,
  remaining,
  type Stop,
  shortSide,
  soon,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, layoutText, unionBB } from '../../text'
import { clockwise, type Face, lyricOn, rowsOf, shade, sideBySide, travel } from './kit'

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

  render(env) {
    const { ctx, W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, mode, cloth, trim, tail, wind, side } = cut.params
    const port = isPort(env)
    const n = glyphCount(cut.text)
    const text = rowsOf(cut.text, port || n <= 5 ? 5 : Math.max(4, Math.ceil(n / 2))).join('\n')
    const length = (port ? 0.78 : 0.62) * W
    const breadth = Math.min((port ? 0.34 : 0.52) * H, 0.64 * length)
    const pole = W / 2 - side * (length / 2 + 0.03 * W)
    const top = H / 2 - breadth / 2 - 0.03 * H

    const hoisted = mode === 'raise'
    const left = remaining(env)
    const leaving = E.inCubic(pOut)
    const unfurled = hoisted ? 1 : E.outCubic((lt - 0.05) / soon(env, 0.75))
    const open = Math.max(0.001, unfurled * (hoisted ? 1 : 1 - leaving))
    const y = hoisted ? top + (0.55 * (1 - E.outCubic(lt / soon(env, 0.8))) + 0.6 * leaving) * H : top
    const swell = 0.1 * breadth * wind * (0.5 + 0.7 * fx.motion) * (1 + 1.2 * (1 - unfurled))
    const folds = foldsOf({ x: pole, y, side, length, breadth, open, wind, swell }, ltb)
    const at = (u: number): Fold => {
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

    const thick = Math.max(3, 0.011 * shortSide(env))
    const brush = furniture(env)
    const standing = E.outCubic(lt / 0.3) * (hoisted ? 1 - E.inCubic(2 * pOut - 1) : left)
    const head = top - 0.3 * breadth
    brush.rects([[pole - thick / 2, head, thick, 1.2 * H]], sc.sub, standing)
    brush.dots([[pole, head, 1.5 * thick]], sc.accent, standing)
    if (unfurled * left <= 0.001 || y > 1.2 * H) return null

    const colour = plateCol(cloth === 'ink' ? [sc.ink, sc.accent] : [sc.accent, sc.ink], sc)
    const color = textOnPlate(colour, sc)
    // Beside the pole it must not look like a gap.
    const shows = (c: string) => contrast(c, colour) > 1.5 && contrast(c, sc.bg) > 1.5
    const second = firstOK([sc.accent, color, sc.fg, sc.accent2], shows, shade(sc, colour, -0.35))
    const along = (v: number) => folds.map((fold): Point => [fold.x, lerp(fold.top, fold.bottom, v)])
    const notch = at(0.86 * open)
    const notched: Point[] = tail === 'swallow' ? [[notch.x, (notch.top + notch.bottom) / 2]] : []
    const outline = [...along(0), ...notched, ...along(1).reverse()]
    brush.a = left
    brush.polys([outline], colour)
    if (trim !== 'none') {
      const bands = [
        [...along(0.08), ...along(0.15).reverse()],
        [...along(0.85), ...along(0.92).reverse()],
      ]
      const edge = [...along(-0.1).slice(0, 4), ...along(1.1).slice(0, 4).reverse()]
      clippedTo(ctx, outline, () => brush.polys(trim === 'bands' ? bands : [edge], second))
    }
    const end = folds[FOLDS]
    const light = folds.map((fold): Stop => {
      const v = clamp(-0.9 * side * fold.slope, -0.4, 0.2)
      const shine = rgba(v < 0 ? darkOf(sc) : lightOf(sc), 0.8 * Math.abs(v))
      return [clamp((fold.x - pole) / (end.x - pole)), shine]
    })
    env.poly(outline, linear(ctx, [pole, 0], [end.x, 0], light), left, false)

    const ropes = [folds[0].top + 0.04 * breadth, folds[0].bottom - 0.04 * breadth]
    const rings = ropes.map((ropeY) => [pole + 0.2 * side * thick, ropeY, 0.9 * thick] as const)
    brush.rings(rings, sc.sub, Math.max(1, 0.3 * thick))

    const middle = (tail === 'swallow' ? 0.46 : 0.52) + (trim === 'edge' ? 0.03 : 0)
    const [wide, high] = [tail === 'swallow' ? 0.66 : 0.78, trim === 'bands' ? 0.58 : 0.68]
    const set = { text, font, track: 0.04, lead: 1.15, x: 0, y: 0 }
    const block = fitted(set, wide * length, high * breadth, 0.42 * breadth)
    const print = () =>
      layoutText(block).map(({ ch, x: gx, y: gy }) => {
        const u = middle + (side * gx) / length
        if (ch === ' ' || u > open) return null
        const fold = at(u)
        const [before, after] = [at(u - 0.01), at(u + 0.01)]
        const rise = (after.top + after.bottom - before.top - before.bottom) / 2
        const across = 1 / Math.hypot(1, fold.slope)
        const skew = (side * across * rise) / (Math.abs(after.x - before.x) + 0.001)
        const face: Face = [
          across,
          skew,
          0,
          fold.near,
          fold.x,
          lerp(fold.top, fold.bottom, 0.5 + gy / breadth),
        ]
        const glyph = { text: ch, font, size: block.size, x: 0, y: 0, color }
        return lyricOn(env, face, { ...glyph, ...onPlate(env, 0.1 + 0.6 * u) })
      })
    const boxes = open < 1 ? clippedTo(ctx, outline, print) : print()
    const [near, far] = [Math.min(pole, end.x), Math.max(pole, end.x)]
    return boxes.reduce(unionBB, null) ?? box(near, folds[0].top, far, folds[0].bottom)
  },
})

const STRANDS = 96
const SLANT = 0.8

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
  a: Point
  b: Point
}

/**
 * Draws what is there of a ribbon: its notched ends and its back first, then its front as it turns to the
 * viewer.
 */
const drawRibbon = (
  env: DrawEnv,
  strands: readonly Strand[],
  isThere: (i: number) => boolean,
  colour: string,
  tail: number,
) => {
  const { sc } = env
  const brush = furniture(env)
  const band = (from: number, to: number): Point[] => {
    const part = strands.slice(from, to + 1)
    return [...part.map(({ a }) => a), ...part.map(({ b }) => b).reverse()]
  }
  const back = shade(sc, colour, -0.42)
  const last = strands.length - 1
  const tails = [0, last].filter(isThere).map((i): Point[] => {
    const { x, y, angle, a, b } = strands[i]
    const within = strands[i ? i - 1 : 1]
    const [dx, dy] = pointAt(0, 0, angle / DEG, i ? tail : -tail)
    const notch: Point = [x + 0.45 * dx, y + 0.45 * dy]
    return [within.a, a, [a[0] + dx, a[1] + dy], notch, [b[0] + dx, b[1] + dy], b, within.b]
  })
  const pieces = Array.from({ length: last }, (_, i) => i)
    .filter((i) => isThere(i) && isThere(i + 1))
    .map((i) => ({ i, twist: (strands[i].twist + strands[i + 1].twist) / 2 }))
  const shadows = [...tails, ...pieces.map(({ i }) => band(i, i + 1))].map(clockwise)
  placed(env.ctx, 0.15 * tail, 0.2 * tail, 0, 1, () => brush.polys(shadows, darkOf(sc), 0.22))
  brush.polys(tails, back)

  const flat = pieces.filter(({ twist }) => twist === 1).map(({ i }) => i)
  const turned = pieces.filter(({ twist }) => twist < 1).sort((a, b) => a.twist - b.twist)
  for (const { i, twist } of turned) {
    // Each reaches under the next, so that no seam shows.
    const piece = i < last / 2 ? band(i, i + 2) : band(i - 1, i + 1)
    brush.polys([piece], mix(twist < 0 ? back : colour, darkOf(sc), 0.4 * (1 - Math.abs(twist))))
  }
  if (!flat.length) return
  const [from, to] = [flat[0], flat[flat.length - 1] + 1]
  const edge = strands.slice(from, to + 1).map(({ a }) => a)
  brush.polys([band(from, to)], colour, 1, { ghosts: gIn(env) })
  brush.stroke(edge, shade(sc, colour, 0.3), Math.max(1, 0.02 * tail), 0.8)
}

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

  render(env) {
    const { W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, amp, freq, ph, col, reveal, tilt } = cut.params
    const n = glyphCount(cut.text)
    const port = isPort(env)
    const texts = port ? rowsOf(cut.text, 6, n > 12 ? 3 : 2) : rowsOf(cut.text, 10, 2)
    const rows = texts.map((text) => sideBySide(text, font, 1.05))
    const span = 0.82 * W
    const longest = Math.max(1, ...rows.map(({ length }) => length))
    const size = Math.min(0.16 * shortSide(env), (0.58 * span) / longest, (0.62 * H) / 2.3 / rows.length)
    const colour = plateCol(col === 'ink' ? [sc.ink, sc.accent] : [sc.accent, sc.ink], sc)
    const color = textOnPlate(colour, sc)

    // Ribbons below each other must not touch.
    const waves = amp * Math.min(H, 0.6 * W) * (rows.length > 1 ? 0.55 : 1)
    const slant = Math.tan(tilt * DEG)
    const calm = rows.length > 1 ? Math.min(1, (0.8 * size) / (1.8 * waves + span * Math.abs(slant))) : 1

    const boxes = rows.flatMap(({ things }, r) => {
      const high = calm * waves * (1 + 0.12 * Math.sin(1.1 * ltb + r))
      const phase = ph + 2.1 * r + 0.54 * fx.motion * ltb
      const lean = calm * slant * (r % 2 ? -1 : 1)
      const middle = H / 2 + (r - (rows.length - 1) / 2) * 2.35 * size
      const path = travel(
        Array.from({ length: 91 }, (_, i): Point => {
          const x = 0.09 * W + (span * i) / 90
          return [x, middle + high * Math.sin((TAU * freq * i) / 90 + phase) + (x - W / 2) * lean]
        }),
      )
      const open = E.inOutCubic((lt - 0.12 * r) / 0.75) * (1 - E.inCubic(pOut))
      const later = (f: number) => (reveal === 'left' ? f : 2 * Math.abs(f - 0.5)) // 0 opens first, 1 last
      const strands = Array.from({ length: STRANDS + 1 }, (_, i): Strand => {
        const f = i / STRANDS
        const place = path.at(f * path.length)
        const { x, y, angle } = place
        const twist = twistAt(f)
        // It turns over aslant, like a fold: upright, it would look tied off.
        const aslant = Math.sqrt(1 - twist * twist) * (f < 0.5 ? -SLANT : SLANT)
        const [sin, cos] = [0.72 * size * Math.sin(angle), 0.72 * size * Math.cos(angle)]
        const [dx, dy] = [aslant * cos - twist * sin, aslant * sin + twist * cos]
        return { ...place, twist, a: [x + dx, y + dy], b: [x - dx, y - dy] }
      })
      if (open > 0)
        drawRibbon(env, strands, (i) => later(i / STRANDS) <= open, colour, Math.min(0.94 * size, 0.065 * W))

      return things.map(({ ch, at }) => {
        const f = 0.5 + (at * size) / path.length
        if (open <= 0 || later(f) > open) return null
        const { x, y, angle } = path.at(f * path.length)
        const glyph = { text: ch, font, size, x, y, rot: angle / DEG, sy: twistAt(f), color }
        return mainDraw(env, { ...glyph, ...onPlate(env, 0.12 * r + 0.6 * later(f)) })
      })
    })
    return boxes.reduce(unionBB, null)
  },
})
