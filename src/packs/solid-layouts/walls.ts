/** The lyric on a wall: lettered along one that recedes, sprayed through a stencil. */
import type { BBox, Cut, DrawEnv, Point, TextItem } from '../../contract'
import { clamp, DEG, E, fmtTime, h, isPunct, lerp, lum, mix, r, rr, rs, saved, TAU } from '../../core'
import {
  accentOn,
  arrivalOf,
  cross,
  darkOf,
  fitted,
  flat,
  furniture,
  type GlyphPoint,
  glyphPts,
  isPort,
  layC,
  lineNo,
  pathDisc,
  pathPoly,
  pathText,
  placed,
  placedPts,
  plateCol,
  presence,
  ramp,
  rectPts,
  remaining,
  restBox,
  shortSide,
  styleFont,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import {
  copySize,
  type Face,
  fadingBrush,
  glyphAdvance,
  lastMi,
  lyricOn,
  settled,
  shade,
  sideBySide,
} from './kit'
import { blockOfRows, rowsOf } from './rows'

/**
 * An upright wall that runs away from the corner: how far to the right and away from the viewer it goes, and
 * its length.
 */
interface Wall {
  right: number
  away: number
  length: number
}

/** Two walls seen from before their corner, which lies at x, y on the height of the eyes. */
interface Corner {
  x: number
  y: number
  /** The way to it; there a pixel of wall is a pixel of the frame. */
  far: number
  /** How far the walls reach above the eyes and below. */
  above: number
  below: number
  /** The lyric's wall and the other one, and how much of their length is there. */
  own: Wall
  other: Wall
  grown: number
}

/** A point of a wall, given from the corner and down from the eyes. */
const onWall = ({ x, y, far }: Corner, { right, away }: Wall, along: number, down: number): Point => {
  const zoom = far / (far + away * along)
  return [x + right * along * zoom, y + down * zoom]
}

/** How print lies at a place on a wall. */
const faceAt = (corner: Corner, wall: Wall, along: number, down: number): Face => {
  const [x, y] = onWall(corner, wall, along, down)
  const [rightX, rightY] = onWall(corner, wall, along + Math.sign(wall.right), down)
  return [rightX - x, rightY - y, 0, onWall(corner, wall, along, down + 1)[1] - y, x, y]
}

/** Where a glyph stands that is so far along its row: rows are read from the left on either wall. */
const placeOf = ({ right, length }: Wall, row: number, along: number): number =>
  0.07 * length + (right < 0 ? row - along : along)

/** The ground, the lyric's wall in the light and the other in the shade, perhaps with a stripe along both. */
const drawWalls = (env: DrawEnv, corner: Corner, lit: string, dim: string, stripe: boolean) => {
  const { W, H, sc } = env
  const { y, above, below, own, other, grown } = corner
  const stretch = (wall: Wall, top: number, bottom: number): Point[] => {
    const at = (along: number, down: number) => onWall(corner, wall, along, down)
    const end = wall.length * grown
    return [at(0, top), at(end, top), at(end, bottom), at(0, bottom)]
  }
  const ground = furniture(env).fainter(grown)
  ground.rects([[0, y, W, H - y]], mix(sc.bg, darkOf(sc), 0.35), 0.5)
  ground.segs([[0, y, W, y]], sc.sub, 1, 0.25)
  const brush = fadingBrush(env)
  brush.polys([stretch(other, -above, below)], dim)
  brush.polys([stretch(own, -above, below)], lit)
  const edge = [-above, below].map((down) => onWall(corner, own, 0, down))
  brush.stroke(edge, mix(lit, darkOf(sc), 0.3), 1.5 * Math.max(1, 0.0016 * shortSide(env)))
  const stripes = [own, other].map((wall) => stretch(wall, 0.55 * below, 0.72 * below))
  if (stripe) brush.polys(stripes, sc.accent, 0.9)
}

/** The whole line over and over on the other wall, in rows that fade in one after another. */
const drawSmallType = (env: DrawEnv, corner: Corner, color: string) => {
  const { cut, st, lt } = env
  const { above, other, grown } = corner
  const line = flat(cut.lineText || cut.text)
  const [font, size] = [styleFont(st, 'body'), 0.12 * above]
  const letters: { ch: string; middle: number }[] = []
  let pen = 0
  for (const ch of [...Array(3).fill(line).join('　・　')].slice(0, 40)) {
    const to = pen + 1.1 * size * glyphAdvance(font, ch)
    if (to > 0.86 * other.length) break
    letters.push({ ch, middle: (pen + to) / 2 })
    pen = to
  }
  const rows = isPort(env) ? [0, 1, 2] : [0, 1, 2, 3]
  const print = rows.flatMap((row) => letters.map((letter) => ({ ...letter, row })))
  const characters = print.map(({ ch }) => ch)
  pathText(env, characters, { font, size, color, alpha: grown }, (i) => {
    const { middle, row } = print[i]
    const along = placeOf(other, pen, middle)
    const [a, b, , d, x, y] = faceAt(corner, other, along, -0.72 * above + 1.9 * size * row)
    const turn = Math.atan2(b, a)
    const scales = { sx: Math.hypot(a, b), sy: d * Math.cos(turn) }
    return { x, y, rot: turn / DEG, skew: turn / DEG, ...scales, a: ramp(lt, 0.2 + 0.08 * row, 0.3) }
  })
}

/** How much of a wall, `far` away and turned by an angle in radians, is seen within `room` of its corner. */
const lengthSeen = (far: number, room: number, angle: number): number =>
  (room * far) / Math.max(1, far * Math.sin(angle) - room * Math.cos(angle))

const SWINGS_IN = 0.9 // seconds; until then the far end of the lyric may lie outside the frame

const wallRows = (env: DrawEnv): string[] =>
  isPort(env) ? rowsOf(env.cut.text, 5) : rowsOf(env.cut.text, 8, 2)
const wallMi = (row: number, i: number): number => 3 * row + 0.6 * i

/**
 * The lyric runs along one of two walls that meet in a corner, the whole line over and over in small type
 * along the other.
 */
export const wall = layout({
  name: '壁面パース',
  tags: ['graphic', 'editorial', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 16,
  portrait: 0.6,
  busy: true,
  enterBias: { cut: 1.6, blur: 1.2, wipe: 1, slice: 0.5, pop: 0.4 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    side: rng.pick([1, -1]), // the lyric's wall is the right one or the left
    yaw: rng.range(36, 46), // degrees
    orbit: rng.range(8, 14), // how far the viewer swings round, degrees
    stripe: rng.chance(0.7),
    eye: rng.range(-0.06, 0.06), // height of the eyes from the middle, × H
    tone: rng.pick(['plate', 'plain']),
  }),

  buildUp: (env) => Math.max(settled(SWINGS_IN), arrivalOf(env, lastMi(wallRows(env), wallMi))),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut } = env
    const { font, side, yaw, orbit, stripe, eye, tone } = cut.params
    const port = isPort(env)
    const far = 1.05 * Math.max(W, H)
    const swing = 2.2 * (1 - E.outCubic(lt / SWINGS_IN)) + 0.15 * Math.sin(0.35 * ltb) + 1.5 * E.inCubic(pOut)
    const angle = (yaw + orbit * swing) * DEG
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
    const own: Wall = { right: side * sin, away: cos, length: far * (port ? 1.5 : 1.15) }
    const other: Wall = { right: -side * cos, away: sin, length: 1.2 * far }
    const [cx, cy] = [W / 2 - side * W * (port ? 0.3 : 0.22), H * (0.5 + eye)]
    const [above, below] = [H * (port ? 0.26 : 0.4), H * (port ? 0.2 : 0.34)]
    const grown = presence(env, E.outCubic, 0.5)
    const corner = { x: cx, y: cy, far, above, below, own, other, grown }

    const plate = tone === 'plate' ? plateCol([sc.ink, sc.fg], sc) : layC(sc, lum(sc.bg) < 0.5 ? 0.1 : 0.07)
    const dim = shade(sc, plate, -0.3)
    drawWalls(env, corner, shade(sc, plate, 0.06), dim, stripe)
    drawSmallType(env, corner, mix(dim, textOnPlate(dim, sc), 0.55))

    const lines = wallRows(env).map((text) => sideBySide(text, font, 1.04))
    const longest = Math.max(1, ...lines.map(({ length }) => length))
    // A tall frame shows only so much of the wall: beyond it a single long line would lose its end.
    const inFrame = lengthSeen(far, 0.47 * W + Math.abs(cx - W / 2), (yaw + 0.15 * orbit) * DEG)
    const size = Math.min(
      (0.62 * (above + 0.5 * below)) / (1.15 * lines.length),
      Math.min(0.86 * own.length, inFrame - 0.07 * own.length) / longest,
    )
    const color = tone === 'plate' ? textOnPlate(plate, sc) : sc.fg
    const boxes = lines.flatMap(({ length, things }, row) => {
      const down = -0.25 * above + (row - (lines.length - 1) / 2) * 1.15 * size
      return things.map(({ ch, i, at: middle }) => {
        const along = placeOf(own, length * size, (length / 2 + middle) * size)
        if (along > grown * own.length) return null
        const glyph = { text: ch, font, size, x: 0, y: 0, color, plate, noHold: true, mi: wallMi(row, i) }
        return lyricOn(env, faceAt(corner, own, along, down), glyph)
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

const SPRAYS_FROM = 0.05 // seconds

const sprayTime = ({ dur }: Cut): number => clamp(0.3 * dur, 0.35, 0.9)

/** Register marks about the lyric, where the stencil was held, and the line's number and time. */
const drawMarks = (env: DrawEnv, { x0, y0, x1, y1 }: BBox, size: number) => {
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
  return glyphs.flatMap(({ x, y, w, h }, i) => {
    const [left, right, top] = [x - 0.62 * w, x + 0.62 * w, y - 0.06 * h - bar / 2]
    const across = (from: number, to: number) => rectPts(from, top, to - from, bar)
    if (w < 0.45 * size) return [across(left, right)] // an upright one would take all of an "l"
    const middle = x + ((i % 3) - 1) * 0.06 * w
    const upright = rectPts(middle - bar / 2, y - 0.62 * h, bar, 1.24 * h)
    return i % 2 ? [upright, across(left, middle - bar / 2), across(middle + bar / 2, right)] : [upright]
  })
}

/** Paint runs down from some of the glyphs, once the can has passed them. */
const drawDrips = (
  env: DrawEnv,
  glyphs: readonly GlyphPoint[],
  { size, wide, color }: { size: number; wide: number; color: string },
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
    const half = 0.0175 * size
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
    const { ctx, W, H, cut, sc, lt, step, pass } = env
    const { font, col, marks, dir, tilt } = cut.params
    const { seed } = cut
    const port = isPort(env)
    const short = shortSide(env)
    const set = { text: blockOfRows(cut.text, port ? 4 : 7), font, track: 0.08, lead: 1.12 }
    const color = col === 'accent' ? accentOn(sc) : sc.fg
    const block: TextItem = {
      ...fitted(set, 0.84 * W, (port ? 0.5 : 0.56) * H, 0.32 * short),
      ...{ x: W / 2, y: H / 2, rot: tilt, color },
    }
    const { size } = block
    const rest = restBox({ ...block, rot: 0 })
    const { x0, y0, x1, y1 } = rest
    // About the middle, as everything that leans with the lyric.
    const glyphs = glyphPts({ ...block, x: 0, y: 0, rot: 0 }).filter(({ ch }) => !isPunct(ch))

    const sprayed = E.inOutSine(ramp(lt, SPRAYS_FROM, sprayTime(cut)))
    const [start, end] = dir > 0 ? [x0 - 0.3 * size, x1 + 0.3 * size] : [x1 + 0.3 * size, x0 - 0.3 * size]
    const can = lerp(start, end, sprayed)
    const isSprayed = (x: number) => (x - can) * dir < 0

    const brush = fadingBrush(env)
    if (marks) drawMarks(env, rest, size)

    const bridges = bridgesOf(glyphs, size)
    const box = saved(ctx, () => {
      ctx.beginPath()
      ctx.rect(dir > 0 ? -W : can, -H, dir > 0 ? can + W : 2 * W - can, 3 * H)
      ctx.clip()
      ctx.beginPath()
      ctx.rect(-W, -H, 3 * W, 3 * H)
      for (const bridge of bridges) pathPoly(ctx, placedPts(bridge, W / 2, H / 2, tilt))
      ctx.clip('evenodd')
      return mainDraw(env, { ...block, mi: 0 })
    })
    if (pass !== 'main') return box

    placed(ctx, W / 2, H / 2, tilt, 1, () => {
      const mist = glyphs.flatMap(({ x, y, w, h }, i) =>
        Array.from({ length: 22 }, (_, k) => {
          const angle = TAU * r(seed, i, k, 1)
          const out = 0.62 * (0.5 + 0.35 * r(seed, i, k, 2))
          const radius = size * (0.004 + 0.008 * r(seed, i, k, 3))
          return [x + w * out * Math.cos(angle), y + h * out * Math.sin(angle), radius] as const
        }),
      )
      brush.dots(
        mist.filter(([x]) => isSprayed(W / 2 + x)),
        color,
        0.5,
      )

      drawDrips(env, glyphs, { size, wide: x1 - x0, color }, cut.params)
    })
    if (sprayed > 0 && sprayed < 1) {
      const cloud = Array.from({ length: 24 }, (_, k) => {
        const x = can + 0.25 * size * rs(seed, k, step, 12)
        return [x, lerp(y0, y1, r(seed, k, step, 11)), size * (0.01 + 0.02 * r(seed, k, 13))] as const
      })
      brush.dots(cloud, color, 0.35)
    }
    return box
  },
})
