/** The lyric printed on a solid that turns: on the faces of a cube, round a drum. */
import type { BBox, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, contrast, DEG, E, mix, sum, TAU } from '../../core'
import {
  arrivalOf,
  box,
  boxAbout,
  darkOf,
  ellipsePts,
  fitted,
  flat,
  furniture,
  gIn,
  isPort,
  linear,
  lineNo,
  pathText,
  plateCol,
  presence,
  ramp,
  rectPts,
  remaining,
  type Stop,
  shortSide,
  standsAt,
  styleFont,
  textOnPlate,
} from '../../kit'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import {
  carriedFrom,
  endOf,
  type Face,
  fadingBrush,
  lastMi,
  lyricOn,
  onFace,
  printed,
  settled,
  shade,
  sideBySide,
  sideCopy,
} from './kit'
import { blockOfRows, chunksK, rowsOf } from './rows'

interface CubeFace {
  face: Face
  /** 1 when it looks straight at the viewer, below 0 when it is turned away. */
  seen: number
  /** Where a side looks: to the right and towards the viewer. */
  right: number
  near: number
}

const TOP = 4 // among the faces

/**
 * The four sides of a cube, then its top: its edges are 2h long, its turn and the tilt of the view in
 * radians.
 */
const cubeFaces = (x: number, y: number, h: number, turn: number, tilt: number): CubeFace[] => {
  const [sin, cos] = [Math.sin(tilt), Math.cos(tilt)]
  const sides = [0, 1, 2, 3].map((side): CubeFace => {
    const [right, near] = [Math.sin(turn + (side * TAU) / 4), Math.cos(turn + (side * TAU) / 4)]
    const face = [near, -right * sin, 0, cos, x + h * right, y + h * near * sin] as const
    return { face, seen: near * cos, right, near }
  })
  const [right, near] = [Math.sin(turn), Math.cos(turn)]
  const top = [near, -right * sin, right, near * sin, x, y - h * cos] as const
  return [...sides, { face: top, seen: sin, right: 0, near: 0 }]
}

const squarePts = (half: number): Point[] => rectPts(-half, -half, 2 * half, 2 * half)

/** The chunk on a side: the next one is where the next quarter turn brings it to the front. */
const chunkOn = (side: number, mode: string, dir: number): number => {
  if (dir < 0 && mode === 'turn') return (4 - side) % 4
  return dir < 0 && mode === 'pair' ? (side + 1) % 4 : side
}

/** Fills a face, `half` from its middle to each edge, and outlines it. */
const drawFace = (env: DrawEnv, face: Face, half: number, colour: string) => {
  const outline = onFace(face, squarePts(half))
  const line = Math.max(1.2, 0.0022 * shortSide(env))
  const brush = fadingBrush(env)
  brush.polys([outline], colour, 1, { ghosts: gIn(env) })
  brush.stroke(outline, mix(colour, darkOf(env.sc), 0.35), line, 1, { close: true })
}

// What the faces without lyric bear, about the origin; h is half an edge.

const writeLid = (env: DrawEnv, h: number, color: string) => {
  const print = { align: 'center', track: 0.2, size: 0.2 * h, color, alpha: 0.9 } as const
  fadingBrush(env).label(`No.${lineNo(env.cut)}`, 0, 0, print)
}

const writeSideCopy = (env: DrawEnv, h: number, color: string) => {
  const text = blockOfRows(sideCopy(env.cut), 6)
  const set = { text, font: styleFont(env.st, 'body'), color, track: 0.08, lead: 1.4 }
  const alpha = 0.75 * E.outExpo(ramp(env.lt, 0.3, 0.4))
  fadingBrush(env).label(text, 0, 0, { ...fitted(set, 1.5 * h, 1.2 * h, 0.2 * h), align: 'center', alpha })
}

const writeHollowNumber = (env: DrawEnv, h: number, color: string, font: FontKey) => {
  const hollow = { fill: false, stroke: Math.max(1.5, 0.012 * h), strokeColor: color, alpha: 0.5 }
  fadingBrush(env, { font, size: 1.1 * h, align: 'center', track: 0 }).label(lineNo(env.cut), 0, 0, hollow)
}

const POPS = 0.4 // seconds; by then it has spun to the front, too

/** When chunk i enters, of those that are in view together. */
const chunkComes = (i: number): number => 0.18 + 0.12 * i

/** How long each of so many chunks is in front, on a cube that turns. */
const chunkTime = (env: DrawEnv, count: number): number => endOf(env) / count

/** The cube's turn, in degrees: it spins in, sways, may turn from chunk to chunk, and spins away. */
const yawOf = (
  env: DrawEnv,
  mode: string,
  count: number,
  { dir, sway }: { dir: number; sway: number },
): number => {
  const { fx, lt, ltb, pOut } = env
  const takes = chunkTime(env, count)
  const spinIn = 1 - E.outBack(lt / 0.8, 1.1)
  const rest = { single: -24, pair: -45, turn: -20 }[mode] ?? 0
  const quarters = Array.from({ length: count - 1 }, (_, i) =>
    E.inOutCubic(ramp(lt, (i + 1) * takes - 0.25, 0.5)),
  )
  const turned = mode === 'turn' ? -90 * (spinIn + sum(quarters)) : 100 * spinIn
  const leaving = 70 * E.inCubic(pOut)
  return dir * (rest + turned + leaving) + sway * fx.motion * Math.sin(0.7 * ltb)
}

/** The cube's shadow: its top once more, laid on the ground about x, y. */
const drawCubeShadow = (env: DrawEnv, [a, b, c, d]: Face, [x, y]: Point, half: number) =>
  fadingBrush(env).polys([onFace([a, b, c, d, x, y], squarePts(1.04 * half))], darkOf(env.sc), 0.35)

/** What is printed on the sides, and how; h is half an edge of the full-grown cube. */
interface Printing {
  mode: string
  chunks: string[]
  dir: number
  h: number
  font: FontKey
  color: string
  plate: string
}

/** A side's chunk of the lyric. Beside a lyric that is all on one side, the neighbours bear other copy. */
const printSide = (env: DrawEnv, face: Face, side: number, printing: Printing): BBox | null => {
  const { mode, chunks, dir, h, font, color, plate } = printing
  const i = chunkOn(side, mode, dir)
  const chunk = chunks[i]
  if (chunk) {
    const per = mode === 'single' && !isPort(env) ? 5 : 4
    const set = { text: blockOfRows(chunk, per), font, lead: 1.12, track: 0.02, color, plate, x: 0, y: 0 }
    const from = mode === 'turn' ? i * chunkTime(env, chunks.length) + (i ? 0.05 : 0.12) : chunkComes(i)
    return lyricOn(env, face, { ...fitted(set, 1.64 * h, 1.5 * h, 0.9 * h), ...carriedFrom(env, from) })
  }
  if (mode !== 'single' || side === 2) return null
  const inView = side === (dir > 0 ? 1 : 3) // the other is seen only as the cube spins
  printed(env, face, () => (inView ? writeSideCopy(env, h, color) : writeHollowNumber(env, h, color, font)))
  return null
}

/**
 * A cube pops up and spins in, the lyric on one face, on two, or a chunk on each with a quarter turn in
 * between.
 */
export const cube = layout({
  name: '立方体',
  tags: ['graphic', 'pop'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  emph: 1.2,
  treat: 'safe',
  enterBias: { cut: 1.6, blur: 1.2, pop: 1.1, slice: 0.4, wipe: 0.5, stretch: 0.5 },

  plan: (rng, { text, n, dur }, style) => {
    const pair = n >= 4 && rng.chance(0.45)
    const turn = n >= 6 && dur > 2.6 && rng.chance(0.35)
    const count = turn ? clamp(Math.ceil(n / 5), 2, 4) : pair ? 2 : 1
    return {
      mode: turn ? 'turn' : pair ? 'pair' : 'single',
      chunks: chunksK(text, count),
      font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
      pitch: rng.range(20, 30), // from how high it is seen, degrees
      dir: rng.pick([1, -1]),
      face: rng.pick(['ink', 'accent', 'ink']),
      top: rng.pick(['accent', 'shade']),
      sway: rng.range(3, 7), // degrees
    }
  },

  // A cube that turns shares the whole cut among its chunks: only the first can be late.
  buildUp(env) {
    const { mode, chunks } = env.cut.params
    return Math.max(POPS, standsAt(env, chunkComes(mode === 'pair' ? chunks.length - 1 : 0)))
  },

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, pitch, dir, face: faceColour, top } = cut.params
    const chunks = cut.params.chunks.length ? cut.params.chunks : [flat(cut.text)]
    const mode = chunks.length < 2 ? 'single' : cut.params.mode
    const tilt = pitch * DEG
    const h = Math.min((mode === 'pair' ? 0.27 : 0.3) * W, 0.285 * H, 0.36 * shortSide(env)) // half an edge
    // Seen steeply, its lowest corner would leave a wide frame.
    const lowest = h * (Math.cos(tilt) + Math.SQRT2 * Math.sin(tilt))
    const [cx, cy] = [W / 2, Math.min(H / 2 + 0.55 * h * Math.sin(tilt), H - lowest)]

    const plate = plateCol(faceColour === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.fg, sc.accent], sc)
    const color = textOnPlate(plate, sc)
    const lid = top === 'accent' && contrast(sc.accent, plate) > 1.3 ? sc.accent : shade(sc, plate, 0.22)

    const yaw = yawOf(env, mode, chunks.length, cut.params)
    const popped = E.outBack(lt / POPS, 1.3) * (1 - 0.15 * E.inCubic(pOut))
    const half = h * popped
    if (half < 1 || remaining(env) <= 0) return null
    const faces = cubeFaces(cx, cy, half, yaw * DEG, tilt)

    drawCubeShadow(env, faces[TOP].face, [cx, cy + half * (Math.cos(tilt) + 0.14)], half)

    const printing = { mode, chunks, dir, h, font, color, plate }
    const boxes = faces.map(({ face, seen, right, near }, side): BBox | null => {
      if (seen <= 0.004) return null
      const isTop = side === TOP
      const shaded = isTop ? lid : shade(sc, plate, 0.35 * 0.55 * (near - right * dir))
      drawFace(env, face, half, shaded)
      if (seen < 0.08) return null

      const [a, b, c, d, x, y] = face
      const full: Face = [a * popped, b * popped, c * popped, d * popped, x, y] // print grows with the cube
      if (!isTop) return printSide(env, full, side, printing)
      printed(env, full, () => writeLid(env, h, textOnPlate(lid, sc)))
      return null
    })
    return (
      boxes.reduce(unionBB, null) ?? box(cx - 1.4 * half, cy - 1.6 * half, cx + 1.4 * half, cy + 1.2 * half)
    )
  },
})

const SWINGS_IN = 0.8 // seconds

const drumRows = (env: DrawEnv): string[] => rowsOf(env.cut.text, isPort(env) ? 7 : 9, 2)
const drumMi = (row: number, i: number): number => 4 * row + 0.6 * i

/** A drum about the frame's middle, seen from a little above. */
interface Drum {
  R: number
  /** Its ellipses' height, × their width. */
  tilt: number
  /** The size of the lyric, the height of its rows together, and the size of the rings. */
  size: number
  high: number
  small: number
  /** How far it is turned, in radians. */
  spin: number
}

/** The drum's ellipse whose front lies at y: so many degrees of it, from the right and through the front. */
const rimAt = ({ W }: DrawEnv, { R, tilt }: Drum, y: number, degrees: number, steps: number): Point[] =>
  ellipsePts(W / 2, y - tilt * R, R, tilt * R, 0, 0, degrees, steps)

/** From the middle to the k-th ring above or below. */
const ringOff = ({ high, small }: Drum, k: number): number => high / 2 + (0.9 + 1.6 * k) * small

/** The outline of the glass about so many rings; its sides grow downward. */
const drawGlassDrum = (env: DrawEnv, drum: Drum, rings: number, shown: number) => {
  const { W, H, sc } = env
  const { R, tilt, size, small } = drum
  const reach = ringOff(drum, Math.ceil(rings / 2) - 1) + 0.8 * small + 0.12 * size
  const top = H / 2 - reach - tilt * R
  const sides = [W / 2 - R, W / 2 + R].map((x): Point[] => [
    [x, top],
    [x, top + 2 * reach * shown],
  ])
  const rims = [rimAt(env, drum, H / 2 - reach, 360, 60), rimAt(env, drum, H / 2 + reach, 180, 40)]
  furniture(env).strokes([...rims, ...sides], sc.sub, Math.max(1, 0.0016 * shortSide(env)), 0.45 * shown)
}

/** A band of colour behind the lyric, lit from the front. */
const drawColourBand = (env: DrawEnv, drum: Drum, colour: string, shown: number) => {
  const { ctx, W, H, sc } = env
  const half = drum.high / 2 - 0.02 * drum.size
  const [upper, lower] = [H / 2 - half, H / 2 + half].map((y) => rimAt(env, drum, y, 180, 36))
  const stops: Stop[] = [
    [0, shade(sc, colour, -0.5)],
    [0.35, colour],
    [0.55, shade(sc, colour, 0.12)],
    [1, shade(sc, colour, -0.55)],
  ]
  const light = linear(ctx, [W / 2 - drum.R, 0], [W / 2 + drum.R, 0], stops)
  env.poly([...upper, ...lower.reverse()], light, shown, gIn(env))
}

type Rings = { fs: FontKey; rings: number; dir: number; speed: number; sep: string }

/** Rings of the whole line, its glyphs evenly spaced: those above circle one way, those below the other. */
const drawRings = (env: DrawEnv, drum: Drum, { fs, rings, dir, speed, sep }: Rings) => {
  const { W, H, cut, sc, ltb } = env
  const { R, tilt, small, spin } = drum
  const unit = [...(flat(cut.lineText || cut.text) + sep)]
  const count = Math.min(72, Math.max(unit.length, Math.floor((TAU * R) / (1.05 * small))))
  const ring = Array.from({ length: count }, (_, i) => unit[i % unit.length])
  for (let i = 0; i < rings; i++) {
    const k = Math.floor(i / 2)
    const below = i % 2 ? 1 : -1
    const front = H / 2 + below * ringOff(drum, k)
    const alpha = presence(env, E.outCubic, 0.5, 0.05 + 0.08 * k)
    const from = ltb * speed * below * dir + 0.7 * k + 0.5 * spin
    pathText(env, ring, { font: fs, size: small, color: sc.sub, alpha }, (j) => {
      const angle = from + (TAU * j) / count
      const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
      if (Math.abs(cos) < 0.06) return null
      return {
        x: W / 2 + R * sin,
        y: front - tilt * R * (1 - cos),
        sx: cos, // mirrored behind
        rot: (0.8 * Math.atan(-tilt * sin)) / DEG,
        a: cos > 0 ? 0.45 + 0.55 * cos : 0.12 - 0.1 * cos,
      }
    })
  }
}

/**
 * The lyric runs across the front of a glassy drum, and rings of the whole line circle above it and below.
 */
export const cylinder = layout({
  name: '円筒',
  tags: ['graphic', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 16,
  enterBias: { cut: 1.4, blur: 1.3, slice: 0.3, wipe: 0.4, stretch: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fs: rng.pick(fontsOf(style, ['body', 'display'])), // of the rings
    rings: rng.pick([2, 4, 4, 6]),
    band: rng.chance(0.45), // of colour, behind the lyric
    dir: rng.pick([1, -1]),
    speed: rng.range(0.25, 0.45), // of the rings, radians a second
    tilt: rng.range(0.13, 0.2), // the ellipse's height, × its width
    sep: rng.pick([' ・ ', ' / ', ' — ']), // between the ring's repeats
    glass: rng.chance(0.7),
  }),

  buildUp: (env) => Math.max(settled(SWINGS_IN), arrivalOf(env, lastMi(drumRows(env), drumMi))),

  render(env) {
    const { W, H, cut, sc, fx, lt, ltb, pOut } = env
    const { font, rings, band, dir, tilt, glass } = cut.params
    const R = Math.min((isPort(env) ? 0.38 : 0.3) * W, 0.42 * H)
    const rows = drumRows(env).map((row) => sideBySide(row, font, 1.04))
    const longest = Math.max(1, ...rows.map(({ length }) => length))
    const size = Math.min(0.2 * H, (2.1 * R) / longest, (rows.length > 1 ? 0.15 : 0.19) * shortSide(env))
    const pitch = 1.45 * size
    const spin =
      -1.7 * dir * (1 - E.outCubic(lt / SWINGS_IN)) +
      0.05 * fx.motion * Math.sin(0.8 * ltb) +
      1.9 * dir * E.inCubic(pOut)
    const drum = { R, tilt, size, high: rows.length * pitch, small: Math.max(12, 0.3 * size), spin }

    const shown = presence(env, E.outCubic, 0.6)
    const plate = plateCol([sc.accent, sc.ink], sc)
    if (glass) drawGlassDrum(env, drum, rings, shown)
    if (band) drawColourBand(env, drum, plate, shown)
    drawRings(env, drum, cut.params)

    const apart = rows.length > 1 ? 0.08 * (1 - E.outCubic(lt / 0.9)) : 0 // the rows turn into line
    const textColour = band ? textOnPlate(plate, sc) : sc.fg
    const boxes = rows.flatMap(({ things }, row) => {
      const front = H / 2 + (row - (rows.length - 1) / 2) * pitch
      return things.map(({ ch, i, at }) => {
        const angle = (at * size) / R + spin + (row ? apart : -apart)
        const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
        if (cos < 0.03) return null
        const face = [cos, -tilt * sin, 0, 1, W / 2 + R * sin, front - tilt * R * (1 - cos)] as const
        const glyph = {
          text: ch,
          font,
          size,
          x: 0,
          y: 0,
          color: textColour,
          plate: band ? plate : undefined,
          alpha: 0.35 + 0.65 * cos ** 0.6,
        }
        return lyricOn(env, face, { ...glyph, noHold: true, mi: drumMi(row, i) })
      })
    })
    return boxes.reduce(unionBB, null) ?? boxAbout(W / 2, H / 2, 2 * R, drum.high)
  },
})
