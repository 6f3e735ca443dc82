import type { HoldEntry } from '../contract'
import { r, rs, TAU } from '../core'
import { hold } from '../recipe'
import { itemBands } from '../text'
import { resizeText } from './lyric-item'

/** In pick order. */
export const coreHolds = {
  /** The text rests. */
  still: hold({ name: '静止', apply() {} }),

  /** Glyphs tremble. */
  jitter: hold({
    name: 'ジッター',
    apply({ step, fx }, it, amount) {
      const { seed } = it
      const reach = 0.025 * it.size * amount * fx.motion
      if (reach < 0.2) return
      it.charFns.push((i) => ({
        dx: rs(seed, step, i, 1) * reach,
        dy: rs(seed, step, i, 2) * reach,
        rot: rs(seed, step, i, 3) * 4 * amount,
      }))
    },
  }),

  /** The line drifts past its place from one side to the other, and grows a little. */
  drift: hold({
    name: 'ドリフト',
    apply({ W, lt, fx }, it, _amount, { dur }) {
      const u = lt / Math.max(0.3, dur)
      it.x += (it.seed & 1 ? 1 : -1) * (u - 0.5) * W * 0.035 * fx.motion
      resizeText(it, 1 + 0.05 * u * fx.motion)
    },
  }),

  /** Size and spacing swell and ebb. */
  breathe: hold({
    name: '呼吸',
    apply({ lt }, it, amount) {
      resizeText(it, 1 + 0.035 * Math.sin(lt * TAU * 0.9) * amount, 0.03 * Math.sin(lt * TAU * 0.6) * amount)
    },
  }),

  /** A wave runs along the line and rocks the glyphs. */
  wave: hold({
    name: 'ウェーブ',
    apply({ lt }, it, amount) {
      const { size } = it
      it.charFns.push((i) => {
        const phase = 7 * lt + 0.75 * i
        return { dy: Math.sin(phase) * size * 0.07 * amount, rot: Math.cos(phase) * 5 * amount }
      })
    },
  }),

  /** Now and then stripes of the text jump aside for one step. */
  glitchtick: hold({
    name: 'グリッチ',
    apply(env, it, amount) {
      const { step, fx } = env
      const { seed, size } = it
      if (r(seed, step, 77) >= 0.22 * fx.glitch * amount + 0.02) return
      it.bands = itemBands(env, it, 6, (i) =>
        r(seed, step, i, 5) < 0.6 ? rs(seed, step, i, 6) * 0.35 * size : 0,
      )
    },
  }),
} satisfies Record<string, HoldEntry>
