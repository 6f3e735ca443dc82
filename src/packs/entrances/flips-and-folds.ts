import { clamp, DEG, E, lerp, mix } from '../../core'
import { arriving, glyphMarks, hinged, linePoint, ordC, ordLR, outQuart } from '../../kit'
import { enter } from '../../recipe'
import { otherAccent } from './kit'

/** Cards pop up face down, glyph after glyph, and turn over like a door. */
export const flipX = enter({
  name: '縦軸フリップ',
  tags: ['pop', 'graphic', 'editorial'],
  apply(env, it, p) {
    const { sc } = env
    const { size } = it
    const back = otherAccent(env, it)
    it.charFns.push(
      arriving(p, ordLR, 0.45, (q, g) => {
        const turn = (1 - E.outBack((q - 0.22) / 0.78, 1.25)) * Math.PI
        const cos = Math.cos(turn)
        const shade = Math.abs(Math.sin(turn))
        if (cos >= 0) return { sx: Math.max(0.04, cos), tint: [sc.bg, 0.5 * shade] }
        return {
          ch: '■',
          // A letter's card is as narrow as the letter.
          sx: (Math.max(0.04, -cos) * Math.min(g.w, g.h)) / size,
          s: 1.02 * E.outBack(q / 0.22, 1.6),
          color: mix(back, sc.bg, 0.35 * shade),
          a: clamp(8 * q),
        }
      }),
    )
  },
})

/** From the middle out, glyphs tumble into place head over heels. */
export const flipY = enter({
  name: '横軸フリップ',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply({ sc }, it, p) {
    it.charFns.push(
      arriving(p, ordC, 0.4, (q) => {
        const turn = (1 - outQuart(q)) * 270 * DEG
        const cos = Math.cos(turn)
        const shade = 0.6 * Math.abs(Math.sin(turn)) + (cos < 0 ? 0.2 : 0)
        return {
          sy: cos < 0 ? Math.min(-0.04, cos) : Math.max(0.04, cos),
          a: clamp(3 * q),
          tint: [sc.bg, Math.min(0.75, shade)],
        }
      }),
    )
  },
})

/** Glyphs lie on their right side and swing up about their corner, one pushing up the next. */
export const domino = enter({
  name: 'ドミノ',
  tags: ['pop'],
  w: 0.7,
  minDur: 0.5,
  inDur: (dur) => clamp(0.42 * dur, 0.15, 0.75),
  apply(_env, { sx, sy, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.55, (q, { w, h }) => ({
        ...hinged((1 - E.outBack(q, 1.5)) * 90, (w * sx) / 2, (h * sy) / 2),
        a: clamp(4 * q),
      })),
    )
  },
})

/** Glyphs unfold like an accordion: one down from its head, the next up from its foot. */
export const fold = enter({
  name: '折り開き',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  apply({ sc }, it, p) {
    it.charFns.push(
      arriving(p, ordLR, 0.5, (q, { i, h }) => {
        const sy = Math.max(0.02, E.outBack(q, 1.6))
        return {
          sy,
          dy: ((i % 2 ? 1 : -1) * (1 - sy) * h * it.sy) / 2,
          a: clamp(4 * q),
          tint: [sc.bg, 0.6 * clamp(1 - sy)],
        }
      }),
    )
  },
})

/** Glyph after glyph is rolled out in the direction of reading, behind a bright edge. */
export const unroll = enter({
  name: '巻き開き',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.9,
  apply(env, it, p) {
    const { vertical, sx, sy, size } = it
    /** How much of its length a glyph has, and the edge up to which it is seen. */
    const rolledOut = (q: number) => {
      const e = E.outCubic(q)
      return { e, k: lerp(0.3, 1, e), edge: lerp(-0.62, 0.62, e) }
    }
    it.charFns.push(
      arriving(p, ordLR, 0.5, (q, { w, h }) => {
        const { k, edge } = rolledOut(q)
        if (vertical) return { sy: k, dy: (-(1 - k) * h * sy) / 2, clipY: [-2, edge], clipX: [-2, 2] }
        return { sx: k, dx: (-(1 - k) * w * sx) / 2, clipX: [-2, edge], clipY: [-2, 2] }
      }),
    )

    glyphMarks(env, it, p, ordLR, 0.5, (q, { x, y, w, h }, alpha) => {
      const { e, k, edge } = rolledOut(q)
      const [along, across, length, thick] = vertical ? [y, x, h, w] : [x, y, w, h]
      const at = along - ((1 - k) * length) / 2 + edge * length * k
      const ends = [-0.56, 0.56].map((end) => linePoint(vertical, at, across + end * thick))
      env.line(ends, env.sc.accent, Math.max(1.5, 0.028 * size), (1 - e) ** 0.6 * alpha)
    })
  },
})
