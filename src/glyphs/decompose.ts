/*
 * Draws one character in white, finds its connected ink and copies each part to a canvas of its
 * own, with place and size in ems from the raster's centre. The glyph cache keeps the result for
 * each font, character and resolution.
 */
import type { FontKey } from '../contract'
import { h, mk, sid } from '../core'
import { fontCSS } from '../fonts'
import { connectedInk, type Raster } from './connected-ink'
import type { DecomposedGlyph, GlyphPiece } from './pieces'

/** The glyph in the middle of a raster with room for strokes that overhang the em. */
const rasterise = (font: FontKey | undefined, ch: string, res: number): Raster => {
  const side = Math.ceil(1.45 * res) + 2
  const ctx = mk(side, side).getContext('2d', { willReadFrequently: true })!
  ctx.font = fontCSS(font, res)
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.fillStyle = '#fff'
  // The clip keeps the outermost pixels empty: the flood fill reads neighbours without checking
  // bounds.
  ctx.beginPath()
  ctx.rect(1, 1, side - 2, side - 2)
  ctx.clip()
  ctx.fillText(ch, side / 2, side / 2)
  const pixels = ctx.getImageData(0, 0, side, side).data
  const alpha = new Uint8Array(side * side)
  for (let at = 0; at < alpha.length; at++) alpha[at] = pixels[at * 4 + 3]
  return { alpha, side }
}

/**
 * Tinted sprites are cached by this id, so it must not repeat.
 */
let lastId = 0

/** Splits a glyph, as the font draws it, into the pieces that hang together. */
export const decompose = (font: FontKey | undefined, ch: string, res: number): DecomposedGlyph => {
  const raster = rasterise(font, ch, res)
  const { alpha, side } = raster
  // The limit grows with the raster's area: at 64 pixels per em it is about 4.9, so parts under 5
  // pixels join a larger one.
  const { parts, owner } = connectedInk(raster, 0.0012 * res ** 2)

  // Largest first, since the place goes into the key that seeds how a piece breaks.
  parts.sort((a, b) => b.area - a.area)
  const pieces = parts.map((part, place): GlyphPiece => {
    const { x0, y0, x1, y1, area } = part
    const width = x1 - x0 + 1
    const height = y1 - y0 + 1
    const cv = mk(width, height)
    const ctx = cv.getContext('2d')!
    const image = ctx.createImageData(width, height)
    const { data } = image
    data.fill(255)
    for (let y = 0, to = 3; y < height; y++) {
      for (let at = (y0 + y) * side + x0, end = at + width; at < end; at++, to += 4) {
        // Bounding boxes can overlap, so another part's ink is left transparent here.
        data[to] = owner(at) === part ? alpha[at] : 0
      }
    }
    ctx.putImageData(image, 0, 0)
    return {
      id: ++lastId,
      key: h(sid(ch), place),
      cv,
      res,
      cx: ((x0 + x1 + 1) / 2 - side / 2) / res,
      cy: ((y0 + y1 + 1) / 2 - side / 2) / res,
      w: width / res,
      h: height / res,
      area: area / res ** 2,
    }
  })
  return { ch, res, pieces }
}
