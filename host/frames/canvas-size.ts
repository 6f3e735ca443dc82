import type { PageState } from '../page-state'
import type { RenderSettings } from '../protocol'

const WIDE = 16 / 9

/** The largest frame height in device pixels, by quality tier. */
const tierCap = [1080, 1080, 480, 360, 270]

const qualityCap = ({ quality, pressureReduced }: RenderSettings): number =>
  quality === 'lite' ? 540 : pressureReduced ? 720 : 1080

interface Size {
  width: number
  height: number
}

/** The largest box of an aspect within the window, and its resolution in device pixels. */
export const canvasSize = (window: Size, aspect: number, pixelRatio: number, cap: number) => {
  const height = Math.max(1, Math.min(window.height, window.width / aspect))
  const box: Size = { width: height * aspect, height }
  const scale = Math.min(pixelRatio || 1, (cap * WIDE) / box.width, cap / box.height)
  const pixels = (side: number) => Math.max(1, Math.round(side * scale))
  return { box, resolution: { width: pixels(box.width), height: pixels(box.height) } }
}

/**
 * Fits the canvas into the window, as finely as the quality allows. True when the picture was lost with the
 * old size: it has to be painted again before the task ends, or the page shows a hole.
 */
export const resize = (page: PageState): boolean => {
  if (page.disposed) return false
  const { canvas, show } = page
  const window: Size = { width: Math.max(1, innerWidth), height: Math.max(1, innerHeight) }
  const free = page.preferences.fit === 'cinema' ? WIDE : window.width / window.height
  const aspect = show ? show.plan.W / show.plan.H : free
  const cap = Math.min(qualityCap(page.settings), tierCap[page.driver.tier()])
  const { box, resolution } = canvasSize(window, aspect, devicePixelRatio, cap)

  canvas.style.width = `${box.width}px`
  canvas.style.height = `${box.height}px`
  page.staticTime = Number.NEGATIVE_INFINITY
  if (canvas.width === resolution.width && canvas.height === resolution.height) return false
  Object.assign(canvas, resolution)
  return true
}
