/** The lyric on what music came on: a record and its sleeve, a cassette's label. */
import type { BBox, DrawEnv } from '../../contract'
import { clamp, contrast, DEG, E, fmtTime, lerp, lum, mix, rgba, TAU } from '../../core'
import {
  type Brush,
  box,
  boxAbout,
  clipped,
  conic,
  furniture,
  isPort,
  lineNo,
  miAt,
  nonLatinReading,
  pivoted,
  placed,
  plateCol,
  plateHold,
  pointAt,
  presence,
  type Rect,
  ramp,
  ray,
  restBox,
  shortSide,
  smallSize,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { measure } from '../../text'
import { darkestOf, faintEdge, fittedLines, layFlat, lightestOf, paperOf } from './kit'

interface Vinyl {
  x: number
  y: number
  r: number
  /** Turned by so many degrees: only its label shows it. */
  angle: number
  label: string
  /** Runs around the label. */
  text: string
  /** The label is large, for the lyric stands on it. */
  big?: boolean
}

/** A record: grooves, a sheen that stays where the light is, and a label with text around its rim. */
const drawRecord = (env: DrawEnv, brush: Brush, { x, y, r, angle, label, text, big }: Vinyl) => {
  const { ctx, sc, pass } = env
  if (pass !== 'main') return
  const light = lightestOf(sc)
  const vinyl = lum(sc.bg) < 0.3 ? mix(darkestOf(sc), light, 0.1) : darkestOf(sc)
  const fine = Math.max(1, 0.004 * r)
  brush.dots([[x, y, r]], vinyl)
  brush.rings(
    Array.from({ length: 16 }, (_, i) => [x, y, r * (0.42 + (0.55 * i) / 15)] as const),
    light,
    fine,
    0.1,
  )
  const shine = (a: number) => rgba(light, a)
  const sheen = conic(ctx, -0.6, x, y, [
    [0, shine(0)],
    [0.08, shine(0.16)],
    [0.16, shine(0)],
    [0.5, shine(0)],
    [0.58, shine(0.12)],
    [0.66, shine(0)],
    [1, shine(0)],
  ])
  if (sheen) {
    ctx.globalAlpha = brush.a
    ctx.fillStyle = sheen
    ctx.beginPath()
    ctx.arc(x, y, 0.98 * r, 0, TAU)
    ctx.arc(x, y, 0.4 * r, 0, TAU, true)
    ctx.fill()
    ctx.globalAlpha = 1
  }

  const labelR = (big ? 0.5 : 0.36) * r
  const color = textOnPlate(label, sc)
  brush.dots([[x, y, labelR]], label)
  brush.arcs([[x, y, 0.7 * labelR, 20 + angle, 160 + angle]], color, fine, 0.6)
  const print = { text, size: 0.034 * r, track: 0.25, align: 'center', color, alpha: 0.9 } as const
  const rim = 0.84 * labelR
  brush.label(text, x, y, {
    ...print,
    charFn(_i, g) {
      const turn = g.x / rim / DEG + angle
      const [dx, dy] = pointAt(-g.x, -g.y, turn - 90, rim)
      return { dx, dy, rot: turn }
    },
  })
  brush.dots([[x, y, 0.022 * r]], sc.bg)
}

type Single = {
  font: string
  variant: string
  side: string
  rpm: string
  sleeve: string
  cat: number
  arm: boolean
}

/** Seconds until a sleeve has glided in, and until the lyric on it begins. */
const [GLIDES, ON_SLEEVE_AT] = [0.45, 0.22]

/** Seconds until a record on its own has come to rest. */
const spinOf = ({ cut }: DrawEnv): number => Math.max(0.5, cut.inDur + 0.35)

/** The colour of the record's label, and the text around it. */
const labelOf = ({ cut, sc }: DrawEnv<Single>) => ({
  label: plateCol([sc.accent, sc.accent2, sc.fg], sc, darkestOf(sc), 1.5),
  text: `SIDE ${cut.params.side}  ·  ${cut.params.rpm} RPM  ·  No.${lineNo(cut)}  ·  `.repeat(2),
})

/** The tone arm swings in, to the right of a record of the radius r. */
const drawArm = (env: DrawEnv, brush: Brush, r: number) => {
  const { W, H, sc } = env
  const pivot = [W / 2 + 1.02 * r, H / 2 - 0.92 * r] as const
  const [x, y] = pointAt(...pivot, 32 + 30 * presence(env, E.inOutCubic, 0.7, 0.2), 1.05 * r)
  brush.segs([[...pivot, x, y]], sc.sub, Math.max(3, 0.02 * r))
  brush.rects([[x - 0.035 * r, y - 0.035 * r, 0.07 * r, 0.07 * r]], sc.fg)
  brush.dots([[...pivot, 0.06 * r]], sc.sub)
}

/** The record fills the frame and spins down to rest, the lyric on its label. */
const drawOnLabel = (env: DrawEnv<Single>): BBox | null => {
  const { ctx, W, H, cut, sc, lt, pOut } = env
  const { font, arm } = cut.params
  const { label, text } = labelOf(env)
  const [x, y, r] = [W / 2, H / 2, 0.44 * shortSide(env)]
  const brush = furniture(env).fainter(E.outCubic(ramp(lt, 0, 0.3)) * (1 - ramp(pOut, 0.6, 0.4)))
  const angle = 540 * (1 - E.outCubic(ramp(lt, 0, spinOf(env)))) - 300 * E.inCubic(pOut)
  const set = { text: cut.text, font, lead: 1.1, color: textOnPlate(label, sc), plain: true, noHold: true }
  const lyric = fittedLines(set, 0.65 * r, 0.4 * r, 2, 0.275 * r)
  const shown = pivoted(ctx, [x, y], 0, lerp(0.9, 1, E.outCubic(ramp(lt, 0, 0.4))), () => {
    drawRecord(env, brush, { x, y, r, angle, label, text, big: true })
    if (arm) drawArm(env, brush, r)
    return placed(ctx, x, y, angle, 1, () => mainDraw(env, { ...lyric, x: 0, y: 0 }))
  })
  return shown && boxAbout(x, y, r, r)
}

/**
 * What a sleeve says within its margins: side and catalogue number over a rule, the lyric over its reading.
 */
const printSleeve = (env: DrawEnv<Single>, [x, y, size]: Rect, plate: string): BBox | null => {
  const color = textOnPlate(plate, env.sc)
  const { cut } = env
  const { font, side, cat } = cut.params
  const small = smallSize(env)
  const margin = 0.07 * size
  const [left, top, right, bottom] = [x + margin, y + margin, x + size - margin, y + size - margin]
  const brush = furniture(env, { size: 0.9 * small, track: 0.2, color })
  const alpha = presence(env, E.outCubic, 0.4, 0.15)
  const ruleY = top + 1.3 * small
  const reading = nonLatinReading(cut.text)?.slice(0, 26) ?? fmtTime(cut.start)
  brush.label(`SIDE ${side}`, left, top + 0.3 * small, { alpha })
  brush.label(`TSK-${cat}`, right, top + 0.3 * small, { alpha, align: 'right' })
  brush.segs(
    [[left, ruleY, lerp(left, right, alpha), ruleY]],
    color,
    Math.max(1, 0.0015 * shortSide(env)),
    0.8,
  )
  brush.label(reading, left, bottom, { size: 0.8 * small, track: 0.15, alpha: 0.8 * alpha })

  const set = { text: cut.text, font, lead: 1.05, track: 0.01, color, plate, align: 'left' } as const
  const lyric = { ...fittedLines(set, right - left, 0.52 * size, 4, 0.3 * size), x: left, y: 0 }
  const lyricY = bottom - 1.6 * small - restBox(lyric).h / 2
  return mainDraw(env, { ...lyric, y: lyricY, noHold: plateHold(env), mi: miAt(env, ON_SLEEVE_AT) })
}

/** The sleeve glides in, and the record slides half out of it. */
const drawInSleeve = (env: DrawEnv<Single>): BBox => {
  const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
  const port = isPort(env)
  const size = port ? Math.min(0.74 * W, 0.4 * H) : Math.min(0.74 * H, 0.42 * W)
  const arrived = E.outExpo(ramp(lt, 0, GLIDES))
  const slid = E.inOutCubic(ramp(lt, 0.25, 0.7)) * (1 - E.inOutCubic(pOut))
  const brush = furniture(env).fainter(clamp(2 * arrived) * (1 - ramp(pOut, 0.5, 0.5)))
  const away = (1 - arrived) * 0.25 * size
  const [x, y] = port ? [W / 2, H / 2 - 0.28 * size + away] : [W / 2 - 0.28 * size + away, H / 2]
  const out = 0.56 * slid * size
  const record = { x: port ? x : x + out, y: port ? y + out : y, r: 0.47 * size, angle: 120 * ltb }
  // Only what is out of the sleeve: the rest would show through as it fades.
  const [edgeX, edgeY] = port ? [x - size, y + size / 2] : [x + size / 2, y - size]
  clipped(ctx, edgeX, edgeY, 2 * size, 2 * size, () => drawRecord(env, brush, { ...record, ...labelOf(env) }))

  const colours: Record<string, string> = {
    card: paperOf(sc).fill,
    accent: plateCol([sc.accent, sc.ink], sc),
    ink: plateCol([sc.ink, sc.fg], sc),
  }
  const colour = colours[cut.params.sleeve]
  const sleeve: Rect = [x - size / 2, y - size / 2, size, size]
  const edge = faintEdge(colour, sc, 1.4)
  layFlat(env, brush, sleeve, colour, 0.015 * shortSide(env))
  if (edge) brush.frames([sleeve], edge, 1.5)
  return printSleeve(env, sleeve, colour) ?? boxAbout(x, y, size, size)
}

/**
 * A record slides half out of the sleeve that has the lyric on it, or spins down to rest with it on its
 * label.
 */
export const vinyl = layout<Single>({
  name: 'レコード',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.8,
  fits: (n) => n <= 16,
  treat: 'safe',
  enterBias: { blur: 1.3, zoom: 1.2, spin: 0.4 },

  plan: (rng, { n }, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    variant: n <= 6 ? rng.pick(['sleeve', 'label']) : 'sleeve',
    side: rng.pick(['A', 'B']),
    rpm: rng.pick(['33⅓', '45']),
    sleeve: rng.pick(['ink', 'accent', 'card']),
    cat: rng.int(100, 9999), // the catalogue number
    arm: rng.chance(0.7), // the tone arm beside a record on its own
  }),

  buildUp: (env) =>
    env.cut.params.variant === 'label' ? spinOf(env) : Math.max(GLIDES, ON_SLEEVE_AT + env.cut.inDur),

  render: (env) => (env.cut.params.variant === 'label' ? drawOnLabel(env) : drawInSleeve(env)),
})

/** Seconds until a cassette has risen into place, and until the writing on it begins. */
const RISES = 0.5
const WRITTEN_AT = 0.28

/** A hub of a cassette with its six teeth, and the tape wound on it. */
const drawReel = (
  brush: Brush,
  [x, y, unit]: readonly [number, number, number],
  wound: number,
  spin: number,
  [tape, hub, teeth]: string[],
) => {
  brush.dots([[x, y, wound * unit]], tape)
  brush.dots([[x, y, 0.5 * unit]], hub)
  const spokes = [0, 60, 120, 180, 240, 300].map((turn) => ray(x, y, spin + turn, 0.2 * unit, 0.46 * unit))
  brush.segs(spokes, teeth, Math.max(2, 0.08 * unit))
}

type Tape = { font: string; shell: string; band: string; side: string; tilt: number; len: string }

/**
 * A cassette about the origin: its measures, and the colours of its shell, its label and the print on that.
 */
const tapeOf = (env: DrawEnv<Tape>) => {
  const { W, H, cut, sc } = env
  const { shell } = cut.params
  const w = isPort(env) ? 0.92 * W : Math.min(0.66 * W, 0.8 * H * 1.58)
  const clear = shell === 'clear'
  const body = clear ? sc.bg : plateCol(shell === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.fg], sc)
  const white = paperOf(sc).fill
  const paper = contrast(white, body) > 1.3 ? white : plateCol([sc.bg, sc.fg], sc, body, 1.5)
  return { w, h: w / 1.58, clear, body, paper, ink: textOnPlate(paper, sc) }
}
type Cassette = ReturnType<typeof tapeOf>

/** The shell with its five screws. */
const drawShell = (env: DrawEnv, brush: Brush, { w, h, clear, body }: Cassette) => {
  const { sc } = env
  const short = shortSide(env)
  const line = clear ? sc.fg : mix(body, textOnPlate(body, sc), 0.3)
  const housing: Rect = [-w / 2, -h / 2, w, h, 0.05 * h]
  layFlat(env, brush, housing, body, 0.015 * short)
  if (clear) brush.frames([housing], sc.fg, Math.max(2, 0.003 * short))
  const [sx, sy] = [w / 2 - 0.07 * h, 0.43 * h]
  const screws = [
    [-sx, -sy],
    [sx, -sy],
    [-sx, sy],
    [sx, sy],
    [0, 0.4 * h],
  ].map(([x, y]) => [x, y, 0.022 * h] as const)
  brush.rings(screws, line, Math.max(1, 0.0015 * short))
}

/** The label with its band, side and length. Answers with the line to write on, and its own height. */
const drawLabel = (env: DrawEnv<Tape>, brush: Brush, { w, h, paper, ink }: Cassette) => {
  const { cut, sc } = env
  const { band, side, len } = cut.params
  const short = shortSide(env)
  const [x, y, wide, high] = [-0.44 * w, -0.42 * h, 0.88 * w, 0.62 * h]
  brush.rects([[x, y, wide, high, 0.02 * h]], paper)
  if (band === 'stripe') {
    const second = plateCol([sc.accent2, sc.ink], sc, paper, 1.4)
    brush.rects([[x, y + 0.62 * high, wide, 0.06 * high]], plateCol([sc.accent], sc, paper, 1.4))
    brush.rects([[x, y + 0.7 * high, wide, 0.06 * high]], second)
  } else {
    const wanted = band === 'ink' ? [sc.ink, sc.fg] : [sc.accent, sc.accent2, sc.ink]
    const colour = plateCol(wanted, sc, paper, band === 'ink' ? 2 : 1.6)
    brush.rects([[x, y + 0.62 * high, wide, 0.12 * high]], colour)
  }
  const square = 0.3 * high
  const [squareX, squareY] = [x + 0.03 * wide, y + 0.08 * high]
  const letter = {
    font: 'gothic_black',
    size: 0.78 * square,
    track: 0,
    align: 'center',
    color: paper,
  } as const
  brush.rects([[squareX, squareY, square, square]], ink)
  brush.label(side, squareX + square / 2, squareY + square / 2, letter)
  const [footY, print] = [y + 0.9 * high, { color: ink, alpha: 0.8 }]
  brush.label(`${len}  NR`, x + 0.03 * wide, footY, print)
  brush.label(`No.${lineNo(cut)}`, x + 0.97 * wide, footY, { ...print, align: 'right' })
  const [lineX, lineY, lineW] = [x + 0.06 * wide + square, y + 0.5 * high, 0.9 * wide - square]
  brush.segs([[lineX, lineY, lineX + lineW, lineY]], ink, Math.max(1, 0.0012 * short), 0.35)
  return { lineX, lineY, lineW, high }
}

/** The window, in which the reels turn; faster as the cassette leaves. */
const drawWindow = ({ sc, ltb, pOut }: DrawEnv, brush: Brush, { w, h, body, paper, ink }: Cassette) => {
  const windowY = -0.06 * h
  brush.rects([[-0.3 * w, windowY, 0.6 * w, 0.24 * h, 0.12 * h]], mix(body, darkestOf(sc), 0.35))
  const spin = 200 * ltb * (1 + 3 * E.inCubic(pOut))
  const colours = [mix(darkestOf(sc), body, 0.2), paper, ink]
  drawReel(brush, [-0.19 * w, windowY + 0.12 * h, 0.1 * h], 1.05, spin, colours)
  drawReel(brush, [0.19 * w, windowY + 0.12 * h, 0.1 * h], 0.75, spin, colours)
}

/** The lyric is written by hand on the label of a cassette, whose reels turn in their window. */
export const cassette = layout<Tape>({
  name: 'カセット',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.8,
  fits: (n) => n <= 16,
  portrait: 0.7,
  treat: 'safe',
  enterBias: { type: 1.6, wipe: 1.3, cut: 1.2 },

  plan: (rng, _input, style) => ({
    font: rng.chance(0.55) ? 'klee' : rng.pick(fontsOf(style, ['body', 'display'])),
    shell: rng.pick(['ink', 'accent', 'clear']),
    band: rng.pick(['accent', 'ink', 'stripe']), // on the label
    side: rng.pick(['A', 'B']),
    tilt: rng.range(-4, 4),
    len: rng.pick(['C-46', 'C-60', 'C-90']),
  }),

  buildUp: ({ cut }) => Math.max(RISES, WRITTEN_AT + cut.inDur),

  render(env) {
    const { ctx, W, H, cut, lt, pOut } = env
    const { font, tilt } = cut.params
    const tape = tapeOf(env)
    const { w, h, ink, paper } = tape
    const arrived = E.outCubic(ramp(lt, 0, RISES))
    const gone = E.inCubic(pOut)
    const brush = furniture(env, { size: 0.75 * smallSize(env), track: 0.2 }).fainter(
      clamp(2 * arrived) * (1 - gone),
    )
    if (brush.a < 0.01) return null
    const cy = H / 2 + 0.6 * H * (1 - arrived) + 0.15 * H * gone

    const shown = placed(ctx, W / 2, cy, tilt * (1 - gone) + 12 * (1 - arrived), 1, () => {
      drawShell(env, brush, tape)
      const { lineX, lineY, lineW, high } = drawLabel(env, brush, tape)
      drawWindow(env, brush, tape)

      const set = { text: cut.text, font, lead: 1.05, color: ink, plate: paper, align: 'left' } as const
      const block = fittedLines(set, lineW, 0.46 * high, 2, 0.32 * high)
      const { h: blockH } = measure({ ...block, x: 0, y: 0 })
      const written = { x: lineX + 0.1 * block.size, y: lineY - blockH / 2 - 0.08 * block.size, rot: -1.2 }
      return mainDraw(env, { ...block, ...written, noHold: plateHold(env), mi: miAt(env, WRITTEN_AT) })
    })
    return shown && box((W - w) / 2, cy - h / 2, (W + w) / 2, cy + h / 2)
  },
})
