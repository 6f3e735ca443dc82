/** The lyric as the names of stations: along a line on its map, and on the sign of a platform. */
import type { BBox, Cut, DrawEnv, Point, TextItem } from '../../contract'
import { clamp, contrast, E, lerp, padNumber, wordSpaced } from '../../core'
import {
  type Brush,
  boxAbout,
  charUnits,
  flat,
  furniture,
  isPort,
  lineNo,
  miAt,
  nonLatinReading,
  part,
  plateCol,
  plateHold,
  presence,
  ramp,
  remaining,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
  widthOf,
} from '../../kit'
import { partsAtSpacesOnly } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { fitSize, unionBB } from '../../text'
import { firstOf, fittedLines, layFlat, paperOf, piecesOr, uncoveredAt, wordwiseChunks } from './kit'

interface Station {
  x: number
  y: number
  /** How far along the line, 0 to 1. */
  at: number
  /** Where its name stands: -1 above the line, 1 below it. */
  side: number
  /** How wide the name may be. */
  room: number
}

/** A line on the map with k stations: down a tall frame, else across, where it may bend halfway. */
const mapOf = (env: DrawEnv, k: number, bends: boolean): { line: Point[]; stations: Station[] } => {
  const { W, H } = env
  const spread = (from: number, to: number, n: number, i: number) =>
    n > 1 ? lerp(from, to, i / (n - 1)) : (from + to) / 2
  const all = Array.from({ length: k }, (_, i) => i)

  if (isPort(env)) {
    const x = 0.22 * W
    const stations = all.map((i) => {
      const y = spread(0.15, 0.85, k, i)
      return { x, y: y * H, at: (y - 0.07) / 0.86, side: 1, room: 0.66 * W }
    })
    return {
      line: [
        [x, 0.07 * H],
        [x, 0.93 * H],
      ],
      stations,
    }
  }
  if (bends && k > 1) {
    const [high, low] = [0.36 * H, 0.64 * H]
    const line: Point[] = [
      [0.04 * W, high],
      [0.42 * W, high],
      [0.58 * W, low],
      [0.96 * W, low],
    ]
    const length = 0.76 * W + Math.hypot(0.16 * W, low - high)
    const upper = Math.ceil(k / 2)
    const stations = all.map((i) => {
      const up = i < upper
      const n = up ? upper : k - upper
      const x = W * (up ? spread(0.09, 0.38, n, i) : spread(0.63, 0.92, n, i - upper))
      const at = up ? (x - 0.04 * W) / length : 1 - (0.96 * W - x) / length
      return { x, y: up ? high : low, at, side: up ? -1 : 1, room: (n > 1 ? 0.29 * 0.84 : 0.34) * W }
    })
    return { line, stations }
  }
  const y = 0.54 * H
  const gap = 0.76 / Math.max(1, k - 1)
  const stations = all.map((i) => {
    const x = spread(0.12, 0.88, k, i)
    const room = Math.min(0.42, 0.88 * (k > 2 ? 2 : 1) * gap) * W
    return { x: x * W, y, at: (x - 0.04) / 0.92, side: k > 2 && i % 2 ? 1 : -1, room }
  })
  return {
    line: [
      [0.04 * W, y],
      [0.96 * W, y],
    ],
    stations,
  }
}

/** In seconds: how long the line takes to be drawn, and when the name of station i begins. */
const LAID = 0.6
const namedAt = (i: number): number => 0.1 + 0.12 * i

/** What the line and all on it is drawn with. */
interface Route {
  line: Point[]
  stations: Station[]
  colour: string
  width: number
  brush: Brush
}

/** The train, on its way to the station `next`; `on` is how much of that way it has come. */
const drawTrain = (env: DrawEnv, { line, stations, width, brush }: Route, next: number, on: number) => {
  const { sc } = env
  const from = next ? stations[next - 1].at : Math.max(0, stations[0].at - 0.08)
  const [x, y] = part(line, 0, lerp(from, stations[next].at, on)).at(-1) ?? line[0]
  const [w, h] = isPort(env) ? [1.3 * width, 2.6 * width] : [2.6 * width, 1.3 * width]
  const train = [x - w / 2, y - h / 2, w, h, 0.45 * Math.min(w, h)] as const
  brush.rects([train], sc.fg, remaining(env))
  brush.frames([train], sc.bg, Math.max(2, 0.18 * width), remaining(env))
}

/** A ring that grows as the station is `there`; a long one where the train is heading. */
const drawStop = (env: DrawEnv, { width, brush }: Route, { x, y }: Station, there: number, next: boolean) => {
  const { sc } = env
  const radius = (next ? 1.05 : 0.8 * there) * width
  if (next) {
    const [w, h] = isPort(env) ? [2.1 * radius, 3 * radius] : [3 * radius, 2.1 * radius]
    const mark = [x - w / 2, y - h / 2, w, h, radius] as const
    brush.rects([mark], sc.bg)
    brush.frames([mark], sc.fg, Math.max(3, 0.35 * width))
  } else {
    brush.dots([[x, y, radius]], sc.bg)
    brush.rings([[x, y, radius]], sc.fg, Math.max(3, 0.32 * width))
  }
}

/** A station's code in a badge beside the line, its name, and under that how it reads. */
const nameStation = (
  env: DrawEnv,
  { colour, width, brush }: Route,
  { x, y, side }: Station,
  code: string,
  name: Omit<TextItem, 'x' | 'y'>,
): BBox | null => {
  const { W, sc } = env
  const { size } = name
  const port = isPort(env)
  const small = smallSize(env)
  const unit = 0.9 * small // of the badge
  const [badgeW, badgeH] = [2.8 * unit, 1.8 * unit]
  const badgeX = port ? x - 1.4 * width - badgeW / 2 : x
  const badgeY = port ? y : y + side * (1.25 * width + badgeH / 2)
  const badge = [badgeX - badgeW / 2, badgeY - badgeH / 2, badgeW, badgeH, 0.3 * unit] as const
  brush.frames([badge], colour, Math.max(2, 0.12 * unit))
  brush.label(code, badgeX, badgeY, { size: 0.8 * unit, track: 0, color: sc.fg })

  const reading = nonLatinReading(name.text)
  if (port) {
    const nameX = x + 1.8 * width
    const shown = mainDraw(env, { ...name, x: nameX, y: reading ? y - 0.4 * small : y, align: 'left' })
    if (reading)
      brush.label(reading, nameX, y + 0.55 * size, { size: 0.8 * small, track: 0.15, align: 'left' })
    return shown
  }
  const above = side < 0
  const half = widthOf(name) / 2
  const nameX = clamp(x, 0.04 * W + half, 0.96 * W - half)
  const nameY = y + side * (1.25 * width + 2.2 * unit + size / 2 + (above && reading ? 1.2 * small : 0))
  const readingY = nameY + size / 2 + (above ? 0.7 : 0.9) * small
  const shown = mainDraw(env, { ...name, x: nameX, y: nameY })
  if (reading) brush.label(reading, nameX, readingY, { size: 0.75 * small, track: 0.15 })
  return shown
}

/** The line's letter pops up in a ring where the line begins. */
const drawLetter = (env: DrawEnv, { line, stations, colour, width, brush }: Route, letter: string) => {
  const { sc } = env
  const full = 1.7 * width
  const radius = full * presence(env, E.outBack, 0.4, 0.05)
  const [startX, startY] = line[0]
  const [x, y] = isPort(env)
    ? [startX, startY + 0.1 * full]
    : [startX + 0.2 * full, startY - stations[0].side * 2 * full]
  brush.dots([[x, y, radius]], sc.bg)
  brush.rings([[x, y, radius]], colour, Math.max(3, 0.5 * width))
  brush.label(letter, x, y, { font: 'gothic_black', size: 1.1 * radius, track: 0, color: sc.fg })
}

/** The lyric's chunks are the stations of a railway line, along which a train runs as they are sung. */
export const routeMap = layout({
  name: '路線図',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 18,
  enterBias: { wipe: 1.4, pop: 1.3, type: 1.2 },

  plan: (rng, { text, n }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    chunks:
      n <= 3 && !wordSpaced(text) ? charUnits(text) : wordwiseChunks(text, n <= 6 ? 2 : n <= 10 ? 3 : 4),
    shape: rng.pick(['straight', 'bend', 'straight']),
    letter: rng.pick(['Z', 'T', 'M', 'K', 'S']), // the line's
    num0: rng.int(1, 14), // of the first station
  }),

  buildUp: ({ cut }) => Math.max(uncoveredAt(0, LAID), namedAt(cut.params.chunks.length - 1) + cut.inDur),

  render(env) {
    const { H, cut, sc, lt, pace } = env
    const { font, shape, letter, num0 } = cut.params
    const names = piecesOr(cut.params.chunks, cut.text)
    const k = names.length
    if (!k) return null
    const port = isPort(env)
    const short = shortSide(env)
    const { line, stations } = mapOf(env, k, shape === 'bend')
    const colour = plateCol([sc.accent, sc.accent2, sc.fg], sc)
    const width = Math.max(8, 0.024 * short)
    const brush = furniture(env, { align: 'center' })
    const route = { line, stations, colour, width, brush }

    const set = { font, track: 0.02, color: sc.fg }
    const high = port ? Math.min(((0.7 * H) / k) * 0.45, 0.1 * H) : 0.13 * H
    const sizes = names.map((name, i) => fitSize(name, font, stations[i].room, high, set))
    const size = Math.min((port ? 0.15 : 0.13) * short, ...sizes)

    const drawn = presence(env, E.inOutCubic, LAID)
    brush.stroke(part(line, 0, drawn), colour, width)

    const journey = k * ramp(lt / pace, 0.3, Math.max(0.4, 0.7 * cut.dur))
    const next = Math.min(k - 1, Math.floor(journey)) // the station that the train is heading for
    if (drawn > 0.9) drawTrain(env, route, next, E.inOutCubic(journey - next))

    const boxes = stations.map((station, i) => {
      const there = clamp(6 * (1.05 * drawn - station.at))
      if (!there) return null
      drawStop(env, route, station, there, i === next)
      const faded = { ...route, brush: brush.fainter(there * remaining(env)) }
      const name = { ...set, text: names[i], size, mi: miAt(env, namedAt(i)) }
      return nameStation(env, faded, station, `${letter}${padNumber(num0 + i)}`, name)
    })
    drawLetter(env, route, letter)
    return boxes.reduce(unionBB, null)
  },
})

/**
 * The stations before and after this one, if the song's line has more than the cut: the nearest six
 * characters or, where spaces set words apart, the nearest word.
 */
const neighbours = ({ lineText, text }: Cut): { before?: string; after?: string } => {
  const [line, name] = [flat(lineText), flat(text)]
  const at = line.indexOf(name)
  if (at < 0) return {}
  const [before, after] = [line.slice(0, at).trim(), line.slice(at + name.length).trim()]
  return {
    before: partsAtSpacesOnly(before) ? before.split(' ').at(-1) : [...before].slice(-6).join(''),
    after: partsAtSpacesOnly(after) ? after.split(' ')[0] : firstOf(after, 6),
  }
}

/** Seconds until a sign has dropped into place, and until the name on it begins. */
const [DROPS, SIGNED_AT] = [0.45, 0.15]

type Platform = { font: string; letter: string; num: number; band: string; posts: boolean }

/** A sign's board, the top and the height of its band, and the colours of board, band and print. */
type Sign = Record<'x' | 'y' | 'w' | 'h' | 'top' | 'strip', number> &
  Record<'board' | 'bandColour' | 'textColour', string>

/** The band grows across the board, and then gets its middle block and its arrow head. */
const drawBand = (env: DrawEnv, brush: Brush, { x, w, top, strip, bandColour }: Sign) => {
  const { W } = env
  const grown = presence(env, E.inOutCubic, 0.5, 0.15)
  brush.rects([[x, top, w * grown, strip]], bandColour)
  if (grown > 0.5) {
    brush.rects([[W / 2 - 0.14 * w, top - 0.25 * strip, 0.28 * w, 1.5 * strip]], bandColour)
    const arrow: Point[] = [
      [x + 0.97 * w, top - 0.4 * strip],
      [x + w, top + strip / 2],
      [x + 0.97 * w, top + 1.4 * strip],
    ]
    brush.polys([arrow], bandColour, 2 * grown - 1)
  }
}

/** The line's code over the station's number, in a badge of the given side before the name. */
const drawNumber = (
  env: DrawEnv<Platform>,
  print: Brush,
  { x, w, board, bandColour, textColour }: Sign,
  nameY: number,
  side: number,
) => {
  const { cut, sc } = env
  const { letter, num } = cut.params
  const [badgeX, badgeY] = [x + 0.06 * w, nameY - side / 2]
  const badge = [badgeX, badgeY, side, 1.1 * side, 0.12 * side] as const
  const centred = { track: 0, align: 'center' } as const
  print.rects([badge], board)
  print.rects([[badgeX, badgeY, side, 0.34 * side]], bandColour)
  print.frames([badge], bandColour, Math.max(2, 0.08 * side))
  const code = { ...centred, size: 0.24 * side, color: textOnPlate(bandColour, sc) }
  print.label(letter, badgeX + side / 2, badgeY + 0.17 * side, code)
  const number = { ...centred, font: 'gothic_black', size: 0.5 * side, color: textColour }
  print.label(padNumber(num), badgeX + side / 2, badgeY + 0.72 * side, number)
}

/** The stations before and after stand under the band: by their names, else by their codes. */
const drawNeighbours = (
  env: DrawEnv<Platform>,
  print: Brush,
  { x, y, w, h, top, strip, textColour }: Sign,
) => {
  const { cut } = env
  const { font, letter, num } = cut.params
  const small = smallSize(env)
  const { before, after } = neighbours(cut)
  const footY = (top + strip + y + h) / 2
  const near = { size: 1.25 * small, track: 0, color: textColour } as const
  const names = { ...near, font }
  const codes = { ...near, alpha: 0.7 }
  if (before) print.label(before, x + 0.04 * w, footY, names)
  else print.label(`← ${letter}${padNumber(num - 1)}`, x + 0.04 * w, footY, codes)
  if (after) print.label(after, x + 0.96 * w, footY, { ...names, align: 'right' })
  else print.label(`${letter}${padNumber(num + 1)} →`, x + 0.96 * w, footY, { ...codes, align: 'right' })
}

/** The sign of a station that bears the lyric's name, between those before and after it. */
export const stationSign = layout<Platform>({
  name: '駅名標',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 12,
  portrait: 0.6,
  treat: 'safe',
  enterBias: { cut: 1.4, wipe: 1.3, slice: 1.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    letter: rng.pick(['TS', 'LY', 'KT', 'SN']), // the line's code
    num: rng.int(1, 36),
    band: rng.pick(['accent', 'accent2', 'ink']),
    posts: rng.chance(0.7),
  }),

  buildUp: ({ cut }) => Math.max(DROPS, SIGNED_AT + cut.inDur),

  render(env) {
    const { W, H, cut, sc, st, lt, pOut } = env
    const { font, band, posts } = cut.params
    const port = isPort(env)
    const small = smallSize(env)
    const arrived = E.outCubic(ramp(lt, 0, DROPS))
    const gone = E.inCubic(pOut)
    const there = clamp(2 * arrived) * (1 - gone)
    if (there <= 0.01) return null

    const { accent, accent2, ink, fg, bg } = sc
    const { fill } = paperOf(sc)
    const board = contrast(fill, bg) >= 1.4 ? fill : plateCol([ink, fg], sc)
    const textColour = textOnPlate(board, sc)
    const bands: Record<string, string[]> = {
      accent: [accent, accent2],
      accent2: [accent2, accent],
      ink: [ink, accent],
    }
    const bandColour = plateCol(bands[band], sc, board, 1.4)

    const w = port ? 0.92 * W : Math.min(0.86 * W, 2.2 * H)
    const h = (port ? 0.62 : 0.36) * w
    const x = (W - w) / 2
    const y = (H - h) / 2 - (port ? 0.04 : 0.03) * H - 0.2 * H * (1 - arrived) + 0.05 * H * gone
    const brush = furniture(env).fainter(there)
    if (posts) {
      const foot = H + 10 - y - h
      brush.rects(
        [0.12, 0.88].map((at) => [x + (at - 0.018 / 2) * w, y + h, 0.018 * w, foot] as const),
        sc.sub,
      )
    }
    layFlat(env, brush, [x, y, w, h, 0.04 * h], board)

    const strip = (port ? 0.075 : 0.1) * h
    const top = y + (port ? 0.66 : 0.64) * h
    const sign = { x, y, w, h, top, strip, board, bandColour, textColour }
    drawBand(env, brush, sign)

    const side = (port ? 0.16 : 0.2) * h // of the badge
    const nameY = y + 0.3 * h
    const set = { text: cut.text, font, track: 0.12, lead: 1.05, color: textColour, plate: board }
    const room = 0.88 * w - 2.8 * side
    const lyric = fittedLines(set, room, (port ? 0.42 : 0.4) * h, port ? 2 : 1, 0.36 * h)
    const shown = mainDraw(env, {
      ...lyric,
      x: W / 2,
      y: nameY,
      mi: miAt(env, SIGNED_AT),
      noHold: plateHold(env),
    })

    const print = furniture(env).fainter(presence(env, E.outCubic, 0.4, 0.25))
    const reading = nonLatinReading(cut.text)
    const subtitle = reading ? reading[0] + reading.slice(1).toLowerCase() : `No.${lineNo(cut)}`
    const body = {
      font: styleFont(st, 'body'),
      size: (port ? 1.1 : 1.2) * small,
      color: textColour,
      align: 'center',
    } as const
    print.label(subtitle, W / 2, top - 0.25 * strip - 1.3 * small, body)
    drawNumber(env, print, sign, nameY, side)
    drawNeighbours(env, print, sign)
    return shown && boxAbout(W / 2, y + h / 2, w, h)
  },
})
