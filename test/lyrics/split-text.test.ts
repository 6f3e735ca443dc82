/*
 * Checks the ways from chunks to a wanted number of cuts: `partition` groups chunks, `groupTexts`
 * spells the groups as they stand in the line, `splitToCount` breaks chunks up when there are too
 * few, and `splitHalf` makes two of one text. What they share is that no character but a space may
 * get lost or change its place. The language is shared state, put back to Japanese after each
 * test.
 */
import { afterEach, expect, it, test } from 'vitest'
import { setLang } from '../../src/fonts'
import { chunkText, groupTexts, partition, splitHalf, splitToCount } from '../../src/lyrics'

afterEach(() => setLang('ja'))

/**
 * Cuts lose the spaces at their ends, so texts are compared without any.
 */
const bare = (text: string) => text.replace(/\s/g, '')

test('however a line is grouped, its cuts give it back', () => {
  const lines = {
    ja: ['夜空に走り出す君の声がきらめいて', 'もう一度Kiss me againって言って', '君に I need you と言う'],
    en: ["when I fall in love, it's rock & roll", 'la la la la la la'],
    ko: ['나 너 좋아해 - 너의 이름을 불러 줘!'],
    'zh-Hans': ['后来 我总算学会了 如何去爱'],
  }
  for (const [lang, texts] of Object.entries(lines)) {
    setLang(lang)
    for (const line of texts) {
      const chunks = chunkText(line)
      // Goes one past the number of chunks, where `partition` has to stop at one chunk per group
      // instead of adding empty groups.
      for (let k = 1; k <= chunks.length + 1; k++) {
        const groups = partition(chunks, k)
        expect(groups).toHaveLength(Math.min(k, chunks.length))
        expect(groups.flat()).toEqual(chunks)
        const cuts = groupTexts(line, groups)
        expect(cuts.every(Boolean)).toBe(true)
        expect(bare(cuts.join(''))).toBe(bare(line))
        // Where words are parted by spaces, joining the cuts with one must give the exact line. In
        // the other languages a cut with Latin letters has to occur in the line as it is, with the
        // spaces between its words.
        if (lang === 'en' || lang === 'ko') expect(cuts.join(' ')).toBe(line)
        else for (const cut of cuts.filter((text) => /[a-z]/.test(text))) expect(line).toContain(cut)
      }
    }
  }
})

it.each([
  ['1 2 3 4 사랑해', ['1 2 3', '4 사랑해']],
  ['3 2 1 で飛べ', ['3 2 1', 'で飛べ']],
  ['せーの　３　２　１　夜明けの空へ飛べ', ['せーの３ ２ １', '夜明けの空へ飛べ']],
])('numbers that stand apart in %s stay apart in its cuts', (line, cuts) => {
  // Without a space '3 2 1' would read as 321. Wide spaces between numbers become plain ones,
  // while the one before the first number goes.
  expect(groupTexts(line, partition(chunkText(line), 2))).toEqual(cuts)
})

test('groups are of about equal length', () => {
  expect(partition(['夜明けの', '色を', 'まだ', '覚えてる'], 2)).toEqual([
    ['夜明けの', '色を'],
    ['まだ', '覚えてる'],
  ])
  // The long chunk is more than a third of the text by itself, so it stands alone and the other
  // three share two groups.
  expect(partition(['長い長い長い長い歌', 'を', 'あ', 'い'], 3)).toEqual([
    ['長い長い長い長い歌'],
    ['を', 'あ'],
    ['い'],
  ])
  expect(partition([], 2)).toEqual([])
})

it.each([
  [['夜空に', '走り出す'], 3, ['夜空に', '走り', '出す']],
  [['夜空'], 4, ['夜', '空']],
  [['I love you', 'forever'], 3, ['I love', 'you', 'forever']],
  [['forever'], 3, ['forever']],
  [['사랑했었지만'], 2, ['사랑했었지만']],
  [['LOVEを'], 3, ['LOVE', 'を']],
  [['𠮟𠮟'], 2, ['𠮟', '𠮟']],
  [['一', '二'], 1, ['一', '二']],
])('splits %j for %i cuts', (chunks, n, pieces) => {
  // The number is a wish: a single word stays whole, so 'forever' gives one piece for three cuts.
  // Chunks are not joined when there are more than asked for, and a character made of two code
  // units is not torn.
  expect(splitToCount(chunks, n)).toEqual(pieces)
})

it.each([
  ['ja', '夜空に走り出す君の', '夜空に', '走り出す君の'],
  ['ja', '愛してる', '愛し', 'てる'],
  ['ja', 'きらっと', 'きらっ', 'と'],
  ['ja', '夜空', '夜空', '夜空'],
  ['ja', '2024', '2024', '2024'],
  ['en', 'unforgettable!', 'unforgettable!', 'unforgettable!'],
  ['en', 'I love you', 'I love', 'you'],
  ['en', 'wait ...what', 'wait', '...what'],
  ['en', 'rock & roll is here to stay', 'rock & roll is', 'here to stay'],
  ['ko', '너의 이름을 불러 줘!', '너의 이름을', '불러 줘!'],
] as const)('%s: halves %j', (lang, text, first, second) => {
  setLang(lang)
  // A text that cannot be halved comes back as both halves, so neither is ever empty in these
  // rows.
  expect(splitHalf(text, lang)).toEqual([first, second])
})
