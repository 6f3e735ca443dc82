/*
 * Draws the moving layouts with given params, frames and moments and reads back the glyphs with
 * position, size and colour, the box around them, or the text in rows. The layouts first go
 * through the shared checks, then each test looks at what is particular to one of them. Motion is
 * often switched off by params of 0 so that positions depend on the arrangement alone, or the cut
 * is read at moments just before and after an event.
 */
import { expect, test } from 'vitest'
import { movingLayouts } from '../../src/packs/moving-layouts'
import { testLayouts } from '../layouts/draw-layouts'
import { drawn, linesOf, type Scene, TALL, valuesTaken } from '../layouts/read-layouts'

const layouts = movingLayouts.layout!
testLayouts(layouts)

test.each<[string, Scene, string]>([
  ['in reading order', { params: { order: 'ltr' } }, '一二三四五'],
  ['upward in a column', { params: { order: 'ltr', orient: 'v' } }, '五四三二一'],
])('rain brings the glyphs %s', (_how, scene, landing) => {
  // In a cut of 4 seconds the first lands at 0.31 and the last half a second later.
  const landed = (at: number) => {
    const params = { ...scene.params, density: 0 }
    const { glyphs } = drawn(layouts.rain, '一二三四五', { ...scene, params, at, enter: 'cut' })
    return new Set(
      glyphs
        .filter(({ px }, _i, all) => px === Math.max(...all.map((glyph) => glyph.px)))
        .map(({ ch }) => ch),
    )
  }
  expect([...landed(0.32)]).toEqual([landing[0]])
  // Five landings over half a second are 0.125 s apart: 0.31, 0.435 and 0.56 lie before 0.57, the
  // fourth at 0.685 does not.
  expect(landed(0.32 + 0.25)).toEqual(new Set(landing.slice(0, 3)))
  expect(landed(1.2).size).toBe(5)
})

test('hanging keeps a place for the space between words, and hangs six glyphs of a tall frame in two rows', () => {
  const places = (text: string, scene: Scene = {}) => {
    const { glyphs } = drawn(layouts.hanging, text, {
      ...scene,
      params: { amp: 0, kick: 0, tag: false, shape: 'random' },
    })
    return glyphs
  }
  const [a, b, c] = places('ab c').map(({ x }) => x)
  // From `a` to `b` is one place, from `b` to `c` two, as the space between them has its own.
  expect((c - b) / (b - a)).toBeCloseTo(2, 1)
  const six = places('一二三四五六', TALL)
  // The fourth glyph lies more than 300 lower than the third, so six are hung as three and three.
  expect(six[3].y - six[2].y).toBeGreaterThan(300)
  const five = places('一二三四五', TALL)
  expect(Math.max(...five.map(({ y }) => y)) - Math.min(...five.map(({ y }) => y))).toBeLessThan(320)
})

test.each([
  ['hanging', 'I love you', ['Ilove', 'you']],
  ['hanging', 'sunrise', ['sunrise']],
  ['equalizer', 'hey little one', ['hey', 'littleone']],
  ['equalizer', 'Hallelujah', ['Hallelujah']],
])('in a tall frame %s keeps the words of %s whole, and loses none', (key, text, rows) => {
  const { glyphs } = drawn(layouts[key], text, { ...TALL, params: { amp: 0, kick: 0 } })
  // A glyph further left than the one before it begins a new row. The first has none before it and
  // stays as it is.
  const read = glyphs.map(({ ch, x }, i) => (x < glyphs[i - 1]?.x ? `\n${ch}` : ch))
  expect(read.join('').split('\n')).toEqual(rows)
})

test('rain keeps the spaces of an English lyric in its column', () => {
  const column = (text: string) => {
    const { box } = drawn(layouts.rain, text, { params: { orient: 'v', density: 0 } })
    return box!.y1 - box!.y0
  }
  expect(column('I am I')).toBeGreaterThan(1.1 * column('IamI'))
})

test('bubbles start in the middle, and a long cut does not carry them out of the frame', () => {
  const heights = (at: number) => {
    const scene = { at, dur: 30, end: 113.456, params: { rise: 0.035 } }
    return drawn(layouts.bubbles, '一二三', scene).glyphs.map(({ y }) => y)
  }
  for (const y of heights(1)) expect(Math.abs(y - 540)).toBeLessThan(70)
  expect(Math.min(...heights(29))).toBeGreaterThan(60)
})

test.each([
  ['夢の声だ', 2],
  ['Some room', 2],
  ['sunrise', 1],
])('%s has %i arms in the half vertical layout', (text, arms) => {
  const { glyphs } = drawn(layouts.halfVertical, text, { params: { shape: 'rowCol' } })
  // Glyphs at another height than the first belong to the column, the second arm; without them the
  // text is one row.
  const row = glyphs.filter(({ y }) => y === glyphs[0].y)
  expect(row.length < glyphs.length ? 2 : 1).toBe(arms)
})

test('in front of the lyric the ring reads from the left', () => {
  const { glyphs } = drawn(layouts.orbit, '一', {
    lineText: '一二三四五六七八九',
    params: { unit: 'line', speed: 0, tilt: 0 },
  })
  // The lower half is the front of the ring. The dots between the repetitions are left out, and
  // sorting by x gives the order in which a viewer reads.
  const front = glyphs.filter(({ y, ch }) => y > 560 && ch !== '・').sort((a, b) => a.x - b.x)
  // Doubled, so that a piece which runs from 九 on to 一 is found as well.
  expect('一二三四五六七八九'.repeat(2)).toContain(
    front
      .map(({ ch }) => ch)
      .join('')
      .slice(0, 4),
  )
})

test('the frames of a tunnel keep their colour and lettering on their way', () => {
  const frames = (at: number) => {
    const { glyphs } = drawn(layouts.tunnel, '夢', {
      at,
      lineText: 'いろはにほへと',
      params: { unit: 'line', speed: 0.5, style: 'fill' },
    })
    // Collects the upper half by height, each entry beginning with the colour of its first glyph.
    // Heights with just a few glyphs are too short for the filter below and drop out, which leaves
    // the top rows of frames.
    const tops = new Map<number, string>()
    for (const { ch, color, y } of glyphs) {
      if (ch !== '夢' && y < 540) tops.set(y, (tops.get(y) ?? color) + ch)
    }
    return [...tops.values()].filter((top) => top.length > 10).map((top) => top.slice(0, 10))
  }
  // The two moments lie on either side of 2 s, where speed times time passes a whole number, 0.5 *
  // 2 = 1. Frames that took their look from such a count would change it here.
  const before = frames(1.98)
  expect(before.length).toBeGreaterThan(1)
  expect(frames(2.02)).toEqual(expect.arrayContaining(before.slice(0, 2)))
})

// Words stay whole in a tall frame, whereas Japanese is divided by number: seven glyphs become 4
// and 3, and six become 3 and 3 even though the space comes after the second.
test.each<[string, string, Scene, string[]]>([
  ['flipBoard', '一二三四五六七', { ...TALL, params: { header: false } }, ['一二三四', '五六七']],
  ['flipBoard', 'say goodbye', { ...TALL, params: { header: false } }, ['say', 'goodbye']],
  ['flipBoard', 'ねえ　まだ', { params: { header: false } }, ['ねえまだ']],
  ['flipBoard', 'ねえ まだだよ', { ...TALL, params: { header: false } }, ['ねえま', 'だだよ']],
  ['flipBoard', 'ねえ', { params: { header: true } }, ['LINE0501:23.45', 'ねえ']],
])('%s shows %s in %j in rows', (key, text, scene, rows) => {
  expect(linesOf(layouts[key], text, scene)).toEqual(rows)
})

// The first column depends on what is known: kana give their reading in Latin letters, otherwise a
// note is shown, and without one the number and time of the line.
test.each<[string, Scene, string[]]>([
  ['さくら', { lineText: 'さくらの雨' }, ['SAKURA', 'さくらの雨', 'さくら']],
  ['桜', { lineText: '桜の雨', note: '春' }, ['春', '桜の雨', '桜']],
  ['桜', { lineText: '桜の雨' }, ['No.0501:23.45', '桜の雨', '桜']],
])('columnsBig explains %s in %j', (text, scene, columns) => {
  expect(linesOf(layouts.columnsBig, text, scene, 'x')).toEqual(columns)
})

test('the end roll names a line, its parts and its reading once each', () => {
  const scene = { lineText: 'さくら', params: { variant: 'side', speed: 0, off: 0 } }
  const rows = linesOf(layouts.credits, 'さくら', scene)
  expect(new Set(rows)).toEqual(new Set(['詞さくら', 'READINGSAKURA', 'LINE05', 'TIME01:23.45', 'さくら']))
})

// Kanji go before kana wherever they stand. Without any, the bracket and the small っ are passed
// over.
test.each([
  ['夢の声', '夢'],
  ['ああ 夢', '夢'],
  ['「っそら」', 'そ'],
])('of %s the focus lies on %s', (text, focus) => {
  const { glyphs } = drawn(layouts.kanjiFocus, text)
  const [large, ...small] = glyphs
  const colours = small.map(({ color }) => color)
  // A colour whose first and last index agree occurs once, which picks out the glyph that is
  // marked in the small line.
  const marked = small.filter(({ color }) => colours.indexOf(color) === colours.lastIndexOf(color))
  expect([large.ch, ...marked.map(({ ch }) => ch)]).toEqual([focus, focus])
})

// Ten Japanese glyphs turn after six in a wide frame and after four in a tall one; the English
// line turns between words.
test.each([
  ['夜明けの色を覚えてる', {}, '夜明けの色を'],
  ['will you say goodbye', {}, 'willyousay'],
  ['夜明けの色を覚えてる', TALL, '夜明けの'],
])('%s turns its corner in %j behind %s', (text, frame, row) => {
  const scene = { ...frame, params: { shape: 'rowCol' } }
  expect(linesOf(layouts.halfVertical, text, scene)[0]).toBe(row)
})

test('on the beat one glyph hops after the other, and none before the first', () => {
  const aloft = (at: number) => {
    const params = { mode: 'beat', tempo: 0.5, tilt: false }
    const { glyphs } = drawn(layouts.bounceLine, '一二三', { at, params, enter: 'cut', hold: 'still' })
    // The lowest glyph stands on the ground, and whoever is more than 20 above it is in the air.
    const ground = Math.max(...glyphs.map(({ y }) => y))
    return glyphs.filter(({ y }) => y < ground - 20).map(({ ch }) => ch)
  }
  // From 0.4 s on the samples are half a second apart and each finds the next glyph up; after the
  // third it is the turn of the first again.
  expect([0.2, 0.4, 0.9, 1.4, 1.9].map(aloft)).toEqual([[], ['一'], ['二'], ['三'], ['一']])
})

test('reels stop in reading order, and until then the accents have their windows to keep to', () => {
  const { box: windows } = drawn(layouts.slotMachine, '一二三', { at: 0.1, enter: 'cut' })
  expect(windows!.x1 - windows!.x0).toBeGreaterThan(600)
  const { box: stopped } = drawn(layouts.slotMachine, '一二三', { at: 0.7, enter: 'cut' })
  // A centred row more than 600 wide would reach past 1260. A box that ends before 1090 therefore
  // does not take in the last window yet.
  expect(stopped!.x1).toBeLessThan(960 + 130)
})

test('a display has 16 dots a glyph, and more only for strokes that would run together', () => {
  const dotsAGlyph = (text: string) => {
    const { glyphs, box } = drawn(layouts.dotMatrix, text, { params: { font: 'gothic_black' } })
    const spare = box!.y1 - box!.y0 - glyphs[0].px // two dots, and what rounding up adds
    // The spare height is about 2.5 dots, so dividing by that gives the size of one. A glyph of
    // 320 with 50 to spare has dots of 20, and 320 / 20 = 16.
    return glyphs[0].px / (spare / 2.5)
  }
  expect(dotsAGlyph('いろは')).toBeLessThan(18)
  expect(dotsAGlyph('憂鬱な')).toBeGreaterThan(22)
})

test('a display is dark before it is switched on, and casts no colour ghosts', () => {
  const scene = { params: { font: 'dot', reveal: 'sweep' }, enter: 'cut' }
  expect(drawn(layouts.dotMatrix, '夢', { ...scene, at: 0.05 }).read).toBe('')
  expect(drawn(layouts.dotMatrix, '夢', { ...scene, at: 1 }).read).toBe('夢')
  // The extra pass draws nothing at a moment when the normal one shows the glyph.
  expect(drawn(layouts.dotMatrix, '夢', { ...scene, at: 1, pass: 'A' }).box).toBeNull()
})

test.each<[string, string, { W?: number; H?: number; style?: string }, number]>([
  ['rain', '夢の声', {}, 7],
  ['rain', '一二三四五六七八', {}, 6],
  ['tunnel', '夢', {}, 8],
  ['elastic', '一二三四五', TALL, 7],
  ['elastic', '一二三四五六', TALL, 6],
  ['typeSpecimen', '夢', {}, 14],
  ['typeSpecimen', '夢', TALL, 13],
])('%s takes for %s in %j as many values as ever', (key, text, frame, count) => {
  // The counts are exact and depend on text and frame, so a layout that takes one value more or
  // less fails here.
  expect(valuesTaken(layouts[key], text, frame)).toBe(count)
})
