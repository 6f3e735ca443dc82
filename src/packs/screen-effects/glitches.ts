/** The picture breaks up, and differently with every step. */
import type { Ctx, Picture } from '../../contract'
import { clamp, h, noise1, r, rr } from '../../core'
import { type EffectEnv, frameAxis } from '../../kit'
import { flood, penOf, plain } from '../../render/pixels'
import { effect } from './kit'

/** Thin columns melt downwards, or up. */
export const pixelSort = effect({
  name: 'ピクセルソート',
  tags: ['glitch'],
  w: 0.8,
  dur: 3,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, amp, seed, step }) {
    const flicker = 19 * step + seed
    const up = r(seed, 1) < 0.3
    const from = cw * rr(0.02, 0.35, flicker, 1)
    const to = Math.min(cw, from + cw * rr(0.4, 0.7, flicker, 2))
    let x = Math.round(from)
    for (let i = 0; i < 200 && x < to; i++) {
      const width = Math.max(1, Math.round(cw * rr(0.002, 0.009, flicker, i, 3)))
      const u = x / cw
      if (noise1(9 * u, flicker + 5) > -0.25 && r(flicker, i, 4) < 0.85) {
        const wide = 0.5 + 0.5 * noise1(7 * u, flicker + 9)
        const fine = 0.5 + 0.5 * noise1(23 * u, flicker + 13)
        const height = ch * (0.08 + 0.12 * wide)
        const melted = height * (1 + (0.5 + 2 * fine) * amp)
        const edge = ch * (0.36 + 0.12 * fine) // the end that stays, from the top or the bottom
        const long = Math.min(ch - edge, melted)
        if (up) ctx.drawImage(S, x, ch - edge - height, width, height, x, ch - edge - long, width, long)
        else ctx.drawImage(S, x, edge, width, height, x, edge, width, long)
      }
      x += width
    }
  },
})

/** The two fields of a television picture are torn apart sideways. */
export const interlace = effect({
  name: 'インターレース',
  tags: ['glitch', 'emotional'],
  w: 0.7,
  dur: 3,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, amp, seed, step }) {
    const flicker = 7 * step + seed
    const side = r(flicker, 1) < 0.5 ? 1 : -1
    const shift = side * cw * (0.012 + 0.02 * r(flicker, 2)) * amp * (1 - 0.45 * k)
    const shifts = [Math.round(shift), Math.round(-0.35 * shift)]
    const row = Math.max(1, Math.round(ch / 200))
    flood(ctx, sc.bg)
    for (let i = 0; i * row < ch; i++) {
      ctx.drawImage(S, 0, i * row, cw, row, shifts[(i + step) % 2], i * row, cw, row)
    }
  },
})

/** Gives what spoils the block at (x, y) in one of four ways. `coarse` is a surface of 3 x 3 pixels. */
const blockSpoiler =
  ({ ctx, cw, ch, S, sc, amp }: EffectEnv & { S: Picture }, coarse: Ctx, flicker: number, side: number) =>
  (cluster: number, id: number, x: number, y: number) => {
    const hash = (salt: number) => r(flicker, cluster, id, salt)
    const number = (salt: number) => h(flicker, cluster, id, salt)
    const w = Math.min(side, cw - x)
    const high = Math.min(side, ch - y)
    if (hash(6) < 0.12 || w < 1 || high < 1) return
    const mode = hash(7)
    if (mode < 0.42) {
      // Its first row bleeds down.
      ctx.drawImage(S, x, y, w, 1, x, y, w, Math.min(ch - y, side * (1 + (number(9) % 3))))
      return
    }
    if (mode < 0.7) {
      // It turns into three by three cells.
      coarse.drawImage(S, x, y, w, high, 0, 0, 3, 3)
      ctx.clearRect(x, y, w, high) // the cells are clear where transparent output is
      ctx.imageSmoothingEnabled = false
      ctx.drawImage(coarse.canvas, x, y, w, high)
      ctx.imageSmoothingEnabled = true
    } else if (mode < 0.9) {
      // It shows a block from beside it.
      const away = (hash(10) < 0.5 ? -1 : 1) * (1 + (number(12) % 2)) * side
      ctx.drawImage(S, clamp(x + away, 0, cw - w), y, w, high, x, y, w, high)
    } else {
      // It goes flat, in the colour of its middle.
      ctx.drawImage(S, Math.min(cw - 1, x + w / 2), Math.min(ch - 1, y + high / 2), 1, 1, x, y, w, high)
    }
    if (hash(8) < 0.06 * amp) {
      ctx.globalCompositeOperation = 'difference'
      ctx.globalAlpha = 0.3
      ctx.fillStyle = hash(11) < 0.5 ? sc.ghostA : sc.ghostB
      ctx.fillRect(x, y, w, high)
      ctx.globalCompositeOperation = 'source-over'
      ctx.globalAlpha = 1
    }
  }

/** Blocks of a badly packed film bleed down, turn coarse, slip aside or go flat, in a few clusters. */
export const macroBlock = effect({
  name: 'ブロックノイズ',
  tags: ['glitch'],
  w: 0.8,
  dur: 3,
  mid: true,
  glitchy: true,
  scratch: true,
  draw(env) {
    const { cw, ch, seed, step, short, tmp } = env
    const flicker = 23 * step + seed
    const side = Math.max(6, Math.round(short / 18))
    const columns = Math.ceil(cw / side)
    const rows = Math.ceil(ch / side)
    const coarse = plain(penOf(tmp(3, 3)))
    coarse.globalCompositeOperation = 'copy'

    const drawBlock = blockSpoiler(env, coarse, flicker, side)
    const clusters = 2 + (h(flicker, 1) % 3)
    for (let c = 0; c < clusters; c++) {
      const wide = Math.min(columns, 3 + (h(flicker, c, 2) % 7))
      const high = 1 + (h(flicker, c, 3) % 3)
      const left = Math.floor(r(flicker, c, 4) * (columns - wide + 1))
      const top = Math.round(rows * (0.38 + 0.24 * r(flicker, c, 5)) - high / 2)
      for (let j = 0; j < high; j++) {
        for (let i = 0; i < wide; i++) {
          drawBlock(c, 16 * i + j, (left + i) * side, clamp(top + j, 0, rows - 1) * side)
        }
      }
    }
  },
})

/** Bands of the picture turn negative; where two meet, it is itself again. */
export const bandInvert = effect({
  name: '帯反転',
  tags: ['glitch', 'graphic'],
  w: 0.7,
  dur: 3,
  mid: true,
  glitchy: true,
  draw(env) {
    const { ctx, amp, seed, step } = env
    const flicker = 13 * step + seed
    const { length, breadth, rect } = frameAxis(env, r(seed, 2) < 0.22 ? 'x' : 'y')
    ctx.globalCompositeOperation = 'difference'
    ctx.fillStyle = '#ffffff'
    const n = 2 + (h(flicker, 1) % 4)
    for (let i = 0; i < n; i++) {
      const thick = Math.max(2, length * rr(0.012, 0.12, flicker, i, 3) * clamp(amp, 0.6, 1.3))
      const near = Math.round(length * rr(0.12, 0.88, flicker, i, 4) - thick / 2)
      const [from, part] =
        r(flicker, i, 5) < 0.35 ? [rr(0, 0.5, flicker, i, 6), rr(0.25, 0.6, flicker, i, 7)] : [0, 1]
      ctx.fillRect(...rect(near, from * breadth, thick, part * breadth))
    }
  },
})
