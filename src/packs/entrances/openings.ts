/** The text stands in its place and is uncovered. */
import type { LyricItem, Point } from '../../contract'
import { clamp, E, lerp, r, smooth } from '../../core'
import {
  clipLocal,
  dirOf,
  type Extent,
  inOutQuart,
  lineExtent,
  linePoint,
  lineRect,
  ordLR,
  ordRL,
  outQuart,
  outQuint,
  pathDisc,
  pathPoly,
  postLocal,
  sizeAbout,
  squares,
  stg,
} from '../../kit'
import { enter } from '../../recipe'

/** A line grows along the middle of the text, splits in two, and the halves part like a shutter. */
export const shutter = enter({
  name: 'シャッター',
  tags: ['graphic', 'editorial'],
  apply(env, it, p) {
    const { vertical, size } = it
    const grown = outQuint(p / 0.32)
    const open = inOutQuart((p - 0.18) / 0.82)
    /** From where to where the line reaches, and the gap between its halves. */
    const gap = (box: Extent) => {
      const { u0, u1, c0, c1 } = lineExtent(vertical, box, 0.2 * size)
      const middle = (c0 + c1) / 2
      return { u0, u1, c0: lerp(middle, c0, open), c1: lerp(middle, c1, open) }
    }
    clipLocal(it, (ctx, box) => {
      const { u0, u1, c0, c1 } = gap(box)
      ctx.rect(...lineRect(vertical, u0, u1, c0, c1))
    })
    postLocal(env, it, (box, alpha) => {
      const { u0, u1, c0, c1 } = gap(box)
      const middle = (u0 + u1) / 2
      for (const c of open > 0 ? [c0, c1] : [c0]) {
        const ends = [lerp(middle, u0, grown), lerp(middle, u1, grown)].map((u) => linePoint(vertical, u, c))
        env.line(ends, env.sc.accent, Math.max(2, 0.03 * size), alpha * (1 - smooth(0.6, 0.9, p)))
      }
    })
  },
})

/** A round hole opens about the middle of the line, which draws back a little. */
export const iris = enter({
  name: 'アイリス',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.8,
  apply(env, it, p) {
    const open = outQuart(p)
    sizeAbout(it, lerp(1.14, 1, open))
    const radius = ({ w, h }: Extent) => (Math.hypot(w, h) / 2 + 0.25 * it.size) * open
    clipLocal(it, (ctx, box) => pathDisc(ctx, box.cx, box.cy, radius(box)))
    postLocal(env, it, (box, alpha) => {
      const width = Math.max(2, 0.03 * it.size)
      const shown = alpha * (1 - smooth(0.3, 0.8, p))
      env.circle(box.cx, box.cy, radius(box), null, env.sc.accent, width, shown)
    })
  },
})

/** The corners of a slanted band across the line: at 0 it ends before the text, at 1 beyond it. */
const slanted = ({ vertical, size }: LyricItem, box: Extent, dir: number, from: number, to: number) => {
  const { u0, u1, c0, c1 } = lineExtent(vertical, box, 0.16 * size)
  const high = (c1 - c0) / 2
  const reach = (u1 - u0) / 2 + 0.5 * high
  const corner = (at: number, side: number): Point => {
    const u = lerp(-reach, reach, at) + 0.5 * side * high
    return linePoint(vertical, (u0 + u1) / 2 + dir * u, (c0 + c1) / 2 + side * high)
  }
  return [corner(from, -1), corner(to, -1), corner(to, 1), corner(from, 1)]
}

/** A slanted block of accent runs over the line, and leaves the text behind it. */
export const diagWipe = enter({
  name: '斜めワイプ',
  tags: ['graphic', 'editorial', 'pop'],
  apply(env, it, p) {
    const dir = dirOf(env, 17)
    const head = outQuart(p / 0.5)
    const tail = E.inOutCubic((p - 0.18) / 0.74)
    clipLocal(it, (ctx, box) => pathPoly(ctx, slanted(it, box, dir, -1, tail)))
    postLocal(env, it, (box, alpha) => {
      if (tail < head) env.poly(slanted(it, box, dir, tail, head), env.sc.accent, alpha)
    })
  },
})

/** Slats open across the line, one after another: from the top, or of columns from the right. */
export const blinds = enter({
  name: 'ブラインド',
  tags: ['graphic', 'editorial'],
  w: 0.8,
  apply(_env, it, p) {
    const { vertical, size } = it
    const order = vertical ? ordRL : ordLR
    clipLocal(it, (ctx, box) => {
      const { u0, u1, c0, c1 } = lineExtent(vertical, box, 0.2 * size)
      const pitch = Math.max(0.2 * size, (c1 - c0) / 40)
      const n = Math.ceil((c1 - c0) / pitch)
      for (let k = 0; k < n; k++) {
        const open = outQuart(stg(p, order(k, n), 0.55))
        if (!open) continue
        const middle = c0 + (k + 0.5) * pitch
        const half = 0.5 * pitch * open + 0.4 // neighbours overlap, so that no seam shows
        ctx.rect(...lineRect(vertical, u0, u1, middle - half, middle + half))
      }
    })
  },
})

/** A chequerboard opens from the left, first the one colour and then the other, each square with a flash. */
export const checker = enter({
  name: '市松',
  tags: ['graphic', 'glitch', 'pop'],
  w: 0.7,
  apply(env, it, p) {
    const { size } = it
    /** Calls `visit` for the squares that have begun, with their middle, size and progress. */
    const begun = (box: Extent, visit: (x: number, y: number, cell: number, q: number) => void) => {
      const { cell, nx, ny } = squares(box.w + 0.3 * size, box.h + 0.3 * size, 0.34 * size, 320)
      for (let ix = 0; ix < nx; ix++) {
        for (let iy = 0; iy < ny; iy++) {
          const wait = 0.25 * ((ix + iy) % 2) + 0.3 * ordLR(ix, nx) + 0.08 * r(env.cut.seed, ix, iy, 7)
          const q = clamp((p - wait) / 0.22)
          if (q) visit(box.cx + (ix - (nx - 1) / 2) * cell, box.cy + (iy - (ny - 1) / 2) * cell, cell, q)
        }
      }
    }
    clipLocal(it, (ctx, box) =>
      begun(box, (x, y, cell, q) => {
        const half = 0.5 * cell * outQuart(q) + 0.5 // neighbours overlap, so that no seam shows
        ctx.rect(x - half, y - half, 2 * half, 2 * half)
      }),
    )
    postLocal(env, it, (box, alpha) =>
      begun(box, (x, y, cell, q) => {
        const side = cell * (1 - E.inCubic(q / 0.75)) * Math.min(1, 6 * q)
        if (side > 1) env.rect(x - side / 2, y - side / 2, side, side, env.sc.accent, 0.9 * alpha)
      }),
    )
  },
})
