/*
 * Checks that a locked line comes out of a new plan as it went in. `lock` stores each line's cuts
 * from `T.lineSnapshot` in the overrides, and `T.plan` reads them from there. `shownBy` then makes
 * the two plans comparable. The later tests cover what a stored line can meet: effects around its
 * cuts, changed words and recipes that no longer exist.
 */
import './recipes'
import { expect, it } from 'vitest'
import * as T from '../../src'
import { cutsOf, MODES, projectOf, SONGS, timed } from './songs'

/** The project with some of its lines locked as the plan shows them, kept as a file would keep them. */
const lock = (project: T.Project, plan: T.Plan, lines: T.PlanLine[]): T.Project => {
  const overrides = lines.map(({ index, seed }) => {
    const lockedCuts = T.lineSnapshot(plan, index)
    return [index, { ...project.overrides[index], lock: true, lockedSeed: seed, lockedCuts }]
  })
  // Going through JSON drops undefined fields and turns NaN into null, so a snapshot has to
  // survive as plain data.
  return JSON.parse(JSON.stringify({ ...project, overrides: Object.fromEntries(overrides) }))
}

/** A line's cuts without their place in the song. A locked twin leaves together with its cut. */
const shownBy = (plan: T.Plan, line: number) =>
  cutsOf(plan, line).map(({ index, companion, ...cut }) => {
    // Cuts without a twin are compared without the `companion` field. The index goes too, because
    // other lines may now have more or fewer cuts.
    if (typeof companion !== 'object') return cut
    const { index: _, exit, outDur, ...twin } = companion
    return { ...cut, twin }
  })

it.each(Object.entries(MODES))(
  'a locked line stays as it is while all else changes: %s',
  (_mode, switches) => {
    for (let seed = 0; seed < 30; seed++) {
      const lyrics = Object.values(SONGS)[seed % 4]
      const project = projectOf({ lyrics, title: '題', seed, ...switches })
      const before = T.plan(project)
      // Every other line is locked, even or odd ones by turns, so that locked lines have
      // neighbours that are planned anew with another seed.
      const lines = before.lines.filter(({ interlude, index }) => !interlude && index % 2 === seed % 2)
      const after = T.plan({ ...lock(project, before, lines), seed: seed + 1, fx: { density: 1, glitch: 1 } })
      for (const { index } of lines) {
        expect(shownBy(after, index), `seed ${seed}, line ${index}`).toEqual(shownBy(before, index))
      }
    }
  },
)

it('keeps the effects near each cut, and fires them again', () => {
  const song = timed(['夜明けの色を覚えてる', 1, 5])
  const project = projectOf({ overrides: { 0: { cuts: 2 } } })
  const plan = T.plan(project, null, song)
  const [first, second] = cutsOf(plan, 0)
  const near = [first.start - 0.24, second.start - 0.26, second.start - 0.24, second.end - 0.31]
  const far = [first.start - 0.26, second.end - 0.29]
  plan.events = [...near, ...far].map((t) => ({ t, type: 'zoom', amp: 1, dur: 0.1 }))

  const kept = T.lineSnapshot(plan, 0)
  expect(kept?.map(({ events }) => events.length)).toEqual([2, 2])
  // The time is stored from the start of the cut, so the effect moves along with it.
  expect(kept?.[0].events[0]).toEqual({ dt: -0.24, type: 'zoom', amp: 1, dur: 0.1 })
  expect(T.lineSnapshot(plan, 3)).toBeNull()

  const again = T.plan(lock(project, plan, plan.lines), null, song)
  // Only the near effects return. Times are compared to a thousandth, since adding `dt` back can
  // leave rounding errors.
  expect(again.events.map(({ t }) => t.toFixed(3))).toEqual(near.map((t) => t.toFixed(3)))
})

it('lets go of a line that has other words now', () => {
  const project = projectOf({ lyrics: '夜明けの色を覚えてる' })
  const locked = lock(project, T.plan(project), T.plan(project).lines)
  // The first text still begins with the old words, and the second has the same glyphs in another
  // order, so neither a matching start nor an equal length is enough to keep the lock.
  for (const lyrics of ['夜明けの色を覚えてる君と', '覚えてる夜明けの色を']) {
    const cuts = cutsOf(T.plan({ ...locked, lyrics }), 0).filter(({ recap }) => !recap)
    expect(cuts.map(({ text }) => text).join('')).toBe(lyrics)
  }
})

it('draws a locked line with quiet recipes in place of those that are gone', () => {
  const project = projectOf({ lyrics: '朝が来る', overrides: { 0: { single: true } } })
  const plan = T.plan(project)
  const locked = lock(project, plan, plan.lines)
  const gone = { enter: 'gone', exit: 'gone', hold: 'gone', treat: 'gone', cam: 'gone', bg: 'gone' }
  Object.assign(locked.overrides[0].lockedCuts?.[0] ?? {}, gone)
  const quiet = { enter: 'blur', exit: 'blur', hold: 'still', treat: 'none', cam: 'push', bg: 'none' }
  // The list has one entry, so the line must have exactly one cut; `single` sees to that.
  expect(cutsOf(T.plan(locked), 0)).toMatchObject([quiet])
})
