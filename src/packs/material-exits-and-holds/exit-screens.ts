/** The text is a picture on a screen, and its signal goes. */

import { clamp, E, h, lerp, lum, mix, r, rs, smooth } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  copyOf,
  cutAcross,
  dBox,
  drawCoarse,
  frameMove,
  isSingle,
  leaving,
  type Order,
  offPlates,
  passing,
  withCopies,
} from '../../kit'
import { resizeText } from '../../motion'
import { exit } from '../../recipe'
import { drawItem } from '../../text'
import { darkGround, frameMarks, refilled } from './kit'

/** A beam comes down over the line. What it has passed is a raster that thins out and slides apart. */
export const scanOut = exit({
  name: '走査線消去',
  tags: ['glitch', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { H, sc, pass } = env
    const { size, seed } = it
    const { x0, y0, x1, y1, w, h: high } = dBox(it, 0.3 * size)
    const single = isSingle(env, it)
    const tail = single ? 0.14 * H : Math.max(0.9 * size, 0.3 * high)
    // The way ends one `tail` below the box, so that at p = 1 even its lowest row has reached full
    // age. Single glyphs share one beam across the frame instead.
    const beam = single ? lerp(0.2 * H, 0.8 * H + tail, p) : lerp(y0 - 0.02 * size, y1 + tail, p)
    const ageAt = (y: number) => clamp((beam - y) / tail)
    const n = clamp(Math.ceil(high / Math.max(2.5, 0.065 * size)), 1, 64)
    const row = high / n
    // Counts the rows whose middle the beam has passed: 2.6 rows down, ceil(2.1) gives 3, for the
    // middles at 0.5, 1.5 and 2.5.
    const scanned = clamp(Math.ceil((beam - y0) / row - 0.5), 0, n)
    it.clipFn = (ctx) => {
      for (let k = 0; k < scanned; k++) {
        const y = y0 + (k + 0.5) * row
        const age = ageAt(y)
        // A scanned row drops to 0.8 of its height at once, which opens the gaps of the raster.
        // Odd rows are gone by age 0.4, while even ones thin slowly at first and last until age 1.
        const left = 0.8 * row * (k % 2 ? 1 - clamp(age / 0.4) : 1 - E.inQuad(age))
        if (left > 0.08) ctx.rect(x0 - 3 * size, y - left / 2, w + 6 * size, left)
      }
      // Everything below the scanned rows stays whole; without this rectangle the clip would hide
      // text that the beam has not reached.
      ctx.rect(x0 - 3 * size, y0 + scanned * row, w + 6 * size, y1 + 1 - y0 - scanned * row)
    }
    frameMarks(env, it, () => {
      // The shared beam of single glyphs runs far outside each one's box, so a glyph draws its
      // piece only while the beam is about over it.
      if (beam < y0 - 0.1 * size || beam > y1 + 0.1 * size) return
      const shown = it.alpha * (1 - smooth(0.8, 1, p))
      const thick = Math.max(1.5, 0.025 * size)
      for (const [k, a] of [
        [6, 0.18],
        [1, 1],
      ])
        env.rect(
          x0 - 0.2 * size,
          beam - (k * thick) / 2,
          x1 - x0 + 0.4 * size,
          k * thick,
          sc.accent,
          a * shown,
        )
    })
    if (pass !== 'main' || !scanned) return
    // The slices divide only the scanned part, which grows with the beam, so the rows still whole
    // are not shifted.
    const area = { y0, h: scanned * row }
    const aside = (k: number) => {
      const age = ageAt(y0 + ((k + 0.5) * area.h) / 7)
      return (k % 2 ? -1 : 1) * size * (0.04 + 1.1 * age * age) * (0.5 + 0.5 * r(seed, k, 351))
    }
    cutAcross(it, area, 7, aside, 0.3)
  },
})

/** The line breaks into squares, coarser and coarser, and fades. */
export const mosaicOut = exit({
  name: 'モザイク',
  tags: ['glitch', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size, alpha } = it
    const block = size * (0.01 + 0.34 * p ** 1.5)
    // Squares under 1.6 device pixels would hardly show, so the line is left as it is. At size 100
    // and scale 1 that lasts until p is about 0.07.
    if (block * env.scale < 1.6) return
    const area = dBox(it, 0.15 * size)
    // This comes before the check of the pass, so that the plain text disappears in the other
    // passes too. The copy fades from the `alpha` read above.
    it.alpha = 0
    if (env.pass !== 'main') return
    const plain = { alpha: alpha * (1 - smooth(0.55, 0.97, p)), blur: 0, shadow: null, blend: undefined }
    addPost(it, () => {
      const copy = copyOf(it, { ...plain, charFn: offPlates(env, it.charFn) })
      drawCoarse(env, area, block, (coarse) => drawItem(coarse, copy))
    })
  },
})

/** The line parts into three colours, which tremble and drift apart. */
export const rgbSplitOut = exit({
  name: '色分解',
  tags: ['glitch', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const { sc, step, pass } = env
    const { size, seed, alpha } = it
    const e = E.inCubic(p)
    const spread = size * (0.05 + 1.5 * e)
    // The copies are at full strength by p = 0.1, while the original only fades between 0.05 and
    // 0.35; the overlap keeps the line from dimming at the change.
    const shown = alpha * smooth(0, 0.1, p) * (1 - smooth(0.55, 0.96, p))
    it.alpha *= 1 - smooth(0.05, 0.35, p)
    if (pass !== 'main') return
    addPost(it, () => {
      for (const [k, [color, x, y]] of (
        [
          [sc.ghostA, -1, -0.15],
          [sc.ghostB, 1, 0.125],
          [sc.accent, 0.15, 0.45],
        ] as const
      ).entries()) {
        const copy = copyOf(it, {
          ...refilled(env, it, color),
          fill: true,
          alpha: (k < 2 ? 0.9 : 0.8) * shown,
          blend: lum(color) > lum(sc.bg) ? 'screen' : 'multiply',
        })
        // The random part changes with `step`, which makes the tremble. Sideways it grows from
        // 0.018 to 0.078 of the size; up and down it stays small.
        copy.x += x * spread + 0.06 * size * (0.3 + e) * rs(seed, step, k, 271)
        copy.y += y * spread + 0.015 * size * rs(seed, step, k, 272)
        resizeText(copy, 1 + 0.08 * k * e)
        drawItem(env, copy)
      }
    })
  },
})

/** Glyph by glyph the text turns into code, which rains down and draws its trail after it. */
export const matrixOut = exit({
  name: 'デジタル雨',
  tags: ['glitch'],
  w: 0.8,
  outDur: (dur) => clamp(0.42 * dur, 0.34, 0.85),
  apply(env, it, p) {
    const { H, sc, step } = env
    const { size, seed, sy, color } = it
    const characters = pool('half')
    // Halving `step` holds each character for two steps, so the code stays legible as it changes.
    const code = (i: number, k: number) =>
      characters[h(seed, i, k, Math.floor(step / 2), 202) % characters.length]
    const head = darkGround(env) ? mix(color, '#ffffff', 0.4) : color
    // Measured from the top of the box to below the frame, so that even the highest glyphs fall
    // out of sight.
    const depth = H - dBox(it).y0 + 1.2 * size
    const order: Order = (i) => 0.9 * r(seed, i, 201)
    // Nothing falls before q = 0.22, the time for turning into code. Then it speeds up: at q =
    // 0.61, half of the rest, only about 0.31 of the depth is covered.
    const fallen = (q: number) => depth * clamp((q - 0.22) / 0.78) ** 1.7
    const drop = leaving(p, order, 0.5, (q, { i }) => {
      if (q >= 0.22) return { ...frameMove(it, 0, fallen(q)), ch: code(i, 0), color: head }
      // The chance of showing code rises from 0.2 to 1 at q = 0.176, so the glyph flickers between
      // itself and code before it drops.
      return r(seed, i, step, 203) < q / 0.22 + 0.2 ? { ch: code(i, 0), color: sc.accent } : {}
    })
    const trail = (k: number) =>
      passing(p, order, 0.5, (q, { i, h: high }) => {
        const pitch = 0.92 * high * sy
        const down = fallen(q)
        // A copy waits until the head has fallen 0.6 of the copy's distance behind it, so the
        // trail lengthens one character at a time instead of standing above the line from the
        // start.
        if (!down || down < 0.6 * k * pitch) return HIDDEN
        const a = (1 - k / 6) * (1 - (0.5 * (q - 0.22)) / 0.78)
        return { ...frameMove(it, 0, down - k * pitch), ch: code(i, k), color: sc.accent, a }
      })
    // Head and trails share `order` and the spread of 0.5; with different ones the trails would
    // come loose from their glyphs.
    withCopies(env, it, drop, [1, 2, 3, 4, 5].map(trail))
  },
})
