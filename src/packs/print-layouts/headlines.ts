/** The lyric as the largest print of a page: a magazine's headline, a poster, type on a visible grid. */
import type { BBox, DrawEnv, TextItem } from '../../contract'
import { clamp, contrast, E, fmtTime, mix, padNumber, sum } from '../../core'
import {
  arrivalOf,
  type Brush,
  box,
  type Disc,
  faceCache,
  fitted,
  flat,
  furniture,
  gIn,
  hasLatin,
  hitBB,
  isPort,
  lineNo,
  nonLatinReading,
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
import { glyphCount, splitLines, unionBB } from '../../text'
import {
  columnCells,
  deckCopy,
  firstOf,
  fittedLines,
  forcedChunks,
  metaLine,
  piecesOr,
  rowAdvance,
  uncoveredAt,
} from './kit'

type Headline = { font: string; variant: string; kicker: string; mark: string; dbl: boolean }

/**
 * Where all stands: from the top badge, headline, rule, lead; or lead, rule, badge, headline; or side by
 * side.
 */
const pageOf = (env: DrawEnv<Headline>) => {
  const { W, H, cut, sc } = env
  const { font, variant } = cut.params
  const port = isPort(env)
  const short = shortSide(env)
  const split = variant === 'split' && !port
  const x = (port ? 0.08 : 0.075) * W
  const w = W - 2 * x
  const small = 1.1 * smallSize(env)

  const set = { text: cut.text, font, track: -0.01, lead: 1.02, align: 'left', color: sc.fg } as const
  const room = split ? [0.6 * w, 0.62 * H] : [w, 0.46 * H]
  const block = fittedLines(set, room[0], room[1], port ? 5 : 3, (port ? 0.27 : 0.24) * short)
  const { h: headH } = restBox({ ...block, x, y: 0 })

  const copy = deckCopy(cut)
  const deckSize = clamp(0.032 * short, 16, 44)
  const deckW = split ? 0.32 * w : port ? w : 0.62 * w
  const per = Math.max(5, Math.floor(deckW / (deckSize * (hasLatin(copy ?? '') ? 0.55 : 1.02))))
  const deck = copy ? splitLines(copy, per).split('\n').slice(0, 4) : [metaLine(cut)]
  const deckH = deck.length * 1.6 * deckSize

  const badgeH = 2.2 * small
  let headY = H / 2
  let ruleY = 0
  let deckY = (H - deckH) / 2
  let bylineY = deckY + deckH + 1.5 * small
  if (variant === 'bottom') {
    deckY = Math.max(0.08 * H, 0.9 * H - deckH - 1.6 * small - headH - badgeH)
    ruleY = deckY + deckH + 0.6 * small
    headY = ruleY + small + badgeH + headH / 2
    bylineY = deckY - 1.4 * small
  } else if (!split) {
    const high = badgeH + headH + 0.3 * block.size + small + deckH
    headY = Math.max(0.07 * H, (H - high) / 2 - 0.03 * H) + badgeH + headH / 2
    ruleY = headY + headH / 2 + 0.22 * block.size
    deckY = ruleY + 1.2 * small
    bylineY = deckY + deckH + 0.8 * small
  }
  const headline = { ...block, x, y: headY }
  const brush = furniture(env, { size: small, track: 0.12 })
  return { x, w, split, small, brush, headline, headH, ruleY, copy, deck, deckSize, deckY, deckH, bylineY }
}
type Page = ReturnType<typeof pageOf>

/** The badge over the headline grows from the left. */
const drawKicker = (env: DrawEnv<Headline>, { x, small, brush, headline, headH }: Page) => {
  const { cut, sc } = env
  const grown = presence(env, E.outExpo, 0.4, 0.05)
  const label = `${cut.params.kicker}  ${lineNo(cut)}`
  const y = headline.y - headH / 2 - 1.1 * small
  const w = brush.widthOf(label, { track: 0.2 }) + 1.2 * small
  const onBadge = { track: 0.2, color: textOnPlate(sc.accent, sc), alpha: clamp(2 * grown - 1) }
  brush.rects([[x, y - 0.8 * small, w * grown, 1.6 * small]], sc.accent, remaining(env))
  brush.label(label, x + 0.6 * small, y, onBadge)
}

/** A bar sweeps along the headline's last line, or a dot pops up behind it. */
const drawEndMark = (env: DrawEnv<Headline>, { x, brush, headline }: Page) => {
  const { cut, sc } = env
  const { font, mark } = cut.params
  const { size } = headline
  const lines = headline.text.split('\n')
  const y = headline.y + ((lines.length - 1) / 2) * 1.02 * size
  const w = rowAdvance(lines[lines.length - 1], font) * size
  const e = presence(env, E.inOutCubic, 0.45, 0.8 * cut.inDur)
  if (mark === 'bar') brush.rects([[x, y + 0.5 * size, w * e, Math.max(4, 0.07 * size)]], sc.accent)
  if (mark === 'dot') {
    brush.dots([[x + w + 0.25 * size, y + 0.3 * size, 0.09 * size * E.outBack(e, 2)]], sc.accent)
  }
}

/** A rule between the headline and the lead, and maybe a second one. */
const drawRules = (env: DrawEnv<Headline>, { x, w, split, brush, headH, deckH, ruleY }: Page) => {
  const { H, cut, sc } = env
  const ruled = presence(env, E.inOutCubic, 0.7, 0.1)
  const width = Math.max(2, 0.003 * shortSide(env))
  const across = (y: number): Segment => [x, y, x + w * ruled, y]
  if (split) {
    const between = x + 0.64 * w
    const half = (Math.max(headH, deckH) / 2) * ruled
    brush.segs([[between, H / 2 - half, between, H / 2 + half]], sc.fg, 0.6 * width, 0.8)
    if (cut.params.dbl) brush.segs([across(0.1 * H)], sc.fg, width)
  } else {
    brush.segs([across(ruleY)], sc.fg, width)
    if (cut.params.dbl) brush.segs([across(ruleY + 2.5 * width)], sc.fg, 0.4 * width, 0.8)
  }
}

/** The lead rises into place line by line; real copy is signed with the time and the reading. */
const drawLead = (env: DrawEnv<Headline>, page: Page) => {
  const { H, cut, sc, st } = env
  const { x, w, split, small, brush, copy, deck, deckSize, deckY, bylineY } = page
  const left = split ? x + 0.68 * w : x
  for (const [i, text] of deck.entries()) {
    const alpha = presence(env, E.outCubic, 0.4, 0.6 * cut.inDur + 0.08 * i)
    const y = deckY + (0.8 + 1.6 * i + 0.5 * (1 - alpha)) * deckSize
    const print = { font: styleFont(st, 'serif'), size: deckSize, track: 0 }
    brush.label(text, left, y, copy ? { ...print, color: i ? sc.sub : sc.fg, alpha } : { alpha })
  }
  if (copy && bylineY > 0.04 * H && bylineY < 0.95 * H) {
    const by = firstOf(nonLatinReading(cut.text) ?? `No.${lineNo(cut)}`, 22)
    const alpha = presence(env, E.outCubic, 0.4, cut.inDur + 0.15)
    const print = { size: 0.85 * small, align: split ? 'left' : 'right', alpha } as const
    brush.label(`— ${fmtTime(cut.start)}  /  ${by}`, split ? left : x + w, bylineY, print)
  }
}

/**
 * A magazine's headline under a coloured badge, with a rule and a lead paragraph above, below or beside it.
 */
export const headlineDeck = layout<Headline>({
  name: '見出しとリード',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1.1,
  fits: (n) => n <= 22,
  enterBias: { wipe: 1.4, slice: 1.2, stretch: 1.2 },

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    variant: rng.pick(isPort(input) ? ['top', 'bottom'] : ['top', 'bottom', 'split']), // where the headline is
    kicker: rng.pick(['特集', 'FEATURE', 'COVER STORY', 'ESSAY', '連載', 'REPORT']),
    mark: rng.pick(['none', 'bar', 'none', 'dot']), // at the headline's end
    dbl: rng.chance(0.5), // a second rule
  }),

  render(env) {
    const page = pageOf(env)
    drawKicker(env, page)
    const shown = mainDraw(env, { ...page.headline })
    if (shown) drawEndMark(env, page)
    drawRules(env, page)
    drawLead(env, page)
    return shown ?? restBox(page.headline)
  },
})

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
const setColumns = (columns: string[], area: Rect) => {
  const [x, y, w, h] = area
  const longest = Math.max(1, ...columns.map(columnCells))
  const size = columnSize(area, columns.length, longest)
  const set = { size, y: y + (h - 0.98 * longest * size) / 2, vertical: true }
  return columns.map((text, i) => ({ ...set, text, x: x + w - (0.5 + 1.14 * i) * size }))
}

/** Lines from edge to edge; `above` is how much of the height that they leave free lies over them. */
const setLines = (lines: string[], font: string, [x, y, w, h]: Rect, above: number) => {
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
      ? setColumns(pieces, area)
      : setLines(pieces, font, area, block ? 1 : 0.5)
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

/** Where a chunk stands on the grid: its first column and row, and how many columns and rows it may take. */
type Module = readonly [column: number, row: number, wide: number, high: number]

const modulesOf = (k: number, variant: string, cols: number, rows: number, port: boolean): Module[] => {
  if (k < 2) return [[0, port ? 2 : 1, cols, port ? 2.4 : 2.6]]
  if (variant === 'b') {
    return Array.from({ length: k }, (_, i) => {
      const col = Math.round((i * cols) / (k + (port ? 1.5 : 0.8)))
      return [col, (port ? 1 : 0.6) + (i * (rows - 1.6)) / k, cols - col, port ? 1.6 : 1.4]
    })
  }
  const col = port ? 1 : cols / 2
  return [
    [0, 1, cols, port ? 2 : 2.2],
    [col, rows - (k > 2 ? 3 : 2), cols - col, 1],
    [col, rows - (port ? 1.8 : 1.9), cols - col, 1],
  ]
}

/** The grid within the frame's margins: its columns and rows, their size, and where their lines lie. */
const gridOf = (env: DrawEnv) => {
  const { W, H } = env
  const [cols, rows] = isPort(env) ? [4, 8] : [6, 6]
  const margin = 0.07 * shortSide(env)
  const x0 = 1.35 * margin
  const [cw, rh] = [(W - margin - x0) / cols, (H - 2 * margin) / rows]
  const gridX = (col: number) => x0 + col * cw
  const gridY = (row: number) => margin + row * rh
  return { cols, rows, margin, x0, cw, rh, gridX, gridY }
}
type Grid = ReturnType<typeof gridOf>

/** The grid's lines grow down and across, under the numbers of its columns. */
const drawGrid = (env: DrawEnv, brush: Brush, { cols, rows, margin, x0, cw, rh, gridX, gridY }: Grid) => {
  const { sc } = env
  const short = shortSide(env)
  const small = smallSize(env)
  const fine = Math.max(1, 0.0012 * short)
  const drawn = (from: number) => presence(env, E.inOutCubic, 0.55, from)
  const down = Array.from({ length: cols + 1 }, (_, c): Segment => {
    return [gridX(c), margin, gridX(c), margin + rows * rh * drawn(0.035 * c)]
  })
  const across = Array.from({ length: rows + 1 }, (_, r): Segment => {
    return [x0, gridY(r), x0 + cols * cw * drawn(0.05 + 0.035 * r), gridY(r)]
  })
  brush.segs([...down, ...across], sc.sub, fine, 0.38)
  for (let c = 0; c < cols; c++) {
    const alpha = 0.8 * presence(env, E.outCubic, 0.4, 0.2)
    brush.label(padNumber(c + 1), gridX(c) + 0.3 * small, margin - 0.6 * small, { alpha })
  }
}

/** A shape pops up in the first corner of the grid that no chunk has taken. */
const drawShape = (env: DrawEnv, brush: Brush, grid: Grid, shape: string, taken: BBox[]) => {
  const { sc, lt } = env
  const { cols, rows, cw, rh, gridX, gridY } = grid
  const corners = [2, 1].flatMap((side) => [
    [cols - side, rows - side, side] as const,
    [0, rows - side, side] as const,
    [cols - side, 0, side] as const,
  ])
  const touching = -0.5 // px: a block may share a line of the grid with a chunk
  const free = corners.find(([col, row, side]) =>
    taken.every(
      (chunk) => !hitBB(gridX(col), gridY(row), gridX(col + side), gridY(row + side), chunk, touching),
    ),
  )
  if (free) {
    const [col, row, side] = free
    const popped = E.outBack(ramp(lt, 0.25, 0.45), 1.2) * remaining(env)
    const [cx, cy] = [gridX(col + side / 2), gridY(row + side / 2)]
    const r = 0.46 * side * Math.min(cw, rh) * popped
    const shown = { ghosts: gIn(env) }
    if (shape === 'circle') brush.dots([[cx, cy, r]], sc.accent, 1, shown)
    else if (shape === 'square') brush.rects([[cx - r, cy - r, 2 * r, 2 * r]], sc.accent, 1, shown)
    else {
      const bar: Rect = [gridX(col + 0.06), cy - 0.12 * rh, (side - 0.12) * cw * popped, 0.24 * rh]
      brush.rects([bar], sc.accent, 1, shown)
    }
  }
}

/** The lyric in chunks on a visible grid, each hung from a heavy rule, with one shape where there is room. */
export const swissGrid = layout({
  name: 'スイスグリッド',
  tags: ['graphic', 'editorial', 'calm'],
  fits: (n) => n <= 18,
  enterBias: { wipe: 1.4, slice: 1.3, cut: 1.2 },

  plan: (rng, { text, n }, style) => {
    const k = n <= 4 ? 1 : n <= 9 ? 2 : 3
    return {
      font: rng.pick(fontsOf(style, ['display'])),
      chunks: forcedChunks(text, k),
      variant: rng.pick(['a', 'b']), // one large chunk and small ones, or steps
      shape: rng.pick(['circle', 'square', 'circle', 'bar']),
      label: rng.chance(0.7), // small print up the left edge
    }
  },

  buildUp: (env) => arrivalOf(env, 3 * (env.cut.params.chunks.length - 1)),

  render(env) {
    const { H, cut, sc } = env
    const { font, chunks, variant, shape, label } = cut.params
    const texts = chunks.filter(Boolean)
    const port = isPort(env)
    const short = shortSide(env)
    const small = smallSize(env)
    const grid = gridOf(env)
    const { cols, rows, margin, cw, rh, gridX, gridY } = grid
    const brush = furniture(env, { size: 0.7 * small, track: 0 })

    drawGrid(env, brush, grid)

    const modules = modulesOf(texts.length, variant, cols, rows, port)
    const set = { font, track: -0.01, color: sc.fg, align: 'left' } as const
    const sizes = texts.map((text, i) => {
      const [, , wide, high] = modules[i]
      return fitted({ ...set, text }, (wide - 0.12) * cw, 0.9 * high * rh, 0.28 * short).size
    })
    const later = Math.min(0.6 * sizes[0], ...sizes.slice(1))
    const items = texts.map((text, i) => {
      const size = i && variant === 'a' ? later : sizes[i]
      const [col, row] = modules[i]
      return { ...set, text, size, x: gridX(col) + 0.06 * cw, y: gridY(row) + 0.56 * size, mi: 3 * i }
    })

    const thick = Math.max(3, 0.005 * short)
    const taken = items.map((it, i) => {
      const top = gridY(modules[i][1])
      return box(it.x, top, it.x + widthOf(it), top + 1.12 * it.size)
    })
    const boxes = items.map((it, i) => {
      const [col, row, wide] = modules[i]
      const ruled = presence(env, E.inOutCubic, 0.5, 0.12 + 0.1 * i)
      const length = Math.min(wide * cw, widthOf(it) + 0.12 * cw) * ruled
      brush.rects([[gridX(col), gridY(row) - thick, length, thick]], sc.fg)
      return mainDraw(env, it)
    })

    drawShape(env, brush, grid, shape, taken)
    if (label) {
      const text = `TESSIK  ／  No.${lineNo(cut)}  ／  ${fmtTime(cut.start)}`
      const alpha = presence(env, E.outCubic, 0.4, 0.3)
      const print = { size: 0.8 * small, track: 0.25, align: 'center', rot: -90, alpha } as const
      brush.label(text, 0.62 * margin, H / 2, print)
    }
    return boxes.reduce(unionBB, null)
  },
})
