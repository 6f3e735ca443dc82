/*
 * Tables of inputs and expected outputs pin down how single characters are classified, when a text
 * counts as spaced by words, how kana is read in Latin letters and how seconds become a time
 * label. Each row runs as its own test, and no state passes between them. Two tests sweep a range
 * instead: all 16-bit code units for the classes, and two minutes of frames for the timecode.
 */
import { expect, it, test } from 'vitest'
import {
  fmtTime,
  isHira,
  isKanji,
  isKata,
  isLatin,
  isPunct,
  isSmallKana,
  romaji,
  VERT_ROTATE,
  wordSpaced,
} from '../../src/core'

const tests = { isKanji, isHira, isKata, isSmallKana, isPunct, isLatin }

// The expected names must stand in the key order of `tests`, because its entries are walked in
// that order. A character may have several classes or none; 𠮟, a surrogate pair, has none although
// it is a kanji.
it.each<[string, (keyof typeof tests)[]]>([
  ['夜', ['isKanji']],
  ['々', ['isKanji']],
  ['ヶ', ['isKanji', 'isKata', 'isSmallKana']],
  ['っ', ['isHira', 'isSmallKana']],
  ['ー', ['isKata', 'isPunct']],
  ['・', ['isKata', 'isPunct']],
  ['ｱ', ['isKata']],
  ['”', ['isPunct']],
  ['Z', ['isLatin']],
  ['0', ['isLatin']],
  ['Ａ', []],
  ['@', []],
  ['P', ['isLatin']],
  ['\u0010', []],
  ['𠮟', []],
  ['한', []],
  ['', []],
])('%j belongs to %j', (ch, classes) => {
  expect(Object.entries(tests).flatMap(([name, is]) => (is(ch) ? [name] : []))).toEqual(classes)
})

test('the classes hold every listed character once', () => {
  const count = (is: (ch: string) => boolean) =>
    Array.from({ length: 0x10000 }, (_, unit) => String.fromCharCode(unit)).filter(is).length
  // A set as large as the list it was made from shows that no character is listed twice.
  expect([count(isPunct), count(isSmallKana), new Set(VERT_ROTATE).size, VERT_ROTATE.length]).toEqual([
    49, 22, 36, 36,
  ])
})

it.each([
  ['remember everything', true],
  ['été', true],
  ['Ý', true],
  ['기억해 줘', true],
  ['夜空にLOVE', true],
  ['夜空に 走り出す', false],
  ['我愛你 123', false],
  ['ＡＢＣ Ⅷ × 2', false],
  ['Я тебя люблю', true],
  ['σ’ αγαπώ', true],
  ['ラーメン 人々 ｱｰ 𠮷', false],
  ['', false],
])('%j is set with spaces between words: %s', (text, spaced) => {
  expect(wordSpaced(text)).toBe(spaced)
})

it.each([
  ['きゃしゃちょじゅぢゃにゃ', 'kyashachojujanya'],
  ['いゃ', 'iya'],
  ['がっこう', 'gakkou'],
  ['まっちゃ', 'maccha'],
  ['あっ', 'a'],
  ['ラーメン', 'raamen'],
  ['トーキョー', 'tookyoo'],
  ['ーヴ', 'vu'],
  ['ABC 12', 'ABC 12'],
  ['', ''],
  ['夜に', null],
  ['あ。', null],
  ['あ　い', null],
  ['ゎ', null],
  ['ゃ', null],
  ['ｱ', null],
  ['ヵ', null],
])('%j reads %j', (text, reading) => {
  expect(romaji(text)).toBe(reading)
})

// With a rate, the last field is the frame within the second: 75.5 s at 24 fps is frame 0.5 × 24 =
// 12. Without one it is hundredths. 59.999 s must stay at frame 23, since rounding up would show a
// frame 24 that does not exist.
it.each([
  [75.5, 24, '01:15:12'],
  [75.5, undefined, '01:15.50'],
  [-3, undefined, '00:00.00'],
  [6000, 30, '100:00:00'],
  [1.5, 120, '00:01:060'],
  [59.999, 24, '00:59:23'],
])('%f s at %s fps is %s', (t, fps, text) => {
  expect(fmtTime(t, fps)).toBe(text)
})

test('the timecode shows every frame once', () => {
  for (const fps of [24, 30, 60]) {
    // Dividing by the rate is inexact in binary, so a plain rounding down could show one frame
    // twice and skip the next. The slice removes the six characters of minutes and seconds.
    const shown = Array.from({ length: fps * 120 }, (_, frame) => Number(fmtTime(frame / fps, fps).slice(6)))
    expect(shown).toEqual(shown.map((_, frame) => frame % fps))
  }
})
