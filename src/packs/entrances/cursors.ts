/** A cursor runs along the line and leaves the text behind. */
import { clamp, E, h, lerp, smooth } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import { glyphPos, lBox, lineExtent, linePoint, lineRect, outQuint, postLocal } from '../../kit'
import { enter } from '../../recipe'
import { measured } from '../../text'

/** A block decodes glyph after glyph out of four dim signs that run ahead of it. */
export const resolve = enter({
  name: '解読',
  tags: ['glitch', 'editorial'],
  w: 0.9,
  minDur: 0.6,
  // The upper bound is itself kept at 0.3 or more, so the two bounds never cross. Ten glyphs ask
  // for 0.65, but a `dur` of 1 caps that at 0.55.
  inDur: (dur, n) => clamp(0.2 + 0.045 * n, 0.3, clamp(0.55 * dur, 0.3, 0.95)),
  apply(env, it, p) {
    if (p < 0.03) {
      it.charFns.push(() => HIDDEN)
      return
    }
    const { step, sc } = env
    const { seed } = it
    const signs = pool('signs')
    const { lay } = measured(it)
    // The extra 1.8 places carry the block past the end: at p = 1 the last glyph is 1.8 places
    // clear, beyond the 0.6 during which a glyph keeps the accent colour.
    const at = p * (lay.N + 1.8)
    const front = Math.floor(at)
    it.charFns.push((i) => {
      if (i < front) return at - i - 1 < 0.6 ? { color: sc.accent } : null
      // The block stands in for the glyph at `front`, so only the four after it show signs.
      if (i === front || i > front + 4) return HIDDEN
      return { ch: signs[h(seed, i, step, 51) % signs.length], a: 0.5, color: sc.sub }
    })
    postLocal(env, it, (_box, alpha) => {
      const g = lay[front]
      // Near the end `front` is past the last glyph and no block is drawn; with ten glyphs that
      // starts at p = 10 / 11.8, about 0.85.
      if (!g) return
      const [x, y] = glyphPos(g, it)
      const w = 0.9 * g.w * it.sx
      const high = 0.98 * g.h * it.sy
      env.rect(x - w / 2, y - high / 2, w, high, sc.accent, alpha)
    })
  },
})

/** A bar sweeps along the line; behind it the glyphs grow into place. */
export const cursorSweep = enter({
  name: 'カーソル掃引',
  tags: ['editorial', 'graphic'],
  inDur: (dur) => clamp(0.4 * dur, 0.14, 0.7),
  apply(env, it, p) {
    const { vertical, size, sx, sy } = it
    const width = 0.28 * size * (vertical ? sy : sx)
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    const bar = lerp(u0 - width, u1 + 1.5 * width, E.outQuad(p / 0.85))
    it.charFns.push((_i, g) => {
      const [u] = linePoint(vertical, ...glyphPos(g, it))
      const length = vertical ? g.h * sy : g.w * sx
      // Growth follows the bar's rear edge: q is 0 as that edge meets the glyph's near side and 1
      // once it is 0.2 × size beyond the far side.
      const q = (bar - width / 2 - (u - length / 2)) / (length + 0.2 * size)
      if (q <= 0) return HIDDEN
      if (q >= 1) return null
      const away = 1 - outQuint(q)
      return { a: clamp(3 * q), s: 1 - 0.3 * away, [vertical ? 'dy' : 'dx']: 0.3 * size * away }
    })
    postLocal(env, it, (box, alpha) => {
      const { c0, c1 } = lineExtent(vertical, box, 0.15 * size)
      // The bar thins about its own middle late in the sweep, and below half a unit it is dropped.
      const thick = width * (1 - smooth(0.78, 0.94, p))
      if (thick < 0.5) return
      env.rect(...lineRect(vertical, bar - thick / 2, bar + thick / 2, c0, c1), env.sc.accent, alpha)
    })
  },
})
