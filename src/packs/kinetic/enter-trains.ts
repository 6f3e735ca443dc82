/** The line comes in like a train: one glyph, or one word, after another on the same track. */
import { clamp, DEG, E, TAU } from '../../core'
import { HIDDEN } from '../../glyphs'
import { arriving, bell, byLine, lineExtent, ordLR, ordRL, shortSide } from '../../kit'
import { enter } from '../../recipe'
import { byWord, type Word } from './item-words'
import { ownSideOf, wordsArrive } from './kit'

/** Every glyph loops the loop into its place. */
export const knLoopIn = enter({
  name: 'ループ入り',
  tags: ['pop', 'graphic'],
  w: 0.8,
  minDur: 0.5,
  inDur: (dur) => clamp(0.5 * dur, 0.4, 1.1),
  apply(env, it, p) {
    const side = ownSideOf(env, it, 63)
    const way = 0.55 * shortSide(env)
    const radius = (1.5 * way) / TAU // so small that the track closes on itself
    it.charFns.push(
      arriving(p, side > 0 ? ordLR : ordRL, 0.5, (q) => {
        const left = (1 - q) ** 3
        const [cos, sin] = [Math.cos(TAU * left), Math.sin(TAU * left)]
        const along = side * (left * way - radius * sin)
        const aside = radius * (cos - 1)
        const heading = Math.atan2(-TAU * radius * sin, side * (way - TAU * radius * cos)) / DEG
        const [dx, dy] = it.vertical ? [aside, -along] : [along, aside]
        return { dx, dy, rot: heading * Math.min(1, 4 * left), a: clamp(6 * q) }
      }),
    )
  },
})

/** Each word comes in at the end of its line and pushes the others along. */
export const knPushIn = enter({
  name: '押し込み',
  tags: ['pop', 'editorial', 'graphic'],
  w: 1,
  minDur: 0.45,
  inDur: wordsArrive,
  apply(env, it, p) {
    const { vertical } = it
    const ends = (word: Word) => lineExtent(vertical, word)
    it.charFns.push(
      byWord(env, it, ({ j, li }, { g }, words) => {
        const n = words.length
        const newest = Math.min(n - 1, Math.floor(p * n))
        if (j > newest) return HIDDEN
        const pushed = E.outBack((p * n - newest) / 0.75, 1.5)
        const line = words.filter((word) => word.li === li)
        const end = ends(line[line.length - 1]).u1
        const [last, before] = line.filter((word) => word.j <= newest).toReversed()
        let along = end - ends(last).u1
        if (last.j === newest) {
          const from = before ? ends(last).u1 - ends(before).u1 : 0.6 * (end - ends(last).u0)
          along += from * (1 - pushed)
        }
        return { ...byLine(vertical, g, { along }), a: j === newest ? clamp(3 * pushed) : 1 }
      }),
    )
  },
})

/** The line shoots in and brakes: its head stops first, the rest run into it and spring apart. */
export const knInertia = enter({
  name: '急ブレーキ',
  tags: ['pop', 'graphic'],
  w: 0.9,
  minDur: 0.45,
  inDur: (dur) => clamp(0.4 * dur, 0.3, 0.8),
  apply(env, it, p) {
    const { vertical } = it
    const side = ownSideOf(env, it, 67)
    const way = 0.6 * (vertical ? env.H : env.W)
    const behind = side > 0 ? ordRL : ordLR
    const gone = (q: number) => E.outBack(q, 2.1)
    it.charFns.push((i, g, n) => {
      const back = behind(i, n)
      const q = clamp((p - 0.3 * back) / 0.7)
      const speed = Math.abs(gone(q + 0.02) - gone(q)) / 0.02
      const long = 1 + Math.min(0.5, 0.08 * speed)
      const squeezed = 1 - 0.18 * back * bell((q - 0.55) / 0.45)
      const along = -side * way * (1 - gone(q))
      return byLine(vertical, g, { along, long: long * squeezed, high: 1 / long })
    })
  },
})
