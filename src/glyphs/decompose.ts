import type { FontKey, PieceShape } from '../contract'
import { h, mk, sid } from '../core'
import { fontCSS } from '../fonts'
import { connectedInk, type Raster } from './connected-ink'
import type { Fragment, GlyphFragment } from './fragments'

/** A stroke, radical or dot of a glyph. Lengths in em; `area` leaves out soft edges and merged specks. */
export interface GlyphPiece extends PieceShape {
  /** Counts up while the engine runs, so it depends on what was drawn before: hash with `key`. */
  id: number
  /** The same in every run: from the character and the piece's place in it. */
  key: number
  /** White, with the ink's coverage as alpha; exactly as large as the piece. */
  cv: HTMLCanvasElement
  /** Pixels of `cv` per em. */
  res: number
  /** Kept by `fragments`. */
  frags?: Fragment[]
}

export interface DecomposedGlyph {
  ch: string
  /** Pixels per em. */
  res: number
  /** Largest first; none for a glyph without ink. */
  pieces: GlyphPiece[]
  /** Kept by `fragList`. */
  frags?: (GlyphPiece | GlyphFragment)[]
}

/** The glyph in the middle of a raster with room for strokes that overhang the em. */
const rasterise = (font: FontKey | undefined, ch: string, res: number): Raster => {
  const side = Math.ceil(1.45 * res) + 2
  const ctx = mk(side, side).getContext('2d', { willReadFrequently: true })!
  ctx.font = fontCSS(font, res)
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.fillStyle = '#fff'
  ctx.beginPath()
  ctx.rect(1, 1, side - 2, side - 2)
  ctx.clip()
  ctx.fillText(ch, side / 2, side / 2)
  const pixels = ctx.getImageData(0, 0, side, side).data
  const alpha = new Uint8Array(side * side)
  for (let at = 0; at < alpha.length; at++) alpha[at] = pixels[at * 4 + 3]
  return { alpha, side }
}

let lastId = 0

/** Splits a glyph, as the font draws it, into the pieces that hang together. */
export const decompose = (font: FontKey | undefined, ch: string, res: number): DecomposedGlyph => {
  const raster = rasterise(font, ch, res)
  const { alpha, side } = raster
  const { parts, owner } = connectedInk(raster, 0.0012 * res ** 2)

  const pieces = parts.map((part): GlyphPiece => {
    const { x0, y0, x1, y1, area } = part
    const width = x1 - x0 + 1
    const height = y1 - y0 + 1
    const cv = mk(width, height)
    const ctx = cv.getContext('2d')!
    const image = ctx.createImageData(width, height)
    image.data.fill(255)
    for (let y = 0, to = 3; y < height; y++) {
      for (let at = (y0 + y) * side + x0, end = at + width; at < end; at++, to += 4) {
        image.data[to] = owner(at) === part ? alpha[at] : 0
      }
    }
    ctx.putImageData(image, 0, 0)
    return {
      id: ++lastId,
      key: 0,
      cv,
      res,
      cx: ((x0 + x1 + 1) / 2 - side / 2) / res,
      cy: ((y0 + y1 + 1) / 2 - side / 2) / res,
      w: width / res,
      h: height / res,
      area: area / res ** 2,
    }
  })
  pieces.sort((a, b) => b.area - a.area)
  for (const [place, piece] of pieces.entries()) piece.key = h(sid(ch), place)
  return { ch, res, pieces }
}
