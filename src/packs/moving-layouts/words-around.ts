/** The lyric among its own words, small and on the move: in a cloud, an end roll, rings of text. */
import type { Cut, DrawEnv, FontKey, TextItem } from '../../contract'
import { clamp, E, fmtTime, isKanji, isPunct, noise1, r, smooth, sum, TAU, wordSpaced } from '../../core'
import { metrics } from '../../fonts'
import {
  caption,
  faceCache,
  fitted,
  flat,
  furniture,
  kanaReading,
  lineNo,
  mainLines,
  pathText,
  pointAt,
  presence,
  ramp,
  ray,
  remaining,
  restBox,
  type Segment,
  shortSide,
  singleSpaced,
  splitL,
  styleFont,
} from '../../kit'
import { chunkText, segments } from '../../lyrics'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure } from '../../text'

/**
 * A packed word at rest. Its x, y and size are the final ones: the render spreads them into a new
 * item and scales and shifts that copy, because the same list is drawn again from the cache on
 * later frames.
 */
interface CloudWord extends TextItem {
  /** Colours are kept by their names, so that one cloud serves every scheme. */
  role: 'accent' | 'fg' | 'sub'
  /**
   * The value of `lt` at which the word starts to pop up; it is taken off before the word is
   * drawn.
   */
  from: number
}

/**
 * What the packing reads of the plan. `fonts` must hold three faces, because the words take them
 * in turn by `k % 3`.
 */
type CloudParams = { fonts: FontKey[]; vert: number; accentN: number; outlineK: number; wide: number }

/** All that the line has to say, in pieces of at most 14 glyphs, the weightiest first. */
const piecesOf = ({ text, lineText, words, note }: Cut): string[] => {
  const line = lineText || text
  const own = flat(text)
  // Single kana are dropped here, since alone they say little; a single kanji stays.
  const telling = segments(line).filter((part) => glyphCount(part) > 1 || [...part].some(isKanji))
  const kanji = [...own].filter(isKanji)
  // The order decides the sizes: pieces are placed from the front of this list, and each placed
  // word lowers the limit for the next.
  const all = [...chunkText(line), ...words, ...telling, kanaReading(own), note, own, ...kanji, line]
  // An empty array vanishes in `flatMap`, so null, empty and blank pieces all drop out here.
  const pieces = all.flatMap((piece) => piece?.trim() || [])
  const fitting = pieces.filter((piece) => glyphCount(piece) <= 14 && ![...piece].every(isPunct))
  // The set keeps the first of equal pieces, and so its rank. The list is never empty, which the
  // packing relies on when it takes `k % pool.length`.
  return fitting.length ? [...new Set(fitting)] : [own || '・']
}

const clouds = faceCache<CloudWord[]>(60)

/** Packs the pieces around the lyric's block, each as near to it on a spiral as there is room. */
const buildCloud = (env: DrawEnv<CloudParams>, block: TextItem): CloudWord[] => {
  const { W, H, cut } = env
  const { fonts, vert, accentN, outlineK, wide } = cut.params
  const { seed } = cut
  const short = shortSide(env)
  const pool = piecesOf(cut)
  const lyric = restBox(block)
  // Boxes that are occupied, each as its centre and HALF its width and height. The lyric's comes
  // first, with some air around it, so no word can land on it.
  const taken = [
    { x: W / 2, y: H / 2, w: lyric.w / 2 + 0.25 * block.size, h: lyric.h / 2 + 0.18 * block.size },
  ]
  // The spiral's last radius, and how flat it is. The radius is stretched by `sx` and `sy` below,
  // so the cloud grows tall in an upright frame and broad in a wide one.
  const [far, flatness] = [0.55 * Math.hypot(W, H), 0.8]
  const [sx, sy] = W < H ? [0.75, 1.3 * flatness] : [wide, flatness]
  const cloud: CloudWord[] = []

  // `k` counts attempts and `cloud.length` successes. A short pool is gone through again and
  // again, so a word may return in another size. The 17 failures are counted over the whole run,
  // not in a row, and end the search once the frame is full.
  for (let k = 0, failed = 0; k < 70 && cloud.length < 44 && failed < 17; k++) {
    const text = pool[k % pool.length]
    const n = glyphCount(text)
    const p = cloud.length
    const tier = 0.95 ** p // they get smaller
    const most = 0.125 * short * tier * (0.65 + 0.7 * r(seed, k, 4))
    // The smallest of three limits, but at least 0.018 of the short side. In a 1920 × 1080 frame
    // with a lyric of size 150, ten glyphs as the first word, with a random factor of 1, get
    // min(76.8, 90, 135) = 76.8. With that factor the floor of 19.4 takes over from the 39th word.
    const size = Math.max(0.018 * short, Math.min((0.4 * W) / Math.max(1.5, n), 0.6 * block.size, most))
    const vertical = !wordSpaced(text) && n <= 6 && r(seed, k, 3) < vert
    const word = fitted({ text, font: fonts[k % 3], vertical, track: 0.02 }, 0.9 * W, 0.9 * H, size)
    const { w, h } = measure({ ...word, x: 0, y: 0 })
    // Half the measured box plus a margin, reckoned from the fitted size rather than the one asked
    // for.
    const half = { w: w / 2 + 0.12 * word.size, h: h / 2 + 0.12 * word.size }

    let place: { x: number; y: number } | undefined
    // About 15 steps make a turn, and the 520 steps about 35 turns. It starts in the middle, so
    // the first free place found is near the lyric, and each word sets out at its own angle.
    for (let t = 0; t < 520 && !place; t++) {
      const angle = TAU * r(seed, k, 5) + 0.42 * t
      const radius = (t / 520) * far
      const x = W / 2 + Math.cos(angle) * radius * sx
      const y = H / 2 + Math.sin(angle) * radius * sy
      // The padded box must stay in the frame, with 3.5% of the width free at either side and 4.5%
      // of the height above and below.
      const inside = Math.abs(x - W / 2) + half.w <= 0.465 * W && Math.abs(y - H / 2) + half.h <= 0.455 * H
      // Two boxes overlap only if their centres are closer than the sum of their half sizes on
      // both axes.
      const hits = (b: (typeof taken)[0]) =>
        Math.abs(x - b.x) < half.w + b.w && Math.abs(y - b.y) < half.h + b.h
      if (inside && !taken.some(hits)) place = { x, y }
    }
    if (!place) {
      failed++
      continue
    }
    taken.push({ ...place, ...half })
    // The 5th, 10th and 16th words placed may take the accent, as many of them as `accentN` says.
    // With 1, only the 5th does, and the 10th falls back to 'sub'.
    const accent = [4, 9, 15].indexOf(p)
    // Measured in shares of the frame, so that words at the left edge and at the top appear at
    // about the same time. A word a quarter of the width from the middle, with p = 10, starts at
    // 0.06 + 0.225 + 0.12 = 0.405.
    const away = Math.hypot((place.x - W / 2) / W, (place.y - H / 2) / H)
    cloud.push({
      ...word,
      ...place,
      role: accent >= 0 && accent < accentN ? 'accent' : p % 2 ? 'sub' : 'fg',
      alpha: p % 2 ? 0.8 : 0.5 + 0.2 * tier,
      fill: r(seed, k, 7) >= outlineK,
      from: 0.06 + 0.9 * away + 0.012 * p,
    })
  }
  return cloud
}

/** The lyric in a cloud of its own words, which pop up around it from the middle outwards. */
export const wordCloud = layout({
  name: 'ワードクラウド',
  tags: ['pop', 'editorial', 'graphic'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 14,
  busy: true,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    fonts: [
      rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
      rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
      rng.pick(fontsOf(style, ['body', 'serif'])),
    ],
    vert: rng.pick([0, 0.3, 0.5]), // share of the short words that stand upright
    accentN: rng.int(1, 3),
    outlineK: rng.pick([0, 0.2, 0.35]), // share of the words in outline
    wide: rng.range(1.2, 1.7), // the cloud's width in a wide frame
  }),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pOut } = env
    const { seed } = cut
    const set = { text: mainLines(env, cut.text, 9, 5), font: cut.params.font, track: 0.03, lead: 1.1 }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, (W < H ? 0.7 : 0.52) * W, 0.24 * H, 0.18 * H)
    if (env.pass !== 'main') return mainDraw(env, lyric)

    const { text, lineText, words, note, params } = cut
    // Whatever the packing depends on has to be in this key, or a stale cloud would be drawn. The
    // scheme is left out on purpose: roles become colours only when drawn.
    const key = JSON.stringify([seed, W, H, text, lineText, words, note, params, env.plan.typeset])
    const cloud = clouds.getOrMake(key, () => buildCloud(env, lyric))
    const drift = 0.004 * shortSide(env)
    const left = remaining(env)
    for (const [j, { role, from, ...word }] of cloud.entries()) {
      const q = ramp(lt, from, 0.32)
      if (!q) continue
      // Opacity is full at q = 0.4, while the size is still springing. The noise is offset by `j`,
      // and has another seed for y, so the words don't drift in step. The outline's width follows
      // the resting size and doesn't pulse with the pop.
      env.draw({
        ...word,
        size: word.size * E.outBack(q, 1.7) * (1 - 0.25 * E.inCubic(pOut)),
        x: word.x + drift * noise1(0.35 * ltb + 3.1 * j, seed),
        y: word.y + drift * noise1(0.3 * ltb + 5.7 * j, seed + 1),
        color: sc[role],
        alpha: Math.min(1, 2.5 * q) * left * word.alpha!,
        stroke: word.fill ? 0 : Math.max(1, 0.03 * word.size),
        ghost: false,
      })
    }
    return mainDraw(env, lyric)
  },
})

type Credit = [label: string, value: string]

/** The line's credits: nothing twice, and nothing empty. */
const creditsOf = (cut: Cut): Credit[] => {
  const line = cut.lineText || cut.text
  // Keyed by the value, so the first label given to a text stays. If the line is a single chunk,
  // it keeps 詞 and no row gets 語. The map's order is the order of the rows.
  const told = new Map<string, string>()
  const add = (value: string | null | undefined, label = '') => {
    const text = value?.trim()
    if (text && !told.has(text)) told.set(text, label)
  }
  add(line, '詞')
  for (const [i, chunk] of chunkText(line).entries()) add(chunk, i ? '' : '語')
  for (const part of segments(line)) if (glyphCount(part) > 1) add(part)
  add(kanaReading(cut.text), 'READING')
  add(cut.note, 'NOTE')
  add(lineNo(cut), 'LINE')
  add(fmtTime(cut.start), 'TIME')
  return [...told].map(([value, label]) => [label, value])
}

/** One credit about (x, y), as far as it is `there`: its label stands over it, or to the left of it. */
const drawCredit = (
  env: DrawEnv<{ fc: FontKey; variant: string }>,
  [label, value]: Credit,
  x: number,
  y: number,
  small: number,
  there: number,
) => {
  const { cut, sc, st } = env
  const { fc, variant } = cut.params
  const alpha = 0.85 * there
  const name = { text: label, color: sc.sub, alpha }
  const credit = { text: value, font: fc, size: small, y, color: sc.fg, alpha }
  const mono = styleFont(st, 'mono')
  if (variant === 'single') {
    const print = { font: mono, size: 0.62 * small, track: 0.3, alpha: 0.8 * there }
    caption(env, { ...name, ...print, x, y: y - 0.95 * small })
    caption(env, { ...credit, x, track: 0.12 })
  } else {
    // Labels with Latin capitals, such as TIME, are set in mono; 詞 and 語 stay in the face of the
    // credits.
    const face = /[A-Z]/.test(label) ? mono : fc
    const print = { font: face, size: 0.72 * small, track: 0.25, align: 'right' } as const
    caption(env, { ...name, ...print, x: x - 0.9 * small, y })
    caption(env, { ...credit, x: x + 0.9 * small, track: 0.1, align: 'left' })
  }
}

/**
 * The end roll of a film, whose credits are the line's: they run past the lyric, and fade where it stands.
 */
export const credits = layout({
  name: 'エンドロール',
  tags: ['calm', 'editorial', 'emotional'],
  fits: (n) => n >= 1 && n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    fc: rng.pick(fontsOf(style, ['serif', 'body'])), // of the credits
    variant: rng.pick(['center', 'center', 'side', 'single']),
    speed: rng.range(0.035, 0.06), // × H a second
    off: rng.range(0, 10), // seconds that it has run before
  }),

  render(env) {
    const { W, H, cut, sc, ltb } = env
    const { font, variant, speed, off } = cut.params
    // An upright frame has no room for two columns, so there 'side' is laid out like 'center'.
    const beside = variant === 'side' && W >= H
    const set = { text: mainLines(env, cut.text, beside ? 6 : 10, 5), font, track: 0.06, lead: 1.2 }
    const look = { x: (beside ? 0.3 : 0.5) * W, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, (beside ? 0.44 : 0.72) * W, 0.26 * H, 0.16 * H)
    if (env.pass !== 'main') return mainDraw(env, lyric)

    const small = clamp(0.026 * shortSide(env), 14, 36)
    const pitch = 2.3 * small
    const rows = creditsOf(cut)
    // Two empty rows part one pass of the credits from the next.
    const block = (rows.length + 2) * pitch
    // The remainder makes the roll endless: when it falls back to 0, each block stands just where
    // its neighbour was.
    const rolled = ((ltb + off) * speed * H) % block
    const shown = presence(env, E.outExpo, 0.6)
    // Half the lyric's height and some air: two lines of size 100 with `small` at 28 give 125 +
    // 61.6, so rows nearer than about 187 to the middle are hidden.
    const free = (1.25 * lyric.size * lyric.text.split('\n').length) / 2 + 2.2 * small
    const x = (beside ? 0.74 : 0.5) * W
    // Starts at least 1.1 H above the lower limit, so the blocks cover the frame from -0.05 H to
    // 1.05 H however far they have rolled.
    for (let top = 1.05 * H - rolled - block * Math.ceil((1.1 * H) / block); top < 1.05 * H; top += block) {
      for (const [i, credit] of rows.entries()) {
        const y = top + i * pitch
        const edge = smooth(0.02 * H, 0.14 * H, y) * smooth(0.98 * H, 0.86 * H, y)
        const band = beside ? 1 : smooth(free, free + 2 * small, Math.abs(y - H / 2))
        const there = shown * edge * band
        if (there < 0.01) continue
        drawCredit(env, credit, x, y, small, there)
      }
    }
    if (beside) {
      const long = 0.6 * H * E.outExpo(ramp(env.lt, 0, 0.8))
      const width = Math.max(1, 0.0012 * shortSide(env))
      const rule: Segment = [0.52 * W, 0.2 * H, 0.52 * W, 0.2 * H + long]
      furniture(env).segs([rule], sc.sub, width, 0.5 * remaining(env))
    }
    return mainDraw(env, lyric)
  },
})

/**
 * A text about as often as it fits around a ring, stretched to close it. Its characters' places are in
 * degrees.
 */
const ringText = (text: string, font: FontKey, size: number, R: number) => {
  const advance = (ch: string) => 1.08 * size * metrics.adv(font, ch)
  // A circumference of 2513 and a text 700 wide give 3.59, so 4 repeats, whose letters then stand
  // about 10% closer.
  const repeats = clamp(Math.round((TAU * R) / sum([...text].map(advance))), 1, 12)
  const characters = [...text.repeat(repeats)].slice(0, 160)
  // Summed after the cut to 160 characters, so the steps add up to 360 degrees in any case.
  const length = sum(characters.map(advance))
  let at = 0
  return characters.map((ch) => {
    const step = (360 * advance(ch)) / length
    at += step
    return { ch, at: at - step / 2 }
  })
}

/** A ring of 72 ticks is drawn clockwise, turned back by so many degrees; four of them are in the accent. */
const drawTickRing = (env: DrawEnv, foot: number, gap: number, turnedBack: number, width: number) => {
  const { W, H, sc } = env
  const there = presence(env, E.outExpo, 0.9)
  // Tick 0 stands at the top, one follows every 5 degrees, and every sixth is longer. The filter
  // keeps a run from the start, so an index in `marks` is still the tick's number below.
  const marks = Array.from({ length: 72 }, (_, i): Segment => {
    return ray(W / 2, H / 2, 5 * i - 90 - turnedBack, foot, foot + (i % 6 ? 0.14 : 0.3) * gap)
  }).filter((_, i) => i / 72 <= there)
  const plain = marks.filter((_, i) => i % 18)
  const quarters = marks.filter((_, i) => i % 18 === 0)
  const brush = furniture(env)
  brush.segs(plain, sc.sub, width, 0.6)
  brush.segs(quarters, sc.accent, width, 0.6)
}

/** The lyric inside rings of text that turn one against the other, with a ring of ticks around them. */
export const circleWords = layout({
  name: '同心円',
  tags: ['graphic', 'calm', 'editorial'],
  fits: (n) => n >= 1 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fr: rng.pick(fontsOf(style, ['body', 'serif'])), // of the rings
    rings: rng.pick([2, 3, 3]),
    speed: rng.range(7, 13), // degrees a second
    dir: rng.pick([1, -1]),
    ticks: rng.chance(0.6),
    guides: rng.chance(0.7),
  }),

  render(env) {
    const { W, H, cut, sc, st, lt, ltb } = env
    const { font, fr, rings, speed, dir, ticks, guides } = cut.params
    const short = shortSide(env)
    const gap = 0.072 * short
    // Reckoned inwards from the outermost ring, which lies at 0.46 of the short side with two
    // rings or three. At 1080, three rings leave an inner radius of 341 for the lyric, two leave
    // 419.
    const inner = 0.46 * short - gap * (rings - 1)
    const text = singleSpaced(cut.text)
    const n = glyphCount(text)
    // Lines of at most five glyphs, evenly filled: 11 glyphs need 3 lines, and so get 4 to a line.
    const set = {
      text: n > 4 ? splitL(text, Math.ceil(n / Math.ceil(n / 5))) : text,
      font,
      track: 0.03,
      lead: 1.1,
    }
    const look = { x: W / 2, y: H / 2, color: sc.fg }
    const lyric = fitted({ ...set, ...look }, 1.45 * inner, 1.05 * inner, 0.55 * inner)
    if (env.pass !== 'main') return mainDraw(env, lyric)

    const reading = kanaReading(text)
    const words = cut.words.length > 1 ? cut.words.join(' / ') : text
    // One text for each ring from the inside out, so `rings` must not exceed three.
    const texts = [
      `${singleSpaced(cut.lineText || text)}\u3000✦\u3000`,
      `${reading ?? words}  —  `,
      `${flat(text)}・`,
    ]
    const left = remaining(env)
    const width = Math.max(1, 0.0014 * short)
    const brush = furniture(env)
    for (let k = 0; k < rings; k++) {
      const arrived = E.outExpo(ramp(lt, 0.08 * k, 0.7))
      if (!arrived) continue
      const R = (inner + k * gap) * (0.9 + 0.1 * arrived)
      const face = k === 1 && reading ? styleFont(st, 'mono') : fr
      const size = clamp((k === 1 ? 0.8 : 1) * 0.46 * gap, 10, 52)
      const letters = ringText(texts[k], face, size, R)
      // Odd rings turn against even ones, each from a seeded angle.
      const start = ltb * speed * (k % 2 ? -dir : dir) + 360 * r(cut.seed, k, 3)
      const color = k ? sc.sub : sc.fg
      const print = { font: face, size, color, alpha: 0.9 * arrived * left }
      const characters = letters.map(({ ch }) => ch)
      pathText(env, characters, print, (i) => {
        const rot = start + letters[i].at
        // `rot` counts from the top, where a letter stands upright, but `pointAt` takes its angle
        // from the right, hence the 90 degrees.
        const [x, y] = pointAt(W / 2, H / 2, rot - 90, R)
        return { x, y, rot, color: letters[i].ch === '✦' ? sc.accent : color }
      })
      // Only the first ring draws its inner circle; for the others the outer circle of the ring
      // before serves.
      const radii = k ? [R + 0.5 * gap] : [R - 0.5 * gap, R + 0.5 * gap]
      const circles = radii.map((radius) => [W / 2, H / 2, radius] as const)
      if (guides) brush.rings(circles, sc.sub, width, 0.35 * arrived * left)
    }

    // Passed as a turn back, so the ticks go against the innermost ring at half its speed.
    if (ticks) drawTickRing(env, inner + (rings - 0.5) * gap, gap, ltb * speed * 0.5 * dir, width)
    return mainDraw(env, lyric)
  },
})
