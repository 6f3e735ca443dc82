/** What falls or rises through the frame. A particle that leaves it comes back in on the other side. */
import type { Point } from '../../contract'
import { clamp, DEG, E, r } from '../../core'
import { clearOf, type Disc, placedPts, ROUND, rectPts, reentering, type Segment, wrap } from '../../kit'
import { accent } from './kit'

/** A flat piece about (x, y), of an outline 1 high; it looks narrower while it turns over. */
const piece = (outline: readonly Point[], x: number, y: number, w: number, h: number, turn: number) =>
  placedPts(
    outline.map(([px, py]): Point => [px * w, py * h]),
    x,
    y,
    turn,
  )

/** How wide a piece looks that turns over `rate` / 2π times a second. */
const facing = (seconds: number, rate: number, phase: number, least: number): number =>
  Math.max(least, Math.abs(Math.cos(seconds * rate + phase)))

/**
 * Centred on zero with sides of 1, so that `piece` can scale it and turn it about its own middle.
 */
const PAPER = rectPts(-0.5, -0.5, 1, 1)

/** Scraps of paper fall about the lyric, never across it, and drop away as it leaves. */
export const confetti = accent({
  name: '紙吹雪',
  tags: ['pop', 'emotional'],
  w: 0.9,
  layer: 'front',
  draw(env, brush, { seed, n }) {
    const { W, H, sc, lt, ltb, pOut, u, box } = env
    const scraps: Point[][][] = [[], [], [], []]
    for (let i = 0; i < 26 + 9 * n; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      // Scraps pop up one after another, up to 0.35 late, and overshoot their size a little. Until
      // its turn comes a scrap has no positive width and is skipped.
      const w = (11 + 11 * chance(8)) * u * E.outBack((lt - 0.35 * chance(1)) / 0.3, 1.8)
      if (w <= 0) continue
      const sway = Math.sin(ltb * (1 + 1.8 * chance(5)) + 6 * chance(6)) * (10 + 30 * chance(7)) * u
      const x = W * chance(4) + sway
      // The exit multiplies the whole distance fallen, up to double at pOut = 1, so scraps that
      // have already fallen further drop away faster.
      const fallen = (70 + 110 * chance(2)) * u * ltb * (1 + E.inCubic(pOut))
      const y = reentering(H * chance(3) + fallen, H, 40 * u)
      // Only the drawing is skipped near the lyric. The position is worked out afresh from the
      // time, so the scrap shows up again further along its path.
      if (clearOf(box, x, y, 10 * u, 24 * u) <= 0.5) continue
      const turn = 360 * chance(10) + (8 * (chance(11) - 0.5) * ltb) / DEG
      const shown = w * facing(ltb, 2 + 4 * chance(12), 6 * chance(13), 0.15)
      scraps[i % 4].push(piece(PAPER, x, y, shown, w * (0.4 + 0.3 * chance(9)), turn))
    }
    // The order of the colours settles which quarter of the scraps gets which, with one `polys`
    // call for each group.
    for (const [i, color] of [sc.accent, sc.accent2, sc.fg, sc.sub].entries()) {
      brush.polys(scraps[i], color, 0.95)
    }
  },
})

/**
 * The right half from top to bottom. `PETAL` mirrors it and reverses the copy, so that the outline
 * runs round without crossing itself.
 */
const HALF_PETAL: Point[] = [
  [0.16, -0.38],
  [0.3, -0.18],
  [0.36, 0.04],
  [0.32, 0.24],
  [0.22, 0.42],
  [0.1, 0.5],
]
/** Pointed above, with a notch below. */
const PETAL: Point[] = [
  [0, -0.5],
  ...HALF_PETAL,
  [0, 0.4],
  ...HALF_PETAL.map(([x, y]): Point => [-x, y]).reverse(),
]

/** Cherry petals drift by on the wind, turning over, and keep clear of the lyric. */
export const petals = accent({
  name: '花びら',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  layer: 'front',
  draw(env, brush, { seed, n, right }) {
    const { W, H, sc, lt, ltb, u, box, dark } = env
    const pink: Point[][] = []
    const pale: Point[][] = []
    for (let i = 0; i < 10 + 5 * n; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const length = (24 + 20 * chance(8)) * u * E.outCubic((lt - 0.4 * chance(1)) / 0.35)
      if (length <= 0) continue
      const blown = (right ? 1 : -1) * (30 + 50 * chance(3)) * u * ltb
      const sway = Math.sin(ltb * (0.8 + chance(5)) + 6 * chance(6)) * 30 * u
      // Wind and sway are added before the position is brought back into range, so a petal that
      // sways out at one side returns at the other.
      const x = reentering(W * chance(4) + blown + sway, W, 60 * u)
      const y = reentering(H * chance(7) + (40 + 60 * chance(2)) * u * ltb, H, 60 * u)
      if (clearOf(box, x, y, 12 * u, 28 * u) <= 0.5) continue
      const turn = 360 * chance(9) + (3 * (chance(10) - 0.5) * ltb) / DEG
      const shown = length * facing(ltb, 1.2 + 2 * chance(11), 6 * chance(12), 0.2)
      const group = chance(13) < 0.7 ? pink : pale
      group.push(piece(PETAL, x, y, shown, length, turn))
    }
    brush.polys(pink, sc.accent, 0.9)
    brush.polys(pale, dark ? sc.fg : sc.sub, 0.85)
  },
})

/** Fine slanting rain in three depths, behind the lyric. */
export const rainStreaks = accent({
  name: '雨の筋',
  tags: ['emotional', 'calm', 'glitch'],
  w: 0.9,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, u, hair, dark }, given, P) {
    const { seed, n } = P
    // Sideways shift per unit of fall, from an angle of 8 + 10 * P.r degrees; its sign follows
    // `right`. Both the position and the streak use it, so drops move along their own line.
    const slant = (P.right ? 1 : -1) * Math.tan((8 + 10 * P.r) * DEG)
    const depths: Segment[][] = [[], [], []]
    for (let i = 0; i < 60 + 16 * n; i++) {
      const depth = r(seed, i, 1)
      const length = (36 + 80 * depth) * u
      const span = H + length + 80 * u
      const fallen = (1200 + 1300 * depth) * u * ltb
      // y runs from -length - 40 * u to H + 40 * u, so a streak is wholly out of the frame when it
      // starts over at the top.
      const y = wrap(r(seed, i, 2) * span + fallen + length + 40 * u, span) - length - 40 * u
      // The start is spread over the frame's width plus the sideways shift of a whole fall, so no
      // corner stays dry. With W = 1000 and H * slant = 200, x covers -200 to 1000 at y = 0 and 0
      // to 1200 at y = H.
      const x = r(seed, i, 3) * (W + H * Math.abs(slant)) - Math.max(0, H * slant) + y * slant
      const streaks = depths[depth < 0.4 ? 0 : depth < 0.8 ? 1 : 2]
      streaks.push([x, y, x + length * slant, y + length])
    }
    const brush = given.fainter(E.outCubic(lt / 0.45) * (dark ? 1 : 0.75))
    const color = dark ? sc.sub : sc.fg
    brush.segs(depths[0], color, hair(0.9), 0.18)
    brush.segs(depths[1], color, hair(1.2), 0.3)
    brush.segs(depths[2], color, 1.6 * u, 0.46)
  },
})

/** Snow in three depths, the nearest flakes with a soft rim, sways down behind the lyric. */
export const snow = accent({
  name: '雪',
  tags: ['calm', 'emotional'],
  w: 0.8,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, u, dark }, given, { seed, n, right }) {
    const layers: Disc[][] = [[], [], []]
    for (let i = 0; i < 46 + 14 * n; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      // The same salt gives the same number twice, so this is one draw: about half the flakes are
      // far, 35% in the middle and 15% near.
      const layer = chance(1) < 0.5 ? 0 : chance(1) < 0.85 ? 1 : 2
      const fallen = (22 + 22 * layer + 14 * chance(3)) * u * ltb
      const sway = Math.sin(ltb * (0.6 + chance(6)) + 6 * chance(7)) * (8 + 10 * layer) * u
      const x = reentering(W * chance(5) + sway + (right ? 8 : -8) * u * ltb, W, 10 * u)
      const y = reentering(H * chance(4) + fallen, H, 10 * u)
      layers[layer].push([x, y, [2, 3.4, 5.6][layer] * u * (0.8 + 0.4 * chance(2))])
    }
    const brush = given.fainter(E.outCubic(lt / 0.5) * (dark ? 1 : 0.55))
    const color = dark ? sc.fg : sc.sub
    // Rims go under the flakes, which are drawn after them; the farthest layer has none.
    const rims = [...layers[1], ...layers[2]].map(([x, y, radius]): Disc => [x, y, 2.2 * radius])
    brush.dots(rims, color, 0.08)
    for (const [i, alpha] of [0.35, 0.55, 0.75].entries()) brush.dots(layers[i], color, alpha)
  },
})

/** Embers or motes rise behind the lyric, each with a short trail, and fade towards the edges. */
export const risingParticles = accent({
  name: '立ち上る粒',
  tags: ['emotional', 'calm', 'glitch'],
  w: 0.9,
  layer: 'back',
  subtle: true,
  draw({ W, H, sc, lt, ltb, u, hair, dark }, given, P) {
    const { seed, n, v } = P
    const glows: Disc[] = []
    const trails: Segment[][] = [[], [], []] // the faintest first
    const dots: Disc[][] = [[], [], []]
    const diamonds: Point[][][] = [[], [], []]
    for (let i = 0; i < 24 + 10 * n; i++) {
      const chance = (salt: number) => r(seed, i, salt)
      const speed = (40 + 90 * chance(1)) * u
      const span = H + 120 * u
      // Counted down from H + 60 * u to -60 * u, so a particle starts over while outside the
      // frame.
      const y = H + 60 * u - wrap(span * chance(2) + speed * ltb, span)
      // Strongest at half height, gone at both edges. The clamp keeps the sine from going negative
      // outside the frame, where the power 0.7 would give NaN.
      const strength = Math.sin(Math.PI * clamp(1 - y / H)) ** 0.7
      if (!(strength > 0.05)) continue
      // Sorting the strength into three bands lets the particles be drawn in a few calls, each
      // with one opacity, rather than one by one.
      const band = strength > 0.66 ? 2 : strength > 0.33 ? 1 : 0
      const rate = 0.7 + chance(4)
      const phase = ltb * rate + 6 * chance(5)
      const x = W * chance(3) + Math.sin(phase) * 14 * u
      const drift = Math.cos(phase) * rate * 14 * u // a second, sideways
      const size = (1.6 + 2.6 * chance(6)) * u
      const foot = y + 1.5 * size
      // The trail points back along the path, by 0.28 of a second at the present speed both ways.
      // At 100 * u a second it reaches 28 * u down.
      trails[band].push([x, foot, x - 0.28 * drift, foot + 0.28 * speed])
      if (size > 3 * u) glows.push([x, y, 3.2 * size])
      if (v % 3 < 2) dots[band].push([x, y, size])
      else {
        const tall = 1.6 * size
        diamonds[band].push([
          [x, y - tall],
          [x + size, y],
          [x, y + tall],
          [x - size, y],
        ])
      }
    }
    const brush = given.fainter(E.outCubic(lt / 0.45))
    // With remainder 1, `v` differs from remainder 0 only in taking the accent colour; remainder 2
    // keeps the plain colours but has diamonds.
    const color = P.accent || v % 3 === 1 ? sc.accent : dark ? sc.fg : sc.sub
    brush.dots(glows, color, 0.06)
    for (const band of [0, 1, 2]) {
      brush.segs(trails[band], color, hair(), [0.08, 0.16, 0.26][band], ROUND)
      brush.dots(dots[band], color, [0.25, 0.5, 0.85][band])
      brush.polys(diamonds[band], color, [0.25, 0.5, 0.85][band])
    }
  },
})
