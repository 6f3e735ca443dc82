import type { DrawEnv, LyricItem } from '../../contract'
import { clamp, DEG } from '../../core'
import { resizeText, stretch } from '../../motion'
import { treat } from '../../recipe'
import { measured } from '../../text'

/**
 * A block of lines leans as a whole, which pushes its first and last line out of a tall frame. The share of
 * its size at which they keep 0.05 W from the edge, or as much as they did upright.
 */
const leaningFit = ({ W }: DrawEnv, it: LyricItem, degrees: number): number => {
  const { lay, w } = measured(it)
  const inFrame = w / 2 <= Math.min(it.x, W - it.x)
  const centred = (it.align ?? 'center') === 'center' && !it.rot
  if (!centred || !it.text.includes('\n') || !inFrame) return 1
  const lean = Math.tan(degrees * DEG) * it.sy
  const fits = lay.map((g) => {
    const x = g.x * it.sx - lean * g.y
    const room = Math.max(w / 2, (x < 0 ? it.x : W - it.x) - 0.05 * W)
    return room / (Math.abs(x) + (g.w * it.sx) / 2)
  })
  return Math.min(1, ...fits)
}

/** The letters lean to the right; in columns, each of them is turned a little. */
export const italic = treat({
  name: '斜体',
  tags: ['editorial', 'pop', 'emotional'],
  w: 0.8,
  safe: true,
  plan: (rng) => ({ a: rng.range(10, 15) }), // degrees
  apply(env, it, { a }) {
    if (it.vertical) {
      it.charFns.push(() => ({ rot: 0.65 * a }))
      return
    }
    it.skew -= a
    const fit = leaningFit(env, it, a)
    if (fit < 1) resizeText(it, fit)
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
      if (w <= most && 1.1 * w > most) resizeText(it, most / (1.1 * w))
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
    if (!it.vertical) resizeText(it, 1.05)
  },
})
