/** One picture turns into the other where it stands. */
import type { Picture } from '../../contract'
import { E, lum, smooth } from '../../core'
import { tAcc, transition } from '../../kit'
import { flood, penOf, plain } from '../../render/pixels'

/** The change hides in a flash of light. */
export const flashCross = transition({
  name: 'フラッシュ転換',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.9,
  dur: 0.3,
  plan: (rng) => ({ c: rng.chance(0.3) ? 'accent' : 'white' }),
  draw(env) {
    const { ctx, A, B, p, sc, scPrev, P } = env
    const light = lum(sc.bg) > 0.62 && lum(scPrev.bg) > 0.62 // white would hardly show
    ctx.drawImage(A, 0, 0)
    ctx.globalAlpha = smooth(0.3, 0.62, p)
    ctx.drawImage(B, 0, 0)
    const alpha = p < 0.45 ? E.inQuad(p / 0.45) : 1 - E.outCubic((p - 0.45) / 0.55)
    flood(ctx, light || P.c === 'accent' ? tAcc(env) : '#FFFFFF', 0.92 * alpha)
  },
})

/** The old picture coarsens into a mosaic, and the new one sharpens out of it. */
export const pixelate = transition({
  name: 'モザイク転換',
  tags: ['glitch', 'pop'],
  w: 0.6,
  dur: 0.4,
  plan: (rng) => ({ k: rng.range(11, 17) }), // the largest tiles: so many to the shorter side
  draw({ ctx, A, B, p, cw, ch, short, tmp, P }) {
    const mosaic = (picture: Picture, coarse: number, alpha: number) => {
      if (alpha <= 0.003) return
      const size = 1 + (short / P.k - 1) * E.inCubic(coarse / 0.55)
      ctx.globalAlpha = alpha
      if (size < 1.6) {
        ctx.drawImage(picture, 0, 0)
        return
      }
      const w = Math.ceil(cw / size)
      const h = Math.ceil(ch / size)
      const tiles = tmp(w, h)
      const pen = plain(penOf(tiles))
      pen.globalCompositeOperation = 'copy'
      pen.imageSmoothingQuality = 'medium' // or thin strokes fall between the tiles
      pen.drawImage(picture, 0, 0, w, h)
      ctx.imageSmoothingEnabled = false
      ctx.drawImage(tiles, 0, 0, w * size, h * size)
    }
    mosaic(A, p, 1)
    mosaic(B, 1 - p, smooth(0.4, 0.6, p))
  },
})
