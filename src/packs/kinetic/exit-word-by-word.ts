/** The words leave one after another, each as one piece. */
import { clamp, E, h, r, smooth, sum } from '../../core'
import { HIDDEN } from '../../glyphs'
import { bell, lineExtent, linePoint } from '../../kit'
import { exit } from '../../recipe'
import { about, boxOfWords, byWord, inTurn, type Word } from './item-words'
import { wordsLeave } from './kit'

/** The words are kicked off the frame, tumbling: one up, the next one down. */
export const knWordKick = exit({
  name: '語ごと蹴り出し',
  tags: ['pop', 'graphic'],
  w: 1,
  outDur: wordsLeave,
  apply(env, it, p) {
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy }, letter, words) => {
        const q = inTurn(p, j, words.length, 0.4)
        const side = j % 2 ? 1 : -1
        const e = E.inCubic(q)
        return about([cx, cy], letter, {
          rot: 70 * side * e,
          dx: 0.6 * it.size * side * e,
          dy: side * (0.9 * env.H * e - 0.25 * it.size * bell(2 * q)), // it swings back first
          a: 1 - E.inQuad((q - 0.45) / 0.55),
        })
      }),
    )
  },
})

/** One word at a time swells in the accent's colour, dims and is out. */
export const knWordBlink = exit({
  name: '一語ずつ消灯',
  tags: ['pop', 'glitch', 'graphic'],
  w: 0.9,
  outDur: (dur) => clamp(0.35 * dur, 0.3, 0.8),
  apply(env, it, p) {
    const { seed } = env.cut
    const back = h(seed, 73) & 1
    // Where a layout makes every word an item, each goes out at a moment of its own.
    const own = { from: 0.6 * r(seed, it.mi, 74), length: 0.4 }
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy }, letter, { length: n }) => {
        const turn = { from: (back ? n - 1 - j : j) / n, length: 1 / n }
        const { from, length } = n > 1 ? turn : own
        const q = (p - from) / length
        if (q < 0) return null
        if (q >= 1) return HIDDEN
        const swollen = about([cx, cy], letter, { s: 1 + 0.16 * bell(1.4 * q), a: q > 0.7 ? 0.35 : 1 })
        return q > 0.25 ? { ...swollen, color: env.sc.accent } : swollen
      }),
    )
  },
})

/** The words shrink away from both ends by turns, while those between them close up. */
export const knCloseGap = exit({
  name: '詰めて消える',
  tags: ['editorial', 'graphic', 'pop'],
  w: 0.9,
  outDur: (dur) => clamp(0.35 * dur, 0.35, 0.8),
  apply(env, it, p) {
    const { vertical } = it
    it.charFns.push(
      byWord(env, it, (word, letter, words) => {
        const n = words.length
        const left = ({ j }: Word) => {
          const turn = j < n / 2 ? 2 * j : 2 * (n - 1 - j) + 1
          return 1 - E.inOutCubic(p * n - turn)
        }
        const s = left(word)
        if (s <= 0.001) return HIDDEN

        const line = words.filter(({ li }) => li === word.li)
        const ends = line.map((one) => lineExtent(vertical, one))
        const gaps = ends.slice(1).map(({ u0 }, k) => {
          return (u0 - ends[k].u1) * Math.min(left(line[k]), left(line[k + 1]))
        })
        const lengths = ends.map(({ u0, u1 }, k) => (u1 - u0) * left(line[k]))
        const own = line.indexOf(word)
        const start = (ends[0].u0 + ends[ends.length - 1].u1 - sum(lengths) - sum(gaps)) / 2
        const middle = start + sum(lengths.slice(0, own)) + sum(gaps.slice(0, own)) + lengths[own] / 2
        const [dx, dy] = linePoint(vertical, middle - (ends[own].u0 + ends[own].u1) / 2, 0)
        return about([word.cx, word.cy], letter, { s, dx, dy })
      }),
    )
  },
})

/** The words hop onto each other, one by one, and the tower drops out of the frame. */
export const knStackAway = exit({
  name: '積んで落とす',
  tags: ['pop', 'graphic'],
  w: 0.8,
  minDur: 0.9,
  outDur: (dur) => clamp(0.4 * dur, 0.45, 0.9),
  apply(env, it, p) {
    const { vertical } = it
    const stacking = 0.62
    const fall = clamp((p - stacking) / (1 - stacking))
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy, x0, y0, x1, y1 }, _letter, words) => {
        const n = words.length
        const q = E.inOutCubic((p / stacking - (0.7 * j) / n) / 0.3)
        const text = boxOfWords(words)
        const high = vertical ? x1 - x0 : y1 - y0
        const up = (j - (n - 1) / 2) * 1.05 * high
        const [x, y] = vertical ? [text.cx - up, text.cy] : [text.cx, text.cy - up]
        const hop = 0.8 * (vertical ? high : text.y1 - text.y0) * bell(q)
        return {
          dx: (x - cx) * q,
          dy: (y - cy) * q - hop + 1.2 * env.H * E.inQuad(fall),
          rot: 8 * fall * (j % 2 ? 1 : -1),
          a: 1 - smooth(0.8, 1, fall),
        }
      }),
    )
  },
})
