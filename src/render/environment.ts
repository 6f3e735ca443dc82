import type { BBox, Ctx, Cut, DrawEnv, Plan, Scheme, TextItem } from '../contract'
import { clamp } from '../core'
import { drawItem } from '../text'
import { Shortcuts } from './shortcuts'

/** An environment's data: all but its methods. */
type Fields = {
  [K in keyof DrawEnv as DrawEnv[K] extends (...args: never) => unknown ? never : K]: DrawEnv[K]
}

/** What `makeEnv` is told; the rest it takes from the plan and the cut. */
export type EnvOptions = Omit<
  Fields,
  'ctx' | 'W' | 'H' | 'sc' | 'st' | 'fx' | 'fps' | 'cut' | 'plan' | 'pIn' | 'pOut' | 'pace'
>

class Environment extends Shortcuts implements DrawEnv {
  ctx: Fields['ctx']
  W: Fields['W']
  H: Fields['H']
  sc: Fields['sc']
  st: Fields['st']
  fx: Fields['fx']
  fps: Fields['fps']
  cut: Fields['cut']
  plan: Fields['plan']
  pass: Fields['pass']
  passColor: Fields['passColor']
  t: Fields['t']
  lt: Fields['lt']
  ltb: Fields['ltb']
  step: Fields['step']
  scale: Fields['scale']
  allowFilter: Fields['allowFilter']
  energy: Fields['energy']
  beat: Fields['beat']
  pIn: Fields['pIn']
  pOut: Fields['pOut']
  pace: Fields['pace']
  layer: Fields['layer']
  zone: Fields['zone']
  hideText: Fields['hideText']
  glyphLog: Fields['glyphLog']
  bgOnly: Fields['bgOnly']

  /** Field by field: an environment is derived for every item, and a spread takes fifty times as long. */
  constructor(from: Fields) {
    super()
    this.ctx = from.ctx
    this.W = from.W
    this.H = from.H
    this.sc = from.sc
    this.st = from.st
    this.fx = from.fx
    this.fps = from.fps
    this.cut = from.cut
    this.plan = from.plan
    this.pass = from.pass
    this.passColor = from.passColor
    this.t = from.t
    this.lt = from.lt
    this.ltb = from.ltb
    this.step = from.step
    this.scale = from.scale
    this.allowFilter = from.allowFilter
    this.energy = from.energy
    this.beat = from.beat
    this.pIn = from.pIn
    this.pOut = from.pOut
    this.pace = from.pace
    this.layer = from.layer
    this.zone = from.zone
    this.hideText = from.hideText
    this.glyphLog = from.glyphLog
    this.bgOnly = from.bgOnly
  }

  derive(changes: Partial<DrawEnv>): DrawEnv {
    return Object.assign(new Environment(this), changes)
  }

  draw(it: TextItem): BBox | null {
    return drawItem(this, it)
  }
}

/** The environment of one cut in one pass. `cut` is null only for the HUD, between two cuts. */
export const makeEnv = (ctx: Ctx, plan: Plan, cut: Cut | null, sc: Scheme, options: EnvOptions): DrawEnv => {
  const env = new Environment(options as Fields) // the fields it lacks follow here
  env.ctx = ctx
  env.W = options.zone?.w ?? plan.W
  env.H = options.zone?.h ?? plan.H
  env.sc = sc
  env.st = plan.style
  env.fx = plan.fx
  env.fps = plan.fps
  env.cut = cut as Cut
  env.plan = plan
  env.pIn = cut ? clamp(env.lt / Math.max(0.01, cut.inDur)) : 1
  env.pOut = cut && cut.outDur > 0 ? clamp((env.lt - (cut.dur - cut.outDur)) / cut.outDur) : 0
  env.pace = 1
  return env
}
