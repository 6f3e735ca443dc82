/*
 * Checks how scene packs are read, registered as backgrounds and given to the cuts of a plan. One
 * pack is held at a time in state that outlives a test, so it is taken away after each. The
 * helpers build a small sound pack, which the rows then stretch to a limit or spoil.
 */
import { afterEach, expect, test } from 'vitest'
import { readPack } from '../../host/scene-packs/scene-format'
import { setSorvaneScenePack, withScenePacks } from '../../host/scene-packs/scene-packs'
import type { Cut, Plan } from '../../src/contract'
import { defaultProject } from '../../src/planner'
import { BG, BG_ORDER } from '../../src/registry'

const scene = (id: unknown = 'sea', more: object = {}) => ({ id, title: '海', layers: [], ...more })
const pack = (held: unknown = [scene()], more: object = {}) => ({ schemaVersion: 1, scenes: held, ...more })
const scenes = (count: number) => Array.from({ length: count }, (_, i) => scene(`s${i}`))
const registered = () => Object.keys(BG).filter((key) => key.startsWith('ondelImported_'))

/** A pack whose text has exactly this length. */
const sized = (length: number) => {
  // Measured with an empty note; each x then adds one, as it needs no escape in JSON. The length
  // is in string units, not bytes, so the title counts as one.
  const rest = JSON.stringify(pack([scene()], { note: '' })).length
  return pack([scene()], { note: 'x'.repeat(length - rest) })
}

const cyclic: { scenes?: unknown } = pack()
cyclic.scenes = [scene('sea', { layers: [cyclic] })]

afterEach(() => setSorvaneScenePack(null))

// These sit on the limits: 12 scenes, 131072 units, ids of 1 and of 4 + 28 = 32 characters. One
// step more is refused further down.
test.each([
  ['12 scenes', pack(scenes(12)), 12],
  ['the largest size', sized(131072), 1],
  ['ids of one letter and of 32', pack([scene('a'), scene(`b2_-${'x'.repeat(28)}`)]), 2],
])('takes %s', (_, good, count) => {
  setSorvaneScenePack(good)
  expect(registered()).toHaveLength(count)
})

const PACK = 'Invalid Sorvane pack'
const SCENE = 'Invalid Sorvane scene'

type Bad = [what: string, pack: unknown, message: string]

// A fault in the pack as a whole and one in a single scene have messages of their own. One bad
// scene is enough to lose a good one beside it.
test.each<Bad>([
  ['a text', 'pack', PACK],
  ['another version', pack(undefined, { schemaVersion: '1' }), PACK],
  ['no scene', pack([]), PACK],
  ['13 scenes', pack(scenes(13)), PACK],
  ['a unit too much', sized(131073), PACK],
  ['a pack within itself', cyclic, PACK],
  ['a number that is no data', pack([scene()], { seed: 1n }), PACK],
  ['a list of four thousand million layers', pack([scene('sea', { layers: new Array(4e9) })]), PACK],
  ['65 layers', pack([scene('sea', { layers: Array(65).fill({}) })]), SCENE],
  ['layers that are no list', pack([scene('sea', { layers: {} })]), SCENE],
  ['a scene that is none', pack([null]), SCENE],
  ...['Sea', '1a', '', 'a'.repeat(33), 'a b', 'a\n', null].map(
    (id): Bad => [`the id ${id}`, pack([scene(id)]), SCENE],
  ),
  ['a title that is missing after a good scene', pack([scene(), scene('sky', { title: '' })]), SCENE],
])('refuses %s, each time it is sent, and keeps nothing of it', (_, bad, message) => {
  // A good pack is in place first, so the empty list shows that a refusal also removes what was
  // held.
  setSorvaneScenePack(pack([scene('old')]))
  // Sent twice, because a good pack sent again is passed over; a refused one must throw again
  // instead.
  for (const _again of [1, 2]) {
    expect(() => setSorvaneScenePack(bad)).toThrow(message)
    expect(registered()).toEqual([])
  }
})

test('the same pack again changes nothing; another or none takes its place', () => {
  setSorvaneScenePack(pack())
  // The entry is kept to compare: a clone with the same content must leave this very object
  // registered.
  const { ondelImported_sea: entry } = BG
  setSorvaneScenePack(structuredClone(pack()))
  expect(BG.ondelImported_sea).toBe(entry)
  expect(BG_ORDER).not.toContain('ondelImported_sea')
  setSorvaneScenePack(pack([scene('sky')]))
  expect(registered()).toEqual(['ondelImported_sky'])
  setSorvaneScenePack(undefined)
  expect(registered()).toEqual([])
})

const planned = (seed: number, more: object = {}) => {
  const cuts = Array.from({ length: 13 }, (_, i) => ({ line: i - 1, bg: 'own', bgP: {} }) as Cut)
  return withScenePacks(() => ({ cuts }) as Plan)({ ...defaultProject(), seed, ...more }).cuts
}

test('scenes stand behind every third pair of lines, or behind all', () => {
  expect(planned(1).every(({ bg }) => bg === 'own')).toBe(true)

  setSorvaneScenePack(pack(scenes(3)))
  expect(planned(1).flatMap(({ bg, line }) => (bg === 'own' ? [] : [line]))).toEqual([2, 3, 8, 9])
  expect(planned(1, { ondelThemeScenesOnly: true }).every(({ bg }) => bg === 'own')).toBe(true)

  setSorvaneScenePack(pack(scenes(3), { mode: 'only' }))
  const cuts = planned(1)
  expect(new Set(cuts.map(({ bg }) => bg)).size).toBe(3)
  // Six pairs have six seeds but share three scenes, so a scene that returns has another seed.
  expect(new Set(cuts.map(({ bgP }) => bgP.seed)).size).toBe(6)
  expect(cuts[0]).toMatchObject({ bg: cuts[2].bg, bgP: cuts[2].bgP })
})

test('a scene has 2000 particles at most, in all its layers together', () => {
  const field = { type: 'particles', x: 0, y: 0, rotation: 0, opacity: 1, radius: 0.1, width: 1, height: 1 }
  const countsOf = (...counts: number[]) => {
    const snow = { id: 'snow', title: '雪', layers: counts.map((count) => ({ ...field, count })) }
    const [read] = readPack(JSON.stringify(pack([snow]))).scenes
    return read.layers.map((layer) => layer?.count)
  }
  // A sum of exactly 2000 is left as it is, and a count below zero becomes 0.
  expect(countsOf(1500, 500, -9)).toEqual([1500, 500, 0])
  // The result is what 2000, 1000 and 1000 give when halved: the huge count weighs no more than
  // the whole allowance, and the others keep their share.
  expect(countsOf(1e308, 1000, 1000)).toEqual([1000, 500, 500])
})
