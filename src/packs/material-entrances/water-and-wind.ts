/*
 * Brings a line in by water or air: on a ripple, in bubbles, filled from below, or blown in from
 * one side. Each `apply` turns the progress p into functions or a clip that it hangs on the item,
 * and the text itself is drawn with these later. What is drawn besides the text shares its order,
 * path or surface with it where the two must stay together. Chance comes from seeds, so glyphs and
 * strokes keep their own course from frame to frame.
 */
import type { Point } from '../../contract'
import { clamp, E, lerp, r, rs, smooth, TAU } from '../../core'
import { HIDDEN, PT } from '../../glyphs'
import {
  addPre,
  arriving,
  bell,
  canFlyInPieces,
  clipLocal,
  copyDraw,
  dirOf,
  type Extent,
  glyphMarks,
  glyphPos,
  isMain,
  isPrimary,
  lBox,
  type Order,
  ordLR,
  ordRL,
  outlined,
  pathPoly,
  postLocal,
  stg,
} from '../../kit'
import { enter } from '../../recipe'
import { strokeByStroke } from './kit'

/** A wave runs outward from the middle of the line, and each glyph comes up as it gets there. */
export const ripple = enter({
  name: '波紋',
  tags: ['emotional', 'calm', 'graphic'],
  apply(env, it, p) {
    const { size } = it
    const { cx, cy, w, h } = lBox(it)
    // Half the diagonal and a margin, so a glyph centred inside the box has `far` below `reach`
    // and is done before p = 1.
    const reach = Math.hypot(w, h) / 2 + 0.3 * size
    it.charFns.push((_i, g) => {
      const [x, y] = glyphPos(g, it)
      const far = Math.hypot(x - cx, y - cy)
      // The wave takes 0.68 of the time to get to `reach`, and a glyph 0.32 to settle: halfway out
      // it starts at p = 0.34 and rests from 0.66.
      const q = (p - (0.68 * far) / reach) / 0.32
      if (q <= 0) return HIDDEN
      if (q >= 1) return null
      // Out, back past its place and to rest, weaker each time. Dividing by `far` leaves only the
      // direction from the middle; the 1 guards a glyph that lies right there.
      const push = (0.28 * size * Math.sin(TAU * q) * (1 - q) ** 2) / Math.max(1, far)
      return { dx: push * (x - cx), dy: push * (y - cy), s: 1 + 0.4 * bell(q) * (1 - q), a: clamp(5 * q) }
    })
    if (!isMain(it)) return
    postLocal(env, it, (box, alpha) => {
      for (const [wait, strength] of [
        [0, 0.85],
        [0.12, 0.5],
      ]) {
        // The first ring keeps just ahead of the glyphs it wakes, at 1.05 times the wave's
        // distance; the second trails it by 0.12.
        const q = clamp(p / 0.68 - wait)
        const width = Math.max(1.5, 0.022 * size) * (1 - 0.5 * q)
        env.circle(box.cx, box.cy, 1.05 * reach * q, null, env.sc.accent, width, strength * alpha * (1 - q))
      }
    })
  },
})

/** The glyphs rise in soap bubbles, which pop, and spring to their size. */
export const bubbles = enter({
  name: '泡',
  tags: ['pop', 'emotional', 'calm'],
  w: 0.8,
  minDur: 0.55,
  // Half of `dur` within limits: 1 gives 0.5, but 3 gives 0.9.
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { seed, size } = it
    const order: Order = (i, n) => 0.5 * r(seed, i, 221) + 0.5 * ordLR(i, n)
    // Both offsets are 0 from q = 0.68, so the glyph is in its place when its bubble pops.
    const rise = (q: number, i: number) => {
      const up = clamp(q / 0.68)
      return {
        dx: 0.1 * size * Math.sin(TAU * r(seed, i, 222) + 9 * up) * (1 - up),
        dy: 1.7 * size * (1 - E.outCubic(up)),
      }
    }
    it.charFns.push(
      arriving(p, order, 0.45, (q, { i }) => ({
        ...rise(q, i),
        s: lerp(0.68, 1, E.outBack((q - 0.68) / 0.32, 2.6)),
        a: clamp(6 * q),
      })),
    )
    if (!isMain(it)) return
    // Order and spread must match those of the glyphs above, or the bubbles part from their
    // letters.
    glyphMarks(env, it, p, order, 0.45, (q, { g, x, y, w, h }, alpha) => {
      const { accent, fg } = env.sc
      const width = Math.max(1.2, 0.018 * size)
      const radius = Math.max(w, h) / 2
      const popped = (q - 0.68) / 0.32
      if (popped > 0) {
        // The burst takes half of what is left: the ring is gone at q = 0.84, while the glyph
        // still springs.
        const gone = clamp(2 * popped)
        env.circle(
          x,
          y,
          radius * (1 + 0.6 * E.outCubic(gone)),
          null,
          accent,
          width * (1 - popped),
          alpha * (1 - gone),
        )
        return
      }
      const { dx, dy } = rise(q, g.i)
      const shown = alpha * clamp(6 * q)
      env.circle(x + dx, y + dy, radius, null, accent, width, 0.85 * shown)
      env.arc(x + dx, y + dy, 0.72 * radius, 200, 245, fg, 1.2 * width, 0.6 * shown)
    })
  },
})

/** The letters are glasses, and fill as a wavy surface rises. */
export const liquidFill = enter({
  name: '水位上昇',
  tags: ['emotional', 'calm', 'pop'],
  w: 0.9,
  minDur: 0.5,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { ltb: t, pass } = env
    const { size } = it
    const full = E.inOutSine(p / 0.94)
    const height = 0.08 * size * (1 - smooth(0.75, 1, p))
    const phase = TAU * r(env.cut.seed, 201)
    const surface = ({ x0, y0, y1, w }: Extent): Point[] => {
      const margin = 0.3 * size
      const length = w + 2 * margin
      // The waves swing by at most 1.45 times `height`, so the 2 here lifts even their troughs
      // clear of the text at the end.
      const level = lerp(y1 + margin, y0 - margin - 2 * height, full)
      const n = clamp(Math.ceil(length / (0.12 * size)), 8, 90)
      return Array.from({ length: n + 1 }, (_, k) => {
        const x = x0 - margin + (length * k) / n
        const a = (TAU * x) / (1.7 * size)
        // The two waves run in opposite directions, so the surface changes shape instead of just
        // sliding along.
        return [x, level + height * (Math.sin(a + 7 * t + phase) + 0.45 * Math.sin(2.3 * a - 5 * t))]
      })
    }
    clipLocal(it, (ctx, box) => {
      const waves = surface(box)
      const deep = box.y1 + 20 * size
      // Closed far below the box, the outline takes in everything under the surface.
      pathPoly(ctx, [...waves, [waves[waves.length - 1][0], deep], [waves[0][0], deep]])
    })

    const empty = clamp(6 * p) * (1 - smooth(0.8, 1, p))
    // The clip above is set by now, so it also holds for other passes and unfilled text; only the
    // glass is left out.
    if (it.fill === false || pass !== 'main') return
    addPre(it, () => {
      const glass = outlined(it.color, Math.max(1, 0.014 * size))
      copyDraw(env, it, null, undefined, { ...glass, alpha: 0.45 * empty * it.alpha })
    })
    if (!isPrimary(it)) return
    postLocal(env, it, (box, alpha) =>
      env.line(surface(box), env.sc.accent, Math.max(1.5, 0.025 * size), full > 0.02 ? alpha * empty : 0),
    )
  },
})

/** A gust carries the strokes in from one side; they tumble and come to rest. */
export const windBlown = enter({
  name: '風に乗って',
  tags: ['emotional', 'calm'],
  w: 0.8,
  minDur: 0.55,
  pieces: true,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { seed, size } = it
    const dir = dirOf(env, 191)
    const distance = -dir * (0.3 * env.W + 2 * size)
    const order = dir > 0 ? ordRL : ordLR // the farthest go first
    /** How much of its way something still has, where that leads, and how it sways and twirls there. */
    const flight = (q: number, chance: number) => {
      // Sway, twirl and distance all shrink with `away`, so everything comes to rest at q = 1
      // without a jump.
      const away = 1 - E.outCubic(q)
      const sway = size * away * Math.sin(TAU * chance + 6 * away)
      return { away, dx: distance * away, sway, twirl: away * Math.sin(2 * TAU * chance + 7 * away) }
    }
    const whole = arriving(p, order, 0.5, (q, { i }) => {
      const { dx, sway, twirl } = flight(q, r(seed, i, 193))
      return { dx, dy: 0.5 * sway, rot: 120 * twirl, a: clamp(4 * q) }
    })
    // A stroke's start is partly its glyph's turn and partly its own chance, so a letter arrives
    // in loose parts. The weights add up to 1.
    const progress = (i: number, n: number, j: number) =>
      stg(p, 0.55 * order(i, n) + 0.45 * r(seed, i, j, 192), 0.55)
    // Whole glyphs fly only where the item can't be taken apart.
    strokeByStroke(it, p, canFlyInPieces(it) ? null : whole, progress, (q, i, j) => {
      const { away, dx, sway, twirl } = flight(q, r(seed, i, j, 193))
      const dy = 0.55 * sway - 0.5 * rs(seed, i, j, 195) * size * away
      return PT(dx * lerp(0.8, 1.2, r(seed, i, j, 194)), dy, 170 * twirl, 1 - 0.3 * away, 1, 0, clamp(4 * q))
    })
  },
})
