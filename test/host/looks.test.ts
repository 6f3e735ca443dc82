/*
 * Checks the table of looks and what a chosen look does to a project, to the drawing size and to
 * the backdrops of a plan. The backgrounds are registered as the module loads, before any test
 * runs. The colour tests walk one flat list of schemes made from the table, while the direction
 * tests start from a fresh default project.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { applyOndelDirection, withBackdrops } from '../../host/looks/look-direction'
import { ONDEL_TESSIK_LOOKS } from '../../host/looks/looks-table'
import type { Preferences } from '../../host/protocol'
import type { Cut, Plan } from '../../src/contract'
import { contrast } from '../../src/core'
import { defaultProject, designSize } from '../../src/planner'
import { bg } from '../../src/recipe'
import { register } from '../../src/registry'
import { STYLE_ORDER, STYLES } from '../../src/styles'

/**
 * The backdrops that the default look is expected to use; rainWindow is registered beside them to
 * show that it stays switched off.
 */
const pool = ['duotoneSweep', 'meshBlobs', 'svPrism']
for (const key of [...pool, 'rainWindow']) {
  register('bg', key, bg({ name: key, plan: (rng) => ({ seed: rng.int(1, 1e9) }), draw() {} }), 'test')
}

afterEach(() => void vi.unstubAllGlobals())

/**
 * colorways holds pairs, so flat gives each look six schemes and i runs from 0 to 5; i 3 is the
 * second scheme of the second pair.
 */
const schemes = ONDEL_TESSIK_LOOKS.flatMap(({ id, colorways }) =>
  colorways.flat().map((colours, i) => ({ id, i, ...colours })),
)

test('23 looks, each in three pairs of colours', () => {
  expect(new Set(ONDEL_TESSIK_LOOKS.map(({ id }) => id)).size).toBe(23)
  // 23 looks of three pairs make 23 x 3 x 2 = 138 schemes, and no two may share both ground and
  // lyric colour.
  expect(new Set(schemes.map((sc) => sc.bg + sc.fg)).size).toBe(138)
  for (const { id, i, grad, paper, ...colours } of schemes) {
    const texts = Object.values(colours).filter((colour) => /^#[0-9A-F]{6}$/.test(colour))
    expect(texts, `${id} ${i}`).toHaveLength(9)
  }
})

test('every colour stands off its ground as far as it should', () => {
  const faults: string[] = []
  for (const { id, i, bg: ground, ...sc } of schemes) {
    const check = (
      role: 'sub' | 'accent' | 'accent2' | 'dim' | 'ghostA' | 'ghostB',
      lo: number,
      hi: number,
    ) => {
      const ratio = contrast(sc[role], ground)
      if (ratio < lo || ratio > hi) faults.push(`${id} ${i}: ${role} ${ratio.toFixed(2)}`)
    }
    const dark = contrast('#FFFFFF', ground) > 11
    const lyric = contrast(sc.fg, ground)
    check('dim', 1.07, 1.3)
    if (dark) {
      check('sub', 6, 8)
      // The lyric's own contrast is the ceiling, so an accent may equal the lyric but not outdo
      // it.
      check('accent', 7, lyric)
      check('accent2', 5.3, lyric)
    } else {
      check('sub', 2.7, 4.7)
      check('accent', ['mist', 'night'].includes(id) ? 2.3 : 4, 5) // it carries lyric
      check('accent2', 1.5, 5)
      check('ghostA', 1.2, 5)
      check('ghostB', 1.2, 5)
    }
    if (sc.ink !== sc.fg) faults.push(`${id} ${i}: ink`)
    if (dark && (sc.ghostA !== sc.accent || sc.ghostB !== sc.accent2)) faults.push(`${id} ${i}: ghosts`)
  }
  expect(faults).toEqual([])
})

const directed = (preferences: Preferences, variant?: number) => {
  const project = defaultProject()
  applyOndelDirection(project, preferences, variant)
  return project
}

// An unknown look falls back to mist. An originalStyle replaces the look's style, but one that is
// itself a look's style ends as noir.
test.each<[Preferences, object]>([
  [{}, { style: 'ondel-mist', aspect: 'ondel-window', unify: true, colors: { enabled: false } }],
  [
    { look: 'kabuki', fit: 'cinema' },
    { style: 'ondel-kabuki', aspect: '16:9' },
  ],
  [
    { look: 'nobody', randomComposition: true },
    { style: 'ondel-mist', unify: false },
  ],
  [{ unifiedComposition: false }, { unify: false }],
  [{ originalStyle: 'mono' }, { style: 'mono' }],
  [{ originalStyle: 'ondel-mist' }, { style: 'noir' }],
])('%o', (preferences, expected) => {
  const project = directed(preferences)
  expect(project).toMatchObject({ ...expected, fx: { flash: false, hud: 'off', motion: 0.7 } })
  const { bg: backgrounds, layout, treat } = project.enabled
  expect(backgrounds).toMatchObject({ duotoneSweep: true, rainWindow: false })
  expect({ ...layout, ...treat }).not.toMatchObject({ huge: true })
})

test.each([
  [0, 0],
  [2, 2],
  [4, 1],
  [-1, 2],
])('variant %i takes pair %i of the look', (variant, pair) => {
  // Variants wrap round the three pairs in both directions: 4 gives 1 and -1 gives 2.
  const { style } = directed({ look: 'dusk' }, variant)
  expect(STYLES[style].schemes).toEqual(ONDEL_TESSIK_LOOKS[2].colorways[pair])
  expect(STYLE_ORDER).not.toContain(style)
})

// The height is 1080 and the width follows the window: 800 / 1000 x 1080 = 864. It stays within
// 486 and 3240, so 300 x 1000, which would give 324, is raised, and a height of zero takes the
// widest.
test.each([
  [1280, 720, 1920],
  [800, 1000, 864],
  [300, 1000, 486],
  [4000, 1000, 3240],
  [800, 0, 3240],
])('a window of %i x %i is drawn %i wide', (innerWidth, innerHeight, width) => {
  vi.stubGlobal('innerWidth', innerWidth)
  vi.stubGlobal('innerHeight', innerHeight)
  expect(designSize('ondel-window')).toEqual([width, 1080])
})

test('two lines share a backdrop, down to its seed, and the next two get the next', () => {
  const plan = (seed: number, style = directed({}).style) => {
    const cuts = [-1, 0, 1, 1, 2, 3, 4, 6].map((line) => ({ line, bg: 'own' }) as Cut)
    return withBackdrops(() => ({ cuts, style: STYLES.noir }) as Plan)({ ...defaultProject(), style, seed })
      .cuts
  }
  const [a, b, c] = pool
  expect(plan(0).map((cut) => cut.bg)).toEqual([a, a, a, a, b, b, c, a])
  expect(plan(2 ** 32 - 1).map((cut) => cut.bg)).toEqual([a, a, a, a, b, b, c, a]) // a multiple of three
  const seeds = plan(0).map((cut) => cut.bgP.seed)
  expect(new Set(seeds.slice(0, 4)).size).toBe(1)
  expect(new Set(seeds).size).toBe(4)
  expect(plan(0, 'noir')[0].bg).toBe('own')
})
