import type { BuildInput } from '../host/protocol'
import { translations } from './translations'

export const BEAT = 60 / 108 // seconds

/**
 * The beat on which each line begins, and its words. It is sung until the next one begins; a row without words
 * is a rest.
 */
const rows: [beat: number, text: string][] = [
  [8, '書きかけの手紙は窓のそば'],
  [16, '消しゴムのかすに朝がさす'],
  [24, '「元気ですか」のつづきが出ない'],
  [32, '風だけがさきに読んでいった'],
  [40, '言えないことほどよく光る'],

  [48, '余白にきみがいる'],
  [56, 'なにも書かない場所にいる'],
  [64, 'Leave some room for me'],
  [72, '言葉のとなりをあけておく'],
  [80, ''],

  [84, '改札で振り向くきみの癖'],
  [92, '句点をつけずに手を振った'],
  [100, '二年たってもあの一行は'],
  [108, '終わらないままで歩いてる'],
  [116, ''],

  [132, '雨 雨 雨'],
  [140, 'にじんだインクが海になる'],
  [148, 'I never found the word for you'],
  [156, '見つからなくてよかったんだ'],

  [164, '余白にきみがいる'],
  [172, '声にならない場所にいる'],
  [180, 'Leave some room for me'],
  [188, '最後の一行をあけておく'],
  [196, ''],

  [200, '手紙は出さずに窓をあける'],
  [208, ''],
  [212, 'おはよう'],
  [217, ''],
]

export const duration = Math.round(224 * BEAT)

/** The song as the engine takes it: every line with its start and end, in seconds. */
export const songIn = (language: string): Pick<BuildInput, 'title' | 'artist' | 'lines' | 'duration'> => {
  const [title, ...words] = translations[language] ?? ['余白']
  const lines = rows
    .map(([beat, text], i) => ({ text, start: beat * BEAT, end: (rows[i + 1]?.[0] ?? beat) * BEAT }))
    .filter(({ text }) => text)
  return {
    title,
    artist: 'ミホン',
    lines: lines.map((line, i) => ({ ...line, text: words[i] ?? line.text })),
    duration,
  }
}
