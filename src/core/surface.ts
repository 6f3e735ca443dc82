/** A new offscreen surface; sides are cut to whole pixels, at least 1. */
export const mk = (w: number, h: number): HTMLCanvasElement => {
  const cv = document.createElement('canvas')
  cv.width = Math.max(1, Math.trunc(w) || 1)
  cv.height = Math.max(1, Math.trunc(h) || 1)
  return cv
}

/** The same surface at w x h. A change of size clears it, so a surface that fits is left alone. */
export const ensure = (cv: HTMLCanvasElement, w: number, h: number): HTMLCanvasElement => {
  if (cv.width !== w) cv.width = w
  if (cv.height !== h) cv.height = h
  return cv
}

/** Gives a surface's memory back at once. */
export const shrink = (cv: HTMLCanvasElement): void => void ensure(cv, 1, 1)

/**
 * Runs `draw` and puts the surface's state back, also when it throws. Whatever turns, clips or filters the
 * surface goes through here: a clip that outlives its recipe would crop every later frame.
 */
export const saved = <R>(ctx: CanvasRenderingContext2D, draw: () => R): R => {
  ctx.save()
  try {
    return draw()
  } finally {
    ctx.restore()
  }
}
