/*
 * Gives `hostLyric` broken or extreme lines and checks what comes out as text and times.
 * `parseLyrics` runs first, since `computeTiming` takes its result.
 */
import { expect, test } from 'vitest'
import { hostLyric } from '../../host/songs/host-lyric'

test('every line keeps its place, whatever its text and times', () => {
  const lines = [
    { text: '*君*が/いた!', start: 2, end: 4 },
    { text: 'no times' },
    null,
    { text: 7, start: '9', end: Number.POSITIVE_INFINITY },
    { text: 'no end', start: 9 },
    ...Array(1),
  ]
  const source = hostLyric({ lines: lines as never, duration: Number.NaN })
  const parsed = source.parseLyrics('')
  expect(parsed.lines.map(({ text, src }) => [text, src])).toEqual([
    ['*君*が/いた!', 0],
    ['no times', 1],
    ['', 2],
    ['7', 3],
    ['no end', 4],
    ['', 5],
  ])
  // A line without a usable start begins where the latest end so far lies: 4 after the first, 9
  // after the fifth. A missing end falls on the start, and the text '9' is no time.
  expect(source.computeTiming({} as never, parsed, null)).toEqual({
    starts: [2, 4, 4, 4, 9, 9],
    ends: [4, 4, 4, 4, 9, 9],
    duration: 9,
  })
})

test('times stay where the clock can reach them', () => {
  const source = hostLyric({ lines: [{ text: 'a', start: -1e308, end: 1e308 }], duration: 1e308 })
  // In milliseconds this is the largest integer up to which every whole number is exact.
  const last = Number.MAX_SAFE_INTEGER / 1000
  const timing = source.computeTiming({} as never, source.parseLyrics(''), null)
  expect(timing).toEqual({ starts: [0], ends: [last], duration: last })
})
