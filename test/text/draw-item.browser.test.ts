/*
 * Draws items with `drawItem` and checks the box it returns, the pixels and the glyph log. The
 * picture is 480 by 270, a quarter of the 1920 by 1080 in which items are placed, so lengths are
 * multiplied by `SCALE` before they are compared with pixels. Many effects are drawn in two ways
 * that must look alike within a small difference. Typesetting is a switch for the whole module, so
 * it is turned off after each test, even a failed one.
 */
import { afterEach, describe, expect, test } from 'vitest'
import type { BBox, DrawEnv, GlyphLogEntry, TextItem } from '../../src/contract'
import { mk } from '../../src/core'
import { HIDDEN, PID, PT } from '../../src/glyphs'
import { drawItem, setTypeset } from '../../src/text'
import { difference, ink, SCALE, shoot } from '../motion/stage'

const item = (fields: Partial<TextItem> = {}): TextItem => ({
  text: '夢の声',
  font: 'gothic_bold',
  size: 200,
  x: 960,
  y: 540,
  color: '#FFFFFF',
  ...fields,
})

/**
 * The changes go into the environment before the item is drawn. `result` is the box, `pixels` the
 * RGBA values of the whole frame.
 */
const picture = (fields: Partial<TextItem>, pass?: DrawEnv['pass'], changes: Partial<DrawEnv> = {}) =>
  shoot({}, 0, (env) => drawItem(Object.assign(env, changes), item(fields)), pass)

afterEach(() => setTypeset(false))

test.each<[string, Partial<TextItem>, DrawEnv['pass']?]>([
  ['no text', { text: '' }],
  ['white space', { text: ' 　' }],
  ['half a pixel', { size: 0.5 }],
  ['too faint', { alpha: 0.002 }],
  ['every glyph hidden', { charFn: () => HIDDEN }],
  ['glyphs edge-on', { charFn: () => ({ sx: 0 }) }],
  ['glyphs behind shut masks', { charFn: () => ({ clipY: [0.2, 0.1] }) }],
  ['kept out of the ghosts', { ghost: false }, 'A'],
])('nothing to see, no box: %s', (_, fields, pass) => {
  const { result, pixels } = picture(fields, pass)
  // The box is null, not an empty one. A mask from 0.2 to 0.1 has its ends crossed and shows
  // nothing.
  expect(result).toBeNull()
  expect(ink(pixels)).toBe(0)
})

test.each<[Partial<TextItem>, Partial<BBox>]>([
  [{ rot: 40 }, { x0: 660, x1: 1260, y0: 440, y1: 640, cx: 960 }],
  [
    { align: 'left', sx: 0.5 },
    { x0: 960, x1: 1260, cx: 960 },
  ],
  [{ sx: -1 }, { x0: 660, x1: 1260 }],
  [
    { charFn: (i) => (i ? HIDDEN : { dx: 10, s: 2, sx: 9, rot: 45 }) },
    { x0: 570, x1: 970, y0: 340, y1: 740 },
  ],
])('the box of %j', (fields, box) => {
  // The box leaves out the item's turn: three glyphs of 200 give 600 about 960 at any angle. In
  // the last row only the first glyph counts: its middle is 760 + 10 = 770, and s = 2 makes it 400
  // broad, so 570 to 970. Its `sx` and `rot` do not enter.
  const near = Object.entries(box).map(([key, value]) => [key, expect.closeTo(value as number)])
  expect(picture(fields).result).toMatchObject(Object.fromEntries(near))
})

test('ghosts know their own colour only', () => {
  const fields: Partial<TextItem> = {
    gradient: ['#00FF00', '#0000FF'],
    stroke: 8,
    strokeColor: '#00FF00',
    extrude: { n: 3, dx: 300, dy: 0, color: '#00FF00' },
    shadow: { color: '#0000FF', blur: 90 },
    charFn: () => ({ color: '#00FF00' }),
  }
  const { pixels } = picture(fields, 'A')
  // A ghost keeps the breadth of the outline, so it has the ink of plain outlined text. Gradient,
  // shadow, extrusion and the glyph's own colour must not show: green and blue stay at 0
  // throughout.
  expect(ink(pixels)).toBe(ink(picture({ stroke: 8 }).pixels))
  expect(pixels.some((value, i) => i % 4 < 3 && i % 4 > 0 && value > 0)).toBe(false)
})

const colourAt = (pixels: Uint8ClampedArray, y: number) => [
  ...pixels.slice(4 * (Math.round(y * SCALE) * 480 + 240)).slice(0, 3),
]

test('a gradient follows every glyph', () => {
  const { pixels } = picture({ text: '■', gradient: ['#FF0000', '#0000FF'], charFn: () => ({ rot: 180 }) })
  // Turned by 180 degrees, the glyph takes its gradient along, so blue, the lower end, comes out
  // on top.
  const [above, below] = [colourAt(pixels, 480), colourAt(pixels, 600)]
  expect(above[2]).toBeGreaterThan(above[0])
  expect(below[0]).toBeGreaterThan(below[2])
})

// The pairs must look alike.
test.each<[string, Partial<TextItem>, Partial<TextItem>]>([
  ['a finished write-on', { dash: 1 }, {}],
  ['pieces at rest', { pieceFn: () => PID }, {}],
  ['a half tint', { charFn: () => ({ tint: ['#FF0000', 0.5] }) }, { color: '#FF8080' }],
  [
    "a half tint of a glyph's own colour",
    { charFn: () => ({ color: '#0000FF', tint: ['#FF0000', 0.5] }) },
    { color: '#800080' },
  ],
  [
    'a gradient, which takes no tint',
    { gradient: ['#00FF00', '#0000FF'], charFn: () => ({ tint: ['#FF0000', 1] }) },
    { gradient: ['#00FF00', '#0000FF'] },
  ],
  ['resting pieces, blurred', { pieceFn: () => PID, blur: 9 }, { blur: 9 }],
  [
    'an outline on a scaled glyph',
    { size: 100, stroke: 12, charFn: () => ({ s: 2 }), text: '夢' },
    { stroke: 12, text: '夢' },
  ],
  [
    'a mask wider than a turned glyph',
    { text: 'jl', vertical: true, charFn: () => ({ clipX: [-0.7, 0.7] }) },
    { text: 'jl', vertical: true },
  ],
  [
    'an extrusion, on a scaled glyph',
    { text: '■', size: 100, charFn: () => ({ s: 2 }), extrude: { n: 1, dx: 300, dy: 0 } },
    { text: '■', extrude: { n: 1, dx: 300, dy: 0 } },
  ],
])('%s', (_, a, b) => {
  // The breadth of an outline and the offset of an extrusion do not grow with a glyph's scale:
  // size 100 at s = 2 looks like size 200 with the same 12 or 300.
  const [one, other] = [picture(a).pixels, picture(b).pixels]
  // Two blank pictures would be alike as well, so there must be some ink.
  expect(ink(one)).toBeGreaterThan(100)
  expect(difference(one, other)).toBeLessThan(50)
})

test('an outline under the fill leaves its shape alone', () => {
  const white = (fields: Partial<TextItem>) => {
    const { pixels } = picture(fields)
    // Green is at offset 1 of a pixel and alpha two further on. The red outline has no green, so
    // this counts the white fill alone.
    return pixels.filter((value, i) => i % 4 === 1 && value > 200 && pixels[i + 2] > 200).length
  }
  const outline = { stroke: 20, strokeColor: '#FF0000' }
  expect(white(outline)).toBeLessThan(0.8 * white({}))
  expect(white({ ...outline, strokeUnder: true }) / white({})).toBeCloseTo(1, 1)
})

test('a mask in typeset text leaves small characters whole', () => {
  setTypeset(true)
  const masked = picture({ charFn: () => ({ clipX: [-0.5, 0.5] }) }).pixels
  expect(difference(masked, picture({}).pixels)).toBeLessThan(50)
})

describe('a soft item is its sharp picture, blurred as one', () => {
  const filtered = (fields: Partial<TextItem>, filter: string) => {
    const { pixels } = picture(fields)
    const sharp = mk(480, 270)
    const result = mk(480, 270).getContext('2d', { willReadFrequently: true })!
    // `putImageData` ignores the filter, so the sharp picture goes onto a canvas of its own first
    // and is then drawn through the filter.
    sharp.getContext('2d')!.putImageData(new ImageData(new Uint8ClampedArray(pixels), 480), 0, 0)
    result.filter = filter
    result.drawImage(sharp, 0, 0)
    return result.getImageData(0, 0, 480, 270).data
  }

  /** What is next to clear has any colour: it counts for as much as it covers. */
  const covering = (pixels: Uint8ClampedArray) =>
    pixels.map((value, i) => (i % 4 < 3 ? (value * pixels[i | 3]) / 255 : value))
  const expectAlike = (one: Uint8ClampedArray, other: Uint8ClampedArray) =>
    expect(difference(covering(one), covering(other))).toBeLessThan(48)

  test.each<[string, Partial<TextItem>]>([
    ['in the middle', {}],
    ['turned and sheared', { rot: 30, skew: 20 }],
    ['outlined and extruded', { stroke: 40, extrude: { n: 4, dx: 200, dy: 100, color: '#FF0000' } }],
    ['with a word for a glyph', { charFn: () => ({ ch: 'everything' }), text: '夢' }],
    ['with pieces far away', { pieceFn: (_i, j) => PT(j * 150, -j * 90, 0, 1 + j) }],
  ])('%s', (_, fields) => {
    // A blur of 24 is 24 * 0.25 = 6 pixels in the picture. Some items of the table reach far
    // beyond their glyph cells, and would be cut off if the cells alone set the room for the blur.
    const soft = picture({ ...fields, blur: 24 }).pixels
    expect(ink(soft)).toBeGreaterThan(1000)
    expectAlike(soft, filtered(fields, 'blur(6px)'))
  })

  test('also from outside the frame', () => {
    const fields = { text: '夢', x: 100, y: 1000, size: 900 }
    // The glyph runs past the left and lower edges of the frame, and what lies outside must still
    // blur into it. `filtered` starts from a picture already cut at the frame, so here the filter
    // is set on the context itself.
    const whole = shoot({}, 0, (env) => {
      env.ctx.filter = 'blur(6px)'
      drawItem(env, item(fields))
    }).pixels
    expectAlike(picture({ ...fields, blur: 24 }).pixels, whole)
  })

  test.each([8, 12, 64, 160])('by %d, also a glyph alone', (blur) => {
    const fields = { text: '夢', rot: 20 }
    const soft = picture({ ...fields, blur }).pixels
    expectAlike(soft, filtered(fields, `blur(${blur * SCALE}px)`))
    expectAlike(soft, picture({ ...fields, charFn: () => ({ blur }) }).pixels)
  })

  test('with a glow', () => {
    const soft = picture({ shadow: { color: '#FF0000', blur: 80, dx: 60 } }).pixels
    // A canvas shadow with a blur of 80 has a deviation of half that, 40, which is 10 pixels at a
    // quarter. The offset of 60 becomes 15.
    expectAlike(soft, filtered({}, 'drop-shadow(15px 0 10px #FF0000)'))
  })

  test('sharp where filters are off', () => {
    const sharp = picture({ blur: 24 }, 'main', { allowFilter: false }).pixels
    expect(difference(sharp, picture({}).pixels)).toBe(0)
  })
})

test('the log holds all it takes to draw the glyphs again', () => {
  const glyphLog: GlyphLogEntry[] = []
  const fields: Partial<TextItem> = {
    text: '夢の、\nLove',
    vertical: true,
    rot: 20,
    skew: 10,
    sx: 0.8,
    charFn: (i) => ({ rot: i * 9, s: 1 + i / 10, a: 0.8, color: i % 2 ? '#FF0000' : undefined }),
  }
  const drawn = picture(fields, 'main', { glyphLog }).pixels
  const again = shoot({}, 0, ({ ctx }) => {
    ctx.save()
    ctx.textAlign = 'center'
    ctx.textBaseline = 'middle'
    for (const { ch, m, font, color, a } of glyphLog) {
      // The logged matrix is complete, the stage's scale included: it replaces the transform, and
      // the glyph is drawn centred at (0, 0).
      ctx.setTransform(...m)
      Object.assign(ctx, { font, fillStyle: color, globalAlpha: a })
      ctx.fillText(ch, 0, 0)
    }
    ctx.restore()
  }).pixels
  // Three characters and four letters; the line break is no glyph.
  expect(glyphLog).toHaveLength(7)
  expect(difference(drawn, again)).toBeLessThan(3)

  const hidden = picture(fields, 'main', { glyphLog: [], hideText: true })
  expect(hidden.result?.boxes).toHaveLength(7)
  expect(ink(hidden.pixels)).toBe(0)
})

test.each<[string, Partial<TextItem>]>([
  [
    'glyph',
    {
      charFn: (i) => {
        if (i) throw new Error('broken')
        return { clipX: [0, 1] }
      },
    },
  ],
  [
    'piece',
    {
      pieceFn: (i) => {
        if (i) throw new Error('broken')
        return PT(5)
      },
    },
  ],
  [
    'blurred piece',
    {
      blur: 9,
      pieceFn: (i) => {
        if (i) throw new Error('broken')
        return PT(5)
      },
    },
  ],
])('a %s function that throws leaves the surface as it was', (_, fields) => {
  // The function succeeds once before it throws, so the failure can come in the middle of the
  // work. The two pictures drawn afterwards must match exactly: nothing left behind may show in
  // the first of them.
  shoot({}, 0, (env) => expect(() => drawItem(env, item(fields))).toThrow('broken'))
  expect(difference(picture({ blur: 9 }).pixels, picture({ blur: 9 }).pixels)).toBe(0)
})
