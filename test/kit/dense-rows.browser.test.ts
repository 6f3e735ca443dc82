/*
 * Draws a row of twelve repeated units at two places exactly one `rowPeriod` apart and expects
 * nearly the same picture.
 */
import { expect, test } from 'vitest'
import { fastRow, rowPeriod } from '../../src/kit'
import { difference, shoot } from '../motion/stage'

test.each([
  ['pairs that are drawn together', 'To Wait, Yet　', 0],
  ['brackets that close up', 'ねえ、「まだ」　', 0.08],
])('a row looks the same one period on, with %s', (_what, unit, track) => {
  const row = { text: unit.repeat(12), font: 'mincho', size: 120, y: 540, track }
  const period = rowPeriod(unit, row.font, row.size, track)
  const [before, after] = [0, period].map((x) =>
    shoot({}, 1, (env) => fastRow(env, { ...row, x: x - 3 * period })),
  )
  expect(difference(before.pixels, after.pixels)).toBeLessThan(1)
})
