/** The lyric's glyphs fall, bounce and come to rest on each other: on a heap, as building blocks. */
import type { Cut, DrawEnv, Point } from '../../contract'
import { clamp, DEG, E, h, lerp, mix, r, rr, rs } from '../../core'
import {
  type Brush,
  beatOf,
  gIn,
  isPort,
  miAt,
  pathText,
  type Rect,
  ramp,
  rectPts,
  remaining,
  type Segment,
  shortSide,
  standsAt,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import {
  carriedFrom,
  type Face,
  fadingBrush,
  gridCells,
  longestOf,
  lyricOn,
  objCols,
  poolOf,
  printed,
  shade,
  sideBySide,
} from './kit'
import { rowsOf } from './rows'

/** Small glyphs that fill the mound below its surface, up to 200. */
const drawHeap = (env: DrawEnv, surface: (x: number) => number, cell: number, font: string) => {
  const { W, H, cut, sc } = env
  const { seed } = cut
  const columns = Math.ceil(W / cell) + 2
  const layers = clamp(Math.floor(200 / columns), 3, 5)
  const pool = poolOf(cut)
  const heap = Array.from({ length: columns * layers }, (_, i) => {
    const [gx, gy] = [Math.floor(i / layers) - 1, i % layers]
    const x = (gx + 0.5) * cell
    const y = surface(x) + (gy + 0.5) * 0.82 * cell
    return {
      seen: y <= H + cell,
      ch: pool[h(seed, gx, gy, 6) % pool.length],
      x: x + 0.3 * cell * rs(seed, gx, gy, 3),
      y: y + 0.2 * cell * rs(seed, gx, gy, 4),
      rot: 70 * rs(seed, gx, gy, 5),
      a: (0.35 + 0.5 * r(seed, gx, gy, 8)) * (1 - gy / (layers + 1)),
      color: r(seed, gx, gy, 7) < 0.14 ? sc.accent : undefined,
    }
  })
  const seen = heap.filter((glyph) => glyph.seen).slice(0, 200)
  const characters = seen.map(({ ch }) => ch)
  const set = { font, size: 0.8 * cell, color: sc.sub, alpha: remaining(env) }
  pathText(env, characters, set, (i) => seen[i])
}

/**
 * A flat-topped mound for so many rows of lyric, which rises into the frame and sinks as the cut leaves: the
 * x of its top, and the y of its surface at any x.
 */
const moundOf = (
  env: DrawEnv,
  wide: number,
  rows: number,
  size: number,
  { peak, hgt }: { peak: number; hgt: number },
) => {
  const { W, H, cut, lt, pOut } = env
  const { seed } = cut
  const half = wide / 2
  const top = clamp(W * (0.5 + peak * (isPort(env) ? 0.2 : 0.6)), 0.06 * W + half, 0.94 * W - half)
  const spread = Math.max(0.26 * W, 0.68 * wide)
  const base = 1.04 * H
  const high = base - (0.5 + 0.25 * hgt) * H - 0.49 * rows * size
  const sunk = 1.1 * high * (1 - E.outCubic(lt / 0.5)) + 0.5 * high * E.inCubic(pOut)
  const surface = (x: number) => {
    const bumps = 0.006 * Math.sin((17 * x) / W + (seed % 7)) + 0.004 * Math.sin((31 * x) / W + (seed % 5))
    return base + sunk - high / (1 + ((x - top) / spread) ** 4) + bumps * H
  }
  return { top, surface }
}

/** The mound's body, and the small glyphs that it is made of. */
const drawMound = (env: DrawEnv, surface: (x: number) => number, font: string) => {
  const { W, H, sc } = env
  const cell = clamp(0.045 * shortSide(env), 16, 60)
  const ridge = Array.from({ length: 49 }, (_, i): Point => {
    const x = (1.04 * (i / 48) - 0.02) * W
    return [x, surface(x) + 1.2 * cell]
  })
  fadingBrush(env).polys([[...ridge, [1.02 * W, H + 4], [-0.02 * W, H + 4]]], mix(sc.bg, sc.sub, 0.14))
  drawHeap(env, surface, cell, font)
}

/** Two puffs fly to either side from the foot of a glyph at x, y, which landed `since` seconds ago. */
const drawDust = (
  env: DrawEnv,
  [x, y]: Point,
  size: number,
  since: number,
  speedOf: (q: number) => number,
) => {
  if (since >= 0.35) return
  const left = 1 - since / 0.35
  const puffs = [0, 1, 2, 3].map((q) => {
    const speed = speedOf(q)
    const away = (0.35 + 1.6 * since * speed) * size
    const up = since * (0.9 - 2.2 * since) * speed
    return [x + (q < 2 ? -away : away), y + (0.45 - up) * size, 0.035 * size * left] as const
  })
  fadingBrush(env).dots(puffs, env.sc.sub, left)
}

const DROPS = 0.34 // seconds

const pileRows = (env: DrawEnv): string[] =>
  isPort(env) ? rowsOf(env.cut.text, 5) : rowsOf(env.cut.text, 8, 2)

/** The gaps between words take a turn to fall, too. */
const turnsOf = (rows: readonly string[]): number => [...rows.join('')].length

const dropsFrom = ({ dur, text }: Cut, turn: number): number =>
  0.08 + turn * clamp((0.3 * dur) / glyphCount(text), 0.03, 0.09)

/** The glyphs drop onto a mound of smaller ones from their line, bounce, and settle along its slope. */
export const pile = layout({
  name: '文字の山',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  enterBias: { cut: 2.4, drop: 1.2, pop: 0.8, slice: 0.2, wipe: 0.2, stretch: 0.3, assemble: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    hf: rng.pick(fontsOf(style, ['body', 'display', 'serif'])), // of the heap
    peak: rng.range(-0.12, 0.12), // where the mound is highest, from the middle
    hgt: rng.range(0.26, 0.34),
    order: rng.pick(['ltr', 'random', 'random']), // in which a row's glyphs fall
    dust: rng.chance(0.7),
  }),

  buildUp: (env) => standsAt(env, dropsFrom(env.cut, turnsOf(pileRows(env)) - 1), DROPS),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, hf, order, dust } = cut.params
    const { seed } = cut
    if (!glyphCount(cut.text)) return null
    const port = isPort(env)
    const short = shortSide(env)
    const texts = pileRows(env)
    const rows = texts.map((text) => sideBySide(text, font, 1.02))
    const longest = Math.max(1, ...rows.map(({ length }) => length))
    const size = Math.min(0.2 * short, (0.5 * H) / (rows.length + 0.6), ((port ? 0.86 : 0.74) * W) / longest)

    const { top, surface } = moundOf(env, longest * size, rows.length, size, cut.params)
    if (env.pass === 'main') drawMound(env, surface, hf)

    const boxes = rows.flatMap(({ things }, row) => {
      const layer = rows.length - 1 - row
      const below = turnsOf(texts.slice(row + 1)) // they land first
      const turns = [...texts[row]].map((_, i) => i)
      if (order !== 'ltr') turns.sort((a, b) => r(seed, row, a, 21) - r(seed, row, b, 21))
      return things.map(({ ch, i, at }) => {
        const from = dropsFrom(cut, below + turns.indexOf(i))
        const fallen = (lt - from) / DROPS
        if (fallen < 0) return null
        const x = top + at * size
        const slope = Math.atan2(surface(x + size / 2) - surface(x - size / 2), size) / DEG
        const tilt = 0.7 * slope + 6 * rs(seed, row, i, 9)
        const rest = surface(x) - size * (0.47 + 0.98 * layer)
        const glyph = { text: ch, font, size, x, color: r(seed, row, i, 12) < 0.12 ? sc.accent : sc.fg }
        const mi = miAt(env, from)
        if (fallen < 1) {
          const e = E.inQuad(fallen)
          const y = lerp(-1.2 * size - 0.2 * H * r(seed, row, i, 10), rest, e)
          return mainDraw(env, { ...glyph, y, rot: lerp(50 * rs(seed, row, i, 11), tilt, e), mi })
        }
        const since = (fallen - 1) * DROPS
        const bounce = 0.14 * size * Math.abs(Math.sin(16 * since)) * Math.exp(-since / 0.09)
        const sy = 1 - 0.16 * Math.exp(-since / 0.05)
        if (dust) drawDust(env, [x, rest], size, since, (q) => rr(0.6, 1.2, seed, row, i, q))
        return mainDraw(env, { ...glyph, y: rest - bounce + 0.47 * size * (1 - sy), sy, rot: tilt, mi })
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

interface Block {
  /** Its middle, its size, and its turn to land. */
  x: number
  y: number
  size: number
  turn: number
  colour: string
  /** The glyph on it, and the glyph's number; or the sign on a block without one. */
  ch?: string
  i?: number
  sign?: 'disc' | 'triangle' | 'diamond'
}

const drawSign = (brush: Brush, sign: Block['sign'], q: number, colour: string) => {
  const shapes: Record<string, Point[]> = {
    triangle: [
      [0, -1.1 * q],
      [1.05 * q, 0.8 * q],
      [-1.05 * q, 0.8 * q],
    ],
    diamond: [
      [0, -q],
      [q, 0],
      [0, q],
      [-q, 0],
    ],
  }
  if (sign === 'disc') brush.dots([[0, 0, q]], colour)
  else if (sign) brush.polys([shapes[sign]], colour)
}

const DEEP = 0.34 // × a block's size

/** From a block's face to its far edge, × its size. */
const depthOf = (side: number): Point => [0.8 * DEEP * side, -0.62 * DEEP]

/** A block about the middle of its foot: its top, one side, and its face with a line inside the edge. */
const drawBlock = (env: DrawEnv, { size, colour }: Block, side: number, line: number) => {
  const { sc } = env
  const [dx, dy] = depthOf(side)
  const far = ([x, y]: Point): Point => [x + dx * size, y + dy * size]
  const [a, b, c, d] = rectPts(-size / 2, -size, size, size)
  const [upper, lower] = side > 0 ? [b, c] : [a, d]
  const inset: Rect = [-0.42 * size, -0.92 * size, 0.84 * size, 0.84 * size, 0.06 * size]
  const brush = fadingBrush(env)
  brush.polys([[a, b, far(b), far(a)]], shade(sc, colour, 0.28))
  brush.polys([[upper, far(upper), far(lower), lower]], shade(sc, colour, -0.3))
  brush.polys([[a, b, c, d]], colour, 1, { ghosts: gIn(env) })
  brush.frames([inset], mix(colour, textOnPlate(colour, sc), 0.35), line)
}

const FALLS = 0.3 // seconds

/** The rows of blocks, whose turn a block has, and when that comes. */
const stackingOf = (env: DrawEnv) => {
  const { text, dur } = env.cut
  const n = glyphCount(text)
  const rows = rowsOf(text, isPort(env) ? 4 : n <= 6 ? 6 : Math.min(8, Math.ceil(n / 2)))
  const per = longestOf(rows)
  const between = clamp((0.3 * dur) / (n + 2), 0.035, 0.1)
  return {
    rows,
    per,
    turnOf: (row: number, j: number) => (rows.length - 1 - row) * per + j,
    fallsFrom: (turn: number) => 0.06 + (turn + 1) * between,
    /** When the blocks may begin to hop. */
    stacked: 0.3 + (n + 2) * between + FALLS,
  }
}

type Stacking = ReturnType<typeof stackingOf>

/** Where the blocks are stacked: a block's side k, the floor's y and the x of the stack's middle. */
interface Site {
  k: number
  floor: number
  middle: number
  colourOf: (i: number) => string
}

/** The lyric's blocks where they come to rest, row by row from the top. */
const stackOf = (
  { sc }: DrawEnv,
  { rows, turnOf }: Stacking,
  { k, floor, middle, colourOf }: Site,
): Block[][] => {
  const rowY = (row: number) => floor - (rows.length - row - 0.5) * 1.02 * k
  const cells = gridCells(rows)
  const stack = rows.map((_, row) =>
    cells
      .filter((cell) => cell.row === row)
      .map(({ ch, i, j, across }): Block => {
        const turn = turnOf(row, j)
        return { x: middle + 1.07 * across * k, y: rowY(row), size: k, turn, colour: colourOf(i), ch, i }
      }),
  )
  // What stands on nothing gets a blank block under it, down to the floor.
  for (let row = 0; row < rows.length - 1; row++) {
    for (const { x, colour } of stack[row]) {
      if (stack[row + 1].some((below) => Math.abs(below.x - x) <= 0.6 * k)) continue
      const turn = turnOf(row + 1, -1)
      stack[row + 1].push({ x, y: rowY(row + 1), size: k, turn, colour: mix(colour, sc.bg, 0.35) })
    }
  }
  return stack
}

/** Smaller blocks with signs: one on either side of the stack, and beside a single row a third on top. */
const signBlocks = (
  { cut }: DrawEnv,
  { rows, per }: Stacking,
  { k, floor, middle, colourOf }: Site,
): Block[] => {
  const n = glyphCount(cut.text)
  const away = ((Math.min(per, n) - 1) / 2) * 1.07 * k + 1.05 * k
  const onFloor = { y: floor - 0.4 * k, size: 0.8 * k }
  const beside: Block[] = [
    { ...onFloor, x: middle - away, turn: -1, colour: colourOf(2), sign: 'disc' },
    { ...onFloor, x: middle + away, turn: n + 1, colour: colourOf(3), sign: 'triangle' },
  ]
  if (rows.length !== 1) return beside
  const onTop = { x: middle + away + 0.05 * k * rs(cut.seed, 1), y: floor - 1.1 * k, size: 0.6 * k }
  return [...beside, { ...onTop, turn: n + 2, colour: colourOf(1), sign: 'diamond' }]
}

/** A block falls into the frame and bounces: its y, and how much of its height the landing leaves. */
const fallOf = ({ H, lt }: DrawEnv, { y: rest, size }: Block, from: number) => {
  const fallen = (lt - from) / FALLS
  const y = lerp(-2 * size - 0.2 * (H - rest), rest, E.inQuad(fallen))
  if (fallen < 1) return { y, squash: 1 }
  const landed = (fallen - 1) * FALLS
  const bounce = 0.1 * size * Math.abs(Math.sin(14 * landed)) * Math.exp(-landed / 0.1)
  return { y: y - bounce, squash: 1 - 0.1 * Math.exp(-landed / 0.05) }
}

/**
 * The lyric is stacked from toy blocks, a glyph on each, the lowest row first; then now and then one hops.
 */
export const blocks = layout({
  name: '積み木',
  tags: ['pop', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',
  enterBias: { cut: 2.5, drop: 1.4, pop: 1, blur: 0.4, slice: 0.2, wipe: 0.2, stretch: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    deco: rng.chance(0.75), // blocks with signs beside the stack
    tilt: rng.chance(0.5), // the top row sits askew
    hop: rng.chance(0.7),
    side: rng.pick([1, -1]), // which of its sides a block shows: the right one or the left
    colOff: rng.int(0, 5), // the first colour
  }),

  buildUp(env) {
    const { rows, turnOf, fallsFrom } = stackingOf(env)
    return standsAt(env, fallsFrom(turnOf(0, [...rows[0]].length - 1)), FALLS)
  },

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut, beat } = env
    const { font, deco, tilt, hop, side, colOff } = cut.params
    const { seed } = cut
    const n = glyphCount(cut.text)
    if (!n) return null
    const port = isPort(env)
    const stacking = stackingOf(env)
    const { rows, per, fallsFrom, stacked } = stacking
    const decorated = deco && (!port || n <= 3)
    const k = Math.min(
      (0.84 * W) / (1.07 * per + (decorated ? 1.9 : 0) + DEEP),
      (0.7 * H) / (1.02 * rows.length + DEEP + 0.2),
      0.26 * shortSide(env),
    )
    const floor = H / 2 + (rows.length / 2 + 0.1) * k
    const colours = objCols(sc)
    const colourOf = (i: number) => colours[(i + colOff) % colours.length]
    const site = { k, floor, middle: W / 2 - (depthOf(side)[0] * k) / 2, colourOf }
    const stack = stackOf(env, stacking, site)
    const askew = new Set(tilt && rows.length > 1 ? stack[0] : [])
    const all = [...stack.flat(), ...(decorated ? signBlocks(env, stacking, site) : [])]
    // Nearer blocks cover the sides of those behind.
    all.sort((a, b) => b.y - a.y || side * (a.x - b.x))

    const brush = fadingBrush(env)
    const ground: Segment = [0.08 * W, floor, 0.92 * W, floor]
    brush.segs([ground], sc.sub, Math.max(1, 0.002 * shortSide(env)), 0.6 * E.outExpo(lt / 0.4))

    const { since, index } = beatOf({ beat: beat && beat.len > 0.2 ? beat : null, ltb }, 0.65)
    const hopping = hop && lt > stacked ? h(seed, index, 4) % n : -1

    const boxes = all.map((block) => {
      const { x, size, turn, colour, ch, i, sign } = block
      const from = fallsFrom(turn)
      if (lt < from) return null
      const fall = fallOf(env, block, from)
      const { squash } = fall
      let { y } = fall
      if (i === hopping) y -= 0.16 * size * Math.sin(Math.PI * ramp(since, 0, 0.32))
      y += 0.7 * H * E.inQuad(1.4 * pOut - (0.4 * (turn + 1)) / (n + 3))

      const angle = askew.has(block) ? 3 * rs(seed, i, 3) * DEG : 0
      const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
      const foot: Face = [cos, sin, -sin * squash, cos * squash, x, y + size / 2]
      const half = size / 2
      const print = textOnPlate(colour, sc)
      printed(env, foot, () => drawBlock(env, block, side, 1.5 * Math.max(1, 0.012 * k)))
      if (ch) {
        const glyph = { text: ch, font, size: 0.6 * size, x: 0, y: -half, color: print, plate: colour }
        return lyricOn(env, foot, { ...glyph, ...carriedFrom(env, from) })
      }
      const middleFace: Face = [1, 0, 0, squash, x, y + half * (1 - squash)]
      printed(env, middleFace, () => drawSign(brush, sign, 0.26 * size, mix(colour, print, 0.8)))
      return null
    })
    return boxes.reduce(unionBB, null)
  },
})
