/** One looks away for a moment, and the picture is another. */
import { E, r, saved } from '../../core'
import { faded, transition, vgrad } from '../../kit'
import { snowTile } from './kit'

/** Snow swells over the old picture, which may roll, and clears from the new one. */
export const hrStaticCut = transition({
  name: '砂嵐カット',
  tags: ['horror', 'glitch'],
  w: 0.9,
  dur: 0.4,
  plan: (rng) => ({ roll: rng.chance(0.6) }),
  draw({ ctx, A, B, p, cw, ch, step, P }) {
    const first = p < 0.5
    const picture = first ? A : B
    const way = first ? 1 : -1
    // The shift is greatest at p = 0.5, about 86 pixels at a height of 1080, and changes sign
    // there together with the picture.
    const rolled = P.roll ? way * Math.round(0.08 * ch * Math.sin(Math.PI * p)) : 0
    ctx.drawImage(picture, 0, rolled)
    // A second copy, one height away, fills the strip that the shifted picture leaves bare: above
    // it in the first half, below it in the second.
    if (rolled) ctx.drawImage(picture, 0, rolled - way * ch)

    const snow = first ? E.inQuad(p / 0.5) : 1 - E.outQuad((p - 0.5) / 0.5)
    const grain = Math.max(1, Math.round(ch / 400))
    saved(ctx, () => {
      // The factor 1.15 brings the alpha to 1 shortly before the middle and holds it shortly
      // after, so the pictures change places under the snow at its densest.
      ctx.globalAlpha = Math.min(1, 1.15 * snow)
      ctx.imageSmoothingEnabled = false
      ctx.fillStyle = ctx.createPattern(snowTile(step), 'repeat')!
      const [left, top] = [Math.floor(128 * r(step, 1)), Math.floor(96 * r(step, 2))]
      // This puts the point (left, top) of the pattern at the canvas corner, so every step shows
      // another part of the tile and the rectangle still covers exactly cw by ch.
      ctx.setTransform(2 * grain, 0, 0, grain, -2 * grain * left, -grain * top)
      ctx.fillRect(left, top, cw / (2 * grain), ch / grain)
    })
    ctx.globalAlpha = 0.5 * snow
    ctx.fillStyle = '#000000'
    ctx.fillRect(0, ch * r(step, 3), cw, 0.12 * ch)
  },
})

/** Eyelids close on the old picture and open on the new one. */
export const hrBlink = transition({
  name: 'まばたき',
  tags: ['horror', 'emotional'],
  w: 0.8,
  dur: 0.45,
  draw({ ctx, A, B, p, cw, ch }) {
    ctx.drawImage(p < 0.5 ? A : B, 0, 0)
    const shut = p < 0.5 ? E.inCubic(p / 0.5) : 1 - E.outCubic((p - 0.5) / 0.5)
    // The middle of each curve lies exactly at reach, so at shut = 1 the lids overlap there by 2%
    // of the height.
    const reach = 0.51 * shut * ch
    const bow = 0.18 * ch * (1 - 0.6 * shut)
    const gloom = faded(0.6 * shut, [0, 1, '#000000'], [1, 0, '#000000'])
    const lid = (edge: number, way: number) => {
      const rim = edge + way * (reach - bow)
      ctx.fillStyle = '#000000'
      ctx.beginPath()
      ctx.moveTo(0, edge)
      ctx.lineTo(cw, edge)
      ctx.lineTo(cw, rim)
      ctx.quadraticCurveTo(cw / 2, edge + way * (reach + bow), 0, rim)
      ctx.fill()
      ctx.fillStyle = vgrad(ctx, edge, ch / 2, gloom)
      ctx.fillRect(0, edge, cw, (way * ch) / 2)
    }
    lid(0, 1)
    lid(ch, -1)
  },
})
