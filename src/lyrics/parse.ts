import type { LyricLine, ParsedLyrics } from '../contract'
import { wordSpaced } from '../core'

const META = /^\[(ti|ar|al|by|offset):(.*)\]$/i
const TIME = /^\[(\d+):(\d+(?:[.:]\d+)?)\]/
const INTERLUDE =
  /^\[\s*(?:間奏|间奏|interlude|instrumental|inst|간주)(?:\s*[:：])?(?:\s*(\d+(?:\.\d+)?)(?:\s*(?:sec|s|秒|초))?)?\s*\]$/i

/** What a row says of its line; where the line stands is added afterwards. */
type LineMarks = Omit<LyricLine, 'gapBefore' | 'src' | 'lrc'>

/** Takes the time tags off the head of a row. */
const takeTimes = (row: string): { times: number[]; rest: string } => {
  const times: number[] = []
  let rest = row
  for (let tag = TIME.exec(rest); tag; tag = TIME.exec(rest)) {
    times.push(Number(tag[1]) * 60 + Number(tag[2].replace(':', '.')))
    rest = rest.slice(tag[0].length)
  }
  return { times, rest: rest.trim() }
}

/** [間奏], [interlude 8], [inst: 12.5s] */
const readInterlude = (row: string): LineMarks | null => {
  const marker = INTERLUDE.exec(row)
  if (!marker) return null
  const secs = marker[1] ? Number(marker[1]) : null
  return { text: '', note: null, impact: false, emph: [], manual: null, interlude: true, secs }
}

/** A row's marks in the order they are read: lyric | note, a closing !, *emphasis*, chunks/by/hand. */
const readLyric = (row: string): LineMarks | null => {
  const bar = row.indexOf('|')
  const note = bar < 0 ? null : row.slice(bar + 1).trim() || null
  let text = bar < 0 ? row : row.slice(0, bar).trim()

  const impact = text.length > 1 && text.endsWith('!')
  if (impact) text = text.slice(0, -1).trim()

  const emph: string[] = []
  text = text.replace(/\*([^*]+)\*/g, (_, word: string) => {
    emph.push(word)
    return word
  })

  let manual: string[] | null = null
  if (text.includes('/')) {
    manual = text.split('/').flatMap((piece) => piece.trim() || [])
    text = manual.join(manual.some(wordSpaced) ? ' ' : '')
  }
  return text ? { text, note, impact, emph, manual } : null
}

/** Reads a lyric as it is typed or pasted, LRC files included. Blank rows part the sections of the song. */
export const parseLyrics = (text = ''): ParsedLyrics => {
  const lines: LyricLine[] = []
  const meta: Record<string, string> = {}
  let gapBefore = false

  for (const [src, written] of text.replaceAll('\r', '').split('\n').entries()) {
    const row = written.trim()
    if (!row) gapBefore ||= lines.length > 0
    if (!row || row.startsWith('#')) continue

    const tag = META.exec(row)
    if (tag) {
      meta[tag[1].toLowerCase()] = tag[2].trim()
      continue
    }

    const { times, rest } = takeTimes(row)
    const marks = readInterlude(rest) ?? readLyric(rest)
    if (!marks) continue
    for (const lrc of times.length ? times : [null]) lines.push({ ...marks, gapBefore, src, lrc })
    gapBefore = false
  }

  const time = ({ lrc }: LyricLine) => lrc ?? Number.MAX_VALUE // what has no time comes last
  return { lines: lines.sort((a, b) => time(a) - time(b)), meta }
}
