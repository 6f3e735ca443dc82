import type { LyricLanguage, Project } from '../contract'

/** What a project may ask for, with display labels. */
export const LANG_LABEL: Record<LyricLanguage | 'auto', string> = {
  auto: '自動判定',
  ja: '日本語',
  'zh-Hant': '繁體中文',
  'zh-Hans': '简体中文',
  ko: '한국어',
  en: 'English',
}
export const LANGS = Object.keys(LANG_LABEL) as (LyricLanguage | 'auto')[]

const isLanguage = (code: unknown): code is LyricLanguage =>
  typeof code === 'string' && code !== 'auto' && Object.hasOwn(LANG_LABEL, code)

// Characters that only one of the two Chinese scripts uses, pair by pair.
const TC =
  '們個說這會對時來還後過國開關與為從問間見長東車門愛聽學讓話號發點無現體經電實樣聲變離氣夢給覺當歡陽戀邊頭淚誰歲遠嗎萬難寫應讀憶樂麼麗傷將總結終紅綠線顏風飛鳥謝語請認識熱燈願獨夠紀帶滿靜輕別腦臉懷謊錯顆陣場讚淺溫記憑護壞歸媽隨銀聞態虛遙'
const SC =
  '们个说这会对时来还后过国开关与为从问间见长东车门爱听学让话号发点无现体经电实样声变离气梦给觉当欢阳恋边头泪谁岁远吗万难写应读忆乐么丽伤将总结终红绿线颜风飞鸟谢语请认识热灯愿独够纪带满静轻别脑脸怀谎错颗阵场赞浅温记凭护坏归妈随银闻态虚遥'

const LATIN = /[A-Za-z\u00c0-\u00d6\u00d8-\u00f6\u00f8-\u024f\uff21-\uff3a\uff41-\uff5a]/g
const KANA = /[\u3041-\u30fa\u30fd-\u30ff\uff66-\uff9d]/g // without ・ and ー
const HANGUL = /[\u1100-\u11ff\u3130-\u318f\uac00-\ud7a3]/g
const HAN = /[\u3400-\u4dbf\u4e00-\u9fff\u{20000}-\u{2ffff}]/gu
const TRADITIONAL = new RegExp(`[${TC}]`, 'g')
const SIMPLIFIED = new RegExp(`[${SC}]`, 'g')

/** The language a lyric is written in; Japanese when nothing speaks for another one. */
export const detectLang = (text = ''): LyricLanguage => {
  const count = (letters: RegExp) => text.match(letters)?.length ?? 0
  const latin = count(LATIN)
  const kana = count(KANA)
  const hangul = count(HANGUL)
  const han = count(HAN)

  // A syllable or an ideograph says as much as three letters.
  if (latin >= 6 && latin >= 0.9 * (latin + 3 * (kana + hangul + han))) return 'en'
  if (hangul >= 2 && hangul > kana) return 'ko'
  if (kana >= 2 || (kana > 0 && kana >= 0.03 * han)) return 'ja'
  if (han >= 2) return count(SIMPLIFIED) > count(TRADITIONAL) ? 'zh-Hans' : 'zh-Hant'
  return 'ja'
}

/** The language a project is drawn in: its own choice, or what its lyric is written in. */
export const resolveLang = (project: Partial<Pick<Project, 'lang' | 'lyrics' | 'title'>>): LyricLanguage =>
  isLanguage(project.lang) ? project.lang : detectLang(`${project.lyrics ?? ''} ${project.title ?? ''}`)

/** The language that text is measured and drawn in now. */
export let lang: LyricLanguage = 'ja'

/** Locale of the word segmenter. */
export const segLocale = (): string => lang

const forgetful: (() => void)[] = []

/**
 * Registers how a cache is emptied that holds anything measured or drawn with a face: the same font key has
 * another face in another language.
 */
export const onLangChange = (forget: () => void): void => {
  forgetful.push(forget)
}

/** Empties every registered cache. */
export const forgetFaces = (): void => {
  for (const forget of forgetful) forget()
}

/** Sets the drawing language: Japanese for any code that is not one. */
export const setLang = (code: string): void => {
  const next = isLanguage(code) ? code : 'ja'
  if (next === lang) return
  lang = next
  forgetFaces()
}
