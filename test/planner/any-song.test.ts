/*
 * Plans many songs in each mode and holds every plan to the same rules. `check` wants finite
 * numbers, cuts and events in order, recipes that are registered, and lines whose cuts say all
 * their words in turn. The first test also plans each project twice, as equal input must give an
 * equal plan.
 */
import { describe, expect, it } from 'vitest'
import * as T from '../../src'
import { cutsOf, LONG_SONG, MODES, projectOf, SONGS } from './songs'

/**
 * Walks nested objects and arrays; strings, booleans and null add nothing. The value must not
 * contain itself, or the walk would not end.
 */
const numbersIn = (value: unknown): number[] => {
  if (typeof value === 'number') return [value]
  return value && typeof value === 'object' ? Object.values(value).flatMap(numbersIn) : []
}

const WORDS_APART = /[A-Za-z가-힣]/

/**
 * What the line would still have to say after its cuts. Japanese may close up, other words keep their spaces.
 */
const unsaid = (text: string, cuts: T.Cut[]): string => {
  let rest = text
  for (const { utext = '', recap } of cuts) {
    if (recap) continue
    rest = (WORDS_APART.test(utext) ? rest : rest.replace(/\s/g, '')).trim()
    // A cut has to begin what is left, so a skipped, repeated or swapped word ends the walk here.
    // The text returned is not empty and shows up in the failed test.
    if (!rest.startsWith(utext)) return `${rest}, not ${utext}`
    rest = rest.slice(utext.length)
  }
  return rest.trim()
}

const check = (plan: T.Plan): void => {
  const { cuts, events, lines } = plan
  // The style is left out, so its numbers are not checked.
  expect(numbersIn({ ...plan, style: null }).filter((n) => !Number.isFinite(n))).toEqual([])
  expect(cuts.map(({ index }) => index)).toEqual([...cuts.keys()])
  // Before the first cut there is nothing, and a comparison with undefined is false, so the first
  // one passes. Equal starts are allowed.
  expect(cuts.filter(({ start }, i) => start < cuts[i - 1]?.start)).toEqual([])
  expect(events.filter(({ t }, i) => t < events[i - 1]?.t)).toEqual([])

  const keys = new Set(events.map(({ type }) => `fx ${type}`))
  for (const cut of cuts) {
    for (const group of ['layout', 'enter', 'exit', 'hold', 'treat', 'bg', 'cam'] as const) {
      keys.add(`${group} ${cut[group]}`)
    }
    for (const { id } of cut.decor) keys.add(`decor ${id}`)
    if (cut.trans) keys.add(`trans ${cut.trans}`)
  }
  const unknown = [...keys].filter((key) => {
    // The key is parted at the space, so the name of a recipe must not contain one.
    const [group, name] = key.split(' ') as [T.Group, string]
    return !T.entryOf(group, name)
  })
  expect(unknown).toEqual([])

  for (const { index, text, interlude } of lines) {
    if (interlude) continue
    const shown = cutsOf(plan, index)
    expect(unsaid(text, shown)).toBe('')
    // Entrance and exit together may take 92% of a cut; the tiny addition only absorbs rounding.
    expect(shown.filter(({ inDur, outDur, dur }) => inDur + outDur > 0.92 * dur + 1e-9)).toEqual([])
  }
}

const modes = Object.entries(MODES)

describe('a plan repeats, is in order and says every word', { timeout: 60_000 }, () => {
  const songs = Object.values(SONGS)

  it.each(modes)('200 seeds, %s', (_mode, switches) => {
    for (let seed = 0; seed < 200; seed++) {
      const given = { lyrics: songs[seed % songs.length], title: seed % 2 ? '題' : '' }
      const project = projectOf({ ...given, seed, fx: { density: (seed % 11) / 10 }, ...switches })
      const plan = T.plan(project)
      check(plan)
      expect(T.plan(project)).toEqual(plan)
    }
  })

  it.each(modes)('512 lines, %s', (_mode, switches) => {
    check(T.plan(projectOf({ lyrics: LONG_SONG, ...switches })))
  })
})
