/*
 * Draws a layout whose single letter arrives late, in cuts of several lengths, and reads how
 * opaque that letter was logged. The layout and a hold registered for the purpose both write the
 * time they are given into `clocks`, which tells the hurried time of a layout from the time of the
 * song. `clocks` keeps what the last drawing left, so it has to be read right after `alphaAt`.
 */
import { expect, test } from 'vitest'
import type { Cut, GlyphLogEntry } from '../../src/contract'
import { arrivalOf, miAt } from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { hold, layout } from '../../src/recipe'
import { register } from '../../src/registry'
import { renderLayout } from '../../src/render/layout-clock'
import { shoot } from '../motion/stage'

const clocks = { layout: 0, hold: 0 }

/** Its letter begins to arrive after 1.8 s. */
const late = layout({
  name: '遅',
  fits: () => true,
  plan: () => ({}),
  buildUp: (env) => arrivalOf(env, miAt(env, 1.8)),
  render(env) {
    clocks.layout = env.lt
    return mainDraw(env, { text: '夢', size: 200, x: 900, y: 500, mi: miAt(env, 1.8) })
  },
})
register('hold', 'watch', hold({ name: '計', apply: ({ lt }) => void (clocks.hold = lt) }), 'test')

const alphaAt = (lt: number, times: Partial<Cut>): number => {
  const glyphLog: GlyphLogEntry[] = []
  const cut = { inDur: 0.2, enter: 'blur', hold: 'watch', exit: 'blur', ...times }
  shoot(cut, lt, (env) => renderLayout(late, env.derive({ glyphLog })))
  // A letter that was not drawn leaves no entry in the log, and that counts as alpha 0.
  return glyphLog[0]?.a ?? 0
}

test.each([
  { dur: 4, outDur: 0.5, pace: 1 },
  { dur: 3, outDur: 0.25, pace: 1 },
  { dur: 2, outDur: 0.5, pace: 2 },
  { dur: 0.4, outDur: 0.1, pace: 10 },
])('a build-up of 2 s in a cut of $dur s runs $pace times as fast', ({ pace, ...times }) => {
  // At pace 2 this is 0.895 s into the cut, which the layout takes for 1.79 s, just before its
  // letter starts.
  expect(alphaAt(1.79 / pace, times)).toBe(0)
  expect(alphaAt(2 / pace, times)).toBeCloseTo(1)
  expect(clocks.layout).toBeCloseTo(2)
})

test('the lyric of a hurried layout rests and leaves on the clock of the song', () => {
  const times = { dur: 2, outDur: 0.5 }
  expect(alphaAt(1.5, times)).toBe(1)
  // The exit starts at 2 − 0.5 = 1.5 s. The layout has run twice as fast up to there and reads 3,
  // while the hold reads 1.5.
  expect(clocks).toEqual({ layout: 3, hold: 1.5 })
  expect(alphaAt(1.95, times)).toBeLessThan(0.5)
})
