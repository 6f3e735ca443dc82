/** A device takes the text away. */
import type { DrawEnv, Glyph, GlyphFn, GlyphOp, LyricItem, Point } from '../../contract'
import { clamp, DEG, E, h, lerp, r, smooth } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  bell,
  byLine,
  clipUnskewed,
  cutN,
  drawnOut,
  glyphAlong,
  glyphMarksUnskewed,
  glyphPos,
  isSingle,
  lBox,
  leaving,
  lineExtent,
  lineFracs,
  linePoint,
  lineRect,
  lines,
  orderOf,
  passing,
  pathPoly,
  pointAt,
  postUnskewed,
  restingGlyphs,
  type SeenGlyph,
  stg,
  throughWindow,
  withCopies,
} from '../../kit'
import { exit } from '../../recipe'
import { measured } from '../../text'
import { isFirst, seenAlong, sideOf } from './kit'

/** The teeth of a shut zip, above and below the middle `c` of a line in turns. */
const drawTeeth = (
  env: DrawEnv,
  { size, vertical }: LyricItem,
  from: number,
  to: number,
  c: number,
  shown: number,
) => {
  const tooth = Math.max(3, 0.09 * size)
  for (let k = 0; from + k * tooth < to; k++) {
    const at = from + k * tooth
    const high = c + (k % 2 ? 0 : -0.05) * size
    env.rect(...lineRect(vertical, at, at + 0.6 * tooth, high, high + 0.05 * size), env.sc.sub, shown)
  }
}

/** The zip's slider, at `u` along the line, and the tab that hangs from it. */
const drawSlider = (env: DrawEnv, { size, vertical }: LyricItem, u: number, c: number, shown: number) => {
  for (const [half, top, foot, corner] of [
    [0.15, -0.23, 0.23, 0.09],
    [0.06, 0.21, 0.57, 0.06],
  ]) {
    const block = lineRect(vertical, u - half * size, u + half * size, c + top * size, c + foot * size)
    env.rrect(...block, corner * size, env.sc.accent, shown)
  }
}

/** A zip is drawn along the lines; behind its slider the glyphs are shut flat between the teeth. */
export const zipOut = exit({
  name: 'ジッパー',
  tags: ['graphic', 'pop'],
  w: 0.8,
  apply(env, it, p) {
    const { size, vertical } = it
    const side = -sideOf(env, 161)
    const single = isSingle(env, it)
    const places = lineFracs(it)
    const alone = orderOf(env, it, side)(0, 1)
    const parts = single ? Math.max(1, cutN(env) - 1) : 1 // of the line that single glyphs are
    const band = single ? 1.2 / parts : 0.22 // a glyph shuts while the slider goes this far
    // Far enough to shut the last glyph, which would stand to the end and then pop off.
    const slider = lerp(-0.12, Math.max(1.12, 1 + 0.85 * band), E.inOutSine(p / 0.8))
    it.charFns.push((i, g) => {
      const place = single ? alone : side > 0 ? places[i] : 1 - places[i]
      const shut = E.inOutSine((slider - place) / band + 0.15)
      if (shut >= 0.99) return HIDDEN
      return shut ? byLine(vertical, g, { high: 1 - shut }) : null
    })

    postUnskewed(env, it, (_box, alpha) => {
      const shown = alpha * (1 - smooth(0.76, 0.96, p))
      for (const { a0, a1, c } of lines(it)) {
        const length = a1 - a0
        const drawn = length * (single ? (slider - alone) * parts + 0.5 : slider)
        const u = side > 0 ? a0 + drawn : a1 - drawn
        const [first, last] = [a0 - 0.1 * size, a1 + 0.1 * size]
        const [from, to] = side > 0 ? [first, Math.min(u, last)] : [Math.max(u, first), last]
        drawTeeth(env, it, from, to, c, shown)
        if (drawn < -0.5 * size || drawn > length + 0.5 * size) continue
        drawSlider(env, it, u, c, shown)
      }
    })
  },
})

/** Single glyphs all meet in the middle of the frame, where a bar flashes. */
const clapSingle = (env: DrawEnv, it: LyricItem, shut: number, hit: number) => {
  const { W, H, sc } = env
  const { size } = it
  const burst = E.outCubic(hit)
  const left = it.x < W / 2
  const wide = 0.12 * size * (1 - hit)
  const high = 0.3 * H * (1 + 0.6 * burst)
  if (isFirst(env, it) && hit) {
    addPost(it, () => env.rect((W - wide) / 2, (H - high) / 2, wide, high, sc.accent, 1 - hit, false))
  }
  it.x += (left ? 0.47 : -0.47) * W * shut
  it.clipFn = (ctx) => ctx.rect(left ? -W : W / 2, -H, 1.5 * W, 3 * H)
  if (shut >= 0.999) it.alpha = 0
}

/** A thin bar marks the seam, from c0 to c1 across the line; the hit makes it flare and throw sparks. */
const drawClap = (
  env: DrawEnv,
  { size, vertical }: LyricItem,
  { seam, c0, c1 }: { seam: number; c0: number; c1: number },
  p: number,
  hit: number,
) => {
  const { sc } = env
  const burst = E.outCubic(hit)
  const middle = (c0 + c1) / 2
  const bar = (wide: number, high: number, a: number) => {
    const half = (high * (c1 - c0)) / 2
    env.rect(
      ...lineRect(vertical, seam - wide / 2, seam + wide / 2, middle - half, middle + half),
      sc.accent,
      a,
    )
  }
  const opening = smooth(0, 0.15, p)
  bar(Math.max(1.5, 0.025 * size), 1.1 * E.outCubic(opening), opening * (1 - smooth(0.6, 0.7, p)))
  if (!hit) return
  bar(0.14 * size * (1 - burst), 1 + 0.7 * burst, 1 - hit)
  const [x, y] = linePoint(vertical, seam, middle)
  for (let k = 0; k < 4; k++) {
    const from = size * (0.2 + 0.6 * hit)
    const ends = [from, from + 0.25 * size * (1 - hit)].map((far) =>
      pointAt(x, y, 90 * (k + 0.5) + 0.3 / DEG, far),
    )
    env.line(ends, sc.accent, Math.max(1, 0.03 * size), 1 - hit)
  }
}

/** The halves of the line clap together like hands and vanish in each other, with sparks. */
export const clapShut = exit({
  name: '中央で閉じる',
  tags: ['graphic', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const { size, vertical, sx, sy } = it
    const shut = E.inCubic(p / 0.62)
    const hit = clamp((p - 0.6) / 0.4)
    if (isSingle(env, it)) {
      clapSingle(env, it, shut, hit)
      return
    }

    const { u0, u1, c0, c1 } = lineExtent(vertical, lBox(it), 0.04 * size)
    const seam = (u0 + u1) / 2
    const way = ((u1 - u0) / 2 + 0.05 * size) * shut
    const hand =
      (side: number): GlyphFn =>
      (_i, g) => {
        const half = (vertical ? g.h * sy : g.w * sx) / 2
        if (side * (glyphAlong(g, it) - seam) + half <= 0) return HIDDEN
        const op = byLine(vertical, g, { along: -side * way, long: 1 - 0.12 * shut })
        return seenAlong(it, vertical, g, op, side < 0 ? [-1e5, seam] : [seam, 1e5])
      }
    withCopies(env, it, hand(-1), [hand(1)])

    postUnskewed(env, it, () => drawClap(env, it, { seam, c0, c1 }, p, hit))
  },
})

/** Each glyph spins like the reel of a slot machine, through other characters, and stops at a blank. */
export const slotOut = exit({
  name: 'スロット回転',
  tags: ['glitch', 'pop'],
  w: 0.8,
  outDur: (dur) => clamp(0.38 * dur, 0.3, 0.7),
  apply(env, it, p) {
    const { seed, sy } = it
    const { accent } = env.sc
    const characters = pool('reel')
    /** A place on the reel, so many below the window: the glyph is on the first, nothing on the last. */
    const symbol = (g: Glyph, q: number, place: number, below: number, last: number): GlyphOp => {
      if (place === last) return HIDDEN
      const { i, h: high } = g
      const [top, foot] = [-0.55, 0.55].map((c) => glyphPos(g, it)[1] + c * high * sy)
      const fast = 1 + Math.min(0.6, 0.72 * bell(q))
      const op = { ...drawnOut(g, 1, fast), dy: 1.12 * below * high * sy }
      const seen = throughWindow(it, g, op, undefined, [top, foot])
      if (!place) return seen
      return {
        ...seen,
        ch: characters[h(seed, i, place, 181) % characters.length],
        color: r(seed, i, place, 183) < 0.3 ? accent : undefined,
      }
    }
    const cell = (next: number) => (q: number, g: Glyph) => {
      const last = 4 + (h(seed, g.i, 182) % 4)
      const turn = last * E.inOutCubic(q)
      const place = Math.floor(turn)
      return symbol(g, q, place + next, place + next - turn, last)
    }
    const order = orderOf(env, it)
    withCopies(env, it, leaving(p, order, 0.35, cell(0)), [passing(p, order, 0.35, cell(1))])
  },
})

/** A clock hand goes once round each glyph and takes it away. */
export const clockOut = exit({
  name: '時計ワイプ',
  tags: ['graphic', 'editorial'],
  w: 0.9,
  apply(env, it, p) {
    const { size, vertical, sx, sy } = it
    const side = -sideOf(env, 191)
    const order = orderOf(env, it)
    /** The dial is the glyph's box, and the hand reaches to its edge. */
    const dialOf = ({ x, y, w, h: high }: SeenGlyph) => {
      const [halfW, halfH] = vertical ? [0.56 * size * sx, 0.56 * high] : [0.56 * w, 0.56 * size * sy]
      const onDial = (angle: number) => {
        const [cos, sin] = pointAt(0, 0, angle, 1)
        return pointAt(x, y, angle, Math.min(halfW / Math.abs(cos), halfH / Math.abs(sin)))
      }
      const first = Math.atan2(halfW, halfH) / DEG
      return { onDial, corners: [first, 180 - first, 180 + first, 360 - first] } // degrees from noon
    }
    const { N } = measured(it).lay
    const left = restingGlyphs(it).flatMap((glyph) => {
      const q = stg(p, order(glyph.g.i, N, glyph.g), 0.55)
      if (q >= 1) return []
      const { onDial, corners } = dialOf(glyph)
      const hand = 360 * E.inOutSine(q)
      const rim = [hand, ...corners.filter((corner) => corner > hand), 360]
      return [[[glyph.x, glyph.y], ...rim.map((angle) => onDial(-90 + side * angle))] as Point[]]
    })
    if (!left.length) it.alpha = 0
    clipUnskewed(it, (ctx) => {
      for (const shape of left) pathPoly(ctx, shape)
    })
    glyphMarksUnskewed(env, it, p, order, 0.55, (q, glyph, alpha) => {
      const { accent } = env.sc
      const { x, y } = glyph
      const { onDial } = dialOf(glyph)
      const swept = E.inOutSine(q)
      const shown = alpha * Math.min(1, 6 * (1 - swept))
      const hand = -90 + 360 * side * swept
      const behind = side * Math.min(0.6 / DEG, 360 * swept)
      const trail = Array.from({ length: 6 }, (_, k) => onDial(hand - (behind * k) / 5))
      env.poly([[x, y], ...trail], accent, 0.22 * shown)
      env.line([[x, y], onDial(hand)], accent, Math.max(1.5, 0.03 * size), shown)
      env.circle(x, y, Math.max(1.5, 0.04 * size), accent, null, 0, shown)
    })
  },
})
