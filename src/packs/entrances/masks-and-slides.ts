import type { EnterEntry, Glyph, GlyphOp, LyricItem } from '../../contract'
import { clamp, E } from '../../core'
import { arriving, dirOf, OPEN, ordLR, outQuint } from '../../kit'
import { enter } from '../../recipe'
import { glyphCount } from '../../text'

/**
 * A glyph `fx` widths and `fy` heights off its place, seen only as far as it is there already. One that
 * vertical text has turned fades in instead.
 */
const masked = ({ sx, sy }: LyricItem, g: Glyph, fx: number, fy: number): GlyphOp => {
  const moved = { dx: fx * g.w * sx, dy: fy * g.h * sy }
  if (g.r90) return { ...moved, a: clamp(1 - 1.4 * Math.max(Math.abs(fx), Math.abs(fy))) }
  return {
    ...moved,
    clipX: fx ? [-0.62 - fx, 0.62 - fx] : OPEN,
    clipY: fy ? [-0.66 - fy, 0.66 - fy] : OPEN,
  }
}

/** Glyph after glyph slides into its place from behind an edge of it. `off` says how far away it is at q. */
const fromBehindAnEdge =
  (off: (q: number) => [fx: number, fy: number]): EnterEntry['apply'] =>
  (_env, it, p) => {
    it.charFns.push(arriving(p, ordLR, 0.45, (q, g) => masked(it, g, ...off(q))))
  }

/** Glyph after glyph rises into view from its foot. */
export const riseMask = enter({
  name: '下から出現',
  tags: ['editorial', 'graphic', 'calm', 'emotional'],
  w: 1.4,
  apply: fromBehindAnEdge((q) => [0, 1.15 * (1 - outQuint(q))]),
})

/** Glyph after glyph drops into view from its head, a little too far, and settles. */
export const dropMask = enter({
  name: '上から出現',
  tags: ['editorial', 'graphic', 'pop'],
  w: 1.2,
  apply: fromBehindAnEdge((q) => [0, -1.15 * (1 - E.outBack(q, 1.35))]),
})

/** Glyph after glyph slides into view from its right side. */
export const slideR = enter({
  name: '右からスライド',
  tags: ['editorial', 'graphic', 'pop'],
  apply: fromBehindAnEdge((q) => [1.2 * (1 - outQuint(q)), 0]),
})

/** Glyph after glyph glides in from the left, fading in. */
export const slideL = enter({
  name: '左からスライド',
  tags: ['editorial', 'calm', 'pop'],
  apply(_env, { size, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.5, (q) => ({ dx: -0.85 * size * (1 - outQuint(q)), a: clamp(1.6 * q) ** 1.6 })),
    )
  },
})

/** The whole line shoots in along its direction from either end, a little too far, and settles. */
export const slideWhole = enter({
  name: '全体スライド',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const distance = it.size * (glyphCount(it.text) > 1 ? 3.2 : 1.3) * (0.7 + 0.6 * env.fx.motion)
    it[it.vertical ? 'y' : 'x'] += dirOf(env, 11) * distance * (1 - E.outBack(p, 1.7))
    it.alpha *= clamp(4 * p)
  },
})
