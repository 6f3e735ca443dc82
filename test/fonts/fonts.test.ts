/*
 * Checks how the language of a project is found, and how language and font key together decide the
 * CSS font string, the caption, the character pools and the list of fonts a plan needs. The
 * language in force is module state that `setLang` changes and most of the other functions answer
 * by, so it is set back to Japanese before each test. User fonts are added to the shared `FONTS`
 * table and must be removed again by the test that adds them.
 */
import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import type { LyricLanguage } from '../../src/contract'
import {
  addUserFont,
  detectLang,
  FONTS,
  faceOf,
  fontCSS,
  fontsOfPlan,
  lang,
  missingUserFonts,
  onLangChange,
  pool,
  resolveLang,
  SAFE_FONT_KEY,
  safeFamily,
  setLang,
} from '../../src/fonts'

const LANGUAGES: LyricLanguage[] = ['ja', 'zh-Hant', 'zh-Hans', 'ko', 'en']
beforeEach(() => setLang('ja'))

describe('detectLang', () => {
  // The rows sit on both sides of each limit. Hangul wins only when it outnumbers kana: two to one
  // is ko, two to two is ja. One kana among 30 Han characters still means Japanese, among 40 it no
  // longer does. A tie between traditional 們 and simplified 爱 goes to zh-Hant, while 们 and 爱
  // together give zh-Hans.
  it.each<[string | undefined, LyricLanguage]>([
    [undefined, 'ja'],
    ['2024 — 100%!', 'ja'],
    ['hello', 'ja'],
    ['hello world', 'en'],
    ['Ｈｅｌｌｏ　ｅｔｅ', 'en'],
    ['étoile filante 7×7', 'en'],
    ['abcdefghij夢', 'ja'],
    ['abcdefghijklmnopqrstuvwxyza夢', 'en'],
    ['가나あ', 'ko'],
    ['가나あい', 'ja'],
    [`${'夢'.repeat(30)}の`, 'ja'],
    [`${'夢'.repeat(40)}の`, 'zh-Hant'],
    ['夢・光ー星', 'zh-Hant'],
    ['我們的爱', 'zh-Hant'],
    ['我们的爱', 'zh-Hans'],
    ['夢', 'ja'],
    ['𠮟𠮟', 'zh-Hant'],
    ['ｱｲ', 'ja'],
  ])('%j is %s', (text, expected) => {
    expect(detectLang(text)).toBe(expected)
  })

  it('gives way to a language that the project names, and reads lyric and title together', () => {
    expect(resolveLang({ lang: 'ko', lyrics: 'hello world' })).toBe('ko')
    expect(resolveLang({ lang: 'auto', lyrics: 'hel', title: 'lo world' })).toBe('en')
    // Every plain object inherits the name `constructor`, so a lookup that did not ask for own
    // keys would take it for a known language. It must fall through to detection instead.
    expect(resolveLang({ lang: 'constructor' as 'auto', lyrics: '我们' })).toBe('zh-Hans')
    expect(resolveLang({})).toBe('ja')
  })
})

test('a change of language empties the caches once, when it is already in force', () => {
  const seen: string[] = []
  // `lang` is a live import, read when the listener runs. Recording it shows that the new language
  // already holds when the caches are emptied, so nothing is refilled for the old one.
  onLangChange(() => seen.push(lang))
  // 'ja' is in force at the start and 'auto' resolves to it, so neither is reported. The second
  // 'ko' changes nothing, 'fr' falls back to 'ja', and 'constructor' does the same without a
  // further change, which leaves three reports out of seven calls.
  for (const code of ['ja', 'auto', 'ko', 'ko', 'fr', 'constructor', 'zh-Hans']) setLang(code)
  expect(seen).toEqual(['ko', 'ja', 'zh-Hans'])
})

describe('faceOf', () => {
  const SANS = '"Noto Sans JP","Noto Sans CJK JP","Hiragino Sans","Yu Gothic","Meiryo",sans-serif'
  const SERIF = '"Noto Serif JP","Noto Serif CJK JP","Hiragino Mincho ProN","Yu Mincho",serif'
  const KR_SANS = '"Noto Sans KR","Noto Sans CJK KR","Apple SD Gothic Neo","Malgun Gothic"'
  const KR_SERIF = '"Noto Serif KR","Noto Serif CJK KR","AppleMyungjo","Batang"'

  // Korean puts its own fallbacks before the Japanese ones, even for 'dot', which keeps its
  // Japanese face. Unknown or absent keys draw with the default sans face.
  it.each([
    ['ja', 'mincho', `500 48.00px "Noto Serif JP",${SERIF}`],
    ['en', 'mono', `500 48.00px "IBM Plex Mono","IBM Plex Sans JP",${SANS}`],
    ['ja', 'constructor', `700 48.00px "Noto Sans JP",${SANS}`],
    ['ja', undefined, `700 48.00px "Noto Sans JP",${SANS}`],
    ['ko', 'sansui', `500 48.00px "IBM Plex Sans KR",${KR_SANS},${SANS}`],
    ['ko', 'klee', `700 48.00px "Gowun Batang",${KR_SERIF},${SERIF}`],
    ['ko', 'pop', `400 48.00px "Do Hyeon",${KR_SANS},${SANS}`],
    ['ko', 'dot', `400 48.00px "DotGothic16",${KR_SANS},${SANS}`],
    ['ko', 'constructor', `700 48.00px "Noto Sans JP",${KR_SANS},${SANS}`],
  ])('in %s draws %s with %s', (code, key, css) => {
    setLang(code)
    expect(fontCSS(key, 48)).toBe(css)
    // Asked again, so that an answer kept from the first call is checked as well.
    expect(fontCSS(key, 48)).toBe(css)
  })

  it('names the face for captions', () => {
    const caption = (key: string) => [faceOf(key).name, faceOf(key).label, faceOf(key).weight]
    setLang('zh-Hant')
    expect(caption('gothic_black')).toEqual(['Noto Sans TC', 'Noto Sans TC 900', 900])
    expect(caption('pop')).toEqual(['Huninn', 'Huninn', 400])
    expect(caption('mono')).toEqual(['IBM Plex Mono', 'IBM Plex Mono', 500])
    setLang('ja')
    expect(caption('mincho_black')).toEqual([undefined, 'Zen Old Mincho Black', 900])
  })
})

test('a user face draws in every language and makes the engine measure again', () => {
  const forget = vi.fn()
  onLangChange(forget)
  setLang('ko')
  // Changing to Korean has already called the listener, so the count starts anew here and the next
  // call can come only from adding the font.
  forget.mockClear()
  const key = 'user_UF_mine'
  expect(fontCSS(key, 10)).toContain('Noto Sans JP')
  addUserFont(key, 'Mine', 'M"ine')
  expect(forget).toHaveBeenCalledOnce()
  expect(fontCSS(key, 10)).toMatch(/^400 10\.00px "Mine","Noto Sans JP"/)
  // Only user fonts that are not loaded are reported; the built-in 'mono' and the unknown
  // 'nowhere' are passed over.
  expect(missingUserFonts(['mono', key, 'nowhere'])).toEqual(['Mine'])
  FONTS[key].loaded = true
  expect(missingUserFonts([key])).toEqual([])
  // The table outlives the test, so the entry is taken out by hand.
  delete FONTS[key]
})

test('names that come with a project are made safe', () => {
  expect(safeFamily()).toBe('')
  // Each character that is not allowed becomes one underscore, so the length stays the same until
  // the cut at 80.
  expect(safeFamily('My "Font", 夢;')).toBe('My _Font__ __')
  expect(safeFamily('x'.repeat(90))).toHaveLength(80)
  for (const [key, safe] of [
    ['user_a-B_9', true],
    ['user_', false],
    ['mono', false],
    ['user_a b', false],
    ['user_a\n', false],
    [`user_${'x'.repeat(81)}`, false],
  ] as const)
    expect(SAFE_FONT_KEY.test(key)).toBe(safe)
})

test('pools have the size that effects were tuned for, in 16-bit characters', () => {
  const sizes = (code: string) => {
    setLang(code)
    return (['kana', 'hira', 'half', 'reel', 'scramble', 'signs'] as const).map((kind) => {
      // Spreading counts code points and `length` counts 16-bit units. Equal numbers mean there
      // are no surrogate pairs, so picking a character by index cannot split one.
      expect([...pool(kind)]).toHaveLength(pool(kind).length)
      return pool(kind).length
    })
  }
  expect(LANGUAGES.map(sizes)).toEqual([
    [46, 46, 55, 45, 108, 61],
    [192, 192, 70, 50, 212, 75],
    [192, 192, 70, 50, 212, 75],
    [103, 103, 70, 40, 123, 75],
    [26, 26, 16, 36, 71, 35],
  ])
  setLang('ko')
  expect(pool('reel')).toMatch(/^리미.*너나우리0123456789$/)
})

test('a plan draws with the faces of its style and of its layouts', () => {
  expect(fontsOfPlan()).toEqual(['mono'])
  type Drawn = NonNullable<Parameters<typeof fontsOfPlan>[0]>
  const plan = {
    style: { fonts: { display: ['dela', 'nowhere'], serif: ['mincho'], body: ['dela'], mono: ['mono'] } },
    cuts: [
      { params: { font: 'klee', side: 'left', n: 3, fonts: ['dot', 7, 'constructor'] }, weightGrow: true },
      { params: { font: 'round' } },
    ],
  } as unknown as Drawn
  expect(fontsOfPlan(plan)).toEqual(['mono', 'dela', 'mincho', 'klee', 'dot', 'round', '@var'])
})
