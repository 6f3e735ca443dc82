import type { DrawEnv, TextItem } from '../contract'
import { r } from '../core'
import { alignX, itemBox, measured } from './item-box'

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
