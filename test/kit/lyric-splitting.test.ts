/*
 * Checks how lyrics are cut into pieces, units, lines and character places, and how kana are spelt
 * in Latin letters. Most cases are plain tables of input and output, with spaces, scripts and
 * punctuation deciding where a cut may fall.
 */
import { expect, test } from 'vitest'
import {
  brk,
  charUnits,
  flat,
  kanaReading,
  mainLines,
  nonLatinReading,
  slotsOf,
  splitK,
  splitL,
} from '../../src/kit'

/**
 * With this, a text without a natural break is still cut in two, unless it is a single Latin word.
 */
const FORCED = { atLeast: 2 }

test.each<[string, number, Parameters<typeof splitK>[2], string[]]>([
  ['', 3, {}, ['']],
  [' \u3000 ', 1, {}, ['']],
  ['春の\u3000夜', 1, {}, ['春の夜']],
  ['I love  you so much', 2, {}, ['I love you', 'so much']],
  ['the rain will stop soon', 2, {}, ['the rain will', 'stop soon']],
  ['사랑해요 언제까지나 함께', 2, {}, ['사랑해요', '언제까지나 함께']],
  ['Loveを叫んだ夜の向こう側', 2, {}, ['Loveを叫んだ夜の向こう側']],
  ['Loveを叫んだ夜の向こう側', 2, FORCED, ['Loveを叫んだ', '夜の向こう側']],
  ['ねえ きみと Goodbye', 2, {}, ['ねえ きみと', 'Goodbye']],
  ['花が咲いた', 2, {}, ['花が', '咲いた']],
  ['ありがとう', 2, {}, ['ありがとう']],
  ['ありがとう', 2, FORCED, ['あり', 'がとう']],
  ['ねえ', 9, FORCED, ['ね', 'え']],
  ['sunrise', 2, FORCED, ['sunrise']],
  ['Sunriseへ', 2, FORCED, ['Sunrise', 'へ']],
  ['Sunriseへ', 2, { ...FORCED, byWord: true }, ['Sunriseへ']],
  ['ねえ', 2, { ...FORCED, byWord: true }, ['ね', 'え']],
  ['Oh 遠い街の灯りがゆれる', 3, {}, ['Oh', '遠い街の灯りがゆれる']],
  ['Oh 遠い街の灯りがゆれる', 3, { byWord: true }, ['Oh', '遠い街の', '灯りがゆれる']],
  ['Oh my 遠い街の灯りがゆれる', 2, { byWord: true }, ['Oh my 遠い街の', '灯りがゆれる']],
  ['since 2024', 3, { byWord: true }, ['since', '2024']],
  ['3 2 1 で飛べ', 2, {}, ['3 2 1', 'で飛べ']],
  ['ストロベリー', 2, {}, ['ストロ', 'ベリー']],
])('splitK parts %j into %i %j', (text, k, cutting, pieces) => {
  // `k` is a wish: fewer pieces come back when the text has too few places to cut, as with `ねえ`
  // and 9. An empty text gives one empty piece, not an empty list.
  expect(splitK(text, k, cutting)).toEqual(pieces)
})

test('charUnits keeps small kana and marks with the glyph before them', () => {
  expect(charUnits('きょ うは、')).toEqual(['きょ', 'う', 'は、'])
  expect(charUnits('ーあ')).toEqual(['ー', 'あ'])
})

test('lyric lines', () => {
  expect(brk(' ほどけた声が ', 6)).toBe('ほどけた声が')
  expect(brk('ほどけた声が遠くで鳴った', 6)).toBe('ほどけた声が\n遠くで鳴った')
  // Closing marks stay with the character before them even though the line then exceeds its limit
  // of 1.
  expect(splitL('…声！？', 1)).toBe('…\n声！？')
  const lines = (W: number, H: number) =>
    mainLines({ W, H }, 'あいうえおかきくけこさしすせ').split('\n').length
  expect([lines(1920, 1080), lines(1080, 1080), lines(1080, 1920)]).toEqual([2, 2, 3])
})

test('Japanese closes up, but not from number to number', () => {
  expect(flat(' 3  2 1 で 飛べ ')).toBe('3 2 1で飛べ')
})

test('a text has a place for each character, and one between words', () => {
  expect(slotsOf(' a\u3000 b ')).toEqual(['a', ' ', 'b'])
  expect(slotsOf(' ')).toEqual([])
})

test.each([
  ['さく ら', 'SAKURA', 'SAKURA'],
  ['桜さく', null, null],
  ['ABCさくら', 'ABCSAKURA', null],
  ['123', null, '123'],
  ['', null, null],
])('%j reads %j, and %j where Latin letters are left alone', (text, kana, nonLatin) => {
  // Kanji have no reading here, so one of them makes both answers null. Latin letters are passed
  // through by `kanaReading` but make `nonLatinReading` null.
  expect([kanaReading(text), nonLatinReading(text)]).toEqual([kana, nonLatin])
})
