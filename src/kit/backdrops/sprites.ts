import type { Ctx, Picture } from '../../contract'
import { mk, pictureCache } from '../../core'

/** A new picture of w x h pixels with something painted on it. */
export const painted = (w: number, h: number, paint: (pen: Ctx) => void): Picture => {
  const picture = mk(w, h)
  paint(picture.getContext('2d')!)
  return picture
}

const sprites = pictureCache('sprites', 40)

/** A small picture that is drawn again and again, made once. */
export const cached = (key: string, make: () => Picture): Picture => sprites.getOrMake(key, make)
