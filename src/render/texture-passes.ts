import { r } from '../core'
import type { Moment } from './moment'
import { GRAIN } from './paper-and-grain'
import { blank, plain } from './pixels'
import type { Stage } from './surfaces'

/** Bright parts glow: a small, soft copy of the frame is screened over it. */
const drawBloom = ({ small, small2 }: Stage, { ctx, cw, ch }: Moment, glow: number) => {
  const w = Math.round(cw / 4)
  const h = Math.round(ch / 4)
  const soft = blank(small, w, h)
  soft.filter = `blur(${Math.max(2, Math.round(w / 160))}px)`
  soft.drawImage(ctx.canvas, 0, 0, w, h)
  // Smooth stretching is slow, and of so soft a picture the last doubling does not show.
  blank(small2, 2 * w, 2 * h).drawImage(small, 0, 0, 2 * w, 2 * h)
  plain(ctx).globalCompositeOperation = 'screen'
  ctx.globalAlpha = 0.55 * glow
  ctx.imageSmoothingEnabled = false
  ctx.drawImage(small2, 0, 0, cw, ch)
}

/** Every fourth row is darker; in tall frames, rows are several pixels high. */
const drawScanlines = ({ ctx, cw, ch }: Moment, scan: number) => {
  const row = Math.max(1, Math.round(ch / 540))
  plain(ctx).beginPath()
  for (let y = 3 * row; y < ch; y += 4 * row) ctx.rect(0, y, cw, row)
  ctx.globalAlpha = 0.28 * scan
  ctx.fillStyle = '#000'
  ctx.fill()
}

/** Film grain moves with every step. Laid tile by tile, as a repeating pattern takes several times as long. */
const drawGrain = ({ grain, tiny }: Stage, { ctx, cw, ch, step }: Moment, amount: number) => {
  const side = Math.round(GRAIN * Math.max(1, ch / 1080))
  const x = GRAIN * r(step, 1)
  const y = GRAIN * r(step, 2)
  const pen = blank(tiny, side, side)
  pen.scale(side / GRAIN, side / GRAIN)
  pen.translate(-x, -y)
  pen.fillStyle = pen.createPattern(grain[((step % 4) + 4) % 4], 'repeat')!
  pen.fillRect(x, y, GRAIN, GRAIN)

  const lay = (mode: GlobalCompositeOperation, a: number) => {
    plain(ctx).globalCompositeOperation = mode
    ctx.globalAlpha = a
    for (let top = 0; top < ch; top += side) {
      for (let left = 0; left < cw; left += side) ctx.drawImage(tiny, left, top)
    }
  }
  lay('overlay', 0.2 * amount)
  lay('source-over', 0.035 * amount)
}

const drawVignette = ({ ctx, cw, ch }: Moment, texture: number) => {
  const x = cw / 2
  const y = ch / 2
  const shade = ctx.createRadialGradient(x, y, 0.35 * Math.min(cw, ch), x, y, 0.62 * Math.hypot(cw, ch))
  shade.addColorStop(0, 'rgba(0, 0, 0, 0)')
  shade.addColorStop(1, `rgba(0, 0, 0, ${0.28 * texture})`)
  plain(ctx).fillStyle = shade
  ctx.fillRect(0, 0, cw, ch)
}

/** What the picture is made of: a glow, scanlines, grain and darker corners. A key wants flat colours. */
export const drawTextures = (stage: Stage, m: Moment): void => {
  if (m.opt.transparent) return
  const { texture, glow } = m.plan.style
  const strength = m.plan.fx.texture ?? 0.6
  const bloom = (glow || 0.6) * 0.5 * strength
  const scan = (texture.scan || 0) * strength
  const grain = (texture.grain || 0) * strength
  if (m.allowFilter && bloom > 0.05) drawBloom(stage, m, bloom)
  if (m.key) return
  if (scan > 0.03) drawScanlines(m, scan)
  if (grain > 0.02) drawGrain(stage, m, grain)
  drawVignette(m, strength)
}
