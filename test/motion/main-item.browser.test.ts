/*
 * Draws single lyric items through mainDraw and drawFx on the small test canvas and judges them by
 * pixels, recorded calls or return values. A test builds its item with lyric, wraps it in a
 * callback and hands that to shoot, which makes the environment and checks afterwards that canvas
 * state and clock are back in place. Spy and failing entries enter the shared registry while tests
 * run, after the tables of keys were read at load time, so they do not turn up as cases of their
 * own.
 */
import { expect, test, vi } from 'vitest'
import type { Cut, DrawEnv, TextItem } from '../../src/contract'
import { h } from '../../src/core'
import { glyphs } from '../../src/glyphs'
import { drawFx, mainDraw } from '../../src/motion'
import { order, register } from '../../src/registry'
import { drawItem } from '../../src/text/draw-item'
import { difference, ink, SCALE, shoot } from './stage'

/**
 * Gives a new object on each call, which matters because mainDraw writes delay and seed into the
 * item it draws.
 */
const lyric = (fields: Partial<TextItem> = {}): TextItem => ({
  text: '夜空に響く',
  font: 'gothic_bold',
  size: 160,
  x: 960,
  y: 540,
  color: '#FFFFFF',
  ...fields,
})

/**
 * The item is built inside the callback, so drawing the same callback twice starts from an
 * untouched item both times.
 */
const item = (fields?: Partial<TextItem>) => (env: DrawEnv) => mainDraw(env, lyric(fields))
const plainly = (fields?: Partial<TextItem>) => (env: DrawEnv) => drawItem(env, lyric(fields))

/**
 * Importing the stage has already made sure that the core motions are registered, so order can
 * list them here.
 */
const motions = (['enter', 'hold', 'exit'] as const).flatMap((group) =>
  order(group).map((key) => [group, key] as const),
)

// Item 1 of the cut: it waits 0.1 s, arrives until 0.7 s and leaves from 3.5 s to 4 s.
test.each(motions)('%s %s draws at any moment, each time alike, and leaves no trace', (group, key) => {
  // The two groups not under test keep the stage's defaults: cut entrance, still hold, cut exit.
  const cut = { [group]: key }
  for (const fields of [{}, { vertical: true }, { text: '' }]) {
    for (const lt of [0, 0.05, 0.15, 0.4, 0.7, 2, 3.6, 3.8, 4]) {
      const draw = item({ ...fields, mi: 1 })
      const { pixels, result } = shoot(cut, lt, draw)
      glyphs.clear() // nothing may hang on what was drawn before
      expect(difference(pixels, shoot(cut, lt, draw).pixels)).toBe(0)
      if (fields.text === '') expect(result).toBeNull()
      // Five characters give five boxes, lying or upright. The variant that brings its own text is
      // skipped.
      if (lt === 2 && !('text' in fields)) expect(result?.boxes).toHaveLength(5)
    }
  }
  // For the extra pass it is enough that nothing throws and that the checks inside shoot hold.
  shoot(cut, 0.4, item(), 'A')
})

// With mi 1 the wait lasts 0.1 s. So 0.09 is just too early, 0.25 lies inside the entrance at
// (0.25 - 0.1) / 0.6 = a quarter of its time, and 0.75 is past its end at 0.7. The still hold then
// has to give exactly what drawItem gives without any motion.
test.each(order('enter'))('%s: absent before its time, half way something else, then plain text', (enter) => {
  for (const fields of [{}, { vertical: true }, { align: 'left', x: 200 } as const]) {
    const plain = shoot({}, 0, plainly(fields)).pixels
    const at = (lt: number) => shoot({ enter }, lt, item({ ...fields, mi: 1 })).pixels
    expect(ink(at(0.09))).toBe(0)
    if (enter !== 'cut') expect(difference(at(0.25), plain)).toBeGreaterThan(50)
    expect(difference(at(0.75), plain)).toBe(0)
  }
})

test.each(order('exit').filter((key) => key !== 'cut' && key !== 'fall'))(
  '%s: nothing is left at the end',
  (exit) => {
    // The cut lasts 4 s, so this is the exit's very last moment, where its progress has reached 1.
    expect(ink(shoot({ exit }, 4, item()).pixels)).toBe(0)
  },
)

test('an item waits by its place in the stagger, fractions kept, and is seeded by the whole part', () => {
  const seen = (mi?: number, seed?: number) => {
    // Kept in a variable because the results are read from the item itself after drawing.
    const it = lyric({ mi, seed })
    shoot({ stagger: 0.05 }, 0, (env) => mainDraw(env, it))
    return [it.delay, it.seed]
  }
  // Delay is mi times stagger, 2 * 0.05 = 0.1. The seed is made from the cut's seed 77 and the
  // whole part of mi plus one, hence 3 for both 2 and 2.5.
  expect(seen(2)).toEqual([0.1, h(77, 3, 7)])
  expect(seen(2.5)).toEqual([0.125, h(77, 3, 7)])
  expect(seen()).toEqual([0, h(77, 1, 7)])
  // A mi that is no number counts as 0, and a seed of 0 is a given seed that must not be replaced
  // by a computed one.
  expect(seen(Number.NaN, 0)).toEqual([0, 0])
})

test('each part of the motion sees its own clock and progress', () => {
  const calls: unknown[] = []
  for (const group of ['enter', 'hold', 'exit'] as const) {
    register(group, 'spy', { name: 'スパイ', apply: (env, _it, p) => calls.push([group, env.lt, p]) }, 'test')
  }
  const at = (lt: number, cut?: Partial<Cut>) => {
    // One array serves all calls of at, so it is emptied first; the mapped copy returned below
    // keeps earlier results intact.
    calls.length = 0
    const spies = { enter: 'spy', hold: 'spy', exit: 'spy', inDur: 0.4, outDur: 0.5 }
    shoot({ ...spies, ...cut }, lt, item({ mi: 2 }))
    // Rounding hides floating-point dust: 0.3 - 0.2 gives 0.09999999999999998.
    return calls.map((call) => (call as unknown[]).map((v) => (typeof v === 'number' ? +v.toFixed(3) : v)))
  }
  // Place 2 with a stagger of 0.1 starts at 0.2 s; before that no part is called at all.
  expect(at(0.19)).toEqual([])
  // The entrance's clock starts with the item: 0.3 - 0.2 = 0.1 s, which is 0.25 of its 0.4 s.
  expect(at(0.3)).toEqual([['enter', 0.1, 0.25]])
  expect(at(0.54)).toEqual([['enter', 0.34, 0.85]])
  // The hold keeps the cut's clock. It fades in after the entrance ends at 0.6 s and is at half
  // strength 0.065 s later.
  expect(at(0.665)).toEqual([['hold', 0.665, 0.5]])
  expect(at(3)).toEqual([['hold', 3, 1]])
  // While the exit runs from 3.5 s, the hold gives way: half of 0.5 s has gone, so both stand at
  // 0.5.
  expect(at(3.75)).toEqual([
    ['hold', 3.75, 0.5],
    ['exit', 3.75, 0.5],
  ])
  // A hold whose strength has fallen to 0 is not called any more.
  expect(at(4)).toEqual([['exit', 4, 1]])
  // An exit without length is never entered, and the hold stays at full strength to the end.
  expect(at(4, { outDur: 0 })).toEqual([['hold', 4, 1]])
})

test('what is not there falls back: text that shows at its time, rests and is cut', () => {
  // Plain objects inherit a member called constructor, so a bare lookup would find something that
  // is no entrance.
  const cut = { enter: 'constructor', hold: '?', exit: '?', treat: '?' }
  const plain = shoot({}, 0, plainly()).pixels
  expect(ink(shoot(cut, 0.09, item({ mi: 1 })).pixels)).toBe(0)
  for (const lt of [0.1, 2, 3.9]) expect(difference(shoot(cut, lt, item({ mi: 1 })).pixels, plain)).toBe(0)
})

test('a treatment gets whole params, spares plain items, and costs only itself when it fails', () => {
  const given = vi.fn()
  // The plan supplies defaults and the cut's treatP overrides them key by key: width 3 survives
  // while kind turns from a to b.
  register('treat', 'spy', {
    name: 'スパイ',
    plan: () => ({ width: 3, kind: 'a' }),
    apply: (_env, it, P) => {
      given(P)
      it.color = '#00FF00'
      // Thrown after the params were recorded and the colour changed, so the failure comes half
      // way through the treatment.
      if (P.width === 4) throw new Error('no ink')
    },
  })
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // This has to come before the ordinary item, because the spy keeps count across draws.
  shoot({ treat: 'spy', treatP: { kind: 'b' } }, 1, item({ plain: true }))
  expect(given).not.toHaveBeenCalled()
  shoot({ treat: 'spy', treatP: { kind: 'b' } }, 1, item())
  expect(given).toHaveBeenCalledWith({ width: 3, kind: 'b' })
  expect(warn).not.toHaveBeenCalled()
  // The treatment fails, yet the item is still drawn and returns its result; the failure shows up
  // as a warning with group, key and error.
  expect(shoot({ treat: 'spy', treatP: { width: 4 } }, 1, item()).result).not.toBeNull()
  expect(warn).toHaveBeenCalledWith('treat', 'spy', new Error('no ink'))
  warn.mockRestore()
})

test('a throw in the motion or the clip reaches the caller, with surface and clock put back', () => {
  const fail = () => {
    throw new Error('no ink')
  }
  register('enter', 'failing', { name: '失敗', apply: fail }, 'test')
  // The throw is caught inside the callback, so shoot carries on to its checks of saved states,
  // matrix and clock. At 0.1 s the entrance of 0.6 s is running and is sure to be called.
  shoot({ enter: 'failing' }, 0.1, (env) => expect(() => mainDraw(env, lyric())).toThrow('no ink'))
  shoot({}, 1, (env) => expect(() => mainDraw(env, lyric({ clipFn: fail, clip: [0, 9] }))).toThrow('no ink'))
})

test('a failing hook is told of and passed over', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const hook = (name: string) => () => {
    throw new Error(name)
  }
  // Both hooks throw, yet the picture equals that of an item without hooks. The messages tell them
  // apart and show that pre runs before post.
  const { pixels } = shoot({}, 1, item({ pre: hook('pre'), post: hook('post') }))
  expect(difference(pixels, shoot({}, 1, item()).pixels)).toBe(0)
  expect(warn.mock.calls).toEqual([[new Error('pre')], [new Error('post')]])
  warn.mockRestore()
})

test('stripes that do not move leave the picture whole; upright ones go first', () => {
  const whole = shoot({}, 1, item()).pixels
  // A stripe is given as from, to and shift. At a quarter scale the edges 500, 520 and 560 fall on
  // rows 125, 130 and 140.
  const fx = (fields: Partial<TextItem>) => shoot({}, 1, (env) => drawFx(env, lyric(fields))).pixels
  // On whole device pixels, so that no edge is soft.
  const still = fx({ bands: [[500, 520, 0], [520, 560, 0]] }) // biome-ignore format: stripe by stripe
  expect(difference(still, whole)).toBe(0)
  // A shift of 400 bares pixels that were fully inked, hence the greatest possible difference.
  const moved = fx({ bands: [[500, 520, 0], [520, 560, 400]] }) // biome-ignore format: stripe by stripe
  expect(difference(moved, whole)).toBe(255)
  // The lying stripe spans the full height and would keep the whole picture. That only about half
  // the ink is left shows that the upright stripe, x from 0 to 960, was the one used.
  const upright = fx({ bands: [[0, 1080, 0]], vbands: [[0, 960, 0]] })
  expect(ink(upright)).toBeLessThan(0.6 * ink(whole))
})

test('stripes of soft text are cut from the one picture', () => {
  const fx = (fields: Partial<TextItem>) =>
    shoot({}, 1, (env) => drawFx(env, lyric({ blur: 24, shadow: { blur: 60 }, ...fields }))).pixels
  // Cuts whole rows out of the pixel data, 480 pixels of four bytes each: frame row 520 is device
  // row 130 and starts at byte 249600.
  const rows = (pixels: Uint8ClampedArray, from: number, to: number) =>
    pixels.slice(from * SCALE * 4 * 480, to * SCALE * 4 * 480)
  // Blur and shadow spill over the stripe edges, so cutting has to happen after softening. Outside
  // the moved stripe the picture must stay identical; inside, it must match text set 400 further
  // right, 960 + 400 = 1360, up to slight rounding.
  const moved = fx({ bands: [[500, 520, 0], [520, 560, 400]] }) // biome-ignore format: stripe by stripe
  expect(difference(rows(moved, 0, 520), rows(fx({}), 0, 520))).toBe(0)
  expect(difference(rows(moved, 520, 560), rows(fx({ x: 1360 }), 520, 560))).toBeLessThan(3)
  expect(difference(rows(moved, 560, 1080), rows(fx({}), 560, 1080))).toBe(0)
})

test('copies lie behind the item, the farthest first, without its ornament', () => {
  const drawn: unknown[][] = []
  shoot({}, 1, (env) => {
    // Passes everything on to the real surface except fillText, which is logged instead of drawn,
    // so the order of copies can be read.
    const ctx = new Proxy(env.ctx, {
      get(target, key) {
        const value = Reflect.get(target, key)
        if (key !== 'fillText') return typeof value === 'function' ? value.bind(target) : value
        return () => {
          // The matrix includes the stage's quarter scale; times 4 gives frame coordinates again.
          const { e, f, a } = target.getTransform()
          drawn.push([e * 4, f * 4, a * 4, target.globalAlpha.toFixed(2), target.fillStyle])
        }
      },
      set: (target, key, value) => Reflect.set(target, key, value),
    })
    const copied = lyric({
      text: '光',
      alpha: 0.8,
      shadow: { blur: 2 },
      streak: { n: 2, dx: 30, a: 0.5 },
      echo: { n: 2, dy: 20, scale: 0.5, color: '#FF0000' },
    })
    drawFx(env.derive({ ctx }), copied)
  })
  // The streak's copies come first, at 960 + 60 and 960 + 30, then the echo's at 540 + 40 and 540
  // + 20, and the item last. The streak's alphas are 0.8 * 0.5 times one third and two thirds.
  expect(drawn).toEqual([
    [1020, 540, 1, '0.13', '#ffffff'],
    [990, 540, 1, '0.27', '#ffffff'],
    [960, 580, 1, '0.28', '#ff0000'],
    [960, 560, 1, '0.40', '#ff0000'],
    [960, 540, 1, '0.80', '#ffffff'],
  ])
})

test('the cursor stands behind the last glyph in any setting, and blinks when all are there', () => {
  const cursor = (fields: Partial<TextItem>, lt = 1) => {
    let at: number[] = []
    shoot({}, lt, (env) => {
      // Catches the cursor's rectangle instead of painting it, in frame coordinates. If none is
      // drawn, the list stays empty.
      env.rect = (...args) => {
        const { e, f } = env.ctx.getTransform()
        at = [args[0] + e * 4, args[1] + f * 4, args[2], args[3]].map(Math.round)
      }
      // Glyphs from cursorAt onwards are hidden, as they are while text is being typed.
      const hidden = (i: number) => (i < (fields.cursorAt ?? 0) ? null : { hide: true })
      drawFx(env, lyric({ text: '光光\n光光', size: 100, lead: 2, charFn: hidden, ...fields }))
    })
    return at
  }
  const [wide, high] = [50, 90]
  // Two glyphs of 100 centred on 960 begin at 860, where the cursor stands when none is shown yet.
  // Its top is 540 - 45.
  expect(cursor({ text: '光光', cursorAt: 0 })).toEqual([860, 495, wide, high])
  // Behind a glyph there is a gap of 8: the first one ends at 960, so the cursor is at 968.
  expect(cursor({ text: '光光', cursorAt: 1 })).toEqual([968, 495, wide, high])
  expect(cursor({ text: '光光', cursorAt: 0, align: 'left' })).toEqual([960, 495, wide, high])
  expect(cursor({ text: '光光', cursorAt: 0, align: 'right' })).toEqual([760, 495, wide, high])
  // The line break is not counted: the third glyph opens the second line, whose centre lies at
  // 640.
  expect(cursor({ cursorAt: 3 })).toEqual([968, 595, wide, high])
  // Upright, the first column is centred on x 1060, the cursor lies on its side and the gap runs
  // downwards: 540 + 8.
  expect(cursor({ cursorAt: 1, vertical: true })).toEqual([1015, 548, high, wide])
  expect(cursor({ cursorAt: 4 }, 1)).toEqual([1068, 595, wide, high])
  // With the text complete the cursor is visible at 1 s and gone at 1.1 s. A negative place or an
  // empty text shows none.
  expect([cursor({ cursorAt: 4 }, 1.1), cursor({ cursorAt: -1 }), cursor({ text: '', cursorAt: 0 })]).toEqual(
    [[], [], []],
  )
})
