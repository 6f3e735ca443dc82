/** What a printed page says about itself: a colophon, a running head and a folio, a rule out of tiny type. */
import { clamp, E, fmtTime, padNumber } from '../../core'
import {
  clipped,
  cornerSpot,
  fastRow,
  hitBB,
  kanaReading,
  lineNo,
  presence,
  rowPeriod,
  type Segment,
  styleFont,
  wrap,
} from '../../kit'
import { glyphCount } from '../../text'
import { accent, lineOf } from './kit'

/**
 * Counts list entries, and the ellipsis takes one of the places: with a limit of 18, a line of 18
 * characters stays whole, while one of 19 becomes its first 17 and '…'.
 */
const abridged = (characters: readonly string[], most: number): string =>
  (characters.length > most ? [...characters.slice(0, most - 1), '…'] : characters).join('')

/**
 * A colophon is typed into a free corner beside a rule: the line, its number and time, its length and how it
 * reads.
 */
export const tyColophon = accent({
  name: '奥付',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { sc, st, cut, lt, u, small } = env
    const size = 1.1 * small
    const pitch = 1.7 * size
    const reading = kanaReading(cut.text)
    const length = `${glyphCount(cut.text)} CHARS`
    const lines = [
      abridged(lineOf(cut), 18),
      `No.${lineNo(cut)}  ${fmtTime(cut.start)} – ${fmtTime(cut.end)}`,
      reading ? `${length}  /  ${abridged([...reading], 16)}` : length,
    ].map((text, i) => {
      return { text, print: i ? { size, alpha: 0.85 } : { size, font: styleFont(st, 'body'), color: sc.fg } }
    })
    // Measured on the finished text, not on what has been typed so far, so the block keeps its
    // place while the letters come in. The extra 1.4 × size is the indent of the labels from the
    // rule.
    const width = Math.max(...lines.map(({ text, print }) => brush.widthOf(text, print))) + 1.4 * size
    const { x, y, ok } = cornerSpot(env, width, 3 * pitch, P, 1, 14 * u)
    if (!ok) return
    const drawn = 3 * pitch * presence(env, E.outExpo, 0.6)
    brush.segs([[x, y, x, y + drawn]], sc.accent, Math.max(1.5, 2 * u))
    for (const [i, { text, print }] of lines.entries()) {
      const characters = [...text]
      // Line `i` starts at 0.1 + 0.14 × i seconds and needs 0.45, so the third runs from 0.38 to
      // 0.83. The clamp matters before the start: a negative end would make `slice` count from the
      // tail and show nearly the whole line.
      const typed = Math.floor(characters.length * clamp((lt - 0.1 - 0.14 * i) / 0.45))
      brush.label(characters.slice(0, typed).join(''), x + 1.4 * size, y + pitch * (i + 0.5), print)
    }
  },
})

/**
 * The line runs along the head of the frame with a rule after it; the cut's number stands at the foot, on the
 * other side.
 */
export const tyRunningHead = accent({
  name: '柱とノンブル',
  tags: ['editorial', 'calm'],
  w: 1,
  layer: 'front',
  draw(env, brush, { right }) {
    const { W, H, sc, st, cut, u, hair, box, margin, small } = env
    const size = 0.9 * small
    const drawn = presence(env, E.outExpo, 0.7)
    const head = margin + 0.6 * size
    // Head and folio are tested apart, so either can give way to the lyric while the other stays.
    // This test spans the full width because the rule runs on to the far margin.
    if (!hitBB(0, head - size, W, head + size, box, 8 * u)) {
      const print = { font: styleFont(st, 'body'), size, track: 0.2 }
      const text = `${lineNo(cut)}\u3000${lineOf(cut).slice(0, 30).join('')}`
      const width = brush.widthOf(text, print)
      brush.label(text, right ? W - margin - width : margin, head, {
        ...print,
        alpha: E.outExpo(env.lt / 0.7),
      })
      // The rule begins one size past the text and ends at the opposite margin. With W 1920,
      // margin 100, width 400 and size 20 on the left, it starts at 520, is 1300 long and ends at
      // 1820.
      const [from, way] = right ? [W - margin - width - size, -1] : [margin + width + size, 1]
      const length = W - 2 * margin - width - size
      if (length > 20) brush.segs([[from, head, from + way * length * drawn, head]], sc.sub, hair(), 0.6)
    }

    const figures = { size: 1.3 * size, track: 0.2 }
    const folio = padNumber(cut.index + 1, 3)
    const width = brush.widthOf(folio, figures)
    const x = right ? margin + width / 2 : W - margin - width / 2
    const y = H - margin - 0.2 * size
    // The tested area is two folio widths across, enough for the accent rule that reaches 0.9 of a
    // width to either side. The return ends the whole draw, so anything independent of the folio
    // belongs above it.
    if (hitBB(x - width, y - 1.2 * size, x + width, y + size, box, 8 * u)) return
    const later = brush.fainter(E.outCubic((env.lt - 0.2) / 0.4))
    later.label(folio, x, y, { ...figures, align: 'center', color: sc.fg })
    const rule: Segment = [x - 0.9 * width, y - 1.1 * size, x + 0.9 * width, y - 1.1 * size]
    later.segs([rule], sc.accent, Math.max(1.5, 2 * u))
  },
})

/** A rule out of the line in tiny type, again and again, runs along the upper edge, the lower one or both. */
export const tyTextRule = accent({
  name: '文字罫',
  tags: ['editorial', 'graphic', 'calm'],
  w: 1,
  layer: 'front',
  subtle: true,
  draw(env, brush, { n, v, low }) {
    const { ctx, W, H, sc, st, cut, lt, ltb, u, hair, box, margin, small } = env
    const size = 0.72 * small
    const print = { font: styleFont(st, v % 2 ? 'mono' : 'body'), size, track: 0.18 }
    const unit = `${lineOf(cut).join('')}\u3000／\u3000`
    const period = rowPeriod(unit, print.font, size, print.track)
    // The number of copies below is divided by the period; one near zero would ask `repeat` for a
    // huge or infinite count.
    if (period < 4) return
    // `k` is the place in this list, not the edge: the second rule starts 0.1 s later and runs the
    // opposite way, whereas a single one has `k` 0 at either edge.
    for (const [k, atFoot] of (n > 1 ? [false, true] : [low]).entries()) {
      const y = atFoot ? H - 0.75 * margin : 0.75 * margin
      if (hitBB(0, y - size, W, y + size, box, 6 * u)) continue
      const length = (W - 1.2 * margin) * E.outExpo((lt - 0.1 * k) / 0.8)
      const left = (W - length) / 2
      // The start lies up to one period left of the clip, so no gap opens there as the row moves.
      // With W 1000, period 300 and start -100, four copies reach 1100, past the clip's right end.
      const start = wrap(26 * u * ltb * (k ? 1 : -1), period) - period
      const text = unit.repeat(Math.ceil((W - start) / period))
      // `fastRow` draws through `env` and not through the brush, so the brush's own alpha has to
      // be multiplied in here.
      clipped(ctx, left, y - size, length, 2 * size, () =>
        fastRow(env, { ...print, text, x: left + start, y, color: sc.sub, alpha: 0.8 * brush.a }),
      )
      const rule = y + (atFoot || low ? -1.05 : 1.05) * size
      brush.segs([[left, rule, left + length, rule]], sc.sub, hair(0.8), 0.5)
    }
  },
})
