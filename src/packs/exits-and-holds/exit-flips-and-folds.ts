import type { GlyphFn, GlyphOp } from '../../contract'
import { clamp, DEG, E, mix, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import { leaving, ordAny, orderOf, stg, withCopies } from '../../kit'
import { exit } from '../../recipe'
import { sideOf } from './kit'

/** Glyph after glyph closes like a door, hinged on one side, and darkens. */
export const flipOutX = exit({
  name: '扉が閉まる',
  tags: ['graphic', 'pop', 'editorial'],
  apply(env, it, p) {
    const { bg } = env.sc
    const side = sideOf(env, 1)
    it.charFns.push(
      leaving(p, orderOf(env, it), 0.5, (q, g) => {
        const turn = E.inQuad(q) * 90 * DEG
        const away = Math.sin(turn)
        return {
          sx: Math.cos(turn),
          sy: 1 + 0.14 * away,
          dx: side * (1 - Math.cos(turn)) * g.w * it.sx * 0.5,
          tint: [bg, 0.55 * away],
          a: 1 - smooth(0.8, 1, q),
        }
      }),
    )
  },
})

/** Here and there, glyphs fall flat on their backs and darken. */
export const flipOutY = exit({
  name: 'パタン倒れ',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply({ sc }, it, p) {
    it.charFns.push(
      leaving(p, ordAny(it, 211), 0.5, (q, g) => {
        const turn = E.inQuad(q) * 90 * DEG
        const away = Math.sin(turn)
        return {
          sy: Math.cos(turn),
          sx: 1 - 0.12 * away,
          dy: (1 - Math.cos(turn)) * g.h * it.sy * 0.5,
          tint: [sc.bg, 0.6 * away],
        }
      }),
    )
  },
})

/**
 * The upper half of each glyph folds down over the lower one and shows a bright back; then both fold flat.
 */
export const foldOut = exit({
  name: '折り畳み',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  outDur: (dur) => clamp(0.34 * dur, 0.28, 0.65),
  apply(env, it, p) {
    const back = mix(it.color, env.sc.accent, 0.75)
    const order = orderOf(env, it)
    const half =
      (pose: (q: number) => GlyphOp): GlyphFn =>
      (i, g, n) => {
        const q = stg(p, order(i, n, g), 0.3)
        if (q >= 1) return HIDDEN
        const { sy = 1, ...op } = pose(q)
        const height = Math.cos(E.inQuad((q - 0.5) / 0.5) * 90 * DEG)
        return { ...op, sy: sy * height, a: 1 - smooth(0.85, 1, q) }
      }
    const lower = half(() => ({ clipY: [0, 1.2] }))
    const upper = half((q) => {
      const sy = Math.cos(E.inOutSine(q / 0.5) * Math.PI)
      return { clipY: [-1.2, 0.012], sy, color: sy < 0 ? back : undefined }
    })
    withCopies(env, it, lower, [upper])
  },
})

/** The line twists like a ribbon, shows its dim back here and there, and turns edge-on. */
export const twist = exit({
  name: 'ねじれ',
  tags: ['pop', 'graphic'],
  w: 0.8,
  apply(env, it, p) {
    const back = mix(it.color, env.sc.bg, 0.5)
    const order = orderOf(env, it)
    const flat = 1 - E.inQuad((p - 0.55) / 0.45)
    it.charFns.push((i, g, n) => {
      const turn = p ** 1.3 * (0.5 + 2 * order(i, n, g)) * Math.PI
      const height = Math.cos(turn) * flat
      const color = height < 0 ? back : undefined
      return it.vertical ? { sx: height, color } : { sy: height, skew: Math.sin(turn) * 12 * flat, color }
    })
    it.alpha *= 1 - smooth(0.9, 1, p)
  },
})
