import { clamp, E, r, rs, smooth } from '../../core'
import { dBox, leaving, ordAny, orderOf, turned } from '../../kit'
import { exit } from '../../recipe'
import { sideOf } from './kit'

/** Glyph after glyph spins away with a small hop, shrinking to nothing. */
export const spinOut = exit({
  name: '回って消える',
  tags: ['pop'],
  w: 0.9,
  apply(env, it, p) {
    const side = sideOf(env, 3)
    it.charFns.push(
      leaving(p, orderOf(env, it), 0.45, (q, g) => ({
        rot: side * (g.i % 2 ? 1 : 0.8) * 250 * E.inQuad(q),
        s: Math.max(0.01, 1 - E.inCubic(q)),
        dy: -0.18 * Math.sin(Math.PI * q) * g.h * it.sy,
        a: 1 - smooth(0.8, 1, q),
      })),
    )
  },
})

/** A wave lifts glyph after glyph and drops it; it tumbles down and forward. */
export const waveOut = exit({
  name: '波で崩れる',
  tags: ['pop', 'emotional'],
  w: 0.9,
  apply(env, it, p) {
    const height = 0.42 * it.size
    it.charFns.push(
      leaving(p, orderOf(env, it), 0.55, (q) => ({
        dy: (2.6 * q * q - Math.sin(Math.PI * q)) * height,
        dx: 0.6 * q * height,
        rot: 28 * Math.sin(1.5 * Math.PI * q) + 30 * q,
        a: 1 - smooth(0.45, 1, q),
      })),
    )
  },
})

/** Here and there, glyphs are tossed up a little and fall out of the frame, tumbling. */
export const gravity = exit({
  name: '重力落下',
  tags: ['pop', 'emotional'],
  outDur: (dur) => clamp(0.38 * dur, 0.3, 0.75),
  apply({ H }, it, p) {
    const { seed, size, rot } = it
    const depth = Math.max(2 * size, H - dBox(it).y0 + 1.2 * size)
    it.charFns.push(
      leaving(p, ordAny(it, 901), 0.4, (q, { i }) => {
        const toss = size * (0.12 + 0.22 * r(seed, i, 902))
        const launch = 2 * toss + Math.sqrt(4 * toss * toss + 4 * toss * depth)
        const down = (depth + launch) * q * q - launch * q
        // Down the frame, however the text lies.
        const [dx, dy] = turned(0.9 * size * rs(seed, i, 903) * q, down, -rot)
        return { dx, dy, rot: 240 * rs(seed, i, 904) * q * q, a: 1 - smooth(0.92, 1, q) }
      }),
    )
  },
})
