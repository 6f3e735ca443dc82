/** A song of two minutes for whoever needs one: a lyric with all its marks, sections and a little English. */
export const SAMPLE_SONG = `[ti:始発の青]
[ar:見本]
改札の灯りがまだ眠そうで
白い息だけが先に歩いた
昨日のぼくを/ポケットにしまって
ほどけた靴ひもを結びなおす

ねえ、聞こえる？
遠くの踏切が歌ってる
言いそびれたままのさよならを|まだ言えない
風がぜんぶ運んでいく

Hold on, hold on 朝が来る
*群青*を破って走れ!
名前のない駅をいくつも越えて
ぼくらは光になる
Hold on, hold on 泣かないで
夢の続きは/窓の向こう
声が枯れるまで叫んだら
世界がすこし揺れた!

[間奏 6]
雨上がりの街に忘れた傘
映画みたいにはいかないね
それでも靴音がリズムを刻む
たぶん、もう大丈夫

ひとつ
ふたつ
数えた星が消えていくたび
空は静かに青くなる

Hold on, hold on 朝が来る
*群青*を破って走れ!
名前のない駅をいくつも越えて
ぼくらは光になる

Take me to the morning
さいごの一歩は/きみと踏み出そう
まぶしくて前が見えなくても
終わらない歌を歌おう!
ラララ、始発の青`

/** As many lines of it as asked for, over and over. */
export const sampleLines = (n: number): string => {
  const lines = SAMPLE_SONG.split('\n').filter((line) => line && !line.startsWith('['))
  return Array.from({ length: n }, (_, i) => lines[i % lines.length]).join('\n')
}
