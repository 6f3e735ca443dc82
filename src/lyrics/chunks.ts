import { isKanji, sum, wordSpaced } from '../core'
import { type SegType, segments, segType } from './segments'

const count = (text: string): number => [...text].length

/** The joint nearest to the middle of parts laid end to end: parts before it, and how far in it lies. */
export const middleOf = (lengths: number[]): { k: number; at: number } => {
  const half = sum(lengths) / 2
  let best = { k: 1, at: lengths[0] }
  let at = 0
  for (let k = 1; k < lengths.length; k++) {
    at += lengths[k - 1]
    if (Math.abs(at - half) < Math.abs(best.at - half)) best = { k, at }
  }
  return best
}

const CJK = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]/u

/** English or Korean throughout: only its spaces may part it. */
export const isSpaced = (text: string): boolean => wordSpaced(text) && !CJK.test(text)

/** The line, parted where it changes between spaced words and Japanese or Chinese. */
const languageRuns = (line: string): { spaced: boolean; text: string }[] => {
  const runs: { spaced: boolean | null; text: string }[] = []
  for (const word of line.trim().split(/\s+/)) {
    const spaced = CJK.test(word) ? false : wordSpaced(word) || null // a sign or number goes with its neighbours
    const run = runs.at(-1)
    if (run && (spaced === null || run.spaced === null || run.spaced === spaced)) {
      run.text += ` ${word}`
      run.spaced ??= spaced
    } else runs.push({ spaced, text: word })
  }
  return runs.map(({ spaced, text }) => ({ spaced: !!spaced, text }))
}

/** Splits at the spaces between words. A sign that stands alone, such as & or …, stays with its neighbour. */
const spacedWords = (text: string): string[] => text.split(/(?<=[\p{L}\p{N}].*?)\s+(?=\S*?[\p{L}\p{N}])/u)

interface Chunk {
  text: string
  kind: SegType
  /** Hiragana has joined it. */
  kana: boolean
}

const OPENING = /^[「『（(【〈《〔［[“‘]/

/** The number of 2人, the letter of Tシャツ and the お of お元気 are nothing without what follows. */
const UNFINISHED = /[\d０-９]$|^[A-Za-zＡ-Ｚａ-ｚおま]$/

const joins = (chunk: Chunk, type: SegType, segment: string): boolean => {
  if (chunk.kind === 'P' || UNFINISHED.test(chunk.text)) return true
  const n = count(segment)
  if (type === 'H') return n <= 3 || !chunk.kana || segment === 'ていたい' // an ending taken for a word
  if (type === 'K') return chunk.kind === 'K' && !chunk.kana && count(chunk.text) + n <= 6
  return chunk.kind === type && (type === 'T' || type === 'L')
}

/** Where a long chunk parts best: before a helping verb, a noun like こと, the "then" of an "if", behind を. */
const JOINTS = new RegExp(
  [
    '(?<=[てで])(?=くれ|しま|ほし|ばかり|ありがと)',
    '(?<=[るいなと]|[^こそあ]の|[^な]た)(?=こと|もの|だけ|ばかり|くらい|ほど|はず|まま)',
    '(?<=[もがはゃ])(?=いい|よか|それ|あり|いけ)',
    '(?<=[^あで]たら|[えけせてべめれ]ば)(?![しか])',
    '(?<=を)',
  ].join('|'),
  'g',
)

/** Segments that only end the word before them. */
const ENDING = /^(?:な[いくかけら]|た[いくからん]|[てでっん]|ら?れ|ちゃ|から|けど|よう)/

/** The words of a chunk with what belongs to them, for want of a better joint. */
const wordsOf = (chunk: string): string[] => {
  const words: string[] = []
  for (const segment of segments(chunk)) {
    const last = words.at(-1)
    const fresh = count(segment) > 1 && !ENDING.test(segment)
    if (last === undefined || (fresh && count(last) > 2)) words.push(segment)
    else words[words.length - 1] += segment
  }
  return words
}

/** Parts what is too long for one breath near its middle, but never inside a word. */
const breakLong = (chunk: string): string[] => {
  if (count(chunk) <= 10) return [chunk]
  const joints = chunk.split(JOINTS)
  const parts = joints.length > 1 ? joints : wordsOf(chunk)
  if (parts.length < 2) return [chunk]
  const { k } = middleOf(parts.map(count))
  return [parts.slice(0, k).join(''), parts.slice(k).join('')].flatMap(breakLong)
}

/** A lone particle, ending or sign. */
const isStray = (chunk: string): boolean => count(chunk) === 1 && !isKanji(chunk) && !wordSpaced(chunk)

/** Parts Japanese or Chinese into words with the particles and endings that follow them. */
const phrases = (text: string): string[] => {
  const chunks: Chunk[] = []
  let open = false // whether the last one may still grow
  for (const segment of segments(text)) {
    const type = segType(segment)
    const last = chunks.at(-1)
    if (type === 'S') open = false
    else if (last && type === 'P' && !OPENING.test(segment)) last.text += segment
    else if (last && open && joins(last, type, segment)) {
      last.text += segment
      last.kana ||= type === 'H'
      if (type !== 'H' || last.kind === 'P') last.kind = type
    } else {
      chunks.push({ text: segment, kind: type, kana: type === 'H' })
      open = true
    }
  }

  const texts = chunks.flatMap((chunk) => breakLong(chunk.text))
  for (let i = texts.length - 1; i > 0; i--) {
    const countdown = /\d$/.test(texts[i - 1]) // 3 2 1 is not 321
    if (isStray(texts[i]) && !countdown) texts.splice(i - 1, 2, texts[i - 1] + texts[i])
  }
  const [first, second, ...rest] = texts
  return second && !/[\p{L}\p{N}]/u.test(first) ? [first + second, ...rest] : texts
}

/**
 * The pieces that a lyric may be cut between: words, in Japanese with their particles and endings. They hold
 * every character of the text but its spaces, in order.
 */
export const chunkText = (text: string): string[] => {
  const chunks: string[] = []
  for (const { spaced, text: run } of languageRuns(text)) {
    const [first = '', ...rest] = spaced ? spacedWords(run) : phrases(run)
    if (chunks.length && isStray(first)) chunks.push(`${chunks.pop()} ${first}`)
    else chunks.push(first)
    chunks.push(...rest)
  }
  return chunks[0] ? chunks : [text]
}

/** English words as short phrases of up to three words, one breath each. */
export const phraseChunks = (words: string[]): string[] => {
  const phrases: string[] = []
  let phrase: string[] = []
  let letters = 0
  words.forEach((word, i) => {
    phrase.push(word)
    letters += word.match(/[A-Za-z0-9\u00c0-\u024f]/g)?.length ?? 0
    if (letters < 9 && phrase.length < 3 && !/[,.;:!?]$/.test(word) && i < words.length - 1) return
    phrases.push(phrase.join(' '))
    phrase = []
    letters = 0
  })
  const last = phrases.at(-1) ?? ''
  if (phrases.length > 1 && (last.match(/[A-Za-z]/g)?.length ?? 0) <= 4) {
    phrases.splice(-2, 2, `${phrases.at(-2)} ${last}`)
  }
  return phrases
}
