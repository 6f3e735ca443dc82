/*
 * Checks how a piece of a glyph is broken into polygons, and how a glyph's list mixes such
 * fragments with pieces too small to break. Pieces are made by hand with only the fields that
 * matter here. The cuts must depend on the `key` of a piece and not on its `id`, so that the same
 * stroke breaks the same way each time.
 */
import { expect, test } from 'vitest'
import { fragList, fragments } from '../../src/glyphs/fragments'
import type { GlyphPiece } from '../../src/glyphs/pieces'

const piece = (w: number, h: number, key = 1, id = 1) =>
  ({ id, key, w, h, cx: 0.1, cy: 0.2, area: w * h, res: 64 }) as GlyphPiece

/**
 * The shoelace formula gives a signed area: the square (0,0), (1,0), (1,1), (0,1) gives 1, and -1
 * when walked backwards. The check for areas above 0 therefore also catches a polygon with the
 * wrong direction.
 */
const areaOf = (poly: [number, number][]) =>
  poly.reduce((sum, [x, y], i) => {
    const [nextX, nextY] = poly[(i + 1) % poly.length]
    return sum + (x * nextY - nextX * y) / 2
  }, 0)

test.each([
  [0.2, 0.1, 1],
  [0.3, 0.3, 2],
  [0.5, 0.5, 4],
])('a piece of %f x %f em breaks into %i, which fill it', (w, h, count) => {
  // Fifty keys give many different cuts, so the count and the total area are not tested on one
  // lucky break.
  for (let key = 0; key < 50; key++) {
    const parts = fragments(piece(w, h, key))
    expect(parts).toHaveLength(count)
    const areas = parts.map(({ poly }) => areaOf(poly))
    expect(Math.min(...areas)).toBeGreaterThan(0)
    expect(areas.reduce((sum, area) => sum + area)).toBeCloseTo(w * h)
  }
})

test('a stroke breaks alike, however many pieces were made before it', () => {
  expect(fragments(piece(0.5, 0.5, 7, 900))).toEqual(fragments(piece(0.5, 0.5, 7, 3)))
  expect(fragments(piece(0.5, 0.5, 8))).not.toEqual(fragments(piece(0.5, 0.5, 7)))
})

test('small pieces stay whole among the fragments, which lie where they came from', () => {
  const small = piece(0.1, 0.1, 2, 5)
  const large = piece(0.3, 0.3, 1, 4)
  const list = fragList({ ch: '心', res: 64, pieces: [large, small] })
  // The piece of 0.3 em breaks in two and the one of 0.1 em is passed on as the same object, which
  // makes three.
  expect(list).toHaveLength(3)
  expect(list[2]).toBe(small)
  for (const part of list.slice(0, 2)) {
    if (!('src' in part)) throw new Error('a large piece must break')
    expect(part).toMatchObject({ src: large, w: 0.3, h: 0.3, area: large.area / 2 })
    // `fx` and `fy` are the fragment's offset from the centre of its source, so subtracting them
    // must lead back to that centre.
    expect([part.cx - part.fx, part.cy - part.fy]).toEqual([expect.closeTo(0.1), expect.closeTo(0.2)])
  }
})
