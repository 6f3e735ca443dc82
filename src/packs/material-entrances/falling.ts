/** Glyphs with some weight: they fall, rock and are hit. */
import type { DrawEnv, LyricItem, Point } from '../../contract'
import { clamp, E, inv, lerp, lum, mix, r, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPre,
  arriving,
  byLine,
  copyDraw,
  flatIn,
  hinged,
  isMain,
  ordLR,
  outQuint,
  passing,
  postLocal,
  restingGlyphs,
  type SeenGlyph,
} from '../../kit'
import { enter } from '../../recipe'

/** Glyphs fall in at a slant, land on a corner and tip to and fro until they stand. */
export const rockSettle = enter({
  name: 'ぐらぐら着地',
  tags: ['pop'],
  w: 0.8,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.22, 0.9),
  apply(_env, { seed, sx, sy, charFns }, p) {
    charFns.push(
      arriving(p, ordLR, 0.4, (q, g) => {
        const tilt = (r(seed, g.i, 45) < 0.5 ? -1 : 1) * (16 + 10 * r(seed, g.i, 46))
        const fall = Math.min(1, q / 0.3)
        const t = clamp((q - 0.3) / 0.7)
        const rot = tilt * (1 - t) ** 1.5 * Math.cos(Math.PI * (1.4 * t + 1.9 * t * t))
        const [halfW, halfH] = [(g.w * sx) / 2, (g.h * sy) / 2]
        const { dx, dy = 0 } = hinged(rot, rot < 0 ? -halfW : halfW, halfH)
        return { rot, dx, dy: dy - 4 * halfH * (1 - fall * fall), a: clamp(8 * q) }
      }),
    )
  },
})

/** The ball: it comes in before the first glyph, touches each at its time in `landings`, and hops off. */
const addBall = (env: DrawEnv, it: LyricItem, p: number, glyphs: SeenGlyph[], landings: number[]) => {
  const { vertical, size } = it
  const n = glyphs.length
  const radius = Math.max(3, 0.13 * size)
  const above = ([x, y]: Point, high: number): Point => (vertical ? [x + high, y] : [x, y - high])
  /** Where the ball touches a glyph, or a place `on` from there in the line and `up` above it. */
  const touching = ({ x, y, w, h }: SeenGlyph, on = 0, up = 0): Point =>
    above(vertical ? [x, y + on] : [x + on, y], (vertical ? w : h) / 2 + radius + up)
  const first = n > 1 ? touching(glyphs[0], -1.3 * size, 0.5 * size) : touching(glyphs[0])
  const way = [
    first,
    ...glyphs.map((glyph) => touching(glyph)),
    touching(glyphs[n - 1], 1.4 * size, -0.2 * size),
  ]
  const times = [n > 1 ? 0 : 0.09, ...landings, landings[n - 1] + 0.2]
  const hop = times.findIndex((time) => p < time) - 1
  if (hop < 0) return

  const q = inv(times[hop], times[hop + 1], p)
  const [from, to] = [way[hop], way[hop + 1]]
  const drops = n === 1 && !hop
  const at = above(
    [lerp(from[0], to[0], q), lerp(from[1], to[1], q)],
    size * (drops ? 0.85 * (1 - q * q) : 2.4 * q * (1 - q)),
  )
  const [comes, goes] = [hop === 0, hop === n]
  const shown = comes ? clamp(6 * q) : goes ? 1 - smooth(0.4, 1, q) : 1
  postLocal(env, it, (_box, alpha) => env.circle(...at, radius, env.sc.accent, null, 0, alpha * shown))
}

/**
 * A ball hops from glyph to glyph, and each landing kicks one into view. In columns it does so on their
 * right.
 */
export const bounceBall = enter({
  name: 'バウンドボール',
  tags: ['pop', 'emotional'],
  w: 0.8,
  minDur: 0.8,
  maxChars: 20,
  inDur: (dur, n) => clamp(0.3 + 0.06 * n, 0.45, clamp(0.6 * dur, 0.45, 1.25)),
  apply(env, it, p) {
    const { vertical, sx, sy } = it
    const glyphs = restingGlyphs(it)
    const n = glyphs.length
    if (!n) return
    const landings = glyphs.map((_, k) => (n > 1 ? 0.16 + 0.6 * ordLR(k, n) : 0.45))
    const landing = new Map(glyphs.map(({ g }, k) => [g.i, landings[k]]))
    it.charFns.push((i, g) => {
      const q = (p - (landing.get(i) ?? 0)) / 0.2
      if (q < 0) return HIDDEN
      if (q >= 1) return null
      const high = lerp(0.55, 1, E.outBack(q, 2.4))
      // It keeps its foot in place; in a column, its right edge.
      const below = ((1 - high) * (vertical ? -g.w * sx : g.h * sy)) / 2
      return byLine(vertical, g, { below, high, long: 1.3 - 0.3 * outQuint(q) })
    })
    if (isMain(it)) addBall(env, it, p, glyphs, landings)
  },
})

/** A shadow grows and sharpens in each glyph's place, and the glyph falls onto it from above. */
export const shadowFirst = enter({
  name: '影落とし',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.48 * dur, 0.22, 0.85),
  apply(env, it, p) {
    const { size } = it
    const { bg, fg } = env.sc
    const shade = mix(bg, lum(bg) < 0.5 ? fg : '#000000', 0.28)
    const falling = arriving(p, ordLR, 0.45, (q) => {
      if (q <= 0.12) return HIDDEN
      const t = (q - 0.72) / 0.28
      if (t >= 0) return { s: 1 - 0.07 * Math.sin(Math.PI * t) * (1 - t) }
      const up = 1 - E.inQuad((q - 0.12) / 0.6)
      return { s: 1 + 0.75 * up, dx: -0.22 * size * up, dy: -0.34 * size * up, a: clamp(4 * (q - 0.12)) }
    })
    it.charFns.push(falling)
    const shadow = passing(p, ordLR, 0.45, (q) => {
      const near = clamp(q / 0.72)
      if (q >= 0.77) return HIDDEN
      return {
        s: lerp(0.55, 1, near * near),
        a: 0.85 * clamp(5 * q),
        blur: 0.05 * size * (1 - near),
        color: shade,
      }
    })
    addPre(it, () => copyDraw(env, it, falling, shadow, flatIn(shade)))
  },
})
