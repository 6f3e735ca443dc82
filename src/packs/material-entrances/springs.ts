/** The text is pulled, hung and hinged on springs. */
import type { Point } from '../../contract'
import { clamp, DEG, E, lerp, mix, smooth } from '../../core'
import {
  addPost,
  arriving,
  byLine,
  dirOf,
  dRange,
  glyphMarks,
  hinged,
  isMain,
  isPrimary,
  lBox,
  lineExtent,
  linePoint,
  ordLR,
  pointAt,
  postLocal,
  scaleAbout,
} from '../../kit'
import { enter } from '../../recipe'

/**
 * How far from rest a spring is that was let go at t = 0: 1, then through 0 and back in `swings` half swings,
 * 0 at 1.
 */
const spring = (t: number, damping: number, swings: number): number => {
  const x = clamp(t)
  return Math.exp(-damping * x) * Math.cos(swings * Math.PI * x) * (1 - x ** 3)
}

/** The same with its speed, by which things on springs are drawn out. */
const springing = (t: number, damping: number, swings: number) => {
  const away = spring(t, damping, swings)
  return { away, speed: Math.abs(spring(t + 0.01, damping, swings) - away) / 0.01 }
}

/** Glyph after glyph shoots up from below, past its place, and comes to rest; in columns, from the left. */
export const springIn = enter({
  name: 'バネ',
  tags: ['pop'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.45 * dur, 0.2, 0.8),
  apply(_env, { vertical, size, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.45, (q, g) => {
        const { away, speed } = springing(q, 4.2, 3)
        const high = 1 + Math.min(0.5, 0.075 * speed)
        const move = { below: 1.7 * size * away, high, long: 1 / Math.sqrt(high) }
        return { ...byLine(vertical, g, move), a: clamp(6 * q) }
      }),
    )
  },
})

/** Each glyph hangs on a string from a pin above it, and swings to rest. */
export const pendulum = enter({
  name: '振り子',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.5 * dur, 0.22, 0.9),
  apply(env, it, p) {
    const { sc } = env
    const { size } = it
    const dir = dirOf(env, 41)
    const string = 0.45 * size
    const swing = (q: number) => 62 * dir * spring(q, 3.1, 2.4)
    it.charFns.push(
      arriving(p, ordLR, 0.45, (q, g) => ({
        ...hinged(swing(q), 0, -string - (g.h * it.sy) / 2),
        a: clamp(5 * q),
      })),
    )
    if (!isMain(it)) return
    glyphMarks(env, it, p, ordLR, 0.45, (q, { x, y, h }, alpha) => {
      const shown = alpha * clamp(5 * q) * (1 - smooth(0.45, 0.9, q))
      const pin: Point = [x, y - string - h / 2]
      env.line(
        [pin, pointAt(...pin, 90 + swing(q), string)],
        sc.sub,
        Math.max(1.2, 0.012 * size),
        0.8 * shown,
      )
      env.circle(...pin, Math.max(2, 0.035 * size), sc.accent, null, 0, shown)
    })
  },
})

/** The line is pulled back on two rubber bands, let go, and shoots past its place. */
export const slingshot = enter({
  name: 'パチンコ',
  tags: ['pop', 'graphic'],
  w: 0.7,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { vertical, size } = it
    const rest = lineExtent(vertical, dRange(it))
    const { w, h } = lBox(it)
    const reach = 0.7 * size + 0.35 * (vertical ? w : h)
    const banded = isPrimary(it)

    const t = (p - 0.36) / 0.64
    const tight = E.outCubic(p / 0.36)
    const { away, speed } = springing(t, 4.6, 2.6)
    const drawn = 1 + Math.min(0.4, 0.05 * speed)
    const [pulled, thick, long] =
      t < 0 ? [lerp(0.2, 1, tight), 1 - 0.14 * tight, 1 + 0.07 * tight] : [away, drawn, 1 / Math.sqrt(drawn)]
    scaleAbout(it, ...linePoint(vertical, long, thick))
    it[vertical ? 'x' : 'y'] += pulled * reach
    it.alpha *= clamp((3 * p) / 0.36)

    const bands = 1 - smooth(0.03, 0.2, t)
    if (!banded || !bands) return
    addPost(it, () => {
      const now = lineExtent(vertical, dRange(it))
      const width = Math.max(1.5, 0.03 * size)
      const shown = bands * it.alpha
      const inset = (vertical ? 0.15 : 0.12) * (now.u1 - now.u0)
      for (const [post, end] of [
        [rest.u0 - 0.35 * size, now.u0 + inset],
        [rest.u1 + 0.35 * size, now.u1 - inset],
      ]) {
        const from = linePoint(vertical, post, (rest.c0 + rest.c1) / 2)
        env.line([from, linePoint(vertical, end, now.c1)], env.sc.accent, width, shown, false)
        env.circle(...from, 1.6 * width, env.sc.accent, null, 0, shown, false)
      }
    })
  },
})

/** The line lies flat on the floor and springs upright, on a hinge at its lower edge. */
export const tiltUp = enter({
  name: '起立',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const { size } = it
    const upright = Math.max(0.03, Math.cos(86 * spring(p, 3.2, 1.25) * DEG))
    const { cx, y1 } = lBox(it)
    if (isMain(it)) {
      postLocal(env, it, (box, alpha) => {
        const thick = Math.max(1.5, 0.025 * size)
        const floor = [box.x0 - 0.2 * size, box.y1 + thick, box.w + 0.4 * size, thick] as const
        env.rect(...floor, env.sc.accent, alpha * (1 - smooth(0.35, 0.8, p)))
      })
    }
    scaleAbout(it, 1, upright, { cx, cy: y1 })
    it.color = mix(it.color, env.sc.bg, 0.55 * (1 - upright))
    it.alpha *= clamp(6 * p)
  },
})
