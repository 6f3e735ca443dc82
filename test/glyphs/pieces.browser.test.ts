/*
 * Cuts real glyphs into pieces in a browser, draws them, and compares the pixels with the same
 * glyph drawn as text. It also checks the raster sizes, the tinted copies and the limits of the
 * caches in `glyphs`. All drawing goes to one shared canvas, which `alphaOf` resets before each
 * picture. The caches and `maxRes` are shared as well and are set back after each test.
 */
import { afterEach, expect, test } from 'vitest'
import type { DrawEnv, Glyph, PieceFn, TextItem } from '../../src/contract'
import { MIB, mk } from '../../src/core'
import { fontCSS, setLang } from '../../src/fonts'
import { drawPieces, glyphs, PID, PT } from '../../src/glyphs'

const SIDE = 400
const FONT = 'gothic_bold'
const ctx = mk(SIDE, SIDE).getContext('2d', { willReadFrequently: true })!

/** The alpha of every pixel after `draw`. */
const alphaOf = (draw: () => void) => {
  // The reset clears transform, font and alignment along with the pixels, so nothing set by an
  // earlier drawing can shift this one.
  ctx.reset()
  draw()
  const { data } = ctx.getImageData(0, 0, SIDE, SIDE)
  return data.filter((_, i) => i % 4 === 3)
}

/** How much of the ink of `b` is elsewhere in `a`. */
const strayed = (a: Uint8ClampedArray, b: Uint8ClampedArray) => {
  const sum = (of: (i: number) => number) => a.reduce((total, _, i) => total + of(i), 0)
  return sum((i) => Math.abs(a[i] - b[i])) / sum((i) => b[i])
}

/** Draws a glyph of 256 px in pieces, in the middle. */
const inPieces = (ch: string, pieceFn: PieceFn, fields: Partial<TextItem> = {}, rot = 0) => {
  const it: TextItem = { text: ch, font: FONT, size: 256, x: 0, y: 0, pieceFn, ...fields }
  const env = { ctx } as DrawEnv
  return drawPieces(env, it, { i: 0 } as Glyph, ch, SIDE / 2, SIDE / 2, rot, 1, 1, '#FF0000', 1, 256)
}

const asText = (ch: string, rot = 0) =>
  alphaOf(() => {
    ctx.translate(SIDE / 2, SIDE / 2)
    ctx.rotate((rot * Math.PI) / 180)
    ctx.font = fontCSS(FONT, 256)
    ctx.textAlign = 'center'
    ctx.textBaseline = 'middle'
    ctx.fillText(ch, 0, 0)
  })

/**
 * Only pixels with more than half alpha count, so soft edges do not widen the box. The picture
 * must hold some ink, because the extremes of an empty list are infinite.
 */
const boundsOf = (alpha: Uint8ClampedArray) => {
  const lit = Array.from(alpha.keys()).filter((i) => alpha[i] > 127)
  const xs = lit.map((i) => i % SIDE)
  const ys = lit.map((i) => Math.floor(i / SIDE))
  const span = (values: number[]) => Math.max(...values) - Math.min(...values) + 1
  return { w: span(xs), h: span(ys) }
}

afterEach(() => {
  glyphs.clear()
  glyphs.maxRes = 512
})

test('a glyph falls into its strokes, the largest first', () => {
  const { pieces } = glyphs.get(FONT, '三', 100)
  expect(pieces).toHaveLength(3)
  expect(pieces.map(({ area }) => area)).toEqual(pieces.map(({ area }) => area).toSorted((a, b) => b - a))
  // Pieces come by area, so the centres are sorted before they are compared. They are in em from
  // the middle of the glyph, with negative values above it.
  expect(pieces.map(({ cy }) => cy).toSorted((a, b) => a - b)).toEqual([
    expect.closeTo(-0.33, 1),
    expect.closeTo(0, 1),
    expect.closeTo(0.33, 1),
  ])
  expect(glyphs.get(FONT, '\u3000', 100).pieces).toEqual([])
})

test('the raster is as fine as the drawing needs, within its limit', () => {
  // Sizes double from 64 up to `maxRes`: 65 needs 128, and 1000 is held at 512. The method is
  // handed over without its object, so it must not depend on `this`.
  expect([1, 64, 65, 1000].map(glyphs.bucket)).toEqual([64, 64, 128, 512])
  glyphs.maxRes = 128
  expect([65, 1000].map(glyphs.bucket)).toEqual([128, 128])
})

test.each([
  ['心', 0, false],
  ['響', 90, false],
  ['夢', 30, true],
])('%s turned by %i, broken: %s: moved by nothing, the pieces make up the glyph', (ch, rot, shatter) => {
  // A fresh neutral record forces the pieces to be drawn. With `PID` the function would answer
  // false and leave the canvas empty.
  const drawn = alphaOf(() => expect(inPieces(ch, () => PT(), { shatter }, rot)).toBe(true))
  expect(strayed(drawn, asText(ch, rot))).toBeLessThan(0.05)
})

test('pieces at rest are left to be drawn as text, hidden and faint ones are not drawn', () => {
  const count = (pieceFn: PieceFn, drew: boolean) =>
    alphaOf(() => expect(inPieces('三', pieceFn)).toBe(drew)).filter((a) => a > 0).length
  expect(count(() => PID, false)).toBe(0)
  expect(count(() => null, true)).toBe(0)
  expect(count(() => PT(0, 0, 0, 1, 1, 0, 0.003), true)).toBe(0)
  // One hidden piece is enough to rule out plain text, which would show it again, so the pieces at
  // rest must now be drawn one by one.
  expect(count((_i, j) => (j ? PID : null), true)).toBeGreaterThan(0)
})

test('a piece function is told where the piece lies, and moves it from there', () => {
  const centres: number[][] = []
  const still = alphaOf(() => {
    // The position handed to the function is in canvas pixels, with the glyph's place and turn
    // already applied, while `cx` and `cy` of the piece are in em and not turned.
    inPieces('一', (_i, _j, _piece, x, y) => {
      centres.push([x, y])
      return PT()
    })
  })
  inPieces('一', (_i, _j, { cx, cy }, x, y) => {
    // Turned by 90 degrees, what lay to the right lies below.
    expect([x, y]).toEqual([expect.closeTo(200 - cy * 256), expect.closeTo(200 + cx * 256)])
    // A precision of -1 allows 5 px either way, as the stroke does not lie exactly in the middle
    // of the glyph.
    return PID
  }, {}, 90) // biome-ignore format: the function is what counts
  expect(centres[0]).toEqual([expect.closeTo(200, -1), expect.closeTo(200, -1)])
  const { w, h } = boundsOf(still)
  const stretched = boundsOf(alphaOf(() => inPieces('一', () => PT(0, 0, 0, 1, 4, 90))))
  // A stretch of 4 at 90 degrees makes the stroke four times as high and half as wide, so the
  // piece gets narrower as it gets longer.
  expect([stretched.w / w, stretched.h / h]).toEqual([expect.closeTo(0.5, 1), expect.closeTo(4, 0)])
})

test('a piece is tinted once for each colour; white is its own', () => {
  const [piece] = glyphs.get(FONT, '一', 64).pieces
  const red = glyphs.sprite(piece, '#FF0000')
  expect(glyphs.sprite(piece, '#FF0000')).toBe(red)
  expect([glyphs.sprite(piece, '#fff'), glyphs.sprite(piece, '#ffffff')]).toEqual([piece.cv, piece.cv])
  // The middle pixel of the sprite lies inside the single stroke, where the colour is solid.
  const middle = [red.width >> 1, red.height >> 1, 1, 1] as const
  expect(Array.from(red.getContext('2d')!.getImageData(...middle).data)).toEqual([255, 0, 0, 255])
})

test('the caches keep to their limits, and give back what they drop', () => {
  const first = glyphs.get(FONT, '一', 64).pieces[0]
  const tint = glyphs.sprite(first, '#FF0000')
  const second = glyphs.get(FONT, '二', 64).pieces[0]
  // With room for one entry, the older glyph is dropped. Its canvas shrinks to a width of 1, which
  // lets its memory go at once instead of waiting for garbage collection.
  glyphs.map.limit(1, MIB)
  expect([first.cv.width, second.cv.width > 1, glyphs.map.size]).toEqual([1, true, 1])
  // Changing the language empties both caches and shrinks the canvases in them; the second call
  // returns to the language the other tests use.
  setLang('ko')
  setLang('ja')
  expect([tint.width, second.cv.width, glyphs.map.size, glyphs.tint.size]).toEqual([1, 1, 0, 0])
  // The limit belongs to the shared cache, so it is widened again for whatever runs afterwards.
  glyphs.map.limit(1800, 96 * MIB)
})
