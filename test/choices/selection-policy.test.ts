/*
 * Checks which entries, styles and fonts a random pick may use under given switches. The setup
 * registers layouts from several sources and adds styles, then markEntries works out the marks
 * that randomOk, isExtra and isWa are tested on. The table covers the decision itself, the later
 * tests the marks and the defaults of the sets. The order of the setup matters, since one layout
 * is registered after the marking on purpose.
 */
import { beforeAll, expect, it, test } from 'vitest'
import { isExtra, isWa, markEntries, type PolicyGroup, randomOk, setOf, setOn } from '../../src/choices'
import type { LayoutEntry } from '../../src/contract'
import { entryOf, register, registerCore } from '../../src/registry'
import { addStyles, STYLES } from '../../src/styles'

const layout = (more: Partial<LayoutEntry> = {}) => ({ name: 'x', ...more }) as LayoutEntry

beforeAll(() => {
  registerCore('layout', { center: layout(), title: layout({ special: true }) })
  register('layout', 'genkou', layout(), 'layoutsA')
  // 'layoutsC' makes a layout an extra, which needs the extra switch, whereas 'genkou' from
  // 'layoutsA' is allowed without it.
  register('layout', 'later', layout(), 'layoutsC')
  register('layout', 'ema', layout(), 'layoutsC')
  register('layout', 'cover', layout({ special: true }), 'layoutsC')
  register('layout', 'hrDoor', layout(), 'horror')
  // The entry names its own set, and that counts above the source: hrGuest follows the horror
  // switch and ignores extra.
  register('layout', 'hrGuest', layout({ set: 'horror' }), 'layoutsC')
  register('layout', 'tyGrid', layout(), 'typo')
  addStyles({
    sakura: { ...STYLES.noir },
    vapor: { ...STYLES.noir },
    hrCurse: { ...STYLES.noir, set: 'horror' },
  })
  markEntries()
  // Comes after markEntries, so it gets no marks; the table expects it to be allowed even with wa,
  // typo and kinetic off.
  register('layout', 'svHouse', layout(), 'sorvane')
})

it.each<[PolicyGroup, string, Parameters<typeof randomOk>[0], boolean]>([
  ['layout', 'center', {}, true],
  ['layout', 'genkou', {}, true],
  ['layout', 'genkou', { wa: false }, false],
  ['layout', 'later', {}, false],
  ['layout', 'later', { extra: true }, true],
  ['layout', 'ema', { extra: true }, true],
  ['layout', 'ema', { extra: true, wa: false }, false],
  ['layout', 'tyGrid', {}, true],
  ['layout', 'tyGrid', { typo: false }, false],
  ['layout', 'hrDoor', { extra: true }, false],
  ['layout', 'hrDoor', { horror: true }, true],
  ['layout', 'hrGuest', { extra: true }, false],
  ['layout', 'hrGuest', { horror: true, extra: false }, true],
  ['layout', 'svHouse', { wa: false, typo: false, kinetic: false }, true],
  ['layout', 'missing', { extra: true }, false],
  ['layout', 'constructor', { extra: true }, false],
  ['style', 'noir', {}, true],
  ['style', 'vapor', {}, false],
  ['style', 'sakura', { extra: true, wa: false }, false],
  ['style', 'hrCurse', { extra: true }, false],
  ['style', 'hrCurse', { horror: true }, true],
  ['font', 'gothic_black', {}, true],
  ['font', 'klee', {}, false],
  ['font', 'klee', { extra: true }, true],
  ['toString' as PolicyGroup, 'center', {}, false],
])('random picks may use %s %s with %j: %s', (group, key, switches, ok) => {
  // The rows 'constructor' and 'toString' are names that plain objects inherit. A lookup that does
  // not check for own keys would find something there and wrongly allow the pick.
  expect(randomOk(switches, group, key)).toBe(ok)
})

test('marks are there to be shown', () => {
  // hrDoor belongs to a set and so is no extra; an unknown key gives false instead of throwing.
  expect([isExtra('layout', 'later'), isExtra('layout', 'hrDoor'), isExtra('layout', 'missing')]).toEqual([
    true,
    false,
    false,
  ])
  expect([isWa('layout', 'ema'), isWa('layout', 'center'), isWa('style', 'sakura')]).toEqual([
    true,
    false,
    true,
  ])
  expect([setOf('layout', 'hrDoor'), setOf('layout', 'later'), setOf('font', 'x')]).toEqual([
    'horror',
    null,
    null,
  ])
  // A special layout is not marked, although 'later' from the same source is.
  expect(entryOf('layout', 'cover')?.extra).toBeUndefined()
})

test('sets have their own defaults', () => {
  // With no switch given, horror is off and typo is on.
  expect([setOn({}, 'horror'), setOn({}, 'typo'), setOn({ kinetic: false }, 'kinetic')]).toEqual([
    false,
    true,
    false,
  ])
  // 'wa' is a switch but not a set, so turning it on has no effect here; the cast only gets it
  // past the type check.
  expect(setOn({ wa: true }, 'wa' as 'typo')).toBe(false)
})
