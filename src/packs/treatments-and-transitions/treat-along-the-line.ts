/** Something goes along the lyric: it fades off, comes into focus, or is sung. */
import type { DrawEnv, LyricItem } from '../../contract'
import { clamp, E, lerp } from '../../core'
import {
  accentFor,
  addPost,
  alive,
  best,
  copyOf,
  cutN,
  flatIn,
  lineReach,
  lineRect,
  lineSpans,
  ordLR,
  ramp,
  sized,
  withFx,
} from '../../kit'
import { treat } from '../../recipe'
import { drawItem, measured } from '../../text'
import { isPlated, mayCopy } from './kit'

/** Every line trails off: its last letters are faint, or its first, or both. */
export const fadeChars = treat({
  name: '余韻',
  tags: ['emotional', 'calm'],
  w: 0.5,
  safe: true,
  plan: (rng) => ({
    v: rng.pick(['tail', 'tail', 'both', 'head']),
    lo: rng.range(0.3, 0.4), // what is left of the faintest
  }),
  apply(_env, it, { v, lo }) {
    if (!alive(it)) return
    it.charFns.push((_i, { ci, n }) => {
      if (n < 3) return null
      const place = ci / (n - 1)
      const faint = {
        tail: E.inQuad(place),
        head: E.inQuad(1 - place),
        both: Math.abs(2 * place - 1) ** 1.4,
      }[v]
      return { a: 1 - (1 - lo) * (faint ?? 0) }
    })
  },
})

/**
 * How far along the lyric an item's glyphs are, from 0 to 1. Those of a very short item go by its place among
 * the items; null where that tells nothing.
 */
const orderAlongLyric = (env: DrawEnv, it: LyricItem): typeof ordLR | null => {
  if (measured(it).lay.N >= 3) return ordLR
  const { mi = 0 } = it
  const whole = cutN(env)
  return whole >= 3 && Number.isInteger(mi) && mi < whole ? () => ordLR(mi, whole) : null
}

/** The lyric is out of focus but for a few letters, and they are others as time goes on. */
export const focusPull = treat({
  name: 'ぼかし送り',
  tags: ['emotional', 'calm', 'editorial'],
  w: 0.6,
  plan: (rng) => ({
    b: rng.range(0.035, 0.05), // × the letter's size
    rev: rng.chance(0.3), // from its end
  }),
  apply(env, it, { b, rev }) {
    const place = alive(it) && orderAlongLyric(env, it)
    if (!place) return
    const { dur, inDur, outDur } = env.cut
    const passed = ramp(env.lt, 0.4 * inDur, Math.max(0.4, dur - outDur - 0.4 * inDur))
    const sharp = lerp(-0.15, 1.15, rev ? 1 - passed : passed)
    it.charFns.push((i, g, n) => {
      const far = clamp(2.4 * Math.abs(place(i, n) - sharp) - 0.2)
      return far > 0.02 ? { blur: b * far * Math.min(g.w, g.h), a: 1 - 0.35 * far } : null
    })
  },
})

/** The words change colour as they are sung, letter by letter. */
export const karaoke = treat({
  name: 'カラオケ',
  tags: ['emotional', 'pop', 'editorial'],
  w: 0.9,
  plan: (rng) => ({
    sp: rng.range(0.7, 0.85), // of the time that the text rests
    ol: rng.chance(0.55), // letters with a border
  }),
  apply(env, it, { sp, ol }) {
    if (!alive(it) || isPlated(env, it)) return
    const { cut, sc, lt } = env
    const text = it.color
    const colour = accentFor(sc, text, 1.8)
    if (ol) {
      it.strokeColor = best([sc.bg, sc.ink, '#111111', '#FFFFFF'], text)
      it.strokeUnder = true
      sized(it, (size) => ({ stroke: Math.max(1.5, 0.06 * size) }))
    }
    const start = 0.6 * cut.inDur
    const length = Math.max(0.3, (cut.dur - cut.outDur - start) * sp)
    const sung = E.inOutSine(ramp(lt, it.delay + start, length))
    if (!sung || env.pass !== 'main') return
    addPost(it, () => {
      if (!mayCopy(env, it)) return
      const { size, vertical, strokeColor } = it
      const lines = lineSpans(it)
      const pad = 0.12 * size
      const half = lineReach(it, 0.72) * size * (vertical ? it.sx : it.sy)
      withFx(env, it, (layer) => {
        const { ctx } = layer
        let left = sung * lines.reduce((sum, { a0, a1 }) => sum + a1 - a0, 0)
        ctx.beginPath()
        for (const { a0, a1, c } of lines) {
          if (left <= 0) break
          const end = left > a1 - a0 - 0.01 ? a1 + pad : a0 + left
          ctx.rect(...lineRect(vertical, a0 - pad, end, c - half, c + half))
          left -= a1 - a0
        }
        ctx.clip()
        drawItem(layer, copyOf(it, { ...flatIn(colour), strokeColor, x: 0, y: 0, rot: 0, skew: 0, blur: 0 }))
      })
    })
  },
})
