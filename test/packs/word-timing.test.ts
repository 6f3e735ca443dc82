/*
 * Checks how the words of a cut become units and when each unit arrives. `unitsOf` joins words
 * when there are more than `most` and parts them when there are fewer than `least`. `onsets` gives
 * one time for each unit, counted from the start of the cut, and `curIdx` finds the unit that has
 * arrived by a given time.
 */
import { expect, test } from 'vitest'
import type { Cut, Plan } from '../../src/contract'
import { curIdx, onsets, splitUnit, unitsOf } from '../../src/packs/kinetic/word-timing'

// Seven words for five units take two joins. A single Latin or Hangul word stays whole even where
// two units are wanted, while five kana part into three and two.
test.each<[text: string, words: string[], most: number, least: number, units: string[]]>([
  ['', [], 6, 1, ['…']],
  [' \u3000', [' '], 6, 2, ['…']],
  ['夢の声', ['夢の', '声'], 6, 1, ['夢の', '声']],
  ['夢の声', ['夢の'], 6, 1, ['夢の', '声']], // words that leave something out are not used
  ['一二三四五六七', [...'一二三四五六七'], 5, 1, ['一二', '三四', '五', '六', '七']],
  [
    'I am so in love with you',
    ['I', 'am', 'so', 'in', 'love', 'with', 'you'],
    5,
    1,
    ['I am', 'so in', 'love', 'with', 'you'],
  ],
  ['Loveを叫ぶ夜', ['Loveを', '叫ぶ', '夜'], 2, 1, ['Loveを', '叫ぶ 夜']],
  ['ありがとう', ['ありがとう'], 6, 2, ['ありが', 'とう']],
  ['二年過ぎても', ['二年過ぎても'], 6, 2, ['二年過', 'ぎても']],
  ['sunrise', ['sunrise'], 6, 2, ['sunrise']],
  ['사랑해요', ['사랑해요'], 6, 2, ['사랑해요']],
  ['夜', ['夜'], 6, 2, ['夜']],
])('%j in %j, at most %i and at least %i: %j', (text, words, most, least, units) => {
  expect(unitsOf({ text, words }, most, least)).toEqual(units)
})

test('a unit parts at the space nearest to its middle, of two alike at the first', () => {
  // The text has 13 characters, so its middle is 6.5 and the space at 7 is nearer than the one at
  // 3. In the next text the spaces at 2 and 5 are both 1.5 away.
  expect(splitUnit('one two three')).toEqual(['one two', 'three'])
  expect(splitUnit('ab cd e')).toEqual(['ab', 'cd e'])
})

const SONG = 60 // seconds before the cut begins
const timesOf = (n: number, dur: number, beats: number[] = []) => {
  // Beats are given here from the cut's start but stand in the plan as song time, so an onset not
  // counted from the cut would be 60 s off.
  const env = { cut: { start: SONG, dur } as Cut, plan: { beats: beats.map((beat) => SONG + beat) } as Plan }
  return onsets(env, n).map((time) => Math.round(100 * time) / 100)
}

// Without usable beats the step is 0.38 s, or 0.25 s where three words share one second. With
// beats, 0.1 is too near the first word and 0.45 too near 0.3, so 0.3 and 0.9 are taken.
test.each<[n: number, dur: number, beats: number[], times: number[]]>([
  [1, 4, [], [0]],
  [1, 4, [0.5], [0]],
  [3, 4, [], [0, 0.38, 0.76]],
  [3, 1, [], [0, 0.25, 0.5]],
  [3, 4, [-0.5, 0.1, 0.3, 0.45, 0.9, 3.5], [0, 0.3, 0.9]],
  [3, 4, [0.3], [0, 0.38, 0.76]], // too few beats
  [3, 4, [0.3, 2.3], [0, 0.38, 0.76]], // the last one comes too late
])('%i words in %f s with beats at %j arrive at %j', (n, dur, beats, times) => {
  expect(timesOf(n, dur, beats)).toEqual(times)
})

test('a word has arrived at its onset', () => {
  expect([-0.01, 0, 0.39, 0.4, 9].map((time) => curIdx([0, 0.4], time))).toEqual([-1, 0, 0, 1, 1])
})
