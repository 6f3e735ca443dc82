/** The picture is not to be trusted either. */
import { fitContrast, mix, padNumber, r, rr, rs, TAU } from '../../core'
import { fontCSS } from '../../fonts'
import { drawZoomed, effectsOf } from '../../kit'
import { flood } from '../../render/pixels'

const effect = effectsOf(9127)

/** For a single frame the picture is a red negative of itself, and too close. */
export const hrSubliminal = effect({
  name: 'サブリミナル',
  tags: ['horror', 'glitch'],
  w: 0.6,
  dur: 2,
  mid: true,
  glitchy: true,
  scratch: true,
  draw(env) {
    const { ctx, cw, ch, S, sc, k, seed } = env
    if (k > 0.55) return
    const [x, y] = [cw * (0.5 + 0.08 * rs(seed, 2)), ch * (0.5 + 0.08 * rs(seed, 3))]
    drawZoomed(env, S, 1.25 + 0.2 * r(seed, 1), x, y)
    flood(ctx, '#ffffff', 1, 'difference')
    flood(ctx, fitContrast(sc.accent, '#ffffff', 2.5), 1, 'multiply')
    flood(ctx, '#000000', 0.25)
  },
})

/** The picture tears and goes dark. "NO SIGNAL", says the set; then it rolls back into place. */
export const hrSignalLoss = effect({
  name: '映像の途切れ',
  tags: ['horror', 'glitch', 'editorial'],
  w: 0.7,
  dur: 9,
  pre: 3,
  glitchy: true,
  scratch: true,
  draw({ ctx, cw, ch, S, k, seed, step, short }) {
    if (k < 0.3) {
      const flicker = 7 * step + seed
      const torn = k / 0.3
      const high = Math.ceil(ch / 10)
      for (let i = 0; i < 10; i++) {
        if (r(flicker, i, 1) >= 0.5 * torn) continue
        const y = Math.floor((ch * i) / 10)
        ctx.drawImage(S, 0, y, cw, high, 0.12 * cw * rs(flicker, i, 2) * torn, y, cw, high)
      }
      flood(ctx, '#000000', 0.5 * torn)
      return
    }
    flood(ctx, '#000000')
    if (k < 0.78) {
      const size = Math.max(10, Math.round(0.035 * short))
      const [x, y] = [0.06 * cw, 0.08 * ch]
      ctx.font = fontCSS('mono', size)
      ctx.textBaseline = 'middle'
      ctx.fillStyle = '#ffffff'
      ctx.globalAlpha = step % 4 < 3 ? 0.85 : 0.3
      ctx.fillText('NO SIGNAL', x, y)
      ctx.globalAlpha = 0.6
      ctx.fillText(`CH ${padNumber(3 + (seed % 9))}`, x, y + 1.5 * size)
      return
    }
    const top = Math.round((0.5 * ch * (1 - k)) / 0.22)
    const bar = Math.max(3, 0.03 * ch)
    ctx.drawImage(S, 0, top)
    ctx.drawImage(S, 0, top - ch)
    ctx.fillRect(0, top - bar, cw, bar)
  },
})

/** Somebody walks past, close to the camera: a head and shoulders, and gone. */
export const hrPassingShadow = effect({
  name: '横切る影',
  tags: ['horror', 'emotional'],
  w: 0.5,
  dur: 5,
  mid: true,
  draw({ ctx, cw, ch, sc, k, seed, dark, short }) {
    const x = cw * ((r(seed, 1) < 0.5 ? k : 1 - k) * 1.5 - 0.25)
    const w = short * rr(0.22, 0.32, seed, 2)
    const top = ch * rr(0.05, 0.2, seed, 3)
    ctx.fillStyle = dark ? mix(sc.fg, sc.bg, 0.35) : '#000000'
    // Twice: first a little stouter, so that the outline is soft.
    const [soft, solid] = dark ? [0.15, 0.3] : [0.3, 0.65]
    for (const { stout, a } of [
      { stout: 1.12, a: soft },
      { stout: 1, a: solid },
    ]) {
      const half = w * stout
      const shoulder = top + 0.75 * w
      ctx.globalAlpha = a
      ctx.beginPath()
      ctx.ellipse(x, top + 0.35 * w, 0.3 * half, 0.38 * half, 0, 0, TAU)
      ctx.moveTo(x - 0.5 * half, 1.1 * ch)
      ctx.quadraticCurveTo(x - 0.55 * half, shoulder, x, top + w * (0.7 - 0.05 * stout))
      ctx.quadraticCurveTo(x + 0.55 * half, shoulder, x + 0.5 * half, 1.1 * ch)
      ctx.fill()
    }
  },
})
