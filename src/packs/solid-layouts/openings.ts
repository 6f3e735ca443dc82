/** The lyric comes out of something that opens: a bang, folded paper, a zip. */
import type { DrawEnv, Point } from '../../contract'
import { clamp, contrast, DEG, E, lerp, mix, r, rr, rs, wordSpaced } from '../../core'
import {
  type Brush,
  boxAbout,
  darkOf,
  firstOK,
  fitted,
  flat,
  furniture,
  gIn,
  isPort,
  lightOf,
  miAt,
  onPlate,
  placed,
  placedPts,
  plateCol,
  pointAt,
  ramp,
  ray,
  rectPts,
  remaining,
  restBox,
  type Segment,
  shortSide,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, layoutText } from '../../text'
import { rowsOf, shade } from './kit'

/** The lyric bangs out on a comic's jagged star, with a shock ring, speed lines and splinters. */
export const burst = layout({
  name: 'ドカン',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 12,
  emph: 1.6,
  treat: 'safe',
  enterBias: { cut: 1.6, pop: 1.6, zoom: 1.4, blur: 0.5, slice: 0.3, wipe: 0.3, type: 0.3 },

  // The values are drawn from rng in this order, so adding, dropping or moving a draw also changes
  // what the later ones get.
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
    // These caps keep the star inside the frame at rest. Its largest layer has size 1.12 and
    // points worn up to 1.22, so with r between 0 and 1 a tip lies at most 1.12 × 1.22 × 0.355 W,
    // about 0.485 W, from the centre.
    const mostX = 0.355 * W
    const mostY = Math.min(0.355 * H, mostX * (port ? 1.5 : 1.1))
    const set = {
      text: rowsOf(cut.text, port ? 4 : 6).join('\n'),
      font,
      track: 0.02,
      lead: 1.05,
      x: cx,
      y: cy,
    }
    const block = fitted(set, 1.08 * mostX, mostY, 0.24 * short)
    const { w, h } = restBox(block)
    // rx and ry are half-axes made from the lyric's full width and height, so the lettering ends
    // about halfway out. The floor of 0.55 rx keeps a single row from flattening the star, though
    // mostY still wins over it.
    const rx = Math.min(mostX, w / 1.08 + 0.15 * block.size)
    const ry = Math.min(mostY, Math.max(h / 1.08 + 0.15 * block.size, 0.55 * rx))

    const breath = 1 + 0.015 * Math.sin(7 * ltb) * clamp(lt - 0.3)
    // One scale for star, speed lines and lyric, so that they spring out and shrink together. It
    // overshoots 1 on the way in and comes down to 0.4 as pOut reaches 1; the breathing adds
    // nothing before lt 0.3.
    const q = E.outBack(lt / 0.3, 2.2) * (1 - 0.6 * E.inCubic(pOut)) * breath
    const turn = tilt - 25 * (1 - E.outCubic(lt / 0.3)) + 20 * E.inCubic(pOut)
    const boil = Math.floor(step / 3) // the outline is drawn anew
    // Even corners are points, odd ones notches, 180 / spikes degrees apart: 15 spikes give 30
    // corners, 12 degrees from one to the next. k gives a layer its own jitter, and boil renews it
    // on every third step.
    const star = (k: number, size: number, worn: number) =>
      Array.from({ length: 2 * spikes }, (_, i): Point => {
        const out = i % 2 ? sharp + 0.04 * rs(seed, i, k, boil) : 1 + worn * r(seed, i, k, boil)
        const [x, y] = pointAt(0, 0, (180 * i) / spikes + turn, out * size * q)
        return [cx + x * rx, cy + y * ry]
      })

    const wanted = order === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent]
    const colour = plateCol(wanted, sc)
    const second = firstOK(
      [darkOf(sc), lightOf(sc), sc.bg, sc.fg],
      (c) => c !== colour && contrast(c, colour) >= 2.2,
      textOnPlate(colour, sc),
    )
    const brush = furniture(env)
    brush.a = remaining(env)
    // The ring spreads from 0.6 to 1.7 times the larger half-axis while its width and opacity fall
    // to 0, so it needs no condition to end it.
    const ring = ramp(lt, 0, 0.45)
    const ringSize = Math.max(rx, ry) * (0.6 + 1.1 * ring)
    brush.rings([[cx, cy, ringSize]], colour, Math.max(2, 0.012 * short) * (1 - ring), 1 - ring)
    if (lines) {
      // Start and presence depend on step and flicker; direction and length don't, so a line keeps
      // its place. Lines stand 360 / 28 = 12.9 degrees apart and stray by 4.6 at most if rs stays
      // within ±1, which leaves 3.6 degrees between neighbours.
      const rays = Array.from({ length: 28 }, (_, i) => i)
        .filter((i) => r(seed, i, step, 9) >= 0.3)
        .map((i): Segment => {
          const from = 1.25 + 0.15 * r(seed, i, step, 10)
          const angle = (360 * i) / 28 + 4.6 * rs(seed, i, 8)
          const [x0, y0, x1, y1] = ray(0, 0, angle, from, from + 0.2 + 0.25 * r(seed, i, 11))
          return [cx + x0 * rx * q, cy + y0 * ry * q, cx + x1 * rx * q, cy + y1 * ry * q]
        })
      brush.segs(rays, sc.sub, Math.max(1.5, 0.004 * short), 0.7)
    }
    // The splinters have shrunk to nothing by 0.8, just before this condition drops them. Their
    // fall grows with the square of flown, so they fly outwards first and sink later.
    if (debris && lt < 0.9) {
      const flown = E.outCubic(lt / 0.8)
      const splinters = Array.from({ length: 12 }, (_, i) => {
        const [x, y] = pointAt(0, 0, 360 * r(seed, i, 21), 1.05 + 0.6 * flown * rr(0.5, 1.1, seed, i, 22))
        const size = 0.018 * short * (1 - flown)
        const shape = [pointAt(0, 0, 0, 1), pointAt(0, 0, 126, 1), pointAt(0, 0, 235, 0.7)]
        const spin = 360 * r(seed, i, 23) + 344 * flown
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
    // The ring, lines and splinters don't wait for the star. While it is this small there is no
    // lettering to place, hence no box to return.
    if (q <= 0.01) return null

    const plate = star(1, 1.12, 0.22)
    placed(env.ctx, 0.012 * short, 0.016 * short, 0, 1, () => brush.polys([plate], darkOf(sc), 0.3))
    brush.polys([plate], colour, 1, { ghosts: gIn(env) })
    brush.polys([star(2, 0.95, 0.12)], second)
    brush.polys([star(3, 0.89, 0.08)], colour)
    // The notches stay clear of the lyric.
    const corners = layoutText(block).map((g) =>
      Math.hypot((Math.abs(g.x) + g.w / 2) / rx, (Math.abs(g.y) + 0.42 * g.h) / ry),
    )
    // The innermost star has size 0.89, so 0.88 × (sharp - 0.04) stays just inside its deepest
    // notch. corners holds how far out the glyphs reach in units of the half-axes: with sharp 0.7,
    // q 1 and a farthest corner at 0.9, the size is cut to 0.88 × 0.66 / 0.9, about 0.65 of the
    // fitted one.
    const size = block.size * Math.min(1, q, (0.88 * q * (sharp - 0.04)) / Math.max(...corners))
    return mainDraw(env, { ...block, size, rot: 0.6 * turn, color: textOnPlate(colour, sc) })
  },
})

/** A flap of folded paper in turn: cos is 1 while it is shut and shows its back, and below 0 once it lies open. */
interface Flap {
  /**
   * Also tells how far the free edge lies from the hinge, as a share of the flap's length: 1 over
   * the lyric, 0 upright, -0.97 at the full 166 degrees.
   */
  cos: number
  sin: number
}

/** The flaps open one after another, and shut in the same order as the cut leaves. They never lie quite flat. */
const flapAt = ({ lt, pOut }: DrawEnv, turn: number): Flap => {
  // The turns overlap: turn 0 opens from 0.1 to 0.46, turn 3 from 0.49 to 0.85.
  const open = E.inOutCubic((lt - 0.1 - 0.13 * turn) / 0.36)
  // Turn 0 is shut at pOut 0.6 / 1.3 = 0.46 and turn 3 at 0.888 / 1.3 = 0.68. Both must stay below
  // 0.75, where the sheet starts to shrink.
  const kept = 1 - E.inOutCubic((1.3 * pOut - 0.096 * turn) / 0.6)
  // Taking the lesser of the two lets a flap that is still opening when the cut leaves turn back
  // without a jump.
  const angle = 166 * Math.min(open, kept) * DEG
  return { cos: Math.cos(angle), sin: Math.sin(angle) }
}

/** The lyric is written inside a folded sheet, which opens flap by flap: a square on its corner, or a gate. */
export const origami = layout({
  name: '折り紙',
  tags: ['calm', 'pop', 'emotional'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  treat: 'safe',
  enterBias: { cut: 2.5, blur: 0.8, pop: 0.6, slice: 0.2, wipe: 0.3 },

  // A lyric of more than 6 glyphs outside portrait becomes a gate with a chance of 0.6 + 0.4 / 3,
  // about 0.73. Portrait can draw 'gate' as well, but render then folds the square instead.
  plan: (rng, input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    mode: !isPort(input) && input.n > 6 && rng.chance(0.6) ? 'gate' : rng.pick(['blintz', 'blintz', 'gate']),
    col: rng.pick(['accent', 'accent', 'ink']), // of the paper's back
    order: rng.int(0, 3), // the corner that opens first, clockwise from the top
  }),

  render(env) {
    const { W, H, cut, sc, pOut } = env
    const { font, mode, col, order } = cut.params
    const short = shortSide(env)
    const lyric = flat(cut.text)
    const n = glyphCount(lyric)
    const [cx, cy] = [W / 2, H / 2]

    const [light, dark] = [lightOf(sc), darkOf(sc)]
    const wanted = col === 'ink' ? [sc.accent2, sc.accent, sc.ink] : [sc.accent, sc.accent2, sc.ink]
    const back = firstOK(wanted, (c) => contrast(c, light) >= 1.5 && contrast(c, sc.bg) >= 1.3, dark)
    const paper = mix(light, back, 0.05)
    const color = contrast(dark, paper) > 3 ? dark : textOnPlate(paper, sc)
    const crease = mix(paper, dark, 0.22)
    // Stays 1 until pOut 0.75 and then falls to 0, so it is the closed sheet that shrinks; at
    // 0.875 it is 1 - 0.5³ = 0.875.
    const shrunk = 1 - E.inCubic((pOut - 0.75) / 0.25)
    const brush = furniture(env)
    brush.a = remaining(env)
    const sheet = (corners: readonly Point[]) => {
      placed(env.ctx, 0.012 * short, 0.018 * short, 0, 1, () => brush.polys([corners], dark, 0.3))
      brush.polys([corners], paper, 1, { ghosts: gIn(env) })
    }
    /** A flap's colour: its back in the shade as it rises, then the paper, a little darker or lighter than the sheet. */
    const tone = ({ cos }: Flap, lies: number) =>
      cos > 0 ? shade(sc, back, -0.28 * (1 - cos)) : shade(sc, paper, lies * -cos - 0.33 * (1 + cos))

    if (mode === 'gate' && !isPort(env)) {
      const set = { text: rowsOf(lyric, 9).join('\n'), font, track: 0.04, lead: 1.12, x: cx, y: cy, color }
      const block = fitted(set, 0.66 * W, 0.4 * H, 0.2 * short)
      const rest = restBox(block)
      const wide = Math.min(0.86 * W, rest.w + 1.6 * block.size) * shrunk
      const high = Math.min(0.72 * H, rest.h + 1.4 * block.size) * shrunk
      if (wide < 2) return null
      const [top, bottom] = [cy - high / 2, cy + high / 2]
      // A door is a quarter of the sheet wide. With wide at 800 the left hinge is at cx - 200; its
      // free edge travels from cx, where the doors meet, to cx - 394.
      const hinges = [cx - wide / 4, cx + wide / 4]
      sheet(rectPts(cx - wide / 2, top, wide, high))
      brush.segs(
        hinges.map((x) => [x, top, x, bottom]),
        crease,
        1,
        0.8,
      )
      const doors = hinges.map((x, k) => ({ x, k, flap: flapAt(env, k) }))
      // Called once on either side of the lyric: doors past upright lie beneath it, those still
      // covering it go on top. The sign of cos puts a door in exactly one of the two passes.
      const drawDoors = (shut: boolean) => {
        for (const { x, k, flap } of doors) {
          if (flap.cos >= 0 !== shut) continue
          const edge = x + ((k ? -1 : 1) * wide * flap.cos) / 4
          const near = 0.05 * high * flap.sin // its free edge comes towards the viewer
          const free: Point[] = [
            [edge, top - near],
            [edge, bottom + near],
          ]
          const hinge: Point[] = [
            [x, bottom],
            [x, top],
          ]
          brush.polys([[...free, ...hinge]], tone(flap, k ? -0.09 : 0.03))
          if (shut) brush.stroke(free, shade(sc, back, 0.25), 1.5)
          else brush.stroke(hinge, crease, 1)
        }
      }
      drawDoors(false)
      const shown = mainDraw(env, { ...block, size: block.size * shrunk, ...onPlate(env, 0.15) })
      drawDoors(true)
      return shown ?? boxAbout(cx, cy, wide, high)
    }

    const half = (Math.min(0.84 * W, 0.84 * H, 0.95 * short) * shrunk) / 2
    if (half < 1) return null
    const corners = [-90, 0, 90, 180].map((angle) => pointAt(cx, cy, angle, half))
    // between[i] lies midway from corner i to the next one clockwise. Joined up, these points make
    // an upright square with sides as long as half, and those sides are the flaps' hinges.
    const between = corners.map(([x, y], i): Point => {
      const [nextX, nextY] = corners[(i + 1) % 4]
      return [(x + nextX) / 2, (y + nextY) / 2]
    })
    sheet(corners)
    brush.stroke(between, crease, 1, 0.8, { close: true })
    brush.strokes(
      [
        [corners[0], corners[2]],
        [corners[1], corners[3]],
      ],
      crease,
      1,
      0.35,
    )

    const rows = n <= 4 ? 1 : n <= 9 ? 2 : n <= 18 ? 3 : 4
    const text = rowsOf(lyric, Math.ceil(n / rows)).join('\n')
    const set = { text, font, track: 0.02, lead: 1.08, x: cx, y: cy, color }
    // 0.88 × half fits the inner square. half already contains shrunk, so the lyric shrinks with
    // the sheet; the size cap needs the factor too, or a short lyric held by that cap would shrink
    // late.
    const block = fitted(set, 0.88 * half, 0.88 * half, 0.2 * short * shrunk)
    // turn is the place in time, k the corner: with order 2 the bottom flap opens first, then
    // left, top and right.
    const flaps = [0, 1, 2, 3].map((turn) => ({ k: (turn + order) % 4, flap: flapAt(env, turn) }))
    const drawFlaps = (shut: boolean) => {
      for (const { k, flap } of flaps) {
        if (flap.cos >= 0 !== shut) continue
        const [a, b] = [between[(k + 3) % 4], between[k]]
        const [x, y] = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2]
        // The hinge's midpoint is halfway between centre and corner, so one lerp serves both ways:
        // cos 1 puts the tip on the centre, and a negative cos carries it past the hinge towards
        // the corner.
        const tip: Point = [lerp(x, cx, flap.cos), lerp(y, cy, flap.cos)]
        brush.polys([[a, b, tip]], tone(flap, [0.04, -0.1, -0.05, 0.02][k]))
        if (flap.cos <= -0.95) brush.stroke([a, b], crease, 1)
        else brush.stroke([a, tip, b], flap.cos > 0 ? shade(sc, back, 0.2) : crease, 1)
      }
    }
    drawFlaps(false)
    const shown = mainDraw(env, { ...block, ...onPlate(env, 0.12) })
    drawFlaps(true)
    return shown ?? boxAbout(cx, cy, 2 * half, 2 * half)
  },
})

/** Draws the teeth of a zip: shut they mesh, and where it is open each rides on its own edge. */
const drawTeeth = (
  brush: Brush,
  at: (along: number, across: number) => Point,
  gap: (along: number) => number,
  [from, to, pitch]: readonly [number, number, number],
  middle: number,
  colour: string,
) => {
  const long = 0.77 * pitch
  const teeth = Array.from({ length: Math.floor((to - from) / pitch) + 1 }, (_, k) => {
    const x = from + k * pitch
    const side = k % 2 ? -1 : 1
    const open = gap(x)
    // Shut, a tooth reaches 0.385 - 0.216 = 0.17 pitch across the middle, between its neighbours
    // from the other side. Open, it sits on its edge and juts 0.22 pitch into the gap.
    const off = open < 0.5 ? 0.28 * long : open + 0.165 * pitch
    // The slope of the edge, taken from the gap one unit to either side and mirrored for the other
    // edge; placedPts wants degrees.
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

  // The lyric is drawn first and the cloth painted over it, so the early returns still hand back
  // the lyric's box.
  render(env) {
    const { W, H, cut, sc, lt, ltb } = env
    const { font, cloth, dir, stitch } = cut.params
    const { dur, outDur } = cut
    const port = isPort(env)
    const short = shortSide(env)
    const lyric = flat(cut.text)
    const vertical = port && glyphCount(lyric) <= 10 && !wordSpaced(lyric)
    const set = { font, track: 0.05, lead: 1.1, x: W / 2, y: H / 2, color: sc.fg }
    const block = vertical
      ? fitted({ ...set, text: lyric, vertical }, 0.44 * W, 0.64 * H, 0.2 * short)
      : fitted({ ...set, text: rowsOf(lyric, port ? 5 : 9).join('\n') }, 0.66 * W, 0.36 * H, 0.2 * short)
    const glyphs = layoutText(block)
    const shown = mainDraw(env, { ...block, mi: miAt(env, 0.15) })

    // The seam runs along the frame's longer way.
    const [length, breadth] = vertical ? [H, W] : [W, H]
    // Everything below is worked out along and across the seam; at alone swaps the axes when the
    // seam is vertical.
    const at = (along: number, across: number): Point => (vertical ? [across, along] : [along, across])
    const middle = breadth / 2

    // The zip has to be shut before the panels part in the last 0.22. With dur 3 and outDur 0.3,
    // closing is 0.5: it runs from 2.28 to 2.78, and the panels leave from there to 3.
    const closing = Math.max(0.3, (outDur || 0.3) + 0.2)
    const opened = E.inOutCubic(ramp(lt, 0.22, clamp(0.3 * dur, 0.45, 1)))
    const pulled = opened * (1 - E.inOutCubic(ramp(lt, dur - closing - 0.22, closing)))
    const apart = (1 - E.outCubic(lt / 0.28) + E.inCubic((lt - dur + 0.22) / 0.22)) * 0.62 * breadth
    // Beyond half the breadth an edge is out of the frame, and the rest is room for the tape. This
    // skips the cloth at the very start and end.
    if (apart > 0.6 * breadth) return shown

    const [first, last] = [0.05 * length, 0.95 * length]
    const slider = dir > 0 ? lerp(first, last, pulled) : lerp(last, first, pulled)
    const [from, to] = dir > 0 ? [first, slider] : [slider, last]
    const eye = (f: number) => Math.sin(Math.PI * clamp(f)) ** 0.75
    // It is wide enough for the corners of the lyric, too.
    const corners = glyphs.map((g) => {
      // How wide the opening must be at its middle for its curve to clear this glyph. At a quarter
      // of the way from the centre eye gives 0.77, so a corner 100 off the seam asks for 130. The
      // floor of 0.3 stops glyphs near the ends from asking for far more.
      const [along, across] = vertical ? [g.y, g.x] : [g.x, g.y]
      const [end, side] = [Math.abs(along) + 0.5 * block.size, Math.abs(across) + 0.55 * block.size]
      return side / Math.max(0.3, eye(0.5 - end / (0.9 * length)))
    })
    const wide = Math.max((vertical ? glyphs.W : glyphs.H) / 2 + 0.55 * block.size, ...corners)
    const breath = 1 + 0.02 * Math.sin(2 * ltb)
    // Half the opening at x, and 0 outside from..to because eye clamps. The test for a span below
    // 1 avoids dividing by zero while the slider is at its start; 0.4 × the span keeps a short
    // opening narrow.
    const gap = (x: number) =>
      to - from < 1
        ? 0
        : Math.min(wide, 0.46 * breadth, 0.4 * (to - from)) * eye((x - from) / (to - from)) * breath

    const wanted = cloth === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent]
    const colour = plateCol(wanted, sc)
    const metal = mix(sc.sub, lightOf(sc), 0.4)
    const tape = 0.022 * short
    const brush = furniture(env)
    const edge = Array.from({ length: 91 }, (_, i) => {
      const x = lerp(-0.02, 1.02, i / 90) * length
      return { x, open: gap(x) + apart }
    })
    for (const side of [-1, 1]) {
      const along = (off: number) => edge.map(({ x, open }) => at(x, middle + side * (open + off)))
      const far = middle + side * (0.6 * breadth + apart)
      brush.polys([[at(-0.05 * length, far), ...along(0), at(1.05 * length, far)]], colour)
      brush.stroke(along(0.5 * tape), shade(sc, colour, -0.25), tape)
      const dash: [number, number] = [0.012 * short, 0.01 * short]
      const thread = shade(sc, colour, 0.25)
      if (stitch) brush.stroke(along(1.6 * tape), thread, Math.max(1, 0.0022 * short), 0.8, { dash })
    }
    // Teeth and slider belong to joined panels, so they wait until the cloth has met in the
    // middle.
    if (apart >= 1) return shown

    brush.a = remaining(env)
    drawTeeth(brush, at, gap, [first, last, 0.02 * short], middle, metal)
    // w carries the sign of dir, which mirrors slider and tab; lengths taken from it, such as the
    // hole's radius, need Math.abs.
    const [w, h] = [0.05 * short * dir, 0.035 * short]
    const body: Point[] = [
      [slider - 0.6 * w, middle - h],
      [slider + 0.5 * w, middle - 0.7 * h],
      [slider + 0.5 * w, middle + 0.7 * h],
      [slider - 0.6 * w, middle + h],
    ]
    brush.polys([body.map((point) => at(...point))], metal)
    const long = 0.075 * short
    const tab: Point[] = [
      [-0.28 * w, 0],
      [0.28 * w, 0],
      [0.34 * w, long],
      [-0.34 * w, long],
    ]
    const swing = 8.6 * Math.sin(3 * ltb)
    // Tab and hole go through the same swing, so the hole stays in the tab; painted in the cloth's
    // colour, it looks pierced.
    const hung = (points: Point[]) =>
      placedPts(points, slider + 0.1 * w, middle + 0.4 * h, swing).map((point) => at(...point))
    brush.polys([hung(tab)], mix(metal, darkOf(sc), 0.15))
    const [[holeX, holeY]] = hung([[0, 0.75 * long]])
    brush.dots([[holeX, holeY, 0.12 * Math.abs(w)]], colour)
    return shown
  },
})
