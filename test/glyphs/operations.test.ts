/*
 * Checks the rules by which several animation functions for one glyph, or for one piece of a
 * glyph, are merged into a single function. Each case wraps fixed answers in functions, combines
 * them, calls the result once and compares the answer. Two shared records are recognised by
 * identity and not by content: `HIDDEN` for a glyph that is not shown and `PID` for a piece at
 * rest.
 */
import { expect, test, vi } from 'vitest'
import type { Glyph, GlyphFn, GlyphOp, PieceFn, PieceShape, PieceTransform } from '../../src/contract'
import { combineChar, combinePiece, HIDDEN, PID, PT } from '../../src/glyphs/operations'

const glyph = {} as Glyph
const piece = {} as PieceShape

test('nothing to combine is no function, and one function stays itself', () => {
  const char: GlyphFn = () => null
  const part: PieceFn = () => PID
  expect([combineChar([]), combineChar([char])]).toEqual([null, char])
  expect([combinePiece([]), combinePiece([part])]).toEqual([null, part])
})

test.each<[string, GlyphOp[], GlyphOp]>([
  [
    'offsets add up',
    [
      { dx: 1, rot: 10 },
      { dx: 2, dy: 5 },
    ],
    { dx: 3, dy: 5, rot: 10 },
  ],
  [
    'factors multiply, 0 included',
    [
      { s: 0.5, a: 0, sx: 0, sy: 3 },
      { s: 2, a: 0.5, sx: 2, sy: 0.5 },
    ],
    { s: 1, a: 0, sx: 0, sy: 1.5 },
  ],
  [
    'skew and blur add up',
    [
      { skew: 3, blur: 1 },
      { skew: 4, blur: 2 },
    ],
    { skew: 7, blur: 3 },
  ],
  [
    'the last text and colour win',
    [{ ch: 'a', color: '#111111' }, { ch: 'b' }],
    { ch: 'b', color: '#111111' },
  ],
  ['an outline stays', [{ outline: true }, { outline: false }], { outline: true }],
  ['masks overlap', [{ clipY: [-0.7, 0.2] }, { clipY: [-0.1, 0.7] }], { clipY: [-0.1, 0.2] }],
])('glyphs: %s', (_rule, ops, sum) => {
  // The neutral answer: offsets of 0 and factors of 1. Each row names only the fields that differ
  // from it.
  const still: GlyphOp = { dx: 0, dy: 0, rot: 0, s: 1, a: 1 }
  // The leading function answers null, which must count as no change and not as a hidden glyph.
  const fns = [() => null, ...ops.map((op) => () => op)]
  expect(combineChar(fns)?.(0, glyph, 1)).toEqual({ ...still, ...sum })
})

test('the first to hide a glyph ends the matter', () => {
  const later = vi.fn(() => ({ s: 2 }))
  const both = combineChar([(i) => (i === 3 ? HIDDEN : null), later])
  // The hiding function comes first, so the second must not even be called for glyph 3; for glyph
  // 4 it decides alone.
  expect(both?.(3, glyph, 9)).toBe(HIDDEN)
  expect(later).not.toHaveBeenCalled()
  expect(both?.(4, glyph, 9)).toMatchObject({ s: 2 })
  expect(combineChar([() => null, () => undefined])?.(0, glyph, 1)).toBeUndefined()
})

test.each<[string, (PieceTransform | null)[], PieceTransform | null]>([
  ['hidden once is hidden', [PT(3), null, PID], null],
  [
    'the strongest stretch wins',
    [PT(1, 2, 3, 2, 1.5, 30, 0.5), PID, PT(1, 1, 1, 2, 2.2, 90, 0.5)],
    PT(2, 3, 4, 4, 2.2, 90, 0.25),
  ],
  ['a squeeze is no stretch', [PID, PT(0, 0, 0, 1, 0.5, 45)], PT()],
])('pieces: %s', (_rule, answers, sum) => {
  const combined = combinePiece(answers.map((answer) => () => answer))
  expect(combined?.(0, 0, piece, 0, 0, glyph)).toEqual(sum)
})

test('only pieces that all answer with the shared record are at rest', () => {
  const ask = (...answers: PieceTransform[]) =>
    combinePiece(answers.map((answer) => () => answer))?.(0, 0, piece, 0, 0, glyph)
  expect(ask(PID, PID)).toBe(PID)
  // `PT()` holds neutral values but is a new record, so the result must not pass for a piece at
  // rest.
  expect(ask(PID, PT())).not.toBe(PID)
})
