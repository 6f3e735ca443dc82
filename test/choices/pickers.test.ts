/*
 * Checks the weighted pickers mostly by the odds they hand to the generator, not by what they
 * return. A test registers a few made-up entries in a registry emptied beforehand, calls a picker
 * with a listening generator, and compares the weights, chance and number of draws that were
 * heard. Entries must be registered before `enabled()` is called, since it reads the keys listed
 * at that moment. Where the order of random values matters, real seeded generators are replayed
 * side by side instead.
 */
import { beforeEach, describe, expect, it, test } from 'vitest'
import {
  decorParams,
  type Enabled,
  type Picked,
  pickBg,
  pickCam,
  pickDecor,
  pickEnter,
  pickExit,
  pickFx,
  pickHold,
  pickLayout,
  pickTrans,
  pickTreat,
} from '../../src/choices'
import type { FxSettings, Group, Groups, Rng, StylePack } from '../../src/contract'
import { rng } from '../../src/core'
import { GROUP_KEYS, order, registerCore, registry } from '../../src/registry'

/**
 * Registers bare entries under their own keys. The table's fields are spread last, so a test's own
 * `fits` replaces the one that accepts everything.
 */
const entries = <G extends Group>(group: G, table: Record<string, Partial<Groups[G]>>) =>
  registerCore(
    group,
    Object.fromEntries(
      Object.entries(table).map(([key, entry]) => [key, { name: key, fits: () => true, ...entry }]),
    ) as unknown as Record<string, Groups[G]>,
  )

// The registry is shared by the whole module, so it is emptied in place; entries left by one test
// would otherwise turn up in the weights of the next.
beforeEach(() => {
  for (const group of GROUP_KEYS) {
    order(group).length = 0
    for (const key of Object.keys(registry(group))) delete registry(group)[key]
  }
})

/** All on. */
const enabled = (): Enabled =>
  Object.fromEntries(
    GROUP_KEYS.map((group) => [group, Object.fromEntries(order(group).map((key) => [key, true]))]),
  ) as Enabled

/**
 * A bias given for a group replaces that group's empty one, and the rest stay empty, so entries
 * fall back on their own weights.
 */
const style = (bias: Partial<StylePack['bias']> = {}, decor = {}): StylePack =>
  ({ bias: { layout: {}, enter: {}, exit: {}, ...bias }, decor }) as StylePack

const fx = { motion: 0.5, glitch: 0.5, decor: 0.5, bgSwitch: 0.5 } as FxSettings

/**
 * A past cut for the histories. Keys not given stay empty and so match no entry.
 */
const cut = (picked: Partial<Picked>): Picked => ({
  layout: '',
  enter: '',
  exit: '',
  hold: '',
  treat: '',
  cam: '',
  trans: null,
  decor: [],
  ...picked,
})

/** A generator that takes the first of everything and notes what it was asked. */
const listener = (passes = true) => {
  // `draws` counts calls of `chance` and `wpick` alone; plain calls and `range` pass through to
  // the seeded source unnoticed.
  const heard: { weights: Record<string, number>; chance?: number; draws: number } = { weights: {}, draws: 0 }
  const source = rng(1)
  const ear: Rng = Object.assign(() => source(), source, {
    chance: (p: number) => {
      heard.draws++
      // Rounded to six places, so that products of factors can be compared exactly, without
      // floating-point remainders.
      heard.chance = Math.round(p * 1e6) / 1e6
      return passes
    },
    wpick: <K>(pairs: readonly (readonly [K, number])[]) => {
      heard.draws++
      // Each pick overwrites the weights of the one before, so after several picks the last one's
      // are seen.
      heard.weights = Object.fromEntries(pairs.map(([key, w]) => [key, Math.round(w * 1e6) / 1e6]))
      // The first key is taken even if it weighs 0. The list must not be empty, or this throws.
      return pairs[0][0]
    },
  })
  return { ear, heard }
}

/** What each key weighed in a pick. */
const weights = (pick: (rng: Rng) => unknown) => {
  // The listener lets every `chance` pass, so that a picker with a gate gets as far as weighing.
  const { ear, heard } = listener()
  pick(ear)
  return heard.weights
}

describe('layouts', () => {
  const layoutWeights = (
    { st = style(), n = 5, dur = 1, history = [] as Picked[], flags = [] as string[] } = {},
    on = enabled(),
  ) =>
    weights((ear) =>
      pickLayout(
        ear,
        st,
        on,
        n,
        dur,
        history,
        flags.includes('emph'),
        flags.includes('recap'),
        flags.includes('tall'),
      ),
    )

  test('weigh what the style says, else what they say themselves, 0 included', () => {
    entries('layout', { a: { w: 0.5 }, b: { w: 0.5 }, c: { w: 3 }, d: {} })
    // The style's 0 for c holds against the entry's own 3, so 0 must not be treated as unset. With
    // neither, d weighs 1.
    expect(layoutWeights({ st: style({ layout: { a: 2, c: 0 } }) })).toEqual({ a: 2, b: 0.5, c: 0, d: 1 })
  })

  test('are left out when they do not fit, are off or are not listed', () => {
    entries('layout', { long: { fits: (n) => n > 9 }, off: {}, unlisted: {}, on: {} })
    expect(layoutWeights({}, { ...enabled(), layout: { long: true, off: false, on: true } })).toEqual({
      on: 1,
    })
  })

  test('answer to the cut', () => {
    entries('layout', {
      center: {},
      type: {},
      narrow: { portrait: 0, emph: 0 },
      loud: { portrait: 2, emph: 3 },
    })
    // A `portrait` of 0 rules narrow out here, whereas its `emph` of 0 in the next case leaves it
    // at 1.
    expect(layoutWeights({ flags: ['tall'] })).toEqual({ center: 1.2, type: 0.8, narrow: 0, loud: 2 })
    expect(layoutWeights({ flags: ['emph'] })).toEqual({ center: 2, type: 1, narrow: 1, loud: 3 })
    expect(layoutWeights({ flags: ['recap'] })).toEqual({ center: 1.8, type: 1.8, narrow: 1, loud: 1 })
    expect(layoutWeights({ dur: 0.4 })).toEqual({ center: 1.4, type: 0.3, narrow: 1, loud: 1 })
  })

  test('come back more rarely the sooner and the oftener they were used', () => {
    entries('layout', { a: {}, b: {}, c: {} })
    const used = (keys: string) => [...keys].map((layout) => cut({ layout }))
    // The newest cut is last. The figures fit a factor of 0.2 for each of the two latest cuts and
    // 0.6 for each of the four before: a gets 0.2 × 0.2 = 0.04, b 0.6 ** 4 = 0.1296, and c,
    // seventh from the end, is free again.
    expect(layoutWeights({ history: used('cbbbbaa') })).toEqual({ a: 0.04, b: 0.1296, c: 1 })
    // Both kinds of factor together: 0.04 × 0.1296 = 0.005184.
    expect(layoutWeights({ history: used('aaaaaa') }).a).toBe(0.005184)
  })
})

test('entrances suit the layout, the length and the emphasis', () => {
  entries('layout', { huge: { enterBias: { slow: 9 } }, own: { enterBias: { slow: 9 } } })
  entries('enter', { cut: {}, type: {}, zoom: {}, slow: { minDur: 0.8, maxChars: 10 } })
  const on = (layout: string, dur: number, emph: boolean, n: number) =>
    weights((ear) => pickEnter(ear, style(), enabled(), layout, dur, [], emph, n))
  expect(on('own', 1, false, 5)).toEqual({ cut: 0.5, type: 1, zoom: 1, slow: 9 })
  // The same `enterBias` that gives slow 9 under own has no effect under huge.
  expect(on('huge', 1, true, 5)).toEqual({ cut: 0.5, type: 0.2, zoom: 2.7, slow: 1 })
  // No layout called none is registered, so no bias applies. Here slow misses both its limits,
  // with 0.4 below `minDur` and 20 above `maxChars`, yet it keeps a small weight rather than being
  // left out.
  expect(on('none', 0.4, false, 20)).toEqual({ cut: 0.9, type: 0.075, zoom: 1.8, slow: 0.03 })
})

test('exits: short cuts and the inside of a line mostly just cut', () => {
  entries('exit', { cut: {}, fall: {}, slow: { minDur: 2 } })
  const on = (layout: string, dur: number, last: boolean) =>
    weights((ear) => pickExit(ear, style(), enabled(), layout, dur, last, []))
  expect(on('center', 1, true)).toEqual({ cut: 1.2, fall: 1, slow: 0.15 })
  expect(on('ring', 3, false)).toEqual({ cut: 2.2, fall: 0.3, slow: 1 })
  // Being short scales both others by 0.4: fall goes from 1 to 0.4, and slow, already at 0.15 for
  // missing its `minDur`, to 0.06.
  expect(on('center', 0.4, true)).toEqual({ cut: 4, fall: 0.4, slow: 0.06 })
})

test('holds follow the strengths and no style', () => {
  entries('hold', {
    still: { w: 7 },
    glitchtick: { tags: ['glitch'] },
    plain: {},
    nervous: { w: 2, tags: ['glitch'] },
  })
  const on = (glitch: number) =>
    weights((ear) => pickHold(ear, enabled(), { ...fx, glitch }, [cut({ hold: 'plain' })]))
  // The 7 of still is not used: it weighs 1. At glitch 0.5 nervous gets 2 × 0.9 = 1.8.
  expect(on(0.5)).toEqual({ still: 1, glitchtick: 0.405, plain: 0.16, nervous: 1.8 })
  expect(on(0).glitchtick).toBe(0)
})

describe('accents', () => {
  // Runs after the outer hook, hence into an empty registry.
  beforeEach(() =>
    entries('decor', {
      far: { layer: 'back' },
      quiet: { layer: 'back', subtle: true, w: 1 },
      near: { layer: 'front', w: 3 },
    }),
  )

  test('weigh half their own, or what the style says; recent ones a third of it', () => {
    const history = [cut({ decor: ['near'] }), cut({ decor: ['quiet'] }), cut({})]
    const pick = (ear: Rng) =>
      pickDecor(ear, style({}, { far: 0 }), enabled(), { ...fx, decor: 1 }, 'x', history).length
    const first = listener()
    // With a second accent, the weights of its pick would replace those checked below.
    first.ear.range = () => 0.4 // one accent
    pick(first.ear)
    // Half of near's 3 is 1.5: it was used three cuts ago and is no longer held back. Half of
    // quiet's 1 is 0.5, and its use two cuts ago brings that to 0.175.
    expect(first.heard.weights).toEqual({ far: 0, quiet: 0.175, near: 1.5 })
  })

  test('are up to three, each once, drawn one after the other', () => {
    const seen = new Set<number>()
    for (let seed = 0; seed < 200; seed++) {
      const list = pickDecor(rng(seed), style(), enabled(), { ...fx, decor: 1 }, 'x')
      expect(new Set(list.map(({ id }) => id)).size).toBe(list.length)
      seen.add(list.length)

      // Replays the start of the pick: one value for the number of accents, one for the choice of
      // the first. Its parameters must come next, before a second accent is chosen.
      const again = rng(seed)
      again.range(0, 1)
      again()
      expect(list[0]).toEqual(decorParams(again, list[0].id))
    }
    expect([...seen].sort()).toEqual([1, 2, 3])
  })

  test('behind busy layouts are quiet ones only', () => {
    entries('layout', { full: { busy: true } })
    const ids = Array.from({ length: 50 }, (_, seed) =>
      pickDecor(rng(seed), style(), enabled(), { ...fx, decor: 1 }, 'full').map(({ id }) => id),
    )
    // Being in front is enough for near, which is not marked `subtle`; far, at the back and not
    // subtle, is kept out.
    expect(new Set(ids.flat())).toEqual(new Set(['quiet', 'near']))
  })

  // One value is spent even at strength 0, so what is drawn afterwards does not shift when accents
  // are turned off.
  test('draw their number also when there are none', () => {
    const one = rng(5)
    expect(pickDecor(one, style(), enabled(), { ...fx, decor: 0 }, 'x')).toEqual([])
    const other = rng(5)
    other()
    expect(one()).toBe(other())
  })
})

test('an accent’s choices are drawn in the order that stored songs rely on', () => {
  // Pins the whole result for one seed. A draw added, removed or swapped in `decorParams` would
  // change the values that follow it.
  expect(decorParams(rng(7), 'sparks')).toEqual({
    id: 'sparks',
    seed: 508141799,
    n: 7,
    right: false,
    low: true,
    accent: false,
    corner: false,
    big: false,
    mode: 'index',
    from: 7,
    to: 858,
    v: 0,
    r: 0.32589487126097083,
  })
})

test('treatments go with what the layout allows', () => {
  entries('treat', { none: {}, wild: {}, mild: { safe: true } })
  // One listener serves all three picks, so the count of 0 has to be checked before the second
  // one.
  const { ear, heard } = listener()
  const pick = (treat?: false | 'safe', emph = false) =>
    pickTreat(ear, style(), enabled(), fx, { treat }, emph, [])
  expect(pick(false)).toBe('none')
  expect(heard.draws).toBe(0)
  expect(pick('safe', true)).toBe('mild')
  expect(heard.chance).toBe(0.54)
  pick()
  // The entry none is not weighed among the others.
  expect(heard.weights).toEqual({ wild: 1, mild: 1 })
})

test('backgrounds of the last three lines rest', () => {
  entries('bg', { none: {}, a: {}, b: {}, c: { w: 2 } })
  const pick = (ear: Rng) => pickBg(ear, style({ bg: { b: 3 } }), enabled(), fx, ['c', 'b', 'none', 'a'])
  // Four lines back, c keeps its full 2. The two used within the last three get a quarter: a 0.25,
  // b 3 × 0.25 = 0.75.
  expect(weights(pick)).toEqual({ a: 0.25, b: 0.75, c: 2 })
})

test('strong camera moves need motion, and layouts may refuse all but the push', () => {
  entries('cam', { push: { w: 5 }, roll: { strong: true }, pan: {} })
  const on = (emph: boolean, cam?: false) =>
    weights((ear) => pickCam(ear, style(), enabled(), fx, { cam }, emph, []))
  expect(on(false)).toEqual({ push: 5, roll: 0.7, pan: 1 })
  // Refusal takes pan from 1 to 0.05, while push keeps its 5.
  expect(on(true, false)).toEqual({ push: 5, roll: 0.065, pan: 0.05 })
})

test('screen effects: edge by default, middle by wish, never the built-in', () => {
  entries('fx', {
    chroma: { builtin: true },
    tear: { glitchy: true },
    ray: { edge: false, mid: true },
    dust: { mid: true },
  })
  const on = (kind: 'edge' | 'mid') =>
    weights((ear) => pickFx(ear, style(), enabled(), fx, false, ['tear', 'x', 'y', 'dust'], kind))
  // Last used four picks ago, tear is at full weight again, while dust, the latest, drops to 0.2.
  // An entry that says nothing of `edge` counts as fit for it.
  expect(on('edge')).toEqual({ tear: 1, dust: 0.2 })
  expect(on('mid')).toEqual({ ray: 1, dust: 0.2 })
})

// Nothing is registered here, so these keys are the pickers' own fallbacks. A count of 1 is a gate
// asked before the choices are looked at; `wpick` would have thrown on an empty list.
it.each<[string, string | null, number, (rng: Rng, on: Enabled) => unknown]>([
  ['layout', 'center', 0, (ear, on) => pickLayout(ear, style(), on, 5, 1, [], false, false, false)],
  ['enter', 'cut', 0, (ear, on) => pickEnter(ear, style(), on, 'center', 1, [], false, 5)],
  ['exit', 'cut', 0, (ear, on) => pickExit(ear, style(), on, 'center', 1, false, [])],
  ['hold', 'still', 0, (ear, on) => pickHold(ear, on, fx, [])],
  ['treat', 'none', 1, (ear, on) => pickTreat(ear, style(), on, fx, undefined, false, [])],
  ['bg', 'none', 1, (ear, on) => pickBg(ear, style(), on, fx, [])],
  ['cam', 'push', 0, (ear, on) => pickCam(ear, style(), on, fx, undefined, false, [])],
  ['trans', null, 0, (ear, on) => pickTrans(ear, style(), on, fx, false, [])],
  ['fx', null, 1, (ear, on) => pickFx(ear, style(), on, fx, false, [], 'edge')],
])('with no %s to choose from, the pick is %s after %i draws', (_, key, draws, pick) => {
  const { ear, heard } = listener()
  expect(pick(ear, enabled())).toBe(key)
  expect(heard.draws).toBe(draws)
})

test('a gate that stays shut ends the pick', () => {
  entries('trans', { wipe: {} })
  const { ear, heard } = listener(false)
  expect(pickTrans(ear, style(), enabled(), fx, true, [])).toBeNull()
  // The single draw is the gate itself: wipe was available, but was never weighed.
  expect(heard).toMatchObject({ draws: 1, chance: 0.29 })
})
