/** The glyphs come one after another, out of something smaller or larger. */
import { clamp, E, h, lerp } from '../../core'
import { pool } from '../../fonts'
import { HIDDEN } from '../../glyphs'
import { accentOn, arriving, byLine, cutN, lBox, ramp } from '../../kit'
import { enter } from '../../recipe'
import { measured } from '../../text'
import { aroundKey, heightOf, letterOrder, lettersOf, noteColour, readingOrder } from './motion-kit'

/** The key glyph lands first, large; the others slide out from behind it, its neighbours first. */
export const tyKeyFirst = enter({
  name: 'キー字先行',
  tags: ['pop', 'graphic', 'editorial', 'emotional'],
  w: 1,
  apply(_env, it, p) {
    if (!measured(it).lay.N) return
    const { key, away, towards } = aroundKey(it)
    const [landing, large] = lettersOf(it).length > 1 ? [0.42, 2.1] : [0.7, 1.9]
    it.charFns.push((_i, g) => {
      const q = g.i === key.i ? ramp(p, 0, landing) : ramp(p, 0.3 + 0.35 * away(g), 0.35)
      if (q <= 0) return HIDDEN
      const e = E.outExpo(q)
      if (g.i === key.i) return { s: lerp(large, 1, e), a: clamp(4 * q) }
      return { ...towards(g, 1 - e), s: lerp(0.4, 1, e), a: clamp(2.5 * q) }
    })
  },
})

/** The glyphs flash up in the middle, large, one at a time, and go to their places. */
export const tyZoomOne = enter({
  name: '一字ずつ拡大',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.8,
  minDur: 1,
  inDur: (dur, n) => clamp(0.14 * n + 0.2, 0.4, Math.min(1.5, 0.55 * dur)),
  apply(env, it, p) {
    const { size, sx, sy } = it
    const n = lettersOf(it).length
    const { cx, cy } = lBox(it)
    const short = Math.min(env.W, env.H)
    const large = clamp((0.5 * short) / Math.max(1, size * Math.max(sx, sy)), 1.15, 2.6)
    const share = n > 1 ? Math.min(0.55, 2.2 / (n + 1)) : 1
    const alone = n === 1 && cutN(env) > 1
    it.charFns.push(
      arriving(p, letterOrder(it), 1 - share, (q, g) => {
        if (alone) return { s: lerp(large, 1, E.outExpo(q)), a: clamp(5 * q) }
        const settled = E.inOutCubic((q - 0.38) / 0.62)
        const away = 1 - settled
        const s = lerp(large * lerp(1.25, 1, E.outCubic(q / 0.38)), 1, settled)
        return { dx: (cx - g.x * sx) * away, dy: (cy - g.y * sy) * away, s, a: clamp(q / 0.1) }
      }),
    )
  },
})

/** Every glyph begins as a dot, which pops up and turns into it. */
export const tyDotGrow = enter({
  name: '点から字',
  tags: ['pop', 'calm', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const color = accentOn(env.sc)
    it.charFns.push(
      arriving(p, readingOrder(env, it), 0.5, (q) => {
        const since = 0.5 * q // its turn came, as a share of the whole entrance
        const grown = (since - 0.2) / 0.3
        if (grown <= 0) return { ch: '・', s: 1.25 * E.outBack(since / 0.18, 2.6), color }
        return { s: lerp(0.3, 1, E.outBack(grown, 1.8)), a: clamp(3 * grown) }
      }),
    )
  },
})

/** The line is typed; one glyph is a mistake, which is deleted and typed again. */
export const tyRetype = enter({
  name: '打ち直し',
  tags: ['editorial', 'glitch', 'emotional'],
  w: 0.8,
  minDur: 1,
  inDur: (dur, n) => clamp(0.1 * n + 0.4, 0.45, Math.min(1.5, 0.55 * dur)),
  apply(env, it, p) {
    const { seed } = it
    const letters = lettersOf(it)
    const n = letters.length
    if (n < 2) {
      it.charFns.push(() => (p < 0.35 ? HIDDEN : null))
      return
    }
    const { N } = measured(it).lay
    const mistake = n > 2 ? letters[1 + (h(seed, 31) % (n - 1))] : undefined
    const at = mistake?.i ?? N
    const strokes = Math.floor(p * (N + (mistake ? 2 : 0) + 0.999))
    const wrong = strokes === at + 1 // the next stroke deletes it
    const typed = strokes <= at + 1 ? strokes : Math.max(at, strokes - 2)
    const kana = [...pool('kana')]
    const drawn = kana[h(seed, 32) % kana.length]
    const slip = { ch: drawn === mistake?.ch ? '＊' : drawn, color: accentOn(env.sc) }
    it.charFns.push((i) => (i >= typed ? HIDDEN : wrong && i === at ? slip : null))
    it.cursorAt = p < 1 && !it.vertical && !it.rot ? typed : -1
  },
})

/** Every glyph appears small above its place, where its reading would stand, and drops into it, growing. */
export const tyRubyDrop = enter({
  name: 'ルビから',
  tags: ['calm', 'editorial', 'emotional'],
  w: 1,
  apply(env, it, p) {
    const colour = noteColour(env.sc)
    it.charFns.push(
      arriving(p, readingOrder(env, it), 0.45, (q, g) => {
        const e = E.outCubic((q - 0.4) / 0.6)
        const above = byLine(it.vertical, g, { below: -0.8 * (1 - e) * heightOf(it, g) })
        return { ...above, s: lerp(0.32, 1, e), a: clamp(4 * q), color: e < 0.55 ? colour : undefined }
      }),
    )
  },
})
