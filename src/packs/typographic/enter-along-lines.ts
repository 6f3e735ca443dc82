/** Something is drawn along the lines, and the text comes with it. */
import { clamp, E, lerp } from '../../core'
import { HIDDEN } from '../../glyphs'
import { arriving, byLine, lines, ordLR, ramp, shownPart, stg } from '../../kit'
import { enter } from '../../recipe'
import { betweenBrackets, drawRules, heightOf, letterOrder } from './motion-kit'

/** Line after line is wiped on, behind a rule that runs ahead under it. */
export const tyLineWipe = enter({
  name: '行送りワイプ',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1,
  apply(env, it, p) {
    const { vertical, sx, sy } = it
    const rows = lines(it)
    const n = rows.length
    const apart = Math.min(0.28, 0.6 / Math.max(1, n))
    const reached = (k: number) => E.inOutCubic(stg(p, ordLR(k, n), (n - 1) * apart))
    const edges = new Map(rows.map(({ li, a0, a1 }, k) => [li, lerp(a0, a1, reached(k))]))
    it.charFns.push((_i, g) => {
      const [middle, length] = vertical ? [g.y * sy, g.h * sy] : [g.x * sx, g.w * sx]
      const shown = ((edges.get(g.li) ?? middle) - middle) / Math.max(1, length) + 0.5
      if (shown <= 0) return HIDDEN
      if (shown >= 1) return null
      const part: [number, number] = [-0.7, 1.2 * shown - 0.6]
      return vertical ? shownPart(g, undefined, part) : shownPart(g, part)
    })
    // Columns have it on their right, like a line at their side.
    drawRules(env, it, { below: vertical ? -0.64 : 0.64, width: Math.max(2, 0.05 * it.size) }, (k) => {
      const q = reached(k)
      return [q < 1 ? E.inCubic(1.4 * q - 0.4) : 1, q]
    })
  },
})

/** A line is drawn under the text, the glyphs grow up out of it one after another, and it is gone again. */
export const tyUnderLift = enter({
  name: '下線から立つ',
  tags: ['editorial', 'graphic', 'pop'],
  w: 1,
  apply(env, it, p) {
    it.charFns.push(
      arriving(ramp(p, 0.22, 0.78), letterOrder(it), 0.38 / 0.78, (q, g) => {
        const high = Math.max(0.02, E.outBack(q, 1.5))
        return byLine(it.vertical, g, { high, below: 0.45 * (1 - high) * heightOf(it, g) })
      }),
    )
    const part = [E.inCubic((p - 0.72) / 0.28), E.outExpo(p / 0.32)] as const
    drawRules(env, it, { below: 0.56, width: Math.max(2.5, 0.055 * it.size) }, () => part)
  },
})

/** Corner brackets start together in the middle and slide apart, and the line appears between them. */
export const tyBracketOpen = enter({
  name: '括弧が開く',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const shown = clamp(p / 0.08) * (1 - clamp((p - 0.78) / 0.22))
    betweenBrackets(env, it, E.inOutCubic((p - 0.08) / 0.62), shown)
  },
})
