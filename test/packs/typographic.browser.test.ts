/*
 * Checks what the layouts of one pack write and where they put it. `testLayouts` runs the shared
 * tests on them, the table compares the text read back by `linesOf`, and the other tests measure
 * the glyphs and the box that `drawn` returns. A scene fixes the params, words, frame or time, so
 * that the expected text and places are known.
 */
import { expect, test } from 'vitest'
import { typographic } from '../../src/packs/typographic'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL } from '../layouts/read-layouts'

const layouts = typographic.layout!
testLayouts(layouts)

// Lines are read without their spaces. The counter of `tyKeySplit` is the place of the key's first
// glyph among all glyphs: `We do` has 4 letters, so `remember` begins at 5 of 15. In `tySquare` 11
// letters need a side of 4, since 3 by 3 holds only 9. `tyJustify` moves a comma that would begin
// a line back to the line before.
test.each<[string, string, Scene, string[]]>([
  ['tyKeySplit', 'We do remember you', { params: { mode: 'mid' } }, ['Wedo', 'remember', 'you', '05/15']],
  ['tyKeySplit', '夢をみた', { params: { mode: 'mid' } }, ['夢', 'を', 'みた', '02/04']],
  ['tyKeySplit', '夢をみた', { params: { mode: 'kanji' } }, ['夢', 'をみた', '01/04']],
  ['tyCropGiant', '夢の声', {}, ['No.05', '夢の声', '夢の声']],
  ['tyRuby', '花さっー、', { params: { up: true, idx: false } }, ['SA', '花さっー、']],
  ['tyRuby', '花さ', { params: { up: false, idx: true } }, ['sa', '花さ', '0102']],
  ['tyBaseline', '夢の声', { params: { right: true } }, ['夢の声', '013']],
  ['tyIndexTable', 'かー花', { params: { head: false } }, ['か01KA', 'ー02U+30FC', '花03U+82B1']],
  [
    'tyIndexTable',
    'I am',
    { params: { head: true, info: 'code' } },
    ['No.CODE', 'I01U+0049', 'a02U+0061', 'm03U+006D'],
  ],
  [
    'tyErode',
    '夢の声だ',
    { params: { mode: 'grow', idx: true } },
    ['夢01', '夢の02', '夢の声03', '夢の声だ04'],
  ],
  ['tyErode', 'moon', { params: { mode: 'erode', idx: false } }, ['moon', 'moo', 'mo', 'm']],
  ['tySquare', 'hold me close', { params: { order: 'yoko', frame: false } }, ['hold', 'mecl', 'ose']],
  ['tyJustify', 'ねえ、きみ', { words: ['ねえ', '、きみ'] }, ['ねえ、', 'きみ']],
  ['tyVRuler', 'か花', { params: { lab: 'roma' } }, ['かKA', '花01:25.45']],
  ['tyStatCount', '夢の声', { at: 0.1 }, ['00', '夢の声', '文字/CHARACTERS', 'LINE05─01:23.45']],
])('%s shows %s with %j: %j', (key, text, scene, lines) => {
  expect(linesOf(layouts[key], text, scene)).toEqual(lines)
})

test('the cross is read across and down through its key, and stands in the middle', () => {
  const params = { mode: 'kanji', rules: false }
  // The key is the last glyph in one text and the first in the other, so the arms are as uneven as
  // they can be while the whole must still be centred.
  for (const [text, frame] of [
    ['ああ夢', {}],
    ['夢ああああ', TALL],
  ] as const) {
    const { glyphs, box } = drawn(layouts.tyCross, text, { ...frame, params })
    const { W, H } = { W: 1920, H: 1080, ...frame }
    const key = glyphs.find(({ ch }) => ch === '夢')!
    // Glyphs of another size are not part of the cross. The key is shared by both arms, so its row
    // and its column each hold the whole text.
    const lyric = glyphs.filter(({ px }) => px === key.px)
    expect(lyric.filter(({ x }) => x === key.x)).toHaveLength([...text].length)
    expect(lyric.filter(({ y }) => y === key.y)).toHaveLength([...text].length)
    // A precision of -1 lets the two differ by less than 5 px.
    expect((box!.x0 + box!.x1) / 2).toBeCloseTo(W / 2, -1)
    expect((box!.y0 + box!.y1) / 2).toBeCloseTo(H / 2, -1)
  }
})

test('a space next to the key of the cross keeps two words apart', () => {
  const stepToKey = (text: string) => {
    const { glyphs } = drawn(layouts.tyCross, text, { params: { mode: 'mid', rules: false } })
    const [e, c] = [...'ec'].map((letter) => glyphs.find(({ ch }) => ch === letter)!)
    // Dividing by the glyph size lets two texts of different sizes be compared. Both have the e
    // before the c, but only the first has a space between them.
    return (c.x - e.x) / c.px
  }
  expect(stepToKey('hold me close')).toBeGreaterThan(stepToKey('old meclose') + 0.15)
})

test('no line of a lyric with many spaces is left out of the ruled page', () => {
  const text = '君と僕と夢の中で声を聞く夜明け'
  const { read } = drawn(layouts.tyBaseline, [...text].join(' '), { ...TALL, at: 3 })
  expect(read.replace(/\d/g, '')).toBe(text)
})

test('justified lines end at one edge, however many glyphs they hold', () => {
  const scene = { words: ['あなたの', 'あまいことを', '忘れないよ'], params: { rules: false, align: 'left' } }
  const { glyphs } = drawn(layouts.tyJustify, scene.words.join(''), scene)
  // `x` is the middle of a glyph, so half its size more is its right edge. の, を and よ occur only
  // as the last glyphs of the three words, which hold 4, 6 and 5.
  const ends = glyphs.filter(({ ch }) => 'のをよ'.includes(ch)).map(({ x, px }) => x + px / 2)
  expect(ends).toHaveLength(3)
  for (const end of ends) expect(end).toBeCloseTo(ends[0], -1)
})

test('a square that is read down begins at its right', () => {
  const scene = { params: { order: 'tate', frame: false } }
  // Seven glyphs fill columns of three, and reading from left to right meets the last column
  // first.
  expect(linesOf(layouts.tySquare, '夜明けの色を見', scene, 'x')).toEqual(['見', 'の色を', '夜明け'])
})

// A cut that is part of its line stands out whole. Where the cut is the whole line, only its
// beginning does, such as three of the five glyphs of ありがとう.
test.each([
  ['夢の声が聞こえる', '聞こえる', '聞こえる'],
  ['this is all', 'is', 'is'],
  ['君の声が聞こえる', '君の声が聞こえる', '君'],
  ['ありがとう', 'ありがとう', 'ありが'],
  ['ねえ、どこ', 'ねえ、どこ', 'ねえ'],
  ['Love is all', 'Love is all', 'Love'],
])('in the line %s of the cut %s, %s stands out', (lineText, text, focus) => {
  const { glyphs, box } = drawn(layouts.tyLineFocus, text, { lineText })
  const inBox = glyphs.filter(({ x }) => x > box!.x0 && x < box!.x1)
  expect(inBox.map(({ ch }) => ch).join('')).toBe(focus)
})
