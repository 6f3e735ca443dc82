/*
 * Gives lettering depth or light by setting an extrusion or a shadow on a text item. Each
 * treatment works in two steps: `plan` draws random proportions from the generator, and `apply`
 * turns them into colours and lengths for one item. Items that are not `alive` are left as they
 * are. Colours are chosen against both the ground and the text, while lengths are worked out
 * inside the `sized` callback, from the size it passes in. Only the halo of the last treatment is
 * drawn by a hook of its own.
 */
import { clamp, contrast, DEG, lum, mix, rgba } from '../../core'
import {
  accentFor,
  addPre,
  alive,
  type Direction,
  drawTwin,
  firstOK,
  inOneColour,
  isDark,
  shortSide,
  sized,
} from '../../kit'
import { treat } from '../../recipe'
import { glyphCount } from '../../text'

// Lengths are shares of the text's size.

/** The letters are solid blocks, seen from the side. */
export const extrude = treat({
  name: '立体',
  tags: ['pop', 'graphic'],
  w: 0.9,
  plan: (rng) => ({
    d: rng.range(0.09, 0.13),
    dir: rng.pick<Direction>([
      [1, 1],
      [1, 1],
      [-1, 1],
      [1, 0.55],
    ]),
    c: rng.int(0, 1),
  }),
  apply({ sc }, it, { d, dir, c }) {
    if (!alive(it)) return
    const text = it.color
    const accent = accentFor(sc, text)
    const reads = (tone: string) => contrast(tone, text) >= 1.6 && contrast(tone, sc.bg) >= 1.4
    // When `c` is 1, the ink and second accent are tried first and must stand out from both text
    // and ground; the plain accent is the fallback.
    const side = c ? firstOK([sc.ink, sc.accent2], reads, accent) : accent
    const color = mix(side, '#000000', isDark(sc.bg) ? 0.3 : 0.2)
    const most = glyphCount(it.text) > 10 ? 12 : 22
    sized(it, (size) => {
      const length = size * d
      // One layer for about every 2.5 units of depth: size 200 with `d` 0.12 gives a length of 24
      // and 10 layers. The cap is lower for long texts, which have more glyphs to repeat in each
      // layer.
      const n = clamp(Math.round(length / 2.5), 4, most)
      return { extrude: { n, dx: dir[0] * length, dy: dir[1] * length, color } }
    })
  },
})

/** A low sun throws the letters' shadow far across the ground, where it fades. */
export const longShadow = treat({
  name: '長い影',
  tags: ['pop', 'graphic'],
  w: 0.6,
  plan: (rng) => ({ L: rng.range(0.35, 0.65), ang: rng.pick([45, 45, 35, 60, 135]) }),
  apply({ sc }, it, { L, ang }) {
    if (!alive(it)) return
    const { bg, fg } = sc
    const color = isDark(bg) ? mix(bg, accentFor(sc, it.color, 1.5), 0.5) : mix(bg, fg, 0.28)
    const most = glyphCount(it.text) > 10 ? 14 : 24
    sized(it, (size) => {
      const length = size * L
      // From size 112 up the spacing grows with the text, so the count depends on `L` alone: 0.4 /
      // 0.018 gives 22 layers, cut to 14 for more than 10 glyphs.
      const n = clamp(Math.round(length / Math.max(2, 0.018 * size)), 10, most)
      const dx = Math.cos(ang * DEG) * length
      const dy = Math.sin(ang * DEG) * length
      return { extrude: { n, dx, dy, color, fade: true, a: 0.9 } }
    })
  },
})

/** The letters once more in an accent, a little aside. */
export const hardShadow = treat({
  name: 'ずらし影',
  tags: ['pop', 'graphic', 'glitch'],
  plan: (rng) => ({
    d: rng.range(0.05, 0.085),
    dir: rng.pick<Direction>([
      [1, 1],
      [1, 1],
      [-1, 1],
      [1, -1],
      [0.45, 1],
    ]),
  }),
  apply({ sc }, it, { d, dir }) {
    if (!alive(it)) return
    const color = accentFor(sc, it.color)
    sized(it, (size) => ({ extrude: { n: 1, dx: dir[0] * size * d, dy: dir[1] * size * d, color } }))
  },
})

/** A blurred shadow lifts the letters off the ground. */
export const softShadow = treat({
  name: 'ぼかし影',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  safe: true,
  plan: (rng) => ({ b: rng.range(0.08, 0.14), dy: rng.range(0.03, 0.07) }),
  apply(env, it, { b, dy }) {
    if (!alive(it)) return
    const { bg, fg, accent } = env.sc
    // On a dark ground a darker shadow would hardly show, so the ground is tinted with the accent
    // instead.
    const color = isDark(bg) ? rgba(mix(bg, accent, 0.45), 0.75) : rgba(mix(fg, '#000000', 0.5), 0.36)
    sized(it, (size) => ({ shadow: { color, blur: size * b, dx: 0.02 * size, dy: size * dy } }))
  },
})

/** The letters shine: large ones in a halo that breathes slowly, small ones closely and steadily. */
export const glow = treat({
  name: '発光',
  tags: ['emotional', 'calm', 'glitch'],
  w: 0.9,
  safe: true,
  plan: (rng) => ({ b: rng.range(0.16, 0.26), self: rng.chance(0.5) }),
  apply(env, it, { b, self }) {
    if (!alive(it)) return
    const { bg, accent, accent2, ghostA, ghostB } = env.sc
    const text = it.color
    const bright = self ? [text, accent, accent2] : [accent, accent2, text]
    const color = isDark(bg)
      ? firstOK(bright, (c) => lum(c) > lum(bg) + 0.2, text)
      : firstOK(
          [accent, accent2, ghostA, ghostB],
          (c) => contrast(c, bg) >= 2 && lum(c) > 0.08 && contrast(c, text) >= 1.4,
          text,
        )
    // Both branches below ask this one test, so an item gets either a plain shadow or the
    // breathing halo, not both.
    const hasHalo = (size: number) => env.allowFilter && size >= 0.09 * shortSide(env)
    sized(it, (size) => ({
      shadow: hasHalo(size) ? null : { color: rgba(color, 0.95), blur: 0.6 * b * size },
    }))
    addPre(it, () => {
      if (env.pass !== 'main' || !hasHalo(it.size)) return
      // The blur swings between 0.8 and 1 times `b * size`: 32 to 40 for size 200 and `b` 0.2.
      const blur = it.size * b * (0.9 + 0.1 * Math.sin(3.2 * env.ltb))
      drawTwin(env, it, { ...inOneColour(it, color), blur, pieceFn: it.pieceFn })
    })
  },
})
