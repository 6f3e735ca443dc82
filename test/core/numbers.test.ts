/*
 * Checks the number helpers: clamping and interpolation, easing curves, hashes and the values
 * derived from them, and smooth noise. Exact hash values are written down, so any change to the
 * hashing shows up here at once.
 */
import { describe, expect, it, test } from 'vitest'
import { clamp, E, h, inv, noise1, pick, r, rr, rs, sid, smooth } from '../../src/core'

test('interpolation guards its ends', () => {
  // NaN passes through clamp instead of becoming one of the ends.
  expect([clamp(5), clamp(-1), clamp(0.3, 0.5, 2), clamp(Number.NaN)]).toEqual([1, 0, 0.5, Number.NaN])
  // Equal ends give 0 rather than a division by zero.
  expect(inv(2, 2, 9)).toBe(0)
  // The last case has its ends reversed: 0.25 on the way from 1 to 0 is 0.75, and 3 * 0.75² - 2 *
  // 0.75³ is 0.84375.
  expect([smooth(1, 3, 0), smooth(1, 3, 2), smooth(1, 3, 4), smooth(1, 0, 0.25)]).toEqual([
    0, 0.5, 1, 0.84375,
  ])
})

describe('easing', () => {
  it.each(Object.entries(E))('%s runs from exactly 0 to exactly 1', (_name, ease) => {
    // Compared with === because toBe(0) would reject -0.
    for (const x of [-3, -1e-9, 0]) expect(ease(x) === 0).toBe(true)
    for (const x of [1, 1 + 1e-9, 7]) expect(ease(x)).toBe(1)
    // A step of 0.001 may move the curve by less than 0.02, which rules out jumps where two halves
    // of a curve meet.
    for (let x = 0; x < 1; x += 0.001) expect(Math.abs(ease(x + 0.001) - ease(x))).toBeLessThan(0.02)
  })

  it('keeps the ends of outBack at every overshoot', () => {
    for (let s = 0; s < 4; s += 0.01) expect([E.outBack(0, s), E.outBack(1, s)]).toEqual([0, 1])
  })

  it.each([
    ['inQuad', 0.25, 0.0625],
    ['outQuad', 0.25, 0.4375],
    ['inCubic', 0.5, 0.125],
    ['outCubic', 0.5, 0.875],
    ['inOutCubic', 0.25, 0.0625],
    ['inOutCubic', 0.75, 0.9375],
    ['outExpo', 0.1, 0.5],
    ['inExpo', 0.9, 0.5],
    ['inOutExpo', 0.45, 0.25],
    ['inOutExpo', 0.55, 0.75],
    ['outBack', 0.563, 1.121],
    ['outElastic', 0.135, 1.373],
    ['inOutSine', 0.25, 0.1464],
  ] as const)('%s(%f) is %f', (name, x, y) => {
    expect(E[name](x)).toBeCloseTo(y, 3)
  })
})

describe('hashing', () => {
  it.each([
    [[], 0x6d9b65bc],
    [[0, 0, 0, 0, 0], 0x6d9b65bc],
    [[1], 0x55bbb088],
    [[1, 2, 3, 4, 5], 0x86555fc2],
    [[-1], 0xa3c82476],
    [[2 ** 32 - 1], 0xa3c82476],
    [[Number.NaN, Number.POSITIVE_INFINITY], 0x6d9b65bc],
  ])('h(%j) is %i', (keys, value) => {
    // Keys left out count as 0, and so do NaN and infinity. Keys are taken as 32 bits, which makes
    // -1 and 2 ** 32 - 1 the same.
    expect(h(...keys)).toBe(value)
  })

  it('truncates every key toward zero', () => {
    for (let slot = 0; slot < 5; slot++) {
      // Puts the key under test in one of the five places, with 7 in those before it, so each
      // place is checked.
      const keys = (key: number) => Array.from({ length: slot + 1 }, (_, i) => (i === slot ? key : 7))
      expect(h(...keys(2.9))).toBe(h(...keys(2)))
      expect(h(...keys(-2.9))).toBe(h(...keys(-2)))
      expect(h(...keys(-5))).toBe(h(...keys(2 ** 32 - 5)))
      expect(h(...keys(2))).not.toBe(h(...keys(3)))
    }
  })

  it('scales one hash to its ranges', () => {
    const unit = h(4, 5, 6) / 2 ** 32
    // All of them scale the same unsigned hash: r to 0..1, rs to -1..1, rr to its two bounds.
    expect([r(4, 5, 6), rs(4, 5, 6), rr(10, 30, 4, 5, 6)]).toEqual([unit, 2 * unit - 1, 10 + 20 * unit])
    expect(pick('春夏秋冬', 4, 5, 6)).toBe('春夏秋冬'[Math.floor(unit * 4)])
  })

  it.each([
    ['', 2166136261],
    ['a', 0xe40c292c],
    ['foobar', 0xbf9cf968],
    ['あ', 0xc7252b85],
  ])('sid(%j) is %i, cached or not', (text, value) => {
    expect([sid(text), sid(text)]).toEqual([value, value])
  })

  it('makes noise that passes through the hashes at whole numbers, also below 0', () => {
    expect(noise1(3, 8)).toBe(rs(8, 3))
    // -0.5 lies between -1 and 0, so the whole part must be rounded down; truncating would give 0
    // and the wrong neighbours.
    expect(noise1(-0.5, 8)).toBeCloseTo((rs(8, -1) + rs(8, 0)) / 2, 12)
    expect(noise1(2 - 1e-9, 8)).toBeCloseTo(noise1(2, 8), 6)
  })
})
