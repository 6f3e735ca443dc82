import { expect, test } from 'vitest'
import '../../src'
import type { Cut, GlyphLogEntry, TextItem } from '../../src/contract'
import { contrast } from '../../src/core'
import { mainDraw } from '../../src/motion'
import { STYLES } from '../../src/styles'
import { ink, shoot } from './stage'

const { bg, fg, accent } = STYLES.noir.schemes[0]
const text = '夜明けの色を'

/** Every colour that a letter takes while the lyric rests. */
const coloursOf = (cut: Partial<Cut>, color: string, plate?: string): string[] => {
  const glyphLog: GlyphLogEntry[] = []
  const item = { text, size: 200, x: 960, y: 540, color, plate }
  for (let lt = 1; lt < 3; lt += 0.05) {
    shoot({ text, ...cut }, lt, (env) => mainDraw(env.derive({ glyphLog }), { ...item }))
  }
  return [...new Set(glyphLog.map((glyph) => glyph.color))]
}

const weakest = (colours: string[], plate: string) => Math.min(...colours.map((c) => contrast(c, plate)))

test.each<Partial<Cut>>([{ hold: 'tyReadCursor' }, { hold: 'colorRun' }, { treat: 'alternate' }])(
  '%o loses no letter on a plate in the accent, and keeps its colours on one where they show',
  (cut) => {
    const free = coloursOf(cut, bg)
    expect(weakest(free, accent)).toBeLessThan(2)
    expect(weakest(coloursOf(cut, bg, accent), accent)).toBeGreaterThanOrEqual(2)
    expect(coloursOf(cut, fg, '#000000')).toEqual(coloursOf(cut, fg))
  },
)

test('a hold loses no letter on the bar of a marker', () => {
  const marked = { treat: 'marker', treatP: { v: 'box', c: 0 } }
  expect(coloursOf({ ...marked, hold: 'tyReadCursor' }, fg)).toEqual(coloursOf(marked, fg))
})

test("a letter on a treatment's own plate takes its colour from that one, whatever the layout's", () => {
  const boxed = { treat: 'boxed', treatP: { v: 'solid' } }
  expect(coloursOf(boxed, fg, bg)).toEqual([bg])
})

test.each<Partial<Cut>>([
  { treat: 'cutShift', treatP: { at: 0, d: 0.12, line: false } },
  { treat: 'stencilGap', treatP: { v: 'one', at: 0, g: 0.04 } },
])('$treat draws every slice of its letters', (cut) => {
  const inkOf = (look: Partial<Cut>) =>
    ink(shoot({ text, ...look }, 2, (env) => mainDraw(env, { text, size: 200, x: 960, y: 540 })).pixels)
  expect(inkOf(cut) / inkOf({})).toBeGreaterThan(0.8)
})

test('letters of two colours keep both halves on a plate in one of them', () => {
  const tonesOn = (plate?: string) => {
    const item: TextItem = { text, size: 200, x: 960, y: 540, color: bg, plate }
    shoot({ treat: 'splitColor', treatP: { sp: 0.5, top: false } }, 2, (env) => mainDraw(env, item))
    return [...new Set(item.gradient?.map((stop) => stop[1]))]
  }
  expect(tonesOn()).toEqual([bg, accent])
  expect(tonesOn(accent)).toEqual([bg])
})
