import { expect, test } from 'vitest'
import type { DrawEnv, LyricItem, Params, TextItem } from '../../src/contract'
import { drawFx } from '../../src/motion'
import { treatmentsAndTransitions } from '../../src/packs/treatments-and-transitions'
import { measured } from '../../src/text'
import { after, envAt, lyricItem, opsOf } from '../kit/lyric-item'

const treat = treatmentsAndTransitions.treat!

/** The item after a treatment with these params. */
const dressed = (key: string, P: Params, fields: Partial<TextItem> = {}, env = envAt(1.5)): LyricItem => {
  const it = lyricItem(fields)
  treat[key].apply(env, it, P)
  return it
}

/** The letters of a lyric as items of their own. */
const singly = (key: string, P: Params, text: string, env = envAt(1.5, { text })) =>
  [...text].map((ch, mi) => dressed(key, P, { text: ch, mi, x: 200 * (mi + 1) }, env))

test('text on a plate keeps its colours, and has no marks', () => {
  const color = envAt(0).sc.bg
  for (const key of ['rainbow', 'karaoke', 'circled', 'spotChar', 'ransom']) {
    const { charFns, pre, post, stroke } = after(treat[key], 0, { color })
    expect({ charFns, pre, post, stroke }, key).toEqual({ charFns: [] })
  }
  expect(after(treat.monoGrid, 0, { color }).pre).toBeUndefined()
})

test('one letter of the lyric is marked: a kanji if there is any, whether or not each is an item', () => {
  const marked = (items: LyricItem[]) =>
    items.flatMap((it) => opsOf(it).map((op) => Number(op !== null))).join('')
  const P = { v: 'disc', k: 1.1, r: 0.9 }
  const env = envAt(1.5, { text: 'の夜、響く' })
  expect(marked([dressed('spotChar', P, { text: 'の夜、響く' }, env)])).toBe('00010')
  expect(marked([dressed('spotChar', P, { text: '夜' }, env)])).toBe('0') // that pass has its one
  expect(marked(singly('spotChar', P, 'の夜、響く'))).toBe('00010')
})

/** Draws the items, and counts the brackets that are opened and closed. */
const brackets = (env: DrawEnv, items: LyricItem[]) => {
  let drawn = ''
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
    return dressed('bracketsQuote', { v: 'single', k: 0.06 }, { text, mi: first < 0 ? i : i - first }, env)
  })
  expect(brackets(env, items)).toBe(expected)
})

test('stencils leave alone what is one level stroke', () => {
  const cut = opsOf(dressed('stencilGap', { v: 'one', at: 0, g: 0.04 }, { text: 'コー一ヒ' }))
  expect(cut.map((op) => Boolean(op))).toEqual([true, false, false, true])
})

test.each<[string, Partial<TextItem>, number, number]>([
  ['wide enough', {}, 1.1, 1],
  ['as wide as the frame', { size: 340 }, 1.728 / 1.7, 1],
  ['wider than the frame', { size: 400 }, 1.1, 1],
  ['a single letter', { text: '夜' }, 1, 1],
])('spaced letters: %s', (_what, fields, longer) => {
  const before = measured(lyricItem(fields)).w
  expect(measured(dressed('kerningWide', { t: 0.4, grow: 1.1 }, fields)).w / before).toBeCloseTo(longer, 2)
})

test.each(['left', 'center', 'right'] as const)('letters of many sizes stay in their place: %s', (align) => {
  const it = dressed('sizeWave', { v: 'alt', k: 0.7, rev: false }, { align })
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
  expect(edges(true)[align]).toBeCloseTo(edges(false)[align])
  expect(edges(true).right - edges(true).left).toBeCloseTo(452)
})

test('the lyric is sung from letter to letter, also where each is an item', () => {
  const sung = (lt: number) =>
    singly('karaoke', { sp: 0.8, ol: false }, '夜空に響く', envAt(lt, { outDur: 0.5 })).map((it) =>
      Number(!!it.post),
    )
  expect([0.3, 1.2, 1.9, 3.4].map((lt) => sung(lt).join(''))).toEqual(['00000', '11000', '11110', '11111'])
})
