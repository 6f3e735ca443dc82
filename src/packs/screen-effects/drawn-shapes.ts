/** Lines and shapes drawn over the picture, as in manga and on posters. */
import { clamp, contrast, E, h, lerp, r, rr, rs, TAU } from '../../core'
import { arcPts, frameAxis, pathDisc, pathPoly, swell } from '../../kit'
import { effect, inkCol, vivid } from './kit'

/** Narrow wedges from the edges point at the middle, and are drawn anew with every step. */
export const focusLines = effect({
  name: '集中線',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.9,
  dur: 6,
  mid: true,
  draw({ ctx, cw, ch, sc, k, seed, step, dark, short }) {
    const a = swell(k, 0.1, 0.72)
    if (a < 0.02) return
    // The wedges are seeded from this and change with the step, while the centre and their number
    // depend on the seed alone and hold still.
    const flicker = 5 * step + seed
    const cx = cw * (0.5 + 0.03 * rs(seed, 1))
    const cy = ch * (0.5 + 0.03 * rs(seed, 2))
    // The clear ellipse tightens as the effect swells: its half width is 0.43 of the frame at a =
    // 0.5 and 0.4 at a = 1.
    const rx = cw * (0.4 + 0.06 * (1 - a))
    const ry = ch * (0.34 + 0.06 * (1 - a))
    // More than half the diagonal, so the wide ends of the wedges stay out of sight.
    const reach = 0.75 * Math.hypot(cw, ch)
    const n = 90 + (h(seed, 3) % 50)
    ctx.beginPath()
    for (let i = 0; i < n; i++) {
      const angle = ((i + 0.8 * r(flicker, i, 4)) / n) * TAU
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
      const half = short * rr(0.002, 0.011, flicker, i, 5)
      // A factor of at least 1 keeps the tips out of the ellipse around the middle.
      const tip = rr(1, 1.45, flicker, i, 6)
      pathPoly(ctx, [
        [cx + cos * rx * tip, cy + sin * ry * tip],
        [cx + cos * reach - sin * half, cy + sin * reach + cos * half],
        [cx + cos * reach + sin * half, cy + sin * reach - cos * half],
      ])
    }
    // All wedges form one path with a single fill, so overlaps do not become denser.
    ctx.globalAlpha = 0.85 * a
    ctx.fillStyle = inkCol(sc, dark)
    ctx.fill()
  },
})

/** Tapering streaks race across the frame, few of them over the lyric. */
export const speedLines = effect({
  name: '流線',
  tags: ['pop', 'graphic'],
  w: 0.8,
  dur: 6,
  mid: true,
  draw(env) {
    const { ctx, cw, ch, sc, k, seed, dark } = env
    const a = swell(k, 0.12, 0.7)
    if (a < 0.02) return
    const upright = r(seed, 1) < (cw < ch ? 0.5 : 0.15)
    const { length, breadth, point } = frameAxis(env, upright ? 'y' : 'x', r(seed, 2) >= 0.5)
    const ink = inkCol(sc, dark)
    const colour = vivid(sc)
    const n = 22 + (h(seed, 3) % 12)
    for (let i = 0; i < n; i++) {
      let place = r(seed, i, 4)
      // Four in five of the streaks near the centre line move into the bands 0.05 to 0.38 or 0.62
      // to 0.95. A place of 0.45 with a draw of 0.5 becomes 0.215.
      if (Math.abs(place - 0.5) < 0.12 && r(seed, i, 9) < 0.8) {
        place = place < 0.5 ? 0.38 - 0.33 * r(seed, i, 10) : 0.62 + 0.33 * r(seed, i, 10)
      }
      const across = place * breadth
      const long = length * rr(0.15, 0.55, seed, i, 5)
      const half = Math.max(1, breadth * rr(0.002, 0.008, seed, i, 6)) / 2
      const travel = (r(seed, i, 8) + k * rr(1.3, 2.6, seed, i, 7)) % 1
      // The jump back to the start happens outside the frame. With length 1000 and long 200, the
      // head runs from -40 to 1200, where the tail is at 1000.
      const head = travel * (length + 1.2 * long) - 0.2 * long
      ctx.globalAlpha = a * rr(0.4, 0.9, seed, i, 11)
      ctx.fillStyle = r(seed, i, 12) < 0.22 ? colour : ink
      ctx.beginPath()
      pathPoly(ctx, [point(head - long, across), point(head, across - half), point(head, across + half)])
      ctx.fill()
    }
  },
})

/** Slim bars in the scheme's colours cross the frame, each at its own speed. */
export const colorBars = effect({
  name: 'カラーバー',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  dur: 6,
  mid: true,
  draw(env) {
    const { ctx, cw, ch, sc, k, seed, dark } = env
    const sideways = r(seed, 1) < (cw < ch ? 0.15 : 0.35)
    const { length, breadth, rect } = frameAxis(env, sideways ? 'x' : 'y', r(seed, 2) >= 0.5)
    const shown = [sc.accent, sc.accent2, sc.ghostA, sc.ghostB, sc.fg].filter(
      (c) => contrast(c, sc.bg) > 1.35,
    )
    // The list must not be empty, since its length is a divisor below.
    const colours = shown.length ? shown : [inkCol(sc, dark)]
    ctx.globalAlpha = 0.92
    const n = 4 + (h(seed, 3) % 4)
    for (let i = 0; i < n; i++) {
      const delay = 0.4 * r(seed, i, 5)
      // Progress is rescaled to the time left after the delay, then multiplied by the bar's speed:
      // k = 0.6, delay 0.2 and speed 1.2 give 0.5 * 1.2 = 0.6.
      const travel = clamp(((k - delay) / (1 - delay)) * rr(0.9, 1.5, seed, i, 6))
      if (travel <= 0 || travel >= 1) continue
      const thick = Math.max(2, length * rr(0.008, 0.045, seed, i, 4))
      // Some bars cover only part of the breadth; the rest span it all.
      const [from, part] = r(seed, i, 7) < 0.4 ? [rr(0, 0.5, seed, i, 8), rr(0.3, 0.6, seed, i, 9)] : [0, 1]
      ctx.fillStyle = colours[(i + (h(seed, 10) % colours.length)) % colours.length]
      ctx.fillRect(
        ...rect(lerp(-thick, length + thick, travel) - thick / 2, from * breadth, thick, part * breadth),
      )
    }
  },
})

/** A ring of the picture's negative bursts outwards, a thinner one behind it. */
export const negativeRing = effect({
  name: '反転リング',
  tags: ['graphic', 'pop', 'glitch'],
  w: 0.8,
  dur: 6,
  mid: true,
  draw({ ctx, cw, ch, k, amp, seed, short }) {
    const x = cw * (0.5 + 0.05 * rs(seed, 2))
    const y = ch * (0.5 + 0.05 * rs(seed, 3))
    const diamond = r(seed, 1) < 0.35
    // A diamond's sides lie nearer the centre than its corners, so it needs a larger size to clear
    // the frame.
    const reach = Math.hypot(cw, ch) * (diamond ? 0.75 : 0.56)
    const outline = (size: number) => {
      if (diamond) pathPoly(ctx, arcPts(x, y, size, 0, 360, 4))
      else pathDisc(ctx, x, y, size)
    }
    // White under this mode turns each colour channel into its complement, which gives the
    // negative.
    ctx.globalCompositeOperation = 'difference'
    ctx.fillStyle = '#ffffff'
    // The second ring waits until k passes 0.22 but moves faster. At k = 0.5 the two stand at
    // 0.565 and 0.378.
    for (const [progress, thick] of [
      [1.05 * k + 0.04, 0.16],
      [1.35 * (k - 0.22), 0.05],
    ]) {
      if (progress <= 0 || progress >= 1) continue
      const size = reach * E.outCubic(progress)
      // The band thins as it spreads, down to 0.45 of its first thickness.
      const hole = size - thick * short * clamp(amp, 0.6, 1.3) * (1 - 0.55 * progress)
      ctx.beginPath()
      outline(size)
      // While the ring is smaller than its band there is no hole, and it shows as a solid shape.
      if (hole > 0.5) outline(hole)
      // The even-odd rule leaves the inner outline empty although both outlines run the same way
      // round.
      ctx.fill('evenodd')
    }
  },
})
