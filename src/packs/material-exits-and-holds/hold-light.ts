/** Light plays on the resting text. `k` is the strength: 1 at the usual motion. */
import { clamp, E, lerp, lum, mix, noise1, rgba, smooth, TAU } from '../../core'
import { addPost, clippedTo, copyOf, dBox, flatIn, orderOf, pointAt, rectPts, wrap } from '../../kit'
import { hold } from '../../recipe'
import { drawItem, measured } from '../../text'
import { darkGround } from './kit'

/** The line glows like a flame that swells and gutters, and its glyphs lick upward a little. */
export const glowFlicker = hold({
  name: '灯火のゆらぎ',
  tags: ['calm', 'emotional'],
  w: 0.5,
  apply(env, it, k) {
    const { ltb: t, pass, sc } = env
    const { size, seed, sy } = it
    const most = Math.min(1, k)
    const gutter = smooth(0.35, 0.8, noise1(1.1 * t, seed + 9))
    const flame = 0.6 + 0.28 * noise1(3.3 * t, seed) + 0.12 * noise1(11 * t, seed + 5)
    const level = clamp(flame * (1 - 0.45 * gutter))
    const { lay } = measured(it)
    const isSoft = () => it.charFns.some((fn) => lay.some((g) => (fn(g.i, g, lay.N)?.blur ?? 0) > 0.4))
    if (pass === 'main' && !it.shadow && !it.extrude && !isSoft()) {
      it.shadow = {
        color: darkGround(env) ? rgba(mix(sc.accent, '#ffffff', 0.3), 0.9) : rgba(sc.accent, 0.6),
        blur: size * (0.06 + 0.3 * level) * most,
        dy: -0.02 * size * level * most,
      }
    }
    it.alpha *= 1 - 0.16 * (1 - level) * most
    it.color = mix(it.color, sc.accent, 0.1 * level * most)
    it.charFns.push((i, g) => {
      const lick = 0.025 * k * (0.5 + 0.5 * noise1(6 * t + 2.3 * i, seed + i))
      return g.r90 ? { sx: 1 + lick } : { sy: 1 + lick, dy: (-lick * size * sy) / 2 }
    })
  },
})

/** Now and then a gleam glides over the letters, a broad band and a narrow one behind it. */
export const glintSweep = hold({
  name: '光沢',
  tags: ['graphic', 'calm'],
  w: 0.5,
  apply(env, it, k) {
    const sweep = wrap(env.ltb - 0.5 - 0.04 * (it.mi ?? 0), 2.4) / 0.75
    if (sweep >= 1 || k < 0.05 || env.pass !== 'main') return
    const { size, color } = it
    // White shows on no white letter.
    const gleam = lum(color) > 0.72 ? env.sc.accent : mix(color, '#ffffff', 0.85)
    const { x0, x1, y0, h } = dBox(it, 0.2 * size)
    const wide = 0.34 * size
    const lean = 0.45 * h
    const x = lerp(x0 - wide - lean, x1 + wide + lean, E.inOutSine(sweep))
    addPost(it, () => {
      const copy = copyOf(it, {
        ...flatIn(gleam),
        strokeColor: it.strokeColor,
        alpha: 0.9 * Math.min(1, k) * it.alpha,
      })
      for (const [from, width] of [
        [-0.5, 1],
        [0.75, 0.28],
      ]) {
        const band = rectPts(x + from * wide, y0, width * wide, h).map(
          ([px, py], corner) => [px + (corner < 2 ? lean : -lean), py] as const,
        )
        clippedTo(env.ctx, band, () => drawItem(env, copy))
      }
    })
  },
})

/** The line throws a deep shadow, which turns slowly, as if a lamp went round. */
export const shadowSway = hold({
  name: '影が揺れる',
  tags: ['calm', 'emotional'],
  w: 0.5,
  apply(env, it, k) {
    const { ltb: t, pass, sc } = env
    if (pass !== 'main' || it.extrude) return
    const angle = 60 + 45 * Math.sin((TAU * t) / 5.5 + ((it.seed | 0) % 10))
    const length = it.size * (0.12 + 0.05 * Math.sin((TAU * t) / 3.3 + 1)) * Math.min(1.3, k)
    const [dx, dy] = pointAt(0, 0, angle, length)
    const color = darkGround(env) ? mix(sc.bg, sc.accent, 0.42) : mix(sc.bg, it.color, 0.3)
    it.extrude = { n: 12, dx, dy, color, a: 0.9, fade: true }
  },
})

/** The focus travels along the line and back; glyphs outside of it are soft, pale and a little larger. */
export const focusRack = hold({
  name: 'ピント送り',
  tags: ['calm', 'emotional'],
  w: 0.5,
  apply(env, it, k) {
    const focus = 0.5 + 0.62 * Math.sin((TAU * env.ltb) / 4.6 + ((env.cut.seed | 0) % 7))
    const most = Math.min(1, k)
    const blur = env.pass === 'main' && !it.extrude ? Math.min(0.065 * it.size, 18) * most : 0
    const order = orderOf(env, it)
    it.charFns.push((i, _g, n) => {
      const off = clamp((Math.abs(order(i, n) - focus) - 0.1) / 0.5)
      return off ? { blur: blur * off * off, a: 1 - 0.28 * off * most, s: 1 + 0.035 * off * k } : null
    })
  },
})
