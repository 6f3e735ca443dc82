/** The frame is cut up: strips and cells change from the old picture to the new one in turn. */
import { clamp, E, r, rs, smooth } from '../../core'
import { bell, frameAxis, lwOf, placed, reveal, type TransEnv, tAcc, tint, transition } from '../../kit'
import { flood } from '../../render/pixels'

/** Cuts a length into n pieces of whole pixels. */
const pieces = (length: number, n: number) =>
  Array.from({ length: n }, (_, i) => {
    const from = Math.round((i * length) / n)
    return { i, from, size: Math.round(((i + 1) * length) / n) - from }
  })

/** The slats of a blind open one after another. */
export const blinds = transition({
  name: 'ブラインド転換',
  tags: ['graphic', 'editorial', 'calm'],
  w: 0.7,
  dur: 0.4,
  plan: (rng) => ({ n: rng.int(7, 12), vert: rng.chance(0.35), rev: rng.chance(0.4) }),
  draw(env) {
    const { ctx, A, p, P } = env
    const { length, breadth, rect } = frameAxis(env, P.vert ? 'x' : 'y')
    const line = lwOf(env, 0.003)
    const accent = tAcc(env)
    ctx.drawImage(A, 0, 0)
    for (const { i, from, size } of pieces(length, P.n)) {
      const turn = P.rev ? P.n - 1 - i : i
      const open = E.inOutCubic(1.55 * p - (0.55 * turn) / P.n)
      if (open <= 0) continue
      reveal(env, ...rect(from, 0, size * open, breadth))
      tint(env, accent, 1 - open, rect(from + size * open - line / 2, 0, line, breadth))
    }
  },
})

/** Strips of the old picture shoot off to either side, and those of the new one follow. */
export const sliceShift = transition({
  name: '短冊ずらし',
  tags: ['glitch', 'graphic', 'pop'],
  w: 0.8,
  dur: 0.35,
  plan: (rng) => ({ n: rng.int(5, 9), vert: rng.chance(0.25) }),
  draw(env) {
    const { ctx, A, B, p, P } = env
    const { length, breadth, rect } = frameAxis(env, P.vert ? 'x' : 'y')
    const strips = pieces(length, P.n)
    for (const { i, from, size } of strips) {
      const side = i % 2 ? 1 : -1
      const gone = Math.round(breadth * E.inOutCubic((p - (0.3 * i) / Math.max(1, P.n - 1)) / 0.7)) * side
      const strip = rect(from, 0, size, breadth)
      ctx.drawImage(A, ...strip, ...rect(from, gone, size, breadth))
      ctx.drawImage(B, ...strip, ...rect(from, gone - side * breadth, size, breadth))
    }
    const line = lwOf(env, 0.003)
    const accent = tAcc(env)
    for (const { from } of strips.slice(1)) {
      tint(env, accent, 0.9 * bell(p) ** 0.7, rect(from - line / 2, 0, line, breadth))
    }
  },
})

/** The frame in cells of about this size, row by row. */
const frameCells = ({ cw, ch }: TransEnv, size: number) => {
  const columns = pieces(cw, Math.ceil(cw / size))
  const rows = pieces(ch, Math.ceil(ch / size))
  const cells = rows.flatMap((row) =>
    columns.map((column) => ({
      i: column.i,
      j: row.i,
      area: [column.from, row.from, column.size, row.size] as const,
    })),
  )
  return { cols: columns.length, rows: rows.length, cells }
}

/** Squares open from their middles: first those of one colour of a chessboard, then the others. */
export const checker = transition({
  name: '市松転換',
  tags: ['pop', 'graphic'],
  w: 0.6,
  dur: 0.45,
  plan: (rng) => ({ n: rng.int(4, 6), rev: rng.chance(0.5) }),
  draw(env) {
    const { ctx, A, p, short, P } = env
    const { cols, rows, cells } = frameCells(env, short / P.n)
    ctx.drawImage(A, 0, 0)
    for (const { i, j, area } of cells) {
      const across = P.rev ? cols - 1 - i : i
      const wait = 0.32 * ((i + j) % 2) + (0.18 * (across + j)) / Math.max(1, cols + rows - 2)
      const open = E.outCubic((p - wait) / 0.5)
      const q = open > 0.97 ? 1 : open
      const [x, y, w, h] = area
      if (q > 0) reveal(env, x + (w * (1 - q)) / 2, y + (h * (1 - q)) / 2, w * q, h * q)
    }
  },
})

/** Blocks change one by one, in any order or rather from one side, each with a flash. */
export const blockDissolve = transition({
  name: 'ブロック崩し',
  tags: ['glitch', 'graphic'],
  w: 0.8,
  dur: 0.4,
  plan: (rng) => ({ n: rng.int(7, 11), side: rng.pick([0, 0, 1, 2]) }),
  draw(env) {
    const { ctx, A, p, short, seed, P } = env
    const { cols, rows, cells } = frameCells(env, short / P.n)
    const accent = tAcc(env)
    ctx.drawImage(A, 0, 0)
    for (const { i, j, area } of cells) {
      const chance = r(seed, i, j, 5)
      const place = P.side === 1 ? i / Math.max(1, cols - 1) : j / Math.max(1, rows - 1)
      const since = p - 0.02 - 0.84 * (P.side ? 0.55 * chance + 0.45 * place : chance)
      if (since < 0) continue
      reveal(env, ...area)
      tint(env, accent, 0.75 * (1 - since / 0.1), area)
    }
  },
})

/** The old picture breaks into tiles that drop out of the frame, beginning at one point. */
export const shatterTiles = transition({
  name: 'タイル崩落',
  tags: ['glitch', 'pop', 'emotional'],
  w: 0.6,
  dur: 0.5,
  plan: (rng) => ({ n: rng.int(6, 9), x: rng.range(0.3, 0.7), y: rng.range(0.3, 0.6) }),
  draw(env) {
    const { ctx, A, B, p, cw, ch, seed, P } = env
    const line = Math.max(1, lwOf(env, 0.002))
    ctx.drawImage(B, 0, 0)
    flood(ctx, '#000000', 0.3 * (1 - E.outCubic(p)))
    const tiles = frameCells(env, Math.max(cw, ch) / P.n).cells.map((cell) => {
      const { i, j, area } = cell
      const [x, y, w, h] = area
      const away = Math.hypot(x + w / 2 - cw * P.x, y + h / 2 - ch * P.y) / Math.hypot(cw, ch)
      const wait = Math.min(0.55, 0.7 * away + 0.08 * r(seed, i, j, 3))
      return { ...cell, t: clamp((p - wait) / 0.45) }
    })
    for (const { area, t } of tiles) if (!t) ctx.drawImage(A, ...area, ...area)
    ctx.strokeStyle = 'rgba(0, 0, 0, 0.35)'
    ctx.lineWidth = line
    for (const { i, j, area, t } of tiles) {
      if (!t) continue
      const [x, y, w, h] = area
      const dx = rs(seed, i, j, 4) * cw * 0.12 * t
      const dy = (1.25 * t * t - 0.08 * t * r(seed, i, j, 6)) * ch
      ctx.globalAlpha = 1 - smooth(0.7, 1, t)
      placed(ctx, x + w / 2 + dx, y + h / 2 + dy, rs(seed, i, j, 5) * 70 * t, 1 - 0.25 * t, () => {
        ctx.drawImage(A, ...area, -w / 2, -h / 2, w, h)
        ctx.strokeRect(-w / 2, -h / 2, w, h)
      })
    }
  },
})
