/*
 * Tests text drawn as an outline with nothing inside. A large filled square stands at the middle
 * of the frame, and `runs` reads the middle row from there to the right edge, so its list goes
 * from the inside of the letter across the outline to what lies beyond. A colour is three digits,
 * one each for red, green and blue, and transparent pixels are `clear`.
 */
import { expect, test, vi } from 'vitest'
import type { DrawEnv, TextItem } from '../../src/contract'
import { drawFx } from '../../src/motion'
import { inline } from '../../src/packs/treatments-and-transitions/treat-strokes'
import { drawItem } from '../../src/text'
import { lyricItem } from '../kit/lyric-item'
import { ink, SCALE, shoot } from '../motion/stage'

// The faces here draw whole letters, and need none of what is tested.
vi.mock('../../src/fonts/crossing-strokes', () => ({ strokesCross: () => true }))

const square: TextItem = { text: '■', font: 'gothic_bold', size: 800, x: 960, y: 540, color: '#FFFFFF' }

/** What the middle row shows from the frame's middle to the right: runs of one colour. */
const runs = (fields: Partial<TextItem>, ground = false, draw: typeof drawFx = drawItem) => {
  const { pixels } = shoot({}, 0, (env: DrawEnv) => {
    if (ground) env.rect(0, 0, 1920, 1080, '#0000FF')
    draw(env, { ...square, ...fields })
  })
  const found: [colour: string, length: number][] = []
  for (let x = 240; x < 480; x++) {
    const at = 4 * (Math.round(540 * SCALE) * 480 + x)
    const [r, g, b, a] = [...pixels.slice(at, at + 4)].map((value) => (value > 127 ? 1 : 0))
    const colour = a ? `${r}${g}${b}` : 'clear'
    if (found.at(-1)?.[0] === colour) found.at(-1)![1]++
    else found.push([colour, 1])
  }
  return found
}

test('an outline is as broad as it says, and the letter within is clear', () => {
  const [inside, line, outside] = runs({ fill: false, stroke: 40 })
  expect([inside[0], line, outside[0]]).toEqual(['clear', ['111', 40 * SCALE], 'clear'])
  // On a blue ground the inside must show blue: the letter is left open, and the ground beneath it
  // is not wiped out with the fill.
  expect(runs({ fill: false, stroke: 40 }, true).map(([colour]) => colour)).toEqual(['001', '111', '001'])
})

test.each<[string, Partial<TextItem>, string[]]>([
  [
    'round a patterned letter',
    { pattern: 'lines', patternBg: '#00FF00', patternColor: '#00FF00' },
    ['010', '111', 'clear'],
  ],
  ['round one of another colour', { color: '#FF0000', strokeColor: '#00FF00' }, ['100', '010', 'clear']],
  [
    'of one glyph among others',
    { charFn: () => ({ outline: true, color: '#FF0000' }) },
    ['clear', '100', 'clear'],
  ],
  ['behind a mask', { fill: false, charFn: () => ({ clipX: [-1, 0.2] }) }, ['clear']],
])('an outline %s', (_what, fields, colours) => {
  // The mask in the last row ends at 0.2, right of the middle but short of the outline, so the
  // whole row stays clear.
  expect(runs({ stroke: 40, ...fields }).map(([colour]) => colour)).toEqual(colours)
})

test('an inline is a hairline, and leaves the letter its edge', () => {
  const [a, b] = [0.025, 0.015]
  const [, hairline, edge] = runs({}, false, (env, fields) => {
    const it = lyricItem(fields)
    inline.apply(env, it, { a, b, c: false })
    return drawFx(env, it)
  })
  // The hairline is 0.015 * 800 * 0.25 = 3 pixels of opaque black, and the edge 2 * 0.025 * 800 *
  // 0.25 = 10 pixels of white.
  expect([hairline, edge]).toEqual([
    ['000', b * square.size * SCALE],
    ['111', 2 * a * square.size * SCALE],
  ])
})

test('it is blurred with the text, and so is its shadow', () => {
  const hollow = (fields: Partial<TextItem>) =>
    ink(shoot({}, 0, (env) => drawItem(env, { ...square, fill: false, stroke: 40, ...fields })).pixels)
  // Blur spreads the outline over more pixels, and the shifted shadow adds a second hollow square.
  // If either were dropped, the ink would stay near that of the plain outline.
  expect(hollow({ blur: 40 })).toBeGreaterThan(1.5 * hollow({}))
  expect(hollow({ shadow: { dx: 400, dy: 300 } })).toBeGreaterThan(1.5 * hollow({}))
})
