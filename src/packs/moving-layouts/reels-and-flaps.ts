/**
 * Machines that run through other characters before they stop at the lyric's: a slot machine, a split-flap
 * board.
 */
import type { Ctx, Cut, DrawEnv, FontKey } from '../../contract'
import { clamp, contrast, E, fmtTime, h, lerp, mix, rgba, saved, wordSpaced } from '../../core'
import {
  box,
  furniture,
  gIn,
  isBlank,
  lineNo,
  miAt,
  pathText,
  plateCol,
  plateHold,
  presence,
  type Rect,
  ramp,
  remaining,
  shortSide,
  textOnPlate,
  tipPts,
  vgrad,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { type Cell, cellRows, poolOf } from './kit'

const LAST = 1000 // the symbol that a reel stops at

/** The shade on a reel, which makes it round. */
const roundness = (ctx: Ctx, y0: number, y1: number, colour: string) => {
  const [solid, clear] = [rgba(colour, 0.95), rgba(colour, 0)]
  return vgrad(ctx, y0, y1, [
    [0, solid],
    [0.3, clear],
    [0.7, clear],
    [1, solid],
  ])
}

const reelsOf = (env: DrawEnv) =>
  cellRows(env, env.cut.text, {
    most: env.W < env.H ? 5 : 10,
    aspect: 1.34,
    gap: 0.1,
    widest: 0.24 * shortSide(env),
  })

/** When reel i of n stops, in seconds. */
const stopsAt = ({ dur }: Cut, i: number, n: number): number =>
  clamp(0.16 * dur, 0.2, 0.45) + i * clamp((0.3 * dur) / n, 0.08, 0.2)

interface Reel extends Cell {
  /** When it stops, and the seconds until then. */
  stop: number
  ahead: number
  /** The symbol in the middle of its window, with the fraction that it has turned on. */
  at: number
}

/**
 * The symbols in a reel's window, blurred while it spins. Once it has stopped, the lyric's own is left out.
 */
const symbolsOn = ({ ch, i, x, y, ahead, at }: Reel, pool: string[], seed: number, pitch: number) => {
  const seen = [-1, 0, 1, 2].map((j) => Math.floor(at) + j).filter((j) => ahead > 0 || j !== LAST)
  const spinning = ahead > 0.05
  const blur = spinning ? [-0.16, 0, 0.16] : [0]
  return seen.flatMap((j) => {
    const symbol = j === LAST ? ch : pool[h(seed, i, j) % pool.length]
    return blur.map((off) => {
      return { symbol, x, y: y + (j - at + off) * pitch, a: off ? 0.22 : spinning ? 0.5 : 0.9 }
    })
  })
}

/** The pay line runs through a row of reels from x0 to x1, between two pointers. */
const drawPayLine = (env: DrawEnv, x0: number, x1: number, y: number, k: number, open: number) => {
  const { sc } = env
  const brush = furniture(env).fainter(remaining(env))
  const [from, to] = [x0 - 0.12 * k, x1 + 0.12 * k]
  const marks = [tipPts(from, y, 0, 0.16 * k, 0.2 * k), tipPts(to, y, 180, 0.16 * k, 0.2 * k)]
  brush.segs([[from, y, lerp(from, to, open), y]], sc.accent, Math.max(1.2, 0.012 * k), 0.7)
  brush.polys(marks, sc.accent, open)
}

/**
 * Every glyph on a reel: they spin, stop one after another with a little bounce, and the pay line runs
 * through.
 */
export const slotMachine = layout({
  name: 'スロット',
  tags: ['pop', 'glitch'],
  w: 0.6,
  fits: (n) => n >= 1 && n <= 10,
  treat: 'safe',
  enterBias: { cut: 3, flicker: 0.6, blur: 0.5, slice: 0.2, wipe: 0.2, assemble: 0.2, type: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    style: rng.pick(['cabinet', 'window', 'cabinet']),
    v: rng.range(13, 18), // symbols a second
    line: rng.chance(0.7),
  }),

  buildUp(env) {
    const n = Math.max(1, reelsOf(env).cells.length)
    return stopsAt(env.cut, n - 1, n) + env.cut.inDur
  },

  render(env) {
    const { ctx, cut, sc, lt } = env
    const { font, style, v, line } = cut.params
    const { seed } = cut
    const { cells, k } = reelsOf(env)
    const n = cells.length
    if (!n) return null
    const [wide, high] = [k, 1.34 * k]
    const pitch = 0.92 * k
    const size = 0.7 * k
    const [xs, ys] = [cells.map(({ x }) => x), cells.map(({ y }) => y)]
    const [x0, x1] = [Math.min(...xs) - wide / 2, Math.max(...xs) + wide / 2]
    const [y0, y1] = [Math.min(...ys) - high / 2, Math.max(...ys) + high / 2]

    const cabinet = style === 'cabinet'
    const panel = plateCol([sc.ink, sc.fg], sc)
    const pane = cabinet && textOnPlate(panel, sc) !== sc.bg ? mix(sc.bg, sc.fg, 0.06) : sc.bg
    const color = contrast(sc.fg, pane) > 2.5 ? sc.fg : textOnPlate(pane, sc)
    const open = E.outExpo(ramp(lt, 0, 0.25))
    const left = remaining(env)
    const brush = furniture(env).fainter(left)
    const rim = 0.22 * k
    const body = [x0 - rim, y0 - rim, x1 - x0 + 2 * rim, y1 - y0 + 2 * rim, 1.2 * rim] as const
    if (cabinet) brush.rects([body], panel, open, { ghosts: gIn(env) })

    const reels = cells
      .filter(({ ch }) => !isBlank(ch))
      .map((cell): Reel => {
        const stop = stopsAt(cut, cell.i, n)
        const ahead = stop - lt
        const bounce = 0.22 * Math.sin(-30 * ahead) * Math.exp(ahead / 0.08)
        return { ...cell, stop, ahead, at: LAST + (ahead > 0 ? -v * ahead : bounce) }
      })
    const pool = poolOf(cut)
    const frameColour = cabinet ? mix(panel, pane, 0.5) : sc.fg

    // Row by row: reels must not show in the windows above and below.
    const boxes = [...new Set(ys)].flatMap((y) => {
      const top = y - high / 2
      const row = reels.filter((reel) => reel.y === y)
      const windows = (tall: number, corner = 0) =>
        row.map(({ x }): Rect => [x - wide / 2, top, wide, tall, corner])
      brush.rects(windows(high * open), pane)
      const shown = saved(ctx, () => {
        ctx.beginPath()
        for (const { x } of row) ctx.rect(x - wide / 2, top, wide, high)
        ctx.clip()
        const symbols = row.flatMap((reel) => symbolsOn(reel, pool, seed, pitch))
        const characters = symbols.map(({ symbol }) => symbol)
        pathText(env, characters, { font, size, color, alpha: left }, (i) => symbols[i])
        const stopped = row.map(({ ch, x, stop, ahead, at }) => {
          if (ahead > 0) return null
          const glyph = { text: ch, font, size, x, y: y + (LAST - at) * pitch, color }
          return mainDraw(env, { ...glyph, noHold: plateHold(env), mi: miAt(env, stop) })
        })
        env.rect(x0, top, x1 - x0, high, roundness(ctx, top, top + high, pane), left, false)
        return stopped
      })
      brush.frames(windows(high, 0.06 * k), frameColour, Math.max(1.5, 0.02 * k), open)

      if (line) drawPayLine(env, x0, x1, y, k, open)
      return shown
    })
    return boxes.reduce(unionBB, null) ?? box(x0, y0, x1, y1)
  },
})

/** The board's units. A plain space is a unit that settles blank; a wide one in Japanese takes none. */
const flapsOf = (env: DrawEnv) => {
  const { W, H, cut } = env
  const text = wordSpaced(cut.text) ? cut.text : cut.text.replaceAll('\u3000', '')
  return cellRows(env, text, { most: W < H ? 5 : 12, aspect: 1.32, gap: 0.08, widest: 0.24 * shortSide(env) })
}

const FLIP = { from: 0.06, takes: 0.065 } // seconds

/** How often unit i flips, where the first does so `flips` times, and when it has settled. */
const flipsOf = (flips: number, i: number): number => flips + (i % 3) + Math.floor(0.7 * i)
const settlesAt = (flips: number, i: number): number => FLIP.from + flipsOf(flips, i) * FLIP.takes

/** A unit of the board: its alpha, and when it has settled. */
interface Flap extends Cell {
  a: number
  settles: number
}

/** What all units share: their width k and their height, the size of their type, and their two colours. */
interface Board {
  k: number
  high: number
  size: number
  panel: string
  color: string
}

/** The units that have not settled, in mid-flip: the halves that stand, and the leaf that falls over them. */
const drawFlipping = (env: DrawEnv<{ font: FontKey; flips: number }>, units: Flap[], board: Board) => {
  const { cut, sc, lt } = env
  const { font, flips } = cut.params
  const { k, high, size, panel, color } = board
  const brush = furniture(env)
  const turned = (lt - FLIP.from) / FLIP.takes
  const flipping = units.filter(({ settles }) => lt < settles)
  if (turned <= 0 || !flipping.length) return
  const pool = poolOf(cut)
  /** Half of what a unit shows after so many flips, above the hinge or below it, squeezed towards it. */
  const drawHalves = (flip: number, above: boolean, sy = 1) => {
    const characters = flipping.map(({ ch, i }) => {
      if (flip >= flipsOf(flips, i)) return ch
      return flip > 0 ? pool[h(cut.seed, i, flip) % pool.length] : ' '
    })
    const clipY: [number, number] = above ? [-0.75, 0] : [0, 0.75]
    const place = (i: number) => ({ x: flipping[i].x, y: flipping[i].y, a: flipping[i].a, sy, clipY })
    if (sy) pathText(env, characters, { font, size, color }, place)
  }

  const now = Math.floor(turned)
  const f = turned - now
  const falling = f < 0.5 // the upper half comes down; then the lower half of the next one does
  const squeezed = Math.round(6 * Math.abs(Math.cos(Math.PI * f))) / 6
  const leaf = (shade: string, strength: number) => {
    const tall = (squeezed * high) / 2
    for (const { x, y, a } of flipping) {
      brush.rects([[x - k / 2, falling ? y - tall : y, k, tall]], shade, strength * a)
    }
  }
  drawHalves(now + 1, true)
  drawHalves(now, false)
  leaf(mix(panel, sc.bg, 0.08), 1)
  drawHalves(falling ? now : now + 1, falling, squeezed)
  leaf(sc.bg, 0.5 * (falling ? f : 1 - f))
}

/** The slit across each unit, and a pin at either end of it. */
const drawHinges = (env: DrawEnv, units: Flap[], { k, high, panel }: Board) => {
  const { sc } = env
  const brush = furniture(env)
  const width = Math.max(1.5, 0.018 * k)
  for (const { x, y, a } of units) {
    const pins = [-k / 2, k / 2].map((off): Rect => {
      return [x + off - 0.6 * width, y - 0.07 * high, 1.2 * width, 0.14 * high]
    })
    brush.rects([[x - k / 2, y - width / 2, k, width]], sc.bg, a)
    brush.rects(pins, mix(panel, sc.bg, 0.5), a)
  }
}

/** The line's number and its time stand over the board's two ends. */
const drawHeader = (env: DrawEnv, cells: Cell[], { k, high }: Board) => {
  const { cut, sc } = env
  const brush = furniture(env)
  const [x0, x1] = [
    Math.min(...cells.map(({ x }) => x)) - k / 2,
    Math.max(...cells.map(({ x }) => x)) + k / 2,
  ]
  const [line, time] = [`LINE ${lineNo(cut)}`, fmtTime(cut.start)]
  const print = { track: 0.2, alpha: presence(env, E.outExpo, 0.2) }
  const em = brush.widthOf(`${line}  ${time}`, { ...print, size: 1 })
  const small = Math.min(clamp(0.2 * k, 12, 30), (x1 - x0) / em)
  const y = Math.min(...cells.map((cell) => cell.y)) - high / 2 - 1.4 * small
  brush.label(line, x0, y, { ...print, size: small })
  brush.label(time, x1, y, { ...print, size: small, align: 'right', color: sc.accent })
}

/**
 * Units of a split-flap board clatter through other characters, the later the longer, and settle on the
 * lyric.
 */
export const flipBoard = layout({
  name: 'パタパタ',
  tags: ['graphic', 'editorial'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 12,
  treat: 'safe',
  enterBias: { cut: 3, flicker: 0.5, blur: 0.4, slice: 0.2, wipe: 0.3, assemble: 0.2, type: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    header: rng.chance(0.65), // the line's number and time
    flips: rng.int(3, 5), // of the first unit
    style: rng.pick(['ink', 'ink', 'fg']),
  }),

  buildUp(env) {
    const { params, inDur } = env.cut
    return Math.max(0, ...flapsOf(env).cells.map(({ i }) => settlesAt(params.flips, i))) + inDur
  },

  render(env) {
    const { cut, sc, lt } = env
    const { font, header, flips, style } = cut.params
    const { cells, k } = flapsOf(env)
    if (!cells.length) return null
    const high = 1.32 * k
    const size = 0.78 * k
    const panel = plateCol(style === 'fg' ? [sc.fg, sc.ink] : [sc.ink, sc.fg], sc)
    const color = textOnPlate(panel, sc)
    const board = { k, high, size, panel, color }
    const left = remaining(env)
    const brush = furniture(env)

    const units = cells
      .map((cell): Flap => {
        const a = E.outCubic(ramp(lt, 0.02 * cell.i, 0.18)) * left
        return { ...cell, a, settles: settlesAt(flips, cell.i) }
      })
      .filter(({ a }) => a > 0)
    for (const { x, y, a } of units) {
      brush.rects([[x - k / 2, y - high / 2, k, high, 0.07 * k]], panel, a, { ghosts: gIn(env) })
    }

    if (env.pass === 'main') drawFlipping(env, units, board)
    const boxes = units.map(({ ch, x, y, a, settles }) => {
      if (isBlank(ch) || lt < settles) return null
      const glyph = { text: ch, font, size, x, y, color, plate: panel, alpha: a }
      return mainDraw(env, { ...glyph, noHold: plateHold(env), mi: miAt(env, settles) })
    })
    drawHinges(env, units, board)
    if (header) drawHeader(env, cells, board)
    return boxes.reduce(unionBB, null)
  },
})
