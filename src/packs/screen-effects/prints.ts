/** The picture as another way of making pictures would give it back. */
import { clamp, hsl, lerp, mix, r } from '../../core'
import { darkest, greyTile, lightest, pathDisc, swell } from '../../kit'
import { blank, drain, flood, plain } from '../../render/pixels'
import { effect, huePair, vivid } from './kit'

/** A screen of dots at 45 degrees shrinks into the picture and closes again. */
export const halftone = effect({
  name: '網点',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.9,
  dur: 5,
  mid: true,
  draw({ ctx, cw, ch, sc, k, short, transparent, tmp }) {
    const size = lerp(0.72, 0.42, swell(k, 0.3, 0.72)) // of a dot, × the distance to the next
    if (size >= 0.71) return // the dots still cover everything
    // Seen upright, the turned screen is made of squares with a dot in the middle and one in each corner. A
    // row of them holds what is left between the dots.
    const side = Math.round(Math.max(5, Math.round(short / 44)) * Math.SQRT2)
    const row = blank(tmp(cw, side), cw, side)
    flood(row, mix(sc.bg, sc.fg, 0.16))
    row.globalCompositeOperation = 'destination-out'
    row.beginPath()
    for (let x = 0; x < cw + side; x += side) {
      for (const [dx, y] of [
        [0, 0],
        [0, side],
        [side / 2, side / 2],
      ]) {
        pathDisc(row, x + dx, y, size * side * Math.SQRT1_2)
      }
    }
    row.fill()
    if (transparent) ctx.globalCompositeOperation = 'destination-out'
    for (let y = 0; y < ch; y += side) ctx.drawImage(row.canvas, 0, y)
  },
})

/** The picture in two hues of the scheme: one for its shadows, one for its lights. */
export const duotone = effect({
  name: 'ダブルトーン',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.8,
  dur: 4,
  mid: true,
  draw({ ctx, sc, k, amp, seed }) {
    const a = clamp(amp, 0.6, 1) * swell(k, 0.12, 0.7)
    if (a < 0.02) return
    const [one, other] = huePair(sc)
    const [shadow, light] = r(seed, 1) < 0.4 ? [other, one] : [one, other]
    drain(ctx, a)
    flood(ctx, hsl(light, 1, 0.76), a, 'multiply')
    flood(ctx, hsl(shadow, 0.8, 0.15), a, 'screen')
  },
})

/** In which order the 64 cells of a dither turn white as the picture brightens. */
const ditherOrder = (x: number, y: number): number => {
  let order = 0
  for (let bit = 0; bit < 3; bit++) {
    const [right, down] = [(x >> bit) & 1, (y >> bit) & 1]
    order = 4 * order + (right ^ down ? 2 + down : down)
  }
  return order
}

/** Square dots of two colours, coarse at first. */
export const ditherBit = effect({
  name: '1bitディザ',
  tags: ['glitch', 'graphic', 'pop'],
  w: 0.7,
  dur: 3,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, allowFilter, tmp }) {
    const dot = Math.max(2, Math.round(ch / 200) * (k < 0.34 ? 2 : 1))
    const w = Math.ceil(cw / dot)
    const h = Math.ceil(ch / dot)
    // Half a threshold and half the picture: what is brighter than the middle turns white.
    const pen = blank(tmp(w, h), w, h)
    const thresholds = greyTile('dither', 8, 8, (x, y) => (ditherOrder(x, y) + 0.5) / 128)
    flood(pen, pen.createPattern(thresholds, 'repeat')!)
    pen.globalCompositeOperation = 'lighter'
    pen.globalAlpha = 0.5
    pen.drawImage(S, 0, 0, w, h)
    drain(pen)
    if (allowFilter) {
      pen.globalCompositeOperation = 'copy'
      pen.filter = 'contrast(60)'
      pen.drawImage(pen.canvas, 0, 0)
      plain(pen)
    }
    flood(pen, lightest(sc.bg, sc.fg, sc.ink), 1, 'multiply')
    flood(pen, darkest(sc.bg, sc.fg, sc.ink), 1, 'screen')
    ctx.imageSmoothingEnabled = false
    ctx.drawImage(pen.canvas, 0, 0, w * dot, h * dot)
  },
})

/** The outlines of all that is on the picture: neon on a dark ground, an ink drawing on a light one. */
export const edgeDetect = effect({
  name: '輪郭抽出',
  tags: ['graphic', 'glitch', 'editorial'],
  w: 0.7,
  dur: 4,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, dark, tmp2 }) {
    const a = swell(k, 0.1, 0.72)
    if (a < 0.02) return
    const w = Math.max(2, Math.round(cw / 2))
    const h = Math.max(2, Math.round(ch / 2))
    const aside = Math.max(1, Math.round(h / 320))
    const pen = blank(tmp2(w, h), w, h)
    const again = (blend: GlobalCompositeOperation, shift = 0) => {
      pen.globalCompositeOperation = blend
      pen.drawImage(pen.canvas, shift, shift)
    }
    flood(pen, sc.bg) // transparent output has no ground of its own
    pen.drawImage(S, 0, 0, w, h)
    again('difference', aside)
    drain(pen)
    flood(pen, '#EDEDED', 1, 'color-burn') // drops the faint steps of smooth gradients
    again('lighter')
    again('lighter')

    if (dark) {
      flood(pen, mix(vivid(sc), '#ffffff', 0.45), 1, 'multiply')
      flood(pen, mix(sc.bg, '#000000', 0.6), 1, 'screen')
    } else {
      // What the ink takes away from white paper, then the paper's own colour.
      flood(pen, '#ffffff', 1, 'difference')
      flood(pen, darkest(sc.fg, sc.ink, '#111111'), 1, 'screen')
      flood(pen, sc.bg, 1, 'multiply')
    }
    // Its first rows and columns had nothing beside them to differ from.
    ctx.globalAlpha = a
    ctx.drawImage(pen.canvas, aside, aside, w - aside, h - aside, 0, 0, cw, ch)
  },
})
