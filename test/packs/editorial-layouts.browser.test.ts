/*
 * Runs the shared layout checks on one pack of layouts and then pins down what particular layouts
 * draw. A scene gives the frame, the moment and the parameters; the reading helpers turn the
 * drawing into lines of text, into glyph records with centre and size, or into a count of the
 * values taken. The later tests compare positions between glyphs, so the order in which glyphs are
 * drawn matters to them.
 */
import { expect, test } from 'vitest'
import { editorialLayouts } from '../../src/packs/editorial-layouts'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL, valuesTaken } from '../layouts/read-layouts'

const layouts = editorialLayouts.layout!
testLayouts(layouts)

// Line breaks hang on length: thirteen glyphs stay on one line of lowerThird, while a fourteenth
// splits them into six and eight. Spaces are missing from the expected lines, because they are not
// read back as glyphs.
test.each<[string, string, Scene, string[]]>([
  [
    'lowerThird',
    '一二三四五六七八九十百千万',
    { params: { label: 'no' } },
    ['05LINE05', '一二三四五六七八九十百千万'],
  ],
  [
    'lowerThird',
    '一二三四五六七八九十百千万年',
    { params: { label: 'copy' } },
    ['0501:23.45', '一二三四五六', '七八九十百千万年'],
  ],
  ['lowerThird', 'さくら', { params: { label: 'romaji' } }, ['05SAKURA', 'さくら']],
  ['lowerThird', 'さくら', { params: { label: 'copy' }, lineText: 'さくらの雨' }, ['05さくらの雨', 'さくら']],
  ['lowerThird', 'さくら', { at: 0.1 }, ['さくら']],
  ['corners', 'ねえ', { at: 0.5 }, ['ね', 'え']],
  ['corners', 'I love you so much', {}, ['Iloveyou', 'No.05', 'somuch']],
  ['quote', '夢の声', { params: { marks: 'kagi' } }, ['」', '夢の声', '「', 'No.05']],
  ['quote', 'さくら', { params: { marks: 'kagi' } }, ['」', 'さくら', '「', 'SAKURA']],
  ['quote', 'さくら', { params: { marks: 'kagi', attrib: false }, at: 0 }, ['さくら']],
  ['gridCells', '一二三四五六七八九十百', { params: { nums: false } }, ['一二三四五六', '七八九十百']],
  ['gridCells', 'Leave some room', { params: { nums: false } }, ['Leave', 'someroom']],
  ['corners', 'sunrise', {}, ['No.05', 'sunrise']],
  ['dropCap', '夢の声だ', { params: { meta: false } }, ['の声だ', '夢']],
  ['dropCap', '夜明けの色を見た', { params: { meta: false } }, ['明けの', '夜', '色を見た']],
  ['hanko', '夜明けの色を', { params: { vert: false } }, ['夜色', '夜明けの色を', '明']],
  ['hanko', 'ありがとうございました', { params: { vert: false } }, ['あ', 'ありがとうございました', 'り']],
  ['filmstrip', '夢', { params: { codes: false } }, ['3夢1']],
  [
    'searchBar',
    'さくら',
    { params: { sugg: 3 }, lineText: 'さくらの雨' },
    ['さくら', 'さくらlyrics', 'さくらの雨', 'sakura'],
  ],
  [
    'notification',
    '夢',
    { params: { pos: 'lock' }, start: 42 },
    ['LINE05·00:42.00', '12:42', 'MUSICnow', 'No.05', '夢'],
  ],
])('%s shows %s: %j', (key, text, scene, lines) => {
  // The match is exact in order and number, so a label that appears or vanishes fails just as a
  // moved line break does.
  expect(linesOf(layouts[key], text, scene)).toEqual(lines)
})

test.each<[string, string[]]>([
  ['genkou', ['七八九十百', '一二三四五六']],
  ['panels', ['九十百', '五六七八', '一二三四']],
])('%s is read from the right', (key, columns) => {
  const params = { indent: true, chunks: ['一二三四', '五六七八', '九十百'] }
  // Read along x, columns come from left to right, so the one that is read first stands last in
  // the result.
  const read = linesOf(layouts[key], '一二三四五六七八九十百', { params }, 'x')
  // Columns of a single glyph are dropped before comparing.
  expect(read.filter((column) => column.length > 1)).toEqual(columns)
})

// Japanese chunks run from the right and English ones from the left.
test.each([
  ['おはよう', ['おは', 'よう'], 'ようおは'],
  ['go on', ['go', 'on'], 'goon'],
])('the panels of %s, %j, show from left to right %s', (text, chunks, seen) => {
  const { glyphs } = drawn(layouts.panels, text, { params: { chunks } })
  expect(glyphs.sort((a, b) => a.x - b.x).map(({ ch }) => ch)).toEqual([...seen])
})

test('a single line spans the justified page from edge to edge', () => {
  // The lyric has five glyphs and is drawn last; whatever comes before it is decoration.
  const lyric = drawn(layouts.justified, '夜明けの色').glyphs.slice(-5)
  const [first, last] = [lyric[0], lyric[4]]
  // x is a glyph's centre, hence the half size to reach its edge. A precision of -1 allows a
  // difference of up to 5, here around 153.6.
  expect(first.x - first.px / 2).toBeCloseTo(0.08 * 1920, -1)
  expect(last.x + last.px / 2).toBeCloseTo(0.92 * 1920, -1)
})

test('a staircase goes down tall frames, and its last step is no smaller than half the first', () => {
  const steps = drawn(layouts.staircase, '一二三四五六七八', {
    ...TALL,
    params: { nums: false, shrink: 0.82 },
  }).glyphs
  expect(steps.map(({ ch }) => ch).join('')).toBe('一二三四五六七八')
  // The first step has no predecessor to compare with, so it passes by itself.
  expect(steps.every(({ x, y }, i) => !i || (x > steps[i - 1].x && y > steps[i - 1].y))).toBe(true)
  // Seven reductions by 0.82 would leave about 0.25, so 0.5 proves the lower bound.
  expect(steps[7].px / steps[0].px).toBeCloseTo(0.5)
})

test('a zigzag runs down tall frames once it is longer than five glyphs', () => {
  const spread = (text: string, axis: 'x' | 'y') => {
    const places = drawn(layouts.zigzag, text, TALL).glyphs.map((glyph) => glyph[axis])
    return Math.max(...places) - Math.min(...places)
  }
  expect(spread('一二三四五', 'x')).toBeGreaterThan(spread('一二三四五', 'y'))
  expect(spread('一二三四五六', 'x')).toBeLessThan(spread('一二三四五六', 'y'))
})

test.each<[string, string, { W?: number; H?: number }, number]>([
  ['staircase', '夢の声', {}, 6],
  ['staircase', '夢の声', TALL, 4],
  ['zigzag', '夢の声だよ！', TALL, 5],
  ['quote', '夢の声', {}, 5],
  ['quote', 'Loveの声', {}, 4],
  ['corners', '夢の声', {}, 4],
  ['spiral', '夢', {}, 4],
  ['spiral', '一二三四五六七八', {}, 5],
  ['hanko', '夢', {}, 5],
  ['hanko', '夢', TALL, 4],
])('%s takes for %s in %j as many values as ever', (key, text, frame, count) => {
  expect(valuesTaken(layouts[key], text, frame)).toBe(count)
})
