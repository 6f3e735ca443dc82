/** Something takes the text away, or it does not go as it should. */
import type { DrawEnv, Glyph, Point } from '../../contract'
import { clamp, E, h, isKanji, lerp, mix, r, rr, rs, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  cutN,
  hasLatin,
  indexOf,
  orderOf,
  pathPoly,
  pointAt,
  postLocal,
  restingGlyphs,
  strip,
} from '../../kit'
import { exit } from '../../recipe'
import { itemBox, measured } from '../../text'
import { mirrored, neverFlat, nightOf } from './kit'

/** The glyphs tremble and are yanked down, one after another. The last one clings on. */
export const hrPulledDown = exit({
  name: '引きずり込み',
  tags: ['horror', 'glitch', 'emotional'],
  outDur: (dur) => clamp(0.4 * dur, 0.4, 0.9),
  apply(env, it, p) {
    const { H, cut, step } = env
    const { seed } = cut
    const { size } = it
    const last = h(seed, 41) % cutN(env)
    const index = indexOf(env, it)
    it.charFns.push((i, _g, n) => {
      const x = index(i, n)
      const q = (p - (x === last ? 0.7 : 0.5 * r(seed, x, 42))) / 0.28
      if (q >= 1) return HIDDEN
      if (q < 0) {
        const fear = clamp(1 + 1.5 * q) * (x === last ? 1.6 : 0.6)
        const tremble = (salt: number) => rs(seed, x, step, salt) * fear
        return { dx: 0.03 * size * tremble(43), dy: 0.02 * size * tremble(44), rot: 6 * tremble(45) }
      }
      return {
        sx: 1 - 0.3 * q,
        sy: 1 + 1.8 * q,
        dy: 1.1 * H * q * q,
        rot: 12 * rs(seed, x, 46) * q,
        a: 1 - E.inCubic(q),
      }
    })
  },
})

const isClear = (ch: string) => isKanji(ch) || hasLatin(ch)

/** Which glyph stays behind: one that is easily told from the others, if there is any. */
const stragglerOf = ({ cut }: DrawEnv): number => {
  const characters = [...strip(cut.text)]
  const first = h(cut.seed, 51) % Math.max(1, characters.length)
  const from = characters.findIndex((ch, i) => i >= first && isClear(ch))
  const around = from < 0 ? characters.findIndex(isClear) : from
  return around < 0 ? first : around
}

/** All glyphs are gone at once but one. It turns its head, flushes, and is gone too. */
export const hrLookBack = exit({
  name: '一字残る',
  tags: ['horror', 'emotional'],
  w: 0.9,
  minDur: 1,
  outDur: (dur) => clamp(0.45 * dur, 0.55, 1.2),
  apply(env, it, p) {
    const { cut, sc, step } = env
    const { seed } = cut
    const last = stragglerOf(env)
    const side = h(seed, 52) % 2 ? 1 : -1
    const index = indexOf(env, it)
    // The one that stays is counted without spaces, as the glyphs must be.
    const ranks = new Map(restingGlyphs(it).map(({ g }, rank) => [g.i, rank]))
    it.charFns.push((i, _g, n) => {
      if (index(ranks.get(i) ?? -1, n) !== last) return p < 0.06 ? { a: 0.4 } : HIDDEN
      if (p >= 0.86) return HIDDEN
      const q = E.inOutSine((p - 0.12) / 0.55)
      const twitch = r(seed, step, 53) < 0.12 ? 6 * rs(seed, step, 54) : 0
      return {
        rot: 24 * side * q + twitch,
        s: 1 + 0.16 * q,
        dx: 0.01 * it.size * rs(seed, step, 55) * q,
        color: q > 0.3 ? sc.accent : undefined,
      }
    })
  },
})

/** Glyph after glyph turns its back to the viewer and goes into the dark. */
export const hrTurnAway = exit({
  name: '背を向ける',
  tags: ['horror', 'calm', 'emotional'],
  w: 0.9,
  outDur: (dur) => clamp(0.4 * dur, 0.4, 0.9),
  apply(env, it, p) {
    const { size, color } = it
    const night = nightOf(env.sc)
    const order = orderOf(env, it)
    it.charFns.push((i, g, n) => {
      const q = clamp((p - 0.4 * order(i, n, g)) / 0.6)
      if (q >= 1) return HIDDEN
      return {
        sx: neverFlat(Math.cos(0.95 * Math.PI * q)),
        dy: 0.08 * size * q,
        a: 1 - smooth(0.6, 1, q),
        color: q > 0.5 ? mix(color, night, 0.35 + 0.5 * q) : undefined,
      }
    })
  },
})

/** The glyphs shiver, more and more, and drop out here and there. */
export const hrShiver = exit({
  name: '震えて消える',
  tags: ['horror', 'glitch'],
  w: 0.9,
  outDur: (dur) => clamp(0.35 * dur, 0.35, 0.8),
  apply(env, it, p) {
    const { cut, step } = env
    const { seed } = cut
    const reach = it.size * (0.025 + 0.13 * p)
    const index = indexOf(env, it)
    it.charFns.push((i, _g, n) => {
      const x = index(i, n)
      if (p >= 0.3 + 0.62 * r(seed, x, 61)) return HIDDEN
      const shiver = (salt: number) => rs(seed, x, step, salt)
      return { dx: reach * shiver(62), dy: reach * shiver(63), rot: 14 * p * shiver(64) }
    })
  },
})

/** A stain of darkness spreads from somewhere in the line and swallows it. */
export const hrSwallow = exit({
  name: '闇に呑まれる',
  tags: ['horror', 'emotional', 'graphic'],
  w: 0.9,
  outDur: (dur) => clamp(0.4 * dur, 0.4, 0.9),
  apply(env, it, p) {
    const { W, H, sc } = env
    const { seed, size } = it
    if (p > 0.97) it.alpha = 0
    const box = itemBox(it)
    const x = lerp(box.x0, box.x1, rr(0.15, 0.85, seed, 71))
    const y = lerp(box.y0, box.y1, rr(0.3, 0.7, seed, 72))
    const farthest =
      Math.hypot(Math.max(x - box.x0, box.x1 - x), Math.max(y - box.y0, box.y1 - y)) + 0.2 * size
    const radius = 1.08 * farthest * E.inCubic(p / 0.75)
    if (radius <= 0.5) return
    const stain = Array.from({ length: 22 }, (_, k): Point => {
      const uneven = 0.72 + 0.4 * r(seed, k, 73) + 0.08 * Math.sin(9 * p + k)
      return pointAt(x, y, (360 * k) / 22, radius * uneven)
    })
    it.clipFn = (ctx) => {
      const hole = stain.toReversed() // the other way round than the frame, or it would be none
      ctx.rect(-2 * W, -2 * H, 5 * W, 5 * H)
      pathPoly(ctx, hole)
    }
    addPost(it, () => env.blob(stain, nightOf(sc), 0.85 * (1 - smooth(0.62, 0.95, p)), false))
  },
})

/** The line flickers out like a lamp. For moments it comes back, but as in a mirror. */
export const hrFlickerDie = exit({
  name: '明滅して消える',
  tags: ['horror', 'glitch'],
  w: 0.9,
  outDur: (dur) => clamp(0.38 * dur, 0.35, 0.8),
  apply({ sc, step }, it, p) {
    const { seed } = it
    if (p > 0.92 || r(seed, step, 81) > 0.95 * (1 - p) ** 1.3) {
      it.alpha = 0
      return
    }
    if (p > 0.15 && r(seed, step, 82) < 0.22) {
      const mirror = mirrored(it, -1)
      it.charFns.push((_i, g) => ({ ...mirror(g), color: sc.accent }))
      it.y += 0.1 * it.size * rs(seed, step, 83)
    } else it.alpha *= 0.55 + 0.45 * r(seed, step, 84)
  },
})

/** The ink sinks out of the glyphs and runs down from them. */
export const hrDrain = exit({
  name: '滴り落ちる',
  tags: ['horror', 'emotional'],
  w: 0.8,
  minDur: 0.8,
  outDur: (dur) => clamp(0.45 * dur, 0.5, 1.1),
  apply(env, it, p) {
    const { size, color } = it
    const order = orderOf(env, it)
    const index = indexOf(env, it)
    const { N } = measured(it).lay
    const sunk = (g: Glyph) => E.inOutSine((p - 0.25 * order(g.i, N, g)) / 0.72)
    it.charFns.push((_i, g) => {
      const level = sunk(g)
      if (level <= 0) return null
      return level < 0.995 ? { clipY: [1.4 * level - 0.7, 0.7] } : HIDDEN
    })
    postLocal(env, it, (_box, alpha) => {
      for (const { g, w, h: high } of restingGlyphs(it)) {
        const level = sunk(g)
        if (level <= 0.02) continue
        const own = h(env.cut.seed, index(g.i, N), 91)
        const a = alpha * (1 - smooth(0.75, 1, level))
        for (let d = 0; d <= own % 2; d++) {
          const at = g.x * it.sx + 0.3 * w * rs(own, d, 1)
          const from = g.y * it.sy + 0.4 * high
          const end = from + size * (0.3 + 1.4 * r(own, d, 2)) * E.outCubic(level)
          const drip: Point[] = [
            [at, from - 0.05 * size],
            [at, end],
          ]
          env.line(drip, color, Math.max(1, 0.035 * size), a, false)
          env.circle(at, end, 0.03 * size, color, null, 0, a, false)
        }
      }
    })
  },
})
