/** The lyric in lines for its block. `brk` keeps to words, `mainLines` to even lengths. */
import type { DrawEnv } from '../../contract'
import { isPunct } from '../../core'
import { glyphCount, splitLines } from '../../text'
import { type Parting, splitK } from './balanced-chunks'
import { faceCache } from './face-caches'

const broken = faceCache<string>(400)

/** Balanced lines of about `per` glyphs, broken between words: never more than that takes, maybe fewer. */
export const brk = (text: string, per: number, { byWord }: Pick<Parting, 'byWord'> = {}): string => {
  const lyric = text.trim()
  const n = glyphCount(lyric)
  if (n <= per) return lyric
  return broken.getOrMake(`${per}|${byWord}|${lyric}`, () =>
    splitK(lyric, Math.ceil(n / per), { byWord }).join('\n'),
  )
}

/**
 * Lines of about `per` characters, none of which holds only marks. Words that spaces set apart stay whole, so
 * their lines may be fewer and longer than the count of characters asks for.
 */
export const splitL = (text: string, per: number): string => {
  const [first, ...rest] = splitLines(text, Math.max(1, per)).split('\n')
  return rest.reduce((lines, line) => {
    const onlyMarks = [...line].every((ch) => ch === ' ' || isPunct(ch))
    return `${lines}${onlyMarks ? '' : '\n'}${line}`
  }, first)
}

/**
 * Lines of equal length, of about `wide` glyphs at most, in a frame taller than wide of `tall`. As with
 * `splitL`, count the lines that come back.
 */
export const mainLines = ({ W, H }: Pick<DrawEnv, 'W' | 'H'>, text: string, wide = 11, tall = 5): string => {
  const lyric = text.trim()
  const n = glyphCount(lyric)
  const most = W < H ? tall : wide
  return n <= most ? lyric : splitL(lyric, Math.ceil(n / Math.ceil(n / most)))
}
