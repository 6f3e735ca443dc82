/**
 * All glyphs take one way together. Where a layout makes each an item of its own, it leads across the frame.
 */

import type { DrawEnv, Glyph, LyricItem, Point } from '../../contract'
import { clamp, DEG, E, lerp, r, rs, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  bell,
  byLine,
  cutN,
  dBox,
  frameMove,
  glyphPos,
  isMain,
  isSingle,
  lBox,
  orderOf,
  stg,
  toD,
  turned,
} from '../../kit'
import { resizeText, stretch } from '../../motion'
import { exit } from '../../recipe'
import { measured } from '../../text'
import { frameMarks, isFirst, poseGlyphs, sideOf, stageOf } from './kit'

/** The line is crumpled in three squeezes, like paper, and the ball is thrown away in an arc. */
export const crumpleOut = exit({
  name: '丸めて捨てる',
  tags: ['pop', 'emotional'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.42 * dur, 0.36, 0.85),
  apply(env, it, p) {
    const { W, H, sc, cut } = env
    const { size, seed, mi = 0 } = it
    const squeeze = (from: number) => E.outBack((p - from) / 0.15, 1.6)
    const ball = clamp(0.45 * squeeze(0) + 0.3 * squeeze(0.17) + 0.25 * squeeze(0.34), 0, 1.08)
    const tight = Math.min(1, ball)
    const flown = clamp((p - 0.5) / 0.5)
    const a = 1 - smooth(0.88, 1, p)
    const side = sideOf(env, 21)
    const spin = side * (25 * ball + 620 * flown * flown)
    const [right, down] = [0.42 * side * W * flown, H * flown * (1.75 * flown - 0.8)]
    /** The way into the ball from (x, y), which counts from its middle; a place in it is a little off. */
    const wayIn = (x: number, y: number, offX: number, offY: number): Point => {
      const kept = 1 - 0.93 * tight
      const [toX, toY] = turned(x * kept + offX * size * ball, y * kept + offY * size * ball, spin)
      return [toX - x, toY - y]
    }
    if (isSingle(env, it)) {
      const [offX, offY] = [23, 24].map((salt) => 0.25 * rs(cut.seed, mi, salt))
      const [dx, dy] = wayIn(it.x - W / 2, it.y - H / 2, offX, offY)
      it.x += dx + right
      it.y += dy + down
      it.rot += spin + 150 * rs(seed, 22) * ball
      it.skew += 22 * rs(seed, 25) * ball
      it.alpha *= a
      resizeText(it, 1 - 0.5 * tight)
    } else {
      const { cx, cy } = lBox(it)
      const [thrownX, thrownY] = turned(right, down, -it.rot)
      it.charFns.push((i, g) => {
        const [x, y] = glyphPos(g, it)
        const [dx, dy] = wayIn(x - cx, y - cy, 0.22 * rs(seed, i, 26), 0.22 * rs(seed, i, 27))
        const crease = r(seed, i, 28)
        return {
          dx: dx + thrownX,
          dy: dy + thrownY,
          rot: spin + 170 * rs(seed, i, 30) * ball,
          s: 1 - 0.55 * tight,
          sx: 1 - 0.35 * crease * ball,
          sy: 1 - 0.35 * r(seed, i, 29) * ball,
          skew: 26 * rs(seed, i, 31) * ball,
          tint: crease < 0.45 ? [sc.bg, 0.3 * tight] : undefined,
          a,
        }
      })
    }
  },
})

/** What sucks the text in: where it is in the frame, and how much it has swallowed, from 0 to 1. */
interface Mouth {
  at: Point
  full: number
}

/** The glyphs of a line are drawn to a point beyond one of its ends. */
const suckLine = (env: DrawEnv, it: LyricItem, p: number, side: number): Mouth => {
  const { size, seed, vertical } = it
  const { lay } = measured(it)
  const { length, placeOf, way, toItem } = stageOf(env, it)
  const mouth = side * (length / 2 + 0.8 * size)
  const distances = lay.map(placeOf).map(([x, y]) => Math.hypot(mouth - x, y) - 0.8 * size)
  const most = Math.max(1, ...distances)
  const sucked = distances.map((far) => stg(p, clamp(far / most), 0.5))
  it.charFns.push((i, g) => {
    const q = sucked[i]
    if (q >= 0.94) return HIDDEN
    if (!q) return null
    const [x, y] = placeOf(g)
    const e = E.inQuad(q / 0.94)
    const aside = 0.1 * rs(seed, i, 63) * bell(e)
    const pull = Math.min(1.8, 3 * q * q)
    return {
      ...byLine(vertical, g, { long: 1 + pull, high: 1 - (0.3 * pull) / 1.8 }),
      ...way((mouth - x) * e + y * aside, (mouth - x) * aside - y * e),
      s: 1 - 0.8 * e,
    }
  })
  return { at: toD(it, ...toItem(mouth, 0)), full: sucked.filter((q) => q >= 0.94).length / lay.N }
}

/** Single glyphs are drawn to one point, near a side of the frame. */
const suckSingle = ({ W, H, cut }: DrawEnv, it: LyricItem, p: number, side: number): Mouth => {
  const at: Point = [W * (0.5 + 0.42 * side), H / 2]
  const [right, down] = [at[0] - it.x, at[1] - it.y]
  const q = stg(p, clamp(Math.hypot(right, down) / (0.85 * W)), 0.6)
  const e = E.inCubic(q)
  const aside = 0.5 * (r(cut.seed, it.mi ?? 0, 62) - 0.5) * bell(e)
  it.x += right * e - down * aside
  it.y += down * e + right * aside
  resizeText(it, 1 - 0.85 * e)
  stretch(it, 1 + 1.3 * q * q, 1 - 0.4 * q * q)
  if (q >= 1) it.alpha = 0
  return { at, full: clamp(1.2 * p) }
}

/**
 * A throbbing point beyond the end of the line sucks the glyphs in, the nearest first, and shuts with a ring.
 */
export const vacuumOut = exit({
  name: '一点に吸われる',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size } = it
    const suck = isSingle(env, it) ? suckSingle : suckLine
    const { at, full } = suck(env, it, p, -sideOf(env, 61))
    if (!isFirst(env, it)) return
    addPost(it, () => {
      const { accent } = env.sc
      const throb = (1 + 0.25 * Math.sin(40 * p) * (1 - p)) * (1 - smooth(0.9, 1, p))
      env.circle(...at, size * (0.05 + 0.09 * full) * throb, accent, null, 0, 1)
      const shut = (p - 0.86) / 0.14
      if (shut <= 0) return
      const width = Math.max(1, 0.03 * size * (1 - shut))
      env.circle(...at, size * (0.15 + 0.5 * E.outCubic(shut)), null, accent, width, 1 - shut, false)
    })
  },
})

/** Where the first and the last glyph stand, on in the lines of a stage. */
const endsOf = (it: LyricItem, placeOf: (g: Glyph) => Point) => {
  const places = measured(it).lay.map((g) => placeOf(g)[0])
  return [Math.min(...places), Math.max(...places)]
}

/** The glyphs follow one another like a train, round a bend and out of the frame. */
export const snakeOut = exit({
  name: '列になって去る',
  tags: ['calm', 'pop'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.45 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { W, H } = env
    const { size } = it
    const side = sideOf(env, 232)
    const { single, placeOf, way } = stageOf(env, it, sideOf(env, 231) > 0 ? 180 : 0)
    const [tail, head] = endsOf(it, placeOf)
    const [bend, radius, ride] = single
      ? [0.4 * W, 0.2 * Math.min(W, H), 1.2 * W + 0.8 * H]
      : [head + 0.5 * size, 1.3 * size, head + 0.5 * size - tail + 0.75 * Math.max(W, H)]
    const gone = (ride + 2 * radius) * (0.35 * p * p + 0.65 * p ** 2.4)
    poseGlyphs(env, it, (_i, g) => {
      const [x, y] = placeOf(g)
      const on = x + gone - bend
      const turn = clamp(on / radius, 0, Math.PI / 2)
      const along = bend + Math.min(0, on) + (radius - side * y) * Math.sin(turn)
      const down = radius * (1 - Math.cos(turn)) + Math.max(0, on - (radius * Math.PI) / 2)
      return { ...way(along - x, side * down + y * Math.cos(turn) - y), rot: (side * turn) / DEG }
    })
    if (!single) it.alpha *= 1 - smooth(0.9, 1, p)
  },
})

/** The line bends like an open fan, folds up rib upon rib to one end, and turns away. */
export const fanClose = exit({
  name: '扇を閉じる',
  tags: ['graphic', 'editorial', 'emotional'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.44 * dur, 0.36, 0.85),
  apply(env, it, p) {
    const { size } = it
    const side = sideOf(env, 261)
    const { single, length, placeOf, way } = stageOf(env, it)
    const [first, last] = single ? [-0.45 * length, 0.45 * length] : endsOf(it, placeOf)
    const radius = single ? 0.55 * length : Math.max(2 * size, (1.15 * (last - first)) / 2)
    const end = side > 0 ? last : first
    const isOuterRib = (x: number) =>
      single ? Math.round(it.mi ?? 0) === (side > 0 ? cutN(env) - 1 : 0) : Math.abs(x - end) < 0.001 * radius
    const bent = E.inOutSine(p / 0.3)
    const shut = E.inOutCubic((p - 0.24) / 0.5)
    const away = E.inQuad((p - 0.72) / 0.28)
    poseGlyphs(env, it, (_i, g) => {
      const [x, y] = placeOf(g)
      const angle = lerp(x, end, shut) / radius + 0.5 * side * away
      const rib = radius - y
      const covered = isOuterRib(x) ? 0 : smooth(0.55, 0.95, shut)
      return {
        ...way((rib * Math.sin(angle) - x) * bent, (radius - rib * Math.cos(angle) - y) * bent),
        rot: (angle * bent) / DEG,
        s: 1 - 0.75 * away,
        a: (1 - smooth(0.8, 0.99, p)) * (1 - covered),
      }
    })
  },
})

/** The line draws in its breath, and a ring of shock runs out from its middle and hurls the glyphs away. */
export const shockOut = exit({
  name: '衝撃波',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size, seed, mi = 0 } = it
    const { single, length, height, placeOf, way, toItem } = stageOf(env, it)
    const reach = Math.hypot(length, height) * (single ? 0.55 : 0.5) + (single ? 0 : 1.8 * size)
    const ring = reach * E.outCubic((p - 0.12) / 0.88)
    const breath = bell(p / 0.16)
    const centre = toD(it, ...toItem(0, 0))
    poseGlyphs(env, it, (i, g) => {
      const [x, y] = placeOf(g)
      const far = Math.hypot(x, y) || 1
      const passed = (ring - far) / size
      if (passed <= 0) {
        const inward = (-0.08 * size * breath) / far
        return { ...way(x * inward, y * inward), s: 1 - 0.05 * breath }
      }
      const push = 1 - Math.exp(-passed / 0.7)
      const outward = (1.6 * size * push) / far
      return {
        ...way(x * outward, y * outward),
        s: 1 + 0.2 * Math.exp(-4 * passed) - 0.45 * smooth(0, 2, passed),
        a: 1 - smooth(0.15, 1.5, passed),
        rot: 50 * push * rs(seed, single ? mi : i, 281),
      }
    })

    // Of single glyphs the first has the rings, until they blow it away.
    if (ring <= 0.5 || !isMain(it, 0.9) || !isFirst(env, it)) return
    frameMarks(env, it, () => {
      const left = 1 - smooth(0.3, 1, p)
      const { accent } = env.sc
      env.circle(...centre, ring, null, accent, Math.max(1.5, 0.09 * size * left), left)
      env.circle(...centre, 0.82 * ring, null, accent, Math.max(1, 0.025 * size * left), 0.6 * left)
    })
  },
})

/** A whirlwind takes the glyphs round an upright axis and up; behind it they are small and dim. */
export const tornadoOut = exit({
  name: '竜巻',
  tags: ['pop'],
  w: 0.8,
  minDur: 0.8,
  outDur: (dur) => clamp(0.45 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { W, cut } = env
    const { size, seed, mi = 0 } = it
    const side = sideOf(env, 211)
    const { cx, y1 } = dBox(it)
    const single = isSingle(env, it)
    const axis = single ? W / 2 : cx
    const offOf = (g: Glyph) => (single ? it.x : toD(it, ...glyphPos(g, it))[0]) - axis
    const outermost = Math.max(...measured(it).lay.map((g) => Math.abs(offOf(g))))
    const radius = (single ? 0.45 * W : outermost) + 0.3 * size
    const reading = orderOf(env, it)
    poseGlyphs(env, it, (i, g, n) => {
      const q = stg(p, 0.5 * (single ? r(cut.seed, mi, 213) : r(seed, i, 214)), 0.25)
      if (!q) return null
      const chance = r(seed, single ? mi : i, 212)
      const off = offOf(g)
      const turn = Math.asin(clamp(off / radius, -1, 1)) + side * Math.PI * (3.2 + chance) * q * q
      const lift =
        (y1 + 1.8 * size) * q ** 2.2 * (0.8 + 0.3 * chance) + 1.4 * size * reading(i, n, g) * E.outCubic(q)
      const wide = radius * (1 - 0.35 * E.outCubic(q)) + 0.25 * lift + 0.6 * size * q
      const near = lerp(1, Math.cos(turn), clamp(6 * q)) // eased in: outer glyphs would jump in size
      return {
        ...frameMove(it, wide * Math.sin(turn) - off, -lift),
        rot: -14 * q * Math.sin(turn),
        s: 0.72 + 0.28 * near,
        a: (0.65 + 0.35 * near) * (1 - smooth(0.8, 0.98, p)),
      }
    })
  },
})
