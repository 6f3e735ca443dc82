/** The lyric by the frame's edge or in its corners, tied to it by a bar or a line. */
import type { BBox, DrawEnv, Point } from '../../contract'
import { clamp, E, fmtTime, wordSpaced } from '../../core'
import {
  altCopy,
  arrivalOf,
  box,
  brk,
  caption,
  fitted,
  furniture,
  isPort,
  lineNo,
  nonLatinReading,
  part,
  ramp,
  remaining,
  restBox,
  shortSide,
  smallSize,
  splitK,
  styleFont,
  textOnPlateTwoTone,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, unionBB } from '../../text'

/**
 * The number of the lyric's line and a word on it slide in from the frame's edge to x, and are read inward.
 */
const drawLabel = (env: DrawEnv, x: number, y: number, left: boolean, bar: string, label: string) => {
  const { cut, sc, st, lt } = env
  const alpha = E.outCubic(ramp(lt, 0.12, 0.4)) * remaining(env)
  const size = smallSize(env)
  const number = lineNo(cut)
  const align = left ? 'left' : 'right'
  const inward = left ? 1 : -1
  const brush = furniture(env, { align }).fainter(alpha)
  let pen = x - inward * (1 - alpha) * 2 * size
  const plate = (w: number, h: number, colour: string) =>
    brush.rects([[left ? pen : pen - w, y - h / 2, w, h]], colour)

  if (bar === 'tab') {
    const width = brush.widthOf(number) + 1.1 * size
    plate(width, 1.6 * size, sc.ink)
    const color = textOnPlateTwoTone(sc.ink, sc)
    brush.label(number, pen + (inward * width) / 2, y, { align: 'center', color })
    pen += inward * (width + 0.7 * size)
  } else {
    plate(0.55 * size, 0.55 * size, sc.accent)
    pen += inward * 1.15 * size
    brush.label(number, pen, y, { color: sc.fg })
    pen += inward * (brush.widthOf(number) + 0.8 * size)
  }

  const reading = label === 'romaji' && nonLatinReading(cut.text)
  const text = label === 'no' ? `LINE ${number}` : reading || (altCopy(cut) ?? fmtTime(cut.start))
  const font = styleFont(st, label === 'copy' ? 'body' : 'mono')
  caption(env, { text, font, size, x: pen, y, align, track: 0.12, color: sc.sub, alpha })
}

/**
 * The lyric low at one side, over a bar that shoots out of the frame's edge; a small label stands above it.
 */
export const lowerThird = layout({
  name: '下部テロップ',
  tags: ['editorial', 'calm', 'emotional'],
  w: 1.1,
  fits: (n) => n <= 20,
  portrait: 0.9,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    side: rng.pick(['left', 'left', 'right']),
    bar: rng.pick(['line', 'tab', 'line']), // what leads the label: a small square, or a tab with the number
    label: rng.pick(['romaji', 'no', 'copy']),
    lift: rng.range(0, 0.04), // of the bar, × H
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, side, bar, label, lift } = cut.params
    const tall = isPort(env)
    const left = side === 'left'
    const n = glyphCount(cut.text)
    const text = brk(cut.text, tall ? 6 : n > 13 ? Math.ceil(n / 2) : n)
    const margin = 0.07 * W
    const x = left ? margin : W - margin
    const set = { text, font, track: 0.03, lead: 1.14, align: side, x, y: 0, color: sc.fg }
    const most = (tall ? 0.17 : 0.14) * shortSide(env)
    const lyric = fitted(set, 0.84 * W, (tall ? 0.24 : 0.3) * H, most)
    const { size } = lyric
    const { w, h } = measure(lyric)
    const barY = ((tall ? 0.8 : 0.83) - lift) * H
    lyric.y = barY - 0.24 * size - h / 2

    const thick = Math.max(3, 0.055 * size)
    const length = (margin + w + 0.45 * size) * E.outExpo(ramp(lt, 0, 0.55)) * remaining(env)
    if (length > 1) {
      const end = left ? length : W - length
      env.rect(left ? 0 : end, barY, length, thick, sc.accent)
      env.rect(end - 1.3 * thick, barY - 0.8 * thick, 2.6 * thick, 2.6 * thick, sc.accent)
    }
    const labelY = lyric.y - h / 2 - 0.22 * size - 0.7 * smallSize(env)
    if (env.pass === 'main') drawLabel(env, x, labelY, left, bar, label)
    const block = restBox(lyric)
    return mainDraw(env, lyric) ?? block
  },
})

/**
 * The way from the upper block to the lower one, whose type is `em` large: straight from corner to corner,
 * or level and then down. Where there is no room for that elbow, it only goes down.
 */
const linkPts = (
  env: DrawEnv<{ diag: string; link: string }>,
  upper: BBox,
  lower: BBox,
  em: number,
): Point[] => {
  const { diag, link } = env.cut.params
  const fromLeft = diag === 'main'
  const gap = 0.028 * shortSide(env)
  const across = fromLeft ? 1 : -1
  const inner = fromLeft ? upper.x1 : upper.x0
  const near = fromLeft ? lower.x0 : lower.x1
  const [from, to] = [upper.y1 + gap, lower.y0 - gap]
  if (link === 'straight')
    return [
      [inner, from],
      [near, to],
    ]

  const bend = near + 0.5 * across * em
  const level = (upper.y0 + upper.y1) / 2
  const roomForElbow = across * (bend - inner) > 2 * gap
  if (roomForElbow)
    return [
      [inner + across * gap, level],
      [bend, level],
      [bend, to],
    ]
  const x = (fromLeft ? Math.max(upper.x0, lower.x0) : Math.min(upper.x1, lower.x1)) + bend - near
  return [
    [x, from],
    [x, to],
  ]
}

/** The longest straight stretch of a line: its middle, and how wide, high and long it is. */
const longestStretch = (points: Point[]) => {
  const stretches = points.slice(1).map(([x1, y1], i) => {
    const [x0, y0] = points[i]
    const [w, h] = [Math.abs(x1 - x0), Math.abs(y1 - y0)]
    return { x: (x0 + x1) / 2, y: (y0 + y1) / 2, w, h, length: Math.hypot(w, h) }
  })
  return stretches.reduce((a, b) => (b.length > a.length ? b : a))
}

/** Draws the line that ties two corners, with a dot at either end and a caption on its longest stretch. */
const drawLink = (env: DrawEnv, points: Point[], drawn: number, fromLeft: boolean) => {
  const { cut, sc } = env
  const short = shortSide(env)
  const size = 0.9 * smallSize(env)
  const width = Math.max(1.5, 0.0022 * short)
  const brush = furniture(env, { size })
  const dot = (at: Point) => [...at, 0.007 * short] as const
  brush.stroke(part(points, 0, drawn), sc.sub, width)
  brush.dots([dot(points[0])], sc.bg, 4 * drawn)
  brush.rings([dot(points[0])], sc.sub, width, 4 * drawn)
  if (drawn > 0.97) brush.dots([dot(points[points.length - 1])], sc.accent)

  const { x, y, w, h, length } = longestStretch(points)
  const alpha = clamp(3 * (drawn - 0.5))
  if (length <= 8 * size || !alpha) return
  const text = `No.${lineNo(cut)}  ${nonLatinReading(cut.text) ?? ''}`.trim()
  // The more the line slants, the further off the caption stands, or the line would run through it.
  if (h < 0.3 * w) {
    const above = 1.1 * size + (brush.widthOf(text) / 2) * (h / w)
    brush.label(text, x, y - above, { align: 'center', alpha })
  } else {
    const aside = (0.8 + (0.6 * w) / h) * size
    if (fromLeft) brush.label(text, x + aside, y, { alpha })
    else brush.label(text, x - aside, y, { align: 'right', alpha })
  }
}

/** What stands in the first corner and in the second, which a lyric of one word leaves empty. */
const cornerTexts = ({ cut }: DrawEnv<{ chunks: string[] }>): [string, string] => {
  const { chunks } = cut.params
  const [first, ...rest] = chunks.length > 1 ? chunks : splitK(cut.text, 2, { atLeast: 2 })
  return [first, rest.join(wordSpaced(first) ? ' ' : '')]
}

/** The `mi` of the second part, which follows the first. */
const following = (first: string): number => Math.min(8, glyphCount(first) + 2)

/** The lyric in two parts in opposite corners, and a thin line that finds its way from one to the other. */
export const corners = layout({
  name: '対角配置',
  tags: ['graphic', 'editorial', 'calm'],
  fits: (n) => n >= 2 && n <= 18,

  plan: (rng, { text }, style) => ({
    chunks: splitK(text, 2, { atLeast: 2 }),
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    diag: rng.pick(['main', 'main', 'anti']), // from the top left corner, or from the top right one
    link: rng.pick(['elbow', 'straight', 'elbow']),
    ratio: rng.pick([1, 1, 0.76]), // of the second part's size to the first's
  }),

  buildUp(env) {
    const [first, second] = cornerTexts(env)
    return arrivalOf(env, second ? following(first) : 0)
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, diag, ratio } = cut.params
    const tall = isPort(env)
    const short = shortSide(env)
    const fromLeft = diag === 'main'
    const per = tall ? 5 : 9
    const [first, second] = cornerTexts(env)
    const texts = [brk(first, per), brk(second, per)]

    const set = { font, track: 0.02, lead: 1.1, color: sc.fg }
    const [a, b] = texts.map(
      (text) => fitted({ text, ...set }, (tall ? 0.84 : 0.58) * W, (tall ? 0.24 : 0.3) * H).size,
    )
    const size = Math.min(a, texts[1] ? b / ratio : a, 0.22 * short)
    const [top, bottom] = texts.map((text, i) => {
      const left = i ? !fromLeft : fromLeft
      const x = (left ? 0.075 : 0.925) * W
      const align = left ? ('left' as const) : ('right' as const)
      const it = { text, ...set, size: i ? size * ratio : size, x, y: 0, align }
      const margin = (tall ? 0.15 : 0.13) * H
      const half = text ? measure(it).h / 2 : 0
      const y = i ? H - margin - half : margin + half
      return { lyric: { ...it, y }, block: text ? restBox({ ...it, y }) : box(x, y, x, y) }
    })

    const drawn = E.inOutCubic(ramp(lt, 0.5 * cut.inDur, 0.55)) * remaining(env)
    if (env.pass === 'main' && drawn > 0) {
      drawLink(env, linkPts(env, top.block, bottom.block, bottom.lyric.size), drawn, fromLeft)
    }
    const shown = unionBB(mainDraw(env, top.lyric), mainDraw(env, { ...bottom.lyric, mi: following(first) }))
    return shown ?? unionBB(top.block, bottom.block)
  },
})
