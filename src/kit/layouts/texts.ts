import type { TextItem } from '../../contract'
import { closedUp, wordSpaced } from '../../core'
import { layoutText, measure, splitLines } from '../../text'

/** Whether a text has a letter from A to Z, which would lie on its side in a column. */
export const hasLatin = (text: string): boolean => /[a-z]/i.test(text)

/**
 * The text as one run: English and Korean keep a space between words, Japanese and Chinese close up, but for
 * one between two numbers.
 */
export const flat = (text: string): string => (wordSpaced(text) ? singleSpaced(text) : closedUp(text))

/** The text without any white space. */
export const strip = (text: string): string => text.replace(/\s+/g, '')

/** The text as one run that keeps a space wherever it has any, in Japanese too. */
export const singleSpaced = (text: string): string => text.trim().replace(/\s+/g, ' ')

/** The text's characters, one place each; between words a place stays empty. */
export const slotsOf = (text: string): string[] => [...singleSpaced(text)]

/**
 * Lines of `per` characters, the last as it comes. Word-spaced text breaks between words instead, and may then
 * take fewer lines, and longer ones: count and measure what comes back.
 */
export const evenLines = (text: string, per: number): string[] => {
  if (wordSpaced(text)) return splitLines(text, per).split('\n')
  const characters = [...text]
  const lines = [characters.splice(0, per)]
  while (characters.length) lines.push(characters.splice(0, per))
  return lines.map((line) => line.join(''))
}

export const widthOf = (it: Omit<TextItem, 'x' | 'y'>): number => measure({ x: 0, y: 0, ...it }).w

/** The text, or as much of its beginning as there is room for, and an ellipsis. */
export const shortened = (it: Omit<TextItem, 'x' | 'y'>, room: number): string => {
  const glyphs = layoutText({ x: 0, y: 0, ...it, align: 'left' })
  if (glyphs.W <= room) return it.text
  const fitting = glyphs.filter(({ x, w }) => x + w / 2 <= room - it.size)
  return `${fitting.map(({ ch }) => ch).join('')}…`
}
