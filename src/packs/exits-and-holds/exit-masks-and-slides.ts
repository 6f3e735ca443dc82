import type { ExitEntry, Glyph, GlyphOp, LyricItem } from '../../contract'
import { clamp, E, smooth } from '../../core'
import { lBox, leaving, linePoint, moveLocal, ordAny, orderOf, scaleAbout, throughWindow } from '../../kit'
import { exit } from '../../recipe'
import { sideOf } from './kit'

/** A glyph that moves up or down, seen only as far as it is still in its place. */
const inItsPlace = (it: LyricItem, g: Glyph, op: GlyphOp): GlyphOp => {
  const y = (g.y + g.vy) * it.sy
  const reach = 0.66 * g.h * it.sy
  return throughWindow(it, g, op, undefined, [y - reach, y + reach])
}

/** Glyph after glyph lifts a hair, then sinks out of sight behind its own foot. */
export const sinkMask = exit({
  name: '沈む',
  tags: ['calm', 'editorial', 'graphic'],
  apply(env, it, p) {
    it.charFns.push(
      leaving(p, orderOf(env, it), 0.5, (q, g) => {
        const sunk = E.inOutCubic(q) - 0.06 * Math.sin(Math.PI * clamp(q / 0.3))
        return inItsPlace(it, g, { dy: 1.4 * sunk * g.h * it.sy })
      }),
    )
  },
})

/** Here and there, glyphs shoot up out of their places, stretched by their speed. */
export const riseOut = exit({
  name: '上へ抜ける',
  tags: ['calm', 'emotional', 'editorial'],
  apply(_env, it, p) {
    it.charFns.push(
      leaving(p, ordAny(it, 201), 0.5, (q, g) => {
        const stretch = 0.5 * Math.sin(Math.PI * q) * q
        const dy = -1.5 * q ** 2.2 * g.h * it.sy
        return inItsPlace(it, g, { dy, sy: 1 + stretch, sx: 1 - 0.1 * stretch })
      }),
    )
  },
})

/** Glyphs wind back a little, then race off to one side, drawn out and leaning; the nearest go first. */
const slideOut = (side: number, name: string): ExitEntry =>
  exit({
    name,
    tags: ['pop', 'graphic'],
    w: 0.8,
    apply(env, it, p) {
      const { size } = it
      const distance = env.W + lBox(it).w + 1.5 * size
      it.charFns.push(
        leaving(p, orderOf(env, it, -side), 0.5, (q) => {
          const back = q < 0.24 ? 0.07 * size * Math.sin((q / 0.24) * Math.PI) : 0
          const u = clamp((q - 0.1) / 0.9)
          const speed = 3 * u * u
          return {
            dx: side * (distance * u ** 3 - back),
            sx: 1 + Math.min(1.3, 0.45 * speed),
            sy: 1 - Math.min(0.28, 0.09 * speed),
            skew: -side * Math.min(22, 8 * speed),
            a: 1 - smooth(0.82, 1, q),
          }
        }),
      )
    },
  })

export const slideOutL = slideOut(-1, '左へ流れる')
export const slideOutR = slideOut(1, '右へ流れる')

/** The line draws back a little, then cracks away like a whip along its direction, drawn out and trailing. */
export const whipOut = exit({
  name: 'ホイップ',
  tags: ['pop', 'graphic'],
  apply(env, it, p) {
    const { vertical, size } = it
    const side = sideOf(env, 4)
    const { w, h } = lBox(it)
    const distance = (vertical ? env.H + h : env.W + w) + 2 * size
    const u = clamp((p - 0.26) / 0.74)
    const speed = Math.min(1.6, 2 * u)
    const off = side * (distance * u * u - 0.14 * size * E.outCubic(p / 0.28) * (1 - u))
    const trail = -0.45 * side * size * Math.min(1, speed)
    moveLocal(it, ...linePoint(vertical, off, 0))
    if (vertical) scaleAbout(it, 1, 1 + 0.45 * speed)
    else {
      scaleAbout(it, 1 + 0.55 * speed, 1 - 0.08 * speed)
      it.skew -= side * Math.min(28, 16 * speed)
    }
    const [dx, dy] = linePoint(vertical, trail, 0)
    if (speed > 0.05) it.streak = { n: 4, dx, dy, a: 0.4 * Math.min(1, speed) }
    it.alpha *= 1 - smooth(0.9, 1, p)
  },
})
