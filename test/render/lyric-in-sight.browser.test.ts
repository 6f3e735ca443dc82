/*
 * Checks two ways in which a picture keeps its lyric readable: background strips react to the
 * letters above them, and slanted text is kept inside the frame. Both draw a cut on the shared
 * stage and measure pixels or logged glyphs.
 */
import { expect, test } from 'vitest'
import '../../src'
import type { Cut, GlyphLogEntry } from '../../src/contract'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { register } from '../../src/registry'
import { drawCut } from '../../src/render/draw-cut'
import { STYLES } from '../../src/styles'
import { difference, SCALE, shoot } from '../motion/stage'

const { fg, bg } = STYLES.noir.schemes[0]

const row = layout({
  name: '行',
  fits: () => true,
  plan: () => ({ y: 540, color: fg }),
  // The cut's params are spread last, so they override the size and x given here.
  render: (env) => mainDraw(env, { text: env.cut.text, size: 200, x: 960, ...env.cut.params }),
})
register('layout', 'row', row, 'test')

test('a strip gives up its colour only under letters that would vanish on it', () => {
  const decor = [{ id: 'bars', seed: 5, n: 3 }] as Cut['decor']
  // Only the back layer is drawn, so a difference in pixels comes from the strips and not from the
  // letters.
  const stripsUnder = (params: Cut['params']) =>
    shoot({ text: '夜明けの色を', start: 0, layout: 'row', params, decor }, 2, (env) =>
      drawCut(env.derive({ layer: 'back' })),
    ).pixels
  const usual = stripsUnder({ y: 540, color: fg })
  // At 850 letters in the foreground colour change the strips, while letters in the background
  // colour leave them as they were at 540.
  expect(difference(usual, stripsUnder({ y: 850, color: fg }))).toBeGreaterThan(100)
  expect(difference(usual, stripsUnder({ y: 850, color: bg }))).toBe(0)
})

test('an italic block shrinks only where leaning would push a line out of the frame', () => {
  const glyphsIn = (W: number) => {
    const glyphLog: GlyphLogEntry[] = []
    // The trim removes the last line break, which leaves exactly five lines of five letters.
    const item = { text: 'あいうえお\n'.repeat(5).trim(), size: 100, x: W / 2, y: 540 }
    shoot({ treat: 'italic', treatP: { a: 15 } }, 2, (env) => mainDraw(env.derive({ W, glyphLog }), item))
    return glyphLog
  }
  expect(glyphsIn(1920)[0].px).toBe(100)
  // m[4] is the glyph's x in surface pixels, so it is divided by SCALE. The middle of the frame is
  // 304, and each glyph must end at least 14 short of the edge.
  for (const { m, px } of glyphsIn(608)) expect(Math.abs(m[4] / SCALE - 304) + px / 2).toBeLessThan(290)
})
