/** Something is drawn along the lines, and takes the text with it. */
import { clamp, E } from '../../core'
import {
  byLine,
  clipLocal,
  lBox,
  leaving,
  lineExtent,
  linePoint,
  lineRect,
  moveLocal,
  ramp,
  shownPart,
} from '../../kit'
import { exit } from '../../recipe'
import { betweenBrackets, drawRules, heightOf, readingOrder } from './motion-kit'

/** The lines are struck out; the glyphs collapse onto the stroke, and it draws back. */
export const tyStrike = exit({
  name: '線で消す',
  tags: ['editorial', 'graphic', 'emotional'],
  w: 1,
  apply(env, it, p) {
    it.charFns.push(
      leaving(ramp(p, 0.3, 0.7), readingOrder(env, it), 0.3 / 0.7, (q, g) => {
        const e = E.inCubic(q)
        return { ...byLine(it.vertical, g, { high: 1 - 0.95 * e }), a: 1 - e * e }
      }),
    )
    const part = [E.inCubic((p - 0.74) / 0.26), E.outExpo(p / 0.38)] as const
    const below = it.vertical ? -0.04 : 0.04
    drawRules(env, it, { below, width: Math.max(2.5, 0.07 * it.size), alpha: 1, pad: 0.1 }, () => part)
  },
})

/** A line is drawn under the text, every glyph sinks into it, and it is gone too. */
export const tyUnderSink = exit({
  name: '下線へ沈む',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1,
  apply(env, it, p) {
    it.charFns.push(
      leaving(ramp(p, 0.2, 0.75), readingOrder(env, it), 0.4 / 0.75, (q, g) => {
        const sunk = 1.25 * E.inCubic(q)
        const left = it.vertical
          ? shownPart(g, [sunk - 0.55, 0.7])
          : shownPart(g, undefined, [-0.7, 0.55 - sunk])
        return { ...byLine(it.vertical, g, { below: sunk * heightOf(it, g) }), ...left }
      }),
    )
    const part = [E.inCubic((p - 0.78) / 0.22), E.outExpo(p / 0.28)] as const
    drawRules(env, it, { below: 0.56, width: Math.max(2.5, 0.05 * it.size), alpha: 1 }, () => part)
  },
})

/**
 * The text moves up in three jerks, like paper in a typewriter, and out of its window. Columns move to the
 * right.
 */
export const tyLineFeed = exit({
  name: '改行送り',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1,
  apply({ W, H }, it, p) {
    const { vertical, size } = it
    const { c0, c1 } = lineExtent(vertical, lBox(it))
    const jerk = Math.floor(3 * p)
    const fed = (jerk + E.outCubic(2.6 * (3 * p - jerk))) / 3
    const across = (vertical ? 1 : -1) * Math.min(1, fed) * (c1 - c0 + 0.3 * size)
    moveLocal(it, ...linePoint(vertical, 0, across))
    const pad = 0.12 * size
    const far = W + H
    // The window stays behind. It turns with the text, of which an upright one would cut off the ends.
    clipLocal(it, (ctx) => ctx.rect(...lineRect(vertical, -far, far, c0 - pad - across, c1 + pad - across)))
  },
})

/** Corner brackets appear at both ends of the text and close on its middle. */
export const tyBracketClose = exit({
  name: '括弧閉じ',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const shown = clamp(p / 0.12) * (1 - clamp((p - 0.84) / 0.16))
    betweenBrackets(env, it, 1 - E.inOutCubic((p - 0.12) / 0.7), shown)
  },
})
