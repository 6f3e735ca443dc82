import { expect, test } from 'vitest'
import { kinetic } from '../../src/packs/kinetic'
import { flowUnits } from '../../src/packs/kinetic/word-flow'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL } from '../layouts/read-layouts'

const layouts = kinetic.layout!
testLayouts(layouts)

const TEXT = '夢の中で声を聞く'
const WORDS = ['夢の', '中で', '声を', '聞く']

// In a cut of 4 seconds the words arrive every 0.32 to 0.55 seconds, and it begins to leave after 3.5.
test.each<[string, string, Scene, string[]]>([
  ['knSlamStack', 'piles up what has arrived', { at: 0.31 }, ['夢の']],
  ['knSlamStack', 'piles up what has arrived', { at: 0.7 }, ['夢の', '中で', '声を']],
  ['knSlamStack', 'ends with all', {}, WORDS],
  ['knSwapCenter', 'shows one word', { at: 0.35 }, ['夢の']],
  ['knSwapCenter', 'swaps it for the next', { at: 0.71 }, ['中で']],
  ['knSwapCenter', 'ends with the line', {}, [TEXT]],
  ['knSwapCenter', 'ends with the line before a short cut is over', { dur: 1.6, at: 1.1 }, [TEXT]],
  ['knZoomDive', 'shows one word', { at: 0.5 }, ['夢の']],
  ['knZoomDive', 'ends with the last word over the line', { at: 3 }, ['聞く', TEXT]],
])('%s %s: %j', (key, _what, scene, lines) => {
  const params = { acc: 0, tilt: 0, cap: true, align: 'center', from: 'side' }
  expect(linesOf(layouts[key], TEXT, { words: WORDS, enter: 'cut', params, ...scene })).toEqual(lines)
})

test('a lyric of one glyph is shown without a caption', () => {
  expect(drawn(layouts.knZoomDive, '夢', { params: { cap: true } }).read).toBe('夢')
})

test('the chain turns down and back, and the picture turns with it', () => {
  const read = (at: number) => {
    const params = { sgn: 1, joint: false }
    const { glyphs } = drawn(layouts.knQuarterTurn, '夢の声', { words: ['夢の', '声'], at, params })
    return glyphs.map(({ ch, x, y }) => [ch, Math.sign(x - glyphs[1].x), Math.sign(y - glyphs[1].y)])
  }
  expect(read(1.1)[2], 'level').toEqual(['声', 1, 0])
  expect(read(3)[2], 'in the whole chain').toEqual(['声', 0, 1])
})

test('even the shortest words pile up within the frame', () => {
  const words = ['I', 'I', 'i', 'I', 'I']
  for (const frame of [{}, TALL, { W: 3240 }]) {
    const { box } = drawn(layouts.knSlamStack, words.join(' '), { ...frame, words, params: { tilt: 0 } })
    expect(box!.y0).toBeGreaterThan(0)
  }
})

test('words flow into another line only if they grow by a tenth, and the shorter line comes first', () => {
  const set = { font: 'gothic_black', space: 0 }
  const linesIn = (h: number) => flowUnits(['夢', '夢', '夢'], 900, h, set).places.map(({ li }) => li)
  expect(linesIn(2.22 * 328)).toEqual([0, 0, 0]) // in one line they are 300 high
  expect(linesIn(2.22 * 332)).toEqual([0, 1, 1])
})
