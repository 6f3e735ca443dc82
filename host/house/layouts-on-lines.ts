/** The lyric on something to stand on: a staff, a horizon. */
import type { DrawEnv } from '../../src/contract'
import { clamp, E } from '../../src/core'
import {
  arrivalOf,
  box,
  clipped,
  fitted,
  flat,
  lineNo,
  presence,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
} from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { fontsOf } from '../../src/styles'
import { glyphCount, unionBB } from '../../src/text'
import { captionSize, houseBrush, lyricIn } from './song-lines'

/** The `mi` of note i of n: however long the lyric, its last note waits six turns at most. */
const noteTurn = (i: number, n: number): number => Math.round(i * Math.min(1, 6 / n))

/** Five lines `gap` apart draw themselves from the left, under the line's number, and end in a double bar. */
const drawStaff = (env: DrawEnv, left: number, right: number, middle: number, gap: number): void => {
  const { cut, sc, lt } = env
  const brush = houseBrush(env).fainter(remaining(env))
  const small = captionSize(env)
  const fine = Math.max(1, 0.0016 * shortSide(env))
  const [top, bottom] = [middle - 2 * gap, middle + 2 * gap]
  const reach = left + (right - left) * E.inOutCubic(ramp(lt, 0, 0.7))
  const staff = [-2, -1, 0, 1, 2].map((k): Segment => [left, middle + k * gap, reach, middle + k * gap])
  brush.segs(staff, sc.sub, fine, 0.55)
  brush.segs([[left, top, left, bottom]], sc.sub, 1.4 * fine, 0.8)
  if (reach >= right - 1) {
    const bar = (x: number, w: number) => [x, top, w, bottom - top] as const
    brush.rects([bar(right - 4.5 * fine, fine), bar(right - 2 * fine, 3 * fine)], sc.sub, 0.8)
  }
  brush.label(lineNo(cut), left, top - 1.3 * small, { alpha: E.outCubic(ramp(lt, 0, 0.6)) })
}

/** The glyphs are the notes of a made-up melody, on a staff that draws itself from the left. */
export const svStaff = layout({
  name: '五線譜',
  tags: ['emotional', 'graphic', 'calm'],
  w: 0.85,
  fits: (n) => n >= 2 && n <= 16,
  treat: 'safe',
  portrait: 0.5,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
    ph: rng.range(0, 6.28),
    f1: rng.range(0.5, 0.9),
    f2: rng.range(1.3, 2.1),
    tilt: rng.range(-0.5, 0.5), // the melody falls, or rises
  }),

  buildUp(env) {
    const n = Math.max(1, glyphCount(env.cut.text))
    return arrivalOf(env, noteTurn(n - 1, n))
  },

  render(env) {
    const { W, H, cut, sc } = env
    const { font, ph, f1, f2, tilt } = cut.params
    const glyphs = [...flat(cut.text)] // a space between words is a rest
    const n = glyphs.length
    if (!n) return null
    const short = shortSide(env)
    const [left, right] = [0.1 * W, 0.9 * W]
    const length = right - left
    const gap = Math.min(0.034 * short, (0.28 * length) / (n + 2))
    const size = Math.min(3.4 * gap, length / (n + 1.6))
    const middle = 0.52 * H

    drawStaff(env, left, right, middle, gap)

    const pitch = Math.min(1.6 * size, (length - 1.4 * size) / Math.max(1, n - 1))
    const boxes = glyphs.map((text, i) => {
      if (text === ' ') return null
      const v = i / Math.max(1, n - 1)
      const contour =
        2.2 * Math.sin(ph + 6.28 * f1 * v) + Math.sin(1.7 * ph + 6.28 * f2 * v) + 4 * tilt * (v - 0.5)
      const step = Math.round(clamp(contour, -3.5, 3.5)) // on a line, or between two
      const x = W / 2 + pitch * (i - (n - 1) / 2)
      const notesBefore = glyphCount(glyphs.slice(0, i).join('')) // a rest takes no turn
      const mi = noteTurn(notesBefore, glyphCount(cut.text))
      return mainDraw(env, { text, font, size, x, y: middle - (step * gap) / 2, color: sc.fg, mi })
    })
    return boxes.reduce(unionBB, null) ?? box(left, middle - 3 * gap, right, middle + 3 * gap)
  },
})

/** The lyric stands on a horizon and is mirrored below it; a small sun comes up beside it. */
export const svHorizon = layout({
  name: '地平線',
  tags: ['emotional', 'calm', 'graphic'],
  w: 0.85,
  fits: (n) => n <= 18,
  treat: 'safe',
  portrait: 0.8,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    level: rng.range(0.56, 0.62), // the horizon, × H
    sun: rng.range(0.14, 0.86), // × W
    track: rng.range(0.04, 0.14),
  }),

  render(env) {
    const { ctx, W, H, cut, sc } = env
    const { font, level, sun, track } = cut.params
    const short = shortSide(env)
    const set = { text: lyricIn(env, 14, 6), font, track, lead: 1.1 }
    const sized = fitted(set, 0.8 * W, 0.28 * H, 0.13 * short)
    const horizon = level * H
    const above = restBox({ ...sized, x: 0, y: 0 }).h / 2 + 0.08 * sized.size
    const lyric = { ...sized, x: W / 2, y: horizon - above, color: sc.fg }

    const brush = houseBrush(env)
    const half = (W / 2) * presence(env, E.inOutCubic, 0.8)
    brush.segs([[W / 2 - half, horizon, W / 2 + half, horizon]], sc.fg, Math.max(1, 0.0018 * short), 0.75)
    const rise = presence(env, E.outCubic, 1.2, 0.2)
    const radius = 0.026 * short
    if (rise > 0.01 && Math.abs(sun * W - W / 2) < half) {
      clipped(ctx, 0, 0, W, horizon, () =>
        brush.dots([[sun * W, horizon + radius * (1.1 - 0.7 * rise), radius]], sc.accent, 0.9),
      )
    }
    const alpha = 0.2 * presence(env, E.outCubic, 0.5)
    env.draw({ ...lyric, y: horizon + above / 2, sy: -0.5, alpha, ghost: false })
    return mainDraw(env, lyric)
  },
})
