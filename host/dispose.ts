/*
 * Tears the page down once, stopping the driver and both timers before caches, renderer and canvas
 * go.
 */
import { shrink } from '../src/core'
import { clearCaches } from './frames/frame-caches'
import type { PageState } from './page-state'

/** Shuts the page down for good and gives its memory back. */
export const dispose = (page: PageState): void => {
  if (page.disposed) return
  // Set first, as build and resize give up once they see it.
  page.disposed = true
  page.driver.stop()
  clearTimeout(page.buildTask)
  clearTimeout(page.resizeTask)
  page.viewport.disconnect()
  clearCaches()
  page.renderer.dispose()
  shrink(page.canvas)
  Object.assign(page, {
    show: null,
    visualProject: null,
    clock: null,
    currentInput: null,
    pendingInput: null,
  })
}
