/** What the set's entrances, exits and holds have in common. Lengths are shares of the text's size. */
import type { DrawEnv, Glyph, GlyphOp, LyricItem, Point, Scheme } from '../../contract'
import { contrast, isKanji } from '../../core'
import {
  accentOn,
  addPost,
  isBlank,
  isSingle,
  lineExtent,
  linePoint,
  lines,
  type Order,
  orderOf,
  ordLR,
  postLocal,
} from '../../kit'
import { itemBox, measured } from '../../text'
import { keyIndex } from './kit'

/** The colour of what stands beside the text, where it shows on the ground. */
export const noteColour = ({ bg, fg, sub }: Scheme): string => (contrast(sub, bg) >= 1.5 ? sub : fg)

/** The item's glyphs without its spaces. */
export const lettersOf = (it: LyricItem): Glyph[] => measured(it).lay.filter(({ ch }) => !isBlank(ch))

/** From the first letter to the last: spaces take no turn. */
export const letterOrder = (it: LyricItem): Order => {
  const letters = lettersOf(it)
  const turns = new Map(letters.map(({ i }, k) => [i, ordLR(k, letters.length)]))
  return (i) => turns.get(i) ?? 0
}

/** The same along the whole cut: a letter that is an item of its own goes by its place among the items. */
export const readingOrder = (env: DrawEnv, it: LyricItem): Order => {
  if (lettersOf(it).length > 1) return letterOrder(it)
  const turn = orderOf(env, it)(0, 1)
  return () => turn
}

/**
 * The glyph that a line turns on: as in the layouts, but of a line without kanji the first letter of its
 * longest word.
 */
export const keyGlyph = (it: LyricItem): Glyph => {
  const { lay } = measured(it)
  const characters = lay.map(({ ch }) => ch)
  const text = characters.join('')
  const words = characters.some(isKanji) ? [] : [...text.matchAll(/[a-z\d][a-z\d'’]*/gi)]
  if (!words.length) return lay[keyIndex(characters)]
  const longest = words.reduce((a, b) => (b[0].length > a[0].length ? b : a))
  return lay[[...text.slice(0, longest.index)].length]
}

/** The key glyph, and what the others need that come out of it or go back to it. */
export const aroundKey = (it: LyricItem) => {
  const key = keyGlyph(it)
  const farthest = Math.max(1, ...lettersOf(it).map(({ i }) => Math.abs(i - key.i)))
  return {
    key,
    /** How far away a glyph is in reading order: 0 for the key itself, 1 for the farthest. */
    away: ({ i }: Glyph) => Math.abs(i - key.i) / farthest,
    /** Moves a glyph by a share of the way to the key. */
    towards: (g: Glyph, share: number): GlyphOp => ({
      dx: (key.x - g.x) * it.sx * share,
      dy: (key.y - g.y) * it.sy * share,
    }),
  }
}

/** How high a glyph stands on its line; in columns, how broad it is. */
export const heightOf = ({ vertical, sx, sy }: LyricItem, { w, h }: Glyph): number =>
  vertical ? w * sx : h * sy

interface Rule {
  /** From the middle of the line down; in columns to the left. */
  below: number
  /** In pixels. */
  width: number
  /** Instead of the text's. */
  alpha?: number
  /** How far it outreaches the line at both ends. */
  pad?: number
}

/**
 * Draws a rule along every line, of which `part` says from where to where it reaches, in shares of its
 * length.
 */
export const drawRules = (
  env: DrawEnv,
  it: LyricItem,
  { below, width, alpha, pad = 0 }: Rule,
  part: (k: number) => readonly [from: number, to: number],
): void =>
  postLocal(env, it, (_box, ofText) => {
    const { vertical, size, sx, sy } = it
    const off = below * size * (vertical ? -sx : sy)
    for (const [k, { a0, a1, c }] of lines(it).entries()) {
      const start = a0 - pad * size
      const length = a1 + pad * size - start
      const [from, to] = part(k).map((share) => start + length * share)
      const points = [from, to].map((along) => linePoint(vertical, along, c + off))
      if (to - from >= 1) env.line(points, accentOn(env.sc), width, alpha ?? ofText, false)
    }
  })

/**
 * The corners that clasp a text from `u0` to `u1` along its lines and from `c0` to `c1` across them: 「 and 」.
 */
const cornersOf = (
  vertical: boolean | undefined,
  { u0, u1, c0, c1 }: ReturnType<typeof lineExtent>,
  arm: number,
) => {
  const [first, last, way] = vertical ? [c1, c0, -arm] : [c0, c1, arm]
  const corner = (u: number, c: number, along: number, across: number): Point[] => [
    linePoint(vertical, u, c + across),
    linePoint(vertical, u, c),
    linePoint(vertical, u + along, c),
  ]
  return [corner(u0, first, arm, way), corner(u1, last, -arm, -way)]
}

/**
 * Shows only what lies between two corner brackets, which are `open` of the text's length apart. A glyph that
 * is an item of its own has none, but is uncovered like the others. They stand upright in the frame.
 */
export const betweenBrackets = (env: DrawEnv, it: LyricItem, open: number, shown: number): void => {
  const { vertical, size } = it
  const { u0, u1, c0, c1 } = lineExtent(vertical, itemBox(it))
  const middle = (u0 + u1) / 2
  const half = ((u1 - u0) / 2 + 0.12 * size) * open
  it[vertical ? 'clipY' : 'clip'] = [middle - half, middle + half]
  if (isSingle(env, it) || env.pass !== 'main') return
  addPost(it, () => {
    const gap = 0.18 * size
    const arm = Math.max(0.28 * size, 0.3 * (c1 - c0))
    const around = { u0: middle - half - gap, u1: middle + half + gap, c0: c0 - gap / 2, c1: c1 + gap / 2 }
    for (const corner of cornersOf(vertical, around, arm)) {
      env.line(corner, accentOn(env.sc), Math.max(2, 0.055 * size), shown, false)
    }
  })
}
