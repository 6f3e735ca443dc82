/** Other signs take a glyph's place before it is there. */
import type { Glyph, GlyphOp } from '../../contract'
import { clamp, E, h, mix, r, smooth } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import {
  addPost,
  addPre,
  arriving,
  copyDraw,
  flatIn,
  glyphMarks,
  OPEN,
  type Order,
  ordLR,
  ordRL,
  passing,
  signFor,
} from '../../kit'
import { enter } from '../../recipe'
import { measured } from '../../text'
import { hotOf } from './kit'

/** A split-flap board: each glyph flaps through a few signs before it stays. */
export const splitFlap = enter({
  name: 'パタパタ',
  tags: ['glitch', 'editorial', 'graphic'],
  w: 0.9,
  minDur: 0.75,
  inDur: (dur, n) => clamp(0.35 + 0.03 * n, 0.45, clamp(0.55 * dur, 0.45, 1)),
  apply(env, it, p) {
    const { seed, size } = it
    const { bg } = env.sc
    const signs = pool('signs')
    /**
     * The leaf that is falling: what it covers, what it uncovers, and how it stands: 1 up, 0 level, -1 down.
     * A glyph on its side has none, and only fades in.
     */
    const leaf = (q: number, g: Glyph) => {
      const flips = g.i % 2 ? 4 : 3
      const k = Math.floor(flips * q)
      const face = (n: number): GlyphOp => {
        if (!n || g.r90) return HIDDEN
        return n < flips ? signFor(g, size, signs[h(seed, g.i, n, 97) % signs.length]) : {}
      }
      return { old: face(k), next: face(k + 1), stands: Math.cos(Math.PI * (flips * q - k)) }
    }
    const part = (op: GlyphOp, from: number, to: number): GlyphOp => ({
      ...op,
      clipX: OPEN,
      clipY: [from, to],
    })

    const nextUpper = arriving(p, ordLR, 0.4, (q, g) => {
      const { next, stands } = leaf(q, g)
      return g.r90 ? { a: q } : part(next, -0.64, -0.64 * Math.max(0, stands))
    })
    const oldLower = passing(p, ordLR, 0.4, (q, g) => {
      const { old, stands } = leaf(q, g)
      return part(old, 0.64 * Math.max(0, -stands), 0.66)
    })
    const falling = passing(p, ordLR, 0.4, (q, g) => {
      const { old, next, stands } = leaf(q, g)
      const sy = Math.max(0.03, Math.abs(stands))
      const color = mix(it.color, bg, 0.5 * (1 - sy))
      return { ...(stands > 0 ? part(old, -0.64, 0) : part(next, 0, 0.66)), sy, color }
    })
    it.charFns.push(nextUpper)
    addPre(it, () => copyDraw(env, it, nextUpper, oldLower, { shadow: null }))
    addPost(it, () => copyDraw(env, it, nextUpper, falling, { shadow: null }))
    glyphMarks(env, it, p, ordLR, 0.4, (_q, { g, x, y, w }, alpha) => {
      const gap = Math.max(1, 0.018 * size)
      if (!g.r90) env.rect(x - 0.52 * w, y - gap / 2, 1.04 * w, gap, bg, alpha)
    })
  },
})

/** Each glyph is the last on a reel of signs that rolls up and clicks into place. */
export const odometer = enter({
  name: 'ドラム回転',
  tags: ['glitch', 'editorial', 'pop'],
  w: 0.9,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { seed, size, sy } = it
    const signs = /^[\d\s]+$/.test(it.text) ? '0123456789' : pool('signs')
    /** How many signs the reel still has to roll by. */
    const ahead = (q: number, { i }: Glyph) => (3 + (h(seed, i, 111) % 3)) * (1 - E.outBack(q, 1.15))
    /** Sign k of the reel, 0 being the glyph, as far as it is in the window. */
    const onReel = (q: number, g: Glyph, k: number): GlyphOp => {
      const low = 1.02 * (ahead(q, g) - k)
      if (Math.abs(low) >= 1) return HIDDEN
      return {
        ...(k ? signFor(g, size, signs[h(seed, g.i, k, 112) % signs.length]) : {}),
        dy: low * g.h * sy,
        clipX: OPEN,
        clipY: [-0.58 - low, 0.58 - low],
        a: 1 - 0.35 * Math.abs(low),
      }
    }
    const glyph = arriving(p, ordLR, 0.45, (q, g) => (g.r90 ? { a: q } : onReel(q, g, 0)))
    it.charFns.push(glyph)
    addPre(it, () => {
      for (const next of [0, 1]) {
        const sign = passing(p, ordLR, 0.45, (q, g) => {
          const k = Math.floor(ahead(q, g)) + next
          return g.r90 || k < 1 ? HIDDEN : onReel(q, g, k)
        })
        copyDraw(env, it, glyph, sign, { shadow: null })
      }
    })
  },
})

/** Rattling signs fall into the places of the glyphs, trailing others, and cool down to the text. */
export const matrixRain = enter({
  name: 'データ降下',
  tags: ['glitch', 'graphic'],
  w: 0.8,
  minDur: 0.55,
  inDur: (dur) => clamp(0.5 * dur, 0.25, 0.9),
  apply(env, it, p) {
    const { seed, size, sy, vertical } = it
    const { step, sc } = env
    const hot = hotOf(env)
    const signs = pool('signs')
    const { lay } = measured(it)
    const rows = lay.length ? lay[lay.length - 1].li + 1 : 0
    // The lower ones land first: no sign falls through text.
    const order: Order = (i, _n, { li, ci, n }) =>
      0.35 * r(seed, i, 121) + 0.65 * (vertical ? ordRL(ci, n) : ordRL(li, rows))
    const lands = 0.62
    const high = (q: number, i: number) => size * (2.2 + r(seed, i, 122)) * (1 - E.outCubic(q / lands))
    const sign = (g: Glyph, k: number) => signFor(g, size, signs[h(seed, g.i, k, step, 123) % signs.length])

    const head = arriving(p, order, 0.45, (q, g) => {
      if (q < lands) return { ...sign(g, 0), dy: -high(q, g.i), color: hot }
      return { tint: [hot, 1 - E.outCubic((q - lands) / (1 - lands))] }
    })
    it.charFns.push(head)
    addPre(it, () => {
      for (const k of [1, 2, 3, 4]) {
        const trail = passing(p, order, 0.45, (q, g) => ({
          ...sign(g, k),
          dy: -high(q, g.i) - 0.92 * k * g.h * sy,
          color: sc.accent,
          s: 0.9,
          a: 0.75 * (1 - k / 5) * clamp(6 * q) * (1 - smooth(0.9 * lands, 1, q)),
        }))
        copyDraw(env, it, head, trail, flatIn(sc.accent))
      }
    })
  },
})
