/*
 * Pins how far a cut's weight has grown at a given time, and the CSS font that growth yields.
 */
import { expect, test } from 'vitest'
import type { Cut } from '../../src/contract'
import { varFontCSS, weightNow } from '../../src/text/weight-growth'

// Halfway to 1.4 s, 0.875 fits an ease-out, 1 − 0.5³; the start is 0.001, not zero.
test.each([
  [4, 0, 0.001],
  [4, 0.7, 0.875],
  [4, 1.4, 1],
  [0.2, 0.5, 1],
])('a cut of %d s has grown after %d s to %d', (dur, ltb, grown) => {
  expect(weightNow({ cut: { dur } as Cut, ltb })).toBeCloseTo(grown, 3)
})

test('a mincho grows as a serif, any other face as a sans', () => {
  expect(varFontCSS('tokumin', 12, 0.5)).toMatch(/^550 12\.00px "Noto Serif JP",.+,serif$/)
  expect(varFontCSS('brush', 12, 0.001)).toMatch(/^101 12\.00px "Noto Sans JP",/)
  // Plain objects inherit `constructor`, so a bare lookup by face name would find a function here.
  expect(varFontCSS('constructor', 12, 1)).toBe('900 12.00px "Noto Sans JP",sans-serif')
})
