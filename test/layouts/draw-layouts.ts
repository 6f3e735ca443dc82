import { expect, test, vi } from 'vitest'
import type { BBox, DrawEnv, GlyphLogEntry, LayoutEntry, Params } from '../../src/contract'
import { rng, saved } from '../../src/core'
import { chunkText } from '../../src/lyrics'
import { completeParams, MIDDLE } from '../../src/params'
import { renderLayout } from '../../src/render/layout-clock'
import { STYLES } from '../../src/styles'
import { glyphCount } from '../../src/text'
import { difference, ink, SCALE, shoot } from '../motion/stage'

const LYRIC = [
  ...'ほどけた声が、遠くで鳴った Love is all　ねえ、まだ間に合うかな。夜明けの色を覚えてる ',
  ...'いつまでも',
]
const WIDE = [1920, 1080] as const
const TALL = [1080, 1920] as const
const SQUARE = [1080, 1080] as const

interface State {
  /** Characters of lyric. */
  n: number
  frame: readonly [W: number, H: number]
  /** Seconds into a cut of 4, which arrives for 0.6 and leaves for 0.5. */
  at: number
  pass?: DrawEnv['pass']
  /** Instead of the layout's own. */
  params?: 'none' | 'of others'
}

const REST = 2
const STATES: State[] = [
  { n: 6, frame: WIDE, at: REST },
  { n: 1, frame: TALL, at: REST },
  { n: 12, frame: SQUARE, at: REST },
  { n: 12, frame: TALL, at: REST },
  { n: 40, frame: WIDE, at: REST },
  { n: 40, frame: TALL, at: REST },
  { n: 0, frame: WIDE, at: REST },
  { n: 0, frame: TALL, at: REST },
  { n: 0, frame: SQUARE, at: REST },
  { n: 6, frame: WIDE, at: -0.05 },
  { n: 6, frame: SQUARE, at: 0 },
  { n: 6, frame: WIDE, at: 0.25 },
  { n: 6, frame: WIDE, at: 3.8 },
  { n: 6, frame: TALL, at: 4 },
  { n: 6, frame: WIDE, at: 0.25, pass: 'A' },
  { n: 6, frame: WIDE, at: REST, params: 'none' },
  { n: 6, frame: WIDE, at: REST, params: 'of others' },
]

/** Leaving, arriving, at rest. */
const AGAIN = [3.8, 0.25, REST].map((at) => STATES.findIndex((state) => state.at === at))

const numbersOf = ({ x0, y0, x1, y1, cx, cy, boxes }: BBox) => [
  ...[x0, y0, x1, y1, cx, cy],
  ...boxes.flatMap(({ x, y, w, h }) => [x, y, w, h]),
]

/** Lyrics that are easily lost: by tearing words, in the halves of a code point, for lack of time. */
const READINGS = ['ほどけた声が', 'hey little one', '𠮷野家の夜', 'Я тебя люблю', '夢'].flatMap((text) =>
  [WIDE, TALL].flatMap((frame) => [0.5, 3].map((dur) => ({ text, frame, dur }))),
)

/** The letters that are not in the frame yet when a quarter of the cut is left before the exit. */
const missingOf = (entry: LayoutEntry, { text, frame: [W, H], dur }: (typeof READINGS)[0], seed: number) => {
  const params = entry.plan(rng(seed), { text, n: glyphCount(text), W, H, dur }, STYLES.noir)
  const times = { start: 8, end: 8 + dur, dur, inDur: 0.08, outDur: 0.15, stagger: 0.06 }
  const cut = { ...times, text, lineText: text, words: chunkText(text), line: 2, params, seed, enter: 'blur' }
  const glyphLog: GlyphLogEntry[] = []
  shoot(cut, 0.75 * dur - times.outDur + 0.005, (env) =>
    renderLayout(entry, env.derive({ W, H, glyphLog, hideText: true })),
  )
  const seen = glyphLog
    .filter(({ a, m }) => a > 0.15 && m[4] > 0 && m[4] < W * SCALE && m[5] > 0 && m[5] < H * SCALE)
    .map(({ ch }) => ch.toUpperCase())
  return [...text.replaceAll(' ', '').toUpperCase()].filter((letter) => {
    const at = seen.indexOf(letter)
    if (at >= 0) seen.splice(at, 1)
    return at < 0
  })
}

/**
 * A test for each layout: it draws in every state that matters without a failure, a warning or a number that
 * is none, leaves the surface as it was, shows the lyric at rest, and draws the same pictures again when they
 * are asked for in another order. And every letter is drawn in time, but in the layouts named as
 * `unlettered`: these hide letters on purpose, or make them of something else than type.
 */
export const testLayouts = (layouts: Record<string, LayoutEntry>, unlettered: string[] = []): void => {
  const style = STYLES.noir
  const planned = (entry: LayoutEntry, { n, frame: [W, H] }: State, random = MIDDLE): Params => {
    const text = LYRIC.slice(0, n).join('')
    return entry.plan(random, { text, n: glyphCount(text), W, H, dur: 4 }, style)
  }

  test.each(Object.entries(layouts))('%s', (_key, entry) => {
    const warn = vi.spyOn(console, 'warn')
    const draw = (state: State, seed: number) => {
      const [W, H] = state.frame
      const own = planned(entry, state, rng(seed))
      expect(JSON.parse(JSON.stringify(own)), 'params are stored with locked lines').toEqual(own)
      const others = () => Object.assign({}, ...Object.values(layouts).map((other) => planned(other, state)))
      const given = state.params ? (state.params === 'none' ? {} : others()) : own

      const text = LYRIC.slice(0, state.n).join('')
      const cut = {
        text,
        lineText: LYRIC.join(''),
        words: text.split(/(?<=[たが、])/),
        note: seed % 2 ? 'ノート' : null,
        line: 2,
        start: 83.456,
        end: 87.456,
        params: completeParams(entry, given, () => planned(entry, state)),
        seed,
        enter: 'pop',
        hold: 'breathe',
        exit: 'fall',
      }
      const { result, pixels } = shoot(
        cut,
        state.at,
        (env) =>
          saved(env.ctx, () => {
            const fit = Math.min(1920 / W, 1080 / H)
            env.ctx.scale(fit, fit)
            return renderLayout(entry, env.derive({ W, H }))
          }),
        state.pass,
      )
      if (result) expect(numbersOf(result).filter((value) => !Number.isFinite(value))).toEqual([])
      if (state.n && state.at === REST) expect(ink(pixels), 'the lyric shows').toBeGreaterThan(50)
      return pixels
    }

    const first = STATES.map(draw)
    for (const i of AGAIN) {
      expect(difference(first[i], draw(STATES[i], i)), JSON.stringify(STATES[i])).toBe(0)
    }
    expect(warn).not.toHaveBeenCalled()
    warn.mockRestore()
  })

  const lettered = Object.entries(layouts).filter(([key]) => !unlettered.includes(key))
  test.each(lettered)('%s draws every letter', (_key, entry) => {
    const faults = READINGS.flatMap((reading, seed) => {
      const missing = entry.fits(glyphCount(reading.text)) ? missingOf(entry, reading, seed) : []
      return missing.length ? `${JSON.stringify(reading)} lacks ${missing.join('')}` : []
    })
    expect(faults).toEqual([])
  })
}
