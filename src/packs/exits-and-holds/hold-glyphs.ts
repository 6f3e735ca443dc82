/** Every glyph moves a little for itself. `k` is the strength: 1 at the usual motion. */
import { DEG, noise1, TAU } from '../../core'
import { lBox } from '../../kit'
import { hold } from '../../recipe'

/** Glyphs bob gently, drifting a little sideways. */
export const float = hold({
  name: 'ふわふわ',
  tags: ['calm', 'emotional'],
  w: 0.8,
  apply({ ltb: t }, { size, seed, charFns }, k) {
    const reach = 0.075 * size * k
    const phase = ((seed | 0) % 97) * 0.13
    charFns.push((i) => ({
      dy: (0.55 * Math.sin(2.1 * t + 1.3 * i + phase) + 0.6 * noise1(0.9 * t + 0.43 * i, seed)) * reach,
      dx: noise1(0.6 * t + 0.31 * i, seed + 7) * 0.35 * reach,
    }))
  },
})

/** A wave runs along the line and moves the glyphs from side to side, leaning. */
export const hWave = hold({
  name: '横波',
  tags: ['pop', 'emotional'],
  w: 0.4,
  apply({ ltb: t }, { size, charFns }, k) {
    charFns.push((i) => {
      const phase = 0.55 * TAU * t - 0.9 * i
      return { dx: Math.sin(phase) * 0.085 * size * k, skew: -Math.cos(phase) * 9 * k }
    })
  },
})

/** Each glyph circles in a small orbit, a little after the one before. */
export const orbitSmall = hold({
  name: '小さな円運動',
  tags: ['calm', 'pop'],
  w: 0.5,
  apply({ ltb: t }, { size, seed, charFns }, k) {
    const reach = 0.05 * size * k
    const turn = ((seed & 4 ? 1 : -1) * t * TAU) / 1.7
    charFns.push((i) => ({ dx: Math.cos(turn + 0.9 * i) * reach, dy: Math.sin(turn + 0.9 * i) * reach }))
  },
})

/** Glyphs wander slowly, each its own way, and turn a little. */
export const noiseDrift = hold({
  name: 'ノイズ漂流',
  tags: ['calm', 'emotional'],
  w: 0.6,
  apply({ ltb }, { size, seed, charFns }, k) {
    const t = 0.35 * ltb
    const reach = 0.075 * size * k
    charFns.push((i) => ({
      dx: noise1(t + 1.7 * i, seed + 11) * reach,
      dy: noise1(t + 2.3 * i, seed + 23) * reach,
      rot: noise1(1.3 * t + 0.9 * i, seed + 37) * 7 * k,
    }))
  },
})

/** The letters draw apart and together again. */
export const trackBreathe = hold({
  name: '字間の呼吸',
  tags: ['calm', 'editorial'],
  w: 0.5,
  apply({ ltb: t }, it, k) {
    const { cx, cy } = lBox(it)
    const breath = Math.sin((t * TAU) / 2.8) * 0.075 * k
    it.charFns.push((_i, g) =>
      it.vertical ? { dy: (g.y * it.sy - cy) * breath } : { dx: (g.x * it.sx - cx) * breath },
    )
  },
})

/** The baseline rocks like a seesaw, while the glyphs stay upright. */
export const tilt = hold({
  name: 'シーソー',
  tags: ['calm', 'editorial'],
  w: 0.4,
  apply({ ltb: t }, it, k) {
    const { cx, cy } = lBox(it)
    const slope = Math.tan(Math.sin((t * TAU) / 4.2 + ((it.seed | 0) % 5)) * 4 * k * DEG)
    it.charFns.push((_i, g) =>
      it.vertical ? { dx: -(g.y * it.sy - cy) * slope } : { dy: (g.x * it.sx - cx) * slope },
    )
  },
})
