/*
 * Tests the table of styles and what `resolveStyle` makes of a project: a style of its own, with
 * the project's colours, faces and key ground worked in. The first test checks core styles and
 * pack styles alike, straight from their tables. `addStyles` changes `STYLES` and `STYLE_ORDER`
 * for the whole module, so a test placed after it sees the added style too. The last tests cover
 * the parser of preferences and the list of faces.
 */
import { describe, expect, it, test } from 'vitest'
import type { Project, StylePack } from '../../src/contract'
import { contrast } from '../../src/core'
import { hasFont } from '../../src/fonts'
import { PACKS } from '../../src/packs'
import { GROUP_KEYS } from '../../src/registry'
import {
  addStyles,
  CORE_STYLES,
  fontsOf,
  preferences,
  resolveStyle,
  STYLE_ORDER,
  STYLES,
} from '../../src/styles'

const schemesOf = (project: Partial<Project>) => resolveStyle(project).schemes

const ALL: [string, StylePack][] = [CORE_STYLES, ...PACKS.map(({ styles }) => styles ?? {})].flatMap(
  Object.entries,
)

test.each(ALL)('%s is whole', (_key, style) => {
  expect(GROUP_KEYS).toEqual(expect.arrayContaining(Object.keys(style.bias)))
  // `grad` and `paper` are optional, so they are taken out before the nine required colours are
  // counted.
  for (const { grad, paper: _paper, ...colours } of style.schemes) {
    expect(Object.keys(colours)).toHaveLength(9)
    for (const colour of [...Object.values(colours), ...(grad ?? [])])
      expect(colour).toMatch(/^#[0-9A-F]{6}$/)
  }
  for (const keys of Object.values(style.fonts)) {
    expect(keys.length).toBeGreaterThan(0)
    expect(keys.filter((key) => !hasFont(key))).toEqual([])
  }
})

describe('resolveStyle', () => {
  it('falls back to noir and shares nothing with the table', () => {
    const before = structuredClone(CORE_STYLES.noir)
    // Plain objects inherit `constructor`, so a bare lookup would find a function instead of
    // nothing. Each round spoils the style it got, and the next round would show it if anything
    // were shared.
    for (const key of ['nowhere', 'constructor', undefined]) {
      const style = resolveStyle({ style: key })
      expect(style).toEqual(before)
      style.schemes[0].bg = '#123456'
      style.bias.layout.center = 9
      style.fonts.mono.push('dot')
    }
    expect(STYLES.noir).toEqual(before)
  })

  it('takes base colours for the main scheme, only when they are switched on and given', () => {
    const colors = { bg: '#102030', fg: '' }
    const [main, ...others] = CORE_STYLES.magenta.schemes
    expect(schemesOf({ style: 'magenta', colors })).toEqual([main, ...others])
    expect(schemesOf({ style: 'magenta', colors: { ...colors, enabled: true } })).toEqual([
      { ...main, bg: '#102030' },
      ...others,
    ])
  })

  it('fits an accent to the ground of each scheme, the main one with its new ground', () => {
    const colors = { enabled: true, bg: '#FFFFFF', accentOn: true, accent: '#ffe34d', ghostB: '#ffe34d' }
    // The accent is fitted to the new white ground, not the old one: yellow is too faint there and
    // is changed until the contrast reaches 2.4. Ghost colours are taken as given, and the dark
    // scheme keeps the yellow, in capitals.
    const [main, dark] = schemesOf({ style: 'mono', colors })
    expect(main.accent).not.toBe('#FFE34D')
    expect(contrast(main.accent, '#FFFFFF')).toBeGreaterThanOrEqual(2.4)
    expect(contrast(main.ghostB, '#FFFFFF')).toBeLessThan(2.4)
    expect(main.ghostA).toBe(CORE_STYLES.mono.schemes[0].ghostA)
    expect([dark.accent, dark.ghostB]).toEqual(['#FFE34D', '#FFE34D'])
  })

  it('lets the ink follow an accent that it was equal to, and darkens it for gradients', () => {
    const colors = { accentOn: true, accent: '#00ff00' }
    expect(schemesOf({ style: 'transit', colors })[0].ink).toBe('#00FF00')
    expect(schemesOf({ style: 'caution', colors })[0].ink).toBe('#141414')
    // The far end of the gradient is the accent at 0.3 of its strength: 0.3 * 255 = 76.5, or 4d. A
    // scheme without a gradient does not gain one.
    expect(schemesOf({ style: 'rouge', colors })[1].grad).toEqual(['#00FF00', '#004d00'])
    expect(schemesOf({ style: 'noir', colors })[0]).not.toHaveProperty('grad')
  })

  it('takes one face for a role, except for mono', () => {
    const fonts = { display: 'klee', serif: 'nowhere', mono: 'dot' }
    // A known face replaces the whole list of its role; an unknown one leaves the role as it was.
    expect(resolveStyle({ fonts }).fonts).toEqual({ ...CORE_STYLES.noir.fonts, display: ['klee'] })
  })

  it('turns everything grey on black to be keyed, over all other colours', () => {
    const colors = { enabled: true, bg: '#FF0000', accentOn: true, accent: '#00FF00' }
    const paper = resolveStyle({ style: 'paper', keyBg: 'green', colors })
    expect(paper.schemes).toHaveLength(4)
    expect(paper.texture).toEqual({ grain: 0, paper: 0, scan: 0 })
    for (const sc of paper.schemes) {
      expect(sc).toMatchObject({ bg: '#000000', accent: '#FFFFFF', ghostA: '#9A9A9A' })
      expect(sc.paper ?? sc.grad).toBeUndefined()
    }
    expect(schemesOf({ style: 'rouge', keyBg: 'black' })[1].grad).toEqual(['#FFFFFF', '#A8A8A8'])
    expect(resolveStyle({ style: 'rouge', keyBg: 'off' })).toEqual(CORE_STYLES.rouge)
  })
})

test('a pack adds its styles after the others and overwrites none', () => {
  const style = { ...CORE_STYLES.noir, name: '試し' }
  addStyles({ noir: style, trial: style })
  // `trial` exists by now, so neither its entry nor its place in the order changes.
  addStyles({ trial: CORE_STYLES.noir })
  expect(STYLES.noir.name).toBe('ノワール・クロマ')
  expect(STYLES.trial).toBe(style)
  expect(STYLE_ORDER.join()).toBe(
    'noir,crimson,caution,magenta,paper,hud,mint,specimen,transit,blueprint,rouge,mono,trial',
  )
})

test('preferences: styles may share a table and differ from it', () => {
  const shared = 'layout huge 1.8, tile 0.4  decor petals 1'
  // The later `tile 2` replaces 0.4, while `huge` stays as the shared part set it.
  expect(preferences(`${shared}\n  layout tile 2  treat glow 0.05`)).toEqual({
    bias: { layout: { huge: 1.8, tile: 2 }, enter: {}, exit: {}, treat: { glow: 0.05 } },
    decor: { petals: 1 },
  })
})

test('fontsOf lists the faces of several roles, a role named twice twice', () => {
  const fonts = { display: ['dela', 'pop'], serif: ['mincho'], body: ['nowhere'], mono: [] }
  expect(fontsOf({ fonts }, ['serif', 'serif', 'display'])).toEqual(['mincho', 'mincho', 'dela', 'pop'])
  // Neither role has a usable face, so the display faces stand in, once for the whole list and not
  // once per role. Without those it is `gothic_black`.
  expect(fontsOf({ fonts }, ['body', 'mono'])).toEqual(['dela', 'pop'])
  expect(fontsOf({ fonts: {} as StylePack['fonts'] }, ['display'])).toEqual(['gothic_black'])
})
