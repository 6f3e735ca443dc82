/** Glyphs come softly, one by one. */
import { clamp, E, lerp, r, rgba, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import { arriving, ordLR } from '../../kit'
import { enter } from '../../recipe'

/** Glyph after glyph comes into focus, sinking a little and shrinking into place. */
export const blurStagger = enter({
  name: 'ブラー段差',
  tags: ['calm', 'emotional'],
  w: 1.2,
  apply(_env, { size, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.55, (q) => {
        const e = E.outCubic(q)
        return {
          blur: Math.min(42, 0.14 * size) * (1 - e),
          a: e ** 0.6,
          s: lerp(1.35, 1, e),
          dy: -0.16 * size * (1 - e),
        }
      }),
    )
  },
})

/** Glyph after glyph fades in, rising a hair. */
export const fadeStagger = enter({
  name: '字ごとフェード',
  tags: ['calm', 'emotional'],
  w: 1.2,
  inDur: (dur) => clamp(0.45 * dur, 0.15, 0.85),
  apply(_env, { size, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.62, (q) => ({ a: E.inOutSine(q), dy: 0.07 * size * (1 - E.outCubic(q)) })),
    )
  },
})

/** The glyphs rock on a wave that runs along the line and dies away. */
export const waveIn = enter({
  name: '波立ち',
  tags: ['pop', 'emotional'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.45 * dur, 0.15, 0.85),
  apply(_env, { size, charFns }, p) {
    const height = (1 - p) ** 1.6
    charFns.push((i, _g, n) => {
      const a = clamp(2.4 * p - 1.3 * ordLR(i, n))
      const phase = 3.6 * Math.PI * p - 0.8 * i
      return a > 0
        ? { a, dy: -0.66 * size * height * Math.sin(phase), rot: 13 * height * Math.cos(phase) }
        : HIDDEN
    })
  },
})

/** Here and there, glyphs soak through the paper and sharpen, in a glow that dries up. */
export const inkBleed = enter({
  name: 'にじみ',
  tags: ['calm', 'emotional'],
  inDur: (dur) => clamp(0.45 * dur, 0.15, 0.8),
  apply(_env, it, p) {
    const { seed, size } = it
    it.charFns.push(
      arriving(
        p,
        (i, n) => (n > 1 ? r(seed, i, 91) : 0),
        0.45,
        (q) => ({
          s: lerp(0.5, 1, E.outBack(q, 1.1)),
          blur: Math.min(36, 0.16 * size) * (1 - E.outCubic(q)) ** 1.3,
          a: clamp(3.2 * q),
        }),
      ),
    )
    const wet = 1 - smooth(0.2, 0.88, p)
    if (wet > 0.02) it.shadow ??= { color: rgba(it.color, 0.55 * wet), blur: 0.3 * size * wet }
  },
})
