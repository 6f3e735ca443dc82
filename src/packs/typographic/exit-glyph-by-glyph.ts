/** The glyphs go one after another, or turn into something else. */
import type { Glyph, GlyphOp } from '../../contract'
import { E, h, isKanji, lerp, padNumber } from '../../core'
import { HIDDEN } from '../../glyphs'
import { accentOn, isSingle, leaving, linePoint, lines, ramp } from '../../kit'
import { exit } from '../../recipe'
import { measured } from '../../text'
import { aroundKey, heightOf, lettersOf, noteColour, readingOrder } from './motion-kit'

/** Every glyph shrinks to a dot, which winks out. */
export const tyToDot = exit({
  name: '点に戻る',
  tags: ['calm', 'pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    const color = accentOn(env.sc)
    it.charFns.push(
      leaving(p, readingOrder(env, it), 0.4, (q) => {
        if (q < 0.5) return { s: lerp(1, 0.3, E.inCubic(2 * q)) }
        const u = 2 * q - 1
        return { ch: '・', s: 1.5 * (1 - E.inCubic(u)), a: 1 - u * u, color }
      }),
    )
  },
})

/** Every glyph turns into its number in the line, small, which rises a little and fades. */
export const tyToIndex = exit({
  name: '番号に変わる',
  tags: ['editorial', 'glitch', 'graphic'],
  w: 0.8,
  apply(env, it, p) {
    const color = noteColour(env.sc)
    const numbers = new Map(lettersOf(it).map(({ i }, k) => [i, k + 1]))
    const before = isSingle(env, it) ? Math.round(it.mi ?? 0) : 0
    it.charFns.push(
      leaving(p, readingOrder(env, it), 0.4, (q, g) => {
        if (q < 0.3) return { s: lerp(1, 0.55, E.inCubic(q / 0.3)) }
        const u = (q - 0.3) / 0.7
        const [dx, dy] = linePoint(it.vertical, 0, -0.2 * u * (it.vertical ? g.w : g.h))
        return {
          dx,
          dy,
          ch: padNumber(before + (numbers.get(g.i) ?? 0)),
          s: 0.42,
          a: 1 - E.inCubic(u),
          color,
        }
      }),
    )
  },
})

/** All glyphs are drawn into the key glyph, the farthest first. It swells and fades. */
export const tyKeyLast = exit({
  name: '一字残し',
  tags: ['emotional', 'pop', 'graphic'],
  w: 0.9,
  apply(env, it, p) {
    if (!measured(it).lay.N) return
    const { key, away, towards } = aroundKey(it)
    if (isSingle(env, it)) {
      // Where every glyph is an item of its own, half of the kanji stay and swell.
      const stays = isKanji(key.ch) && h(env.cut.seed, Math.round(it.mi ?? 0), 5) % 2 === 0
      const q = stays ? ramp(p, 0.4, 0.6) : ramp(p, 0, 0.5)
      const e = E.inCubic(q)
      it.charFns.push(() => {
        if (q >= 1) return HIDDEN
        return stays ? { s: 1 + 1.4 * e, a: 1 - e } : { s: 1 - 0.6 * e, a: 1 - q }
      })
      return
    }
    it.charFns.push((_i, g) => {
      const isKey = g.i === key.i
      const q = isKey ? ramp(p, 0.45, 0.55) : ramp(p, 0.2 * (1 - away(g)), 0.45)
      if (q >= 1) return HIDDEN
      const e = E.inCubic(q)
      return isKey ? { s: 1 + 1.8 * e, a: 1 - e } : { ...towards(g, e), s: 1 - 0.6 * e, a: 1 - e }
    })
  },
})

/** Each line folds about its middle into a column, or a column into a line, which drifts off and fades. */
export const tyFoldVert = exit({
  name: '縦組に折れる',
  tags: ['graphic', 'editorial', 'pop'],
  w: 0.9,
  apply({ W, H }, it, p) {
    const { vertical, size, sx, sy } = it
    const letters = lettersOf(it)
    const along = ({ x, y }: Glyph) => (vertical ? y * sy : x * sx)
    const e = E.inOutCubic(p / 0.5)
    const gone = E.inQuad((p - 0.36) / 0.5)
    const drift = (vertical ? -0.25 : 0.25) * size * gone
    const folded = new Map<number, GlyphOp>()
    for (const { li } of lines(it)) {
      const line = letters.filter((g) => g.li === li)
      const n = line.length
      const middle = (along(line[0]) + along(line[n - 1])) / 2
      for (const [k, g] of line.entries()) {
        const pitch = Math.min(1.02 * heightOf(it, g), (0.82 * (vertical ? W : H)) / n)
        const [dx, dy] = linePoint(vertical, (middle - along(g)) * e, (k - (n - 1) / 2) * pitch * e + drift)
        folded.set(g.i, { dx, dy, a: 1 - gone })
      }
    }
    it.charFns.push((i) => (gone >= 1 ? HIDDEN : (folded.get(i) ?? null)))
  },
})
