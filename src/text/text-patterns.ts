import type { Ctx, Picture } from '../contract'
import { mk, pictureCache, TAU } from '../core'

const tiles = pictureCache(80)

/** One tile of a pattern: its sides match, so that it can be repeated. */
const tile = (kind: string, colour: string, ground: string | null | undefined, side: number): Picture => {
  const cv = mk(side, side)
  const ctx = cv.getContext('2d')!
  if (ground) {
    ctx.fillStyle = ground
    ctx.fillRect(0, 0, side, side)
  }
  ctx.fillStyle = colour
  ctx.strokeStyle = colour
  /** A band along the top edge, or along the left one. */
  const band = (share: number, left = false) => {
    const thick = Math.max(1, share * side)
    ctx.fillRect(0, 0, left ? thick : side, left ? side : thick)
  }

  if (kind === 'dots') {
    ctx.arc(side / 2, side / 2, 0.34 * side, 0, TAU)
    ctx.fill()
  } else if (kind === 'stripes') {
    ctx.lineWidth = 0.38 * side
    for (const x of [0, side, 2 * side]) {
      ctx.moveTo(x + side, -side)
      ctx.lineTo(x - 2 * side, 2 * side)
    }
    ctx.stroke()
  } else if (kind === 'hatch') {
    ctx.lineWidth = Math.max(1, 0.16 * side)
    ctx.moveTo(0, 0)
    ctx.lineTo(side, side)
    ctx.moveTo(side, 0)
    ctx.lineTo(0, side)
    ctx.stroke()
  } else if (kind === 'grid') {
    band(0.18)
    band(0.18, true)
  } else {
    band(0.45)
  }
  return cv
}

/**
 * A fill for text of a size: "dots", "stripes", "hatch", "grid", and lines for any other kind. `scale` is the
 * surface's device pixels per unit.
 */
export const textPattern = (
  ctx: Ctx,
  kind: string,
  colour: string,
  ground: string | null | undefined,
  size: number,
  scale: number,
): CanvasPattern => {
  const cell = Math.round(Math.max(3, size * (kind === 'dots' ? 0.075 : 0.06)))
  const side = Math.max(2, Math.round(cell * scale))
  const key = `${kind} ${colour} ${ground ?? ''} ${side}`
  const pattern = ctx.createPattern(
    tiles.getOrMake(key, () => tile(kind, colour, ground, side)),
    'repeat',
  )!
  if (scale !== 1) pattern.setTransform({ a: 1 / scale, d: 1 / scale })
  return pattern
}
