/**
 * Every glyph travels by itself, along a track or from one setting to another, until it stands in its line.
 */

import type { DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, DEG, E, lerp, smooth, TAU, wordSpaced } from '../../core'
import { metrics } from '../../fonts'
import {
  arcPts,
  arrivalOf,
  bell,
  evenLines,
  fitted,
  flat,
  furniture,
  isBlank,
  isPort,
  type LineStyle,
  middleBox,
  pointAt,
  presence,
  ramp,
  remaining,
  type Segment,
  shortSide,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, layoutText, splitLines, unionBB } from '../../text'
import { AS_GOOD_AS_THERE, stressColour } from './kit'

/** A glyph's place in a row of them, from the row's start to its middle, and where the row ends: in em. */
const rowOf = (glyphs: { ch: string; gap?: number }[], font: FontKey, spread: number) => {
  let end = 0
  const places = glyphs.map(({ ch, gap = 0 }) => {
    const advance = metrics.adv(font, ch) * spread
    end += gap + advance
    return end - advance / 2
  })
  return { places, length: end }
}

/** A glyph where it stands at last, its line and its place there. */
interface Goal {
  ch: string
  x: number
  y: number
  size: number
  li: number
  ci: number
}

const CELL = 1.3 // × the size of its glyph

interface Cells {
  cols: number
  rows: number
  side: number
  left: number
  top: number
}

/** Where the glyphs of a block stand, spaces included. */
const goalsOf = (block: TextItem): Goal[] =>
  layoutText(block).map(({ ch, x, y, fs, li, ci }) => {
    return { ch, x: block.x + x, y: block.y + y, size: block.size * fs, li, ci }
  })

/** English and Korean in lines, centred; anything else one glyph to a cell, in rows of equal length. */
const gridOf = (env: DrawEnv, font: FontKey) => {
  const { W, H, cut } = env
  const tall = isPort(env)
  const text = flat(cut.text)
  const [wide, high, most] = [0.8 * W, (tall ? 0.5 : 0.62) * H, 0.2 * H]
  if (wordSpaced(text)) {
    const lines = { text: splitLines(text, tall ? 10 : 18), font, track: 0.02, lead: 1.25 }
    const block = fitted(lines, wide, high, most)
    return { size: block.size, goals: goalsOf({ ...block, x: W / 2, y: H / 2 }), cells: null }
  }
  const n = [...text].length
  const across = clamp(Math.ceil(Math.sqrt(n * (tall ? 0.7 : 1.6))), 2, tall ? 4 : 6)
  const cols = Math.ceil(n / Math.max(1, Math.ceil(n / across)))
  const lines = evenLines(text, Math.max(1, cols))
  const rows = lines.length
  const set = { text: lines.join('\n'), font, track: CELL - 1, lead: CELL, align: 'left' } as const
  const block = fitted(set, wide, high, most)
  const { size } = block
  const x = (W - widthOf(block)) / 2
  const side = CELL * size
  const cells = { cols, rows, side, left: x - (side - size) / 2, top: (H - side * rows) / 2 }
  return { size, goals: goalsOf({ ...block, x, y: H / 2 }), cells }
}

/** The lines between the cells, as far as they are drawn: to the right and down. */
const cellLines = ({ cols, rows, side, left, top }: Cells, drawn: number): Segment[] => {
  const level = Array.from({ length: rows + 1 }, (_, i): Segment => {
    return [left, top + i * side, left + cols * side * drawn, top + i * side]
  })
  const upright = Array.from({ length: cols + 1 }, (_, i): Segment => {
    return [left + i * side, top, left + i * side, top + rows * side * drawn]
  })
  return [...level, ...upright]
}

/** A rule under each line, as far as it is drawn: from its first glyph to its last. */
const rulesUnder = (goals: Goal[], font: FontKey, below: number, drawn: number): Segment[] => {
  const half = ({ ch, size }: Goal) => (metrics.adv(font, ch) * size) / 2
  const firsts = goals.filter(({ ci }) => !ci)
  const lasts = goals.filter((_, i) => !goals[i + 1]?.ci)
  return firsts.map((first, li) => {
    const [x0, x1] = [first.x - half(first), lasts[li].x + half(lasts[li])]
    return [x0, first.y + below, lerp(x0, x1, drawn), first.y + below]
  })
}

/** When glyph i leaves the train for its place; the train stops for the first. */
const snapsAt = ({ cut }: DrawEnv, i = 0) => clamp(0.42 * cut.dur, 0.45, 1.5) + 0.018 * i
const SNAP = 0.3 // seconds

/** The line snakes in like a train that brakes, and its glyphs snap into a grid, or onto ruled lines. */
export const knFlowSnap = layout({
  name: '流れて整列',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.9,
  fits: (n) => n >= 3 && n <= 16,
  enterBias: { cut: 3, blur: 0.6, pop: 0.6, slice: 0.2, wipe: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    amp: rng.range(0.1, 0.16), // of the wave, × H
    lam: rng.range(0.45, 0.7), // its length, × W
    grid: rng.pick(['cells', 'cells', 'rules']),
    acc: rng.int(0, 15), // the glyph in the accent's colour, counted round and round
  }),

  buildUp(env) {
    const last = [...flat(env.cut.text)].length - 1
    return Math.max(snapsAt(env, last) + AS_GOOD_AS_THERE * SNAP, arrivalOf(env, 0.3 * last))
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, amp, lam, grid, acc } = cut.params
    const { size, goals, cells } = gridOf(env, font)
    const snap = snapsAt(env)

    // The train: a car for each line.
    const row = rowOf(
      goals.map(({ ch, li, ci }) => ({ ch, gap: li && !ci ? 0.35 : 0 })),
      font,
      1.08,
    )
    const small = Math.min(0.15 * H, (0.95 * W) / Math.max(4, row.length))
    const clock = Math.min(lt, snap)
    const start = lerp(W + 0.8 * small, (W - row.length * small) / 2, E.outCubic(clock / snap))
    const height = Math.min(amp * H, 0.16 * W)
    const waveNumber = TAU / (lam * W * (isPort(env) ? 1.7 : 1))
    const wave = (x: number) => H / 2 + height * Math.sin(waveNumber * x + 3.2 * clock)

    const short = shortSide(env)
    const brush = furniture(env)
    const trace = 0.35 * (1 - ramp(lt, snap, 0.25)) * ramp(lt, 0, 0.15)
    const track = Array.from({ length: 52 }, (_, i): Point => [(i * W) / 48 - 20, wave((i * W) / 48 - 20)])
    brush.stroke(track, sc.sub, Math.max(1, 0.0015 * short), trace)

    const ruled = E.outExpo(ramp(lt, snap + 0.08, 0.5)) * remaining(env)
    const hair = Math.max(1, 0.0016 * short)
    if (cells && grid === 'cells') brush.segs(cellLines(cells, ruled), sc.sub, hair, 0.55)
    else brush.segs(rulesUnder(goals, font, 0.62 * size, ruled), sc.sub, 1.5 * hair, 0.7)

    const boxes = goals.map((goal, i) => {
      const { ch } = goal
      const x = start + row.places[i] * small
      const q = E.outExpo(ramp(lt, snapsAt(env, i), SNAP))
      if (isBlank(ch) || (!q && x > W + small)) return null
      const slope = Math.atan(height * waveNumber * Math.cos(waveNumber * x + 3.2 * clock)) / DEG
      return mainDraw(env, {
        text: ch,
        font,
        size: lerp(small, goal.size, q),
        x: lerp(x, goal.x, q),
        y: lerp(wave(x), goal.y, q),
        rot: slope * (1 - q),
        color: cells && i === acc % goals.length ? stressColour(sc) : sc.fg,
        mi: 0.3 * i,
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** The loop of the rail: a line, dashes or dots. */
const drawLoop = (env: DrawEnv, loop: Point[], rail: string, alpha: number) => {
  const { sc } = env
  const brush = furniture(env).fainter(alpha)
  const width = Math.max(1.2, 0.0022 * shortSide(env))
  if (rail === 'dots') {
    const dots = loop.filter((_, i) => i % 3 === 0).map(([x, y]) => [x, y, 1.3 * width] as const)
    brush.dots(dots, sc.sub, 0.7)
  } else {
    const dash: LineStyle['dash'] = rail === 'dash' ? [5 * width, 4 * width] : undefined
    brush.stroke(loop, sc.sub, width, 0.85, { join: 'round', dash })
  }
}

const rideLength = ({ cut }: DrawEnv) => clamp(0.55 * cut.dur, 0.7, 1.8) // seconds

/** The glyphs ride a rail through a loop, like a roller coaster, and stop in the middle of the frame. */
export const knPathRide = layout({
  name: 'ループ軌道',
  tags: ['pop', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 14,
  portrait: 0.4,
  enterBias: { cut: 3, blur: 0.6, pop: 0.3, slice: 0.2, wipe: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    side: rng.pick([1, 1, -1]), // the loop rises from the rail, or hangs from it
    rail: rng.pick(['dash', 'line', 'dots']),
    acc: rng.chance(0.5), // the last glyph in the accent's colour
  }),

  buildUp(env) {
    const last = [...flat(env.cut.text)].length - 1
    return Math.max(rideLength(env), arrivalOf(env, 0.2 * last))
  },

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, side, rail, acc } = cut.params
    const tall = isPort(env)
    const text = flat(cut.text)
    const { size } = fitted({ text, font, track: 0.04 }, (tall ? 0.86 : 0.72) * W, 0.2 * H, 0.17 * H)
    const glyphs = [...text].map((ch) => ({ ch }))
    const row = rowOf(glyphs, font, 1.04)
    const length = row.length * size

    const radius = clamp((1.15 * length) / TAU, 1.5 * size, Math.min(0.28 * H, 0.3 * W))
    const level = H / 2 + side * radius * (tall ? 0.5 : 0.6)
    // Where the loop begins and ends.
    const foot = Math.max(0.06 * W + 0.2 * radius, (W - length) / 2 - 0.4 * size)
    const round = TAU * radius
    /** The place `s` along the rail, counted from the loop's beginning, and its slope. */
    const at = (s: number) => {
      if (s < 0 || s > round) return { x: foot + s - (s > 0 ? round : 0), y: level, rot: 0 }
      const angle = (s / radius / DEG) * side
      const [x, y] = pointAt(foot, level - side * radius, 90 * side - angle, radius)
      return { x, y, rot: -angle }
    }

    const ride = rideLength(env)
    const gone = 1 - (1 - ramp(lt, 0, ride)) ** 2.6
    const head = lerp(-foot - 0.05 * W, round + (W + length) / 2 - foot, gone) + 1.3 * W * E.inCubic(pOut)

    const resting = smooth(ride, ride + 0.5, lt)
    const loop = arcPts(foot, level - side * radius, radius, 90, 450, 72)
    drawLoop(env, loop, rail, presence(env, E.outCubic, 0.3) * (1 - 0.6 * resting))

    const boxes = glyphs.map(({ ch }, i) => {
      const { x, y, rot } = at(head - (row.length - row.places[i]) * size)
      if (isBlank(ch) || x < -size || x > W + size) return null
      const color = acc && i === glyphs.length - 1 ? stressColour(sc) : sc.fg
      return mainDraw(env, { text: ch, font, size, x, y, rot, color, mi: 0.2 * i })
    })
    return boxes.reduce(unionBB, null) ?? middleBox(env)
  },
})

/** The glyphs of a block, spaces left out: each as it stands there, also when it lies on its side. */
const standingGlyphs = (block: TextItem) =>
  layoutText(block)
    .filter(({ ch }) => !isBlank(ch))
    .map(({ ch, x, y, vx, vy, fs, r90 }) => {
      return { ch, x: block.x + x + vx, y: block.y + y + vy, size: block.size * fs, rot: r90 ? 90 : 0 }
    })

/**
 * The lyric stands in columns; then its glyphs swirl over, one after another, into lines. Or the other way
 * round.
 */
export const knReflow = layout({
  name: '縦から横へ',
  tags: ['editorial', 'graphic', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 16,
  enterBias: { cut: 2.5, blur: 1, pop: 0.4, slice: 0.2, wipe: 0.3 },

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    dir: !wordSpaced(input.text) && isPort(input) && rng.chance(0.5) ? 'h2v' : 'v2h',
    swirl: rng.pick([1, -1]),
    at: rng.range(0.36, 0.46), // of the cut
  }),

  // It is read in its first setting.
  buildUp: (env) => arrivalOf(env, 0.4 * (glyphCount(env.cut.text) - 1)),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, dir, swirl, at } = cut.params
    const tall = isPort(env)
    const text = flat(cut.text)
    const spaced = wordSpaced(text)
    const n = [...text].length
    const per = Math.ceil(n / (n <= (tall ? 7 : 5) ? 1 : n <= 12 ? 2 : 3))
    const set = { font, track: 0.04, x: W / 2, y: H / 2 }
    const columns = { ...set, text: evenLines(text, Math.max(1, per)).join('\n'), vertical: true, lead: 1.3 }
    const lines = { ...set, text: splitLines(text, spaced ? (tall ? 13 : 20) : tall ? 7 : 14), lead: 1.25 }
    const settings = [
      standingGlyphs(fitted(columns, 0.5 * W, 0.8 * H, 0.3 * W)),
      standingGlyphs(fitted(lines, 0.84 * W, 0.4 * H, 0.24 * H)),
    ]
    const [from, to] = dir === 'v2h' ? settings : settings.toReversed()

    const turn = clamp(at * cut.dur, 0.5, 1.5)
    const boxes = from.slice(0, to.length).map((a, i) => {
      const b = to[i]
      const q = E.inOutCubic(ramp(lt, turn + i * Math.min(0.05, 0.5 / from.length), 0.5))
      // A bend to one side of the way.
      const aside = 2 * q * (1 - q) * (i % 2 ? 0.35 : 0.21) * swirl
      return mainDraw(env, {
        text: a.ch,
        font,
        size: lerp(a.size, b.size, q),
        x: lerp(a.x, b.x, q) - (b.y - a.y) * aside,
        y: lerp(a.y, b.y, q) + (b.x - a.x) * aside,
        rot: lerp(a.rot, b.rot, q) + swirl * 45 * bell(q),
        color: sc.fg,
        mi: 0.4 * i,
      })
    })
    return boxes.reduce(unionBB, null)
  },
})
