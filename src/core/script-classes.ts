// Each test takes one character. The classes overlap: ヶ is kanji and katakana, ー katakana and punctuation.

const within = (unit: number, first: number, last: number): boolean => unit >= first && unit <= last

export const isKanji = (ch: string): boolean => {
  const unit = ch.charCodeAt(0)
  return (
    within(unit, 0x3400, 0x9fff) || within(unit, 0xf900, 0xfaff) || ch === '々' || ch === '〆' || ch === 'ヶ'
  )
}

export const isHira = (ch: string): boolean => within(ch.charCodeAt(0), 0x3041, 0x309f)

/** Katakana, also half-width, with ー and ・. */
export const isKata = (ch: string): boolean => {
  const unit = ch.charCodeAt(0)
  return within(unit, 0x30a0, 0x30ff) || within(unit, 0x31f0, 0x31ff) || within(unit, 0xff66, 0xff9f)
}

const SMALL_KANA = new Set('ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ')
export const isSmallKana = (ch: string): boolean => SMALL_KANA.has(ch)

const PUNCT = new Set('、。，．,.!?！？…‥・「」『』（）()【】〈〉《》〔〕［］[]\'"“”‘’ー〜～:：;；-—―')
export const isPunct = (ch: string): boolean => PUNCT.has(ch)

/** An ASCII letter or digit. */
export const isLatin = (ch: string): boolean => {
  const unit = ch.charCodeAt(0)
  return within(unit, 48, 57) || within(unit | 32, 97, 122)
}

/** What vertical text turns on its side, besides Latin. */
export const VERT_ROTATE = 'ー〜～…‥―—-()（）「」『』【】〈〉《》〔〕[]［］→←:：;；=＝'

// Full-width letters and Roman numerals belong to Japanese setting and are left out.
const SPACED_LETTER =
  /[A-Za-z\u00c0-\u00d6\u00d8-\u00f6\u00f8-\u024f\u1e00-\u1eff\u1100-\u11ff\u3131-\u318e\uac00-\ud7a3]/

/** The text holds a letter of a script that writes spaces between words: Latin or hangul. */
export const wordSpaced = (text: string): boolean => SPACED_LETTER.test(text)
