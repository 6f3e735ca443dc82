/** The lyric as a camera or a television set shows it. */
import type { BBox, Cut, DrawEnv, Point } from '../../contract'
import { clamp, E, fitContrast, h, lum, mix, padNumber, r, rs } from '../../core'
import {
  type Brush,
  boxAbout,
  CORNERS,
  clipped,
  darkOf,
  faded,
  fitted,
  furniture,
  glow,
  isDark,
  isPort,
  lightOf,
  pointAt,
  presence,
  type Rect,
  ramp,
  rectPts,
  remaining,
  type Segment,
  shortSide,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { drawSnow, fakeDate, fakeTime, inLines } from './kit'

/** Dark rows over a screen, `thick` of every `pitch` pixels. */
const drawScanlines = (env: DrawEnv, screen: Rect, pitch: number, thick: number, a: number) => {
  const [x, y, w, high] = screen
  const rows = Array.from({ length: Math.ceil(high / pitch) }, (_, i): Rect => [x, y + i * pitch, w, thick])
  furniture(env).rects(rows, '#000000', a)
}

/** The size of what a surveillance camera prints. */
const printSize = (env: DrawEnv) => clamp(0.022 * shortSide(env), 11, 28)

const monitorLine = (env: DrawEnv) => Math.max(1, 0.0016 * shortSide(env))

/** A corridor, seen from over a door; its end may lie `aside`, -1 to 1 each way. There is nobody in it. */
const drawCorridor = (
  brush: Brush,
  cell: Rect,
  aside: readonly [number, number],
  colour: string,
  line: number,
  a: number,
) => {
  const [x, y, w, high] = cell
  const end = [
    x + w * (0.34 + 0.12 * aside[0]),
    y + high * (0.3 + 0.08 * aside[1]),
    0.32 * w,
    0.4 * high,
  ] as const
  const far = rectPts(...end)
  const edges = rectPts(x, y, w, high).map((corner, i): Segment => [...corner, ...far[i]])
  brush.segs(edges, colour, line, a)
  brush.frames([end], colour, line, a)
}

/** The brackets that a camera sets about what moves. They never stand quite still. */
const drawDetection = (env: DrawEnv, found: BBox, size: number, colour: string, a: number) => {
  const { cut, step } = env
  const { seed } = cut
  const jump = (salt: number) => 0.08 * size * rs(seed, Math.floor(step / 2), salt)
  const [w, high] = [found.x1 - found.x0 + 0.5 * size, found.y1 - found.y0 + 0.5 * size]
  const [x, y] = [(found.x0 + found.x1) / 2 + jump(21), (found.y0 + found.y1) / 2 + jump(22)]
  const arm = 0.3 * size
  const brush = furniture(env)
  const brackets = CORNERS.map(([right, low]): Point[] => {
    const [cx, cy] = [x + (right * w) / 2, y + (low * high) / 2]
    return [
      [cx - right * arm, cy],
      [cx, cy],
      [cx, cy - low * arm],
    ]
  })
  const print = { size: 0.75 * printSize(env), color: colour, alpha: a * (step % 3 ? 1 : 0.4) }
  brush.strokes(brackets, colour, 1.4 * monitorLine(env), a)
  brush.label(
    `MOTION ${padNumber(1 + (h(seed, 23) % 9))}`,
    x - w / 2,
    y - high / 2 - 0.7 * printSize(env),
    print,
  )
}

/** The monitor's colours and its brush; how far it has `arrived`, and how much of it is `left`. */
const monitorOf = (env: DrawEnv) => {
  const { sc, lt } = env
  const dark = mix(darkOf(sc), '#000000', 0.35)
  const light = lightOf(sc)
  const arrived = E.outCubic(ramp(lt, 0, 0.2))
  const brush = furniture(env, { size: printSize(env), color: light }).fainter(arrived)
  return { brush, dark, light, warning: fitContrast(sc.accent, dark, 3), arrived, left: remaining(env) }
}

type Monitor = ReturnType<typeof monitorOf>

/** The frame parted into pictures, so many `across` and as many down, row by row. */
const picturesOf = (env: DrawEnv, across: number): Rect[] => {
  const gutter = 3 * monitorLine(env)
  const margin = 0.03 * shortSide(env)
  const [w, high] = [env.W, env.H].map((length) => (length - 2 * margin - gutter * (across - 1)) / across)
  return Array.from({ length: across * across }, (_, k) => {
    return [margin + (k % across) * (w + gutter), margin + Math.floor(k / across) * (high + gutter), w, high]
  })
}

/** What a camera prints on its picture: its number, the date and the time. */
const drawReadout = (
  { cut, lt }: DrawEnv,
  { brush, left }: Monitor,
  [x, y, w, high]: Rect,
  camera: number,
  size: number,
) => {
  const { seed } = cut
  const clock = `${fakeDate(seed)} ${fakeTime(seed, lt)}`
  const print = { size: 0.9 * size, track: 0.06, align: 'right', alpha: 0.75 * left } as const
  brush.label(`CAM ${padNumber(camera)}`, x + 0.8 * size, y + 1.2 * size, { size, alpha: 0.85 * left })
  brush.label(clock, x + w - 0.8 * size, y + high - 1.1 * size, print)
}

/** Picture k, without the lyric: a corridor under snow, and on some "NO SIGNAL". */
const drawEmptyCamera = (env: DrawEnv, monitor: Monitor, cell: Rect, k: number, camera: number) => {
  const { cut, step } = env
  const { seed } = cut
  const { brush, dark, light, arrived, left } = monitor
  const [x, y, w, high] = cell
  const small = printSize(env)
  brush.rects([cell], dark)
  drawCorridor(
    brush,
    cell,
    [rs(seed, k, 3), rs(seed, k, 4)],
    mix(dark, light, 0.25),
    monitorLine(env),
    0.8 * left,
  )
  drawSnow(env, cell, 0.07 * arrived * left, seed + k)
  if (r(seed, k, 5) < 0.35) {
    const alpha = (step % 6 < 4 ? 0.8 : 0.3) * left
    const print = { size: 1.1 * small, track: 0.2, color: mix(dark, light, 0.6), alpha }
    brush.label('NO SIGNAL', x + w / 2, y + high / 2, { ...print, align: 'center' })
  }
  drawReadout(env, monitor, cell, camera, 0.8 * small)
}

/** Scanlines over the live picture, and a pale bar that rolls down it. */
const drawInterference = (env: DrawEnv, { brush, light, arrived, left }: Monitor, live: Rect) => {
  const [x, y, w, high] = live
  const pitch = Math.max(3, high / 90)
  drawScanlines(env, live, 2 * pitch, 0.6 * pitch, 0.12 * arrived)
  const rolled = wrap(0.13 * env.t + r(env.cut.seed, 9), 1) * high
  brush.rects([[x, y + rolled, w, 0.05 * high]], light, 0.03 * left)
}

/** "REC" and its blinking dot, in the picture's upper right corner. */
const drawRecording = (env: DrawEnv, { brush, warning, left }: Monitor, [x, y, w]: Rect) => {
  const small = printSize(env)
  const [right, top] = [x + w, y + 1.2 * small]
  if (env.step % 4 < 2) brush.dots([[right - 3.9 * small, top, 0.32 * small]], warning, left)
  brush.label('REC', right - 3.3 * small, top, { track: 0, alpha: 0.85 * left })
}

/**
 * A surveillance monitor. One camera has found the lyric; the others, if there are any, show empty corridors.
 */
export const hrCctv = layout({
  name: '監視モニター',
  tags: ['horror', 'glitch', 'editorial'],
  fits: (n) => n >= 1 && n <= 18,
  busy: true,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    v: rng.pick(['quad', 'quad', 'single']),
    act: rng.int(0, 3), // which of four pictures has the lyric
    cam0: rng.int(1, 12), // the first camera's number
    box: rng.chance(0.7), // something moves there
  }),

  render(env) {
    const { cut } = env
    const { font, v, act, cam0, box } = cut.params
    const quad = v === 'quad'
    const monitor = monitorOf(env)
    const pictures = picturesOf(env, quad ? 2 : 1)
    for (let k = 0; quad && k < 4; k++) {
      if (k !== act) drawEmptyCamera(env, monitor, pictures[k], k, cam0 + k)
    }

    const { brush, dark, light, warning, arrived, left } = monitor
    const live = pictures[quad ? act : 0]
    const [x, y, w, high] = live
    brush.rects([live], dark)
    drawSnow(env, live, 0.05 * arrived * left, cut.seed + 7)
    const [perTall, perWide] = quad ? [4, 7] : [5, 11]
    const set = { text: inLines(cut.text, isPort(env) ? perTall : perWide), font, track: 0.05, lead: 1.2 }
    const place = { x: x + w / 2, y: y + high / 2, color: light, plate: dark }
    const lyric = fitted({ ...set, ...place }, 0.82 * w, 0.46 * high, 0.3 * high)
    const { size } = lyric // before its motion changes it
    const shown = mainDraw(env, lyric)

    drawInterference(env, monitor, live)
    const found = presence(env, E.outCubic, 0.25, 0.6 * cut.inDur)
    if (box && shown) drawDetection(env, shown, size, warning, found)

    drawReadout(env, monitor, live, cam0 + act, printSize(env))
    drawRecording(env, monitor, live)
    const line = monitorLine(env)
    if (quad) brush.frames([live], warning, 1.6 * line, 0.85 * left)
    else brush.frames([live], mix(dark, light, 0.5), line, 0.5 * left)
    return shown
  },
})

/** The set from outside: swaying aerials, feet, and knobs and a speaker on the panel right of `screenEnd`. */
const drawCabinet = (
  env: DrawEnv,
  brush: Brush,
  [x0, y0, w, high]: Rect,
  screenEnd: number,
  spread: number,
) => {
  const { sc, ltb } = env
  const line = Math.max(1, 0.0018 * shortSide(env))
  const body = mix(sc.bg, sc.fg, isDark(sc.bg) ? 0.13 : 0.22)
  const edge = mix(body, sc.fg, 0.3)
  const x = x0 + w / 2
  const aerials = [-1, 1].map((side): Segment => {
    const lean = side * spread + 1.5 * Math.sin(0.7 * ltb + side)
    return [x, y0, ...pointAt(x, y0, lean - 90, 0.45 * high)]
  })
  brush.segs(aerials, edge, 2 * line)
  const cabinet: Rect = [x0, y0, w, high, 0.08 * high]
  brush.rects([cabinet], body)
  brush.frames([cabinet], edge, 1.5 * line)

  const panel = (screenEnd + x0 + w) / 2
  const knobs = [0.25, 0.45].map((at) => [panel, y0 + at * high, 0.035 * w] as const)
  brush.dots(knobs, mix(body, sc.bg, 0.4))
  brush.rings(knobs, edge, line)
  const slots = [0.62, 0.67, 0.72, 0.77, 0.82].map((at): Segment => {
    return [panel - 0.04 * w, y0 + at * high, panel + 0.04 * w, y0 + at * high]
  })
  brush.segs(slots, edge, line, 0.8)
  const feet = [-0.36, 0.31].map((at): Rect => [x + at * w, y0 + high, 0.05 * w, 0.06 * high])
  brush.rects(feet, body)
}

/** When the picture begins to clear, and how long that takes. */
const tuningOf = ({ dur }: Cut, tune: number) => [0.15, tune * dur] as const

/** An old television set glows into the room, and its snow slowly clears to the lyric. */
export const hrStaticTv = layout({
  name: '砂嵐のテレビ',
  tags: ['horror', 'glitch'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    off: rng.range(-0.06, 0.06), // from the middle, × W
    tune: rng.range(0.3, 0.5), // how long the picture takes to clear, × the cut
    ant: rng.range(18, 34), // the aerials' lean, degrees
  }),

  // Two thirds into the tuning, the lyric reads through the snow and has all but stopped rolling.
  buildUp({ cut }) {
    const [from, length] = tuningOf(cut, cut.params.tune)
    return Math.max(cut.inDur, from + (2 / 3) * length)
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb, step } = env
    const { font, off, tune, ant } = cut.params
    const { seed } = cut
    const tall = isPort(env)
    const arrived = E.outCubic(ramp(lt, 0, 0.3))
    const there = arrived * remaining(env)
    const brush = furniture(env)

    const w = Math.min((tall ? 0.86 : 0.62) * W, (tall ? 0.5 : 0.8) * 1.3 * H)
    const high = w / 1.3
    const [x, y] = [(0.5 + off) * W, 0.5 * H + 0.06 * high]
    const [x0, y0] = [x - w / 2, y - high / 2]
    const [sx, sy, sw, sh] = [x0 + 0.05 * w, y0 + 0.11 * high, 0.72 * w, 0.78 * high]
    const screen: Rect = [sx, sy, sw, sh]

    if (env.pass === 'main') {
      const light = lightOf(sc)
      glow(ctx, x, y, 0.7 * Math.max(W, H), faded(there, [0, 0.1, light], [1, 0, light]), 0.3 * high)
    }
    drawCabinet(env, brush.fainter(there), [x0, y0, w, high], sx + sw, ant)

    brush.rects([[sx, sy, sw, sh, 0.1 * sh]], mix(sc.bg, '#000000', 0.6), arrived)
    const tuned = E.inOutCubic(ramp(lt, ...tuningOf(cut, tune)))
    const burst = r(seed, step, 91) < 0.06 ? 0.35 : 0
    const inset = 0.03 * sh
    clipped(ctx, sx + inset, sy + inset, sw - 2 * inset, sh - 2 * inset, () =>
      drawSnow(env, screen, (0.85 - 0.6 * tuned + burst) * arrived, seed),
    )
    const text = inLines(cut.text, tall ? 5 : 7)
    const set = { text, font, track: 0.04, lead: 1.15, color: lum(sc.fg) > 0.5 ? sc.fg : '#FFFFFF' }
    const rolling = (1 - tuned) * 0.08 * sh * Math.sin(23 * ltb)
    const place = { x: sx + sw / 2, y: sy + sh / 2 + rolling, alpha: 0.55 + 0.45 * tuned }
    const lyric = fitted({ ...set, ...place }, 0.82 * sw, 0.6 * sh, 0.36 * sh)
    const shown = clipped(ctx, sx, sy, sw, sh, () => mainDraw(env, lyric))

    const pitch = Math.max(3, sh / 70)
    drawScanlines(env, screen, 2 * pitch, 0.5 * pitch, 0.18 * arrived)
    brush.rects([[sx + 0.06 * sw, sy + 0.05 * sh, 0.4 * sw, 0.12 * sh, 0.06 * sh]], '#ffffff', 0.05 * there)
    return shown ?? boxAbout(sx + sw / 2, sy + sh / 2, sw, sh)
  },
})
