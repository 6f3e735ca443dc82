/*
 * Checks how a window, a 16:9 shape, a pixel ratio and a cap on the height give both the size of
 * the box on the page and the resolution of the canvas. In the first row a width of 1000 allows a
 * height of 562.5; doubled that is 1125, which the cap brings down to 1080. A pixel ratio of 0
 * counts as 1.
 */
import { expect, test } from 'vitest'
import { canvasSize } from '../../host/frames/canvas-size'

const square = { width: 1000, height: 1000 }

test.each([
  {
    what: 'a full frame on a fine display',
    window: square,
    ratio: 2,
    cap: 1080,
    box: 562.5,
    pixels: [1920, 1080],
  },
  { what: 'the same at tier 3', window: square, ratio: 2, cap: 360, box: 562.5, pixels: [640, 360] },
  {
    what: 'a display coarser than the cap',
    window: square,
    ratio: 1,
    cap: 1080,
    box: 562.5,
    pixels: [1000, 563],
  },
  { what: 'no pixel ratio', window: square, ratio: 0, cap: 1080, box: 562.5, pixels: [1000, 563] },
  {
    what: 'a low window',
    window: { width: 1000, height: 90 },
    ratio: 1,
    cap: 1080,
    box: 90,
    pixels: [160, 90],
  },
  { what: 'no window yet', window: { width: 1, height: 1 }, ratio: 1, cap: 1080, box: 1, pixels: [2, 1] },
])('$what', ({ window, ratio, cap, box, pixels }) => {
  const size = canvasSize(window, 16 / 9, ratio, cap)
  expect(size.box.height).toBe(box)
  expect(size.box.width).toBeCloseTo((box * 16) / 9)
  expect([size.resolution.width, size.resolution.height]).toEqual(pixels)
})
