/*
 * Makes the random surfaces that lie over or under a picture: grey noise tiles, and a sheet of
 * paper layered from soft clouds, fine noise, short fibres and specks. The noise is written into
 * raw pixels, the rest is drawn with a 2D context. Sheets are asked for by design size and pass
 * through a cache, since a sheet made anew would have its marks in other places. The negative is
 * worked out on a copy, so the picture handed in keeps its colours.
 */
import type { Picture } from '../contract'
import { lasting, MIB, mk, pictureCache, TAU } from '../core'
import { copyTo, penOf } from './pixels'

// The engine's only noise without a seed. It is made once, and every frame wears the same.

export const GRAIN = 256

const makeGrainTile = (): Picture => {
  const tile = mk(GRAIN, GRAIN)
  const pixels = new ImageData(GRAIN, GRAIN)
  const { data } = pixels
  for (let i = 0; i < data.length; i += 4) {
    // One random value goes to red, green and blue, so the noise is grey and tints nothing.
    data[i] = data[i + 1] = data[i + 2] = 255 * Math.random()
    data[i + 3] = 255
  }
  penOf(tile).putImageData(pixels, 0, 0)
  return tile
}

export const makeGrain = (): Picture[] => Array.from({ length: 4 }, makeGrainTile)

/** Broad, warm unevenness. */
const makeClouds = (w: number, h: number): Picture => {
  const clouds = mk(w, h)
  const pixels = new ImageData(w, h)
  for (let i = 0; i < pixels.data.length; i += 4) {
    const v = 225 + 30 * Math.random()
    // Blue trails red by 6 and green by 2, which gives the warmth: a `v` of 240 becomes 240, 238,
    // 234.
    pixels.data.set([v, v - 2, v - 6, 255], i)
  }
  penOf(clouds).putImageData(pixels, 0, 0)
  return clouds
}

const makeTexture = (w: number, h: number): Picture => {
  const paper = mk(w, h)
  const ctx = penOf(paper)
  ctx.fillStyle = '#fff'
  ctx.fillRect(0, 0, w, h)
  ctx.globalAlpha = 0.9
  // One cloud pixel covers about 24 paper pixels, and stretching smooths them into blotches: a 960
  // x 540 sheet takes clouds of 40 x 23.
  ctx.drawImage(makeClouds(Math.ceil(w / 24), Math.ceil(h / 24)), 0, 0, w, h)
  ctx.globalAlpha = 1

  const pixels = ctx.getImageData(0, 0, w, h)
  const { data } = pixels
  for (let i = 0; i < data.length; i += 4) {
    // Between -11 and 11, the same for all three channels, so brightness changes and the warm tint
    // stays. The clamped pixel array cuts off what would pass 255.
    const n = 22 * (Math.random() - 0.5)
    data[i] += n
    data[i + 1] += n
    data[i + 2] += n
  }
  ctx.putImageData(pixels, 0, 0)

  ctx.lineWidth = 0.7
  ctx.strokeStyle = 'rgba(120, 110, 100, 0.18)'
  for (let i = 0; i < 900; i++) {
    const x = w * Math.random()
    const y = h * Math.random()
    const a = TAU * Math.random()
    const length = 4 + 14 * Math.random()
    ctx.beginPath()
    ctx.moveTo(x, y)
    ctx.quadraticCurveTo(
      x + (Math.cos(a + 0.5) * length) / 2,
      y + (Math.sin(a + 0.5) * length) / 2,
      x + Math.cos(a) * length,
      y + Math.sin(a) * length,
    )
    ctx.stroke()
  }
  ctx.fillStyle = 'rgba(60, 50, 40, 0.25)'
  for (let i = 0; i < 1400; i++) {
    ctx.fillRect(w * Math.random(), h * Math.random(), 1.6 * Math.random(), 1.6 * Math.random())
  }
  return paper
}

export const paperCache = lasting(pictureCache(2, 4 * MIB))

/** The paper of a design size, at half that size. */
export const paperTexture = (W: number, H: number): Picture =>
  paperCache.getOrMake(`${W}x${H}`, () => makeTexture(Math.round(W / 2), Math.round(H / 2)))

/** The same picture in its opposite colours. */
export const negativeOf = (picture: Picture): Picture => {
  const { width, height } = picture
  const negative = copyTo(mk(width, height), picture)
  const ctx = penOf(negative)
  // Difference with white turns each channel into 255 minus itself, so 200 becomes 55. Clear
  // pixels come out as opaque white.
  ctx.globalCompositeOperation = 'difference'
  ctx.fillStyle = '#fff'
  ctx.fillRect(0, 0, width, height)
  return negative
}
