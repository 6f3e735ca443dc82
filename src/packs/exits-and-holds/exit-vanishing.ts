/** The glyphs dissolve into nothing, one by one. */
import { clamp, E, mix, r, rs, smooth } from '../../core'
import { HIDDEN, PID, PT } from '../../glyphs'
import {
  canFlyInPieces,
  dBox,
  glyphMarksUnskewed,
  leaving,
  ordAny,
  orderOf,
  pointAt,
  shownPart,
  stg,
} from '../../kit'
import { exit } from '../../recipe'
import { roughly, sideOf } from './kit'

/** Glyph after glyph goes out of focus, rising and swelling a little. */
export const blurOutStagger = exit({
  name: '字ごとボケ',
  tags: ['calm', 'emotional'],
  apply(env, it, p) {
    const { size } = it
    const blur = env.pass === 'main' ? Math.min(0.09 * size, 0.02 * Math.min(env.W, env.H)) : 0
    it.charFns.push(
      leaving(p, orderOf(env, it), 0.55, (q) => {
        const e = E.inOutSine(q)
        return { blur: blur * e, a: 1 - q, dy: -0.12 * size * e, s: 1 + 0.22 * e }
      }),
    )
  },
})

/** The strokes crumble softly, here and there, and sooner on the left than on the right. */
export const dissolve = exit({
  name: 'ほろほろ',
  tags: ['calm', 'emotional'],
  w: 0.9,
  pieces: true,
  apply({ step }, it, p) {
    const { seed, size } = it
    const { x0, w } = dBox(it)
    it.shatter = true
    it.pieceFns.push((i, j, _piece, ox) => {
      const q = (p - 0.5 * r(seed, i, j, 71) - 0.25 * clamp((ox + it.x - x0) / Math.max(1, w))) / 0.25
      if (q <= 0) return PID
      return q < 1 ? PT(0, -0.05 * size * q, 0, 1 + 0.3 * q, 1, 0, 1 - q) : null
    })
    // Only flat text comes in pieces. The glyphs of any other flicker out.
    if (canFlyInPieces(it)) return
    it.charFns.push((i) => {
      const q = stg(p, ordAny(it, 72)(i), 0.7)
      return q > 0 && r(seed, step, i, 73) < q ? HIDDEN : null
    })
  },
})

/** The glyphs swell, shivering and flushed, and pop: a ring and eight sparks fly off. */
export const popOut = exit({
  name: '弾ける',
  tags: ['pop'],
  apply(env, it, p) {
    const { seed, size } = it
    const { accent } = env.sc
    const order = roughly(env, it, 0.4, 1001)
    it.charFns.push(
      leaving(p, order, 0.5, (q) => {
        if (q >= 0.55) return HIDDEN
        const u = q / 0.55
        const shiver = 0.07 * Math.sin(26 * u) * u
        return { s: 1 + 0.5 * u * u, sx: 1 + shiver, sy: 1 - shiver, tint: [accent, 0.7 * u] }
      }),
    )
    glyphMarksUnskewed(env, it, p, order, 0.5, (q, { g, x, y }) => {
      if (q < 0.55) return
      const u = (q - 0.55) / 0.45
      const e = E.outCubic(u)
      const thick = Math.max(1, 0.08 * size * (1 - u))
      const shown = 1 - u
      env.circle(x, y, size * (0.35 + 0.45 * e), null, accent, thick, shown)
      const from = size * (0.5 + 0.55 * e)
      for (let k = 0; k < 8; k++) {
        const angle = 360 * r(seed, g.i, 1002) + 45 * k
        const ends = [from, from + 0.16 * size * (1 - u)].map((far) => pointAt(x, y, angle, far))
        env.line(ends, accent, thick, shown)
      }
    })
  },
})

/** How much of a glyph has burnt away, from its foot. */
const burnt = (q: number) => clamp((q - 0.12) / 0.88) ** 1.15

/** The glyphs glow, char and burn away from their feet up, and embers rise. The fire starts at either end. */
export const burn = exit({
  name: '焼失',
  tags: ['emotional', 'glitch'],
  w: 0.8,
  outDur: (dur) => clamp(0.36 * dur, 0.28, 0.7),
  apply(env, it, p) {
    const { step, sc } = env
    const { seed, size } = it
    const text = it.color
    const order = roughly(env, it, 0.4, 1101, -sideOf(env, 5))
    it.charFns.push(
      leaving(p, order, 0.45, (q, g) => {
        const heat = smooth(0, 0.2, q)
        return {
          ...shownPart(g, undefined, [-1.2, 0.72 - 1.44 * burnt(q)]),
          color: mix(mix(text, sc.accent, heat), sc.bg, 0.75 * smooth(0.35, 0.95, q)),
          dy: -0.1 * size * burnt(q),
          dx: 0.012 * size * rs(seed, g.i, step, 1102) * heat,
        }
      }),
    )
    glyphMarksUnskewed(env, it, p, order, 0.45, (q, { g, x, y, w, h }) => {
      for (let j = 0; j < 5; j++) {
        const born = 0.15 + 0.6 * r(seed, g.i, j, 1103)
        const age = (q - born) / 0.35
        if (age <= 0 || age >= 1) continue
        const edge = y + (0.72 - 1.44 * burnt(born)) * h - 0.1 * size * burnt(born)
        const aside = 0.4 * w * rs(seed, g.i, j, 1104) + 0.05 * size * Math.sin(6 * age + j)
        const radius = Math.max(1, 0.04 * size * (1 - age))
        env.circle(x + aside, edge - 0.55 * size * age, radius, sc.accent, null, 0, 1 - age)
      }
    })
  },
})
