/** Glyphs fly in from around the line. */
import { clamp, E, lerp, r, rs, TAU } from '../../core'
import { arriving, dirOf, glyphPos, lBox, ordLR, pointAt, turned } from '../../kit'
import { enter } from '../../recipe'

/** The glyphs swirl in from a wide ring, each on an orbit of its own, spinning and growing. */
export const spiralIn = enter({
  name: '螺旋集合',
  tags: ['pop', 'emotional'],
  w: 0.7,
  minDur: 0.5,
  inDur: (dur) => clamp(0.42 * dur, 0.15, 0.75),
  apply(env, it, p) {
    const { size } = it
    const { cx, cy } = lBox(it)
    const dir = dirOf(env, 29)
    it.charFns.push(
      arriving(p, ordLR, 0.15, (q, g) => {
        const away = 1 - E.outCubic(q)
        const [gx, gy] = glyphPos(g, it)
        const swirl = 200 * dir * away
        const wider = 1 + 0.7 * away
        const [x, y] = turned((gx - cx) * wider, (gy - cy) * wider, swirl)
        const [toX, toY] = pointAt(x, y, 360 * r(env.cut.seed, g.i, 31) + swirl, size * away)
        return {
          dx: toX - (gx - cx),
          dy: toY - (gy - cy),
          rot: 320 * dir * away,
          s: lerp(1, 0.45, away),
          a: clamp(5 * q),
        }
      }),
    )
  },
})

/** How far a glyph is from the magnet at q: it drifts, is torn in, and recoils through its place. */
const pull = (q: number) => {
  if (q < 0.36) return { far: 1 - 0.16 * E.outCubic(q / 0.36), a: 0.5 * clamp(8 * q) }
  if (q < 0.6) {
    const t = (q - 0.36) / 0.24
    return { far: 0.84 * (1 - E.inCubic(t)), a: lerp(0.5, 1, clamp(3 * t)) }
  }
  const t = (q - 0.6) / 0.4
  return { far: -0.1 * Math.sin(TAU * t) * (1 - t), a: 1 }
}

/** Faint glyphs drift about the line, then snap to their places as if by a magnet. */
export const magnet = enter({
  name: '磁石',
  tags: ['pop', 'graphic'],
  w: 0.8,
  minDur: 0.6,
  inDur: (dur) => clamp(0.48 * dur, 0.2, 0.85),
  apply(_env, { seed, size, charFns }, p) {
    charFns.push(
      arriving(
        p,
        (i, n) => (n > 1 ? r(seed, i, 81) : 0),
        0.3,
        (q, { i }) => {
          const { far, a } = pull(q)
          const [dx, dy] = pointAt(0, 0, 360 * r(seed, i, 82), size * (1.3 + 1.5 * r(seed, i, 83)) * far)
          const snap = Math.exp(-(((q - 0.6) / 0.05) ** 2))
          return { dx, dy, rot: 55 * rs(seed, i, 84) * far, s: 1 + 0.14 * snap, a }
        },
      ),
    )
  },
})
