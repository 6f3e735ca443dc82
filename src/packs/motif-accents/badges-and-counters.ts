/** Badges that pop up beside the lyric, and what they count. */
import type { Point } from '../../contract'
import { clamp, E, h, padNumber, rs } from '../../core'
import {
  arcPts,
  bezierPts,
  clipped,
  type Disc,
  heartPts,
  lineNo,
  lyricChar,
  nearBB,
  part,
  placed,
  placedPts,
  pointAt,
  ROUND,
  spot,
  starPts,
  styleFont,
} from '../../kit'
import { inkOn, motif } from './kit'

/** Arrows chase each other in a circle about the number of their rounds. */
export const loopArrows = motif({
  name: '循環矢印',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.8,
  layer: 'front',
  settles: true,
  // Each arrow gets an equal share of the circle less a gap of 38 degrees, so two arrows end up
  // 142 degrees long and three 82. `e` grows the shafts and heads within half a second while the
  // ring catches up 120 degrees; `ltb` keeps it turning at 70 degrees a second.
  draw(env, given, P) {
    const { sc, lt, ltb, short, u, hair } = env
    const radius = 0.055 * short
    const { cx, cy, ok } = spot(env, 2.8 * radius, 2.8 * radius, P, 22 * u)
    const brush = given.faintUnless(ok)
    const e = E.outCubic(lt / 0.5)
    const way = P.right ? 1 : -1
    const count = 2 + (P.n % 2)
    const turn = way * (70 * ltb - 120 * (1 - e)) + 360 * P.r
    const size = 7 * u * e
    const arrows = Array.from({ length: count }, (_, k) => {
      const from = turn + (360 * k) / count
      const to = from + way * (360 / count - 38) * e
      // The tip lies on the local y axis, which points along the circle once the head is turned by
      // `to`. `way` flips it for arrows that run the other way round.
      const head: Point[] = [
        [0, 1.3 * way * size],
        [size, -0.4 * way * size],
        [-size, -0.4 * way * size],
      ]
      return {
        shaft: arcPts(cx, cy, radius, from, to, 30),
        head: placedPts(head, ...pointAt(cx, cy, to, radius), to),
      }
    })
    brush.rings([[cx, cy, 1.32 * radius]], sc.sub, hair(0.8), 0.35 * e)
    const shafts = arrows.map(({ shaft }) => shaft)
    brush.strokes(shafts, sc.fg, hair(2.4, 1.4), 1, ROUND)
    // Heads come after the shafts, so that their fill covers the round caps at the front ends.
    const heads = arrows.map(({ head }) => head)
    brush.polys(heads, sc.accent)
    // The number goes by `lt` alone, one more every 1.1 seconds: ×1 at the start, ×3 at 2.5
    // seconds.
    brush.label(`×${1 + Math.floor(lt / 1.1)}`, cx, cy, {
      size: radius / 2,
      align: 'center',
      color: sc.fg,
      track: 0.02,
      alpha: E.outExpo((lt - 0.2) / 0.3),
    })
  },
})

/** A spiked badge, as on a price tag, pops up beside the lyric with a word on it. */
export const starburst = motif({
  name: 'スターバースト',
  tags: ['pop', 'graphic'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { ctx, sc, st, lt, ltb, cut, short, u, hair } = env
    const radius = 0.068 * short
    const { cx, cy, ok } = nearBB(env, 2.2 * radius, 2.2 * radius, P, 14 * u)
    const brush = given.faintUnless(ok)
    const q = E.outBack((lt - 0.05) / 0.4, 2.2)
    if (q <= 0) return

    // This angle goes into the points of the star and not into the transform around it, so that
    // the word can lean by an angle of its own. While `q` overshoots 1, the star turns a little
    // too far and comes back.
    const turn = 9 * ltb - 120 * (1 - q) + 30 * P.r
    const ink = inkOn(sc.accent, sc)
    const words = [`No.${lineNo(cut)}`, 'NEW', 'HIT!', lyricChar(cut, 9) || '♪', 'LOVE']
    const kind = P.v % 5
    // Tied to the position of the lyric's character in `words`: a single character has room to be
    // larger, so moving that entry means changing the 3.
    const one = kind === 3
    const word = {
      font: styleFont(st, one ? 'serif' : 'display'),
      size: (one ? 0.7 : 0.42) * radius,
      track: 0.02,
    }
    // Shrinks a word wider than 1.15 radii and never enlarges one: at 1.5 radii it is set at about
    // 0.77 of its size.
    const fitting = Math.min(1, (1.15 * radius) / brush.widthOf(words[kind], word))
    placed(ctx, cx, cy, 0, q, () => {
      brush.polys([starPts(0, 0, radius, 0.83 * radius, 22, turn)], sc.accent, 0.97)
      brush.rings([[0, 0, 0.7 * radius]], ink, hair(1.2), 0.55)
      // The word follows only 0.15 of the star's turn, so it stays readable while the spikes go
      // round.
      placed(ctx, 0, 0, 0.15 * turn, 1, () => {
        brush.label(words[kind], 0, 0, { ...word, size: word.size * fitting, align: 'center', color: ink })
      })
    })
  },
})

/** The strokes of 正 in the order they are written, in a cell of 1 x 1. */
const SEI: [Point, Point][] = [
  [
    [0.1, 0.12],
    [0.9, 0.12],
  ],
  [
    [0.5, 0.12],
    [0.5, 0.9],
  ],
  [
    [0.5, 0.5],
    [0.84, 0.5],
  ],
  [
    [0.22, 0.46],
    [0.22, 0.9],
  ],
  [
    [0.02, 0.9],
    [0.98, 0.9],
  ],
]

/** Someone counts by the strokes of 正, as on a slip of paper, and the number keeps up. */
export const tally = motif({
  name: '正の字',
  tags: ['editorial', 'pop', 'emotional'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { sc, lt, cut, short, u, hair, small } = env
    const side = 0.064 * short
    const size = 1.05 * small
    const count = 2 + (P.n % 2)
    const total = 5 * count
    const place = spot(env, (1.3 * count - 0.3) * side + 3.2 * size, 1.1 * side, P, 24 * u)
    const brush = given.faintUnless(place.ok)

    // Shares out three quarters of the cut among the strokes, within limits: 10 strokes in a cut
    // of 3 seconds get 0.205 seconds each. In a very short cut the lower limit wins, and the last
    // strokes may not be reached.
    const pace = clamp((0.75 * cut.dur - 0.2) / total, 0.09, 0.26)
    // Filled as a side effect of building the strokes below, so the number must be drawn after
    // them.
    let written = 0
    const strokes = Array.from({ length: total }, (_, i): Point[] => {
      const [character, k] = [Math.floor(i / 5), i % 5]
      // A stroke takes at most 0.9 of the pace, so it is done before the next one begins.
      const e = E.outCubic((lt - 0.1 - i * pace) / Math.min(0.14, 0.9 * pace))
      if (e === 1) written++
      const line = SEI[k].map(([x, y], end): Point => {
        // The salts 0 to 3 give both coordinates of both ends their own shake, and the seed keeps
        // it the same in every frame. Taking off 0.5 puts the cell's middle at the origin, about
        // which the character is tilted.
        const shaken = (salt: number) => 0.035 * rs(P.seed, i, 2 * end + salt) - 0.5
        return [x + shaken(0), y + shaken(1)]
      })
      // Characters stand 1.3 sides apart, which leaves gaps of 0.3: two of them take up 2.3 sides,
      // as reserved in `spot`.
      const cx = place.x + (1.3 * character + 0.5) * side
      return part(placedPts(line, cx, place.cy, 4 * rs(P.seed, character, 1), side), 0, e)
    })
    brush.strokes(strokes, P.accent ? sc.accent : sc.fg, hair(3, 1.6), 0.95, ROUND)

    const countX = place.x + (1.3 * count - 0.3) * side + 0.8 * size
    const alpha = E.outExpo((lt - 0.1) / 0.3)
    brush.label('×', countX, place.cy, { size, alpha })
    const color = written === total ? sc.accent : sc.fg
    brush.label(padNumber(written), countX + 0.9 * size, place.cy, {
      size: 1.3 * size,
      track: 0.04,
      color,
      alpha,
    })
  },
})

/** The outline of a bell 1 high, about its middle. */
const BELL: Point[] = [
  [-0.44, 0.36],
  ...bezierPts([-0.34, 0.26], [-0.38, -0.12], [-0.3, -0.45], [0, -0.47], 12),
  ...bezierPts([0, -0.47], [0.3, -0.45], [0.38, -0.12], [0.34, 0.26], 12),
  [0.44, 0.36],
]

/** A bell rings at every new notice, and the badge on it counts them. */
export const notifBell = motif({
  name: '通知',
  tags: ['pop', 'emotional'],
  w: 0.7,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { ctx, sc, st, lt, short, u, hair } = env
    const s = 0.075 * short
    const size = 0.95 * env.small
    const place = spot(env, 1.9 * s, 1.7 * s + 1.8 * size, P, 22 * u)
    const brush = given.faintUnless(place.ok)
    const cx = place.cx - 0.15 * s
    const cy = place.y + 0.95 * s

    // Notices come every half second from 0.35 on, up to a limit of 3 to 9 drawn from the seed. At
    // 1 second the count is 2 and `since` is 0.15. At the limit `since` just grows, so the bell
    // comes to rest.
    const count = clamp(Math.floor((lt - 0.35) / 0.5) + 1, 0, 3 + (h(P.seed, 2) % 7))
    const since = lt - 0.35 - 0.5 * (count - 1)
    const swing = count ? 16 * Math.exp(-5 * since) * Math.sin(30 * since) : 0
    // The origin is the top of the bell, so it swings from where it hangs. The inner placement
    // goes back down to its middle, about which it pops up.
    placed(ctx, cx, cy - s / 2, swing, s, () => {
      placed(ctx, 0, 0.5, 0, E.outBack(lt / 0.4, 1.6), () => {
        // Everything in here is scaled by `s`, so the line width is divided by it to come out as
        // `hair` gives it.
        const lw = hair(2, 1.4) / s
        brush.stroke(BELL, sc.fg, lw, 1, { ...ROUND, close: true })
        brush.rings([[0, -0.52, 0.06]], sc.fg, 0.8 * lw)
        brush.arcs([[0.08 * Math.sin((swing * Math.PI) / 90), 0.44, 0.1, 0, 180]], sc.fg, lw)
      })
    })

    // Outside the bell's placement, so the badge keeps still while the bell swings. It starts 35%
    // larger at each notice.
    if (count) {
      const [bx, by] = [cx + 0.36 * s, cy - 0.42 * s]
      const badge = 0.26 * s * (1 + 0.35 * Math.exp(-9 * since))
      brush.dots([[bx, by, badge]], sc.accent)
      // A rim in the ground's colour sets the badge off from the bell's outline.
      brush.rings([[bx, by, badge + 2 * u]], sc.bg, 2 * u)
      const figure = {
        font: styleFont(st, 'display'),
        size: 1.15 * badge,
        color: inkOn(sc.accent, sc, 0.6),
        track: 0,
      }
      brush.label(count < 9 ? String(count) : '9+', bx, by, { ...figure, align: 'center' })
    }
    brush.label(`通知 ${padNumber(count)}件`, cx, cy + 0.72 * s + 0.8 * size, {
      font: styleFont(st, 'body'),
      size,
      align: 'center',
      track: 0.1,
      alpha: E.outExpo((lt - 0.3) / 0.3),
    })
  },
})

const LIKED = 0.45 // seconds until the heart is pressed
const COUNTED = 0.85 // until others follow, a few at a time
/**
 * Must stay longer than the 0.16 seconds of a roll, or two changes would fall into one.
 */
const EVERY = 0.38

/** A heart is pressed and fills, and the number of likes beside it rolls on. */
export const likeCounter = motif({
  name: 'いいね',
  tags: ['pop', 'emotional'],
  w: 0.8,
  layer: 'front',
  settles: true,
  draw(env, given, P) {
    const { ctx, sc, lt, cut, short, u, hair } = env
    const s = 0.042 * short
    const print = { size: 0.85 * s, track: 0.04 }
    // At least 1000, so the number has a thousands separator from the start.
    const before = 1000 + (h(P.seed, 5) % 90000)
    const others = 1 + (h(P.seed, 6) % 3)
    const likesAt = (time: number) => {
      // The press itself adds 1, then `others` join at each interval: with 2 of them, 1.7 seconds
      // give 1 + 2 × 2 = 5 more.
      const more = time < LIKED ? 0 : 1 + others * Math.floor(Math.max(0, time - COUNTED) / EVERY)
      return (before + more).toLocaleString('en-US')
    }
    // Measured with the number at the end of the cut, so the place doesn't shift as the number
    // grows.
    const w = 2.4 * s + given.widthOf(likesAt(cut.dur), print) + 10 * u
    const place = spot(env, w, 2.4 * s, P, 20 * u)
    const brush = given.faintUnless(place.ok)
    const x = place.x + 1.2 * s
    const y = place.cy

    const liked = clamp((lt - LIKED) / 0.3)
    // The heart has popped up by 0.3 seconds, before it is pressed at 0.45, so the swelling starts
    // from size 1. It is back there after about 0.21 seconds.
    const pop = liked > 0 ? 1 + 0.35 * Math.sin(Math.PI * clamp(1.4 * liked)) : E.outBack(lt / 0.3, 1.6)
    const color = liked > 0 ? sc.accent : sc.fg
    const heart = heartPts(x, y + 0.05 * s, s * pop, 36)
    if (liked > 0) brush.polys([heart], sc.accent)
    brush.stroke(heart, color, hair(2, 1.4), 1, { join: 'round', close: true })
    if (liked > 0 && liked < 1) {
      brush.rings([[x, y, s * (0.6 + 0.8 * liked)]], sc.accent, 2 * u * (1 - liked), 1 - liked)
      const sparks = Array.from({ length: 7 }, (_, k): Disc => {
        const out = s * (0.9 + 0.7 * E.outCubic(liked))
        return [...pointAt(x, y, (360 * k) / 7 - 90, out), 2.4 * u * (1 - liked)]
      })
      brush.dots(sparks, sc.accent)
    }

    const left = x + 1.25 * s
    // Comparing with the number 0.16 seconds ago tells whether a roll is under way. That span must
    // match the divisor in `rolled`, or the digits would jump.
    const [last, now] = [likesAt(Math.max(0, lt - 0.16)), likesAt(lt)]
    // Time since the latest change: the press until the first others follow at 1.23 seconds, then
    // the last interval. At 1.31 it is 0.08, half of a roll.
    const since = lt < COUNTED + EVERY ? lt - LIKED : (lt - COUNTED) % EVERY
    const rolled = last === now ? 1 : E.outCubic(since / 0.16)
    // The old number leaves upwards as the new one rises from below, and the clip cuts both off at
    // the edges of the line.
    clipped(ctx, left - 2 * u, y - 0.75 * print.size, w, 1.5 * print.size, () => {
      const step = 1.2 * print.size
      const alpha = E.outExpo((lt - 0.1) / 0.3)
      if (rolled < 1)
        brush.label(last, left, y - step * rolled, { ...print, color: sc.fg, alpha: 1 - rolled })
      brush.label(now, left, y + step * (1 - rolled), { ...print, color, alpha: alpha * rolled })
    })
  },
})
