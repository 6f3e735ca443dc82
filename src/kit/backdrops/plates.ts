/**
 * Plates: pictures as large as the frame and a little more, painted once and then laid under the lyric for
 * as long as the backdrop shows. A frame costs one copy, whatever is on the plate.
 */
import type { Ctx, DrawEnv, Picture } from '../../contract'
import { clamp, MIB, pictureCache, saved, surfaceBytes } from '../../core'
import { painted } from '../sprites'

const ROOM = 120 * MIB

/** However large the frame, the three plates that one backdrop may take stay together. */
const weight = (size: { width: number; height: number }) => Math.min(surfaceBytes(size), ROOM / 3.2)

export const plateCache = pictureCache(12, ROOM, weight)

/** Pixels of a plate per design pixel. */
const resQ = ({ scale }: DrawEnv): number => clamp(scale, 0.1, 2)

/**
 * A plate that reaches mx and my beyond the frame, for what moves that far. `paint` gets its size in design
 * pixels. The key names every colour and size that it paints with.
 */
export const plate = (
  env: DrawEnv,
  key: string,
  mx: number,
  my: number,
  paint: (pen: Ctx, w: number, h: number) => void,
): Picture => {
  const q = resQ(env)
  const w = Math.ceil((env.W + mx) * q) + 2
  const h = Math.ceil((env.H + my) * q) + 2
  return plateCache.getOrMake(`${key}|${w}x${h}`, () =>
    painted(w, h, (pen) => {
      pen.scale(q, q)
      paint(pen, w / q, h / q)
    }),
  )
}

/**
 * Draws a plate with its point (ox, oy) in the frame's top left corner. It moves by whole device pixels: in
 * between, every pixel would have to be mixed anew, at ten times the cost.
 */
export const blit = (env: DrawEnv, picture: Picture, ox = 0, oy = 0): void => {
  const { ctx } = env
  const { a, e, f } = ctx.getTransform()
  const zoom = a / resQ(env)
  const drawn = Math.abs(zoom - 1) < 1e-3 ? 1 : zoom
  saved(ctx, () => {
    ctx.setTransform(1, 0, 0, 1, e, f)
    ctx.drawImage(
      picture,
      -Math.round(ox * a),
      -Math.round(oy * a),
      picture.width * drawn,
      picture.height * drawn,
    )
  })
}
