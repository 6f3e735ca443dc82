/*
 * Checks the core entrances, holds and exits by their numbers, without drawing. `after` builds a
 * plain item, lets one recipe change it, and asks the first glyph function that the recipe added
 * what it does with each glyph. Some recipes set fields of the item instead, such as `clip`,
 * `bands` or `alpha`, and others add functions for pieces of glyphs, which the tests call
 * themselves. Progress `p` and the time `lt` are given apart, as some recipes go by one and some
 * by the other.
 */
import { expect, test } from 'vitest'
import type {
  CutTimes,
  DrawEnv,
  Glyph,
  GlyphLayout,
  GlyphOp,
  LyricItem,
  PieceShape,
} from '../../src/contract'
import { HIDDEN, PID } from '../../src/glyphs'
import { coreEntrances, coreExits, coreHolds } from '../../src/motion'

const recipes = { enter: coreEntrances, hold: coreHolds, exit: coreExits }
const times: CutTimes = { dur: 4, inDur: 0.4, outDur: 0.5 }
/**
 * Passed on to fill an argument. A recipe that read a field of it would get undefined.
 */
const glyph = {} as Glyph
const piece = {} as PieceShape

/** An item after one recipe, with what its first glyph function answers for each of n glyphs. */
const after = (recipe: string, p: number, { n = 5, seed = 1, lt = 0, fx = {} } = {}) => {
  // The cast names one valid pair so that the lookup below has a type; at run time the string can
  // name any recipe of the three groups.
  const [group, key] = recipe.split(' ') as ['enter', 'cut']
  const strengths = { motion: 1, glitch: 0, ...fx }
  const env = { W: 1920, H: 1080, fps: 24, step: 3, lt, fx: strengths } as DrawEnv
  // An array with `n` empty places and the measures of a layout: enough for recipes that need the
  // size and the count but not the glyphs.
  const lay = Object.assign(new Array(n), { W: 200, H: 100, N: n }) as GlyphLayout
  const still = { color: '#FFFFFF', delay: 0, alpha: 1, blur: 0, rot: 0, skew: 0, sx: 1, sy: 1, track: 0 }
  const it: LyricItem = {
    ...still,
    text: '',
    x: 1000,
    y: 500,
    size: 100,
    seed,
    charFns: [],
    pieceFns: [],
    _m: { w: 200, h: 100, lay },
  }
  recipes[group][key].apply(env, it, p, times)
  // If the recipe added no glyph function the answers are undefined, and those count as shown
  // because they are not `HIDDEN`.
  const ops = Array.from({ length: n }, (_, i) => it.charFns[0]?.(i, glyph, n))
  const shown = ops.filter((op) => op !== HIDDEN).length
  return { it, ops, shown }
}

test('type: one glyph after the other, and the cursor behind them', () => {
  const at = (p: number) => [after('enter type', p).shown, after('enter type', p).it.cursorAt]
  // Half of five glyphs is 2.5, and two are shown. All five are there shortly before the end with
  // the cursor still behind them, and at 1 the cursor is put away with −1.
  expect([0, 0.5, 0.999, 1].map(at)).toEqual([
    [0, 0],
    [2, 2],
    [5, 5],
    [5, -1],
  ])
})

test.each(['enter pop', 'enter drop', 'enter spin'])('%s: a lone glyph does not wait', (recipe) => {
  expect(after(recipe, 0, { n: 1 }).shown).toBe(0)
  // With five glyphs the later ones start after the first. One alone must already show at the
  // first hint of progress.
  expect(after(recipe, 0.01, { n: 1 }).shown).toBe(1)
  expect(after(recipe, 0.01).shown).toBeLessThan(5)
})

test('drop ends at rest', () => {
  // The offset may miss 0 by a rounding error, but the scales have to be exactly 1.
  const rest: GlyphOp = { dy: expect.closeTo(0), sx: 1, sy: 1 }
  expect(after('enter drop', 1).ops).toEqual([rest, rest, rest, rest, rest])
})

test('flicker: nothing at first, everything from 0.8 on', () => {
  expect([0, 0.8].map((p) => after('enter flicker', p, { n: 200 }).shown)).toEqual([0, 200])
  // Each glyph comes on at a moment of its own before 0.8, so about half are there at 0.4. It
  // takes 200 of them to get the share within 0.05.
  expect(after('enter flicker', 0.4, { n: 200 }).shown / 200).toBeCloseTo(0.5, 1)
})

test('slice: stripes start nearly a frame away, to either side in turn', () => {
  const offsets = after('enter slice', 0).it.bands!.map(([, , dx]) => dx)
  // 0.9 × 1920 = 1728.
  expect(offsets).toEqual([-1728, 1728, -1728, 1728, -1728, 1728, -1728])
})

// The item stands from 900 to 1100; the bar runs 20 px past its ends.
test.each([
  ['enter wipe', 1, 0, -3120, 880, 880],
  ['enter wipe', 1, 0.5, -3120, 1000, 1000],
  ['enter wipe', 2, 0.5, 1000, 5120, 1000],
  ['exit wipe', 1, 0.5, 1000, 5120, 1000],
  ['exit wipe', 2, 0.5, 1000, 5120, 1000],
])('%s, seed %i, at %f: shows from %i to %i, bar at %i', (recipe, seed, p, x0, x1, bar) => {
  const { it } = after(recipe, p, { seed })
  // Half way the edge is at 880 + 0.5 × 240 = 1000. The other end of the clip lies 4000 px beyond
  // the item's margin, at 880 − 4000 = −3120 or 1120 + 4000 = 5120, so that it cuts nothing.
  expect(it.clip).toEqual([x0, x1])
  expect(it.wipeBar).toEqual({ x: bar, h: 150 })
  expect(after(recipe, 1, { seed }).it.wipeBar).toBeNull()
})

test('assemble: hidden before its time, at rest for good after it', () => {
  const answers = (lt: number) => {
    // Progress stays at 0 while `lt` moves, which shows that the pieces go by the time in seconds.
    const { it } = after('enter assemble', 0, { lt })
    return Array.from({ length: 50 }, (_, j) => it.pieceFns[0]?.(0, j, piece, 0, 0, glyph) ?? null)
  }
  // A piece function answers null for a piece that is not drawn, and `PID` for one left in its
  // place.
  expect(new Set(answers(-0.001))).toEqual(new Set([null]))
  expect(answers(0.2).some((move) => move && move !== PID && Math.hypot(move.dx, move.dy) > 1)).toBe(true)
  expect(new Set(answers(0.427))).toEqual(new Set([PID]))
  // Once the entrance is over no function is added, so resting letters need no work piece by
  // piece.
  expect(after('enter assemble', 1, { lt: 0.43 }).it.pieceFns).toEqual([])
})

test.each(['exit explode', 'exit drift'])(
  '%s: fragments let go one by one and are gone at the end',
  (recipe) => {
    const answers = (lt: number) => {
      const { it } = after(recipe, 0.5, { lt })
      expect(it.shatter).toBe(true)
      return Array.from({ length: 50 }, (_, j) => it.pieceFns[0](0, j, piece, 10, 10, glyph))
    }
    // The exit begins at 4 − 0.5 = 3.5 s with every piece in place. At 3.57 s some have let go and
    // some have not, and at 4 s none is drawn.
    expect(new Set(answers(3.5))).toEqual(new Set([PID]))
    expect(answers(3.57).filter((move) => move === PID).length).toBeGreaterThan(5)
    expect(answers(3.57).filter((move) => move !== PID).length).toBeGreaterThan(5)
    expect(new Set(answers(4))).toEqual(new Set([null]))
  },
)

test('fall: fragments tremble in place, then leave the frame without fading', () => {
  const answer = (lt: number) => after('exit fall', 0.5, { lt }).it.pieceFns[0](0, 0, piece, 0, 0, glyph)!
  expect(Math.abs(answer(3.5).dx)).toBeLessThan(1.2)
  expect(answer(3.5)).toMatchObject({ dy: 0, a: 1 })
  // The tremble is under 1.2 px but there from the start, so the answer must not be the one for a
  // piece at rest.
  expect(answer(3.5)).not.toBe(PID)
  // Asked 0.3 s after the cut has ended, to see that the fragment falls by more than half the
  // frame and stays opaque.
  expect(answer(4.3).dy).toBeGreaterThan(1080 * 0.5)
  expect(answer(4.3).a).toBe(1)
})

test('scatter has faded when it ends, stretch fades only near its end', () => {
  expect(after('exit scatter', 1).ops.map((op) => op?.a)).toEqual([0, 0, 0, 0, 0])
  expect([0.7, 1].map((p) => after('exit stretch', p).it.alpha)).toEqual([1, 0])
})

test('the holds measure out their strength', () => {
  expect(after('hold jitter', 1, { fx: { motion: 0 } }).it.charFns).toEqual([])
  expect(after('hold jitter', 1).it.charFns).toHaveLength(1)
  // The drift covers 67.2 px in 4 s, half of it before the item's own place and half after. An
  // even seed turns the direction round.
  const start = after('hold drift', 0.01, { lt: 0 }).it.x
  const end = after('hold drift', 1, { lt: 4 }).it.x
  expect([start, end]).toEqual([1000 - 33.6, 1000 + 33.6])
  expect(after('hold drift', 1, { lt: 4, seed: 2 }).it.x).toBe(1000 - 33.6)
  // The share of 2000 seeds that have a tick at one and the same moment. Full `glitch` lifts it
  // from about 2 to about 24 in a hundred, each within 0.05.
  const ticks = (glitch: number) =>
    Array.from({ length: 2000 }, (_, seed) => after('hold glitchtick', 1, { seed, fx: { glitch } })).filter(
      ({ it }) => it.bands,
    ).length / 2000
  expect(ticks(0)).toBeCloseTo(0.02, 1)
  expect(ticks(1)).toBeCloseTo(0.24, 1)
})
