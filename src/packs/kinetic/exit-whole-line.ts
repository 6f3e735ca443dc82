/** The line leaves as one: on its track, towards the viewer, or in hard cuts. */

import { clamp, E, lerp, smooth } from '../../core'
import { HIDDEN } from '../../glyphs'
import { bell, byLine, glyphPos, lineExtent, linePoint, ordLR, ordRL, restingGlyphs } from '../../kit'
import { resizeText } from '../../motion'
import { exit } from '../../recipe'
import { about, byWord } from './item-words'
import { focusOf, ownSideOf, wordsLeave } from './kit'

/** Each line is shunted off word by word; its glyphs fade where it began. */
export const knPushOut = exit({
  name: '押し出し退場',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.9,
  outDur: wordsLeave,
  apply(env, it, p) {
    const { vertical } = it
    it.charFns.push(
      byWord(env, it, ({ li }, { g, x, y }, words) => {
        const line = words.filter((word) => word.li === li).map((word) => lineExtent(vertical, word))
        const n = line.length
        const start = line[0].u0
        const stops = [...line.map(({ u0 }) => u0), line[n - 1].u1 + 0.2 * it.size].map((u) => u - start)
        const step = Math.min(n - 1, Math.floor(p * n))
        const shunted = lerp(stops[step], stops[step + 1], E.outBack((p * n - step) / 0.8, 1.6))
        const past = start - (linePoint(vertical, x, y)[0] - shunted)
        const a = (1 - clamp(past / (0.45 * it.size))) * (1 - smooth(0.72, 1, p))
        return { ...byLine(vertical, g, { along: -shunted }), a }
      }),
    )
  },
})

/** The view dives into one glyph, a kanji if it can, and the others fly past. */
export const knDiveGlyph = exit({
  name: '一字へ突入',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.9,
  outDur: (dur) => clamp(0.3 * dur, 0.3, 0.7),
  apply({ W, H }, it, p) {
    const glyphs = restingGlyphs(it)
    const focus = focusOf(glyphs.map(({ g, x, y }) => ({ ch: g.ch, i: g.i, x, y })))
    if (!focus) return
    const single = glyphs.length === 1
    const s = (single ? 3 : 34) ** (p ** 1.7)
    if (!single && !it.rot) {
      const e = E.inOutCubic(p)
      it.x += (W / 2 - it.x - focus.x) * e
      it.y += (H / 2 - it.y - focus.y) * e
    }
    it.charFns.push((i, g) => {
      const [from, to] = single ? [0.3, 1] : i === focus.i ? [0.6, 1] : [0.25, 0.7]
      const [x, y] = glyphPos(g, it)
      return about([focus.x, focus.y], { x, y }, { s, a: 1 - smooth(from, to, p) })
    })
  },
})

/** The line draws back a little and shoots off; its head goes first and the rest stretch after it. */
export const knLaunch = exit({
  name: '急発進',
  tags: ['pop', 'graphic'],
  w: 0.9,
  outDur: (dur) => clamp(0.3 * dur, 0.3, 0.65),
  apply(env, it, p) {
    const { vertical } = it
    const side = ownSideOf(env, it, 71)
    const way = 1.25 * (vertical ? env.H : env.W)
    const behind = side > 0 ? ordRL : ordLR
    it.charFns.push((i, g, n) => {
      const q = clamp((p - 0.35 * behind(i, n)) / 0.65)
      if (q >= 1) return HIDDEN
      const along = side * way * (E.inCubic(q) - 0.06 * bell(p / 0.18))
      const long = 1 + Math.min(1.2, 1.05 * q * q)
      return byLine(vertical, g, { along, long, high: long ** -0.5 })
    })
  },
})

/** Size, way aside and down in shares of the frame, and tilt. */
const FRAMINGS = [
  { size: 1.22, x: 0.05, y: -0.02, rot: 0 },
  { size: 0.8, x: -0.07, y: 0.03, rot: 0 },
  { size: 1.5, x: 0.02, y: 0, rot: 3 },
]

/** Hard cuts bring the line closer, take it back, tilt it, and it is gone. */
export const knJumpCutOut = exit({
  name: 'ジャンプカット',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.8,
  outDur: (dur) => clamp(0.3 * dur, 0.3, 0.6),
  apply(env, it, p) {
    const framing = FRAMINGS[Math.floor(4 * p)]
    if (!framing) {
      it.alpha = 0
      return
    }
    const side = ownSideOf(env, it, 79)
    resizeText(it, framing.size)
    it.x += framing.x * env.W * side
    it.y += framing.y * env.H
    it.rot += framing.rot * side
  },
})
