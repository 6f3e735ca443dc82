/** The letters are there as outlines first. */
import type { GlyphOp } from '../../contract'
import { clamp, E, lerp, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPre,
  arriving,
  copyDraw,
  fadeFill,
  inOutQuart,
  ordLR,
  outlined,
  outQuart,
  outQuint,
  passing,
} from '../../kit'
import { enter } from '../../recipe'

/** The whole line is written as outlines, and then fills. */
export const strokeDraw = enter({
  name: '線画から塗り',
  tags: ['calm', 'emotional', 'editorial'],
  minDur: 0.8,
  inDur: (dur) => clamp(0.5 * dur, 0.2, 0.95),
  apply(_env, it, p) {
    if (!p) it.alpha = 0 // a pen leaves dots where it is set down
    it.dash = E.outQuad(p / 0.86)
    fadeFill(it, smooth(0.42, 0.9, p))
    it.stroke ||= Math.max(0.6, 0.032 * it.size * (1 - smooth(0.55, 0.86, p)))
  },
})

/** Glyph after glyph shrinks into place as an outline, which fills from its foot and fades. */
export const outlineFill = enter({
  name: '輪郭→塗り',
  tags: ['graphic', 'pop', 'editorial'],
  minDur: 0.7,
  inDur: (dur) => clamp(0.5 * dur, 0.2, 0.9),
  apply(env, it, p) {
    const hollow = (q: number): GlyphOp => ({ s: lerp(1.3, 1, outQuint(q / 0.35)), a: clamp(5 * q) })
    if (it.fill === false) {
      it.charFns.push(arriving(p, ordLR, 0.4, hollow))
      return
    }
    const filling = arriving(p, ordLR, 0.4, (q, g) => {
      const full = (q - 0.3) / 0.55
      if (full <= 0) return HIDDEN
      if (full >= 1) return {}
      if (g.r90) return { a: full }
      return { clipY: [lerp(0.66, -0.68, inOutQuart(full)), 0.72], clipX: [-2, 2] }
    })
    const outline = passing(p, ordLR, 0.4, (q) => {
      const { s, a = 1 } = hollow(q)
      return { s, a: a * (1 - smooth(0.68, 0.9, q)) }
    })
    it.charFns.push(filling)
    addPre(it, () => {
      const width = it.stroke || Math.max(1.2, 0.028 * it.size)
      copyDraw(env, it, filling, outline, outlined(it.strokeColor ?? it.color, width))
    })
  },
})

/** Three outlines close in on each glyph as it appears. */
export const echoIn = enter({
  name: '残像集束',
  tags: ['graphic', 'emotional', 'pop'],
  apply(env, it, p) {
    const { accent } = env.sc
    const away = (q: number) => 1 - outQuart(q)
    const text = arriving(p, ordLR, 0.35, (q) => ({ a: clamp(2.2 * q), s: 1 - 0.12 * away(q) }))
    it.charFns.push(text)
    addPre(it, () => {
      for (const m of [3, 2, 1]) {
        const ring = passing(p, ordLR, 0.35, (q) => ({
          s: 1 + 0.3 * m * away(q),
          a: (0.95 - 0.2 * m) * Math.min(1, 1.8 * away(q)) * clamp(6 * q),
          color: accent,
        }))
        copyDraw(env, it, text, ring, outlined(accent, Math.max(1.4, 0.02 * it.size)))
      }
    })
  },
})
