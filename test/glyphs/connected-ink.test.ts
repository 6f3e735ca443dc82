/*
 * Small pictures typed as rows of marks check how ink pixels are grouped into connected parts. The
 * helper turns the rows into an alpha raster, has it divided, and writes the owner of each pixel
 * back as a letter, so expected results can be read as pictures too. Boxes and areas are compared
 * where the picture alone would not show them.
 */
import { expect, test } from 'vitest'
import { connectedInk } from '../../src/glyphs/connected-ink'

/** Solid ink is #, soft ink +. Gives back the picture with a letter for each part, in order. */
const connected = (leastArea: number, ...rows: string[]) => {
  // The number of rows is also taken as the width, so every picture must be square.
  const side = rows.length
  const alpha = Uint8Array.from(rows.join(''), (mark) => ({ '#': 255, '+': 59 })[mark] ?? 0)
  const { parts, owner } = connectedInk({ alpha, side }, leastArea)
  // A pixel without an owner gives index -1, for which the string has no letter, and so becomes a
  // dot.
  const letters = Array.from(alpha, (_, at) => 'abc'[parts.indexOf(owner(at)!)] ?? '.').join('')
  return { picture: rows.map((_, y) => letters.slice(y * side, (y + 1) * side)), parts }
}

// The soft pixel touches all three strokes. If it counted as solid they would be one part; instead
// it goes to the stroke straight below it.
test('ink connects across corners, but not through soft pixels', () => {
  const { picture } = connected(
    1,
    '.......',
    '.#...#.',
    '..#.#..',
    '...+...',
    '...#...',
    '...#...',
    '.......',
  )
  expect(picture).toEqual(['.......', '.a...b.', '..a.b..', '...c...', '...c...', '...c...', '.......'])
})

// The edge grows step by step through soft pixels: of the five beside the first part, two are
// taken. The soft pixel two rows below that part stays free because the row between is empty. Both
// areas remain 2, the count of solid pixels.
test('the soft edge follows its ink for two pixels and leaves its area alone', () => {
  const { picture, parts: found } = connected(
    1,
    '........',
    '.#+++++.',
    '.#......',
    '........',
    '.+..+##.',
    '.+......',
    '........',
    '........',
  )
  expect(picture.slice(1, 6)).toEqual(['.aaa....', '.a......', '........', '....bbb.', '........'])
  expect(found).toEqual([
    { x0: 1, y0: 1, x1: 3, y1: 2, area: 2 },
    { x0: 4, y0: 4, x1: 6, y1: 4, area: 2 },
  ])
})

test('a speck joins the nearest large part and widens it; alone it stays', () => {
  const { picture, parts: found } = connected(
    3,
    '.........',
    '.###.....',
    '.........',
    '.......#.',
    '.........',
    '.....###.',
    '.........',
    '.........',
    '.........',
  )
  expect(picture.slice(1, 6)).toEqual(['.aaa.....', '.........', '.......b.', '.........', '.....bbb.'])
  // The speck stretches the box upwards from row 5 to row 3, but its own pixel is not added to the
  // area.
  expect(found[1]).toEqual({ x0: 5, y0: 3, x1: 7, y1: 5, area: 3 })
  expect(connected(3, '...', '.#.', '...').picture).toEqual(['...', '.a.', '...'])
})
