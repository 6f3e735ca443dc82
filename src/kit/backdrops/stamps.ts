import type { DrawEnv, Picture } from '../../contract'
import { saved } from '../../core'

/**
 * Draws small pictures, made of device pixels, about points of the frame. Like a plate, they move by whole
 * ones.
 */
export const stamped = (
  { ctx }: DrawEnv,
  draw: (stamp: (picture: Picture, x: number, y: number) => void) => void,
): void => {
  const { a, e, f } = ctx.getTransform()
  saved(ctx, () => {
    ctx.setTransform(1, 0, 0, 1, e, f)
    draw((picture, x, y) => {
      ctx.drawImage(picture, Math.round(x * a - picture.width / 2), Math.round(y * a - picture.height / 2))
    })
  })
}
