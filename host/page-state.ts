import type { Ctx, Project } from '../src/contract'
import type { Renderer } from '../src/render'
import type { ClockAnchor } from './frames/clock-anchor'
import type { FrameDriver } from './frames/frame-driver'
import { type BuildInput, type ClockPacket, type Preferences, type RenderSettings, send } from './protocol'
import type { Show } from './songs/plan-song'

/** All that the embedded page holds: one record, made at start-up and handed to whoever acts on it. */
export interface PageState {
  readonly canvas: HTMLCanvasElement
  readonly ctx: Ctx
  readonly renderer: Renderer
  readonly anchor: ClockAnchor
  readonly driver: FrameDriver
  /** Watches the page's box. */
  readonly viewport: ResizeObserver
  disposed: boolean

  // What the host asked for.
  settings: RenderSettings
  preferences: Preferences
  clock: ClockPacket | null
  /** The newest input that waits for its build, and the last one that a build took. */
  pendingInput: BuildInput | null
  currentInput: BuildInput | null
  buildTask?: ReturnType<typeof setTimeout>
  resizeTask?: ReturnType<typeof setTimeout>

  // What became of it.
  /** Kept from build to build, with what the host randomised in it. */
  visualProject: Project | null
  /** Which pair of the look's colours is used: 0, 1 or 2. */
  paletteVariant: number
  /** None before the first build, and after a failure. */
  show: Show | null

  // The picture as it stands.
  /** What the last frame was drawn for; -Infinity when it has to be drawn again in any case. */
  staticTime: number
  drawing: boolean
  /** The colour around the canvas; empty when the page shows its own. */
  colour: string
}

/** Gives up the song that was shown: nothing is drawn until a later build succeeds. */
export const fail = (page: PageState, error: unknown): void => {
  console.warn('TESSIK:', error)
  page.driver.stop()
  page.show = null
  send({ type: 'ondel:tessik:error' })
}
