import type { TextItem } from '../contract'
import { wordSpaced } from '../core'
import { measure, splitLines } from '../text'

/** The text as one run: English and Korean keep a space between words, Japanese and Chinese close up. */
export const flat = (text: string): string => text.trim().replace(/\s+/g, wordSpaced(text) ? ' ' : '')

/** The text without any white space. */
export const strip = (text: string): string => text.replace(/\s+/g, '')

/** The text's characters, one place each; between words a place stays empty. */
export const slotsOf = (text: string): string[] => [...text.trim().replace(/\s+/g, ' ')]

/** Lines of `per` characters, the last as it comes; English and Korean break between words instead. */
export const evenLines = (text: string, per: number): string[] => {
  if (wordSpaced(text)) return splitLines(text, per).split('\n')
  const characters = [...text]
  const lines = [characters.splice(0, per)]
  while (characters.length) lines.push(characters.splice(0, per))
  return lines.map((line) => line.join(''))
}

export const widthOf = (it: Omit<TextItem, 'x' | 'y'>): number => measure({ x: 0, y: 0, ...it }).w
