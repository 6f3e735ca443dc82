import { expect, test } from 'vitest'
import { glyphCount, splitLines } from '../../src/text/line-breaking'

test.each([
  ['あいうえおかきくけこ', 5, 'あいうえお/かきくけこ'],
  ['君と 歩いた道', 7, '君と 歩いた道'],
  ['夜空に走り出す、君の声が聞こえた', 8, '夜空に走り出す、/君の声が聞こえた'],
  ['夢のかけらを拾う', 4, '夢のかけらを/拾う'],
  ['歩いていったら', 4, '歩いて/いったら'],
  // Brackets stay with what they hold.
  ['「元気ですか」の', 5, '「元気ですか」/の'],
  ['君は「好き」と言う', 5, '君は「好き」/と言う'],
  ['メロディー「LOVE」', 4, 'メロディー/「LOVE」'],
  ['メロディー〈LOVE〉', 2, 'メロディー/〈LOVE〉'],
  // A mark that draws the break past the next line's place must not repeat or lose anything.
  ['あい、うえ', 1, 'あい、/う/え'],
  ['風　　　　　　　　　　　　と', 3, '風/と'],
  // Words that spaces set apart stay whole.
  ['remember everything', 7, 'remember/everything'],
  ['Supercalifragilistic', 5, 'Supercalifragilistic'],
  ["don't stop, it's over-rated", 9, "don't/stop, it's/over-rated"],
  ['Été à la plage, mon cœur', 8, 'Été à la/plage,/mon cœur'],
  ['네가 없는 밤은 너무 길어서', 5, '네가 없는/밤은 너무/길어서'],
  // As many lines as the length asks for, as even as can be; fewer where one more would not shorten the longest.
  ['Amazing grace!', 11, 'Amazing/grace!'],
  ['우리네 가슴엔 희망도 많다', 11, '우리네 가슴엔/희망도 많다'],
  ['A half-written letter by the window', 11, 'A/half-written/letter by/the window'],
  ['unforgettable as it is', 6, 'unforgettable/as it is'],
  ['夜空に輝くStarを見上げて歩いた道', 9, '夜空に輝くStarを/見上げて歩いた道'],
])('%s in lines of %i', (text, maxPer, lines) => {
  expect(splitLines(text, maxPer).replaceAll('\n', '/')).toBe(lines)
})

test('glyphs are code points, white space left out', () => {
  expect(glyphCount(' 𠮷野　家\n')).toBe(3)
})
