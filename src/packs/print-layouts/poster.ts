import type { DrawEnv, TextItem } from '../../contract'
import { contrast, E, fmtTime, mix, padNumber, sum } from '../../core'
import {
  arrivalOf,
  type Brush,
  box,
  type Disc,
  faceCache,
  flat,
  furniture,
  gIn,
  hasLatin,
  hitBB,
  isPort,
  lineNo,
  plateCol,
  presence,
  type Rect,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
  textOnPlate,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { columnCells, deckCopy, forcedChunks, piecesOr, uncoveredAt } from './kit'

type Poster = { font: string; lines: string[]; variant: string; dot: boolean; head: string; ang: number }

const BLOCK_WIPE = 0.5 // seconds

const columnsOf = faceCache<string[]>(100)

const standsUpright = ({ cut }: DrawEnv<Poster>): boolean =>
  cut.params.variant === 'tate' && !hasLatin(cut.text)

/** The glyphs of a poster's column. */
const perColumn = (env: DrawEnv): number => (isPort(env) ? 6 : 5)

/** The poster's lines, or its columns. */
const piecesOf = (env: DrawEnv<Poster>): string[] => {
  const { text, params } = env.cut
  if (!standsUpright(env)) return piecesOr(params.lines, text)
  const k = Math.ceil(glyphCount(text) / perColumn(env))
  return columnsOf.getOrMake(`${k}|${text}`, () => forcedChunks(flat(text), k))
}

/** The size at which k columns of so many glyphs fill the type area. */
const columnSize = ([, , w, h]: Rect, k: number, glyphs: number): number =>
  Math.min(h / (0.98 * glyphs), (0.8 * w) / (1.14 * k))

/** Columns from the right edge of the type area. */
const posterColumns = (columns: string[], area: Rect) => {
  const [x, y, w, h] = area
  const longest = Math.max(1, ...columns.map(columnCells))
  const size = columnSize(area, columns.length, longest)
  const set = { size, y: y + (h - 0.98 * longest * size) / 2, vertical: true }
  return columns.map((text, i) => ({ ...set, text, x: x + w - (0.5 + 1.14 * i) * size }))
}

/** Lines from edge to edge; `above` is how much of the height that they leave free lies over them. */
const posterLines = (lines: string[], font: string, [x, y, w, h]: Rect, above: number) => {
  const sizes = lines.map((text) => w / Math.max(0.5, widthOf({ text, font, track: -0.02, size: 100 }) / 100))
  const high = 0.98 * sum(sizes)
  const fit = Math.min(1, h / high)
  let top = y + (h - high * fit) * above
  return lines.map((text, i) => {
    const size = fit * sizes[i]
    top += 0.98 * size
    return { text, size, x, y: top - 0.49 * size }
  })
}

/** Where a poster has its dot: in the room that even columns leave, or behind the lines' upper right. */
const dotOf = (env: DrawEnv<Poster>, area: Rect): Disc | null => {
  const { text, params } = env.cut
  const [x, y, w, h] = area
  if (standsUpright(env)) {
    const n = Math.max(1, glyphCount(text))
    const k = Math.ceil(n / perColumn(env))
    const free = w - 1.14 * k * columnSize(area, k, Math.ceil(n / k))
    const r = Math.min(0.36 * h, 0.42 * free)
    return r > 0.06 * shortSide(env) ? [x + 0.48 * free, y + h / 2, r] : null
  }
  const r = (isPort(env) ? 0.34 : 0.3) * Math.min(w, h)
  return params.dot && params.variant !== 'block' ? [x + w - 0.9 * r, y + 0.95 * r, r] : null
}

/** The dot pops up behind the lyric's items. */
const drawDot = (env: DrawEnv, brush: Brush, [x, y, r]: Disc, items: TextItem[]) => {
  const { sc, lt } = env
  const popped = E.outBack(ramp(lt, 0.05, 0.45), 1.3) * remaining(env)
  // Where the accent is as good as the lyric's own colour, the letters on the dot would vanish.
  const swallows =
    contrast(sc.accent, sc.fg) < 1.4 && items.some((it) => hitBB(x - r, y - r, x + r, y + r, restBox(it)))
  brush.dots([[x, y, r * popped]], swallows ? mix(sc.bg, sc.accent, 0.4) : sc.accent, 1, { ghosts: gIn(env) })
}

/** The credits at a poster's foot: three columns between fine lines, under a heavy bar. */
const drawCredits = (env: DrawEnv, brush: Brush, [x, y, w, h]: Rect, ruled: number) => {
  const { cut, sc, st } = env
  const small = smallSize(env)
  const bar = Math.max(4, 0.008 * shortSide(env))
  const glyphs = padNumber(glyphCount(cut.text))
  const words = deckCopy(cut) ?? flat(cut.text)
  const credits = [
    ['DATE', fmtTime(cut.start)],
    ['No.', `${lineNo(cut)} / ${glyphs}`],
    ['WORDS', words],
  ]
  brush.rects([[x, y, w * ruled, bar]], sc.fg)
  for (const [i, [key, value]] of credits.entries()) {
    const alpha = presence(env, E.outCubic, 0.4, 0.2 + 0.08 * i)
    const left = x + (i * w) / 3
    const print = { font: styleFont(st, 'body'), size: 1.05 * small, track: 0, color: sc.fg, alpha }
    brush.label(key, left, y + bar + 0.9 * small, { size: 0.8 * small, track: 0.3, alpha })
    brush.label(brush.shortened(value, 0.3 * w, print), left, y + bar + 2.4 * small, print)
    const divider = [
      left - 0.5 * small,
      y + bar + 0.4 * small,
      left - 0.5 * small,
      y + h - 0.3 * small,
    ] as const
    if (i) brush.segs([divider], sc.sub, Math.max(1.2, 0.0016 * shortSide(env)), 0.6 * alpha)
  }
}

/**
 * A typographic poster: heavy lines from edge to edge, on a block of colour or in columns, and credits below.
 */
export const poster = layout<Poster>({
  name: 'ポスター',
  tags: ['graphic', 'pop', 'editorial'],
  fits: (n) => n <= 16,
  emph: 1.3,
  enterBias: { slice: 1.4, stretch: 1.3, wipe: 1.2 },

  plan: (rng, input, style) => {
    const { text, n } = input
    const lines = n <= 3 ? 1 : Math.min(4, Math.ceil(n / (isPort(input) ? 3.2 : 4.6)))
    return {
      font: rng.pick(fontsOf(style, ['display'])),
      lines: forcedChunks(text, lines),
      variant: rng.pick(['stack', 'stack', 'block', 'tate']),
      dot: rng.chance(0.55), // behind the lines
      head: rng.pick(['LYRIC', 'SIDE A', 'VOL.', 'LIVE', 'TOUR']),
      ang: rng.pick([0, 0, -90]), // nothing reads it, but what is drawn next hangs on it
    }
  },

  buildUp: (env) =>
    Math.max(
      arrivalOf(env, 3 * (piecesOf(env).length - 1)),
      env.cut.params.variant === 'block' ? uncoveredAt(0, BLOCK_WIPE) : 0,
    ),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, variant, head } = cut.params
    const small = smallSize(env)
    const block = variant === 'block'
    const [x, margin] = [0.07 * W, 0.07 * H]
    const w = W - 2 * x
    const credits = H - margin - 4.2 * small
    const [y0, y1] = [margin + 2.6 * small, credits - 0.8 * small]
    const area: Rect = [x, y0, w, y1 - y0]
    const brush = furniture(env, { size: small, track: 0.2 })

    const ground = plateCol([sc.accent, sc.ink], sc)
    const color = block ? textOnPlate(ground, sc) : sc.fg
    const wiped = (y1 + 0.4 * small) * presence(env, E.inOutExpo, BLOCK_WIPE)
    if (block) brush.rects([[0, 0, W, wiped]], ground, 1, { ghosts: gIn(env) })

    const headed = presence(env, E.outCubic, 0.4, 0.1)
    const ruled = presence(env, E.inOutCubic, 0.6, 0.05)
    brush.label(`${head}  ${lineNo(cut)}`, x, margin + 0.5 * small, { track: 0.3, color, alpha: headed })
    brush.label(fmtTime(cut.start), x + w, margin + 0.5 * small, { align: 'right', color, alpha: headed })
    const rule: Segment = [x, margin + 1.5 * small, x + w * ruled, margin + 1.5 * small]
    brush.segs([rule], color, Math.max(1.2, 0.0016 * shortSide(env)), 0.8)

    const pieces = piecesOf(env)
    const places = standsUpright(env)
      ? posterColumns(pieces, area)
      : posterLines(pieces, font, area, block ? 1 : 0.5)
    const items = places.map(
      (place, i): TextItem => ({
        ...place,
        font,
        track: -0.02,
        align: 'left',
        color,
        plate: block ? ground : undefined,
        mi: 3 * i,
      }),
    )
    const dot = dotOf(env, area)
    if (dot) drawDot(env, brush, dot, items)
    const boxes = items.map((it) => mainDraw(env, it))
    drawCredits(env, brush, [x, credits, w, 4.2 * small], ruled)
    return boxes.reduce(unionBB, null) ?? box(x, y0, x + w, y1)
  },
})
