/**
 * The item's own space: it begins at the item's origin and turns and leans with the text, in design pixels
 * after the item's scales. Glyphs are moved and marks are drawn there; clips and stripes lie in the frame.
 */
import type { Ctx, DrawEnv, LyricItem, Point } from '../../contract'
import { DEG, saved } from '../../core'
import { itemBox } from '../../text'

/** A vector, turned by degrees. */
export const turned = (x: number, y: number, deg: number): Point => {
  const cos = Math.cos(deg * DEG)
  const sin = Math.sin(deg * DEG)
  return [x * cos - y * sin, x * sin + y * cos]
}

/** A point of the item, in the frame. */
export const toD = (it: Pick<LyricItem, 'x' | 'y' | 'rot'>, x: number, y: number): Point => {
  const [dx, dy] = turned(x, y, it.rot)
  return [it.x + dx, it.y + dy]
}

/** A point of the frame, in the item. */
export const toL = (it: Pick<LyricItem, 'x' | 'y' | 'rot'>, x: number, y: number): Point =>
  turned(x - it.x, y - it.y, -it.rot)

/** Takes the surface into the item's space. */
const toLocal = (ctx: Ctx, { x, y, rot, skew }: LyricItem): void => {
  ctx.translate(x, y)
  ctx.rotate(rot * DEG)
  ctx.transform(1, 0, Math.tan(skew * DEG), 1, 0, 0)
}

/** The item without its slant, for marks that turn with the text but do not lean: rings stay round. */
export const unskewed = (it: LyricItem): LyricItem => ({ ...it, skew: 0 })

export const inItem = <R>({ ctx }: Pick<DrawEnv, 'ctx'>, it: LyricItem, draw: () => R): R =>
  saved(ctx, () => {
    toLocal(ctx, it)
    return draw()
  })

export interface Extent {
  x0: number
  y0: number
  x1: number
  y1: number
  w: number
  h: number
  cx: number
  cy: number
}

const extent = (x0: number, y0: number, x1: number, y1: number): Extent => ({
  x0,
  y0,
  x1,
  y1,
  w: x1 - x0,
  h: y1 - y0,
  cx: (x0 + x1) / 2,
  cy: (y0 + y1) / 2,
})

/** The text's box in the item, widened by `pad`. */
export const lBox = (it: LyricItem, pad = 0): Extent => {
  const { x0, y0, x1, y1 } = itemBox(it)
  return extent(x0 - it.x - pad, y0 - it.y - pad, x1 - it.x + pad, y1 - it.y + pad)
}

/** What a box around the item's text takes up in the frame, turned and leaning as the item is. */
const inFrame = (it: LyricItem, box: Pick<Extent, 'x0' | 'y0' | 'x1' | 'y1'>, pad = 0): Extent => {
  const [x0, y0, x1, y1] = [box.x0 - it.x, box.y0 - it.y, box.x1 - it.x, box.y1 - it.y]
  const corners = [toD(it, x0, y0), toD(it, x1, y0), toD(it, x0, y1), toD(it, x1, y1)]
  const xs = corners.map(([x]) => x)
  const ys = corners.map(([, y]) => y)
  const side = pad + (Math.abs(Math.tan(it.skew * DEG)) * (y1 - y0)) / 2
  return extent(Math.min(...xs) - side, Math.min(...ys) - pad, Math.max(...xs) + side, Math.max(...ys) + pad)
}

/** What the text takes up in the frame, widened by `pad`. */
export const dBox = (it: LyricItem, pad = 0): Extent => inFrame(it, itemBox(it), pad)

/** The same, as if the text did not lean. */
export const dRange = (it: LyricItem, pad = 0): Extent => dBox(unskewed(it), pad)

/** Shows only what lies in the shapes that `path` adds, in the item's space: nothing when it adds none. */
export const clipLocal = (it: LyricItem, path: (ctx: Ctx, box: Extent) => void): void => {
  it.clipFn = (ctx) => {
    ctx.rect(0, 0, 0, 0)
    inItem({ ctx }, it, () => path(ctx, lBox(it)))
  }
}

/** The same for shapes that do not lean with the text. */
export const clipUnskewed: typeof clipLocal = (it, path) => {
  it.clipFn = (ctx) => {
    ctx.rect(0, 0, 0, 0)
    inItem({ ctx }, unskewed(it), () => path(ctx, lBox(it)))
  }
}
