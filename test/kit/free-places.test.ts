/*
 * Checks the geometry that places accents around a lyric, in a frame of 1000 by 600 with a margin
 * of 50. `room` builds an env around a lyric box, and the placing functions answer with a top left
 * corner, a flag for whether the place is free, and in some cases the side taken as signs. Other
 * tests cover the box remembered through a cut, the sorting of glyphs into lines, and points and
 * paths near the lyric.
 */
import { expect, test } from 'vitest'
import type { BBox, Cut, DecorParams, DrawEnv } from '../../src/contract'
import {
  box,
  clearOf,
  cornerSpot,
  freeRects,
  glyphLines,
  lyricBoxes,
  nearBB,
  onRim,
  part,
  spanned,
  spot,
} from '../../src/kit'

const P = { right: true, low: true, corner: false, v: 0 } as DecorParams
const room = (x0: number, y0: number, x1: number, y1: number) => {
  return { W: 1000, H: 600, margin: 50, box: spanned(box(x0, y0, x1, y1)) }
}
const middle = room(400, 250, 600, 350)
const whole = room(0, 0, 1000, 600)

test.each<[what: string, Partial<DecorParams>, [x: number, y: number]]>([
  ['under the wanted end', {}, [500, 370]],
  ['over it', { low: false }, [500, 170]],
  ['beside it', { v: 1 }, [620, 290]],
  ['beside its other end', { v: 3, right: false, low: false }, [280, 250]],
  ['in a corner', { corner: true }, [850, 490]],
])('a place %s', (_what, wish, at) => {
  // An accent of 100 by 60 with a gap of 20: under the box it starts at y 350 + 20 = 370 and ends
  // flush with the box's right edge, x 600 - 100 = 500.
  const { x, y, ok } = spot(middle, 100, 60, { ...P, ...wish }, 20)
  expect([x, y, ok]).toEqual([...at, true])
})

test('without room on the wanted side it is the one above or below; for those in corners, the one across', () => {
  const low = room(300, 450, 990, 560)
  // Below, the accent would end at 560 + 20 + 60 = 640, outside the frame, so it goes above, at
  // 450 - 20 - 60 = 370.
  expect(nearBB(low, 100, 60, P, 20)).toMatchObject({ ok: true, x: 860, y: 370, sx: 1, sy: -1 })
  const corner = { ...P, corner: true }
  expect(nearBB(low, 100, 60, corner, 20)).toMatchObject({ ok: true, x: 180, y: 500, sx: -1, sy: 1 })
  expect(cornerSpot(low, 100, 60, P)).toMatchObject({ ok: true, x: 50, y: 490, sx: -1, sy: 1 })
})

test('where nothing is free an accent stands in the corner that covers least of the lyric', () => {
  expect(nearBB(whole, 100, 60, P, 20)).toMatchObject({ ok: false, x: 850, y: 490 })
  expect(cornerSpot(room(0, 60, 1000, 600), 100, 60, P)).toMatchObject({ ok: false, y: 50, sx: 1, sy: -1 })
  // The accent would be 5 units clear of the lyric in every corner, too little to count as free.
  // No corner covers any of the lyric, so the wanted one stays.
  expect(cornerSpot(room(155, 115, 845, 485), 100, 60, P)).toMatchObject({ ok: false, sx: 1, sy: 1 })
})

test('free bands come with the roomiest first, and only where something fits', () => {
  const sides = (env: typeof middle) => freeRects(env, 20).map(({ side }) => side)
  // The frame leaves 500 units to the right, 300 below and to the left, and 200 above. In the next
  // case the 60 at either side is less than gap and margin together.
  expect(sides(room(300, 200, 500, 300))).toEqual(['r', 'b', 'l', 't'])
  expect(sides(room(60, 200, 940, 300))).toEqual(['b', 't'])
  expect(sides(whole)).toEqual([])
})

const cutBox = (held: boolean) => {
  // `boxOf` keeps what it has seen, so the calls in a test build on each other and their order
  // matters. The cut is recognised as an object, hence the one shared `cut` by default.
  const boxOf = lyricBoxes(held)
  const cut = {} as Cut
  return (given: BBox | null, pOut = 0, of = cut) => {
    const { x0, x1 } = boxOf({ W: 1000, H: 600, cut: of, pOut } as DrawEnv, given)
    return [x0, x1]
  }
}

test('accents go along with a lyric that leaves, or stay where it was', () => {
  for (const held of [false, true]) {
    const at = cutBox(held)
    // A box with a coordinate that is not a number counts as no box, and the last good one is
    // given instead.
    const none = box(5, 5, 6, Number.NaN)
    expect(at(null)).toEqual([350, 650])
    expect(at(box(100, 100, 300, 200))).toEqual([100, 300])
    expect(at(null)).toEqual([100, 300])
    expect(at(none)).toEqual([100, 300])
    expect(at(box(150, 100, 350, 200), 0.5)).toEqual(held ? [100, 300] : [150, 350])
    expect(at(box(700, 100, 800, 200), 0.9)).toEqual(held ? [100, 300] : [700, 800])
    expect(at(null, 0.5, {} as Cut), 'another cut').toEqual([350, 650])
  }
})

test('a box ends a little outside the frame, unless all of it is there', () => {
  expect(cutBox(true)(box(-500, 0, 1300, 100))).toEqual([-100, 1100])
  expect(cutBox(true)(box(1200, 0, 1300, 100))).toEqual([1200, 1300])
})

test('glyphs make lines from the top, columns from the right', () => {
  const glyph = (x: number, y: number) => ({ x, y, w: 20, h: 20 })
  const grid = [glyph(20, 15), glyph(-20, -10), glyph(20, -10), glyph(-20, 10)]
  // The frame's shape decides the reading: 80 by 60 gives rows, 80 by 200 gives columns. The glyph
  // at y 105 still shares a row with the one at 100.
  const lines = (frame: BBox) =>
    glyphLines(spanned({ ...frame, cx: 100, cy: 100, boxes: grid })).map((line) =>
      line.map(({ x0, y0 }) => [x0, y0]),
    )
  const rows = [
    [
      [70, 80],
      [110, 80],
    ],
    [
      [70, 100],
      [110, 105],
    ],
  ]
  expect(lines(box(60, 70, 140, 130))).toEqual(rows)
  const columns = [
    [rows[0][1], rows[1][1]],
    [rows[0][0], rows[1][0]],
  ]
  expect(lines(box(60, 0, 140, 200))).toEqual(columns)
  expect(glyphLines(spanned(box(0, 0, 100, 50)))).toEqual([])
})

test('a point knows how far it is from the lyric, and the way round it', () => {
  const lyric = box(100, 100, 300, 200)
  // The point is 20 units from the box: 10 beyond the first 10, which is half of the following 20.
  expect(clearOf(lyric, 200, 150, 10, 20)).toBe(0)
  expect(clearOf(lyric, 320, 150, 10, 20)).toBe(0.5)
  expect(clearOf(lyric, 900, 150, 10, 20)).toBe(1)
  // The rim is 300 by 200, so 1000 round, clockwise from the top left. A quarter is 250 along the
  // top, x 50 + 250 = 300.
  const round = [0, 0.25, 0.5, 0.75].map((f) => onRim(lyric, 50, f))
  expect(round).toEqual([
    [50, 50],
    [300, 50],
    [350, 250],
    [100, 250],
  ])
})

test('a part of a line keeps the corners between its ends', () => {
  const line = [
    [0, 0],
    [10, 0],
    [10, 10],
  ] as const
  // The line is 20 long, so the part runs from 5 to 15 and takes in the corner at 10. Ends past
  // the line are cut back to it, and a part without length is empty.
  expect(part(line, 0.25, 0.75)).toEqual([
    [5, 0],
    [10, 0],
    [10, 5],
  ])
  expect(part(line, 0, 2)).toEqual(line)
  expect(part(line, 0.5, 0.5)).toEqual([])
  expect(part([line[0], line[0]], 0, 1)).toEqual([])
  expect(part([], 0, 1)).toEqual([])
})
