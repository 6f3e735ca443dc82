/**
 * What moves with the beat; without music analysed, at a steady pace. `k` is the strength: 1 at the usual
 * motion.
 */
import { mix, TAU } from '../../core'
import { beatOf, cutN, scaleAbout } from '../../kit'
import { hold } from '../../recipe'

/** The line jumps a little closer on each beat and eases back. */
export const pulse = hold({
  name: '脈動',
  tags: ['pop', 'graphic'],
  w: 0.6,
  apply(env, it, k) {
    const growth = 1 + 0.055 * Math.exp(-9 * beatOf(env, 0.5).since) * k
    scaleAbout(it, growth, growth)
  },
})

/** The line jumps wider and a little flatter on each beat, and relaxes. */
export const stretchPulse = hold({
  name: '横伸び拍',
  tags: ['pop', 'graphic'],
  w: 0.4,
  apply(env, it, k) {
    const kick = Math.exp(-8 * beatOf(env, 0.5).since) * k
    scaleAbout(it, 1 + 0.12 * kick, 1 - 0.045 * kick)
  },
})

/** The line beats like a heart, twice and then a rest, flushing with the accent. */
export const heartbeat = hold({
  name: '鼓動',
  tags: ['emotional', 'pop'],
  w: 0.4,
  apply(env, it, k) {
    const { since, len, index } = beatOf(env, 0.525)
    const t = (index % 2) * len + since
    const beat = Math.exp(-9 * t) + (t > 0.2 ? 0.75 * Math.exp(-9 * (t - 0.2)) : 0)
    const growth = 1 + 0.055 * beat * k
    scaleAbout(it, growth, growth)
    it.color = mix(it.color, env.sc.accent, Math.min(0.85, 0.6 * beat * Math.min(1, k)))
  },
})

/** On each beat the next glyph hops, and its neighbours a little with it. */
export const beatHop = hold({
  name: '拍で跳ねる',
  tags: ['pop'],
  w: 0.5,
  apply(env, it, k) {
    const { since, len, index } = beatOf(env, 0.45)
    const u = since / (0.85 * len)
    if (u >= 1) return
    const height = Math.sin(Math.PI * u) ** 0.7 * k
    const turn = index % cutN(env)
    const { mi = 0 } = it
    it.charFns.push((i, _g, n) => {
      const hop = height * ([1, 0.3][Math.abs((n > 1 ? i : mi) - turn)] ?? 0)
      return hop ? { dy: -0.2 * it.size * hop, sy: 1 + 0.08 * hop, sx: 1 - 0.05 * hop } : null
    })
  },
})

/** Glyphs wobble like jelly after each beat, or all the time, standing on their feet. */
export const jelly = hold({
  name: 'ゼリー',
  tags: ['pop'],
  w: 0.4,
  apply({ beat, ltb: t }, it, k) {
    const wobble = (i: number) => {
      if (!beat) return Math.sin(1.1 * TAU * t - 0.55 * i)
      const since = beat.since - 0.03 * i
      return Math.exp(-4.5 * since) * Math.sin(21 * Math.max(0, since))
    }
    it.charFns.push((i, g) => {
      const squash = 0.1 * wobble(i) * k
      return { sx: 1 + squash, sy: 1 - squash, dy: 0.5 * squash * g.h * it.sy }
    })
  },
})
