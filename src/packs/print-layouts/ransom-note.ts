import type { BBox, Point, Scheme, TextItem } from '../../contract'
import { clamp, E, lerp, r, rs, wordSpaced } from '../../core'
import { hasFont, metrics } from '../../fonts'
import {
  type Brush,
  boxAbout,
  furniture,
  isBlank,
  isPort,
  miAt,
  placed,
  placedPts,
  plateCol,
  plateHold,
  ramp,
  rectPts,
  shortSide,
  slotsOf,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { darkestOf, faintEdge, paperOf } from './kit'

/** A scrap of paper about the origin, torn by hand. `size` is its glyph's. */
const scrapPts = (w: number, h: number, size: number, seed: number): Point[] =>
  rectPts(-w / 2, -h / 2, w, h).flatMap(([x, y], side, corners) => {
    const [nextX, nextY] = corners[(side + 1) % 4]
    return [0, 1, 2, 3].map((i): Point => {
      const torn = 0.045 * size * rs(seed, side, i)
      const [dx, dy] = side % 2 ? [torn, 0] : [0, torn]
      return [lerp(x, nextX, i / 4) + dx, lerp(y, nextY, i / 4) + dy]
    })
  })

/**
 * The slots in rows of about `per`, by their numbers. English breaks between words; a space leaves a place
 * free.
 */
const scrapRows = (slots: string[], per: number): number[][] => {
  const all = slots.map((_, i) => i)
  if (!wordSpaced(slots.join(''))) {
    return Array.from({ length: Math.ceil(slots.length / per) }, (_, row) =>
      all.slice(row * per, (row + 1) * per),
    )
  }
  const words: number[][] = [[]]
  for (const i of all) {
    if (isBlank(slots[i])) words.push([])
    else words[words.length - 1].push(i)
  }
  const most = Math.max(per, ...words.map(({ length }) => length))
  const rows: number[][] = []
  for (const word of words) {
    const row = rows.at(-1)
    if (row && row.length + 1 + word.length <= most) row.push(word[0] - 1, ...word)
    else rows.push([...word])
  }
  return rows
}

/** When the scrap of slot i of n begins to drop, and how long it takes: seconds. */
const dropsAt = (i: number, n: number): number => 0.03 + i * clamp(0.4 / n, 0.025, 0.07)
const DROP = 0.16

const MORE_FACES = ['mincho_black', 'gothic_black', 'pop', 'dot', 'brush']

/** The six papers that scraps are torn from. */
const papersOf = (sc: Scheme): string[] => [
  plateCol([sc.ink, sc.fg], sc),
  paperOf(sc).fill,
  plateCol([sc.accent, sc.ink], sc),
  plateCol([sc.accent2, sc.sub, sc.accent], sc),
  darkestOf(sc),
  sc.bg,
]

/** The last of them is only a line in the lyric's colour. */
const LINED = 5

interface Scrap {
  outline: Point[]
  colour: string
  lined: boolean
  /** Its glyph's. */
  size: number
}

/** A scrap about the origin, maybe over its shadow, with an edge where it would be lost on the ground. */
const drawScrap = (sc: Scheme, brush: Brush, { outline, colour, lined, size }: Scrap, shadow: boolean) => {
  const edge = lined ? sc.fg : faintEdge(colour, sc, 1.25)
  const edgeWidth = lined ? Math.max(1.5, 0.02 * size) : Math.max(1, 0.012 * size)
  if (shadow) brush.polys([placedPts(outline, 0.05 * size, 0.07 * size)], darkestOf(sc), 0.45)
  brush.polys([outline], colour)
  if (edge) brush.stroke(outline, edge, edgeWidth, 1, { close: true })
}

/** A ransom note: every glyph on a torn scrap of its own colour and face, dropped in one after another. */
export const ransom = layout({
  name: '切り抜き文字',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: false,
  enterBias: { cut: 2, pop: 1.5, drop: 1.3, blur: 0.4, wipe: 0.4, slice: 0.5 },

  plan(rng, { text }, style) {
    const own = [...fontsOf(style, ['display', 'serif', 'body']), ...fontsOf(style, ['mono'])]
    const fonts = [...new Set([...own, ...MORE_FACES.filter((key) => hasFont(key) && rng.chance(0.35))])]
    return {
      fonts,
      // For each slot: face, paper, tilt, size, height, × the usual size, and a seed.
      look: slotsOf(text).map(() => [
        rng.int(0, fonts.length - 1),
        rng.int(0, 5),
        rng.range(-9, 9),
        rng.range(0.84, 1.16),
        rng.range(-0.1, 0.1),
        rng.int(0, 999),
      ]),
      tilt: rng.range(-3, 3), // of the whole note
      shadow: rng.chance(0.7),
    }
  },

  buildUp({ cut }) {
    const n = slotsOf(cut.text).length
    return dropsAt(n - 1, n) + Math.max(cut.inDur, DROP)
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { fonts, look, tilt, shadow } = cut.params
    const slots = slotsOf(cut.text)
    const n = slots.length
    if (!cut.text.trim()) return null
    const port = isPort(env)
    const rowCount = port ? Math.ceil(n / 4) : n > 8 ? 2 : 1
    const rows = scrapRows(slots, Math.ceil(n / rowCount))
    const usual = Math.min(
      (0.84 * W) / (1.18 * Math.max(...rows.map(({ length }) => length))),
      (0.64 * H) / (1.35 * rows.length),
      0.26 * shortSide(env),
    )
    const papers = papersOf(sc)

    const boxes = rows.flatMap((row, k) =>
      row.map((i, j): BBox | null => {
        const ch = slots[i]
        const landed = ramp(lt, dropsAt(i, n), DROP)
        if (isBlank(ch) || !landed) return null
        const [face = 0, paper = 0, turn = 0, scale = 1, up = 0, seed = i] = look[i] ?? []
        const font = fonts[face % fonts.length] ?? 'gothic_black'
        const size = usual * scale
        const x = W / 2 + (1.18 * (j - (row.length - 1) / 2) + 0.05 * rs(seed, 1)) * usual
        const y = H / 2 + (1.35 * (k - (rows.length - 1) / 2) + up) * usual
        const w = size * (Math.max(0.55, metrics.adv(font, ch)) + 0.26 + 0.14 * r(seed, 11))
        const h = size * (1.2 + 0.18 * r(seed, 12))
        const outline = scrapPts(w, h, size, seed)
        const plate = papers[paper % 6]
        const lined = paper % 6 === LINED
        const drop = lerp(1.5, 1, E.outCubic(landed)) * (1 - 0.25 * E.inCubic(pOut))
        const brush = furniture(env).fainter(clamp(2.5 * landed) * (1 - E.outCubic(1.1 * pOut)))
        const shown = placed(ctx, x, y, turn + tilt, drop, () => {
          drawScrap(sc, brush, { outline, colour: plate, lined, size }, shadow)
          const textColour = lined ? sc.fg : textOnPlate(plate, sc)
          const glyph: TextItem = {
            text: ch,
            font,
            size,
            x: 0,
            y: 0.02 * size,
            color: textColour,
            plain: true,
          }
          return mainDraw(env, { ...glyph, noHold: plateHold(env), mi: miAt(env, dropsAt(i, n)) })
        })
        return shown && boxAbout(x, y, w, h)
      }),
    )
    return boxes.reduce(unionBB, null)
  },
})
