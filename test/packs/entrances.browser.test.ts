/*
 * Runs entrance recipes at a chosen progress and checks the item that comes back. Most tests
 * evaluate the glyph functions of that item and look at shift, clip, colour or visibility glyph by
 * glyph; others paint it and count strokes or read pixels. Where a recipe and the painting must
 * agree, both get the same environment.
 */
import { expect, test } from 'vitest'
import type { Ctx, LyricItem } from '../../src/contract'
import { combineChar, HIDDEN } from '../../src/glyphs'
import { drawFx } from '../../src/motion'
import { entrances } from '../../src/packs/entrances'
import { after, envAt, opsOf } from '../kit/lyric-item'

const enter = entrances.enter!
/**
 * Visibility is decided by identity with HIDDEN, so a glyph without any operation counts as shown.
 */
const shown = (it: LyricItem) => opsOf(it).map((op) => op !== HIDDEN)

test('glyphs take their turns from the start, or from the middle', () => {
  expect(shown(after(enter.riseMask, 0.2))).toEqual([true, true, false, false, false])
  expect(shown(after(enter.flipY, 0.3))).toEqual([false, true, true, true, false])
})

test('a letter on its side fades in instead of sliding out from behind an edge', () => {
  const [upright, turned] = opsOf(after(enter.riseMask, 0.5, { text: '夜A', vertical: true }))
  expect(upright?.clipY).toBeDefined()
  expect(turned).toMatchObject({ dx: 0, a: expect.any(Number) })
  expect(turned?.clipY).toBeUndefined()
})

test('every other glyph unfolds from its foot, spaces counted', () => {
  // The space holds index 2, which makes に number 3, an odd one. Were spaces skipped, it would be
  // number 2 and unfold the other way.
  const foot = (i: number, p: number) => opsOf(after(enter.fold, p, { text: '夜空 に響' }))[i]!.dy! > 0
  expect([foot(0, 0.1), foot(1, 0.2), foot(3, 0.45), foot(4, 0.6)]).toEqual([false, true, true, false])
})

test('a card has a back that tells it from its face', () => {
  // env is declared below, which works because the function is first called after that.
  const back = (color: string) => opsOf(after(enter.flipX, 0.12, { color }, env))[0]
  const env = envAt()
  // A back in the colour of the text could not be told from it, so text in the accent colour gets
  // the second accent.
  expect(back('#FFFFFF')).toMatchObject({ ch: '■', color: env.sc.accent.toLowerCase() })
  expect(back(env.sc.accent)).toMatchObject({ ch: '■', color: env.sc.accent2.toLowerCase() })
})

test('a line slides in from farther than a glyph, along its direction', () => {
  const way = (text: string, vertical: boolean) => {
    const { x, y } = after(enter.slideWhole, 0, { text, vertical })
    return [Math.abs(x - 960), Math.abs(y - 540)]
  }
  // That is 358.4 for two glyphs across and 145.6 for one glyph down. The side is left open, but
  // the other axis must not move.
  expect(way('夜空', false)).toEqual([expect.closeTo(100 * 3.2 * 1.12), 0])
  expect(way('夜', true)).toEqual([0, expect.closeTo(100 * 1.3 * 1.12)])
})

test('an edge shines on each glyph that is being rolled out, and on no space', () => {
  const env = envAt()
  let edges = 0
  // Replaces the stroke function before anything is painted, so that edges are counted.
  env.line = () => void edges++
  drawFx(env, after(enter.unroll, 0.4, { text: '夜 空に響' }, env))
  // The first four have begun; none has come to rest.
  expect(edges).toBe(3)
})

test.each(['splitJoin', 'outlineFill', 'echoIn'])('%s: all that is drawn of a glyph goes with it', (key) => {
  const env = envAt()
  const drawn = (fall: number) => {
    const it = after(enter[key], 0.3, {}, env)
    // The fall goes in front of the functions the recipe has added, so charFn has to be combined
    // anew before painting.
    it.charFns.unshift(() => ({ dy: fall })) // as a treatment does
    const { width, height } = env.ctx.canvas
    env.ctx.clearRect(0, 0, 1920, 1080)
    drawFx(env, { ...it, charFn: combineChar(it.charFns) })
    const { data } = env.ctx.getImageData(0, 0, width, height)
    const rows = Array.from({ length: height }, (_, y) => data.subarray(4 * width * y, 4 * width * (y + 1)))
    // Alpha is the fourth byte of a pixel. Rows without ink become -1, which keeps them out of
    // both the search for the top and the maximum.
    const inked = rows.map((row, y) => (row.some((value, i) => i % 4 === 3 && value > 20) ? y : -1))
    return [inked.find((y) => y >= 0)!, Math.max(...inked)]
  }
  const [top, foot] = drawn(0)
  // The canvas has a quarter of the scene's resolution: 200 units down are 50 rows.
  expect(drawn(200)).toEqual([top + 50, foot + 50])
})

test('hollow text stays hollow', () => {
  const it = after(enter.outlineFill, 0.5, { fill: false, stroke: 3 })
  expect([it.pre, it.stroke]).toEqual([undefined, 3])
  expect(after(enter.strokeDraw, 0.9, { fill: false, stroke: 3 }).stroke).toBe(3)
})

test('blinds open from the top, those of columns from the right', () => {
  const opened = (vertical: boolean) => {
    const rects: number[][] = []
    const env = envAt()
    const it = after(enter.blinds, 0.1, { text: '夜空\n響く', vertical }, env)
    // Areas without width are still closed and are not recorded.
    const rect = (...area: number[]) => void (area[2] && rects.push(area))
    it.clipFn!({ ...pen, rect } as unknown as Ctx, env, it)
    return rects.map(([x, y]) => (vertical ? x : y))
  }
  const pen = { save() {}, restore() {}, translate() {}, rotate() {}, transform() {} }
  // The stub ignores translations, so these are coordinates about the middle of the text: negative
  // y is above it, positive x to its right.
  expect(Math.max(...opened(false))).toBeLessThan(-60)
  expect(Math.min(...opened(true))).toBeGreaterThan(60)
})

test('a glyph that is an item of its own takes the way of the whole line', () => {
  const at = (key: string, x: number) => after(enter[key], 0, { text: '夜', x, y: 540 }).x
  // 460 lies 500 left of the centre, so the glyph starts at 10; one at the centre has no way to
  // go.
  expect([at('trackIn', 460), at('trackIn', 960)]).toEqual([960 - 1.9 * 500, 960])
  expect(at('trackOut', 460)).toBe(960)
  for (const key of ['magnet', 'inkBleed'])
    expect(shown(after(enter[key], 0.01, { text: '夜' }))).toEqual([true])
})

test.each([
  [3, 10, 0.65],
  [3, 40, 0.95],
  [0.4, 40, 0.3],
])('decoding in a cut of %f s with %i glyphs takes %f s', (dur, n, length) => {
  expect(enter.resolve.inDur!(dur, n)).toBeCloseTo(length)
})
