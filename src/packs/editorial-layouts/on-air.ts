/** The lyric as on a screen: a film's subtitle, the headline of the news, in two halves of a picture. */
import type { DrawEnv, FontKey, Point, TextItem } from '../../contract'
import { clamp, contrast, DEG, E, fmtTime, lum, padNumber } from '../../core'
import {
  brk,
  clipped,
  clippedTo,
  darkest,
  fastRow,
  fitted,
  flat,
  furniture,
  isPort,
  lineNo,
  nonLatinReading,
  presence,
  ramp,
  rectPts,
  remaining,
  restBox,
  rowPeriod,
  shortSide,
  smallSize,
  styleFont,
  textOn,
  textOnPlateTwoTone,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'

/** The bars above and below a film's picture, open by `e`, and what the upper one says. */
const drawBars = (env: DrawEnv, high: number, e: number, plate: string, scene: boolean) => {
  const { W, H, cut, sc, t, step } = env
  const now = high * e
  const size = Math.min(0.9 * smallSize(env), 0.3 * high)
  const textColour = textOnPlateTwoTone(plate, sc)
  const brush = furniture(env, { size, track: 0.12, color: textColour })
  const bars = [-2, H - now].map((top) => [-2, top, W + 4, now + 2] as const)
  const edges = [now, H - now].map((edge) => [0, edge, W, edge] as const)
  brush.rects(bars, plate)
  brush.segs(edges, sc.sub, 1.2, 0.35)

  const print = brush.fainter(clamp(2.5 * (e - 0.6)) * remaining(env))
  const [x, y] = [0.05 * W, now / 2]
  if (scene) {
    print.label(`SCENE ${lineNo(cut)}  /  CUT ${padNumber(cut.index + 1)}`, x, y)
  } else {
    if (step % 2 === 0) print.dots([[x, y, 0.35 * size]], sc.accent)
    print.label('REC', x + 0.8 * size, y)
  }
  print.label(fmtTime(t, 24), 0.95 * W, y, { align: 'right', track: 0.08, color: textOn(plate, sc.sub, sc) })
}

/** The picture between the bars, which are `colour`: the lyric, very large and pale, drifts sideways. */
const drawPicture = (
  env: DrawEnv<{ bigFont: FontKey; big: string; drift: number }>,
  high: number,
  open: number,
  colour: string,
) => {
  const { W, H, cut, sc, ltb } = env
  const { bigFont, big, drift } = cut.params
  const brush = furniture(env)
  // On a ground as dark as the bars the picture between them is lit a little.
  const tinted = colour === sc.bg && Math.abs(lum(sc.dim) - lum(sc.bg)) > 0.03
  if (tinted) brush.rects([[-2, high * open, W + 4, H - 2 * high * open]], sc.dim, clamp(1.4 * open))

  const copy = fitted({ text: flat(cut.text), font: bigFont }, 0.94 * W, 0.6 * H, 0.6 * H)
  const x = W / 2 + (ltb / Math.max(1, cut.dur) - 0.5) * 0.03 * W * drift
  const shown = presence(env, E.outCubic, 0.6, 0.05)
  const stroke = Math.max(1.2, 0.006 * copy.size)
  const look =
    big === 'outline'
      ? { fill: false, stroke, color: sc.sub, alpha: 0.4 * shown }
      : { color: tinted ? sc.bg : sc.dim, alpha: (tinted ? 0.7 : 1) * shown }
  env.draw({ ...copy, ...look, x, y: H / 2, ghost: false })
}

/** A subtitle between the black bars of a film, whose picture is the lyric itself, very large and pale. */
export const subtitleBar = layout({
  name: '字幕帯',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.9,
  fits: (n) => n <= 26,
  portrait: 0.7,
  busy: true,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['body', 'serif'])),
    bigFont: rng.pick(fontsOf(style, ['display', 'serif'])),
    big: rng.pick(['dim', 'outline']),
    bar: rng.range(0.1, 0.13), // × H
    tc: rng.pick(['rec', 'scene']), // what the upper bar says
    place: rng.pick(['bar', 'band']), // in the lower bar, or on a band above it
    drift: rng.pick([1, -1]),
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, bar, tc, place } = cut.params
    const short = shortSide(env)
    const high = (isPort(env) ? 0.62 : 1) * bar * H
    const colour = darkest(sc.bg, sc.fg, sc.ink, sc.dim)
    const inBar = place === 'bar'
    const n = glyphCount(cut.text)

    const set = {
      font,
      track: 0.06,
      lead: 1.25,
      x: W / 2,
      y: H - high / 2,
      color: textOnPlateTwoTone(colour, sc),
      plate: colour,
    }
    const room = (inBar ? 0.62 : 0.8) * high
    let lyric = fitted({ ...set, text: cut.text.trim() }, 0.84 * W, room, 0.058 * short)
    if (lyric.size < 0.04 * short && n > 8) {
      lyric = fitted({ ...set, text: brk(cut.text, Math.ceil(n / 2)) }, 0.84 * W, 1.5 * room, 0.05 * short)
    }
    const { size } = lyric
    const { w, h } = restBox(lyric)
    if (!inBar) lyric.y = H - high - h / 2 - 0.9 * size

    const open = presence(env, E.outExpo, 0.55)
    if (env.pass === 'main' && high * open > 0.5) {
      drawPicture(env, high, open, colour)
      drawBars(env, high, open, colour, tc === 'scene')
      if (!inBar) {
        const band = [
          (W - w) / 2 - 0.8 * size,
          lyric.y - h / 2 - 0.35 * size,
          w + 1.6 * size,
          h + 0.7 * size,
        ] as const
        furniture(env).rects([band], colour, 0.72 * clamp(2 * (open - 0.3)) * remaining(env))
      }
    }
    const block = restBox(lyric)
    return mainDraw(env, lyric) ?? block
  },
})

/** The song's time on a plate that stands on the height y, near the frame's right edge. */
const drawClock = (env: DrawEnv, y: number, size: number, alpha: number) => {
  const { W, sc, t } = env
  const brush = furniture(env, { size, track: 0.08, align: 'center', color: textOnPlateTwoTone(sc.fg, sc) })
  const clock = fmtTime(t)
  const wide = brush.widthOf(clock) + 1.4 * size
  const tall = 1.7 * size
  brush.rects([[0.96 * W - wide, y - tall, wide, tall]], sc.fg, alpha)
  brush.label(clock, 0.96 * W - wide / 2, y - tall / 2, { alpha })
}

/** A band of copy that never stops running, from x to the frame's right edge, with a tag at its head. */
const drawTicker = (env: DrawEnv, x: number, y: number, high: number, tag: string, speed: number) => {
  const { ctx, W, cut, sc, lt, ltb, st, step } = env
  const plate = sc.ink === sc.accent ? sc.fg : sc.ink
  const size = 0.42 * high
  const brush = furniture(env, { size, track: 0.12 })
  const head = brush.widthOf(tag) + 2.6 * size
  const open = presence(env, E.outExpo, 0.5)
  const width = (W - x) * open
  const middle = y + high / 2
  brush.rects([[x, y, width, high]], plate)

  const row = { font: styleFont(st, 'body'), size: 0.46 * high }
  const unit = `${flat(cut.lineText || cut.text)}\u3000◆\u3000`
  const period = rowPeriod(unit, row.font, row.size)
  const text = unit.repeat(Math.min(40, Math.ceil((1.2 * W) / period) + 2))
  const travelled = wrap(ltb * speed * 0.22 * shortSide(env), period)
  if (width > head) {
    clipped(ctx, x + head, y, width - head, high, () =>
      fastRow(env, {
        ...row,
        text,
        x: x + head + 0.8 * size - travelled,
        y: middle,
        color: textOnPlateTwoTone(plate, sc),
      }),
    )
  }

  const popped = E.outBack(ramp(lt, 0.08, 0.3), 1.6) * remaining(env)
  if (popped > 0.01) {
    const tall = 1.24 * high * popped
    const tagTextColour = textOnPlateTwoTone(sc.accent, sc)
    env.rect(x, middle - tall / 2, head, tall, sc.accent)
    if (step % 3) brush.dots([[x + 0.95 * size, middle, 0.28 * size * popped]], tagTextColour)
    brush.label(tag, x + 1.6 * size, middle, { size: size * popped, color: tagTextColour })
  }

  drawClock(env, y, 0.9 * size, clamp(3.3 * (open - 0.7)))
}

/** The lyric is the headline over a news ticker with a clock and a live tag. */
export const ticker = layout({
  name: 'ティッカー',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.9,
  fits: (n) => n <= 18,
  enterBias: { wipe: 1.6, slice: 1.4, type: 1.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    tag: rng.pick(['LIVE', 'NOW', 'ON AIR', 'LIVE']),
    speed: rng.range(0.8, 1.3),
    main: rng.pick(['center', 'left', 'center']), // where the headline stands
    bug: rng.chance(0.6), // the channel's mark in the corner
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, tag, speed, main, bug } = cut.params
    const tall = isPort(env)
    const short = shortSide(env)
    const high = 0.075 * short
    const left = 0.04 * W
    const bandY = H - high - (tall ? 0.12 : 0.085) * H
    drawTicker(env, left, bandY, high, tag, speed)

    const room = bandY - 0.1 * H
    const set = { text: brk(cut.text, tall ? 6 : 11), font, track: 0.03, lead: 1.15, color: sc.fg }
    const place = { x: W / 2, y: 0.1 * H + room / 2 }
    const lyric: TextItem & { size: number } = fitted({ ...set, ...place }, 0.84 * W, 0.7 * room, 0.2 * short)
    const { size } = lyric
    const small = 0.85 * smallSize(env)
    const brush = furniture(env, { size: small, track: 0.2 })
    if (main === 'left') {
      const { h } = restBox(lyric)
      lyric.align = 'left'
      lyric.x = left + 0.1 * size
      lyric.y = bandY - 0.55 * high - h / 2 - 0.2 * size
      const drawn = 1.2 * size * presence(env, E.outExpo, 0.5, 0.1)
      brush.rects([[left, lyric.y - h / 2 - 0.28 * size, drawn, Math.max(3, 0.06 * size)]], sc.accent)
    }
    if (bug) {
      const alpha = presence(env, E.outCubic, 0.4, 0.2)
      const [x, y] = [0.95 * W, 0.07 * H]
      const dot = 0.3 * small
      brush.label(`CH.${lineNo(cut)}`, x, y, { align: 'right', alpha })
      brush.rects([[x - dot, y + 3 * dot, dot, dot]], sc.accent, alpha)
    }
    const block = restBox(lyric)
    return mainDraw(env, lyric) ?? block
  },
})

/** What lies on either side of a line through the frame: first what is left of it or above it. */
const sidesOfSplit = ({ W, H }: DrawEnv, split: string, lean: number, off: number): [Point[], Point[]] => {
  if (split === 'h') {
    const y = H / 2 + off * 0.55 * H
    return [rectPts(-W, -H, 3 * W, H + y), rectPts(-W, y, 3 * W, 2 * H - y)]
  }
  const x = W / 2 + off * (0.55 * W + Math.abs(lean))
  const line: Point[] = [
    [x + 3 * lean, -H],
    [x - 3 * lean, 2 * H],
  ]
  const beyond = (far: number): Point[] => [...line, [far, 2 * H], [far, -H]]
  return [beyond(-2 * W), beyond(3 * W)]
}

/** A plate sweeps over half the frame, and the lyric changes colour exactly where its edge crosses it. */
export const splitScreen = layout({
  name: '二分割',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.9,
  fits: (n) => n <= 14,
  emph: 1.6,
  enterBias: { wipe: 1.5, slice: 1.4, stretch: 1.2 },
  busy: true,
  treat: false,

  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    split: isPort(input) ? rng.pick(['h', 'diag', 'h']) : rng.pick(['v', 'diag', 'v', 'h']),
    plate: rng.pick(['fg', 'accent', 'fg']),
    side: rng.pick([1, -1]), // the plate covers the right or lower half, or the other one
    tilt: rng.range(12, 22), // degrees that a diagonal leans
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, split, side, tilt } = cut.params
    const offPlate = contrast(sc.fg, sc.bg) > 2 ? sc.fg : textOnPlateTwoTone(sc.bg, sc)
    const wanted = sc[cut.params.plate]
    const lost = textOnPlateTwoTone(wanted, sc) === offPlate || contrast(wanted, sc.bg) < 1.6
    const plate = lost ? sc.fg : wanted
    const onPlate = textOnPlateTwoTone(plate, sc)

    const swept = E.outExpo(ramp(lt, 0, 0.5)) * (1 - E.inExpo(pOut))
    const lean = split === 'diag' ? (Math.tan(tilt * DEG) * H) / 2 : 0
    const halves = sidesOfSplit(env, split, lean, side * (1 - swept))
    const [free, covered] = side > 0 ? halves : halves.reverse()
    if (swept > 0) env.poly(covered, plate, 1, false)

    const set = { text: brk(cut.text, isPort(env) ? 5 : 10), font, track: 0.02, lead: 1.08 }
    const level = split === 'h'
    const lyric = fitted(
      { ...set, x: W / 2, y: H / 2 },
      0.86 * W,
      (level ? 0.36 : 0.42) * H,
      0.3 * shortSide(env),
    )
    if (level && !lyric.text.includes('\n')) lyric.y += 0.04 * lyric.size
    const block = restBox(lyric)

    const brush = furniture(env, { size: 0.9 * smallSize(env), track: 0.15 })
    const alpha = presence(env, E.outCubic, 0.4, 0.25)
    /** The lyric and a caption as one half shows them. The captions stand in opposite corners. */
    const drawHalf = (plated: boolean) =>
      clippedTo(ctx, plated ? covered : free, () => {
        const color = plated ? onPlate : offPlate
        const shown = mainDraw(env, { ...lyric, color, plate: plated ? plate : undefined })
        const copy = plated ? (nonLatinReading(cut.text) ?? fmtTime(cut.start)) : `No.${lineNo(cut)}`
        const plateOnLeft = side < 0
        const left = plated ? plateOnLeft : !plateOnLeft
        const top = level ? left : !plated
        const print = { align: left ? 'left' : 'right', color: plated ? color : sc.sub, alpha } as const
        brush.label(brush.shortened(copy, 0.42 * W), (left ? 0.05 : 0.95) * W, (top ? 0.07 : 0.93) * H, print)
        return shown
      })
    const shown = drawHalf(false)
    return (env.pass === 'main' && swept > 0 ? unionBB(shown, drawHalf(true)) : shown) ?? block
  },
})
