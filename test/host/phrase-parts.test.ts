/*
 * Checks how halves cuts a phrase in two and how chunks3 stacks one in up to three rows.
 */
import { expect, test } from 'vitest'
import { chunks3, halves } from '../../host/house/phrase-parts'

// A space at the cut belongs to neither half, and a phrase without a place to cut comes back whole
// with an empty second half.
test.each([
  ['夜明けの色を', ['夜明けの', '色を']],
  ['あいう', ['あ', 'いう']], // the earlier of two alike
  ['ララ　ララララ', ['ララ', 'ララララ']],
  ['メッセージ', ['メッ', 'セージ']],
  ['スーパー', ['スー', 'パー']],
  ['I am here now', ['I am', 'here now']],
  ['a wonderfulness', ['a', 'wonderfulness']],
  ['너를 사랑해', ['너를', '사랑해']],
  ['君とdancing', ['君と', 'dancing']],
  ['sunrise', ['sunrise', '']],
  ['夢', ['夢', '']],
])('the halves of %s are %j', (text, expected) => {
  expect(halves(text)).toEqual(expected)
})

// Spaced words stay whole: six words give three rows of two, while three give two and one.
test.each([
  ['さよなら', ['さよなら']],
  ['I remember', ['I remember']], // its first word is less than half of it
  ['hold me close', ['hold me', 'close']],
  ['one two six ten men run', ['one two', 'six ten', 'men run']],
  ['너를 정말 많이 사랑', ['너를 정말', '많이 사랑']],
  ['夜の色を君と見る', ['夜の色を', '君と見る']],
])('%s is stacked as %j', (text, expected) => {
  expect(chunks3(text)).toEqual(expected)
})
