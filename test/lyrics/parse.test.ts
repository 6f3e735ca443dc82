/*
 * Checks what the parser makes of single rows and of whole lyrics: marks for breaks, emphasis,
 * impact, notes, times and interludes, and the gaps between sections. Single rows are compared in
 * the fields that matter to them. Whole lyrics are turned into short lists first, so that order
 * and number of lines count too.
 */
import { expect, it, test } from 'vitest'
import { parseLyrics } from '../../src/lyrics'

it.each([
  ['夜明けの色を/覚えてる', { text: '夜明けの色を覚えてる', manual: ['夜明けの色を', '覚えてる'] }],
  ['hold on / let go/', { text: 'hold on let go', manual: ['hold on', 'let go'] }],
  ['너를/기억해', { text: '너를 기억해', manual: ['너를', '기억해'] }],
  ['*透明*なままじゃ終われない!', { text: '透明なままじゃ終われない', emph: ['透明'], impact: true }],
  ['叫べ！', { text: '叫べ！', impact: false }],
  ['!', { text: '!', impact: false }],
  ['*あ*い*う', { text: 'あい*う', emph: ['あ'] }],
  ['声がする! | ため息 | 二度', { text: '声がする', note: 'ため息 | 二度', impact: true }],
  ['声がする |', { text: '声がする', note: null }],
  ['[01:02:50]声', { text: '声', lrc: 62.5 }],
  ['[間奏]', { text: '', interlude: true, secs: null }],
  ['[間奏 8]', { interlude: true, secs: 8 }],
  ['[ Interlude ： 12.5 s ]', { interlude: true, secs: 12.5 }],
  ['[01:00][inst:4秒]', { interlude: true, secs: 4, lrc: 60 }],
  ['[間奏] のあと', { text: '[間奏] のあと' }],
])('reads %j', (row, line) => {
  const { lines } = parseLyrics(row)
  expect(lines).toHaveLength(1)
  // Fields that the table does not name are free to hold anything here.
  expect(lines[0]).toMatchObject(line)
})

test('an LRC file: tags, several times for one line, sorted by time', () => {
  const { lines, meta } = parseLyrics(
    '[TI: 夜 ]\r\n[ar:誰か]\r\n[ar:君]\r\n[00:40.00][00:12.5]サビ\r\n[00:20]\r\n無題\r\n[00:15]間\r\n',
  )
  // Keys come out in lower case and values trimmed, and the later of two equal tags wins.
  expect(meta).toEqual({ ti: '夜', ar: '君' })
  // A row with two times becomes two lines with the same `src`, the index of the row counted from
  // 0. The line without a time goes last, and a time without text makes no line.
  expect(lines.map(({ text, lrc, src }) => [text, lrc, src])).toEqual([
    ['サビ', 12.5, 3],
    ['間', 15, 6],
    ['サビ', 40, 3],
    ['無題', null, 5],
  ])
})

test('blank rows part sections; comments, tags and empty rows do not use the gap up', () => {
  const { lines } = parseLyrics('\n\n一\n\n\n# 覚え書き\n[al:x]\n[00:10]\n*\n二\n三\n\n[間奏]\n四')
  // A plus stands for `gapBefore`. Blank rows at the very top give none, and the interlude shows
  // as a bare plus because its text is empty.
  expect(lines.map(({ text, gapBefore }) => `${text}${gapBefore ? '+' : ''}`)).toEqual([
    '一',
    '*+',
    '二',
    '三',
    '+',
    '四',
  ])
})

test('nothing is a lyric without lines', () => {
  expect(parseLyrics()).toEqual({ lines: [], meta: {} })
  expect(parseLyrics(' \n/\n//\n| 注')).toEqual({ lines: [], meta: {} })
})
