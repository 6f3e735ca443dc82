import type { CutTimes, DrawEnv, ExitEntry, LyricItem, PieceTransform } from '../contract'
import { clamp, DEG, E, lerp, r, rs, smooth, TAU } from '../core'
import { PID, PT } from '../glyphs'
import { exit } from '../recipe'
import { itemBands } from '../text'
import { resizeText, stretch } from './lyric-item'
import { wipeText } from './wipe'

/** Moves fragment j of glyph i, whose centre lies at (ox, oy) of the item. */
type Flight = (x: number, i: number, j: number, ox: number, oy: number) => PieceTransform

/** The text breaks; fragment after fragment lets go at x = 0 and is gone at x = 1. */
const flyApart = (env: DrawEnv, it: LyricItem, { dur, outDur }: CutTimes, salt: number, flight: Flight) => {
  const { seed } = it
  const elapsed = env.lt - (dur - outDur)
  it.shatter = true
  it.pieceFns.push((i, j, _piece, ox, oy) => {
    const x = (elapsed - r(seed, i, j, salt) * 0.3 * outDur) / (0.7 * outDur)
    if (x <= 0) return PID
    return x < 1 ? flight(x, i, j, ox, oy) : null
  })
}

/** In pick order. */
export const coreExits = {
  /** The text is gone when the cut ends. */
  cut: exit({ name: 'カット', apply() {} }),

  /** Fragments burst outward across the frame, stretched by their speed, and fade. */
  explode: exit({
    name: '爆散',
    pieces: true,
    apply(env, it, _p, times) {
      const { W, H, fps, fx } = env
      const { seed } = it
      const spread = Math.max(W, H) * 0.9 * (0.5 + 0.6 * fx.motion)
      const frame = 1 / (fps * 0.7 * times.outDur)
      flyApart(env, it, times, 11, (x, i, j, ox, oy) => {
        const e = E.inCubic(x)
        const angle = Math.atan2(oy + 0.01, ox + 0.01) + rs(seed, i, j, 12) * 1.1
        const distance = spread * (0.35 + 0.65 * r(seed, i, j, 13))
        const speed = (e - E.inCubic(x - frame)) * distance // px in the last frame
        return PT(
          Math.cos(angle) * distance * e,
          Math.sin(angle) * distance * e,
          rs(seed, i, j, 14) * 260 * e,
          1 + rs(seed, i, j, 15) * 0.6 * e,
          1 + Math.min(2.4, 0.012 * speed),
          angle / DEG,
          1 - x ** 3,
        )
      })
    },
  }),

  /** Fragments tremble, then drop out of the frame one after another. */
  fall: exit({
    name: '崩落',
    pieces: true,
    apply({ W, H, lt, step }, it, _p, { dur, outDur }) {
      const { seed, size } = it
      const gravity = 5.5 * H // px/s²
      const elapsed = lt - (dur - outDur)
      it.shatter = true
      it.pieceFns.push((i, j) => {
        const x = elapsed - r(seed, i, j, 21) * 0.4 * outDur // seconds since it let go
        if (x <= 0) return PT(rs(seed, step, i, j) * size * 0.012)
        return PT(
          rs(seed, i, j, 22) * W * 0.03 * x,
          0.5 * gravity * x * x,
          rs(seed, i, j, 23) * 200 * x,
          1,
          1 + Math.min(2.2, 0.0012 * gravity * x),
          90,
        )
      })
    },
  }),

  /** Fragments float apart and upward like smoke. */
  drift: exit({
    name: '霧散',
    pieces: true,
    apply(env, it, _p, times) {
      const { seed, size } = it
      flyApart(env, it, times, 31, (x, i, j) => {
        const e = E.inQuad(x)
        const angle = r(seed, i, j, 32) * TAU
        const distance = 1.6 * size * (0.3 + 0.7 * r(seed, i, j, 33))
        return PT(
          Math.cos(angle) * distance * e,
          Math.sin(angle) * distance * e - 0.3 * size * e,
          rs(seed, i, j, 34) * 80 * e,
          1 - 0.35 * e,
          1 + 0.8 * e,
          angle / DEG,
          1 - e * e,
        )
      })
    },
  }),

  /** Seven stripes of the text slide off to either side. */
  slice: exit({
    name: 'スライス退場',
    apply(env, it, p) {
      const away = E.inExpo(p) * 1.1 * env.W
      it.bands = itemBands(env, it, 7, (i) => (i % 2 ? -away : away) * (0.6 + 0.4 * r(it.seed, i, 41)))
    },
  }),

  /** A bar crosses the line from the left and takes it away. */
  wipe: exit({
    name: 'ワイプ退場',
    apply(_env, it, p) {
      wipeText(it, p, false, true)
    },
  }),

  /** The line draws together to a point. */
  shrink: exit({
    name: '収縮',
    apply(_env, it, p) {
      const e = E.inCubic(p)
      it.alpha *= 1 - e * e
      resizeText(it, 1 - 0.96 * e, -0.2 * e)
    },
  }),

  /** The line goes out of focus. */
  blur: exit({
    name: 'ブラー退場',
    apply(_env, it, p) {
      const e = E.inQuad(p)
      it.blur += 30 * e
      it.alpha *= 1 - e
      resizeText(it, 1 + 0.2 * e)
    },
  }),

  /** The line is drawn out to six times its width, and away. */
  stretch: exit({
    name: '伸縮退場',
    apply(_env, it, p) {
      const e = E.inExpo(p)
      it.alpha *= 1 - smooth(0.7, 1, p)
      it.streak = { n: 3, dx: -0.8 * it.size * e, a: 0.25 * e }
      stretch(it, lerp(1, 6, e), lerp(1, 0.6, e))
    },
  }),

  /** Glyphs fly off in all directions, spinning. */
  scatter: exit({
    name: '飛散',
    apply({ W }, it, p) {
      const { seed } = it
      it.charFns.push((i) => {
        const q = clamp((p - 0.35 * r(seed, i, 51)) / 0.65)
        if (q <= 0) return null
        const e = E.inCubic(q)
        const angle = r(seed, i, 52) * TAU
        return {
          dx: Math.cos(angle) * W * 0.7 * e,
          dy: Math.sin(angle) * W * 0.45 * e,
          rot: rs(seed, i, 53) * 540 * e,
          s: 1 + 0.8 * e,
          a: 1 - q * q,
        }
      })
    },
  }),

  /** The text tears into jumping stripes and flickers out. */
  glitch: exit({
    name: 'グリッチ退場',
    apply(env, it, p) {
      const { step } = env
      const { seed } = it
      const reach = it.size * (0.3 + 2.2 * p)
      it.bands = itemBands(env, it, 9, (i) =>
        r(seed, step, i, 61) < 0.75 ? rs(seed, step, i, 62) * reach : 0,
      )
      if (p > 0.55) it.alpha *= (r(seed, step, 63) < 0.5 ? 0.15 : 1) * (1 - smooth(0.8, 1, p))
    },
  }),
} satisfies Record<string, ExitEntry>
