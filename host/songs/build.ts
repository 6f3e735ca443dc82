import type { Project } from '../../src/contract'
import { defaultProject } from '../../src/planner'
import { resize } from '../frames/canvas-size'
import { clearScenery } from '../frames/frame-caches'
import { fail, type PageState } from '../page-state'
import { type BuildInput, send } from '../protocol'
import { setSorvaneScenePack } from '../scene-packs/scene-packs'
import { direct, planSong } from './plan-song'

/** Turns the host's input into a song that is drawn. */
export const build = (page: PageState, input: BuildInput): void => {
  if (page.disposed) return
  page.driver.stop()
  page.driver.reset()
  page.show = null
  clearScenery()
  try {
    setSorvaneScenePack(input.scenePack)
    page.show = planSong(directedProject(page, input), input)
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
  direct(project, input, page)
  return project
}
