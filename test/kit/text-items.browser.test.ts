/*
 * Exercises the kit's helpers for text items: functions that pose glyphs, boxes and pivots,
 * windows and clips, and marks drawn along with a text. Items come from `lyricItem`; recipes add
 * glyph functions to `charFns`, and `charFn` holds their merged form, which copies need. Some
 * tests read the operations or positions directly, others draw through `drawItem` or `drawFx` and
 * measure the ink. Positions are in the item's own space unless they are taken to the frame.
 */
import { expect, test } from 'vitest'
import type { DrawEnv, GlyphFn, GlyphOp, LyricItem } from '../../src/contract'
import { HIDDEN } from '../../src/glyphs'
import * as K from '../../src/kit'
import { drawFx } from '../../src/motion'
import { keepingReadable } from '../../src/motion/colours-on-plates'
import { drawItem, measured } from '../../src/text'
import { difference, ink, SCALE, shoot } from '../motion/stage'
import { envAt, lyricItem, opsOf } from './lyric-item'

const giving =
  (op: GlyphOp | null): GlyphFn =>
  () =>
    op

test('a copy cannot be made before the recipes have run', () => {
  // Undefined means that the glyph functions have not been merged yet; null, the default of
  // `lyricItem`, means that they have and that there is nothing to do.
  const unmerged = lyricItem({ charFn: undefined })
  expect(() => K.copyOf(unmerged)).toThrow('hook')
  expect(() => K.drawTwin(envAt(), unmerged, {})).toThrow('hook')
})

test('a copy does something else instead of one function', () => {
  const it = lyricItem({ text: '夜' })
  const own = giving({ dx: 100 })
  it.charFns.push(giving({ dx: 1 }), own, giving({ dx: 10 }))
  expect(opsOf(it, K.instead(it, own, giving({ dx: 1000 })))[0]?.dx).toBe(1011)
  expect(opsOf(it, K.instead(it, own))[0]?.dx).toBe(11)

  const treated = lyricItem()
  keepingReadable(treated, () => treated.charFns.push(own))
  // A function added while `keepingReadable` runs cannot be exchanged, and the caller gets null
  // and has to cope with that.
  expect(K.instead(treated, own)).toBeNull()
})

test('glyphs come and go in turn, spaces included, and a lone one does not wait', () => {
  const pose = (q: number) => ({ a: q })
  const arriving = (text: string, p: number) => {
    const ops = opsOf(lyricItem({ text }), K.arriving(p, K.ordLR, 0.5, pose))
    return ops.map((op) => (op?.hide ? 'hidden' : (op?.a ?? 'rest')))
  }
  // Five glyphs start at 0 to 1 in steps of a quarter, spread over half the time. The second is at
  // (0.5 - 0.25 × 0.5) / 0.5 = 0.75; a finished one gets no operation at all.
  expect(arriving('ab cd', 0.5)).toEqual(['rest', 0.75, 0.5, 0.25, 'hidden'])
  expect(arriving('夜', 0.25)).toEqual([0.5])
  const leaving = opsOf(lyricItem({ text: 'ab cd' }), K.leaving(0.5, K.ordC, 0.5, pose))
  // From the centre outwards the middle glyph is gone first, its neighbours are halfway, and the
  // ends have not begun.
  expect(leaving).toEqual([null, { a: 0.5 }, HIDDEN, { a: 0.5 }, null])
})

test('a glyph that is an item of its own has its place in the cut', () => {
  const env = envAt(0, { text: '夜空 に響' })
  // `mi` counts the cut's glyphs without the space, so `に` is 2 of 0 to 3. An index past the end,
  // such as 9, is held at the last place.
  const places = [0, 1, 2, 3, 9].map((mi) => {
    const it = lyricItem({ text: '夜', mi })
    return [K.isSingle(env, it), K.indexOf(env, it)(0, 1), K.orderOf(env, it)(0, 1, measured(it).lay[0])]
  })
  expect(places).toEqual([0, 1, 2, 3, 3].map((at) => [true, at, at / 3]))
  const lone = lyricItem({ text: '夜' })
  expect(K.isSingle(envAt(0, { text: '夜' }), lone)).toBe(false)
  expect(K.orderOf(envAt(0, { text: '夜' }), lone)(0, 1, measured(lone).lay[0])).toBe(0)
})

/** Where the middle of an item's text is drawn. */
const middle = (it: LyricItem) => {
  const { cx, cy } = K.lBox(it)
  return K.toD(it, cx, cy)
}

test.each<[string, (it: LyricItem) => void]>([
  ['sizeAbout', (it) => K.sizeAbout(it, 1.7)],
  ['scaleAbout', (it) => K.scaleAbout(it, 1.5, 0.4)],
  ['setTrack', (it) => K.setTrack(it, 0.6)],
  ['rotateAbout', (it) => K.rotateAbout(it, 40, K.lBox(it).cx, K.lBox(it).cy)],
])('%s leaves the middle of the text in place, however that is set', (_name, change) => {
  // With `align` the anchor lies at an end of the text, so changing size or angle alone would
  // carry the middle away.
  for (const fields of [
    {},
    { align: 'left' },
    { align: 'right', rot: 25 },
    { align: 'left', vertical: true },
  ]) {
    const it = lyricItem(fields as Partial<LyricItem>)
    const [x, y] = middle(it)
    const before = K.dBox(it)
    change(it)
    expect(middle(it)).toEqual([expect.closeTo(x), expect.closeTo(y)])
    // Makes sure that the change did something, as a helper without effect would pass the line
    // above.
    expect(K.dBox(it)).not.toEqual(before)
  }
})

test('the box in the frame takes in how the text turns and leans', () => {
  const size = (it: LyricItem) => [K.dBox(it).w, K.dBox(it).h]
  expect(size(lyricItem())).toEqual([expect.closeTo(500), 100])
  expect(size(lyricItem({ rot: 90 }))).toEqual([expect.closeTo(100), expect.closeTo(500)])
  // Leaning by 45 degrees adds the height once to the width: 500 + 100 × tan 45° = 600. The 7 in
  // the next case is padding on each side.
  expect(size(lyricItem({ skew: 45 }))).toEqual([expect.closeTo(600), 100])
  const { x0, w, h } = K.dBox(lyricItem({ align: 'left' }), 7)
  expect([x0, w, h]).toEqual([953, expect.closeTo(514), 114])
})

test('a window stands still while glyphs move and grow through it, upright and on their side', () => {
  const it = lyricItem({ text: '夜A', vertical: true, sx: 1.5, sy: 2 })
  for (const g of measured(it).lay) {
    // The window must not move with the glyph, so `throughWindow` has to undo these shifts and
    // scales, as well as the item's own `sx` and `sy`.
    const op = { dx: 30, dy: -12, s: 2, sx: 0.5 }
    const { clipX, clipY } = K.throughWindow(it, g, op, [-40, 10], [-160, 170])
    // Back from shares of the glyph's own box to the item's space, as the text draws it.
    const [x, y] = K.glyphPos(g, it)
    // The `A` lies on its side in a column, so its vertical shares run across the frame, and in
    // the opposite direction. Hence the swap, the minus sign and the sorting below.
    const [across, down] = g.r90 ? [clipY!, clipX!] : [clipX!, clipY!]
    const [kx, ky] = g.r90 ? [-it.sy * 2, it.sx * 2 * 0.5] : [it.sx * 2 * 0.5, it.sy * 2]
    const xs = across.map((share) => x + op.dx + share * g.w * kx)
    const ys = down.map((share) => y + op.dy + share * g.h * ky)
    expect(xs.sort((a, b) => a - b)).toEqual([expect.closeTo(-40), expect.closeTo(10)])
    expect(ys).toEqual([expect.closeTo(-160), expect.closeTo(170)])
    expect(clipX![0]).toBeLessThan(clipX![1])
    expect(clipY![0]).toBeLessThan(clipY![1])
  }
})

test.each(['夜', 'ー'])('a window over %s in a column is open to the sides that it is not given', (text) => {
  const inkOf = (x?: [number, number], y?: [number, number]) => {
    const it = lyricItem({ text, size: 400, vertical: true })
    it.charFn = (_i, g) => K.throughWindow(it, g, {}, x, y)
    return ink(shoot({}, 0, (env) => drawItem(env, it)).pixels)
  }
  // The glyph is 400 wide and the window reaches 300 to either side of its middle, so it cuts
  // nothing; leaving an axis out must give the same ink.
  const wide: [number, number] = [-300, 300]
  expect([inkOf(undefined, wide), inkOf(wide)]).toEqual([inkOf(wide, wide), inkOf(wide, wide)])
})

test.each(['夜', 'A'])(
  'the left half of %s is on the left, and its upper half above, also in a column',
  (text) => {
    const inked = (x: [number, number], y?: [number, number]) => {
      const charFn: GlyphFn = (_i, g) => K.shownPart(g, x, y)
      const it = lyricItem({ text, size: 400, vertical: true, charFn })
      const { pixels } = shoot({}, 0, (env) => drawItem(env, it))
      const places = Array.from({ length: pixels.length / 4 }, (_, i) => i).filter((i) => pixels[4 * i + 3])
      return { columns: places.map((i) => i % 480), rows: places.map((i) => Math.floor(i / 480)) }
    }
    const left = inked([-1, 0])
    const upper = inked([-1, 1], [-1, 0])
    // The picture's middle lies between columns 239 and 240 and between rows 134 and 135. The
    // second value of each pair shows that the other axis was not cut as well.
    expect([Math.max(...left.columns), Math.max(...left.rows) > 140]).toEqual([239, true])
    expect([Math.max(...upper.rows), Math.max(...upper.columns) > 245]).toEqual([134, true])
  },
)

test('a hinged glyph turns about its hinge', () => {
  const { rot, dx, dy } = K.hinged(90, 50, 20)
  // The hinge, from the turned glyph's centre, lies at (-20, 50).
  expect([rot, dx! - 20, dy! + 50]).toEqual([90, expect.closeTo(50), expect.closeTo(20)])
})

test('lines reach as far as their glyphs show', () => {
  const it = lyricItem({ text: '夜空 に\n響' })
  const span = (li: number, a0: number, a1: number, c: number, n: number) => ({
    li,
    c,
    n,
    a0: expect.closeTo(a0),
    a1: expect.closeTo(a1),
  })
  const width = measured(it).w
  expect(K.lines(it)).toEqual([span(0, -width / 2, width / 2, -65, 3), span(1, -50, 50, 65, 1)])
  // Indices count the space but not the line break, so 3 is `に` and 4 is `響`. An alpha of 0.04
  // counts as unseen and 0.05 as seen, which leaves `空` alone in the first line.
  it.charFn = (i) => [HIDDEN, null, null, { a: 0.04 }, { a: 0.05 }][i]
  expect(K.lineSpans(it)).toEqual([
    span(0, 100 - width / 2, 200 - width / 2, -65, 1),
    span(1, -50, 50, 65, 1),
  ])
  // Unlike `lineSpans`, `lines` takes no notice of what the glyph function hides.
  expect(K.lines(it)[0].n).toBe(3)
  const column = lyricItem({ text: '夜空', vertical: true, sx: 2, x: 0 })
  expect(K.lineSpans(column)).toEqual([span(0, -100, 100, 0, 2)])
  expect(K.lineFracs(column)).toEqual([0.25, 0.75])
  expect(K.lineFracs(lyricItem({ text: '夜' }))).toEqual([0.5])
})

test('glyphs are listed where they are drawn, small kana nudged in their cells', () => {
  const it = lyricItem({ text: 'っ夜', vertical: true, sx: 2 })
  it.charFn = (i) => (i ? { dy: 7, s: 3 } : null)
  const places = (nudged: boolean) => K.glyphList(it, nudged).map(({ x, y, s }) => [x, y, s])
  expect(places(true)).toEqual([
    [22, -61, 1],
    [0, 57, 3],
  ])
  expect(places(false)[0]).toEqual([0, -50, 1])
})

test('without music the beat goes on at its own pace', () => {
  // 1.2 s at 0.5 s a beat is 2 whole beats and 0.2 s. A beat from the music is handed back as the
  // same object.
  expect(K.beatOf({ beat: null, ltb: 1.2 }, 0.5)).toEqual({ since: expect.closeTo(0.2), len: 0.5, index: 2 })
  const beat = { since: 0.1, len: 0.4, index: 7 }
  expect(K.beatOf({ beat, ltb: 1.2 }, 0.5)).toBe(beat)
})

test.each([
  ['assemble arrives until 0.83 s', 'assemble', 'cut', 0.5, [0, 0.8], [0.84, 2, 4]],
  ['fall leaves from 3.2 s on', 'blur', 'fall', 0.5, [3.25, 4], [0, 3.15]],
  ['an exit without length', 'blur', 'fall', 0, [], [0, 3.9]],
])('in pieces: %s', (_what, enter, exit, outDur, flying, resting) => {
  const inPieces = (lt: number) => K.inPieces(envAt(lt, { enter, exit, outDur }), lyricItem())
  // The times lie close to either side of the moment when the pieces come together or part, so a
  // shift of a few hundredths of a second fails here.
  expect(flying.map(inPieces)).toEqual(flying.map(() => true))
  expect(resting.map(inPieces)).toEqual(resting.map(() => false))
})

test('an exit has the last word over nothing: from 0.998 on the text is not there', () => {
  const { blink } = K.leavingNothing({
    blink: { name: '点', apply: (_env, it) => void it.charFns.push(giving({ dx: 5 })) },
  })
  const at = (p: number) => {
    const it = lyricItem({ text: '夜' })
    blink.apply(envAt(), it, p, { dur: 4, inDur: 0.6, outDur: 0.5 })
    return [it.alpha, opsOf(it)[0]?.dx]
  }
  // Just below the limit the recipe works as usual; at the limit the item's alpha is 0 and the
  // recipe's offset is gone.
  expect(at(0.997)).toEqual([1, 5])
  expect(at(0.998)).toEqual([0, undefined])
})

test.each<[string, Partial<LyricItem>]>([
  ['turned and leaning', { rot: 20, skew: 12 }],
  [
    'cut on all sides',
    { clip: [800, 1100], clipY: [520, 2000], clipFn: (ctx) => ctx.rect(700, 0, 350, 2000) },
  ],
  [
    'in stripes',
    {
      rot: 5,
      bands: [
        [500, 530, -100],
        [530, 560, 60],
      ],
    },
  ],
  [
    'in upright stripes',
    {
      vbands: [
        [700, 850, -100],
        [850, 1000, 60],
      ],
      bands: [[500, 530, -100]],
    },
  ],
  [
    'out of focus, and in stripes',
    {
      blur: 32,
      bands: [
        [500, 530, -100],
        [530, 560, 60],
      ],
    },
  ],
])('marks go with their text: %s', (_how, fields) => {
  const alpha = (draw: (env: DrawEnv) => unknown) => shoot({}, 1, draw).pixels.filter((_, i) => i % 4 === 3)
  const text = alpha((env) => drawFx(env, lyricItem(fields)))
  const mark = alpha((env) => {
    const it = lyricItem(fields)
    // `withFx` already applies place, turn, lean and blur, so the copy has them set to zero;
    // otherwise they would act twice.
    K.withFx(env, it, (soft) => drawItem(soft, K.copyOf(it, { x: 0, y: 0, rot: 0, skew: 0, blur: 0 })))
  })
  // Without this an empty picture on both sides would count as a match.
  expect(text.filter(Boolean).length).toBeGreaterThan(300)
  expect(difference(text, mark)).toBeLessThan(fields.blur ? 20 : 3)
})

test('marks over the text stand where it is drawn, as strong as it is, and the ghosts have none', () => {
  const seen = (alpha: number, pass?: 'A') => {
    const draw = (env: DrawEnv) => {
      const it = lyricItem({ text: '　', alpha })
      K.postLocal(env, it, ({ x0, y0, w, h }, a) => env.rect(x0, y0, w, h, '#FFFFFF', a))
      // The mark is registered before the text grows, yet it must get the box as it is when drawn.
      K.sizeAbout(it, 2)
      drawFx(env, it)
    }
    return shoot({}, 1, draw, pass).pixels
  }
  // The text is a blank, so the ink is the mark's alone. The tolerance is 5000 around 40000, which
  // a box of the old size, 10000, would miss.
  expect(ink(seen(1)) * (1 / SCALE) ** 2).toBeCloseTo(200 ** 2, -4)
  expect(ink(seen(0.01))).toBe(0)
  expect(ink(seen(1, 'A'))).toBe(0)
})

test('a clip without shapes shows nothing', () => {
  const clipped = (path: Parameters<typeof K.clipLocal>[1]) => {
    const draw = (env: DrawEnv) => {
      const it = lyricItem()
      K.clipLocal(it, path)
      drawFx(env, it)
    }
    return ink(shoot({}, 1, draw).pixels)
  }
  expect(clipped(() => {})).toBe(0)
  expect(clipped((ctx, { x0, y0, w, h }) => ctx.rect(x0, y0, w, h))).toBeGreaterThan(1000)
})
