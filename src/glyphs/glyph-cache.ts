import type { FontKey } from '../contract'
import { cache, lasting, MIB, mk, pictureCache, shrink, surfaceBytes } from '../core'
import { onLangChange } from '../fonts'
import { decompose } from './decompose'
import type { DecomposedGlyph, GlyphPiece } from './pieces'

const pieceBytes = ({ pieces }: DecomposedGlyph) =>
  pieces.reduce((sum, piece) => sum + surfaceBytes(piece.cv), 256)

const map = lasting(
  cache<string, DecomposedGlyph>(1800, 96 * MIB, pieceBytes, ({ pieces }) => {
    for (const piece of pieces) shrink(piece.cv)
  }),
)
const tint = lasting(pictureCache(8192, 96 * MIB))

/** Glyphs split into their pieces, and the pieces in the colours they were drawn in. */
export const glyphs = {
  map,
  tint,
  /** The finest raster, in pixels per em. */
  maxRes: 512,

  /** Pixels per em of the raster for a glyph that is drawn `px` device pixels high. */
  bucket(px: number): number {
    let res = 64
    while (res < px && res < glyphs.maxRes) res *= 2
    return res
  },

  get(font: FontKey | undefined, ch: string, px: number): DecomposedGlyph {
    const res = glyphs.bucket(px)
    return map.getOrMake(`${font}|${ch}|${res}`, () => decompose(font, ch, res))
  },

  sprite(piece: GlyphPiece, colour: string): HTMLCanvasElement {
    if (colour === '#ffffff' || colour === '#fff') return piece.cv
    return tint.getOrMake(`${piece.id}|${colour}`, () => {
      const cv = mk(piece.cv.width, piece.cv.height)
      const ctx = cv.getContext('2d')!
      ctx.drawImage(piece.cv, 0, 0)
      ctx.globalCompositeOperation = 'source-in'
      ctx.fillStyle = colour
      ctx.fillRect(0, 0, cv.width, cv.height)
      return cv
    })
  },

  clear() {
    map.clear()
    tint.clear()
  },
}

// A key's face, and with it the shape of its glyphs, hangs on the lyric's language.
onLangChange(glyphs.clear)
