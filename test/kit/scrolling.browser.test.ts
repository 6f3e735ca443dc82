/*
 * Compares `periodOf` with the distance between the same glyph in two neighbouring repeats, in
 * both modes of the typesetting switch. That switch is shared state, so it is reset after each
 * test.
 */
import { afterEach, expect, test } from 'vitest'
import { periodOf } from '../../src/kit'
import { layoutText, setTypeset } from '../../src/text'

afterEach(() => setTypeset(false))

test.each([false, true])('a row looks the same one period on, typeset: %s', (typeset) => {
  setTypeset(typeset)
  for (const unit of ['夢は　', 'Love の歌　', 'a']) {
    const row = { font: 'mincho', size: 60, sx: 1.45, track: 0.05 }
    const glyphs = layoutText({ ...row, text: unit.repeat(6), x: 0, y: 0 })
    const n = [...unit].length
    // The fourth and fifth repeats lie away from the row's ends. Layout positions come before the
    // stretch, so they are multiplied by `sx`.
    expect(periodOf(unit, row)).toBeCloseTo((glyphs[4 * n].x - glyphs[3 * n].x) * row.sx, 6)
  }
})
