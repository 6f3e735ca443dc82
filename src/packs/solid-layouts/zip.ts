/** Cloth with a zip in it. */
import type { Cut, DrawEnv, Point } from '../../contract'
import { clamp, DEG, E, lerp, mix } from '../../core'
import {
  type Brush,
  darkOf,
  fitted,
  flat,
  furniture,
  hasLatin,
  isPort,
  lightOf,
  miAt,
  placedPts,
  plateCol,
  ramp,
  rectPts,
  shortSide,
  standsAt,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, layoutText } from '../../text'
import { beforeLeaving, endOf, fadingBrush, inkCorners, shade } from './kit'
import { blockOfRows } from './rows'

/** The seam through the middle of the frame, which is `length` along it and `breadth` across. */
interface Seam {
  at: (along: number, across: number) => Point
  length: number
  breadth: number
  /** From the seam to either edge: where the zip is open, and all along while the panels come and go. */
  gap: (along: number) => number
  apart: number
}

/** The cloth on either side of the seam, with the zip's tape along its edge and perhaps a row of stitches. */
const drawZipPanels = (
  env: DrawEnv,
  { at, length, breadth, gap, apart }: Seam,
  colour: string,
  tape: number,
  stitch: boolean,
) => {
  const { sc } = env
  const short = shortSide(env)
  const middle = breadth / 2
  const [solid, brush] = [furniture(env), fadingBrush(env)]
  const edge = Array.from({ length: 91 }, (_, i) => {
    const x = lerp(-0.02, 1.02, i / 90) * length
    return { x, open: gap(x) + apart }
  })
  for (const side of [-1, 1]) {
    const along = (off: number) => edge.map(({ x, open }) => at(x, middle + side * (open + off)))
    const far = middle + side * (0.6 * breadth + apart)
    solid.polys([[at(-0.05 * length, far), ...along(0), at(1.05 * length, far)]], colour)
    solid.stroke(along(0.5 * tape), shade(sc, colour, -0.25), tape)
    const dash: [number, number] = [0.012 * short, 0.01 * short]
    const thread = shade(sc, colour, 0.25)
    if (stitch) brush.stroke(along(1.6 * tape), thread, Math.max(1, 0.0022 * short), 0.8, { dash })
  }
}

/** Draws the teeth of a zip: shut they mesh, and where it is open each rides on its own edge. */
const drawTeeth = (
  brush: Brush,
  at: (along: number, across: number) => Point,
  gap: (along: number) => number,
  { from, to, pitch, tape }: { from: number; to: number; pitch: number; tape: number },
  middle: number,
  colour: string,
) => {
  const long = 0.7 * tape
  const teeth = Array.from({ length: Math.floor((to - from) / pitch) + 1 }, (_, k) => {
    const x = from + k * pitch
    const side = k % 2 ? -1 : 1
    const open = gap(x)
    const off = open < 0.5 ? 0.28 * long : open + 0.15 * tape
    const slope = open < 0.5 ? 0 : side * Math.atan((gap(x + 1) - gap(x - 1)) / 2)
    const tooth = placedPts(
      rectPts(-0.34 * pitch, -long / 2, 0.68 * pitch, long),
      x,
      middle + side * off,
      slope / DEG,
    )
    return tooth.map((point) => at(...point))
  })
  brush.polys(teeth, colour)
}

/**
 * The slider of a zip at a place on the seam, with its tab hanging down. `length` is below 0 when it looks
 * back.
 */
const drawSlider = (
  brush: Brush,
  at: (along: number, across: number) => Point,
  [x, y]: Point,
  length: number,
  swing: number,
  metal: readonly [body: string, tab: string, hole: string],
) => {
  const l = Math.abs(length)
  const body: Point[] = [
    [-0.6 * length, -0.7 * l],
    [0.5 * length, -0.7 * 0.7 * l],
    [0.5 * length, 0.7 * 0.7 * l],
    [-0.6 * length, 0.7 * l],
  ]
  const tab: Point[] = [
    [-0.28 * l, 0],
    [0.28 * l, 0],
    [0.34 * l, 1.5 * l],
    [-0.34 * l, 1.5 * l],
  ]
  const hung = (points: Point[]) =>
    placedPts(points, x + 0.1 * length, y + 0.28 * l, swing).map((p) => at(...p))
  const [[holeX, holeY]] = hung([[0, 0.75 * 1.5 * l]])
  brush.polys([placedPts(body, x, y).map((p) => at(...p))], metal[0])
  brush.polys([hung(tab)], metal[1])
  brush.dots([[holeX, holeY, 0.12 * l]], metal[2])
}

const PANELS = 0.22 // seconds at either end of the cut, in which the panels come and go and the slider rests
const WRITTEN = 0.15 // seconds into the cut

/** How long the slider takes to open the zip, and to shut it. */
const pullsOf = ({ dur, outDur }: Cut) => ({
  opening: clamp(0.3 * dur, 0.45, 1),
  closing: Math.max(0.3, (outDur || 0.3) + 0.2),
})

/** Two panels of cloth zip open over the lyric, and shut again. */
export const zipper = layout({
  name: 'ジッパー',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 14,
  portrait: 1.1,
  busy: true,
  enterBias: { cut: 2, blur: 1, pop: 0.8, slice: 0.3, wipe: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    cloth: rng.pick(['ink', 'accent', 'ink']),
    dir: rng.pick([1, -1]), // in which the slider opens it
    stitch: rng.chance(0.8),
  }),

  buildUp(env) {
    const { opening, closing } = pullsOf(env.cut)
    return beforeLeaving(env, Math.max(PANELS + opening, standsAt(env, WRITTEN)), closing + PANELS)
  },

  render(env) {
    const { W, H, cut, sc, lt, ltb } = env
    const { font, cloth, dir, stitch } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const lyric = flat(cut.text)
    const vertical = port && glyphCount(lyric) <= 10 && !hasLatin(lyric)
    const set = { font, track: 0.05, lead: 1.1, x: W / 2, y: H / 2, color: sc.fg }
    const block = vertical
      ? fitted({ ...set, text: lyric, vertical }, 0.44 * W, 0.64 * H, 0.2 * short)
      : fitted({ ...set, text: blockOfRows(lyric, port ? 5 : 9) }, 0.66 * W, 0.36 * H, 0.2 * short)
    const glyphs = layoutText(block)
    const shown = mainDraw(env, { ...block, mi: miAt(env, WRITTEN) })

    // The seam runs along the frame's longer way.
    const [length, breadth] = vertical ? [H, W] : [W, H]
    const at = (along: number, across: number): Point => (vertical ? [across, along] : [along, across])
    const middle = breadth / 2

    const { opening, closing } = pullsOf(cut)
    const parts = endOf(env) - PANELS
    const opened = E.inOutCubic(ramp(lt, PANELS, opening))
    const pulled = opened * (1 - E.inOutCubic(ramp(lt, parts - closing, closing)))
    const apart = (1 - E.outCubic(lt / 0.28) + E.inCubic((lt - parts) / PANELS)) * 0.62 * breadth
    if (apart > 0.6 * breadth) return shown

    const [first, last] = [0.05 * length, 0.95 * length]
    const slider = dir > 0 ? lerp(first, last, pulled) : lerp(last, first, pulled)
    const [from, to] = dir > 0 ? [first, slider] : [slider, last]
    const eye = (f: number) => Math.sin(Math.PI * clamp(f)) ** 0.75
    // The eye narrows towards its ends, where it would hide the outer letters of several long lines.
    const needed = inkCorners(block).map((corner) => {
      const [along, across] = at(...corner)
      return across / eye(0.5 - along / (last - first))
    })
    const wide = Math.max((vertical ? glyphs.W : glyphs.H) / 2 + 0.55 * block.size, ...needed)
    const breath = 1 + 0.02 * Math.sin(2 * ltb)
    const gap = (x: number) => (to - from < 1 ? 0 : wide * eye((x - from) / (to - from)) * breath)

    const wanted = cloth === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent]
    const colour = plateCol(wanted, sc)
    const metal = mix(sc.sub, lightOf(sc), 0.4)
    const tape = 0.022 * short
    const brush = fadingBrush(env)
    drawZipPanels(env, { at, length, breadth, gap, apart }, colour, tape, stitch)
    if (apart >= 1) return shown

    drawTeeth(brush, at, gap, { from: first, to: last, pitch: 0.02 * short, tape }, middle, metal)
    const colours = [metal, mix(metal, darkOf(sc), 0.15), colour] as const
    drawSlider(brush, at, [slider, middle], 0.05 * short * dir, (0.15 * Math.sin(3 * ltb)) / DEG, colours)
    return shown
  },
})
