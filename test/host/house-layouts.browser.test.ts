/*
 * Draws single layouts of the house with a lyric and a small made-up song, and compares the lines
 * of text read back. The cuts around the lyric matter, because several layouts show neighbours,
 * times or counts taken from the plan. `testLayouts` first gets the whole set of layouts.
 */
import { expect, test } from 'vitest'
import { house } from '../../host/house'
import type { Cut, Plan } from '../../src/contract'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf } from '../layouts/read-layouts'

const layouts = house.layout!
testLayouts(layouts)

const cut = (line: number, start: number, end: number, more: Partial<Cut> = {}) =>
  ({ line, start, end, text: `part${line}`, lineText: `line${line}`, layout: 'center', ...more }) as Cut
const song = (...cuts: Cut[]): Partial<Plan> => ({ cuts })
const before = cut(1, 70, 80)
const own = cut(2, 80, 83.5)
const after = cut(3, 87.5, 90)
const interlude = { layout: 'interlude' }

// Neighbours are named by `lineText`. An interlude or a companion cut is passed over, even
// directly before the lyric.
test.each<[string, Partial<Plan>, string[]]>([
  ['in the middle of a song', song(before, own, after), ['line1', '夢', 'line3']],
  ['in its first line', song(own, after), ['夢', 'line3']],
  ['beside an interlude', song(cut(1, 70, 80, interlude), own), ['夢']],
  ['where two cuts share the frame', song({ ...before, companion: true }, own), ['夢']],
])('%s the lyric stands among its neighbours', (_where, plan, lines) => {
  expect(linesOf(layouts.svScrollTrio, '夢', { line: 2, plan })).toEqual(lines)
})

test.each<[string, Partial<Plan>, string]>([
  ['all its cuts', song(before, own, after), '1:20—1:27'],
  ['the interlude behind it', song(own, cut(2, 87.5, 3600, interlude)), '1:20—60:00'],
])('the time of a line spans %s', (_what, plan, credit) => {
  const lyric = { line: 2, start: 83.5, end: 87.5, plan }
  expect(linesOf(layouts.svLinerNote, '夢', lyric)).toContain(credit)
})

test('a long lyric on the staff arrives as fast as one of six notes, and keeps its words apart', () => {
  const notes = (text: string, at: number) => drawn(layouts.svStaff, text, { at, enter: 'cut' }).read
  expect(notes('一二三四五六七八九十百千', 0.35)).toBe('05一二三四五六七')
  const { glyphs } = drawn(layouts.svStaff, 'ab c')
  const [a, b, c] = glyphs.filter(({ ch }) => 'abc'.includes(ch)).map(({ x }) => x)
  // The space keeps a place of its own: b is one step after a, and c two steps after b.
  expect((c - b) / (b - a)).toBeCloseTo(2, 1)
})

test('a slide counts the lines of the song, cards aside', () => {
  const lines = (n: number) =>
    song(...Array.from({ length: n }, (_, i) => cut(i, 10 * i, 10 * i + 10)), {
      ...cut(99, 990, 995),
      ...interlude,
    })
  const slide = (line: number, n: number) => linesOf(layouts.svSlide, '夢', { line, plan: lines(n) })[0]
  expect([slide(0, 5), slide(18, 20)]).toEqual(['LYRICS01/05', 'LYRICS19/20'])
})

test.each([
  ['さよなら', ['さよ', 'なら']],
  ['I remember the color', ['Iremember', 'thecolor']],
  ['sunrise', ['sunrise']],
])('two voices share %s, and no word of English is torn', (text, voices) => {
  // Lines are read back without their spaces, hence 'Iremember'. A single English word cannot be
  // shared, so one voice has it whole.
  expect(linesOf(layouts.svDialogue, text)).toEqual(voices)
})
