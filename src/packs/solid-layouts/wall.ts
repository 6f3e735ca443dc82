/** The lyric lettered along a wall that recedes. */
import type { BBox, DrawEnv, FontKey, Point } from '../../contract'
import { DEG, E, lum, mix } from '../../core'
import {
  arrivalOf,
  darkOf,
  flat,
  furniture,
  isPort,
  layC,
  pathText,
  plateCol,
  presence,
  ramp,
  shortSide,
  styleFont,
  textOnPlate,
} from '../../kit'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { type Face, fadingBrush, glyphAdvance, lastMi, lyricOn, settled, shade, sideBySide } from './kit'
import { rowsOf } from './rows'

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
const faceAt = (corner: Corner, side: Wall, along: number, down: number): Face => {
  const [x, y] = onWall(corner, side, along, down)
  const [rightX, rightY] = onWall(corner, side, along + Math.sign(side.right), down)
  return [rightX - x, rightY - y, 0, onWall(corner, side, along, down + 1)[1] - y, x, y]
}

/** From the corner to a glyph that is so far along its row: rows are read from the left on either wall. */
const fromCorner = ({ right, length }: Wall, row: number, along: number): number =>
  0.07 * length + (right < 0 ? row - along : along)

/** The ground, the lyric's wall in the light and the other in the shade, perhaps with a stripe along both. */
const drawWalls = (env: DrawEnv, corner: Corner, lit: string, dim: string, stripe: boolean) => {
  const { W, H, sc } = env
  const { y, above, below, own, other, grown } = corner
  const stretch = (side: Wall, top: number, bottom: number): Point[] => {
    const at = (along: number, down: number) => onWall(corner, side, along, down)
    const end = side.length * grown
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
  const stripes = [own, other].map((side) => stretch(side, 0.55 * below, 0.72 * below))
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
    const along = fromCorner(other, pen, middle)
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

type WallParams = { font: FontKey; side: number; yaw: number; orbit: number; eye: number }

/** The corner as the viewer has it now, who swings round to it, sways, and swings away as the cut leaves. */
const cornerOf = (env: DrawEnv, { side, yaw, orbit, eye }: WallParams): Corner => {
  const { W, H, lt, ltb, pOut } = env
  const port = isPort(env)
  const far = 1.05 * Math.max(W, H)
  const swing = 2.2 * (1 - E.outCubic(lt / SWINGS_IN)) + 0.15 * Math.sin(0.35 * ltb) + 1.5 * E.inCubic(pOut)
  const angle = (yaw + orbit * swing) * DEG
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  const own: Wall = { right: side * sin, away: cos, length: far * (port ? 1.5 : 1.15) }
  const other: Wall = { right: -side * cos, away: sin, length: 1.2 * far }
  const [x, y] = [W / 2 - side * W * (port ? 0.3 : 0.22), H * (0.5 + eye)]
  const [above, below] = [H * (port ? 0.26 : 0.4), H * (port ? 0.2 : 0.34)]
  const grown = presence(env, E.outCubic, 0.5)
  return { x, y, far, above, below, own, other, grown }
}

/** The lyric along its wall, glyph by glyph, as far as the wall has grown. */
const writeOnWall = (
  env: DrawEnv,
  corner: Corner,
  { font, yaw, orbit }: WallParams,
  look: { color: string; plate: string },
): BBox | null => {
  const { W } = env
  const { far, above, below, own, grown } = corner
  const lines = wallRows(env).map((text) => sideBySide(text, font, 1.04))
  const longest = Math.max(1, ...lines.map(({ length }) => length))
  // A tall frame shows only so much of the wall: beyond it a single long line would lose its end.
  const inFrame = lengthSeen(far, 0.47 * W + Math.abs(corner.x - W / 2), (yaw + 0.15 * orbit) * DEG)
  const size = Math.min(
    (0.62 * (above + 0.5 * below)) / (1.15 * lines.length),
    Math.min(0.86 * own.length, inFrame - 0.07 * own.length) / longest,
  )
  const boxes = lines.flatMap(({ length, things }, row) => {
    const down = -0.25 * above + (row - (lines.length - 1) / 2) * 1.15 * size
    return things.map(({ ch, i, at: middle }) => {
      const along = fromCorner(own, length * size, (length / 2 + middle) * size)
      if (along > grown * own.length) return null
      const glyph = { text: ch, font, size, x: 0, y: 0, ...look, noHold: true, mi: wallMi(row, i) }
      return lyricOn(env, faceAt(corner, own, along, down), glyph)
    })
  })
  return boxes.reduce(unionBB, null)
}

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
    const { cut, sc } = env
    const { stripe, tone } = cut.params
    const corner = cornerOf(env, cut.params)
    const plate = tone === 'plate' ? plateCol([sc.ink, sc.fg], sc) : layC(sc, lum(sc.bg) < 0.5 ? 0.1 : 0.07)
    const dim = shade(sc, plate, -0.3)
    drawWalls(env, corner, shade(sc, plate, 0.06), dim, stripe)
    drawSmallType(env, corner, mix(dim, textOnPlate(dim, sc), 0.55))

    const color = tone === 'plate' ? textOnPlate(plate, sc) : sc.fg
    return writeOnWall(env, corner, cut.params, { color, plate })
  },
})
