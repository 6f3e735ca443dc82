/** The text is wiped off, strip by strip, dot by dot or under water. */
import type { Ctx, DrawEnv, LyricItem, Point } from '../../contract'
import { clamp, E, lerp, mix, r, smooth } from '../../core'
import {
  addPost,
  Brush,
  box,
  clipped,
  copyOf,
  cutAcross,
  dBox,
  drawTwin,
  inItem,
  isSingle,
  lineExtent,
  linePoint,
  lineRect,
  lines,
  part,
  pathDisc,
  pathPoly,
  placedPts,
  ROUND,
  rectPts,
  unskewed,
} from '../../kit'
import { exit } from '../../recipe'
import { frameMarks, isFirst, reachOf, refilled, sideOf } from './kit'

/**
 * Slanted stripes of the line are cleared one after another, from alternate ends, with a bright tick at each
 * edge.
 */
export const stripesOut = exit({
  name: 'ストライプ消去',
  tags: ['graphic', 'pop'],
  w: 0.9,
  apply(env, it, p) {
    const { ctx, sc } = env
    const { size } = it
    const angle = sideOf(env, 41) > 0 ? 64 : 116
    const { u0, u1, c0, c1 } = reachOf(dBox(it, 0.12 * size), angle)
    const n = clamp(Math.ceil((c1 - c0) / Math.max(6, 0.38 * size)), 2, 48)
    const wide = (c1 - c0) / n
    const turn = sideOf(env, 42)
    const stripes = Array.from({ length: n }, (_, k) => {
      const wait = turn > 0 ? 1 - k / (n - 1) : k / (n - 1)
      const q = E.inOutCubic((p - 0.42 * wait) / 0.58)
      const from = k % 2 ? u0 : u1 // the end that goes first
      const to = k % 2 ? u1 : u0
      return { q, c: c0 + k * wide, edge: lerp(from, to, q), to, back: Math.sign(from - to) }
    })
    const quad = (u: number, c: number, w: number, h: number) => placedPts(rectPts(u, c, w, h), 0, 0, angle)
    frameMarks(env, it, () => {
      const { x0, y0, w, h } = dBox(it, 0.02 * size)
      const thick = Math.max(2, 0.045 * size)
      clipped(ctx, x0, y0, w, h, () => {
        for (const { q, c, edge, back } of stripes) {
          if (q > 0 && q < 1)
            env.poly(
              quad(edge, c + 0.5, back * thick, wide - 1),
              sc.accent,
              it.alpha * (1 - smooth(0.8, 1, q)),
            )
        }
      })
    })
    it.clipFn = (pen) => {
      for (const { q, c, edge, to } of stripes) {
        if (q < 1) pathPoly(pen, quad(Math.min(edge, to), c, Math.abs(edge - to), wide + 0.6))
      }
    }
  },
})

/** The letters turn into a screen of dots, which shrink to nothing in a sweep across the line. */
export const halftoneOut = exit({
  name: '網点に消える',
  tags: ['graphic', 'calm'],
  w: 0.9,
  apply(env, it, p) {
    const { size, vertical } = it
    const { x0, y0, w, h } = dBox(it, 0.1 * size)
    const rowPitch = 0.866 // × cell: the dots lie as in a honeycomb
    let cell = Math.max(3, 0.15 * size)
    while ((w / cell + 2) * (h / (rowPitch * cell) + 2) > 220) cell *= 1.1
    const turn = sideOf(env, 51)
    it.clipFn = (ctx) => {
      for (let row = 0; row <= h / (rowPitch * cell) + 1; row++) {
        for (let k = 0; k <= Math.ceil(w / cell) + 1; k++) {
          const x = (k + 0.5 * (row % 2) - 0.5) * cell
          const y = rowPitch * row * cell
          const sweep = vertical ? (0.8 * y) / h + (0.2 * x) / w : (0.8 * x) / w + (0.2 * y) / h
          const gone = E.inOutSine(1.55 * p - 0.55 * (turn > 0 ? 1 - sweep : sweep))
          const radius = 0.64 * cell * (1 - gone) // at first they overlap, and the text is whole
          if (radius > 0.3) pathDisc(ctx, x0 + x, y0 + y, radius)
        }
      }
    }
    it.color = mix(it.color, env.sc.accent, 0.4 * smooth(0.05, 0.5, p))
  },
})

/** A faint, blurred copy stays where the text has been wiped, drawn out along the line, and fades. */
const addSmear = (env: DrawEnv, it: LyricItem, p: number, wiped: (ctx: Ctx) => void) => {
  const { size } = it
  const alpha = 0.26 * it.alpha * (1 - smooth(0.35, 0.95, p))
  if (env.pass !== 'main' || alpha <= 0.01) return
  addPost(it, () =>
    drawTwin(env, it, {
      ...refilled(env, it, mix(it.color, env.sc.bg, 0.25)),
      ...(it.vertical ? { sy: 1.12 * it.sy } : { sx: 1.1 * it.sx }),
      alpha,
      blur: Math.min(0.1 * size, 28),
      clipFn: wiped,
    }),
  )
}

/** An eraser goes to and fro over the line, and leaves a faint smear of chalk. */
export const eraserOut = exit({
  name: '黒板消し',
  tags: ['editorial', 'calm'],
  w: 0.9,
  minDur: 0.9,
  outDur: (dur) => clamp(0.42 * dur, 0.36, 0.85),
  apply(env, it, p) {
    const { W, H, sc } = env
    const { size } = it
    // Over single glyphs it wipes a band across the frame, in three lanes.
    const single = isSingle(env, it)
    const vertical = it.vertical && !single
    const unit = single ? 0.13 * H : size
    const board = single ? box(0.03 * W, 0.3 * H, 0.97 * W, 0.7 * H) : dBox(it, 0.12 * size)
    const { u0, u1, c0, c1 } = lineExtent(vertical, board)
    const length = u1 - u0
    const n = single ? 3 : clamp(Math.round((c1 - c0) / (0.7 * unit)), 2, 10)
    const wide = (c1 - c0) / n
    const block = 0.8 * unit
    const gone = clamp(p / 0.9) * n
    const lane = Math.min(n - 1, Math.floor(gone))
    const along = (gone - lane) * (length + block) - block / 2
    /** From `a` to `b` of a lane's length. Every other one runs back; columns go from the right. */
    const stretch = (k: number, a: number, b: number, over: number) => {
      const [from, to] = k % 2 ? [u1 - b, u1 - a] : [u0 + a, u0 + b]
      const c = vertical ? c1 - (k + 1) * wide : c0 + k * wide
      return lineRect(vertical, from, to, c - over, c + wide + over)
    }
    /** The same as a clip. Single glyphs outside of the band would vanish unwiped: its rim takes them in. */
    const area = (k: number, a: number, b: number, over: number): Parameters<Ctx['rect']> => {
      if (!single) return stretch(k, a, b, over)
      const [x, y, w, high] = stretch(k, a > 0 ? a : -W, b < length ? b : length + W, over)
      const [above, below] = [k === 0 ? H : 0, k === n - 1 ? H : 0]
      return [x, y - above, w, above + high + below]
    }
    const wiped = Array.from({ length: n }, (_, k) =>
      k === lane ? clamp(along + 0.3 * block, 0, length) : k < lane ? length : 0,
    )

    it.clipFn = (ctx) => {
      for (const [k, end] of wiped.entries()) if (end < length) ctx.rect(...area(k, end, length, 0.4))
    }
    addSmear(env, it, p, (ctx) => {
      for (const [k, end] of wiped.entries()) if (end) ctx.rect(...area(k, 0, end, 0))
    })
    if (!isFirst(env, it)) return
    frameMarks(env, it, () => {
      const left = 1 - smooth(0.9, 1, p)
      const over = 0.03 * wide
      const corner = Math.min(block, wide + 2 * over)
      const from = along - block / 2
      const felt = mix(sc.accent, sc.bg, 0.45)
      env.rrect(...stretch(lane, from, from + block, over), 0.18 * corner, sc.accent, left)
      env.rrect(...stretch(lane, from, from + 0.3 * block, over), 0.12 * corner, felt, left)
    })
  },
})

/** Seven bubbles rise as far as `top`; none shows far below the text, which ends at y1. */
const drawBubbles = (
  env: DrawEnv,
  { size, seed }: LyricItem,
  { x0, x1, top, y1 }: { x0: number; x1: number; top: number; y1: number },
  p: number,
  left: number,
) => {
  for (let j = 0; j < 7; j++) {
    const up = (2.2 * p + r(seed, j, 292)) % 1
    const x = lerp(x0 - 0.2 * size, x1 + 0.2 * size, r(seed, j, 291)) + 0.03 * size * Math.sin(9 * up + j)
    const y = top + 0.9 * (1 - up) * size
    if (y > y1 + 0.3 * size) continue
    const radius = Math.max(1, 0.03 * size * (0.5 + up))
    env.circle(x, y, radius, null, env.sc.accent, Math.max(1, 0.01 * size), 0.7 * left * (1 - 0.5 * up))
  }
}

/** Water rises through the line, with a rippling surface; what is under it wavers and fades. */
export const floodOut = exit({
  name: '水没',
  tags: ['emotional', 'calm'],
  w: 0.9,
  outDur: (dur) => clamp(0.4 * dur, 0.32, 0.8),
  apply(env, it, p) {
    const { H, sc, ltb: t } = env
    const { size } = it
    const { x0, x1, y0, y1, w, h } = dBox(it, 0.15 * size)
    const single = isSingle(env, it)
    const unit = single ? 0.12 * H : size
    const wave = 0.07 * unit
    const rise = E.inOutSine(p / 0.9)
    const level = single ? H * lerp(0.74, 0.24, rise) : lerp(y1 + 2 * wave, y0 - 3 * wave, rise)
    const n = clamp(Math.ceil(w / (0.12 * unit)), 8, 80)
    const surface = Array.from({ length: n + 1 }, (_, k): Point => {
      const x = lerp(x0 - 0.2 * size, x1 + 0.2 * size, k / n)
      return [
        x,
        level + wave * (Math.sin((4.2 * x) / unit + 5 * t) + 0.5 * Math.sin((9.5 * x) / unit - 7.3 * t)),
      ]
    })
    const upTo = (y: number): Point[] => [...surface, [surface[n][0], y], [surface[0][0], y]]
    it.clipFn = (ctx) => pathPoly(ctx, upTo(-2 * H))
    const submerged = level < y0 - 2 * wave
    if (submerged) it.alpha = 0

    const seen = 0.5 * (1 - smooth(0.3, 0.95, p))
    addPost(it, () => {
      if (env.pass !== 'main' || seen <= 0.01) return
      const sunk = copyOf(it, {
        ...refilled(env, it, mix(it.color, sc.accent, 0.55)),
        extrude: it.extrude,
        y: it.y + 0.05 * size,
        alpha: it.alpha * seen,
        clipFn: (ctx) => pathPoly(ctx, upTo(3 * H)),
      })
      const area = { y0: y0 - 0.5 * size, h: h + size }
      const waver = (k: number) => 0.04 * size * Math.sin((7 * (area.y0 + (k * area.h) / 6)) / size + 6 * t)
      cutAcross(sunk, area, 6, waver, 0.4)
      drawTwin(env, sunk, {})
    })
    frameMarks(env, it, () => {
      const left = 1 - smooth(0.82, 0.98, p)
      env.line(surface, sc.accent, Math.max(4, 0.1 * unit), 0.15 * left)
      env.line(surface, sc.accent, Math.max(1.5, 0.028 * unit), left)
      drawBubbles(env, it, { x0, x1, top: level + wave, y1 }, p, left)
    })
  },
})

/** The pen's way over each line: a zigzag to its end, and a looser one back. */
const scribblesOf = (it: LyricItem) => {
  const { size, seed, vertical } = it
  const half = (size * (vertical ? it.sx : it.sy)) / 2
  return lines(it).map(({ a0, a1, c }, line) => {
    const [start, end] = [a0 - 0.15 * size, a1 + 0.15 * size]
    const points: Point[] = []
    let u = start
    let back = false // with wider strokes, to fill the gaps
    for (let k = 0; k < 400 && !(back && u <= start); k++) {
      const bend = back
        ? 0.25 * Math.sin((2.1 * u) / size + 3 * line)
        : 0.18 * Math.sin((1.3 * u) / size + line)
      const high = back ? 0.45 + 0.4 * r(seed, line, k, 314) : 0.8 + 0.45 * r(seed, line, k, 312)
      points.push(linePoint(vertical, u, c + half * (bend + (k % 2 ? high : -high))))
      u += size * (back ? -0.2 - 0.25 * r(seed, line, k, 313) : 0.14 + 0.2 * r(seed, line, k, 311))
      if (back || (u < end && points.length < 200)) continue
      back = true
      u = end
    }
    return points
  })
}

/** Somebody crosses the lines out in a fury with a thick pen; then all of it fades. */
export const scribbleOut = exit({
  name: 'ぐしゃぐしゃ消し',
  tags: ['editorial', 'emotional', 'pop'],
  w: 0.8,
  outDur: (dur) => clamp(0.4 * dur, 0.32, 0.8),
  apply(env, it, p) {
    const { size } = it
    const strokes = scribblesOf(it)
    frameMarks(env, it, () => {
      const brush = new Brush(env, 1 - smooth(0.66, 0.97, p), { size })
      const width = Math.max(1, 0.15 * size * (1 - 0.7 * smooth(0.62, 0.95, p)))
      const drawn = strokes.map((points) => part(points, 0, E.inOutSine(p / 0.58)))
      inItem(env, unskewed(it), () => {
        for (const stroke of drawn) brush.stroke(stroke, env.sc.accent, width, 1, ROUND)
      })
    })
    it.alpha *= 1 - smooth(0.45, 0.75, p)
  },
})
