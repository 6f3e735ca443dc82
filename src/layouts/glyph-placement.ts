/** The lyric set glyph by glyph, each an item of its own, so that the entrance ripples across them. */
import type { BBox, DrawEnv, FontKey } from '../contract'
import { DEG, E, isKanji, isKata, isLatin, isPunct, isSmallKana, r, rr, rs, TAU, wordSpaced } from '../core'
import { metrics } from '../fonts'
import { arrivalOf, box, evenLines, flat, ramp, remaining, styleFont, textOn, withGround } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, glyphCount, unionBB } from '../text'

/** Steps of the cut's stagger from one glyph's entrance to the next one's. */
const RIPPLE = { wave: 0.5, ring: 0.25 }

/** The number of glyph i among the letters. Spaces take no turn: treatments tell a letter by this number. */
const letterNumber = (glyphs: readonly string[], i: number): number => glyphCount(glyphs.slice(0, i).join(''))

/** When the last letter has arrived, if each comes `steps` after the one before it. */
const lastArrival = (env: DrawEnv, steps = 1): number =>
  arrivalOf(env, steps * Math.max(0, glyphCount(env.cut.text) - 1))

/** Size factor of a glyph among mixed ones; `small` is that of hiragana. */
const sizeFactor = (ch: string, small: number): number => {
  const k = isKanji(ch) ? 1 : isKata(ch) ? 0.88 : isLatin(ch) || ch === ' ' ? 0.8 : isPunct(ch) ? 0.42 : small
  return isSmallKana(ch) ? 0.8 * k : k
}

/** Glyphs of many sizes and two faces stand on one or two uneven lines, the kanji large. */
export const mixed = layout({
  name: '大小ミックス',
  fits: (n) => n >= 2 && n <= 16,

  plan: (rng, _input, style) => ({
    fontBig: rng.pick(fontsOf(style, ['display', 'serif'])),
    fontSmall: rng.pick(fontsOf(style, ['serif', 'body'])),
    mode: rng.pick(['line', 'stair', 'line', 'wave']),
    rotAmp: rng.range(2, 10), // degrees
    smallK: rng.range(0.42, 0.6),
    accentIdx: rng.int(0, 20), // counted round and round the lyric
  }),

  buildUp: (env) => lastArrival(env),

  render(env) {
    const { W, H, cut, sc } = env
    const { fontBig, fontSmall, mode, rotAmp, smallK, accentIdx } = cut.params
    const { seed } = cut
    const text = flat(cut.text)
    const n = [...text].length

    let [count, letters] = [0, 0]
    const lines = evenLines(text, n > 9 ? Math.ceil(n / 2) : n).map((line) =>
      [...line].map((ch) => {
        const i = count++
        const mi = ch === ' ' ? letters : letters++
        const big = isKanji(ch) || isKata(ch) || r(seed, i, 4) >= 0.55
        const font = big ? fontBig : fontSmall
        const k = sizeFactor(ch, smallK + 0.14 * r(seed, i, 3))
        return { ch, i, mi, font, k, w: 0.96 * k * metrics.adv(font, ch) } // em
      }),
    )

    const climb = mode === 'stair' ? 0.12 : 0
    const swing = mode === 'wave' ? 0.1 : 0
    const boxes = lines.flatMap((line, row) => {
      const total = line.reduce((sum, { w }) => sum + w, 0)
      const em = Math.min((0.86 * W) / total, (lines.length > 1 ? 0.3 : 0.4) * H)
      const baseline = H / 2 + (0.38 + 1.05 * (row - (lines.length - 1) / 2)) * em
      let pen = W / 2 - (total / 2) * em
      return line.map(({ ch, i, mi, font, k, w }, j) => {
        const off = climb * (j - (line.length - 1) / 2) + swing * Math.sin(1.1 * j) + 0.06 * rs(seed, i, 5)
        const x = pen + (w / 2) * em
        pen += w * em
        return mainDraw(env, {
          text: ch,
          font,
          size: k * em,
          x,
          y: baseline + (off - k / 2) * em,
          rot: rs(seed, i, 6) * rotAmp,
          color: i === accentIdx % n && !isKanji(ch) ? sc.accent : sc.fg,
          mi,
        })
      })
    })
    return boxes.reduce(unionBB, null)
  },
})

/**
 * Glyphs strewn over the middle at many sizes and tilts, often with small copies of the lyric above and
 * below.
 */
export const scatter = layout({
  name: '散らし',
  fits: (n) => n >= 2 && n <= 14,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    fontB: rng.pick(fontsOf(style, ['serif', 'display'])), // every third glyph
    extras: rng.chance(0.65), // the small copies
  }),

  buildUp: (env) => lastArrival(env),

  render(env) {
    const { W, H, cut, sc, st, ltb, pace } = env
    const { font, fontB, extras } = cut.params
    const { seed } = cut

    const copies = extras ? 9 : 0
    for (let m = 0; m < copies; m++) {
      if (ltb / pace < 0.5 * cut.dur * r(seed, m, 81)) continue
      const top = r(seed, m, 82) < 0.5 ? 0.08 : 0.74
      env.draw({
        text: cut.text,
        font: styleFont(st, 'body'),
        size: rr(0.022, 0.045, seed, m, 83) * H,
        x: rr(0.08, 0.92, seed, m, 84) * W,
        y: rr(top, top + 0.18, seed, m, 85) * H,
        rot: 18 * rs(seed, m, 86),
        color: sc.sub,
        alpha: 0.75,
        ghost: false,
      })
    }

    const glyphs = [...flat(cut.text)]
    const n = glyphs.length
    const base = Math.min(0.3 * H, (1.15 * 0.9 * W) / n)
    const boxes = glyphs.map((text, i) =>
      mainDraw(env, {
        text,
        font: i % 3 === 1 ? fontB : font,
        size: base * (0.62 + 0.85 * (isKanji(text) ? 1 : 0.7) * r(seed, i, 73)),
        x: (0.1 + (0.8 * (i + 0.5)) / n + 0.035 * rs(seed, i, 71)) * W,
        y: (0.5 + 0.18 * rs(seed, i, 72)) * H,
        rot: 24 * rs(seed, i, 74),
        color: r(seed, i, 75) < 0.15 ? sc.accent : sc.fg,
        mi: letterNumber(glyphs, i),
      }),
    )
    return boxes.reduce(unionBB, null)
  },
})

/** The glyphs ride a travelling wave and leave a fading trail. */
export const wave = layout({
  name: '波の軌跡',
  fits: (n) => n >= 2 && n <= 16,

  plan: (rng, _input, style) => ({
    amp: rng.range(0.08, 0.17), // × H
    freq: rng.range(0.8, 1.6), // waves in the frame's width
    trail: rng.pick([5, 7, 9]),
    font: rng.pick(fontsOf(style, ['display'])),
    travel: rng.range(0.25, 0.5) * rng.pick([1, -1]), // × W, to the left
  }),

  buildUp: (env) => lastArrival(env, RIPPLE.wave),

  render(env) {
    const { W, H, cut, sc, lt, ltb, pIn, pace } = env
    const { amp, freq, trail, font, travel } = cut.params
    const glyphs = [...flat(cut.text)]
    const n = glyphs.length
    const size = Math.min(0.2 * H, (0.72 * W) / n)

    // u runs along the wave, from 0 at the frame's left edge to 1 at its right.
    const pitch = (1.05 * size) / W
    const way = cut.frozen ? 0.5 : lt / pace / cut.dur // at either end, glyphs may be beside the frame
    const first = 0.5 - (way - 0.5) * travel - ((n - 1) / 2) * pitch
    const height = (u: number) => H / 2 + amp * H * Math.sin(TAU * freq * u + 1.3 * ltb)
    const at = (u: number) => ({
      x: u * W,
      y: height(u),
      rot: Math.atan2(height(u + 0.002) - height(u - 0.002), 0.004 * W) / DEG,
    })

    for (let k = trail; k > 0; k--) {
      const behind = 0.2 * k * pitch * Math.sign(travel)
      const alpha = 0.5 * (1 - k / (trail + 1)) * E.outCubic(pIn)
      for (const [i, text] of glyphs.entries()) {
        const place = at(first + i * pitch + behind)
        env.draw({ text, font, size: size * (1 - 0.035 * k), ...place, color: sc.sub, alpha, ghost: false })
      }
    }
    return glyphs
      .map((text, i) =>
        mainDraw(env, {
          text,
          font,
          size,
          ...at(first + i * pitch),
          color: sc.fg,
          mi: RIPPLE.wave * letterNumber(glyphs, i),
        }),
      )
      .reduce(unionBB, null)
  },
})

/** `count` glyphs of the unit, over and over. Half a word is left out: it would run into the first one. */
const repeated = (unit: string[], count: number): string[] => {
  const glyphs = Array.from({ length: count }, (_, i) => unit[i % unit.length])
  if (!wordSpaced(unit.slice(0, -1).join(''))) return glyphs
  return glyphs.slice(0, 1 + glyphs.findLastIndex((ch) => ch === ' ' || ch === '・'))
}

/** What stands within the ring: the lyric, on a disc or bare, or nothing. */
const drawMiddle = (
  env: DrawEnv<{ center: string; fontC: FontKey }>,
  text: string,
  radius: number,
): BBox | null => {
  const { W, H, cut, sc, lt } = env
  const { center, fontC } = cut.params
  const [x, y] = [W / 2, H / 2]
  if (center === 'disc') {
    const open = E.outBack(ramp(lt, 0, 0.9 * cut.inDur), 1.6) * remaining(env)
    env.circle(x, y, 0.72 * radius * open, sc.accent)
    const size = Math.min(0.2 * H, fitSize(text, fontC, 1.15 * radius, 0.8 * radius))
    const color = textOn(sc.accent, sc.bg, sc)
    return mainDraw(withGround(env, sc.accent, color), {
      text,
      font: fontC,
      size,
      x,
      y,
      color,
      plate: sc.accent,
    })
  }
  if (center === 'word') {
    const size = Math.min(0.22 * H, fitSize(text, fontC, 1.3 * radius, 0.85 * radius))
    return mainDraw(env, { text, font: fontC, size, x, y, color: sc.fg })
  }
  return null
}

/**
 * The lyric over and over around a turning circle, with a dot between; often it also stands in the middle.
 */
export const ring = layout({
  name: '円環',
  fits: (n) => n >= 2 && n <= 16,

  plan: (rng, _input, style) => ({
    orient: rng.pick(['tangent', 'tangent', 'upright']),
    center: rng.pick(['word', 'disc', 'word', 'none']),
    speed: rng.range(4, 12) * rng.pick([1, -1]), // degrees a second
    R: rng.range(0.28, 0.35), // × H
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    fontC: rng.pick(fontsOf(style, ['display', 'serif'])),
  }),

  buildUp: (env) => (env.cut.params.center === 'none' ? lastArrival(env, RIPPLE.ring) : 0),

  render(env) {
    const { W, H, cut, sc, ltb } = env
    const { orient, speed, font } = cut.params
    const text = flat(cut.text)
    const x = W / 2
    const y = H / 2
    const radius = Math.min(cut.params.R * H, 0.4 * W)

    env.circle(x, y, 0.86 * radius, null, sc.sub, 1.2, 0.55, false)
    env.circle(x, y, 1.15 * radius, null, sc.sub, 1.2, 0.35, false)

    const middle = drawMiddle(env, text, radius)

    const unit = [...text, '・']
    const size = Math.min(0.07 * H, (TAU * radius) / (1.25 * unit.length))
    const room = Math.min(44, Math.floor((TAU * radius) / (1.2 * size)))
    const glyphs = repeated(unit, Math.max(unit.length, room))
    let around: BBox | null = null
    for (const [i, ch] of glyphs.entries()) {
      const angle = (360 * i) / glyphs.length + speed * ltb - 90
      const glyph = mainDraw(env, {
        text: ch,
        font,
        size,
        x: x + Math.cos(angle * DEG) * radius,
        y: y + Math.sin(angle * DEG) * radius,
        rot: orient === 'upright' ? 0 : angle + 90,
        color: ch === '・' ? sc.accent : sc.fg,
        mi: RIPPLE.ring * letterNumber(glyphs, i),
        noHold: true,
      })
      around = unionBB(around, glyph)
    }
    return middle ?? around ?? box(x - radius, y - radius, x + radius, y + radius)
  },
})
