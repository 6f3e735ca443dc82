/*
 * Draws each transition between two synthetic pictures and compares the pixels. `picture` makes
 * and keeps the gradients, and `draw` runs a transition on a prefilled canvas and checks that the
 * context is left as it was found. The tests ask for exact pictures at both ends, full cover and
 * repeatable output in between, and a real mixture halfway. Blue tells old from new, which lets
 * the later tests see where the new picture enters.
 */
import { expect, test } from 'vitest'
import type { Params, Picture, Scheme, TransInfo } from '../../src/contract'
import { ensure, mk, rng } from '../../src/core'
import { PACKS } from '../../src/packs'
import { registerPack } from '../../src/packs/pack'
import { paramsFor } from '../../src/params'
import { order, TRANS } from '../../src/registry'
import { STYLES } from '../../src/styles'
import { difference, strict } from '../motion/stage'

// Has to run before `order('trans')` below, which is read while the file loads to make one test
// per transition.
for (const pack of PACKS) registerPack(pack)

const [DARK, LIGHT] = STYLES.noir.schemes
const spare = mk(1, 1)

interface Shot {
  cv: Picture
  pixels: Uint8ClampedArray
}

const pictures = new Map<string, Shot>()

/** A picture that is nowhere the same: the redder, the farther right, the greener, the farther down. */
const picture = (w: number, h: number, blue: number): Shot => {
  // Size and blue define the whole picture, so they serve as the key. The shot is shared by all
  // later draws, so neither its canvas nor its pixels may be written to.
  const key = [w, h, blue].join()
  const known = pictures.get(key)
  if (known) return known
  const image = new ImageData(w, h)
  for (let i = 0; i < w * h; i++) {
    // At x 160 of 320 and y 45 of 180 this gives red 127.5 and green 63.75 before rounding. A
    // picture shifted, scaled or mirrored by mistake therefore differs in its pixels.
    image.data.set([(255 * (i % w)) / w, (255 * Math.floor(i / w)) / h, blue, 255], 4 * i)
  }
  const cv = mk(w, h)
  cv.getContext('2d')!.putImageData(image, 0, 0)
  const shot = { cv, pixels: image.data }
  pictures.set(key, shot)
  return shot
}

interface Joint {
  w?: number
  h?: number
  sc?: Scheme
  scPrev?: Scheme
  fast?: boolean
}

/**
 * The picture of a transition at `p`, on a surface that showed one colour. The old picture has no blue, the
 * new one all.
 */
const draw = (key: string, p: number, P: Params, joint: Joint = {}, before = '#000000') => {
  const { w = 320, h = 180, sc = LIGHT, scPrev = DARK, fast = false } = joint
  const [A, B] = [picture(w, h, 0), picture(w, h, 255)]
  const ctx = mk(w, h).getContext('2d', { willReadFrequently: true })!
  ctx.fillStyle = before
  ctx.fillRect(0, 0, w, h)
  const state = { depth: 0 }
  const info: TransInfo = {
    cw: w,
    ch: h,
    sc,
    scPrev,
    st: STYLES.noir,
    P,
    step: 7,
    t: 9,
    scale: w / 1920,
    seed: -77,
    allowFilter: !fast,
    // All calls are served from the one `spare` canvas, so a transition should not count on an
    // earlier temporary picture surviving the next request.
    tmp: (width, height) => ensure(spare, width, height),
  }
  // Reads settings that a transition might change without saving them first; `state.depth` alone
  // would not reveal that. `e` is the horizontal shift of the transform.
  const look = () => [
    ctx.globalAlpha,
    ctx.filter,
    ctx.fillStyle,
    ctx.imageSmoothingEnabled,
    ctx.getTransform().e,
  ]
  const untouched = look()
  TRANS[key].draw(strict(ctx, state), A.cv, B.cv, p, info)
  expect([state.depth, ...look()]).toEqual([0, ...untouched])
  return { pixels: ctx.getImageData(0, 0, w, h).data, A: A.pixels, B: B.pixels }
}

test.each(order('trans'))('%s leads from one picture to the other', (key) => {
  // Transitions without a `plan` fall back to empty params. Six seeds give varied plans, and the
  // loop below adds the params that `paramsFor` makes from an empty set.
  const plans = [1, 2, 3, 4, 5, 6].map((seed) => TRANS[key].plan?.(rng(seed), STYLES.noir) ?? {})
  for (const P of [paramsFor(TRANS[key], {}, STYLES.noir), ...plans]) {
    const first = draw(key, 0, P)
    expect(difference(first.pixels, first.A)).toBe(0)
    const last = draw(key, 1, P)
    expect(difference(last.pixels, last.B)).toBe(0)
    for (const p of [0.001, 0.3, 0.5, 0.7, 0.999]) {
      // It covers the whole frame, and remembers nothing.
      expect(difference(draw(key, p, P).pixels, draw(key, p, P, {}, '#FFFFFF').pixels)).toBe(0)
    }
  }
  for (const joint of [
    { w: 90, h: 200 },
    { w: 480, h: 160 },
    { sc: DARK, scPrev: LIGHT, fast: true },
  ]) {
    // Halfway the result must be far from both pictures, also in tall and wide frames and with
    // filters not allowed. This catches a transition that simply switches over.
    const { pixels, A, B } = draw(key, 0.5, plans[0], joint)
    expect(difference(pixels, A)).toBeGreaterThan(50)
    expect(difference(pixels, B)).toBeGreaterThan(50)
  }
})

const EDGES = { left: [3, 90], right: [316, 90], top: [160, 3], bottom: [160, 176] }

test.each(['wipe', 'pushSlide', 'cover', 'uncover'])('%s goes the way that it names', (key) => {
  const entersAt = (dir: string) => {
    const { pixels } = draw(key, 0.3, { dir })
    // Index `4 * (320 * y + x) + 2` is the blue of a pixel; the left probe at [3, 90] reads byte
    // 115214. The old picture has blue 0, so more than 60 means that the new one has arrived
    // there.
    return Object.entries(EDGES)
      .filter(([, [x, y]]) => pixels[4 * (320 * y + x) + 2] > 60)
      .map(([edge]) => edge)
  }
  // The direction names where the movement goes, so the new picture comes in from the opposite
  // edge: L enters at the right and U at the bottom.
  expect(['L', 'R', 'U', 'D'].map(entersAt)).toEqual([['right'], ['left'], ['bottom'], ['top']])
})

test('between light grounds the flash is in the accent, since white would not show', () => {
  const light = { sc: LIGHT, scPrev: LIGHT }
  const flash = (c: string, joint: Joint) => draw('flashCross', 0.45, { c }, joint).pixels
  expect(difference(flash('white', light), flash('accent', light))).toBe(0)
  // Reads the blue of the top left pixel, which is 0 in the old picture. With a dark ground before
  // the cut the white flash must stay white and lift it above 230.
  expect(flash('white', {})[2]).toBeGreaterThan(230)
})
