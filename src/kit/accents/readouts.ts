/** What the small print of accents reads. */
import type { Cut, FontKey, StylePack } from '../../contract'
import { h, isHira, isKanji, isKata, isLatin, isPunct } from '../../core'
import { styleFont } from '../layouts/captions'

/** One character of the cut's lyric, always the same: a kanji if it has any. Empty for a lyric of marks. */
export const lyricChar = ({ text, lineText, seed }: Cut, salt: number): string => {
  const characters = [...(text || lineText)].filter((ch) => ch.trim() && !isPunct(ch))
  const letters = characters.filter((ch) => isKata(ch) || isHira(ch) || isLatin(ch))
  const pool = [characters.filter(isKanji), letters, characters].find(({ length }) => length)
  return pool ? pool[h(seed, salt, 5) % pool.length] : ''
}

/** The style's serif for one character on a shape, where a light face would be lost. */
export const strongSerif = (st: StylePack): FontKey => {
  const font = styleFont(st, 'serif')
  return font === 'mincho_light' ? 'mincho_bold' : font
}
