import { afterEach, expect, test } from 'vitest'
import { setTypeset, typesetLine } from '../../src/text/typesetting'

afterEach(() => setTypeset(false))

/** Each character with its size, "<" before it for a gap. */
const sizes = (line: string) =>
  typesetLine([...line]).map(({ f, gap }, i) => `${gap ? '<' : ''}${[...line][i]}${f === 1 ? '' : f}`)

test.each([
  ['君の声', '君1.18 の0.78 声'],
  ['君の', '君 の'],
  ['君のは', '君1.18 の は0.78'],
  ['もう一度', 'も1.18 う 一 度'],
  // No particle after っ, ッ or ー, nor before hiragana; を is one wherever it may be.
  ['言っても', '言1.18 っ て も0.78'],
  ['あーは夢', 'あ1.18 ー は 夢'],
  ['夢のなか', '夢1.18 の な か'],
  ['夢、をみる', '夢1.18 、 を0.78 み る'],
  // Air where Latin meets Japanese, unless there is some already.
  ['Loveは夢', 'L1.08 o1.08 v1.08 e1.08 <は0.78 夢'],
  ['夢A は、B', '夢1.18 <A1.08   は 、 B1.08'],
])('%s', (line, marks) => {
  setTypeset(true)
  expect(sizes(line).join(' ')).toBe(marks)
  setTypeset(false)
  expect(sizes(line)).toEqual([...line])
})

test('kana close up, small ones more', () => {
  setTypeset(true)
  expect(typesetLine([...'夢かゃー']).map(({ adv }) => adv)).toEqual([1, 0.9, 0.86, 0.94])
})
