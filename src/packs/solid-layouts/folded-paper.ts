/** The lyric written inside folded paper. */
import type { BBox, DrawEnv, Point, TextItem } from '../../contract'
import { contrast, DEG, E, lerp, mix } from '../../core'
import {
  type Brush,
  boxAbout,
  darkOf,
  firstOK,
  fitted,
  flat,
  gIn,
  isPort,
  lightOf,
  placed,
  pointAt,
  rectPts,
  restBox,
  shortSide,
  standsAt,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount } from '../../text'
import { carriedFrom, fadingBrush, settled, shade } from './kit'
import { blockOfRows } from './rows'

/** A flap of the paper: cos is 1 while it is shut and shows its back, and below 0 once it lies open. */
interface Flap {
  cos: number
  sin: number
}

const showsBack = ({ cos }: Flap): boolean => cos >= 0

const OPENS = 0.36 // seconds

const opensFrom = (turn: number): number => 0.1 + 0.13 * turn

/**
 * The flaps open one after another, and shut in the same order as the cut leaves. They never lie quite flat.
 */
const flapAt = ({ lt, pOut }: DrawEnv, turn: number): Flap => {
  const open = E.inOutCubic((lt - opensFrom(turn)) / OPENS)
  const kept = 1 - E.inOutCubic((1.3 * pOut - 0.096 * turn) / 0.6)
  const angle = 166 * Math.min(open, kept) * DEG
  return { cos: Math.cos(angle), sin: Math.sin(angle) }
}

interface Paper {
  brush: Brush
  /** The colours of its inside, of its back and of its creases. */
  fill: string
  back: string
  crease: string
  /** How much of its size is left: it shrinks away in the end. */
  left: number
}

/** Lays the sheet on the ground. */
const laySheet = (env: DrawEnv, { brush, fill }: Paper, corners: readonly Point[]) => {
  const short = shortSide(env)
  const shadow = () => brush.polys([corners], darkOf(env.sc), 0.3)
  placed(env.ctx, 0.012 * short, 0.018 * short, 0, 1, shadow)
  brush.polys([corners], fill, 1, { ghosts: gIn(env) })
}

/** How dark a flap's back and its inside are when it stands upright. */
type Upright = readonly [back: number, inside: number]

/**
 * A flap's colour: its back, in the shade as it rises, then its inside, by `lies` lighter or darker than the
 * sheet.
 */
const toneOf = (
  { sc }: DrawEnv,
  { fill, back }: Paper,
  { cos }: Flap,
  dark: Upright,
  lies: number,
): string =>
  cos > 0 ? shade(sc, back, -dark[0] * (1 - cos)) : shade(sc, fill, lies * -cos - dark[1] * (1 + cos))

/** Flaps that lie open are under the lyric, shut ones over it. */
const amongFlaps = (draw: (shut: boolean) => void, lyric: () => BBox | null): BBox | null => {
  draw(false)
  const shown = lyric()
  draw(true)
  return shown
}

/** How many flaps a sheet has, and how many seconds into the cut its lyric enters. */
const GATE = { flaps: 2, written: 0.15 }
const DIAMOND = { flaps: 4, written: 0.12 }

const isGate = (env: DrawEnv, mode: string): boolean => mode === 'gate' && !isPort(env)

type Unset = Omit<TextItem, 'size' | 'text'>

/** A wide sheet with a door on either side. */
const drawGate = (env: DrawEnv, paper: Paper, set: Unset): BBox | null => {
  const { W, H, cut, sc } = env
  const { brush, crease, left } = paper
  const { x: cx, y: cy } = set
  const text = blockOfRows(cut.text, 9)
  const block = fitted({ ...set, text, track: 0.04, lead: 1.12 }, 0.66 * W, 0.4 * H, 0.2 * shortSide(env))
  const rest = restBox(block)
  const wide = Math.min(0.86 * W, rest.w + 1.6 * block.size) * left
  const high = Math.min(0.72 * H, rest.h + 1.4 * block.size) * left
  if (wide < 2) return null
  const [top, bottom] = [cy - high / 2, cy + high / 2]
  laySheet(env, paper, rectPts(cx - wide / 2, top, wide, high))
  const doors = [-1, 1].map((side, turn) => ({ side, x: cx + (side * wide) / 4, flap: flapAt(env, turn) }))
  const hinges = doors.map(({ x }) => [x, top, x, bottom] as const)
  brush.segs(hinges, crease, 1, 0.8)

  const drawDoors = (shut: boolean) => {
    for (const { side, x, flap } of doors) {
      if (showsBack(flap) !== shut) continue
      const edge = x - (side * wide * flap.cos) / 4
      const near = 0.05 * high * flap.sin // its free edge comes towards the viewer
      const free: Point[] = [
        [edge, top - near],
        [edge, bottom + near],
      ]
      const hinge: Point[] = [
        [x, bottom],
        [x, top],
      ]
      brush.polys([[...free, ...hinge]], toneOf(env, paper, flap, [0.25, 0.35], side > 0 ? -0.09 : 0.03))
      if (shut) brush.stroke(free, shade(sc, paper.back, 0.25), 1.5)
      else brush.stroke(hinge, crease, 1)
    }
  }
  const lyric = { ...block, size: block.size * left, ...carriedFrom(env, GATE.written) }
  return amongFlaps(drawDoors, () => mainDraw(env, lyric)) ?? boxAbout(cx, cy, wide, high)
}

/**
 * A square on its corner, with all four corners folded to its middle. `first` opens first, clockwise from the
 * top.
 */
const drawDiamond = (env: DrawEnv, paper: Paper, set: Unset, first: number): BBox | null => {
  const { W, H, cut, sc } = env
  const { brush, crease, left } = paper
  const { x: cx, y: cy } = set
  const short = shortSide(env)
  const half = (Math.min(0.84 * W, 0.84 * H, 0.95 * short) * left) / 2
  if (half < 1) return null
  const corners = [-90, 0, 90, 180].map((angle) => pointAt(cx, cy, angle, half))
  const between = corners.map(([x, y], i): Point => {
    const [nextX, nextY] = corners[(i + 1) % 4]
    return [(x + nextX) / 2, (y + nextY) / 2]
  })
  laySheet(env, paper, corners)
  brush.stroke(between, crease, 1, 0.8, { close: true })
  const [top, right, bottom, far] = corners
  const diagonals = [
    [top, bottom],
    [right, far],
  ]
  brush.strokes(diagonals, crease, 1, 0.35)

  const flaps = [0, 1, 2, 3].map((turn) => ({ k: (turn + first) % 4, flap: flapAt(env, turn) }))
  const drawFlaps = (shut: boolean) => {
    for (const { k, flap } of flaps) {
      if (showsBack(flap) !== shut) continue
      const [a, b] = [between[(k + 3) % 4], between[k]]
      const [x, y] = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2]
      const tip: Point = [lerp(x, cx, flap.cos), lerp(y, cy, flap.cos)]
      brush.polys([[a, b, tip]], toneOf(env, paper, flap, [0.3, 0.32], [0.04, -0.1, -0.05, 0.02][k]))
      if (flap.cos <= -0.95) brush.stroke([a, b], crease, 1)
      else brush.stroke([a, tip, b], shut ? shade(sc, paper.back, 0.2) : crease, 1)
    }
  }
  const n = glyphCount(cut.text)
  const rows = n <= 4 ? 1 : n <= 9 ? 2 : 3
  const text = blockOfRows(cut.text, Math.ceil(n / rows))
  const room = 0.84 * 0.94 * half
  const block = fitted({ ...set, text, track: 0.02, lead: 1.08 }, room, room, 0.2 * short)
  const lyric = { ...block, size: block.size * left, ...carriedFrom(env, DIAMOND.written) }
  return amongFlaps(drawFlaps, () => mainDraw(env, lyric)) ?? boxAbout(cx, cy, 2 * half, 2 * half)
}

/**
 * The lyric is written inside a folded sheet, which opens flap by flap: a square on its corner, or a gate.
 */
export const origami = layout({
  name: '折り紙',
  tags: ['calm', 'pop', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',
  enterBias: { cut: 2.5, blur: 0.8, pop: 0.6, slice: 0.2, wipe: 0.3 },

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    mode: !isPort(input) && input.n > 6 && rng.chance(0.6) ? 'gate' : rng.pick(['blintz', 'blintz', 'gate']),
    col: rng.pick(['accent', 'accent', 'ink']), // of the paper's back
    order: rng.int(0, 3), // the corner that opens first
  }),

  buildUp(env) {
    const { flaps, written } = isGate(env, env.cut.params.mode) ? GATE : DIAMOND
    return Math.max(opensFrom(flaps - 1) + settled(OPENS), standsAt(env, written))
  },

  render(env) {
    const { W, H, cut, sc, pOut } = env
    const { font, mode, col, order } = cut.params
    if (!flat(cut.text)) return null
    const [light, dark] = [lightOf(sc), darkOf(sc)]
    const wanted = col === 'ink' ? [sc.accent2, sc.accent, sc.ink] : [sc.accent, sc.accent2, sc.ink]
    const back = firstOK(wanted, (c) => contrast(c, light) >= 1.5 && contrast(c, sc.bg) >= 1.3, dark)
    const fill = mix(light, back, 0.05)
    const brush = fadingBrush(env)
    const left = 1 - E.inCubic((pOut - 0.75) / 0.25)
    const paper = { brush, fill, back, crease: mix(fill, dark, 0.22), left }
    const color = contrast(dark, fill) > 3 ? dark : textOnPlate(fill, sc)
    const set = { font, x: W / 2, y: H / 2, color, plate: fill }
    return isGate(env, mode) ? drawGate(env, paper, set) : drawDiamond(env, paper, set, order)
  },
})
