/**
 * The words of the cut in an item of lyric, for what moves it word by word. Lengths are those of the drawn
 * copy.
 */

import type { BBox, DrawEnv, Glyph, GlyphFn, GlyphOp, LyricItem, Point } from '../../contract'
import { wordSpaced } from '../../core'
import { boxAbout, faceCache, glyphPos, ordLR, stg, strip, turned } from '../../kit'
import { chunkText } from '../../lyrics'
import { measured, unionBB } from '../../text'

/** A word has one box, also where it is broken over two lines. */
export interface Word extends BBox {
  /** Its place among the item's words, from 0, and the line in which it begins. */
  j: number
  li: number
  /** The number of its glyphs. */
  length: number
}

/** A glyph of a word: its centre at rest, and its place in the word. */
export interface Letter {
  g: Glyph
  x: number
  y: number
  word: Word
  place: number
}

const numbersByText = faceCache<readonly number[]>(300)

const ownWords = (text: string): string[] =>
  wordSpaced(text) ? text.trim().split(/\s+/) : chunkText(text.replaceAll('\n', '')).map(strip)

/**
 * For each character of a text the number of its word; -1 for spaces. Text that the cut doesn't say has words
 * of its own.
 */
export const wordNumbers = (text: string, words: readonly string[]): readonly number[] =>
  numbersByText.getOrMake([text, ...words].join('\t'), () => {
    const spelled = words.map(strip)
    const start = spelled.join('').indexOf(strip(text))
    const own = start < 0 ? ownWords(text) : spelled
    const numbers = own.flatMap((word, j) => Array.from(word, () => j))
    let at = start < 0 ? 0 : [...spelled.join('').slice(0, start)].length
    return Array.from(text.replaceAll('\n', ''), (ch) => (ch.trim() ? numbers[at++] : -1))
  })

/** The item's words and letters, at `k` times its size. */
const wordsIn = ({ cut }: DrawEnv, it: LyricItem, k: number) => {
  const numbers = wordNumbers(it.text, cut.words)
  const [sx, sy] = [k * it.sx, k * it.sy]
  const words: Word[] = []
  let last = -1
  const letters = measured(it).lay.map((g): Letter | null => {
    const { i, li } = g
    if (numbers[i] < 0) return null
    const [x, y] = glyphPos(g, { sx, sy })
    const area = boxAbout(x, y, g.w * sx, g.h * sy)
    if (last !== numbers[i]) words.push({ ...area, j: words.length, li, length: 0 })
    last = numbers[i]
    const word = words[words.length - 1]
    Object.assign(word, unionBB(word, area))
    return { g, x, y, word, place: word.length++ }
  })
  return { words, letters }
}

/** Moves the item's glyphs with their words, of which `words` are all. Spaces are left alone. */
export const byWord = (
  env: DrawEnv,
  it: LyricItem,
  move: (word: Word, letter: Letter, words: readonly Word[]) => GlyphOp | null,
): GlyphFn => {
  let found: (ReturnType<typeof wordsIn> & { k: number }) | undefined
  return (i, g) => {
    // Measured only as it is drawn: until then the item's size may change, and an echo has a size of its own.
    const own = measured(it).lay[i]
    const k = own?.w > 1e-6 ? g.w / own.w : 1
    if (!found || Math.abs(found.k - k) > 1e-6) found = { ...wordsIn(env, it, k), k }
    const letter = found.letters[i]
    return letter && move(letter.word, letter, found.words)
  }
}

/** The box of all the words. */
export const boxOfWords = (words: readonly Word[]): BBox => words.reduce<BBox | null>(unionBB, null)!

/** Where one of n words is on its way, from 0 to 1, when they go one after another. */
export const inTurn = (p: number, j: number, n: number, spread: number): number =>
  stg(p, ordLR(j, n), n > 1 ? spread : 0)

/** Turns and scales a glyph about a point, and then moves it: the glyphs of a word so stay in one piece. */
export const about = (
  [px, py]: Point,
  { x, y }: Pick<Letter, 'x' | 'y'>,
  { s = 1, rot = 0, dx = 0, dy = 0, ...rest }: GlyphOp,
): GlyphOp => {
  const [tx, ty] = turned((x - px) * s, (y - py) * s, rot)
  return { ...rest, s, rot, dx: px + tx - x + dx, dy: py + ty - y + dy }
}
