/**
 * All glyphs take one way together. Where a layout makes each an item of its own, it leads across the frame.
 */
import type { Glyph } from '../../contract'
import { clamp, DEG, E, lerp, r, rs, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  bell,
  byLine,
  dBox,
  frameMove,
  glyphPos,
  inItem,
  isMain,
  isSingle,
  type Order,
  ordAny,
  orderOf,
  postLocal,
  stg,
  toD,
  turned,
} from '../../kit'
import { exit } from '../../recipe'
import { measured } from '../../text'
import { isFirst, sideOf, stageOf } from './kit'

/** The line is crumpled in three squeezes, like paper, and the ball is thrown away in an arc. */
export const crumpleOut = exit({
  name: '丸めて捨てる',
  tags: ['pop', 'emotional'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.42 * dur, 0.36, 0.85),
  apply(env, it, p) {
    const { W, H, sc } = env
    const { size, seed } = it
    const squeeze = (from: number) => E.outBack((p - from) / 0.15, 1.6)
    const ball = clamp(0.45 * squeeze(0) + 0.3 * squeeze(0.17) + 0.25 * squeeze(0.34), 0, 1.08)
    const tight = Math.min(1, ball)
    const flown = clamp((p - 0.5) / 0.5)
    const side = sideOf(env, 21)
    const spin = side * (25 * ball + 620 * flown * flown)
    const { placeOf, way } = stageOf(env, it)
    it.charFns.push((i, g) => {
      const [x, y] = placeOf(g)
      const crease = r(seed, i, 28)
      const [toX, toY] = turned(
        x * (1 - 0.93 * tight) + 0.22 * rs(seed, i, 26) * size * ball,
        y * (1 - 0.93 * tight) + 0.22 * rs(seed, i, 27) * size * ball,
        spin,
      )
      return {
        ...way(toX - x, toY - y),
        rot: spin + 170 * rs(seed, i, 30) * ball,
        s: 1 - 0.55 * tight,
        sx: 1 - 0.35 * crease * ball,
        sy: 1 - 0.35 * r(seed, i, 29) * ball,
        skew: 26 * rs(seed, i, 31) * ball,
        tint: crease < 0.45 ? [sc.bg, 0.3 * tight] : undefined,
      }
    })
    it.x += 0.42 * side * W * flown
    it.y += H * flown * (1.75 * flown - 0.8)
    it.alpha *= 1 - smooth(0.88, 1, p)
  },
})

/**
 * A throbbing point beyond the end of the line sucks the glyphs in, the nearest first, and shuts with a ring.
 */
export const vacuumOut = exit({
  name: '一点に吸われる',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size, seed } = it
    const { single, vertical, length, placeOf, way, pointAt } = stageOf(env, it)
    const mouth = -sideOf(env, 61) * (single ? 0.42 * length : length / 2 + 0.8 * size)
    const most = single ? 0.84 * env.W : length + 0.3 * size
    const order: Order = (_i, _n, g) => {
      const [x, y] = placeOf(g)
      return clamp((Math.hypot(mouth - x, y) - 0.8 * size) / Math.max(1, most - 0.8 * size))
    }
    it.charFns.push((i, g, n) => {
      const q = stg(p, order(i, n, g), 0.5)
      if (q >= 0.94) return HIDDEN
      if (!q) return null
      const [x, y] = placeOf(g)
      const e = E.inQuad(q / 0.94)
      const aside = 0.1 * rs(seed, i, 63) * bell(e)
      const pull = Math.min(1.8, 3 * q * q)
      return {
        ...byLine(vertical, g, { long: 1 + pull, high: 1 - pull / 6 }),
        ...way((mouth - x) * e + y * aside, (mouth - x) * aside - y * e),
        s: 1 - 0.8 * e,
      }
    })

    if (!isFirst(env, it)) return
    const { lay } = measured(it)
    const full = single
      ? clamp(1.2 * p)
      : lay.filter((g) => stg(p, order(g.i, lay.N, g), 0.5) >= 0.94).length / lay.N
    const throb = (1 + 0.25 * Math.sin(40 * p) * (1 - p)) * (1 - smooth(0.9, 1, p))
    const shut = (p - 0.86) / 0.14
    addPost(it, () =>
      inItem(env, it, () => {
        const [x, y] = pointAt(mouth, 0)
        const { accent } = env.sc
        env.circle(x, y, size * (0.05 + 0.09 * full) * throb, accent, null, 0, it.alpha)
        if (shut > 0) {
          const width = Math.max(1, 0.03 * size * (1 - shut))
          const radius = size * (0.15 + 0.5 * E.outCubic(shut))
          env.circle(x, y, radius, null, accent, width, it.alpha * (1 - shut), false)
        }
      }),
    )
  },
})

/** The glyphs follow one another like a train, round a bend and out of the frame. */
export const snakeOut = exit({
  name: '列になって去る',
  tags: ['calm', 'pop'],
  w: 0.9,
  minDur: 0.8,
  outDur: (dur) => clamp(0.45 * dur, 0.38, 0.9),
  apply(env, it, p) {
    const { W, H } = env
    const side = sideOf(env, 232)
    const { single, length, placeOf, way } = stageOf(env, it, sideOf(env, 231) > 0 ? 180 : 0)
    const [bend, radius, ride] = single
      ? [0.4 * W, 0.2 * Math.min(W, H), 1.2 * W + 0.8 * H]
      : [length / 2, 1.3 * it.size, length + 0.75 * Math.max(W, H)]
    const gone = (ride + 2 * radius) * (0.35 * p * p + 0.65 * p ** 2.4)
    it.charFns.push((_i, g) => {
      const [x, y] = placeOf(g)
      const from = Math.max(bend, x) // whoever stands beyond the bend turns there
      const on = x + gone - from
      const turn = clamp(on / radius, 0, Math.PI / 2)
      const along = from + Math.min(0, on) + (radius - side * y) * Math.sin(turn)
      const down = radius * (1 - Math.cos(turn)) + Math.max(0, on - (radius * Math.PI) / 2)
      return { ...way(along - x, side * down + y * Math.cos(turn) - y), rot: (side * turn) / DEG }
    })
    it.alpha *= 1 - smooth(0.9, 1, p)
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
    const half = single ? 0.45 * length : (length - size) / 2
    const radius = single ? 0.55 * length : Math.max(2 * size, 1.15 * half)
    const bent = E.inOutSine(p / 0.3)
    const shut = E.inOutCubic((p - 0.24) / 0.5)
    const away = E.inQuad((p - 0.72) / 0.28)
    const order = orderOf(env, it, -side)
    it.charFns.push((i, g, n) => {
      const [x, y] = placeOf(g)
      const angle = lerp(x / radius, (side * half) / radius, shut) + 0.5 * side * away
      const rib = radius - y
      return {
        ...way((rib * Math.sin(angle) - x) * bent, (radius - rib * Math.cos(angle) - y) * bent),
        rot: (angle * bent) / DEG,
        s: 1 - 0.75 * away,
        a: order(i, n, g) ? 1 - smooth(0.55, 0.95, shut) : 1, // the outer rib covers the others
      }
    })
    it.alpha *= 1 - smooth(0.8, 0.99, p)
  },
})

/** The line draws in its breath, and a ring of shock runs out from its middle and hurls the glyphs away. */
export const shockOut = exit({
  name: '衝撃波',
  tags: ['pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const { size, seed } = it
    const { single, length, height, placeOf, way, pointAt } = stageOf(env, it)
    const reach = Math.hypot(length, height) * (single ? 0.55 : 0.5) + (single ? 0 : 1.8 * size)
    const ring = reach * E.outCubic((p - 0.12) / 0.88)
    const breath = bell(p / 0.16)
    it.charFns.push((i, g) => {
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
        rot: 50 * push * rs(seed, i, 281),
      }
    })

    if (ring <= 0.5 || !isMain(it, 0.9) || !isFirst(env, it)) return
    postLocal(env, it, (_box, alpha) => {
      const [x, y] = pointAt(0, 0)
      const left = 1 - smooth(0.3, 1, p)
      const { accent } = env.sc
      env.circle(x, y, ring, null, accent, Math.max(1.5, 0.09 * size * left), alpha * left)
      env.circle(x, y, 0.82 * ring, null, accent, Math.max(1, 0.025 * size * left), 0.6 * alpha * left)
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
    const { W } = env
    const { size, seed } = it
    const side = sideOf(env, 211)
    const { cx, y1 } = dBox(it)
    const single = isSingle(env, it)
    const axis = single ? W / 2 : cx
    const offOf = (g: Glyph) => toD(it, ...glyphPos(g, it))[0] - axis
    const outermost = Math.max(...measured(it).lay.map((g) => Math.abs(offOf(g))))
    const radius = (single ? 0.45 * W : outermost) + 0.3 * size
    const reading = orderOf(env, it)
    it.charFns.push((i, g, n) => {
      const q = stg(p, 0.5 * ordAny(it, 214)(i), 0.25)
      if (!q) return null
      const chance = r(seed, i, 212)
      const off = offOf(g)
      const turn = Math.asin(clamp(off / radius, -1, 1)) + side * Math.PI * (3.2 + chance) * q * q
      const lift =
        (y1 + 1.8 * size) * q ** 2.2 * (0.8 + 0.3 * chance) + 1.4 * size * reading(i, n, g) * E.outCubic(q)
      const wide = radius * (1 - 0.35 * E.outCubic(q)) + 0.25 * lift + 0.6 * size * q
      const near = lerp(1, Math.cos(turn), clamp(6 * q))
      return {
        ...frameMove(it, wide * Math.sin(turn) - off, -lift),
        rot: -14 * q * Math.sin(turn),
        s: 0.72 + 0.28 * near,
        a: 0.65 + 0.35 * near,
      }
    })
    it.alpha *= 1 - smooth(0.8, 0.98, p)
  },
})
