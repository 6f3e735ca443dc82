/*
 * Tests entrances at chosen stages of their progress, from 0 towards 1. Some checks read the op
 * that an entrance sets for each glyph, with its shift, scale, turn or hiding; others fill its
 * clip path or draw the item and look at the pixels. Where an item is drawn with glyph functions,
 * these are first combined into the one function that drawing uses. The canvas is a quarter of the
 * frame in size, so positions in the frame are converted before pixels are read.
 */
import { expect, test } from 'vitest'
import type { DrawEnv, TextItem } from '../../src/contract'
import { clamp } from '../../src/core'
import { combineChar, HIDDEN } from '../../src/glyphs'
import { drawFx } from '../../src/motion'
import { materialEntrances } from '../../src/packs/material-entrances'
import { after, envAt, opsOf } from '../kit/lyric-item'
import { SCALE } from '../motion/stage'

const enter = materialEntrances.enter!

test('a glyph shoots up from below, drawn out; in a column from the left, also a letter on its side', () => {
  const [row] = opsOf(after(enter.springIn, 0.05, { text: '夜' }))
  const [column] = opsOf(after(enter.springIn, 0.05, { text: '夜', vertical: true }))
  const [turned] = opsOf(after(enter.springIn, 0.05, { text: 'A', vertical: true }))
  expect([row!.dy! > 50, row!.sy! > 1, row!.sx! < 1]).toEqual([true, true, true])
  // The row rises from below, the column comes from the left, so the shift changes its axis and
  // sign and the two scales change places.
  expect([column!.dx, column!.sx, column!.sy]).toEqual([-row!.dy!, row!.sy, row!.sx])
  // A letter on its side has its own height along the x axis of the frame, so its scales stay as
  // they are in a row.
  expect([turned!.dx, turned!.sy, turned!.sx]).toEqual([-row!.dy!, row!.sy, row!.sx])
})

test.each([false, true])('glyphs roll on the line, and do not skid (vertical: %s)', (vertical) => {
  for (const seed of [1, 2, 3, 4]) {
    const env = envAt(0.1, { seed })
    const [first, last] = [0.2, 0.25].map((p) => opsOf(after(enter.rollIn, p, { vertical }, env)))
    const i = first.findIndex((op, k) => op !== HIDDEN && first[k] !== null)
    const way = vertical ? last[i]!.dy! - first[i]!.dy! : last[i]!.dx! - first[i]!.dx!
    // Rolling without a skid means that the way equals the angle in radians times the radius, here
    // 50: a turn of 57.3 degrees has to go with 50 pixels.
    expect((last[i]!.rot! - first[i]!.rot!) * (Math.PI / 180) * 50).toBeCloseTo(way)
  }
})

test('no seed leaves all glyphs in their own places', () => {
  for (let seed = 0; seed < 20; seed++) {
    // Neighbours stand 100 pixels apart, so index plus shift in hundreds is the place where a
    // glyph lies. For two glyphs `[1, 0]` says that they have changed places.
    const places = (text: string) =>
      opsOf(after(enter.shuffle, 0.05, { text, seed })).map((op, i) => i + Math.round((op?.dx ?? 0) / 100))
    expect(places('夜空')).toEqual([1, 0])
    const five = places('夜空に響く')
    // Sorting a copy shows that each place is taken exactly once, while `five` keeps its order for
    // the next check.
    expect([...five].sort()).toEqual([0, 1, 2, 3, 4])
    expect(five).not.toEqual([0, 1, 2, 3, 4])
  }
})

test('teeth alternate in a line, and among the items of a layout that sets every glyph by itself', () => {
  const below = (fields: Partial<TextItem>) =>
    opsOf(after(enter.zipper, 0.1, fields)).map((op) => Math.sign(op?.dy ?? 0))
  expect(below({ text: '空に響く' })).toEqual([-1, 1, -1, 1])
  // A glyph set by itself is always the first of its item, so its side has to come from `mi`.
  expect([0, 1, 2, 3].flatMap((mi) => below({ text: '空', mi }))).toEqual([-1, 1, -1, 1])
})

test('the ball lands on every glyph in turn, and on no space', () => {
  const shown = (text: string, p: number) =>
    opsOf(after(enter.bounceBall, p, { text }))
      .filter((_, i) => text[i] !== ' ')
      .map((op) => op !== HIDDEN)
  // The second glyph appears between 0.75 and 0.77 although a space lies before it: the space
  // hides no landing of its own in the count.
  expect(shown('夜 空', 0.2)).toEqual([true, false])
  expect(shown('夜 空', 0.75)).toEqual([true, false])
  expect(shown('夜 空', 0.77)).toEqual([true, true])
  expect([0.44, 0.46].map((p) => shown('夜', p))).toEqual([[false], [true]])
})

test('numbers roll on reels of digits', () => {
  const signs = (text: string) => {
    // The log collects the signs that are drawn, so the space in the first text must not turn up
    // in it.
    const env = envAt(0, {}, { glyphLog: [] })
    drawFx(env, after(enter.odometer, 0.15, { text }, env))
    return env.glyphLog!.map(({ ch }) => ch).join('')
  }
  expect(signs('2026 12')).toMatch(/^\d+$/)
  expect(signs('２０２６年')).toMatch(/\D/)
})

/** How much of the text's box is open at p, in pixels. */
const opened = (key: string, p: number, fields: Partial<TextItem> = {}) => {
  const env = envAt()
  const it = after(enter[key], p, fields, env)
  const { ctx } = env
  const { width, height } = ctx.canvas
  ctx.clearRect(0, 0, 1920, 1080)
  // The clip function adds to the current path. It is filled here instead of used as a clip, so
  // the alpha shows which pixels it lets through.
  ctx.beginPath()
  it.clipFn!(ctx, env, it)
  ctx.fill()
  const { data } = ctx.getImageData(0, 0, width, height)
  let open = 0
  // Steps of 4 in the frame are single pixels on the canvas: (960, 540) is read at column 240, row
  // 135. The box of 480 by 80 thus gives 120 by 20 samples, the divisor below.
  for (let y = 540 - 40; y < 540 + 40; y += 4)
    for (let x = 960 - 240; x < 960 + 240; x += 4)
      open += clamp(data[4 * ((y / 4) * width + x / 4) + 3] / 250)
  return open / (20 * 120)
}

// Shapes that turn the other way round than their neighbours would cut holes into them.
test.each(['stickerPeel', 'clockWipe', 'inkDrop', 'brushReveal', 'interlace', 'dither', 'liquidFill'])(
  '%s uncovers more and more, without seams and holes',
  (key) => {
    for (const vertical of [false, true]) {
      // Five columns of one glyph each, set without extra space between them, cover the same box
      // as the row does.
      const text = vertical ? '夜\n空\nに\n響\nく' : '夜空に響く'
      const steps = [0, 0.2, 0.4, 0.6, 0.8, 0.999].map((p) => opened(key, p, { text, vertical, lead: 1 }))
      expect(steps[0]).toBe(0)
      // The tolerance of 0.002 is about five of the 2400 samples. Before the first step there is
      // none, so it is compared with 0.
      for (const [k, open] of steps.entries())
        expect(open).toBeGreaterThanOrEqual((steps[k - 1] ?? 0) - 0.002)
      expect(steps[5]).toBeCloseTo(1, 2)
    }
  },
)

test('the top of a long column stays when the block over it has sunk', () => {
  const env = envAt()
  const it = after(enter.invertBox, 0.95, { text: '夜'.repeat(26), size: 36, vertical: true }, env)
  env.ctx.beginPath()
  it.clipFn!(env.ctx, env, it)
  // A column of 26 glyphs at 36 pixels is 936 long and begins at 72, so this point, 90, is the
  // middle of its first glyph. `isPointInPath` takes canvas pixels, hence the scale.
  expect(env.ctx.isPointInPath(SCALE * 960, SCALE * (540 - 12.5 * 36))).toBe(true)
})

test('patterned text uncrumples piece by piece; text that cannot come apart spins whole', () => {
  const inPieces = (fields: Partial<TextItem>) => after(enter.crumple, 0.3, fields).pieceFns.length > 0
  expect([{ pattern: 'dots' }, { fill: false }, { dash: 0.5 }].map(inPieces)).toEqual([true, false, false])
})

/** The first and last row with ink. */
const rowsOf = ({ ctx }: DrawEnv) => {
  const { width, height } = ctx.canvas
  const { data } = ctx.getImageData(0, 0, width, height)
  const inked: number[] = []
  // An alpha of 20 or less does not count, which leaves out the faint rims of soft edges.
  for (let y = 0; y < height; y++)
    if (data.subarray(4 * width * y, 4 * width * (y + 1)).some((value, i) => i % 4 === 3 && value > 20))
      inked.push(y)
  return [inked[0], inked[inked.length - 1]]
}

test.each([
  'tornJoin',
  'quarters',
  'noteUnfold',
  'stickerPeel',
  'splitFlap',
  'odometer',
  'matrixRain',
  'glint',
  'printRegister',
])('%s: all parts of the text go with it', (key) => {
  const env = envAt()
  const drawn = (fall: number) => {
    const it = after(enter[key], 0.3, { text: '夜空', size: 60, y: 500 }, env)
    // The entrance has been applied already, so a part that remembered the old position instead of
    // reading it from the item when drawn would stay behind.
    it.y += fall // as a hold does
    env.ctx.clearRect(0, 0, 1920, 1080)
    drawFx(env, { ...it, charFn: combineChar(it.charFns) })
    return rowsOf(env)
  }
  const [top, foot] = drawn(0)
  // 200 pixels in the frame are 50 rows on the canvas.
  expect(drawn(200)).toEqual([top + 50, foot + 50])
})

const marks = ['rect', 'line', 'circle', 'arc', 'rrect', 'poly'] as const

test.each(
  `pendulum slingshot bounceBall snapRail ripple zipper tiltUp noteUnfold tornJoin loupe crtOn interlace
  loadingBar brushReveal inkDrop liquidFill clockWipe bubbles tokoroten`.split(/\s+/),
)('%s: no marks are drawn for faint and hollow copies of the lyric', (key) => {
  const drawn = (fields: Partial<TextItem>) => {
    // A new env for each call, because its drawing functions are replaced by counters.
    const env = envAt()
    let count = 0
    for (const mark of marks) env[mark] = () => void count++
    for (const p of [0.1, 0.3, 0.5]) {
      const it = after(enter[key], p, fields, env)
      drawFx(env, { ...it, charFn: combineChar(it.charFns) })
    }
    return count
  }
  // The lyric itself must get marks, otherwise the zeros below would prove nothing.
  expect(drawn({})).toBeGreaterThan(0)
  expect([drawn({ alpha: 0.5 }), drawn({ fill: false, stroke: 2 })]).toEqual([0, 0])
})
