import { isDigit, isKanji, isKata, isSmallKana, lastAtOrBefore, sum, wordSpaced } from '../core'
import { splitLines } from '../text/line-breaking'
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

/** Letters only: a Japanese comma or bracket does not make a word Japanese. */
export const hasIdeographOrKana = (text: string): boolean =>
  /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]/u.test(text)

/** English or Korean throughout: only its spaces may part it. */
export const partsAtSpacesOnly = (text: string): boolean => wordSpaced(text) && !hasIdeographOrKana(text)

/** The line, parted where it changes between spaced words and Japanese or Chinese. */
const languageRuns = (line: string): { spaced: boolean; text: string }[] => {
  const runs: { spaced: boolean | null; text: string }[] = []
  for (const word of line.trim().split(/\s+/)) {
    // A sign or number goes with its neighbours.
    const spaced = hasIdeographOrKana(word) ? false : wordSpaced(word) || null
    const run = runs.at(-1)
    if (run && (spaced === null || run.spaced === null || run.spaced === spaced)) {
      run.text += ` ${word}`
      run.spaced ??= spaced
    } else runs.push({ spaced, text: word })
  }
  return runs.map(({ spaced, text }) => ({ spaced: !!spaced, text }))
}

/** Splits at the spaces between words. A sign that stands alone, such as & or …, stays with its neighbour. */
const splitAtSpaces = (text: string): string[] => {
  const words: string[] = []
  let begun = false
  for (const token of text.split(' ')) {
    const isWord = /[\p{L}\p{N}]/u.test(token)
    if (!words.length || (isWord && begun)) words.push(token)
    else words[words.length - 1] += ` ${token}`
    begun ||= isWord
  }
  return words
}

/** An opening bracket, the number of 2人 and the letter of Tシャツ belong to what follows. */
const LEADER = /^(?:[「『（(【〈《〔［[“‘]|[\d０-９]+|[A-Za-zＡ-Ｚａ-ｚ])$/

/** So does the お of お元気. Before hiragana it may as well end a word, as in かおを. */
const isLeader = (segment: string, next = ''): boolean =>
  segment === 'お' ? isKanji(next) || isKata(next) : LEADER.test(segment)

interface Word {
  text: string
  type: SegType
  /** It begins with a leader, and so a chunk. */
  led: boolean
}

/** The text's segments, each with its leaders. */
const ledSegments = (text: string): Word[] => {
  const words: Word[] = []
  let leading = false
  const all = segments(text)
  for (const [i, segment] of all.entries()) {
    const type = segType(segment)
    const leads = isLeader(segment, all[i + 1]?.[0])
    const follows = leading && type !== 'S' && (type !== 'P' || leads)
    words.push({ text: follows ? words.pop()!.text + segment : segment, type, led: follows })
    leading = leads
  }
  return words
}

interface Chunk {
  words: string[]
  length: number
  /** The type of its first word. */
  kind: SegType
  /** It holds hiragana. */
  kana: boolean
}

const joins = (chunk: Chunk, { text, type, led }: Word): boolean => {
  if (led) return false
  if (type === 'H') return count(text) <= 3 || !chunk.kana
  if (type === 'K') return chunk.kind === 'K' && !chunk.kana && chunk.length + count(text) <= 6
  return chunk.kind === type && (type === 'T' || type === 'L')
}

const LONGEST = 10

/** It draws out the sound before it, and so begins no chunk. */
const drawsOut = (ch: string): boolean => isSmallKana(ch) || ch === 'ー'

/** Where a sound begins and ends that fills a whole chunk, as the ごーーーーーーーーー of すごい may. */
const heldVowelEdges = (text: string): Set<number> => {
  const edges = new Set<number>()
  let from = 0
  for (const [at, ch] of [...text, ''].entries()) {
    if (drawsOut(ch)) continue
    if (at - from >= LONGEST) edges.add(from).add(at)
    from = at
  }
  return edges
}

/** Parts a text of more than ten characters into runs of about eight, at the nearest of the places given. */
const partedAt = (text: string, places: number[]): string[] => {
  const chars = [...text]
  const n = chars.length
  if (n <= LONGEST) return [text]
  const open = places.filter((at) => at < n && !drawsOut(chars[at]))
  const cuts = new Set([0])
  let ideal = 0
  for (const line of splitLines(text, Math.ceil(n / Math.ceil(n / 8)))
    .split('\n')
    .slice(0, -1)) {
    ideal += count(line)
    const i = lastAtOrBefore(open, ideal, (at) => at)
    const [before = Number.NEGATIVE_INFINITY, after = Number.POSITIVE_INFINITY] = [open[i], open[i + 1]]
    if (open.length) cuts.add(ideal - before <= after - ideal ? before : after)
  }
  return [...cuts].map((from, i, all) => chars.slice(from, all[i + 1]).join(''))
}

/** What is too long for one breath parts between its words, and inside one only if that is too long itself. */
const breakLong = (words: string[]): string[] => {
  const text = words.join('')
  // No parting makes a held vowel short enough: its word would only be torn.
  const held = heldVowelEdges(text)
  let end = 0
  const joints = words.map((word) => (end += count(word))).filter((at) => !held.has(at))
  return partedAt(text, joints).flatMap((part) => {
    if (heldVowelEdges(part).size) return [part]
    const everywhere = Array.from(part, (_, i) => i + 1)
    return partedAt(part, everywhere)
  })
}

/** A lone particle, ending or sign. */
const isStray = (chunk: string): boolean => count(chunk) === 1 && !isKanji(chunk) && !wordSpaced(chunk)

/** Parts Japanese or Chinese into words with the particles and endings that follow them. */
const phrases = (text: string): string[] => {
  const chunks: Chunk[] = []
  let open = false // whether the last one may still grow
  for (const word of ledSegments(text)) {
    const { type } = word
    const last = chunks.at(-1)
    if (type === 'S') open = false
    else if (last && (type === 'P' || (open && joins(last, word)))) {
      last.words.push(word.text)
      last.length += count(word.text)
      last.kana ||= type === 'H'
    } else {
      chunks.push({ words: [word.text], length: count(word.text), kind: type, kana: type === 'H' })
      open = true
    }
  }

  // From the end, so that two strays in a row make a chunk of their own.
  const texts = chunks.flatMap(({ words }) => breakLong(words))
  for (let i = texts.length - 1; i > 0; i--) {
    const countdown = isDigit(texts[i - 1].slice(-1)) // 3 2 1 is not 321
    if (!isStray(texts[i]) || countdown) continue
    texts[i - 1] += texts[i]
    texts[i] = ''
  }
  return texts.filter(Boolean)
}

/**
 * The pieces that a lyric may be cut between: words, in Japanese with their particles and endings. They hold
 * every character of the text but its spaces, in order.
 */
export const chunkText = (text: string): string[] => {
  const chunks: string[] = []
  for (const { spaced, text: run } of languageRuns(text)) {
    const [first = '', ...rest] = spaced ? splitAtSpaces(run) : phrases(run)
    if (chunks.length && isStray(first)) chunks.push(`${chunks.pop()} ${first}`)
    else chunks.push(first)
    for (const chunk of rest) chunks.push(chunk)
  }
  return chunks[0] ? chunks : [text]
}

/** English words as short phrases of up to three words, one breath each. */
export const phraseChunks = (words: string[]): string[] => {
  const breaths: string[] = []
  let phrase: string[] = []
  let letters = 0
  words.forEach((word, i) => {
    phrase.push(word)
    letters += word.match(/[A-Za-z0-9\u00c0-\u024f]/g)?.length ?? 0
    if (letters < 9 && phrase.length < 3 && !/[,.;:!?]$/.test(word) && i < words.length - 1) return
    breaths.push(phrase.join(' '))
    phrase = []
    letters = 0
  })
  const last = breaths.at(-1) ?? ''
  if (breaths.length > 1 && (last.match(/[A-Za-z]/g)?.length ?? 0) <= 4) {
    breaths.splice(-2, 2, `${breaths.at(-2)} ${last}`)
  }
  return breaths
}
