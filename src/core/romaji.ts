/*
 * Turns kana into romaji one character at a time. Katakana is first folded onto hiragana, so one
 * table serves both. Each step also looks one character ahead, since っ, ゃ, ゅ and ょ are read with a
 * neighbour.
 */
import { isKata } from './script-classes'

const READINGS = new Map(
  (
    'あa いi うu えe おo かka きki くku けke こko さsa しshi すsu せse そso たta ちchi つtsu てte とto ' +
    'なna にni ぬnu ねne のno はha ひhi ふfu へhe ほho まma みmi むmu めme もmo やya ゆyu よyo ' +
    'らra りri るru れre ろro わwa をwo んn がga ぎgi ぐgu げge ごgo ざza じji ずzu ぜze ぞzo ' +
    'だda ぢji づzu でde どdo ばba びbi ぶbu べbe ぼbo ぱpa ぴpi ぷpu ぺpe ぽpo ぁa ぃi ぅu ぇe ぉo ゔvu'
  )
    .split(' ')
    .map((row) => [row.charAt(0), row.slice(1)]),
)

/** ゃ, ゅ and ょ are read only behind another kana. */
const CONTRACTED = new Map([
  ['ゃ', 'ya'],
  ['ゅ', 'yu'],
  ['ょ', 'yo'],
])

/**
 * Katakana sits 0x60 above its hiragana, so ア becomes あ; ー stays as it is, because romaji tests
 * for it later.
 */
const toHiragana = (ch: string): string =>
  isKata(ch) && ch !== 'ー' ? String.fromCharCode(ch.charCodeAt(0) - 0x60) : ch

/**
 * き with ゃ gives k + ya, kya; shi, chi and ji take the bare vowel, so しゃ gives sh + a, sha.
 */
const contract = (reading: string, mark: string): string => {
  const stem = reading.length > 1 && reading.endsWith('i') ? reading.slice(0, -1) : reading
  return stem + (reading === 'shi' || reading === 'chi' || reading === 'ji' ? mark.slice(-1) : mark)
}

/** Kana as lower-case romaji; null when the text holds a character without a reading, such as a kanji. */
export const romaji = (text: string): string | null => {
  const chars = Array.from(text, toHiragana)
  let out = ''
  for (let i = 0; i < chars.length; i++) {
    const ch = chars[i]
    const next = chars[i + 1] ?? ''
    const reading = READINGS.get(ch)
    const mark = CONTRACTED.get(next)
    if (ch === 'っ') out += READINGS.get(next)?.charAt(0) ?? ''
    else if (ch === 'ー') out += out.slice(-1)
    else if (reading && mark) {
      out += contract(reading, mark)
      i++
    } else if (reading) out += reading
    else if (/^[A-Za-z0-9 ]$/.test(ch)) out += ch
    else return null
  }
  return out
}
