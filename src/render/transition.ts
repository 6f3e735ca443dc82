import type { FrameOptions, TransInfo } from '../contract'
import { clamp, ensure } from '../core'
import { entryOf } from '../registry'
import { paramsFor } from './draw-cut'
import { guarded } from './guard'
import { joinedTo, type Moment, schemeAt } from './moment'
import { copyTo, penOf, plain } from './pixels'
import type { Stage } from './surfaces'

/** The transition into the cut that shows, from the picture that the cut before it ended on. */
export const drawTransition = (stage: Stage, m: Moment): void => {
  const { ctx, cw, ch, plan, opt, cut, sc, t, tq, step, scale, allowFilter } = m
  // The cut before would stay around the new lyric where neither has a ground.
  if (!cut || opt.noTrans || opt.transparent) return
  const entry = entryOf('trans', cut.trans)
  const from = joinedTo(plan, cut)
  const p = (tq - cut.start) / (cut.transDur || 0.35)
  if (!entry || !from || p >= 1) return

  const { transA, transB, transC } = stage
  copyTo(transB, ctx.canvas)
  const still: FrameOptions = { ...opt, noTrans: true, noPost: true, noHud: true, glyphLog: undefined }
  stage.frame(penOf(ensure(transA, cw, ch)), plan, Math.max(from.start, from.end - 0.001), still)

  const info: TransInfo = {
    cw,
    ch,
    sc,
    scPrev: schemeAt(plan.style, from.scheme),
    st: plan.style,
    P: paramsFor(entry, cut.transP, plan.style),
    step,
    t,
    scale,
    allowFilter,
    seed: cut.seed | 0,
    tmp: (w, h) => ensure(transC, w, h),
  }
  guarded(ctx, () => entry.draw(plain(ctx), transA, transB, clamp(p), info), 'trans', cut.trans!)
}
