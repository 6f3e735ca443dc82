/** Light falls on the picture, or its colours change. */
import { clamp, DEG, E, h, lerp, mix, r } from '../../core'
import { bell, faded, glow, type LightStop, layLight, linear, swell } from '../../kit'
import { flood, plain } from '../../render/pixels'
import { effect } from './effect-kit'

/** The picture flickers between itself and its negative. */
export const strobe = effect({
  name: 'ストロボ',
  tags: ['glitch', 'pop'],
  w: 0.5,
  dur: 4,
  mid: true,
  draw({ ctx, k }) {
    // White in difference mode turns each colour into its negative. That holds for k from 0 to
    // 0.25 and from 0.5 to 0.75, so the effect opens with the negative.
    if (Math.floor(4 * k) % 2 === 0) flood(ctx, '#ffffff', 1, 'difference')
  },
})

/** Hard contrasts and loud colours, which calm down again. */
export const posterize = effect({
  name: 'ポスタリゼ',
  tags: ['glitch', 'pop', 'graphic'],
  w: 0.7,
  dur: 3,
  mid: true,
  scratch: true,
  draw({ ctx, S, k, amp, allowFilter }) {
    // At k 0.5 and amp 1 this is 0.44, which makes the contrast 1.78 and the saturation 2.13; near
    // the end the picture is left as it is.
    const a = amp * (1 - k) ** 1.2
    if (a < 0.02) return
    if (allowFilter) {
      ctx.filter = `contrast(${(1 + 1.8 * a).toFixed(2)}) saturate(${(1 + 2.6 * a).toFixed(2)})`
    } else {
      // Without filters the picture is laid over itself, which also deepens its contrasts. The
      // opacity is capped because a canvas ignores values above 1 and would keep the old one.
      ctx.globalCompositeOperation = 'overlay'
      ctx.globalAlpha = Math.min(1, a)
    }
    ctx.drawImage(S, 0, 0)
  },
})

/** All colours are others, under a wash of a ghost's. */
export const hueShift = effect({
  name: '色相シフト',
  tags: ['glitch', 'pop', 'emotional'],
  w: 0.7,
  dur: 3,
  mid: true,
  scratch: true,
  draw({ ctx, S, sc, k, amp, seed, dark, allowFilter }) {
    const a = (1 - k) ** 0.8 * Math.min(1, amp)
    if (a <= 0.002) return
    if (allowFilter) {
      // A turn of 90 to 270 degrees keeps every hue well away from where it was.
      ctx.filter = `hue-rotate(${Math.round(90 + 180 * r(seed, 3))}deg) saturate(1.6)`
      ctx.globalAlpha = a
      ctx.drawImage(S, 0, 0)
    }
    // The wash doesn't need filters, so it is what remains of the effect when they aren't allowed.
    flood(plain(ctx), r(seed, 4) < 0.5 ? sc.ghostA : sc.ghostB, 0.5 * a, dark ? 'multiply' : 'screen')
  },
})

/** Light leaks in at a corner of the film and burns it orange. */
export const filmBurn = effect({
  name: 'フィルム焼け',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.7,
  dur: 7,
  pre: 2,
  mid: true,
  draw(env) {
    const { cw, ch, k, amp, seed, step, dark } = env
    const flicker = 0.85 + 0.15 * r(step, 3)
    const a = swell(k, 2 / 7, 2 / 7, E.outCubic, E.inOutCubic) * clamp(amp, 0.5, 1.2) * flicker
    if (a <= 0.01) return
    const corner = h(seed, 5) % 4
    const x = cw * (corner % 2 ? 1.02 : -0.02)
    // Corners 0 and 1 are the upper ones, 2 and 3 the lower, and odd ones are on the right. Corner
    // 3 puts the light just outside the right edge, in the lowest 30% of the height.
    const y = ch * (corner < 2 ? 0.3 * r(seed, 6) : 0.7 + 0.3 * r(seed, 6))
    const reach = Math.hypot(cw, ch) * (0.55 + 0.5 * k)
    const burn = (blend: GlobalCompositeOperation, ...stops: LightStop[]) =>
      layLight(env, blend, (pen) => glow(pen, x, y, reach, faded(a, ...stops)))
    // Screen can't brighten white, so on a light ground the orange is first multiplied in to be
    // seen at all.
    if (!dark) burn('multiply', [0, 0.45, '#FF7828'], [1, 0, '#FF7828'])
    burn('screen', [0, 0.95, '#FFF4D6'], [0.3, 0.75, '#FFAA46'], [0.62, 0.32, '#FF5014'], [1, 0, '#FF3C00'])
  },
})

/** A slanted streak of light passes over the picture, a thin one behind it. */
export const lightSweep = effect({
  name: '光の筋',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.9,
  dur: 7,
  mid: true,
  draw({ ctx, cw, ch, sc, k, amp, seed, dark, light }) {
    const way = r(seed, 3) < 0.5 ? 1 : -1
    const a = Math.min(1, amp) * bell(k) ** 0.5
    const colour = dark ? sc.fg : mix(sc.accent, '#ffffff', 0.35)
    const reach = Math.hypot(cw, ch)
    const width = 0.11 * cw
    ctx.globalCompositeOperation = light
    // With way 1 the middle goes from -0.3 to 1.3 widths, so the streak enters and leaves beyond
    // the edges. Moving before turning makes it lean about its own middle.
    ctx.translate(cw * (0.5 + way * lerp(-0.8, 0.8, E.inOutCubic(k))), ch / 2)
    ctx.rotate((r(seed, 2) < 0.5 ? 1 : -1) * (20 + 20 * r(seed, 1)) * DEG)
    // The thin streak's offset is against the direction of travel, so it trails on either way.
    for (const [middle, w, alpha] of [
      [0, width, 0.6],
      [-0.95 * width * way, 0.25 * width, 0.45],
    ]) {
      const [from, to] = [middle - w / 2, middle + w / 2]
      const streak = faded(a, [0, 0, colour], [0.5, alpha, colour], [1, 0, colour])
      ctx.fillStyle = linear(ctx, [from, 0], [to, 0], streak)
      // A diagonal's length to both sides keeps the ends of the leaning streak out of sight.
      ctx.fillRect(from, -reach, w, 2 * reach)
    }
  },
})
