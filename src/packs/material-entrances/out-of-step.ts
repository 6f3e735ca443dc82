/** The glyphs are there before they are in their places. */
import type { Glyph } from '../../contract'
import { clamp, E, lerp, r, rs, smooth, TAU } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  arriving,
  bell,
  byLine,
  dirOf,
  glyphPos,
  isBlank,
  isPrimary,
  lineRect,
  lines,
  ordLR,
  outQuart,
  outQuint,
  postLocal,
  sizeAbout,
  stg,
} from '../../kit'
import { enter } from '../../recipe'
import { measured } from '../../text'
import { isOdd } from './kit'

/** Glyphs hover on both sides of the line. A rail is drawn there, and they snap onto it together. */
export const snapRail = enter({
  name: 'スナップ整列',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.9,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { vertical, seed, size, sx, sy } = it
    it.charFns.push((i, g) => {
      const a = clamp((p - 0.2 * r(seed, i, 53)) / 0.2)
      if (a <= 0) return HIDDEN
      const side = r(seed, i, 51) < 0.5 ? -1 : 1
      const down = vertical ? -side : side // `side` is to the right of a column
      const snap = 0.46 + 0.06 * r(seed, i, 54)
      const landed = (p - snap) / 0.13 - 1
      if (landed >= 1.6) return null
      if (landed >= 0) {
        const q = landed / 1.6
        const high = 1 - 0.16 * bell(2 * q) * (1 - q)
        return byLine(vertical, g, {
          below: -0.06 * down * size * bell(q) * (1 - q),
          high,
          long: 1 / Math.sqrt(high),
        })
      }
      const away = p < snap ? 1 - (0.14 * p) / snap : 0.86 * (1 - E.inCubic(landed + 1))
      const below = down * size * (0.3 + 0.6 * r(seed, i, 52)) * away
      return { ...byLine(vertical, g, { below }), rot: 16 * rs(seed, i, 55) * away, a }
    })

    const left = 1 - smooth(0.68, 0.95, p)
    if (!isPrimary(it) || !left) return
    const thick = Math.max(2, 0.028 * size) * (1 + 1.2 * Math.exp(-(((p - 0.6) / 0.05) ** 2)))
    postLocal(env, it, (_box, alpha) => {
      for (const { a0, a1, c } of lines(it)) {
        const half = ((a1 - a0) / 2 + 0.15 * size) * outQuart(p / 0.4) * left
        const middle = (a0 + a1) / 2
        const rail = c + (vertical ? -0.62 * sx : 0.62 * sy) * size
        const area = lineRect(vertical, middle - half, middle + half, rail - thick / 2, rail + thick / 2)
        env.rect(...area, env.sc.accent, alpha)
      }
    })
  },
})

/** Which glyph's place each one starts in: never all in their own. */
const shuffled = (glyphs: readonly Glyph[], seed: number): Map<number, Glyph> => {
  const places = [...glyphs]
  for (let k = places.length - 1; k > 0; k--) {
    const j = Math.floor(r(seed, k, 71) * (k + 1))
    ;[places[k], places[j]] = [places[j], places[k]]
  }
  if (places.every((g, k) => g === glyphs[k])) places.push(places.shift()!)
  return new Map(glyphs.map((g, k) => [g.i, places[k]]))
}

/** The glyphs stand in each other's places, and trade them like the cups of a shell game. */
export const shuffle = enter({
  name: 'シャッフル',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.9,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(_env, it, p) {
    const { vertical, seed, size } = it
    const letters = measured(it).lay.filter(({ ch }) => !isBlank(ch))
    if (!letters.length) return
    const places = shuffled(letters, seed)
    const a = clamp(p / 0.12)
    it.charFns.push((i, g) => {
      const q = stg(clamp((p - 0.16) / 0.84), r(seed, i, 72), 0.3)
      if (q >= 1) return null
      const [x, y] = glyphPos(g, it)
      const [fromX, fromY] = glyphPos(places.get(i) ?? g, it)
      const [ex, ey] = [fromX - x, fromY - y]
      const way = Math.hypot(ex, ey)
      if (way < 0.5) return { a, s: lerp(0.8, 1, E.outBack(q, 2)) }
      const e = E.inOutCubic(q)
      // Of two that trade places, one passes in front of the other.
      const side = (vertical ? ey : ex) > 0 ? 1 : -1
      const arc = ((vertical ? -side : side) * Math.min(0.85 * size, 0.4 * way) * bell(e)) / way
      return { dx: ex * (1 - e) - ey * arc, dy: ey * (1 - e) + ex * arc, s: 1 + 0.14 * side * bell(e), a }
    })
  },
})

/** Each glyph jumps to its place through held poses, like a puppet filmed frame by frame. */
export const stopMotion = enter({
  name: 'コマ撮り',
  tags: ['pop', 'emotional'],
  w: 0.8,
  minDur: 0.5,
  inDur: (dur) => clamp(0.45 * dur, 0.25, 0.8),
  apply(_env, { seed, size, charFns }, p) {
    charFns.push(
      arriving(
        p,
        (i, n) => 0.5 * r(seed, i, 81) + 0.5 * ordLR(i, n),
        0.45,
        (q, { i }) => {
          const pose = Math.floor(5 * q)
          if (pose > 3) return {}
          const away = 1 - E.outCubic(pose / 4)
          const angle = TAU * r(seed, i, 82)
          const distance = size * (0.7 + 0.5 * r(seed, i, 83)) * away
          return {
            dx: Math.cos(angle) * distance + 0.05 * size * rs(seed, i, pose, 84),
            dy: Math.sin(angle) * distance + 0.05 * size * rs(seed, i, pose, 85),
            rot: (22 * rs(seed, i, pose, 86) + 6 * rs(seed, i, 87)) * away,
            s: 1 + 0.14 * rs(seed, i, pose, 88) * away,
          }
        },
      ),
    )
  },
})

/** Every other glyph comes from right before the eye, the rest from far away. */
export const zoomAlt = enter({
  name: '交互ズーム',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.9,
  apply(_env, it, p) {
    const blur = Math.min(30, 0.1 * it.size)
    it.charFns.push(
      arriving(p, ordLR, 0.35, (q, g) => {
        if (isOdd(it, g)) return { s: Math.max(0.02, E.outBack(q, 2.2)), a: clamp(4 * q) }
        const away = 1 - outQuint(q)
        return { s: 1 + 1.4 * away, blur: blur * away, a: clamp(2.5 * q) }
      }),
    )
  },
})

/** Three copies stand behind the line and go one by one, with a jolt each time, as if they counted it in. */
export const echoCount = enter({
  name: 'カウントイン',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { size } = it
    const count = p / 0.22
    const n = 3 - Math.floor(count)
    const jolt =
      count < 4
        ? 0.14 * Math.exp(-7 * (count % 1))
        : 0.1 * Math.exp(-40 * (p - 0.88)) * (1 - smooth(0.9, 0.99, p))
    sizeAbout(it, 1 + jolt)
    it.alpha *= clamp(10 * p)
    if (n <= 0) return
    const offset = { dx: 0.16 * dirOf(env, 181) * size, dy: 0.11 * size }
    it.echo = { n, ...offset, a: 0.75, decay: 0.72, color: env.sc.accent }
  },
})
