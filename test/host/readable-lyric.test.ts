/*
 * Checks the steps that make the lyric of a plan readable: cuts are bound to the host's lines,
 * entrances are shortened and hard lettering is set again. planOf builds a small plan, the
 * functions change it in place, and the tests then look at the same cuts. The core layouts are
 * registered before any plan is made.
 */
import { expect, test } from 'vitest'
import type { HostLine } from '../../host/protocol'
import { bindSorvaneWordEffects } from '../../host/songs/lyric-binding'
import { applySorvaneReadability, limitSorvaneLyricEntrances } from '../../host/songs/readability'
import type { Cut, Plan } from '../../src/contract'
import { coreLayouts } from '../../src/layouts/core-layouts'
import { makeCut } from '../../src/planner'
import { layout } from '../../src/recipe'
import { register, registerCore } from '../../src/registry'
import { STYLES } from '../../src/styles'

registerCore('layout', coreLayouts)

/**
 * The caller's fields are spread last and win over the defaults, so a cut lasts from 0 to 1 with
 * seed 5 unless told otherwise.
 */
const planOf = (...cuts: Partial<Cut>[]): Plan => {
  const shot = { text: '透明な朝', lineText: '', line: 0, start: 0, end: 1, layout: 'center', seed: 5 }
  return {
    W: 1920,
    H: 1080,
    style: STYLES.noir,
    cuts: cuts.map((cut) => makeCut({ ...shot, enter: 'cut', exit: 'cut', ...cut })),
  } as Plan
}

test('a cut is tied to the very line that it shows, if that line has a time', () => {
  const lines = [
    { text: 'a', start: 1, end: 2 },
    { text: 'b', end: 12 },
    { text: 'c', start: 12, end: 12 },
    null,
    { text: 'd', start: 13, end: 14 },
  ] as HostLine[]
  // One cut for each line, with -1 and 9 pointing at no line on either side. Only the first and
  // last lines have a start and a later end, so five of the seven cuts stay unbound.
  const plan = planOf({ line: -1 }, ...lines.map((_, line) => ({ line })), { line: 9 })
  bindSorvaneWordEffects(plan, lines)
  const bound = plan.cuts.map(({ ondelLyric }) => ondelLyric)
  expect(bound).toEqual([undefined, lines[0], undefined, undefined, undefined, lines[4], undefined])
  // toEqual would accept a copy; the cut must hold the host's own object.
  expect(bound[1]).toBe(lines[0])
})

// Times are in seconds. The limit is 0.08, but a cut of 0.2 gets 0.05, a quarter of its length.
test.each<[string, Partial<Cut>, Partial<Cut>]>([
  ['within 80 ms', { inDur: 0.5 }, { inDur: 0.08 }],
  ['sooner in a short cut', { inDur: 0.5, end: 0.2 }, { inDur: 0.05 }],
  ['through a transition without a length', { trans: 'push', transDur: 0 }, { transDur: 0.08 }],
  ['through a morph', { morph: { dur: 0.4 } }, { morph: { dur: 0.08 } }],
  ['at its leisure on a title', { layout: 'title', inDur: 0.5 }, { inDur: 0.5 }],
  ['and so do blanks', { text: ' \n', inDur: 0.5 }, { inDur: 0.5 }],
])('lyric arrives %s', (_, given, expected) => {
  const plan = planOf(given)
  bindSorvaneWordEffects(plan, [{ text: '', start: 0, end: 1 }])
  limitSorvaneLyricEntrances(plan)
  expect(plan.cuts[0]).toMatchObject(expected)
})

test('lettering that cannot be read is set again, alike for alike cuts', () => {
  const cuts = ['huge', 'condensed', 'hrOuija'].map((key) => ({
    layout: key,
    treat: 'glow',
    treatP: { a: 1 },
  }))
  const plan = planOf(
    ...cuts,
    { text: 'あ'.repeat(30), layout: 'huge' },
    { layout: 'ring', treat: 'outline' },
  )
  applySorvaneReadability(plan)
  const [first, second, third, long, fine] = plan.cuts
  expect(['center', 'stack', 'mixed']).toContain(first.layout)
  expect(first).toMatchObject({ treat: 'none', treatP: {} })
  expect(first.params).toHaveProperty('font')
  // The three share text, times and seed, so the new setting must not depend on the layout they
  // had before.
  expect([second, third]).toEqual([first, first])
  expect(long.layout).toBe('center')
  expect(fine).toMatchObject({ layout: 'ring', treat: 'outline' })
})

test('a layout that cannot be planned leaves the cut as it was', () => {
  const broken = layout({
    name: '壊',
    fits: () => true,
    plan() {
      throw new Error('broken')
    },
    render: () => null,
  })
  // These stay in the registry after the test, so a test that needs the working layouts has to
  // come before this one.
  for (const key of ['center', 'stack', 'mixed']) register('layout', key, { ...broken })
  const plan = planOf({ layout: 'huge', params: { own: 1 } })
  applySorvaneReadability(plan)
  expect(plan.cuts[0]).toMatchObject({ layout: 'huge', params: { own: 1 } })
})
