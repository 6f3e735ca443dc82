/** The whole picture is mirrored, multiplied, punched, split or switched off. */
import { clamp, E, h, r, rgba, rs } from '../../core'
import { drawZoomed, faded, frameAxis, swell, vgrad } from '../../kit'
import { flood, penOf, plain } from '../../render/pixels'
import { effect } from './effect-kit'

/** One half of the picture is mirrored onto the other, or a quarter onto all. */
export const mirrorFlash = effect({
  name: 'ミラー',
  tags: ['glitch', 'graphic'],
  w: 0.6,
  dur: 2,
  mid: true,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, seed }) {
    ctx.imageSmoothingEnabled = false // pixel falls on pixel
    const halfW = Math.floor(cw / 2)
    const halfH = Math.floor(ch / 2)
    const mirror = (sideways: boolean, upright: boolean, x: number, y: number, w: number, high: number) => {
      ctx.setTransform(sideways ? -1 : 1, 0, 0, upright ? -1 : 1, sideways ? cw : 0, upright ? ch : 0)
      ctx.drawImage(S, x, y, w, high, x, y, w, high)
    }
    const kept = (['left', 'right', 'top', 'quarter'] as const)[h(seed, 9) % 4]
    if (kept === 'left') mirror(true, false, 0, 0, halfW, ch)
    else if (kept === 'right') mirror(true, false, cw - halfW, 0, halfW, ch)
    else if (kept === 'top') mirror(false, true, 0, 0, cw, halfH)
    else {
      mirror(true, false, 0, 0, halfW, halfH)
      mirror(false, true, 0, 0, cw, halfH)
      mirror(true, true, 0, 0, halfW, halfH)
    }
  },
})

/** The picture stands there four times, then nine times, or the other way round. */
export const gridRepeat = effect({
  name: '画面分割',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.7,
  dur: 3,
  mid: true,
  scratch: true,
  draw({ ctx, cw, ch, S, sc, k, seed }) {
    const [early, fourFirst] = [k < 0.6, r(seed, 1) < 0.5]
    const n = early === fourFirst ? 2 : 3
    const w = Math.ceil(cw / n)
    const high = Math.ceil(ch / n)
    const pen = plain(penOf(S))
    pen.globalCompositeOperation = 'copy'
    pen.imageSmoothingQuality = 'medium' // or thin strokes break up
    pen.drawImage(S, 0, 0, w, high)

    flood(ctx, sc.bg)
    for (let i = 0; i < n * n; i++) {
      ctx.drawImage(S, 0, 0, w, high, (i % n) * w, Math.floor(i / n) * high, w, high)
    }
    const gutter = Math.max(2, Math.round(0.006 * ch))
    ctx.fillStyle = sc.bg
    for (let i = 1; i < n; i++) {
      ctx.fillRect(i * w - gutter / 2, 0, gutter, ch)
      ctx.fillRect(0, i * high - gutter / 2, cw, gutter)
    }
  },
})

/** The picture jumps nearer and eases back. */
export const zoomPunch = effect({
  name: 'ズームパンチ',
  tags: ['pop', 'graphic', 'glitch'],
  w: 1,
  dur: 4,
  mid: true,
  scratch: true,
  draw(env) {
    const { S, k, amp, seed } = env
    const most = (0.06 + 0.04 * r(seed, 1)) * clamp(amp, 0.5, 1.3)
    const zoom = 1 + most * swell(k, 0.25, 0.25, E.outExpo, E.inOutCubic)
    if (zoom > 1.001) drawZoomed(env, S, zoom)
  },
})

/**
 * An old television is switched off: the picture falls into a line and a dot, and the new one comes out of
 * it.
 */
export const crtOff = effect({
  name: 'ブラウン管オフ',
  tags: ['glitch', 'emotional'],
  w: 0.3,
  dur: 8,
  pre: 4,
  scratch: true,
  draw({ ctx, cw, ch, S, k }) {
    const off = 2 * k
    const on = 2 * k - 1
    const [sx, sy, glare] =
      on < 0
        ? [1 - 0.99 * E.inCubic((off - 0.8) / 0.2), 1 - E.inCubic(1.15 * off), off * off]
        : [E.outCubic(on / 0.15), E.outExpo(1.4 * on - 0.15), 1 - E.outCubic(on)]
    const w = cw * Math.max(0.01, sx)
    const high = Math.max(1, ch * Math.max(0.004, sy))
    const [x, y] = [(cw - w) / 2, (ch - high) / 2]
    flood(ctx, '#000000')
    ctx.drawImage(S, x, y, w, high)
    ctx.globalCompositeOperation = 'screen'
    ctx.fillStyle = rgba('#ffffff', 0.85 * glare)
    ctx.fillRect(x, y, w, high)

    const reach = 0.05 * ch * glare + 1
    const line = faded(glare, [0, 0, '#ffffff'], [0.5, 0.6, '#ffffff'], [1, 0, '#ffffff'])
    ctx.fillStyle = vgrad(ctx, ch / 2 - reach, ch / 2 + reach, line)
    ctx.fillRect(x - 0.05 * w, ch / 2 - reach, 1.1 * w, 2 * reach)
  },
})

/** The picture splits along a bright seam, and its halves slide apart and back. */
export const splitSlide = effect({
  name: '上下スライド',
  tags: ['graphic', 'pop', 'glitch'],
  w: 0.9,
  dur: 6,
  pre: 2,
  mid: true,
  scratch: true,
  draw(env) {
    const { ctx, S, sc, k, amp, seed, short } = env
    const a = swell(k, 1 / 3, 1 / 3, E.outCubic, E.inOutCubic)
    if (a <= 0.002) return
    const beside = r(seed, 1) < 0.3 // the halves, rather than one above the other
    const { length, breadth, rect } = frameAxis(env, beside ? 'x' : 'y')
    const seam = Math.round(length * (0.5 + 0.08 * rs(seed, 2)))
    const shift = Math.round(breadth * (beside ? 0.1 : 0.09) * amp * a)
    const line = Math.max(2, Math.round(0.004 * short))
    flood(ctx, sc.bg)
    ctx.drawImage(S, ...rect(0, 0, seam, breadth), ...rect(0, -shift, seam, breadth))
    const rest = length - seam
    ctx.drawImage(S, ...rect(seam, 0, rest, breadth), ...rect(seam, shift, rest, breadth))
    ctx.globalAlpha = a
    ctx.fillStyle = sc.accent
    ctx.fillRect(...rect(seam - line / 2, 0, line, breadth))
  },
})
