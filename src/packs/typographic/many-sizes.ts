/** The lyric in several sizes of type: rising step by step, or each line as wide as the others. */
import type { BBox, Cut, TextItem } from '../../contract'
import { E, isPunct, sum } from '../../core'
import { accentOn, arrivalOf, fitted, presence, shortSide, splitL, strip, widthOf } from '../../kit'
import { groupTexts, partsAtSpacesOnly, segments } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { groupLines, hair, noteBrush, noteSize, spacedWords } from './kit'

/** What gets a size of its own: two to seven words, else as many glyphs, else a few lines. */
const stepsOf = ({ text, words }: Pick<Cut, 'text' | 'words'>): string[] => {
  const steps = words.map((word) => word.trim()).filter(Boolean)
  if (steps.length >= 2 && steps.length <= 7) return steps
  const n = glyphCount(text)
  if (n > 7) return splitL(text.trim(), Math.ceil(n / Math.min(5, Math.ceil(n / 3)))).split('\n')
  return [...strip(text)]
}

/**
 * Word after word is set larger, or smaller, each labelled with its size in points: in a row, or down a tall
 * frame.
 */
export const tyScaleSteps = layout({
  name: '級数上げ',
  tags: ['graphic', 'editorial', 'pop'],
  w: 1,
  fits: (n) => n >= 2 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    dir: rng.pick(['up', 'up', 'down']),
    labels: rng.chance(0.8),
    ratio: rng.range(2, 2.8), // of the largest size to the smallest
  }),

  buildUp: (env) => arrivalOf(env, 2 * (stepsOf(env.cut).length - 1)),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, dir, labels, ratio } = cut.params
    const tall = W < H
    const texts = stepsOf(cut)
    if (!texts.length) return null
    const set = { font, track: 0.02, align: 'left', color: sc.fg } as const
    const areWords = partsAtSpacesOnly(cut.text) && texts.length < glyphCount(cut.text)
    const space = 0.16 * (areWords ? 1.6 : 0.6) // em
    const steps = texts.map((text, i) => {
      const rise = texts.length > 1 ? i / (texts.length - 1) : 1
      const em = ratio ** (dir === 'up' ? rise : 1 - rise)
      return { text, em, width: (em * widthOf({ text, ...set, size: 100 })) / 100, gap: i ? em * space : 0 }
    })
    const [largest, widest] = [Math.max(...steps.map(({ em }) => em)), Math.max(...steps.map((s) => s.width))]
    const length = sum(steps.map(({ em, gap, width }) => (tall ? 1.12 * em : gap + width)))
    const unit = tall
      ? Math.min((0.78 * H) / length, (0.8 * W) / widest, (0.5 * W) / largest)
      : Math.min((0.86 * W) / length, (0.52 * H) / largest)

    const brush = noteBrush(env)
    const note = noteSize(env)
    const start = ((tall ? H : W) - length * unit) / 2
    const foot = H / 2 + 0.36 * unit * largest // of the row
    const rule = [start, foot + 0.08 * unit] as const
    const drawn = length * unit * presence(env, E.outExpo, 0.7, 0.05)
    if (!tall) brush.segs([[...rule, rule[0] + drawn, rule[1]]], sc.sub, hair(env), 0.6)

    let at = start
    let union: BBox | null = null
    for (const [i, { text, em, width, gap }] of steps.entries()) {
      const size = em * unit
      const x = tall ? 0.1 * W : at + gap * unit
      const y = tall ? at + 0.56 * size : foot - 0.46 * size
      at = tall ? at + 1.12 * size : x + width * unit
      union = unionBB(union, mainDraw(env, { ...set, text, size, x, y, mi: 2 * i }))
      if (!labels) continue
      const points = Math.round((0.75 * size * 1080) / shortSide(env))
      const [labelX, labelY] = tall
        ? [x + width * unit + 0.8 * note, y + 0.5 * size - 0.6 * note]
        : [x, foot + 1.3 * note]
      const alpha = presence(env, E.outCubic, 0.3, 0.25 + 0.07 * i)
      brush.label(`${points}pt`, labelX, labelY, { size: 0.85 * note, alpha })
    }
    return union
  },
})

/** Marks at the head of a line go back to the end of the one above. */
const withMarksAbove = (lines: string[]): string[] => {
  const rows = lines.map((line) => [...line])
  for (let li = 1; li < rows.length; li++) {
    while (rows[li].length && isPunct(rows[li][0])) rows[li - 1].push(rows[li].shift()!)
  }
  return rows.map((row) => row.join('')).filter(Boolean)
}

/** Two to four lines of about equal length: of the lyric's words, or of smaller pieces where it has one. */
const justifiedLines = ({ text, words }: Pick<Cut, 'text' | 'words'>): string[] => {
  const n = glyphCount(text)
  const grouped = (units: string[]) => groupLines(units, Math.min(units.length, n <= 5 ? 2 : n <= 10 ? 3 : 4))
  if (partsAtSpacesOnly(text)) return grouped(spacedWords(text))
  const several = (pieces: readonly string[]) => {
    const units = pieces.map(strip).filter(Boolean)
    return units.length > 1 ? units : null
  }
  const lines = withMarksAbove(grouped(several(words) ?? several(segments(text)) ?? [...strip(text)]))
  if (lines.length < 2) return splitL(text.trim(), Math.ceil(n / 2)).split('\n')
  // English in a Japanese line gets its spaces back.
  return groupTexts(
    text,
    lines.map((line) => [line]),
  )
}

/** The lines of a block, each at the size at which it is as wide as the others, with rules between them. */
export const tyJustify = layout({
  name: '幅揃え',
  tags: ['graphic', 'pop', 'editorial'],
  w: 1.1,
  fits: (n) => n >= 3 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    rules: rng.chance(0.7),
    acc: rng.int(0, 3), // chooses the line in the accent
    align: rng.pick(['center', 'left']),
  }),

  buildUp: (env) => arrivalOf(env, 3 * (justifiedLines(env.cut).length - 1)),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, rules, acc, align } = cut.params
    const width = W < H ? 0.84 * W : Math.min(0.62 * W, 1.15 * H)
    const lines = justifiedLines(cut).map((text) =>
      fitted({ text, font, track: 0.01 }, width, Number.POSITIVE_INFINITY, 0.36 * H),
    )
    const gap = 0.1
    const last = lines[lines.length - 1]
    const height = lines.reduce((total, { size }) => total + (1 + gap) * size, -gap * last.size)
    const scale = Math.min(1, (0.84 * H) / height)
    const accent = lines.length > 2 ? acc % lines.length : -1

    const brush = noteBrush(env)
    let top = (H - height * scale) / 2
    let union: BBox | null = null
    for (const [li, line] of lines.entries()) {
      const size = line.size * scale
      const item: TextItem = { ...line, size, x: W / 2, y: top + size / 2, mi: 3 * li }
      if (align === 'left') Object.assign(item, { align, x: (W - width * scale) / 2 })
      item.color = li === accent ? accentOn(sc) : sc.fg
      union = unionBB(union, mainDraw(env, item))
      if (rules && line !== last) {
        const y = top + size * (1 + (gap * scale) / 2)
        const half = (width * scale * presence(env, E.outExpo, 0.6, 0.15 + 0.08 * li)) / 2
        brush.segs([[W / 2 - half, y, W / 2 + half, y]], sc.sub, hair(env), 0.55)
      }
      top += (1 + gap) * size
    }
    return union
  },
})
