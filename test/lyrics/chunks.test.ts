/*
 * Checks how a line of lyric is cut into chunks, and how words join into phrases and text parts
 * into runs of one script. `chunkText` takes no language: it depends on the one set last by
 * `setLang`, a state that the tests share. The table of cuts switches it for each line, and the
 * other tests count on Japanese.
 */
import { afterEach, expect, it, test } from 'vitest'
import type { LyricLanguage } from '../../src/contract'
import { setLang } from '../../src/fonts'
import { chunkText, phraseChunks, scriptRuns, segments } from '../../src/lyrics'

// Without this, the language of the last line in the table would carry over into the tests that
// set none.
afterEach(() => setLang('ja'))

/** Lines of lyric with a bar at every cut. */
const CUTS: Partial<Record<LyricLanguage, string[]>> = {
  ja: [
    '夜明けの|色を',
    'ねえ、まだ|間に合うかな',
    '透明なままじゃ|終われない',
    '抱きしめて　|離さないで',
    '革命前夜|超新星爆発',
    '遠く遠く離れていても',
    // what opens goes with what follows, and so do numbers, letters and お
    '君が|「好き」と|言った',
    '「さよなら」と|君は|手を|振った',
    '2人で|歩いた|帰り道',
    '白い|Tシャツが|風に|揺れる',
    '行くよ |お元気でね',
    'ねえ|おソバたべよ',
    'かおをあげて',
    'あさがおの|花',
    // a held vowel
    'すごーーーーーーーーーーーーい',
    'すごーーーーーーーーーい',
    'あのひのそらは|すごーーーーーーーーーーい|きれいだった',
    // long chains of kana part between segments
    '忘れられなかっ|ただけなんだ',
    'なみだがとま|らないのは|どうしてだろう',
    'おかえりと|ただいまを|くりかえして',
    // with English
    '夜空に|LOVEを|歌おう',
    '君に|LOVEしてし|まったのだから',
    'もう一度 |Kiss |me |again',
    'I |need |you の|言葉だけ',
    '3 |2 |1 |飛べ',
    '３ |２ |１ |飛べ',
  ],
  en: [
    'when |I |fall |in |love |with |a |stranger',
    'unforgettable',
    "rock & |roll |ain't |dead",
    '- Hey, |"you" |1 |2 |3',
    'Café |del |Mar',
    'Я |тебя |люблю',
  ],
  ko: ['나 |너 |좋아해', '2시간 |동안 |OK라고', '♪ 라라라 ♪', '너의 |이름을 |불러 |줘!'],
  'zh-Hant': ['我愛你就像|老鼠愛大米', 'Baby |我愛你'],
}

it.each(Object.entries(CUTS).flatMap(([lang, lines]) => lines.map((line) => [lang, line])))(
  'cuts %s: %s',
  (lang, line) => {
    setLang(lang)
    // The bars are taken out to get the line, and put back as the expected cuts. Spaces beside a
    // bar belong to neither chunk, so 'I |need' has to give 'I' and 'need'.
    expect(chunkText(line.replaceAll('|', ''))).toEqual(line.split('|').map((chunk) => chunk.trim()))
  },
)

test.each([
  ['signs between spaces', `a${' !'.repeat(5e4)}`],
  ['kana', 'なみだがとまらない'.repeat(1e4)],
  ['one word', 'ア'.repeat(1e5)],
  ['brackets', '「'.repeat(1e5)],
])('a line of 100,000 characters is cut within seconds: %s', { timeout: 5000 }, (_, line) => {
  // The equal length shows that no character was dropped; the timeout catches work that grows much
  // faster than the line.
  expect(chunkText(line).join('')).toHaveLength(line.length)
})

test.each([
  'スーパーカリフラジリスティックエクスピアリドーシャス',
  'ずっとずっとずっとずっとずっといっしょだよ',
])('no chunk of %s is longer than ten characters, or begins with a small kana or a long vowel', (line) => {
  // One character that may begin a chunk and up to nine more, so an empty chunk fails as well.
  for (const chunk of chunkText(line)) expect(chunk).toMatch(/^[^っッょャィー].{0,9}$/)
})

test('a text without words is its own chunk', () => {
  // Even the empty text gives one chunk, where `phraseChunks` answers no words with an empty list.
  for (const text of ['', '  ', '「」', '!?']) expect(chunkText(text)).toEqual([text])
})

it.each([
  ['I can’t stop loving you, baby', ['I can’t stop', 'loving you, baby']],
  ['when I fall in love with a stranger', ['when I fall', 'in love with', 'a stranger']],
  ['I love you so', ['I love you so']],
  ['no, never', ['no,', 'never']],
  ['', []],
])('says %j in phrases', (line, phrases) => {
  // Splitting an empty string would give one empty word, so the empty line is passed as no words
  // at all.
  expect(phraseChunks(line ? line.split(' ') : [])).toEqual(phrases)
})

test('segments spell the text, also where the platform knows no words', () => {
  const line = '走り出す君、 LOVE&ラブ!'
  expect(segments(line).join('')).toBe(line)
  expect(scriptRuns(line)).toEqual(['走り', '出す', '君', '、', ' ', 'LOVE', '&', 'ラブ', '!'])
})
