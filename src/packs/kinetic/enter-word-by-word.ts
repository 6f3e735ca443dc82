/** The words come one after another, each as one piece. */
import type { DrawEnv, EnterEntry, GlyphOp, LyricItem, Point } from '../../contract'
import { clamp, E, lerp, outBounce } from '../../core'
import { HIDDEN } from '../../glyphs'
import { byLine, linePoint } from '../../kit'
import { enter } from '../../recipe'
import { about, boxOfWords, byWord, inTurn, type Letter, type Word } from './item-words'
import { ownSideOf, wordsArrive } from './kit'

/** How a word stands while its progress q goes from 0 to 1, where it is at rest. */
type WordPose = (
  q: number,
  word: Word,
  letter: Letter,
  it: LyricItem,
  env: DrawEnv,
  words: readonly Word[],
) => GlyphOp

/**
 * Brings the words in through the poses. They are hidden until their turn, for which the last one waits
 * `spread`.
 */
const wordByWord =
  (spread: number, pose: WordPose): EnterEntry['apply'] =>
  (env, it, p) => {
    it.charFns.push(
      byWord(env, it, (word, letter, words) => {
        const q = inTurn(p, word.j, words.length, spread)
        return q > 0 ? pose(q, word, letter, it, env, words) : HIDDEN
      }),
    )
  }

/** The words slam down one after another, and each makes those jolt that lie there. */
export const knWordSlam = enter({
  name: '語ごとスラム',
  tags: ['pop', 'graphic', 'glitch'],
  w: 1.1,
  minDur: 0.5,
  inDur: wordsArrive,
  apply(env, it, p, { inDur }) {
    const spread = 0.62
    it.charFns.push(
      byWord(env, it, ({ j, cx, cy }, letter, words) => {
        const progress = (word: number) => inTurn(p, word, words.length, spread)
        const q = progress(j)
        if (q <= 0) return HIDDEN
        const impact = 0.74 // of a word's own way
        const latest = words.findLast((later) => later.j > j && progress(later.j) >= impact)
        const since = latest ? (progress(latest.j) - impact) * inDur * (1 - spread) : 0 // seconds
        const jolt = 0.09 * it.size * Math.exp(-11 * since) * Math.sin(30 * since) * clamp(10 * (1 - p))
        const up = 1 - E.outExpo(1.35 * q)
        const slam = about([cx, cy], letter, { s: 1 + 2.1 * up, dy: jolt, a: clamp(7 * q) })
        return { ...slam, rot: 7 * up * (j % 2 ? 1 : -1) }
      }),
    )
  },
})

/** Where a word begins: the middle of that edge. */
const startOf = ({ x0, y0, cx, cy }: Word, vertical?: boolean): Point => (vertical ? [cx, y0] : [x0, cy])

/** Each word is typed, small, and then snaps up to its size. */
export const knTypeToSlam = enter({
  name: '打鍵→拡大',
  tags: ['pop', 'editorial', 'graphic'],
  w: 0.9,
  minDur: 0.55,
  inDur: wordsArrive,
  apply: wordByWord(0.55, (q, word, letter, { vertical }) => {
    const typed = q / 0.55
    if (typed < 1 && letter.place > Math.floor(typed * word.length + 1e-6)) return HIDDEN
    const s = lerp(0.42, 1, E.outBack((q - 0.55) / 0.45, 2.2))
    return about(startOf(word, vertical), letter, { s, a: typed < 1 ? 0.85 : 1 })
  }),
})

/**
 * The words flash up in the middle one by one, large, each in place of the last; then all fly to their
 * places.
 */
export const knReplaceIn = enter({
  name: '入れ替わり登場',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.9,
  minDur: 0.7,
  inDur: (dur) => clamp(0.5 * dur, 0.45, 1.2),
  apply(env, it, p) {
    const { vertical } = it
    const lengthOf = ({ x0, y0, x1, y1 }: Pick<Word, 'x0' | 'y0' | 'x1' | 'y1'>) =>
      Math.max(1, vertical ? y1 - y0 : x1 - x0)
    it.charFns.push(
      byWord(env, it, (word, letter, words) => {
        const { j, cx, cy } = word
        const n = words.length
        const line = boxOfWords(words)
        const last = j === n - 1
        const flashing = n > 1 ? 0.7 : 0.2
        const large = clamp((0.8 * lengthOf(line)) / lengthOf(word), 1, 2.4)
        const inMiddle = { dx: line.cx - cx, dy: line.cy - cy }
        if (p < flashing) {
          const q = (p / flashing) * n - j
          if (q < 0 || q >= 1) return HIDDEN
          const s = large * (1 + 0.35 * Math.exp(-9 * q))
          return about([cx, cy], letter, { ...inMiddle, s, a: clamp(8 * q) })
        }
        const fly = E.outExpo((p - flashing) / (1 - flashing))
        return about([cx, cy], letter, {
          dx: inMiddle.dx * (1 - fly),
          dy: inMiddle.dy * (1 - fly),
          s: lerp(last ? large : 0.3, 1, fly),
          a: last ? 1 : clamp(3 * fly),
        })
      }),
    )
  },
})

/** Each word swings down about one of its lower corners, like a barrier, and bounces level. */
export const knHingeDrop = enter({
  name: '蝶番おろし',
  tags: ['pop', 'graphic'],
  w: 0.9,
  minDur: 0.5,
  inDur: wordsArrive,
  apply: wordByWord(0.5, (q, { x0, x1, y1 }, letter, it, env) => {
    const side = ownSideOf(env, it, 61)
    const rot = -88 * side * (1 - outBounce(q))
    return about([side > 0 ? x0 : x1, y1], letter, { rot, a: clamp(6 * q) })
  }),
})

/** The words spin in, growing, neighbours in opposite directions. */
export const knWordSpin = enter({
  name: '語ごと回転',
  tags: ['pop', 'graphic'],
  w: 0.9,
  inDur: wordsArrive,
  apply: wordByWord(0.5, (q, { j, cx, cy }, letter) =>
    about([cx, cy], letter, {
      rot: 200 * (1 - E.outCubic(q)) * (j % 2 ? -1 : 1),
      s: lerp(0.15, 1, E.outBack(q, 1.6)),
      a: clamp(5 * q),
    }),
  ),
})

/** The words fly in past the viewer, large and faint at first. */
export const knDiveIn = enter({
  name: '手前から語',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.9,
  inDur: wordsArrive,
  apply: wordByWord(0.55, (q, { cx, cy }, letter, _it, _env, words) => {
    const e = E.outCubic(q)
    const s = lerp(5.5, 1, e)
    const aside = 0.6 * (cx - boxOfWords(words).cx) * (s - 1)
    return about([cx, cy], letter, { s, dx: aside, a: clamp(2.2 * q) * lerp(0.35, 1, e) })
  }),
})

/** Each word shoots out of its first letter like a tape measure, too far, and snaps to its length. */
export const knStretchOut = enter({
  name: '伸び出し',
  tags: ['pop', 'graphic'],
  w: 0.9,
  inDur: wordsArrive,
  apply: wordByWord(0.55, (q, word, { g, x, y }, { vertical }) => {
    const long = Math.max(0.02, E.outElastic(q))
    const [start] = linePoint(vertical, ...startOf(word, vertical))
    const along = (linePoint(vertical, x, y)[0] - start) * (long - 1)
    return { ...byLine(vertical, g, { along, long }), a: clamp(8 * q) }
  }),
})
