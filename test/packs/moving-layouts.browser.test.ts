import { expect, test } from 'vitest'
import { movingLayouts } from '../../src/packs/moving-layouts'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, type Scene, TALL, valuesTaken } from '../layouts/read-layouts'

const layouts = movingLayouts.layout!
testLayouts(layouts)

test.each<[string, Scene, string]>([
  ['in reading order', { params: { order: 'ltr' } }, '一二三四五'],
  ['upward in a column', { params: { order: 'ltr', orient: 'v' } }, '五四三二一'],
])('rain brings the glyphs %s', (_how, scene, landing) => {
  // In a cut of 4 seconds the first lands at 0.31 and the last half a second later.
  const landed = (at: number) => {
    const params = { ...scene.params, density: 0 }
    const { glyphs } = drawn(layouts.rain, '一二三四五', { ...scene, params, at, enter: 'cut' })
    return new Set(
      glyphs
        .filter(({ px }, _i, all) => px === Math.max(...all.map((glyph) => glyph.px)))
        .map(({ ch }) => ch),
    )
  }
  expect([...landed(0.32)]).toEqual([landing[0]])
  expect(landed(0.32 + 0.25)).toEqual(new Set(landing.slice(0, 3)))
  expect(landed(1.2).size).toBe(5)
})

test('hanging keeps a place for the space between words, and hangs six glyphs of a tall frame in two rows', () => {
  const places = (text: string, scene: Scene = {}) => {
    const { glyphs } = drawn(layouts.hanging, text, {
      ...scene,
      params: { amp: 0, kick: 0, tag: false, shape: 'random' },
    })
    return glyphs
  }
  const [a, b, c] = places('ab c').map(({ x }) => x)
  expect((c - b) / (b - a)).toBeCloseTo(2, 1)
  const six = places('一二三四五六', TALL)
  expect(six[3].y - six[2].y).toBeGreaterThan(300)
  const five = places('一二三四五', TALL)
  expect(Math.max(...five.map(({ y }) => y)) - Math.min(...five.map(({ y }) => y))).toBeLessThan(320)
})

test('in front of the lyric the ring reads from the left', () => {
  const { glyphs } = drawn(layouts.orbit, '一', {
    lineText: '一二三四五六七八九',
    params: { unit: 'line', speed: 0, tilt: 0 },
  })
  const front = glyphs
    .filter(({ y, ch, color }) => y > 560 && ch !== '・' && color !== '#060607')
    .sort((a, b) => a.x - b.x)
  expect('一二三四五六七八九'.repeat(2)).toContain(
    front
      .map(({ ch }) => ch)
      .join('')
      .slice(0, 4),
  )
})

test('the frames of a tunnel keep their colour and lettering on their way', () => {
  const frames = (at: number) => {
    const { glyphs } = drawn(layouts.tunnel, '夢', {
      at,
      lineText: 'いろはにほへと',
      params: { unit: 'line', speed: 0.5, style: 'fill' },
    })
    const tops = new Map<number, string>()
    for (const { ch, color, y } of glyphs) {
      if (ch !== '夢' && y < 540) tops.set(y, (tops.get(y) ?? color) + ch)
    }
    return [...tops.values()].filter((top) => top.length > 10).map((top) => top.slice(0, 10))
  }
  const before = frames(1.98)
  expect(before.length).toBeGreaterThan(1)
  expect(frames(2.02)).toEqual(expect.arrayContaining(before.slice(0, 2)))
})

test.each<[string, string, { W?: number; H?: number; style?: string }, number]>([
  ['rain', '夢の声', {}, 7],
  ['rain', '一二三四五六七八', {}, 6],
  ['tunnel', '夢', {}, 8],
])('%s takes for %s in %j as many values as ever', (key, text, frame, count) => {
  expect(valuesTaken(layouts[key], text, frame)).toBe(count)
})
