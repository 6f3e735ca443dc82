/** From what the host sends to a song that can be drawn. Nothing here touches the page. */
import type { Cut, FxSettings, Plan, Project } from '../../src/contract'
import { plan as planProject } from '../../src/planner'
import {
  type BackdropContinuity,
  carryBackdropsAcrossGaps,
  createTessikBackdropContinuity,
} from '../frames/backdrop-continuity'
import { createTessikEffectWindow, type EffectWindow } from '../frames/effect-window'
import { applyOndelDirection, withBackdrops } from '../looks/look-direction'
import type { BuildInput, Preferences, RenderSettings } from '../protocol'
import { withScenePacks } from '../scene-packs/scene-packs'
import { hostLyric, oneLine, textOf } from './host-lyric'
import { bindSorvaneWordEffects } from './lyric-binding'
import { applySorvaneReadability, limitSorvaneLyricEntrances } from './readability'

/** A song that can be drawn. */
export interface Show {
  plan: Plan
  /** The plan as the renderer gets it at a time: with the effects that can still show then. */
  framePlan: EffectWindow
  /**
   * The cuts for reduced motion: `frozen`, and without their holds, which might leave a letter swapped or dark
   * for good.
   */
  restingCuts: Cut[]
  /** What stands behind the gaps between cuts. */
  backdrop: BackdropContinuity
}

type FrameRate = Pick<RenderSettings, 'fps' | 'steppedMotion'>

/** What the host has asked for so far, beside the song. */
interface Wishes {
  preferences: Preferences
  paletteVariant: number
  settings: FrameRate
}

/** Sets how often a project or a plan is drawn; a plan takes it up with the next frame. */
export const setFrameRate = (target: { fps: number; fx: Partial<FxSettings> }, settings: FrameRate): void => {
  target.fps = settings.fps
  target.fx.koma = settings.steppedMotion ? 12 : 0
  target.fx.onTwos = settings.steppedMotion
}

/** Writes the song and the host's wishes into a project. */
export const direct = (project: Project, input: BuildInput, wishes: Wishes): void => {
  const { preferences, paletteVariant, settings } = wishes
  project.title = oneLine(input.title).slice(0, 256)
  project.artist = oneLine(input.artist).slice(0, 256)
  project.lyrics = Array.from(input.lines, textOf).join('\n')
  project.seed = Number(input.seed) >>> 0
  applyOndelDirection(project, preferences, paletteVariant)
  setFrameRate(project, settings)
  project.extra = preferences.extraExpressions === true
  project.typeset = false
}

/** The planner with the looks' backdrops, and the scene packs' over them. */
const planWithScenery = withScenePacks(withBackdrops(planProject))

/** Plans a directed project with the host's lines at the host's times. */
export const planSong = (project: Project, input: BuildInput): Show => {
  const plan = planWithScenery(project, null, hostLyric(input))
  bindSorvaneWordEffects(plan, input.lines)
  applySorvaneReadability(plan)
  limitSorvaneLyricEntrances(plan)
  carryBackdropsAcrossGaps(plan)
  return {
    plan,
    framePlan: createTessikEffectWindow(plan),
    restingCuts: plan.cuts.map((cut) => ({ ...cut, hold: 'still', frozen: true })),
    backdrop: createTessikBackdropContinuity(plan),
  }
}
