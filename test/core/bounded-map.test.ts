/*
 * Checks a map that is bounded by number of entries and by total weight, and the caches built on
 * it. The tests read the order of entries, oldest use first, to see what would be dropped next. A
 * long mixed run compares the map with a simple array model after each step. The last test covers
 * freeing, which happens when the host limits or clears a cache, not when a new value pushes one
 * out.
 */
import { expect, it } from 'vitest'
import { cache, caches, h, TessikLruMap } from '../../src/core'

const keys = <V>(map: TessikLruMap<string, V>) => [...map.entries()].map(([key]) => key).join('')

it('drops what was used longest ago; looking without taking is no use', () => {
  const map = new TessikLruMap<string, number>(3)
  for (const [i, key] of ['a', 'b', 'c'].entries()) map.set(key, i)
  // Only get counts as use: it moves 'a' behind 'c', while peek and has leave 'b' the oldest, so
  // setting 'd' drops 'b'.
  expect([map.get('a'), map.peek('b'), map.has('b'), map.get('x')]).toEqual([0, 1, true, undefined])
  map.set('d', 3)
  expect(keys(map)).toBe('cad')
  map.set('c', 9)
  expect([...map.entries()]).toEqual([
    ['a', 0],
    ['d', 3],
    ['c', 9],
  ])
})

it('keeps its weight, and refuses what is too heavy together with the value it replaces', () => {
  const map = new TessikLruMap<string, number>(10, 100, (value) => value)
  map.set('a', 40)
  map.set('b', 50)
  // The old weight has to go before the new one counts: 40 + 60 is exactly 100 and fits, where 40
  // + 50 + 60 would push 'a' out.
  map.set('b', 60)
  expect([keys(map), map.bytes]).toEqual(['ab', 100])
  map.set('c', 1)
  expect([keys(map), map.bytes]).toEqual(['bc', 61])
  // 101 is above the limit by itself, so it is not stored, and the old 'b' goes too rather than
  // staying as an outdated value.
  map.set('b', 101)
  expect([keys(map), map.bytes]).toEqual(['c', 1])
  expect([map.delete('c'), map.delete('c'), map.bytes, map.size]).toEqual([true, false, 0, 0])
})

it('agrees with a plain list through a long mixed use', () => {
  const map = new TessikLruMap<string, number>(5, 30, (value) => value)
  let model: [string, number][] = []
  const without = (key: string) => model.filter(([k]) => k !== key)
  const weight = () => model.reduce((sum, [, value]) => sum + value, 0)
  for (let i = 0; i < 3000; i++) {
    // Eight keys compete for five places, so entries are often dropped. Values run from 0 to 32,
    // so 31 and 32 meet the refusal above 30.
    const key = 'abcdefgh'[h(i, 1) % 8]
    const value = h(i, 2) % 33
    const held = model.find(([k]) => k === key)
    if (i % 3 === 0) {
      expect(map.get(key)).toBe(held?.[1])
      if (held) model = [...without(key), held]
    } else if (i % 7 === 0) {
      expect(map.delete(key)).toBe(held !== undefined)
      model = without(key)
    } else {
      map.set(key, value)
      model = value > 30 ? without(key) : [...without(key), [key, value]]
      while (model.length > 5 || weight() > 30) model.shift()
    }
    expect([...map.entries()]).toEqual(model)
    expect([map.size, map.bytes]).toEqual([model.length, weight()])
  }
})

it('makes a missing value once', () => {
  const map = new TessikLruMap<string, number>(2)
  let made = 0
  const next = () => made++
  // The first value made is 0, so a held value must be recognised even when it is falsy.
  expect([map.getOrMake('a', next), map.getOrMake('a', next), map.getOrMake('b', next)]).toEqual([0, 0, 1])
})

it('lets the host find, tighten and empty a cache, and frees what leaves between pictures only', () => {
  const freed: number[] = []
  const map = cache<string, number>(
    4,
    100,
    (value) => value,
    (value) => freed.push(value),
  )
  for (const value of [1, 2, 3, 4, 5]) map.set(String(value), value)
  // The fifth value pushed out 1, yet nothing is freed; 1 does not turn up in the later lists
  // either.
  expect(freed).toEqual([])

  const found = [...caches].at(-1)
  // 2 + 3 + 4 + 5 is 14. Dropping 2 leaves 12, dropping 3 leaves 9, which just fits.
  found?.limit(3, 9)
  expect([keys(map), freed]).toEqual(['45', [2, 3]])
  found?.clear()
  expect([map.size, map.bytes, freed]).toEqual([0, 0, [2, 3, 4, 5]])
})
