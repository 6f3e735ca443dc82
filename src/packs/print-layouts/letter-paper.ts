import type { BBox, DrawEnv } from '../../contract'
import { E, mix } from '../../core'
import {
  type Brush,
  clipped,
  flat,
  furniture,
  hasLatin,
  isPort,
  lineNo,
  plateCol,
  plateHold,
  type Rect,
  ramp,
  remaining,
  type Segment,
  shortSide,
  smallSize,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { darkestOf, deckCopy, fittedLines, layPaper, openness, paperOf, uncoveredAt } from './kit'

type Stationery = { font: string; variant: string; rule: string; sign: boolean }

/** In seconds: the sheet fades in; in a wide frame it then opens, in a tall one it slides up. */
const [FADES_IN, OPENS_AT, OPENS, SLIDES] = [0.2, 0.05, 0.45, 0.45]

/** Columns are written on a wide sheet, rows on a high one; in a tall frame both are high. */
const sheetSize = (env: DrawEnv<Stationery>): [w: number, h: number] => {
  const { W, H, cut } = env
  const columns = cut.params.variant === 'tate'
  if (isPort(env)) {
    const w = 0.88 * W
    const h = Math.min(0.8 * H, 0.9 * W * 1.35)
    return columns ? [w, Math.min(0.74 * H, 1.5 * w)] : [h / 1.35, h]
  }
  const w = Math.min(0.8 * W, 0.86 * H * 1.45)
  return columns ? [w, w / 1.45] : [Math.min(0.8 * W, 1.1 * 0.86 * H), 0.86 * H]
}

/** What a sheet is written with. */
interface Sheet {
  area: Rect
  ruled: string
  /** Width of a rule. */
  line: number
  /** Paints what goes with the lyric, once the sheet is nearly open. */
  extras: Brush
}

/** Columns between upright rules; the song's line stands before the lyric, its number after it. */
const writeColumns = (
  env: DrawEnv<Stationery>,
  brush: Brush,
  { area, ruled, line, extras }: Sheet,
): BBox | null => {
  const { W, cut, sc } = env
  const { font, sign } = cut.params
  const { fill: plate, text: color } = paperOf(sc)
  const port = isPort(env)
  const small = smallSize(env)
  const [x, y, w, h] = area
  const [left, right, top, bottom] = [x + 0.06 * w, x + 0.94 * w, y + 0.1 * h, y + 0.9 * h]

  const set = { font, color, plate, vertical: true, align: 'left', track: 0.08 } as const
  const lyric = fittedLines(
    { ...set, text: flat(cut.text), lead: 1.55 },
    (port ? 0.6 : 0.3) * w, // it stands in the third that is there first
    0.92 * (bottom - top),
    3,
    (port ? 0.17 : 0.13) * shortSide(env),
  )
  const { size } = lyric
  const pitch = 1.55 * size
  const columns = lyric.text.split('\n').length
  const start = W / 2 - (columns / 2) * pitch
  const rules: Segment[] = []
  for (let at = start - Math.floor((start - left) / pitch) * pitch; at <= right; at += pitch) {
    rules.push([at, top, at, bottom])
  }
  const heavy = [top - 4 * line, bottom + 1.5 * line].map(
    (at) => [left, at, right - left, 2.5 * line] as const,
  )
  brush.rects(heavy, ruled)
  brush.segs(rules, ruled, line, 0.75)
  const shown = mainDraw(env, { ...lyric, x: W / 2, y: top + 0.35 * size, noHold: plateHold(env) })

  const copy = deckCopy(cut)
  const before = start + (columns + 1.5) * pitch
  if (copy && before < right) {
    const print = { ...set, size: 0.62 * size, alpha: 0.5 }
    const room = bottom - top - 0.4 * print.size
    const text = extras.shortened(flat(copy), room, { ...print, vertical: false })
    extras.label(text, before, top + 0.4 * print.size, print)
  }
  const after = start - 1.5 * pitch
  if (sign && after > left) {
    extras.label(`No.${lineNo(cut)}`, after, bottom - 5 * small, {
      ...set,
      size: small,
      track: 0,
      alpha: 0.7,
    })
  }
  return shown
}

/**
 * Rows on rules, in the middle of the sheet; the song's line stands above the lyric, its number in the last
 * row.
 */
const writeRows = (
  env: DrawEnv<Stationery>,
  brush: Brush,
  { area, ruled, line, extras }: Sheet,
): BBox | null => {
  const { cut, sc } = env
  const { font, sign } = cut.params
  const { fill: plate, text: color } = paperOf(sc)
  const small = smallSize(env)
  const [x, y, w, h] = area
  const [left, right, top, bottom] = [x + 0.1 * w, x + 0.9 * w, y + 0.1 * h, y + 0.92 * h]

  const set = { font, color, plate, align: 'left' } as const
  const lyric = fittedLines(
    { ...set, text: cut.text, lead: 1.7, track: 0.04 },
    right - left,
    0.46 * (bottom - top),
    isPort(env) ? 3 : 2,
    0.15 * shortSide(env),
  )
  const { size } = lyric
  const lines = lyric.text.split('\n').length
  const pitch = Math.min(1.7 * size, (bottom - top) / 3) // three rows at the least
  const rows = Math.max(3, Math.floor((bottom - top) / pitch))
  const first = Math.max(0, Math.floor((rows - lines) / 2))
  const margin = 0.03 * w
  const rules = Array.from({ length: rows + 1 }, (_, i): Segment => {
    return [left - margin, top + i * pitch, right + margin, top + i * pitch]
  })
  brush.segs(rules, ruled, line, 0.75)
  brush.segs([[left - margin, top - 5 * line, right + margin, top - 5 * line]], ruled, 2.5 * line)
  const middle = top + (first + lines / 2) * pitch - 0.12 * size
  const shown = mainDraw(env, { ...lyric, lead: pitch / size, x: left, y: middle, noHold: plateHold(env) })

  const copy = deckCopy(cut)
  if (copy && first) {
    const print = { ...set, size: 0.6 * size, track: 0, alpha: 0.45 }
    extras.label(copy, left, top + (first - 0.5) * pitch - 0.1 * size, print)
  }
  if (sign) {
    const print = { font, color, size: small, track: 0, align: 'right', alpha: 0.7 } as const
    extras.label(`— No.${lineNo(cut)}`, right, top + (rows - 0.5) * pitch - 0.2 * small, print)
  }
  return shown
}

/** A letter folded in three opens; the lyric is written on its lines. */
export const letterPaper = layout<Stationery>({
  name: '便箋',
  tags: ['emotional', 'calm'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 22,
  portrait: 1.1,
  treat: 'safe',
  enterBias: { type: 1.8, wipe: 1.5, blur: 1.3, slice: 0.4, stretch: 0.4 },

  plan: (rng, { text }, style) => ({
    font: rng.chance(0.5) ? 'klee' : rng.pick(fontsOf(style, ['serif'])),
    variant: hasLatin(text) ? 'yoko' : rng.pick(['tate', 'tate', 'yoko']), // in columns, or in rows
    rule: rng.pick(['accent', 'accent', 'accent', 'sub']),
    sign: rng.chance(0.7),
  }),

  buildUp(env) {
    const { inDur, params } = env.cut
    if (isPort(env)) return Math.max(inDur, SLIDES)
    // Columns stand in the third that is there first.
    return Math.max(inDur, params.variant === 'tate' ? FADES_IN : uncoveredAt(OPENS_AT, OPENS))
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { variant, rule } = cut.params
    const { fill, text } = paperOf(sc)
    const port = isPort(env)
    const short = shortSide(env)
    const there = E.outCubic(ramp(lt, 0, FADES_IN)) * (1 - ramp(pOut, 0.55, 0.45))
    if (there <= 0.01) return null

    const [w, h] = sheetSize(env)
    const x = (W - w) / 2
    // In a tall frame it arrives open, from below.
    const y =
      (H - h) / 2 + (port ? 0.25 * H * (1 - E.outCubic(ramp(lt, 0, SLIDES))) + 0.05 * H * E.inCubic(pOut) : 0)
    const open = port ? 1 : openness(env, OPENS_AT, OPENS, [0, 0.7])
    const upright = variant === 'tate' && !port // the folds
    const third = (upright ? w : h) / 3
    const folded = third * (1 - open)
    /** What lies between two places along the way it opens. */
    const stretch = (from: number, to: number): [number, number, number, number] =>
      upright ? [x + from, y, to - from, h] : [x, y + from, w, to - from]

    const brush = furniture(env).fainter(there)
    const seen = stretch(folded, 3 * third - folded)
    layPaper(env, brush, seen, 0.014 * short)
    const line = Math.max(1.5, 0.002 * short)
    const ruled = rule === 'accent' ? plateCol([sc.accent, sc.accent2], sc, fill) : mix(fill, text, 0.4)
    const extras = furniture(env).fainter(ramp(open, 0.6, 0.4) * remaining(env))
    const write = variant === 'tate' ? writeColumns : writeRows
    const shown = clipped(ctx, ...seen, () => write(env, brush, { area: [x, y, w, h], ruled, line, extras }))

    brush.rects(
      [stretch(folded, third), stretch(2 * third, 3 * third - folded)],
      darkestOf(sc),
      0.35 * (1 - open),
    )
    for (const at of [third, 2 * third]) {
      const creased = upright && at === third ? 1 : open
      brush.rects([stretch(at - line / 2, at + line / 2)], mix(fill, text, 0.12), 0.8 * creased)
    }
    return shown
  },
})
