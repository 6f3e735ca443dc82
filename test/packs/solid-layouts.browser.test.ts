/*
 * Tests layouts whose letters sit on moving or folded things, mostly by drawing them at chosen
 * moments and reading the glyphs back. After the shared `testLayouts`, the tests follow motion by
 * sampling `at` over a cut, and check reading order, fit within the frame and timing from glyph
 * positions and the text that is read. Scenes often set `enter: 'cut'`, so that an entrance does
 * not mix with the motion under test. Two helpers, `rowsOf` and `safeStroke`, are called directly.
 */
import { expect, test } from 'vitest'
import { solidLayouts } from '../../src/packs/solid-layouts'
import { safeStroke } from '../../src/packs/solid-layouts/ink-maps'
import { rowsOf } from '../../src/packs/solid-layouts/rows'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, type Scene, TALL, valuesTaken } from '../layouts/read-layouts'
import { shoot } from '../motion/stage'

const layouts = solidLayouts.layout!
testLayouts(layouts)

// The number is an aim and not a hard limit. At 10, "quiet river" stays in one row with 11
// characters, and at 12 the long word is kept whole together with "an". Text without spaces is cut
// by length, as ありがとう at 3 becomes ありが and とう, whereas 夜明けの色 after a space stays whole at 4. Empty
// text gives one empty row, not an empty list.
test.each<[string, number, string[]]>([
  ['we walk along the quiet river', 10, ['we walk', 'along the', 'quiet river']],
  ['an extraordinarily long day', 12, ['an extraordinarily', 'long day']],
  ['さよならを 云う前に', 5, ['さよならを', '云う前に']],
  ['back in 2024', 3, ['back', 'in', '2024']],
  ['hello', 2, ['hello']],
  ['너를 사랑해요', 2, ['너를', '사랑해요']],
  ['ありがとう', 3, ['ありが', 'とう']],
  ['ゆめ', 1, ['ゆ', 'め']],
  ['Hey 夜明けの色', 4, ['Hey', '夜明けの色']],
  ['', 4, ['']],
])('%s stands in rows of %i', (text, per, rows) => {
  expect(rowsOf(text, per)).toEqual(rows)
})

test.each([1, -1])('a cube that turns (%i) shows one chunk after another', (dir) => {
  const chunks = ['あい', 'うえ', 'おか']
  const params = { mode: 'turn', chunks, dir, sway: 0 }
  const front = [0.9, 2, 3.3].map((at) => {
    // Whatever is not hiragana is dropped from the text that was read, which leaves the chunk on
    // the front. Each of the three moments must show one chunk alone.
    return drawn(layouts.cube, chunks.join(''), { params, at, enter: 'cut' }).read.replace(/[^ぁ-ん]/g, '')
  })
  expect(front).toEqual(chunks)
})

test('glyphs on an accordion stay once they have come', () => {
  const scene = { params: { orient: 'h' }, enter: 'cut' }
  const shown = Array.from({ length: 40 }, (_, i) => {
    return drawn(layouts.accordion, 'あいうえおかきくけこさし', { ...scene, at: i / 40 }).read.length
  })
  // A list equal to its sorted copy never falls, so no glyph vanishes once shown. The copy is
  // needed because `sort` works in place and would otherwise change `shown` itself.
  expect(shown).toEqual([...shown].sort((a, b) => a - b))
  expect(shown[39]).toBe(12)
})

test('a flag that flies to the left still reads from the left', () => {
  const { glyphs } = drawn(layouts.flag, 'あいう', { params: { side: -1, mode: 'raise' } })
  // Sorting by x gives the order in which a reader meets the glyphs, whatever order they were
  // drawn in.
  expect([...glyphs].sort((a, b) => a.x - b.x).map(({ ch }) => ch)).toEqual(['あ', 'い', 'う'])
})

test('of the balls of a cradle only the first and the last swing, away from the others', () => {
  const places = (at: number) => {
    return drawn(layouts.pendulum, '一二三四', { params: { mode: 'cradle' }, at }).glyphs.map(({ x }) => x)
  }
  const all = Array.from({ length: 20 }, (_, i) => places(1.2 + i / 10))
  // The reach of a ball is the distance between its farthest places over twenty moments, from 1.2
  // to 3.1. The middle two must have exactly 0, while the outer ones travel more than 100.
  const reach = [0, 1, 2, 3].map((i) => Math.max(...all.map((x) => x[i])) - Math.min(...all.map((x) => x[i])))
  expect([reach[0] > 100, reach[1], reach[2], reach[3] > 100]).toEqual([true, 0, 0, true])
  // Neither outer gap may become smaller than the middle one, with 1 pixel of tolerance: the end
  // balls swing outwards and come back to rest against their neighbours.
  for (const [a, b, c, d] of all) expect(b - a + 1 >= c - b && d - c + 1 >= c - b).toBe(true)
})

test.each<[string, string]>([
  ['Aq', '011'],
  ['ーッ', '005'],
  ['、', '000'],
])('the tiles of %s score %s', (text, score) => {
  const { read } = drawn(layouts.tiles, text, { params: { score: true }, at: 3 })
  // The score is read last and padded to three digits, so 11 appears as 011.
  expect(read.slice(-3)).toBe(score)
})

test.each([
  ['夜明け', 'cradle', []],
  ['夜明けの色', 'cradle', []],
  ['あなたの声を忘れないでいたい', 'chunks', ['あなたの声を', '忘れないでいたい']],
])('%s swings (%s) within a tall frame', (text, mode, chunks) => {
  for (let at = 0.7; at < 3; at += 0.1) {
    const { glyphs } = drawn(layouts.pendulum, text, { ...TALL, params: { mode, chunks, amp: 30 }, at })
    // Distance from the middle of the frame plus 0.4 of the glyph size stands for the outer edge
    // of a letter. It is checked through the whole swing, because the widest point falls at
    // different moments for different modes and lengths.
    for (const { x, px } of glyphs) expect(Math.abs(x - TALL.W / 2) + 0.4 * px).toBeLessThan(TALL.W / 2)
  }
})

test('in a tall frame no ribbon waves over the letters of the one above', () => {
  for (const ph of [0, 1, 2, 3, 4, 5]) {
    const params = { amp: 0.1, tilt: 6, ph }
    const { glyphs } = drawn(layouts.ribbon, 'mmmmm mmmmm', { ...TALL, params })
    // The ten letters form two rows of five, so glyph `i + 5` lies below glyph `i`. Their distance
    // is measured in glyph sizes, and six phases of the wave are tried because the narrowest gap
    // moves with the phase.
    const gaps = glyphs.slice(0, 5).map(({ y, px }, i) => (glyphs[i + 5].y - y) / px)
    expect(Math.min(...gaps)).toBeGreaterThan(1.15)
  }
})

test.each<[string, string, number, number]>([
  ['ledScroll', '一二三四五', 0.5, 0],
  ['ledScroll', '一二三四五六七八九十百千', 1, 0.3],
  ['dominoes', '一二三四五', 0.5, 0],
  ['dominoes', '一二三四五六七八', 1.2, 0.2],
])('on %s, %s stands for a quarter of %f s before it is taken away', (key, text, dur, outDur) => {
  const scene = { ...TALL, params: { info: 'none' }, enter: 'cut', exit: 'cut', inDur: 0.05, dur, outDur }
  const frames = Array.from({ length: 100 }, (_, i) => {
    const { glyphs } = drawn(layouts[key], text, { ...scene, at: (dur * i) / 100 })
    // A frame counts only if all characters are there and within the width of the frame; otherwise
    // it becomes null and cannot be part of a rest.
    const whole = glyphs.length === text.length && glyphs.every(({ x }) => x > 0 && x < TALL.W)
    return whole ? glyphs.map(({ x }) => x) : null
  })
  // Compares a frame with the one 24 steps later, each step being a hundredth of the cut, and
  // allows 3 pixels of drift per glyph. Near the end there is no such later frame, and the
  // optional call makes the result falsy.
  const rests = (xs: number[] | null, i: number) =>
    xs && frames[i + 24]?.every((x, j) => Math.abs(x - xs[j]) <= 3)
  expect(frames.some(rests)).toBe(true)
})

test('a long lyric scrolls over the LED board where the cut gives it time', () => {
  const scene = { ...TALL, params: { info: 'none' }, enter: 'cut', dur: 4, outDur: 0.3 }
  const [early, late] = [1.5, 2].map((at) =>
    drawn(layouts.ledScroll, '一二三四五六七八九十百千', { ...scene, at }),
  )
  // In half a second the first glyph must have moved more than 150 pixels to the left, so the
  // board is really scrolling at both moments.
  expect(early.glyphs[0].x - late.glyphs[0].x).toBeGreaterThan(150)
})

test('a thick letter is fattened only so far that it keeps its gaps', () => {
  const strokeOf = (ch: string) => shoot({}, 0, (env) => safeStroke(env, ch, 'gothic_black', 0.08)).result
  expect(['く', '色'].map(strokeOf)).toEqual([0.08, 0.08])
  // The open shapes above take the full stroke of 0.08 that is asked for. This dense character
  // gets less than half of it, or its inner gaps would fill up.
  expect(strokeOf('響')).toBeLessThan(0.04)
})

test('every square of a long crossword is empty until its turn to be typed', () => {
  const text = '一二三四五六七八九十百千'
  const scene = { params: { clue: false, fill: 0 }, enter: 'cut', dur: 3, inDur: 0.1, outDur: 0.2 }
  const typed = (i: number) => drawn(layouts.crossword, text, { ...scene, at: 0.3 + 0.1 * i }).read
  // Digits are removed because squares may carry numbers. At step 5 the time is 0.8 and exactly
  // six characters may be there; a letter that came early would make the text longer.
  for (const i of [5, 7, 10]) expect(typed(i).replace(/\d/g, '')).toBe(text.slice(0, i + 1))
})

test('a crossword is typed glyph by glyph, and keeps a square between words', () => {
  const scene = { params: { clue: false, fill: 0 }, enter: 'cut' }
  const typed = (at: number) => {
    const { glyphs } = drawn(layouts.crossword, 'I do', { ...scene, at })
    // Keeps the glyphs of the largest size, which are the typed letters, and leaves out the
    // smaller print around them.
    return glyphs.filter(({ px }) => px === Math.max(...glyphs.map((glyph) => glyph.px)))
  }
  expect([0.3, 0.4, 0.6].map((at) => typed(at).map(({ ch }) => ch))).toEqual([
    ['I'],
    ['I', 'd'],
    ['I', 'd', 'o'],
  ])
  const [i, d, o] = typed(2).map(({ x }) => x)
  expect((d - i) / (o - d)).toBeCloseTo(2, 1)
})

test.each<[string, string, Scene, [across: number, down: number]]>([
  ['一二三四', 'h', {}, [1, 0]],
  ['一二三四', 'd', {}, [1, 1]],
  ['一二三四', 'v', TALL, [0, 1]],
  ['a bc', 'v', TALL, [0, 1]],
  ['一二三四五六七八九十', 'h', TALL, [1, 0]],
])('%s is found (%s) in %j on one line', (text, dir, frame, way) => {
  const { glyphs } = drawn(layouts.wordSearch, text, { ...frame, params: { dir, decoys: 0 }, at: 3 })
  // The letters of the lyric are the last to be drawn, so they are taken from the end of the list.
  // The space has no glyph: for "a bc" that means three.
  const found = glyphs.slice(-text.replace(' ', '').length)
  const [first, second] = [found[0], found[found.length - 1]]
  expect(found.map(({ ch }) => ch).join('')).toBe(text.replace(' ', ''))
  // The signs give the direction from the first letter to the last: 1 is to the right or down. A 0
  // demands the very same coordinate, so a word meant to run straight may not drift sideways.
  expect([Math.sign(second.x - first.x), Math.sign(second.y - first.y)]).toEqual(way)
})

test('the last piece of a jigsaw that comes late lands when all others lie', () => {
  const missing = (at: number) => {
    const all = drawn(layouts.puzzle, '夢', { params: { rows: 2, last: true }, at, enter: 'cut' }).glyphs
    return all.length - 1 // every piece on its way draws the lyric once more
  }
  // At 0.95 no piece is moving, at 1.3 a single one is on its way, and at 1.6 it has landed. Two
  // pieces in flight at 1.3 would give 2.
  expect([0.95, 1.3, 1.6].map(missing)).toEqual([0, 1, 0])
})

test.each([1, -1])('a receding wall is read from the left, whichever side it is on (%i)', (side) => {
  const { glyphs } = drawn(layouts.wall, '一二三', { lineText: 'あ', params: { side } })
  // The wall also shows other text, so the glyphs are narrowed to those of the lyric before they
  // are sorted by x.
  const lyric = glyphs.filter(({ ch }) => '一二三'.includes(ch)).sort((a, b) => a.x - b.x)
  expect(lyric.map(({ ch }) => ch).join('')).toBe('一二三')
})

test.each([1, -1])('a long word on a wall (%i) ends within a tall frame', (side) => {
  const { box } = drawn(layouts.wall, 'everything', { ...TALL, params: { side, yaw: 46 } })
  expect([box!.x0 > 0, box!.x1 < TALL.W]).toEqual([true, true])
})

test.each([
  ['ああ夢', '夢'],
  ['「っそら', 'そ'],
])('the contour lines of %s are those of %s', (text, character) => {
  // A kanji wins over the kana before it, as 夢 does over あ. Without a kanji, the opening bracket
  // and the small っ are passed over and そ is taken.
  expect(drawn(layouts.contour, text).read).toContain(`${character}─No.05`)
})

test.each<[string, string, Scene, number]>([
  ['cube', '一二三', {}, 6],
  ['cube', '一二三四五', {}, 7],
  ['cube', '一二三四五六', {}, 8],
  ['accordion', '一二三', {}, 6],
  ['accordion', '一二三', TALL, 7],
  ['pendulum', '一', {}, 6],
  ['pendulum', 'a b', {}, 6],
  ['origami', '一二三四五六', {}, 4],
  ['origami', '一二三四五六七', {}, 4],
  ['origami', '一二三四五六七', TALL, 4],
  ['kaleido', '一', {}, 7],
  ['sliceStack', '一', {}, 8],
  ['maskReveal', '一', {}, 7],
])('%s takes for %s in %j as many values as ever', (key, text, { W, H }, count) => {
  // Only the size of the frame is passed on from the scene. The count can grow with the text: the
  // cube takes 6 values for three characters, 7 for five and 8 for six.
  expect(valuesTaken(layouts[key], text, { W, H })).toBe(count)
})
