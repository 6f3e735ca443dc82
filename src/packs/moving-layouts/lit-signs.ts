/** The lyric as a sign that is switched on: in neon tubes, in the dots of a display. */
import type { DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, contrast, E, lum, mix, r, rgba, saved } from '../../core'
import { combineChar, HIDDEN } from '../../glyphs'
import {
  box,
  cached,
  caption,
  faceCache,
  firstOK,
  fitted,
  furniture,
  inPieces,
  isDark,
  kanaReading,
  mainLines,
  miAt,
  painted,
  pathDisc,
  presence,
  ROUND,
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
import { fontsOf } from '../../styles'
import { glyphCount, measure } from '../../text'

/** How bright tube i is, 0 to 1, that is switched on at `from`: it sputters, then burns, and may flicker. */
const glowing = ({ cut, lt, step }: DrawEnv, i: number, from: number, flickers: boolean): number => {
  const t = lt - from
  if (t < 0) return 0
  if (t < 0.32) return r(cut.seed, i, step, 3) < 0.25 + 2 * t ? 1 : 0.12
  return flickers && r(cut.seed, i, Math.floor(step / 2), 4) < 0.007 ? 0.2 : 1
}

/** The lines about a sign, from (x0, y0) to (x1, y1). */
const signFrame = (kind: string, x0: number, y0: number, x1: number, y1: number, size: number): Point[][] => {
  if (kind === 'under') {
    return [
      [
        [x0 + 0.27 * size, y1],
        [x1 - 0.27 * size, y1],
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

  render(env) {
    const { W, H, cut, sc, st } = env
    const { font, tube, frame, flick, sub } = cut.params
    const { bg, fg, accent, accent2 } = sc
    const set = { text: mainLines(env, cut.text, 9, 5), font, track: 0.08, lead: 1.25, x: W / 2, y: H / 2 }
    const usual = fitted(set, 0.72 * W, 0.34 * H, 0.19 * H)
    const size = Math.min(usual.size, (0.9 * W) / (restBox(usual).w / usual.size + 1.1)) // leaves the frame room
    const block = { ...usual, size }

    const dark = isDark(bg)
    const color = firstOK([sc[tube], accent, accent2], (c) => contrast(c, bg) >= 2.2, fg)
    const core = mix(color, '#FFFFFF', dark ? 0.72 : 0.35)
    const blur = Math.min(60, size * (dark ? 0.24 : 0.14))
    const shadow = { color: rgba(color, dark ? 0.95 : 0.55), blur }
    const wide = Math.max(1.5, size * (dark ? 0.05 : 0.06))
    const fine = Math.max(1, 0.018 * size)

    // All tubes are one item, for the glow is dear. Strokes that fly about need a fill.
    const solid = inPieces(env, { delay: 0 })
    const tubes = { ...block, color, shadow, fill: solid, stroke: solid ? 0 : wide }
    const switchOn = (least: number) => (_env: DrawEnv, it: TextItem) => {
      const moving = it.charFn
      const lights = (i: number) => {
        const a = glowing(env, i, 0.04 + 0.28 * r(cut.seed, i, 5), flick)
        return a ? { a: Math.max(least, a) } : HIDDEN
      }
      it.charFn = combineChar(moving ? [moving, lights] : [lights])
    }
    const { x0: left, y0: top, x1: right, y1: bottom } = restBox(block)
    const shown = mainDraw(env, { ...tubes, pre: switchOn(0) })
    if (!solid) {
      mainDraw(env, { ...block, color: core, stroke: fine, fill: false, ghost: false, pre: switchOn(0.3) })
    }
    const lit = glowing(env, 99, 0.22, flick) * remaining(env)
    if (!shown || frame === 'none' || !lit) return shown

    const [x0, y0] = [left - 0.55 * size, top - 0.42 * size]
    const [x1, y1] = [right + 0.55 * size, bottom + 0.42 * size]
    const brush = furniture(env)
    const stroke = (colour: string, width: number, a: number, ghosts = false) => {
      const style = { ...ROUND, ghosts }
      if (frame === 'box') {
        brush.frames([[x0, y0, x1 - x0, y1 - y0, 0.3 * size]], colour, width, a * lit, style)
      } else brush.strokes(signFrame(frame, x0, y0, x1, y1, size), colour, width, a * lit, style)
    }
    const width = Math.max(1.5, 0.035 * size)
    // It glows in wider and wider strokes: a blur would have to cover all that it encloses.
    for (let k = 1; k < 10; k++) stroke(color, width + 0.2 * blur * k, (dark ? 0.014 : 0.008) * (10 - k))
    stroke(color, width, 1, true)
    stroke(core, 0.35 * width, 1)

    const text = kanaReading(cut.text) ?? wholeLine(cut)
    if (sub && text) {
      const small = clamp(0.2 * size, 12, 34)
      const second = firstOK([accent2, fg], (c) => c !== color && contrast(c, bg) >= 2, sc.sub)
      caption(env, {
        text,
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
    return shown
  },
})

interface Dots {
  cols: number
  rows: number
  lit: [column: number, row: number][]
  /** From the display's middle to the text's, in dots. */
  dx: number
  dy: number
}

const samples = faceCache<Dots>('dot samples', 40)
const FINE = 4 // pixels a dot
const LEAD = 1.25 // whole dots at 16 a glyph, which is what the dot face is drawn for

/** How much of every dot a text covers, 0 to 1, when it is moved by whole pixels: row by row. */
const coverage = ({ data, width }: ImageData, cols: number, rows: number, dx: number, dy: number): number[] =>
  Array.from({ length: cols * rows }, (_, i) => {
    const first = ((Math.floor(i / cols) * FINE + dy) * width + (i % cols) * FINE + dx) * 4 + 3
    let sum = 0
    for (let y = 0; y < FINE; y++) for (let x = 0; x < FINE; x++) sum += data[first + (y * width + x) * 4]
    return sum / FINE ** 2 / 255
  })

/** Which dots show a text on a display of `em` dots a glyph. */
const dotsOf = (env: DrawEnv, text: string, font: FontKey, em: number): Dots =>
  samples.getOrMake(`${text}|${font}|${em}|${env.plan.typeset}`, () => {
    const set = { text, font, size: em * FINE, lead: LEAD }
    const { w, h } = measure({ ...set, x: 0, y: 0 })
    const cols = Math.ceil(w / FINE) + 2
    const rows = Math.ceil(h / FINE) + 2
    const [wide, high] = [(cols + 1) * FINE, (rows + 1) * FINE]
    const print = painted(wide, high, (ctx) => {
      const plain = { ctx, pass: 'main', hideText: false, glyphLog: null } as const
      env.derive(plain).draw({ ...set, x: wide / 2, y: high / 2, color: '#FFFFFF', noWeight: true })
    })
    const pixels = print.getContext('2d')!.getImageData(0, 0, wide, high)

    // Strokes that lie across two rows of dots would light both: it is moved to where they fall into one.
    const moves = Array.from({ length: FINE ** 2 }, (_, i) => {
      const [x, y] = [i % FINE, Math.floor(i / FINE)]
      const covered = coverage(pixels, cols, rows, x, y)
      const clear = covered.reduce((sum, c) => sum + (c - 0.5) ** 2, 0)
      return { covered, clear, dx: 0.5 - x / FINE, dy: 0.5 - y / FINE }
    })
    const { covered, dx, dy } = moves.reduce((a, b) => (b.clear > a.clear ? b : a))
    const lit = covered.flatMap((c, i): Dots['lit'] => (c > 0.38 ? [[i % cols, Math.floor(i / cols)]] : []))
    return { cols, rows, lit, dx, dy }
  })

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

  render(env) {
    if (env.pass !== 'main') return null // the display casts no colour ghosts
    const { ctx, W, H, cut, sc, lt, scale } = env
    const { font, reveal, panel, col, shape } = cut.params
    const { bg, fg, ink, accent, accent2 } = sc
    const short = shortSide(env)
    const text = mainLines(env, cut.text, 8, 4)
    const longest = Math.max(1, ...text.split('\n').map(glyphCount))
    const em = font === 'dot' ? 16 : clamp(Math.floor((0.86 * W) / (0.008 * short * longest)), 16, 26)
    const { cols, rows, lit, dx, dy } = dotsOf(env, text, font, em)
    const pitch = Math.min((0.88 * W) / cols, (0.62 * H) / rows)
    const [wide, high] = [cols * pitch, rows * pitch]
    const [x0, y0] = [(W - wide) / 2, (H - high) / 2]

    const board = isDark(bg) ? mix(bg, fg, 0.05) : lum(fg) < lum(ink) ? fg : ink
    const ground = panel ? board : bg
    const wanted = [sc[col], accent, fg, accent2, bg]
    const color = firstOK(wanted, (c) => contrast(c, ground) >= 2.5, textOnPlate(ground, sc))

    const brush = furniture(env)
    brush.a = presence(env, E.outExpo, 0.3)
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

    const e = ramp(lt, 0.12, clamp(0.3 * cut.dur, 0.25, 0.7))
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
    const set = { text, font, size: em * pitch, lead: LEAD, color }
    const shown = saved(ctx, () => {
      trace(on)
      ctx.clip()
      // The outline fills the dots that a thin stroke only touches.
      const place = { x: W / 2 + (dx + shift) * pitch, y: H / 2 + dy * pitch }
      const look = { stroke: 0.9 * pitch, strokeUnder: true, noHold: true, ghost: false }
      return mainDraw(env, { ...set, ...place, ...look, mi: miAt(env, 0.12) })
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
