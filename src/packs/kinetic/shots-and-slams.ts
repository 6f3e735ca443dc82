/** Words with an entry of their own: typed and then slammed down, or one shot after another. */
import type { DrawEnv, FontKey, TextItem } from '../../contract'
import { clamp, DEG, E, lerp, r, rs, wordSpaced } from '../../core'
import {
  fitted,
  flat,
  furniture,
  isPort,
  miAt,
  ramp,
  ray,
  remaining,
  restBox,
  shortSide,
  standsAt,
  strip,
  styleFont,
  textOnPlate,
  widthOf,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, layoutText, unionBB } from '../../text'
import { stressColour } from './kit'
import { flowUnits } from './word-flow'
import { curIdx, timedWords, unitsOf } from './word-timing'

/** The longest word; of two alike the one with a kanji, or the first. */
const longest = (words: readonly string[]): string => {
  const weight = (word: string) => glyphCount(word) + (/[\u4e00-\u9fff]/.test(word) ? 0.5 : 0)
  return words.reduce((a, b) => (weight(b) > weight(a) ? b : a))
}

const CRASH = 0.16 // seconds

/** How long the line takes to be typed, and when its key word sets out. */
const typingTimes = ({ cut }: DrawEnv) => {
  const typing = clamp(0.045 * [...flat(cut.text)].length, 0.25, Math.min(1.1, 0.4 * cut.dur))
  return { typing, slam: typing + 0.14 }
}

/** Rays fly off a word for half a second after it has landed. */
const drawBurst = (env: DrawEnv, word: TextItem, landed: number) => {
  if (landed <= 0 || landed >= 0.5) return
  const { x, y, size } = word
  const short = shortSide(env)
  const left = 1 - landed / 0.5
  const { w, h } = restBox(word)
  const longer = Math.max(w, h)
  const from = 0.55 * longer + 0.135 * size + 0.25 * short * landed
  const lower = h / longer + 0.35
  const rays = Array.from({ length: 10 }, (_, j) => {
    const angle = 36 * j + (0.4 * r(env.cut.seed, j, 5)) / DEG
    const [ax, ay, bx, by] = ray(0, 0, angle, from, from + 0.05 * short * left)
    return [x + ax, y + ay * lower, x + bx, y + by * lower] as const
  })
  furniture(env).segs(rays, stressColour(env.sc), Math.max(2, 0.004 * short), left * remaining(env))
}

/**
 * The small line is typed behind a cursor. It shakes as its key `word` comes down, and that word is then
 * underlined in it.
 */
const drawTypedLine = (
  env: DrawEnv,
  line: Omit<TextItem, 'x' | 'y'>,
  lineY: number,
  word: string,
  isLast: boolean,
) => {
  const { W, cut, sc, lt, step } = env
  const { seed } = cut
  const { text } = line
  const glyphs = layoutText({ ...line, align: 'left', x: 0, y: 0 })
  const n = glyphs.length
  /** How far the line reaches with so many glyphs. */
  const reach = (count: number) => (count ? glyphs[count - 1].x + glyphs[count - 1].w / 2 : 0)
  const x0 = (W - reach(n)) / 2

  const { typing, slam } = typingTimes(env)
  const shown = Math.floor(ramp(lt, 0, typing) * n + 1e-6)
  const landed = lt - slam - CRASH
  const written = reach(shown) + (shown < n ? 0.06 : 1) * line.size // as far as the cursor has come

  const shake = lt > slam + 0.1 ? 0.35 * line.size * Math.exp(-10 * (lt - slam - 0.1)) : 0
  const x = x0 + shake * rs(seed, step, 3)
  const y = lineY + shake * rs(seed, step, 4)
  const typed = shown
    ? mainDraw(env, {
        ...line,
        align: 'left',
        x,
        y,
        color: sc.fg,
        mi: 0,
        clip: shown < n ? [x - line.size, x + written] : null,
      })
    : null

  const brush = furniture(env)
  const colour = stressColour(sc)
  if (shown < n || (step % 2 === 0 && lt < slam + 0.6)) {
    const at = x0 + written + 0.1 * line.size
    brush.rects([[at, lineY - line.size / 2, 0.55 * line.size, line.size]], colour, remaining(env))
  }

  // A last word that the line says twice would be underlined in the wrong place.
  const found = isLast ? text.lastIndexOf(word) : text.indexOf(word)
  if (landed > 0 && found >= 0) {
    const first = [...text.slice(0, found)].length
    const start = reach(first) + (first ? 0.06 * line.size : 0)
    const length = (reach(first + [...word].length) - start) * E.outExpo(landed / 0.3) * remaining(env)
    const thick = Math.max(2, 0.12 * line.size)
    brush.rects([[x0 + start, lineY + 0.62 * line.size, length, thick]], colour)
  }
  return typed
}

/** The key word crashes down from `slam` seconds on, and is squashed as it lands. */
const drawKeyWord = (env: DrawEnv, word: TextItem, slam: number, burst: boolean) => {
  const { sc, lt } = env
  const landed = lt - slam - CRASH
  if (burst) drawBurst(env, word, landed)

  const q = clamp((lt - slam) / CRASH)
  const squash = landed > 0 ? 0.12 * Math.exp(-12 * landed) : 0
  return mainDraw(env, {
    ...word,
    color: sc.fg,
    mi: miAt(env, slam),
    size: word.size * (1 + 2.4 * (1 - E.inQuad(q))),
    alpha: clamp(4 * q),
    sx: 1 + 0.5 * squash,
    sy: 1 - squash,
  })
}

/**
 * The line is typed, small; then its key word crashes down beside it, large, and is underlined in the line.
 */
export const knTypeSlam = layout({
  name: 'タイプ→スラム',
  tags: ['pop', 'graphic', 'editorial'],
  w: 1,
  fits: (n) => n >= 2 && n <= 24,
  enterBias: { cut: 3, blur: 0.5, pop: 0.5, slice: 0.2, wipe: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    key: rng.pick(['long', 'long', 'last']),
    side: rng.pick(['below', 'below', 'above']), // where the typed line stands
    burst: rng.chance(0.7),
  }),

  buildUp: (env) => standsAt(env, typingTimes(env).slam, CRASH),

  render(env) {
    const { W, H, cut, st, lt } = env
    const { font, key, side, burst } = cut.params
    const short = shortSide(env)
    const tall = isPort(env)
    const text = flat(cut.text)
    const words = unitsOf(cut, 6, 1)
    const word = key === 'last' ? words[words.length - 1] : longest(words)

    const print = { text, font: styleFont(st, 'mono'), track: 0.06 }
    const line = fitted(print, 0.86 * W, 0.08 * H, 0.065 * short)
    const set = { text: word, font, track: 0.01 }
    const large = fitted(set, 0.84 * W, (tall ? 0.3 : 0.44) * H, Math.min(0.34 * H, 0.5 * W))
    const below = side === 'below' ? 1 : -1
    const keyY = H / 2 - below * 1.2 * line.size
    const lineY = keyY + below * (0.62 * large.size + 1.5 * line.size)

    const { slam } = typingTimes(env)
    const typed = drawTypedLine(env, line, lineY, word, key === 'last')
    if (lt < slam) return typed

    return unionBB(typed, drawKeyWord(env, { ...large, x: W / 2, y: keyY }, slam, burst))
  },
})

/** What a shot frames its word with. */
interface Framing {
  font: FontKey
  /** Of the small type. */
  fontB: FontKey
  side: number
  /** Seconds since the word came. */
  since: number
}

type WordShot = (env: DrawEnv, text: string, framing: Framing) => TextItem

/** Four corners close in on the word. */
const cornered: WordShot = (env, text, { fontB, since }) => {
  const { W, H, sc } = env
  const it = { ...fitted({ text, font: fontB, track: 0.12 }, 0.4 * W, 0.12 * H, 0.1 * H), x: W / 2, y: H / 2 }
  const { w, h } = restBox(it)
  const wider = lerp(1.3, 1, E.outExpo(since / 0.2))
  const [halfW, halfH] = [(w / 2 + 0.8 * it.size) * wider, (h / 2 + 0.6 * it.size) * wider]
  const arm = 0.6 * it.size
  const corners = [-1, 1].flatMap((a) =>
    [-1, 1].map((b) => {
      const [x, y] = [W / 2 + a * halfW, H / 2 + b * halfH]
      return [[x - a * arm, y] as const, [x, y] as const, [x, y - b * arm] as const]
    }),
  )
  const thin = Math.max(2, 0.003 * shortSide(env))
  furniture(env).strokes(corners, stressColour(sc), thin, remaining(env))
  return it
}

/** Their order is part of every plan. */
const SHOTS: Record<string, WordShot> = {
  huge: ({ W, H }, text, { font }) => ({
    ...fitted({ text, font, track: 0.02 }, 0.82 * W, 0.6 * H, 0.54 * H),
    x: W / 2,
    y: H / 2,
  }),
  vert: (env, text, framing) => {
    if (wordSpaced(text)) return cornered(env, text, framing)
    const { W, H } = env
    const [most, aside] = isPort(env) ? [0.34, 0.18] : [0.26, 0.22]
    const column = { text: strip(text), font: framing.font, track: 0.02, vertical: true }
    return { ...fitted(column, 0.4 * W, 0.8 * H, most * W), x: W * (0.5 + framing.side * aside), y: H / 2 }
  },
  small: cornered,
  crop: ({ W, H }, text, { font }) => {
    const it = fitted({ text, font, align: 'left' } as const, 1.02 * W, 0.7 * H, 0.66 * H)
    return { ...it, x: 0.97 * W - widthOf(it), y: 0.54 * H }
  },
  band: (env, text, { font, since }) => {
    const { W, H, sc } = env
    const it = fitted({ text, font, track: 0.06 }, 0.8 * W, 0.24 * H, 0.22 * H)
    const high = 1.55 * it.size * E.outExpo(since / 0.18)
    furniture(env).rects([[0, (H - high) / 2, W, high]], sc.ink, remaining(env))
    return { ...it, x: W / 2, y: H / 2, color: textOnPlate(sc.ink, sc, 2.6), plain: true }
  },
  tilt: ({ W, H, sc }, text, { font, side }) => ({
    ...fitted({ text, font, track: 0.02 }, 0.72 * W, 0.4 * H, 0.34 * H),
    x: W / 2,
    y: H / 2,
    rot: -8 * side,
    color: stressColour(sc),
  }),
}

/** The words, and when word i of the whole line follows their shots. */
const shotWords = (env: DrawEnv) => {
  const { dur, outDur } = env.cut
  const { words, times, end } = timedWords(env, { most: 5, frac: 0.5, gap: 0.46 })
  const closes = Math.max(Math.min(end + 0.55, dur - outDur - 0.45), end + 0.28)
  return { words, times, closes, returnsAt: (i: number) => closes + 0.03 * i }
}

/** The last shot, `since` it began: all the words punch in, over a bar that grows from the left. */
const drawWholeLine = (
  env: DrawEnv<{ fontB: FontKey; fin: string }>,
  words: readonly string[],
  since: number,
  returnsAt: (i: number) => number,
) => {
  const { W, H, cut, sc } = env
  const { fontB, fin } = cut.params
  const punch = 1 + 0.06 * Math.exp(-14 * since)
  const track = 0.04
  const setting = { font: fontB, track, maxSize: 0.16 * H }
  const line = flowUnits(words, 0.84 * W, (isPort(env) ? 0.42 : 0.34) * H, setting)
  const middle = fin === 'left' ? 0.08 * W + line.w / 2 : W / 2
  const left = middle - line.w / 2
  const under = (H + line.h) / 2 + 0.25 * line.size
  const length = line.w * E.outExpo(since / 0.35) * remaining(env)
  const thick = Math.max(2, 0.004 * shortSide(env))
  furniture(env).rects([[left, under, length, thick]], stressColour(sc))
  const boxes = line.places.map(({ x, y }, i) =>
    mainDraw(env, {
      text: words[i],
      font: fontB,
      track,
      color: sc.fg,
      size: line.size * punch,
      x: middle + x * punch,
      y: H / 2 + y * punch,
      mi: miAt(env, returnsAt(i)),
    }),
  )
  return boxes.reduce(unionBB, null)
}

/** Every word gets a shot of its own, hard cut to the next; the last one is the whole line. */
export const knRhythmCuts = layout({
  name: '語のカット割り',
  tags: ['pop', 'graphic', 'glitch'],
  w: 0.9,
  fits: (n) => n >= 2 && n <= 18,
  enterBias: { cut: 3.5, pop: 0.4, blur: 0.4, slice: 0.2, wipe: 0.2 },

  plan(rng, _input, style) {
    const shots = Object.keys(SHOTS)
    for (let i = shots.length - 1; i > 0; i--) {
      const j = rng.int(0, i)
      ;[shots[i], shots[j]] = [shots[j], shots[i]]
    }
    return {
      shots,
      font: rng.pick(fontsOf(style, ['display'])),
      fontB: rng.pick(fontsOf(style, ['display', 'serif'])), // of the small type and the whole line
      side: rng.pick([1, -1]),
      fin: rng.pick(['center', 'center', 'left']), // where the whole line stands
    }
  },

  buildUp(env) {
    const { words, returnsAt } = shotWords(env)
    return standsAt(env, returnsAt(words.length - 1))
  },

  render(env) {
    const { cut, sc, lt } = env
    const { shots } = cut.params
    const { words, times, closes, returnsAt } = shotWords(env)
    const last = curIdx(times, lt)
    if (last < 0) return null

    if (lt >= closes) return drawWholeLine(env, words, lt - closes, returnsAt)

    const since = lt - times[last]
    const shot = SHOTS[shots[last % shots.length]] ?? SHOTS.huge
    const it = shot(env, words[last], { ...cut.params, since })
    const punch = 1 + 0.1 * Math.exp(-14 * since)
    return mainDraw(env, { color: sc.fg, ...it, size: it.size * punch, mi: miAt(env, times[last]) })
  },
})
