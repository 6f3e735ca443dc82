/*
 * Checks which glyph of a text is picked as its key and how words are grouped into lines.
 */
import { expect, test } from 'vitest'
import { groupLines, keyIndex } from '../../src/packs/typographic/kit'

// In the middle mode punctuation is passed over: of five glyphs the third is a comma, so the
// fourth is taken.
test.each<[text: string, mode: string, key: number]>([
  ['夜明けの色', 'kanji', 0],
  ['君と僕の未来', 'kanji', 4],
  ['ゃあ', 'kanji', 1],
  ['、。', 'kanji', 0],
  ['', 'kanji', 0],
  ['ねえ、どこ', 'mid', 3],
  ['一二三四', 'mid', 1],
  ['、。', 'mid', 0],
])('the key of %j in the mode %s is %i', (text, mode, key) => {
  expect(keyIndex([...text], mode)).toBe(key)
})

test.each<[words: string[], count: number, lines: string[]]>([
  [['a', ' b', ' c', ' d'], 2, ['a b', 'c d']],
  [['a', ' b', ' c', ' d'], 1, ['a b c d']],
  [['remember'], 3, ['remember']],
  [[], 2, []],
])('%j in %i lines', (words, count, lines) => {
  expect(groupLines(words, count)).toEqual(lines)
})
