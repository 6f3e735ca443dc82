/** The lyric taken down glyph by glyph: in a table, or along a ruler. */
import type { BBox, Point } from '../../contract'
import { clamp, E, fmtTime, isHira, isKata, lerp, padNumber, romaji } from '../../core'
import {
  accentOn,
  arrivalOf,
  fitted,
  glyphPts,
  presence,
  ramp,
  type Segment,
  shortSide,
  slotsOf,
  strip,
  tipPts,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { hair, noteBrush } from './kit'

/** How a kana is read, in capitals; none for any other character. */
const romajiCapitals = (ch: string): string | undefined =>
  isHira(ch) || isKata(ch) ? romaji(ch)?.toUpperCase() : undefined

/**
 * Takes the code point and not the UTF-16 unit, so a character outside the basic plane gets its
 * full number. Short ones are padded to four digits: 'A' gives U+0041, 'あ' U+3042. `ch` must not
 * be empty.
 */
const codeOf = (ch: string): string => `U+${ch.codePointAt(0)!.toString(16).toUpperCase().padStart(4, '0')}`

/** The glyphs in the rows of a table, numbered, each with its reading or its code. */
export const tyIndexTable = layout({
  name: '一覧表',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 9,
  portrait: 1.3,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    info: rng.pick(['roma', 'roma', 'code']),
    head: rng.chance(0.8),
  }),

  // Asks for the last glyph by its index from zero, 4 for five glyphs; `render` hands the same
  // index to `mainDraw` as `mi`, one call a row.
  buildUp: (env) => arrivalOf(env, glyphCount(env.cut.text) - 1),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, info, head } = cut.params
    const entries = [...strip(cut.text)]
    const n = entries.length
    // Nothing to list means no box, and the division by `n` below is never reached with zero.
    if (!n) return null
    // Rows share 78% of the height, up to a cap that keeps short lyrics from growing huge. At H
    // 1080 with a short side of 1080, nine rows get 93.6 each, while two would get 421 and are
    // held to 216.
    const pitch = Math.min((0.78 * H) / n, 0.2 * shortSide(env))
    const width = W < H ? 0.84 * W : Math.min(0.56 * W, H)
    const [left, right] = [(W - width) / 2, (W + width) / 2]
    const [top, foot] = [(H - n * pitch) / 2, (H + n * pitch) / 2]
    const column = left + 0.24 * width
    const note = clamp(0.3 * pitch, 11, 34)

    const brush = noteBrush(env)
    const thin = hair(env)
    const drawn = presence(env, E.outExpo, 0.6)
    const across = lerp(left, right, drawn)
    const frame = [top, foot].map((y): Segment => [left, y, across, y])
    if (drawn > 0) brush.segs(frame, sc.fg, 2 * thin, 0.9)
    if (head) {
      const print = { size: 0.8 * note, alpha: drawn }
      const title = info === 'code' ? 'CODE' : 'READING'
      brush.label('No.', left, top - 0.9 * note, print)
      brush.label(title, right, top - 0.9 * note, { ...print, align: 'right' })
    }

    const size = 0.86 * pitch
    let union: BBox | null = null
    for (const [i, text] of entries.entries()) {
      const y = top + (i + 0.5) * pitch
      // Each glyph is drawn as a lyric of its own, so the boxes are joined into the one that is
      // returned. It covers the glyphs only, not the numbers, readings or rules.
      union = unionBB(union, mainDraw(env, { text, font, size, x: column, y, color: sc.fg, mi: i }))

      const row = brush.fainter(presence(env, E.outCubic, 0.3, 0.12 + 0.06 * i))
      const print = { size: note }
      row.label(padNumber(i + 1), left, y, { ...print, color: i ? sc.sub : accentOn(sc) })
      // In reading mode a character that is no kana, such as a kanji, falls back to its code, so
      // the column has no holes.
      const entry = (info !== 'code' && romajiCapitals(text)) || codeOf(text)
      row.label(entry, right, y, { ...print, align: 'right' })
      const [from, to] = [column + 0.72 * size, right - row.widthOf(entry, print) - 0.8 * note]
      const dots = Math.max(2, 2 * thin)
      // The row's alpha doubles as the leader's progress: the dots reach out towards the entry as
      // the row fades in. A wide entry can leave no room, and then the leader is left out.
      const leader: Segment = [from, y + 0.2 * note, lerp(from, to, row.a), y + 0.2 * note]
      if (from < to) row.segs([leader], sc.sub, dots, 1, { dash: [dots, Math.max(5, 0.5 * note)] })
      // The last row gets no divider, since its lower edge is `foot`, where the frame already has
      // a line.
      if (i < n - 1) row.segs([[left, y + pitch / 2, right, y + pitch / 2]], sc.sub, thin, 0.22)
    }
    return union
  },
})

/** The lyric runs down beside a ruler with a tick for every glyph, along which a pointer keeps the time. */
export const tyVRuler = layout({
  name: '縦目盛り',
  tags: ['editorial', 'calm', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 12,
  portrait: 1.3,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    side: rng.pick([1, -1]), // where the ruler is: right or left
    lab: rng.pick(['time', 'time', 'roma']), // what it reads
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, side, lab } = cut.params
    // An ordinary space becomes an ideographic one, which takes a full place in the column.
    const set = {
      text: slotsOf(cut.text).join('').replaceAll(' ', '\u3000'),
      font,
      track: 0.14,
      vertical: true,
    }
    const sized = fitted(set, 0.3 * W, 0.78 * H, Math.min(0.2 * W, 0.2 * H))
    const { size } = sized
    // Lyric and ruler straddle the middle of the frame. With W 1000, size 100 and `side` 1, the
    // lyric stands at 410, the ruler at 495 and the labels begin at 540; `side` -1 mirrors this.
    const lyric = { ...sized, x: W / 2 - 0.9 * side * size, y: H / 2, color: sc.fg }
    const glyphs = glyphPts(lyric)
    const box = mainDraw(env, lyric)
    const n = glyphs.length
    // The lyric is drawn in whatever pass is running, the ruler in the main one alone. An empty
    // list has to leave here too, because the first and last glyphs are read next.
    if (env.pass !== 'main' || !n) return box

    const rule = lyric.x + 0.85 * side * size
    const [first, last] = [glyphs[0].y, glyphs[n - 1].y]
    const [top, foot] = [first - 0.7 * size, last + 0.7 * size]
    const note = clamp(0.2 * size, 10, 24)
    const brush = noteBrush(env)
    const drawn = presence(env, E.outExpo, 0.7)
    brush.segs([[rule, top, rule, lerp(top, foot, drawn)]], sc.sub, hair(env), 0.8)
    const tick = (y: number, length: number): Segment => [rule, y, rule + side * length * size, y]
    for (const [i, { ch, y }] of glyphs.entries()) {
      const mark = brush.fainter(presence(env, E.outCubic, 0.25, 0.1 + 0.05 * i))
      mark.segs([tick(y, 0.3)], sc.sub, hair(env), 0.9)
      if (i < n - 1) mark.segs([tick((y + glyphs[i + 1].y) / 2, 0.14)], sc.sub, hair(env), 0.5)
      // The cut's length is split evenly among the glyphs: from 10 s, lasting 4 s, four glyphs
      // read 10, 11, 12 and 13. It also stands in for the reading where a character is no kana.
      const time = fmtTime(cut.start + (cut.dur * i) / n)
      const label = (lab === 'roma' && romajiCapitals(ch)) || time
      mark.label(label, rule + 0.45 * side * size, y, { size: note, align: side > 0 ? 'left' : 'right' })
    }

    // The pointer reaches the last glyph at 92% of the cut and rests there. The floor of 0.3 s
    // keeps the ramp from having no length in a very short cut; with a single glyph it stays put.
    const at = lerp(first, last, ramp(lt, 0, Math.max(0.3, 0.92 * cut.dur)))
    // The tip stops two pixels short of the ruler on the lyric's side, so the pointer is turned
    // round when the ruler is on the left.
    const tip: Point = [rule - 2 * side, at]
    const half = 0.7 * note // of the pointer's base
    brush.polys([tipPts(...tip, side > 0 ? 0 : 180, 1.4 * half - 2, 2 * half)], accentOn(sc), drawn)
    return box
  },
})
