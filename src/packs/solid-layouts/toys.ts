/** The lyric on toys that are laid out piece by piece: a jigsaw, a row of dominoes. */
import type { BBox, Cut, DrawEnv, Point } from '../../contract'
import { clamp, DEG, E, h, mix, r, rs, saved } from '../../core'
import {
  bezierPts,
  box,
  darkOf,
  fitted,
  furniture,
  gIn,
  isPort,
  lightOf,
  pathPoly,
  placed,
  plateCol,
  plateHold,
  pointAt,
  type Rect,
  ramp,
  rectPts,
  remaining,
  restBox,
  shortSide,
  standsAt,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import {
  beforeLeaving,
  carriedFrom,
  endOf,
  type Face,
  fadingBrush,
  gridCells,
  longestOf,
  lyricOn,
  printed,
  settled,
  shade,
} from './kit'
import { blockOfRows, rowsOf } from './rows'

/**
 * A side of a piece up to its end: straight, or with a knob to the left of the way (1) or to the right (-1).
 */
const sidePts = ([x0, y0]: Point, [x1, y1]: Point, knob: number): Point[] => {
  if (!knob) return [[x0, y0]]
  const [dx, dy] = [x1 - x0, y1 - y0]
  const at = (along: number, out: number): Point => [
    x0 + dx * along + dy * out * knob,
    y0 + dy * along - dx * out * knob,
  ]
  return [
    [x0, y0],
    ...bezierPts(at(0.37, 0), at(0.42, 0.1), at(0.3, 0.26), at(0.5, 0.27), 14),
    ...bezierPts(at(0.5, 0.27), at(0.7, 0.26), at(0.58, 0.1), at(0.63, 0), 14).slice(1),
  ]
}

/** A piece of a jigsaw: its outline where it belongs, the middle of its place, and its number. */
interface Piece {
  outline: Point[]
  home: Point
  p: number
}

/** A plate cut into a jigsaw. At every seam between two pieces `up` says which of them has the knob. */
const jigsawOf = (
  [x0, y0, wide, high]: Rect,
  rows: number,
  columns: number,
  up: (row: number, column: number, way: number) => boolean,
): Piece[] => {
  const [w, tall] = [wide / columns, high / rows]
  const seam = (inside: boolean, out: boolean) => (inside ? (out ? 1 : -1) : 0)
  return Array.from({ length: rows * columns }, (_, p) => {
    const [row, column] = [Math.floor(p / columns), p % columns]
    const [x, y] = [x0 + column * w, y0 + row * tall]
    const corners = rectPts(x, y, w, tall)
    const knobs = [
      seam(row > 0, !up(row - 1, column, 1)),
      seam(column < columns - 1, up(row, column, 2)),
      seam(row < rows - 1, up(row, column, 1)),
      seam(column > 0, !up(row, column - 1, 2)),
    ]
    const outline = corners.flatMap((corner, i) => sidePts(corner, corners[(i + 1) % 4], knobs[i]))
    return { outline, home: [x + w / 2, y + tall / 2], p }
  })
}

/** Where a piece is on its way: `come` leads from afar to its place, `gone` away from there. */
const flightOf = ({ W, H, cut }: DrawEnv, { home, p }: Piece, come: number, gone: number, spread: number) => {
  const { seed } = cut
  const [far, away] = [1 - E.outCubic(come), E.inCubic(gone)]
  const distance = Math.hypot(W, H) * 0.45 * spread * (0.6 + 0.4 * r(seed, p, 5))
  const [dx, dy] = pointAt(0, 0, 360 * r(seed, p, 4), distance)
  return {
    x: home[0] + dx * (far + 0.5 * away) + 1.4 * (home[0] - W / 2) * away,
    y: home[1] + dy * (0.7 * far + 0.4 * away) + 1.4 * (home[1] - H / 2) * away,
    rot: 70 * rs(seed, p, 6) * far + 50 * rs(seed, p, 7) * away,
    lift: 1 + 0.08 * far + 0.06 * away,
    a: 1 - away,
  }
}

const seamWidth = (env: DrawEnv): number => Math.max(1, 0.0018 * shortSide(env))

/** Draws only what lies on these pieces. */
const withinPieces = <R>({ ctx }: DrawEnv, pieces: readonly Piece[], draw: () => R): R =>
  saved(ctx, () => {
    ctx.beginPath()
    for (const { outline } of pieces) pathPoly(ctx, outline)
    ctx.clip()
    return draw()
  })

/** A piece in the air over its shadow, with its share of the `picture`. */
const drawInFlight = (
  env: DrawEnv,
  piece: Piece,
  flight: ReturnType<typeof flightOf>,
  colour: string,
  picture: (a: number) => void,
) => {
  const { ctx, sc } = env
  const brush = furniture(env)
  const { outline, home } = piece
  const { x, y, rot, lift } = flight
  const a = flight.a * remaining(env)
  if (a <= 0.01) return
  const lifted = (depth: number, draw: () => void) =>
    placed(ctx, x + 0.012 * depth * lift, y + 0.018 * depth * lift, rot, lift, () => {
      ctx.translate(-home[0], -home[1])
      draw()
    })
  lifted(shortSide(env), () => brush.polys([outline], darkOf(sc), 0.3 * a))
  lifted(0, () => {
    withinPieces(env, [piece], () => picture(a))
    brush.stroke(outline, mix(colour, darkOf(sc), 0.4), seamWidth(env), a, { close: true })
  })
}

const FLIES = 0.42 // seconds

/** When a piece sets out: the first at `share` 0, the last at 1. That one may be held back. */
const fliesFrom = ({ dur }: Cut, share: number, heldBack: boolean): number => {
  const span = clamp(0.3 * dur, 0.3, 0.8)
  return heldBack && share === 1 ? 0.35 + span : 0.06 + share * span * (heldBack ? 0.85 : 1)
}

/** A plate with the lyric comes together from the pieces of a jigsaw, and flies apart again. */
export const puzzle = layout({
  name: 'パズル',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 3, blur: 0.5, pop: 0.4, slice: 0.2, wipe: 0.2, stretch: 0.2, assemble: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    plate: rng.pick(['accent', 'light', 'ink']),
    rows: rng.pick([2, 2, 3]), // of pieces
    last: rng.chance(0.65), // the last piece is late, and lands with a flash
    spread: rng.range(0.6, 1), // how far away the pieces come from
  }),

  buildUp: ({ cut }) => Math.max(fliesFrom(cut, 1, cut.params.last) + FLIES, cut.inDur),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, plate, rows, last, spread } = cut.params
    const { seed } = cut
    const port = isPort(env)
    const short = shortSide(env)
    const text = blockOfRows(cut.text, port ? 5 : 8)
    const set = { text, font, track: 0.04, lead: 1.12, x: W / 2, y: H / 2 }
    const block = fitted(set, 0.7 * W, (port ? 0.3 : 0.4) * H, 0.22 * short)
    const { size } = block
    const rest = restBox(block)
    const [wide, high] = [Math.min(0.92 * W, rest.w + 1.3 * size), Math.min(0.8 * H, rest.h + 1.1 * size)]
    const [x0, y0] = [(W - wide) / 2, (H - high) / 2]

    const columns = Math.max(2, Math.round((wide / high) * rows))
    const plateRect = [x0, y0, wide, high] as const
    const pieces = jigsawOf(plateRect, rows, columns, (...seam) => h(seed, ...seam) % 2 === 1)
    const n = pieces.length

    const plateColour = {
      light: mix(lightOf(sc), sc.accent, 0.08),
      ink: plateCol([sc.ink, sc.accent], sc),
      accent: plateCol([sc.accent, sc.ink], sc),
    }[plate]!
    const textColour = textOnPlate(plateColour, sc)
    const brush = furniture(env)
    /** All of the picture: a piece shows what its outline leaves of it. */
    const picture = (a: number): BBox | null => {
      brush.rects([plateRect], plateColour, a)
      return mainDraw(env, {
        ...block,
        color: textColour,
        plate: plateColour,
        alpha: a,
        noHold: plateHold(env),
      })
    }

    const turns = pieces.map(({ p }) => p).sort((a, b) => r(seed, a, 3) - r(seed, b, 3))
    const flights = turns.map((p, turn) => {
      const from = fliesFrom(cut, turn / (n - 1), last)
      return {
        piece: pieces[p],
        from,
        come: ramp(lt, from, FLIES),
        gone: clamp(1.5 * pOut - (0.5 * turn) / n),
      }
    })
    const laid = flights.filter(({ come, gone }) => come >= 1 && gone <= 0).map((flight) => flight.piece)
    const shown = laid.length ? withinPieces(env, laid, () => picture(1)) : null
    const outlines = laid.map(({ outline }) => outline)
    brush.strokes(outlines, mix(plateColour, darkOf(sc), 0.45), seamWidth(env), 0.55 * remaining(env), {
      close: true,
    })

    for (const { piece, come, gone } of flights) {
      if (env.pass !== 'main' || come <= 0 || laid.includes(piece)) continue
      drawInFlight(env, piece, flightOf(env, piece, come, gone, spread), plateColour, picture)
    }

    const { piece, from } = flights[n - 1]
    const flash = last && lt > from + FLIES ? 1 - ramp(lt, from + FLIES, 0.35) : 0
    brush.stroke(piece.outline, sc.accent, Math.max(2, 0.006 * short) * flash, flash * remaining(env), {
      close: true,
    })
    return shown ?? box(x0, y0, x0 + wide, y0 + high)
  },
})

const PAIRS: Point[] = [
  [-1, -1],
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, 0],
  [1, 0],
]

/** The spots on half a domino, from none to six, one step apart: in pairs, and an odd one in the middle. */
const spots = (n: number): Point[] => {
  const pairs = PAIRS.slice(0, n - (n % 2))
  return n % 2 ? [...pairs, [0, 0]] : pairs
}

/** A domino's size, the colour of its `plate`, and that of what is printed on it. */
type Domino = { w: number; tall: number; thick: number; plate: string; textColour: string }

/** A domino about the middle of its foot: its shadow, its side and its face, perhaps with so many pips. */
const drawDomino = (
  env: DrawEnv,
  { w, tall, thick, plate, textColour }: Domino,
  pips: number | null,
  a: number,
) => {
  const { sc } = env
  const brush = furniture(env).fainter(a)
  const shadow: Point[] = [
    [-w / 2, 0],
    [w / 2, 0],
    [0.6 * w, 0.04 * w],
    [-0.4 * w, 0.04 * w],
  ]
  const side: Point[] = [
    [w / 2, 0.4 * thick - tall],
    [w / 2 + thick, 0.7 * thick - tall],
    [w / 2 + thick, 0.3 * thick],
    [w / 2, 0],
  ]
  brush.polys([shadow], darkOf(sc), 0.25)
  brush.polys([side], shade(sc, plate, -0.35))
  brush.rects([[-w / 2, -tall, w, tall, 0.1 * w]], plate, 1, { ghosts: gIn(env) })
  if (pips === null) return
  const divider = [-0.36 * w, -0.47 * tall, 0.36 * w, -0.47 * tall] as const
  brush.segs([divider], mix(plate, textColour, 0.45), Math.max(1, 0.03 * w))
  const dots = spots(pips).map(([sx, sy]) => {
    return [0.22 * w * sx, 0.22 * w * sy - 0.235 * tall, 0.07 * w] as const
  })
  brush.dots(dots, mix(plate, textColour, 0.7))
}

const RISES = 0.26 // seconds

const risesFrom = ({ dur, text }: Cut, i: number): number =>
  0.1 + i * clamp((0.3 * dur) / glyphCount(text), 0.04, 0.09)

/** How long before the cut's end the first tile topples. */
const toppleTime = ({ dur, outDur }: Cut): number =>
  Math.max(0.3, Math.min(0.35 * dur, (outDur || 0.3) + 0.25))

/** Dominoes rise in a wave from the left, a glyph on each, and topple to the right in the end. */
export const dominoes = layout({
  name: 'ドミノ',
  tags: ['pop', 'graphic'],
  w: 0.7,
  fits: (n) => n >= 2 && n <= 14,
  portrait: 0.7,
  treat: 'safe',
  enterBias: { cut: 3, blur: 0.5, pop: 0.6, slice: 0.2, wipe: 0.2, stretch: 0.2, drop: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    face: rng.pick(['light', 'light', 'ink']),
    pips: rng.chance(0.8),
  }),

  buildUp(env) {
    const { cut } = env
    const stands = standsAt(env, risesFrom(cut, glyphCount(cut.text) - 1), settled(RISES))
    return beforeLeaving(env, stands, toppleTime(cut))
  },

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, face, pips } = cut.params
    const { seed } = cut
    const port = isPort(env)
    const n = glyphCount(cut.text)
    if (!n) return null
    const rows = rowsOf(cut.text, port ? 5 : n <= 7 ? 7 : Math.ceil(n / 2))
    const per = longestOf(rows)
    const aspect = pips ? 1.9 : 1.45
    const w = Math.min(
      (0.84 * W) / (1.5 * per - 0.5),
      (0.72 * H) / (rows.length * (aspect + 0.35) - 0.35),
      0.2 * shortSide(env),
    )
    const tall = w * aspect
    const [gap, thick] = [0.5 * w, 0.12 * w]

    const plate = face === 'ink' ? plateCol([sc.ink, sc.fg], sc) : mix(lightOf(sc), sc.accent, 0.06)
    const textColour = textOnPlate(plate, sc)
    const domino = { w, tall, thick, plate, textColour }
    const floorOf = (row: number) => H / 2 + (row - (rows.length - 1) / 2) * (tall + 0.35 * w) + tall / 2
    const floors = rows.map((text, row) => {
      const half = ([...text].length * (w + gap)) / 2 + 0.4 * w
      return [W / 2 - half, floorOf(row), W / 2 + half, floorOf(row)] as const
    })
    fadingBrush(env).segs(floors, sc.sub, Math.max(1, 0.0018 * shortSide(env)), 0.5 * E.outExpo(lt / 0.3))

    const topple = endOf(env) - toppleTime(cut)
    /** A tile leans on the one beside it, or lies where there is none. */
    const lean = Math.asin(clamp((gap - 0.2 * thick) / tall, 0, 0.95)) / DEG
    const cells = gridCells(rows)
    const boxes = cells.map(({ ch, i, j, row, across }) => {
      const isTile = (at: number) => cells.some((cell) => cell.row === row && cell.j === at)
      const from = risesFrom(cut, i)
      const up = ramp(lt, from, RISES)
      const down = (lt - topple - 0.05 * j) / 0.3
      const falls = down > 0 && !cut.frozen
      const fallen = falls
        ? (isTile(j + 1) ? lean : 88) * E.inQuad(down)
        : -(isTile(j - 1) ? lean : 88) * (1 - E.outBack(up, 1.6))
      const a = ramp(lt, from - 0.08, 0.1) * (1 - E.inCubic((pOut - 0.7) / 0.3))
      if (a <= 0) return null

      // It turns about the corner that it stands on.
      const corner = falls ? w / 2 : -w / 2
      const [sin, cos] = [Math.sin(fallen * DEG), Math.cos(fallen * DEG)]
      const x = W / 2 + across * (w + gap) + corner * (1 - cos)
      const tile: Face = [cos, sin, -sin, cos, x, floorOf(row) - corner * sin]
      printed(env, tile, () => drawDomino(env, domino, pips ? h(seed, i, 11) % 7 : null, a))
      const glyph = {
        text: ch,
        font,
        size: 0.7 * w,
        x: 0,
        y: (pips ? -0.735 : -0.5) * tall,
        color: textColour,
        plate,
        alpha: a,
      }
      return lyricOn(env, tile, { ...glyph, ...carriedFrom(env, from) })
    })
    return boxes.reduce(unionBB, null)
  },
})
