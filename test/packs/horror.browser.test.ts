/*
 * Tests a whole pack: layouts, entrances, exits, holds and treatments. Layouts are planned from
 * seeds or drawn and read back as glyphs, recipes are run at a given progress, and treatments are
 * judged by the pixels of a rendered cut. Choices that depend on a seed are repeated over many
 * seeds, and the set of outcomes is compared. The pack is registered first, because the cuts
 * further down name treatments by key.
 */
import { expect, test } from 'vitest'
import type { Cut, Params, TextItem } from '../../src/contract'
import { rng } from '../../src/core'
import { mainDraw } from '../../src/motion'
import { horror } from '../../src/packs/horror'
import { fakeDate, fakeTime } from '../../src/packs/horror/kit'
import { registerPack } from '../../src/packs/pack'
import { renderLayout } from '../../src/render/layout-clock'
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
  ['hrDoorGap', '너의 목소리', 5],
  ['hrWrongOne', '夜の声', 6],
  ['hrWrongOne', '！？', 5], // nothing that could go wrong
])('%s takes for %s as many values as ever: %d', (key, text, count) => {
  expect(valuesTaken(layouts[key], text)).toBe(count)
})

// Kanji are preferred where there are some. Without them, any letter may be chosen, but neither
// punctuation nor a space; in mixed text without kanji the Latin letters go before kana.
test.each([
  ['さくらの夜と、声', '夜声'],
  ['あの、さくら', 'あのさくら'],
  ['I am、ここ', 'Iam'],
])('of %s one of %s goes wrong', (text, expected) => {
  const found = new Set<string>()
  for (let seed = 0; seed < 60; seed++) {
    const input = { text, n: 8, W: 1920, H: 1080, dur: 4 }
    const { wrong } = layouts.hrWrongOne.plan(rng(seed), input, STYLES.noir) as { wrong: number }
    // The plan gives an index into code points, which is why the text is spread before looking it
    // up.
    found.add([...text][wrong])
  }
  // Over 60 seeds every candidate has to turn up and nothing else. Both sides are sorted because
  // the set keeps the order of discovery.
  expect([...found].sort()).toEqual([...new Set(expected)].sort())
})

// The board has its own set of letters: katakana is looked up as hiragana, and a small Latin
// letter as a capital.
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
  // The slips begin at 0.824 of the height, about 890 in a frame 1080 high. With an angle of 0
  // this edge is level, so y alone decides.
  const slips = 0.05 * H + 0.86 * 0.9 * H
  // Distance from the edge less half the glyph size: above zero, no glyph touches the edge from
  // either side.
  expect(Math.min(...glyphs.map(({ y, px }) => Math.abs(y - slips) - px / 2))).toBeGreaterThan(0)
})

test('the torch has reached the last glyph before a long exit begins', () => {
  // 2 seconds less an exit of 0.9 leave 1.1, which is the very moment that is shot.
  const cut = { text: '夜明けの色を覚えて', dur: 2, inDur: 0.1, outDur: 0.9 }
  const params = { font: 'gothic_black', path: 'read', rk: 1, dark: 0.96, dust: false, sx: 0, sy: 0 }
  const { pixels } = shoot({ ...cut, params }, 1.1, (env) => renderLayout(layouts.hrFlashlight, env))
  // Looks at the red byte of the pixels in the rightmost 17 percent of an image 480 pixels wide,
  // where the end of the line stands.
  const lit = pixels.filter((red, i) => i % 4 === 0 && (i / 4) % 480 > 0.83 * 480 && red > 128)
  expect(lit.length).toBeGreaterThan(100)
})

test('dates and times are ones that a camera could have printed', () => {
  for (let seed = 0; seed < 400; seed++) {
    // Years run from 1987 to 2005, and days stop at 28, so that the date exists in every month.
    expect(fakeDate(seed)).toMatch(/^(19(8[7-9]|9\d)|200[0-5])\/(0[1-9]|1[0-2])\/(0[1-9]|1\d|2[0-8])$/)
    expect(fakeTime(seed)).toMatch(/^0[23]:[0-5]\d:[0-5]\d$/)
  }
})

/** The glyphs that show after a recipe, as one line or each as an item of its own. */
const seen = (group: 'enter' | 'exit', key: string, p: number, cut: Partial<Cut>, single = false) => {
  const characters = [...(cut.text ?? '')]
  const items = single ? characters.map((text, mi) => ({ text, mi })) : [{ text: cut.text }]
  // Flattening gives one operation per character in both modes, so the indices match those of the
  // text.
  const ops = items.flatMap((fields) => opsOf(after(horror[group]![key], p, fields, envAt(3.8, cut))))
  return characters.filter((_, i) => !ops[i]?.hide).join('')
}

test('glyphs come and go alike, whether or not each is an item of its own', () => {
  for (let seed = 1; seed < 9; seed++) {
    const cut = { text: '夜明けの色を覚えて', seed }
    for (const p of [0.1, 0.35, 0.5, 0.7, 0.9]) {
      // An item that holds one glyph must reach the same decision as the whole line, which it can
      // do only from the cut and its index.
      expect(seen('enter', 'hrUneasy', p, cut, true)).toBe(seen('enter', 'hrUneasy', p, cut))
      for (const key of ['hrPulledDown', 'hrLookBack', 'hrShiver', 'hrTurnAway']) {
        expect(seen('exit', key, p, cut, true), key).toBe(seen('exit', key, p, cut))
      }
    }
    // Near the end of the entrance no glyph may be missing.
    expect(seen('enter', 'hrUneasy', 0.97, cut)).toBe(cut.text)
  }
})

test.each([
  ['あの夜に', ['夜']],
  ['あ夜に声', ['夜', '声']],
  ['あのに', ['あ', 'の', 'に']],
  ['I am up', ['I', 'a', 'm', 'u', 'p']],
  ['あ の 夜 に', ['夜']],
])('of %s one of %j looks back', (text, expected) => {
  // Halfway through a single glyph is left, and 40 seeds must between them leave every candidate.
  const left = Array.from({ length: 40 }, (_, seed) => seen('exit', 'hrLookBack', 0.5, { text, seed }))
  expect(new Set(left)).toEqual(new Set(expected))
})

test('without motion nothing moves, but the light fails all the same', () => {
  const still = (key: string) =>
    Array.from({ length: 60 }, (_, step) => {
      const env = envAt(2, {}, { step, fx: { ...envAt().fx, motion: 0 } })
      // Opacity is taken out of the item, so that light and movement can be judged apart.
      const { alpha, ...it } = after(horror.hold![key], 1, {}, env)
      const moves = opsOf(it as ReturnType<typeof after>).flatMap((op) => [op?.dx, op?.dy, op?.rot])
      // Missing shifts and shifts of 0 both count as rest.
      return alpha === 1 && moves.every((value) => !value)
    })
  for (const key of ['hrTwitch', 'hrStare', 'hrLagOne']) expect(still(key)).not.toContain(false)
  // One step out of 60 with the light down is enough.
  expect(still('hrFlickerLight')).toContain(false)
})

/** The lyric with a treatment, on nothing. */
const treated = (treat: string, treatP: Params, lt: number, cut: Partial<Cut> = {}, text = '夜空に響く') => {
  const lyric: TextItem = { text, font: 'gothic_bold', size: 200, x: 960, y: 540, color: '#FFFFFF' }
  return shoot({ text, treat, treatP, ...cut }, lt, (env) => mainDraw(env, { ...lyric })).pixels
}

test('old letters are pitted in the colour of the ground, each time in the same places', () => {
  const worn = (lt: number) => treated('hrEroded', { dens: 1.2, scr: true }, lt)
  const light = (pixels: Uint8ClampedArray) => pixels.filter((value, i) => i % 4 === 0 && value > 128).length
  // The pits must cost at least 3 percent of the bright pixels; without this, a treatment that did
  // nothing would pass the next check.
  expect(light(worn(2))).toBeLessThan(0.97 * light(treated('', {}, 2)))
  expect(difference(worn(2), worn(3))).toBe(0)
})

test('a bar hides its run of the line until it is pulled off', () => {
  const barred = (lt: number) => ink(treated('hrRedact', { at: 0.3, frac: 0.4, from: 0 }, lt))
  const whole = ink(treated('', {}, 1))
  // The bar covers more than the strokes it hides, so there is more ink while it lies there and
  // about the usual amount afterwards.
  expect(barred(1)).toBeGreaterThan(1.3 * whole)
  expect(barred(3)).toBeLessThan(1.2 * whole)
})

test('drips stay on their letters while a hold moves the line', () => {
  const dripsAfter = (moved: number) => {
    const starts: number[] = []
    // Records the x at which each stroke starts instead of drawing it.
    const env = envAt(3, {}, { line: ([[x]]) => void starts.push(x) })
    const it = after(horror.treat!.hrInkBleed, 0, { text: '夜明けの色を覚えてる' }, env)
    // The item is moved after the treatment has run and before its post step draws, as a hold
    // would do.
    it.x += moved
    it.post?.(env, it, null)
    return starts
  }
  // Without any drip the comparison below would prove nothing.
  expect(dripsAfter(0)).not.toEqual([])
  for (const moved of [1, 2, 9]) expect(dripsAfter(moved)).toEqual(dripsAfter(0))
})

test('glyphs creep alike wherever the line stands, also about the origin of a card', () => {
  const ops = (x: number, y: number) => opsOf(after(horror.enter!.hrBlinkCreep, 0.1, { x, y }))
  expect(ops(0, 0)).toEqual(ops(960, 540))
})

test.each([0.3, 0.4, 0.5, 0.6])('the spirit board spells a cut of %d s from its beginning', (dur) => {
  const text = '一二三四'
  const shown = Array.from({ length: 30 }, (_, i) => {
    const scene = { dur, inDur: 0.05, outDur: 0, enter: 'cut', at: (i * dur) / 30 }
    const { glyphs } = drawn(layouts.hrOuija, text, scene)
    // The sum is finite only if both coordinates are, so one test covers the two.
    expect(glyphs.every(({ x, y }) => Number.isFinite(x + y))).toBe(true)
    // Keeps the glyphs of the lyric and leaves out the board's own letters.
    return glyphs.flatMap(({ ch }) => (text.includes(ch) ? [ch] : [])).join('')
  })
  // What has been spelled is at each moment a beginning of the text; an empty one is allowed.
  for (const read of shown) expect(text.startsWith(read)).toBe(true)
  expect(shown.at(-1)).toBe(text)
})
