import { clamp } from '../../core'
import { resize, stretch } from '../../motion'
import { treat } from '../../recipe'
import { measured } from '../../text'

/** The letters lean to the right; in columns, each of them is turned a little. */
export const italic = treat({
  name: '斜体',
  tags: ['editorial', 'pop', 'emotional'],
  w: 0.8,
  safe: true,
  plan: (rng) => ({ a: rng.range(10, 15) }), // degrees
  apply(_env, it, { a }) {
    if (it.vertical) it.charFns.push(() => ({ rot: 0.65 * a }))
    else it.skew -= a
  },
})

/** The letters are broad and low. */
export const wide = treat({
  name: '平体',
  tags: ['graphic', 'pop'],
  w: 0.7,
  safe: true,
  apply({ W }, it) {
    if (!it.vertical) {
      const { w } = measured(it)
      const beside = it.align === 'left' ? it.x : it.align === 'right' ? W - it.x : 0
      const most = Math.min(0.9 * W, 0.94 * W - clamp(beside, 0, W / 2))
      stretch(it, 1.1)
      // What was within the frame stays there.
      if (w <= most && 1.1 * w > most) resize(it, most / (1.1 * w))
    }
    stretch(it, 1, 0.84)
  },
})

/** The letters are narrow and high. */
export const tall = treat({
  name: '長体',
  tags: ['editorial', 'calm', 'graphic', 'emotional'],
  w: 0.7,
  safe: true,
  apply(_env, it) {
    stretch(it, 0.8, it.vertical ? 1.02 : 1.05)
    if (!it.vertical) resize(it, 1.05)
  },
})
