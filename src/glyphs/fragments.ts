import { rs } from '../core'
import type { DecomposedGlyph, Fragment, GlyphFragment, GlyphPiece, Polygon } from './pieces'

/** What lies on one side (`sign` 1 or -1) of the line with normal (nx, ny) at distance d0 from the origin. */
export const clipHalf = (poly: Polygon, nx: number, ny: number, d0: number, sign: number): Polygon => {
  const kept: Polygon = []
  for (const [i, a] of poly.entries()) {
    const b = poly[(i + 1) % poly.length]
    const da = sign * (nx * a[0] + ny * a[1] - d0)
    const db = sign * (nx * b[0] + ny * b[1] - d0)
    if (da >= 0) kept.push(a)
    if (da >= 0 === db >= 0) continue
    const t = da / (da - db)
    kept.push([a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t])
  }
  return kept
}

const withCentre = (poly: Polygon): Fragment => ({
  poly,
  cx: poly.reduce((sum, [x]) => sum + x, 0) / poly.length,
  cy: poly.reduce((sum, [, y]) => sum + y, 0) / poly.length,
})

/**
 * Splits a piece along its grain, into up to four splinters. A stroke breaks alike in every item, run and
 * order of frames.
 */
export const fragments = (piece: GlyphPiece): Fragment[] => {
  if (piece.frags) return piece.frags
  const { w, h, key } = piece
  const length = Math.max(w, h)
  const cuts = length > 0.42 ? 2 : length > 0.2 ? 1 : 0
  let parts = [
    withCentre([
      [-w / 2, -h / 2],
      [w / 2, -h / 2],
      [w / 2, h / 2],
      [-w / 2, h / 2],
    ]),
  ]
  for (let cut = 0; cut < cuts; cut++) {
    const angle = (w > h ? Math.PI / 2 : 0) + rs(key, cut) * 0.5
    const nx = Math.cos(angle)
    const ny = Math.sin(angle)
    const shift = rs(key, cut, 7) * 0.12 * length
    parts = parts.flatMap(({ poly, cx, cy }) => {
      const d0 = nx * cx + ny * cy + shift
      return [clipHalf(poly, nx, ny, d0, 1), clipHalf(poly, nx, ny, d0, -1)]
        .filter((half) => half.length > 2)
        .map(withCentre)
    })
  }
  piece.frags = parts
  return parts
}

/** A glyph's pieces with the larger ones broken. */
export const fragList = (glyph: DecomposedGlyph): (GlyphPiece | GlyphFragment)[] => {
  if (glyph.frags) return glyph.frags
  const list: (GlyphPiece | GlyphFragment)[] = []
  for (const src of glyph.pieces) {
    const parts = fragments(src)
    if (parts.length < 2) {
      list.push(src)
      continue
    }
    for (const { poly, cx, cy } of parts) {
      const { w, h } = src
      const area = src.area / parts.length
      list.push({ src, poly, fx: cx, fy: cy, cx: src.cx + cx, cy: src.cy + cy, w, h, area })
    }
  }
  glyph.frags = list
  return list
}
