/** The lyric as a sign that is switched on: in neon tubes, in the dots of a display. */
import type { BBox, Cut, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, contrast, E, lum, mix, r, rgba, saved } from '../../core'
import {
  arrivalOf,
  box,
  cached,
  caption,
  faceCache,
  firstOK,
  fitted,
  furniture,
  type GlyphPoint,
  glyphPts,
  isDark,
  kanaReading,
  type LineStyle,
  mainLines,
  miAt,
  painted,
  pathDisc,
  presence,
  ramp,
  remaining,
  restBox,
  shortSide,
  styleFont,
  textOnPlate,
  wholeLine,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { entryOf } from '../../registry'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'

const SPUTTER = 0.32 // seconds
const TUBE_WAIT = 0.4 // staggers from glyph to glyph

const switchedOnAt = ({ seed }: Cut, i: number): number => 0.04 + 0.28 * r(seed, i, 5)

/** How bright tube i is, 0 to 1, that is switched on at `from`: it sputters, then burns, and may flicker. */
const glowing = ({ cut, lt, step }: DrawEnv, i: number, from: number, flickers: boolean): number => {
  const t = lt - from
  if (t < 0) return 0
  if (t < SPUTTER) return r(cut.seed, i, step, 3) < 0.25 + 2 * t ? 1 : 0.12
  return flickers && !cut.frozen && r(cut.seed, i, Math.floor(step / 2), 4) < 0.007 ? 0.2 : 1
}

/** The lines about a sign, from (x0, y0) to (x1, y1). */
const signFrame = (kind: string, x0: number, y0: number, x1: number, y1: number, size: number): Point[][] => {
  if (kind === 'under') {
    return [
      [
        [x0 + (0.55 * size) / 2, y1],
        [x1 - (0.55 * size) / 2, y1],
      ],
    ]
  }
  const arm = 0.5 * size
  return [x0, x1].flatMap((x) =>
    [y0, y1].map((y): Point[] => [
      [x, y === y0 ? y + arm : y - arm],
      [x, y],
      [x === x0 ? x + arm : x - arm, y],
    ]),
  )
}

interface Neon {
  size: number
  color: string
  /** The bright line in the middle of a tube. */
  core: string
  glow: { color: string; blur: number }
  flick: boolean
}

/** Draws one glyph as a tube with its core. Strokes that fly about need a fill: they are solid meanwhile. */
const drawTube = (env: DrawEnv, { ch, i, x, y }: GlyphPoint, font: FontKey, sign: Neon): BBox | null => {
  const { cut, sc, pIn, pOut } = env
  const { size, color, core, glow, flick } = sign
  const alpha = glowing(env, i, switchedOnAt(cut, i), flick)
  if (!alpha) return null
  const glyph = { text: ch, font, size, x, y, color, alpha, mi: TUBE_WAIT * i }
  const gathering = pIn < 1 && entryOf('enter', cut.enter)?.pieces
  const scattering = pOut > 0 && entryOf('exit', cut.exit)?.pieces
  if (gathering || scattering) return mainDraw(env, { ...glyph, shadow: glow })

  const burns = alpha > 0.5
  const wide = Math.max(1.5, size * (isDark(sc.bg) ? 0.05 : 0.06))
  const fine = Math.max(1, 0.018 * size)
  const shown = mainDraw(env, { ...glyph, fill: false, stroke: wide, shadow: burns ? glow : undefined })
  mainDraw(env, { ...glyph, fill: false, stroke: fine, color: core, alpha: burns ? 1 : 0.3, ghost: false })
  return shown
}

/** The tube about the lyric's box, and the small print that glows under it. */
const drawSignFrame = (env: DrawEnv, around: BBox, kind: string, subline: string | null, sign: Neon) => {
  const { ctx, sc, st, pass, scale } = env
  const { size, color, core, glow, flick } = sign
  const lit = glowing(env, 99, 0.22, flick) * remaining(env)
  if (!lit) return
  const [x0, y0] = [around.x0 - 0.55 * size, around.y0 - 0.42 * size]
  const [x1, y1] = [around.x1 + 0.55 * size, around.y1 + 0.42 * size]
  const brush = furniture(env).fainter(lit)
  const stroke = (light: string, lw: number, style?: LineStyle) => {
    if (kind === 'box') brush.frames([[x0, y0, x1 - x0, y1 - y0, 0.3 * size]], light, lw, 1, style)
    else brush.strokes(signFrame(kind, x0, y0, x1, y1, size), light, lw, 1, style)
  }
  const width = Math.max(1.5, 0.035 * size)
  saved(ctx, () => {
    if (pass === 'main') {
      ctx.shadowColor = glow.color
      ctx.shadowBlur = 0.8 * glow.blur * scale
    }
    stroke(color, width, { ghosts: true })
  })
  stroke(core, 0.35 * width)
  if (!subline) return

  const small = clamp(0.2 * size, 12, 34)
  const second = firstOK([sc.accent2, sc.fg], (c) => c !== color && contrast(c, sc.bg) >= 2, sc.sub)
  caption(env, {
    text: subline,
    font: styleFont(st, 'mono'),
    size: small,
    track: 0.3,
    x: (x0 + x1) / 2,
    y: y1 + 1.6 * small,
    color: second,
    shadow: { color: rgba(second, 0.9), blur: 0.6 * small },
    alpha: lit * glowing(env, 98, 0.4, flick),
  })
}

/**
 * The lyric in neon tubes that sputter as they are lit, in a neon frame, often with a line of small print.
 */
export const neon = layout({
  name: 'ネオン',
  tags: ['calm', 'emotional'],
  fits: (n) => n >= 1 && n <= 14,
  treat: false,
  enterBias: { flicker: 2.6, blur: 1.4, cut: 1.3, assemble: 0.3, slice: 0.5, scramble: 0.6 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    tube: rng.pick(['accent', 'accent', 'accent2', 'fg']),
    frame: rng.pick(['box', 'under', 'bracket', 'none']),
    flick: rng.chance(0.75),
    sub: rng.chance(0.5), // small print under the frame
  }),

  buildUp(env) {
    const n = glyphCount(env.cut.text)
    const burning = Array.from({ length: n }, (_, i) => switchedOnAt(env.cut, i) + SPUTTER)
    return Math.max(...burning, arrivalOf(env, TUBE_WAIT * (n - 1)))
  },

  render(env) {
    const { W, H, cut, sc } = env
    const { font, tube, frame, flick, sub } = cut.params
    const { bg, fg, accent, accent2 } = sc
    const set = { text: mainLines(env, cut.text, 9, 5), font, track: 0.08, lead: 1.25, x: W / 2, y: H / 2 }
    const usual = fitted(set, 0.72 * W, 0.34 * H, 0.19 * H)
    // Leaves the frame room.
    const size = Math.min(usual.size, (0.9 * W) / (restBox(usual).w / usual.size + 1.1))

    const dark = isDark(bg)
    const wanted = { accent: [accent, accent2], accent2: [accent2, accent], fg: [fg, accent] }[tube]
    const color = firstOK(wanted, (c) => contrast(c, bg) >= 2.2, fg)
    const core = mix(color, '#FFFFFF', dark ? 0.72 : 0.35)
    const glow = { color: rgba(color, dark ? 0.95 : 0.55), blur: Math.min(60, size * (dark ? 0.24 : 0.14)) }
    const sign = { size, color, core, glow, flick }

    const shown = glyphPts({ ...usual, size })
      .map((glyph) => drawTube(env, glyph, font, sign))
      .reduce(unionBB, null)
    const subline = sub ? (kanaReading(cut.text) ?? wholeLine(cut)) : null
    if (shown && frame !== 'none') drawSignFrame(env, shown, frame, subline, sign)
    return shown
  },
})

interface Dots {
  /** Dots a glyph. */
  em: number
  cols: number
  rows: number
  lit: [column: number, row: number][]
  /** Somewhere strokes have run together into a solid patch. */
  clogged: boolean
}

const samples = faceCache<Dots>(40)
const FINE = 4 // pixels a dot
const LEAD = 1.3
const TYPE = 0.94 // the size of the type, × the dots of a glyph

/** How much of a dot is covered, 0 to 1. */
const coverage = ({ data, width }: ImageData, column: number, row: number): number => {
  let alpha = 0
  for (let y = row * FINE; y < (row + 1) * FINE; y++) {
    for (let x = column * FINE; x < (column + 1) * FINE; x++) alpha += data[4 * (y * width + x) + 3]
  }
  return alpha / FINE ** 2 / 255
}

/** Whether a square of dots is lit anywhere that is thicker than the face's strokes, even where they meet. */
const hasPatch = (lit: Dots['lit'], font: FontKey): boolean => {
  const on = new Set(lit.map(String))
  const steps = Array.from({ length: font === 'dot' ? 5 : 6 }, (_, i) => i)
  return lit.some(([column, row]) =>
    steps.every((i) => steps.every((j) => on.has(`${column + i},${row + j}`))),
  )
}

/** Which dots show a text on a display of `em` dots a glyph. */
const dotsOf = (env: DrawEnv, text: string, font: FontKey, em: number): Dots =>
  samples.getOrMake(`${text}|${font}|${em}|${env.plan.typeset}`, () => {
    const set = { text, font, size: TYPE * em * FINE, lead: LEAD }
    const { w, h } = measure({ ...set, x: 0, y: 0 })
    const cols = Math.ceil(w / FINE) + 2
    const rows = Math.ceil(h / FINE) + 2
    const [wide, high] = [cols * FINE, rows * FINE]
    const print = painted(wide, high, (ctx) => {
      const plain = { ctx, pass: 'main', hideText: false, glyphLog: null } as const
      env.derive(plain).draw({ ...set, x: wide / 2, y: high / 2, color: '#FFFFFF', noWeight: true })
    })
    const pixels = print.getContext('2d')!.getImageData(0, 0, wide, high)
    const dots = Array.from({ length: cols * rows }, (_, i): Dots['lit'][number] => [
      i % cols,
      Math.floor(i / cols),
    ])
    const lit = dots.filter((dot) => coverage(pixels, ...dot) > 0.38)
    return { em, cols, rows, lit, clogged: hasPatch(lit, font) }
  })

/**
 * The text on its display. Dense kanji and hangul clog to blocks that nobody can read: they get finer dots.
 */
const displayOf = (env: DrawEnv, text: string, font: FontKey): Dots => {
  const longest = Math.max(1, ...text.split('\n').map(glyphCount))
  const em = clamp(Math.floor((0.86 * env.W) / (0.011 * shortSide(env) * longest)), 10, 16)
  const usual = dotsOf(env, text, font, em)
  return usual.clogged ? dotsOf(env, text, font, 26) : usual
}

/** A dot that is off, in a cell of `side` pixels. */
const dotTile = (colour: string, shape: string, side: number) =>
  cached(`display dot|${colour}|${shape}|${side}`, () =>
    painted(side, side, (pen) => {
      pen.fillStyle = colour
      if (shape === 'square') pen.fillRect(0.1 * side, 0.1 * side, 0.8 * side, 0.8 * side)
      else pathDisc(pen, side / 2, side / 2, 0.38 * side)
      pen.fill()
    }),
  )

/** Where a display's dots are, how far apart, and the colours of its ground and of a lit dot. */
interface Display {
  x0: number
  y0: number
  wide: number
  high: number
  pitch: number
  ground: string
  color: string
}

/** The display before anything is lit: its panel, and faint dots that are uncovered from the left. */
const drawUnlitDisplay = (env: DrawEnv<{ panel: boolean; shape: string }>, display: Display) => {
  const { ctx, cut, lt, scale } = env
  const { panel, shape } = cut.params
  const { x0, y0, wide, high, pitch, ground, color } = display
  const brush = furniture(env).fainter(presence(env, E.outExpo, 0.3))
  const margin = 1.2 * pitch
  const plate = [x0 - margin, y0 - margin, wide + 2 * margin, high + 2 * margin, margin] as const
  if (panel) {
    brush.rects([plate], ground)
    brush.frames([plate], mix(ground, color, 0.3), Math.max(1, 0.12 * pitch))
  }
  const unlit = dotTile(mix(ground, color, 0.13), shape, 2 * Math.ceil(pitch * scale))
  const dots = ctx.createPattern(unlit, 'repeat')!
  const zoom = pitch / unlit.width
  dots.setTransform({ a: zoom, d: zoom, e: x0, f: y0 })
  env.rect(x0, y0, wide * ramp(lt, 0, 0.3), high, dots, brush.a)
}

const LIT_FROM = 0.12 // seconds
const lighting = ({ dur }: Cut): number => clamp(0.3 * dur, 0.25, 0.7)

/** The lyric on a display of round or square dots, lit column by column, one by one, or as it scrolls in. */
export const dotMatrix = layout({
  name: 'ドット表示',
  tags: ['graphic', 'glitch', 'pop'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 12,
  treat: false,
  enterBias: { cut: 2.5, flicker: 1.6, scramble: 0.2, assemble: 0.2, type: 1.2 },

  plan: (rng) => ({
    font: rng.pick(['dot', 'gothic_black', 'dot']),
    reveal: rng.pick(['sweep', 'sweep', 'scroll', 'random']),
    panel: rng.chance(0.7),
    col: rng.pick(['accent', 'accent', 'fg']),
    shape: rng.pick(['round', 'round', 'square']),
  }),

  buildUp: ({ cut }) => LIT_FROM + Math.max(lighting(cut), cut.inDur),

  render(env) {
    if (env.pass !== 'main') return null // the display casts no colour ghosts
    const { ctx, W, H, cut, sc, lt } = env
    const { font, reveal, panel, col, shape } = cut.params
    const { bg, fg, ink, accent, accent2 } = sc
    const text = mainLines(env, cut.text, 8, 4)
    const { em, cols, rows, lit } = displayOf(env, text, font)
    const pitch = Math.min((0.88 * W) / cols, (0.62 * H) / rows)
    const [wide, high] = [cols * pitch, rows * pitch]
    const [x0, y0] = [(W - wide) / 2, (H - high) / 2]

    const board = isDark(bg) ? mix(bg, fg, 0.05) : lum(fg) < lum(ink) ? fg : ink
    const ground = panel ? board : bg
    const wanted = [sc[col], accent, fg, accent2, bg]
    const color = firstOK(wanted, (c) => contrast(c, ground) >= 2.5, textOnPlate(ground, sc))

    drawUnlitDisplay(env, { x0, y0, wide, high, pitch, ground, color })

    const e = ramp(lt, LIT_FROM, lighting(cut))
    const shift = reveal === 'scroll' ? Math.round((1 - E.outCubic(e)) * cols) : 0
    const front = reveal === 'sweep' ? e * (cols + 4) - 2 : cols
    const trace = (cells: Dots['lit']) => {
      ctx.beginPath()
      for (const [column, row] of cells) {
        const [x, y] = [x0 + (column + shift + 0.5) * pitch, y0 + (row + 0.5) * pitch]
        if (shape === 'round') pathDisc(ctx, x, y, 0.38 * pitch)
        else ctx.rect(x - 0.4 * pitch, y - 0.4 * pitch, 0.8 * pitch, 0.8 * pitch)
      }
    }
    const on = lit.filter(([column, row]) => {
      if (reveal === 'random' && r(cut.seed, column, row, 7) > 1.05 * e) return false
      return column + shift < cols && column <= front
    })
    const set = { text, font, size: TYPE * em * pitch, lead: LEAD, color }
    const shown = saved(ctx, () => {
      trace(on)
      ctx.clip()
      // The outline fills the dots that a thin stroke only touches.
      const place = { x: W / 2 + shift * pitch, y: H / 2 }
      const look = { stroke: 0.9 * pitch, strokeUnder: true, noHold: true, ghost: false }
      return mainDraw(env, { ...set, ...place, ...look, mi: miAt(env, LIT_FROM) })
    })
    if (reveal === 'sweep' && e > 0 && e < 1) {
      trace(lit.filter(([column]) => column === Math.floor(front)))
      ctx.fillStyle = fg
      ctx.globalAlpha = 0.9 * remaining(env)
      ctx.fill()
      ctx.globalAlpha = 1
    }
    return shown && box(x0, y0, x0 + wide, y0 + high)
  },
})
