/** Glyphs flicker and flash as they come on. */
import type { GlyphOp } from '../../contract'
import { clamp, h, lerp, lum, r, rgba, rs, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import { arriving, dRange, ordAny, outQuint } from '../../kit'
import { enter } from '../../recipe'
import { bandsOver } from '../../text'
import { otherAccent } from './kit'

/** Glyph by glyph, in any order, the text flashes up in the accent and draws in to its size. */
export const randomOrder = enter({
  name: 'ランダム順',
  tags: ['pop', 'glitch'],
  apply(env, it, p) {
    const flash = otherAccent(env, it)
    it.charFns.push(
      arriving(p, ordAny(it, 61), 0.62, (q) => ({
        s: lerp(1.45, 1, outQuint(q)),
        a: clamp(6 * q),
        color: q < 0.42 ? flash : undefined,
      })),
    )
  },
})

/** Glyphs jump about in the ghosts' colours, more and more of them, while the line is torn into stripes. */
export const glitchIn = enter({
  name: 'グリッチ出現',
  tags: ['glitch'],
  w: 1.2,
  apply({ sc, step }, it, p) {
    const { seed, size } = it
    const tints = [sc.accent, sc.ghostA, sc.ghostB, sc.accent2]
    it.charFns.push((i) => {
      const settled = 0.38 + 0.52 * r(seed, i, 71)
      if (p >= settled) return null
      const away = 1 - p / settled
      if (r(seed, i, step, 72) > 0.25 * clamp(12 * p) + 0.75 * (1 - away)) return HIDDEN
      const op: GlyphOp = {
        dx: 0.5 * size * away * rs(seed, i, step, 73),
        dy: 0.14 * size * away * rs(seed, i, step, 74),
      }
      if (r(seed, i, step, 75) < 0.55) op.color = tints[h(seed, i, step, 76) % tints.length]
      if (r(seed, i, step, 77) < 0.35) op.sx = lerp(0.55, 1.9, r(seed, i, step, 78))
      return op
    })

    if (p >= 0.85 || r(seed, step, 79) >= 0.6) return
    const { y0, h: height } = dRange(it, 0.3 * size)
    const reach = 0.6 * size * (1 - p) ** 1.2
    it.bands = bandsOver(it, y0, height, 5, (k) =>
      r(seed, step, k, 80) < 0.7 ? reach * rs(seed, step, k, 81) : 0,
    )
  },
})

/** The letters are faint tubes that sputter and light up, one here and one there. */
export const neonOn = enter({
  name: 'ネオン点灯',
  tags: ['glitch', 'emotional', 'pop'],
  w: 0.8,
  minDur: 0.6,
  inDur: (dur) => clamp(0.5 * dur, 0.2, 0.9),
  apply(env, it, p) {
    const { step } = env
    const { seed, size } = it
    it.charFns.push((i) => {
      const lit = 0.3 + 0.45 * r(seed, i, 101)
      if (p >= lit + 0.12) return null
      const sputter = p - lit + 0.22
      if (sputter < 0) return { a: 0.1 * clamp(8 * p) }
      return r(seed, i, step, 102) < 0.25 + 0.75 * clamp(sputter / 0.34) ? null : { a: 0.1 }
    })
    const text = it.color
    const glow = smooth(0.1, 0.4, p) * (1 - smooth(0.62, 0.92, p))
    if (glow > 0.01 && !it.shadow) {
      const color = lum(text) > 0.35 ? text : env.sc.accent
      it.shadow = { color: rgba(color, 0.95), blur: Math.min(80, 0.32 * size) * glow }
    }
  },
})
