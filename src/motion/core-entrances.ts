import type { EnterEntry, GlyphOp } from '../contract'
import { clamp, DEG, E, lerp, outBounce, r, rs, TAU } from '../core'
import { pool } from '../fonts'
import { HIDDEN, PID, PT } from '../glyphs'
import { enter } from '../recipe'
import { itemBands, measured } from '../text'
import { resizeText, stretch } from './lyric-item'
import { wipeText } from './wipe'

/** How long glyph i of n waits, in shares of the entrance. */
type Delay = (i: number, n: number, seed: number) => number
const inReadingOrder =
  (last: number): Delay =>
  (i, n) =>
    (last * i) / (n - 1)
const inAnyOrder =
  (last: number): Delay =>
  (i, _n, seed) =>
    last * r(seed, i, 4)

type SeededPose = (q: number, i: number, seed: number, size: number) => GlyphOp

/** Glyph i waits its delay, then takes `span` of the entrance to come to rest at q = 1. */
const oneByOne =
  (delay: Delay, span: number, pose: SeededPose): EnterEntry['apply'] =>
  (_env, it, p) => {
    const { seed, size } = it
    it.charFns.push((i, _g, n) => {
      const q = clamp((p - (n > 1 ? delay(i, n, seed) : 0)) / span)
      return q > 0 ? pose(q, i, seed, size) : HIDDEN
    })
  }

/** In pick order. */
export const coreEntrances = {
  /** The text is simply there. */
  cut: enter({ name: 'カット', apply() {} }),

  /** The strokes fly in from all around, stretched by their speed, and settle into the text. */
  assemble: enter({
    name: '分解→集合',
    pieces: true,
    apply({ lt, fps, fx }, it, _p, { inDur }) {
      if (lt >= 1.07 * inDur) return // all at rest: the text needs no pieces any more
      const { seed } = it
      const span = 0.62 * inDur
      const spread = it.size * 3.2 * (0.6 + 0.7 * fx.motion)
      it.pieceFns.push((i, j) => {
        const x = (lt - r(seed, i, j, 1) * 0.45 * inDur) / span
        if (x < 0) return null
        const e = E.outExpo(x)
        const away = 1 - e
        if (away <= 0.0005) return PID
        const angle = r(seed, i, j, 2) * TAU
        const distance = spread * (0.35 + 0.65 * r(seed, i, j, 3))
        const speed = (e - E.outExpo(x - 1 / (fps * span))) * distance // px in the last frame
        return PT(
          Math.cos(angle) * distance * away,
          Math.sin(angle) * distance * away,
          rs(seed, i, j, 4) * 190 * away,
          lerp(1, lerp(0.4, 2.1, r(seed, i, j, 5)), away),
          1 + Math.min(2, 0.02 * speed),
          angle / DEG,
        )
      })
    },
  }),

  /** Seven stripes of the text slide in from either side, the upper ones first. */
  slice: enter({
    name: 'スライス',
    apply(env, it, p) {
      it.bands = itemBands(env, it, 7, (i) => {
        const away = (1 - E.outExpo(1.2 * p - 0.05 * i)) * 0.9 * env.W
        return i % 2 ? away : -away
      })
    },
  }),

  /** Glyph after glyph appears before a cursor. */
  type: enter({
    name: 'タイプ',
    apply(_env, it, p) {
      const shown = Math.floor(p * (measured(it).lay.N + 0.999))
      it.charFns.push((i) => (i < shown ? null : HIDDEN))
      it.cursorAt = p < 1 ? shown : -1
    },
  }),

  /** Glyph after glyph pops up, too large at first, and tilts into place. */
  pop: enter({
    name: 'ポップ',
    apply: oneByOne(inReadingOrder(0.45), 0.55, (q, i, seed) => ({
      s: E.outBack(q, 2.6),
      rot: (1 - E.outCubic(q)) * rs(seed, i, 9) * 28,
    })),
  }),

  /** Glyphs fall in, in any order, and bounce. */
  drop: enter({
    name: '落下',
    apply: oneByOne(inAnyOrder(0.5), 0.5, (q, _i, _seed, size) => ({
      dy: -(1 - outBounce(q)) * 2.4 * size,
      sx: 1 - 0.2 * (1 - q),
      sy: 1 + 0.5 * (1 - q),
    })),
  }),

  /** The line shoots together from four times its width, with a trail. */
  stretch: enter({
    name: '伸縮',
    apply(_env, it, p) {
      const away = 1 - E.outExpo(p)
      stretch(it, lerp(1, 4.2, away))
      it.streak = { n: 4, dx: it.size * 0.55 * away, a: 0.3 * away }
    },
  }),

  /** A bar crosses the line, to either side, and uncovers it. */
  wipe: enter({
    name: 'ワイプ',
    apply(_env, it, p) {
      wipeText(it, p, (it.seed & 1) === 0, false)
    },
  }),

  /** The line comes into focus and draws together. */
  blur: enter({
    name: 'ブラー',
    apply(_env, it, p) {
      const e = E.outCubic(p)
      it.blur += 26 * (1 - e)
      it.alpha *= e ** 0.7
      resizeText(it, 1 + 0.18 * (1 - e), 0.5 * (1 - e))
    },
  }),

  /** Glyph after glyph spins in from half a turn away, growing. */
  spin: enter({
    name: '回転',
    apply: oneByOne(inReadingOrder(0.4), 0.6, (q, i, seed) => {
      const e = E.outExpo(q)
      return {
        rot: (1 - e) * (r(seed, i) > 0.5 ? 200 : -200),
        s: lerp(0.15, 1, e),
        a: Math.min(1, 3 * q),
      }
    }),
  }),

  /** Glyphs flicker on, more of them with every moment. */
  flicker: enter({
    name: '点滅',
    apply({ step }, it, p) {
      const { seed } = it
      it.charFns.push((i) => (p >= 1 || r(seed, step, i) < 1.25 * p ? null : HIDDEN))
    },
  }),

  /** A rattle of signs settles into the text, from its beginning. */
  scramble: enter({
    name: 'スクランブル',
    apply({ step }, it, p) {
      const { seed } = it
      const signs = pool('scramble')
      it.charFns.push((i, _g, n) => {
        const settled = 0.25 + 0.75 * (n > 1 ? i / (n - 1) : 1)
        if (p >= settled) return null
        if (p < 0.25 * settled && r(seed, i, step, 2) < 0.5) return HIDDEN
        return { ch: signs[Math.floor(r(seed, i, step) * signs.length)], a: 0.85 }
      })
    },
  }),

  /** The line shrinks into place from close to the eye, sharpening. */
  zoom: enter({
    name: 'ズーム',
    apply(_env, it, p) {
      const e = E.outExpo(p)
      it.blur += 14 * (1 - e)
      it.alpha *= Math.min(1, 4 * p)
      resizeText(it, lerp(1.7, 1, e))
    },
  }),
} satisfies Record<string, EnterEntry>
