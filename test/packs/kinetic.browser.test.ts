/*
 * Tests a pack whose layouts and recipes move text word by word. Layouts are drawn at chosen
 * moments and read back as lines or glyph positions; recipes run on an item whose environment
 * carries the words of the cut. The helpers that assign glyphs to words and words to lines are
 * tested directly, since the movement is only right if this numbering survives line breaks, spaces
 * and partial texts.
 */
import { expect, test } from 'vitest'
import { drawFx } from '../../src/motion'
import { kinetic } from '../../src/packs/kinetic'
import { wordNumbers } from '../../src/packs/kinetic/item-words'
import { flowUnits } from '../../src/packs/kinetic/word-flow'
import { after, envAt, opsOf } from '../kit/lyric-item'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL, valuesTaken } from '../layouts/read-layouts'
import { ink, shoot } from '../motion/stage'

const layouts = kinetic.layout!
testLayouts(layouts, ['knZoomDive']) // one word after another

const TEXT = '夢の中で声を聞く'
/**
 * Joined, the words give the text again, two glyphs to a word.
 */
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
  ['knFlowSnap', 'ends in rows of equal length', { at: 3 }, ['夢の中で', '声を聞く']],
  ['knTypeSlam', 'types', { at: 0.14 }, [TEXT]],
  ['knTypeSlam', 'slams the longest word', { at: 2 }, ['夢の', TEXT]],
  ['knRhythmCuts', 'shows one word', { at: 0.5 }, ['中で']],
  ['knRhythmCuts', 'ends with the line', { at: 3 }, [TEXT]],
  ['knPathRide', 'ends in a row', { at: 3 }, [TEXT]],
  ['knCollide', 'ends with the line', {}, [TEXT]],
  ['knCollide', 'ends with one half over the other in a tall frame', TALL, ['夢の中で', '声を聞く']],
  ['knSeesaw', 'ends level', { at: 3.4 }, [TEXT]],
  ['knTumble', 'ends with the words on their floor', { at: 3 }, [TEXT]],
  ['knReflow', 'ends in a line', { at: 3 }, [TEXT]],
  ['knPadGrid', 'has a pad for each word', { at: 3 }, ['夢の中で', '声を聞く']],
])('%s %s: %j', (key, _what, scene, lines) => {
  const params = { acc: 0, tilt: 0, cap: true, align: 'center', from: 'side' }
  // The scene is spread last, so a case can override the words, the entrance or the parameters.
  expect(linesOf(layouts[key], TEXT, { words: WORDS, enter: 'cut', params, ...scene })).toEqual(lines)
})

test('a lyric of one glyph is shown without a caption', () => {
  // A caption would repeat the glyph, and the text read back would hold it twice.
  expect(drawn(layouts.knZoomDive, '夢', { params: { cap: true } }).read).toBe('夢')
})

test('the chain turns down and back, and the picture turns with it', () => {
  const read = (at: number) => {
    const params = { sgn: 1, joint: false }
    const { glyphs } = drawn(layouts.knQuarterTurn, '夢の声', { words: ['夢の', '声'], at, params })
    // Positions are reduced to their direction from the second glyph, so neither the scale nor the
    // place of the picture matters.
    return glyphs.map(({ ch, x, y }) => [ch, Math.sign(x - glyphs[1].x), Math.sign(y - glyphs[1].y)])
  }
  // 声 first stands to the right of の and later straight below it.
  expect(read(1.1)[2], 'level').toEqual(['声', 1, 0])
  expect(read(3)[2], 'in the whole chain').toEqual(['声', 0, 1])
})

test('even the shortest words pile up within the frame', () => {
  const words = ['I', 'I', 'i', 'I', 'I']
  for (const frame of [{}, TALL, { W: 3240 }]) {
    const { box } = drawn(layouts.knSlamStack, words.join(' '), { ...frame, words, params: { tilt: 0 } })
    // The pile is highest with the shortest words, so it is its upper edge that must stay inside.
    expect(box!.y0).toBeGreaterThan(0)
  }
})

test('words flow into another line only if they grow by a tenth, and the shorter line comes first', () => {
  const set = { font: 'gothic_black', space: 0 }
  // Yields the line number of each word.
  const linesIn = (h: number) => flowUnits(['夢', '夢', '夢'], 900, h, set).places.map(({ li }) => li)
  expect(linesIn(2.22 * 328)).toEqual([0, 0, 0]) // in one line they are 300 high
  // A tenth more than 300 is 330, which lies between the 328 and 332 of the two cases. Three words
  // then split into one and two.
  expect(linesIn(2.22 * 332)).toEqual([0, 1, 1])
})

test('English keeps its words whole, also in columns', () => {
  // Lines are read along x here, so the column that is read first comes last.
  expect(linesOf(layouts.knReflow, 'under the moon', { at: 1.4 }, 'x')).toEqual(['moon', 'the', 'under'])
  expect(linesOf(layouts.knFlowSnap, 'under the moonlight', { ...TALL, at: 3 })).toEqual([
    'underthe',
    'moonlight',
  ])
})

test.each<[string, object, number]>([
  ['夢の声', {}, 3],
  ['夢の声', TALL, 4],
  ['moon', TALL, 3],
])('the way from columns to lines is drawn for %s in %o only where there are two', (text, frame, count) => {
  expect(valuesTaken(layouts.knReflow, text, frame)).toBe(count)
})

test('the plank tips to the side of the first word, and the last one levels it', () => {
  const slope = (at: number) => {
    // The hold is set to still, so that the tilt of the plank is the only difference in height.
    const scene = { at, words: ['夢の', '声'], hold: 'still', params: { order: 'lr' } }
    const { glyphs } = drawn(layouts.knSeesaw, '夢の声', scene)
    // y grows downwards: a negative value means that the left end hangs lower.
    return glyphs[1].y - glyphs[0].y
  }
  expect(slope(0.4)).toBeLessThan(-5)
  expect(slope(3.4)).toBe(0)
})

// Numbers are given per glyph: line breaks get none, spaces get -1. A text may start in the middle
// of the cut's words, as 中で声 does with word 1. If the words do not match or there are none, the
// text itself is divided.
test.each<[text: string, words: string[], numbers: number[]]>([
  ['夢の\n中で', ['夢の', '中で'], [0, 0, 1, 1]],
  ['中で声', ['夢の', '中で', '声を'], [1, 1, 2]], // a part of the cut
  ['a　夢 ', ['a', '夢'], [0, -1, 1, -1]],
  ['夢の声', ['夜'], [0, 0, 1]], // the layout's own text
  ['in love\nwith', [], [0, 0, -1, 1, 1, 1, 1, 2, 2, 2, 2]],
  ['', ['夢'], []],
])('the glyphs of %j belong to the words %j as %j', (text, words, numbers) => {
  expect(wordNumbers(text, words)).toEqual(numbers)
})

const two = { text: '夢の\n声を聞く' }
const spoken = (text = '夢の声を聞く') => envAt(1.5, { text, words: ['夢の', '声を', '聞く'] })

test('a word that comes pushes only those of its own line', () => {
  const at = (p: number) => opsOf(after(kinetic.enter!.knPushIn, p, two, spoken())).map((op) => op?.dx)
  // While 聞く has no shift yet, 声を on the same line stands about 200 from its place, and 夢の on the
  // line above stays put.
  expect(at(0.6)).toEqual([0, 0, expect.closeTo(200, -1), expect.closeTo(200, -1), undefined, undefined])
})

test('a copy of half the size, as an echo is, moves its words half as far', () => {
  for (const entry of [kinetic.enter!.knWordSpin, kinetic.enter!.knReplaceIn, kinetic.enter!.knDiveIn]) {
    const it = after(entry, 0.75, { text: '夢の声を聞く' }, spoken())
    const ways = (copy: typeof it) => opsOf(copy).map((op) => op?.dx ?? 0)
    const own = ways(it)
    // At least one word has to be on its way, or half of nothing would equal nothing.
    expect(own.some((dx) => Math.abs(dx) > 1)).toBe(true)
    // The measurements kept on the item belong to the full size and must be cleared, so that the
    // copy is measured anew.
    const half = { ...it, size: it.size / 2, _lay: null, _m: null }
    expect(ways(half)).toEqual(own.map((dx) => expect.closeTo(dx / 2)))
  }
})

test('a word that is broken over two lines comes as one, and the next keeps its turn', () => {
  const turns = (text: string) =>
    opsOf(after(kinetic.enter!.knWordSpin, 0.6, { text }, spoken())).map((op) => op?.rot)
  // The break falls inside 声を. It has no operation of its own, so both lists have the same length
  // and can be compared glyph by glyph.
  expect(turns('夢の声\nを聞く')).toEqual(turns('夢の声を聞く'))
})

test.each(['knGearWords', 'knPadGrid', 'knTumble'])('the words of %s move with the hold', (key) => {
  const places = (hold: string) =>
    drawn(layouts[key], TEXT, { words: WORDS, at: 3, hold, params: { box: 'plate' } }).glyphs
  // The moment and the parameters are the same, so a difference can come only from the hold.
  expect(places('wave')).not.toEqual(places('still'))
})

test.each(['knTumble', 'knSwapCenter', 'knGearWords', 'knQuarterTurn', 'knPathRide', 'knFlowSnap'])(
  'in a short cut the words of %s stand where they do in a long one, well before it leaves',
  (key) => {
    const scene = { words: WORDS, enter: 'cut', hold: 'still', inDur: 0.08, outDur: 0.15 }
    // The short cut starts to leave at 0.45 seconds; at 0.32 the words must already have arrived.
    const early = drawn(layouts[key], TEXT, { ...scene, dur: 0.6, at: 0.32 }).glyphs
    const atRest = drawn(layouts[key], TEXT, { ...scene, at: 3.4 }).glyphs
    expect(early).toHaveLength(TEXT.length)
    for (const [i, { x, y, px }] of atRest.entries()) {
      // Leaves room for a last bit of settling, up to 15 percent of the glyph size.
      expect(Math.hypot(early[i].x - x, early[i].y - y)).toBeLessThan(0.15 * px)
    }
  },
)

test('a word that lies there jolts when the next one hits the ground, and is still before and long after', () => {
  const jolt = (p: number) =>
    opsOf(after(kinetic.enter!.knWordSlam, p, { text: '夢の声を聞く' }, spoken()))[0]?.dy ?? 0
  // Watches the first glyph, which has landed already: at 0.57 it is still, at 0.64 the next word
  // shakes it, and at the end it has come to rest.
  expect([0.57, 0.64, 0.999].map((p) => Math.abs(jolt(p)) > 1)).toEqual([false, true, false])
})

test('while words shrink away, the others stay about the middle of the line', () => {
  const ops = opsOf(after(kinetic.exit!.knCloseGap, 0.5, { text: '夢の声を聞く' }, spoken()))
  const edges = ops.flatMap((op, i) => {
    // Six glyphs of 100 have their centres at -250 to 250 about the middle. Shift and scale give
    // the two edges of each glyph that is left.
    return op?.hide ? [] : [-50, 50].map((half) => 100 * (i - 2.5) + op!.dx! + half * op!.s!)
  })
  // The outer edges lie equally far from the middle when their sum is 0.
  expect(Math.max(...edges) + Math.min(...edges)).toBeCloseTo(0)
  // Something must have gone by now, or an untouched line would pass.
  expect(ops[0]?.hide).toBe(true)
})

test('a large word makes no line longer', () => {
  for (const align of ['center', 'left', 'right'] as const) {
    const it = after(kinetic.treat!.knWordScale, 0, { ...two, align }, spoken())
    const ops = opsOf(it)
    const { lay } = it._m!
    for (const li of [0, 1]) {
      const line = lay.filter((g) => g.li === li)
      const ends = line.map(({ i, x, w }) =>
        [-1, 1].map((end) => x + ops[i]!.dx! + (end * w * ops[i]!.s!) / 2),
      )
      const [from, to] = [Math.min(...ends.flat()), Math.max(...ends.flat())]
      // The edges of the line as laid out, which the scaled words may not cross.
      const [first, last] = [line[0].x - line[0].w / 2, line.at(-1)!.x + line.at(-1)!.w / 2]
      expect(from).toBeGreaterThan(first - 0.01)
      expect(to).toBeLessThan(last + 0.01)
      // An aligned line must also keep touching its own edge, not merely stay within.
      if (align === 'left') expect(from).toBeCloseTo(first)
      if (align === 'right') expect(to).toBeCloseTo(last)
    }
  }
})

test('no blank plate stands where the text is wiped away', () => {
  const inked = (clip: [number, number]) => {
    const { pixels } = shoot({ words: WORDS }, 1, (env) =>
      drawFx(env, after(kinetic.treat!.knWordPlate, 0, { text: TEXT, clip }, env)),
    )
    return ink(pixels)
  }
  // Shows that there is ink when nothing is cut off, so the 0 below means something.
  expect(inked([0, 1920])).toBeGreaterThan(0)
  // The clip leaves a strip at the left of the frame that the centred text does not reach, so any
  // ink there would come from a plate without text.
  expect(inked([0, 100])).toBe(0)
})
