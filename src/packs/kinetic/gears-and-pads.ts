/** Every word has a part of a machine to itself: a gear, a drum pad. */
import type { DrawEnv, FontKey, Point } from '../../contract'
import { clamp, E, sum, TAU, wordSpaced } from '../../core'
import {
  fitted,
  furniture,
  isPort,
  linePoint,
  miAt,
  pointAt,
  type Rect,
  remaining,
  shortSide,
  standsAt,
  strip,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure, splitLines, unionBB } from '../../text'
import { stressColour } from './kit'
import { timedWords } from './word-timing'

/** A gear's outline. Its teeth stand out by 0.12 of its radius. */
const gearPts = (x: number, y: number, radius: number, teeth: number, rot: number): Point[] =>
  Array.from({ length: 4 * teeth }, (_, i) => {
    // A tooth spans half of its share of the circle at the foot, from -0.25 to 0.25, and narrows
    // to 0.3 at the tip. With 10 teeth, i = 5 is the second corner of tooth 1: 36 × (1 - 0.15) =
    // 30.6 degrees past `rot`, at 1.12 of the radius.
    const [off, reach] = [
      [-0.25, 1],
      [-0.15, 1.12],
      [0.15, 1.12],
      [0.25, 1],
    ][i % 4]
    return pointAt(x, y, rot + (360 * (Math.floor(i / 4) + off)) / teeth, radius * reach)
  })

/** A word for every four glyphs, if the lyric has them, but no more than `most`. */
const wordsForParts = (env: DrawEnv, most: number, gap: number) =>
  timedWords(env, { most, least: clamp(Math.ceil(glyphCount(env.cut.text) / 4), 2, most), frac: 0.45, gap })

/**
 * Shared by `buildUp` and `render`, so that the moment the lyric counts as standing comes from the
 * same words and times as the drawing.
 */
const gearedWords = (env: DrawEnv) => wordsForParts(env, isPort(env) ? 4 : 5, 0.42)

const ROLL = 0.62 // seconds

/**
 * A gear round each word, none much larger than another, in a row or down a tall frame. Their radii are in
 * em, of which each is `scale` pixels.
 */
const gearsOf = (env: DrawEnv, words: readonly string[], font: FontKey) => {
  const { W, H } = env
  const tall = isPort(env)
  const labels = words.map((word) => {
    const n = glyphCount(word)
    // A lone word of more than three glyphs is broken at half its length, since a block nearer to
    // a square needs a smaller circle than one long line.
    const text = wordSpaced(word) || n <= 3 ? word : splitLines(strip(word), Math.ceil(n / 2))
    return { text, font, track: 0.02, lead: 1.05 }
  })
  const wanted = labels.map((label) => {
    const { w, h } = measure({ ...label, size: 100, x: 0, y: 0 })
    // Half the diagonal of the text with 12% to spare, brought from size 100 to em, plus 0.18 em
    // for the rim. Text of 200 by 100 needs 1.12 × 223.6 / 200 + 0.18 = 1.43.
    return (1.12 * Math.hypot(w, h)) / 2 / 100 + 0.18
  })
  // Sorting a copy keeps `wanted` in the order of the words, which the indices below rely on. For
  // an even number this is the upper of the two middle values.
  const middling = wanted.toSorted((a, b) => a - b)[words.length >> 1]
  const radii = wanted.map((radius) => clamp(radius, 0.75 * middling, 1.3 * middling))
  const largest = Math.max(...radii)
  const length = 2 * sum(radii) + 0.1 * (words.length - 1)
  // The tightest limit wins: the whole train along the frame, the largest gear across it and, in a
  // wide frame, a cap on the em itself so that few short words don't grow huge.
  const scale = tall
    ? Math.min((0.84 * H) / length, (0.62 * W) / (2 * largest))
    : Math.min((0.9 * W) / length, (0.6 * H) / (2 * largest), (0.22 * H) / 0.7)

  const gears = radii.map((radius, i) => {
    // Radii of 1 and 1.5 give a length of 5.1 and middles at -1.55 and 1.05. They lie 2.6 apart,
    // which is both radii and the gap of 0.1, so the teeth reach in between each other.
    const along = 2 * sum(radii.slice(0, i)) + 0.1 * i + radius - length / 2
    const aside = (i % 2 ? 1 : -1) * (tall ? 0.32 : 0.12) * largest
    const [dx, dy] = linePoint(tall, along * scale, aside * scale)
    // A gear held below the radius it wanted shrinks its text by the same ratio: 1.56 instead of 3
    // leaves 0.52 of the size. One that was enlarged keeps its text as it is.
    const size = scale * Math.min(1, radius / wanted[i])
    return { radius, label: { ...labels[i], size, x: W / 2 + dx, y: H / 2 + dy } }
  })
  return { gears, scale }
}

/** Every word turns on a gear of its own; each one that comes rolls in and turns all those before it. */
export const knGearWords = layout({
  name: '歯車',
  tags: ['pop', 'graphic'],
  w: 0.7,
  fits: (n) => n >= 2 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 3, pop: 0.5, blur: 0.4, slice: 0.1, wipe: 0.1 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    dir: rng.pick([1, -1]),
    fillMode: rng.pick(['alt', 'alt', 'ink', 'ring']),
  }),

  buildUp: (env) => standsAt(env, gearedWords(env).end, ROLL),

  render(env) {
    const { cut, sc, lt } = env
    const { font, dir, fillMode } = cut.params
    const { words, times } = gearedWords(env)
    const { gears, scale } = gearsOf(env, words, font)

    const brush = furniture(env)
    // Degrees still to go, from a full turn down to 0. All turning is made of these, so every word
    // ends upright.
    const rolled = times.map((time) => (lt < time ? 0 : 360 * (1 - E.inOutCubic((lt - time) / ROLL))))
    const boxes = gears.map(({ radius, label }, i) => {
      if (lt < times[i]) return null
      const { x, y } = label
      const odd = i % 2 === 1
      // Only later gears drive this one, and they add nothing before they come. The ratio of the
      // radii makes a small gear turn further: one of 1.5 passes 0.35 × 1.5 = 0.525 of its turn on
      // to one of 1.
      const driven = gears.map((later, j) => (j > i ? (0.35 * rolled[j] * later.radius) / radius : 0))
      const turn = rolled[i] + sum(driven)
      const rot = turn * dir * (odd ? -1 : 1)
      const popped = E.outBack((lt - times[i]) / 0.3, 1.8)

      const body = { alt: odd ? sc.accent : sc.ink, ink: sc.ink, ring: null }[fillMode]
      const rim = body ?? stressColour(sc)
      const onBody = body ? textOnPlate(body, sc, 2.6) : sc.fg
      const px = radius * scale * popped * remaining(env)
      if (px > 1) {
        // Counted from the radius in em, not from `px`, so the number holds still while the gear
        // pops up. Teeth come out about equally wide on all gears: a radius of 1.43 has 54.
        const teeth = Math.max(10, Math.round(6 * TAU * radius))
        brush.polys([gearPts(x, y, px, teeth, rot)], rim)
        // Painted over the toothed shape, so only its edge is left to see. Without a body the disc
        // takes the background's colour and the gear becomes a ring.
        brush.dots([[x, y, (body ? 0.96 : 0.93) * px]], body ?? sc.bg)
        brush.rings([[x, y, 0.86 * px]], body ? onBody : rim, Math.max(1, 0.02 * px), 0.35)
      }
      return mainDraw(env, {
        ...label,
        size: label.size * popped,
        rot,
        color: onBody,
        plate: body,
        mi: miAt(env, times[i]),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

const struckWords = (env: DrawEnv) => wordsForParts(env, 6, 0.34)

/** The middles of a grid of pads for n words, and a pad's measures. The last row may have pads to spare. */
const padsOf = (env: DrawEnv, n: number) => {
  const { W, H } = env
  const tall = isPort(env)
  // Five words in a wide frame get 3 columns and 2 rows, which leaves the sixth pad empty; four
  // get 2 by 2.
  const cols = tall ? (n <= 3 ? 1 : 2) : n <= 3 ? n : n === 4 ? 2 : 3
  const rows = Math.ceil(n / cols)
  const gutter = 0.02 * shortSide(env)
  const wide = ((tall ? 0.84 : 0.86) * W - gutter * (cols - 1)) / cols
  const high = Math.min(((tall ? 0.62 : 0.72) * H - gutter * (rows - 1)) / rows, (tall ? 0.8 : 0.75) * wide)
  const pads = Array.from({ length: cols * rows }, (_, i) => ({
    x: W / 2 + ((i % cols) - (cols - 1) / 2) * (wide + gutter),
    y: H / 2 + (Math.floor(i / cols) - (rows - 1) / 2) * (high + gutter),
  }))
  return { pads, wide, high }
}

/** The words lie on drum pads, which light up when their word is struck, and again on the beat. */
export const knPadGrid = layout({
  name: 'パッド',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.8,
  fits: (n) => n >= 2 && n <= 18,
  enterBias: { cut: 3, pop: 0.8, blur: 0.4, slice: 0.2, wipe: 0.2 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    round: rng.chance(0.5),
    flash: rng.pick(['accent', 'accent', 'ink']),
    beat: rng.chance(0.7),
  }),

  buildUp: (env) => standsAt(env, struckWords(env).end),

  render(env) {
    const { cut, sc, lt, beat } = env
    const { font, round, flash, beat: followsBeat } = cut.params
    const { words, times, end } = struckWords(env)
    const n = words.length

    const { pads, wide, high } = padsOf(env, n)
    const set = { font, track: 0.02 }
    const sizes = words.map((text) => fitted({ ...set, text }, 0.8 * wide, 0.62 * high, 0.5 * high).size)
    // Short words may be at most a quarter larger than the tightest fit: sizes of 40 and 70 become
    // 40 and 50.
    const most = 1.25 * Math.min(...sizes)

    const brush = furniture(env)
    const thin = Math.max(1.5, 0.003 * shortSide(env))
    const corner = round ? 0.12 * high : 0
    const frames = pads.flatMap(({ x, y }, i): Rect[] => {
      const e = E.outBack((lt - 0.04 * i) / 0.3, 1.4) * remaining(env)
      return e > 0.01 ? [[x - (wide * e) / 2, y - (high * e) / 2, wide * e, high * e, corner]] : []
    })
    brush.frames(frames, sc.sub, thin)

    const colour = flash === 'ink' ? sc.ink : stressColour(sc)
    const boxes = words.map((text, i) => {
      const since = lt - times[i]
      if (since < 0) return null
      const { x, y } = pads[i]
      let light = Math.exp(-6 * since)
      // The beat takes over only 0.4 seconds after the last word's time, so it doesn't blur the
      // first strikes. It goes round the pads by its index, and `max` keeps it from dimming a pad
      // that is still brighter.
      if (followsBeat && beat && lt > end + 0.4 && beat.index % n === i) {
        light = Math.max(light, 0.55 * Math.exp(-7 * beat.since))
      }
      const strength = 0.1 + 0.9 * light
      // Drawn in by the frame's thickness on each side, so the light doesn't cover the frame.
      const pad = [
        x - wide / 2 + thin,
        y - high / 2 + thin,
        wide - 2 * thin,
        high - 2 * thin,
        corner,
      ] as const
      brush.rects([pad], colour, strength * remaining(env))
      return mainDraw(env, {
        ...set,
        text,
        x,
        y,
        size: Math.min(most, sizes[i]) * (1 + 0.12 * Math.exp(-12 * since)),
        color: strength > 0.5 ? textOnPlate(colour, sc, 2.6) : sc.fg,
        mi: miAt(env, times[i]),
      })
    })
    return boxes.reduce(unionBB, null)
  },
})
