/*
 * Checks how contours turns a square grid of numbers into lines along a level, with crossings
 * interpolated between neighbouring values.
 */
import { expect, test } from 'vitest'
import { contours } from '../../src/packs/backdrops-and-cameras/contours'

/**
 * Each digit is one value, row by row; spaces merely separate the rows.
 */
const field = (rows: string) => Float32Array.from(rows.replace(/\s/g, ''), Number)

test('a hill is ringed by one line that closes', () => {
  const [ring, ...more] = contours(field('0000 0220 0220 0000'), 4, 1)
  expect(more).toEqual([])
  expect(ring).toHaveLength(9)
  // Eight crossings surround the four high values, and the first is repeated to close the ring.
  expect(ring[0]).toEqual(ring[8])
  // Half way between 0 in column 0 and 2 in column 1, where the level 1 is met.
  expect(ring).toContainEqual([0.5, 1])
})

test('a line that leaves the field ends at its border', () => {
  // From 0 to 4 the level 1 is reached after a quarter, hence 1.25.
  expect(contours(field('004 004 004'), 3, 1)).toEqual([
    [
      [1.25, 0],
      [1.25, 1],
      [1.25, 2],
    ],
  ])
})

test('of a saddle, the two corners above the level are cut off; what just reaches it lies below', () => {
  expect(contours(field('20 02'), 2, 1)).toEqual([
    [
      [0, 0.5],
      [0.5, 0],
    ],
    [
      [0.5, 1],
      [1, 0.5],
    ],
  ])
  // Values equal to the level do not count as above it, so no line arises.
  expect(contours(field('11 11'), 2, 1)).toEqual([])
})
