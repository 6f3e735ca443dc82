import type { BBox } from '../../contract'
import { E } from '../../core'
import { accentOn, fitted, flat, glyphPts, middleBox, presence, shortSide, strip, wholeLine } from '../../kit'
import { isSpaced, segments } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { blockLines, kanjiEnd, keyIndex, pencil } from './kit'

/**
 * The number of glyphs in a line before a part of it, which in English begins and ends with a word; -1 if it
 * isn't there.
 */
const glyphsBefore = (line: string, part: string): number => {
  const spelled = (text: string) => (isSpaced(line) ? ` ${flat(text)} ` : strip(text))
  const at = spelled(line).indexOf(spelled(part))
  return at < 0 ? -1 : glyphCount(spelled(line).slice(0, at))
}

/** The key word of a line: its first run of kanji that is as long as any, or else its longest word. */
const keyWord = (line: string): string => {
  const characters = [...line]
  const first = keyIndex(characters)
  const kanji = characters.slice(first, kanjiEnd(characters, first)).join('')
  const words = isSpaced(line) ? line.split(/\s+/) : segments(line)
  return kanji || words.reduce((a, b) => (glyphCount(b) > glyphCount(a) ? b : a), '')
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

  render(env) {
    const { W, H, cut, sc } = env
    const { font, mark } = cut.params
    const context = wholeLine(cut)?.trim() ?? ''
    const isPart = glyphCount(context) <= 36 && glyphsBefore(context, cut.text) >= 0
    const line = isPart ? context : cut.text.trim()
    const focus = isPart ? cut.text : keyWord(line)
    const first = glyphsBefore(line, focus)
    const end = first + glyphCount(focus)

    const set = { text: blockLines(env, line, 12, 7), font, lead: 1.7, track: 0.08 }
    const block = { ...fitted(set, 0.82 * W, 0.56 * H, 0.12 * shortSide(env)), x: W / 2, y: H / 2 }
    const { size } = block

    const shown = presence(env, E.outCubic, 0.3)
    const dim = isPart ? { color: sc.sub, alpha: 0.42 * shown } : { color: sc.fg, alpha: 0.5 * shown }
    let union: BBox | null = null
    const glyphs = glyphPts(block)
    for (const { ch, x, y, h, i } of glyphs) {
      const glyph = { text: ch, font, size: h, x, y }
      if (i < first || i >= end) env.draw({ ...glyph, ...dim, ghost: false })
      else union = unionBB(union, mainDraw(env, { ...glyph, color: sc.fg, mi: i - first }))
    }

    const brush = pencil(env)
    const accent = accentOn(sc)
    const marked = glyphs.slice(first, end)
    for (const [k, li] of [...new Set(marked.map((glyph) => glyph.li))].entries()) {
      const run = marked.filter((glyph) => glyph.li === li)
      const [{ x, y, w }, last] = [run[0], run[run.length - 1]]
      const left = x - w / 2
      const length = last.x + last.w / 2 - left
      const drawn = presence(env, E.outExpo, 0.5, 0.25 + 0.1 * k)
      if (mark === 'bar')
        brush.rects([[left, y + 0.62 * size, length * drawn, Math.max(3, 0.07 * size)]], accent)
      else if (mark === 'dot')
        brush.dots(
          run.map((glyph) => [glyph.x, y - 0.72 * size, 0.07 * size * drawn] as const),
          accent,
        )
      else {
        const frame = [left - 0.05 * size, y - 0.6 * size, length + 0.1 * size, 1.2 * size] as const
        brush.frames([frame], accent, Math.max(1.5, 0.03 * size), drawn)
      }
    }
    return union ?? middleBox(env)
  },
})
