import type { Ctx, Picture } from '../contract'
import { mk, pictureCache } from '../core'

/** A new picture of w x h pixels with something painted on it. */
export const painted = (w: number, h: number, paint: (pen: Ctx) => void): Picture => {
  const picture = mk(w, h)
  paint(picture.getContext('2d')!)
  return picture
}

export const spriteCache = pictureCache(40)

/** A small picture that is drawn again and again, made once. */
export const cached = (key: string, make: () => Picture): Picture => spriteCache.getOrMake(key, make)

/** A tile of opaque greys, made once: `level` gives each pixel's, from 0 (black) to 1. */
export const greyTile = (
  key: string,
  w: number,
  h: number,
  level: (x: number, y: number) => number,
): Picture =>
  cached(`${key}|grey`, () =>
    painted(w, h, (pen) => {
      const image = new ImageData(w, h)
      for (let i = 0; i < w * h; i++) {
        image.data.fill(255 * level(i % w, Math.floor(i / w)), 4 * i, 4 * i + 3)
        image.data[4 * i + 3] = 255
      }
      pen.putImageData(image, 0, 0)
    }),
  )
