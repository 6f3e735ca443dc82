import type { Glyph, GlyphLayout, Measure, TextItem } from '../contract'
import { isLatin, isSmallKana, isWidthless, VERT_ROTATE, wordSpaced } from '../core'
import { metrics } from '../fonts'
import { typesetLine } from './typesetting'

const TURNED = new Set(VERT_ROTATE)
const TO_UPPER_RIGHT = new Set('、。，．')

/** How far vertical setting moves a character towards the upper right of its cell, in em. */
const nudge = (ch: string): number => (isSmallKana(ch) ? 0.11 : TO_UPPER_RIGHT.has(ch) ? 0.3 : 0)

const ACCENTED = /[\u00c0-\u024f\u1e00-\u1eff]/
const WESTERN_MARK = /[!-/:-@[-`{-~\u2013-\u201d]/

const isLetter = (ch = '') => isLatin(ch) || ACCENTED.test(ch)

/**
 * Whether a character of a column belongs to a Latin word: it lies on its side there, as wide as in a row.
 */
const isSideways = (characters: string[], i: number): boolean => {
  const ch = characters[i]
  return (
    isLetter(ch) || (WESTERN_MARK.test(ch) && (isLetter(characters[i - 1]) || isLetter(characters[i + 1])))
  )
}

/** Whether a space parts words of Latin or hangul, and is no wider in a column than in a row. */
const isWordSpace = (characters: string[], i: number): boolean =>
  characters[i] === ' ' && wordSpaced((characters[i - 1] ?? '') + (characters[i + 1] ?? ''))

/** Places every character of the text about the item's origin, spaces included. */
export const layoutText = (it: TextItem): GlyphLayout => {
  const { font, size, align, vertical } = it
  const lines = (it.text ?? '').split('\n')
  const pitch = (it.lead || 1.3) * size
  const track = (it.track ?? 0) * size
  const middle = (lines.length - 1) / 2
  const glyphs: Glyph[] = []
  let longest = 1

  for (const [li, line] of lines.entries()) {
    const characters = [...line]
    const marks = typesetLine(characters)
    const n = characters.length
    const from = glyphs.length
    // Columns run from right to left.
    const across = (vertical ? middle - li : li - middle) * pitch

    // Along the line from 0; the line is moved to its place once its length is known.
    let pen = 0
    for (let ci = 0; ci < n; ci++) {
      const ch = characters[ci]
      const { f, gap, adv } = marks[ci]
      const sideways = Boolean(vertical) && isSideways(characters, ci)
      const inCell = vertical && !sideways && !isWordSpace(characters, ci)
      const em = inCell && !isWidthless(ch) ? 1 : metrics.adv(font, ch)
      const advance = em * size * adv * f
      const along = pen + gap * size + advance / 2
      pen = along + advance / 2 + (em ? track : 0)
      const thick = f * size
      const v = vertical ? nudge(ch) * size : 0
      glyphs.push({
        ch,
        i: from + ci,
        ci,
        li,
        n,
        x: vertical ? across : along,
        // Larger and smaller characters keep the line's baseline.
        y: vertical ? along : across + (1 - f) * size * 0.36,
        w: vertical ? thick : advance,
        h: vertical ? advance : thick,
        r90: sideways || (Boolean(vertical) && TURNED.has(ch)),
        vx: v,
        vy: 0 - v,
        fs: f,
      })
    }

    const length = n ? pen - track : 0
    const start = align === 'left' ? 0 : align === 'right' && !vertical ? -length : -length / 2
    const axis = vertical ? 'y' : 'x'
    for (let i = from; i < glyphs.length; i++) glyphs[i][axis] += start
    longest = Math.max(longest, length)
  }

  const thickness = (lines.length - 1) * pitch + size
  return Object.assign(glyphs, {
    W: vertical ? thickness : longest,
    H: vertical ? longest : thickness,
    N: glyphs.length,
  })
}

/** The size of the text's block, as drawn before it is turned. */
export const measure = (it: TextItem): Measure => {
  const lay = layoutText(it)
  return { w: lay.W * (it.sx || 1), h: lay.H * (it.sy || 1), lay }
}

/**
 * Forgets the kept layout and measure: call it after a change of text, font, size, spacing, setting or scale.
 */
export const resetLayout = (it: TextItem): void => {
  it._lay = null
  it._m = null
}
