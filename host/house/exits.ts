/** Two ways for the lyric to end as music does. */
import { E } from '../../src/core'
import { leaving, ordAny, ordRL } from '../../src/kit'
import { exit } from '../../src/recipe'

/** The line winds down like a tape that stops: from its end, glyphs sag, draw out and go out of focus. */
export const svTapeStop = exit({
  name: 'テープストップ',
  tags: ['emotional', 'calm', 'graphic'],
  minDur: 0.6,
  apply(_env, it, p) {
    const { size } = it
    it.blur += 3 * E.inCubic(p)
    it.charFns.push(
      leaving(p, ordRL, 0.4, (progress) => {
        const q = E.inCubic(progress)
        return { sx: 1 - 0.25 * q, sy: 1 + 0.7 * q, dy: 0.55 * size * q * q, a: 1 - q ** 1.3 }
      }),
    )
  },
})

/** Each at its own moment, the glyphs shrink and turn into notes that float away. */
export const svNoteRise = exit({
  name: '音符になる',
  tags: ['pop', 'emotional', 'calm'],
  minDur: 0.6,
  apply({ sc }, it, p) {
    const { size } = it
    const order = ordAny(it, 61)
    it.charFns.push(
      leaving(
        p,
        (i, n) => (n > 1 ? order(i) : 0),
        0.45,
        (q, { i, r90 }) => {
          if (q < 0.35) return { s: 1 - 0.7 * E.inCubic(q / 0.35) }
          const risen = (q - 0.35) / 0.65
          return {
            ch: '♪',
            color: sc.accent,
            s: 0.55,
            dx: 0.12 * size * Math.sin(5 * risen + i),
            dy: -1.6 * size * E.outCubic(risen),
            // A note stands upright, also for a glyph on its side.
            rot: 12 * Math.sin(4 * risen + i) - (r90 ? 90 : 0),
            a: 1 - E.inCubic(risen),
          }
        },
      ),
    )
  },
})
