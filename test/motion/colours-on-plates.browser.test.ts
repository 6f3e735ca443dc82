/*
 * Checks that letters stay readable on plates and whole when they are sliced, by drawing real
 * frames. The colour tests read the log of glyphs or the gradient left on the item, and the slice
 * tests count pixels. Treatments, holds and exits are named in the cut, and `mainDraw` brings them
 * together with the item. In the frames used here, the lyric rests from 1 s to 3 s and leaves from
 * 3.5 s to 4 s.
 */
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
    // Each frame gets its own copy of the item, because drawing can write to it, as the gradient
    // in the last test shows.
    shoot({ text, ...cut }, lt, (env) => mainDraw(env.derive({ glyphLog }), { ...item }))
  }
  return [...new Set(glyphLog.map((glyph) => glyph.color))]
}

/**
 * The contrast of the colour that is hardest to read, since one lost letter is enough to fail.
 */
const weakest = (colours: string[], plate: string) => Math.min(...colours.map((c) => contrast(c, plate)))

test.each<Partial<Cut>>([{ hold: 'tyReadCursor' }, { hold: 'colorRun' }, { treat: 'alternate' }])(
  '%o loses no letter on a plate in the accent, and keeps its colours on one where they show',
  (cut) => {
    const free = coloursOf(cut, bg)
    // Proves that the case is a real one: without word of the plate, some letter would nearly
    // vanish on the accent. The next line gives the plate and expects a contrast of 2 or more, and
    // the last one expects black to change nothing.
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
  // The layout claims a plate in the colour of the background, on which these letters could not be
  // seen. They take that colour all the same, as they lie on the box of the treatment.
  expect(coloursOf(boxed, fg, bg)).toEqual([bg])
})

test.each<Partial<Cut>>([
  { treat: 'cutShift', treatP: { at: 0, d: 0.12, line: false } },
  { treat: 'stencilGap', treatP: { v: 'one', at: 0, g: 0.04 } },
])('$treat draws every slice of its letters', (cut) => {
  const inkOf = (look: Partial<Cut>) =>
    ink(shoot({ text, ...look }, 2, (env) => mainDraw(env, { text, size: 200, x: 960, y: 540 })).pixels)
  // Compared with the same text untreated; the margin leaves room for the ink that the gap itself
  // takes away.
  expect(inkOf(cut) / inkOf({})).toBeGreaterThan(0.8)
})

const leaving = (cut: Partial<Cut>, pOut: number, glyphLog?: GlyphLogEntry[]) => {
  const item = { text, size: 200, x: 960, y: 540, color: fg }
  // `pOut` is the share of the exit that has passed: 0.01 is 3.505 s and 0.35 is 3.675 s.
  return shoot({ text, ...cut }, 3.5 + 0.5 * pOut, (env) => mainDraw(env.derive({ glyphLog }), item)).pixels
}

test.each(['splitApart', 'shatterLite', 'overexposeOut', 'clapShut'])(
  '%s begins with all of sliced letters',
  (exit) => {
    // Every fourth byte is an alpha, and those above 200 of 255 count as solid, so faint copies
    // and soft edges do not make up for missing slices.
    const solid = (pixels: Uint8ClampedArray) => pixels.filter((a, i) => i % 4 === 3 && a > 200).length
    for (const treat of ['stencilGap', 'cutShift']) {
      // Measured against the same sliced letters without the named exit, so that the gaps of the
      // treatment cancel out.
      expect(solid(leaving({ treat, exit }, 0.01)) / solid(leaving({ treat }, 0.01)), treat).toBeGreaterThan(
        0.85,
      )
    }
  },
)

test.each([
  ['clapShut', 0.01, false],
  ['splitApart', 0.01, true],
  ['splitApart', 0.35, false],
  ['shatterLite', 0.4, false],
  ['echoOut', 0.1, false],
  ['shredOut', 0.3, false],
])('%s at %f: its copies have the colour for a plate only while they lie on it', (exit, pOut, onPlate) => {
  const glyphLog: GlyphLogEntry[] = []
  leaving({ treat: 'knWordPlate', treatP: { first: true }, exit }, pOut, glyphLog)
  // The log runs in drawing order, so this is the copy of the letter that was drawn last.
  const copy = glyphLog.findLast(({ ch }) => ch === 'の')!
  // A letter this close to the background colour can be read on the plate but not beside it.
  expect(contrast(copy.color, bg) < 1.5).toBe(onPlate)
})

test('letters of two colours keep both halves on a plate in one of them', () => {
  const tonesOn = (plate?: string) => {
    // Kept in a variable because the colours are read from the gradient that drawing leaves on
    // this very item.
    const item: TextItem = { text, size: 200, x: 960, y: 540, color: bg, plate }
    shoot({ treat: 'splitColor', treatP: { sp: 0.5, top: false } }, 2, (env) => mainDraw(env, item))
    return [...new Set(item.gradient?.map((stop) => stop[1]))]
  }
  // Without a plate the halves are in the background colour and the accent. On a plate in the
  // accent that second tone would vanish, so one colour is left for both.
  expect(tonesOn()).toEqual([bg, accent])
  expect(tonesOn(accent)).toEqual([bg])
})
