/*
 * Checks how the layers of an imported scene look, by drawing a frame and reading single pixels.
 * draw puts its layers into a scene pack, sets that in place of the one before and shoots a cut
 * that uses it; at does so for one layer and reads one pixel. A watch on console.warn runs through
 * the tests and is judged by the last.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { setSorvaneScenePack } from '../../host/scene-packs/scene-packs'
import { H, shoot, song, W } from '../render/small-song'

const warn = vi.spyOn(console, 'warn')
beforeAll(() => warn.mockClear())

/** The frame with these layers behind it, a second after they began to arrive. */
const draw = (...layers: object[]) => {
  setSorvaneScenePack({ schemaVersion: 1, scenes: [{ id: 'sea', title: '海', layers }] })
  const cut = { bg: 'ondelImported_sea', bgP: { seed: 3 }, params: { x: 0, y: 60 } }
  return shoot(song([{ ...cut, end: 9 }]), 1)
}

const middle = { x: 0.5, y: 0.4, rotation: 0, opacity: 1, color: 'accent' }
const ACCENT = [255, 204, 0, 255]
const GROUND = [0, 0, 0, 255]
const at = (layer: object, x = W / 2, y = 0.4 * H) => draw(layer).at(Math.round(x), Math.round(y))

// Odd values here are still drawn: a radius of -0.1 covers the middle as 0.1 does, an opacity of 7
// shows as full, and a colour left out or unknown comes out as the accent.
test.each([
  { type: 'circle', radius: 0.1 },
  { type: 'circle', radius: -0.1 },
  { type: 'ellipse', width: 0.2, height: 0.2 },
  { type: 'rect', width: 0.2, height: 0.2 },
  { type: 'rect', width: 0.2, height: 0.2, color: undefined },
  { type: 'rect', width: 0.2, height: 0.2, color: 'constructor' },
  { type: 'rect', width: 0.2, height: 0.2, color: '#FFCC00', opacity: 7 },
  { type: 'rect', width: 0.2, height: 0.2, color: 'transparent', stroke: 'accent', strokeWidth: 0.5 },
  { type: 'line', width: 0.2, height: 0, strokeWidth: 0.1, color: 'bg', stroke: 'accent' },
  {
    type: 'polygon',
    points: [
      [-0.1, -0.1],
      [0.1, -0.1],
      [0, 0.2],
    ],
  },
  { type: 'text', text: '██', fontSize: 0.5, y: 0.6 },
  { type: 'particles', count: 1e12, radius: 0.1, width: 0.3, height: 0.3 },
])('$type is drawn: %o', (layer) => {
  expect(at({ ...middle, ...layer }, W / 2 + 2)).toEqual(ACCENT)
})

const square = { ...middle, type: 'rect', width: 0.2, height: 0.2 }

test.each([
  { ...square, width: undefined },
  { ...square, x: Number.NaN },
  { ...square, opacity: '1' },
  { ...square, motion: { speed: Number.POSITIVE_INFINITY } },
  { ...square, stroke: 'accent' },
  { ...square, type: 'constructor' },
  { ...middle, type: 'polygon', points: [[0, 0], [1], 'ab'] },
  { ...middle, type: 'polygon', points: 'everywhere' },
  { ...middle, type: 'text', text: { length: 4 }, fontSize: 0.5 },
  null,
])('is passed over, and harms no other layer: %o', (layer) => {
  expect(at(layer as object)).toEqual(GROUND)
  // The broken layer comes first, so a failure that ended the drawing would lose the square after
  // it.
  expect(draw(layer as object, square).at(W / 2, 0.4 * H)).toEqual(ACCENT)
})

test('layers drift and turn by their own clocks', () => {
  const beside = { ...square, width: 0.1, height: 0.1 }
  // The frame is taken one second in, so a speed of pi / 2 reaches the same point as a phase of pi
  // / 2: the full floatX, from 0.5 W to 0.75 W.
  expect(at({ ...beside, motion: { phase: Math.PI / 2, floatX: 0.25 } }, 0.75 * W)).toEqual(ACCENT)
  expect(at({ ...beside, motion: { speed: Math.PI / 2, floatX: 0.25 } }, 0.75 * W)).toEqual(ACCENT)
  const bar = { ...square, width: 0.02, height: 0.6 }
  // Upright, the bar ends short of 20 pixels from the middle; a quarter turn in one second lays it
  // across that point.
  expect(at(bar, W / 2 + 20)).toEqual(GROUND)
  expect(at({ ...bar, motion: { spin: Math.PI / 2 } }, W / 2 + 20)).toEqual(ACCENT)
})

// Has to stay last, as it looks back on the calls made during the tests above.
test('nothing of all this failed', () => expect(warn).not.toHaveBeenCalled())
