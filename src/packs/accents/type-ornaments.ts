/** Ornaments out of type: the lyric's characters, once more. */
import type { DecorParams, Point } from '../../contract'
import { clamp, E, h, lerp, r, romaji, rs } from '../../core'
import {
  type AccentEnv,
  type Disc,
  isVert,
  lineNo,
  lyricChar,
  nearBB,
  placed,
  pointAt,
  type Segment,
  strongSerif,
  styleFont,
  wornSquare,
} from '../../kit'
import { accent, lineBeside } from './kit'

/** One character of the lyric stands behind it, as high as the frame and faint, and runs over its edge. */
export const watermarkKanji = accent({
  name: '透かし大漢字',
  tags: ['editorial', 'emotional', 'calm'],
  w: 1,
  layer: 'back',
  draw({ W, H, sc, st, cut, lt, ltb, u }, brush, { v, right, low }) {
    const e = E.outCubic(lt / 0.6)
    const size = Math.min(0.86 * H, 0.92 * W) * (1.06 - 0.06 * e)
    const outline = { fill: false, stroke: 1.6 * u, strokeColor: sc.sub, alpha: 0.32 * e }
    brush.label(
      lyricChar(cut, v),
      right ? W - 0.3 * size : 0.3 * size,
      H * (low ? 0.56 : 0.44) - 5 * u * ltb,
      {
        font: styleFont(st, v % 3 ? 'serif' : 'display'),
        size,
        align: 'center',
        ...(v % 2 ? outline : { color: sc.dim, alpha: e }),
      },
    )
  },
})

/**
 * Where a column of n characters stands clear of the lyric, and how many of them fit there: at the wanted
 * side and end of the frame, unless another one has room for two characters more.
 */
const columnPlace = (
  { W, H, u, box, margin }: AccentEnv,
  P: DecorParams,
  n: number,
  size: number,
  track: number,
) => {
  const pitch = size * (1 + track)
  const [top, bottom] = [1.6 * margin + size, H - 1.3 * margin]
  const gap = 44 * u
  let place = { x: 0, y: 0, count: 2, side: 1 }
  for (const right of [P.right, !P.right]) {
    const x = right ? W - 0.95 * margin : 0.95 * margin
    const beside = x + 1.8 * size < box.x0 - gap || x - 1.8 * size > box.x1 + gap
    for (const low of [P.low, !P.low]) {
      const from = low && !beside ? box.y1 + gap : top
      const to = low || beside ? bottom : box.y0 - gap
      const count = Math.min(n, Math.floor((to - from) / pitch))
      const y = low ? bottom - count * pitch + track * size : top
      if (count >= place.count + 2) place = { x, y, count, side: right ? -1 : 1 }
    }
  }
  return { ...place, pitch }
}

/** The whole line is typed in a small column along one side of the frame, beside a rule, under its number. */
export const verticalStrip = accent({
  name: '縦書き帯',
  tags: ['editorial', 'calm', 'emotional'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { sc, st, cut, lt, short, u, hair, small } = env
    const text = [...(cut.lineText || cut.text).trim().replace(/\s+/g, '\u3000')].slice(0, 26)
    const size = 0.022 * short
    const track = 0.28
    const { x, y, count, pitch, side } = columnPlace(env, P, text.length, size, track)
    if (count < 4) return

    const typed = text.slice(0, Math.ceil(count * clamp((lt - 0.08) / 0.55)))
    const font = styleFont(st, P.v % 2 ? 'serif' : 'body')
    brush.label(typed.join(''), x, y, { font, size, track, vertical: true, color: sc.fg, alpha: 0.9 })

    const grown = E.outExpo(lt / 0.6)
    const rule = x + 1.1 * size * side
    const start = y - 0.2 * size
    const length = count * pitch + 0.12 * size
    brush.segs([[rule, start, rule, start + length * grown]], sc.sub, hair(), 0.7)
    brush.rects([[rule - 2 * u, start - 12 * u, 4 * u, 8 * u]], sc.accent, grown)
    const print = { size: 0.75 * small, align: 'center', alpha: grown } as const
    brush.label(lineNo(cut), x, y - 1.6 * size, print)
  },
})

/** How the lyric reads in Latin letters; one that holds kanji is given by its code points. */
const latinOf = (text: string): string => {
  const reading = romaji(text.replace(/[、。！？!?,.・「」]/g, ' '))
  const letters = reading?.toUpperCase().replace(/\s+/g, ' ').trim()
  if (letters) return letters
  const characters = [...text].filter((ch) => ch.trim()).slice(0, 6)
  return characters.map((ch) => `U+${ch.codePointAt(0)?.toString(16).toUpperCase()}`).join(' ')
}

/** A widely spaced line of Latin letters above or below the lyric, each of them found in its turn. */
export const romajiLine = accent({
  name: 'ローマ字',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1,
  layer: 'front',
  draw(env, brush, P) {
    const { W, H, sc, st, cut, lt, step, short, u, hair, box, margin } = env
    const source = cut.text.replace(/\s+/g, ' ').trim()
    if (!source) return
    const text = [...(cut.note || latinOf(source))]
    const print = { font: styleFont(st, P.v % 2 ? 'body' : 'mono'), size: 0.018 * short, track: 0.34 }
    const room = Math.min(W - 2.4 * margin, Math.max(1.15 * box.w, 0.4 * W))
    const widthNow = () => brush.widthOf(text.join(''), print)
    print.size = clamp((print.size * room) / widthNow(), 10 * u, print.size)
    if (widthNow() > room + 0.5) {
      text.push('...')
      while (text.length > 5 && widthNow() > room) text.splice(-3, 2)
    }

    const gap = 18 * u + 0.1 * box.h + print.size / 2
    const y = lineBeside([box.y0, box.y1], H, P.low, gap, 0.6 * margin).at
    const half = widthNow() / 2
    const cx = clamp(box.mx, margin + half, W - margin - half)

    const letters = text.map((letter, i) => {
      const found = 0.06 + (0.5 * i) / text.length
      if (letter === ' ' || lt >= found) return letter
      return lt < found - 0.22 ? ' ' : String.fromCharCode(65 + (h(P.seed, i, step) % 26))
    })
    brush.label(letters.join(''), cx - half, y, { ...print, alpha: E.outCubic(lt / 0.2) })
    const length = 36 * u * E.outExpo((lt - 0.1) / 0.5)
    const rules = [-1, 1].map((side): Segment => {
      const x = cx + side * (half + 14 * u)
      return [x, y, x + side * length, y]
    })
    brush.segs(rules, P.accent ? sc.accent : sc.sub, hair(), 0.8)
  },
})

/** Bold lenticular brackets 【 】 slide in and clasp the lyric; a column gets them above and below. */
export const bracketsJP = accent({
  name: '隅付き括弧',
  tags: ['pop', 'graphic', 'editorial'],
  w: 1,
  layer: 'front',
  ghosts: true,
  draw(env, brush, P) {
    const { W, H, sc, lt, pOut, short, u, box } = env
    const upright = isVert(box)
    const [across, frame, middle] = upright ? [1.05 * box.w, W, box.mx] : [1.08 * box.h, H, box.my]
    const [first, last, end] = upright ? [box.y0, box.y1, H] : [box.x0, box.x1, W]
    const e = E.outExpo(lt / 0.45)
    const length = clamp(across + 16 * u, 40 * u, 0.6 * frame) * (0.5 + 0.5 * e)
    const depth = Math.min(0.24 * length, 26 * u + 0.028 * short)
    const gap = 12 * u + 0.05 * (upright ? box.w : box.h)
    const away = (1 - e + 0.6 * E.inCubic(pOut)) * 60 * u

    /** Its tips point at the lyric from `tips`; a third of it is left at the waist. */
    const bracket = (tips: number, side: number) => {
      const at = (t: number, out: number): Point => {
        const along = middle + length * (t - 0.5)
        const off = tips + side * out
        return upright ? [along, off] : [off, along]
      }
      const inside = Array.from({ length: 17 }, (_, i) => {
        return at(i / 16, 0.7 * depth * Math.max(0, Math.sin((Math.PI * i) / 16)) ** 0.7)
      })
      return [at(0, depth), ...inside, at(1, depth)]
    }
    const edge = depth + 6 * u
    const brackets = [
      bracket(Math.max(first - gap, edge) - away, -1),
      bracket(Math.min(last + gap, end - edge) + away, 1),
    ]
    brush.polys(brackets, P.accent ? sc.accent : sc.fg, clamp(lt / 0.12), { ghosts: true })
  },
})

/** An artist's seal with a character of the lyric is pressed down beside it, its edge and face worn. */
export const seal = accent({
  name: '落款',
  tags: ['editorial', 'emotional', 'calm'],
  w: 0.9,
  layer: 'front',
  draw(env, given, P) {
    const { ctx, sc, st, cut, lt, short, u } = env
    const { seed } = P
    const character = lyricChar(cut, 3 + P.v)
    if (!character || lt < 0.08) return
    const size = 0.074 * short
    const half = size / 2
    const carved = P.v % 3 === 2
    const wish = { ...P, low: true, right: !carved }
    const { cx, cy, ok } = nearBB(env, 1.3 * size, 1.3 * size, wish, 14 * u)
    const pressed = E.outCubic((lt - 0.08) / 0.3)
    const brush = given.faintUnless(ok, 0.4).fainter(clamp((lt - 0.08) / 0.075))

    const round = Array.from({ length: 28 }, (_, i) => {
      return pointAt(0, 0, (360 * i) / 28, half * (1 + 0.025 * rs(seed, i, 2)))
    })
    const square = wornSquare(size, 4, (k, i) => 1.3 * u * rs(seed, k, i, 3))
    placed(ctx, cx, cy, 5 * rs(seed, 1) - 12 * (1 - pressed), lerp(1.5, 1, pressed), () => {
      const inner = 0.84 * half
      brush.polys([P.v % 2 ? round : square], sc.accent, 0.95)
      if (carved && P.v % 2) brush.rings([[0, 0, inner]], sc.bg, 1.6 * u)
      else if (carved) brush.frames([[-inner, -inner, 2 * inner, 2 * inner]], sc.bg, 1.6 * u)
      const print = { font: strongSerif(st), size: 0.62 * size, align: 'center', color: sc.bg } as const
      brush.label(character, 0, 0.02 * size, print)
      const specks = Array.from({ length: 9 }, (_, i): Disc => {
        return [0.9 * half * rs(seed, i, 5), 0.9 * half * rs(seed, i, 6), (0.6 + 1.6 * r(seed, i, 7)) * u]
      })
      brush.dots(specks, sc.bg, 0.7)
    })
  },
})
