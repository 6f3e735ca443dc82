/*
 * Builds the short plans that demonstrate one recipe at a time and checks that the chosen recipe
 * really appears in them. The recipes import runs first for its registrations, which make keys
 * such as testFade known. The layout test adds testPreview to the shared registry, so the tests
 * after it run with that entry present.
 */
import './recipes'
import { expect, it, test } from 'vitest'
import * as T from '../../src'

const project = T.defaultProject()

it('shows every recipe within its time', () => {
  for (const group of T.GROUP_KEYS) {
    for (const key of T.order(group)) {
      const { cuts, events, duration } = T.previewPlan(project, group, key)
      const last = cuts[cuts.length - 1]
      // Decor is a list on the cut and fx is an event of the plan, so their first entries are
      // lifted out to let the group name index all groups alike.
      const shown = { decor: last.decor[0]?.id, fx: events[0]?.type }
      expect({ ...last, ...shown }[group], `${group} ${key}`).toBe(key)
      expect([last.end, duration]).toEqual([2.4, 2.4])
      // Of the 2.4 s, about 0.36 s must stay free of entrance and exit; the last 0.0001 absorbs
      // rounding.
      expect(last.inDur + last.outDur, `${group} ${key}`).toBeLessThanOrEqual(2.0401)
    }
  }
})

// The predicate n === 6 gets the six-letter sample, and one that accepts nothing ends with the
// ten-letter one.
test.each([
  [(n: number) => n < 9, '蒼環'],
  [(n: number) => n === 6, '夜明けの色を'],
  [() => false, '夜明けの色を覚えてる'],
])('a layout gets a sample that suits it: %s', (fits, text) => {
  // A plan function that throws must not spoil the preview: the cut still comes, with empty
  // params.
  const plan = () => {
    throw new Error('no params')
  }
  T.registry('layout').testPreview = { name: 'テスト', fits, plan, render: () => null }
  const [cut] = T.previewPlan(project, 'layout', 'testPreview').cuts
  expect(cut).toMatchObject({ text, layout: 'testPreview', params: {}, enter: 'pop', hold: 'breathe' })
})

it.each(T.GROUP_KEYS)('rests where there is no such %s', (group) => {
  const { cuts, events } = T.previewPlan(project, group, 'gone', { ui: 'en' })
  expect(cuts).toMatchObject([{ text: 'Lyric', layout: 'center', exit: 'cut', treat: 'none', cam: 'push' }])
  expect(events).toEqual([])
})

it('shows a transition between two cuts, and special layouts not at all', () => {
  const { cuts } = T.previewPlan(project, 'trans', 'testFade')
  // A transition needs a cut to come from, so the 2.4 s are split at 1.2 and the second cut
  // carries it.
  expect(cuts).toMatchObject([
    { text: '前のカット', start: 0, line: 0, index: 0 },
    { text: '蒼環', start: 1.2, line: 1, index: 1, trans: 'testFade', transDur: 0.5 },
  ])
  expect(T.previewPlan(project, 'layout', 'interlude').cuts[0].layout).toBe('center')
})
