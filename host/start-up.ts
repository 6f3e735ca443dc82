import { glyphs } from '../src/glyphs'
import { registerPack } from '../src/packs/pack'
import { Renderer } from '../src/render'
import { dispose } from './dispose'
import { resize } from './frames/canvas-size'
import { createTessikClockAnchor } from './frames/clock-anchor'
import { draw } from './frames/draw-frame'
import { limitCaches } from './frames/frame-caches'
import { createTessikFrameDriver } from './frames/frame-driver'
import { tessikFrameWakeDelay } from './frames/wake-delay'
import { house } from './house'
import type { PageState } from './page-state'
import { onHostMessage, send } from './protocol'
import { announce, fitAgain, receive, repaint, requestBuild } from './requests'

/** Sets the page up around its canvas, and tells the host that it is ready. */
export const startUp = (canvas: HTMLCanvasElement): void => {
  registerPack(house) // after the engine's own entries: the marks that these carry are not for it
  glyphs.maxRes = 128
  limitCaches(false)

  const anchor = createTessikClockAnchor()
  const driver = createTessikFrameDriver({
    getClock: () => (page.show ? page.clock : null),
    draw: () => draw(page),
    report: (stats) => send({ type: 'ondel:tessik:stats', stats }),
    getIdleDelay: () => tessikFrameWakeDelay(page.show?.plan ?? null, page.clock, anchor.time(page.clock)),
    onTier: () => fitAgain(page),
    governed: () => page.settings.quality !== 'full',
  })
  const page: PageState = {
    canvas,
    ctx: canvas.getContext('2d')!,
    renderer: new Renderer(),
    anchor,
    driver,
    viewport: new ResizeObserver(() => repaint(page)),
    disposed: false,
    settings: { fps: 60, quality: 'auto', steppedMotion: false, pressureReduced: false, transparent: false },
    preferences: {},
    clock: null,
    pendingInput: null,
    currentInput: null,
    visualProject: null,
    paletteVariant: 0,
    show: null,
    staticTime: Number.NEGATIVE_INFINITY,
    drawing: false,
    colour: '',
  }

  onHostMessage((message) => receive(page, message))
  addEventListener('resize', () => followWindow(page))
  page.viewport.observe(document.documentElement)
  document.addEventListener('visibilitychange', () => repaint(page))
  addEventListener('pagehide', () => dispose(page))
  resize(page)
  announce()
}

/** The song is planned anew for a window of another shape, once it has kept it for a moment. */
const followWindow = (page: PageState): void => {
  repaint(page)
  clearTimeout(page.resizeTask)
  if (!page.currentInput || page.preferences.fit === 'cinema') return
  page.resizeTask = setTimeout(() => requestBuild(page, page.pendingInput ?? page.currentInput), 120)
}
