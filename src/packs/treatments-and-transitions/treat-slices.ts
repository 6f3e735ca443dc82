/** The letters are cut through. Distances are shares of the text's size. */
import type { DrawEnv, GlyphFn, LyricItem } from '../../contract'
import { E, isPunct } from '../../core'
import { HIDDEN } from '../../glyphs'
import {
  accentFor,
  addPre,
  alive,
  byLine,
  drawTwin,
  inPieces,
  instead,
  linePoint,
  lineSpans,
  ramp,
  remaining,
  shownPart,
  showSlice,
  withFx,
} from '../../kit'
import { treat } from '../../recipe'
import { isTracing, UNDRESSED } from './kit'

/** Draws the text in parts of its glyphs: the first one itself, the others as copies under it. */
const sliced = (env: DrawEnv, it: LyricItem, [first, ...others]: GlyphFn[]) => {
  // Text that is being written has no copies: cut, only the upper half of it would show.
  const own: GlyphFn = (i, g, n) => (isTracing(it) ? null : first(i, g, n))
  showSlice(it, own)
  addPre(it, () => {
    if (isTracing(it)) return
    for (const part of others) drawTwin(env, it, { ...UNDRESSED, charFn: instead(it, own, part) })
  })
}

/** Strokes that lie in the gaps: cut through, ー reads as ＝. */
const isLevel = (ch: string) => isPunct(ch) || ch === '一'

/** Gaps open across the letters, as stencils have them. */
export const stencilGap = treat({
  name: 'ステンシル字',
  tags: ['graphic', 'editorial', 'glitch'],
  w: 0.6,
  plan: (rng) => ({
    v: rng.pick(['one', 'one', 'two']),
    at: rng.range(-0.05, 0.06), // from the middle
    g: rng.range(0.034, 0.048),
  }),
  apply(env, it, { v, at, g }) {
    if (!alive(it) || inPieces(env, it)) return
    const half = g * E.outCubic(ramp(env.lt, it.delay + 0.04, 0.4)) * remaining(env)
    if (half < 0.003) return
    const gaps = v === 'two' ? [-0.13, 0.13] : [at]
    const parts = [-0.8, ...gaps.map((gap) => gap + half)].map((from, i): GlyphFn => {
      const to = i < gaps.length ? gaps[i] - half : 0.8
      const uncut = i ? HIDDEN : null
      return (_i, glyph) => (isLevel(glyph.ch) ? uncut : shownPart(glyph, undefined, [from, to]))
    })
    sliced(env, it, parts)
  },
})

/** Every letter is cut through, and its lower part slides off; in columns the right one, down. */
export const cutShift = treat({
  name: '断ち切り',
  tags: ['graphic', 'glitch', 'pop'],
  w: 0.7,
  plan: (rng) => ({
    at: rng.range(-0.08, 0.06), // from the middle
    d: rng.range(0.11, 0.16) * (rng.chance(0.5) ? 1 : -1),
    line: rng.chance(0.6), // a rule marks the cut
  }),
  apply(env, it, { at, d, line }) {
    if (!alive(it) || inPieces(env, it)) return
    const { cut, lt } = env
    const { vertical } = it
    const slid = E.outBack(ramp(lt, it.delay + 0.55 * cut.inDur, 0.3), 2.2) * remaining(env)
    const colour = accentFor(env.sc, it.color)
    const part =
      (from: number, to: number, along: () => number): GlyphFn =>
      (_i, g) => ({
        ...byLine(vertical, g, { along: along() }),
        ...(vertical ? shownPart(g, [from, to]) : shownPart(g, undefined, [from, to])),
      })
    const shift = () => d * it.size * slid
    sliced(env, it, [part(-0.75, at, () => 0), part(at, 0.75, shift)])
    if (!line || slid <= 0.02 || env.pass !== 'main') return
    addPre(it, () => {
      if (isTracing(it)) return
      const { size, sx, sy, alpha } = it
      const ends = 0.35 * size * slid
      withFx(env, it, (layer) => {
        for (const { a0, a1, c } of lineSpans(it)) {
          const across = c + at * size * (vertical ? sx : sy)
          const rule = [a0 - ends, a1 + ends + shift()].map((u) => linePoint(vertical, u, across))
          layer.line(rule, colour, Math.max(1.2, 0.012 * size), alpha * Math.min(1, slid), false)
        }
      })
    })
  },
})
