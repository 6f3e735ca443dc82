/** The lyric together with repeats of itself. */
import type { BBox, DrawEnv, FontKey, TextItem } from '../contract'
import { E, r, wordSpaced } from '../core'
import { evenLines, flat, periodOf, ramp, textOn, wrap } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, glyphCount, measure, splitLines, unionBB } from '../text'

/**
 * Named overrides that are spread over a copy's own settings: a key given here replaces the base
 * value, a missing key leaves it alone.
 */
type Looks = Record<string, Partial<TextItem>>

/** The look of a copy that is only an outline. */
const hollow = (stroke: number) => ({ fill: false, stroke: Math.max(1.2, stroke) })

/** Vertical writing: the lyric as three or five equal columns, or broken into columns from right to left. */
export const vcols = layout({
  name: '縦書き',
  fits: (n) => n <= 18,

  plan(rng, { text }, style) {
    // From ten glyphs on the lyric is broken into columns whatever is drawn, as equal copies of it
    // would have to be set too small.
    const n = glyphCount(text)
    const variants = n <= 5 ? ['repeat', 'repeat', 'split'] : ['split', 'repeat']
    return {
      variant: n < 10 ? rng.pick(variants) : 'split',
      cols: n <= 4 ? rng.pick([3, 5, 5]) : 3,
      font: rng.pick(fontsOf(style, ['serif', 'serif', 'display'])),
      side: rng.pick(['same', 'outline', 'dim']),
      perCol: rng.int(3, 6),
    }
  },

  render(env) {
    const { W, H, cut, sc } = env
    const { variant, cols, font, side, perCol } = cut.params
    const lyric = flat(cut.text)
    const n = [...lyric].length

    // The length is tested again because this count is taken from the flattened text and may
    // differ from the one the plan used; a longer lyric falls through to the split.
    if (variant === 'repeat' && n < 10) {
      // A column takes 1.04 em per character of 80% of the height, and columns stand 1.75 em apart
      // within 86% of the width. For five characters in three columns at 1920 x 1080 that is
      // min(166, 314), so the height decides.
      const size = Math.min((0.8 * H) / (1.04 * n), (0.86 * W) / (1.75 * cols))
      const sides: Looks = { same: {}, outline: hollow(0.012 * size), dim: { alpha: 0.38 } }
      let middle: BBox | null = null
      for (let i = 0; i < cols; i++) {
        // Three columns give -1, 0, 1 and five give -2 to 2. The count must stay odd: with an even
        // one no column has offset 0, and no box would be returned.
        const off = i - (cols - 1) / 2
        const box = mainDraw(env, {
          text: lyric,
          font,
          size,
          x: W / 2 + off * 1.75 * size,
          y: H / 2,
          vertical: true,
          track: 0.04,
          color: sc.fg,
          mi: 2 * Math.abs(off), // from the middle outward
          ...(off ? sides[side] : null),
        })
        // The middle column alone stands for the lyric, so the box leaves out its side copies.
        if (!off) middle = box
      }
      return middle
    }

    // Takes the fewest columns of at most seven characters, then lets perCol shorten them, but
    // never below two. Twelve characters need two columns, so at most 6 each; a perCol of 3 makes
    // that min(4, 6) = 4. The "|| 1" keeps an empty lyric from dividing by zero.
    const per = Math.max(2, Math.min(perCol + 1, Math.ceil(n / Math.ceil(n / 7 || 1))))
    const columns = evenLines(lyric, per)
    const text = columns.join('\n')
    const set = { font, vertical: true, track: 0.03, lead: 1.4 }
    // Spaced words break unevenly, so their longest column is measured at size 1, which gives its
    // length in em.
    const longest = wordSpaced(lyric) ? measure({ ...set, text, size: 1, x: 0, y: 0 }).h : per // em
    const size = Math.min((0.78 * H) / (1.03 * longest), (0.8 * W) / (1.4 * columns.length))
    // This is the top of the longest column, not its middle, and goes with the 'left' alignment
    // below.
    const y = H / 2 - (1.03 * longest * size) / 2
    return mainDraw(env, { text, size, ...set, x: W / 2, y, align: 'left', color: sc.fg })
  },
})

/** The lyric squeezed narrow and tall, once or side by side. */
export const condensed = layout({
  name: '縦長圧縮',
  fits: (n) => n <= 10,

  plan(rng, { text }, style) {
    const n = glyphCount(text)
    return {
      count: n <= 4 ? rng.pick([3, 2, 1]) : n <= 7 ? rng.pick([2, 1]) : 1,
      sx: rng.range(0.42, 0.58),
      sy: rng.range(1.1, 1.3),
      font: rng.pick(fontsOf(style, ['display', 'body'])),
    }
  },

  render(env) {
    const { W, H, cut, sc } = env
    const { count, sx, sy, font } = cut.params
    const text = flat(cut.text)
    const set = { sx, sy, track: 0.04 }
    const slot = (0.92 * W) / count
    // The squeeze is passed to the fitting, so the size already allows for it; 0.94 of a slot
    // leaves a gap between neighbours.
    const size = Math.min(0.62 * H, fitSize(text, font, 0.94 * slot, 0.8 * H, set))
    // The values run from left to right: of three copies the middle one gets 0, of two the right
    // one. A single copy would get 2 from this list, hence the test on count.
    const boxes = [2, 0, 4].slice(0, count).map((mi, i) => {
      const x = W / 2 + (i - (count - 1) / 2) * slot
      return mainDraw(env, { text, font, size, ...set, x, y: H / 2, color: sc.fg, mi: count > 1 ? mi : 0 })
    })
    // Here the box spans all the copies, as they count equally.
    return boxes.reduce(unionBB, null)
  },
})

/** Afterimages of the lyric trail off above or below it, fading or as outlines. */
export const stack = layout({
  name: '残像スタック',
  fits: (n) => n <= 12,

  plan: (rng, _input, style) => ({
    copies: rng.pick([3, 4, 5]), // the lyric included
    dir: rng.pick([1, -1]), // 1: downward
    style: rng.pick(['fade', 'outline', 'fade']),
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    gap: rng.range(0.82, 1.02), // × size
    xs: rng.range(-0.04, 0.04), // × W, from copy to copy
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { copies, dir, style, font, gap, xs } = cut.params
    const { text } = cut
    const size = Math.min(0.19 * H, fitSize(text, font, 0.8 * W, 0.22 * H, { track: 0.03 }))
    const step = dir * gap * size
    // Copy 0 is the lyric. The whole stack is centred on the frame's height: four copies lie at
    // -1.5, -0.5, 0.5 and 1.5 steps, so with dir 1 the lyric is the topmost and with -1 the
    // lowest.
    const copy = (k: number, look?: Partial<TextItem>) =>
      mainDraw(env, {
        text,
        font,
        size,
        x: W / 2 + k * xs * W,
        y: H / 2 + (k - (copies - 1) / 2) * step,
        track: 0.03,
        color: sc.fg,
        mi: 1.2 * k,
        ...look,
      })

    // The farthest copy goes first, so that nearer ones cover it and the lyric ends on top. Fading
    // copies get alpha 0.6, 0.35, 0.2 and 0.12 going outward.
    for (let k = copies - 1; k > 0; k--) {
      if (style === 'outline') copy(k, { ...hollow(0.014 * size), alpha: 0.85 })
      else copy(k, { alpha: 0.6 * 0.58 ** (k - 1) })
    }
    return copy(0)
  },
})

/** Small rows of the lyric scroll past above and below the large one, which is set so and has this size. */
const drawScrollingRows = (
  env: DrawEnv<{ rows: number; rowStyle: string; speed: number }>,
  set: { font: FontKey; sx: number; track: number },
  size: number,
) => {
  const { W, H, cut, sc, ltb } = env
  const { rows, rowStyle, speed } = cut.params
  const small = 0.42 * size
  const row = { ...set, size: small }
  const unit = `${cut.text}\u3000`
  const period = periodOf(unit, row)
  // The text is at least one period longer than 2.4 W, so shifting it by up to half a period
  // either way bares no edge.
  const repeated = unit.repeat(Math.ceil((2.4 * W) / period) + 1)
  const looks: Looks = {
    outline: { ...hollow(0.02 * small), color: sc.fg, alpha: 0.9 },
    dim: { color: sc.sub, alpha: 0.35 },
    box: { color: textOn(sc.ink, sc.bg, sc), alpha: 1 },
  }
  const look = looks[rowStyle] ?? looks.dim
  // The sign tells the side of the lyric, the amount how far out the row lies.
  const places = rows === 2 ? [-1, 1] : [-2, -1, 1, 2]
  for (const [j, place] of places.entries()) {
    const outer = Math.abs(place) - 1
    const shown = ramp(ltb, 0.05 * (outer + 1), 0.12)
    const travel = 0.22 * W * speed * ltb * (j % 2 ? 1 : -1)
    // Jumping back by a whole period is invisible, since the text repeats at that distance. The
    // 0.37 staggers the rows so their words don't line up.
    const x = W / 2 + wrap(travel + 0.37 * j * period, period) - period / 2
    // Rows on one side lie 1.25 small apart, just over the 1.24 of a box, so boxed rows don't
    // overlap.
    const y = H / 2 + Math.sign(place) * (0.5 * size + (0.95 + 1.25 * outer) * small)
    if (rowStyle === 'box') env.rect(-10, y - 0.62 * small, W + 20, 1.24 * small, sc.ink, shown)
    env.draw({ ...row, ...look, text: repeated, x, y, alpha: (look.alpha ?? 1) * shown })
  }
}

/** Rows of the lyric scroll past above and below it, each against its neighbour. */
export const marquee = layout({
  name: '流れる帯',
  fits: (n) => n <= 12,

  plan: (rng, _input, style) => ({
    rows: rng.pick([2, 4, 4, 2]),
    rowStyle: rng.pick(['outline', 'dim', 'box']),
    speed: rng.range(0.5, 1.2),
    font: rng.pick(fontsOf(style, ['display'])),
    sx: rng.pick([1.25, 1.45, 1.6]),
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, sx } = cut.params
    const { text } = cut
    const set = { font, sx, track: 0.05 }
    const size = Math.min(0.3 * H, fitSize(text, font, 0.84 * W, 0.3 * H, set))

    // The rows belong to the main pass alone and come before the lyric, which must lie over them.
    if (env.pass === 'main') drawScrollingRows(env, set, size)
    return mainDraw(env, { text, size, ...set, x: W / 2, y: H / 2, color: sc.fg })
  },
})

/** Faint rows of one text appear one after another, fill the frame and drift, each against its neighbour. */
const fillWithRows = (env: DrawEnv, text: string, font: FontKey, rows: number, flicker: boolean) => {
  const { W, H, cut, sc, ltb, step } = env
  const pitch = H / rows
  const row = { font, size: 0.72 * pitch, track: 0.02 }
  const unit = `${text}\u3000`
  const period = periodOf(unit, row)
  const repeated = unit.repeat(Math.ceil((1.6 * W) / period) + 2)
  for (let j = 0; j <= rows; j++) {
    // The delay depends on the seed and row only, so it holds from frame to frame; the flicker
    // below also takes the step, and so changes with it.
    const age = ltb - 1.6 * cut.inDur * r(cut.seed, j, 91)
    if (age < 0 || (flicker && r(cut.seed, step, j, 92) < 0.16)) continue
    const odd = j % 2
    // The left end stays between 1.5 and 0.5 periods before the frame's edge, and the two spare
    // repeats still cover the right. Odd rows start half a period on and move right, even ones
    // left.
    const x = wrap(odd * 0.5 * period + 26 * ltb * (odd ? 1 : -1), period) - 1.5 * period
    const y = (j + 0.5) * pitch
    env.draw({ ...row, text: repeated, x, y, align: 'left', color: sc.sub, alpha: 0.42 * ramp(age, 0, 0.1) })
  }
}

/** The lyric stands clear of a frame full of itself. */
export const tile = layout({
  name: '敷き詰め',
  fits: (n) => n <= 12,

  plan: (rng, _input, style) => ({
    unit: rng.pick(['chunk', 'line', 'chunk']), // what the rows repeat
    knock: rng.pick(['stroke', 'box']), // what keeps them off the lyric
    flicker: rng.chance(0.6),
    font: rng.pick(fontsOf(style, ['display'])),
    tileFont: rng.pick(fontsOf(style, ['serif', 'body', 'display'])),
    rowsN: rng.pick([12, 14, 16, 18]), // in the frame's height
  }),

  render(env) {
    const { W, H, cut, sc, pIn } = env
    const { unit, knock, flicker, font, tileFont, rowsN } = cut.params
    const main = env.pass === 'main'
    if (main) fillWithRows(env, unit === 'line' ? cut.lineText : cut.text, tileFont, rowsN, flicker)

    const set = { font, track: 0.04, lead: 1.15 }
    const text = W < H ? splitLines(cut.text, 5) : cut.text
    const size = Math.min(0.3 * H, fitSize(text, font, 0.8 * W, 0.34 * H, set))
    const lyric = { text, size, ...set, x: W / 2, y: H / 2, color: sc.fg }
    if (main && knock === 'box') {
      const { w, h } = measure(lyric)
      // Only the width opens, and it is full once pIn reaches about 0.71, before the entrance
      // ends.
      const width = (w + 0.7 * size) * E.outExpo(1.4 * pIn)
      const height = h + 0.56 * size
      env.rect((W - width) / 2, (H - height) / 2, width, height, sc.bg)
    } else if (main) {
      // A thick outline in the background colour, drawn with the lyric's own settings just before
      // it, clears a margin that follows the letters' shape.
      mainDraw(env, { ...lyric, fill: false, stroke: 0.16 * size, color: sc.bg })
    }
    return mainDraw(env, lyric)
  },
})
