/*
 * Builds a small made-up catalogue in the registry, then rolls omakase with hundreds of seeds and
 * checks what holds for the results. The registration runs while the module loads, so it is
 * complete before the first test. Each roll goes from project through omakase with a generator of
 * its own seed, which makes even the checks on shares repeatable. Exact rules are checked roll by
 * roll, odds by share over many rolls.
 */
import { describe, expect, test } from 'vitest'
import { MOODS, type MoodKey, markEntries, omakase, tagCoreEntries } from '../../src/choices'
import type { Group, Groups, MoodTag, Project } from '../../src/contract'
import { rng } from '../../src/core'
import { entryOf, GROUP_KEYS, order, register, registerCore, taggedWith } from '../../src/registry'
import { addStyles, STYLE_ORDER, STYLES } from '../../src/styles'

const entry = <G extends Group>(more: object = {}) => ({ name: 'x', ...more }) as Groups[G]

const CORE: Partial<Record<Group, string>> = {
  layout: 'center type ring tile huge vcols gloss wave labels pill diag',
  enter: 'cut blur type wipe zoom spin pop drop',
  exit: 'cut blur drift fall explode glitch slice',
  hold: 'still jitter drift breathe wave glitchtick',
  treat: 'none',
  bg: 'none',
  fx: 'chroma shake slice',
}
// Each name in a list becomes a core entry of its own, so adding a word here is enough to add one.
for (const [group, keys] of Object.entries(CORE)) {
  for (const key of keys.split(' ')) registerCore(group as Group, { [key]: entry() })
}
registerCore('cam', { push: entry<'cam'>({ tags: ['calm'] }) })
tagCoreEntries()
// Forty entries give the share of decor switched on in a chaos roll enough samples to settle near
// its odds.
for (let i = 0; i < 40; i++) register('decor', `d${i}`, entry<'decor'>(), 'decor')
// Gives the keys horror0 to horror4 and typo0 to typo4; the horror test below asks for horror0 and
// horror4 by name.
for (const set of ['horror', 'typo']) {
  for (let i = 0; i < 5; i++) register('treat', `${set}${i}`, entry<'treat'>(), set)
}
register('treat', 'extra', entry<'treat'>(), 'treattrans')
addStyles({ hrCurse: { ...STYLES.noir, set: 'horror', moods: ['horror'] } })
markEntries()

test('core entries carry the moods that list them, each once', () => {
  // The tags were already given once at load. The exact lists below would show doubles if a second
  // call added them again; push brought its 'calm' along itself and must still have just one.
  tagCoreEntries()
  expect(entryOf('layout', 'type')?.tags).toEqual(['calm', 'editorial', 'horror'])
  expect(entryOf('hold', 'jitter')?.tags).toEqual(['glitch', 'pop'])
  expect(entryOf('cam', 'push')?.tags).toEqual(['calm'])
  expect(taggedWith('fx', 'pop')).toEqual(['chroma', 'shake'])
})

const project = (more: Partial<Project> = {}): Project =>
  ({
    mood: null,
    style: 'noir',
    fx: { density: 0.1, koma: 3 },
    colors: { enabled: true, bg: '#123456', mode: 'harmony' },
    overrides: { 1: { lock: true, seed: 4 }, 2: { seed: 5 } },
    ...more,
  }) as Project

/**
 * Seeds run from 0 to times - 1, and each roll gets a fresh project, so no roll can affect the
 * next.
 */
const rolls = (more: Partial<Project> = {}, times = 400) =>
  Array.from({ length: times }, (_, seed) => omakase(project(more), rng(seed)))

/**
 * An empty list gives 0 / 0, which is NaN and fails the comparisons made with it, so a filter that
 * finds nothing cannot pass unnoticed.
 */
const share = <T>(list: T[], is: (item: T) => boolean) => list.filter(is).length / list.length

describe('every roll', () => {
  // 800 rolls: half start without a mood, half from 'pop' and 'paper' with horror switched on, so
  // the checks below must hold in both cases.
  const all = [...rolls(), ...rolls({ horror: true, mood: 'pop', style: 'paper' })]

  test('is repeatable and changes nothing', () => {
    const given = project()
    // A deep copy, so that a change inside fx, colors or overrides would show up too.
    const before = structuredClone(given)
    expect(omakase(given, rng(9))).toEqual(omakase(project(), rng(9)))
    expect(given).toEqual(before)
  })

  test('keeps within its mood', () => {
    for (const { mood, fx, style } of all) {
      const { fx: ranges, koma } = MOODS[mood as MoodKey]
      for (const [name, [low, high]] of Object.entries(ranges)) {
        const value = fx[name as keyof typeof ranges] as number
        expect(value).toBeGreaterThanOrEqual(low)
        expect(value).toBeLessThanOrEqual(high)
        // Values must already be rounded to two decimals: 0.127 would become 0.13 here and no
        // longer be equal.
        expect(value).toBe(Number(value.toFixed(2)))
      }
      expect(koma).toContain(fx.koma)
      expect(fx.onTwos).toBe(fx.koma !== 0)
      expect(STYLE_ORDER).toContain(style)
    }
    const calm = all.filter(({ mood }) => mood === 'calm')
    // The mood's own styles are favoured, not compulsory, so only a lower bound on their share is
    // checked.
    expect(share(calm, ({ style }) => !!MOODS.calm.styles?.includes(style))).toBeGreaterThan(0.72)
  })

  test('leaves a plain way to show a line, and enough to choose from', () => {
    for (const { mood, enabled } of all) {
      const { enter, exit, hold, treat, bg, cam, layout, decor } = enabled as Record<
        Group,
        Record<string, boolean>
      >
      // These six keys are the plain choice of their groups. A missing key would be undefined and
      // fail as well.
      expect([enter.cut, exit.cut, hold.still, treat.none, bg.none, cam.push]).toEqual(Array(6).fill(true))
      // toBe(false) asks for the key to be listed and off; leaving it out would not do.
      for (const key of MOODS[mood as MoodKey].noHold ?? []) expect(hold[key]).toBe(false)
      const on = (group: Record<string, boolean>) => Object.values(group).filter(Boolean).length
      expect(on(layout)).toBeGreaterThanOrEqual(6)
      expect(on(decor)).toBeGreaterThanOrEqual(6)
      // Moods other than chaos must switch on each layout tagged for them; chaos is let off this
      // rule.
      if (mood !== 'chaos') {
        for (const key of taggedWith('layout', mood as MoodTag)) expect(layout[key]).toBe(true)
      }
    }
    // Pools the switches of all decor entries over all chaos rolls. With one digit, toBeCloseTo
    // allows less than 0.05 either way, so 0.75 to 0.85 passes.
    const chaos = all.flatMap(({ mood, enabled }) =>
      mood === 'chaos' ? Object.values(enabled.decor ?? {}) : [],
    )
    expect(share(chaos, Boolean)).toBeCloseTo(0.8, 1)
  })

  test('keeps locked lines and drops other choices', () => {
    for (const { overrides, colors, seed } of all) {
      expect(overrides).toEqual({ 1: { lock: true, seed: 4 } })
      expect(colors).toMatchObject({ enabled: false, accentOn: 'accent' in colors })
      // The given colours have the mode 'harmony', so this fails if a roll sets an accent but
      // carries the old mode along.
      if (colors.accentOn) expect(colors).not.toHaveProperty('mode')
      expect(Number.isInteger(seed)).toBe(true)
    }
    expect(share(all, ({ colors }) => !!colors.accentOn)).toBeCloseTo(0.38, 1)
  })
})

test('never the same mood or style twice in a row', () => {
  for (const mood of Object.keys(MOODS)) {
    // Horror is not switched on in these rolls; the next test shows that with it on, 'horror' may
    // follow itself.
    for (const roll of rolls({ mood, style: 'mint' }, 60)) {
      expect(roll.mood).not.toBe(mood)
      expect(roll.style).not.toBe('mint')
    }
  }
})

test('horror comes with its set, and then mostly', () => {
  for (const { mood, style, enabled } of rolls()) {
    expect([mood, style]).not.toContain('horror')
    expect(style).not.toBe('hrCurse')
    expect(enabled.treat).toMatchObject({ horror0: false, horror4: false })
    // 'extra' was registered under 'treattrans' and must be absent altogether, while the horror
    // entries are listed as false.
    expect(enabled.treat).not.toHaveProperty('extra')
  }
  const scary = rolls({ horror: true, mood: 'horror' })
  // These rolls start from 'horror' and still land on it about 55 times in 100, so here the ban on
  // repeating a mood does not apply.
  expect(share(scary, ({ mood }) => mood === 'horror')).toBeCloseTo(0.55, 1)
  for (const { mood, enabled, style } of scary) {
    // Even with horror switched on, a roll of another mood must keep the set's entries and style
    // out.
    if (mood === 'horror') continue
    expect(enabled.treat).toMatchObject({ horror0: false, horror4: false })
    expect(style).not.toBe('hrCurse')
  }
  const horrors = scary.filter(({ mood }) => mood === 'horror')
  expect(horrors.some(({ style }) => style === 'hrCurse')).toBe(true)
  expect(horrors.some(({ enabled }) => enabled.treat?.horror0)).toBe(true)
})

test('a group with few entries has them all on', () => {
  for (const { enabled } of rolls({}, 50))
    expect(enabled.fx).toEqual({ chroma: true, shake: true, slice: true })
  // Nothing is registered here for 'trans', the one group that may be empty.
  expect(GROUP_KEYS.every((group) => order(group).length || group === 'trans')).toBe(true)
})
