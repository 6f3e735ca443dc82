/*
 * Checks recipes that take text away and recipes that keep it alive while it stands. Each is run
 * at a given progress, after which the tests read the glyph operations, the fields of the item or
 * calls to stubbed drawing functions. Many cases compare a whole line with glyphs that are items
 * of their own; there the cut in the environment holds the full text and mi tells an item its
 * place in it.
 */
import { expect, test } from 'vitest'
import type { GlyphOp, LyricItem, TextItem } from '../../src/contract'
import { h } from '../../src/core'
import { HIDDEN } from '../../src/glyphs'
import { turned } from '../../src/kit'
import { drawFx } from '../../src/motion'
import { exitsAndHolds } from '../../src/packs/exits-and-holds'
import { after, envAt, lyricItem, opsOf } from '../kit/lyric-item'

const exit = exitsAndHolds.exit!
const hold = exitsAndHolds.hold!
/**
 * A null operation means that the glyph rests, so anything else counts as having set off.
 */
const moves = (it: LyricItem) => opsOf(it).map((op) => op !== null)

test('the glyph nearest to the side leaves first', () => {
  expect(moves(after(exit.slideOutL, 0.2))).toEqual([true, true, false, false, false])
  expect(moves(after(exit.slideOutR, 0.2))).toEqual([false, false, false, true, true])
})

test('fire eats its way along the text, from the one end or the other', () => {
  const ways = [1, 2, 3, 4, 5, 6].map((seed) => {
    const lifts = opsOf(after(exit.burn, 0.5, {}, envAt(0, { seed }))).map((op) => op?.dy ?? 0)
    // The sign tells which end is lifted more.
    return Math.sign(lifts[0] - lifts[4])
  })
  // Six seeds must yield both directions. A seed for which the ends are level would add 0 to the
  // set and fail.
  expect(new Set(ways)).toEqual(new Set([-1, 1]))
})

test('a closing door keeps its hinge, on the same side for the whole cut', () => {
  const hinges = [1, 2, 3].map((seed) => {
    // The seed goes into the item, not into the cut, and must not change the side of the hinge.
    const { dx = 0, sx = 1 } = opsOf(after(exit.flipOutX, 0.3, { seed }))[0]!
    // A glyph is 100 wide, so its edges lie 50 times the scale on either side of its shifted
    // centre.
    return [dx - 50 * sx, dx + 50 * sx].map(Math.round)
  })
  // One edge still at 50 or -50 is the hinge; the other has moved.
  expect(hinges[0].filter((edge) => Math.abs(edge) === 50)).toHaveLength(1)
  expect(hinges).toEqual([hinges[0], hinges[0], hinges[0]])
})

test('a picture tube goes out in one dot, though each glyph is an item', () => {
  const env = envAt(0, { text: '夜空に響' })
  const dots: number[] = []
  env.circle = (x) => void dots.push(x)
  for (const [mi, text] of [...'夜空に響'].entries())
    drawFx(env, after(exit.squash, 0.84, { text, mi, x: 300 * mi }, env))
  // The items stand at 0, 300, 600 and 900, so a dot at 960 belongs to the frame's centre and to
  // none of them.
  expect(dots).toEqual([960])
  // A line anchored at its left end and turned by 90 degrees runs along y, so its middle keeps the
  // x of the anchor.
  drawFx(env, after(exit.squash, 0.84, { align: 'left', x: 100, rot: 90 }, env))
  expect(dots[1]).toBeCloseTo(100)
})

test('columns twist about their own axis, and only the main pass blurs', () => {
  const [op] = opsOf(after(exit.twist, 0.3, { vertical: true }))
  expect([op?.sx, op?.sy, op?.skew]).toEqual([expect.any(Number), undefined, undefined])
  const blur = (pass: 'main' | 'A') => after(exit.trackOutWide, 0.5, {}, envAt(0, {}, { pass })).blur
  expect([blur('main') > 0, blur('A')]).toEqual([true, 0])
})

test('text that flies past the viewer stays within reach of the surface', () => {
  // The limit is 3072, however large the text was to begin with.
  expect(after(exit.zoomThrough, 0.99, { size: 900 }).size).toBeCloseTo(1.6 * 1920)
  expect(opsOf(after(exit.flipOutY, 0.997)).filter((op) => op !== HIDDEN)).toEqual([])
})

/**
 * Unlike moves, this gives the indices of the glyphs that are still there.
 */
const shown = (it: LyricItem) => opsOf(it).flatMap((op, i) => (op === HIDDEN ? [] : [i]))

/** A cut whose text is deleted key by key, or else selected first. */
const typed = (keyByKey: boolean, text = '夜空 に響') =>
  envAt(0, { text, seed: [1, 2, 3, 4, 5, 6].find((seed) => keyByKey === !(h(seed, 601) & 1)) })

test('the backspace key deletes one letter after another from the end, spaces aside', () => {
  const left = (p: number) => shown(after(exit.backspace, p, { text: '夜空 に響' }, typed(true)))
  // The space at index 2 takes no key press of its own: at 0.5 it has gone together with に.
  expect([0.1, 0.35, 0.5, 0.9].map(left)).toEqual([[0, 1, 2, 3, 4], [0, 1, 2, 3], [0, 1], []])
})

test('or the text is selected from its end, and gone at once', () => {
  const env = typed(false)
  const at = (p: number) => after(exit.backspace, p, { text: '夜空 に響' }, env)
  // Selected glyphs are recognised by their colour, which is that of the background.
  const selected = (it: LyricItem) => opsOf(it).flatMap((op, i) => (op?.color === env.sc.bg ? [i] : []))
  expect([0.05, 0.2, 0.5].map((p) => selected(at(p)))).toEqual([[4], [1, 2, 3, 4], [0, 1, 2, 3, 4]])
  // The whole text disappears between these two moments, not letter by letter.
  expect([0.54, 0.56].map((p) => shown(at(p)).length)).toEqual([5, 0])
})

test('of glyphs that are items, the last is deleted first, and one cursor stands before it', () => {
  const env = typed(false, '夜空に響')
  let cursors = 0
  env.rect = () => void cursors++
  for (const [p, left] of [
    [0.12, [0, 1, 2]],
    [0.5, [0, 1]],
    [0.9, []],
  ] as const) {
    // Counted anew for each moment, since one cursor is expected from the four items together,
    // even when no glyph is left.
    cursors = 0
    const items = [...'夜空に響'].map((text, mi) => after(exit.backspace, p, { text, mi }, env))
    expect(items.flatMap((it, i) => (shown(it).length ? [i] : []))).toEqual(left)
    for (const it of items) drawFx(env, it)
    expect(cursors).toBe(1)
  }
})

test('glyphs fall down the frame, however the text lies', () => {
  for (const rot of [0, 90, 200]) {
    const it = after(exit.gravity, 0.7, { rot })
    for (const { dx = 0, dy = 0 } of opsOf(it).filter((op) => op !== HIDDEN) as GlyphOp[]) {
      // Shifts are given along the text's own axes; turning them by the angle of the text yields
      // the way down the frame.
      expect(turned(dx, dy, rot)[1]).toBeGreaterThan(100)
    }
  }
})

test('bars cover the lines one after another, and each takes its text along', () => {
  // With one glyph to a line, the number of glyphs left is the number of lines not yet covered.
  const lines = (p: number) => new Set(shown(after(exit.sweepCover, p, { text: '夜\n空\nに' })))
  expect([0.3, 0.4, 0.55, 0.7].map((p) => lines(p).size)).toEqual([3, 2, 1, 0])
})

// Taking the keys from the pack means that a hold added later is tested too.
test.each(Object.keys(hold))('%s rests when nothing is to move', (key) => {
  const still = envAt(1.5)
  // fx is replaced by a copy, so the original object keeps its motion.
  still.fx = { ...still.fx, motion: 0 }
  expect(after(hold[key], 1, {}, still)).toEqual(lyricItem())
})

test('with the eighth beat, the third of six glyphs hops, its neighbours a little', () => {
  const env = envAt(1.5, { text: '夜空に響く歌' }, { beat: { since: 0.1, len: 0.5, index: 8 } })
  const hops = (fields: Partial<TextItem>) =>
    opsOf(after(hold.beatHop, 1, fields, env)).map((op) => op?.dy ?? 0)
  const [, before, full, behind] = hops({ text: '夜空に響く歌' })
  expect([before / full, behind / full]).toEqual([expect.closeTo(0.3), expect.closeTo(0.3)])
  // Beat 8 modulo six glyphs is index 2. An item that holds one glyph has to find this from mi and
  // the text of the cut.
  expect([0, 2, 5].map((mi) => hops({ text: '歌', mi })[0])).toEqual([0, full, 0])
})

test('a hold leaves stripes and trails alone that are there already', () => {
  const bands: TextItem['bands'] = [[0, 100, 5]]
  const vbands: TextItem['vbands'] = [[0, 100, 5]]
  const echo = { n: 1 }
  const env = envAt(1.5, {}, { step: 8 })
  env.fx = { ...env.fx, glitch: 2 } // jumps in every slot
  expect(after(hold.scanBand, 1, {}, env).bands).toHaveLength(1)
  expect(after(hold.glitchJump, 1, {}, env).bands).toHaveLength(5)
  for (const recipe of [hold.scanBand, hold.glitchJump]) {
    // Identity is compared, so an equal copy would not do. Vertical stripes likewise keep
    // horizontal ones from being added.
    expect(after(recipe, 1, { bands }, env).bands).toBe(bands)
    expect(after(recipe, 1, { vbands }, env).bands).toBeUndefined()
  }
  expect(after(hold.echoTrail, 1, { echo }, env).echo).toBe(echo)
})

test('more motion moves the text farther, but colours it no more', () => {
  const colours = [0.7, 1].map((motion) => {
    const env = envAt(1)
    env.fx = { ...env.fx, motion }
    return opsOf(after(hold.colorRun, 1, {}, env)).map((op) => op?.tint?.[1])
  })
  // Several colours must occur, or the comparison below could succeed with a single constant one.
  expect(new Set(colours[0]).size).toBeGreaterThan(2)
  expect(colours[1]).toEqual(colours[0])
})
