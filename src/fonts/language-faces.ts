/*
 * Resolves a font key to the typeface that it draws with in the current lyric language. The
 * catalogue entry is the starting point; for Chinese and Korean a table may swap in another
 * family, and that script's families go ahead of the entry's own fallbacks. Results are cached by
 * key alone, without the language, so they hold only until the callback registered here empties
 * the cache, on a change of language or when a user face is added.
 */
import type { FontKey, LyricLanguage } from '../contract'
import { cache, lasting } from '../core'
import { FONTS, type FontKind, familyList, hasFont, type Typeface } from './catalogue'
import { lang, onLangChange } from './lyric-language'

interface LanguageFaces {
  /** These families come before the key's own fallbacks, for whatever character its face lacks. */
  sans: string
  serif: string
  /** Font key to "family weight", 400 left out; other keys keep their own family. */
  faces: Record<FontKey, string>
}

/**
 * Spread first into each table, so that a later entry wins: sansui in Korean ends as IBM Plex Sans
 * KR 500, not Noto Sans KR 500.
 */
const noto = (region: string): Record<FontKey, string> => ({
  gothic_black: `Noto Sans ${region} 900`,
  gothic_bold: `Noto Sans ${region} 700`,
  gothic_med: `Noto Sans ${region} 500`,
  gothic_light: `Noto Sans ${region} 300`,
  zenkaku: `Noto Sans ${region} 900`,
  sansui: `Noto Sans ${region} 500`,
  mincho_black: `Noto Serif ${region} 900`,
  mincho_bold: `Noto Serif ${region} 700`,
  mincho: `Noto Serif ${region} 500`,
  mincho_light: `Noto Serif ${region} 300`,
  tokumin: `Noto Serif ${region} 800`,
  shippori: `Noto Serif ${region} 800`,
})

/** Japanese and English draw with the catalogue's own faces. */
const LANG_FACES: Partial<Record<LyricLanguage, LanguageFaces>> = {
  'zh-Hant': {
    sans: familyList('Noto Sans TC', 'Noto Sans CJK TC', 'PingFang TC', 'Microsoft JhengHei'),
    serif: familyList('Noto Serif TC', 'Noto Serif CJK TC', 'PMingLiU'),
    faces: {
      ...noto('TC'),
      dela: 'WDXL Lubrifont TC',
      round: 'Chiron GoRound TC 800',
      pop: 'Huninn',
      kiwi: 'Huninn',
      klee: 'LXGW WenKai TC 700',
      brush: 'LXGW WenKai TC 700',
      reggae: 'LXGW Marker Gothic',
      rampart: 'LXGW Marker Gothic',
      potta: 'LXGW Marker Gothic',
    },
  },
  'zh-Hans': {
    sans: familyList('Noto Sans SC', 'Noto Sans CJK SC', 'PingFang SC', 'Microsoft YaHei'),
    serif: familyList('Noto Serif SC', 'Noto Serif CJK SC', 'SimSun'),
    faces: {
      ...noto('SC'),
      dela: 'ZCOOL QingKe HuangYou',
      round: 'ZCOOL KuaiLe',
      pop: 'ZCOOL KuaiLe',
      kiwi: 'ZCOOL KuaiLe',
      klee: 'ZCOOL XiaoWei',
      brush: 'Ma Shan Zheng',
      reggae: 'ZCOOL QingKe HuangYou',
      rampart: 'ZCOOL QingKe HuangYou',
      potta: 'Ma Shan Zheng',
    },
  },
  ko: {
    sans: familyList('Noto Sans KR', 'Noto Sans CJK KR', 'Apple SD Gothic Neo', 'Malgun Gothic'),
    serif: familyList('Noto Serif KR', 'Noto Serif CJK KR', 'AppleMyungjo', 'Batang'),
    faces: {
      ...noto('KR'),
      sansui: 'IBM Plex Sans KR 500',
      dela: 'Black Han Sans',
      round: 'Jua',
      pop: 'Do Hyeon',
      kiwi: 'Gowun Dodum',
      klee: 'Gowun Batang 700',
      brush: 'Nanum Brush Script',
      reggae: 'Black Han Sans',
      rampart: 'Black Han Sans',
      potta: 'Nanum Brush Script',
    },
  },
}

/**
 * The kind decides, not the entry's own fallbacks: potta is a brush face, so it gets the serif
 * list ahead of its Japanese sans one.
 */
const SERIF_KINDS: FontKind[] = ['mincho', 'brush', 'hand']

const inLanguage = (entry: Typeface, own: string | undefined, { sans, serif }: LanguageFaces): Typeface => {
  const fb = `${SERIF_KINDS.includes(entry.kind) ? serif : sans},${entry.fb}`
  if (!own) return { ...entry, name: entry.label, fb }
  // The lazy name leaves trailing digits to the weight: "Noto Sans TC 900" gives "Noto Sans TC"
  // and 900, while "Jua" gives 400.
  const [, name, weight = '400'] = own.match(/^(.+?)(?: (\d+))?$/)!
  return { label: own, name, family: familyList(name), weight: Number(weight), kind: entry.kind, fb }
}

const faces = lasting(cache<string, Typeface>(64))
onLangChange(() => faces.clear())

/** The face a key draws with in the lyric's language; a key that the catalogue lacks draws as gothic_bold. */
export const faceOf = (key: FontKey | undefined): Typeface => {
  const entry = hasFont(key) ? FONTS[key] : FONTS.gothic_bold
  const language = LANG_FACES[lang]
  // User faces keep their own family and fallbacks in every language.
  if (!language || entry.user) return entry
  const asked = String(key)
  const known = faces.peek(asked)
  if (known) return known
  const made = inLanguage(entry, hasFont(key) ? language.faces[key] : undefined, language)
  faces.set(asked, made)
  return made
}
