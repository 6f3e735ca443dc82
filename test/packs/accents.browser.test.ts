/*
 * Draws the registered accents at many moments, in several frames and around various lyric boxes,
 * and checks that they repeat exactly, restore the surface, keep clear of the lyric or show the
 * right text. Pixel tests go through draw, which fixes cut and params by a seed; tests of wording
 * go through read, which collects the glyph log instead. Registration happens at load time and has
 * to precede the table of keys taken from order.
 */
import { expect, test, vi } from 'vitest'
import { decorParams } from '../../src/choices'
import type { BBox, Cut, DrawEnv, GlyphLogEntry, PlanLine } from '../../src/contract'
import { contrast, mix, rng, toHex } from '../../src/core'
import { coreDecor } from '../../src/decor'
import { box } from '../../src/kit'
import { PACKS } from '../../src/packs'
import { registerPack } from '../../src/packs/pack'
import { DECOR, order, registerCore } from '../../src/registry'
import { STYLES } from '../../src/styles'
import { difference, ink, SCALE, shoot, plan as stagePlan } from '../motion/stage'

registerCore('decor', coreDecor)
for (const pack of PACKS) registerPack(pack)

const [DARK, LIGHT] = STYLES.noir.schemes
/**
 * Twelve empty slots: accents can count the lines, but reading one gives undefined.
 */
const plan = { ...stagePlan, lines: Array<PlanLine>(12) }
const TALL = { W: 486, H: 1080 }
/**
 * The glyph boxes are centred about the middle of the whole box: four of 130 make 520, the
 * distance from 700 to 1220.
 */
const LYRIC: BBox = {
  ...box(700, 450, 1220, 630),
  boxes: [-195, -65, 65, 195].map((x) => ({ x, y: 0, w: 130, h: 180 })),
}
/**
 * Narrow and tall, like a lyric set upright.
 */
const COLUMN = box(200, 200, 290, 700)

interface Scene extends Partial<DrawEnv> {
  /** Seconds into a cut of 4, which arrives for 0.6 and leaves for 0.5. */
  at: number
  lyric?: BBox | null
  text?: string
}

/**
 * Covers the edges of the cut's time, a moment before it, a light scheme on a beat, an extra pass,
 * a missing lyric, one that fills the frame, one without area, and a narrow frame. The position in
 * this list also serves as seed, so inserting a scene changes the look of those after it.
 */
const SCENES: Scene[] = [
  { at: 2 },
  { at: 0 },
  { at: 0.15 },
  { at: 0.6 },
  { at: 3.8 },
  { at: 4 },
  { at: -0.1 },
  { at: 2, sc: LIGHT, energy: 0.7, beat: { since: 0.1, len: 0.5, index: 3 } },
  { at: 0.6, pass: 'A' },
  { at: 2, lyric: null },
  { at: 2, lyric: null, text: '' },
  { at: 2, lyric: box(0, 0, 1920, 1080) },
  { at: 2, lyric: box(900, 600, 900, 600) },
  { at: 2, lyric: COLUMN, ...TALL },
  { at: 0.3, lyric: box(20, 450, 466, 600), ...TALL },
]

/** What an accent may change on the surface, as it is now. */
const stateOf = ({ ctx }: DrawEnv) => [
  ...[ctx.globalAlpha, ctx.globalCompositeOperation, ctx.filter, ctx.shadowBlur, ctx.imageSmoothingEnabled],
  ...[ctx.lineCap, ctx.lineJoin, ctx.getLineDash().length],
]

/** Every time for another cut: accents remember the lyric by it. */
const draw = (key: string, { at, lyric = LYRIC, text = '夜空に響く', ...look }: Scene, seed: number) => {
  // An empty text empties the line as well. A lyric of null stays null, because parameter defaults
  // replace undefined alone.
  const cut = {
    start: 83.456,
    text,
    lineText: text && '夜空に響く、星の声',
    line: 2,
    index: 4,
    words: [],
  }
  const show = (env: DrawEnv) => {
    const before = stateOf(env)
    const entry = DECOR[key]
    // The generator is made anew from the seed, so the same key and seed give the same params each
    // time.
    const P = decorParams(rng(seed), key)
    // Accents of the back layer are handed no lyric box, whatever the scene holds. The scene's own
    // fields come last and so override the dark scheme and the plan.
    entry.draw(env.derive({ plan, sc: DARK, ...look }), entry.layer === 'back' ? null : lyric, P)
    expect(stateOf(env)).toEqual(before)
  }
  return shoot({ ...cut, seed }, at, show, look.pass).pixels
}

test.each(order('decor'))('%s', (key) => {
  // Spied on but not silenced, so a warning still reaches the console while it is counted.
  const warn = vi.spyOn(console, 'warn')
  const first = SCENES.map((scene, i) => draw(key, scene, i))
  // Redrawn backwards after the whole run, so anything remembered from another scene would change
  // the picture.
  for (const i of [4, 2, 0]) expect(difference(first[i], draw(key, SCENES[i], i))).toBe(0)
  // With some params an accent may hardly show at this moment; one of eight seeds has to leave
  // more than 20 inked pixels.
  const shown = [...Array(8).keys()].map((seed) => ink(draw(key, { at: 2 }, seed)))
  expect(Math.max(...shown), 'it shows').toBeGreaterThan(20)
  expect(warn).not.toHaveBeenCalled()
  warn.mockRestore()
})

/** The glyphs that an accent sets, in order. */
const read = (key: string, look: Partial<DrawEnv>, at = 1, cut: Partial<Cut> = { line: 2 }) => {
  // Drawing appends each glyph it sets to this log, which travels in the derived environment.
  const glyphLog: GlyphLogEntry[] = []
  const show = (env: DrawEnv) =>
    DECOR[key].draw(env.derive({ glyphLog, plan, ...look }), LYRIC, decorParams(rng(1), key))
  shoot(cut, at, show)
  return glyphLog.map(({ ch }) => ch).join('')
}

test('the timecode shows every frame as its own, however the moment was rounded', () => {
  for (const koma of [8, 12, 24]) {
    for (let step = 0; step < 200; step++) {
      // The timecode counts 24 frames a second whatever the drawing rate: step 13 at 12 a second
      // is frame 26 and reads 01:02.
      const frame = (step * 24) / koma
      const [seconds, rest] = [Math.floor(frame / 24), frame % 24].map((n) => String(n).padStart(2, '0'))
      // Multiplying by the rounded 1 / koma can land a hair below the true moment, where plain
      // rounding down would show the frame before.
      expect(read('timecodeBar', { t: step * (1 / koma) })).toContain(`TC00:00:${seconds}:${rest}F`)
    }
  }
  // 3725.5 s is one hour, two minutes, five seconds and twelve frames.
  expect(read('timecodeBar', { t: 3725.5 })).toContain('01:02:05:12')
})

test.each<[key: string, cut: Partial<Cut>, reads: string]>([
  ['indexNum', { line: 8 }, '09/12LYRIC'],
  ['indexNum', { line: 122 }, '123/123LYRIC'],
  ['indexNum', { line: -1, index: 0 }, '01/12INTRO'],
  ['romajiLine', { text: 'きみの、こえ' }, 'KIMINOKOE'],
  ['romajiLine', { text: '夜の声' }, 'U+591CU+306EU+58F0'],
  ['romajiLine', { text: '夜の声', note: 'Voice' }, 'Voice'],
  ['tyColophon', { text: 'きみ', line: 2, start: 83.5, end: 87 }, 'きみNo.0301:23.50–01:27.002CHARS/KIMI'],
  [
    'tyColophon',
    { text: '夢', lineText: '夢'.repeat(19), line: 2, start: 0, end: 1 },
    `${'夢'.repeat(17)}…No.0300:00.00–00:01.001CHARS`,
  ],
  ['tyRunningHead', { text: '夢の声', line: 2, index: 0 }, '03夢の声001'],
  ['tyTypeScale', { text: 'あの夢' }, '夢69夢50夢36夢25夢18'],
])('%s of %o reads %s', (key, cut, reads) => {
  // Spaces are dropped, so the spacing of a label may change without failing here.
  expect(read(key, {}, 2, cut).replaceAll(' ', '')).toBe(reads)
})

test('scribbleCircle stays in a frame that the lyric nearly fills', () => {
  const [w, h] = [1920 * SCALE, 1080 * SCALE]
  // The wide box leaves 130 at either side, the tall one 80 above and below.
  for (const lyric of [box(130, 430, 1790, 650), box(850, 80, 1070, 1000)]) {
    for (let seed = 0; seed < 12; seed++) {
      const pixels = draw('scribbleCircle', { at: 2, lyric }, seed)
      const inked = (x: number, y: number) => pixels[4 * (y * w + x) + 3] > 0
      // Ink in an outermost row or column means that the stroke ran out of the frame.
      for (let x = 0; x < w; x++) expect(inked(x, 0) || inked(x, h - 1)).toBe(false)
      for (let y = 0; y < h; y++) expect(inked(0, y) || inked(w - 1, y)).toBe(false)
    }
  }
})

test.each(['dimension', 'highlightMark', 'sparks'])(
  '%s shows also about a large lyric of several items',
  (key) => {
    for (let seed = 0; seed < 6; seed++) {
      expect(ink(draw(key, { at: 2, lyric: box(40, 110, 1880, 970) }, seed))).toBeGreaterThan(0)
    }
  },
)

test('the labels of leaders keep their size, and the frame, beside a wide lyric', () => {
  const glyphLog: GlyphLogEntry[] = []
  const show = (env: DrawEnv) =>
    DECOR.leaders.draw(
      env.derive({ glyphLog, plan }),
      box(100, 450, 1820, 630),
      decorParams(rng(1), 'leaders'),
    )
  shoot({ text: '夜空', lineText: '夜空に響く、星の声' }, 2, show)
  expect(glyphLog.map(({ ch }) => ch).join('')).toContain('夜空に響く、星の声')
  for (const { px, m } of glyphLog) {
    // The size follows the frame's height, 0.018 * 1080 = 19.44, and must not shrink with the
    // little room of 100 beside the lyric.
    expect(px).toBeCloseTo(0.018 * 1080)
    // The log's matrix is in device pixels; divided by the scale, each glyph must start at least
    // its own size inside the left and right edges.
    expect(Math.abs(m[4] / SCALE - 960)).toBeLessThan(960 - px)
  }
})

test.each([
  'circuit',
  'cloudPuffs',
  'hrCracks',
  'hrDrips',
  'hrStaticPatch',
  'memphis',
  'namiGashira',
  'sonarArcs',
  'vines',
])('%s stops short of the lyric, wherever it stands', (key) => {
  for (const lyric of [LYRIC, box(150, 120, 1770, 950), box(60, 100, 700, 230), box(1500, 90, 1620, 900)]) {
    for (let seed = 0; seed < 12; seed++) {
      // The seed moves the moment too, from 1 s to about 2.8 s.
      const pixels = draw(key, { at: 1 + seed / 6, lyric }, seed)
      const [x0, x1, y0, y1] = [lyric.x0, lyric.x1, lyric.y0, lyric.y1].map((edge) => edge * SCALE)
      // Rounds inwards so that pixels partly covered at the edge do not count: the top edge 450
      // lies at 112.5 and the first row looked at is 113.
      for (let y = Math.ceil(y0); y < y1 - 1; y++) {
        const row = pixels.slice(
          4 * (y * 1920 * SCALE + Math.ceil(x0)),
          4 * (y * 1920 * SCALE + Math.floor(x1)),
        )
        expect(ink(row)).toBe(0)
      }
    }
  }
})

test('what lies under the lyric or over it leaves out colours that would hide it', () => {
  const grey = Object.fromEntries(
    Object.keys(DARK).map((role) => [role, '#808080']),
  ) as unknown as typeof DARK
  for (const key of ['brushStroke', 'highlightMark']) {
    // With the other roles one grey and the letters barely lighter, no colour stands out enough,
    // and the accent has to draw nothing.
    expect(ink(draw(key, { at: 2, sc: { ...grey, fg: '#A0A0A0' } }, 1))).toBe(0)
  }
})

test('the lyric reads on every part of the brush stroke', () => {
  for (const { schemes } of Object.values(STYLES)) {
    for (const [i, sc] of schemes.entries()) {
      const pixels = draw('brushStroke', { at: 2, sc }, i)
      let deepest = 0
      // Finds the most opaque pixel, where the stroke covers the ground most.
      for (let p = 0; p < pixels.length; p += 4) if (pixels[p + 3] > pixels[deepest + 3]) deepest = p
      const [red, green, blue, a] = pixels.slice(deepest, deepest + 4)
      // The stroke is translucent, so its colour is first laid over the background by its alpha;
      // that mixture is what the letters stand on.
      expect(contrast(mix(sc.bg, toHex(red, green, blue), a / 255), sc.fg)).toBeGreaterThan(2.9)
    }
  }
})

test('the chequered strip runs on without a jump', () => {
  for (let seed = 0; seed < 8; seed++) {
    // The moments are 0.2 ms apart, too close for real movement to show, so a pattern that starts
    // over between them would stand out.
    const [before, after] = [1.2499, 1.2501].map((at) => draw('checkerStrip', { at }, seed))
    // Compares alpha bytes alone and overlooks changes up to 30, which soft edges may cause.
    const changed = before.filter((value, i) => i % 4 === 3 && Math.abs(value - after[i]) > 30)
    expect(changed.length).toBeLessThan(10) // pixels, on the edge where cells go out of sight
  }
})
