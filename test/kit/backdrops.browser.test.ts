/*
 * Draws plates, tiles, fine lines and noise from the kit and checks the pixels or counts the
 * paintings. `shoot` hands an env to the callback and returns the picture along with the
 * callback's result. The plate cache outlives a single drawing, so the tests that count paintings
 * empty it first. One device pixel covers four units here, and the expected positions rely on
 * that.
 */
import { expect, test } from 'vitest'
import type { DrawEnv } from '../../src/contract'
import {
  blit,
  fbm1,
  fbm2,
  fillTile,
  hash2,
  noise2,
  plate,
  plateCache,
  strokeFine,
  tileCv,
} from '../../src/kit'
import { shoot } from '../motion/stage'

const draw = <R>(act: (env: DrawEnv) => R) => shoot({}, 0, act)

test('plates are painted once; the thirteenth takes the place of the one unused for longest', () => {
  plateCache.clear()
  const painted: string[] = []
  draw((env) => {
    const show = (key: string) => plate(env, key, 0, 0, () => painted.push(key))
    // Twelve plates fill the cache. Showing `a` again leaves `b` as the oldest, so `m` drives out
    // `b`; `a` is then still there, while `b` has to be painted anew.
    for (const key of 'abcdefghijkl') show(key)
    show('a')
    show('m')
    show('a')
    show('b')
  })
  expect(painted.join('')).toBe('abcdefghijklmb')
})

test('the three plates of one backdrop stay together, however large the frame', () => {
  plateCache.clear()
  let paintings = 0
  draw(({ derive, ...env }) => {
    // At this scale a plate of the frame's size has 12000 by 4000 device pixels, and the second
    // round of `abc` must still find its three.
    const huge = { ...env, W: 6000, H: 2000, scale: 2 } as DrawEnv
    for (const key of 'abcabc') plate(huge, key, 0, 0, () => paintings++)
  })
  plateCache.clear()
  expect(paintings).toBe(3)
})

/** The picture's red channel, at a point in device pixels. */
const at = (pixels: Uint8ClampedArray, x: number, y: number) => pixels[4 * (y * 480 + x)]

test('a plate moves by whole device pixels, and is never blended', () => {
  const { pixels } = draw((env) => {
    const stripes = plate(env, 'stripes', 40, 0, (pen, w, h) => {
      pen.fillStyle = '#FF0000'
      for (let x = 0; x < w; x += 8) pen.fillRect(x, 0, 4, h) // every other pixel at this scale
    })
    // 5.3 units are 1.325 device pixels. Rounded to 1, they put the red on odd pixels; a blended
    // shift would leave values between 0 and 255.
    blit(env, stripes, 5.3, 0)
  })
  const row = Array.from({ length: 480 }, (_, x) => at(pixels, x, 100))
  expect(new Set(row)).toEqual(new Set([0, 255]))
  expect(row.slice(0, 4)).toEqual([0, 255, 0, 255])
})

test('a tile of any size repeats without a seam, also within a path', () => {
  const { pixels, result: period } = draw((env) => {
    const tile = tileCv(env, 'discs', 101.3, 77.7, (pen) => {
      pen.fillStyle = '#FF0000'
      // The paint runs over the tile's edges, so a gap or a half-covered edge pixel would show as
      // a value below 255.
      pen.fillRect(-5, -5, 120, 90)
    })
    fillTile(env, tile, 33.3, 20, () => env.ctx.rect(400, 0, 800, 1080))
    return tile.width
  })
  expect(period).toBe(25)
  const row = Array.from({ length: 480 }, (_, x) => at(pixels, x, 100))
  expect(row).toEqual(row.map((_, x) => (x >= 100 && x < 300 ? 255 : 0)))
})

test.each([
  [2, 1],
  [5, 1],
  [6.5, 1],
  [9, 1],
  [15, 1],
  [6.5, 0.3],
  [15, 0.3],
])('a fine line %d wide, at alpha %d, looks like an ordinary one', (width, alpha) => {
  const line = new Path2D()
  for (let i = 0; i < 60; i++) line.lineTo(960 + 14 * i * Math.cos(i / 5), 540 + 8 * i * Math.sin(i / 5))
  const weigh = (stroke: (env: DrawEnv) => void) => {
    const { pixels } = draw((env) => {
      env.ctx.strokeStyle = '#FF0000'
      env.ctx.globalAlpha = alpha
      stroke(env)
    })
    return pixels.reduce((sum, value, i) => (i % 4 === 3 ? sum + value : sum), 0)
  }
  const usual = weigh(({ ctx }) => {
    ctx.lineWidth = width
    ctx.stroke(line)
  })
  // A precision of 0.9 allows a miss of 10^-0.9 / 2, so the two sums of alpha may differ by about
  // 6%.
  expect(weigh((env) => strokeFine(env, line, width)) / usual).toBeCloseTo(1, 0.9)
})

test('value noise passes through its hashes and keeps its range', () => {
  expect(hash2(0, 0, 0)).toBe(0)
  expect(hash2(1, 0, 0)).toBe(0.5081244609318674)
  expect(noise2(-3, 7, 11)).toBe(hash2(-3, 7, 11))
  for (let i = 0; i < 500; i++) {
    expect(fbm2(i * 0.37 - 90, i * 0.21, i)).toBeGreaterThanOrEqual(0)
    expect(fbm2(i * 0.37 - 90, i * 0.21, i)).toBeLessThan(1)
    expect(Math.abs(fbm1(i * 0.37 - 90, i))).toBeLessThanOrEqual(1)
  }
})
