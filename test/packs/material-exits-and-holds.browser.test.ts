/*
 * Tests exits and holds in two ways: applied directly to an item, whose ops, pieces and paths are
 * then read, or named in a cut that is rendered to pixels. The second way finds recipes by key, so
 * the pack is registered first. Exits in rendered cuts run from 3.5 s to 4 s, which is why a
 * progress p becomes the moment 3.5 + 0.5 * p. Several tests set the same text once as a whole and
 * once as an item per glyph, since a recipe has to treat both as one cut.
 */
import { expect, test } from 'vitest'
import type { DrawEnv, GlyphOp, LyricItem, TextItem } from '../../src/contract'
import { combineChar, HIDDEN } from '../../src/glyphs'
import { drawCoarse, restingGlyphs, toD, turned } from '../../src/kit'
import { drawFx, mainDraw } from '../../src/motion'
import { materialExitsAndHolds } from '../../src/packs/material-exits-and-holds'
import { registerPack } from '../../src/packs/pack'
import { drawItem } from '../../src/text'
import { after, envAt, lyricItem, opsOf } from '../kit/lyric-item'
import { ink, SCALE, shoot } from '../motion/stage'

registerPack(materialExitsAndHolds)
const exit = materialExitsAndHolds.exit!
const hold = materialExitsAndHolds.hold!
/**
 * Leaves out glyphs without an op and hidden ones, so what remains has numbers to compare.
 */
const moving = (it: LyricItem) => opsOf(it).filter((op) => op && op !== HIDDEN) as GlyphOp[]

/** A cut of four glyphs, each an item of its own. */
const singles = (apply: (fields: Partial<TextItem>) => LyricItem) =>
  [...'夜空に響'].map((text, mi) => apply({ text, mi, x: 400 + 300 * mi }))

test.each([
  ['rocketOff', -1],
  ['balloonOff', -1],
  ['flutterOut', 1],
  ['matrixOut', 1],
])('%s: up is up and down is down, however the text lies', (key, side) => {
  for (const rot of [0, 90, 200]) {
    // Shifts are given along the axes of the text. Turning them by `rot` gives the way in the
    // frame, where a positive y points down.
    const ways = moving(after(exit[key], 0.6, { rot })).map(({ dx = 0, dy = 0 }) => turned(dx, dy, rot)[1])
    expect(Math.max(...ways.map((way) => way * side))).toBeGreaterThan(200)
    // Some glyph must go more than 200 pixels the right way, and none more than 30 the wrong way.
    expect(Math.min(...ways.map((way) => way * side))).toBeGreaterThan(-30)
  }
})

test.each(['bounceOff', 'rollOff'])('%s: the glyph nearest to the side leaves first', (key) => {
  const sides = [1, 2, 3, 4, 5].map((seed) => {
    const ways = opsOf(after(exit[key], 0.2, {}, envAt(0, { seed }))).map((op) => op?.dx ?? 0)
    // Just one of the two outer glyphs has moved by now and the other adds 0, so the sign of the
    // sum is the side.
    const side = Math.sign(ways[0] + ways[4])
    expect(ways.map((way) => way !== 0)).toEqual(
      side < 0 ? [true, true, false, false, false] : [false, false, false, true, true],
    )
    return side
  })
  // Five seeds must bring up both sides, or half of the check above would never run.
  expect(new Set(sides).size).toBe(2)
})

test('a clock takes the glyphs away in reading order', () => {
  const it = after(exit.clockOut, 0.5)
  const ctx = document.createElement('canvas').getContext('2d')!
  // This canvas has no scale, so the path can be asked about points of the frame directly, even
  // those outside the small canvas.
  it.clipFn!(ctx, envAt(1.5), it)
  // Just before noon and just after it: a hand passes the one last and the other first.
  const partsLeft = restingGlyphs(it).map(
    ({ x, y, h }) => [-2, 2].filter((aside) => ctx.isPointInPath(...toD(it, x + aside, y - 0.4 * h))).length,
  )
  // Two points beside the middle of each glyph are tested: the first glyph has lost both, the
  // third is half way with one left, and the last has kept both.
  expect([partsLeft[0], partsLeft[2], partsLeft[4]]).toEqual([0, 1, 2])
})

test('a clock wipes a lyric of one character while its hand goes round', () => {
  const isGone = (p: number) => after(exit.clockOut, p, { text: '夢' }, envAt(0, { text: '夢' })).alpha === 0
  expect([0.4, 0.5].map(isGone)).toEqual([false, true])
})

test.each([1, 2, 3, 4])('a zip shuts the last glyph too (seed %i)', (seed) => {
  for (const text of ['夜空', '夜空に響', 'i will fill']) {
    const env = envAt(0, { text, seed })
    // Each glyph becomes an item with its place counted without spaces, while the env still holds
    // the whole text.
    const alone = [...text.replaceAll(' ', '')].map((ch, mi) => ({ text: ch, mi }))
    for (const fields of [{ text }, ...alone]) {
      expect(opsOf(after(exit.zipOut, 0.8, fields, env)).filter((op) => op !== HIDDEN)).toEqual([])
    }
  }
})

test.each(
  `scorchOut scanOut stripesOut eraserOut shredOut hingeOut rollUpOut zipOut clapShut clockOut floodOut slashOut
  scribbleOut`.split(/\s+/),
)('%s shows what it works with also on hollow text', (key) => {
  // With the text hidden, whatever ink is left comes from the exit itself.
  const withoutText = (env: DrawEnv) =>
    mainDraw(env.derive({ hideText: true }), lyricItem({ fill: false, stroke: 2 }))
  const inked = (p: number) =>
    ink(shoot({ text: '夜空に響く', exit: key }, 3.5 + 0.5 * p, withoutText).pixels)
  // Ink at either moment is enough, as a tool need not be in view at both.
  expect(inked(0.1) + inked(0.5)).toBeGreaterThan(0)
})

test('an eraser leaves single glyphs at the rim of the frame until it comes by', () => {
  for (const [x, y] of [
    [1880, 100],
    [40, 1000],
  ]) {
    const left = (p: number) =>
      ink(
        shoot(
          { text: '夜空', exit: 'eraserOut' },
          3.5 + 0.5 * p,
          (env) => mainDraw(env, lyricItem({ text: '空', mi: 1, size: 70, x, y })),
          'A', // without the smear
        ).pixels,
      )
    // Early on the ink must equal that of the first moment exactly, so the glyph has not been
    // touched yet.
    expect(left(0.1)).toBe(left(0))
    expect(left(0.95)).toBe(0)
  }
})

test('a mosaic keeps what a hold does to the glyphs', () => {
  const inked = (s: number) => {
    const { pixels } = shoot({}, 0, (env) => {
      const it = after(exit.mosaicOut, 0.4, { size: 200, charFns: [() => ({ s })] }, env)
      // Combined after the exit has been applied, so that functions which the exit adds or removes
      // are taken into account.
      it.charFn = combineChar(it.charFns)
      drawFx(env, it)
    })
    return ink(pixels)
  }
  // Half the size means a quarter of the area. The limit of 0.6 leaves room for the coarse
  // squares, which reach beyond the strokes.
  expect(inked(0.5)).toBeLessThan(0.6 * inked(1))
})

test.each(['glassBreak', 'mosaicOut', 'rgbSplitOut'])(
  '%s: glyphs that were cut out of plates do not vanish in the ground without them',
  (key) => {
    const brightest = (colourOf: (env: DrawEnv) => string) => {
      const { pixels } = shoot({ text: '夜空に響く' }, 0, (env) => {
        const it = after(exit[key], 0.4, { size: 200, charFns: [() => ({ color: colourOf(env) })] }, env)
        it.charFn = combineChar(it.charFns)
        drawFx(env, it)
      })
      return pixels.reduce(
        (most, value, i) => (i % 4 === 1 && pixels[i + 2] > 100 ? Math.max(most, value) : most),
        0,
      )
    }
    expect(brightest(({ sc }) => sc.bg)).toBeGreaterThan(100)
    expect(brightest(() => '#FF0000')).toBeLessThan(30) // a colour that shows is kept
  },
)

test('the strips of a shredder draw only the glyphs near them', () => {
  const env = envAt(0, {}, { glyphLog: [] })
  drawFx(env, after(exit.shredOut, 0.6, { text: '夜空に響く歌を聞いてた' }, env))
  // The text has 11 glyphs: on average each is drawn by more than two strips, but by fewer than
  // eight.
  expect(env.glyphLog!.length).toBeGreaterThan(2 * 11)
  expect(env.glyphLog!.length).toBeLessThan(8 * 11)
})

test.each([
  ['vacuumOut', 'circle', 1],
  ['overexposeOut', 'rect', 3],
  ['eraserOut', 'rrect', 2],
  ['shockOut', 'circle', 2],
] as const)('%s shows what belongs to the cut once, though each glyph is an item', (key, shape, count) => {
  // All four items share this env and its counter, so an exit that drew its shape for each item
  // would reach four times the count.
  const env = envAt(0, { text: '夜空に響' })
  let drawn = 0
  env[shape] = () => void drawn++
  for (const it of singles((fields) => after(exit[key], 0.15, fields, env))) drawFx(env, it)
  expect(drawn).toBe(count)
})

/** Items whose parts must meet exactly before they move. */
const lying: Partial<TextItem>[] = [
  {},
  { vertical: true, size: 90 },
  { rot: -12, skew: 10 },
  { align: 'right', x: 1500, sx: 1.3 },
]

test.each([
  ['tearOut', 1e-4],
  ['slashOut', 0.1],
])('%s: until the parts move, nobody sees the cut', (key, p) => {
  for (const fields of lying) {
    const picture = (exitKey: string) =>
      shoot(
        { text: '夜空に響く', exit: exitKey },
        3.5 + 0.5 * p,
        (env) => mainDraw(env, { ...lyricItem({ ...fields }), color: env.sc.fg }),
        'A', // without the flash
      ).pixels
    const [whole, cut] = [picture('cut'), picture(key)]
    // Compares single channel values, not pixels. A few may differ where the soft edges of two
    // parts meet.
    expect(whole.filter((value, i) => Math.abs(value - cut[i]) > 90).length).toBeLessThan(150)
  }
})

test('only flat text crumbles; the glyphs of any other are blown away whole', () => {
  const flat = after(exit.sandOut, 0.5)
  expect([flat.pieceFns.length, flat.charFns.length]).toEqual([1, 0])
  for (const paint of [
    { fill: false },
    { gradient: ['#FFFFFF', '#000000'] },
    { pattern: 'dots' },
    { dash: 0.5 },
  ]) {
    const it = after(exit.sandOut, 0.5, paint as Partial<TextItem>)
    expect([it.pieceFns.length, it.charFns.length]).toEqual([0, 1])
  }
})

test('a mosaic is made of squares, each of one colour', () => {
  const { pixels } = shoot({}, 0, (env) => {
    const it = lyricItem({ size: 300 })
    drawCoarse(env, { x0: 200, y0: 300, w: 1600, h: 480 }, 40, (coarse) => drawItem(coarse, it))
  })
  const side = 40 * SCALE
  const at = (x: number, y: number) => pixels[4 * (1920 * SCALE * y + x) + 3]
  let inked = 0
  for (let y = 75; y < 195; y++) {
    for (let x = 50; x < 450; x++) {
      // Goes back to the upper left pixel of the square. With squares of 10 pixels, x = 67 lies 17
      // from the edge and is compared with x = 60.
      const corner = at(x - ((x - 50) % side), y - ((y - 75) % side))
      if (at(x, y) !== corner) throw new Error(`(${x}, ${y}) differs from its square`)
      if (corner) inked++
    }
  }
  // Empty squares are uniform too, so there has to be enough ink for the check to mean something.
  expect(inked).toBeGreaterThan(10000)
})

test.each(Object.keys(hold))('%s rests when nothing is to move', (key) => {
  const still = envAt(1.5)
  still.fx = { ...still.fx, motion: 0 }
  // `toEqual` overlooks fields that are undefined, but a glyph function or a changed number would
  // fail.
  expect(after(hold[key], 1, {}, still)).toEqual(lyricItem())
})

test.each([
  ['flashBox', 0.35],
  ['flipSwap', 0.5],
])('%s takes one glyph of the cut, whole or in items, and none while it fades out', (key, least) => {
  const changed = (items: LyricItem[]) => items.flatMap((it) => opsOf(it)).filter((op) => op).length
  const counts = [0.7, 1.3, 1.95, 2.3].map((lt) => {
    const env = envAt(lt, { text: '夜空に響' })
    const one = changed([after(hold[key], 1, { text: '夜空に響' }, env)])
    // Four items of one glyph must change as many glyphs as the one item of four, so the choice
    // has to be made for the cut and not for the item.
    expect(changed(singles((fields) => after(hold[key], 1, fields, env)))).toBe(one)
    // Just below this strength the hold must let go of its glyph.
    expect(changed([after(hold[key], least - 0.01, {}, env)])).toBe(0)
    return one
  })
  // Among the four moments there are some with one glyph and some with none, but none with two.
  expect(new Set(counts)).toEqual(new Set([0, 1]))
})

test('a flame has no glow where the text is soft, raised or glows by itself', () => {
  const env = envAt(1)
  const glows = (fields: Partial<TextItem>) => {
    const it = after(hold.glowFlicker, 1, fields, env)
    // Shadows are compared by identity, so one that the text brought along has to stay the very
    // same object.
    return it.shadow !== (fields.shadow ?? undefined)
  }
  expect(glows({})).toBe(true)
  expect(glows({ extrude: { n: 3, dx: 4, dy: 4 } })).toBe(false)
  expect(glows({ shadow: { blur: 3 } })).toBe(false)
  expect(glows({ charFns: [() => ({ blur: 2 })] })).toBe(false)
})
