/*
 * Checks which parts reach the finished frame under each output option: layers, transparency,
 * scale, side bands and keying. Recipes paint flat colours in known places, so single pixels tell
 * what was drawn. In transparent output, effects may change only what is already there and must
 * not bring in a ground of their own.
 */
import { expect, test } from 'vitest'
import type { Cut, FrameOptions, FxEvent, Plan } from '../../src/contract'
import { bg, decor, fx, trans } from '../../src/recipe'
import { register } from '../../src/registry'
import { apart, H, shoot, song, W } from './small-song'

const WHITE = [255, 255, 255, 255]
const BLACK = [0, 0, 0, 255]
const NOTHING = [0, 0, 0, 0]

register('bg', 'sky', bg({ name: '空', draw: (env) => env.rect(0, 0, 20, H, '#0000FF') }))
register(
  'decor',
  'behind',
  decor({ name: '後', layer: 'back', draw: (env) => env.rect(20, 0, 20, H, '#00FF00') }),
)
register(
  'decor',
  'before',
  decor({ name: '前', layer: 'front', draw: (env, box) => env.rect(box!.x1, 0, 20, H, '#FF0000') }),
)
const decorated: Partial<Cut> = {
  bg: 'sky',
  decor: ['before', 'behind'].map((id) => ({ id })) as Cut['decor'],
}

// The layer option counts only together with transparent: the last row asks for the front alone
// and still gets everything.
test.each<[FrameOptions, string]>([
  [{}, 'sky behind lyric before'],
  [{ bare: true }, 'lyric'],
  [{ transparent: true }, 'behind lyric before'],
  [{ transparent: true, bare: true }, 'lyric'],
  [{ transparent: true, layer: 'back' }, 'sky behind'],
  [{ transparent: true, layer: 'front' }, 'lyric before'],
  [{ layer: 'front' }, 'sky behind lyric before'],
])('%j shows %s', (opt, parts) => {
  const shot = shoot(song([decorated]), 0, opt)
  const colours = { sky: [0, 0, 255], behind: [0, 255, 0], lyric: [255, 255, 255], before: [255, 0, 0] }
  // Each part has a strip to itself: sky 0 to 20, behind 20 to 40, the lyric 60 to 100, and before
  // from the lyric's right edge on.
  const places = { sky: 10, behind: 30, lyric: 80, before: 110 }
  const shown = (Object.keys(places) as (keyof typeof places)[]).filter(
    (part) => String(shot.at(places[part], 40).slice(0, 3)) === String(colours[part]),
  )
  expect(shown.join(' ')).toBe(parts)
  // No part reaches this point, so its alpha tells only whether the ground was filled.
  expect(shot.at(150, 80)[3]).toBe(opt.transparent ? 0 : 255)
})

test('a frame smaller than its surface leaves the rest clear', () => {
  const shot = shoot(song([{}]), 0, { scale: 0.5 })
  // At half scale the frame takes up 80 by 45 pixels: the first point is just inside, the others
  // just past its right and lower edges.
  expect([shot.at(79, 44)[3], shot.at(81, 40)[3], shot.at(40, 46)[3]]).toEqual([255, 0, 0])
})

test('side bands crop and centre their halves', () => {
  const zones: Plan['zones'] = [
    { x: 0, y: 0, w: 70, h: H, side: 'left' },
    { x: 90, y: 0, w: 70, h: H, side: 'right' },
  ]
  const params = { x: 50, y: 30 } // the band ends inside the block
  // The twin is built through song to get a complete cut, and is then handed to the left one as
  // its companion.
  const [twin] = song([{ params, zone: zones[1], companion: true }]).cuts
  const shot = shoot(song([{ params, zone: zones[0], companion: twin }], { centerFree: true, zones }), 0)
  const row = [...Array(W).keys()].filter((x) => shot.at(x, 40)[0] > 200)
  // The left block spans 50 to 90 but its band ends at 70, which leaves 20 columns. The right one
  // starts at 90 + 50 = 140 and is cut at 160, which leaves 20 more.
  expect([row[0], row.length, row[20]]).toEqual([50, 40, 140])
})

test('transparent output: the lyric before a transition does not stand on the new one', () => {
  register('trans', 'cover', trans({ name: '覆', draw: (ctx, A) => ctx.drawImage(A, 0, 0) }))
  // This transition shows the old picture for its whole length, so at 1.2 the old block is still
  // in the opaque frame; the transparent frame must look as if there were no transition.
  const plan = song([{ params: { x: 0, y: 0 } }, { trans: 'cover', transDur: 0.5 }])
  expect(shoot(plan, 1.2).at(10, 10)).toEqual(WHITE)
  expect(
    apart(shoot(plan, 1.2, { transparent: true }), shoot(plan, 1.2, { transparent: true, noTrans: true })),
  ).toBe(0)
})

const event = (type: string): FxEvent => ({ t: 0, type, amp: 1, dur: 1 })
const half = { ...song([]).style, schemes: [{ ...song([]).style.schemes[0], fg: 'rgba(255,255,255,0.5)' }] }

test('transparent output: events that draw nothing leave half-transparent ink as it is', () => {
  const plan = song([{}], { style: half })
  const calm = shoot(plan, 0.5, { transparent: true })
  expect(calm.at(80, 40)[3]).toBe(128)
  // At this tiny strength the effects change nothing visible, but they still run. Ink laid over
  // itself once more would rise from alpha 128 to about 191.
  plan.events = ['chroma', 'shake', 'unknown'].map((type) => ({ ...event(type), amp: 1e-9 }))
  expect(apart(shoot(plan, 0.5, { transparent: true }), calm)).toBe(0)
})

register(
  'fx',
  'film',
  fx({
    name: '送り',
    scratch: true,
    // The black fill covers the whole frame, yet in transparent output only the shifted lyric may
    // remain.
    draw(ctx, _ev, _k, { cw, ch, S }) {
      ctx.fillStyle = '#000'
      ctx.fillRect(0, 0, cw, ch)
      ctx.drawImage(S!, 50, 0)
    },
  }),
)
register(
  'fx',
  'strip',
  fx({
    name: '帯',
    // Painting in the ground colour wipes the block's left part, from 60 to 80, and the red line
    // survives only where the block still stands.
    draw(ctx, _ev, _k, { sc }) {
      ctx.fillStyle = sc.bg
      ctx.fillRect(0, 0, 80, H)
      ctx.fillStyle = '#FF0000'
      ctx.fillRect(0, 35, W, 5)
    },
  }),
)

register(
  'fx',
  'aside',
  fx({ name: '横', scratch: true, draw: (ctx, _ev, _k, { S }) => ctx.drawImage(S!, 50, 0) }),
)

// A shift by 50 moves the block to 110 to 150, so 80 becomes empty, 130 white, and 155 stays
// clear.
test.each<[string, Record<string, number[]>]>([
  // The block covers 60 to 100.
  ['flash', { '10,10': NOTHING, '80,50': WHITE }],
  ['invert', { '10,10': NOTHING, '80,50': BLACK }],
  ['aside', { '80,50': NOTHING, '130,50': WHITE }],
  ['film', { '80,50': NOTHING, '130,50': WHITE, '155,50': NOTHING }],
  ['strip', { '70,50': NOTHING, '90,50': WHITE, '90,37': [255, 0, 0, 255], '130,37': NOTHING }],
])('transparent output: %s stays on what is there', (type, pixels) => {
  const shot = shoot(song([{}], { events: [event(type)] }), 0, { transparent: true })
  for (const [place, colour] of Object.entries(pixels)) {
    const [x, y] = place.split(',').map(Number)
    expect(shot.at(x, y), place).toEqual(colour)
  }
})

test('keying: greys on the key colour, in transparent output greys alone', () => {
  const colours = { ...song([]).style.schemes[0], bg: '#000000', fg: '#808080', accent: '#FF0000' }
  const keyed = (keyBg: Plan['keyBg'], fg: string) =>
    song([decorated], { keyBg, style: { ...song([]).style, schemes: [{ ...colours, fg }] } })
  const grey = shoot(keyed('green', '#808080'), 0)
  expect(grey.at(5, 5)).toEqual([0, 255, 0, 255])
  // The grey is added to the key: 128 on green gives 128, 255, 128. White therefore stays white,
  // and black becomes the key colour itself.
  expect(grey.at(80, 40)).toEqual([128, 255, 128, 255])
  expect(shoot(keyed('green', '#FFFFFF'), 0).at(80, 40)).toEqual(WHITE)
  expect(shoot(keyed('black', '#FFFFFF'), 0).at(5, 5)).toEqual(BLACK)

  const red = shoot(keyed('black', 'rgba(255,0,0,0.5)'), 0, { transparent: true })
  const [r, g, b, a] = red.at(80, 40)
  // Equal channels mean that the red has turned grey, while its alpha of one half is kept.
  expect([g - r, b - r, a]).toEqual([0, 0, 128])
  expect(r).toBeGreaterThan(30)
  expect(red.at(5, 5)).toEqual(NOTHING)
})
