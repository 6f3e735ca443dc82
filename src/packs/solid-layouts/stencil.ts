/** The lyric as it is sprayed on in the street. */
import type { BBox, Cut, DrawEnv, Point, TextItem } from '../../contract'
import { clamp, E, fmtTime, h, isPunct, lerp, r, rr, rs, saved, TAU } from '../../core'
import {
  accentOn,
  cross,
  fitted,
  type GlyphPoint,
  glyphPts,
  isPort,
  lineNo,
  pathDisc,
  pathPoly,
  placed,
  placedPts,
  ramp,
  rectPts,
  remaining,
  restBox,
  shortSide,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { copySize, fadingBrush } from './kit'
import { blockOfRows } from './rows'

const SPRAYS_FROM = 0.05 // seconds

const sprayTime = ({ dur }: Cut): number => clamp(0.3 * dur, 0.35, 0.9)

/** Register marks about the lyric, where the stencil was held, and the line's number and time. */
const drawRegisterMarks = (env: DrawEnv, { x0, y0, x1, y1 }: BBox, size: number) => {
  const { cut, sc, lt } = env
  const brush = fadingBrush(env, { size: copySize(env), track: 0.25 })
  const [off, arm] = [0.28 * size, 0.18 * size]
  const corners = rectPts(x0 - off, y0 - off, x1 - x0 + 2 * off, y1 - y0 + 2 * off)
  const hair = Math.max(1, 0.0016 * shortSide(env))
  const there = E.outCubic(lt / 0.35)
  brush.segs(
    corners.flatMap(([x, y]) => cross(x, y, arm)),
    sc.sub,
    hair,
    there,
  )
  brush.rings(
    corners.map(([x, y]) => [x, y, 0.45 * arm]),
    sc.sub,
    hair,
    there,
  )
  const label = `No.${lineNo(cut)}  /  ${fmtTime(cut.start)}`
  brush.label(label, x0 - off + 1.4 * arm, y0 - off, { alpha: there })
}

/** The bars that hold a stencil together, and leave gaps in its letters. */
const bridgesOf = (glyphs: readonly GlyphPoint[], size: number): Point[][] => {
  const bar = 0.05 * size
  return glyphs.flatMap(({ x, y, w, h: high }, i) => {
    const [left, right, top] = [x - 0.62 * w, x + 0.62 * w, y - 0.06 * high - bar / 2]
    const across = (from: number, to: number) => rectPts(from, top, to - from, bar)
    if (w < 0.45 * size) return [across(left, right)] // an upright one would take all of an "l"
    const middle = x + ((i % 3) - 1) * 0.06 * w
    const upright = rectPts(middle - bar / 2, y - 0.62 * high, bar, 1.24 * high)
    return i % 2 ? [upright, across(left, middle - bar / 2), across(middle + bar / 2, right)] : [upright]
  })
}

/** Draws only what the can has passed, on its way to `can`, and nothing under the bridges. */
const throughStencil = <R>(
  { ctx, W, H }: DrawEnv,
  bridges: readonly Point[][],
  can: number,
  { dir, tilt }: { dir: number; tilt: number },
  draw: () => R,
): R =>
  saved(ctx, () => {
    ctx.beginPath()
    ctx.rect(dir > 0 ? -W : can, -H, dir > 0 ? can + W : 2 * W - can, 3 * H)
    ctx.clip()
    ctx.beginPath()
    ctx.rect(-W, -H, 3 * W, 3 * H)
    for (const bridge of bridges) pathPoly(ctx, placedPts(bridge, W / 2, H / 2, tilt))
    ctx.clip('evenodd')
    return draw()
  })

/** The size of the letters, and the colour that they are sprayed in. */
type Spray = { size: number; color: string }

/** Specks of paint about the glyphs, where the can has passed. */
const drawMist = (
  env: DrawEnv,
  glyphs: readonly GlyphPoint[],
  { size, color }: Spray,
  isSprayed: (x: number) => boolean,
) => {
  const { W, cut } = env
  const { seed } = cut
  const mist = glyphs.flatMap(({ x, y, w, h: high }, i) =>
    Array.from({ length: 22 }, (_, k) => {
      const angle = TAU * r(seed, i, k, 1)
      const out = 0.62 * (0.5 + 0.35 * r(seed, i, k, 2))
      const radius = size * (0.004 + 0.008 * r(seed, i, k, 3))
      return [x + w * out * Math.cos(angle), y + high * out * Math.sin(angle), radius] as const
    }),
  )
  fadingBrush(env).dots(
    mist.filter(([x]) => isSprayed(W / 2 + x)),
    color,
    0.5,
  )
}

/** The cloud of paint before the can, as high as the lyric. */
const drawCloud = (env: DrawEnv, can: number, { y0, y1 }: BBox, { size, color }: Spray) => {
  const { cut, step } = env
  const { seed } = cut
  const cloud = Array.from({ length: 24 }, (_, k) => {
    const x = can + 0.25 * size * rs(seed, k, step, 12)
    return [x, lerp(y0, y1, r(seed, k, step, 11)), size * (0.01 + 0.02 * r(seed, k, 13))] as const
  })
  fadingBrush(env).dots(cloud, color, 0.35)
}

/** Paint runs down from some of the glyphs, once the can has passed them. */
const drawDrips = (
  env: DrawEnv,
  glyphs: readonly GlyphPoint[],
  { size, color }: Spray,
  wide: number,
  { drips, dir }: { drips: number; dir: number },
) => {
  const { ctx, cut, lt } = env
  const { seed } = cut
  ctx.beginPath()
  for (let d = 0; d < drips && glyphs.length; d++) {
    const glyph = glyphs[h(seed, d, 7) % glyphs.length]
    const x = glyph.x + 0.3 * glyph.w * rs(seed, d, 8)
    const top = glyph.y + 0.35 * glyph.h
    const along = clamp(0.5 + (dir * x) / wide)
    const from = 0.3 + 0.25 * d + along * sprayTime(cut)
    const length = size * rr(0.25, 0.55, seed, d, 9) * E.outCubic((lt - from) / 1.4)
    if (length <= 1) continue
    const half = (0.035 * size) / 2
    pathPoly(ctx, [
      [x - half, top],
      [x + half, top],
      [x + 0.7 * half, top + length],
      [x - 0.7 * half, top + length],
    ])
    pathDisc(ctx, x, top + length, 1.2 * half)
  }
  ctx.fillStyle = color
  ctx.globalAlpha = remaining(env)
  ctx.fill()
  ctx.globalAlpha = 1
}

/** The lyric is sprayed through a stencil from one side to the other, and the paint runs. */
export const stencil = layout({
  name: 'ステンシル',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: false,
  enterBias: { cut: 1.8, wipe: 1.4, blur: 0.8, slice: 0.4, pop: 0.4, assemble: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    col: rng.pick(['accent', 'fg', 'accent']),
    drips: rng.int(1, 3),
    marks: rng.chance(0.75), // where the stencil was held
    dir: rng.pick([1, -1]), // of the can
    tilt: rng.range(-3, 3), // degrees
  }),

  buildUp: ({ cut }) => Math.max(SPRAYS_FROM + sprayTime(cut), cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pass } = env
    const { font, col, marks, dir, tilt } = cut.params
    const port = isPort(env)
    const short = shortSide(env)
    const set = { text: blockOfRows(cut.text, port ? 4 : 7), font, track: 0.08, lead: 1.12 }
    const color = col === 'accent' ? accentOn(sc) : sc.fg
    const block: TextItem = {
      ...fitted(set, 0.84 * W, (port ? 0.5 : 0.56) * H, 0.32 * short),
      x: W / 2,
      y: H / 2,
      rot: tilt,
      color,
    }
    const { size } = block
    const rest = restBox({ ...block, rot: 0 })
    const { x0, x1 } = rest
    // About the middle, as everything that leans with the lyric.
    const glyphs = glyphPts({ ...block, x: 0, y: 0, rot: 0 }).filter(({ ch }) => !isPunct(ch))

    const sprayed = E.inOutSine(ramp(lt, SPRAYS_FROM, sprayTime(cut)))
    const [start, end] = dir > 0 ? [x0 - 0.3 * size, x1 + 0.3 * size] : [x1 + 0.3 * size, x0 - 0.3 * size]
    const can = lerp(start, end, sprayed)
    const isSprayed = (x: number) => (x - can) * dir < 0

    if (marks) drawRegisterMarks(env, rest, size)

    const box = throughStencil(env, bridgesOf(glyphs, size), can, cut.params, () =>
      mainDraw(env, { ...block, mi: 0 }),
    )
    if (pass !== 'main') return box

    const spray = { size, color }
    placed(ctx, W / 2, H / 2, tilt, 1, () => {
      drawMist(env, glyphs, spray, isSprayed)
      drawDrips(env, glyphs, spray, x1 - x0, cut.params)
    })
    if (sprayed > 0 && sprayed < 1) drawCloud(env, can, rest, spray)
    return box
  },
})
