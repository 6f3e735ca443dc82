/*
 * Checks which glyph each motion of one pack acts on, and when. A test builds a lyric item, runs a
 * motion on it through `after` at a fraction of its progress, and reads the result for each glyph
 * with `opsOf`. An op may be `HIDDEN`, carry another letter in `ch`, or hold a size and offsets.
 * Hold motions follow the clock of `envAt` instead, and some need the text of the whole cut from
 * there.
 */
import { expect, test } from 'vitest'
import { HIDDEN } from '../../src/glyphs'
import { typographic } from '../../src/packs/typographic'
import { keyGlyph } from '../../src/packs/typographic/motion-kit'
import { itemBox } from '../../src/text'
import { after, envAt, lyricItem, opsOf } from '../kit/lyric-item'

const enter = typographic.enter!
const hold = typographic.hold!
const exit = typographic.exit!
const treat = typographic.treat!

// Spaces count in the index: 2 is the d of `don't`, 3 the B of `Baby`. A small ゃ is passed over
// for あ, and punctuation alone gives 0.
test.each([
  ['君の名前', 2],
  ['夢の中で', 0],
  ["I don't stop", 2],
  ['ねえ Baby', 3],
  ['ゃあ', 1],
  ['、。', 0],
])('the line %s turns on glyph %i', (text, key) => {
  expect(keyGlyph(lyricItem({ text })).i).toBe(key)
})

test('one glyph is mistyped, deleted and typed again: never the first, and none of two', () => {
  const typedIn = (text: string, seed: number) => {
    const states = Array.from({ length: 60 }, (_, k) => {
      const ops = opsOf(after(enter.tyRetype, k / 60, { text, seed }))
      return ops.map((op, i) => (op === HIDDEN ? '' : op?.ch ? '×' : text[i])).join('')
    })
    // Only a change from the step before is kept, so a state can come back: 夜 stands before 夜× and
    // again after the deletion. That is why one state is doubled below once the wrong one is taken
    // out.
    return states.filter((state, k) => state !== states[k - 1])
  }
  for (let seed = 0; seed < 20; seed++) {
    const states = typedIn('夜の声', seed)
    const wrong = states.findIndex((state) => state.endsWith('×'))
    expect(states[wrong]).toMatch(/^夜の?×$/)
    expect(states.filter((_, k) => k !== wrong)).toEqual(
      states[wrong] === '夜×' ? ['', '夜', '夜', '夜の', '夜の声'] : ['', '夜', '夜の', '夜の', '夜の声'],
    )
    expect(typedIn('夜の', seed)).toEqual(['', '夜', '夜の'])
  }
})

test('glyphs turn into their numbers in the cut, spaces left out', () => {
  const numbers = (text: string, mi = 0) =>
    opsOf(after(exit.tyToIndex, 0.59, { text, mi }, envAt(0, { text: '一二三四五六七八九十百千' }))).map(
      (op) => op?.ch,
    )
  expect(numbers('夜 空')).toEqual(['01', '00', '02']) // nobody sees the space's
  // The number comes from the item's place `mi`, not from looking the glyph up: 九 stands ninth in
  // the cut's text, but place 9 reads 10.
  expect(numbers('九', 9)).toEqual(['10'])
})

test('spaces take no turn: letters leave as evenly as if there were none', () => {
  const sizes = (text: string) =>
    opsOf(after(exit.tyToDot, 0.45, { text }))
      .filter((_, i) => text[i] !== ' ')
      .map((op) => op?.s)
  expect(sizes('I am a cat')).toEqual(sizes('Iamacat'))
})

test('the line is read glyph by glyph, with a rest of two steps', () => {
  // The seven samples are a quarter of a second apart. Four glyphs and two rests make a round of
  // six, so the seventh is back at glyph 0.
  const read = (text: string, mi?: number) =>
    Array.from({ length: 7 }, (_, k) => {
      const env = envAt(0.25 * k + 0.1, { text: '夜空の声' })
      return opsOf(after(hold.tyReadCursor, 1, { text, mi }, env)).findIndex((op) => op?.dy)
    })
  expect(read('夜空の声')).toEqual([0, 1, 2, 3, -1, -1, 0])
  expect(read('の', 2)).toEqual([-1, -1, 0, -1, -1, -1, -1])
})

test('letters spread in full on a wide line, and less only where it would leave the frame', () => {
  const spread = (size: number, x = 960) =>
    after(hold.tyTrackStep, 1, { text: '夜空に響く夜空に響く', size, x }, envAt(1.2))
  expect(spread(168).track).toBeCloseTo(0.1)
  // Ten glyphs of 182 with a tenth between them need about 1984 of the 1920 px, and at 168 about x
  // 1050 they would end near 1965.
  for (const it of [spread(182), spread(168, 1050)]) {
    expect(it.track).toBeGreaterThan(0)
    expect(itemBox(it).x1).toBeLessThan(1920)
  }
})

test('one character is hollow: the first kanji of the text, or of the cut where each glyph is an item', () => {
  const env = envAt(0, { text: '君の名前' })
  const hollow = (text: string, rev = false) => {
    const it = lyricItem({ text })
    treat.tyHollowKey.apply(env, it, { rev })
    return opsOf(it).map((op) => Boolean(op?.outline))
  }
  expect(hollow('君の名前')).toEqual([true, false, false, false])
  expect(hollow('君の名前', true)).toEqual([false, true, true, true])
  // 名 and 前 are kanji too but stay filled, as neither is the first of the cut.
  expect([...'君の名前'].flatMap((text) => hollow(text))).toEqual([true, false, false, false])
})

test('the large initial pushes the rest of its line aside, evenly about the middle', () => {
  const ops = opsOf(after(treat.tyHeadBig, 0, { text: '「夢」\n声' }))
  // The bracket is glyph 0 and the initial glyph 1; the line break takes index 3, and 声 on the
  // second line gets no op.
  const [before, head, behind, below] = [ops[0]!, ops[1]!, ops[2]!, ops.at(-1)]
  expect(head.s).toBeGreaterThan(1.3)
  expect(before.dx).toBeCloseTo(-behind.dx!)
  expect(head.dx).toBeCloseTo(0)
  expect(below).toBeNull()
})
