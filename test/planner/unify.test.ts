/*
 * Tests how a song is given one consistent look, first on the unifier alone and then through whole
 * plans. The unifier remembers what it answered, so the order of calls within a test matters and
 * each case builds a new one. Chance is replaced by a generator that always fails or always
 * succeeds, while the plan tests use real seeds.
 */
import { expect, it, test } from 'vitest'
import * as T from '../../src'
import { cutsOf, projectOf, timed } from './songs'

/**
 * The off argument names one recipe per group to disable: { exit: 'slideOutR' } takes that exit
 * away from the unifier.
 */
const unifierOf = (lyrics: string, off: Partial<Record<T.Group, string>> = {}) => {
  const en = Object.fromEntries(
    T.GROUP_KEYS.map((group) => [group, { [off[group] ?? '']: false }]),
  ) as T.Enabled
  return T.makeUnify(T.parseLyrics(lyrics).lines, {
    st: T.resolveStyle({}),
    en,
    fx: T.DEFAULT_FX,
    history: [],
    lang: 'ja',
  })
}

/** A generator whose chances all fail, or all succeed; it picks the first. */
const always = (luck: boolean): T.Rng =>
  Object.assign(() => 0, {
    pick: <V>(list: readonly V[]) => list[0],
    wpick: <V>(pairs: readonly (readonly [V, number])[]) => pairs[0][0],
    chance: () => luck,
    range: (lo: number) => lo,
    int: (lo: number) => lo,
  })

const cut = { rng: always(false), kime: false, emph: false, nn: 6, dur: 1, portrait: false }

// In the first case the marked line wins although あい comes back. In the second, あ、い counts as a
// return of あい despite the comma, while かき opens a section but never returns.
test.each([
  ['marked lines land hard', 'あい\nうえ!\nあい', [1]],
  ['else what opens a section and comes back', 'あい\nうえ\n\nあ、い\n\nかき', [0, 2]],
  ['no line of one letter', 'あ\nうえ\n\nあ', []],
  ['nothing in a song without refrain', 'あい\nうえ', []],
])('%s', (_what, lyrics, kime) => {
  expect([...unifierOf(lyrics).kime]).toEqual(kime)
})

test('sections begin after a gap, and with an interlude and after it', () => {
  const { sectionStart } = unifierOf('あい\nうえ\n\nかき\n[間奏]\nくけ\nこさ')
  expect([0, 1, 2, 3, 4, 5].map(sectionStart)).toEqual([true, false, true, true, true, false])
})

test('directions alternate where both ways are open', () => {
  // The same exit is requested three times; the answer swaps sides only if the opposite direction
  // is enabled.
  const moves = (unify: T.Unifier) => [0, 0, 0].map((i) => unify.exit(i, 'slideOutL', cut))
  expect(moves(unifierOf('あい'))).toEqual(['slideOutL', 'slideOutR', 'slideOutL'])
  expect(moves(unifierOf('あい', { exit: 'slideOutR' }))).toEqual(['slideOutL', 'slideOutL', 'slideOutL'])
})

test('a section comes back to its first picks; the next one starts afresh', () => {
  const unify = unifierOf('あい\n\nうえ')
  const lucky = { ...cut, rng: always(true) }
  const holds = ['drift', 'wave', 'still'].map((hold) => unify.hold(0, hold, lucky))
  expect([...holds, unify.hold(1, 'wave', lucky)]).toEqual(['drift', 'drift', 'drift', 'wave'])
})

test('a second strong move in a row is calmed, unless the cut is emphasised', () => {
  const unify = unifierOf('あい')
  // This call must come first, because the second answer depends on the strong move remembered
  // here.
  const first = unify.enter(0, 'zoom', { ...cut, emph: true }, 'center')
  const second = unify.enter(0, 'spin', cut, 'center')
  expect(first).toBe('zoom')
  expect(second).not.toBe('spin')
})

it('shows a line that comes back as it was the first time', () => {
  const refrain = '夜明けの色を覚えてる'
  const song = timed(['朝が来る', 0, 3], [refrain, 3, 7], ['ほどけた声', 7, 9], [refrain, 9, 13])
  // Only these fields must agree between the two refrains; times and the ways in and out may
  // differ.
  const look = ({ text, layout, params, hold, decor, treat, cam, seed }: T.Cut) => {
    return { text, layout, params, hold, decor, treat, cam, seed }
  }
  // A single seed could agree by luck, so forty are tried.
  for (let seed = 0; seed < 40; seed++) {
    const plan = T.plan(projectOf({ unify: true, seed }), null, song)
    expect(cutsOf(plan, 3).map(look)).toEqual(cutsOf(plan, 1).map(look))
    // The user's override on the repeated line beats the remembered look, and its cuts do not
    // morph either.
    const own = T.plan(projectOf({ unify: true, seed, overrides: { 3: { hold: 'wave' } } }), null, song)
    expect(cutsOf(own, 3).every(({ hold, morph }) => hold === 'wave' && !morph)).toBe(true)
  }
})

it('gives a line that lands hard one big cut', () => {
  const project = projectOf({
    unify: true,
    lyrics: '夜明けの色を覚えてる\nほどけた声が遠くで鳴った!\n朝が来る',
  })
  const plan = T.plan(project)
  expect(cutsOf(plan, 1)).toMatchObject([{ kime: true, emph: true, decor: [], treat: 'none' }])
  expect(cutsOf(plan, 0).some(({ kime }) => kime)).toBe(false)
  // A requested number of cuts takes precedence: the line becomes three cuts, none of them marked
  // kime.
  const counted = T.plan({ ...project, overrides: { 1: { cuts: 3 } } })
  expect(cutsOf(counted, 1).map(({ kime }) => kime)).toEqual([undefined, undefined, undefined])
})
