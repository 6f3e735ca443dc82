/** The lyric in the middle, with something to hold it: a picture frame, quotation marks. */
import type { DrawEnv, FontKey, Point } from '../../contract'
import { clamp, E, fmtTime, sum } from '../../core'
import {
  brk,
  caption,
  fitted,
  furniture,
  hasLatin,
  inkBox,
  isPort,
  lineNo,
  nonLatinReading,
  part,
  ramp,
  rectPts,
  remaining,
  restBox,
  shortSide,
  smallSize,
  styleFont,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'

const lengthOf = (line: Point[]) =>
  sum(line.slice(1).map(([x, y], i) => Math.hypot(x - line[i][0], y - line[i][1])))

/** What is there of several lines while they are drawn one after another, at `e` of their whole length. */
const drawnInTurn = (lines: Point[][], e: number): Point[][] => {
  let left = e * sum(lines.map(lengthOf))
  return lines.map((line) => {
    const length = lengthOf(line)
    const drawn = part(line, 0, left / Math.max(1e-6, length))
    left -= length
    return drawn
  })
}

/** The picture frame about a block of type of `size`: close around it, or `wide` whatever it holds. */
const frameAbout = (env: DrawEnv, block: { w: number; h: number }, size: number, wide: boolean) => {
  const { W, H } = env
  const tall = isPort(env)
  const wanted = Math.max(block.w + 1.6 * size, wide ? (tall ? 0.82 : 0.62) * W : 0)
  const leastHigh = wide ? wanted * (tall ? 0.9 : 0.5) : 0
  const w = Math.min(0.9 * W, wanted)
  const h = Math.min(0.86 * H, Math.max(block.h + 1.4 * size, leastHigh))
  const rim = rectPts((W - w) / 2, (H - h) / 2, w, h)
  const [[left, top], , [right, bottom]] = rim
  return { w, h, rim, left, top, right, bottom, arm: 0.22 * Math.min(w, h) }
}

type PictureFrame = ReturnType<typeof frameAbout>

/** The two captions on the frame's line: the upper one begins at `left`, the lower one ends at `right`. */
const captionsOn = (env: DrawEnv<{ style: string; caps: string }>, frame: PictureFrame) => {
  const { W, cut } = env
  const { style, caps } = cut.params
  const small = 0.9 * smallSize(env)
  const brush = furniture(env, { size: small, track: 0.12 })
  const above = `No.${lineNo(cut)}`
  const below = nonLatinReading(cut.text) ?? fmtTime(cut.start)
  const [aboveW, belowW] = [brush.widthOf(above), brush.widthOf(below)]
  const gap = 0.7 * small
  const inset = style === 'corners' ? frame.arm + gap : 2.2 * small // not on a corner's arm
  const left = caps === 'top-bottom' ? (W - aboveW) / 2 : frame.left + inset
  const right = caps === 'top-bottom' ? (W + belowW) / 2 : frame.right - inset
  return { brush, above, below, aboveW, belowW, gap, left, right }
}

/** Only the frame's four corners, whose arms grow. */
const drawCorners = (env: DrawEnv, { rim, arm }: PictureFrame, drawn: number, width: number) => {
  const { W, H, sc } = env
  const corners = rim.map(([x, y]): Point[] => [
    [x + (x < W / 2 ? arm : -arm) * drawn, y],
    [x, y],
    [x, y + (y < H / 2 ? arm : -arm) * drawn],
  ])
  furniture(env).strokes(corners, sc.fg, width)
}

/** The frame's line is drawn clockwise from the top left, and leaves room for the captions. */
const drawRim = (
  env: DrawEnv,
  { rim, top, bottom }: PictureFrame,
  { aboveW, belowW, gap, left, right }: ReturnType<typeof captionsOn>,
  drawn: number,
  width: number,
) => {
  const [topLeft, topRight, lowRight, lowLeft] = rim
  const runs: Point[][] = [
    [topLeft, [left - gap, top]],
    [[left + aboveW + gap, top], topRight, lowRight, [right + gap, bottom]],
    [[right - belowW - gap, bottom], lowLeft, topLeft],
  ]
  furniture(env).strokes(drawnInTurn(runs, drawn), env.sc.fg, width)
}

/** A finer line follows the frame's on its inside, a little later. */
const drawInnerRim = (env: DrawEnv, frame: PictureFrame, inset: number, drawn: number, width: number) => {
  const { left, top, w, h } = frame
  const inner = rectPts(left + inset, top + inset, w - 2 * inset, h - 2 * inset)
  furniture(env).stroke(part([...inner, inner[0]], 0, 1.15 * drawn - 0.15), env.sc.sub, width, 0.8)
}

/** The lyric in a picture frame that is drawn around it, with two captions set into its line. */
export const frameBox = layout({
  name: '額縁',
  tags: ['editorial', 'calm', 'graphic'],
  w: 1.1,
  fits: (n) => n <= 20,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'serif'])),
    style: rng.pick(['full', 'double', 'corners']),
    caps: rng.pick(['tl-br', 'top-bottom']), // where the captions stand
    shape: rng.pick(['tight', 'wide']),
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, style, shape } = cut.params
    const tall = isPort(env)
    const set = { text: brk(cut.text, tall ? 6 : 12), font, track: 0.04, lead: 1.2 }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, (tall ? 0.74 : 0.68) * W, 0.36 * H, 0.19 * shortSide(env))
    const { size } = lyric
    const block = restBox(lyric)

    const drawn = E.inOutCubic(ramp(lt, 0, 0.85)) * remaining(env)
    if (env.pass === 'main' && drawn > 0) {
      const frame = frameAbout(env, block, size, shape === 'wide')
      const captions = captionsOn(env, frame)
      const width = Math.max(2, 0.02 * size)
      if (style === 'corners') drawCorners(env, frame, drawn, 1.4 * width)
      else drawRim(env, frame, captions, drawn, width)
      if (style === 'double') drawInnerRim(env, frame, 0.16 * size, drawn, Math.max(1, 0.5 * width))

      const { brush, above, below, left, right } = captions
      const alpha = clamp(2 * drawn - 0.6)
      brush.label(above, left, frame.top, { color: sc.accent, alpha })
      brush.label(below, right, frame.bottom, { align: 'right', alpha })
    }
    return mainDraw(env, lyric) ?? block
  },
})

const MARKS = { latin: '“”', kagi: '「」', double: '『』' }

/** The two marks fly in to opposite corners of the block, each placed by its ink and not by its box. */
const drawQuoteMarks = (
  env: DrawEnv<{ markFont: FontKey; marks: keyof typeof MARKS }>,
  block: ReturnType<typeof restBox>,
  size: number,
  color: string,
) => {
  const { W, cut, lt } = env
  const { markFont, marks } = cut.params
  const landed = E.outExpo(ramp(lt, 0.02, 0.5)) * remaining(env)
  if (landed <= 0.001) return
  const short = shortSide(env)
  const latin = marks === 'latin'
  const [open, close] = MARKS[marks]
  const [a, b] = [inkBox(markFont, open), inkBox(markFont, close)]
  const ink = Math.max(a.r - a.l, b.r - b.l, 0.05) // em
  const gap = 0.2 * size
  const large = Math.min(
    Math.max((latin ? 3.2 : 4) * size, 1.8 * block.h),
    0.5 * short,
    (0.94 * W - block.w - 2 * gap) / (2 * ink),
  )
  const far = 0.35 * short * (1 - landed)
  const mark = { font: markFont, size: large, color, alpha: clamp(1.5 * landed), ghost: false }
  const openY = block.y0 - 0.1 * size - a.t * large
  const closeY = latin ? block.y1 - 0.95 * size - b.t * large : block.y1 + 0.1 * size - b.b * large
  env.draw({ ...mark, text: open, x: block.x0 - gap - a.r * large - far, y: openY - 0.6 * far })
  env.draw({ ...mark, text: close, x: block.x1 + gap - b.l * large + far, y: closeY + 0.6 * far })
}

/** How the lyric reads, or its line's number, after a dash in the marks' colour. */
const drawAttribution = (env: DrawEnv, y: number, color: string) => {
  const { W, cut, sc, st, lt } = env
  const alpha = E.outCubic(ramp(lt, 0.35, 0.4)) * remaining(env)
  if (alpha <= 0) return
  const small = smallSize(env)
  const text = nonLatinReading(cut.text) ?? `No.${lineNo(cut)}`
  const print = { font: styleFont(st, 'body'), size: small, track: 0.12 }
  const start = W / 2 - Math.min(0.4 * W, widthOf({ ...print, text: `— ${text}` })) / 2
  furniture(env).segs([[start - 2 * small, y, start - 0.8 * small, y]], color, 1.5, alpha)
  caption(env, { ...print, text, x: W / 2, y, color: sc.sub, alpha })
}

/** The lyric between two large quotation marks that fly in from the corners, with a credit below. */
export const quote = layout({
  name: '引用',
  tags: ['editorial', 'emotional', 'calm'],
  fits: (n) => n <= 20,
  emph: 1.2,
  enterBias: { blur: 1.4, type: 1.3, wipe: 1.2 },

  plan: (rng, { text }, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    markFont: rng.pick(fontsOf(style, ['serif'])),
    marks: hasLatin(text) ? ('latin' as const) : rng.pick(['kagi', 'double', 'kagi']),
    markC: rng.pick(['accent', 'sub']),
    attrib: rng.chance(0.75), // the credit
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, markC, attrib } = cut.params
    const tall = isPort(env)
    const short = shortSide(env)
    const set = { text: brk(cut.text, tall ? 6 : 11), font, track: 0.04, lead: 1.25 }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, (tall ? 0.58 : 0.62) * W, 0.4 * H, 0.16 * short)
    const { size } = lyric
    if (attrib) lyric.y -= 0.25 * size
    const block = restBox(lyric)
    const color = sc[markC]

    if (env.pass === 'main') {
      drawQuoteMarks(env, block, size, color)
      if (attrib) drawAttribution(env, block.y1 + 0.95 * size, color)
    }
    return mainDraw(env, lyric) ?? block
  },
})
