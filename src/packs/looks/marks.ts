import type { DrawEnv, LyricItem, Point } from '../../contract'
import { clamp, contrast, E, fitContrast, isPunct, TAU } from '../../core'
import {
  accentFor,
  addPost,
  addPre,
  alive,
  firstOK,
  glyphList,
  isSingle,
  type LineSpan,
  lineFracs,
  linePoint,
  lineReach,
  lineSpans,
  markCol,
  placed,
  ramp,
  remaining,
  textOn,
  withFx,
} from '../../kit'
import { treat } from '../../recipe'
import { glyphCount } from '../../text'

// Lengths are shares of the text's size.

/** When a mark along the lines is drawn: seconds after its item, from line to line, and for each of them. */
interface Pace {
  after?: number
  apart: number
  length: number
  /** A line takes its turn by its number in the text, not by its place among those that show. */
  byNumber?: boolean
}

/**
 * The part of a line that its mark has reached, from 0 to 1: it is drawn from the start, and taken away
 * from there.
 */
const reached = ({ lt, pOut }: DrawEnv, { delay }: LyricItem, pace: Pace, turn: number) => {
  const { after = 0, apart, length } = pace
  return [E.inCubic(pOut), E.outExpo(ramp(lt, delay + after + apart * turn, length))] as const
}

/**
 * Draws marks in the item's space, each from `u0` to `u1` along its line, which they outreach by `pad`. For
 * hooks.
 */
const alongLines = (
  env: DrawEnv,
  it: LyricItem,
  pace: Pace,
  pad: number,
  draw: (layer: DrawEnv, u0: number, u1: number, line: LineSpan) => void,
) =>
  withFx(env, it, (layer) => {
    for (const [i, line] of lineSpans(it).entries()) {
      const start = line.a0 - pad * it.size
      const length = line.a1 + pad * it.size - start
      const [from, to] = reached(layer, it, pace, pace.byNumber ? line.li : i)
      if (length * (to - from) >= 1) draw(layer, start + length * from, start + length * to, line)
    }
  })

/** A highlighter draws a bar along every line; the letters it covers take a colour that reads on it. */
export const marker = treat({
  name: 'マーカー',
  tags: ['pop', 'graphic', 'editorial'],
  plan: (rng) => ({ v: rng.pick(['box', 'box', 'skew', 'half']), c: rng.int(0, 1) }),
  apply(env, it, { v, c }) {
    if (!alive(it)) return
    const { bg, fg, ink, accent, accent2 } = env.sc
    const text = it.color
    const half = v === 'half'
    const beside = firstOK([accent, accent2], (tone) => contrast(tone, text) >= 2, accent)
    const under = c ? [accent2, accent, ink, fg] : [accent, accent2, ink, fg]
    const bar = half
      ? fitContrast(beside, text, 2.2)
      : firstOK(under, (tone) => contrast(tone, bg) >= 2.2, fg)
    const pace = { apart: 0.07, length: 0.32, byNumber: true }

    const color = half ? text : textOn(bar, text, env.sc)
    const onBar = { color: color !== text ? color : undefined, plate: bar }
    const places = lineFracs(it)
    it.charFns.push((i, g) => {
      const [from, to] = reached(env, it, pace, g.li)
      return from <= places[i] && places[i] <= to ? onBar : null
    })
    const pad = isSingle(env, it) ? 0 : 0.14 // it would cover the letter before
    addPre(it, () =>
      alongLines(env, it, pace, pad, (layer, u0, u1, line) => {
        const { size, vertical, alpha } = it
        const across = size * (vertical ? it.sx : it.sy)
        const thick = across * (half ? 0.52 : 1.08)
        const c0 = half ? line.c + 0.02 * across : line.c - thick / 2
        const c1 = c0 + thick
        const slant = v === 'skew' ? 0.22 * thick * (vertical ? -1 : 1) : 0
        const corners = [
          [u0 + slant, c0],
          [u1 + slant, c0],
          [u1 - slant, c1],
          [u0 - slant, c1],
        ]
        layer.poly(
          corners.map(([u, cross]) => linePoint(vertical, u, cross)),
          bar,
          half ? 0.92 * alpha : alpha,
        )
      }),
    )
  },
})

/** A line is drawn under every line of text, or beside every column: a bar, a pair or a wave. */
export const underline = treat({
  name: '下線',
  tags: ['editorial', 'calm', 'graphic'],
  w: 0.8,
  plan: (rng) => ({ v: rng.pick(['bar', 'bar', 'double', 'wave']), k: rng.range(0.05, 0.075) }),
  apply(env, it, { v, k }) {
    if (!alive(it) || glyphCount(it.text) < 2) return
    const colour = markCol(env.sc, it.color)
    addPost(it, () =>
      alongLines(env, it, { after: 0.08, apart: 0.08, length: 0.45 }, 0.04, (layer, u0, u1, { a0, c }) => {
        const { size, vertical, alpha } = it
        const below = c + lineReach(it, 0.6) * size * (vertical ? it.sx : it.sy)
        const thick = Math.max(2, size * k)
        const rule = (width: number, us: number[], off: (u: number) => number) => {
          const points = us.map((u) => linePoint(vertical, u, below + thick * off(u)))
          layer.line(points, colour, thick * width, alpha, false)
        }
        if (v === 'bar') rule(1, [u0, u1], () => 0)
        else if (v === 'double') for (const side of [-0.55, 0.55]) rule(0.42, [u0, u1], () => side)
        else {
          // It hangs on the line's start, so that it stands still while its end runs on.
          const wave = 0.32 * size
          const n = Math.min(160, Math.ceil((8 * (u1 - u0)) / wave) + 1)
          const us = Array.from({ length: n }, (_, i) => u0 + ((u1 - u0) * i) / (n - 1))
          rule(0.75, us, (u) => 0.7 * Math.sin(((u - a0 + 0.04 * size) / wave) * TAU))
        }
      }),
    )
  },
})

/** Once the text is there it is struck out, by one stroke or two, a little askew. */
export const strike = treat({
  name: '取り消し線',
  tags: ['glitch', 'editorial', 'emotional'],
  w: 0.5,
  plan: (rng) => ({
    v: rng.pick(['one', 'one', 'two']),
    ang: rng.range(-4, 4),
    k: rng.range(0.06, 0.085),
  }),
  apply(env, it, { v, ang, k }) {
    if (!alive(it)) return
    const colour = accentFor(env.sc, it.color, 1.8)
    const pace = { after: 0.7 * env.cut.inDur, apart: 0.1, length: 0.3 }
    const [strokes, width] = v === 'two' ? [[-0.8, 0.8], 0.6] : [[0], 1]
    addPost(it, () =>
      alongLines(env, it, pace, 0.08, (layer, u0, u1, { a0, a1, c }) => {
        const { size, vertical, alpha } = it
        const thick = Math.max(2, size * k)
        const middle = (a0 + a1) / 2
        placed(layer.ctx, ...linePoint(vertical, middle, c + (vertical ? 0 : 0.02 * size)), ang, 1, () => {
          for (const off of strokes) {
            const ends = [u0, u1].map((u) => linePoint(vertical, u - middle, off * thick))
            layer.line(ends, colour, width * thick, alpha)
          }
        })
      }),
    )
  },
})

/** Every letter stands in a box of its own, which pops up with it. */
export const boxed = treat({
  name: '箱組',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.7,
  plan: (rng) => ({ v: rng.pick(['solid', 'solid', 'alt', 'frame']) }),
  apply(env, it, { v }) {
    if (!alive(it)) return
    const { sc, lt, pOut } = env
    const { bg, fg, ink, accent, accent2 } = sc
    const first = firstOK([ink, fg, accent], (c) => contrast(c, bg) >= 2.2, fg)
    const second = firstOK(
      [accent, accent2],
      (c) => v === 'alt' && contrast(c, first) >= 1.5 && contrast(c, bg) >= 1.8,
      first,
    )
    const boxes = [first, second].map((box) => ({ box, text: textOn(box, bg, sc) }))
    // The next item of a layout goes on with the other colour.
    const looks = (i: number) => boxes[(i + Math.trunc(it.mi ?? 0)) % 2]
    const grown = (i: number) =>
      E.outBack(clamp((lt - it.delay - 0.035 * i) / 0.24), 1.7) *
      (1 - E.inCubic(1.4 * pOut - Math.min(0.4, 0.03 * i)))

    if (v !== 'frame')
      it.charFns.push((i) => (grown(i) > 0.55 ? { color: looks(i).text, plate: looks(i).box } : null))
    addPre(it, () =>
      withFx(env, it, (layer) => {
        const { size, vertical, sx, sy, alpha } = it
        for (const { g, x, y, w, h, s, rot, a } of glyphList(it, false)) {
          const q = grown(g.i)
          if (q <= 0.01) continue
          const width = vertical ? 1.02 * size * sx : Math.max(0.94 * w, 0.42 * size * sx)
          const height = vertical ? Math.max(0.94 * h, 0.42 * size * sy) : 1.02 * size * sy
          placed(layer.ctx, x, y, rot, s * q, () => {
            const { box } = looks(g.i)
            const [fill, stroke] = v === 'frame' ? [null, box] : [box, null]
            const thin = Math.max(1.5, 0.035 * size)
            layer.rrect(-width / 2, -height / 2, width, height, 0, fill, alpha * a, true, stroke, thin)
          })
        }
      }),
    )
  },
})

/** Small marks of emphasis pop up beside the letters, one after another: dots, sesame seeds or rings. */
export const emphasisDots = treat({
  name: '傍点',
  tags: ['editorial', 'emotional', 'calm'],
  w: 0.8,
  plan: (rng) => ({ v: rng.pick(['dot', 'dot', 'sesame', 'ring']) }),
  apply(env, it, { v }) {
    if (!alive(it) || env.pass !== 'main') return
    const colour = markCol(env.sc, it.color)
    const { cut, lt } = env
    addPost(it, () =>
      withFx(env, it, (layer) => {
        const { size, vertical, sx, sy, alpha } = it
        for (const { g, x, y, s, a } of glyphList(it, false)) {
          if (isPunct(g.ch)) continue
          const q =
            E.outBack(ramp(lt, it.delay + 0.45 * cut.inDur + 0.04 * g.i, 0.22), 2.2) * remaining(layer)
          if (q <= 0.01) continue
          const r = 0.07 * size * s * q * Math.min(sx, sy)
          const away = lineReach(it, 0.64) * size * s
          const at: Point = vertical ? [x + away * sx, y] : [x, y - away * sy]
          placed(layer.ctx, ...at, -40, 1, () => {
            if (v === 'sesame') layer.ctx.scale(1.25, 0.6)
            if (v === 'ring') layer.circle(0, 0, 0.85 * r, null, colour, Math.max(1, 0.42 * r), alpha * a)
            else layer.circle(0, 0, r, colour, null, 0, alpha * a)
          })
        }
      }),
    )
  },
})
