/*
 * Checks the lookups that need no canvas: which cut or beat a time belongs to, and which old glyph
 * a new one grows from.
 */
import { expect, test } from 'vitest'
import type { Cut, GlyphLogEntry, Plan } from '../../src/contract'
import { beatAt, cutAt, prevBeat } from '../../src/render'
import { pairGlyphs } from '../../src/render/morph'

const cuts = [
  { start: 1, end: 9 },
  { start: 2, end: 3 },
  { start: 3, end: 4 },
] as Cut[]

// The cut that started last decides alone, and its end is exclusive: at 3 the second cut has ended
// and the third begins.
test.each([
  [0.9, null],
  [1, 0],
  [2, 1],
  [3, 2],
  [4, null], // the long cut still runs, but a later one has ended
])('the cut at %d', (t, index) => {
  expect(cutAt({ cuts } as Plan, t)).toBe(index === null ? null : cuts[index])
})

// A beat lasts until the next one, and the last borrows the length before it, here 4 - 2 = 2. A
// lone beat gets 0.5, and a gap of 0.1 is raised to 0.2.
test.each([
  [[1, 2, 4], 0.5, null],
  [[1, 2, 4], 2.5, { since: 0.5, len: 2, index: 1 }],
  [[1, 2, 4], 5, { since: 1, len: 2, index: 2 }],
  [[1], 1, { since: 0, len: 0.5, index: 0 }],
  [[1, 1.1], 1, { since: 0, len: 0.2, index: 0 }],
  [[], 1, null],
])('the beat of %j at %d', (beats, t, beat) => {
  expect(beatAt(beats, t)).toEqual(beat)
  expect(prevBeat(beats, t)).toBe(beat ? beats[beat.index] : null)
})

test('a morph pairs each new glyph with the first old one of its kind that is free', () => {
  const glyphs = (text: string) => [...text].map((ch, px) => ({ ch, px }) as GlyphLogEntry)
  // Here px holds the position in the text, so い comes from 2, あ from 0, and the second あ is left
  // over.
  const { leaving, arriving } = pairGlyphs(glyphs('ああい'), glyphs('いうあ'))
  expect(arriving.map(({ from }) => from?.px)).toEqual([2, undefined, 0])
  expect(leaving.map(({ px }) => px)).toEqual([1])
})
