import { expect, test } from 'vitest'
import type { Cut, Params, TextItem } from '../../src/contract'
import { rng } from '../../src/core'
import { mainDraw } from '../../src/motion'
import { horror } from '../../src/packs/horror'
import { fakeDate, fakeTime } from '../../src/packs/horror/kit'
import { registerPack } from '../../src/packs/pack'
import { STYLES } from '../../src/styles'
import { after, envAt, opsOf } from '../kit/lyric-item'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, valuesTaken } from '../layouts/read-layouts'
import { difference, ink, shoot } from '../motion/stage'

registerPack(horror)
const layouts = horror.layout!
testLayouts(layouts)

const { accent } = STYLES.noir.schemes[0]

test.each<[string, string, number]>([
  ['hrDoorGap', '夜の声', 5],
  ['hrDoorGap', '夜の声がする夜の', 4], // too long to stand upright
  ['hrDoorGap', 'voices', 4],
  ['hrWrongOne', '夜の声', 6],
  ['hrWrongOne', '！？', 5], // nothing that could go wrong
])('%s takes for %s as many values as ever: %d', (key, text, count) => {
  expect(valuesTaken(layouts[key], text)).toBe(count)
})

test.each([
  ['さくらの夜と、声', '夜声'],
  ['あの、さくら', 'あのさくら'],
  ['I am、ここ', 'Iam'],
])('of %s one of %s goes wrong', (text, expected) => {
  const found = new Set<string>()
  for (let seed = 0; seed < 60; seed++) {
    const input = { text, n: 8, W: 1920, H: 1080, dur: 4 }
    const { wrong } = layouts.hrWrongOne.plan(rng(seed), input, STYLES.noir) as { wrong: number }
    found.add([...text][wrong])
  }
  expect([...found].sort()).toEqual([...new Set(expected)].sort())
})

test.each([
  ['サ', 'さ'],
  ['Love', 'E'],
])('the spirit board has lit the letter of the last glyph of %s: %s', (text, letter) => {
  const { glyphs } = drawn(layouts.hrOuija, text, { at: 2.1, params: { latin: text === 'Love' } })
  expect(glyphs.filter(({ color }) => color === accent).map(({ ch }) => ch)).toEqual([letter])
})

test.each([
  [1920, 1080],
  [1080, 1920],
  [1080, 1080],
])('what is written on the poster keeps off its slips in a frame of %d x %d', (W, H) => {
  const text = '夜明けの色をまだ覚えてる'
  const { glyphs } = drawn(layouts.hrMissing, text, { W, H, params: { ang: 0, torn: 1 } })
  const slips = 0.05 * H + 0.86 * 0.9 * H
  expect(Math.min(...glyphs.map(({ y, px }) => Math.abs(y - slips) - px / 2))).toBeGreaterThan(0)
})

test('dates and times are ones that a camera could have printed', () => {
  for (let seed = 0; seed < 400; seed++) {
    expect(fakeDate(seed)).toMatch(/^(19(8[7-9]|9\d)|200[0-5])\/(0[1-9]|1[0-2])\/(0[1-9]|1\d|2[0-8])$/)
    expect(fakeTime(seed)).toMatch(/^0[23]:[0-5]\d:[0-5]\d$/)
  }
})

/** The glyphs that show after a recipe, as one line or each as an item of its own. */
const seen = (group: 'enter' | 'exit', key: string, p: number, cut: Partial<Cut>, single = false) => {
  const characters = [...(cut.text ?? '')]
  const items = single ? characters.map((text, mi) => ({ text, mi })) : [{ text: cut.text }]
  const ops = items.flatMap((fields) => opsOf(after(horror[group]![key], p, fields, envAt(3.8, cut))))
  return characters.filter((_, i) => !ops[i]?.hide).join('')
}

test('glyphs come and go alike, whether or not each is an item of its own', () => {
  for (let seed = 1; seed < 9; seed++) {
    const cut = { text: '夜明けの色を覚えて', seed }
    for (const p of [0.1, 0.35, 0.5, 0.7, 0.9]) {
      expect(seen('enter', 'hrUneasy', p, cut, true)).toBe(seen('enter', 'hrUneasy', p, cut))
      for (const key of ['hrPulledDown', 'hrLookBack', 'hrShiver', 'hrTurnAway']) {
        expect(seen('exit', key, p, cut, true), key).toBe(seen('exit', key, p, cut))
      }
    }
    expect(seen('enter', 'hrUneasy', 0.97, cut)).toBe(cut.text)
  }
})

test.each([
  ['あの夜に', ['夜']],
  ['あ夜に声', ['夜', '声']],
  ['あのに', ['あ', 'の', 'に']],
])('of %s one of %j looks back', (text, expected) => {
  const left = Array.from({ length: 40 }, (_, seed) => seen('exit', 'hrLookBack', 0.5, { text, seed }))
  expect(new Set(left)).toEqual(new Set(expected))
})

test('without motion nothing moves, but the light fails all the same', () => {
  const still = (key: string) =>
    Array.from({ length: 60 }, (_, step) => {
      const env = envAt(2, {}, { step, fx: { ...envAt().fx, motion: 0 } })
      const { alpha, ...it } = after(horror.hold![key], 1, {}, env)
      const moves = opsOf(it as ReturnType<typeof after>).flatMap((op) => [op?.dx, op?.dy, op?.rot])
      return alpha === 1 && moves.every((value) => !value)
    })
  for (const key of ['hrTwitch', 'hrStare', 'hrLagOne']) expect(still(key)).not.toContain(false)
  expect(still('hrFlickerLight')).toContain(false)
})

/** The lyric with a treatment, on nothing. */
const treated = (treat: string, treatP: Params, lt: number, cut: Partial<Cut> = {}, text = '夜空に響く') => {
  const lyric: TextItem = { text, font: 'gothic_bold', size: 200, x: 960, y: 540, color: '#FFFFFF' }
  return shoot({ text, treat, treatP, ...cut }, lt, (env) => mainDraw(env, { ...lyric })).pixels
}

test('old letters have holes and nothing else, also where an entrance uncovers them', () => {
  for (const [enter, lt] of [
    ['cut', 2],
    ['hrClawReveal', 0.3],
  ] as const) {
    const [whole, worn] = ['', 'hrEroded'].map((treat) =>
      treated(treat, { dens: 1.2, scr: true }, lt, { enter }),
    )
    expect(difference(whole, worn)).toBeGreaterThan(200)
    expect(ink(worn)).toBeLessThan(ink(whole))
    expect(worn.every((value, i) => i % 4 < 3 || value <= whole[i] + 2)).toBe(true)
  }
})

test('a bar that goes on in the next line leaves the rest of both alone', () => {
  const text = '夜空に\n響く声'
  const [whole, barred] = ['', 'hrRedact'].map((treat) =>
    treated(treat, { at: 0.3, frac: 0.34, from: 0.5 }, 1, {}, text),
  )
  const inkIn = (pixels: Uint8ClampedArray, x: number, y: number) => {
    let sum = 0
    for (let row = y - 20; row < y + 20; row++)
      sum += ink(pixels.subarray(4 * (480 * row + x - 20), 4 * (480 * row + x + 20)))
    return sum
  }
  const covered = [102, 167].map((y) => [190, 240, 290].map((x) => inkIn(barred, x, y) > inkIn(whole, x, y)))
  expect(covered).toEqual([
    [false, false, true],
    [true, false, false],
  ])
})
