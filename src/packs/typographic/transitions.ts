/** The new picture is written over the old one: in lines, or in the squares of manuscript paper. */
import { E } from '../../core'
import { bell, reveal, stg, tAcc, transition } from '../../kit'

/** The frame is ruled like a page, and line after line is filled in behind a bar that runs across it. */
export const tyRuleWipe = transition({
  name: '罫線ワイプ',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.9,
  dur: 0.45,
  plan: (rng) => ({ n: rng.int(7, 12), rtl: rng.chance(0.25) }),
  draw(env) {
    const { ctx, A, cw, ch, p, short, P } = env
    const { n, rtl } = P
    const high = ch / n
    const thin = Math.max(1, 0.0015 * short)
    ctx.drawImage(A, 0, 0)
    ctx.fillStyle = tAcc(env)
    for (let i = 0; i < n; i++) {
      const width = cw * E.inOutCubic(stg(p, i / (n - 1), (0.5 * (n - 1)) / n))
      const [top, foot] = [Math.round(i * high), Math.round((i + 1) * high)]
      if (width > 0) reveal(env, rtl ? cw - width : 0, top, width, foot - top)
      const bar = Math.max(3, 0.14 * high)
      const at = rtl ? cw - width - bar : width
      if (width > 0 && width < cw) ctx.fillRect(at, top + 0.2 * high, bar, 0.6 * high)
    }
    ctx.globalAlpha = 0.6 * bell(p)
    for (let i = 1; i < n; i++) ctx.fillRect(0, Math.round(i * high) - thin / 2, cw, thin)
  },
})

/**
 * The frame becomes manuscript paper, and its squares are filled in one by one: down the columns from the
 * right, or in rows.
 */
export const tyGridCells = transition({
  name: '升目送り',
  tags: ['editorial', 'graphic'],
  w: 0.8,
  dur: 0.5,
  plan: (rng) => ({ rows: rng.int(4, 6), tate: rng.chance(0.7) }),
  draw(env) {
    const { ctx, A, cw, ch, p, short, P } = env
    const { rows, tate } = P
    const cell = ch / rows
    const columns = Math.ceil(cw / cell)
    const left = (cw - columns * cell) / 2
    const thin = Math.max(1, 0.0016 * short)
    const accent = tAcc(env)
    ctx.drawImage(A, 0, 0)

    const written = E.inOutCubic(p / 0.92) * rows * columns
    for (let k = 0; k < written; k++) {
      const [column, row] = tate
        ? [columns - 1 - Math.floor(k / rows), k % rows]
        : [k % columns, Math.floor(k / columns)]
      const [x, y] = [left + column * cell, row * cell]
      ctx.globalAlpha = Math.min(1, written - k)
      reveal(env, x, y, cell, cell)
      if (written - k >= 1) continue
      ctx.globalAlpha = 1
      ctx.strokeStyle = accent
      ctx.lineWidth = 3 * thin
      ctx.strokeRect(x + 1.5 * thin, y + 1.5 * thin, cell - 3 * thin, cell - 3 * thin)
    }

    ctx.globalAlpha = 0.5 * bell(p)
    ctx.fillStyle = accent
    for (let c = 0; c <= columns; c++) ctx.fillRect(Math.round(left + c * cell) - thin / 2, 0, thin, ch)
    for (let r = 1; r < rows; r++) ctx.fillRect(0, Math.round(r * cell) - thin / 2, cw, thin)
  },
})
