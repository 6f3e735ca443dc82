/*
 * Checks how `completeParams` fills up a params record. It compares the record with what the
 * recipes plan, and takes what is lacking or of the wrong type from the fallback.
 */
import { expect, test } from 'vitest'
import type { Params, Rng } from '../src/contract'
import { completeParams, MIDDLE } from '../src/params'

const shapes = {
  plan: (rng: Rng) => ({
    shape: rng.pick(['round', 'square']),
    font: rng.pick(['mincho', 'gothic_bold']),
    size: rng.range(2, 4),
    text: 'anything',
  }),
}
/**
 * The fallback is planned with `MIDDLE` in place of a seeded rng, so it does not vary: the first
 * word of each list here, and 3 between 2 and 4.
 */
const whole = (given: Params) => completeParams(shapes, given, () => shapes.plan(MIDDLE))

test.each<[string, Params, Params]>([
  ['of no recipe', {}, { shape: 'round', font: 'mincho', size: 3, text: 'anything' }],
  ['of its own, whole', { shape: 'square', font: 'dela', size: 9, text: '' }, { shape: 'square', size: 9 }],
  ['of its own, in part', { shape: 'square', font: 'dela' }, { shape: 'square', font: 'dela', size: 3 }],
  ['with a word that is never planned', { shape: 'quiet' }, { shape: 'quiet', size: 3 }],
  ['of another type', { shape: 7, size: 'large' }, { shape: 'round', size: 3 }],
  ['with a broken number', { shape: 'square', size: Number.NaN }, { shape: 'square', size: 3 }],
])('params %s', (_of, given, expected) => {
  expect(whole(given)).toMatchObject(expected)
  // `toBe` asks for the same object, not just an equal one.
  expect(whole(given), 'the same record, the same answer').toBe(whole(given))
})
