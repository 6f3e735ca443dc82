/*
 * Draws the registered backdrops on the test canvas and checks that they repeat exactly, restore
 * the surface, move without jumps and keep letters readable. The helper draw sets up a cut that
 * names the backdrop and its params, lets shoot render one moment and compares the surface state
 * before and after. The later tests fix params, scheme, beat or cut through the same helper to pin
 * down single backdrops.
 */
import { expect, test } from 'vitest'
import { house } from '../../host/house'
import type { Cut, DrawEnv } from '../../src/contract'
import { caches, contrast, rng } from '../../src/core'
import { PACKS } from '../../src/packs'
import { registerPack } from '../../src/packs/pack'
import { paramsFor } from '../../src/params'
import { BG, order } from '../../src/registry'
import { STYLES, scheme } from '../../src/styles'
import { difference, ink, shoot } from '../motion/stage'

// Has to run before order lists the keys for the table below.
for (const pack of [...PACKS, house]) registerPack(pack)

const [DARK, LIGHT] = STYLES.noir.schemes
const WIDE = { W: 1920, H: 1080 }
const TALL = { W: 600, H: 1080 }

/** What a drawing may change on the surface, as it is now. */
const stateOf = ({ ctx }: DrawEnv) => [
  ctx.globalAlpha,
  ctx.globalCompositeOperation,
  ctx.filter,
  ctx.fillStyle,
  ctx.lineWidth,
  ctx.getLineDash().length,
  ctx.imageSmoothingEnabled,
]

/** The backdrop `t` seconds into its run, with what a plan gives that knows nothing of it. */
const draw = (
  key: string,
  t: number,
  look: Partial<DrawEnv>,
  params = paramsFor(BG[key], {}, STYLES.noir),
) => {
  // The params go into the cut and also straight to the backdrop; both are the same object.
  const cut = { start: 0, index: 0, text: '夜空に', lineText: '夜空に響く', bg: key, bgP: params }
  return shoot(cut, t, (env) => {
    const before = stateOf(env)
    BG[key].draw(env.derive(look), params)
    expect(stateOf(env)).toEqual(before)
  }).pixels
}

test.each(order('bg'))('%s draws at any moment, each time alike, and leaves no trace', (key) => {
  for (const sc of [DARK, LIGHT]) {
    for (const frame of [WIDE, TALL]) {
      // 400 s lies far beyond the cut's 4 s, so the drawing must stay sound however long a
      // backdrop runs.
      for (const t of [0, 0.05, 0.4, 3, 400]) {
        const pixels = draw(key, t, { sc, ...frame })
        for (const cache of caches) cache.clear() // nothing may hang on what was drawn before
        expect(difference(pixels, draw(key, t, { sc, ...frame }))).toBe(0)
        // At 3 s a backdrop has to be visible, in either scheme and either frame.
        if (t === 3) expect(ink(pixels)).toBeGreaterThan(50)
      }
    }
  }
})

// Squares leave the frame and levels get new numbers, but light and dark, fine and bold must not change
// places. A large orb is out of sight before it comes up again.
test.each([
  ['squareTunnel', 5, 28],
  ['topoLines', 5, 28],
  ['svGlassOrbs', 3, 36],
])('%s never jumps', (key, seed, from) => {
  // Planned once from a fixed seed, so that time alone changes between the pictures.
  const params = BG[key].plan!(rng(seed), STYLES.noir)
  const steps: number[] = []
  let last = draw(key, from, WIDE, params)
  // 143 steps of a twelfth of a second, nearly 12 s in all.
  for (let i = 1; i < 144; i++) {
    const next = draw(key, from + i / 12, WIDE, params)
    let changed = 0
    // Sums the change over all bytes, so a sudden swap of large areas weighs far more than steady
    // drift.
    for (let p = 0; p < next.length; p++) changed += Math.abs(next[p] - last[p])
    steps.push(changed)
    last = next
  }
  // The value next to the middle of the sorted steps is a measure of ordinary movement that a
  // single jump cannot shift much. No step may exceed it by 40 % or more.
  const usual = steps.toSorted((a, b) => a - b)[72]
  expect(Math.max(...steps)).toBeLessThan(1.4 * usual)
})

test.each([
  ['svSunsetSea', { sx: 0.5, horizon: 0.64, bands: 5 }, 0.48],
  ['svMoonWater', { mx: 0.5, horizon: 0.62 }, 0.24],
])('letters read on the disc of %s, which still shows', (key, params, height) => {
  const sc = scheme('#0E1A38 #F4F1FF #9AA6D4 #F2C66B #7FB4FF #F4F1FF #182652 #F2C66B #7FB4FF')
  const pixels = draw(key, 3, { ...WIDE, sc }, { seed: 1, ...params })
  const [disc, sky] = [240, 10].map((x) => {
    // Takes one pixel in the row at the given height, 270 * 0.48 rounded to 130: x 240 is the
    // middle of the 480 pixels, on the disc, and x 10 is sky near the left edge.
    const at = 4 * (480 * Math.round(270 * height) + x)
    // Padding matters: level 5 must become 05, or the colour would have too few digits.
    return `#${[...pixels.slice(at, at + 3)].map((level) => level.toString(16).padStart(2, '0')).join('')}`
  })
  for (const letters of [sc.fg, sc.accent]) expect(contrast(letters, disc)).toBeGreaterThan(1.95)
  expect(contrast(disc, sky)).toBeGreaterThan(1.3)
})

test('without conic gradients the two hues still share the frame, and stand still', () => {
  const surface = CanvasRenderingContext2D.prototype
  const { createConicGradient } = surface
  // Changes the prototype for the whole page, so the method has to be put back even when an
  // expectation fails.
  Object.assign(surface, { createConicGradient: undefined })
  try {
    const pixels = draw('duotoneSweep', 3, WIDE)
    // One inked pixel for each of the 480 by 270, so no part of the frame stays bare.
    expect(ink(pixels)).toBe(480 * 270)
    // The first and last pixels are opposite corners and must differ in colour.
    expect(pixels.slice(0, 4)).not.toEqual(pixels.slice(-4))
    expect(difference(pixels, draw('duotoneSweep', 9, WIDE))).toBe(0)
  } finally {
    Object.assign(surface, { createConicGradient })
  }
})

test('ripples follow the beat, and of quick beats only the even ones', () => {
  const rings = (index: number, since: number, len: number) =>
    draw('ripples', 3, { ...WIDE, beat: { index, since, len } })
  // Beats of 0.3 s are quick: beat 7, 0.1 s old, draws like beat 6 at 0.1 + 0.3 = 0.4 s, so the
  // odd one starts no ring.
  expect(difference(rings(7, 0.1, 0.3), rings(6, 0.4, 0.3))).toBe(0)
  // At 0.5 s a beat the odd ones count as well, so the same comparison has to differ.
  expect(difference(rings(7, 0.1, 0.5), rings(6, 0.6, 0.5))).toBeGreaterThan(0)
  // No beat can be shorter: music this quick has none to follow.
  expect(difference(rings(7, 0.1, 0.2), draw('ripples', 3, WIDE))).toBe(0)
})

test('the giant character is the first that is no mark, if there is one', () => {
  const giant = (lineText: string) => {
    // The text is empty, so the character can come from the line alone.
    const cut = { text: '', lineText, start: 0, index: 0 } as Cut
    return draw('bigChar', 3, { ...WIDE, cut })
  }
  // Bracket and space are passed over, and the first real character is drawn as if it stood alone.
  expect(difference(giant('「 夜明け'), giant('夜'))).toBe(0)
  // With nothing but marks one of them is still drawn; a blank line leaves the frame empty.
  expect(ink(giant('……'))).toBeGreaterThan(0)
  expect(ink(giant(' '))).toBe(0)
})
