/** The glyphs have weight: they topple over, hang, hop and roll. */
import type { DrawEnv, Glyph, GlyphOp, LyricItem } from '../../contract'
import { clamp, DEG, E, r, smooth } from '../../core'
import {
  bell,
  drawnOut,
  frameMove,
  glyphPos,
  hinged,
  lBox,
  leaving,
  orderOf,
  rotateAbout,
  stg,
  toD,
} from '../../kit'
import { exit } from '../../recipe'
import { frameMarks, ownTurn, sideOf } from './kit'

/** Glyph after glyph topples over its lower corner and pushes the next one; then all sink. */
export const dominoOut = exit({
  name: 'ドミノ倒し',
  tags: ['pop', 'graphic'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.42 * dur, 0.36, 0.85),
  apply(env, it, p) {
    const { size, sx, sy } = it
    const side = -sideOf(env, 91)
    const order = orderOf(env, it, side)
    it.charFns.push((i, g, n) => {
      const q = stg(p, order(i, n, g), 0.55)
      const landed = clamp((q - 0.62) / 0.38)
      const tilt = 90 * E.inCubic(q / 0.62) - 10 * bell(1.6 * landed) * (1 - landed)
      return q ? hinged(side * tilt, (side * g.w * sx) / 2, (size * sy) / 2) : null
    })
    const sunk = frameMove(it, 0, 0.9 * size * E.inQuad((p - 0.7) / 0.3))
    if (p > 0.7) it.charFns.push(() => ({ ...sunk, a: 1 - smooth(0.74, 0.98, p) }))
  },
})

/** One of the two pins that hold the line gives way. It swings from the other, and falls. */
export const hingeOut = exit({
  name: '片留めが外れる',
  tags: ['pop', 'editorial'],
  w: 0.9,
  minDur: 0.9,
  outDur: (dur) => clamp(0.46 * dur, 0.42, 0.95),
  apply(env, it, p) {
    const { size, vertical, mi = 0 } = it
    const q = ownTurn(env, it, p, 0.3, () => r(env.cut.seed, mi, 101))
    if (!q) return
    const side = -sideOf(env, 102)
    const { cx, y0, w, h } = lBox(it, 0.02 * size)
    const y = y0 + Math.min(0.12 * size, 0.2 * h)
    const hinge = cx - side * (w / 2 - Math.min(0.14 * size, 0.2 * w))
    const pins = [hinge, cx + side * (w / 2 - 0.14 * size)].map((x) => toD(it, x, y))

    const reach = Math.max(1, w - 0.14 * size)
    const hang = vertical ? 24 : clamp(Math.asin(clamp((0.3 * env.H) / reach)) / DEG, 14, 58)
    const swing = clamp(q / 0.64)
    const fall = clamp((q - 0.64) / 0.36)
    frameMarks(env, it, () => {
      const [held, loose] = pins
      const radius = Math.max(2, 0.045 * size)
      const { accent } = env.sc
      const popped = clamp(q / 0.16)
      env.circle(...held, radius, accent, null, 0, 1 - smooth(0.05, 0.25, fall))
      const x = loose[0] + 0.5 * side * size * popped
      env.circle(x, loose[1] + size * popped * (1.6 * popped - 0.6), radius, accent, null, 0, 1 - popped)
    })
    const angle = hang * (1 - Math.exp(-4.5 * swing) * Math.cos(12 * swing)) + 30 * fall * fall
    rotateAbout(it, side * angle, hinge, y)
    it.x += 0.4 * side * size * fall
    it.y += 1.25 * env.H * fall * fall
    it.alpha *= 1 - smooth(0.9, 1, q)
  },
})

/**
 * Glyph after glyph leaves by the same side of the frame, the nearest first. `far` is its way to there, and
 * its pose says how far on it is and how high.
 */
const offToTheSide = (
  env: DrawEnv,
  it: LyricItem,
  p: number,
  side: number,
  spread: number,
  pose: (q: number, far: number, g: Glyph) => GlyphOp & { on: number; up: number },
) =>
  it.charFns.push(
    leaving(p, orderOf(env, it, -side), spread, (q, g) => {
      const [x] = toD(it, ...glyphPos(g, it))
      const { on, up, ...op } = pose(q, side > 0 ? env.W - x : x, g)
      return { ...frameMove(it, side * on, -up), ...op }
    }),
  )

/** How long each of four hops lasts. */
const HOPS = [0, 1, 2, 3].map((k) => 0.64 ** k)

/** A thing that hops off: how high it is, and how much it is squashed. */
const hopping = (q: number) => {
  let t = q * HOPS.reduce((sum, lasts) => sum + lasts)
  let hop = 0
  while (hop < HOPS.length - 1 && t > HOPS[hop]) t -= HOPS[hop++]
  const length = HOPS[hop]
  const u = clamp(t / length)
  return { high: 4 * length * length * u * (1 - u), squash: clamp(1 - Math.min(u, 1 - u) / 0.09) * length }
}

/** The glyphs hop off to one side in shorter and shorter leaps, like rubber balls. */
export const bounceOff = exit({
  name: '弾んで去る',
  tags: ['pop'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.45 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { size, sy } = it
    const side = sideOf(env, 121)
    offToTheSide(env, it, p, side, 0.42, (q, far, g) => {
      const { high, squash } = hopping(q)
      const flat = 0.3 * squash
      return {
        ...drawnOut(g, 1 + 0.7 * flat, 1 - flat),
        on: (far + 1.2 * size) * q ** 1.25,
        up: 1.4 * size * high - (flat * g.h * sy) / 2,
        rot: 14 * side * bell(4 * high),
      }
    })
  },
})

/** The glyphs roll off to one side, edge over edge like dice. */
export const rollOff = exit({
  name: '転がって去る',
  tags: ['pop'],
  w: 0.8,
  minDur: 0.8,
  outDur: (dur) => clamp(0.45 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { size, sx, sy } = it
    const side = sideOf(env, 251)
    offToTheSide(env, it, p, side, 0.45, (q, far, g) => {
      const half = Math.max(g.w * sx, 0.8 * size * sy) / 2
      const on = (far + 1.3 * size) * q ** 1.7
      const turn = on / half / DEG
      const up = half * (Math.SQRT2 * Math.cos(((turn % 90) - 45) * DEG) - 1) // on a corner, it stands higher
      return { on, up, rot: side * turn }
    })
  },
})
