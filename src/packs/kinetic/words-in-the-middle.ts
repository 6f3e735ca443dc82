/** One word at a time holds the middle of the frame; the next one takes its place. */
import type { BBox, DrawEnv, FontKey, TextItem } from '../../contract'
import { clamp, E, lerp, smooth } from '../../core'
import {
  caption,
  fitted,
  flat,
  furniture,
  glyphPts,
  isPort,
  miAt,
  middleBox,
  presence,
  type Rect,
  ramp,
  remaining,
  shortSide,
  standsAt,
  styleFont,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { unionBB } from '../../text'
import { AS_GOOD_AS_THERE, focusOf, stressColour } from './kit'
import { flowUnits } from './word-flow'
import { curIdx, timedWords } from './word-timing'

/** A word by itself in the middle. */
const large = ({ W, H }: DrawEnv, text: string, font: FontKey, wide: number) => ({
  ...fitted({ text, font, track: 0.02 }, wide * W, 0.4 * H, Math.min(0.34 * H, 0.6 * W)),
  x: W / 2,
  y: H / 2,
})

type LargeWord = ReturnType<typeof large>

/** How a word comes to the middle, and how it leaves: the progress `q` runs from 0 to 1 for both. */
const SWAPS = {
  roll: (it: LargeWord, q: number, leaves: boolean): TextItem => ({
    ...it,
    y: it.y + 1.05 * it.size * (leaves ? -q : 1 - q),
    sy: leaves ? 1 - q : q,
  }),
  punch: (it: LargeWord, q: number, leaves: boolean): TextItem => ({
    ...it,
    size: it.size * (leaves ? lerp(1, 0.45, q) : lerp(1.9, 1, q)),
    alpha: leaves ? 1 - q : clamp(3 * q),
  }),
  slide: (it: LargeWord, q: number, leaves: boolean): TextItem => ({
    ...it,
    x: it.x * (leaves ? 1 - 1.4 * q : 1 + 1.4 * (1 - E.outBack(q, 1.3))),
    alpha: leaves ? 1 - q * q : 1,
  }),
}

const FLIGHT = 0.42 // seconds

/** The words, when the last one gives up the middle, and when word i sets out from there for its place. */
const swappedWords = (env: DrawEnv) => {
  const { dur, outDur } = env.cut
  const { words, times, end } = timedWords(env, { most: 6, frac: 0.4, gap: 0.36 })
  const resolves = clamp(dur - outDur - 0.4, end + 0.18, end + 0.5)
  const fliesAt = (i: number) => resolves + (i === words.length - 1 ? 0 : 0.05 + 0.035 * i)
  return { words, times, resolves, fliesAt }
}

/** A tick for each of n words under the one in the middle, which is `size` large; lit up to the `last`. */
const drawWordTicks = (env: DrawEnv, n: number, last: number, size: number) => {
  const { W, H, sc, lt } = env
  const short = shortSide(env)
  const [w, h] = [0.035 * short, Math.max(3, 0.006 * short)]
  const y = Math.min(0.9 * H, (H + size) / 2 + 0.08 * short)
  const bars = Array.from(
    { length: n },
    (_, i): Rect => [W / 2 + (1.5 * (i - (n - 1) / 2) - 0.5) * w, y, w, h],
  )
  const brush = furniture(env).fainter(remaining(env) * ramp(lt, 0, 0.2))
  brush.rects(bars.slice(0, last + 1), stressColour(sc))
  brush.rects(bars.slice(last + 1), sc.sub, 0.4)
}

/**
 * Each word pushes the one before it out of the middle; after the last, all fly there to be the whole line.
 */
export const knSwapCenter = layout({
  name: '入れ替わり',
  tags: ['pop', 'graphic', 'glitch'],
  w: 1,
  fits: (n) => n >= 2 && n <= 18,
  enterBias: { cut: 3, pop: 0.7, blur: 0.8, slice: 0.3, wipe: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    fontL: rng.pick(fontsOf(style, ['display', 'serif'])), // of the whole line
    mode: rng.pick(['roll', 'roll', 'punch', 'slide']),
    ticks: rng.chance(0.7), // one for each word, lit when it comes
    acc: rng.chance(0.5), // every other word in the accent's colour
  }),

  buildUp(env) {
    const { words, resolves, fliesAt } = swappedWords(env)
    if (words.length < 2) return standsAt(env, 0)
    const flights = words.map((_, i) => fliesAt(i) + AS_GOOD_AS_THERE * FLIGHT)
    return Math.max(...flights, standsAt(env, resolves))
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, fontL, mode, ticks, acc } = cut.params
    const { words, times, resolves, fliesAt } = swappedWords(env)
    const n = words.length
    const last = curIdx(times, lt)
    if (last < 0) return null

    const colour = (i: number) => (acc && i % 2 ? stressColour(sc) : sc.fg)
    if (lt < resolves) {
      const taken = last ? E.outExpo((lt - times[last]) / 0.26) : 1
      const current = large(env, words[last], font, 0.8)
      if (ticks && n > 1) drawWordTicks(env, n, last, current.size)
      const swap = (i: number, it: LargeWord): BBox | null => {
        const moved = SWAPS[mode](it, taken, i < last)
        if ((moved.sy ?? 1) < 0.02 || (moved.alpha ?? 1) < 0.01) return null
        return mainDraw(env, { ...moved, color: colour(i), noHold: i < last, mi: miAt(env, times[i]) })
      }
      const leaving = taken < 1 ? swap(last - 1, large(env, words[last - 1], font, 0.8)) : null
      return unionBB(leaving, swap(last, current))
    }

    const line = flowUnits(words, 0.84 * W, (isPort(env) ? 0.46 : 0.34) * H, {
      font: fontL,
      track: 0.03,
      maxSize: (isPort(env) ? 0.13 : 0.2) * H,
    })
    const boxes = line.places.map(({ x, y }, i) => {
      const stays = i === n - 1
      const q = E.outExpo((lt - fliesAt(i)) / FLIGHT)
      const from = stays ? large(env, words[i], font, 0.8).size : 0.3 * line.size
      return mainDraw(env, {
        text: words[i],
        font: stays && q <= 0.5 ? font : fontL,
        size: lerp(from, line.size, q),
        track: stays ? lerp(0.02, 0.03, q) : 0.03,
        x: W / 2 + x * q,
        y: H / 2 + y * q,
        alpha: stays ? 1 : clamp(q / 0.4),
        color: colour(i),
        mi: miAt(env, stays ? times[i] : resolves),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/** Seconds: the dive through a word, how far into it the next one appears, and how long that one grows. */
const DIVE = 0.42
const APPEARS = 0.35 * DIVE
const GROWTH = 0.45

const divedWords = (env: DrawEnv) => timedWords(env, { most: 5, frac: 0.5, gap: 0.55 })

/** The place of the glyph that the view passes through: about the word's middle, in em. */
const divePointOf = ({ text, font, track }: LargeWord) =>
  focusOf(glyphPts({ text, font, track, size: 1, x: 0, y: 0 }))!

/** The whole line in small print below the height `under`, with a rule over it that grows as it fades in. */
const drawLineCaption = (env: DrawEnv, under: number, alpha: number) => {
  const { W, H, cut, sc, st } = env
  const short = shortSide(env)
  const print = { text: flat(cut.text), font: styleFont(st, 'body'), track: 0.18 }
  const set = fitted(print, 0.8 * W, 0.1 * H, clamp(0.034 * short, 14, 40))
  const y = Math.min(0.92 * H, under + 1.6 * set.size)
  caption(env, { ...set, x: W / 2, y, color: sc.sub, alpha })
  const half = (widthOf(set) * alpha) / 2
  const above = y - 1.1 * set.size
  const width = Math.max(1, 0.002 * short)
  furniture(env).segs([[W / 2 - half, above, W / 2 + half, above]], sc.sub, width, 0.6)
}

/** The view dives through a glyph of each word, and finds the next one in the depth behind it. */
export const knZoomDive = layout({
  name: '文字へ潜る',
  tags: ['pop', 'emotional', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 16,
  enterBias: { cut: 3, blur: 0.8, pop: 0.5, slice: 0.2, wipe: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    cap: rng.chance(0.75), // the whole line below the last word
    acc: rng.chance(0.5), // every other word in the accent's colour
  }),

  buildUp(env) {
    const { words, end } = divedWords(env)
    return standsAt(env, end, words.length > 1 ? APPEARS + AS_GOOD_AS_THERE * GROWTH : 0)
  },

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, cap, acc } = cut.params
    const { words, times } = divedWords(env)
    const last = curIdx(times, lt)
    if (last < 0) return null

    const since = lt - times[last]
    const draw = (i: number, change: Partial<TextItem>) =>
      mainDraw(env, {
        ...large(env, words[i], font, 0.78),
        color: acc && i % 2 ? stressColour(sc) : sc.fg,
        mi: miAt(env, times[i]),
        ...change,
      })

    const e = clamp(since / DIVE)
    if (last && e < 1) {
      const word = large(env, words[last - 1], font, 0.78)
      const { x, y } = divePointOf(word)
      const scale = 36 ** (e ** 1.6)
      const off = word.size * (1 - E.inOutCubic(e) - scale) // of the word's middle, × the focus's place in em
      draw(last - 1, {
        size: word.size * scale,
        x: W / 2 + x * off,
        y: H / 2 + y * off,
        alpha: 1 - smooth(0.55, 1, e),
        noHold: true,
      })
    }

    const q = last ? E.outExpo((since - APPEARS) / GROWTH) : 1
    if (q <= 0.001) return middleBox(env)
    const { size } = large(env, words[last], font, 0.78)
    const box = draw(last, { size: size * lerp(0.03, 1, q), alpha: clamp(3 * q) })

    const alpha = presence(env, E.outCubic, 0.35, times[last] + 0.55)
    const lastOfSeveral = last > 0 && last === words.length - 1
    if (box && cap && lastOfSeveral && alpha > 0.01) drawLineCaption(env, box.y1, alpha)
    return box ?? middleBox(env)
  },
})
