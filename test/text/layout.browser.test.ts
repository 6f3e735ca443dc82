/*
 * Tests where the glyphs of a text are placed, in rows and in columns, and how large the whole
 * becomes. `layoutText` gives the middle of each glyph relative to the item's point, with the
 * total size in `W` and `H` and the count in `N`. Sizes are 100 in the layout tests, so that
 * offsets read as hundredths of the size. `fitSize` is checked by measuring a text at the size it
 * returns.
 */
import { afterEach, expect, test } from 'vitest'
import type { TextItem } from '../../src/contract'
import { metrics } from '../../src/fonts'
import { centerBB, fitSize, layoutText, measure, setTypeset, unionBB } from '../../src/text'

const item = (text: string, fields: Partial<TextItem> = {}): TextItem => ({
  text,
  font: 'gothic_bold',
  size: 100,
  x: 0,
  y: 0,
  ...fields,
})

afterEach(() => setTypeset(false))

// Japanese characters are as wide as they are high.
test.each<[string, Partial<TextItem>, [x: number, y: number][], w: number, h: number]>([
  [
    '夢の声',
    {},
    [
      [-100, 0],
      [0, 0],
      [100, 0],
    ],
    300,
    100,
  ],
  [
    '夢の',
    { align: 'left', track: 0.2 },
    [
      [50, 0],
      [170, 0],
    ],
    220,
    100,
  ],
  [
    '夢の',
    { align: 'right' },
    [
      [-150, 0],
      [-50, 0],
    ],
    200,
    100,
  ],
  [
    '夢の\n声',
    { lead: 2 },
    [
      [-50, -100],
      [50, -100],
      [0, 100],
    ],
    200,
    300,
  ],
  ['夢\n', {}, [[0, -65]], 100, 230],
  [
    '夢の\n声',
    { vertical: true, lead: 0 },
    [
      [65, -50],
      [65, 50],
      [-65, 0],
    ],
    230,
    200,
  ],
  [
    '夢の\n声',
    { vertical: true, align: 'left', lead: 1 },
    [
      [50, 50],
      [50, 150],
      [-50, 50],
    ],
    200,
    200,
  ],
  [
    '夢の',
    { vertical: true, align: 'right' },
    [
      [0, -50],
      [0, 50],
    ],
    100,
    200,
  ],
  ['', {}, [], 1, 100],
])('%j, %j', (text, fields, places, w, h) => {
  // Without a `lead`, or with 0, lines are 1.3 sizes apart: one character and the empty line after
  // it make 100 + 130 = 230, so the character stands at -65. A text without glyphs still measures
  // 1 by 100.
  const lay = layoutText(item(text, fields))
  expect(lay.map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual(places)
  expect([Math.round(lay.W), Math.round(lay.H), lay.N]).toEqual([w, h, places.length])
})

test('vertical text turns Latin, dashes and brackets, and moves small marks to the upper right', () => {
  const lay = layoutText(item('夢A〜っ。「', { vertical: true }))
  expect(lay.map(({ ch, r90, vx, vy }) => [ch, r90, vx, vy])).toEqual([
    ['夢', false, 0, 0],
    ['A', true, 0, 0],
    ['〜', true, 0, 0],
    ['っ', false, 11, -11],
    ['。', false, 30, -30],
    ['「', true, 0, 0],
  ])
  expect(lay[1].h).toBeCloseTo(100 * metrics.adv('gothic_bold', 'A'))
})

test('in a column the marks of a Latin word lie on their side with it', () => {
  // A turned glyph is as high as its advance, so a height under 70 tells it from one that fills a
  // cell of 100.
  const turned = (text: string) =>
    layoutText(item(text, { vertical: true })).map(({ r90, h }) => r90 && h < 70)
  expect(turned('it’s, é')).toEqual([true, true, true, true, true, false, true])
  expect(turned('夢,')).toEqual([false, false])
})

test('in a column a space fills a cell, but not between words of Latin or hangul', () => {
  // The glyph at index 1 is the space in each of these texts.
  const heights = ['雨 雨', 'a b', '비 비'].map((text) => layoutText(item(text, { vertical: true }))[1].h)
  const word = 100 * metrics.adv('gothic_bold', ' ')
  expect(heights).toEqual([100, expect.closeTo(word), expect.closeTo(word)])
})

test('typeset characters of any size stand on one line', () => {
  setTypeset(true)
  const [first, particle] = layoutText(item('君の声', { align: 'left' }))
  // Each middle is moved by 36 * (1 - fs), which gives -6.48 and 7.92, so y + 36 * fs is 36 for
  // both: that is the common line.
  expect(first).toMatchObject({ fs: 1.18, x: expect.closeTo(59), y: expect.closeTo(-6.48) })
  expect(particle).toMatchObject({ fs: 0.78, x: expect.closeTo(118 + 35.1), y: expect.closeTo(7.92) })
})

test.each<[Partial<TextItem>]>([[{}], [{ vertical: true, lead: 2 }], [{ sx: 0.5, sy: 1.2, track: 0.1 }]])(
  'fitted text fills the tighter side of its box: %j',
  (opt) => {
    for (const [maxW, maxH] of [
      [400, 9000],
      [9000, 400],
      [400, 300],
    ]) {
      const { w, h } = measure(
        item('夢の\n声', { track: 0, ...opt, size: fitSize('夢の\n声', 'gothic_bold', maxW, maxH, opt) }),
      )
      // One side must be filled and the other not exceeded, so the larger of the two ratios is 1.
      expect(Math.max(w / maxW, h / maxH)).toBeCloseTo(1)
    }
  },
)

test('boxes around boxes, and a stand-in where there is none', () => {
  const stand = centerBB({ W: 640, H: 1080 }, null)
  expect(stand).toMatchObject({ x0: 224, y0: 432, x1: 416, y1: 648 })
  expect(unionBB(null, null)).toBeNull()
  // With a single box the same object comes back. Two boxes give a new one, with its middle worked
  // out afresh, (0 + 416) / 2 = 208, and without the glyph boxes.
  expect(unionBB(null, stand)).toBe(stand)
  const far = { ...stand, x0: 0, x1: 300, boxes: [{ x: 0, y: 0, w: 1, h: 1 }] }
  expect(unionBB(far, stand)).toEqual({ x0: 0, y0: 432, x1: 416, y1: 648, cx: 208, cy: 540, boxes: [] })
})

test.each([false, true])('what has no width takes no room (vertical: %s)', (vertical) => {
  const sizeOf = (text: string) => {
    // Tracking is on because a mark counted as a glyph would then add 10 even with no width of its
    // own.
    const { W, H } = layoutText({ text, font: 'mincho', size: 100, track: 0.1, x: 0, y: 0, vertical })
    return [W, H]
  }
  expect(sizeOf('葛\u{e0100}の\u200b空\ufe0f')).toEqual(sizeOf('葛の空'))
})
