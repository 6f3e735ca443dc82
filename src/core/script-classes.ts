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

/** A digit of either width. */
export const isDigit = (ch: string): boolean => /[\d０-９]/.test(ch)

/** What vertical text turns on its side, besides Latin. */
export const VERT_ROTATE = 'ー〜～…‥―—-()（）「」『』【】〈〉《》〔〕[]［］→←:：;；=＝'

// Any letter, but those of scripts that run their words together. Full-width ones belong to Japanese setting.
const SPACED_LETTER =
  /[^\P{L}\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Bopo}\p{sc=Yi}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Mymr}\p{sc=Tibt}\p{sc=Common}\uff00-\uffef]/u

/** The text holds a letter of a script that writes spaces between words: Latin, hangul, Cyrillic, Greek … */
export const wordSpaced = (text: string): boolean => SPACED_LETTER.test(text)

/** The text without its white space, but for one space between two numbers: 3 2 1 is not 321. */
export const closedUp = (text: string): string =>
  text.replace(/\s+/g, (space, at: number) =>
    isDigit(text.charAt(at - 1)) && isDigit(text.charAt(at + space.length)) ? ' ' : '',
  )

/** Whether the text's spaces count: it is word-spaced, or sets two numbers apart. */
export const needsSpaces = (text: string): boolean => wordSpaced(text) || closedUp(text).includes(' ')

const WIDTHLESS = /[\p{Default_Ignorable_Code_Point}\p{Mn}\p{Me}]/u

/** Takes no room in a line: it is invisible, as a variation selector is, or a mark on the letter before. */
export const isWidthless = (ch: string): boolean => WIDTHLESS.test(ch)
