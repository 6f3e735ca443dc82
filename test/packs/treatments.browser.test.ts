/*
 * Tests the treatments that decorate lyric letters, both through the fields they set on an item
 * and through the pixels that result. `dressed` applies one treatment to a fresh item, and
 * `singly` does so for a lyric split into letters. Items of one lyric have to share an `env`,
 * because marks and plates are settled across them and not per item. The drawing tests then pass
 * the dressed items to `drawFx` in reading order, as a later letter can depend on the plate of an
 * earlier one.
 */
import { expect, test } from 'vitest'
import '../../src'
import type { DrawEnv, LyricItem, Params, TextItem } from '../../src/contract'
import { mk } from '../../src/core'
import { combineChar } from '../../src/glyphs'
import { drawFx, mainDraw } from '../../src/motion'
import { treatmentsAndTransitions } from '../../src/packs/treatments-and-transitions'
import { measured } from '../../src/text'
import { after, envAt, lyricItem, opsOf } from '../kit/lyric-item'

const treat = treatmentsAndTransitions.treat!

/** The item after a treatment with these params. */
const dressed = (key: string, P: Params, fields: Partial<TextItem> = {}, env = envAt(1.5)): LyricItem => {
  // The treatment changes the item in place, so a new one is made for each call and then handed
  // back.
  const it = lyricItem(fields)
  treat[key].apply(env, it, P)
  return it
}

/** The letters of a lyric as items of their own. */
const singly = (key: string, P: Params, text: string, env = envAt(1.5, { text })) =>
  [...text].map((ch, mi) => dressed(key, P, { text: ch, mi, x: 200 * (mi + 1) }, env))

test('text on a plate keeps its colours, and has no marks', () => {
  // Letters in the colour of the ground are how text on a plate is recognised, so the item is
  // given exactly that colour.
  const color = envAt(0).sc.bg
  for (const key of ['rainbow', 'karaoke', 'circled', 'spotChar', 'ransom']) {
    const { charFns, pre, post, stroke } = after(treat[key], 0, { color })
    // `toEqual` ignores undefined fields, so this demands an empty `charFns` and none of `pre`,
    // `post` or `stroke`. The key is passed as a message to tell which treatment failed.
    expect({ charFns, pre, post, stroke }, key).toEqual({ charFns: [] })
  }
  expect(after(treat.monoGrid, 0, { color }).pre).toBeUndefined()
})

test('one letter of the lyric is marked: a kanji if there is any, whether or not each is an item', () => {
  // Writes one digit for each character, 1 where there is an operation and 0 where it is null, so
  // that whole and split lyrics can be compared as strings.
  const marked = (items: LyricItem[]) =>
    items.flatMap((it) => opsOf(it).map((op) => Number(op !== null))).join('')
  // The kanji here are 夜 and 響, and `r` 0.9 picks the later one: the fourth character, hence
  // 00010.
  const P = { v: 'disc', k: 1.1, r: 0.9 }
  const env = envAt(1.5, { text: 'の夜、響く' })
  expect(marked([dressed('spotChar', P, { text: 'の夜、響く' }, env)])).toBe('00010')
  expect(marked([dressed('spotChar', P, { text: '夜' }, env)])).toBe('0') // that pass has its one
  expect(marked(singly('spotChar', P, 'の夜、響く'))).toBe('00010')
})

test('also a hurried layout has only one letter marked', () => {
  const cut = { treat: 'spotChar', treatP: { v: 'disc', k: 1.1, r: 0 } }
  const env = envAt(3, cut, { pace: 2 })
  // Both texts contain kanji, so either could be marked. Drawn through the same `env`, the first
  // takes the mark and the second must go without.
  const items = ['夜空', '響く'].map((text) => lyricItem({ text }))
  for (const it of items) mainDraw(env, it)
  expect(items.map(({ pre }) => Boolean(pre))).toEqual([true, false])
})

/** Draws the items, and counts the brackets that are opened and closed. */
const brackets = (env: DrawEnv, items: LyricItem[]) => {
  let drawn = ''
  // Replaces the partial line drawing and looks at its first two points. A stroke that starts by
  // going left opens the bracket, and one that starts by going right closes it.
  env.polyPartial = ([[x0], [x1]]) => void (drawn += x0 > x1 ? '「' : '」')
  for (const it of items) drawFx(env, it)
  return drawn
}

test.each([
  [['夜空に響く'], '「」'],
  [['夜空に', '響く'], '「」'],
  [[...'夜空に響く'], '「」'],
  [['夜空に響く', ...'夜空に響く'], '「」'],
  [['響く'], '」'],
])('the lyric set as %j has its brackets once', (texts, expected) => {
  const env = envAt(1.5)
  const first = texts.findIndex((text) => text.length === 1)
  const items = texts.map((text, i) => {
    // `mi` counts within a run of single letters. In the mixed case `first` is 1, so the whole
    // line gets -1 and its letters 0 to 4; without single letters `first` is -1 and the plain
    // index is used.
    return dressed('bracketsQuote', { v: 'single', k: 0.06 }, { text, mi: first < 0 ? i : i - first }, env)
  })
  expect(brackets(env, items)).toBe(expected)
})

test('stencils leave alone what is one level stroke', () => {
  const cut = opsOf(dressed('stencilGap', { v: 'one', at: 0, g: 0.04 }, { text: 'コー一ヒ' }))
  // ー and 一 are single level strokes, and a gap across them could take away most of the sign, so
  // they get no operation; コ and ヒ do.
  expect(cut.map((op) => Boolean(op))).toEqual([true, false, false, true])
})

test.each<[string, Partial<TextItem>, number, number]>([
  ['wide enough', {}, 1.1, 1],
  ['as wide as the frame', { size: 340 }, 1.728 / 1.7, 1],
  ['wider than the frame', { size: 400 }, 1.1, 1],
  ['a single letter', { text: '夜' }, 1, 1],
])('spaced letters: %s', (_what, fields, longer) => {
  const before = measured(lyricItem(fields)).w
  // The asked growth is 1.1. At size 340 it stops at 1.728 / 1.7, about 1.016, while text that is
  // already too wide at 400 still gets the full 1.1. One letter has no gap to widen and keeps its
  // width.
  expect(measured(dressed('kerningWide', { t: 0.4, grow: 1.1 }, fields)).w / before).toBeCloseTo(longer, 2)
})

test.each(['left', 'center', 'right'] as const)('letters of many sizes stay in their place: %s', (align) => {
  const it = dressed('sizeWave', { v: 'alt', k: 0.7, rev: false }, { align })
  // Finds the outer edges of the text with or without the operations. Each glyph is scaled about
  // its own middle, so half of `g.w * s` goes to either side; a missing operation counts as no
  // shift and scale 1.
  const edges = (moved: boolean) => {
    const ops = opsOf(it)
    const ends = measured(it).lay.flatMap((g, i) => {
      const { dx = 0, s = 1 } = (moved && ops[i]) || {}
      return [g.x + dx - (g.w * s) / 2, g.x + dx + (g.w * s) / 2]
    })
    return {
      left: Math.min(...ends),
      right: Math.max(...ends),
      center: (Math.min(...ends) + Math.max(...ends)) / 2,
    }
  }
  // Only the edge named by the alignment has to stay: left-aligned text may move its right end
  // when letters shrink, but not its left.
  expect(edges(true)[align]).toBeCloseTo(edges(false)[align])
  expect(edges(true).right - edges(true).left).toBeCloseTo(452)
})

test('every item is sung by itself, from its own beginning', () => {
  // A `post` stands for the sung part having begun. Two items start at 0 and the third a second
  // later.
  const sung = (lt: number) =>
    [0, 0, 1].map(
      (delay) => !!dressed('karaoke', { sp: 0.8, ol: false }, { delay }, envAt(lt, { inDur: 0.5 })).post,
    )
  // At 0.4 the first two have begun. The third is in the same state at 1.4, since 1.4 - 1 = 0.4 is
  // its own time; at 0.25 none has started.
  expect([0.25, 0.4, 1.4].map(sung)).toEqual([
    [false, false, false],
    [true, true, false],
    [true, true, true],
  ])
})

test.each<[string, Params]>([
  ['stencilGap', { v: 'two', at: 0, g: 0.04 }],
  ['cutShift', { at: 0, d: 0.12, line: false }],
])('%s leaves letters whole while they are being written', (key, P) => {
  const it = dressed(key, P)
  // The same item is read twice, with `dash` 0.5 for a letter half written and 1 for a finished
  // one. A `clipY` may appear only in the second case.
  const isCut = (dash: number) => opsOf(Object.assign(it, { dash })).some((op) => op?.clipY)
  expect([0.5, 1].map(isCut)).toEqual([false, true])
})

/** The pixels of these items, drawn one after another with a treatment. */
const pixelsOf = (text: string, items: Partial<TextItem>[], key: string, P: Params): Uint32Array => {
  const ctx = mk(600, 400).getContext('2d')!
  const env = envAt(1.5, { text }).derive({ ctx, scale: 1 })
  for (const fields of items) {
    const it = dressed(key, P, fields, env)
    // The treatment gathers its functions in `charFns`; they are joined into the single `charFn`
    // before the item is drawn.
    drawFx(env, Object.assign(it, { charFn: combineChar(it.charFns) }))
  }
  // Viewing the bytes as 32-bit numbers gives one value per pixel, so a colour with its alpha can
  // be compared at once and 0 means nothing was drawn.
  return new Uint32Array(ctx.getImageData(0, 0, 600, 400).data.buffer)
}

/** How much of the ink in one picture is the same in another. */
const kept = (ink: number, before: Uint32Array, later: Uint32Array) => {
  // Takes the pixels that had this colour and returns the share that still has it: 1 if none were
  // covered. If the colour was absent the result is NaN, which fails the comparison instead of
  // passing it.
  const places = [...before.keys()].filter((i) => before[i] === ink)
  return places.filter((i) => later[i] === ink).length / places.length
}

test.each<[string, Params]>([
  ['circled', { v: 'disc', k: 0.7 }],
  ['spotChar', { v: 'diamond', k: 1.1, r: 0.9 }],
])('%s: where every letter is an item, the plate of a narrow one spares the one before', (key, P) => {
  // At size 200 the letters stand 90 apart, so a plate around the narrow l would reach well over
  // the o before it.
  const letters = [...'ol'].map((text, mi) => ({ text, mi, size: 200, x: 200 + 90 * mi, y: 200 }))
  const alone = pixelsOf('ol', letters.slice(0, 1), key, P)
  const ink = alone[200 * 600 + (key === 'circled' ? 172 : 160)] // on the left of the o
  expect(kept(ink, alone, pixelsOf('ol', letters, key, P))).toBeGreaterThan(0.85)
})

test.each([
  ['stands on it', 'lil', 0, [200, 260, 440]],
  ['reaches onto it', '明けの', 0, [200, 400, 600]],
  ['stands on it where it is cut off before', 'olil', 0.3, [110, 200, 260, 440]],
])(
  "a letter in the plate's colour that %s takes another; one beside it keeps its own",
  (_how, lyric, r, xs) => {
    const env = envAt(1.5, { text: lyric }).derive({ ctx: mk(600, 400).getContext('2d')!, scale: 1 })
    const { fg, accent } = env.sc
    const colours = [...lyric].map((text, mi) => {
      // Letters to the right of x 200 start in the accent, the others in the foreground colour.
      const fields = { text, mi, size: 200, x: xs[mi], color: xs[mi] > 200 ? accent : fg }
      const it = dressed('spotChar', { v: 'disc', k: 1.1, r }, fields, env)
      drawFx(env, Object.assign(it, { charFn: combineChar(it.charFns) }))
      return it.color
    })
    // The middle letter, at 260 or 400, overlaps the plate and must change from the accent to the
    // foreground; the last one is clear of it and keeps the accent. In "olil", `r` 0.3 of four
    // letters picks the second, so the extra o in front is cut off here.
    expect(colours.slice(-3)).toEqual([fg, fg, accent])
  },
)

test('a plate that spares the letter before is whole on its other side', () => {
  const letters = [...'ol'].map((text, mi) => ({ text, mi, size: 200, x: 200 + 90 * mi, y: 200 }))
  const pixels = pixelsOf('ol', letters, 'spotChar', { v: 'diamond', k: 1.1, r: 0.9 })
  // Pixel 480 in row 200 lies 190 to the right of the l, on the side away from the o. Something
  // must be painted there, so sparing the o may not shrink the plate as a whole.
  expect(pixels[200 * 600 + 480]).not.toBe(0)
})

test('letters that the water has not reached are empty down to their tails', () => {
  const ctx = mk(600, 400).getContext('2d')!
  const env = envAt(0).derive({ ctx, scale: 1 })
  const it = dressed('waterline', { lvl: 0.5, c: 1, k: 0.02 }, { text: 'gy', size: 300, x: 300, y: 150 }, env)
  expect(it.fill).not.toBe(false) // or entrances would take it for a hollow copy, and leave out their props
  // Without the outline and the `pre` step only the filling remains, and at time 0 there must be
  // none of it. The tails of g and y matter because they reach below the other parts of the
  // letters.
  drawFx(env, { ...it, stroke: 0, pre: null })
  expect(ctx.getImageData(0, 0, 600, 400).data.some(Boolean)).toBe(false)
})
