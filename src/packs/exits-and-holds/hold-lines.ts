/** The whole line moves as one. `k` is the strength: 1 at the usual motion. */
import { DEG, E, TAU } from '../../core'
import { lBox, moveLocal, rotateAbout, scaleAbout } from '../../kit'
import { hold } from '../../recipe'

/** The line swings like a sign hung just above it. */
export const sway = hold({
  name: 'ゆらぎ',
  tags: ['calm', 'emotional'],
  w: 0.6,
  apply({ ltb: t }, it, k) {
    const { cx, y0 } = lBox(it)
    const angle = Math.sin((t * TAU) / 3.2 + ((it.seed | 0) % 7)) * 2.6 * k
    rotateAbout(it, angle, cx, y0 - 0.6 * it.size)
  },
})

/** The line turns slowly about its middle, by ten degrees at most. */
export const rotateSlow = hold({
  name: 'ゆっくり回転',
  tags: ['calm', 'editorial'],
  w: 0.4,
  apply({ ltb: t }, it, k) {
    const { cx, cy } = lBox(it)
    rotateAbout(it, (it.seed & 2 ? 1 : -1) * Math.min(10, 2.6 * t) * k, cx, cy)
  },
})

/** The line leans one way and the other. */
export const skewWobble = hold({
  name: '斜め揺れ',
  tags: ['pop', 'glitch'],
  w: 0.4,
  apply({ ltb: t }, it, k) {
    const { cy } = lBox(it)
    const leant = Math.tan(it.skew * DEG)
    it.skew += Math.sin((t * TAU) / 1.9) * 12 * k
    moveLocal(it, -(Math.tan(it.skew * DEG) - leant) * cy, 0)
  },
})

/** The line creeps closer all through the cut. */
export const zoomSlow = hold({
  name: 'じわ寄り',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.8,
  apply({ ltb: t }, it, k, { dur }) {
    const growth = 1 + 0.07 * E.outQuad(t / Math.max(0.3, dur)) * k
    scaleAbout(it, growth, growth)
  },
})

/** The line drifts along a loop, trailing fading selves. */
export const echoTrail = hold({
  name: '残像を引く',
  tags: ['emotional', 'glitch'],
  w: 0.4,
  apply({ ltb, sc }, it, k) {
    const t = (ltb * TAU) / 3.4
    const phase = ((it.seed | 0) % 100) * 0.1
    const wide = 0.09 * it.size * k
    const high = 0.05 * it.size * k
    it.x += Math.sin(t + phase) * wide
    it.y += Math.sin(1.37 * t + 1.3 * phase) * high
    // The copies lie back along the way, by 0.3 s each.
    const speed = -0.3 * (TAU / 3.4)
    it.echo ??= {
      n: 3,
      dx: Math.cos(t + phase) * wide * speed,
      dy: Math.cos(1.37 * t + 1.3 * phase) * high * 1.37 * speed,
      a: 0.34 * Math.min(1, k),
      decay: 0.62,
      color: sc.sub,
    }
  },
})
