import type { BeatInfo, Ctx, Cut, DrawEnv, FrameOptions, Plan, Scheme, StylePack } from '../contract'
import { clamp } from '../core'
import { komaOf, stepDur } from '../planner/project'
import { KEY_BG } from '../styles'
import { type EnvOptions, makeEnv } from './environment'
import { beatAt, cutAt } from './find-cut'
import type { Stage } from './surfaces'

/** One moment of a plan on one surface: what each step of its frame goes by. */
export interface Moment {
  ctx: Ctx
  plan: Plan
  opt: FrameOptions
  /** Device size of the surface, and device pixels per design pixel. */
  cw: number
  ch: number
  scale: number
  /** Song time: as asked, and as the drawings step. Lyrics go by `tq`, what flashes and shakes by `t`. */
  t: number
  tq: number
  /** Seconds between two values of the animation step, and that step now. */
  clock: number
  step: number
  /** The cut that shows, and its colours; the style's first scheme between cuts. */
  cut: Cut | null
  sc: Scheme
  key: Plan['keyBg']
  /** Only of transparent output. */
  layer: DrawEnv['layer']
  allowFilter: boolean
  energy: number | null
  beat: BeatInfo | null
}

/** How many whole steps a time has seen; one that begins now counts, whatever the rounding. */
export const stepAt = (t: number, step: number): number => Math.floor(t / step + 1e-6)

/** The colours a cut asks for by number. */
export const schemeAt = ({ schemes }: StylePack, index = 0): Scheme =>
  schemes[index % schemes.length] ?? schemes[0]

const energyAt = ({ energy, energyRate }: Plan, t: number) =>
  energy?.length ? energy[clamp(Math.floor(t * energyRate), 0, energy.length - 1)] : null

export const momentOf = (stage: Stage, ctx: Ctx, plan: Plan, t: number, opt: FrameOptions): Moment => {
  const { fx, fps, style, beats } = plan
  const drawing = stepDur(fx, fps)
  const clock = komaOf(fx) > 0 ? drawing : 1 / 24
  const tq = stepAt(t, drawing) * drawing
  const cut = cutAt(plan, tq)
  return {
    ctx,
    plan,
    opt,
    cw: ctx.canvas.width,
    ch: ctx.canvas.height,
    scale: opt.scale || 1,
    t,
    tq,
    clock,
    step: stepAt(tq, clock),
    cut,
    sc: schemeAt(style, cut?.scheme),
    key: plan.keyBg && Object.hasOwn(KEY_BG, plan.keyBg) ? plan.keyBg : null,
    layer: opt.transparent ? opt.layer : null,
    allowFilter: stage.filterOK && !opt.fast,
    energy: energyAt(plan, t),
    beat: beatAt(beats, tq),
  }
}

/** The environment of the main pass over the whole frame. */
export const mainEnv = (m: Moment, lt: number, more?: Partial<EnvOptions>): DrawEnv => {
  const { tq: t, step, scale, allowFilter, energy, beat } = m
  const options: EnvOptions = {
    pass: 'main',
    t,
    lt,
    ltb: lt,
    step,
    scale,
    allowFilter,
    energy,
    beat,
    ...more,
  }
  return makeEnv(m.ctx, m.plan, m.cut, m.sc, options)
}

/** The cut before, when this one follows it at once. */
export const joinedTo = (plan: Plan, cut: Cut): Cut | null => {
  const before = plan.cuts[cut.index - 1]
  return before && Math.abs(before.end - cut.start) < 0.06 ? before : null
}
