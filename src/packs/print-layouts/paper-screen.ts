import type { BBox, DrawEnv } from '../../contract'
import { E, lerp, lum, mix, noise1, rgba } from '../../core'
import {
  type Brush,
  furniture,
  isPort,
  miAt,
  plateCol,
  type Rect,
  radial,
  ramp,
  restBox,
  shortSide,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { darkestOf, fittedLines, lightestOf, paperOf, uncoveredAt } from './kit'

/** A door's frame and lattice, of so many panes. */
const drawLattice = (brush: Brush, [x, y, w, h]: Rect, wood: string, cols: number, rows: number): void => {
  const frame = Math.max(4, 0.045 * w)
  const bar = Math.max(2, 0.012 * w)
  const bars: Rect[] = [
    [x, y, w, frame],
    [x, y + h - 1.6 * frame, w, 1.6 * frame],
    [x, y, frame, h],
    [x + w - frame, y, frame, h],
  ]
  for (let c = 1; c < cols; c++) bars.push([x + frame + ((w - 2 * frame) * c) / cols - bar / 2, y, bar, h])
  for (let r = 1; r < rows; r++) bars.push([x, y + frame + ((h - 2.6 * frame) * r) / rows - bar / 2, w, bar])
  brush.rects(bars, wood)
}

/** In seconds: lit doors fade in; others slide apart, and the lyric begins behind them. */
const [FADES_IN, OPENS_AT, OPENS, BEHIND_AT] = [0.3, 0.05, 0.55, 0.12]

type Screen = { font: string; variant: string; rows: number; cols: number }

/** The doors across the frame: how many, how wide, their colours, and how the lyric is set with them. */
const doorsOf = (env: DrawEnv<Screen>) => {
  const { W, cut, sc, ltb } = env
  const { fill } = paperOf(sc)
  const count = isPort(env) ? 2 : 4
  return {
    count,
    wide: W / count,
    paper: lum(sc.bg) < 0.5 ? mix(fill, sc.accent, 0.08) : mix(fill, sc.dim, 0.2),
    wood: mix(darkestOf(sc), plateCol([sc.accent, sc.sub], sc), 0.35),
    light: 0.92 + 0.08 * noise1(0.8 * ltb, cut.seed), // of the lamp behind the paper
    set: { text: cut.text, font: cut.params.font, lead: 1.15, track: 0.04 },
  }
}

/** The doors slide apart, just far enough to show the lyric behind them. */
const slideApart = (env: DrawEnv<Screen>): BBox | null => {
  const { W, H, cut, sc, lt, pOut } = env
  const { rows, cols } = cut.params
  const { count, wide, paper, wood, light, set } = doorsOf(env)
  const port = isPort(env)
  const short = shortSide(env)
  const lyric = fittedLines(set, (port ? 0.6 : 0.5) * W, 0.46 * H, port ? 4 : 3, 0.24 * short)
  const place = { x: W / 2, y: H / 2, color: sc.fg, mi: miAt(env, BEHIND_AT) }
  const { w } = restBox({ ...lyric, ...place })
  const gap = Math.min((port ? 0.76 : 0.9) * W, w + 1.4 * lyric.size)
  const open = E.inOutCubic(ramp(lt, OPENS_AT, OPENS)) * (1 - E.inOutCubic(pOut))
  const shown = mainDraw(env, { ...lyric, ...place })
  const brush = furniture(env)
  for (let i = 0; i < count; i++) {
    const x = i * wide + ((i < count / 2 ? -1 : 1) * open * gap) / 2
    brush.rects([[x, 0, wide, H]], mix(paper, sc.bg, 0.6 * (1 - light)))
    drawLattice(brush, [x, 0, wide, H], wood, cols, rows)
  }
  return shown
}

/** The doors stay shut before a lamp, and the lyric's shadow on them sharpens as it comes near. */
const showShadow = (env: DrawEnv<Screen>): BBox | null => {
  const { ctx, W, H, cut, sc, lt, pOut, allowFilter } = env
  const { rows, cols } = cut.params
  const { count, wide, paper, wood, light, set } = doorsOf(env)
  const dark = darkestOf(sc)
  const brush = furniture(env).fainter(E.outCubic(ramp(lt, 0, FADES_IN)) * (1 - ramp(pOut, 0.5, 0.5)))
  if (brush.a <= 0.01) return null
  brush.rects([[0, 0, W, H]], paper, light)
  const lamp = radial(ctx, W / 2, H / 2, 0.6 * Math.hypot(W, H), [
    [0, rgba(lightestOf(sc), 0.25)],
    [1, rgba(dark, 0.25)],
  ])
  env.rect(0, 0, W, H, lamp, brush.a, false)

  const near = E.outCubic(ramp(lt, 0, 0.9)) // how near the shadow is to the paper
  const lyric = fittedLines(set, 0.8 * W, 0.5 * H, isPort(env) ? 4 : 2, 0.26 * shortSide(env))
  const scale = lerp(1.06, 1, near)
  const shown = mainDraw(env, {
    ...lyric,
    x: W / 2 + (1 - near) * 0.03 * W,
    y: H / 2,
    sx: scale,
    sy: scale,
    color: mix(paper, dark, 0.86),
    plate: paper,
    blur: allowFilter ? lerp(0.08, 0.012, near) * lyric.size : 0,
  })
  for (let i = 0; i < count; i++) drawLattice(brush, [i * wide, 0, wide, H], wood, cols, rows)
  return shown
}

/** Latticed paper doors fill the frame: the lyric is a shadow on them, or they slide apart to show it. */
export const shoji = layout<Screen>({
  name: '障子',
  tags: ['calm', 'emotional', 'graphic'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 16,
  busy: true,
  treat: 'safe',
  enterBias: { blur: 1.6, cut: 1.2, wipe: 0.6, slice: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    variant: rng.pick(['shadow', 'open', 'shadow']),
    rows: rng.int(4, 6), // panes of a door
    cols: rng.int(2, 3),
  }),

  buildUp: ({ cut }) =>
    cut.params.variant === 'open'
      ? Math.max(uncoveredAt(OPENS_AT, OPENS), BEHIND_AT + cut.inDur)
      : Math.max(FADES_IN, cut.inDur),

  render: (env) => (env.cut.params.variant === 'open' ? slideApart(env) : showShadow(env)),
})
