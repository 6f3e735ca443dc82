/*
 * Applies the text treatments of one pack to a sample lyric item and reads what they leave on it,
 * such as fill, stroke, dashes, echo and glyph colours. The tests choose a moment and the fields
 * of the item, then compare single values or a short string of colours instead of pictures. The
 * outline test also resizes and draws the item before it reads the stroke.
 */
import { expect, test } from 'vitest'
import type { Params, TextItem } from '../../src/contract'
import { drawFx, resizeText } from '../../src/motion'
import { looks } from '../../src/packs/looks'
import { measure } from '../../src/text'
import { after, envAt, lyricItem, opsOf } from '../kit/lyric-item'

const treat = looks.treat!

test('what only goes with the lyric is not dressed up', () => {
  const dressed = (fields: Partial<TextItem>) =>
    Object.keys(treat).filter((key) => {
      // JSON writes a function inside an array as null, just like undefined, so a treatment that
      // merely sets a function could pass for unchanged; the second condition catches it.
      const changed = Object.entries(after(treat[key], 0, fields))
      return (
        JSON.stringify(changed) !== JSON.stringify(Object.entries(lyricItem(fields))) ||
        changed.some(([, value]) => typeof value === 'function')
      )
    })
  const shapes = ['italic', 'wide', 'tall'] // these go for all the text in the frame
  expect(dressed({ fill: false })).toEqual(shapes)
  expect(dressed({ alpha: 0.6 })).toEqual(['outline', 'dotted', ...shapes])
  expect(dressed({})).toEqual(Object.keys(treat))
})

test('hollow letters fill while their strokes fly, since those know flat colour only', () => {
  const fill = (lt: number) => after(treat.outline, 0, {}, envAt(lt, { enter: 'assemble' })).fill
  expect([0, 0.8, 0.9].map(fill)).toEqual([undefined, undefined, false])
})

test('an outline follows the size that the motion leaves', () => {
  const env = envAt(1)
  const it = after(treat.outlineFill, 0, {}, env)
  const { stroke } = it
  resizeText(it, 3)
  drawFx(env, it)
  expect(it.stroke).toBeCloseTo(3 * stroke!)
})

test('a block is as deep in long lines as in short ones, in fewer copies', () => {
  const copies = (text: string) => after(treat.extrude, 0, { text, size: 900 }).extrude?.n
  expect([copies('夜空に響く歌 夜空に響'), copies('夜空に響く歌 夜空に響く')]).toEqual([22, 12])
})

test('dashes crawl along the outline without a jump', () => {
  const dashes = (ltb: number) => after(treat.dotted, 0, {}, envAt(0, {}, { ltb })).strokeDash!
  const period = 0.086 / 0.22
  const usual = after(treat.dotted, 0, {}, envAt(0, {}, { ltb: 0 })).strokeDash!
  expect(usual).toEqual([expect.closeTo(5), expect.closeTo(3.6), 0, 0])
  // The samples stop 1 ms short of one period, about 0.39 s. The parts must add up to 5 + 3.6 =
  // 8.6 throughout, and a canvas ignores a dash list that has a negative part.
  for (const lt of [0, 0.1, 0.2, 0.3, period - 0.001]) {
    expect(dashes(lt).reduce((sum, part) => sum + part)).toBeCloseTo(8.6)
    expect(Math.min(...dashes(lt))).toBeGreaterThanOrEqual(0)
  }
})

test('outlines ring out after the text has begun to arrive, and are gone with it', () => {
  const echo = (lt: number) => after(treat.echoOutline, 0, { delay: 1 }, envAt(lt, { outDur: 0.5 })).echo
  expect([1.04, 2, 4].map((lt) => Boolean(echo(lt)))).toEqual([false, true, false])
})

/** The colours that a treatment gives to the glyphs, `.` where it gives none. */
const colours = (key: string, params: Params, fields: Partial<TextItem> = {}, env = envAt(1)) => {
  const it = lyricItem(fields)
  treat[key].apply(env, it, params)
  const seen = opsOf(it).map((op) => op?.color ?? '.')
  const names = [...new Set(seen)].filter((colour) => colour !== '.')
  // Letters stand for colours in order of appearance, so two glyphs of the same colour among five
  // read `.a.a.` whatever that colour is.
  return seen.map((colour) => (colour === '.' ? colour : 'ab'[names.indexOf(colour)])).join('')
}

test('the marker changes the colour of the letters that it has come to', () => {
  const at = (lt: number) => colours('marker', { v: 'box', c: 0 }, {}, envAt(lt, { outDur: 0.5 }))
  expect([0, 0.03, 1, 3.85, 4].map(at)).toEqual(['.....', 'aa...', 'aaaaa', '..aaa', '.....'])
  expect(colours('marker', { v: 'half', c: 0 })).toBe('.....')
})

// Plain turns colour the odd places: 1 and 3 in the first item, then 5, 7 and 9 in the next.
test.each<[string, Partial<TextItem>, string]>([
  ['alt', {}, '.a.a.'],
  ['alt', { mi: 1 }, 'a.a.a'], // the next item goes on where the one before it ended
  ['kanji', {}, 'aa.a.'],
  ['kanji', { text: '夜空' }, '.a'], // nothing to tell apart
  ['kanji', { text: 'け' }, '.'],
])('letters in turns: %s %o', (v, fields, expected) => {
  expect(colours('alternate', { v }, fields)).toBe(expected)
})

test('the boxes of a long text are gone with the cut as well', () => {
  const at = (lt: number) =>
    colours('boxed', { v: 'solid' }, { text: 'あ'.repeat(30) }, envAt(lt, { outDur: 0.5 }))
  expect([2, 4].map(at)).toEqual(['a'.repeat(30), '.'.repeat(30)])
})

test.each([
  [0.5, 0.55],
  [0.85, 0.9],
  [0.95, 1.045],
])('broad letters %f of the frame wide take %f', (before, then) => {
  // A full-width letter is as wide as its size. 0.5 grows by a tenth to 0.55; 0.85 would reach
  // 0.935 but stops at 0.9; 0.95 is past that limit already and still grows by a tenth.
  const fields = { text: 'あ', size: before * 1920 }
  expect(measure(after(treat.wide, 0, fields)).w / 1920).toBeCloseTo(then)
})
