/** The text is cut, and its parts come together from opposite sides. */
import type { Glyph, GlyphOp } from '../../contract'
import { clamp } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPre,
  arriving,
  copyDraw,
  cutUp,
  dirOf,
  dRange,
  ordC,
  ordLR,
  outQuint,
  passing,
  stg,
} from '../../kit'
import { enter } from '../../recipe'

/**
 * The upper and lower half of each glyph slide into its place from either side; in columns, right and left.
 */
export const splitJoin = enter({
  name: '上下合体',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  apply(env, it, p) {
    const dir = dirOf(env, 13)
    const { vertical, sx, sy } = it
    const half =
      (side: number) =>
      (q: number, g: Glyph): GlyphOp => {
        if (g.r90) return side < 0 ? { a: clamp(2 * q) } : HIDDEN
        const off = side * dir * 1.1 * (1 - outQuint(q)) // in glyphs
        const place: [number, number] = [-0.62 - off, 0.62 - off]
        if (vertical) return { dy: off * g.h * sy, clipY: place, clipX: side < 0 ? [0, 2] : [-2, 0.004] }
        return { dx: off * g.w * sx, clipX: place, clipY: side < 0 ? [-2, 0.004] : [0, 2] }
      }
    const first = arriving(p, ordLR, 0.4, half(-1))
    it.charFns.push(first)
    addPre(it, () => copyDraw(env, it, first, passing(p, ordLR, 0.4, half(1)), { shadow: null }))
  },
})

/** Upright slices of the line slide into place from above and below, the middle ones first. */
export const vSlice = enter({
  name: '縦スライス',
  tags: ['graphic', 'glitch'],
  apply(_env, it, p) {
    const { size } = it
    const area = dRange(it, 0.3 * size)
    const n = clamp(Math.round(area.w / (0.55 * size)), 4, 8)
    const distance = 0.9 * dRange(it).h + 1.4 * size
    cutUp(it, area, n, (k) => (k % 2 ? 1 : -1) * distance * (1 - outQuint(stg(p, ordC(k, n), 0.5))))
    it.alpha *= clamp(3 * p)
  },
})
