/*
 * Sets a lyric as up to three chunks of text on a drawn grid, each under a heavy rule, with an
 * accent shape in a free corner. The random choices are made once in the plan, and render derives
 * everything else from them and the frame. Grid coordinates may be fractional, and one function
 * turns them into pixels for lines, text and shape alike. The chunks, their modules, sizes and
 * boxes are parallel lists sharing one index. The text boxes must be known before the shape is
 * drawn, because they decide which corner is free.
 */
import type { BBox, DrawEnv } from '../../contract'
import { E, fmtTime, padNumber } from '../../core'
import {
  arrivalOf,
  type Brush,
  box,
  fitted,
  furniture,
  gIn,
  hitBB,
  isPort,
  lineNo,
  presence,
  type Rect,
  ramp,
  remaining,
  type Segment,
  shortSide,
  smallSize,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { forcedChunks } from './kit'

/** Where a chunk stands on the grid: its first column and row, and how many columns and rows it may take. */
type Module = readonly [column: number, row: number, wide: number, high: number]

const modulesOf = (k: number, variant: string, cols: number, rows: number, port: boolean): Module[] => {
  if (k < 2) return [[0, port ? 2 : 1, cols, port ? 2.4 : 2.6]]
  // Steps: each chunk starts further right and lower, and keeps the columns left over to its
  // right. In a 6 by 6 landscape grid with three chunks, the columns are 0, 2 and 3 and the widths
  // 6, 4 and 3.
  if (variant === 'b') {
    return Array.from({ length: k }, (_, i) => {
      const col = Math.round((i * cols) / (k + (port ? 1.5 : 0.8)))
      return [col, (port ? 1 : 0.6) + (i * (rows - 1.6)) / k, cols - col, port ? 1.6 : 1.4]
    })
  }
  const col = port ? 1 : cols / 2
  // Only three places exist here, so k must not exceed 3. With two chunks the last entry goes
  // unread, and the second one sits a row lower than it would with three.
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
  // The left margin is wider than the right one, which leaves a strip for the upright small print.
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
  // One line more than there are columns, so that the right edge is closed too. Each starts
  // slightly after its neighbour.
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
  // Blocks of two by two cells are tried before single cells, in the order bottom right, bottom
  // left, top right. The top left is not a candidate.
  const corners = [2, 1].flatMap((side) => [
    [cols - side, rows - side, side] as const,
    [0, rows - side, side] as const,
    [cols - side, 0, side] as const,
  ])
  const touching = -0.5 // px: a block may share a line of the grid with a chunk
  // If every candidate meets a chunk, this is undefined and no shape is drawn.
  const free = corners.find(([col, row, side]) =>
    taken.every(
      (chunk) => !hitBB(gridX(col), gridY(row), gridX(col + side), gridY(row + side), chunk, touching),
    ),
  )
  if (free) {
    const [col, row, side] = free
    const popped = E.outBack(ramp(lt, 0.25, 0.45), 1.2) * remaining(env)
    const [cx, cy] = [gridX(col + side / 2), gridY(row + side / 2)]
    // At rest the shape spans 0.92 of its block, which leaves some room for the overshoot of the
    // easing.
    const r = 0.46 * side * Math.min(cw, rh) * popped
    const shown = { ghosts: gIn(env) }
    if (shape === 'circle') brush.dots([[cx, cy, r]], sc.accent, 1, shown)
    else if (shape === 'square') brush.rects([[cx - r, cy - r, 2 * r, 2 * r]], sc.accent, 1, shown)
    else {
      // Unlike the other shapes, the bar keeps its left end in place and grows to the right.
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

  // Matches the `mi` of 3 * i given to the items in render: with three chunks the last one has 6.
  // Change both together.
  buildUp: (env) => arrivalOf(env, 3 * (env.cut.params.chunks.length - 1)),

  render(env) {
    const { H, cut, sc } = env
    const { font, chunks, variant, shape, label } = cut.params
    // Empty chunks go first, so that they neither use up a module nor shift the indices below.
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
      // The 0.12 of a column held back is the 0.06 inset on either side of the text.
      return fitted({ ...set, text }, (wide - 0.12) * cw, 0.9 * high * rh, 0.28 * short).size
    })
    // The smaller chunks of variant a share one size, which fits all of them and is at most 0.6 of
    // the first. Sizes of 200, 150 and 90 give min(120, 150, 90) = 90.
    const later = Math.min(0.6 * sizes[0], ...sizes.slice(1))
    const items = texts.map((text, i) => {
      const size = i && variant === 'a' ? later : sizes[i]
      const [col, row] = modules[i]
      return { ...set, text, size, x: gridX(col) + 0.06 * cw, y: gridY(row) + 0.56 * size, mi: 3 * i }
    })

    const thick = Math.max(3, 0.005 * short)
    const taken = items.map((it, i) => {
      const top = gridY(modules[i][1])
      // The height of 1.12 sizes is twice the 0.56 used for y, so the box is centred on the text's
      // y.
      return box(it.x, top, it.x + widthOf(it), top + 1.12 * it.size)
    })
    const boxes = items.map((it, i) => {
      const [col, row, wide] = modules[i]
      const ruled = presence(env, E.inOutCubic, 0.5, 0.12 + 0.1 * i)
      const length = Math.min(wide * cw, widthOf(it) + 0.12 * cw) * ruled
      // The rule's lower edge lies on the grid line, so it grows no lower into the text.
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
    // Only the chunks count towards the result, which is null when there are none.
    return boxes.reduce(unionBB, null)
  },
})
