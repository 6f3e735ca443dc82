/*
 * Composes a frame of a plan at a given time from the steps of the other render modules. A moment
 * is worked out once and handed to every step, so all of them agree on cut, colours and clock. The
 * picture is drawn inside one saved state and the finishing inside a second, so neither leaves its
 * settings on the surface.
 */
import type { Ctx, Cut, FrameOptions, Plan } from '../contract'
import { saved } from '../core'
import { setLang } from '../fonts'
import { setTypeset } from '../text'
import { drawBackground, drawGround } from './ground'
import { drawHUD } from './hud'
import { keyFinish } from './keying'
import { mainEnv, momentOf, schemeAt } from './moment'
import { drawMorph, morphAt, morphLogs } from './morph'
import { drawPasses } from './passes'
import { plain } from './pixels'
import { drawEffects } from './screen-effects'
import type { Stage } from './surfaces'
import { drawTextures } from './texture-passes'
import { drawTransition } from './transition'

export const drawFrame = (stage: Stage, ctx: Ctx, plan: Plan, t: number, opt: FrameOptions): void => {
  const m = momentOf(stage, ctx, plan, t, opt)
  setLang(plan.lang || 'ja')
  setTypeset(plan.typeset)

  saved(ctx, () => {
    drawGround(m)
    drawBackground(m)
    const morph = morphAt(m)
    drawPasses(stage, m, Boolean(morph))
    // Finding the glyphs may render two more frames; those set noTrans, for which morphAt gives
    // null, so a morph never asks for another.
    if (morph && m.layer !== 'back') drawMorph(ctx, morphLogs(stage, m, morph), morph.e, m.allowFilter)
    drawTransition(stage, m)
    if (plan.hud && !opt.noHud && m.layer !== 'back') drawHUD(mainEnv(m, 0), plan)
  })
  if (opt.noPost) return
  saved(ctx, () => {
    plain(ctx)
    drawEffects(stage, m)
    drawTextures(stage, m)
    // Last, so that the marks of effects and textures turn grey as well.
    if (m.key) keyFinish(stage, ctx, m.key, opt.transparent)
  })
}

export const drawScenery = (
  stage: Stage,
  ctx: Ctx,
  plan: Plan,
  cut: Cut,
  t: number,
  opt: FrameOptions,
): void => {
  // The given cut replaces whatever shows at t, which may be none, and the colours have to follow
  // it.
  const m = { ...momentOf(stage, ctx, plan, t, opt), cut, sc: schemeAt(plan.style, cut.scheme) }
  setLang(plan.lang || 'ja')
  saved(ctx, () => {
    drawGround(m)
    drawBackground(m, { pIn: 1, pOut: 0 })
  })
  if (opt.noPost) return
  // Without these, paper, grain and dark corners would blink off in every breath between two lines.
  saved(ctx, () => {
    plain(ctx)
    drawTextures(stage, m)
  })
}
