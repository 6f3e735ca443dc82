/** A device does its work on the line, and the text is there. */
import type { DrawEnv, LyricItem } from '../../contract'
import { clamp, E, lerp, r, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  arcPts,
  byLine,
  clipLocal,
  glyphAlong,
  glyphMarks,
  isMain,
  isPrimary,
  lBox,
  lineExtent,
  linePoint,
  lineRect,
  lines,
  ordLR,
  pointAt,
  postLocal,
  styleFont,
  uncovering,
} from '../../kit'
import { enter } from '../../recipe'
import { isOdd } from './kit'

/**
 * A zip is drawn along the line. In front of it the glyphs stand apart like its teeth; behind it they are
 * shut.
 */
export const zipper = enter({
  name: 'ジッパー',
  tags: ['graphic', 'pop'],
  w: 0.8,
  inDur: (dur) => clamp(0.42 * dur, 0.18, 0.75),
  apply(env, it, p) {
    const { vertical, size } = it
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    const pull = lerp(u0 - 0.3 * size, u1 + 0.4 * size, E.inOutSine(p / 0.92))
    const a = clamp(5 * p)
    it.charFns.push((_i, g) => {
      const u = glyphAlong(g, it)
      const open = clamp((u - pull) / (2.4 * size) + 0.25)
      if (!open) return null
      const side = isOdd(it, g) ? 1 : -1
      const [dx, dy] = linePoint(vertical, 0, 0.8 * side * size * open ** 0.8)
      return { dx, dy, rot: (vertical ? -14 : 14) * side * open, a }
    })

    if (!isPrimary(it)) return
    postLocal(env, it, (_box, alpha) => {
      const shown = alpha * a * (1 - smooth(0.82, 0.98, p))
      const [half, high] = [0.15 * size, 0.23 * size]
      for (const { c } of lines(it)) {
        const [x, y, w, h] = lineRect(vertical, pull - half, pull + half, c - high, c + high)
        env.rrect(x, y, w, h, 0.06 * size, env.sc.accent, shown)
        const tab = lineRect(vertical, pull - half / 3, pull + half / 3, c + high, c + high + 0.2 * size)
        env.rect(...tab, env.sc.accent, shown)
      }
    })
  },
})

/** The line is pressed out of a slit, squeezed together there, and relaxes. */
export const tokoroten = enter({
  name: 'ところてん',
  tags: ['pop', 'graphic'],
  w: 0.7,
  minDur: 0.5,
  inDur: (dur) => clamp(0.48 * dur, 0.22, 0.85),
  apply(env, it, p) {
    const { vertical, size, sx, sy } = it
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    const slit = u0 - 0.12 * size
    const off = (1 - E.inOutSine(p / 0.9)) * (u1 - u0 + 0.3 * size)
    const squeeze = 0.82 * (1 - smooth(0.55, 1, p))
    const free = 2 * size // from here on the text has its width again
    it.charFns.push((_i, g) => {
      const u = glyphAlong(g, it)
      const out = u - off - slit
      if (out + (vertical ? g.h * sy : g.w * sx) / 2 < 0) return HIDDEN
      const near = clamp(out / free)
      const long = 1 - squeeze * (1 - near)
      // It comes out as slowly as it is squeezed.
      const way = out - squeeze * Math.min(out, free) * (1 - near / 2)
      return byLine(vertical, g, { along: slit + way - u, long, high: 1.3 - 0.3 * long })
    })
    clipLocal(it, (ctx, box) => {
      const { c0, c1 } = lineExtent(vertical, box, 1.2 * size)
      ctx.rect(...lineRect(vertical, slit, u1 + 20 * size, c0, c1))
    })

    if (!isPrimary(it)) return
    postLocal(env, it, (box, alpha) => {
      const { c0, c1 } = lineExtent(vertical, box, 0.25 * size)
      const bar = lineRect(vertical, slit - Math.max(3, 0.07 * size), slit, c0, c1)
      env.rect(...bar, env.sc.accent, alpha * clamp(8 * p) * (1 - smooth(0.85, 1, p)))
    })
  },
})

/** How full the bar is: it fills in uneven bursts, the same for all items of the cut. */
const loaded = (p: number, seed: number) => {
  const stops = [
    [0.06, 0],
    [0.2, 0.16 + 0.08 * r(seed, 1)],
    [0.3, 0.24 + 0.08 * r(seed, 2)],
    [0.42, 0.52 + 0.1 * r(seed, 3)],
    [0.52, 0.6 + 0.08 * r(seed, 4)],
    [0.7, 1],
  ]
  const next = stops.findIndex(([at]) => p < at)
  if (next < 0) return 1
  if (next === 0) return 0
  const [[from, low], [to, high]] = stops.slice(next - 1)
  return lerp(low, high, E.outCubic((p - from) / (to - from)))
}

/** How full the bar is, in small print, at its end: `u1` along the line and `c` across it. */
const drawPercent = (env: DrawEnv, it: LyricItem, full: number, u1: number, c: number, alpha: number) => {
  const { vertical, size } = it
  const print = Math.max(14, 0.26 * size)
  // Beyond the bar's end, or beside the bar where the frame ends there.
  const roomy = vertical ? it.y + u1 + 1.6 * print < env.H : it.x + u1 + 3 * print < env.W
  const usual = [vertical ? 0.9 : 0.4, 0]
  const tucked = vertical ? [-0.5, -1.6] : [-2.4, 0.9]
  const [beyond, beside] = roomy ? usual : tucked // × print
  const [x, y] = linePoint(vertical, u1 + beyond * print, c + beside * print)
  env.draw({
    text: `${Math.round(100 * full)}%`,
    font: styleFont(env.st, 'mono'),
    size: print,
    x,
    y,
    align: vertical ? 'center' : 'left',
    color: env.sc.sub,
    alpha,
    ghost: false,
  })
}

/** A progress bar fills beside the line, counting, and the glyphs pop out of it as it passes them. */
export const loadingBar = enter({
  name: 'ローディング',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 0.8,
  minDur: 0.7,
  inDur: (dur) => clamp(0.55 * dur, 0.3, 1),
  apply(env, it, p) {
    const { vertical, size } = it
    const full = loaded(p, env.cut.seed)
    const { u0, u1 } = lineExtent(vertical, lBox(it))
    it.charFns.push((_i, g) => {
      const u = glyphAlong(g, it)
      const q = (full - (u - u0) / Math.max(1, u1 - u0)) / 0.12 + 0.35
      if (q <= 0) return HIDDEN
      return q < 1
        ? { ...byLine(vertical, g, { below: 0.25 * size * (1 - E.outBack(q, 2)) }), a: clamp(3 * q) }
        : null
    })

    if (!isPrimary(it)) return
    const emptied = smooth(0.74, 0.96, p)
    const there = clamp(p / 0.08) * (1 - smooth(0.88, 1, p))
    postLocal(env, it, (box, alpha) => {
      const { sub, accent } = env.sc
      const shown = alpha * there
      const thick = Math.max(3, 0.07 * size)
      const c = vertical ? box.x0 - 0.24 * size - thick : box.y1 + 0.24 * size
      const bar = (to: number) => lineRect(vertical, lerp(u0, u1, emptied), lerp(u0, u1, to), c, c + thick)
      env.rect(...bar(1), sub, 0.3 * shown)
      if (full > emptied) env.rect(...bar(full), accent, shown)
      drawPercent(env, it, full, u1, c + thick / 2, shown * (1 - emptied))
    })
  },
})

/** A clock hand goes round each glyph, one way or the other, and uncovers it. */
export const clockWipe = enter({
  name: '時計回り',
  tags: ['graphic', 'pop', 'editorial'],
  w: 0.9,
  apply(env, it, p) {
    const { seed, size } = it
    /** The angle that the hand has come to, from twelve o'clock. */
    const handOf = (q: number, i: number) => (r(seed, i, 211) < 0.5 ? 360 : -360) * E.inOutSine(q)
    const reach = (w: number, h: number) => 0.55 * Math.hypot(w, h) + 0.05 * size
    uncovering(it, p, ordLR, 0.5, (q, { g, x, y, w, h }) => {
      const hand = handOf(q, g.i)
      const arc = arcPts(x, y, 1.5 * reach(w, h), -90 + Math.min(0, hand), -90 + Math.max(0, hand), 24)
      return [[x, y], ...arc]
    })

    if (!isMain(it)) return
    glyphMarks(env, it, p, ordLR, 0.5, (q, { g, x, y, w, h }, alpha) => {
      const width = Math.max(1.5, 0.028 * size)
      const shown = alpha * clamp(8 * q) * (1 - smooth(0.8, 1, q))
      const tip = pointAt(x, y, handOf(q, g.i) - 90, 0.9 * reach(w, h))
      env.line([[x, y], tip], env.sc.accent, width, shown)
      env.circle(x, y, 1.3 * width, env.sc.accent, null, 0, shown)
    })
  },
})
