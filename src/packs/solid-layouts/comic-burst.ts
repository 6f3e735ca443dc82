/** A bang, as comics draw it. */
import type { DrawEnv, Point, TextItem } from '../../contract'
import { clamp, contrast, DEG, E, r, rr, rs } from '../../core'
import {
  darkOf,
  faceCache,
  firstOK,
  fitted,
  gIn,
  isPort,
  lightOf,
  placed,
  placedPts,
  plateCol,
  pointAt,
  ramp,
  ray,
  restBox,
  type Segment,
  shortSide,
  textOnPlate,
  turned,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { inkMap, withMargin } from './ink-maps'
import { fadingBrush } from './kit'
import { blockOfRows } from './rows'

/** The oval that the star is drawn about: its middle and its half axes. */
type Oval = { cx: number; cy: number; rx: number; ry: number }

/** A ring that runs outward from the bang, and thins away. */
const drawShockRing = (env: DrawEnv, { cx, cy, rx, ry }: Oval, colour: string) => {
  const run = ramp(env.lt, 0, 0.45)
  const radius = Math.max(rx, ry) * (0.6 + 1.1 * run)
  fadingBrush(env).rings([[cx, cy, radius]], colour, Math.max(2, 0.012 * shortSide(env)) * (1 - run), 1 - run)
}

/** Lines that flicker all round a star of q times its size. */
const drawSpeedLines = (env: DrawEnv, { cx, cy, rx, ry }: Oval, q: number) => {
  const { cut, sc, step } = env
  const { seed } = cut
  const rays = Array.from({ length: 28 }, (_, i) => i)
    .filter((i) => r(seed, i, step, 9) >= 0.3)
    .map((i): Segment => {
      const from = 1.25 + 0.15 * r(seed, i, step, 10)
      const angle = (360 * i) / 28 + (0.08 * rs(seed, i, 8)) / DEG
      const [x0, y0, x1, y1] = ray(0, 0, angle, from, from + 0.2 + 0.25 * r(seed, i, 11))
      return [cx + x0 * rx * q, cy + y0 * ry * q, cx + x1 * rx * q, cy + y1 * ry * q]
    })
  fadingBrush(env).segs(rays, sc.sub, Math.max(1.5, 0.004 * shortSide(env)), 0.7)
}

/** Splinters in two colours spin away from the star, sink and dwindle. */
const drawSplinters = (env: DrawEnv, { cx, cy, rx, ry }: Oval, colour: string, second: string) => {
  const { H, cut, lt } = env
  const { seed } = cut
  const brush = fadingBrush(env)
  const flown = E.outCubic(lt / 0.8)
  const splinters = Array.from({ length: 12 }, (_, i) => {
    const [x, y] = pointAt(0, 0, 360 * r(seed, i, 21), 1.05 + 0.6 * flown * rr(0.5, 1.1, seed, i, 22))
    const size = 0.018 * shortSide(env) * (1 - flown)
    const shape = [pointAt(0, 0, 0, 1), pointAt(0, 0, 2.2 / DEG, 1), pointAt(0, 0, 4.1 / DEG, 0.7)]
    const spin = 360 * r(seed, i, 23) + (6 * flown) / DEG
    return placedPts(shape, cx + x * rx, cy + y * ry + 0.05 * H * flown ** 2, spin, size)
  })
  brush.polys(
    splinters.filter((_, i) => i % 2),
    colour,
  )
  brush.polys(
    splinters.filter((_, i) => i % 2 === 0),
    second,
  )
}

const INNER = 0.86 // the star that the lyric stands on, × the oval
const BOILS = 0.04 // by so much a notch comes and goes, × the way to the points

const PRINT_SIZE = 40 // pixels, of the small print in which the ink is looked for

const shares = faceCache<number>(60)

/**
 * The share of its size at which no notch cuts into the lyric's ink: 1, but for a block with full corners. It
 * goes by the star at rest and its notches at their deepest, or the lyric would boil with them.
 */
const clearOfNotches = (
  env: DrawEnv<{ spikes: number; sharp: number; tilt: number }>,
  { text, font, track, lead, size }: TextItem,
  { rx, ry }: Oval,
): number => {
  const { spikes, sharp, tilt } = env.cut.params
  return shares.getOrMake([text, font, size, rx, ry, spikes, sharp, tilt].join('|'), () => {
    const { w, h, alpha } = inkMap(env, { text, font, track, lead, size: PRINT_SIZE }, withMargin)
    const flank = Math.PI / spikes // from a point to a notch
    let share = 1
    for (const [i, a] of alpha.entries()) {
      if (a < 128) continue
      const [x, y] = turned((i % w) + 0.5 - w / 2, Math.floor(i / w) + 0.5 - h / 2, 0.6 * tilt)
      const [u, v] = [(x * size) / PRINT_SIZE / rx, (y * size) / PRINT_SIZE / ry]
      const toNotch = Math.abs(wrap(Math.atan2(v, u) - tilt * DEG, 2 * flank) - flank)
      // How far from the middle the straight flank is in this direction.
      const edge = Math.sin(flank) / (Math.sin(toNotch) + Math.sin(flank - toNotch) / (sharp - BOILS))
      share = Math.min(share, (INNER * edge) / Math.hypot(u, v))
    }
    return share
  })
}

/** The lyric bangs out on a comic's jagged star, with a shock ring, speed lines and splinters. */
export const burst = layout({
  name: 'ドカン',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 12,
  emph: 1.6,
  treat: 'safe',
  enterBias: { cut: 1.6, pop: 1.6, zoom: 1.4, blur: 0.5, slice: 0.3, wipe: 0.3, type: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    spikes: rng.int(13, 19),
    sharp: rng.range(0.66, 0.78), // where the notches lie, × the way to the points
    tilt: rng.range(-9, 9), // degrees
    lines: rng.chance(0.75),
    debris: rng.chance(0.8),
    order: rng.pick(['accent', 'ink']),
  }),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut, step } = env
    const { font, spikes, sharp, tilt, lines, debris, order } = cut.params
    const { seed } = cut
    const port = isPort(env)
    const short = shortSide(env)
    const [cx, cy] = [W / 2, H / 2]
    const mostX = 0.355 * W
    const mostY = Math.min(0.355 * H, mostX * (port ? 1.5 : 1.1))
    const set = {
      text: blockOfRows(cut.text, port ? 4 : 6),
      font,
      track: 0.02,
      lead: 1.05,
      x: cx,
      y: cy,
    }
    const block = fitted(set, 1.08 * mostX, mostY, 0.24 * short)
    const { w, h } = restBox(block)
    const rx = Math.min(mostX, w / 1.08 + 0.15 * block.size)
    const ry = Math.min(mostY, Math.max(h / 1.08 + 0.15 * block.size, 0.55 * rx))

    const breath = 1 + 0.015 * Math.sin(7 * ltb) * clamp(lt - 0.3)
    const q = E.outBack(lt / 0.3, 2.2) * (1 - 0.6 * E.inCubic(pOut)) * breath
    const turn = tilt - 25 * (1 - E.outCubic(lt / 0.3)) + 20 * E.inCubic(pOut)
    const boil = Math.floor(step / 3) // the outline is drawn anew
    const star = (k: number, share: number, worn: number) =>
      Array.from({ length: 2 * spikes }, (_, i): Point => {
        const out = i % 2 ? sharp + BOILS * rs(seed, i, k, boil) : 1 + worn * r(seed, i, k, boil)
        const [x, y] = pointAt(0, 0, (180 * i) / spikes + turn, out * share * q)
        return [cx + x * rx, cy + y * ry]
      })

    const wanted = order === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent]
    const colour = plateCol(wanted, sc)
    const second = firstOK(
      [darkOf(sc), lightOf(sc), sc.bg, sc.fg],
      (c) => c !== colour && contrast(c, colour) >= 2.2,
      textOnPlate(colour, sc),
    )
    const brush = fadingBrush(env)
    const oval = { cx, cy, rx, ry }
    drawShockRing(env, oval, colour)
    if (lines) drawSpeedLines(env, oval, q)
    if (debris && lt < 0.9) drawSplinters(env, oval, colour, second)
    if (q <= 0.01) return null

    const plate = star(1, 1.12, 0.22)
    placed(env.ctx, 0.012 * short, 0.016 * short, 0, 1, () => brush.polys([plate], darkOf(sc), 0.3))
    brush.polys([plate], colour, 1, { ghosts: gIn(env) })
    brush.polys([star(2, 0.93, 0.12)], second)
    brush.polys([star(3, INNER, 0.08)], colour)
    const size = block.size * Math.min(1, q) * clearOfNotches(env, block, oval)
    return mainDraw(env, { ...block, size, rot: 0.6 * turn, color: textOnPlate(colour, sc), plate: colour })
  },
})
