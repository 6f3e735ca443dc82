/**
 * The lyric printed on something that is stuck on the frame: over crossing bands, on a sticker, on torn tape.
 */
import type { BBox, Cut, DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, E, needsSpaces, r, rr, rs, TAU } from '../../core'
import {
  type Brush,
  box,
  clipped,
  fastRow,
  fitted,
  furniture,
  gIn,
  glyphPts,
  isDark,
  kanaReading,
  lineNo,
  mainLines,
  miAt,
  placed,
  plateCol,
  plateHold,
  pointAt,
  type Rect,
  ramp,
  rectPts,
  remaining,
  restBox,
  rowPeriod,
  shortSide,
  singleSpaced,
  starPts,
  strip,
  styleFont,
  textOnPlate,
  widthOf,
  wrap,
} from '../../kit'
import { chunkText } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, splitLines, unionBB } from '../../text'

const PLATE = { from: 0.1, takes: 0.28 } // seconds; it is whole after half of them, and then settles

/** A band in each colour, one leaning either way; their copy runs in opposite directions. */
const drawBands = (
  env: DrawEnv<{ fb: FontKey; ang: number; speed: number; sep: string }>,
  colours: string[],
) => {
  const { ctx, W, H, cut, sc, lt, ltb } = env
  const { fb, ang, speed, sep } = cut.params
  const tall = W < H
  const short = shortSide(env)
  const left = remaining(env)
  const brush = furniture(env)
  const high = (tall ? 0.12 : 0.105) * short
  const length = 1.15 * Math.hypot(W, H)
  const row = { font: fb, size: 0.46 * high, track: 0.08 }
  const unit = `${singleSpaced(cut.lineText || cut.text)}\u3000${sep}\u3000`
  const period = rowPeriod(unit, fb, row.size, row.track)
  const text = unit.repeat(Math.min(40, Math.ceil((1.2 * length) / period) + 2))
  for (const [b, colour] of colours.entries()) {
    const shown = length * E.outExpo(ramp(lt, 0.08 * b, 0.5)) * left
    const x = b ? length / 2 - shown : -length / 2
    const run = wrap((b ? -1 : 1) * 0.12 * short * speed * ltb, period)
    placed(ctx, W / 2, H / 2, (b ? -1 : 1) * (tall ? ang + 16 : ang), 1, () => {
      brush.rects([[x, -high / 2, shown, high]], colour, 1, { ghosts: lt < 0.6 })
      clipped(ctx, x, -high / 2, shown, high, () =>
        fastRow(env, {
          ...row,
          text,
          x: -0.6 * length - period + run,
          y: 0,
          color: textOnPlate(colour, sc),
        }),
      )
    })
  }
}

/** The lyric's plate pops up in the middle: in a frame, in two, or over a shadow. */
const drawPlate = (env: DrawEnv, lyric: TextItem, kind: string, shadow: string) => {
  const { ctx, W, H, sc, lt } = env
  const { size } = lyric
  const { w, h } = restBox(lyric)
  const stuck = E.outBack(ramp(lt, PLATE.from, PLATE.takes), 1.6) * remaining(env)
  if (stuck <= 0) return
  const brush = furniture(env)
  const rect = (grown: number, off = 0): Rect => {
    const [pw, ph] = [w + 0.9 * size + grown, h + 0.7 * size + grown]
    return [off - pw / 2, off - ph / 2, pw, ph]
  }
  const width = Math.max(2, 0.035 * size)
  placed(ctx, W / 2, H / 2, 0, stuck, () => {
    if (kind === 'shadow') brush.rects([rect(0, 0.12 * size)], shadow)
    brush.rects([rect(0)], sc.bg)
    brush.frames([rect(0)], sc.fg, width)
    if (kind === 'double') brush.frames([rect(-2 * 2.6 * width)], sc.fg, 0.5 * width)
  })
}

/** Two diagonal bands of running copy cross behind the lyric's plate; each grows out of an end of its own. */
export const crossBands = layout({
  name: '交差帯',
  tags: ['graphic', 'pop', 'glitch'],
  fits: (n) => n >= 1 && n <= 14,
  busy: true,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    fb: rng.pick(fontsOf(style, ['body', 'display'])), // of the bands
    ang: rng.range(13, 22), // degrees
    plate: rng.pick(['box', 'double', 'shadow']),
    speed: rng.range(0.7, 1.2),
    swap: rng.chance(0.5), // the bands' colours
    sep: rng.pick(['／', '・', '\u3000', '×']), // between the repeats
  }),

  buildUp: ({ cut }) => Math.max(PLATE.from + PLATE.takes / 2, cut.inDur),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, plate, swap } = cut.params
    const tall = W < H
    const colours = [plateCol([sc.ink, sc.fg], sc), plateCol([sc.accent, sc.accent2, sc.sub], sc)]
    if (swap) colours.reverse()

    drawBands(env, colours)

    const set = { text: mainLines(env, cut.text, 9, 5), font, track: 0.04, lead: 1.12 }
    const look = { x: W / 2, y: H / 2, color: sc.fg, noHold: plateHold(env) }
    const lyric = fitted({ ...set, ...look }, (tall ? 0.66 : 0.5) * W, 0.24 * H, 0.17 * H)
    drawPlate(env, lyric, plate, colours[1])
    return mainDraw(env, lyric)
  },
})

interface Sticker {
  shape: 'circle' | 'burst' | 'pill' | 'rrect'
  w: number
  h: number
}

/** Fills a sticker about (x, y), `grown` beyond its edge on every side. */
const fillSticker = (
  brush: Brush,
  { shape, w, h }: Sticker,
  [x, y, grown]: readonly [x: number, y: number, grown: number],
  colour: string,
  a: number,
  ghosts = false,
) => {
  const [wide, high] = [w + 2 * grown, h + 2 * grown]
  const radius = Math.max(wide, high) / 2
  if (shape === 'circle') brush.dots([[x, y, radius]], colour, a, { ghosts })
  else if (shape === 'burst') {
    brush.polys([starPts(x, y, 1.08 * radius, 0.84 * 1.08 * radius, 16, 0)], colour, a, { ghosts })
  } else {
    const corner = shape === 'pill' ? high / 2 : 0.2 * Math.min(wide, high)
    brush.rects([[x - wide / 2, y - high / 2, wide, high, corner]], colour, a, { ghosts })
  }
}

/** Whether the round ends of a pill of w x h would cut into a glyph of the lyric about its middle. */
const overhangs = (lyric: TextItem, w: number, h: number): boolean => {
  const radius = Math.min(w, h) / 2
  return glyphPts(lyric).some((glyph) => {
    const across = Math.max(0, Math.abs(glyph.x) + glyph.w / 2 - (w / 2 - radius))
    const down = Math.max(0, Math.abs(glyph.y) + glyph.h / 2 - (h / 2 - radius))
    return Math.hypot(across, down) > radius + 0.2 * lyric.size // ink keeps off the corners of its box
  })
}

/** A sticker is slapped on: it comes down from above, turned a little further, and is pressed flat. */
const slap = (lt: number, from: number) => {
  const q = ramp(lt, from, 0.16)
  const dip = 0.06 * Math.sin(Math.PI * q)
  return { scale: 1 + 0.3 * (1 - q) ** 2 - dip, alpha: Math.min(1, 3 * q), turn: 14 * (1 - E.outCubic(q)) }
}

/** A sticker about the origin, in a rim; on a light ground it casts a shadow. */
const drawSticker = (env: DrawEnv, sticker: Sticker, rim: number, colour: string, a: number) => {
  const { sc } = env
  const dark = isDark(sc.bg)
  const brush = furniture(env).fainter(remaining(env))
  if (!dark) fillSticker(brush, sticker, [0.5 * rim, 0.7 * rim, rim], sc.fg, 0.22 * a)
  fillSticker(brush, sticker, [0, 0, rim], dark ? sc.fg : sc.bg, a, gIn(env))
  fillSticker(brush, sticker, [0, 0, 0], colour, a)
}

/** What the small stickers say: short words of the line and a few signs, but never the lyric itself. */
const stickerWords = (cut: Cut): string[] => {
  const own = strip(cut.text)
  const told = [...cut.words, kanaReading(own), ...chunkText(cut.lineText), `No.${lineNo(cut)}`, '♡', '!!']
  const words = new Set(told.map((word) => word?.trim() ?? ''))
  return [...words].filter((word) => word && glyphCount(word) <= 12 && strip(word) !== own)
}

/** Small stickers are slapped down in a ring round the lyric's, which is w x h, and avoid its `fill`. */
const drawSmallStickers = (
  env: DrawEnv<{ fs: FontKey; cnt: number; spin: number }>,
  { w, h, rim, fill, swell }: { w: number; h: number; rim: number; fill: string; swell: number },
) => {
  const { ctx, W, H, cut, sc, lt } = env
  const { fs, cnt, spin } = cut.params
  const { seed } = cut
  const brush = furniture(env).fainter(remaining(env))
  const pool = stickerWords(cut)
  const palette = [sc.accent, sc.ink, sc.accent2, sc.fg].map((colour) => plateCol([colour], sc))
  for (let k = 0; k < cnt; k++) {
    const { scale, alpha, turn } = slap(lt, 0.14 + 0.07 * k)
    if (!alpha) continue
    const text = pool[k % pool.length]
    const rounded = r(seed, k, 2) < 0.5
    const small = glyphCount(text) <= 2
    const shape = small ? (rounded ? 'circle' : 'burst') : rounded ? 'pill' : 'rrect'
    const print = {
      font: fs,
      size: clamp(shortSide(env) * rr(0.042, 0.06, seed, k, 3), 12, 80),
      track: 0.06,
    }
    const long = widthOf({ ...print, text })
    const wide = small ? Math.max(long, print.size) + 1.2 * print.size : long + print.size
    const high = small ? wide : 1.7 * print.size

    const angle = (TAU * k) / cnt + 0.35 * rs(seed, k, 4) + spin
    const [mx, my] = [0.05 * W + wide / 2, 0.06 * H + high / 2]
    const x = clamp(W / 2 + Math.cos(angle) * (w / 2 + 0.32 * wide), mx, W - mx)
    const y = clamp(H / 2 + Math.sin(angle) * (h / 2 + 0.4 * high), my, H - my)
    const colour = palette[k % 4] === fill ? palette[(k + 1) % 4] : palette[k % 4]
    placed(ctx, x, y, 18 * rs(seed, k, 5) + turn, scale * swell, () => {
      drawSticker(env, { shape, w: wide, h: high }, rim, colour, alpha)
      brush.label(text, 0, 0, { ...print, align: 'center', color: textOnPlate(colour, sc), alpha })
    })
  }
}

/** The lyric on a sticker that is slapped down over smaller ones with words of its line. */
export const stickerBomb = layout({
  name: 'ステッカー',
  tags: ['pop', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 12,
  treat: 'safe',
  enterBias: { cut: 2, pop: 1.2, slice: 0.4, wipe: 0.5, assemble: 0.4 },

  plan: (rng, { n }, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    fs: rng.pick(fontsOf(style, ['body', 'display'])), // of the small ones
    main:
      n <= 3
        ? rng.pick(['circle', 'burst', 'rrect'])
        : n <= 5
          ? rng.pick(['rrect', 'burst', 'pill'])
          : rng.pick(['rrect', 'pill']),
    cnt: rng.int(4, 6),
    rot: rng.range(-5, 5), // degrees
    spin: rng.range(0, 6), // where the ring of small ones begins, radians
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, main, rot } = cut.params
    const round = main === 'circle' || main === 'burst'
    const set = { text: mainLines(env, cut.text, 8, 5), font, track: 0.03, lead: 1.1, x: 0, y: 0 }
    const lyric = fitted(set, (W < H ? 0.64 : 0.5) * W, 0.26 * H, (round ? 0.15 : 0.19) * H)
    const { size } = lyric
    const block = restBox(lyric)
    const side = 1.02 * Math.max(block.w + 0.8 * size, block.h + 0.6 * size)
    const w = round ? side : block.w + 0.8 * size
    const h = round ? side : block.h + 0.6 * size

    const rim = Math.max(4, 0.09 * size)
    const fill = plateCol([sc.ink, sc.accent], sc)
    const swell = 1 + 0.08 * E.outCubic(pOut)
    drawSmallStickers(env, { w, h, rim, fill, swell })

    const { scale, alpha, turn } = slap(lt, 0.02)
    if (!alpha) return null
    // What hangs over a pill lies on the bare ground, where it vanishes.
    const shape = main === 'pill' && overhangs(lyric, w, h) ? 'rrect' : main
    placed(ctx, W / 2, H / 2, rot + turn, scale * swell, () =>
      drawSticker(env, { shape, w, h }, rim, fill, alpha),
    )
    const shown = placed(ctx, W / 2, H / 2, rot + turn, scale, () =>
      mainDraw(env, { ...lyric, color: textOnPlate(fill, sc), plate: fill, noHold: plateHold(env) }),
    )
    return shown && box((W - w) / 2, (H - h) / 2, (W + w) / 2, (H + h) / 2)
  },
})

interface Strip {
  x: number
  y: number
  tilt: number
  length: number
  high: number
  colour: string
  /** Tears each end in its own way. */
  k: number
  from: number
  takes: number
}

/** A strip of tape about the origin, its ends torn. */
const tapePts = (length: number, high: number, seed: number, k: number): Point[] => {
  const torn = (end: number, teeth: number) =>
    Array.from({ length: teeth }, (_, j): Point => {
      const i = j + 1
      const tooth = 0.09 * high * (i % 2 ? 1 : -0.3) * (0.6 + 0.8 * r(seed, k, i, end))
      return [end === 1 ? length / 2 + tooth : -length / 2 - tooth, high * (i / 7 - 0.5)]
    })
  const [topLeft, topRight, , lowLeft] = rectPts(-length / 2, -high / 2, length, high)
  return [topLeft, topRight, ...torn(1, 7), lowLeft, ...torn(2, 6).reverse()]
}

/** Unrolls a strip from its left end, with what `write` puts on it about the origin. */
const unrolled = (env: DrawEnv, band: Strip, ruled: boolean, write: () => BBox | null): BBox | null => {
  const { ctx, cut, sc, lt } = env
  const { x, y, tilt, length, high, colour, k, from, takes } = band
  const there = E.outCubic(ramp(lt, from, takes)) * (length + 2 * high)
  if (!there) return null
  return placed(ctx, x, y, tilt, 1, () =>
    clipped(ctx, -length / 2 - high, -2 * high, there, 4 * high, () => {
      const brush = furniture(env).fainter(remaining(env))
      brush.polys([tapePts(length, high, cut.seed, k)], colour, 0.9)
      const along = (middle: number, thick: number): Rect => {
        return [-length / 2, middle - thick / 2, length, thick]
      }
      const rules = [-2, -1, 0, 1, 2].map((j) => along((j * high) / 6, Math.max(1, 0.012 * high)))
      if (ruled) brush.rects(rules, textOnPlate(colour, sc), 0.07)
      const edges = [-0.46, 0.46].map((at) => along(at * high, 0.08 * high))
      brush.rects(edges, isDark(sc.bg) ? '#000000' : '#FFFFFF', 0.12)
      return write()
    }),
  )
}

/** The chunks that stand on strips of their own: at most four, and a long text in two. */
const strips = (env: DrawEnv): string[] => {
  const { W, H, cut } = env
  const words = cut.words.map((word) => word.trim()).filter(Boolean)
  if (words.length > 1) {
    const per = Math.ceil(words.length / 4)
    const joint = needsSpaces(cut.text) ? ' ' : ''
    const first = words.filter((_, i) => i % per === 0)
    return first.map((_, i) => words.slice(i * per, (i + 1) * per).join(joint))
  }
  const text = cut.text.trim()
  const n = glyphCount(text)
  return n > (W < H ? 5 : 9) ? splitLines(text, Math.ceil(n / 2)).split('\n') : [text]
}

/** When strip i of a stack unrolls and for how long, and when the text on it begins to come; in seconds. */
const stackTimes = (i: number) => ({ from: 0.03 + 0.12 * i, takes: 0.3, written: 0.05 + 0.12 * i })
const SINGLE_TIMES = { from: 0.06, takes: 0.34, written: 0.1 }

/** How the lyric is printed on tape of a colour, and how small print is. */
const onTape = (env: DrawEnv, plate: string) => ({
  color: textOnPlate(plate, env.sc),
  plate,
  noHold: plateHold(env),
})
const smallPrintOn = (env: DrawEnv, plate: string): Brush =>
  furniture(env, { align: 'center', color: textOnPlate(plate, env.sc) }).fainter(remaining(env))

/** As if it lay level. */
const boxOfStrip = ({ x, y, length, high }: Strip): BBox =>
  box(x - length / 2, y - high / 2, x + length / 2, y + high / 2)

/** A strip for each chunk, one under another, tilted by turns; every third has the `second` colour. */
const drawStack = (
  env: DrawEnv<{ font: FontKey; ang: number; lines: boolean }>,
  colour: string,
  second: string,
) => {
  const { W, H, cut } = env
  const { font, ang, lines } = cut.params
  const { seed } = cut
  const texts = strips(env)
  const n = texts.length
  const widths = texts.map((text) => widthOf({ text, font, size: 1, track: 0.05 }))
  const size = Math.min((0.72 * W) / Math.max(1, ...widths), (0.62 * H) / 1.75 / n, 0.17 * shortSide(env))
  const high = 1.5 * size
  const boxes = texts.map((text, i) => {
    const { written, ...times } = stackTimes(i)
    const band = {
      x: W / 2 + 0.05 * W * rs(seed, i, 3),
      y: H / 2 + (i - (n - 1) / 2) * 1.12 * high,
      tilt: (i % 2 ? -0.45 : 0.45) * Math.abs(ang) + 1.5 * rs(seed, i, 4),
      length: (widths[i] + 1.2) * size,
      high,
      colour: i % 3 === 1 ? second : colour,
      k: i,
      ...times,
    }
    const set = { text, font, size, track: 0.05, x: 0, y: 0, mi: miAt(env, written) }
    const shown = unrolled(env, band, lines, () => mainDraw(env, { ...set, ...onTape(env, band.colour) }))
    return shown && boxOfStrip(band)
  })
  return boxes.reduce<BBox | null>(unionBB, null)
}

/** A narrow strip with the whole line runs across under the lyric's. */
const drawCrossStrip = (
  env: DrawEnv,
  { tilt, length, high }: Strip,
  colour: string,
  font: FontKey,
  ruled: boolean,
) => {
  const { W, H, cut } = env
  const text = singleSpaced(cut.lineText || cut.text)
  const copy = { font, size: 0.26 * high, track: 0.1 }
  const across = {
    x: W / 2 + 0.15 * length,
    y: H / 2 + 0.1 * high,
    tilt: -2.4 * tilt,
    length: Math.min(0.9 * Math.hypot(W, H), 1.3 * widthOf({ ...copy, text }) + 6 * copy.size),
    high: 0.5 * high,
  }
  unrolled(env, { ...across, colour, k: 9, from: 0, takes: 0.4 }, ruled, () => {
    smallPrintOn(env, colour).label(text, 0, 0, copy)
    return null
  })
}

/** A short piece with the reading or the line's number is stuck over the end of the lyric's strip. */
const drawEndLabel = (env: DrawEnv, { tilt, length }: Strip, colour: string, em: number, ruled: boolean) => {
  const { W, H, cut, st } = env
  const text = kanaReading(cut.text)?.slice(0, 12) ?? `No.${lineNo(cut)}`
  // It would cover the last glyph if it grew with the number of lines, or stood further in.
  const own = 0.42 * 1.75 * em // of the height of a strip with one line
  const [x, y] = pointAt(W / 2, H / 2, tilt, length / 2 + 0.2 * own)
  const label = { x, y: y - 0.4 * own, tilt: tilt - 38 * Math.sign(tilt), length: 2.6 * own, high: own }
  unrolled(env, { ...label, colour, k: 5, from: 0.32, takes: 0.18 }, ruled, () => {
    const size = Math.min(0.34 * own, (1.6 * 0.7 * label.length) / Math.max(3, text.length))
    smallPrintOn(env, colour).label(text, 0, 0, { font: styleFont(st, 'mono'), size, track: 0.12 })
    return null
  })
}

/**
 * The lyric on torn adhesive tape that unrolls: one strip, one crossed by another, or a strip for each chunk.
 */
export const tape = layout({
  name: 'テープ',
  tags: ['pop', 'editorial', 'graphic'],
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',

  plan: (rng, { n, W, H }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    fs: rng.pick(fontsOf(style, ['body', 'serif'])), // of the strip across
    variant:
      n > 9 || (H > W && n > 5)
        ? rng.pick(['stack', 'stack', 'single'])
        : rng.pick(['single', 'cross', 'stack']),
    ang: rng.range(4, 11) * rng.pick([1, -1]), // degrees
    col: rng.pick(['accent', 'ink', 'accent']),
    piece: rng.chance(0.75), // a label stuck over the end
    lines: rng.chance(0.6), // ruled
  }),

  buildUp(env) {
    const { params, inDur } = env.cut
    const { from, takes, written } =
      params.variant === 'stack' ? stackTimes(strips(env).length - 1) : SINGLE_TIMES
    return Math.max(from + 0.6 * takes, written + inDur) // the rest of the time unrolls the bare end
  },

  render(env) {
    const { W, H, cut, sc } = env
    const { font, fs, variant, ang, col, piece, lines } = cut.params
    const colour = plateCol(col === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent], sc)
    const second = plateCol([col === 'accent' ? sc.ink : sc.accent, sc.fg], sc)
    if (variant === 'stack') return drawStack(env, colour, second)

    const set = { text: mainLines(env, cut.text, 11, 6), font, track: 0.05, lead: 1.15, x: 0, y: 0 }
    const lyric = fitted(set, 0.7 * W, 0.3 * H, 0.17 * H)
    const { w, h } = restBox(lyric)
    const high = h + 0.75 * lyric.size
    const length = w + 1.6 * lyric.size
    const middle = { x: W / 2, y: H / 2 }
    const main = { ...middle, tilt: ang, length, high, colour, k: 0, ...SINGLE_TIMES }

    if (variant === 'cross') drawCrossStrip(env, main, second, fs, lines)
    const shown = unrolled(env, main, lines, () =>
      mainDraw(env, { ...lyric, ...onTape(env, colour), mi: miAt(env, main.written) }),
    )
    if (piece) drawEndLabel(env, main, second, lyric.size, lines)
    return shown && boxOfStrip(main)
  },
})
