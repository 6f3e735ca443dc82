/*
 * Checks the arithmetic under the planner with worked values: frame sizes, time steps, lengths of
 * entrances and exits, and the units of a line. `groupIntoUnits` decides how many units a text has
 * and weighs them, and `boundsOf` shares out a stretch of time by those weights, moving the inner
 * bounds to near beats.
 */
import { describe, expect, it, test } from 'vitest'
import * as T from '../../src'
import { durs } from '../../src/planner/durations'
import { boundsOf, groupIntoUnits, weighed } from '../../src/planner/units-and-times'

// `res` is the shorter side, and 0 keeps the design size. `constructor` is a name that plain
// objects inherit, so it must not pass for a known aspect; it falls back to 16:9.
test.each([
  ['16:9', 1080, [1920, 1080], [1920, 1080]],
  ['constructor', 720, [1920, 1080], [1280, 720]],
  ['4:5', 1080, [1440, 1800], [1080, 1350]],
  ['21:9', 0, [2520, 1080], [2520, 1080]],
  ['16:9', 1000, [1920, 1080], [1778, 1000]],
])('%s at %i', (aspect, res, design, output) => {
  expect(T.designSize(aspect)).toEqual(design)
  expect(T.outputSize({ aspect, res })).toEqual(output)
})

// A `koma` of its own wins over `onTwos`, and null counts as not given. With 0 the step is one
// frame, or 1/24 s if the frame rate is 0 too.
test.each([
  [{}, 60, 12, 1 / 12],
  [{ onTwos: false }, 30, 0, 1 / 30],
  [{ koma: 8, onTwos: false }, 60, 8, 1 / 8],
  [{ koma: 0 }, 0, 0, 1 / 24],
  [{ koma: null }, 60, 12, 1 / 12],
])('%o at %i frames a second', (fx, fps, koma, step) => {
  expect([T.komaOf(fx), T.stepDur(fx, fps)]).toEqual([koma, step])
})

// The second row is squeezed: both lengths together are 0.368 s, which is 92% of 0.4.
test.each([
  ['blur', 'blur', 1, 4, 0.36, 0.3],
  ['blur', 'explode', 0.4, 4, 0.1345, 0.2335],
  ['type', 'blur', 2, 10, 0.65, 0.55],
  ['cut', 'cut', 2, 10, 0.12, 0],
  ['cut', 'cut', 0, 0, 0, 0],
])('%s and %s on a cut of %f s with %i glyphs', (enter, exit, dur, n, inDur, outDur) => {
  const lengths = durs(enter, exit, dur, n)
  expect(lengths[0]).toBeCloseTo(inDur, 4)
  expect(lengths[1]).toBeCloseTo(outDur, 4)
})

describe('units of a line', () => {
  const chunks = ['夜明けの', '色を', '覚えて', 'いる', '君と', '僕は']
  const text = chunks.join('')
  const cutting = { span: 4, density: 0.55, own: {}, kime: false, centerFree: false }
  const say = (said: ReturnType<typeof groupIntoUnits>) =>
    said.map((unit) => unit.text + (unit.recap ? '!' : ''))

  // There are six chunks, so the seventh unit is the recap, and 9 or 12 units need chunks to be
  // parted. A number asked for is rounded down, and it wins over the pairing for two sides.
  test.each<[string, Partial<Parameters<typeof groupIntoUnits>[2]>, number]>([
    ['as many as it has time for', {}, 5],
    ['the whole line once more when there is time left', { span: 20 }, 7],
    ['one for an instant', { span: 0 }, 1],
    ['two chunks for each of two sides', { span: 20, centerFree: true }, 3],
    ['one when it lands hard', { kime: true }, 1],
    ['one when asked for', { own: { single: true } }, 1],
    ['exactly so many', { own: { cuts: 9.9 }, centerFree: true }, 9],
    ['twelve at most', { own: { cuts: 20 } }, 12],
    ['less than one is no number', { own: { cuts: 0.5 } }, 5],
  ])('%s', (_what, given, count) => {
    const units = groupIntoUnits(text, chunks, { ...cutting, ...given })
    expect(units).toHaveLength(count)
    expect(units.map((unit) => (unit.recap ? '' : unit.text)).join('')).toBe(text)
  })

  it('gives a recap a quarter more than the mean', () => {
    const units = groupIntoUnits('色を覚えて', ['色を', '覚えて'], { ...cutting, span: 10, density: 1 })
    expect(say(units)).toEqual(['色を', '覚えて', '色を覚えて!'])
    // The two units weigh 3.6 and 4.6, a mean of 4.1, so the recap weighs 5.125.
    expect(units[2].weight).toBeCloseTo((1.25 * (3.6 + 4.6)) / 2)
  })

  const units = weighed(['あ', 'い', 'う'].map((kana) => ({ text: kana, recap: false })))
  // In the second row the even bounds are 1.125 and 2.25. Beats 1 and 1.25 are equally near the
  // first, and 2.13 is 0.12 from the second; 0.14 is already too far in the third row. In the last
  // the minimum leaves the final unit only 0.06 s.
  test.each([
    ['by weight', 0, 3, [], [0, 1, 2, 3]],
    ['on near beats, the earlier of two', 0, 3.375, [1, 1.25, 2.13], [0, 1, 2.13, 3.375]],
    ['not on beats farther off', 0, 3, [0.86, 2.14], [0, 1, 2, 3]],
    ['0.22 s apart where they can', 0, 0.5, [], [0, 0.22, 0.44, 0.5]],
  ])('ends units %s', (_what, start, end, beats, bounds) => {
    expect(boundsOf(units, start, end, beats).map((t) => Number(t.toFixed(4)))).toEqual(bounds)
  })
})
