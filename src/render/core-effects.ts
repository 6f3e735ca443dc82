/** The screen effects that the planner places by rules of its own. They change 24 times a second. */
import { clamp, h, lum, r, rr, rs } from '../core'
import { fx } from '../recipe'
import { flood, penOf, plain } from './pixels'

/** The two ghosts jump apart: the passes themselves do it. */
const chroma = fx({ name: '色ズレの跳ね', builtin: true })

/** The lyric shakes: the passes themselves do it. */
const shake = fx({ name: '揺れ', builtin: true })

/** Bands of the picture slip sideways. */
const slice = fx({
  name: 'スライスグリッチ',
  builtin: true,
  scratch: true,

  draw(ctx, { amp }, _k, { cw, ch, S, step }) {
    const n = 6 + (h(step, 3) % 7)
    let y = 0
    for (let i = 0; i < n && y < ch; i++) {
      const height = Math.max(2, ch * rr(0.01, 0.12, step, i, 1))
      const dx = r(step, i, 2) < 0.55 ? rs(step, i, 3) * cw * 0.06 * amp : 0
      if (dx) ctx.drawImage(S!, 0, y, cw, height, dx, y, cw, height)
      y += height + ch * rr(0, 0.08, step, i, 4)
    }
  },
})

/** Blocks of the picture land a little off, and some of them in a ghost's negative. */
const block = fx({
  name: 'ブロックグリッチ',
  builtin: true,
  scratch: true,

  draw(ctx, _ev, _k, { cw, ch, S, sc, step }) {
    for (let i = 0; i < 9; i++) {
      const width = cw * rr(0.05, 0.3, step, i, 5)
      const height = ch * rr(0.01, 0.07, step, i, 6)
      const right = cw - width
      const bottom = ch - height
      const x = r(step, i, 7) * right
      const y = r(step, i, 8) * bottom
      const fromX = clamp(x + rs(step, i, 9) * cw * 0.08, 0, right)
      const fromY = clamp(y + rs(step, i, 10) * ch * 0.04, 0, bottom)
      ctx.globalCompositeOperation = 'source-over'
      ctx.drawImage(S!, fromX, fromY, width, height, x, y, width, height)
      if (r(step, i, 11) < 0.35) {
        ctx.globalCompositeOperation = 'difference'
        ctx.fillStyle = r(step, i, 12) < 0.5 ? sc.ghostA : sc.ghostB
        ctx.fillRect(x, y, width, height)
      }
    }
  },
})

const invert = fx({
  name: '反転',
  builtin: true,

  draw(ctx) {
    flood(ctx, '#ffffff', 1, 'difference')
  },
})

const flash = fx({
  name: 'フラッシュ',
  builtin: true,

  draw(ctx, _ev, k, { sc }) {
    flood(ctx, lum(sc.bg) < 0.5 ? sc.fg : '#ffffff', 0.92 * (1 - k) ** 1.5)
  },
})

/** The picture bursts outwards in six faint copies. */
const zoom = fx({
  name: 'ズームブラー',
  builtin: true,
  scratch: true,

  draw(ctx, { amp }, k, { cw, ch, S }) {
    const a = amp * (1 - k)
    ctx.imageSmoothingEnabled = false // nobody sees it in such faint copies, and it halves the time
    for (let i = 1; i <= 6; i++) {
      const s = 1 + 0.022 * i * a
      ctx.globalAlpha = 0.2 * (1 - i / 7) * clamp(1.3 * a)
      ctx.drawImage(S!, (cw * (1 - s)) / 2, (ch * (1 - s)) / 2, cw * s, ch * s)
    }
  },
})

/** Coarse tiles that dissolve into the picture. */
const mosaic = fx({
  name: 'モザイク',
  builtin: true,
  scratch: true,

  draw(ctx, _ev, k, { cw, ch, S, tmp }) {
    const columns = Math.max(8, Math.round(cw / 42))
    const rows = Math.max(8, Math.round(ch / 42))
    const tiles = tmp(columns, rows)
    const pen = plain(penOf(tiles))
    pen.globalCompositeOperation = 'copy'
    pen.drawImage(S!, 0, 0, columns, rows)
    ctx.globalAlpha = 0.85 * (1 - k)
    ctx.imageSmoothingEnabled = false
    ctx.drawImage(tiles, 0, 0, cw, ch)
  },
})

/** In pick order. */
export const coreEffects = { chroma, shake, slice, block, invert, flash, zoom, mosaic }
