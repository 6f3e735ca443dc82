/*
 * Checks by pixels how one cut leads into the next, through a transition or a morph. The curtain
 * transition draws the old picture and also records what it was given, and the word layout
 * supplies single glyphs to morph. Most checks compare two shots of the same plan, where a
 * distance of 0 means identical pictures.
 */
import { expect, test } from 'vitest'
import type { Cut, Plan, TransInfo } from '../../src/contract'
import { layout, trans } from '../../src/recipe'
import { register } from '../../src/registry'
import { apart, shoot, song, W } from './small-song'

/**
 * The draw function adds an entry whenever it runs, so a test that reads this list must empty it
 * first.
 */
let told: { p: number; info: TransInfo }[] = []
register(
  'trans',
  'curtain',
  trans({
    name: '幕',
    plan: () => ({ side: 'left' }),
    draw(ctx, A, _B, p, info) {
      told.push({ p, info })
      // Only the old picture is drawn, shifted to the right; the new one is already on the surface
      // and shows to its left.
      ctx.drawImage(A, p * W, 0)
    },
  }),
)

/** The old block stands at the left edge, the new one in the middle. */
const joined = (cut: Partial<Cut>, before: Partial<Cut> = {}): Plan =>
  song([
    { params: { x: 0, y: 0 }, ...before },
    { trans: 'curtain', transDur: 0.5, scheme: 1, ...cut },
  ])

test('a transition goes from the last picture of the cut before to this one', () => {
  told = []
  const shot = shoot(joined({}), 1.25)
  expect(told).toMatchObject([
    {
      p: 0.5,
      info: { cw: W, seed: 2, P: { side: 'left' }, sc: { bg: '#FFFFFF' }, scPrev: { bg: '#000000' } },
    },
  ])
  // The new picture is white up to the curtain; the old block comes with it.
  expect(Math.min(shot.at(20, 10)[0], shot.at(W / 2 + 20, 10)[0])).toBeGreaterThan(240)
  expect(shot.at(W / 2 + 60, 10)[0]).toBeLessThan(20)
})

// Each plan must look the same as with transitions turned off. The name toString exists on every
// plain object, so a careless lookup would find something there.
test.each<[string, Plan, number]>([
  ['when it is over', joined({}), 1.5],
  ['after a gap', joined({}, { end: 0.9 }), 1.25],
  ['at the first cut', song([{ trans: 'curtain' }]), 0.1],
  ['that nobody knows', joined({ trans: 'toString' }), 1.25],
])('no transition %s', (_, plan, t) => {
  expect(apart(shoot(plan, t), shoot(plan, t, { noTrans: true }))).toBe(0)
})

register(
  'layout',
  'word',
  layout({
    name: '語',
    fits: () => true,
    plan: () => ({ x: 40, size: 40 }),
    render(env) {
      const { x, size } = env.cut.params
      // The bar is no glyph, so a morph has to leave it in place.
      env.rect(0, 80, 160, 4, env.sc.accent, 1, false)
      return env.draw({ text: env.cut.text, font: 'gothic_black', size, x, y: 45, color: env.sc.fg })
    },
  }),
)

test('a morph leads from the glyphs of the old line to those of the new', () => {
  const fx = { ...song([]).fx, koma: 0 }
  const plan = song(
    [
      { layout: 'word', text: '夢' },
      { layout: 'word', text: '夢', params: { x: 120, size: 60 }, morph: { dur: 0.5 } },
    ],
    { fx, fps: 1000 },
  )
  const between = (a: number, b: number) => apart(shoot(plan, a), shoot(plan, b), 100)
  // The morph starts from the picture just before the cut and ends on the finished one, without a
  // jump at either end.
  expect(between(1, 0.999)).toBe(0)
  expect(between(1.499, 1.5)).toBe(0)
  expect(between(1, 1.25)).toBeGreaterThan(500)
  // Halfway the glyph stands between both places; the layout's own bar stays.
  const middle = shoot(plan, 1.25)
  // Only the top 70 rows are searched, which keeps the bar at 80 out. The inked columns must
  // centre within 5 of 80, midway between the places 40 and 120.
  const columns = [...Array(W).keys()].filter((x) =>
    [...Array(70).keys()].some((y) => middle.at(x, y)[2] > 150),
  )
  expect((columns[0] + columns.at(-1)!) / 2).toBeCloseTo(80, -1)
  expect(middle.at(5, 82).slice(0, 3)).toEqual([255, 204, 0])
})
