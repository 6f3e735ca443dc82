/** The text is written with ink. */
import type { PieceShape } from '../../contract'
import { clamp, E, lerp, r, rs, smooth, TAU } from '../../core'
import { PT } from '../../glyphs'
import {
  arriving,
  canFlyInPieces,
  clipLocal,
  glyphMarks,
  isMain,
  lineRect,
  lines,
  ordAny,
  ordLR,
  pointAt,
  postLocal,
  type SeenGlyph,
  stg,
  uncovering,
} from '../../kit'
import { enter } from '../../recipe'
import { seamOf, strokeByStroke } from './kit'

/**
 * Strips that the brush is divided into across each line; at 1.32 times the text's size in all,
 * one is about 0.094 of it thick.
 */
const BRISTLES = 14

/** A dry brush sweeps over one line after another, and leaves the text in its track. */
export const brushReveal = enter({
  name: '筆払い',
  tags: ['emotional', 'editorial', 'calm'],
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.85),
  apply(env, it, p) {
    const { vertical, seed, size } = it
    const rows = lines(it)
    const half = 0.66 * size * (vertical ? it.sx : it.sy)
    const tip = 0.32 * size
    const thick = (2 * half) / BRISTLES
    const bristles = rows.flatMap(({ li, a0, a1, c }, row) => {
      const q = rows.length > 1 ? stg(p, ordLR(row, rows.length), 0.4) : p
      const [from, end] = [a0 - 0.2 * size, a1 + 0.2 * size]
      // The front runs 1.1 sizes past the end because a bristle may lag that far behind it; so
      // even the slowest one has reached the end when `q` is 1.
      const front = lerp(from, end + 1.1 * size, E.inOutSine(q))
      return Array.from({ length: BRISTLES }, (_, k) => {
        // The power keeps most lags short: 0.5 becomes 0.33, a lag of 0.36 sizes. Seed, line and
        // bristle fix the value, so the ragged edge keeps its form from frame to frame.
        const to = front - 1.1 * size * r(seed, li, k, 141) ** 1.6
        return { q, from, to, end, top: c - half + k * thick }
      }).filter(({ to }) => to > from)
    })
    clipLocal(it, (ctx) => {
      const seam = seamOf(env)
      for (const { from, to, top } of bristles) {
        // Neighbouring strips overlap by the seam and a little more, otherwise hairlines would
        // show between them.
        ctx.rect(...lineRect(vertical, from, to, top - seam / 2, top + thick + seam / 2 + 0.6))
      }
    })
    if (!isMain(it)) return
    postLocal(env, it, (_box, alpha) => {
      for (const { q, from, to, end, top } of bristles) {
        if (to - tip > end) continue // off the line
        const wet = lineRect(vertical, Math.max(from, to - tip), to, top, top + 0.92 * thick)
        env.rect(...wet, env.sc.accent, 0.9 * alpha * (1 - smooth(0.7, 0.95, q)))
      }
    })
  },
})

/** Here and there a drop of ink falls on a glyph, and spreads until the whole glyph shows. */
export const inkDrop = enter({
  name: 'インク滴',
  tags: ['calm', 'emotional', 'graphic'],
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.85),
  apply(env, it, p) {
    const { seed, size } = it
    const order = ordAny(it, 151)
    // The spot depends only on the seed and the glyph, so the opening and the drawn drop share one
    // centre.
    const drop = ({ g, x, y, w, h }: SeenGlyph) =>
      [x + 0.2 * w * rs(seed, g.i, 152), y + 0.2 * h * rs(seed, g.i, 153)] as const
    uncovering(it, p, order, 0.5, (q, glyph) => {
      const [x, y] = drop(glyph)
      const { i } = glyph.g
      // Distance from the drop to the glyph's farthest corner, with a margin. For a 100 by 100
      // glyph at size 100, a drop 20 right and 10 below the middle gives hypot(70, 60) + 8, about
      // 100.
      const far =
        Math.hypot(glyph.w / 2 + Math.abs(x - glyph.x), glyph.h / 2 + Math.abs(y - glyph.y)) + 0.08 * size
      const radius = far * E.outCubic((q - 0.12) / 0.88)
      return Array.from({ length: 20 }, (_, k) => {
        const angle = (TAU * k) / 20
        // Whole multiples of the angle make the wavy outline close on itself after a full turn.
        const wobble =
          0.1 * Math.sin(3 * angle + TAU * r(seed, i, 154)) +
          0.07 * Math.sin(5 * angle + TAU * r(seed, i, 155))
        return pointAt(x, y, 18 * k, radius * (1 + wobble))
      })
    })
    if (!isMain(it)) return
    glyphMarks(env, it, p, order, 0.5, (q, glyph, alpha) => {
      // It has landed at 0.12, and then swells while it fades.
      const spread = clamp((q - 0.12) / 0.28)
      // After landing, the radius grows from 0.07 to about 0.15 of the size.
      const radius = 0.07 * size * (E.outBack(q / 0.12, 2) + 4 * 0.28 * spread)
      env.circle(...drop(glyph), radius, env.sc.accent, null, 0, alpha * (1 - spread))
    })
  },
})

/** Each glyph is written piece by piece, from its upper left to its lower right. */
export const strokeOrder = enter({
  name: '一画ずつ',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.9,
  minDur: 0.6,
  pieces: true,
  inDur: (dur, n) => clamp(0.3 + 0.06 * n, 0.4, clamp(0.6 * dur, 0.4, 1.2)),
  apply(_env, it, p) {
    const whole = arriving(p, ordLR, 0.6, (q) => ({ a: E.inOutSine(q), s: lerp(1.15, 1, E.outCubic(q)) }))
    const progress = (i: number, n: number, _j: number, { cx, cy }: PieceShape) => {
      // Rank of a piece within its glyph, with height counting more than side: upper left 0, upper
      // right 0.38, lower left 0.62, lower right 1.
      const turn = clamp(0.62 * (cy + 0.5) + 0.38 * (cx + 0.5))
      // Each piece takes 0.28 of its glyph's time, and the last starts at 0.72, so it ends exactly
      // with the glyph. One of rank 0.38 runs from about 0.27 to 0.55.
      return ((n > 1 ? stg(p, ordLR(i, n), 0.6) : p) - 0.72 * turn) / 0.28
    }
    strokeByStroke(it, p, canFlyInPieces(it) ? null : whole, progress, (q) => {
      const dy = -0.04 * it.size * (1 - E.outCubic(q))
      return PT(0, dy, 0, lerp(1.3, 1, E.outBack(q, 1.8)), 1, 0, clamp(3 * q))
    })
  },
})
