/** The words keep moving, each as one piece: on the beat or at a steady pace. */
import type { DrawEnv } from '../../contract'
import { E, lerp, TAU } from '../../core'
import { beatOf, linePoint, wrap } from '../../kit'
import { hold } from '../../recipe'
import { about, byWord } from './item-words'

/** How far things move: also without any motion in the project, a little. */
const strength = ({ fx }: DrawEnv, amount: number): number => amount * (0.4 + fx.motion)

/** On each beat the next word swells for a moment. */
export const knWordPulse = hold({
  name: '語ごとの拍',
  tags: ['pop', 'graphic'],
  w: 1,
  apply(env, it, amount) {
    const { since, index } = beatOf(env, 0.52)
    const s = 1 + 0.14 * Math.exp(-4 * since) * strength(env, amount)
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy }, letter, { length }) =>
        j === wrap(index, length) ? about([cx, cy], letter, { s }) : null,
      ),
    )
  },
})

/** The words rock about their middles, neighbours against each other like meshed gears. */
export const knCounterRock = hold({
  name: '逆回転ゆれ',
  tags: ['pop', 'calm', 'graphic'],
  w: 0.9,
  apply(env, it, amount) {
    const angle = 4 * Math.sin(0.55 * TAU * env.ltb) * strength(env, amount)
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy }, letter, { length }) =>
        about([cx, cy], letter, { rot: angle * (length > 1 ? 1 : 0.6) * (j % 2 ? -1 : 1) }),
      ),
    )
  },
})

/** The words ride on a slow wave that runs along the line, and tilt with it. */
export const knWordRide = hold({
  name: '語の波乗り',
  tags: ['calm', 'emotional', 'pop'],
  w: 0.9,
  apply(env, it, amount) {
    const height = 0.07 * it.size * strength(env, amount)
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy }, letter) => {
        const phase = 3.1 * env.ltb - 1.25 * j
        const [dx, dy] = linePoint(it.vertical, 0, height * Math.sin(phase))
        return about([cx, cy], letter, { dx, dy, rot: 3.5 * amount * Math.cos(phase) })
      }),
    )
  },
})

/** The line ticks to one side on every beat like a second hand, and back on the next. */
export const knTickShift = hold({
  name: '刻みシフト',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.8,
  apply(env, it, amount) {
    const { since, index } = beatOf(env, 0.5)
    const side = index % 2 ? 1 : -1
    const way = 0.05 * it.size * strength(env, amount)
    it[it.vertical ? 'y' : 'x'] += way * lerp(-side, side, E.outBack(since / 0.09, 2.6))
  },
})

/**
 * On every beat the letters lean over, those of neighbouring words against each other, and spring upright.
 */
export const knBeatLean = hold({
  name: '拍で傾く',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.8,
  apply(env, it, amount) {
    const { since, index } = beatOf(env, 0.55)
    const skew = 18 * Math.exp(-4.5 * since) * Math.cos(15 * since) * strength(env, amount)
    it.charFns.push(byWord(env, it, ({ j }) => ({ skew: (j + index) % 2 ? skew : -skew })))
  },
})

/** The words stand still, but the gaps between them widen and close again. */
export const knGapBreath = hold({
  name: '語間の呼吸',
  tags: ['calm', 'editorial', 'emotional'],
  w: 0.9,
  apply(env, it, amount) {
    const wider = 0.08 * it.size * (1 - Math.cos(0.4 * TAU * env.ltb)) * strength(env, amount)
    it.charFns.push(
      byWord(env, it, ({ j }, _letter, { length }) => {
        const [dx, dy] = linePoint(it.vertical, wider * (j - (length - 1) / 2), 0)
        return { dx, dy }
      }),
    )
  },
})
