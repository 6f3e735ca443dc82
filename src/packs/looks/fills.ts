import type { DrawEnv, LyricItem, Scheme } from '../../contract'
import { contrast, isKanji, isKata, mix } from '../../core'
import { accentFor, alive, firstOK, inPieces, sized } from '../../kit'
import { keepGradientReadable } from '../../motion'
import { treat } from '../../recipe'

/** A second tone beside the text's own. */
const secondTone = ({ bg, accent, accent2, ghostA, ghostB }: Scheme, text: string): string =>
  firstOK(
    [accent, accent2, ghostA, ghostB],
    (c) => contrast(c, text) >= 1.5 && contrast(c, bg) >= 2,
    mix(text, bg, 0.45),
  )

/** The letters shade from one tone at their head to another at their foot. */
export const gradientV = treat({
  name: '縦グラデ',
  tags: ['emotional', 'pop'],
  w: 0.9,
  plan: (rng) => ({ up: rng.chance(0.4), g: rng.chance(0.5) }),
  apply(env, it, { up, g }) {
    if (!alive(it) || inPieces(env, it)) return
    const { sc } = env
    const text = it.color
    const own = g && sc.grad?.every((c) => contrast(c, sc.bg) >= 1.6) && sc.grad
    const [head, foot] = own || [text, secondTone(sc, text)]
    it.gradient = up ? [foot, head] : [head, foot]
    keepGradientReadable(it)
  },
})

/** The letters are cut in two colours across their middle. */
export const splitColor = treat({
  name: '上下二色',
  tags: ['pop', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ sp: rng.range(0.5, 0.57), top: rng.chance(0.35) }),
  apply(env, it, { sp, top }) {
    if (!alive(it) || inPieces(env, it)) return
    const text = it.color
    const second = secondTone(env.sc, text)
    const [upper, lower] = top ? [second, text] : [text, second]
    it.gradient = [
      [0, upper],
      [sp, upper],
      [sp, lower],
      [1, lower],
    ]
    keepGradientReadable(it)
  },
})

/**
 * Fills the letters with a pattern in their own colour: on an accent for "duo", else on a pale tint, with a
 * thin outline.
 */
const patterned =
  (kind: string) =>
  ({ sc }: DrawEnv, it: LyricItem, { v }: { v: string }): void => {
    if (!alive(it)) return
    const text = it.color
    it.pattern = v === 'lines' ? 'lines' : kind
    it.patternColor = text
    if (v === 'duo') {
      it.patternBg = accentFor(sc, text)
      return
    }
    it.patternBg = mix(text, sc.bg, 0.62)
    it.strokeColor = text
    sized(it, (size) => ({ stroke: Math.max(1.2, 0.018 * size) }))
  }

/** The letters are printed in dots. */
export const halftone = treat({
  name: '網点',
  tags: ['pop', 'graphic'],
  w: 0.7,
  plan: (rng) => ({ v: rng.pick(['tone', 'tone', 'duo']) }),
  apply: patterned('dots'),
})

/** The letters are striped, aslant or across. */
export const stripes = treat({
  name: 'ストライプ',
  tags: ['pop', 'graphic'],
  w: 0.6,
  plan: (rng) => ({ v: rng.pick(['tone', 'duo', 'lines']) }),
  apply: patterned('stripes'),
})

/** The letters are hatched crosswise. */
export const hatch = treat({
  name: '斜線',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 0.5,
  plan: (rng) => ({ v: rng.pick(['tone', 'tone', 'duo']) }),
  apply: patterned('hatch'),
})

/** Every other letter is in an accent; or the kanji and katakana are, among other letters. */
export const alternate = treat({
  name: '交互色',
  tags: ['pop', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ v: rng.pick(['alt', 'alt', 'kanji']) }),
  apply({ sc }, it, { v }) {
    if (!alive(it)) return
    const color = accentFor(sc, it.color)
    const strong = (ch: string) => isKanji(ch) || isKata(ch)
    const characters = [...it.text].filter((ch) => ch.trim())
    const marked = characters.filter(strong).length
    const mixed = marked > 0 && marked < characters.length
    if (v === 'kanji' && (mixed || characters.length === 1)) {
      it.charFns.push((_, g) => (strong(g.ch) ? { color } : null))
      return
    }
    const from = Math.trunc(it.mi ?? 0) // the next item of a layout begins with the other colour
    it.charFns.push((i) => ((i + from) % 2 ? { color } : null))
  },
})
