import type { DrawEnv, Measure, TextItem } from '../contract'
import { r } from '../core'
import { measure } from '../text/layout'

/** The item's measure, taken once a draw: it stays when a recipe changes the size afterwards. */
export const measured = (it: TextItem): Measure => (it._m ??= measure(it))

/** How an item stands to its x: columns are centred on it, whatever holds along them. */
const alignX = (it: TextItem) => (it.vertical ? 'center' : it.align)

/** Where an item stands before it is turned. */
export const itemBox = (it: TextItem) => {
  const { w, h } = measured(it)
  const align = alignX(it)
  const x0 = align === 'left' ? it.x : it.x - (align === 'right' ? w : w / 2)
  const y0 = it.vertical && it.align === 'left' ? it.y : it.y - h / 2
  return { x0, y0, x1: x0 + w, y1: y0 + h, w, h, cx: x0 + w / 2, cy: y0 + h / 2 }
}

/**
 * Cuts what lies below `top` into n stripes [y0, y1, dx] of uneven height. The cuts hang on the item's seed
 * alone, so that the stripes keep their places while `dxFn` moves them.
 */
export const bandsOver = (
  it: TextItem,
  top: number,
  height: number,
  n: number,
  dxFn: (i: number, count: number) => number,
): [y0: number, y1: number, dx: number][] => {
  const cuts = [0]
  for (let k = 1; k < n; k++) cuts.push(r(it.seed, n, k, 3))
  cuts.push(1)
  cuts.sort((a, b) => a - b)
  const count = cuts.length - 1
  return Array.from({ length: count }, (_, i) => [
    top + cuts[i] * height,
    top + cuts[i + 1] * height,
    dxFn(i, count),
  ])
}

/** Cuts an upright item into such stripes, from the top. */
export const itemBands = (
  _env: DrawEnv,
  it: TextItem,
  n: number,
  dxFn: (i: number, count: number) => number,
): [y0: number, y1: number, dx: number][] => {
  const { cy, h } = itemBox(it)
  const height = Math.max(h, it.size) * 1.25 + 20
  return bandsOver(it, cy - height / 2, height, n, dxFn)
}

/** Cuts an item into n stripes [x0, x1, dy] of even width, from the left, each half a pixel into the next. */
export const itemVBands = (
  _env: DrawEnv,
  it: TextItem,
  n: number,
  dyFn: (i: number, n: number) => number,
): [x0: number, x1: number, dy: number][] => {
  const width = Math.max(measured(it).w, it.size) * 1.1 + 20
  const align = alignX(it)
  const left = align === 'left' ? it.x - 10 : it.x - (align === 'right' ? width - 10 : width / 2)
  return Array.from({ length: n }, (_, i) => [
    left + (i * width) / n,
    left + ((i + 1) * width) / n + 0.5,
    dyFn(i, n),
  ])
}
