/*
 * Tests how an item is cut into bands across and down, and the box that they are laid about. The
 * item brings its measured size of 200 by 100 in `_m`, and the environment is an empty object, so
 * no canvas or font is needed.
 */
import { expect, test } from 'vitest'
import type { DrawEnv, GlyphLayout, TextItem } from '../../src/contract'
import { itemBands, itemVBands } from '../../src/text/bands'
import { itemBox } from '../../src/text/item-box'

const env = {} as DrawEnv
const item = (fields: Partial<TextItem> = {}): TextItem => ({
  text: '光',
  size: 100,
  x: 500,
  y: 300,
  seed: 5,
  _m: { w: 200, h: 100, lay: [] as unknown as GlyphLayout },
  ...fields,
})

test('bands cover the item from top to bottom and keep their places while they move', () => {
  const rest = itemBands(env, item(), 7, () => 0)
  const moved = itemBands(env, item(), 7, (i, count) => i * count)
  expect(moved.map(([, , dx]) => dx)).toEqual([0, 7, 14, 21, 28, 35, 42])
  expect(moved.map(([y0, y1]) => [y0, y1])).toEqual(rest.map(([y0, y1]) => [y0, y1]))
  expect([rest[0][0], rest[6][1]]).toEqual([300 - 72.5, 300 + 72.5])
  for (let i = 1; i < 7; i++) expect(rest[i][0]).toBe(rest[i - 1][1])
  // The seed decides where the cuts fall. A count of 0 still gives one band, and the callback is
  // told a count of 1.
  expect(itemBands(env, item({ seed: 6 }), 7, () => 0)).not.toEqual(rest)
  expect(itemBands(env, item(), 0, (_i, count) => count)).toEqual([[227.5, 372.5, 1]])
})

test.each<[Partial<TextItem>, number, number, number, number]>([
  [{}, 400, 250, 500, 300],
  [{ align: 'left' }, 500, 250, 600, 300],
  [{ align: 'right' }, 300, 250, 400, 300],
  [{ vertical: true }, 400, 250, 500, 300],
  [{ vertical: true, align: 'left' }, 400, 300, 500, 350],
])('%j: the box, and the bands about it', (fields, x0, y0, cx, cy) => {
  const it = item(fields)
  // In a column `left` makes y the top edge: the box runs from 300 to 400, with its middle at 350.
  expect(itemBox(it)).toEqual({ x0, y0, x1: x0 + 200, y1: y0 + 100, w: 200, h: 100, cx, cy })
  const bands = itemBands(env, it, 4, () => 0)
  const vbands = itemVBands(env, it, 4, () => 0)
  expect(bands[0][0]).toBeLessThan(y0)
  expect(bands[3][1]).toBeGreaterThan(y0 + 100)
  expect(vbands[0][0]).toBeLessThan(x0)
  expect(vbands[3][1]).toBeGreaterThan(x0 + 200)
})
