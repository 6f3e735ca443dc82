/*
 * Checks the seeded generator in three ways: each kind of draw advances it by exactly one step,
 * its sequence depends on the seed alone, and results come up as often as their weights say. The
 * step rule matters because draws share one sequence, so a draw that took more or fewer steps
 * would shift all that follow. The last test is about types.
 */
import { expect, it } from 'vitest'
import { type Rng, rng } from '../../src/core'

/**
 * Includes draws with a settled outcome, such as a pick of one or a certain chance, where skipping
 * the step would be tempting.
 */
const draws: [string, (g: Rng) => unknown][] = [
  ['a plain call', (g) => g()],
  ['pick', (g) => g.pick(['a', 'b', 'c'])],
  ['pick of one', (g) => g.pick(['a'])],
  [
    'wpick',
    (g) =>
      g.wpick([
        ['a', 1],
        ['b', 5],
      ]),
  ],
  [
    'wpick without weight',
    (g) =>
      g.wpick([
        ['a', 0],
        ['b', 0],
      ]),
  ],
  ['chance', (g) => g.chance(0.5)],
  ['a certain chance', (g) => g.chance(1)],
  ['range', (g) => g.range(3, 3)],
  ['int', (g) => g.int(0, 0)],
]

it.each(draws)('%s takes exactly one step', (_name, draw) => {
  const [a, b] = [rng(42), rng(42)]
  // One generator moves on by a plain call, the other by the draw; if both took one step, their
  // next three numbers agree.
  a()
  draw(b)
  expect([b(), b(), b()]).toEqual([a(), a(), a()])
})

it('gives each seed a sequence of its own that no other generator disturbs', () => {
  const sequence = (seed: number) => {
    const g = rng(seed)
    return Array.from({ length: 8 }, () => {
      // Starts and uses another generator between the draws; any state shared between them would
      // change the sequence.
      rng(seed + 1)()
      return g()
    })
  }
  expect(sequence(7)).toEqual(sequence(7))
  const seeds = [0, 1, 2, 2 ** 32 - 1, 0x9e3779b9]
  // Five seeds with eight numbers each must give 40 different values, so neighbouring seeds do not
  // overlap here.
  expect(new Set(seeds.flatMap(sequence)).size).toBe(seeds.length * 8)
})

/** How often each result comes up, as a share of 20,000 draws. */
const shares = (draw: (g: Rng) => string | number | boolean): Record<string, number> => {
  // The seed is fixed, so the shares are the same on each run and the check cannot fail by chance.
  const g = rng(5)
  const counts: Record<string, number> = {}
  for (let i = 0; i < 20000; i++) {
    const key = String(draw(g))
    counts[key] = (counts[key] ?? 0) + 1 / 20000
  }
  return counts
}

it.each<[string, (g: Rng) => string | number | boolean, Record<string, number>]>([
  ['int includes both ends', (g) => g.int(3, 5), { 3: 1 / 3, 4: 1 / 3, 5: 1 / 3 }],
  ['pick weighs by repetition', (g) => g.pick([1, 1, 1, 2]), { 1: 0.75, 2: 0.25 }],
  [
    'wpick follows the weights',
    (g) =>
      g.wpick([
        ['a', 1],
        ['b', 0],
        ['c', 3],
      ]),
    { a: 0.25, c: 0.75 },
  ],
  [
    'wpick finds the only weight',
    (g) =>
      g.wpick([
        ['a', 0],
        ['b', 0],
        ['c', 2],
      ]),
    { c: 1 },
  ],
  [
    'wpick takes the first when nothing weighs',
    (g) =>
      g.wpick([
        ['a', 0],
        ['b', 0],
      ]),
    { a: 1 },
  ],
  ['chance above 1 is certain', (g) => g.chance(1.25), { true: 1 }],
  ['chance 0 never comes', (g) => g.chance(0), { false: 1 }],
  ['chance follows p', (g) => g.chance(0.3), { true: 0.3, false: 0.7 }],
  ['range is uniform', (g) => Math.floor(g.range(-2, 2)), { '-2': 0.25, '-1': 0.25, 0: 0.25, 1: 0.25 }],
])('%s', (_name, draw, expected) => {
  const found = shares(draw)
  // The keys are compared first because the loop below looks only at expected ones; a result of
  // weight 0 that came up would slip through it.
  expect(Object.keys(found).sort()).toEqual(Object.keys(expected).sort())
  // At 20,000 draws the standard deviation of a share is at most about 0.0035, so 0.015 leaves
  // more than four of them as room.
  for (const [key, share] of Object.entries(expected))
    expect(Math.abs(found[key] - share)).toBeLessThan(0.015)
})

it('types a pick of texts as one of them', () => {
  // The annotations are the real test and count when types are checked: were pick to return
  // string, this would not compile.
  const side: 'left' | 'right' = rng(1).pick(['left', 'right'])
  const key: 'up' | 'down' = rng(1).wpick([
    ['up', 1],
    ['down', 2],
  ])
  // Numbers must come out as plain number; as 1 | 1.25, the sum below could not be assigned back.
  let n = rng(1).pick([1, 1.25])
  n += 1
  expect([side, key, n]).toHaveLength(3)
})
