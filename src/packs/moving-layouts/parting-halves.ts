/** What parts and closes: the lyric itself, cut along its middle, or a curtain in front of it. */
import type { BBox, Cut, DrawEnv, Point, TextItem } from '../../contract'
import { clamp, E, fmtTime, lerp, mix } from '../../core'
import {
  arrivalOf,
  clipped,
  fitted,
  furniture,
  isDark,
  lineNo,
  mainLines,
  miAt,
  plateCol,
  ramp,
  remaining,
  type Segment,
  shortSide,
  textOnPlate,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'

const CLOSING = { from: 0.04, takes: 0.7 } // seconds

const halvedLines = (env: DrawEnv): string[] => mainLines(env, env.cut.text, 11, 5).split('\n')

/** Every line comes in two halves from either side, which close up over a cut in the accent. */
export const splitHalves = layout({
  name: '上下割り',
  tags: ['graphic', 'glitch', 'editorial'],
  fits: (n) => n >= 1 && n <= 14,
  emph: 1.2,
  enterBias: { cut: 1.8, slice: 0.3, wipe: 0.6 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    variant: rng.pick(['slide', 'slide', 'shear', 'duo']),
    dir: rng.pick([1, -1]),
    line: rng.pick(['full', 'short']),
    gap: rng.pick([0.07, 0.1, 0.13]), // between the halves, × size
  }),

  buildUp(env) {
    const closed = CLOSING.from + 0.7 * CLOSING.takes // the rest is a creep
    return Math.max(closed, arrivalOf(env, 2 * halvedLines(env).length - 1))
  },

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb, pOut } = env
    const { font, variant, dir, line, gap } = cut.params
    const lines = halvedLines(env)
    const set = { text: lines.join('\n'), font, track: 0.04, lead: 1.3 }
    const { size } = fitted(set, 0.84 * W, 0.5 * H, 0.24 * H)
    const closed = E.outExpo(ramp(lt, CLOSING.from, CLOSING.takes))
    const sheared = variant === 'shear' ? 0.14 * size * closed * (1 + 0.25 * Math.sin(1.7 * ltb)) : 0
    const apart = 0.32 * W * (1 - closed) + 0.4 * W * E.inExpo(pOut) + sheared
    const drawn = E.outExpo(ramp(lt, 0.1, 0.6)) * remaining(env)
    const brush = furniture(env)

    const boxes = lines.flatMap((text, i) => {
      const y = H / 2 + (i - (lines.length - 1) / 2) * (1.3 + gap) * size
      const side = i % 2 ? -dir : dir
      const half = (lower: boolean): BBox | null => {
        const move = lower ? 1 : -1
        const middle = y + (move * gap * size) / 2
        const x = W / 2 - move * apart * side
        const color = lower && variant === 'duo' ? sc.accent : sc.fg
        const item: TextItem = {
          text,
          font,
          size,
          track: 0.04,
          x,
          y: middle,
          color,
          mi: 2 * i + (lower ? 1 : 0),
        }
        const top = lower ? middle : middle - 2 * size
        return clipped(ctx, -W, top, 3 * W, 2 * size, () => mainDraw(env, item))
      }
      const shown = [half(false), half(true)]

      const beyond = widthOf({ text, font, size, track: 0.04 }) + 1.4 * size
      const long = line === 'full' ? W : beyond
      const [x0, x1] = [(W - long * drawn) / 2, (W + long * drawn) / 2]
      const width = Math.max(1.5, 0.016 * size)
      if (drawn > 0) brush.segs([[x0, y, x1, y]], sc.accent, width, 1, { ghosts: true })
      const ends = [x0, x1].map((x) => [x, y, 1.6 * width] as const)
      if (drawn > 0 && line === 'short') brush.dots(ends, sc.accent)
      return shown
    })
    return boxes.reduce(unionBB, null)
  },
})

interface Cloth {
  colour: string
  /** For the folds, one darker and one lighter. */
  folds: [string, string]
  pleated: boolean
}

/** A panel of cloth; its folds crowd together as it is drawn aside. */
const drawPanel = (env: DrawEnv, pts: Point[], x0: number, x1: number, bottom: number, cloth: Cloth) => {
  const brush = furniture(env)
  brush.polys([pts], cloth.colour)
  if (!cloth.pleated || x1 - x0 < 4) return
  const width = 3 * Math.max(1, 0.002 * shortSide(env))
  for (const [k, colour] of cloth.folds.entries()) {
    const folds = [1, 3, 5].map((i): Segment => {
      const x = lerp(x0, x1, (i + k) / 7)
      return [x, 0, x, bottom]
    })
    brush.segs(folds, colour, width, 0.55)
  }
}

/** One cloth with a toothed hem rises. Here and below, with `drape` some of it stays in sight. */
const drawRisingCloth = (env: DrawEnv, cloth: Cloth, open: number, drape: boolean) => {
  const { W, H } = env
  const edge = lerp(H + 5, (drape ? 0.1 : -0.05) * H, open)
  const tooth = W / 9
  const dip = Math.min(0.035 * H, Math.max(0, edge) / 2)
  const hem = Array.from({ length: 19 }, (_, i): Point => [W - (i * tooth) / 2, edge + (i % 2 ? dip : 0)])
  const outline: Point[] = [[-5, -5], [W + 5, -5], [W + 5, edge], ...hem, [-5, edge]]
  drawPanel(env, outline, 0, W, Math.max(0, edge), cloth)
}

/** Two plain leaves part upward and downward; the upper one then shows the line's number and time. */
const drawShutter = (env: DrawEnv, colour: string, open: number, drape: boolean) => {
  const { W, H, cut, sc } = env
  const brush = furniture(env, { size: clamp(0.018 * H, 11, 22), track: 0.3, color: textOnPlate(colour, sc) })
  const high = lerp(H / 2, (drape ? 0.12 : -0.02) * H, open)
  brush.rects(
    [
      [-5, -5, W + 10, high + 5],
      [-5, H - high, W + 10, high + 5],
    ],
    colour,
  )
  const said = `${lineNo(cut)} ／ ${fmtTime(cut.start)}`
  if (drape) brush.label(said, 0.05 * W, high / 2, { alpha: clamp(10 * (open - 0.9)) })
}

/** Two cloths are drawn aside, bulging on their way, and are tied back with a band. */
const drawSideCloths = (env: DrawEnv, cloth: Cloth, open: number, drape: boolean) => {
  const { W, H, sc } = env
  const edge = lerp(W / 2, (drape ? 0.075 : -0.02) * W, open)
  const bulge = 0.02 * W * Math.sin(Math.PI * open)
  for (const right of [false, true]) {
    const at = (x: number) => (right ? W - x : x)
    const pts: Point[] = [
      [-5, -5],
      [edge, -5],
      [edge + bulge, H / 2],
      [edge, H + 5],
      [-5, H + 5],
    ]
    const mirrored = pts.map(([x, y]): Point => [at(x), y])
    drawPanel(env, mirrored, right ? W - edge : 0, right ? W : edge, H, cloth)
    const band = [at(edge) - (right ? 2 : 0.012 * W), 0.62 * H, 0.012 * W + 2, 0.018 * H] as const
    const tie = sc.accent === cloth.colour ? sc.fg : sc.accent
    if (drape) furniture(env).rects([band], tie, clamp(2 * (open - 0.5)))
  }
}

/** When the curtain begins to open and how long it takes, and when the lyric begins to come; in seconds. */
const curtainTimes = ({ dur }: Cut) => {
  const [from, takes] = [0.02, clamp(0.16 * dur, 0.22, 0.48)]
  return { from, takes, lyricFrom: from + 0.25 * takes }
}

/** A curtain parts over the lyric, a shutter opens or the curtain rises, and closes again at the end. */
export const curtain = layout({
  name: '幕',
  tags: ['emotional', 'pop', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 16,
  emph: 1.4,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    variant: rng.pick(['side', 'side', 'shutter', 'rise']),
    col: rng.pick(['velvet', 'velvet', 'accent', 'ink']),
    drape: rng.chance(0.7), // it stays partly in sight
    pleats: rng.chance(0.75),
  }),

  buildUp({ cut }) {
    const { from, takes, lyricFrom } = curtainTimes(cut)
    return Math.max(from + 0.7 * takes, lyricFrom + cut.inDur) // by then the cloth is clear of the lyric
  },

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, variant, col, drape, pleats } = cut.params
    const { from, takes, lyricFrom } = curtainTimes(cut)
    const open = E.inOutCubic(ramp(lt, from, takes)) * (1 - E.inOutCubic(pOut))
    const set = { text: mainLines(env, cut.text, 10, 5), font, track: 0.05, lead: 1.15 }
    const look = { x: W / 2, y: H / 2, color: sc.fg, mi: miAt(env, lyricFrom) }
    const room = variant === 'side' && drape ? 0.7 : 0.8
    const lyric = fitted({ ...set, ...look }, room * W, (variant === 'shutter' ? 0.34 : 0.44) * H, 0.2 * H)
    const shown = mainDraw(env, lyric)
    if (env.pass !== 'main') return shown

    const velvet = mix(sc.bg, sc.accent, isDark(sc.bg) ? 0.38 : 0.6)
    const plate = plateCol(col === 'ink' ? [sc.ink, sc.accent] : [sc.accent, sc.ink], sc)
    const colour = col === 'velvet' ? velvet : plate
    const print = textOnPlate(colour, sc)
    const cloth: Cloth = {
      colour,
      folds: [mix(colour, sc.bg, 0.22), mix(colour, print, 0.12)],
      pleated: pleats,
    }
    if (variant === 'rise') drawRisingCloth(env, cloth, open, drape)
    else if (variant === 'shutter') drawShutter(env, colour, open, drape)
    else drawSideCloths(env, cloth, open, drape)
    return shown
  },
})
