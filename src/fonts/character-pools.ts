import type { LyricLanguage } from '../contract'
import { lang } from './lyric-language'

/**
 * Characters that effects draw at random, in the lyric's own script; one that stands twice comes up twice.
 */
interface CharacterPools {
  kana: string
  hira: string
  half: string
  reel: string
  scramble: string
  signs: string
}

const KANA = 'アイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワヲン'
const HIRA = 'あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもやゆよらりるれろわをん'
const HALF_KANA = 'ｱｲｳｴｵｶｷｸｹｺｻｼｽｾｿﾀﾁﾂﾃﾄﾅﾆﾇﾈﾉﾊﾋﾌﾍﾎﾏﾐﾑﾒﾓﾔﾕﾖﾗﾘﾙﾚﾛﾜﾝ'
const UPPER = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'
const LOWER = 'abcdefghijklmnopqrstuvwxyz'
const DIGITS = '0123456789'
const SIGNS = '＃＊＋＝／＜＞※◇◆□△○'
const MARKS = '★◆▲●■※＃＄％＆'

const TRADITIONAL =
  '的一是不了人我在有他這中大來上國個到說們為子和你地出道也時年得就那要下以生會自著去之過家學對可她裡後小麼心多天而能好都然沒日於起還發成事只作當想看文無開手十用主行方又如前所本見經頭面公同三已老從動兩長知民樣現分將外但身些與高意進把法此實回二理美點月明其種聲全工己話兒者向情部正名定女問力機給等幾很最間新什打便位因重被走電四第門相次東海口使西再平真聽世氣信北少關愛夢光影空夜星雨淚戀花風'
const SIMPLIFIED =
  '的一是不了人我在有他这中大来上国个到说们为子和你地出道也时年得就那要下以生会自着去之过家学对可她里后小么心多天而能好都然没日于起还发成事只作当想看文无开手十用主行方又如前所本见经头面公同三已老从动两长知民样现分将外但身些与高意进把法此实回二理美点月明其种声全工己话儿者向情部正名定女问力机给等几很最间新什打便位因重被走电四第门相次东海口使西再平真听世气信北少关爱梦光影空夜星雨泪恋花风'
const HANGUL =
  '가나다라마바사아자차카타파하거너더러머버서어저처커터퍼허고노도로모보소오조초코토포호구누두루무부수우주추쿠투푸후그느드르므브스으즈츠크트프흐기니디리미비시이지치키티피히사랑별빛마음노래하늘바람꿈눈물너나우리'

/** Pools of a script whose common characters end with `lyrical` words of songs. */
const common = (characters: string, lyrical: number): CharacterPools => ({
  kana: characters,
  hira: characters,
  half: characters.slice(0, 60) + DIGITS,
  reel: characters.slice(-lyrical) + DIGITS,
  scramble: characters + MARKS + DIGITS,
  signs: `${characters.slice(0, 60)}${SIGNS}01`,
})

const POOLS: Record<LyricLanguage, CharacterPools> = {
  ja: {
    kana: KANA,
    hira: HIRA,
    half: HALF_KANA + DIGITS,
    reel: `夢光影空夜星雨涙心恋声花月風愛嘘罪色音海${KANA.slice(0, 15)}${DIGITS}`,
    scramble: `${KANA}愛哀夢嘘声光影空夜星雨涙心恋罪神嘘壊叫虚${MARKS}01234567ABCDEFGHJKLMNPQRSTUVWXYZ`,
    signs: `${KANA}${SIGNS}01`,
  },
  'zh-Hant': common(TRADITIONAL, 40),
  'zh-Hans': common(SIMPLIFIED, 40),
  ko: common(HANGUL, 30),
  en: {
    kana: UPPER,
    hira: LOWER,
    half: `${DIGITS}ABCDEF`,
    reel: UPPER + DIGITS,
    scramble: `${UPPER}${LOWER}★◆▲●■#$%&${DIGITS}`,
    signs: `${UPPER}#*+=/<>01`,
  },
}

/** The pool in the language drawn now: take the character at floor(r × length). */
export const pool = (kind: keyof CharacterPools): string => POOLS[lang][kind]
