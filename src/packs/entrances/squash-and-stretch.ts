/** Glyph after glyph arrives as if made of rubber. */
import { clamp, DEG, E, rs } from '../../core'
import { arriving, bell, dirOf, ordLR, outQuint } from '../../kit'
import { enter } from '../../recipe'

/**
 * A leap up from below the line, landing at q = 0.5, and two small hops after it; in heights of the glyph.
 */
const leap = (q: number) => {
  const hop = (from: number, length: number, height: number) => {
    const t = (q - from) / length
    return -4 * height * t * (1 - t)
  }
  // A parabola from 1.6 below the line, over 1.2 above it, down onto it.
  if (q < 0.5) return 7.666 * (2 * q) ** 2 - 9.266 * (2 * q) + 1.6
  if (q < 0.76) return hop(0.5, 0.26, 0.24)
  return q < 0.9 ? hop(0.76, 0.14, 0.06) : 0
}

/** Glyphs leap high over the line, tilting, land flat on their feet and hop twice. */
export const bounceBig = enter({
  name: '大ジャンプ',
  tags: ['pop'],
  w: 0.7,
  minDur: 0.7,
  inDur: (dur) => clamp(0.5 * dur, 0.2, 0.95),
  apply(_env, { seed, sy: itemSy, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.35, (q, g) => {
        const impact = Math.exp(-(((q - 0.5) / 0.035) ** 2)) + 0.6 * Math.exp(-(((q - 0.76) / 0.03) ** 2))
        const sy = 1 - 0.3 * impact
        return {
          sy,
          sx: 1 + 0.24 * impact,
          dy: (leap(q) + (1 - sy) / 2) * g.h * itemSy,
          rot: 28 * rs(seed, g.i, 21) * bell(q / 0.5),
          a: clamp(7 * q),
        }
      }),
    )
  },
})

/** Glyphs drop in, drawn out by the fall, are squashed flat and wobble upright. */
export const squashDrop = enter({
  name: '潰れて着地',
  tags: ['pop'],
  w: 0.8,
  minDur: 0.5,
  inDur: (dur) => clamp(0.42 * dur, 0.15, 0.75),
  apply(_env, { sy: itemSy, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.4, (q, g) => {
        const fall = Math.min(1, q / 0.22)
        const t = (q - 0.22) / 0.78
        const sy = fall < 1 ? 1 + 0.4 * fall : 1 - 0.58 * Math.exp(-3 * t) * Math.cos(6.2 * t) * (1 - t)
        return {
          sy,
          sx: sy ** -0.8,
          dy: ((1 - sy) / 2 - 1.7 * (1 - fall * fall)) * g.h * itemSy,
          a: clamp(10 * q),
        }
      }),
    )
  },
})

/** Glyphs spring open sideways from a sliver and wobble. */
export const rubber = enter({
  name: 'ゴム伸び',
  tags: ['pop'],
  w: 0.8,
  minDur: 0.45,
  inDur: (dur) => clamp(0.42 * dur, 0.15, 0.75),
  apply(_env, { charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.4, (q) => {
        const sx = Math.max(0.03, 1 - (1 - q) ** 2 * Math.cos(3.5 * Math.PI * q))
        return { sx, sy: clamp(1 + 0.45 * (1 - sx), 0.72, 1.45), a: clamp(6 * q) }
      }),
    )
  },
})

/** Glyphs slide in leaning hard, straighten up on their feet, a little too far, and settle. */
export const skewIn = enter({
  name: 'スキュー',
  tags: ['editorial', 'graphic'],
  w: 0.9,
  apply(env, { size, sy, charFns }, p) {
    const dir = dirOf(env, 23)
    charFns.push(
      arriving(p, ordLR, 0.45, (q, g) => {
        const skew = dir * 60 * (1 - E.outBack(q, 1.6))
        return {
          skew,
          dx: dir * 0.7 * size * (1 - outQuint(q)) - (Math.tan(skew * DEG) * g.h * sy) / 2,
          a: clamp(3 * q),
        }
      }),
    )
  },
})
