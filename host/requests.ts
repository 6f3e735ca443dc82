import { omakase } from '../src/choices'
import { randomPalette } from '../src/core'
import { STYLE_ORDER, STYLES } from '../src/styles'
import { dispose } from './dispose'
import { resize } from './frames/canvas-size'
import { draw } from './frames/draw-frame'
import { limitCaches } from './frames/frame-caches'
import type { PageState } from './page-state'
import {
  type BuildInput,
  type ClockPacket,
  type HostMessage,
  type RenderSettings,
  type StyleEntry,
  send,
} from './protocol'
import { build } from './songs/build'
import { setFrameRate } from './songs/plan-song'

type Effects = {
  [T in HostMessage['type']]: (page: PageState, message: Extract<HostMessage, { type: T }>) => void
}

/** What each message of the host sets off. */
const effects: Effects = {
  'ondel:tessik:hello': () => announce(),
  'ondel:tessik:project': (page, { project }) => requestBuild(page, project),
  'ondel:tessik:render-settings': (page, { settings }) => configureDrawing(page, settings),
  'ondel:tessik:clock': (page, { clock }) => setClock(page, clock),
  'ondel:tessik:tier': (page, { tier }) => {
    page.driver.hint(tier)
    fitAgain(page)
  },
  'ondel:tessik:randomize': (page) => randomize(page),
  'ondel:tessik:palette': (page) => changePalette(page),
  'ondel:tessik:dispose': (page) => dispose(page),
  'ondel:tessik:menu-shortcut-binding': () => {}, // for the keyboard
}

export const receive = (page: PageState, message: HostMessage): void => {
  if (!page.disposed) effects[message.type](page, message as never)
}

/** Says that the page is ready, and in which styles it draws. */
export const announce = (): void =>
  send({ type: 'ondel:tessik:ready', styles: STYLE_ORDER.slice(0, 32).map(styleEntry) })

const styleEntry = (id: string): StyleEntry => {
  const { name, desc, schemes } = STYLES[id]
  const { bg, fg, accent, ghostB } = schemes[0]
  return { id, label: name, description: desc, palette: { bg, fg, accent, ghostB } }
}

/** Builds an input soon. Inputs may come faster than songs can be planned: only the newest is built. */
export const requestBuild = (page: PageState, input: BuildInput | null): void => {
  if (page.disposed || !input) return
  page.pendingInput = input
  page.buildTask ??= setTimeout(() => flushBuild(page))
}

/** Builds the waiting input now. */
const flushBuild = (page: PageState): void => {
  clearTimeout(page.buildTask)
  const input = page.pendingInput
  page.buildTask = undefined
  page.pendingInput = null
  if (input) build(page, input)
}

/** Takes the host's clock. While it runs on as expected, the frames go on undisturbed. */
const setClock = (page: PageState, clock: ClockPacket): void => {
  const { clock: last, anchor, driver } = page
  const jump = anchor.time(last) - (clock.positionMs + clock.offsetMs) / 1000
  const changed =
    !last ||
    !clock.playing ||
    clock.playing !== last.playing ||
    clock.frameIntervalMs !== last.frameIntervalMs ||
    clock.motion !== last.motion ||
    Math.abs(jump) > 0.32
  // The same moment is another picture now.
  if (clock.motion !== last?.motion) page.staticTime = Number.NEGATIVE_INFINITY
  page.clock = anchor.receive(clock)
  driver.refresh(changed)
}

const configureDrawing = (page: PageState, settings: RenderSettings): void => {
  const otherQuality = settings.quality !== page.settings.quality
  page.settings = settings
  limitCaches(settings.pressureReduced)
  if (page.show) setFrameRate(page.show.plan, settings)
  if (page.visualProject) setFrameRate(page.visualProject, settings)
  page.driver.reset(otherQuality)
  repaint(page)
}

/** A new composition of the kept project. Nothing is rebuilt: the host hands the composition back. */
const randomize = (page: PageState): void => {
  if (!page.visualProject) return
  flushBuild(page)
  const project = page.visualProject
  if (page.preferences.originalStyle) Object.assign(project, omakase(project))
  else project.seed = Math.floor(Math.random() * 1e9)
  send({ type: 'ondel:tessik:composition', style: project.style, seed: project.seed })
}

/** Other colours for the same song: the look's next ones, or random ones for a style of the engine's own. */
const changePalette = (page: PageState): void => {
  if (!page.currentInput) return
  flushBuild(page)
  const project = page.visualProject
  if (page.preferences.originalStyle && project) {
    const { colors } = project
    const ground = (colors.enabled && colors.bg) || STYLES[project.style].schemes[0].bg
    Object.assign(colors, randomPalette(ground), { accentOn: true })
  } else {
    page.paletteVariant = (page.paletteVariant + 1) % 3
  }
  requestBuild(page, page.currentInput)
}

/** Fits the canvas to what has changed, and paints. */
export const repaint = (page: PageState): void => {
  resize(page)
  page.driver.refresh()
}

/** Fits the canvas to the quality, without disturbing the frames. */
export const fitAgain = (page: PageState): void => {
  if (resize(page)) draw(page)
}
