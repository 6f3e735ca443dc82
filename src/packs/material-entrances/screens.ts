/** The text comes up on a screen. */
import { clamp, E, lerp, mix, smooth } from '../../core'
import {
  clipLocal,
  dirOf,
  isPrimary,
  lBox,
  ordLR,
  ordRL,
  outQuart,
  postLocal,
  scaleAbout,
  squares,
} from '../../kit'
import { enter } from '../../recipe'
import { hotOf, seamOf } from './kit'

/** A picture tube is switched on: a bright line shoots out, and the text opens from it, cooling down. */
export const crtOn = enter({
  name: 'CRT電源',
  tags: ['glitch', 'pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size } = it
    const hot = hotOf(env)
    const opening = (p - 0.24) / 0.5
    const { w } = lBox(it)
    if (isPrimary(it)) {
      // Before the text itself shows.
      const shown = clamp(12 * p) * (1 - smooth(0.3, 0.55, p))
      postLocal(env, it, ({ cx, cy }) => {
        const length = (w + 0.6 * size) * outQuart(p / 0.3)
        const thick = Math.max(2, 0.045 * size) * (1 + 2 * smooth(0.2, 0.3, p))
        for (const [k, a] of [
          [4, 0.25],
          [1, 1],
        ])
          env.rect(cx - length / 2, cy - (k * thick) / 2, length, k * thick, hot, a * shown)
      })
    }
    scaleAbout(it, lerp(1.18, 1, E.outCubic(opening)), Math.max(0.012, E.outBack(opening, 1.6)))
    it.color = mix(hot, it.color, smooth(0.3, 0.95, p))
    if (opening < 0) it.alpha = 0
  },
})

/** A beam fills in every other row from the top, and then the rows between. */
export const interlace = enter({
  name: 'インターレース',
  tags: ['glitch', 'graphic', 'editorial'],
  w: 0.9,
  apply(env, it, p) {
    const { size } = it
    const seam = seamOf(env)
    const fields = [clamp(p / 0.52), clamp((p - 0.48) / 0.52)]
    clipLocal(it, (ctx, { x0, y0, w, h }) => {
      const height = h + 0.5 * size
      const row = Math.max(2.5, 0.065 * size, height / 260)
      for (let k = 0; k * row < height; k++) {
        if ((k * row) / height >= fields[k % 2]) continue
        ctx.rect(x0 - size, y0 - 0.25 * size + k * row - seam / 2, w + 2 * size, row + seam)
      }
    })
    if (!isPrimary(it)) return
    const second = p >= 0.5
    const beam = fields[second ? 1 : 0]
    if (!beam || beam === 1) return
    postLocal(env, it, ({ x0, y0, w, h }, alpha) => {
      const y = lerp(y0 - 0.25 * size, y0 + h + 0.25 * size, beam)
      const shown = 0.9 * alpha * (second ? 1 - smooth(0.85, 0.99, beam) : 1)
      env.rect(x0 - 0.3 * size, y - 1, w + 0.6 * size, Math.max(1.5, 0.02 * size), hotOf(env), shown)
    })
  },
})

/** In which order the cells of a 4 x 4 square are switched on, so that they are always evenly spread. */
const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5]

/** The text thickens out of coarse pixels, from one side to the other. */
export const dither = enter({
  name: 'ディザ',
  tags: ['glitch', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size } = it
    const order = dirOf(env, 101) < 0 ? ordRL : ordLR
    const seam = seamOf(env)
    clipLocal(it, (ctx, box) => {
      const area = [box.w + 0.4 * size, box.h + 0.4 * size] as const
      const { cell, nx, ny } = squares(...area, Math.max(3, 0.075 * size), 1400, 1.2)
      const x0 = box.cx - (nx * cell) / 2
      const y0 = box.cy - (ny * cell) / 2
      const isOn = (x: number, y: number) =>
        x < nx && 1.35 * p - 0.3 * order(x, nx) > (BAYER[4 * (y % 4) + (x % 4)] + 0.5) / 16
      for (let y = 0; y < ny; y++) {
        for (let x = 0; x < nx; x++) {
          const from = x
          while (isOn(x, y)) x++
          if (x > from)
            ctx.rect(
              x0 + from * cell - seam / 2,
              y0 + y * cell - seam / 2,
              (x - from) * cell + seam,
              cell + seam,
            )
        }
      }
    })
  },
})
