/** Wheels, a fan and a drum. */
import { clamp, DEG, E, lerp, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  arriving,
  byLine,
  dirOf,
  glyphAlong,
  glyphPos,
  hinged,
  lBox,
  lineExtent,
  ordLR,
  ordRL,
  outQuart,
} from '../../kit'
import { enter } from '../../recipe'
import { measured } from '../../text'

/** The glyphs roll into place like wheels, in a row from one end of the line. */
export const rollIn = enter({
  name: '転がり',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { vertical, size, sx, sy } = it
    const dir = dirOf(env, 43)
    const distance = dir * 2.3 * size * (0.75 + 0.4 * env.fx.motion)
    // The foremost starts first: no two roll through each other.
    it.charFns.push(
      arriving(p, dir < 0 ? ordRL : ordLR, 0.22, (q, g) => {
        const along = distance * (1 - E.outBack(q, 1.25))
        const radius = Math.max(4, 0.5 * Math.min(g.w * sx, g.h * sy))
        return {
          ...byLine(vertical, g, { along }),
          rot: along / radius / DEG,
          s: lerp(0.72, 1, E.outCubic(q)),
          a: clamp(5 * q),
        }
      }),
    )
  },
})

/**
 * The glyphs lie on each other like the ribs of a shut fan, which opens from a pivot below the line's
 * beginning.
 */
export const fanOpen = enter({
  name: '扇開き',
  tags: ['emotional', 'graphic', 'calm'],
  w: 0.9,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply(_env, it, p) {
    const { vertical, size } = it
    const { x0, y0, y1, w, h } = lBox(it)
    const [px, py] = vertical
      ? [x0 - 0.8 * size - w / 2, y0 + 0.5 * size]
      : [x0 + 0.5 * size, y1 + 0.8 * size + h / 2]
    const angles = measured(it).lay.map((g) => {
      const [x, y] = glyphPos(g, it)
      return Math.atan2(y - py, x - px) / DEG
    })
    const shut = Math.min(...angles) - 0.45 / DEG
    const open = E.outBack(p, 1.15)
    it.charFns.push((i, g) => {
      const [x, y] = glyphPos(g, it)
      return { ...hinged((shut - angles[i]) * (1 - open), px - x, py - y), a: clamp(3.5 * p) }
    })
  },
})

/** The line comes round on a drum, whose face then flattens out. */
export const cylinder = enter({
  name: '円筒回転',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.9,
  apply(env, it, p) {
    const { vertical, size } = it
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    const radius = Math.max(0.6 * size, (u1 - u0) / 2) / 1.2
    const turn = dirOf(env, 61) * 2.4 * (1 - outQuart(p))
    const flat = smooth(0.5, 1, p)
    it.charFns.push((_i, g) => {
      const u = glyphAlong(g, it)
      const off = u - (u0 + u1) / 2
      const angle = off / radius + turn
      const front = Math.cos(angle) // 1 for what faces the viewer, below 0 on the back
      if (flat < 0.5 && front <= 0.04) return HIDDEN
      const along = lerp(radius * Math.sin(angle), off, flat) - off
      return {
        ...byLine(vertical, g, { along, long: lerp(Math.max(0.04, front), 1, flat) }),
        a: clamp(6 * p) * lerp(clamp(1.6 * front), 1, flat),
        tint: [env.sc.bg, 0.6 * (1 - lerp(clamp(front), 1, flat))],
      }
    })
  },
})
