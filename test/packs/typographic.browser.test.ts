import { expect, test } from 'vitest'
import { typographic } from '../../src/packs/typographic'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL } from '../layouts/read-layouts'

const layouts = typographic.layout!
testLayouts(layouts)

test.each<[string, string, Scene, string[]]>([
  [
    'tyKeySplit',
    'I will remember you',
    { params: { mode: 'mid' } },
    ['I', 'remember', 'will', 'you', '06/16'],
  ],
  ['tyKeySplit', '夢をみた', { params: { mode: 'mid' } }, ['夢', 'を', 'みた', '02/04']],
  ['tyKeySplit', '夢をみた', { params: { mode: 'kanji' } }, ['夢', 'をみた', '01/04']],
  ['tyCropGiant', '夢の声', {}, ['No.05', '夢の声', '夢の声']],
  ['tyRuby', '花さっー、', { params: { up: true, idx: false } }, ['SA', '花さっー、']],
  ['tyRuby', '花さ', { params: { up: false, idx: true } }, ['sa', '花さ', '0102']],
  ['tyBaseline', '夢の声', { params: { right: true } }, ['夢の声', '013']],
])('%s shows %s with %j: %j', (key, text, scene, lines) => {
  expect(linesOf(layouts[key], text, scene)).toEqual(lines)
})

test('the cross is read across and down through its key, and stands in the middle', () => {
  const params = { mode: 'kanji', rules: false }
  for (const [text, frame] of [
    ['ああ夢', {}],
    ['夢ああああ', TALL],
  ] as const) {
    const { glyphs, box } = drawn(layouts.tyCross, text, { ...frame, params })
    const { W, H } = { W: 1920, H: 1080, ...frame }
    const key = glyphs.find(({ ch }) => ch === '夢')!
    const lyric = glyphs.filter(({ px }) => px === key.px)
    expect(lyric.filter(({ x }) => x === key.x)).toHaveLength([...text].length)
    expect(lyric.filter(({ y }) => y === key.y)).toHaveLength([...text].length)
    expect((box!.x0 + box!.x1) / 2).toBeCloseTo(W / 2, -1)
    expect((box!.y0 + box!.y1) / 2).toBeCloseTo(H / 2, -1)
  }
})
