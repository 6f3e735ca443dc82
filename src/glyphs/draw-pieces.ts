import type { DrawEnv, Glyph, PieceTransform, TextItem } from '../contract'
import { DEG, saved } from '../core'
import { fragList } from './fragments'
import { glyphs } from './glyph-cache'
import { PID } from './operations'
import type { GlyphFragment, GlyphPiece } from './pieces'

type Flying = GlyphPiece | GlyphFragment

/** A part, its centre in the item, and where the piece function puts it. */
interface Placed {
  part: Flying
  ox: number
  oy: number
  move?: PieceTransform | null
}

/** Paints a piece, or the part of it that a fragment shows, about the origin; one unit is a raster pixel. */
const paint = (ctx: CanvasRenderingContext2D, part: Flying, colour: string) => {
  const piece = 'src' in part ? part.src : part
  const { cv, res } = piece
  let x = -cv.width / 2
  let y = -cv.height / 2
  if ('src' in part) {
    const { poly, fx, fy } = part
    ctx.beginPath()
    for (const [px, py] of poly) ctx.lineTo((px - fx) * res, (py - fy) * res)
    ctx.clip()
    x -= fx * res
    y -= fy * res
  }
  ctx.drawImage(glyphs.sprite(piece, colour), x, y)
}

/**
 * Draws a glyph piece by piece, each where the item's piece function puts it. Returns false, with nothing
 * drawn, when all are at rest: the glyph is then better drawn as text.
 *
 * (x, y) is the glyph's centre in the item, `rot` and the scales are its total turn and scale, and `px` is
 * its size in device pixels.
 */
export const drawPieces = (
  env: DrawEnv,
  it: TextItem,
  g: Glyph,
  ch: string,
  x: number,
  y: number,
  rot: number,
  scaleX: number,
  scaleY: number,
  colour: string,
  alpha: number,
  px: number,
): boolean => {
  const glyph = glyphs.get(it.font, ch, px)
  const parts = it.shatter ? fragList(glyph) : glyph.pieces
  const cos = Math.cos(rot * DEG)
  const sin = Math.sin(rot * DEG)

  const placed: Placed[] = []
  let resting = true
  for (const part of parts) {
    const dx = part.cx * it.size * scaleX
    const dy = part.cy * it.size * scaleY
    const ox = x + dx * cos - dy * sin
    const oy = y + dx * sin + dy * cos
    const move = it.pieceFn?.(g.i, placed.length, part, ox, oy, g)
    if (move !== PID) resting = false
    placed.push({ part, ox, oy, move })
  }
  if (resting) return false

  const { ctx } = env
  for (const { part, ox, oy, move } of placed) {
    if (!move || move.a <= 0.003) continue
    saved(ctx, () => {
      ctx.translate(ox + move.dx, oy + move.dy)
      if (move.st !== 1) {
        ctx.rotate(move.sdir * DEG)
        ctx.scale(move.st, 1 / Math.sqrt(move.st))
        ctx.rotate(-move.sdir * DEG)
      }
      ctx.rotate((rot + move.rot) * DEG)
      const k = (it.size / glyph.res) * move.s
      ctx.scale(scaleX * k, scaleY * k)
      ctx.globalAlpha = alpha * move.a
      paint(ctx, part, colour)
    })
  }
  return true
}
