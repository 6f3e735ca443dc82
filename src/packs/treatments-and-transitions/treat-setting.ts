/** Where the letters stand, and how large they are. Lengths are shares of the text's size. */
import type { DrawEnv, Glyph, GlyphOp, LyricItem } from '../../contract'
import { contrast, E, h, isKanji, isKata, isLatin, isPunct, lerp, mix, rr } from '../../core'
import {
  addPre,
  alive,
  byLine,
  firstOK,
  isDark,
  linePoint,
  lineRect,
  ramp,
  remaining,
  withFx,
} from '../../kit'
import { resizeText } from '../../motion'
import { treat } from '../../recipe'
import { glyphCount, measured } from '../../text'
import { isPlated } from './kit'

/**
 * Sets each glyph at a size of its own, close up to its neighbours and on one foot with them. Every line
 * stays where it was: at its start, its end or its middle, as the text is aligned. Ask when the text is
 * drawn: its size may change until then.
 */
const inSizes = (it: LyricItem, scaleOf: (g: Glyph) => number): GlyphOp[] => {
  const { vertical, align, size, track, sx, sy } = it
  const [u, length] = vertical ? (['y', 'h'] as const) : (['x', 'w'] as const)
  const { lay } = measured(it)
  const ops: GlyphOp[] = []
  for (const first of lay.filter(({ ci }) => !ci)) {
    const line = lay.slice(first.i, first.i + first.n)
    const last = line[line.length - 1]
    const [start, end] = [first[u] - first[length] / 2, last[u] + last[length] / 2]
    const gap = track * size
    const long = line.reduce((sum, g) => sum + g[length] * scaleOf(g), gap * (line.length - 1))
    let pen = (start + end - long) / 2
    if (align === 'left') pen = start
    if (align === 'right' && !vertical) pen = end - long
    for (const g of line) {
      const s = scaleOf(g)
      const along = (pen + (g[length] * s) / 2 - g[u]) * (vertical ? sy : sx)
      const below = vertical ? 0 : 0.4 * (1 - s) * g.h * sy
      ops[g.i] = { ...byLine(vertical, g, { along, below }), s }
      pen += g[length] * s + gap
    }
  }
  return ops
}

/** Letters of many sizes on one line: in turns, kanji and katakana large, falling off, or in a wave. */
export const sizeWave = treat({
  name: '大小リズム',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.7,
  plan: (rng) => ({
    v: rng.pick(['alt', 'kanji', 'kanji', 'ramp', 'wave']),
    k: rng.range(0.64, 0.74), // the smallest
    rev: rng.chance(0.4),
  }),
  apply(_env, it, { v, k, rev }) {
    if (!alive(it, 0.5)) return
    const strong = (ch: string) => isKanji(ch) || isKata(ch) || isLatin(ch)
    const letters = [...it.text].filter((ch) => ch.trim())
    const marked = letters.filter(strong).length
    const fits = v === 'kanji' ? marked > 0 && marked < letters.length : letters.length > 2
    const from = Math.trunc(it.mi ?? 0)
    let ops: GlyphOp[] | undefined
    it.charFns.push((i) => {
      ops ??= inSizes(it, ({ ch, ci, li, n }) => {
        const place = n > 1 ? ci / (n - 1) : 0.5
        const scale = {
          alt: (ci + li + from) % 2 ? k : 1.04,
          kanji: strong(ch) ? 1.08 : k + 0.04,
          ramp: lerp(1.1, k, rev ? 1 - place : place),
          wave: 0.87 + 0.17 * Math.sin(1.25 * ci + from),
        }[fits ? v : 'alt']!
        return isPunct(ch) ? Math.min(0.9, scale) : scale
      })
      return ops[i]
    })
  },
})

/** The letters lean to either side in turns. */
export const rotateAlt = treat({
  name: '揺れ字',
  tags: ['pop', 'emotional'],
  w: 0.7,
  safe: true,
  plan: (rng) => ({ a: rng.range(9, 14), v: rng.pick(['alt', 'alt', 'rand']) }), // a: degrees
  apply({ cut }, it, { a, v }) {
    if (!alive(it, 0.5)) return
    const from = Math.trunc(it.mi ?? 0)
    const seed = h(cut.seed, from + 9, 47)
    it.charFns.push((i, g) => {
      if (isPunct(g.ch)) return null
      const rot = (i + from) % 2 ? a : -a
      return { rot: v === 'rand' ? rot * rr(0.45, 1.25, seed, i) : rot, s: 0.94 }
    })
  },
})

/** The letters stand higher and lower in turns, climb stairs, or follow an arch. */
export const baselineShift = treat({
  name: '段違い',
  tags: ['pop', 'graphic'],
  w: 0.7,
  safe: true,
  plan: (rng) => ({
    v: rng.pick(['alt', 'alt', 'stairs', 'arc']),
    k: rng.range(0.08, 0.11),
    dir: rng.chance(0.5) ? 1 : -1,
  }),
  apply(_env, it, { v, k, dir }) {
    if (!alive(it, 0.5)) return
    const { vertical, text, sx, sy } = it
    const height = text.includes('\n') ? 0.7 * k : k
    const from = Math.trunc(it.mi ?? 0)
    it.charFns.push((_i, g) => {
      const { ci, n } = g
      const place = n > 1 ? ci / (n - 1) : 0.5
      const up = {
        alt: (ci + from) % 2 ? 1 : -1,
        stairs: (place - 0.5) * Math.min(3.2, 0.55 * n) * dir,
        arc: 2.2 * (Math.sin(Math.PI * place) - 0.6),
      }[v]!
      return byLine(vertical, g, { below: -up * height * (vertical ? g.w * sx : g.h * sy) })
    })
  },
})

/** The letters stand wide apart, and are smaller for it. */
export const kerningWide = treat({
  name: '字間広め',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.6,
  safe: true,
  plan: (rng) => ({
    t: rng.range(0.32, 0.55),
    grow: rng.range(1.04, 1.14), // how much longer the text may become
  }),
  apply({ W, H }, it, { t, grow }) {
    if (glyphCount(it.text) < 2) return
    const { vertical } = it
    const length = () => measured(it)[vertical ? 'h' : 'w']
    const before = length()
    resizeText(it, 1, vertical ? 0.7 * t : t)
    const after = length()
    const frame = 0.9 * (vertical ? H : W)
    const most = Math.min(before * grow, before <= frame ? frame : Number.POSITIVE_INFINITY)
    resizeText(it, Math.max(0.55, Math.min(1, most / after)))
  },
})

/** The middle of square ci in a row of n, along that row. `pitch` is a square's side. */
const squareAt = ({ vertical, align, size }: LyricItem, pitch: number, ci: number, n: number): number => {
  const cells = align === 'left' ? ci + 0.5 : align === 'right' && !vertical ? ci + 0.5 - n : ci - (n - 1) / 2
  return cells * pitch * size
}

/** A row of tinted squares under every line, ruled as far as `drawn`, and a fainter rule beside it. */
const drawSquares = (
  env: DrawEnv,
  it: LyricItem,
  pitch: number,
  drawn: number,
  accent: string,
  tint: string,
) => {
  const { vertical, size, sx, sy } = it
  const [ku, kc] = vertical ? [sy, sx] : [sx, sy]
  const cell = pitch * size
  const alpha = it.alpha * drawn
  const thin = Math.max(1, 0.013 * size)
  const rule = (u0: number, c0: number, u1: number, c1: number, a: number) => {
    const ends = [linePoint(vertical, u0 * ku, c0 * kc), linePoint(vertical, u1 * ku, c1 * kc)]
    env.line(ends, accent, thin, a * alpha, false)
  }
  for (const g of measured(it).lay.filter(({ ci }) => !ci)) {
    const from = squareAt(it, pitch, 0, g.n) - cell / 2
    const to = from + g.n * cell * drawn
    const across = vertical ? g.x : g.y
    const [c0, c1] = [across - cell / 2, across + cell / 2]
    env.rect(...lineRect(vertical, from * ku, to * ku, c0 * kc, c1 * kc), tint, 0.9 * alpha, false)
    rule(from, c0, to, c0, 0.85)
    rule(from, c1, to, c1, 0.85)
    const strip = vertical ? c1 + 0.24 * cell : c0 - 0.24 * cell
    rule(from - 0.1 * cell, strip, to + 0.1 * cell, strip, 0.55)
    for (let u = from; u <= to + 0.5; u += cell) rule(u, c0, u, c1, 0.85)
  }
}

/** The lyric as if written on manuscript paper, one letter to a square. */
export const monoGrid = treat({
  name: '原稿用紙風',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.5,
  plan: (rng) => ({ pitch: rng.range(1.18, 1.26), c: rng.chance(0.65) ? 1 : 0 }), // c: the rules are coloured
  apply(env, it, { pitch, c }) {
    if (!alive(it)) return
    const { sc, lt } = env
    const { vertical } = it
    const longest = Math.max(...it.text.split('\n').map((line) => [...line].length))
    const room = (1.06 * measured(it)[vertical ? 'h' : 'w']) / (vertical ? it.sy : it.sx)
    it.lead = Math.max(it.lead || 1.3, pitch + 0.16)
    resizeText(it, Math.min(1, room / (longest * pitch * it.size)))

    it.charFns.push((_i, g) => {
      const middle = squareAt(it, pitch, g.ci, g.n)
      const along = vertical ? (middle - g.y) * it.sy : (middle - g.x) * it.sx
      return { ...byLine(vertical, g, { along }), s: 0.86 }
    })

    if (env.pass !== 'main' || glyphCount(it.text) < 2 || isPlated(env, it)) return
    const drawn = E.outCubic(ramp(lt, it.delay, 0.45)) * remaining(env)
    if (drawn <= 0.01) return
    const accent = firstOK(
      c ? [sc.accent, sc.accent2] : [],
      (colour) => contrast(colour, sc.bg) >= 1.5,
      sc.sub,
    )
    const tint = mix(sc.bg, accent, isDark(sc.bg) ? 0.1 : 0.08)
    addPre(it, () => {
      // Narrow letters, set close, take up only a part of their row of squares.
      const row = longest * pitch * (vertical ? it.sy : it.sx) // em
      const beyond = Math.max(0, row - measured(it)[vertical ? 'h' : 'w'] / it.size)
      withFx(env, it, (layer) => drawSquares(layer, it, pitch, drawn, accent, tint), beyond + 0.6)
    })
  },
})
