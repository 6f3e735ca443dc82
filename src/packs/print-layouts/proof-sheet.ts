import type { DrawEnv, Point } from '../../contract'
import { clamp, E, fmtTime, isKanji, isKata, isPunct, lerp, rs, TAU } from '../../core'
import {
  type Brush,
  furniture,
  type GlyphPoint,
  glyphPts,
  isPort,
  part,
  placed,
  plateCol,
  ramp,
  restBox,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount } from '../../text'
import { fittedLines } from './kit'

type Box = Record<'x0' | 'y0' | 'x1' | 'y1', number>

/** From the lyric to where the sheet is trimmed, × its size. */
const TRIM = 0.75

/**
 * What the printer trims the sheet by: two marks a corner, the inner one for the bleed, and a cross on every
 * side.
 */
const cropMarks = ({ x0, y0, x1, y1 }: Box, gap: number, length: number): Segment[] => {
  const end = gap + length
  const corners = [x0, x1].flatMap((x) =>
    [y0, y1].flatMap((y): Segment[] => {
      const [dx, dy] = [x === x0 ? -1 : 1, y === y0 ? -1 : 1]
      const [bleedX, bleedY] = [x + 0.8 * dx * gap, y + 0.8 * dy * gap]
      return [
        [x + dx * gap, y, x + dx * end, y],
        [x + 1.8 * dx * gap, bleedY, x + dx * end, bleedY],
        [x, y + dy * gap, x, y + dy * end],
        [bleedX, y + 1.8 * dy * gap, bleedX, y + dy * end],
      ]
    }),
  )
  const [cx, cy, out] = [(x0 + x1) / 2, (y0 + y1) / 2, gap + length / 2]
  const [along, across] = [0.9 * length, length / 2] // of the side, each way
  const arms = (x: number, y: number, dx: number, dy: number): Segment[] => [
    [x - dx, y, x + dx, y],
    [x, y - dy, x, y + dy],
  ]
  return [
    ...corners,
    ...[y0 - out, y1 + out].flatMap((y) => arms(cx, y, along, across)),
    ...[x0 - out, x1 + out].flatMap((x) => arms(x, cy, across, along)),
  ]
}

/** What the editor writes in the margin about a mark: leave it as it is, stress it, set it bold, keep it. */
const NOTES: Record<string, string> = { circle: 'ママ', wave: '強調', box: '太字', dots: 'イキ' }

interface Pen {
  brush: Brush
  color: string
  width: number
  /** The lyric's size. */
  size: number
  /** The face of the notes. */
  hand: string
}

/**
 * Draws a mark as far as e (0 to 1) on one glyph or on a run of them. Answers with where its leader begins.
 */
const drawMark = (
  { brush, color, width, size }: Pen,
  kind: string,
  run: GlyphPoint[],
  seed: number,
  e: number,
): Point => {
  const [first, last] = [run[0], run[run.length - 1]]
  const [x0, x1, y] = [first.x - first.w / 2, last.x + last.w / 2, first.y]
  const draw = (points: Point[], progress: number) => brush.stroke(part(points, 0, progress), color, width)
  if (kind === 'circle') {
    const { w, h } = first
    // It goes round a little more than once, and ends outside of where it began.
    const ring = Array.from({ length: 41 }, (_, i): Point => {
      const angle = -2.2 + (1.12 * TAU * i) / 40
      const swing = 1 + 0.05 * rs(seed, Math.floor(i / 4), 7) + (0.06 * i) / 40
      return [first.x + 0.72 * w * swing * Math.cos(angle), y + 0.66 * h * swing * Math.sin(angle)]
    })
    draw(ring, E.outCubic(1.6 * e))
    return [first.x + 0.5 * w, y - 0.55 * h]
  }
  if (kind === 'box') {
    const q = 0.14 * size
    const [left, right] = [x0 - q, x1 + q]
    const corners: Point[] = [
      [left, y - 0.62 * size],
      [right, y - 0.6 * size],
      [right - 0.2 * q, y + 0.6 * size],
      [left - 0.1 * q, y + 0.62 * size],
      [left, y - 0.7 * size],
    ]
    draw(corners, E.outCubic(1.5 * e))
    return corners[1]
  }
  if (kind === 'wave') {
    const wave = Array.from({ length: 31 }, (_, i): Point => {
      const along = ((x1 - x0) * i) / 30
      return [x0 + along, y + (0.66 + 0.06 * Math.sin(along / (0.18 * size))) * size]
    })
    draw(wave, E.inOutCubic(1.5 * e))
    return wave[30]
  }
  const dots = run.map(
    ({ x }, i) => [x, y + 0.7 * size, 1.2 * width * clamp(1.6 * e * run.length - i)] as const,
  )
  brush.dots(dots, color)
  return [x1, y + 0.7 * size]
}

/** The glyphs that mark `kind` goes on, which are then taken: the seed chooses among those that suit it. */
const chooseGlyphs = (glyphs: GlyphPoint[], taken: Set<number>, kind: string, seed: number, most: number) => {
  const free = glyphs.filter(({ i }) => !taken.has(i))
  const suited = free.filter(({ ch }) => (kind === 'circle' ? isKanji(ch) || isKata(ch) : !isPunct(ch)))
  const pool = suited.length ? suited : free
  const first = pool[seed % pool.length]
  const run = [first]
  while (kind !== 'circle' && run.length < most) {
    const next = glyphs[first.i + run.length]
    if (!next || next.li !== first.li || taken.has(next.i)) break
    run.push(next)
  }
  for (const { i } of run) taken.add(i)
  return run
}

/** A leader runs from mark i, with one bend, to its note: in the right margin or, in a tall frame, above. */
const drawMarginNote = (
  env: DrawEnv,
  pen: Pen,
  trim: Box,
  [x, y]: Point,
  i: number,
  text: string,
  e: number,
) => {
  const { W } = env
  const { brush, color, width, size, hand } = pen
  const own = Math.max(1.5 * smallSize(env), 0.42 * size)
  const textH = trim.y1 - trim.y0 - 2 * TRIM * size
  const port = isPort(env)
  const [noteX, noteY] = port
    ? [clamp(x + (i ? 2 : -2) * own, 0.1 * W, 0.85 * W), trim.y0 - 0.9 * size - 1.6 * own * i]
    : [
        Math.min(0.93 * W - 2.2 * own, trim.x1 + 0.7 * size + 0.4 * own * i),
        trim.y0 + (i ? 0.7 : 0.15) * textH,
      ]
  const bend: Point = port ? [x, (y + noteY) / 2] : [(x + noteX) / 2, y - 0.25 * size]
  const led = E.outCubic(1.4 * e - 0.4)
  brush.stroke(part([[x, y], bend, [noteX - 0.2 * own, noteY]], 0, led), color, 0.7 * width)
  brush.label(text, noteX, noteY, {
    font: hand,
    size: own,
    track: 0,
    color,
    rot: -4,
    alpha: ramp(led, 0.6, 0.4),
  })
}

/** The stamp of the last proof. */
const drawApproval = ({ cut, st }: DrawEnv, { brush, color }: Pen, side: number) => {
  const [w, h] = [1.25 * side, 0.72 * side]
  const frame = (inset: number) => [inset - w / 2, inset - h / 2, w - 2 * inset, h - 2 * inset] as const
  const print = { align: 'center', color, alpha: 0.9 } as const
  brush.frames([[...frame(0), 0.08 * side]], color, Math.max(2, 0.05 * side), 0.9)
  brush.frames([[...frame(0.07 * side), 0.05 * side]], color, Math.max(1, 0.02 * side), 0.9)
  brush.label('校了', 0, -0.06 * side, {
    ...print,
    font: styleFont(st, 'serif'),
    size: 0.36 * side,
    track: 0.2,
  })
  brush.label(fmtTime(cut.start), 0, 0.2 * side, { ...print, size: 0.12 * side, track: 0 })
}

/**
 * The lyric as a printer's proof: crop marks, corrections in red pen with notes in the margin, and a stamp.
 */
export const proofread = layout({
  name: '校正刷り',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 20,
  enterBias: { type: 1.4, blur: 1.2, cut: 1.2 },

  plan(rng, _input, style) {
    const first = rng.pick(['circle', 'circle', 'box'])
    const second = rng.pick(['circle', 'wave', 'box', 'dots'].filter((kind) => kind !== first))
    return {
      marks: [first, second],
      font: rng.pick(fontsOf(style, ['serif', 'serif', 'display'])),
      pen: rng.chance(0.6) ? 'klee' : rng.pick(fontsOf(style, ['body'])),
      stamp: rng.chance(0.65),
      tombo: rng.chance(0.8), // crop marks
      g1: rng.int(0, 99), // the glyphs of the first and the second mark
      g2: rng.int(0, 99),
      rot: rng.range(-8, 8), // the stamp's
    }
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { marks, font, pen: hand, stamp, tombo, g1, g2, rot } = cut.params
    const port = isPort(env)
    const small = smallSize(env)
    const set = { text: cut.text, font, lead: 1.45, track: 0.06, color: sc.fg }
    const room = port ? [0.7 * W, 0.34 * H] : [0.62 * W, 0.4 * H]
    const block = fittedLines(set, room[0], room[1], port ? 5 : 3, 0.14 * shortSide(env))
    const { size } = block
    const lyric = { ...block, x: port ? W / 2 : 0.44 * W, y: port ? 0.52 * H : H / 2 }
    const text = restBox(lyric)
    const pad = TRIM * size
    const trim = { x0: text.x0 - pad, y0: text.y0 - pad, x1: text.x1 + pad, y1: text.y1 + pad }

    const brush = furniture(env).fainter(1 - E.outCubic(1.15 * pOut))
    const there = E.outCubic(ramp(lt, 0, 0.5))
    if (tombo) {
      const lines = cropMarks(trim, 0.18 * size, 0.55 * size * there * brush.a)
      brush.segs(lines, sc.sub, Math.max(1, 0.0014 * shortSide(env)), 0.8 * there)
    }
    const shown = mainDraw(env, lyric)
    const glyphs = glyphPts(lyric) // as treatment and motion have left it
    if (env.pass !== 'main' || !glyphs.length) return shown

    const color = plateCol([sc.accent, sc.accent2, sc.fg], sc)
    const pen = { brush, color, width: Math.max(2, 0.035 * size), size, hand }
    const from = 0.8 * cut.inDur + 0.1
    const taken = new Set<number>()
    const used = glyphs.length > 4 ? marks : marks.slice(0, 1)
    const most = clamp(glyphCount(cut.words[0] ?? cut.text), 2, 4)
    for (const [i, kind] of used.entries()) {
      const seed = i ? g2 : g1
      const run = chooseGlyphs(glyphs, taken, kind, seed, most)
      const e = ramp(lt, from + 0.35 * i, 0.45)
      if (!e) continue
      const anchor = drawMark(pen, kind, run, seed, e)
      drawMarginNote(env, pen, trim, anchor, i, NOTES[kind] ?? NOTES.circle, e)
    }

    const since = (lt - cut.inDur - 0.55 - 0.25 * used.length) / 0.18 // 1 as it lands
    if (stamp && since > 0) {
      const side = Math.max(4.2 * small, 1.05 * size)
      const [x, y] = port
        ? [0.78 * W, Math.min(0.88 * H, trim.y1 + 0.9 * side)]
        : [Math.min(0.9 * W - 0.6 * side, trim.x1 + 0.5 * side), trim.y1 - 0.1 * side]
      const inked = { ...pen, brush: brush.fainter(clamp(3 * since)) }
      placed(ctx, x, y, rot, lerp(1.5, 1, E.outBack(since, 1.4)), () => drawApproval(env, inked, side))
    }
    return shown
  },
})
