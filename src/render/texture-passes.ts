import type { Ctx, Picture } from '../contract'
import { mk, pictureCache, r } from '../core'
import type { Moment } from './moment'
import { GRAIN } from './paper-and-grain'
import { blank, penOf, plain } from './pixels'
import type { Stage } from './surfaces'

// What these passes take, they take from every frame. Laying a picture over the frame is quick while alpha is
// 1 and nothing is stretched smoothly: so they are faded before.

/** Bright parts glow: a small, soft copy of the frame is screened over it. */
const drawBloom = ({ small, tiny, small2 }: Stage, { ctx, cw, ch, key }: Moment, glow: number) => {
  blank(small, Math.ceil(cw / 4), Math.ceil(ch / 4)).drawImage(ctx.canvas, 0, 0, cw / 4, ch / 4)
  const soft = blank(tiny, Math.ceil(cw / 8), Math.ceil(ch / 8))
  soft.filter = `blur(${Math.max(0.87, cw / 1360).toFixed(2)}px)`
  soft.drawImage(small, 0, 0, small.width / 2, small.height / 2)

  const [w, h] = [Math.ceil(cw / 3), Math.ceil(ch / 3)]
  const faint = blank(small2, w, h)
  faint.fillStyle = key ? '#000000' : '#030303' // as much as these passes lose to rounding
  faint.fillRect(0, 0, w, h)
  faint.globalAlpha = 0.55 * glow
  faint.drawImage(tiny, 0, 0, (tiny.width * 8) / 3, (tiny.height * 8) / 3)
  plain(ctx).globalCompositeOperation = 'screen'
  ctx.imageSmoothingEnabled = false // of so soft a picture, the pixels do not show
  ctx.drawImage(small2, 0, 0, 3 * w, 3 * h)
}

/**
 * Film grain moves with every step. Laid tile by tile, as a repeating pattern takes several times as long.
 */
const drawGrain = ({ grain, tiny }: Stage, { ctx, cw, ch, step }: Moment, amount: number) => {
  const side = Math.round(GRAIN * Math.max(1, ch / 1080))
  const x = GRAIN * r(step, 1)
  const y = GRAIN * r(step, 2)
  const lay = (mode: GlobalCompositeOperation, a: number, ground?: string) => {
    const pen = blank(tiny, side, side)
    if (ground) {
      pen.fillStyle = ground
      pen.fillRect(0, 0, side, side)
    }
    pen.globalAlpha = a
    pen.scale(side / GRAIN, side / GRAIN)
    pen.translate(-x, -y)
    pen.fillStyle = pen.createPattern(grain[((step % 4) + 4) % 4], 'repeat')!
    pen.fillRect(x, y, GRAIN, GRAIN)
    plain(ctx).globalCompositeOperation = mode
    for (let top = 0; top < ch; top += side) {
      for (let left = 0; left < cw; left += side) ctx.drawImage(tiny, left, top)
    }
  }
  lay('overlay', 0.2 * amount, '#808080') // this grey changes nothing
  lay('source-over', 0.035 * amount)
}

/** Every fourth row is darker; in tall frames, rows are several pixels high. */
const scanlines = (ctx: Ctx, cw: number, ch: number, scan: number) => {
  const row = Math.max(1, Math.round(ch / 540))
  ctx.fillStyle = `rgba(0, 0, 0, ${0.28 * scan})`
  for (let y = 3 * row; y < ch; y += 4 * row) ctx.fillRect(0, y, cw, row)
}

const vignette = (ctx: Ctx, cw: number, ch: number, texture: number) => {
  const x = cw / 2
  const y = ch / 2
  const shade = ctx.createRadialGradient(x, y, 0.35 * Math.min(cw, ch), x, y, 0.62 * Math.hypot(cw, ch))
  shade.addColorStop(0, 'rgba(0, 0, 0, 0)')
  shade.addColorStop(1, `rgba(0, 0, 0, ${0.28 * texture})`)
  ctx.fillStyle = shade
  ctx.fillRect(0, 0, cw, ch)
}

const shades = pictureCache(1)

/** What darkens every frame alike. */
const shadeOf = (cw: number, ch: number, scan: number, texture: number): Picture =>
  shades.getOrMake([cw, ch, scan, texture].join(), () => {
    const shade = mk(cw, ch)
    if (scan > 0.03) scanlines(penOf(shade), cw, ch, scan)
    vignette(penOf(shade), cw, ch, texture)
    return shade
  })

/** What the picture is made of: a glow, scanlines, grain and darker corners. A key wants flat colours. */
export const drawTextures = (stage: Stage, m: Moment): void => {
  if (m.opt.transparent) return
  const { texture, glow } = m.plan.style
  const strength = m.plan.fx.texture ?? 0.6
  const bloom = (glow || 0.6) * 0.5 * strength
  const grain = (texture.grain || 0) * strength
  if (m.allowFilter && bloom > 0.05) drawBloom(stage, m, bloom)
  if (m.key) return
  if (grain > 0.02) drawGrain(stage, m, grain)
  plain(m.ctx).drawImage(shadeOf(m.cw, m.ch, (texture.scan || 0) * strength, strength), 0, 0)
}
