/** The text stays in its place and is covered or cut off from sight. */
import { clamp, E, lerp, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  dBox,
  isSingle,
  lBox,
  lineExtent,
  lineRect,
  lines,
  type Order,
  orderOf,
  ordLR,
  pathDisc,
  postUnskewed,
  squares,
  stg,
  toD,
} from '../../kit'
import { exit } from '../../recipe'
import { measured } from '../../text'

/** A round hole closes on the middle of the line, with a bright rim. */
export const irisClose = exit({
  name: 'アイリス',
  tags: ['graphic', 'pop', 'editorial'],
  apply(env, it, p) {
    const { cx, cy, w, h } = lBox(it)
    const radius = (0.5 * Math.hypot(w, h) + 0.12 * it.size) * (1 - E.inOutCubic(p))
    if (radius < 0.5) {
      it.alpha = 0
      return
    }
    it.clipFn = (ctx) => pathDisc(ctx, ...toD(it, cx, cy), radius)
    postUnskewed(env, it, () => {
      const width = Math.max(1.5, 0.035 * it.size)
      const shown = Math.min(1, 6 * p) * (1 - smooth(0.9, 1, p))
      env.circle(cx, cy, radius + width / 2, null, env.sc.accent, width, shown)
    })
  },
})

/** Slats close over the line, one after another: from the top, or over columns from the left. */
export const blindsClose = exit({
  name: 'ブラインド',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  apply(_env, it, p) {
    const { vertical, size } = it
    const { u0, u1, c0, c1 } = lineExtent(vertical, dBox(it, 0.2 * size))
    const n = clamp(Math.ceil((c1 - c0) / Math.max(4, 0.26 * size)), 2, 90)
    const pitch = (c1 - c0) / n
    it.clipFn = (ctx) => {
      for (let k = 0; k < n; k++) {
        const half = (pitch / 2) * (1 - stg(p, k / (n - 1), 0.4) ** 0.85)
        const middle = c0 + (k + 0.5) * pitch
        if (half > 0.025) ctx.rect(...lineRect(vertical, u0, u1, middle - half, middle + half))
      }
    }
  },
})

/**
 * The line goes square by square, in two slanting waves: first the one colour of a chequerboard, then the
 * other.
 */
export const checkerOut = exit({
  name: '市松',
  tags: ['graphic', 'glitch'],
  w: 0.8,
  apply(_env, it, p) {
    const { x0, y0, w, h } = dBox(it, 0.15 * it.size)
    const { cell, nx, ny } = squares(w, h, Math.max(4, 0.26 * it.size), 420)
    it.clipFn = (ctx) => {
      for (let x = 0; x < nx; x++) {
        for (let y = 0; y < ny; y++) {
          const start = 0.42 * ((x + y) % 2) + (0.3 * (x + y)) / Math.max(1, nx + ny - 2)
          const left = 1 - E.inQuad((p - start) / 0.28)
          if (left <= 0.02) continue
          const side = cell * left + (left > 0.98 ? 0.8 : 0) // neighbours overlap, so that no seam shows
          ctx.rect(x0 + (x + 0.5) * cell - side / 2, y0 + (y + 0.5) * cell - side / 2, side, side)
        }
      }
    }
  },
})

/** A bar of accent runs over each line and draws back behind itself; the text is gone. */
export const sweepCover = exit({
  name: 'バーで隠す',
  tags: ['graphic', 'editorial', 'pop'],
  outDur: (dur) => clamp(0.34 * dur, 0.26, 0.6),
  apply(env, it, p) {
    const { vertical, size } = it
    const { lay } = measured(it)
    const rows = lines(it)
    const n = rows.length
    const [order, spread]: [Order, number] = isSingle(env, it)
      ? [orderOf(env, it), 0.45]
      : [ordLR, Math.min(0.12 * (n - 1), 0.3)]
    const swept = new Map(rows.map(({ li }, k) => [li, stg(p, order(k, n, lay[0]), spread)]))
    it.charFns.push((_i, { li }) => ((swept.get(li) ?? 0) >= 0.5 ? HIDDEN : null))

    postUnskewed(env, it, () => {
      const half = (size * (vertical ? it.sx : it.sy)) / 2 + 0.1 * size
      for (const { li, a0, a1, c } of rows) {
        const q = swept.get(li)!
        const [from, to] = [q - 0.5, q].map((ahead) =>
          lerp(a0 - 0.14 * size, a1 + 0.14 * size, E.inOutCubic(ahead / 0.5)),
        )
        if (to - from > 0.3) env.rect(...lineRect(vertical, from, to, c - half, c + half), env.sc.accent)
      }
    })
  },
})
