import { isSmallKana } from '../core'

/** Whether lyrics are set by hand, as it were: the planner and every frame set it from the plan. */
export let TYPESET = false

export const setTypeset = (on: unknown): void => {
  TYPESET = Boolean(on)
}

/** How one character is set. */
interface TypesetMark {
  /** Size factor. */
  f: number
  /** Space before it, in em. */
  gap: number
  /** Factor on its advance. */
  adv: number
}

const PLAIN: TypesetMark = Object.freeze({ f: 1, gap: 0, adv: 1 })

const LATIN = /[A-Za-z0-9]/
const KANJI = /[\u3400-\u9fff\uf900-\ufaff々〆]/
const KATA = /[\u30a0-\u30ff\u31f0-\u31ff]/
const HIRA = /[\u3041-\u309f]/
const PARTICLES = 'はがをにでとのへも'

/** Latin, kanji, katakana, hiragana, white space or other marks; nothing beyond a line's ends. */
type CharClass = 'L' | 'K' | 'T' | 'H' | 'S' | 'P' | ''

const cls = (ch: string | undefined): CharClass => {
  if (!ch) return ''
  if (LATIN.test(ch)) return 'L'
  if (KANJI.test(ch)) return 'K'
  if (KATA.test(ch)) return 'T'
  if (HIRA.test(ch)) return 'H'
  return /\s/.test(ch) ? 'S' : 'P'
}

const isKana = (c: CharClass) => c === 'H' || c === 'T'
const isWord = (c: CharClass) => c === 'K' || c === 'L' || isKana(c)

/** Guesses from its neighbours whether a kana joins words rather than being part of one. */
const isParticle = (characters: readonly string[], classes: readonly CharClass[], i: number): boolean => {
  const ch = characters[i]
  if (i === 0 || !PARTICLES.includes(ch) || 'っッー'.includes(characters[i - 1])) return false
  return ch === 'を' || (isWord(classes[i - 1]) && classes[i + 1] !== 'H')
}

/**
 * Sets one line: kana close up, particles small, the first character large, air where Latin meets Japanese.
 */
export const typesetLine = (characters: readonly string[]): TypesetMark[] => {
  if (!TYPESET) return characters.map(() => PLAIN)
  const classes = characters.map(cls)
  const first = classes.findIndex((c) => c !== 'S')
  const long = classes.filter((c) => c !== 'S').length >= 3

  return characters.map((ch, i) => {
    const c = classes[i]
    if (c === 'S') return PLAIN
    const mark = { f: 1, gap: 0, adv: 1 }
    if (isKana(c)) mark.adv = isSmallKana(ch) ? 0.86 : ch === 'ー' ? 0.94 : 0.9
    if (c === 'L') mark.f = 1.08
    if (long && isParticle(characters, classes, i)) mark.f = 0.78
    if (long && i === first && (c === 'K' || isKana(c))) mark.f = 1.18
    if (i > 0 && isWord(c) && isWord(classes[i - 1]) && (c === 'L') !== (classes[i - 1] === 'L'))
      mark.gap = 0.2
    return mark
  })
}
