/*
 * Checks how strongly accents are painted, at which moments they are drawn and which character of
 * a lyric is picked. The tests shoot a small stage and read back a pixel, a list of times or a
 * returned value.
 */
import { expect, test } from 'vitest'
import type { DecorEntry, DecorParams, DrawEnv } from '../../src/contract'
import { type Accent, accentsOf, Brush, box, lyricBoxes, lyricChar } from '../../src/kit'
import { SCALE, shoot } from '../motion/stage'

/** The alpha that a brush leaves in the middle of the frame. */
const left = (paint: (brush: Brush) => void, pass?: DrawEnv['pass']) => {
  const { pixels } = shoot({}, 1, (env) => paint(new Brush(env, 0.5, { size: 16 })), pass)
  // The alpha byte of the pixel at 960, 540, with four bytes to a pixel. square covers that point,
  // reaching from 900 to 1020 and from 500 to 580.
  return pixels[4 * (540 * SCALE * 1920 * SCALE + 960 * SCALE) + 3] / 255
}
const square = [900, 500, 120, 80] as const
const withoutPlace = (brush: Brush) => brush.faintUnless(false).rects([square], '#FFFFFF')

// The brush starts at 0.5: times 0.4 gives 0.2, times 3 is cut to 1, and without a place 0.5 x
// 0.35 gives 0.175.
test.each<[what: string, alpha: number, paint: (brush: Brush) => void, pass?: DrawEnv['pass']]>([
  ['is part of the accent', 0.2, (brush) => brush.rects([square], '#FFFFFF', 0.4)],
  ['never passes 1', 1, (brush) => brush.rects([square], '#FFFFFF', 3)],
  ['does not add up in one call', 0.5, (brush) => brush.rects([square, square], '#FFFFFF')],
  ['is less without a place', 0.175, withoutPlace],
  ['is none in ghost passes', 0, (brush) => brush.rects([square], '#FFFFFF'), 'A'],
  ['is there for what leaves ghosts', 0.5, (b) => b.rects([square], '#FFFFFF', 1, { ghosts: true }), 'A'],
])('the alpha of a shape %s', (_what, alpha, paint, pass) => {
  expect(left(paint, pass)).toBeCloseTo(alpha, 2)
})

/** The moments, on its own clock, at which an accent is drawn in a cut of 4 seconds. */
const moments = (accent: Partial<Accent>, inDur: number, pass?: DrawEnv['pass']) => {
  const seen: number[] = []
  const kind = accentsOf({ boxOf: lyricBoxes() })
  const draw: Accent['draw'] = ({ lt }) => void seen.push(lt)
  const entry: DecorEntry = kind({ name: '印', layer: 'front', draw, ...accent })
  // Times on both sides of the cut's start and end: 0 and 3.9 can be drawn, -0.1 and 4 are not.
  for (const lt of [-0.1, 0, 0.2, 0.5, 3.9, 4]) {
    shoot({ inDur }, lt, (env) => entry.draw(env, box(0, 0, 9, 9), {} as DecorParams), pass)
  }
  return seen.map((lt) => Math.round(100 * lt) / 100)
}

test('accents draw while the cut lasts; some wait for the lyric, some leave ghosts', () => {
  expect(moments({}, 0.3)).toEqual([0, 0.2, 0.5, 3.9])
  expect(moments({ settles: true }, 0.3)).toEqual([0.02, 0.32, 3.72])
  // The wait does not grow in step with the entrance: it is 0.18 s for an entrance of 0.3, where
  // 0.2 became 0.02, but only 0.35 s for one of 2, where 0.5 becomes 0.15.
  expect(moments({ settles: true }, 2)).toEqual([0.15, 3.55])
  expect(moments({}, 0.3, 'A')).toEqual([])
  expect(moments({ ghosts: true }, 0.3, 'A')).toEqual([0, 0.2, 0.5, 3.9])
})

test.each([
  ['あの夜、', /夜/],
  ['ーあ、', /あ/],
  ['사랑…', /[사랑]/],
  ['、。 …', /^$/],
])('the character of %s', (text, expected) => {
  // Several salts are tried, as the pick may change with them. Punctuation and the long sound mark
  // are passed over, and a text of nothing but marks gives an empty string.
  for (let salt = 0; salt < 9; salt++) {
    const { result } = shoot({ text }, 0, ({ cut }) => lyricChar(cut, salt))
    expect(result).toMatch(expected)
  }
})
