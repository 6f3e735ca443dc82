import type { FxSettings, Plan, Project } from '../src/contract'
import { defaultProject, plan as planSong } from '../src/planner'
import { carryBackdropsAcrossGaps, createTessikBackdropContinuity } from './backdrop-continuity'
import { resize } from './canvas-size'
import { createTessikEffectWindow } from './effect-window'
import { clearScenery } from './frame-caches'
import { hostLyric, oneLine, textOf } from './host-lyric'
import { applyOndelDirection, withBackdrops } from './look-direction'
import { bindSorvaneWordEffects } from './lyric-binding'
import { fail, type PageState } from './page-state'
import { type BuildInput, type RenderSettings, send } from './protocol'
import { applySorvaneReadability, limitSorvaneLyricEntrances } from './readability'
import { setSorvaneScenePack, withScenePacks } from './scene-packs'

/** Turns the host's input into a song that is drawn. */
export const build = (page: PageState, input: BuildInput): void => {
  if (page.disposed) return
  page.driver.stop()
  page.driver.reset()
  page.show = null
  clearScenery()
  try {
    setSorvaneScenePack(input.scenePack)
    const plan = planFor(directedProject(page, input), input)
    page.show = {
      plan,
      framePlan: createTessikEffectWindow(plan),
      restingCuts: plan.cuts.map((cut) => ({ ...cut, hold: 'still' })),
      backdrop: createTessikBackdropContinuity(plan),
    }
    resize(page)
    page.driver.refresh()
    // Without a show the first frame has failed, and the host knows.
    if (page.show) send({ type: 'ondel:tessik:rendered' })
  } catch (error) {
    fail(page, error)
  }
}

/** The kept project, or a new one for another style, as the host wants it now. */
const directedProject = (page: PageState, input: BuildInput): Project => {
  const kept = page.visualProject
  const project = kept && kept.style === input.style ? kept : defaultProject()
  page.visualProject = project
  page.preferences = { ...page.preferences, ...input.preferences }
  if (page.currentInput?.style !== input.style) page.paletteVariant = 0
  page.currentInput = input

  project.title = oneLine(input.title).slice(0, 256)
  project.artist = oneLine(input.artist).slice(0, 256)
  project.lyrics = Array.from(input.lines, textOf).join('\n')
  project.seed = Number(input.seed) >>> 0
  applyOndelDirection(project, page.preferences, page.paletteVariant)
  setPace(project, page.settings)
  project.extra = page.preferences.extraExpressions === true
  project.typeset = false
  return project
}

/** Sets how often a project or a plan is drawn; a plan takes it up with the next frame. */
export const setPace = (target: { fps: number; fx: Partial<FxSettings> }, settings: RenderSettings): void => {
  target.fps = settings.fps
  target.fx.koma = settings.steppedMotion ? 12 : 0
  target.fx.onTwos = settings.steppedMotion
}

/** The planner with the looks' backdrops, and the scene packs' over them. */
const plan = withScenePacks(withBackdrops(planSong))

const planFor = (project: Project, input: BuildInput): Plan => {
  const made = plan(project, null, hostLyric(input))
  bindSorvaneWordEffects(made, input.lines)
  applySorvaneReadability(made)
  limitSorvaneLyricEntrances(made)
  carryBackdropsAcrossGaps(made)
  return made
}
