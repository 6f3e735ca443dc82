/** The lyric half on a block of colour: the letters change theirs exactly where its edge crosses them. */
import type { BBox, DrawEnv, Point, TextItem } from '../../src/contract'
import { E, mix } from '../../src/core'
import {
  arcPts,
  clippedTo,
  fitted,
  lineNo,
  presence,
  ramp,
  remaining,
  shortSide,
  textOnPlateTwoTone,
} from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { fontsOf } from '../../src/styles'
import { captionSize, houseBrush, lyricIn } from './song-lines'

/** Draws the lyric, and what of it lies in a shape in another colour. */
const twoTone = (env: DrawEnv, lyric: TextItem, shape: readonly Point[], plate: string): BBox | null => {
  const color = textOnPlateTwoTone(plate, env.sc)
  const drawn = mainDraw(env, { ...lyric })
  if (env.pass === 'main') clippedTo(env.ctx, shape, () => mainDraw(env, { ...lyric, color, plate }))
  return drawn
}

/** A disc stands behind the lyric's beginning and swells; the letters that it covers change colour. */
export const svSpotDisc = layout({
  name: 'スポット',
  tags: ['graphic', 'pop', 'emotional'],
  w: 0.9,
  fits: (n) => n >= 3 && n <= 18,
  treat: false,
  portrait: 0.8,

  // Drawn in this order: moving a line changes every song.
  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    at: rng.range(0.28, 0.42), // × W
    r: rng.range(0.27, 0.34), // × the frame's short side
    ring: rng.chance(0.6),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut, t } = env
    const { font, at, ring } = cut.params
    const short = shortSide(env)
    const set = { text: lyricIn(env, 12, 6), font, lead: 1.12 }
    const lyric = fitted(set, 0.8 * W, 0.3 * H, 0.14 * short)

    const swell = (0.85 + 0.15 * E.outBack(ramp(lt, 0, 0.7))) * (1 - 0.15 * E.inCubic(pOut))
    const radius = short * cut.params.r * swell
    const [x, y] = [at * W, H / 2 + 0.01 * short * Math.sin(0.4 * t)]
    const left = remaining(env)
    if (env.pass === 'main') {
      const shaded = ctx.createRadialGradient(x - 0.3 * radius, y - 0.35 * radius, 0.1 * radius, x, y, radius)
      shaded.addColorStop(0, mix(sc.accent, '#FFFFFF', 0.25))
      shaded.addColorStop(1, sc.accent)
      env.circle(x, y, radius, shaded, null, 0, left, false)
      const turn = 12 * t
      const thin = Math.max(1.5, 0.0025 * short)
      if (ring) env.arc(x, y, 1.12 * radius, turn - 60, turn + 200, sc.accent2, thin, 0.8 * left, false)
    }
    const disc = arcPts(x, y, radius, 0, 360, 96)
    return twoTone(env, { ...lyric, x: W / 2, y: H / 2, color: sc.fg }, disc, sc.accent)
  },
})

/** A slanted field of colour slides in from the right; the letters that it covers change theirs. */
export const svDuoSplit = layout({
  name: '二色分割',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.85,
  fits: (n) => n >= 3 && n <= 20,
  treat: false,
  portrait: 0.8,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    at: rng.range(0.46, 0.6), // the middle of its edge, × W
    lean: rng.range(0.12, 0.22) * rng.pick([1, -1]), // × H
    field: rng.pick<'accent' | 'accent2'>(['accent', 'accent', 'accent2']),
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, at } = cut.params
    const short = shortSide(env)
    const set = { text: lyricIn(env, 12, 6), font, lead: 1.1 }
    const lyric = fitted(set, 0.82 * W, 0.3 * H, 0.14 * short)
    const colour = sc[cut.params.field]
    const inside = textOnPlateTwoTone(colour, sc)

    const brush = houseBrush(env)
    const shown = presence(env, E.outExpo, 0.55)
    const edge = at * W + 0.7 * W * (1 - shown)
    const lean = cut.params.lean * H
    const field: Point[] = [
      [edge + lean, 0],
      [W + 10, 0],
      [W + 10, H],
      [edge - lean, H],
    ]
    brush.polys([field], colour, 0.96)
    const beside = edge - 0.02 * short
    const line = colour === sc.accent2 ? sc.accent : sc.accent2
    const width = Math.max(2, 0.004 * short)
    brush.segs([[beside + lean, 0, beside - lean, H]], line, width, 0.9 * remaining(env))
    const print = { size: 1.1 * captionSize(env), track: 0.14, align: 'right', color: inside } as const
    brush.label(lineNo(cut), 0.94 * W, 0.12 * H, { ...print, alpha: shown })
    return twoTone(env, { ...lyric, x: W / 2, y: H / 2, color: sc.fg }, field, colour)
  },
})
