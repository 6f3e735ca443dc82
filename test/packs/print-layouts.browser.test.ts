/*
 * Checks the printed-matter layouts by what they put on the canvas. The pack's layouts first go
 * through the shared `testLayouts`, then tables and single tests look closer. Most draw a text
 * with a scene through `linesOf` or `drawn` and compare the text or the glyph places that come
 * back. Others spy on the canvas prototype to see shapes, colours or rows that the glyph list does
 * not hold, and each spy is restored before the test ends, since the prototype is shared. The last
 * table pins how many values a layout takes for a given text and frame.
 */
import { expect, test, vi } from 'vitest'
import type { Cut } from '../../src/contract'
import { furniture } from '../../src/kit'
import { printLayouts } from '../../src/packs/print-layouts'
import { openness } from '../../src/packs/print-layouts/kit'
import { bodyRows, stripes } from '../../src/packs/print-layouts/ornaments'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL, valuesTaken } from '../layouts/read-layouts'
import { ink, shoot } from '../motion/stage'

const layouts = printLayouts.layout!
testLayouts(layouts)

// Each row gives the layout's key, the lyric, the scene and the lines expected from top to bottom.
// Params are fixed where the output hangs on them: `page0` 3 with `step` 10 puts the two chunks of
// the contents on pages 003 and 013.
test.each<[string, string, Scene, string[]]>([
  [
    'contents',
    '遠くで鳴った',
    { params: { variant: 'rows', ctx: true, page0: 3, step: 10 } },
    ['目次', 'CONTENTS', '序章000', '01遠くで003', '02鳴った013', '終章037'],
  ],
  ['headlineDeck', '夢', { line: -1 }, ['特集01', '夢', 'No.01／01:23.45／1字']],
  ['headlineDeck', '夢', { lineText: '夢の雨' }, ['特集05', '夢', '夢の雨', '—01:23.45/No.05']],
  [
    'footnote',
    'さくら夢',
    { params: { marks: 'kome', top: false }, lineText: 'さくら夢の雨' },
    ['※1', '※2', 'さくら夢', '※1さくらSAKURA', '※2夢01:25.45／さくら夢の雨', '—038—'],
  ],
  [
    'dictionary',
    'さくら',
    { line: 20, end: 87.456, note: '花', params: { variant: 'entry', page: 1005 } },
    ['005さ─SAKURA', 'sakura', '◆さくら名', 'さ', '1花', '201:23.45─01:27.453字'],
  ],
  ['numbered', 'きょうは、', { params: { variant: 'rows' } }, ['STEP', 'きょう', '01', 'は、', '02']],
  [
    'stationSign',
    '色を',
    { lineText: 'あの日の夜明けの色を覚えていたいから' },
    ['TS', '色を', '18', 'No.05', '日の夜明けの覚えていたい'],
  ],
  ['stationSign', 'さくら', { params: { num: 1 } }, ['TS', 'さくら', '01', 'Sakura', '←TS00TS02→']],
  ['routeMap', 'Go', {}, ['Go', 'Z07', 'Z']],
])('%s shows %s: %j', (key, text, scene, lines) => {
  expect(linesOf(layouts[key], text, scene)).toEqual(lines)
})

test('a table of contents in columns is read from the right', () => {
  // No `page0` or `step` is set here, so the page numbers are not pinned, and the digits are
  // stripped below before comparing.
  const params = { variant: 'tate', ctx: true }
  const columns = linesOf(layouts.contents, '夜明けの色だ', { params }, 'x')
  // Grouped by x, the columns come from left to right, so a page read from the right has its
  // heading last and the lyric's second chunk before its first.
  expect(columns.map((column) => column.replace(/\d/g, ''))).toEqual(['終', '色だ', '夜明けの', '序', '目次'])
})

test.each<[string, string, Scene, string[]]>([
  [
    'letterPaper',
    '夜明けの色を覚えた',
    { lineText: '夢の雨', params: { variant: 'tate' } },
    ['No.05', '色を覚えた', '夜明けの', '夢の雨'],
  ],
  [
    'omikuji',
    '夢',
    { line: 11, params: { rank: '大吉' } },
    ['商売学問', '旅行失物', '夢', '大吉', '第十二番'],
  ],
])('%s is read from the right', (key, text, scene, columns) => {
  // Here too the list runs from left to right: 夜明けの must follow 色を覚えた, because the beginning of
  // the lyric stands farther right.
  expect(linesOf(layouts[key], text, scene, 'x')).toEqual(columns)
})

test('the calendar goes on by a day with every line, and from the 1st again after the last', () => {
  const params = { variant: 'himekuri', off: 0, day: 27, days: 30 }
  const days = [-1, 0, 2, 3].map((line) => linesOf(layouts.calendar, '夢', { line, params }).at(-1))
  expect(days).toEqual(['金曜日27FRI', '土曜日28SAT', '月曜日30MON', '日曜日1SUN'])
})

test('February has no 29th, whatever length was drawn for the month', () => {
  const params = { month: 1, off: 0, day: 27, days: 31 }
  const pad = linesOf(layouts.calendar, '夢', { line: 1, params: { ...params, variant: 'himekuri' } })
  expect(pad.at(-1)).toBe('日曜日1SUN')
  // The month grid must obey the same limit as the pad, so its last row ends with 28.
  const grid = linesOf(layouts.calendar, '夢', { line: 0, params: { ...params, variant: 'month', day: 3 } })
  expect(grid.at(-1)).toBe('22232425262728')
})

test('the small stamps show the first character whole, also outside the basic plane', () => {
  const { glyphs } = drawn(layouts.stampSheet, '𠮷野家の夜', { params: { motif: 'char' } })
  // The lyric holds this character once, which leaves nine for the stamps. It is a surrogate pair,
  // two code units long, so taking `text[0]` would give half a character and the count would fall
  // short.
  expect(glyphs.filter(({ ch }) => ch === '𠮷')).toHaveLength(9 + 1)
})

test('a column that a crest pushes down stays on its curtain', () => {
  const { glyphs, box } = drawn(layouts.noren, 'さくらさくら', { params: { mon: true } })
  // Taking `y` as the middle of a glyph, `y + px / 2` is its foot. The lowest foot must lie above
  // the lower edge of the box.
  expect(Math.max(...glyphs.map(({ y, px }) => y + px / 2))).toBeLessThan(box!.y1)
})

test('a sticky note that leans under the next keeps its last letter clear of it', () => {
  // The first note leans by -7 and the others stand straight, so only the corner of the first can
  // slide under its neighbour.
  const params = { layout: 'cascade', chunks: ['さくら', '夢'], rots: [-7, 0, 0, 0] }
  const { glyphs, box } = drawn(layouts.stickyNotes, 'さくら夢', { params })
  const { x, px } = glyphs.find(({ ch }) => ch === 'ら')!
  const next = glyphs.find(({ ch }) => ch === '夢')!
  // The second note is centred on its single glyph and ends at the right of the box, so mirroring
  // that edge about the glyph gives the left one. With the glyph at 1000 and the box ending at
  // 1100, the note begins at 900.
  const itsLeftEdge = 2 * next.x - box!.x1
  expect(x + px / 4).toBeLessThan(itsLeftEdge)
})

test('the dark block under a headline of huge glyphs ends on its page', () => {
  const rects = vi.spyOn(CanvasRenderingContext2D.prototype, 'roundRect')
  const { box } = drawn(layouts.newspaper, '夜空', { params: { variant: 'tate', rev: true } })
  // Takes `y` and `h` from each call and adds them to get the foot of the rectangle. These are
  // arguments before any transform, hence the comparison with the height of the box and not with
  // `y1`.
  const feet = rects.mock.calls.map(([, y, , h]) => y + h)
  rects.mockRestore()
  expect(Math.max(...feet)).toBeCloseTo(box!.y1 - box!.y0)
})

test.each([
  ['#ff8800', true],
  ['#ffffff', false],
])('behind white letters, a poster with the accent %s has its dot in it: %s', (accent, kept) => {
  const params = { font: 'gothic_black', lines: ['夜空'], variant: 'stack', dot: true, head: 'LIVE' }
  const dots: unknown[] = []
  // A plain function is needed, as an arrow function would not receive the context as `this`. The
  // replacement adds no arc to the path; it notes the fill colour at the moment of the call, so
  // the colour has to be set before the arc is made.
  const arcs = vi.spyOn(CanvasRenderingContext2D.prototype, 'arc').mockImplementation(function (
    this: CanvasRenderingContext2D,
  ) {
    dots.push(this.fillStyle)
  })
  shoot({ text: '夜空', params }, 2, (env) =>
    layouts.poster.render(env.derive({ sc: { ...env.sc, bg: '#000000', fg: '#ffffff', accent } })),
  )
  arcs.mockRestore()
  // The canvas gives an opaque colour back as lowercase hex, which is why the accents are written
  // that way. The list with one entry also demands that exactly one arc was made.
  expect(dots.map((colour) => colour === accent)).toEqual([kept])
})

test('a scroll on a faster clock stays open until its exit', () => {
  const cut = { dur: 0.6, inDur: 0.3, outDur: 0.1 } as Cut
  // With pace 2, `ltb` runs twice as fast as the seconds. At 0.45 s it is already 0.9, beyond the
  // cut's 0.6, yet the exit begins only at 0.6 - 0.1 = 0.5 s, so the scroll must still be fully
  // open. At 0.6 s it is shut.
  const open = (seconds: number) => openness({ ltb: 2 * seconds, pace: 2, cut }, 0.08, 0.7, [0, 0.85])
  expect([open(0.45), open(0.6)]).toEqual([1, 0])
})

test('English keeps its words: on a ransom note in a tall frame, and in the copy that fills a page', () => {
  const rows = linesOf(layouts.ransom, 'I love everything', { ...TALL, params: { look: [] } })
  expect(rows).toEqual(['Ilove', 'everything'])

  const rowsDrawn = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText')
  const copy = { x: 0, y: 20, w: 300, rows: 9, pitch: 30, seed: 1, reveal: 1 }
  shoot({ text: '' }, 1, (env) => bodyRows(env, { text: 'some day soon ', font: 'mincho', size: 20 }, copy))
  // Each call draws a row, and splitting the rows at spaces brings back the words. A word broken
  // at the end of a row would add a fragment such as "da" to the set and fail the comparison.
  const words = rowsDrawn.mock.calls.flatMap(([row]) => row.split(' '))
  rowsDrawn.mockRestore()
  expect(new Set(words)).toEqual(new Set(['some', 'day', 'soon']))
})

test('stripes fill their rectangle whichever way they lean', () => {
  const covered = [50, -50].map((angle) => {
    const draw = (env: Parameters<typeof furniture>[0]) =>
      stripes(env, furniture(env), [200, 200, 800, 600], '#FFFFFF', 40, angle, -130)
    return ink(shoot({ text: '' }, 1, draw).pixels)
  })
  // One decimal place allows the two areas to differ by just under 5%. The next check keeps two
  // nearly empty drawings from passing as equal.
  expect(covered[1] / covered[0]).toBeCloseTo(1, 1)
  expect(covered[0]).toBeGreaterThan(10000)
})

test.each<[string, string, { W?: number; H?: number }, number]>([
  ['contents', '夢の声', {}, 6],
  ['contents', '夢の声', TALL, 5],
  ['contents', 'my love', {}, 5],
  ['newspaper', '夢', {}, 7],
  ['newspaper', 'my', {}, 6],
  ['vinyl', '一二三四五六', {}, 7],
  ['vinyl', '一二三四五六七', {}, 6],
  ['letterPaper', '夢', {}, 4],
  ['letterPaper', 'my', {}, 3],
  ['letterPaper', '사랑해', {}, 4],
  ['contents', '너를 사랑해', {}, 6],
  ['newspaper', '사랑해', {}, 7],
  ['chochin', '사랑해', {}, 4],
  ['chochin', '一二三四五六', {}, 4],
  ['chochin', '一二三四五六七', {}, 3],
  ['kakejiku', '夢', {}, 4],
  ['kakejiku', '夢', TALL, 3],
])('%s takes for %s in %j as many values as ever', (key, text, frame, count) => {
  // The count may change with the length, the script and the frame: vinyl takes 7 values for six
  // characters but 6 for seven, and kakejiku takes one fewer in a tall frame.
  expect(valuesTaken(layouts[key], text, frame)).toBe(count)
})
