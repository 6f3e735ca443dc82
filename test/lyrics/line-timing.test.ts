/*
 * Checks when lines start and end and how long the song gets, from a lyric, settings and perhaps
 * an audio length. `time` parses the lyric, computes the timing and rounds it to milliseconds, so
 * that the tables can hold plain decimals. Its answer is the starts, the ends and the length, in
 * this order.
 */
import { expect, it, test } from 'vitest'
import type { Timing } from '../../src/contract'
import { computeTiming, parseLyrics } from '../../src/lyrics'

const time = (lyric: string, timing: Partial<Timing> = {}, duration?: number) => {
  const audio = duration === undefined ? null : { duration }
  const { starts, ends, duration: length } = computeTiming({ timing }, parseLyrics(lyric), audio)
  const round = (t: number) => Math.round(t * 1000) / 1000
  return [starts.map(round), ends.map(round), round(length)]
}

const TEN = 'あいうえおかきくけこ' // 0.8 + 0.17 × 10 = 2.5 s

it.each<[string, string, Partial<Timing>, unknown[]]>([
  ['estimates by length', `${TEN}\n短い\n短い`, {}, [[0.4, 2.9, 4.2], [2.9, 4.2, 5.7], 6.6]],
  ['scales estimates', `${TEN}\n短い`, { lineScale: 2, offset: 0, tail: 0 }, [[0, 5], [5, 8], 8]],
  ['pauses between sections', `${TEN}\n\n短い`, {}, [[0.4, 3.7], [3.7, 5.2], 6.1]],
  ['keeps to the beat', `${TEN}\n\n短い`, { bpm: 100, offset: 0 }, [[0, 3.6], [3.6, 5.4], 6.3]],
  ['keeps an interlude’s own length', '[間奏 7]\n短い', { bpm: 100 }, [[0.4, 7.4], [7.4, 9.2], 10.1]],
  ['guesses an interlude’s length', '[間奏]\n短い', { lineScale: 3 }, [[0.4, 4.4], [4.4, 8.9], 9.8]],
  ['takes the tags', '[00:05]一\n[00:05.1]二', {}, [[5, 5.1], [5.35, 6.6], 7.5]],
  ['takes no tags unless all lines have one', '[00:05]一\n二', {}, [[0.4, 1.7], [1.7, 3.2], 4.1]],
  ['prefers times set by hand', '[00:05]一\n[00:09]二', { lineTimes: { 0: 2 } }, [[2, 9], [9, 10.5], 11.4]],
  ['times no lines', '', { tail: 0.5 }, [[], [], 3.5]],
])('%s', (_, lyric, timing, expected) => {
  expect(time(lyric, timing)).toEqual(expected)
})

test('the song is as long as its audio, unless the lyric is longer', () => {
  expect(time('一', {}, 60)[2]).toBe(60)
  // The line ends at 1.9 s, after the audio, and the song closes 0.2 s later.
  expect(time('一', {}, 1)[2]).toBe(2.1)
  expect(time('一', { useAudioLength: false }, 60)[2]).toBe(2.8)
  expect(time('', {}, 0.5)[2]).toBe(1)
})
