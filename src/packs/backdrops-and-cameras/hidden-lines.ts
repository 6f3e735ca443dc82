import { lerp } from '../../core'

/**
 * Adds a line to a path as far as it can be seen over those before it: one calls this for the nearest line
 * first. `horizon` holds how high they reach, point by point from x0 on, and is raised by the new one.
 * `heightAt` gives the line's y from its beginning (0) to its end (1).
 */
export const traceBehind = (
  path: Path2D,
  horizon: Float32Array,
  x0: number,
  width: number,
  heightAt: (u: number) => number,
): void => {
  const last = horizon.length - 1
  let lastY = 0
  let lastAbove = 0
  for (let j = 0; j <= last; j++) {
    const y = heightAt(j / last)
    const above = horizon[j] - y
    if (j && above > 0 !== lastAbove > 0) {
      const part = lastAbove / (lastAbove - above)
      path[above > 0 ? 'moveTo' : 'lineTo'](x0 + ((j - 1 + part) / last) * width, lerp(lastY, y, part))
    }
    if (above > 0) {
      path[j ? 'lineTo' : 'moveTo'](x0 + (j / last) * width, y)
      horizon[j] = y
    }
    lastY = y
    lastAbove = above
  }
}
