/** The lyric spelt with toy letters: magnets on a fridge, tiles of a word game. */
import type { Cut, DrawEnv, FontKey, Point, Scheme } from '../../contract'
import {
  clamp,
  DEG,
  E,
  h,
  isKanji,
  isKata,
  isPunct,
  isSmallKana,
  lerp,
  lum,
  mix,
  padNumber,
  r,
  rgba,
  rr,
  rs,
  sid,
  sum,
} from '../../core'
import {
  darkOf,
  furniture,
  gIn,
  isPort,
  layC,
  lightOf,
  linear,
  miAt,
  placed,
  plateCol,
  presence,
  type Rect,
  ramp,
  remaining,
  type Stop,
  shortSide,
  standsAt,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, unionBB } from '../../text'
import { safeStroke } from './ink-maps'
import {
  carriedFrom,
  copySize,
  type Face,
  fadingBrush,
  fattened,
  gridCells,
  longestOf,
  lyricOn,
  objCols,
  shade,
  sideBySide,
} from './kit'
import { rowsOf } from './rows'

/**
 * A stray is picked by indexing this string with a hash, so each sign must be a single UTF-16
 * unit; an emoji would be cut in half.
 */
const DECOYS = 'ABCDEFGHKMNPRSTXYZ0123456789★♥♪?!'

/** How large a magnet is beside the others. */
const magnetSize = (ch: string): number => {
  // Kanji set the full measure, and the others are parts of it. The tests run in this order, so
  // punctuation is settled before small kana.
  if (isKanji(ch)) return 1
  return isPunct(ch) ? 0.6 : isSmallKana(ch) ? 0.7 : 0.86
}

const SNAPS = 0.16 // seconds

/**
 * When magnet q sets out. The gap between magnets narrows for a longer lyric: for 3 seconds and 14
 * glyphs it is 0.96 / 14 = 0.069, so the last starts at about 1.07; with 8 glyphs 0.12 is held to
 * 0.1.
 */
const snapsFrom = ({ dur, text }: Cut, q: number): number =>
  0.18 + q * clamp((0.32 * dur) / glyphCount(text), 0.04, 0.1)

/** The door slides up into its place, with a faint sheen on it; its handle is at the right (1) or left. */
const drawDoor = (env: DrawEnv, [x, y, w, high]: Rect, handle: number) => {
  const { ctx, H, sc } = env
  const short = shortSide(env)
  const there = presence(env, E.outCubic, 0.45)
  const colour = layC(sc, lum(sc.bg) < 0.5 ? 0.07 : 0.06)
  const panel = [x, y + 0.04 * H * (1 - there), w, high, 0.03 * short] as const
  // Two soft bands, with a hard edge between them from 0.45 to 0.5. The gradient is pinned to the
  // door's final place, so the panel slides up beneath it.
  const sheen: Stop[] = [
    [0, rgba(lightOf(sc), 0.06)],
    [0.45, rgba(lightOf(sc), 0)],
    [0.5, rgba(lightOf(sc), 0.04)],
    [1, rgba(lightOf(sc), 0)],
  ]
  // This is the left edge of a bar 0.016 wide, in parts of the short side. That is why the offsets
  // differ: 0.05 at the right leaves a margin of 0.034, close to the 0.035 at the left.
  const grip = handle > 0 ? x + w - 0.05 * short : x + 0.035 * short
  const brush = furniture(env).fainter(there)
  brush.rects([panel], colour)
  brush.frames([panel], layC(sc, 0.16), Math.max(1, 0.002 * short))
  env.rrect(...panel, linear(ctx, [x, y], [x + w, y + high], sheen), there, false)
  brush.rects(
    [[grip, H / 2 - 0.17 * high, 0.016 * short, 0.34 * high, 0.008 * short]],
    mix(colour, sc.fg, 0.2),
  )
}

type Strays = { df: FontKey; decoys: number; colOff: number }

/** Stray magnets pop on above and below a lyric of a size, in so many rows. */
const drawStrays = (env: DrawEnv, door: Rect, size: number, rows: number, { df, decoys, colOff }: Strays) => {
  const { H, cut, sc, lt } = env
  const { seed } = cut
  const [left, top, wide, high] = door
  const colours = objCols(sc)
  const brush = fadingBrush(env, { font: df, align: 'center', track: 0 })
  // The band that the lyric takes up, which strays should keep out of: for two rows of size 100 it
  // reaches 124 above and below the middle.
  const [bandTop, bandEnd] = [-0.62, 0.62].map((k) => H / 2 + k * rows * size)
  for (let d = 0; d < decoys; d++) {
    const e = ramp(lt, 0.05 + 0.04 * d, 0.2)
    if (!e) continue
    const sz = Math.min(size * rr(0.36, 0.58, seed, d, 14), 0.09 * shortSide(env))
    // Odd strays go below the lyric and even ones above. The min and max keep a strip of at least
    // 0.02 of the door's height when a large lyric leaves no room, so the range never turns over.
    const [highest, lowest] =
      d % 2
        ? [Math.min(top + 0.9 * high - 0.6 * sz, bandEnd + 0.8 * sz), top + 0.92 * high - 0.6 * sz]
        : [top + 0.08 * high + 0.6 * sz, Math.max(top + 0.1 * high + 0.6 * sz, bandTop - 0.8 * sz)]
    // Strays d and d + 1 of a pair share a column, one above and one below, and the random part
    // keeps off the column's edges. With 7 decoys there are 4 columns; for d = 5 and a draw of 0.5
    // the slot is 2.5 / 4 = 0.625.
    const slot = (Math.floor(d / 2) + 0.2 + 0.6 * r(seed, d, 12)) / Math.ceil(decoys / 2)
    const [x, y] = [left + wide * (0.1 + 0.8 * slot), lerp(highest, lowest, r(seed, d, 11))]
    const ch = DECOYS[h(seed, d, 13) % DECOYS.length]
    const pose = { size: sz * (1 + 0.25 * (1 - E.outCubic(e))), rot: 25 * rs(seed, d, 15) }
    const look = (colour: string, a: number) => ({ ...pose, ...fattened(0.08 * sz, colour), alpha: a * e })
    brush.label(ch, x + 0.05 * sz, y + 0.07 * sz, look(darkOf(sc), 0.28))
    brush.label(ch, x, y, look(colours[(d + 2 + colOff) % colours.length], 0.85))
  }
}

/**
 * Chunky magnets snap onto a fridge door one after another and spell the lyric, among stray letters and
 * digits.
 */
export const magnets = layout({
  name: 'マグネット',
  tags: ['pop', 'graphic'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 14,
  treat: false,
  busy: true,
  enterBias: { cut: 2.5, pop: 1.3, drop: 0.8, slice: 0.2, wipe: 0.2, stretch: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    df: rng.pick(fontsOf(style, ['display', 'body'])), // of the strays
    decoys: rng.int(6, 11),
    handle: rng.pick([1, -1]), // of the door, at its right or left edge
    colOff: rng.int(0, 4), // the first colour
    tilt: rng.range(6, 12), // at most, degrees
  }),

  // Uses the same start time as render does, for the last glyph, so a change to snapsFrom moves
  // both together.
  buildUp: (env) => standsAt(env, snapsFrom(env.cut, glyphCount(env.cut.text) - 1), SNAPS),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, handle, colOff, tilt } = cut.params
    const { seed } = cut
    if (!glyphCount(cut.text)) return null
    const texts = rowsOf(cut.text, isPort(env) ? 4 : 8)
    const rows = texts.map((text) => sideBySide(text, font, 1.1, magnetSize))
    // Width of a row as if punctuation and small kana were as wide as other kana, so they don't
    // make the lyric larger. It is used only for the size; the places come from `rows`.
    const room = (text: string) => sideBySide(text, font, 1.1, (ch) => (isKanji(ch) ? 1 : 0.86)).length
    const door: Rect = [0.04 * W, 0.05 * H, 0.92 * W, 0.9 * H]
    // The tightest of three limits wins. With W 1920, H 1080, one row and a room of 8 they are
    // 237.6, 540 and about 176.6, so the width decides. The max with 1 keeps the divisor from
    // falling to zero.
    const size = Math.min(
      0.22 * shortSide(env),
      (0.56 * H) / 1.12 / rows.length,
      (0.8 * door[2]) / Math.max(1, ...texts.map(room)),
    )
    if (env.pass === 'main') {
      drawDoor(env, door, handle)
      drawStrays(env, door, size, rows.length, cut.params)
    }

    const colours = objCols(sc)
    const brush = fadingBrush(env, { align: 'center', track: 0 })
    // One flat list, so that q counts on over the row breaks and the magnets snap in reading
    // order.
    const all = rows.flatMap(({ things }, row) => things.map((thing) => ({ ...thing, row })))
    const boxes = all.map(({ ch, at, size: k, row }, q) => {
      const from = snapsFrom(cut, q)
      // Left unclamped on purpose of the wobble below, which runs on after f has passed 1.
      const f = (lt - from) / SNAPS
      if (f < 0) return null
      const lift = Math.max(0, 1 - f)
      // Only used from f = 1 on. It begins at 0.95, a squash on impact just after the fall has
      // shrunk to 1, and dies away: at f = 2 it is about 1.002.
      const wobble = 1 - 0.05 * Math.exp(3.2 * (1 - f)) * Math.cos(3 * (f - 1))
      const sz = size * k * (f < 1 ? 1.28 - 0.28 * E.inQuad(f) : wobble)
      const x = W / 2 + (at + 0.04 * rs(seed, q, 1)) * size
      const y = H / 2 + ((row - (rows.length - 1) / 2) * 1.14 + 0.08 * rs(seed, q, 2)) * size
      const rot = tilt * rs(seed, q, 3)
      // Steps of seven reach all colours, and give neighbours different ones, as long as the
      // number of colours is not a multiple of seven.
      const colour = colours[(7 * q + colOff) % colours.length]
      const glyph = { text: ch, font, size: sz, rot }
      const stroke = safeStroke(env, ch, font, 0.08) * sz
      // The higher it is lifted, the farther its shadow falls.
      const [fallX, fallY] = [size * k * (0.04 + 0.12 * lift), size * k * (0.06 + 0.18 * lift)]
      // Fainter while the magnet is high: 0.15 at the start and 0.3 once it lies on the door.
      const shadow = { ...glyph, ...fattened(stroke, darkOf(sc)), alpha: 0.3 - 0.15 * lift }
      brush.label(ch, x + fallX, y + fallY, shadow)
      return mainDraw(env, {
        ...glyph,
        ...fattened(stroke, colour),
        x,
        y,
        plain: true,
        mi: miAt(env, from),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** A to Z. */
const LETTER_POINTS = [1, 3, 3, 2, 1, 4, 2, 4, 1, 8, 5, 1, 3, 1, 1, 3, 10, 1, 1, 1, 1, 4, 4, 8, 4, 10]

/** What a tile is worth, always the same for the same glyph. */
const tilePoints = (ch: string): number => {
  // Other scripts, digits and signs give an index outside the table, and the lookup is then
  // undefined. No entry may be 0, or the truth test below would pass that letter on to the later
  // rules.
  const letter = ch.toUpperCase().charCodeAt(0) - 65
  if (LETTER_POINTS[letter]) return LETTER_POINTS[letter]
  if (isKanji(ch)) return 3 + (sid(ch) % 8)
  if (isSmallKana(ch)) return 5
  if (isPunct(ch)) return 0
  return isKata(ch) ? 2 + (sid(ch) % 2) : 1 + (sid(ch) % 3)
}

/**
 * Shared by the drawn tile and the `plate` given with its glyph, so the two colours can't drift
 * apart.
 */
const tileFace = (sc: Scheme) => mix(lightOf(sc), sc.accent, 0.1)

/** A tile of side k about the origin, leaning back a little, with what it is worth in its corner. */
const drawTile = (env: DrawEnv, k: number, points: number) => {
  const { sc } = env
  const [face, color] = [tileFace(sc), darkOf(sc)]
  // The tile's middle lies 0.05 k above the origin, so it reaches from -0.55 k to 0.45 k. The
  // glyph's face in render is raised by the same 0.05 k.
  const tile = (dx: number, dy: number): Rect => [(dx - 0.5) * k, (dy - 0.55) * k, k, k, 0.1 * k]
  const brush = fadingBrush(env, { size: 0.17 * k, align: 'center', track: 0, color })
  brush.rects([tile(0.03, 0.06)], mix(face, color, 0.3))
  brush.rects([tile(0, 0)], face, 1, { ghosts: gIn(env) })
  brush.segs(
    [[-0.38 * k, -0.5 * k, 0.38 * k, -0.5 * k]],
    mix(face, '#FFFFFF', 0.35),
    Math.max(1, 0.025 * k),
    0.7,
  )
  if (points) brush.label(String(points), 0.35 * k, 0.28 * k, { alpha: 0.85 })
}

/** What the landed tiles are worth: below the `lowest` rack, `half` to either side of the middle. */
const drawScore = (
  env: DrawEnv,
  all: { ch: string; landed: boolean }[],
  k: number,
  half: number,
  lowest: number,
) => {
  const { W, sc, lt } = env
  const total = sum(all.map(({ ch }) => tilePoints(ch)))
  const won = sum(all.map(({ ch, landed }) => (landed ? tilePoints(ch) : 0)))
  const size = Math.max(copySize(env), 0.16 * k)
  const y = lowest + 1.6 * size
  // The accent marks a full score. The test for a total above 0 keeps a lyric of nothing but
  // punctuation from counting as won at once.
  const color = won === total && total > 0 ? sc.accent : sc.fg
  const brush = fadingBrush(env).fainter(E.outCubic(ramp(lt, 0.2, 0.3)))
  brush.label('SCORE', W / 2 - half, y, { size, track: 0.3 })
  brush.label(padNumber(won, 3), W / 2 + half, y, { size: 1.5 * size, align: 'right', color })
}

const TRAVELS = 0.28 // seconds

/**
 * For 3 seconds and 10 glyphs the gap is 0.108, so the last tile sets out at about 1.09 and lands
 * 0.28 later.
 */
const travelsFrom = ({ dur, text }: Cut, i: number): number =>
  0.12 + i * clamp((0.36 * dur) / glyphCount(text), 0.05, 0.12)

/** Tile i at f of its way to x, y: it `drops` with a spin and bounces, or hops in from the right. */
const tileOnItsWay = (env: DrawEnv, drops: boolean, [x, y]: Point, k: number, i: number, f: number) => {
  const { W, H, cut } = env
  if (!drops) {
    // Clamped, since f runs on after landing and the tile would otherwise hop again.
    const hop = 0.15 * k * Math.sin(Math.PI * clamp(f))
    return { x: lerp(W + k, x, E.outCubic(f)), y: y - hop, turn: 10 * (1 - E.outCubic(f)) }
  }
  const since = Math.max(0, f - 1) * TRAVELS
  // Zero at the moment of landing, so the fall joins on without a jump, then smaller hops about
  // 0.17 seconds apart. At 0.06 seconds it is about 0.025 k.
  const bounce = 0.06 * k * Math.abs(Math.sin(18 * since)) * Math.exp(-since / 0.08)
  const turn = Math.max(0, 1 - f) * 30 * rs(cut.seed, i, 2)
  return { x, y: lerp(y - H / 2, y, E.inQuad(f)) - bounce, turn }
}

/** The tiles of a word game slide or drop onto their racks, a glyph on each, and the score climbs. */
export const tiles = layout({
  name: '文字タイル',
  tags: ['pop', 'editorial', 'graphic'],
  w: 0.7,
  fits: (n) => n >= 1 && n <= 14,
  portrait: 0.7,
  treat: 'safe',
  enterBias: { cut: 3, pop: 0.8, blur: 0.4, slice: 0.2, wipe: 0.2, stretch: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    from: rng.pick(['right', 'right', 'drop']),
    rack: rng.pick(['accent', 'ink', 'sub']),
    score: rng.chance(0.75),
  }),

  buildUp: (env) => standsAt(env, travelsFrom(env.cut, glyphCount(env.cut.text) - 1), TRAVELS),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut } = env
    const { font, from, rack, score } = cut.params
    const rows = rowsOf(cut.text, isPort(env) ? 5 : 9)
    const all = gridCells(rows)
    const n = all.length
    if (!n) return null
    const per = longestOf(rows)
    // Tiles stand 1.08 k apart and racks 1.75 k. For W 1920, H 1080, one row of 8, the limits are
    // about 174.5, 382.6 and 216, so k is 174.5.
    const k = Math.min((0.84 * W) / (1.08 * per + 0.6), (0.62 * H) / 1.75 / rows.length, 0.2 * shortSide(env))

    const color = darkOf(sc)
    const wood = plateCol(
      { accent: [sc.accent, sc.ink], sub: [sc.sub, sc.ink], ink: [sc.ink, sc.accent] }[rack]!,
      sc,
    )
    const brush = fadingBrush(env)
    const there = E.outCubic(lt / 0.4)
    const ghosts = gIn(env)

    const travelled = (i: number) => (lt - travelsFrom(cut, i)) / TRAVELS
    const boxes = rows.flatMap((text, row) => {
      const count = [...text].length
      const y = H / 2 + (row - (rows.length - 1) / 2) * 1.75 * k
      const shelf = y + 0.42 * k
      // Half the rack's width: it opens from 30% to full and draws in again as the cut leaves. The
      // tiles' places don't depend on it.
      const half = ((1.08 * count + 0.5) * k * (0.3 + 0.7 * there * remaining(env))) / 2
      /** A line along the rack, `down` from the shelf; its ends are moved to the right. */
      const along = (down: number, left: number, right: number): Point[] => [
        [W / 2 - half + left * k, shelf + down * k],
        [W / 2 + half + right * k, shelf + down * k],
      ]
      // The far line is reversed so that the outline runs round the shape and doesn't cross
      // itself.
      brush.polys([[...along(0.34, 0.06, 0.06), ...along(0.42, 0.2, 0.2).reverse()]], color, 0.25 * there)
      brush.rects([[W / 2 - half, shelf - 0.12 * k, 2 * half, 0.14 * k]], shade(sc, wood, -0.3), there)

      const shown = all
        .filter((cell) => cell.row === row)
        .map(({ ch, i, j, across }) => {
          // Counted by i, the place in the whole lyric, whereas leaving goes by j, the place in
          // the row, so all rows empty at the same time.
          const f = travelled(i)
          if (f <= 0) return null
          const home = W / 2 + 1.08 * across * k
          const place = tileOnItsWay(env, from === 'drop', [home, y], k, i, f)
          // Tiles leave to the left, the first of a row ahead. In a row of 5 at pOut 0.5, tile 0
          // is at 0.7 and tile 4 at 0.38; at pOut 1 even the last is past 1.
          place.x -= E.inCubic(1.4 * pOut - (0.4 * j) / count) * (home + 3 * k)

          placed(ctx, place.x, place.y, place.turn, 1, () => drawTile(env, k, tilePoints(ch)))
          const [sin, cos] = [Math.sin(place.turn * DEG), Math.cos(place.turn * DEG)]
          // The tile's turn and place as a matrix, so the glyph leans with the tile. It must
          // follow the change to place.x above, or the glyph would stay behind when the tile
          // leaves.
          const face: Face = [cos, sin, -sin, cos, place.x, place.y - 0.05 * k]
          const glyph = {
            text: ch,
            font,
            size: 0.6 * k,
            x: -0.06 * k,
            y: -0.05 * k,
            color,
            plate: tileFace(sc),
          }
          return lyricOn(env, face, { ...glyph, ...carriedFrom(env, travelsFrom(cut, i)) })
        })
      // Painted after the tiles, so that it covers their feet: they end at y + 0.45 k and it
      // begins at y + 0.44 k.
      const front = [...along(0.02, 0, 0), ...along(0.34, 0.06, -0.06).reverse()]
      brush.polys([front], wood, there, { ghosts })
      brush.stroke(front.slice(0, 2), shade(sc, wood, 0.3), Math.max(1, 0.02 * k), there)
      return shown
    })

    if (score) {
      // The foot of the last rack's front: 0.42 k down to the shelf and 0.34 k more.
      const lowest = H / 2 + ((rows.length - 1) / 2) * 1.75 * k + 0.76 * k
      const glyphs = all.map(({ ch, i }) => ({ ch, landed: travelled(i) >= 1 }))
      drawScore(env, glyphs, k, ((1.08 / 2) * Math.min(per, n) + 0.25) * k, lowest)
    }
    return boxes.reduce(unionBB, null)
  },
})
