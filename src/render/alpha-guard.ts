import type { Ctx, Picture } from '../contract'
import { saved } from '../core'
import { blank, copyTo, plain } from './pixels'
import type { Stage } from './surfaces'

const SOLID = /^#[0-9a-f]{6}$/

/** Whether a rectangle fill would replace what it covers with one colour. */
const coversWithColour = (ctx: Ctx) =>
  ctx.globalCompositeOperation === 'source-over' &&
  ctx.globalAlpha >= 0.999 &&
  typeof ctx.fillStyle === 'string' &&
  SOLID.test(ctx.fillStyle)

/** Whether a rectangle reaches every edge of the surface, give or take a pixel. */
const isWholeFrame = (ctx: Ctx, x: number, y: number, w: number, h: number) => {
  const { a, b, c, d, e, f } = ctx.getTransform()
  const { width, height } = ctx.canvas
  const right = e + (x + w) * a
  const bottom = f + (y + h) * d
  return b === 0 && c === 0 && e + x * a <= 1 && f + y * d <= 1 && right >= width - 1 && bottom >= height - 1
}

/**
 * A copy of an opaque frame hides what it is drawn over. So does this one, although it is clear around the
 * lyric: what lies there fades as far as the copy comes in.
 */
const replace = (ctx: Ctx, { width, height }: Picture, where: number[], draw: () => void) => {
  const [x, y, w = width, h = height] = where.slice(-4)
  saved(ctx, () => {
    ctx.globalCompositeOperation = 'destination-out'
    ctx.filter = 'none'
    ctx.fillStyle = '#000'
    ctx.fillRect(x, y, w, h)
  })
  saved(ctx, () => {
    ctx.globalCompositeOperation = 'lighter'
    draw()
  })
}

/**
 * Runs a screen effect on transparent output. Effects are written for a frame with a ground: here their
 * grounds clear instead of filling, what they redraw from the copy of the frame replaces what was there, and
 * their washes stay on either.
 */
export const alphaGuard = (
  stage: Stage,
  ctx: Ctx,
  copy: Picture | null,
  bg: string,
  draw: () => void,
): void => {
  const { canvas } = ctx
  const before = copyTo(stage.guardP, canvas)
  const mask = blank(stage.guardM, canvas.width, canvas.height)
  mask.fillStyle = bg
  const ground = mask.fillStyle // as surfaces write it
  let cleared = false

  const { fillRect, drawImage } = ctx
  ctx.fillRect = (x, y, w, h) => {
    if (coversWithColour(ctx)) {
      const whole = isWholeFrame(ctx, x, y, w, h)
      if (whole) {
        cleared = true
        plain(mask).clearRect(0, 0, canvas.width, canvas.height)
      }
      if (whole || ctx.fillStyle === ground) {
        ctx.clearRect(x, y, w, h)
        return
      }
    }
    fillRect.call(ctx, x, y, w, h)
  }
  ctx.drawImage = (image: CanvasImageSource, ...where: number[]) => {
    const args = [image, ...where] as unknown as Parameters<Ctx['drawImage']>
    const paint = () => drawImage.apply(ctx, args)
    if (image === copy) {
      mask.setTransform(ctx.getTransform())
      mask.globalAlpha = ctx.globalAlpha
      mask.imageSmoothingEnabled = ctx.imageSmoothingEnabled
      mask.drawImage(...args)
      if (ctx.globalCompositeOperation === 'source-over') return replace(ctx, copy, where, paint)
    }
    paint()
  }
  try {
    draw()
  } finally {
    // The surface's own operations lie underneath.
    Reflect.deleteProperty(ctx, 'fillRect')
    Reflect.deleteProperty(ctx, 'drawImage')
  }

  if (!cleared) plain(mask).drawImage(before, 0, 0)
  saved(ctx, () => {
    plain(ctx).globalCompositeOperation = 'destination-in'
    ctx.drawImage(stage.guardM, 0, 0)
  })
}
