/** The phrase in parts: on either side of a hairline, as call and response, stacked like a poster. */
import type { DrawEnv, FontKey, Point } from '../../src/contract'
import { contrast, E, mix } from '../../src/core'
import {
  arrivalOf,
  firstOK,
  fitted,
  isPort,
  lineNo,
  presence,
  ramp,
  remaining,
  restBox,
  shortSide,
} from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { fontsOf } from '../../src/styles'
import { unionBB } from '../../src/text'
import { chunks3, halves } from './phrase-parts'
import { captionSize, houseBrush, onOneLine } from './song-lines'

/** A single word of English has no second half: it stands by itself in the middle. */
const drawAlone = (env: DrawEnv, text: string, font: FontKey, w: number, h: number, most: number) => {
  const { W, H, sc } = env
  return mainDraw(env, { ...fitted({ text, font }, w, h, most), x: W / 2, y: H / 2, color: sc.fg })
}

/** The halves of the phrase meet at a hairline, one a little higher than the other. */
export const svCenterline = layout({
  name: '中心線',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.85,
  fits: (n) => n >= 4 && n <= 22,
  treat: 'safe',
  portrait: 0.4,

  // Drawn in this order: moving a line changes every song.
  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    drop: rng.range(0.5, 0.9), // from half to half, × size
  }),

  buildUp: (env) => arrivalOf(env, 1),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, drop } = cut.params
    const short = shortSide(env)
    const [first, second] = halves(onOneLine(cut.text))
    if (!second) return drawAlone(env, first, font, 0.8 * W, 0.3 * H, 0.13 * short)

    const gap = 0.035 * short
    const room = W / 2 - 2 * gap - 0.06 * W
    const sizeOf = (text: string) => fitted({ text, font }, room, 0.24 * H, 0.13 * short).size
    const size = Math.min(sizeOf(first), sizeOf(second))

    const brush = houseBrush(env)
    const small = captionSize(env)
    const half = 0.32 * H * presence(env, E.inOutCubic, 0.7)
    brush.segs([[W / 2, H / 2 - half, W / 2, H / 2 + half]], sc.accent, Math.max(1, 0.0018 * short))
    const alpha = presence(env, E.outCubic, 0.4, 0.2)
    const above = H / 2 - half - 1.1 * small
    brush.label(lineNo(cut), W / 2, above, { align: 'center', track: 0.14, alpha })

    const put = (text: string, side: number) =>
      mainDraw(env, {
        text,
        font,
        size,
        x: W / 2 + side * gap,
        y: H / 2 + (side * drop * size) / 2,
        align: side < 0 ? 'right' : 'left',
        color: sc.fg,
        mi: side < 0 ? 0 : 1,
      })
    return unionBB(put(first, -1), put(second, 1))
  },
})

/** Call and response: the halves of the phrase stand apart, each in corner brackets of its own. */
export const svDialogue = layout({
  name: '掛け合い',
  tags: ['emotional', 'editorial', 'pop'],
  w: 0.85,
  fits: (n) => n >= 4 && n <= 24,
  treat: 'safe',
  portrait: 0.8,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
    flip: rng.chance(0.3), // the first voice speaks from the right
  }),

  buildUp: (env) => arrivalOf(env, 1),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, flip } = cut.params
    const short = shortSide(env)
    const voices = halves(onOneLine(cut.text))
    const room = [(isPort(env) ? 0.72 : 0.5) * W, 0.2 * H, 0.12 * short] as const
    if (!voices[1]) return drawAlone(env, voices[0], font, ...room)
    const size = Math.min(...voices.map((text) => fitted({ text, font }, ...room).size))

    const brush = houseBrush(env)
    const boxes = voices.map((text, i) => {
      const answers = i === 1
      const left = answers ? flip : !flip
      const align = left ? ('left' as const) : ('right' as const)
      const voice = { text, font, size, x: (left ? 0.14 : 0.86) * W, y: (answers ? 0.62 : 0.4) * H, align }
      const open = presence(env, E.outCubic, 0.5, 0.18 * i)
      const arm = 0.42 * size * open
      const { x0, y0, x1, y1 } = restBox(voice)
      const corner = (x: number, y: number, way: number): Point[] => [
        [x, y + way * arm],
        [x, y],
        [x + way * arm, y],
      ]
      const [aside, above] = [0.35 * size, 0.32 * size]
      const corners = [corner(x0 - aside, y0 - above, 1), corner(x1 + aside, y1 + above, -1)]
      if (open > 0.01) {
        brush.strokes(corners, answers ? sc.sub : sc.accent, Math.max(1.5, 0.04 * size))
      }
      return mainDraw(env, { ...voice, color: sc.fg, mi: i })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** Parts of the phrase, large and small in turn, on a poster with the line's huge hollow number. */
export const svPosterStack = layout({
  name: '段組みポスター',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.9,
  fits: (n) => n >= 4 && n <= 24,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    numFont: rng.pick(fontsOf(style, ['display'])),
    mark: rng.int(0, 2), // the part that is underlaid with colour
    big: rng.int(0, 1), // whether the first part is large, or the second
  }),

  buildUp: (env) => arrivalOf(env, chunks3(onOneLine(env.cut.text)).length - 1),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, numFont, mark, big } = cut.params
    const short = shortSide(env)
    const margin = (isPort(env) ? 0.1 : 0.16) * W
    const parts = chunks3(onOneLine(cut.text))
    const sizeOf = (text: string) => fitted({ text, font }, 0.68 * W, 0.2 * H, 0.13 * short).size
    const base = Math.min(...parts.map(sizeOf))
    const sizes = parts.map((_, i) => (i % 2 === big ? base : 0.62 * base))
    const gap = 0.22 * base
    const high = sizes.reduce((sum, size) => sum + 1.12 * size, gap * (parts.length - 1))
    let top = (H - high) / 2

    const brush = houseBrush(env)
    const small = captionSize(env)
    const alpha = presence(env, E.outCubic, 0.6)
    const number = lineNo(cut)
    const huge = 0.46 * short
    brush.label(number, W - 0.6 * margin, H / 2 + 0.08 * huge, {
      font: numFont,
      size: huge,
      track: 0,
      align: 'right',
      fill: false,
      stroke: Math.max(1.5, 0.003 * short),
      strokeColor: mix(sc.bg, sc.accent, 0.55),
      alpha,
    })
    brush.label(`— LYRIC ${number}`, margin, top - 1.6 * small, { track: 0.2, alpha })

    // A block too like the letters in colour would swallow their lower halves.
    const tints = [sc.accent2, sc.accent].map((colour) => mix(sc.bg, colour, 0.55))
    const tint = firstOK(tints, (colour) => contrast(colour, sc.fg) >= 2.4, mix(sc.bg, sc.accent, 0.2))
    const boxes = parts.map((text, i) => {
      const size = sizes[i]
      const part = { text, font, size, x: margin, y: top + 0.56 * size, align: 'left' as const }
      top += 1.12 * size + gap
      if (i === Math.min(mark, parts.length - 1)) {
        const length = restBox(part).w * E.outCubic(ramp(lt, 0.1, 0.5)) + 0.2 * size
        const under = [margin - 0.1 * size, part.y, length, 0.42 * size] as const
        brush.rects([under], tint, remaining(env))
      }
      return mainDraw(env, { ...part, color: sc.fg, mi: i })
    })
    return boxes.reduce(unionBB, null)
  },
})
