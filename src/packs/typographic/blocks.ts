/** The lyric as a block: a part of it turned on its side, or all of it in a square. */
import type { BBox, Cut } from '../../contract'
import { E, isPunct, isSmallKana, wordSpaced } from '../../core'
import {
  accentOn,
  arrivalOf,
  box,
  cross,
  fitted,
  lineNo,
  presence,
  ramp,
  remaining,
  shortSide,
  slotsOf,
  splitL,
  strip,
  styleFont,
} from '../../kit'
import { partsAtSpacesOnly } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'
import { groupLines, hair, keyIndex, noteBrush, noteSize, spacedWords } from './kit'

/**
 * The first word and the rest; where a Japanese word is too long for that, or the only one, a good third of
 * the glyphs and the rest. A single English word has no beginning.
 */
const inTwo = ({ text, words }: Pick<Cut, 'text' | 'words'>): [beginning: string | null, rest: string] => {
  if (partsAtSpacesOnly(text)) {
    const [first, ...rest] = spacedWords(text)
    return rest.length ? [first, rest.join('').trim()] : [null, first]
  }
  const slots = slotsOf(text)
  const n = slots.length
  const first = words.length > 1 ? [...words[0].trim()].length : 0
  let at = first >= 1 && first <= Math.ceil(0.55 * n) ? first : Math.max(1, Math.round(0.36 * n))
  const inWord = () => wordSpaced(slots[at - 1]) && wordSpaced(slots[at]) // English in a Japanese line
  while (at < n - 1 && (isSmallKana(slots[at]) || isPunct(slots[at]) || inWord())) at++
  return [slots.slice(0, at).join('').trim(), slots.slice(at).join('').trim() || (slots.at(-1) ?? '')]
}

/** The text in one line, in two and in three, as far as it has glyphs or English words for them. */
const settingsOf = (text: string): string[] => {
  const n = glyphCount(text)
  const words = partsAtSpacesOnly(text) ? spacedWords(text) : null
  const counts = [2, 3].filter((count) => count <= (words?.length ?? n))
  const broken = (count: number) =>
    words ? groupLines(words, count).join('\n') : splitL(text, Math.ceil(n / count))
  return [text, ...counts.map(broken)]
}

/**
 * The beginning of the lyric stands on its side like the spine of a book; the rest is level beside it, as
 * high.
 */
export const tyRotBlock = layout({
  name: '回転ブロック',
  tags: ['graphic', 'pop', 'editorial'],
  w: 1,
  fits: (n) => n >= 4 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])), // of the turned part
    fb: rng.pick(fontsOf(style, ['display', 'serif'])),
    rot: rng.pick([-90, -90, 90]), // degrees
    accent: rng.chance(0.5),
    rule: rng.chance(0.8),
  }),

  buildUp: (env) => arrivalOf(env, 3),

  render(env) {
    const { W, H, cut, sc, st } = env
    const { font, fb, rot, accent, rule } = cut.params
    const tall = W < H
    const high = (tall ? 0.44 : 0.62) * H
    const [beginning, level] = inTwo(cut)
    const alone = beginning === null // the line's number stands in for it
    const turned = beginning ?? `LINE ${lineNo(cut)}`

    const most = alone ? 0.06 * shortSide(env) : (tall ? 0.3 : 0.24) * W
    const spine = fitted({ text: turned, font, track: 0.02 }, high, Number.POSITIVE_INFINITY, most)
    const gap = 0.28 * spine.size
    const room = (tall ? 0.86 * W : Math.min(0.84 * W, 2.4 * high)) - spine.size - gap
    const set = { font: fb, lead: 1.08, track: 0.02, align: 'left', color: sc.fg } as const
    const blocks = settingsOf(level).map((text) => fitted({ text, ...set }, room, high, 0.6 * high))
    // More lines only if that is worth it.
    const block = blocks.reduce((a, b) => (b.size > 1.05 * a.size ? b : a))

    const { w, h } = measure({ ...block, x: 0, y: 0 })
    const left = (W - spine.size - gap - w) / 2
    const middle = left + spine.size / 2
    const start = left + spine.size + gap
    const half = Math.max(measure({ ...spine, x: 0, y: 0 }).w, h) / 2

    const brush = noteBrush(env)
    const reach = half * presence(env, E.outExpo, 0.6, 0.1)
    const x = start - gap / 2
    if (rule) brush.segs([[x, H / 2 - reach, x, H / 2 + reach]], sc.sub, hair(env), 0.7)
    if (alone) {
      const alpha = presence(env, E.outCubic, 0.4)
      brush.label(turned, middle, H / 2, {
        ...spine,
        font: styleFont(st, 'mono'),
        rot,
        align: 'center',
        alpha,
      })
    } else mainDraw(env, { ...spine, x: middle, y: H / 2, rot, color: accent ? accentOn(sc) : sc.fg })
    mainDraw(env, { ...block, x: start, y: H / 2, mi: 3 })
    return box(left, H / 2 - half, start + w, H / 2 + half)
  },
})

/**
 * The glyphs stand in a square of cells, ruled above and below, to be read across or down; empty cells hold a
 * cross.
 */
export const tySquare = layout({
  name: '方形組',
  tags: ['graphic', 'editorial', 'pop'],
  w: 1,
  fits: (n) => n >= 3 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    order: rng.pick(['yoko', 'yoko', 'tate']),
    frame: rng.chance(0.75),
    acc: rng.chance(0.7), // the key glyph in the accent
  }),

  buildUp: (env) => arrivalOf(env, glyphCount(env.cut.text) - 1),

  render(env) {
    const { W, H, cut, sc, st, lt } = env
    const { font, order, frame, acc } = cut.params
    const glyphs = [...strip(cut.text)]
    const n = glyphs.length
    if (!n) return null
    const perLine = Math.ceil(Math.sqrt(n))
    const lines = Math.ceil(n / perLine)
    const down = order === 'tate'
    const [columns, rows] = down ? [lines, perLine] : [perLine, lines]
    const cell = Math.min((0.78 * W) / columns, (0.74 * H) / rows, 0.3 * shortSide(env))
    const [left, top] = [(W - columns * cell) / 2, (H - rows * cell) / 2]
    const [right, foot] = [W - left, H - top]
    const key = acc ? keyIndex(glyphs) : -1

    const brush = noteBrush(env)
    let union: BBox | null = null
    for (let i = 0; i < columns * rows; i++) {
      const [li, ci] = [Math.floor(i / perLine), i % perLine]
      const [column, row] = down ? [columns - 1 - li, ci] : [ci, li]
      const [x, y] = [left + (column + 0.5) * cell, top + (row + 0.5) * cell]
      if (i < n) {
        const color = i === key ? accentOn(sc) : sc.fg
        const item = { text: glyphs[i], font, size: 0.9 * cell, x, y, vertical: down, color, mi: i }
        union = unionBB(union, mainDraw(env, item))
      } else {
        const arm = 0.08 * cell * E.outBack(ramp(lt, 0.2 + 0.03 * i, 0.3), 2) * remaining(env)
        brush.segs(cross(x, y, arm), sc.sub, hair(env), 0.8)
      }
    }
    if (!frame) return union

    const drawn = presence(env, E.outExpo, 0.7, 0.05)
    const across = drawn * columns * cell
    const [above, below] = [top - 0.12 * cell, foot + 0.12 * cell]
    brush.segs([[left, above, left + across, above]], sc.fg, Math.max(2, 2.4 * hair(env)), 0.9)
    brush.segs([[right - across, below, right, below]], sc.sub, hair(env), 0.8)
    const note = noteSize(env)
    const print = { size: 0.9 * note, alpha: drawn }
    brush.label(`${columns}×${rows}`, right, below + 1.1 * note, { ...print, align: 'right' })
    const way = down ? { font: styleFont(st, 'body') } : {}
    brush.label(down ? '縦組' : 'YOKO', left, below + 1.1 * note, { ...print, ...way, alpha: 0.8 * drawn })
    return union
  },
})
