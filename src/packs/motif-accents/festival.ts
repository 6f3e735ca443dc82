/** A summer festival: fireworks, lanterns, the rope of a shrine, a fan. */
import type { DecorParams, Point, Scheme } from '../../contract'
import { clamp, DEG, E, lerp, mix, r, rs } from '../../core'
import {
  type AccentEnv,
  type Brush,
  clearOf,
  type Disc,
  freeRects,
  lyricChar,
  placed,
  placedPts,
  pointAt,
  type Rect,
  ROUND,
  ray,
  type Segment,
  spot,
  strongSerif,
} from '../../kit'
import { inkOn, motif } from './kit'

const SHELL = 2.2 // seconds from one to the next
/**
 * Seconds of climb at the start of a shell's 2.2. That leaves 1.9 s after the burst, enough for
 * the longest life of 1.75 s, so a burst has gone out before its launcher fires again.
 */
const RISE = 0.3
/** The outer ring of stars and the inner one. */
const RINGS = [
  { reach: 1, turn: 1 / DEG, salt: 10, width: 1.4 },
  { reach: 0.52, turn: 0.52 / DEG, salt: 5, width: 1.2 },
]

/** Shell number `shell` of launcher k, which bursts at (x, y) to this radius. */
interface Firework {
  k: number
  shell: number
  x: number
  y: number
  radius: number
  /** Seconds since it burst: below 0 while it rises. */
  time: number
}

const sparkColour = (sc: Scheme, i: number): string => [sc.accent, sc.accent2, sc.fg][i % 3]

/** 0 on the lyric, 1 well clear of it. */
const awayFromLyric = ({ box, u }: AccentEnv, x: number, y: number): number =>
  clearOf(box, x, y, 8 * u, 30 * u)

/** A spark with a tail climbs to where it will burst. */
const drawRocket = (env: AccentEnv, brush: Brush, { k, shell, x, y, radius, time }: Firework) => {
  const { sc, u } = env
  const color = sparkColour(sc, k + shell)
  // `time` runs from -RISE to 0 here, so the eased value goes from 0 to 1. The spark starts 1.1
  // radii below and arrives at (x, y) just as `drawBurst` takes over.
  const e = E.outCubic(1 + time / RISE)
  const at = y + 1.1 * radius * (1 - e)
  const a = awayFromLyric(env, x, at)
  // The tail shrinks from 34 units to about 10 as the climb slows down.
  brush.segs([[x, at, x, at + 34 * u * (1 - 0.7 * e)]], color, 1.4 * u, 0.7 * a, ROUND)
  brush.dots([[x, at, 2.2 * u]], color, a)
}

/** A flash, then stars that fly out and sink: with trails, as the dots of a peony, or as a weeping willow. */
const drawBurst = (env: AccentEnv, brush: Brush, firework: Firework, { seed, v }: DecorParams) => {
  const { sc, step, u } = env
  const { k, shell, x, y, radius, time } = firework
  const [peony, willow] = [v % 3 === 1, v % 3 === 2]
  const life = willow ? 1.75 : 1.4
  if (time >= life) return
  // Full for the first 40% of the life, then down in a straight line to 0 at its end, so the
  // return above cuts off nothing visible. With a life of 1.4 s the fade starts at 0.56 s.
  const left = 1 - clamp((time - 0.4 * life) / (0.6 * life))
  if (time < 0.16) {
    brush.dots([[x, y, 0.16 * radius * (1 - time / 0.16) + 2 * u]], sc.fg, 0.6 * awayFromLyric(env, x, y))
  }

  /** Where a star is `b` seconds after the burst. */
  const flown = (angle: number, speed: number, b: number): Point => {
    // Willow stars lose speed as if by drag, and the others reach their full distance at 0.85 s.
    // Half a second in, a willow star has covered 73% of its way out. The fall added below grows
    // with the square of the time and is stronger for the willow.
    const out = willow ? 1 - Math.exp(-2.6 * b) : E.outCubic(b / 0.85)
    const [sx, sy] = pointAt(x, y, angle, radius * speed * out)
    return [sx, sy + (willow ? 0.55 * 0.75 : 0.28) * radius * b * b]
  }
  for (const [inner, { reach, turn, salt, width }] of RINGS.entries()) {
    if (inner && willow) break
    const color = sparkColour(sc, k + shell + inner)
    const count = inner ? 16 : peony ? 32 : 28
    const heads: Disc[] = []
    const trails: Segment[] = []
    const faint: Segment[] = []
    for (let i = 0; i < count; i++) {
      // The shift is at most 0.35 of a star's share of the circle, so stars stay in order and
      // don't bunch up: with 28 of them a share is 12.9 degrees and the shift below 4.5. `turn` is
      // in degrees and sets the inner ring off from the outer. The draw includes the shell, so a
      // star holds its course through one burst and the next burst differs.
      const angle = (360 * (i + 0.35 * r(seed, k, shell, i, salt))) / count + turn
      const speed = reach * (0.86 + 0.18 * r(seed, k, shell, i, 3))
      const head = flown(angle, speed, time)
      // A star too close to the lyric is dropped together with its tail, judged by its head alone.
      if (awayFromLyric(env, ...head) <= 0.3) continue
      // In the second half of the life, about two stars in five shrink to a fifth of their size,
      // drawn anew whenever `step` changes.
      const twinkle = time > life / 2 && r(seed, k, i, step) < 0.4 ? 0.2 : 1
      const size = willow ? 1.6 : peony ? 2.6 * (0.5 + 0.5 * left) : 2
      heads.push([...head, size * u * twinkle])
      if (willow) {
        const path = Array.from({ length: 8 }, (_, j) => {
          // Eight places over the last 0.9 s, oldest first. A young burst has no such past, so the
          // earliest places are held at the burst point.
          return flown(angle, speed, Math.max(0, time - 0.9 + (0.9 * j) / 7))
        })
        const pieces = path.slice(1).map((to, j): Segment => [...path[j], ...to])
        // The two oldest of the seven pieces go into the faint batch, so the tail thins out at its
        // end.
        faint.push(...pieces.slice(0, 2))
        trails.push(...pieces.slice(2))
      } else trails.push([...flown(angle, speed, Math.max(0, time - (peony ? 0.05 : 0.2))), ...head])
    }
    brush.segs(faint, color, width * u, 0.3 * left, ROUND)
    brush.segs(trails, color, width * u, (peony ? 0.35 : 0.8) * left, ROUND)
    brush.dots(heads, color, left)
  }
}

/** Fireworks burst over and over in the free space about the lyric, each at another place. */
export const hanabi = motif({
  name: '花火',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, brush, P) {
    const { ltb, u } = env
    const { seed, n } = P
    const bands = freeRects(env, 26 * u).slice(0, 2)

    // Without a free band the loop doesn't run at all, which also keeps the remainder by
    // `bands.length` below from being NaN.
    for (let k = 0; bands.length && k < (n % 2 ? 3 : 2); k++) {
      const since = ltb - 0.02 - 0.6 * k
      // Later launchers start later still, so none of them can be due either.
      if (since < 0) break
      const shell = Math.floor(since / SHELL)
      const chance = (salt: number) => r(seed, k, shell, salt)
      // Adding the shell number moves a launcher to the other band with each shot when there are
      // two, and neighbouring launchers start in different ones.
      const band = bands[(k + shell) % bands.length]
      // For a band of 600 by 200 units this is half of 200, so 100 units, and the radius then
      // comes out between 75 and 105.
      const fit = clamp(0.5 * Math.min(band.w / 2, band.h), 44 * u, 190 * u)
      const radius = fit * (0.75 + 0.3 * chance(3))
      // The centre keeps 0.9 radii from both sides of the band. In a band too narrow for that the
      // spare width counts as 0 and the centre stays at the left limit. The next line does the
      // same downwards, with 0.8 radii above and 0.9 below.
      const x = band.x + 0.9 * radius + Math.max(0, band.w - 1.8 * radius) * chance(1)
      const y = band.y + 0.8 * radius + Math.max(0, band.h - 1.7 * radius) * chance(2)
      const time = (since % SHELL) - RISE
      const firework = { k, shell, x, y, radius, time }
      if (time < 0) drawRocket(env, brush, firework)
      else drawBurst(env, brush, firework, P)
    }
  },
})

/** Where lanterns of w x h hang along the top edge, and the room for their cords: less over the lyric. */
const lanternPlaces = (
  { W, H, u, box, margin }: AccentEnv,
  w: number,
  h: number,
  { seed, n }: DecorParams,
) => {
  // At least five slots, so the division by `count - 1` below can't be by zero.
  const count = Math.max(5, Math.floor((W - 2 * margin) / (1.9 * w)))
  const slots = Array.from({ length: count }, (_, i) => {
    const x = margin + 0.7 * w + ((W - 2 * margin - 1.4 * w) * i) / (count - 1)
    const over = x + 0.75 * w > box.x0 - 24 * u && x - 0.75 * w < box.x1 + 24 * u
    // What hangs below the cord reaches 1.24 h down to the end of the tassel, so 1.3 h and 10
    // units are taken off. Over the lyric the limit is 24 units above its box, elsewhere 62% of
    // the frame's height.
    return { i, x, room: (over ? box.y0 - 24 * u : 0.62 * H) - 1.3 * h - 10 * u }
  }).filter(({ room }) => room >= 16 * u)
  const wanted = Math.min(count, 3 + (n % 3))
  const chosen: typeof slots = []
  for (let j = 0; j < wanted; j++) {
    // The middle of the j-th equal share of the slots, slightly shifted: 12 slots and 3 lanterns
    // give 1.5, 5.5 and 9.5 before the shift. The index counts all slots, including those dropped
    // for lack of room.
    const ideal = Math.round(((j + 0.5) * count) / wanted - 0.5 + 0.4 * rs(seed, j, 4))
    const off = ({ i }: { i: number }) => Math.abs(i - ideal)
    // Slots within 1.6 w of a lantern already chosen are out, which also rules out taking one
    // twice. The filter returns a new array, so sorting leaves `slots` in order.
    const [nearest] = slots
      .filter(({ x }) => chosen.every((other) => Math.abs(other.x - x) > 1.6 * w))
      .sort((a, b) => off(a) - off(b))
    // A slot more than half a share away is refused, so the row may have fewer lanterns than
    // wanted, or none, but they don't crowd to one side.
    if (nearest && off(nearest) <= Math.max(1, count / wanted / 2)) chosen.push(nearest)
  }
  // The caller delays lanterns by their place in this list, so left to right here means that they
  // come down from left to right.
  return chosen.sort((a, b) => a.i - b.i)
}

/** A ribbed lantern of w x h about (0, y), with caps, a tassel, and a character as strong as `alpha`. */
const drawLantern = (
  env: AccentEnv,
  brush: Brush,
  y: number,
  w: number,
  h: number,
  character: string,
  alpha: number,
) => {
  const { sc, st, u, hair, dark } = env
  const body = sc.accent
  const ribs = mix(body, sc.bg, 0.45)
  const caps = dark ? sc.fg : sc.ink || sc.fg
  const outline = Array.from({ length: 33 }, (_, i): Point => {
    const [cos, sin] = pointAt(0, 0, (360 * i) / 32, 1)
    // Powers below 1 swell the ellipse towards a box. The sign is taken out first because a
    // negative number to a fractional power is NaN.
    return [(Math.sign(cos) * Math.abs(cos) ** 0.8 * w) / 2, Math.sign(sin) * Math.abs(sin) ** 0.9 * 0.42 * h]
  })
  if (dark) {
    brush.dots([[0, y, 1.05 * w]], body, 0.06)
    brush.dots([[0, y, 0.78 * w]], body, 0.08)
  }
  brush.polys([placedPts(outline, 0, y)], body, 0.94)
  const lines: Segment[] = []
  for (let k = 1; k <= 7; k++) {
    const dy = 0.42 * h * (k / 4 - 1)
    // The outline solved for its half width at this height: the power 2 / 0.9 recovers the squared
    // sine, the root gives the cosine, and 0.8 shapes it as above. The middle rib, k = 4, gets w /
    // 2. Taking off 1.5 units keeps the ribs inside the edge, so a change to the outline's powers
    // must be made here too.
    const half = (Math.sqrt(1 - Math.abs(k / 4 - 1) ** (2 / 0.9)) ** 0.8 * w) / 2 - 1.5 * u
    if (half > 2 * u) lines.push([-half, y + dy, half, y + dy])
  }
  brush.segs(lines, ribs, hair(1.1), 0.7)
  // The body ends 0.42 h from the middle and the caps start at 0.4 h, so they overlap it and must
  // be drawn after it.
  const cap = (dy: number): Rect => [-0.27 * w, y + dy * h, 0.54 * w, 0.1 * h]
  brush.rects([cap(-0.5), cap(0.4)], caps)
  brush.label(character, 0, y + 0.02 * w, {
    font: strongSerif(st),
    size: 0.5 * w,
    align: 'center',
    color: inkOn(body, sc),
    alpha,
  })
  const tassel = [-2, -1, 0, 1, 2].map((k): Segment => {
    return [2.4 * u * k, y + 0.5 * h, 3.2 * u * k, y + 0.74 * h]
  })
  brush.segs(tassel, body, hair(), 0.85)
}

/** Paper lanterns come down on cords from the top of the frame, each with a character of the lyric. */
export const chochin = motif({
  name: '提灯',
  tags: ['emotional', 'pop', 'calm'],
  w: 0.7,
  layer: 'front',
  settles: true,
  draw(env, brush, P) {
    const { seed } = P
    const { ctx, sc, cut, lt, ltb, short, u, hair } = env
    const w = 0.066 * short
    const h = 1.32 * w
    const places = lanternPlaces(env, w, h, P)
    for (const [j, { i, x, room }] of places.entries()) {
      const q = clamp((lt - 0.03 - 0.08 * j) / 0.6)
      if (q <= 0) continue
      // Between a quarter and 85% of the room, plus 20 units, but no longer than the room, which
      // is what keeps the lantern off the lyric.
      const cord = Math.min(room, room * (0.25 + 0.6 * r(seed, i, 2)) + 20 * u)
      const top = lerp(-1.6 * h, cord, E.outBack(q, 1.4))
      // The swing starts at up to 10.5 and settles to 2.5, with a rate and phase of its own for
      // each lantern so that they don't move as one.
      const swing = (2.5 + 8 * Math.exp(-1.5 * lt)) * Math.sin(ltb * (1.7 + 0.23 * j) + 1.3 * j)
      placed(ctx, x, 0, r(seed, j, 3) < 0.5 ? swing : -swing, 1, () => {
        if (top > 0) brush.segs([[0, 0, 0, top]], sc.sub, hair(), 0.8)
        drawLantern(env, brush, top + h / 2, w, h, lyricChar(cut, 7 * i + 1), clamp((q - 0.35) / 0.4))
      })
    }
  },
})

/** A sagging rope: how thick it is at most, and its middle line and half its thickness at any x. */
interface Rope {
  thick: number
  middle: (x: number) => number
  half: (x: number) => number
}

/** Slanting bundles of straw creep along between two hairlines, `grown` to either side of the middle. */
const drawRope = (env: AccentEnv, brush: Brush, { thick, middle, half }: Rope, grown: number) => {
  const { W, sc, ltb, u, hair, dark } = env
  const straw = dark ? sc.fg : sc.ink || sc.fg
  const [left, right] = [W / 2 - grown, W / 2 + grown]

  const pitch = 1.05 * thick
  const bundles: Point[][] = []
  // The row starts at least one pitch left of the frame and creeps right. When the remainder falls
  // back to 0 the bundles have moved by exactly one pitch, so the wrap doesn't show.
  for (let x = ((5 * u * ltb) % pitch) - 2 * pitch; x < W + pitch; x += pitch) {
    // Bundles are cut at the grown ends, so the rope lengthens smoothly instead of a bundle at a
    // time. Slivers narrower than 1 are left out.
    const [from, to] = [Math.max(left, x), Math.min(right, x + 0.82 * pitch)]
    if (x < left - pitch / 2 || to - from < 1) continue
    const edge = (at: number, side: number): Point => {
      // The lower edge is pushed right by 1.4 half thicknesses, which gives the twist its slant.
      // Thin ends get a smaller push, so the angle stays about the same.
      return [at + (side > 0 ? 1.4 * half(at) : 0), middle(at) + side * half(at)]
    }
    bundles.push([edge(from, -1), edge(to, -1), edge(to, 1), edge(from, 1)])
  }
  brush.polys(bundles, straw, 0.82)
  const hairline = (side: number) => {
    const pts: Point[] = []
    for (let x = left; x <= right; x += 8 * u) pts.push([x, middle(x) + side * (half(x) + 1.5 * u)])
    return pts
  }
  brush.strokes([hairline(-1), hairline(1)], straw, hair(1.1), 0.45)
}

/** The four folds of a paper strip that hangs from the origin. */
const zigzagPaper = (w: number, length: number): Point[][] =>
  [0, 1, 2, 3].map((s): Point[] => {
    const x = (s % 2 ? 0.62 * w : 0) - w / 2
    const skew = (s % 2 ? -0.18 : 0.18) * w
    // Half a pixel of overlap hides the seam between one fold and the next.
    const [top, bottom] = [(s * length) / 4, ((s + 1) * length) / 4 + 0.5]
    return [
      [x, top],
      [x + w, top + 0.3 * skew],
      [x + w + skew, bottom],
      [x + skew, bottom - 0.3 * skew],
    ]
  })

/**
 * A rope of twisted straw grows across the frame, above or below the lyric, with zigzag papers and tassels.
 */
export const shimenawa = motif({
  name: '注連縄',
  tags: ['editorial', 'emotional', 'calm'],
  w: 0.6,
  layer: 'front',
  settles: true,
  draw(env, brush, P) {
    const { ctx, W, H, sc, lt, ltb, u, hair, box, margin, dark } = env
    const above = box.y0 - 30 * u - 0.3 * margin
    const below = H - 0.4 * margin - box.y1 - 30 * u
    const need = 210 * u
    const [wanted, other] = P.low ? [below, above] : [above, below]
    // The wanted side is given up only below 147 units, and only for a roomier one: with 100 above
    // and 180 below, a rope meant for the top goes to the bottom.
    const cramped = wanted < 0.7 * need && (P.low ? other >= wanted : other > wanted) // a tie goes to the top
    const low = cramped ? !P.low : P.low
    const room = low ? below : above
    if (room < 60 * u) return

    // Everything scales with the room: 105 units give 0.5, so a rope 8.5 units thick and papers 56
    // long.
    const k = clamp(room / need, 0.4, 1.15)
    const thick = 17 * u * k
    const start = (low ? box.y1 + 30 * u : 0.3 * margin) + 0.6 * thick
    // 4f(1 - f) is 0 at the sides and 1 in the middle, so the rope sags by 46 units times k at its
    // lowest.
    const middle = (x: number) => start + 4 * 46 * u * k * (x / W) * (1 - x / W)
    // Full thickness in the middle and 45% at the sides. The rope runs 12 past the frame, where
    // the clamp keeps the sine from going negative.
    const half = (x: number) => (thick * (0.45 + 0.55 * Math.sin(Math.PI * clamp(x / W)))) / 2
    const e = E.inOutCubic(lt / 0.8)
    const reach = W / 2 + 12
    drawRope(env, brush, { thick, middle, half }, reach * e)

    const papers = P.n % 2 ? 4 : 3
    const length = 112 * u * k
    const zigzag = zigzagPaper(0.17 * 112 * u * k, length)
    for (let i = 0; i < papers; i++) {
      const x = (W * (i + 1)) / (papers + 1)
      // The share of the growth at which the rope gets to this x; before that there is nothing to
      // hang the paper from.
      const grown = Math.abs(x - W / 2) / reach
      if (e < grown) continue
      const open = E.outBack((lt - 0.2 - 0.5 * grown) / 0.45, 1.6)
      placed(ctx, x, middle(x) + half(x), 3 * Math.sin(1.4 * ltb + 1.7 * i), 1, () => {
        // Only the height is scaled, so the paper unrolls downwards while its top stays on the
        // rope.
        const paper = zigzag.map((quad) => quad.map(([px, py]): Point => [px, py * open]))
        brush.polys(paper, dark ? sc.fg : sc.bg, 0.94)
        // On a light scheme the paper is filled with the background colour and needs an outline to
        // be seen.
        if (!dark) brush.strokes(paper, sc.fg, hair(), 0.85, { close: true })
      })
      // Tassels hang halfway between two papers, so there is one fewer of them.
      if (i === papers - 1) continue
      const tx = (W * (i + 1.5)) / (papers + 1)
      const ty = middle(tx) + half(tx)
      const hang = 0.36 * length * E.outCubic((lt - 0.4) / 0.4)
      const tassel = Array.from({ length: 9 }, (_, n): Segment => {
        const s = n - 4
        const sway = 2 * u * Math.sin(1.2 * ltb + i)
        return [tx + 1.4 * u * s, ty, tx + 2 * u * s + sway, ty + hang * (1 - 0.05 * Math.abs(s))]
      })
      if (hang > 1) brush.segs(tassel, sc.sub, hair(), 0.85)
    }
  },
})

/** A folding fan opens beside the lyric, and folds when it leaves. */
export const sensu = motif({
  name: '扇',
  tags: ['emotional', 'editorial', 'calm'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, lt, ltb, pOut, short, u, hair } = env
    const radius = 0.105 * short
    const inner = 0.36 * radius
    const place = spot(env, 2.05 * radius, 1.2 * radius, P, 22 * u)
    const brush = given.faintUnless(place.ok)
    const { cx } = place
    const cy = place.y + 1.12 * radius // the rivet

    // The second factor folds the fan as `pOut` rises, but keeps a tenth of the opening at the
    // end, about 26 degrees of spread.
    const open = E.outBack((lt - 0.05) / 0.65, 1.1) * (1 - 0.9 * E.inCubic(pOut))
    const spread = 12 + 140 * open
    const middle = -90 + (P.right ? 1 : -1) * (5 + 9 * P.r)
    const ribs = Array.from({ length: 15 }, (_, i) => {
      const angle = middle + spread * (i / 14 - 0.5)
      // Every other rib is 3.5% shorter, which gives the outer edge the zigzag of pleated paper.
      return { angle, end: i % 2 ? 0.965 * radius : radius }
    })
    const outerEdge = ribs.map(({ angle, end }) => pointAt(cx, cy, angle, end))
    const innerEdge = ribs.map(({ angle }) => pointAt(cx, cy, angle, inner))
    // The inner edge is walked backwards, or the outline would cross itself. `toReversed` copies,
    // so `innerEdge` keeps its order for the stroke below.
    brush.polys([[...outerEdge, ...innerEdge.toReversed()]], sc.accent, 0.13)

    if (P.v % 3 === 1 && open > 0.6) {
      const sun = pointAt(cx, cy, middle, (inner + radius) / 2)
      brush.dots([[...sun, 0.28 * (radius - inner) * clamp((open - 0.6) / 0.4)]], sc.accent, 0.9)
    }
    if (P.v % 3 === 2) {
      const waves = [0.55, 0.72].map((f) =>
        Array.from({ length: 41 }, (_, i) => {
          // Two full waves fit across the fan. Their points follow `spread`, so the pattern folds
          // up with the paper.
          const swell = 3 * u * Math.sin((4 * Math.PI * i) / 40 + ltb)
          return pointAt(cx, cy, middle + spread * (i / 40 - 0.5), lerp(inner, radius, f) + swell)
        }),
      )
      brush.strokes(waves, sc.accent, 2 * u, 0.8)
    }

    // The two outermost ribs are left out here, as the thicker guards are drawn along them from
    // the rivet to the edge.
    const folds = ribs.slice(1, -1).map(({ angle, end }) => ray(cx, cy, angle, inner, end))
    brush.segs(folds, sc.fg, hair(0.8), 0.45)
    const sticks = ribs.map(({ angle }) => ray(cx, cy, angle, 0.06 * radius, inner))
    brush.segs(sticks, sc.fg, hair(1.1), 0.8)
    brush.stroke(outerEdge, sc.fg, hair(1.3), 0.95, { join: 'round' })
    brush.stroke(innerEdge, sc.fg, hair(1.1), 0.8)
    const guards = [ribs[0], ribs[14]].map(({ angle, end }) => ray(cx, cy, angle, 0, end))
    brush.segs(guards, sc.fg, hair(1.6))
    brush.rings([[cx, cy, 4 * u]], sc.fg, hair())
    brush.dots([[cx, cy, 1.6 * u]], sc.accent)
  },
})
