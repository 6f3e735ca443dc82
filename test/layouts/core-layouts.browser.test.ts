/*
 * Draws the core layouts with chosen texts, scenes and params, and reads back what they put into
 * the frame. `testLayouts` first runs the checks shared by layouts. After that `linesOf` gives the
 * drawn text line by line, while `drawn` gives the glyphs with places, sizes and colours, and the
 * box that the layout answers with. The tables pin the lengths and params at which a layout
 * changes its arrangement.
 */
import { expect, test } from 'vitest'
import type { DrawEnv, LayoutEntry, Params } from '../../src/contract'
import { coreLayouts } from '../../src/layouts'
import { testLayouts } from './draw-layouts'
import { drawn, linesOf, type Scene, TALL, valuesTaken } from './read-layouts'

testLayouts(coreLayouts)

type Key = keyof typeof coreLayouts

test.each<[Key, string, Scene, string[]]>([
  ['center', 'あいうえおかきくけこ', { ...TALL, params: { sub: false } }, ['あいうえお', 'かきくけこ']],
  ['center', 'あいうえおかきくけこ', { W: 1080, params: { sub: false } }, ['あいうえおかきくけこ']],
  ['center', '声が', { params: { sub: true } }, ['声が']],
  ['center', '声が', { params: { sub: true }, lineText: '声がした' }, ['声が', '声がした']],
  ['huge', 'あいうえ', {}, ['あいうえ', 'あいうえ']],
  ['huge', 'あいうえお', {}, ['あいう', 'えお', 'あいうえお']],
  ['huge', 'I love you', { params: { label: false } }, ['Ilove', 'you']],
  ['type', '声', { params: { prompt: false } }, ['声', 'LINE05─00:02.00']],
  ['pill', '夢の声', {}, ['No.05', '夢の声', 'LYRIC01:23.45']],
  ['pill', 'さくら', {}, ['No.05', 'さくら', 'sakura01:23.45']],
  ['labels', 'ねえ、まだ', { params: { variant: 'rows' } }, ['ね', 'え', 'ま', 'だ']],
  ['labels', '！', { params: { variant: 'rows' } }, ['！']],
  ['title', '夢', { note: '歌い手' }, ['夢', '歌い手']],
  ['title', '夢', {}, ['夢']],
  ['interlude', '夢', { at: 0 }, ['4.0', '夢']],
  ['interlude', '', { at: 3.96 }, ['0.0', '—interlude—']],
  ['interlude', '夢', { params: { variant: 'quiet', titleText: '夢  /  声', showTitle: false } }, []],
  ['interlude', '夢', { params: { variant: 'quiet', titleText: '夢  /  声', showTitle: true } }, ['夢/声']],
])('%s shows %s: %j', (key, text, scene, lines) => {
  expect(linesOf(coreLayouts[key], text, scene)).toEqual(lines)
})

test.each<[string, Params, string[]]>([
  ['一二三四五六七八九十百千', { variant: 'split', perCol: 5 }, ['七八九十百千', '一二三四五六']],
  ['一二三四五六七八九十百千', { variant: 'split', perCol: 3 }, ['九十百千', '五六七八', '一二三四']],
  ['一二三四五六七八九十', { variant: 'repeat', perCol: 6 }, ['六七八九十', '一二三四五']],
  ['一二三四五六七', { variant: 'split', perCol: 5 }, ['七', '一二三四五六']],
  ['一二三', { variant: 'repeat', cols: 3 }, ['一二三', '一二三', '一二三']],
  ['under the moonlight', { variant: 'split', perCol: 5 }, ['moonlight', 'underthe']],
])('vcols sets %s by %j', (text, params, columns) => {
  // Columns are listed from the left while the lyric begins at the right, so its start comes last.
  // Twelve characters at `perCol` 3 make three columns of four, not four of three.
  expect(linesOf(coreLayouts.vcols, text, { params }, 'x')).toEqual(columns)
})

test.each<[string, Scene, string]>([
  ['さくら', { lineText: 'さくらの雨' }, 'sakura'],
  ['さくら', { lineText: 'さくらの雨', note: '桜' }, '桜'],
  ['桜の', { lineText: '桜の雨' }, '桜の雨'],
])('gloss explains %s: %j', (text, scene, note) => {
  const params = { bgText: false, vertNote: false }
  // A given note goes before the reading. Kanji cannot be spelt out, so `桜の` is explained by its
  // whole line; at 0.2 s none of this is there yet.
  expect(linesOf(coreLayouts.gloss, text, { ...scene, params })).toEqual([`【${text}】`, note, 'No.05', text])
  expect(linesOf(coreLayouts.gloss, text, { ...scene, params, at: 0.2 })).toEqual([text])
})

test('type types out what would only be cut in', () => {
  const typed = (enter: string) => drawn(coreLayouts.type, '夢の声がした', { enter, at: 0.3 }).read
  expect(typed('blur')).toContain('夢の声がした')
  expect(typed('cut')).toContain('夢')
  expect(typed('cut')).not.toContain('した')
})

test('mixed sets ten glyphs in two rows, and no kanji in the accent', () => {
  const rows = (text: string) => {
    const { glyphs } = drawn(coreLayouts.mixed, text)
    // A glyph further left than the one before it starts a new row. The first has none before it,
    // and the comparison with undefined is false, hence the 1 in front.
    return 1 + glyphs.filter(({ x }, i) => x < glyphs[i - 1]?.x).length
  }
  expect([rows('あいうえおかきくけ'), rows('あいうえおかきくけこ')]).toEqual([1, 2])
  const coloured = (text: string) =>
    new Set(drawn(coreLayouts.mixed, text, { params: { accentIdx: 4 } }).glyphs.map(({ color }) => color))
      .size
  expect([coloured('夢の声'), coloured('のの声')]).toEqual([2, 2])
})

test('ring repeats the lyric round the circle', () => {
  const { glyphs } = drawn(coreLayouts.ring, 'さくら', { params: { center: 'none', R: 0.3 } })
  // Copies of three glyphs do not fill 22 places evenly, so in Japanese the last copy is cut
  // short. The next test shows that Latin text stops at a whole word instead.
  expect(glyphs).toHaveLength(22)
  expect(glyphs[0].px).toBeCloseTo(75.6)
  expect(drawn(coreLayouts.labels, 'さくら', { params: { variant: 'radial', center: 'none' } }).read).toBe(
    'さくらさくらさくらさ',
  )
})

test('ring leaves out half a word', () => {
  const { glyphs } = drawn(coreLayouts.ring, 'hold me close', { params: { center: 'none', R: 0.3 } })
  expect(glyphs.map(({ ch }) => ch.trim()).join('')).toBe('holdmeclose・holdme')
})

test.each<[text: string, scene: Scene, pastTheMiddle: boolean]>([
  ['夜空', {}, true],
  ['夜空', TALL, true],
  ['遠くの街の灯りが', TALL, false],
  ['遠くの街の灯りが', {}, false],
  ['hold', {}, false],
  ['スターダスト', {}, false],
])('the eclipse passes lower only where it would hide glyphs whole: %s %j', (text, scene, pastTheMiddle) => {
  let top = 0
  // Stands in for the env's `circle` and notes the upper edge of the last one drawn. The layout
  // draws through the derived env, so nothing in it has to change.
  const circle: DrawEnv['circle'] = (_x, y, radius) => {
    top = y - radius
  }
  const entry: LayoutEntry = coreLayouts.circle
  const watched = { ...entry, render: (env: DrawEnv) => entry.render(env.derive({ circle })) }
  const last = drawn(watched, text, { ...scene, params: { variant: 'eclipse' } }).glyphs.at(-1)!
  // Glyph places are their middles. The edge must lie more than 0.15 of the size above the middle
  // in the first cases, and in all of them no lower than 0.3 below it.
  expect(top < last.y - 0.15 * last.px).toBe(pastTheMiddle)
  expect(top).toBeLessThan(last.y + 0.3 * last.px)
})

test.each([-0.05, 0.05])('center, %f aside, leaves the camera room at the edges of a tall frame', (ox) => {
  const scene = {
    ...TALL,
    params: { ox, sub: true },
    lineText: 'Remember me to one who lives there, tonight',
  }
  const { glyphs, box } = drawn(coreLayouts.center, 'Remember me', scene)
  const xs = [box!.x0, box!.x1, ...glyphs.map(({ x }) => x)]
  // With a width of 1080 the glyphs' middles and the lyric's box have to stay between 43.2 and
  // 1036.8.
  expect(Math.min(...xs)).toBeGreaterThan(0.04 * 1080)
  expect(Math.max(...xs)).toBeLessThan(0.96 * 1080)
})

test.each([TALL, {}])('no strewn label lies on the letter of another: %j', (frame) => {
  const params = { variant: 'scatter', unit: 'char' }
  const { glyphs } = drawn(coreLayouts.labels, 'ほどけた声が遠くで鳴った', { ...frame, params })
  for (const [i, upper] of glyphs.entries()) {
    for (const { x, y } of glyphs.slice(0, i)) {
      // Each glyph is compared with those drawn before it, and the distance is measured against
      // the size of the later one, which lies on top.
      expect(Math.hypot(x - upper.x, y - upper.y)).toBeGreaterThan(0.8 * upper.px)
    }
  }
})

test.each<[Key, Params]>([
  ['stack', { copies: 5, gap: 1 }],
  ['vcols', { variant: 'repeat', cols: 3 }],
  ['ring', { center: 'word' }],
  ['labels', { variant: 'radial', center: 'word' }],
])('%s %j answers with the box of the lyric, not of its repeats', (key, params) => {
  const { glyphs, box } = drawn(coreLayouts[key], '夢の声', { params })
  const inside = glyphs.filter(({ x, y }) => x > box!.x0 && x < box!.x1 && y > box!.y0 && y < box!.y1)
  // The glyphs inside the box must spell the lyric exactly once; a box that took in a repeat would
  // give a longer text. The count below makes sure that there are repeats at all.
  expect(inside.map(({ ch }) => ch).join('')).toBe('夢の声')
  expect(glyphs.length).toBeGreaterThan(3)
})

test.each<[Key, Params]>([
  ['center', { sub: true }],
  ['gloss', { side: 'left', vertNote: false }],
  ['gloss', { side: 'right', vertNote: true }],
  ['type', { prompt: true, align: 'left' }],
  ['type', { prompt: true, align: 'center' }],
  ['labels', { variant: 'rows', unit: 'word' }],
  ['interlude', { variant: 'counter' }],
  ['title', {}],
])('%s %j keeps its small print in a tall frame', (key, params) => {
  const lineText = 'ほどけた声が遠くで鳴ったあの夜のことをいつまでも覚えている'
  const scene = {
    ...TALL,
    params: { ...params, bgText: false },
    lineText,
    note: lineText,
    words: ['ほどけた声が遠くで'],
  }
  const { glyphs } = drawn(coreLayouts[key], 'ほどけた声', { ...scene, dur: 30, at: 15 })
  expect(glyphs.length).toBeGreaterThan(0)
  for (const { x, y, px, ch } of glyphs) {
    // Half of the glyph's width is allowed for at the edges. `>` and `.` are narrow, so a quarter
    // of the size is enough for them.
    const half = ch === '>' || ch === '.' ? px / 4 : px / 2.2
    expect([x > half, x < 1080 - half, y > half, y < 1920 - half], ch).toEqual([true, true, true, true])
  }
})

test.each<[Key, string, string, number]>([
  ['huge', '夢', 'noir', 3],
  ['huge', '夢', 'rouge', 4],
  ['pill', '夢', 'noir', 3],
  ['pill', '夢', 'rouge', 2],
  ['circle', '夢の声だ', 'noir', 4],
  ['circle', '夢の声だよ', 'noir', 3],
  ['labels', '夢の声だよ！', 'noir', 4],
  ['labels', '夢の声だよ！？', 'noir', 5],
  ['vcols', '一二三四', 'noir', 5],
  ['vcols', '一二三四五六七八九', 'noir', 4],
  ['vcols', '一二三四五六七八九十', 'noir', 3],
  ['condensed', '一二三四五六七', 'noir', 4],
  ['condensed', '一二三四五六七八', 'noir', 3],
])('%s takes for %s in %s as many values as ever', (key, text, style, count) => {
  // The counts are pinned on both sides of the lengths at which they change: four and five
  // characters for `circle`, six and seven for `labels`, seven and eight for `condensed`, nine and
  // ten for `vcols`. Taking one value more or less in a layout fails here.
  expect(valuesTaken(coreLayouts[key], text, { style })).toBe(count)
})
