import type { Ctx, DrawEnv, Picture, Plan } from '../contract'
import { lum, mk, pictureCache } from '../core'
import { paramsFor } from '../params'
import { entryOf } from '../registry'
import { guarded } from './guard'
import { type Moment, mainEnv } from './moment'
import { negativeOf, paperTexture } from './paper-and-grain'
import { penOf, plain } from './pixels'

/** A breath of light from above the middle, so that no ground is quite flat. */
const drawLift = (ctx: Ctx, { W, H }: Plan, bg: string) => {
  const light = ctx.createRadialGradient(W / 2, 0.45 * H, 0, W / 2, H / 2, 0.6 * Math.hypot(W, H))
  light.addColorStop(0, `rgba(255, 255, 255, ${lum(bg) < 0.5 ? 0.045 : 0.1})`)
  light.addColorStop(1, 'rgba(0, 0, 0, 0)')
  ctx.fillStyle = light
  ctx.fillRect(0, 0, W, H)
}

const layPaperTexture = (ctx: Ctx, { W, H }: Plan, bg: string, amount: number) => {
  const paper = paperTexture(W, H)
  const dark = lum(bg) < 0.4
  ctx.globalCompositeOperation = dark ? 'screen' : 'multiply'
  ctx.globalAlpha = Math.min(1, amount * (dark ? 0.06 : 0.85))
  ctx.drawImage(dark ? negativeOf(paper) : paper, 0, 0, W, H)
}

/** One serves many frames; a transition from scheme to scheme takes two. */
const grounds = pictureCache(2)

const groundOf = ({ cw, ch, scale, plan, sc }: Moment): Picture => {
  const { W, H, style, fx } = plan
  const { bg } = sc
  const paper = (sc.paper ? 1 : style.texture.paper || 0) * (fx.texture ?? 0.6)
  return grounds.getOrMake([cw, ch, scale, W, H, bg, paper].join(), () => {
    const ground = mk(cw, ch)
    const ctx = penOf(ground)
    ctx.scale(scale, scale)
    ctx.fillStyle = bg
    ctx.fillRect(0, 0, W, H)
    drawLift(ctx, plan, bg)
    if (paper > 0.02) layPaperTexture(ctx, plan, bg, paper)
    return ground
  })
}

/** Lays the ground over whatever was there, and leaves the surface in design pixels. */
export const drawGround = (m: Moment): void => {
  const { ctx, cw, ch, scale, plan, opt, key } = m
  plain(ctx).clearRect(0, 0, cw, ch)
  if (!opt.transparent && !key) ctx.drawImage(groundOf(m), 0, 0)
  ctx.scale(scale, scale)
  if (!opt.transparent && key) {
    ctx.fillStyle = '#000000'
    ctx.fillRect(0, 0, plan.W, plan.H)
  }
}

/** Draws the graphic behind the whole line, over the whole frame. */
export const drawBackground = (m: Moment, progress?: Pick<DrawEnv, 'pIn' | 'pOut'>): void => {
  const { ctx, plan, opt, cut, key, layer, tq } = m
  if (!cut || key || opt.bare || cut.bg === 'none' || (opt.transparent && layer !== 'back')) return
  const entry = entryOf('bg', cut.bg)
  if (!entry) return
  const env = Object.assign(mainEnv(m, tq - cut.start, { bgOnly: true }), progress)
  guarded(ctx, () => entry.draw(env, paramsFor(entry, cut.bgP, plan.style)), 'bg', cut.bg)
}
