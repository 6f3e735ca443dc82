import type { BuildInput } from '../host/protocol'
import { translations } from './translations'

export const BEAT = 60 / 108 // seconds

/**
 * The beat on which each line begins, and its words. It is sung until the next one begins; a row without
 * words is a rest.
 */
const rows: [beat: number, text: string][] = [
  [8, '書きかけの手紙は窓のそば'],
  [16, '消しゴムのかすに朝がさす'],
  [24, '「元気ですか」の続きが出ない'],
  [32, '風だけが先に読んでいった'],
  [40, '言えない言葉ほど光ってる'],

  [48, '余白に君がいる'],
  [56, '何も書かない場所にいる'],
  [64, 'Leave some room for me'],
  [72, '言葉の隣を空けておく'],
  [80, ''],

  [84, '改札で振り向く君の癖'],
  [92, '句点をつけずに手を振った'],
  [100, '二年過ぎても一行だけが'],
  [108, '終わらないまま歩いている'],
  [116, ''],

  [124, '雨 雨 雨'],
  [132, 'にじんだインクが海になる'],
  [140, 'I never found the word for you'],
  [148, '見つからなくて良かったんだ'],

  [156, '余白に君がいる'],
  [164, '声にならない場所にいる'],
  [172, 'Leave some room for me'],
  [180, '最後の一行を空けておく'],
  [188, ''],

  [192, '手紙は出さずに窓を開ける'],
  [200, ''],
  [204, 'おはよう'],
  [209, ''],
]

export const duration = Math.round(216 * BEAT)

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
