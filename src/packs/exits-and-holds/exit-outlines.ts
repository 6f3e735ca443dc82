/** The fill goes before the outline. */
import { clamp, E, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  copyOf,
  fadeFill,
  instead,
  leaving,
  offPlates,
  orderOf,
  outlined,
  passing,
  shownPart,
  sizeAbout,
  withCopies,
} from '../../kit'
import { exit } from '../../recipe'
import { drawItem } from '../../text'

/** The fill fades, and the outlines that are left draw themselves back. */
export const undraw = exit({
  name: '線に戻る',
  tags: ['editorial', 'calm', 'graphic'],
  outDur: (dur) => clamp(0.36 * dur, 0.25, 0.7),
  apply(_env, it, p) {
    it.stroke = Math.max(it.stroke ?? 0, 0.022 * it.size)
    it.strokeColor ??= it.color
    fadeFill(it, 1 - E.inOutSine(p / 0.3))
    if (p > 0.24) it.dash = Math.max(0.002, 1 - E.inOutSine((p - 0.24) / 0.76))
    it.alpha *= 1 - smooth(0.9, 1, p)
  },
})

/** The fill drains out of glyph after glyph; a bright outline stays for a moment, swells and fades. */
export const outlineOut = exit({
  name: '塗りが抜ける',
  tags: ['graphic', 'emotional'],
  w: 0.9,
  apply(env, it, p) {
    const order = orderOf(env, it)
    const draining = leaving(p, order, 0.35, (q, g) => {
      const empty = E.inOutSine(q / 0.7)
      return empty < 0.999 ? shownPart(g, undefined, [1.44 * empty - 0.72, 1.2]) : HIDDEN
    })
    const outline = passing(p, order, 0.35, (q) => {
      const swelling = clamp((q - 0.68) / 0.32)
      return { outline: true, s: 1 + 0.3 * E.outCubic(swelling), a: Math.min(1, 8 * q) * (1 - swelling) }
    })
    const stroke = Math.max(1, 0.024 * it.size)
    withCopies(env, it, draining, [outline], { stroke, strokeColor: env.sc.accent, fill: true })
  },
})

/** The line fades, while three outlines of it ring out from its middle. */
export const echoOut = exit({
  name: '残響',
  tags: ['emotional', 'calm'],
  w: 0.9,
  apply(env, it, p) {
    const { alpha, size } = it
    it.alpha *= 1 - E.inOutSine(p / 0.45)
    addPost(it, () => {
      const charFn = offPlates(env, instead(it, null))
      for (const k of [0, 1, 2]) {
        const q = (p - 0.15 * k) / 0.55
        if (q <= 0 || q >= 1) continue
        const growth = 1 + 0.5 * E.outCubic(q) * (1 + 0.2 * k)
        const ring = outlined(k === 1 ? env.sc.accent : it.color, Math.max(1, 0.016 * size) / growth)
        const copy = copyOf(it, { ...ring, charFn, alpha: 0.8 * alpha * (1 - q) })
        sizeAbout(copy, growth)
        drawItem(env, copy)
      }
    })
  },
})
