/**
 * The lyric so large that its letters hold something: tiles, a moving scene, a printer's dots, contour lines.
 */
import type { Ctx, Cut, DrawEnv, FontKey, Paint, Point, TextItem } from '../../contract'
import { clamp, contrast, DEG, E, isKanji, isPunct, isSmallKana, mix, r, rs, saved, TAU } from '../../core'
import { fontCSS, strokesCross } from '../../fonts'
import {
  accentOn,
  box,
  darkOf,
  faceCache,
  firstOK,
  fitted,
  flat,
  furniture,
  isPort,
  lightOf,
  linear,
  lineNo,
  pathDisc,
  pathPoly,
  placedPts,
  presence,
  ramp,
  rectPts,
  restBox,
  type Stop,
  shortSide,
  strip,
  styleFont,
  tileCv,
  widthOf,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { BLOT, edgeLength, inkMap, LEGIBLE, outlineLength, withMargin } from './ink-maps'
import { copySize, cutAfter, fadingBrush, fattened, settled, sideCopy } from './kit'
import { blockOfRows } from './rows'

/** Draws what lies within the shapes that `trace` adds: nothing when it adds none. */
const through = <R>({ ctx }: Pick<DrawEnv, 'ctx'>, trace: () => void, draw: () => R): R =>
  saved(ctx, () => {
    ctx.beginPath()
    ctx.rect(0, 0, 0, 0)
    trace()
    ctx.clip()
    return draw()
  })

const TILE_PIXELS = 4 // along a side

type Tiled = { text: string; font: FontKey; lead: number }

/** Which tiles a text fills, at `em` of them a glyph and fattened by a stroke of so many tiles. */
const tilesOf = (env: DrawEnv, set: Tiled, em: number, stroke: number) => {
  const print = { ...set, size: em * TILE_PIXELS, stroke: stroke * TILE_PIXELS }
  const { w, h, alpha } = inkMap(env, print, (length) => (Math.ceil(length / TILE_PIXELS) + 2) * TILE_PIXELS)
  const [columns, rows] = [w / TILE_PIXELS, h / TILE_PIXELS]
  const inked = (column: number, row: number) => {
    let sum = 0
    for (let y = row * TILE_PIXELS; y < (row + 1) * TILE_PIXELS; y++) {
      for (let x = column * TILE_PIXELS; x < (column + 1) * TILE_PIXELS; x++) sum += alpha[y * w + x]
    }
    return sum / TILE_PIXELS ** 2 / 255 > 0.42
  }
  const all = Array.from({ length: columns * rows }, (_, i): Point => [i % columns, Math.floor(i / columns)])
  const lit = all.filter((at) => inked(...at))
  return { em, columns, rows, lit, outline: edgeLength(columns, rows, inked) / em }
}

const mosaics = faceCache<ReturnType<typeof tilesOf>>(20)

/**
 * The text in `em` tiles a glyph. Kanji and heavy faces run together into one slab that way: they go without
 * the stroke and then get finer tiles, until they can be read.
 */
const mosaicOf = (env: DrawEnv, set: Tiled, em: number) =>
  mosaics.getOrMake(`${set.text}|${set.font}|${em}|${env.plan.typeset}`, () => {
    const whole = outlineLength(env, set.text, set.font, 0)
    let tiles = tilesOf(env, set, em, 0.7)
    if (tiles.outline >= BLOT * whole) return tiles
    for (const finer of [1, 1.5, 2]) {
      if (tiles.outline < LEGIBLE * whole) tiles = tilesOf(env, set, Math.round(finer * em), 0)
    }
    return tiles
  })

const POPS = 0.22 // seconds

/** When a tile pops up: the first at `turn` 0, the last at 1. */
const popsFrom = ({ dur }: Cut, turn: number): number => 0.08 + turn * clamp(0.3 * dur, 0.3, 0.8)

/** Square tiles pop up in a wave and make a mosaic of the lyric. */
export const mosaicTiles = layout({
  name: 'タイル画',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 12,
  treat: false,
  enterBias: { cut: 3, flicker: 0.8, blur: 0.3, slice: 0.2, wipe: 0.3, assemble: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    D: rng.int(9, 12), // tiles a glyph
    wave: rng.pick(['diag', 'random', 'center']),
    rot: rng.chance(0.4), // the tiles spin, and lie a little askew
    col: rng.pick(['fg', 'accent', 'fg']),
    floor: rng.chance(0.75),
  }),

  buildUp: ({ cut }) => Math.max(popsFrom(cut, 1) + settled(POPS), cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, D, wave, rot, col, floor } = cut.params
    const { seed } = cut
    const set = { text: blockOfRows(cut.text, isPort(env) ? 4 : 7), font, lead: 1.15 }
    const { em, columns, rows, lit } = mosaicOf(env, set, D)
    if (!lit.length) return null
    const pitch = Math.min((0.88 * W) / columns, (0.66 * H) / rows)
    const [x0, y0] = [(W - columns * pitch) / 2, (H - rows * pitch) / 2]
    const side = 0.86 * pitch
    const square = (column: number, row: number) =>
      [x0 + (column + 0.07) * pitch, y0 + (row + 0.07) * pitch, side, side] as const
    const color = col === 'accent' ? accentOn(sc) : sc.fg

    const there = presence(env, E.outCubic, 0.4)
    if (floor && env.pass === 'main' && there > 0) {
      const tile = tileCv(env, `grout ${sc.bg} ${sc.fg}`, pitch, pitch, (pen) => {
        pen.fillStyle = mix(sc.bg, sc.fg, 0.07)
        pen.fillRect(0.07 * pitch, 0.07 * pitch, side, side)
      })
      const tiles = ctx.createPattern(tile, 'repeat')!
      tiles.setTransform({ a: pitch / tile.width, d: pitch / tile.height, e: x0, f: y0 })
      env.rect(x0 - pitch, y0 - pitch, (columns + 2) * pitch, (rows + 2) * pitch, tiles, there, false)
    }

    const turn = (column: number, row: number) => {
      if (wave === 'random') return r(seed, column, row, 3)
      if (wave === 'diag') return (column + row) / (columns + rows)
      return Math.hypot(column - columns / 2, row - rows / 2) / Math.hypot(columns / 2, rows / 2)
    }
    const trace = () => {
      for (const [column, row] of lit) {
        const come = E.outBack(ramp(lt, popsFrom(cut, turn(column, row)), POPS), 1.8)
        const size = come * (1 - E.inCubic(1.4 * pOut - 0.4 * r(seed, column, row, 4)))
        if (size <= 0.02) continue
        const half = (side * size) / 2
        const [x, y] = [x0 + (column + 0.5) * pitch, y0 + (row + 0.5) * pitch]
        const spin = rot ? 0.2 * rs(seed, column, row, 5) + 1.2 * (1 - size) : 0
        if (spin) pathPoly(ctx, placedPts(rectPts(-half, -half, 2 * half, 2 * half), x, y, spin / DEG))
        else ctx.rect(x - half, y - half, 2 * half, 2 * half)
      }
    }
    const shown = through(env, trace, () => {
      const look = { ...fattened(1.2 * pitch, color), noHold: true }
      const drawn = mainDraw(env, { ...set, ...look, size: em * pitch, x: W / 2, y: H / 2 })
      const brush = fadingBrush(env)
      const some = (from: number, to: number) =>
        lit.filter((at) => r(seed, ...at, 6) >= from && r(seed, ...at, 6) < to).map((at) => square(...at))
      brush.rects(some(0, 0.18), darkOf(sc), 0.16)
      brush.rects(some(0.18, 0.3), lightOf(sc), 0.14)
      brush.rects(some(0.3, 0.45), sc.accent2 || sc.accent, 0.14)
      return drawn
    })
    return shown && box(x0, y0, x0 + columns * pitch, y0 + rows * pitch)
  },
})

/**
 * What a scene goes by: the size of the letters, its two colours, its own clock, and how it leans in degrees.
 */
interface View {
  size: number
  a: string
  b: string
  time: number
  angle: number
}

/** A scene behind a letter, about its middle. Each letter is a window on the same. */
type WindowScene = (env: DrawEnv, view: View) => Paint

/**
 * Tiles of w x h fill the plane about a letter's middle, as `plane` turns and moves it. `draw` adds to one of
 * them.
 */
const tiled = (
  env: DrawEnv,
  { a, b }: View,
  name: string,
  [w, h]: readonly [number, number],
  plane: DOMMatrix,
  draw: (pen: Ctx) => void,
): Paint => {
  const tile = tileCv(env, `${name} ${a} ${b}`, w, h, (pen) => {
    pen.fillStyle = b
    pen.fillRect(0, 0, w, h)
    pen.fillStyle = a
    draw(pen)
  })
  const paint = env.ctx.createPattern(tile, 'repeat')!
  paint.setTransform(plane.scale(w / tile.width, h / tile.height))
  return paint
}

const SCENES: Record<string, WindowScene> = {
  /** A shine wanders over the letters. */
  shine({ ctx, sc }, { size, a, b, time }) {
    const [from, to] = sc.grad ?? [a, b]
    const half = 0.6 * size
    const stops = Array.from({ length: 7 }, (_, i): Stop => {
      return [i / 6, mix(from, to, 0.5 + 0.5 * Math.cos(TAU * (i / 6 - 0.45 * time)))]
    })
    return linear(ctx, [-half, -half], [half, half], stops)
  },

  stripes(env, view) {
    const side = 0.26 * view.size
    const gone = wrap(0.5 * view.size * view.time, side)
    const plane = new DOMMatrix().rotate(view.angle).translate(gone, 0)
    return tiled(env, view, 'stripes', [side, side], plane, (pen) => pen.fillRect(0, 0, side / 2, side))
  },

  dots(env, view) {
    const side = 0.2 * view.size
    const gone = wrap(0.3 * view.size * view.time, side)
    const plane = new DOMMatrix().rotate(view.angle).translate(gone, gone)
    return tiled(env, view, 'dots', [side, side], plane, (pen) => {
      pathDisc(pen, side / 2, side / 2, 0.3 * side)
      pen.fill()
    })
  },

  /** Rows of the whole line run by. */
  lines(env, view) {
    const { cut, st } = env
    const size = 0.16 * view.size
    const font = styleFont(st, 'body')
    const text = `${flat(cut.lineText || cut.text)}　・　`
    const wide = Math.max(size, widthOf({ text, font, size }))
    const plane = new DOMMatrix().translate(-wrap(0.5 * view.size * view.time, wide), 0)
    const face = fontCSS(font, size)
    return tiled(env, view, `${text} ${face}`, [wide, 2.6 * size], plane, (pen) => {
      pen.font = face
      pen.textBaseline = 'middle'
      pen.fillText(text, 0, 0.65 * size)
      // Every other row is half a line ahead.
      for (const x of [-0.5, 0.5]) pen.fillText(text, x * wide, 1.95 * size)
    })
  },
}

/** The letters are windows on a moving scene: stripes, dots, rows of the line itself, or a shine. */
export const maskReveal = layout({
  name: '文字窓',
  tags: ['graphic', 'pop', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 12,
  emph: 1.3,
  treat: false,
  enterBias: { cut: 1.4, blur: 1.2, wipe: 1.2, slice: 0.8, stretch: 0.8, pop: 0.6, assemble: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    scene: rng.pick(['stripes', 'lines', 'dots', 'shine', 'stripes']),
    ang: rng.range(20, 35) * rng.pick([1, -1]), // degrees
    speed: rng.range(0.6, 1.2),
    rim: rng.chance(0.65),
    label: rng.chance(0.6),
  }),

  render(env) {
    const { W, H, cut, sc, ltb } = env
    const { font, scene, ang, speed, rim, label } = cut.params
    const port = isPort(env)
    const set = { text: blockOfRows(cut.text, port ? 4 : 7), font, track: 0, lead: 1 }
    const block = {
      ...fitted(set, 0.88 * W, (port ? 0.56 : 0.66) * H, 0.46 * shortSide(env)),
      x: W / 2,
      y: H / 2,
    }
    const { size } = block
    const { x0, y1 } = restBox(block)
    const a = accentOn(sc)
    const b = firstOK([sc.fg, lightOf(sc), sc.accent2], (c) => c !== a && contrast(c, sc.bg) >= 1.8, a)

    const paint = SCENES[scene](env, { size, a, b, time: ltb * speed, angle: ang })
    const shown = mainDraw(env, { ...block, color: b, paint })
    const line = { fill: false, stroke: Math.max(1.5, 0.012 * size), color: a, alpha: 0.9, ghost: false }
    if (rim) mainDraw(env, { ...block, ...line })
    if (label) {
      const small = copySize(env)
      const brush = furniture(env, { font: styleFont(env.st, 'body'), size: small, track: 0.2 })
      const alpha = presence(env, E.outCubic, 0.4, 0.25)
      brush.label(cutAfter(sideCopy(cut), 30), x0, Math.min(0.95 * H, y1 + 1.8 * small), { alpha })
    }
    return shown
  },
})

const DOTS_GROW = 0.7 // seconds

type Screen = { ang: number; shape: string; speed: number }

/** Adds the screen's dots to the path, `pitch` apart, wherever the lyric has ink. `set` is its bare type. */
const traceScreen = (
  env: DrawEnv,
  set: Pick<TextItem, 'text' | 'font' | 'track' | 'lead'>,
  block: TextItem,
  pitch: number,
  { ang, shape, speed }: Screen,
) => {
  const { ctx, W, H, lt, ltb, pOut } = env
  const { size } = block
  const { w, h } = restBox(block)
  const em = 64
  const map = inkMap(env, { ...set, size: em }, withMargin)
  const grown = E.outCubic(lt / DOTS_GROW) * (1 - 0.6 * E.inCubic(pOut))
  const reach = Math.hypot(w, h) / 2 + pitch
  const [sin, cos] = [Math.sin(ang * DEG), Math.cos(ang * DEG)]
  const n = Math.ceil(reach / pitch)
  let left = 4000 // dots
  for (let j = -n; j <= n && left; j++) {
    for (let i = -n; i <= n && left; i++) {
      const [x, y] = [(i * cos - j * sin) * pitch, (i * sin + j * cos) * pitch]
      const column = Math.round((x * em) / size + map.w / 2)
      const row = Math.round((y * em) / size + map.h / 2)
      if (column < 0 || column >= map.w || !(map.alpha[row * map.w + column] >= 60)) continue
      const wave = Math.sin(Math.PI * (1.6 * (0.5 + (0.5 * i * pitch) / reach) - ltb * speed))
      const radius = 0.66 * pitch * Math.sqrt(clamp(0.65 + 0.35 * wave)) * grown
      if (radius < 0.4) continue
      left--
      const thick = 1.44 * radius
      if (shape === 'dot') pathDisc(ctx, W / 2 + x, H / 2 + y, radius)
      else pathPoly(ctx, placedPts(rectPts(-pitch / 2, -thick / 2, pitch, thick), W / 2 + x, H / 2 + y, ang))
    }
  }
}

/**
 * The lyric is printed in the coarse screen of a newspaper picture, through which a wave of larger dots
 * travels.
 */
export const halftoneBig = layout({
  name: '網点巨大文字',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 10,
  emph: 1.3,
  treat: false,
  enterBias: { cut: 1.6, blur: 1, wipe: 1, slice: 0.6, stretch: 0.6, assemble: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    mode: rng.pick(['duo', 'duo', 'tone']), // with a second colour out of register, or without
    ang: rng.range(15, 40) * rng.pick([1, -1]), // of the screen, degrees
    shape: rng.pick(['dot', 'dot', 'line']),
    speed: rng.range(0.4, 0.8),
    crop: rng.chance(0.35), // it may run off both sides of the frame
  }),

  buildUp: ({ cut }) => Math.max(settled(DOTS_GROW), cut.inDur),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, mode, crop } = cut.params
    const port = isPort(env)
    const set = { text: blockOfRows(cut.text, port ? 4 : 5), font, track: -0.02, lead: 0.98 }
    const room = [(crop ? 1.12 : 0.9) * W, (port ? 0.6 : 0.8) * H] as const
    const color = contrast(sc.fg, sc.bg) < 3 && contrast(lightOf(sc), sc.bg) >= 3 ? lightOf(sc) : sc.fg
    const block = { ...fitted(set, ...room, 0.7 * shortSide(env)), x: W / 2, y: H / 2, color }
    const { size } = block

    const second = firstOK([sc.accent, sc.accent2], (c) => c !== color && contrast(c, sc.bg) >= 1.6, sc.sub)
    const off = 0.045 * size
    if (mode === 'duo')
      mainDraw(env, { ...block, x: W / 2 + off, y: H / 2 + off, color: second, ghost: false })
    if (env.pass !== 'main') return mainDraw(env, block)

    const pitch = Math.max(6, 0.068 * size)
    const trace = () => traceScreen(env, set, block, pitch, cut.params)
    // Fattened, so that the dots at the letters' edges are whole.
    return through(env, trace, () => mainDraw(env, { ...block, ...fattened(0.5 * pitch, color) }))
  },
})

/** The character that stands for the lyric: its first kanji, or else its first letter. */
const bigCharacter = ({ text }: Pick<Cut, 'text'>): string | undefined => {
  const characters = [...strip(text)]
  const letter = (ch: string) => !isPunct(ch) && !isSmallKana(ch)
  return characters.find(isKanji) ?? characters.find(letter) ?? characters[0]
}

type Contours = { fb: FontKey; side: number; rings: number; speed: number }

/** The huge character, hollow, and lines about it: each is the rim of a broad stroke, outermost first. */
const drawContours = (
  env: DrawEnv,
  character: string,
  colour: string,
  there: number,
  { fb, side, rings, speed }: Contours,
) => {
  const { ctx, W, H, sc, lt, ltb } = env
  const port = isPort(env)
  const big = Math.min(0.95 * H, (port ? 1.05 : 0.7) * W)
  const step = 0.03 * big
  const [x, y] = [W * (0.5 + side * (port ? 0.12 : 0.2)), H / 2]
  const line = Math.max(1.2, 0.0028 * big)
  const flown = wrap(ltb * speed, 1)
  saved(ctx, () => {
    ctx.font = fontCSS(fb, big)
    ctx.textAlign = 'center'
    ctx.textBaseline = 'middle'
    ctx.lineJoin = 'round'
    const stroke = (width: number, c: string, a: number) => {
      ctx.lineWidth = width
      ctx.strokeStyle = c
      ctx.globalAlpha = a
      ctx.strokeText(character, x, y)
    }
    for (let k = rings; k > 0; k--) {
      const width = 2 * step * (k - 1 + flown) * E.outCubic(lt / 0.9) + 0.6 * step
      const a = (k === rings ? 1 - flown : 1) * (1 - 0.1 * k) * there
      if (a <= 0.01) continue
      stroke(width + line, colour, 0.8 * a)
      stroke(Math.max(0.1, width - line), sc.bg, 0.94 * there)
    }
    // Where a face's strokes overlap, their outlines would cross inside it: there the fill comes last.
    const crossing = strokesCross(ctx.font)
    if (crossing) stroke(2 * 1.6 * line, colour, there)
    ctx.fillStyle = sc.bg
    ctx.globalAlpha = 0.94 * there
    ctx.fillText(character, x, y)
    if (!crossing) stroke(1.6 * line, colour, there)
  })
}

/** Contour lines flow outward from one huge character, and the lyric stands small and solid beside it. */
export const contour = layout({
  name: '等高線',
  tags: ['calm', 'graphic', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 16,
  enterBias: { blur: 1.3, cut: 1.2, wipe: 1, slice: 0.6 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fb: rng.pick(fontsOf(style, ['display'])), // of the huge character
    side: rng.pick([1, -1]), // it stands on the right or on the left
    rings: rng.int(4, 6),
    speed: rng.range(0.25, 0.5), // lines a second
    col: rng.pick(['sub', 'accent', 'sub']),
    place: rng.pick(['low', 'center', 'low']),
  }),

  render(env) {
    const { W, H, cut, sc, pass } = env
    const { font, side, col, place } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const colour = col === 'accent' ? sc.accent : sc.sub
    const character = bigCharacter(cut)
    const there = presence(env, E.outCubic, 0.5)

    if (character && pass === 'main' && there > 0.01) drawContours(env, character, colour, there, cut.params)

    const set = {
      text: blockOfRows(cut.text, port ? 6 : 8),
      font,
      track: 0.06,
      lead: 1.25,
      color: sc.fg,
    }
    const block = fitted(set, (port ? 0.8 : 0.5) * W, 0.3 * H, 0.12 * short)
    const margin = 0.06 * W + widthOf(block) / 2
    const shown = mainDraw(env, {
      ...block,
      x: port ? W / 2 : clamp(W / 2 - side * 0.2 * W, margin, W - margin),
      y: H * (place === 'low' ? (port ? 0.78 : 0.7) : 0.5),
    })
    if (!shown) return null

    const small = 0.9 * copySize(env)
    const written = presence(env, E.outCubic, 0.4, 0.3)
    const { x0, x1, y0 } = shown
    const rule = y0 - 1.2 * small
    const brush = furniture(env, { size: small, track: 0.2 })
    brush.segs([[x0, rule, x0 + (x1 - x0) * written, rule]], colour, Math.max(1, 0.0015 * short), 0.8)
    brush.label(`${character}  ─  No.${lineNo(cut)}`, x0, rule - 1.1 * small, { alpha: written })
    return shown
  },
})
