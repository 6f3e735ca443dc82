/** Light and disturbance on the resting text. `k` is the strength: 1 at the usual motion. */
import { mix, noise1, r, rs } from '../../core'
import { addPost, cutN, dBox, motionK, wrap } from '../../kit'
import { hold } from '../../recipe'
import { itemBands } from '../../text'

/** The glyphs twinkle, and now and then one flashes in the accent. */
export const shimmer = hold({
  name: 'きらめき',
  tags: ['emotional', 'calm'],
  w: 0.5,
  apply({ ltb: t, step, sc }, it, k) {
    const { seed } = it
    const flash = mix(it.color, sc.accent, 0.85)
    it.charFns.push((i) => {
      const dim = 0.5 + 0.5 * noise1(3.2 * t + 1.7 * i, seed)
      const a = 1 - 0.42 * Math.min(1, k) * dim * dim
      return r(seed, step, i, 401) < 0.03 * k ? { a, color: flash, s: 1.05 } : { a }
    })
  },
})

/** A band of accent runs along the glyphs again and again, and lifts them as it passes. */
export const colorRun = hold({
  name: '色が走る',
  tags: ['pop', 'graphic'],
  w: 0.5,
  apply(env, it, moved) {
    const k = moved / Math.max(1, motionK(env)) // colour runs no stronger for more motion
    const { mi = 0 } = it
    const at = wrap(7 * env.ltb, cutN(env) + 5) - 2.5
    it.charFns.push((i, _g, n) => {
      const near = Math.exp(-(((n > 1 ? i : mi) - at) ** 2) / 1.6)
      if (near < 0.02) return null
      return { tint: [env.sc.accent, 0.9 * near * k], dy: -0.035 * near * it.size * k }
    })
  },
})

/** Now and then a band slides down the line behind a bright edge, and shifts what it crosses. */
export const scanBand = hold({
  name: '走査帯',
  tags: ['glitch', 'graphic'],
  w: 0.4,
  apply(env, it, k) {
    if (it.bands || it.vbands) return // an entrance is cutting the text up
    const period = 2.2 // seconds; for the last 0.3 of it there is no band
    const cycle = Math.floor(env.ltb / period)
    const u = (env.ltb - period * cycle) / (0.7 * period)
    if (u >= 1) return
    const { size } = it
    const { x0, y0, w, h } = dBox(it, 0.1 * size)
    const high = Math.max(0.24 * size, 0.12 * h)
    const top = y0 - high + (h + high) * u
    const side = r(it.seed, cycle, 451) < 0.5 ? 1 : -1
    it.bands = [[top, top + high, side * 0.075 * size * k]]
    addPost(it, () => {
      const edge = Math.max(1, 0.012 * size)
      env.rect(x0, top + high - edge, w, edge, env.sc.accent, 0.55 * Math.min(1, k), false)
    })
  },
})

/** Now and then the line jumps aside for a moment, torn into stripes, sometimes in a ghost's colour. */
export const glitchJump = hold({
  name: '時々ずれる',
  tags: ['glitch'],
  w: 0.4,
  apply(env, it, k) {
    const { seed, size } = it
    const slot = Math.floor(env.step / 8)
    const phase = env.step - 8 * slot
    if (phase > 2 || r(seed, slot, 501) > 0.4 + 0.3 * env.fx.glitch) return
    it.x += rs(seed, slot, 502) * 0.2 * size * k
    it.y += rs(seed, slot, 503) * 0.04 * size * k
    if (phase || it.bands || it.vbands) return
    it.bands = itemBands(env, it, 5, (b) =>
      r(seed, slot, b, 504) < 0.6 ? rs(seed, slot, b, 505) * 0.12 * size * k : 0,
    )
    if (r(seed, slot, 506) < 0.5) it.color = env.sc.ghostA
  },
})
