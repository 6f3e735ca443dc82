/** The lyric's glyphs as toy balloons on strings. */
import type { BBox, Cut, DrawEnv, FontKey, Point } from '../../contract'
import { clamp, DEG, E, lerp, r, rs, TAU } from '../../core'
import { isPort, lightOf, miAt, ramp, shortSide, standsAt } from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { safeStroke } from './ink-maps'
import { fadingBrush, fattened, objCols, settled, shade, sideBySide } from './kit'
import { rowsOf } from './rows'

const RISES = 0.45 // seconds

const risesFrom = ({ dur, text }: Cut, q: number): number =>
  0.05 + q * clamp((0.3 * dur) / glyphCount(text), 0.03, 0.08)

/** How far the balloons have flown up as the cut leaves. */
const flownOf = ({ H, pOut }: DrawEnv): number => 0.9 * H * E.inCubic(pOut)

/** The balloons that have begun to rise: where each floats, how it leans, and where its string is tied on. */
const floatingOf = (
  env: DrawEnv,
  rows: ReturnType<typeof sideBySide>[],
  size: number,
  { arc, colOff, mono }: { arc: number; colOff: number; mono: boolean },
) => {
  const { W, H, cut, sc, fx, lt, ltb } = env
  const { seed } = cut
  const colours = objCols(sc)
  const fly = flownOf(env)
  const lively = 0.4 + fx.motion

  return rows
    .flatMap(({ things, length }, row) => things.map((thing) => ({ ...thing, row, length })))
    .map(({ ch, at, row, length }, q) => {
      const phase = TAU * r(seed, q, 1)
      const from = risesFrom(cut, q)
      const risen = ramp(lt, from, RISES)
      const line = 0.4 * H + (row - (rows.length - 1) / 2) * 1.3 * size
      const bob = 0.05 * size * lively * Math.sin(1.4 * ltb + phase)
      const arch = arc * H * (1 - ((2 * at) / length) ** 2)
      const rot = 5 * lively * Math.sin(0.8 * ltb + 1.3 * phase) + 4 * rs(seed, q, 3)
      const x = W / 2 + at * size + 0.03 * size * Math.sin(0.9 * ltb + phase)
      const y = line - arch + bob + 0.35 * H * (1 - E.outCubic(risen)) - fly * (0.8 + 0.4 * r(seed, q, 2))
      const knot: Point = [x - 0.58 * size * Math.sin(rot * DEG), y + 0.58 * size * Math.cos(rot * DEG)]
      const colour = colours[(colOff + (mono ? 0 : q)) % colours.length]
      return { ch, q, from, risen, x, y, rot, knot, colour }
    })
    .filter(({ risen }) => risen > 0)
}

type Balloon = ReturnType<typeof floatingOf>[number]

/** The strings wiggle down from the balloons: `tied` together in one knot, or each to its loose end. */
const drawStrings = (env: DrawEnv, floating: readonly Balloon[], size: number, tied: boolean) => {
  const { W, H, sc, lt, ltb } = env
  const knotY = 0.93 * H - flownOf(env)
  const brush = fadingBrush(env)
  const width = Math.max(1, 0.0016 * shortSide(env))
  for (const { q, risen, x, knot, colour } of floating) {
    const [kx, ky] = knot
    const end = [kx + 0.2 * size * Math.sin(1.1 * ltb + q), Math.min(1.05 * H, ky + 0.3 * H)]
    const [ex, ey] = tied ? [W / 2 + 0.06 * (x - W / 2), knotY] : end
    const string = Array.from({ length: 11 }, (_, k): Point => {
      const f = k / 10
      const wiggle = 0.2 * size * f * (1 - f) * Math.sin(7 * f + 2 * ltb + q)
      return [lerp(kx, ex, f) + wiggle, lerp(ky, ey, f) + 0.25 * size * Math.sin(Math.PI * f)]
    })
    const tip: Point[] = [
      [kx - 0.05 * size, ky + 0.07 * size],
      [kx + 0.05 * size, ky + 0.07 * size],
      [kx, ky - 0.02 * size],
    ]
    brush.stroke(string, sc.sub, width, 0.85 * risen)
    brush.polys([tip], shade(sc, colour, -0.35), risen)
  }
  if (tied) brush.dots([[W / 2, knotY, 0.05 * size]], sc.sub, E.outExpo(ramp(lt, 0.2, 0.3)))
}

/** A glyph that is blown up as it rises, with a dark rim, a sheen on its upper part and a glint. */
const drawBalloon = (
  env: DrawEnv,
  { ch, from, risen, x, y, rot, colour }: Balloon,
  font: FontKey,
  size: number,
): BBox | null => {
  const { sc } = env
  const brush = fadingBrush(env)
  const sz = size * (0.3 + 0.7 * E.outBack(risen, 2.2))
  const glyph = { text: ch, font, size: sz, rot }
  const rim = fattened(0.13 * sz, shade(sc, colour, -0.38))
  brush.label(ch, x, y, { ...glyph, ...rim, align: 'center' })
  const body = { ...glyph, ...fattened(safeStroke(env, ch, font, 0.065) * sz, colour), x, y }
  const shown = mainDraw(env, { ...body, plain: true, mi: miAt(env, from) })
  brush.label(ch, x - 0.02 * sz, y - 0.03 * sz, {
    ...glyph,
    color: lightOf(sc),
    align: 'center',
    alpha: 0.3 * Math.min(1, 2 * risen),
    charFn: () => ({ s: 0.93, clipY: [-0.75, -0.22] }),
  })
  brush.dots([[x - 0.22 * sz, y - 0.26 * sz, 0.045 * sz]], lightOf(sc), 0.7 * risen)
  return shown
}

/** Every glyph is a balloon on a string; they rise, bob and sway, tied in a bunch or free, and fly away. */
export const balloons = layout({
  name: '文字風船',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: false,
  enterBias: { cut: 1.8, pop: 1.5, drop: 0.6, blur: 0.8, slice: 0.2, wipe: 0.2, assemble: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    tie: rng.pick(['bunch', 'bunch', 'free']),
    arc: rng.range(0.02, 0.06), // of each row, × H
    colOff: rng.int(0, 4), // the first colour
    mono: rng.chance(0.3), // all in one colour
  }),

  buildUp: (env) => standsAt(env, risesFrom(env.cut, glyphCount(env.cut.text) - 1), settled(RISES)),

  render(env) {
    const { W, H, cut } = env
    const { font, tie } = cut.params
    if (!glyphCount(cut.text)) return null
    const port = isPort(env)
    const rows = (port ? rowsOf(cut.text, 4) : rowsOf(cut.text, 7, 2)).map((row) =>
      sideBySide(row, font, 1.2),
    )
    const longest = Math.max(1, ...rows.map(({ length }) => length))
    const size = Math.min(
      0.26 * shortSide(env),
      (0.56 * H) / (1.25 * rows.length + 0.3),
      (0.84 * W) / longest,
    )
    const floating = floatingOf(env, rows, size, cut.params)
    drawStrings(env, floating, size, tie !== 'free')
    return floating.map((balloon) => drawBalloon(env, balloon, font, size)).reduce(unionBB, null)
  },
})
