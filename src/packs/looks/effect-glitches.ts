/** The picture slips, tears and rolls as on a worn tape, and differently with every step. */
import { clamp, h, r, rr, rs, TAU } from '../../core'
import { bell, greyTile } from '../../kit'
import { flood } from '../../render/pixels'
import { effect } from './effect-kit'

/** Colours run out of the picture sideways, in bands. */
export const smear = effect({
  name: '横スミア',
  tags: ['glitch'],
  w: 0.8,
  dur: 3,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, amp, seed, step }) {
    // The random values below hang on this number, so the same step and seed give the same bands
    // again, and another step gives others.
    const flicker = 13 * step + seed
    // So narrow a source is stretched to the whole length of a smear, which draws its colours out
    // into lines. At a width of 1920 it is 6 pixels wide, and it stays at least 1 on small
    // canvases.
    const source = Math.max(1, Math.round(0.003 * cw))
    ctx.globalAlpha = 0.92
    const n = 7 + (h(flicker, 2) % 6)
    for (let i = 0; i < n; i++) {
      const high = Math.max(2, Math.round(ch * rr(0.008, 0.06, flicker, i, 2)))
      const y = Math.round(clamp(ch * (0.22 + 0.56 * r(flicker, i, 1)), 0, ch - high))
      const x = Math.round(cw * rr(0.25, 0.75, flicker, i, 3))
      const long = cw * rr(0.12, 0.45, flicker, i, 4) * amp
      // About half of the smears start at x and run right, the others run left and end at x.
      ctx.drawImage(S, x, y, source, high, r(flicker, i, 5) < 0.5 ? x : x - long, y, long, high)
    }
  },
})

/** The picture rolls down as on a badly tuned set, torn at its upper edge. */
export const vhsRoll = effect({
  name: 'VHSロール',
  tags: ['glitch', 'emotional'],
  w: 0.8,
  dur: 6,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, k, amp, seed, step }) {
    const flicker = 7 * step + seed
    const top = Math.round(0.2 * ch * amp * bell(k))
    if (top < 1) return
    const x = Math.round(rs(flicker, 1) * 0.004 * cw * amp)
    ctx.drawImage(S, x, top)
    // The second copy stands one whole height above the first, so the foot of the picture fills
    // the gap at the top: with ch 1080 and top 216 it begins at -864.
    ctx.drawImage(S, x, top - ch)

    const row = Math.max(2, Math.round(0.008 * ch))
    // The rows just below the seam are drawn again, each with a sideways shift of its own. They
    // start 1.6 rows apart, so 0.6 of a row between two of them keeps its place.
    for (let i = 0; i < 5; i++) {
      const y = 1.6 * i * row
      if (top + y + row > ch) break
      ctx.drawImage(S, 0, y, cw, row, rs(flicker, i, 2) * 0.03 * cw * amp, top + y, cw, row)
    }
    const seam = Math.max(3, 0.028 * ch)
    const line = Math.max(1, 0.003 * ch)
    ctx.globalAlpha = 0.78
    ctx.fillStyle = '#000000'
    // The black bar ends where the rolled picture begins, and the white line lies on top of it.
    // While top is still small, both are partly or wholly above the frame.
    ctx.fillRect(0, top - seam, cw, seam)
    ctx.globalAlpha = 0.75
    ctx.fillStyle = '#ffffff'
    ctx.fillRect(0, top - seam - line, cw, line)
  },
})

/** Two noisy bands, where the tape is badly tracked, drift over the picture. */
export const trackingNoise = effect({
  name: 'トラッキングノイズ',
  tags: ['glitch', 'emotional'],
  w: 0.8,
  dur: 4,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, k, amp, seed, step, dark, light }) {
    const flicker = 5 * step + seed
    // Rows of short runs, mostly dark, coarser in one row than in the next.
    const noise = greyTile(
      'tracking',
      256,
      64,
      (x, y) => r(y, Math.floor(x / (1 + (h(y, 3) % 7))), 11) ** 2.2,
    )
    // The layers build on each other: shifted rows of the picture, noise blended over them, then
    // seven flat lines. The shifts hang on the step and the row's number alone, so both bands
    // share them.
    const band = (middle: number, height: number, rows: number) => {
      const top = clamp(Math.round(middle - height / 2), 0, ch - 2)
      const high = Math.min(ch - top, Math.round(height))
      // Heights and starts are rounded down, which can leave single rows unshifted: 20 pixels in 6
      // rows give a height of 3 and starts at 0, 3, 6, 10, 13 and 16, so pixel rows 9 and 19 stay.
      const row = Math.max(1, Math.floor(high / rows))
      for (let i = 0; i < rows; i++) {
        const y = top + Math.floor((i * high) / rows)
        ctx.drawImage(S, 0, y, cw, row, rs(flicker, i, 9) * 0.035 * cw * amp, y, cw, row)
      }
      ctx.globalCompositeOperation = light
      ctx.globalAlpha = 0.75
      // The tile itself doesn't change with the step; another window of it is cut out instead. The
      // window of 128 by 32 stays inside the 256 by 64 tile wherever it starts.
      ctx.drawImage(noise, 128 * r(flicker, 3), h(flicker, 4) % 32, 128, 32, 0, top, cw, high)
      ctx.globalCompositeOperation = 'source-over'
      ctx.globalAlpha = dark ? 0.8 : 0.7
      ctx.fillStyle = dark ? '#ffffff' : '#000000'
      for (let i = 0; i < 7; i++) {
        const [x, y] = [cw * r(flicker, i, 5), top + high * r(flicker, i, 6)]
        ctx.fillRect(x, y, cw * rr(0.05, 0.4, flicker, i, 7), Math.max(1, 0.0025 * ch))
      }
      // The next band's picture rows must be opaque again.
      ctx.globalAlpha = 1
    }
    // Places and heights come from the seed without the step, so the bands don't jump while their
    // contents flicker. As k goes from 0 to 1 this one sinks by 12% of the height and the narrow
    // one rises by 8%.
    band(ch * (0.25 + 0.5 * r(seed, 1) + 0.12 * (k - 0.5)), ch * (0.05 + 0.06 * r(seed, 2)) * amp, 6)
    band(ch * (0.1 + 0.8 * r(seed, 8) - 0.08 * k), 0.018 * ch * amp, 2)
  },
})

/** The picture falls into tiles that lie askew, some of them in another's place. */
export const tileShift = effect({
  name: 'タイルずらし',
  tags: ['glitch', 'graphic'],
  w: 0.8,
  dur: 3,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, amp, seed, step }) {
    const flicker = 11 * step + seed
    const columns = 3 + (h(flicker, 1) % 4)
    const rows = 2 + (h(flicker, 2) % 3)
    // Neighbours share a rounded border, so the tiles fill the frame without gaps before they are
    // moved: a width of 1000 in 3 columns gives 0, 333, 667 and 1000.
    const left = (i: number) => Math.round((i * cw) / columns)
    const top = (j: number) => Math.round((j * ch) / rows)
    // The ground covers the old picture, which would otherwise show where a tile has moved away.
    flood(ctx, sc.bg)
    for (let i = 0; i < columns; i++) {
      for (let j = 0; j < rows; j++) {
        const [w, high] = [left(i + 1) - left(i), top(j + 1) - top(j)]
        const moved = r(flicker, i, j, 3) < 0.6 ? amp : 0
        const dx = rs(flicker, i, j, 4) * 0.2 * w * moved
        const dy = rs(flicker, i, j, 5) * 0.15 * high * moved
        const swapped = r(flicker, i, j, 6) < 0.12
        const x = left(swapped ? h(flicker, i, j, 7) % columns : i)
        const y = top(swapped ? h(flicker, i, j, 8) % rows : j)
        // Tiles can differ by a pixel through rounding. A 334 wide tile that borrows from 667 in a
        // width of 1000 may read only 333, and is stretched to fit.
        const [fromW, fromH] = [Math.min(w, cw - x), Math.min(high, ch - y)]
        ctx.drawImage(S, x, y, fromW, fromH, left(i) + dx, top(j) + dy, w, high)
      }
    }
  },
})

/** Two to four waves run down the picture, swell and settle. */
export const waveWarp = effect({
  name: '波ゆがみ',
  tags: ['emotional', 'glitch'],
  w: 0.7,
  dur: 5,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, k, amp, seed }) {
    const height = 0.034 * cw * amp * bell(k)
    // Shifts are rounded to whole pixels, so waves lower than half a pixel would move nothing.
    if (height < 0.5) return
    const waves = 2 + 2 * r(seed, 1)
    const phase = 8 * k + 6 * r(seed, 2)
    const row = ch / 54
    for (let i = 0; i < 54; i++) {
      const y = Math.floor(i * row)
      // Each strip overlaps the next, which hides seams when the height isn't a multiple of 54: at
      // 1000 a strip is 18.5 high and 20 are drawn. The last one is cut at the lower edge.
      const high = Math.min(ch - y, Math.ceil(row) + 1)
      const shift = Math.round(Math.sin((i / 54) * TAU * waves + phase) * height)
      ctx.drawImage(S, 0, y, cw, high, shift, y, cw, high)
    }
  },
})

/** Thin pieces of rows slip aside, or are drawn out to lines. */
export const pixelDrift = effect({
  name: 'ピクセルずれ',
  tags: ['glitch'],
  w: 0.8,
  dur: 3,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, amp, seed, step }) {
    const flicker = 7 * step + seed
    const n = 16 + (h(flicker, 1) % 14)
    for (let i = 0; i < n; i++) {
      const high = Math.max(1, Math.round(ch * rr(0.003, 0.022, flicker, i, 2)))
      const y = Math.round(clamp(ch * (0.2 + 0.6 * r(flicker, i, 1)), 0, ch - high))
      const long = Math.round(cw * rr(0.05, 0.3, flicker, i, 4))
      const x = Math.round(r(flicker, i, 3) * (cw - long))
      const shift = rs(flicker, i, 5) * 0.07 * cw * amp
      // About a third of the pieces are a single column drawn out to a line; for these only the
      // sign of shift counts, as the side to which the line runs.
      if (r(flicker, i, 6) < 0.35) ctx.drawImage(S, x, y, 1, high, shift > 0 ? x : x - long, y, long, high)
      else ctx.drawImage(S, x, y, long, high, x + shift, y, long, high)
    }
  },
})
