import type { Cut, Picture, Plan, TransInfo } from '../contract'
import { clamp, ensure } from '../core'
import { paramsFor } from '../params'
import { stepDur } from '../planner/project'
import { entryOf } from '../registry'
import { guarded } from './guard'
import { joinedTo, type Moment, schemeAt } from './moment'
import { copyTo, penOf, plain } from './pixels'
import type { Stage } from './surfaces'

/** What `transA` shows: one picture serves a whole transition. */
const shown = new WeakMap<Picture, { plan: Plan; key: string }>()

/** The picture that a cut ended on, with nothing over it. */
const lastOf = (stage: Stage, { plan, opt, cw, ch, scale }: Moment, cut: Cut): Picture => {
  const { transA } = stage
  const { fast, noGhost, bare } = opt
  const key = [cut.index, cw, ch, scale, fast, noGhost, bare, stepDur(plan.fx, plan.fps)].join()
  const known = shown.get(transA)
  if (known?.plan !== plan || known.key !== key) {
    const still = { scale, fast, noGhost, bare, noTrans: true, noPost: true, noHud: true }
    stage.frame(penOf(ensure(transA, cw, ch)), plan, Math.max(cut.start, cut.end - 0.001), still)
    shown.set(transA, { plan, key })
  }
  return transA
}

/** The transition into the cut that shows, from the picture that the cut before it ended on. */
export const drawTransition = (stage: Stage, m: Moment): void => {
  const { ctx, cw, ch, plan, opt, cut, sc, t, tq, step, scale, allowFilter } = m
  // The cut before would stay around the new lyric where neither has a ground.
  if (!cut || opt.noTrans || opt.transparent) return
  const entry = entryOf('trans', cut.trans)
  const from = joinedTo(plan, cut)
  const p = (tq - cut.start) / (cut.transDur || 0.35)
  if (!entry || !from || p >= 1) return

  const { transB, transC } = stage
  copyTo(transB, ctx.canvas)
  const before = lastOf(stage, m, from)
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
  guarded(ctx, () => entry.draw(plain(ctx), before, transB, clamp(p), info), 'trans', cut.trans!)
}
