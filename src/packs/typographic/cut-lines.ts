/** The lines of the lyric cut: through their middle, or short. */
import type { BBox, TextItem } from '../../contract'
import { clamp, E, lerp, padNumber, saved } from '../../core'
import {
  accentOn,
  arrivalOf,
  fitted,
  kanaReading,
  mainLines,
  presence,
  ramp,
  remaining,
  type Segment,
  slotsOf,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { hair, noteBrush, noteSize } from './kit'

/** Each line is cut through, and its halves slide apart along the cut. */
export const tySplitType = layout({
  name: '断ち割り',
  tags: ['graphic', 'glitch', 'pop'],
  w: 1,
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    off: rng.range(0.08, 0.15) * rng.pick([1, -1]), // how far each half moves, × size
    cutY: rng.pick([0.02, -0.06, 0.08]), // the cut below the line's middle, × size
    cap: rng.chance(0.75),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { font, off, cutY, cap } = cut.params
    const lead = 1.16
    const set = { text: mainLines(env, cut.text, 11, 5), font, lead, track: 0.03 }
    const lyric = { ...fitted(set, 0.76 * W, 0.56 * H, 0.3 * H), color: sc.fg }
    const { size } = lyric
    const count = lyric.text.split('\n').length
    const cuts = Array.from({ length: count }, (_, li) => {
      return H / 2 + ((li - (count - 1) / 2) * lead + cutY) * size
    })

    const apart = E.outExpo(ramp(lt, 0.12, 0.7)) * size
    /**
     * The upper halves of the lines, or the lower ones: whatever stands out of the block goes with its edge.
     */
    const halves = (side: number) =>
      saved(ctx, () => {
        ctx.beginPath()
        for (const [li, y] of cuts.entries()) {
          const outermost = li === (side < 0 ? 0 : count - 1)
          const high = outermost ? 2 * H : (lead / 2) * size
          ctx.rect(-W, side < 0 ? y - high : y, 3 * W, high)
        }
        ctx.clip()
        return mainDraw(env, { ...lyric, x: W / 2 - side * off * apart, y: H / 2 + side * 0.05 * apart })
      })
    const union = unionBB(halves(-1), halves(1))

    const brush = noteBrush(env)
    const [left, right] = [0.04 * W, 0.96 * W]
    const lines = cuts.map((y, li): Segment => {
      return [left, y, lerp(left, right, presence(env, E.outExpo, 0.6, 0.2 + 0.08 * li)), y]
    })
    brush.segs(lines, accentOn(sc), Math.max(1.2, 1.2 * hair(env)), 0.9)
    if (cap) {
      const note = 0.85 * noteSize(env)
      const caption = [...(kanaReading(cut.text) ?? (cut.lineText || cut.text))].slice(0, 48).join('')
      const alpha = presence(env, E.outCubic, 0.3, 0.4)
      const print = { size: note, track: 0.2, align: 'right', alpha } as const
      // Where there is no room beside the last cut, the caption would be printed over the lyric.
      const room = (W - widthOf(lyric)) / 2 - Math.abs(off) * size - left
      const beside = brush.widthOf(caption, print) + note < room
      const y = beside ? cuts[count - 1] + 0.9 * note : H / 2 + (count * lead * size) / 2 + 2 * note
      brush.label(caption, right, y, print)
    }
    return union
  },
})

/** Two to five beginnings of a text, from top to bottom: which of them is the whole, and its turn. */
const beginningsOf = (text: string, mode: string) => {
  const slots = slotsOf(text)
  const most = clamp(glyphCount(text), 2, 5)
  const lengths = Array.from({ length: most }, (_, r) =>
    Math.max(1, Math.round((slots.length * (r + 1)) / most)),
  )
  const growing = [...new Set(lengths)]
    .map((length) => slots.slice(0, length).join('').trim())
    .filter(Boolean)
  const whole = mode === 'erode' ? 0 : growing.length - 1
  return { rows: mode === 'erode' ? growing.toReversed() : growing, whole, mi: Math.floor(2.5 * whole) }
}

/**
 * The line stands in rows of which each holds more of it than the last, or less. Only the whole one is solid.
 */
export const tyErode = layout({
  name: '削り反復',
  tags: ['emotional', 'editorial', 'calm'],
  w: 0.9,
  fits: (n) => n >= 3 && n <= 12,
  portrait: 0.6,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    mode: rng.pick(['grow', 'grow', 'erode']),
    idx: rng.chance(0.7), // each row's number of glyphs
  }),

  buildUp: (env) => arrivalOf(env, beginningsOf(env.cut.text, env.cut.params.mode).mi),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, mode, idx } = cut.params
    const { rows, whole, mi } = beginningsOf(cut.text, mode)
    if (!rows.length) return null

    const lead = 1.34
    const set = { text: rows[whole], font, track: 0.04, align: 'left' } as const
    const high = (0.8 * H) / lead / rows.length
    const line = fitted(set, 0.74 * W, Number.POSITIVE_INFINITY, Math.min(high, 0.16 * H))
    const { size } = line
    const width = widthOf(line)
    const x = (W - width) / 2
    const note = Math.min(noteSize(env), 0.4 * size)

    const brush = noteBrush(env)
    let box: BBox | null = null
    for (const [r, text] of rows.entries()) {
      const row: TextItem = { ...line, text, x, y: H / 2 + (r - (rows.length - 1) / 2) * lead * size }
      const shown = ramp(lt, 0.11 * r, 0.12) * remaining(env)
      if (r === whole) box = mainDraw(env, { ...row, color: sc.fg, mi })
      else {
        const alpha = shown * (0.75 - (0.45 * Math.abs(r - whole)) / (rows.length - 1))
        env.draw({ ...row, color: sc.sub, alpha, ghost: false })
      }
      const color = r === whole ? accentOn(sc) : sc.sub
      const count = padNumber(glyphCount(text))
      if (idx) brush.label(count, x + width + 0.5 * size, row.y, { size: note, alpha: 0.85 * shown, color })
    }
    return box
  },
})
