/** The lyric on what was found afterwards: a poster, a file, a photograph. */
import type { Cut, DrawEnv, Point, Scheme } from '../../contract'
import { clamp, DEG, E, fitContrast, h, lerp, mix, noise1, r, rgba, rr, sum } from '../../core'
import {
  type Brush,
  boxAbout,
  clipped,
  darkOf,
  faded,
  fastRow,
  fitted,
  flat,
  furniture,
  glow,
  isDark,
  isPort,
  lightOf,
  part,
  placed,
  pointAt,
  presence,
  type Rect,
  ramp,
  remaining,
  type Segment,
  shortSide,
  styleFont,
  textOnPlate,
  turned,
  vgrad,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { measure } from '../../text'
import { fakeDate, fakeTime, handOf, inLines } from './kit'

/** A portrait of nobody: head and shoulders against a wall, and no face. */
const drawPortrait = (env: DrawEnv, brush: Brush, [x, y, w, high]: Rect, paper: string, ink: string) => {
  const figure = mix(ink, paper, 0.05)
  const middle = x + w / 2
  const shoulders = [
    [0.42, 1],
    [0.36, 0.76],
    [0.12, 0.66],
    [-0.12, 0.66],
    [-0.36, 0.76],
    [-0.42, 1],
  ].map(([aside, down]): Point => [middle + aside * w, y + down * high])
  brush.rects([[x, y, w, high]], mix(ink, paper, 0.25))
  brush.dots([[middle, y + 0.42 * high, 0.2 * w]], figure)
  env.blob(shoulders, figure, brush.a, false)
  const sheen = vgrad(env.ctx, y, y + high, [
    [0, rgba(paper, 0.28)],
    [0.5, rgba(paper, 0)],
    [1, rgba(paper, 0.18)],
  ])
  env.rect(x, y, w, high, sheen, brush.a, false)
}

/** Seven slips with a number to call, along a poster's foot. Some have been torn off. */
const drawSlips = (env: DrawEnv, brush: Brush, [x, y, w, high]: Rect, torn: number, edge: string) => {
  const { seed } = env.cut
  const slip = w / 7
  const cuts: Segment[] = [[x, y, x + w, y]]
  const call = `TEL 0${(h(seed, 7) % 90) + 10}-${(h(seed, 8) % 9000) + 1000}`
  for (let k = 0; k < 7; k++) {
    if (h(seed, k, 61) % 7 < torn) continue
    const left = x + k * slip
    cuts.push([left, y, left, y + high])
    placed(env.ctx, left + slip / 2, y + high / 2, -90, 1, () =>
      brush.label(call, 0, 0, { size: Math.min(0.42 * slip, 0.1 * high), track: 0, alpha: 0.8 }),
    )
  }
  brush.segs(cuts, edge, Math.max(1, 0.001 * shortSide(env)))
}

/** Stains of twelve corners here and there on a sheet. */
const drawStains = (env: DrawEnv, [x, y, w, high]: Rect, count: number, colour: string, a: number) => {
  const { seed } = env.cut
  for (let k = 0; k < count; k++) {
    const size = w * rr(0.05, 0.12, seed, k, 3)
    const [cx, cy] = [x + w * rr(0.22, 0.78, seed, k, 1), y + high * rr(0.2, 0.8, seed, k, 2)]
    const stain = Array.from({ length: 12 }, (_, i): Point => {
      const [dx, dy] = pointAt(0, 0, 30 * i, size * (0.7 + 0.5 * r(seed, k, i, 4)))
      return [cx + dx, cy + 0.8 * dy]
    })
    env.blob(stain, colour, a, false)
  }
}

/** Two strips of tape across the upper corners of a sheet that is w wide. */
const drawTapes = ({ ctx }: DrawEnv, brush: Brush, w: number, y: number, colour: string) => {
  for (const side of [-1, 1]) {
    placed(ctx, side * 0.4 * w, y, side * 28, 1, () =>
      brush.rects([[-0.1 * w, -0.03 * w, 0.2 * w, 0.06 * w]], colour, 0.7),
    )
  }
}

/** When they were last seen, and under that the beginning of the line. */
const drawLastSeen = ({ cut, st }: DrawEnv, brush: Brush, y: number, size: number) => {
  const seen = `LAST SEEN ${fakeDate(cut.seed, '.')}  ${fakeTime(cut.seed).slice(0, 5)}`
  const line = [...flat(cut.lineText || cut.text)]
  const words = line.length > 22 ? `${line.slice(0, 21).join('')}…` : line.join('')
  brush.label(seen, 0, y, { size, track: 0.06, alpha: 0.85 })
  brush.label(words, 0, y + 1.7 * size, {
    font: styleFont(st, 'body'),
    size: 1.05 * size,
    track: 0.05,
    alpha: 0.7,
  })
}

/** A poster for somebody missing, with a photograph that has no face. The lyric is the name. */
export const hrMissing = layout({
  name: '尋ね人',
  tags: ['horror', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fontH: rng.pick(fontsOf(style, ['display'])), // of the headline
    ang: rng.range(-3.5, 3.5), // degrees
    off: rng.range(-0.06, 0.06), // from the middle, × W
    torn: rng.int(1, 3), // of seven slips
    stains: rng.int(1, 3),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { font, fontH, ang, off, torn, stains } = cut.params
    const landed = E.outBack(lt / 0.3, 1.3)
    if (landed <= 0) return null
    const scale = 1.06 - 0.06 * landed
    const tall = isPort(env)
    const short = shortSide(env)
    const high = 0.9 * H
    const w = Math.min((tall ? 0.86 : 0.5) * W, 0.72 * high)
    const [x, y] = [(0.5 + (tall ? 0.3 : 1) * off) * W, H / 2]
    const [left, top] = [-w / 2, -high / 2]
    const photoH = Math.min(1.18 * 0.52 * w, 0.385 * high) // a wide frame has less room below it
    const photoW = photoH / 1.18
    const foot = top + 0.17 * high + photoH

    const paper = isDark(sc.bg) ? mix(lightOf(sc), sc.sub, 0.12) : mix(sc.bg, '#ffffff', 0.62)
    const ink = textOnPlate(paper, sc, 2.6)
    const brush = furniture(env, { align: 'center', color: ink }).fainter(remaining(env))
    placed(ctx, x, y, ang, scale, () => {
      brush.rects([[left + 0.012 * short, top + 0.016 * short, w, high]], '#000000', 0.25)
      brush.rects([[left, top, w, high]], paper)
      drawStains(env, [left, top, w, high], stains, mix(paper, sc.sub, 0.35), 0.35 * brush.a)
      const headline = fitted({ text: 'MISSING', font: fontH, sx: 0.92, track: 0.08 }, 0.88 * w, 0.15 * w)
      brush.label(headline.text, 0, top + 0.09 * high, {
        ...headline,
        color: fitContrast(sc.accent, paper, 2.4),
      })
      drawPortrait(env, brush, [-photoW / 2, foot - photoH, photoW, photoH], paper, ink)
      drawTapes(env, brush, w, top + 0.005 * high, mix(paper, sc.sub, 0.25))
      drawLastSeen(env, brush, foot + 0.24 * high, 0.034 * w)
      drawSlips(env, brush, [left, top + 0.86 * high, w, 0.14 * high], torn, mix(paper, ink, 0.4))
    })

    const set = {
      text: inLines(cut.text, tall ? 6 : 7),
      font,
      track: 0.04,
      lead: 1.1,
      color: ink,
      plate: paper,
    }
    const name = fitted({ ...set, rot: ang }, 0.86 * w, 0.13 * high, 0.16 * w)
    const [dx, dy] = turned(0, (foot + 0.1 * high) * scale, ang)
    const shown = mainDraw(env, { ...name, size: name.size * scale, x: x + dx, y: y + dy })
    return shown ?? boxAbout(x, y, w, high)
  },
})

/** A row of small type, blacked out but for a few gaps. It comes from the left, as far as `there`. */
const drawBlackedOut = (
  env: DrawEnv,
  brush: Brush,
  row: number,
  y: number,
  w: number,
  leak: number,
  there: number,
) => {
  const { ctx, W, cut, sc, st } = env
  const { seed } = cut
  const size = fileSize(env)
  const x0 = (W - w) / 2
  const length = w * (row % 5 === 4 ? rr(0.3, 0.6, seed, row, 2) : rr(0.85, 1, seed, row, 2))
  const text = `${flat(cut.lineText || cut.text)}　`.repeat(6)
  clipped(ctx, x0, y - size, length, 2 * size, () => {
    const print = { font: styleFont(st, 'body'), size, track: 0.05, color: sc.sub }
    fastRow(env, { ...print, text, x: x0, y, alpha: 0.6 * there })
  })
  const bars: Rect[] = []
  for (let x = x0; x < x0 + length; ) {
    const chance = (salt: number) => r(seed, row, Math.round(x), salt)
    const bar = w * lerp(0.08, 0.35, chance(3))
    if (chance(5) > leak) bars.push([x, y - 0.62 * size, Math.min(bar, x0 + length - x) * there, 1.24 * size])
    x += bar + size * lerp(0.4, 2.4, chance(4))
  }
  brush.rects(bars, blackOf(sc))
}

const fileSize = (env: DrawEnv) => clamp(0.028 * shortSide(env), 12, 34)
const blackOf = ({ fg, bg }: Scheme) => mix(fg, bg, 0.08)

/** A rubber stamp comes down at (x, y), which is its right end. */
const drawClassified = (env: DrawEnv, brush: Brush, x: number, y: number, turn: number, pressed: number) => {
  const { accent } = env.sc
  const size = 1.6 * fileSize(env)
  const alpha = 0.85 * Math.min(1, 2 * pressed)
  const print = { size, track: 0.2, align: 'center', color: accent, alpha } as const
  const w = brush.widthOf('CLASSIFIED', print)
  placed(env.ctx, x - 0.55 * w, y, turn, 1.6 - 0.6 * E.outCubic(pressed), () => {
    const frame = [-(w + size) / 2, -0.9 * size, w + size, 1.8 * size, 0.2 * size] as const
    brush.frames([frame], accent, Math.max(2, 0.1 * size), alpha)
    brush.label('CLASSIFIED', 0, 0, print)
  })
}

/** The two tugs at the lyric's bar, between which it catches: when each begins, and how long it takes. */
const tugsOf = ({ inDur, dur }: Cut) => {
  const first = { from: 0.3 * inDur, length: 0.25, share: 0.35 }
  return [first, { from: first.from + first.length + 0.08 * dur, length: 0.3, share: 0.65 }]
}

/**
 * A page out of a secret file, all blacked out but for the lyric: its bar is pulled off, and catches halfway.
 */
export const hrRedacted = layout({
  name: '黒塗り文書',
  tags: ['horror', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 20,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'body', 'mono'])),
    row: rng.range(0.42, 0.58), // of the lyric, × H
    stamp: rng.chance(0.75),
    stampAng: rng.range(-14, -6), // degrees
    leak: rng.range(0.1, 0.25), // of the bars are missing
  }),

  buildUp: ({ cut }) => Math.max(cut.inDur, ...tugsOf(cut).map(({ from, length }) => from + length)),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pace } = env
    const { font, row, stamp, stampAng, leak } = cut.params
    const { seed, dur } = cut
    const tall = isPort(env)
    const arrived = E.outCubic(ramp(lt, 0, 0.25))
    const x0 = (tall ? 0.08 : 0.12) * W
    const w = W - 2 * x0
    const small = fileSize(env)
    const brush = furniture(env, { track: 0.08 }).fainter(remaining(env))

    const file = `FILE No. ${(h(seed, 1) % 9000) + 1000}   ${fakeDate(seed, '.')}`
    const rule = 0.08 * H + small
    brush.label(file, x0, 0.08 * H, { size: 0.8 * small, alpha: arrived })
    brush.segs([[x0, rule, x0 + w * arrived, rule]], sc.sub, Math.max(1, 0.0012 * shortSide(env)), 0.6)

    const text = inLines(cut.text, tall ? 7 : 16)
    const set = { text, font, track: 0.06, lead: 1.3, align: 'left', color: sc.fg } as const
    const lyric = fitted({ ...set, x: x0, y: row * H }, w, 0.24 * H, Math.min(0.1 * H, 3.4 * small))
    const { size, y } = lyric
    const block = measure(lyric)

    const pitch = 2.1 * small
    const clear = 0.65 * size * text.split('\n').length + 0.7 * pitch // the lyric's own band
    const rows = Math.floor((0.7 * H) / pitch)
    for (let k = 0; env.pass === 'main' && k < rows; k++) {
      const at = 0.15 * H + k * pitch
      const there = clamp((ltb - 0.025 * k) / 0.2) * remaining(env)
      if (there && Math.abs(at - y) >= clear) drawBlackedOut(env, brush, k, at, w, leak, there)
    }

    const shown = mainDraw(env, lyric)
    const off = sum(tugsOf(cut).map(({ from, length, share }) => share * E.inOutCubic((lt - from) / length)))
    const full = block.w + 0.4 * size
    const [barX, barY] = [x0 - 0.2 * size + full * off, y - block.h / 2 - 0.12 * size]
    furniture(env).rects([[barX, barY, full * (1 - off), block.h + 0.24 * size]], blackOf(sc), arrived)

    const pressed = clamp((lt / pace - 0.45 * dur) / 0.12)
    if (stamp && pressed) drawClassified(env, brush, W - x0, 0.8 * H, stampAng, pressed)
    return shown
  },
})

/** An arrow in a bow from one point to another: written from there back, as far as `e`, and then its head. */
const drawArrow = (env: DrawEnv, to: Point, from: Point, bow: Point, e: number) => {
  const short = shortSide(env)
  const arrow = Array.from({ length: 17 }, (_, i): Point => {
    const k = i / 16
    const at = (axis: 0 | 1) => lerp(from[axis], to[axis], k) + 2 * k * (1 - k) * bow[axis]
    return [at(0), at(1)]
  })
  const strokes: Point[][] = [part(arrow, 0, e)]
  const [x, y] = arrow[14]
  const way = Math.atan2(to[1] - y, to[0] - x)
  for (const turn of e > 0.95 ? [-2.6, 2.6] : [])
    strokes.push([to, pointAt(...to, (way + turn) / DEG, 0.03 * short)])
  furniture(env).strokes(strokes, env.sc.accent, Math.max(2, 0.004 * short), 0.9)
}

/** A loop by hand about somebody of that size, a little over once round and ever wider; as far as `e`. */
const drawMarkerLoop = (env: DrawEnv, [x, y]: Point, size: number, e: number) => {
  const ring = Array.from({ length: 47 }, (_, i): Point => {
    const turns = i / 40
    const far = 1.5 * size * (1 + 0.12 * noise1(0.3 * i, env.cut.seed) + 0.08 * turns)
    const [dx, dy] = pointAt(0, 0, 360 * turns - 1.2 / DEG, far)
    return [x + 0.8 * dx, y + dy]
  })
  env.polyPartial(ring, e, env.sc.accent, Math.max(2, 0.005 * shortSide(env)), 0.95, false)
}

/** The picture's size, and where somebody of a `size` stands in it, from its middle. */
type Photograph = { w: number; high: number; figure: Point; size: number }

/** A print about the origin, where a room develops: perhaps a window, the floor, a pale figure, the date. */
const drawPhotograph = (env: DrawEnv, { w, high, figure, size }: Photograph, win: boolean) => {
  const { ctx, cut, sc, lt } = env
  const { seed, dur } = cut
  const short = shortSide(env)
  const [x0, y0] = [-w / 2, -high / 2]
  const developed = E.inOutSine(lt / Math.max(0.6, 0.35 * dur))
  const paper = mix(lightOf(sc), sc.sub, 0.1)
  const image = mix(darkOf(sc), '#000000', 0.35)
  const brush = furniture(env).fainter(presence(env, E.outCubic, 0.3))

  const rim = 0.018 * short
  const shadow: Rect = [x0 - rim + 0.01 * short, y0 - rim + 0.012 * short, w + 2 * rim, high + 3 * rim]
  brush.rects([shadow], '#000000', 0.25)
  brush.rects([[x0 - rim, y0 - rim, w + 2 * rim, high + 3.2 * rim]], paper)
  brush.rects([[x0, y0, w, high]], image)
  if (win) {
    const [from, to, top, sill] = [-0.3 * w, 0, -0.32 * high, 0.13 * high]
    const bars: Segment[] = [
      [(from + to) / 2, top, (from + to) / 2, sill],
      [from, (top + sill) / 2, to, (top + sill) / 2],
    ]
    brush.rects([[from, top, to - from, sill - top]], mix(image, paper, 0.12 * developed))
    brush.segs(bars, image, Math.max(1, 0.004 * short))
  }
  brush.rects([[x0, 0.18 * high, w, 0.32 * high]], mix(image, paper, 0.22 * developed), 0.6)
  if (env.pass === 'main') {
    placed(ctx, ...figure, 0, 1, () => {
      ctx.scale(0.75, 1.25)
      glow(ctx, 0, 0, 1.6 * size, faded(0.55 * developed * brush.a, [0, 1, paper], [1, 0, paper]))
    })
  }
  const stamped = {
    size: 0.055 * high,
    color: fitContrast(sc.accent, image, 3),
    alpha: 0.9 * developed * remaining(env),
  }
  const date = `'${fakeDate(seed, ' ').slice(2)}`
  furniture(env).label(date, w / 2 - 0.05 * high, 0.44 * high, { ...stamped, align: 'right' })
}

/**
 * An old photograph develops, with somebody pale in it. A marker rings them, and the lyric is the note beside
 * it.
 */
export const hrSpiritPhoto = layout({
  name: '心霊写真',
  tags: ['horror', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,

  plan: (rng, _input, style) => ({
    hand: handOf(rng, style),
    ang: rng.range(-5, 5), // degrees
    spot: [rng.range(0.25, 0.75), rng.range(0.3, 0.6)], // where they stand, × the picture's width and height
    win: rng.chance(0.6), // a window
    side: rng.pick([1, -1]), // the picture on the left, or on the right
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { hand, ang, spot, win, side } = cut.params
    const { dur } = cut
    const tall = isPort(env)
    const left = remaining(env)

    const w = tall ? 0.78 * W : Math.min(0.46 * W, 0.86 * 1.25 * H)
    const high = w / 1.25
    const [x, y] = tall ? [W / 2, 0.33 * H] : [(0.5 - 0.2 * side) * W, H / 2]
    const figure: Point = [-w / 2 + spot[0] * w, -high / 2 + spot[1] * high]
    const size = 0.09 * w
    placed(ctx, x, y, ang, 1, () => {
      drawPhotograph(env, { w, high, figure, size }, win)
      drawMarkerLoop(env, figure, size, E.outCubic((lt - 0.3 * dur) / 0.5) * left)
    })

    const set = { text: inLines(cut.text, tall ? 7 : 6), font: hand, track: 0.02, lead: 1.2, color: sc.fg }
    const place = tall ? { x: W / 2, y: 0.75 * H } : { x: (0.5 + 0.26 * side) * W, y: H / 2 }
    const room = tall ? ([0.84 * W, 0.26 * H] as const) : ([0.38 * W, 0.46 * H] as const)
    const note = fitted({ ...set, ...place, rot: -0.4 * ang }, ...room, 0.14 * H)
    const block = measure(note)
    const off: Point = tall ? [1.4 * 0.3, 1.6] : [1.4 * side, 0.3]
    const [dx, dy] = turned(figure[0] + off[0] * size, figure[1] + off[1] * size, ang)
    const from: Point = tall
      ? [note.x, note.y - block.h / 2 - 0.35 * note.size]
      : [note.x - side * (block.w / 2 + 0.35 * note.size), note.y]
    const written = E.outCubic((lt - 0.3 * dur - 0.35) / 0.35) * left
    drawArrow(env, [x + dx, y + dy], from, tall ? [0.1 * W, 0] : [0, -0.1 * H], written)
    return mainDraw(env, note)
  },
})
