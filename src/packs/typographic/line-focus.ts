import type { BBox, Cut, DrawEnv } from '../../contract'
import { E, isPunct } from '../../core'
import {
  accentOn,
  arrivalOf,
  fitted,
  type GlyphPoint,
  glyphPts,
  isBlank,
  middleBox,
  presence,
  shortSide,
  splitL,
} from '../../kit'
import { partsAtSpacesOnly } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { kanjiEnd, keyIndex, noteBrush } from './kit'

/** Where a part first stands in a line; -1 if nowhere. English goes by words: "is" is not in "this". */
const placeOf = (line: string, part: string): number => {
  const asWords = partsAtSpacesOnly(line) ? ` ${line} `.indexOf(` ${part} `) : -1
  return asWords < 0 ? line.indexOf(part) : asWords
}

/** The key of a line, and what precedes it: a run of kanji, a longest word, or else up to three glyphs. */
const keyRun = (line: string): { before: string; run: string } => {
  if (partsAtSpacesOnly(line)) {
    const word = [...line.matchAll(/\S+/g)].reduce((a, b) => (glyphCount(b[0]) > glyphCount(a[0]) ? b : a))
    return { before: line.slice(0, word.index), run: word[0] }
  }
  const characters = [...line]
  const first = keyIndex(characters)
  const stop = characters.findIndex((ch, i) => i > first && (i === first + 3 || isBlank(ch) || isPunct(ch)))
  const kanji = characters.slice(first, kanjiEnd(characters, first)).join('')
  const plain = characters.slice(first, stop < 0 ? undefined : stop).join('')
  return { before: characters.slice(0, first).join(''), run: kanji || plain }
}

/** The line that is shown, whether the cut is only a part of it, and the glyphs in focus, spaces aside. */
const lineInFocus = ({ text, lineText }: Pick<Cut, 'text' | 'lineText'>) => {
  const part = text.trim()
  const context = (lineText || part).trim()
  const at = context.length > part.length && glyphCount(context) <= 36 ? placeOf(context, part) : -1
  const isPart = at >= 0
  const { before, run } = isPart ? { before: context.slice(0, at), run: part } : keyRun(part)
  return { line: isPart ? context : part, isPart, first: glyphCount(before), count: glyphCount(run) }
}

/** In even lines, once it is longer than they would be by more than a glyph. */
const inEvenLines = (line: string, per: number): string => {
  const n = glyphCount(line)
  return n > per + 1 ? splitL(line, Math.ceil(n / Math.ceil(n / per))) : line
}

/** Glyphs of one line get a bar under them, a dot over each, or a frame, as far as it is `drawn`. */
const markRun = (env: DrawEnv, mark: string, run: GlyphPoint[], size: number, drawn: number) => {
  const brush = noteBrush(env)
  const accent = accentOn(env.sc)
  const [{ x, y, w }, last] = [run[0], run[run.length - 1]]
  const left = x - w / 2
  const length = last.x + last.w / 2 - left
  if (mark === 'bar') {
    brush.rects([[left, y + 0.62 * size, length * drawn, Math.max(3, 0.07 * size)]], accent)
  } else if (mark === 'dot') {
    const dots = run.map((glyph) => [glyph.x, y - 0.72 * size, 0.07 * size * drawn] as const)
    brush.dots(dots, accent)
  } else {
    const frame = [left - 0.14 * size, y - 0.64 * size, length + 0.28 * size, 1.28 * size] as const
    brush.frames([frame], accent, Math.max(1.5, 0.03 * size), drawn)
  }
}

/** The whole line stands there faintly; the part that is sung, or else its key word, is solid and marked. */
export const tyLineFocus = layout({
  name: '行中強調',
  tags: ['editorial', 'emotional', 'calm'],
  w: 1,
  fits: (n) => n >= 1 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display', 'body'])),
    mark: rng.pick(['bar', 'bar', 'dot', 'box']),
  }),

  buildUp: (env) => arrivalOf(env, lineInFocus(env.cut).count - 1),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, mark } = cut.params
    const { line, isPart, first, count } = lineInFocus(cut)
    const end = first + count

    const set = { text: inEvenLines(line, W < H ? 6 : 11), font, lead: 1.7, track: 0.08 }
    const block = { ...fitted(set, 0.82 * W, 0.56 * H, 0.12 * shortSide(env)), x: W / 2, y: H / 2 }
    const { size } = block

    const shown = presence(env, E.outCubic, 0.3)
    const dim = isPart ? { color: sc.sub, alpha: 0.42 * shown } : { color: sc.fg, alpha: 0.5 * shown }
    let union: BBox | null = null
    const glyphs = glyphPts(block)
    for (const { ch, x, y, i } of glyphs) {
      const glyph = { text: ch, font, size, x, y }
      if (i < first || i >= end) env.draw({ ...glyph, ...dim, ghost: false })
      else union = unionBB(union, mainDraw(env, { ...glyph, color: sc.fg, mi: i - first }))
    }

    const marked = glyphs.slice(first, end)
    for (const [k, li] of [...new Set(marked.map((glyph) => glyph.li))].entries()) {
      const run = marked.filter((glyph) => glyph.li === li)
      markRun(env, mark, run, size, presence(env, E.outExpo, 0.5, 0.25 + 0.1 * k))
    }
    return union ?? middleBox(env)
  },
})
