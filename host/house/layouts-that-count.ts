/** The sung line, and how far the song has come: on a dial, and on a slide of a presentation. */
import type { DrawEnv } from '../../src/contract'
import { clamp, DEG, E, mix, padNumber } from '../../src/core'
import { fitted, lineNo, pointAt, presence, ramp, ray, remaining, restBox, shortSide } from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { fontsOf } from '../../src/styles'
import { captionSize, houseBrush, lineCount, lineProgress, lyricIn } from './song-lines'

/** The lyric inside sixty minute marks, round which a hand goes once while the line is sung. */
export const svDial = layout({
  name: '文字盤',
  tags: ['graphic', 'calm', 'emotional'],
  w: 0.8,
  fits: (n) => n <= 14,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    start: rng.range(-0.25, 0.25), // where the hand starts, in radians from the top
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, start } = cut.params
    const short = shortSide(env)
    const radius = 0.36 * short
    const [x, y] = [W / 2, H / 2]
    const set = { text: lyricIn(env, 7), font, lead: 1.12 }
    // The corners of the box allowed to the lyric lie about 0.88 of the radius from the middle,
    // just inside the long marks, which begin at 0.9.
    const lyric = fitted(set, 1.45 * radius, radius, 0.12 * short)

    const brush = houseBrush(env)
    const fine = Math.max(1, 0.0016 * short)
    const drawn = presence(env, E.outCubic, 0.8)
    // Counted over the whole sung line, not this cut: if the line runs from 10 to 14 s and the cut
    // starts at 12, then `lt` = 1 gives 0.75, so the hand carries on from one cut of a line to the
    // next.
    const progress = lineProgress(env)
    // In degrees, with -90 turning the zero from the right to the top: with `start` at 0, a share
    // of 0.25 gives 0, which points right.
    const angle = (share: number) => start / DEG - 90 + 360 * share
    const minutes = Array.from({ length: 60 }, (_, i) => i).filter((i) => i / 60 <= drawn)
    const passed = minutes.filter((i) => i / 60 <= progress)
    // Both filters keep a run that begins at mark 0, so `passed` is the head of `minutes` and the
    // rest is what lies ahead. With `drawn` at 0.25 and `progress` at 0.11, marks 0 to 6 are
    // passed and 7 to 15 ahead.
    const ahead = minutes.slice(passed.length)
    const isMajor = (i: number) => i % 5 === 0
    // One round for each width, since `segs` takes a single width for all its segments.
    for (const major of [true, false]) {
      const [from, width] = major ? [0.9 * radius, 2 * fine] : [0.94 * radius, fine]
      const marks = (some: number[]) =>
        some.filter((i) => isMajor(i) === major).map((i) => ray(x, y, angle(i / 60), from, radius))
      brush.segs(marks(ahead), sc.sub, width, 0.5)
      brush.segs(marks(passed), sc.accent, width)
    }
    const hand = angle(progress)
    const tip = 1.06 * radius
    brush.segs([ray(x, y, hand, 0.82 * radius, tip)], sc.accent, 2.4 * fine, drawn)
    brush.dots([[...pointAt(x, y, hand, tip), 0.007 * short]], sc.accent, drawn)
    const count = `${lineNo(cut)} / ${padNumber(lineCount(env))}`
    brush.label(count, x, y + 0.66 * radius, { align: 'center', track: 0.14, alpha: drawn })
    return mainDraw(env, { ...lyric, x, y: y - 0.05 * lyric.size, color: sc.fg })
  },
})

/** A dot for each of up to nine lines about the one that is sung, and for that one a pill that fills. */
const drawPageDots = (env: DrawEnv, alpha: number): void => {
  const { W, H, cut, sc } = env
  const brush = houseBrush(env).fainter(alpha)
  const small = captionSize(env)
  const lines = lineCount(env)
  const shown = Math.min(lines, 9)
  const first = clamp(cut.line - 4, 0, lines - shown)
  const y = 0.86 * H
  for (let i = 0; i < shown; i++) {
    const side = Math.sign(first + i - cut.line)
    // The dots on either side move 0.6 outwards, because the pill reaches 0.9 from its middle and
    // the plain step of 1.3 would leave too little air.
    const x = W / 2 + (i - (shown - 1) / 2) * 1.3 * small + side * 0.6 * small
    if (side) {
      brush.dots([[x, y, 0.16 * small]], side < 0 ? sc.sub : mix(sc.bg, sc.sub, 0.5))
      continue
    }
    const high = 0.36 * small
    // The left end stays put and the fill grows to the right. It is never narrower than it is
    // high, so the round ends keep their shape: up to a share of 0.2 it is a circle.
    const pill = (share: number) =>
      [x - 0.9 * small, y - high / 2, Math.max(high, 1.8 * small * share), high, high / 2] as const
    // The full-length track goes first, as the fill is painted over it.
    brush.rects([pill(1)], mix(sc.bg, sc.sub, 0.35))
    brush.rects([pill(lineProgress(env))], sc.accent)
  }
}

/** A slide of a presentation: a head, the lyric, and a dot for each of the lines about it. */
export const svSlide = layout({
  name: 'スライド',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.8,
  fits: (n) => n <= 24,
  treat: 'safe',
  portrait: 0.9,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    bar: rng.chance(0.6), // beside the lyric
  }),

  render(env) {
    const { W, H, cut, sc, lt } = env
    const { font, bar } = cut.params
    const short = shortSide(env)
    const margin = 0.09 * W
    const set = { text: lyricIn(env, 12, 6), font, lead: 1.12 }
    const sized = fitted(set, 0.8 * W, 0.42 * H, 0.15 * short)
    // Makes room for the bar, which stands on the margin itself, in line with the head and the
    // rule.
    const x = margin + (bar ? 0.035 * short : 0)
    const lyric = { ...sized, x, y: 0.52 * H, align: 'left' as const, color: sc.fg }
    const block = restBox(lyric)

    const brush = houseBrush(env)
    const small = captionSize(env)
    const alpha = presence(env, E.outCubic, 0.45)
    const head = 0.14 * H
    brush.label('LYRICS', margin, head, { track: 0.22, color: sc.fg, alpha })
    const place = `${lineNo(cut)} / ${padNumber(lineCount(env))}`
    brush.label(place, W - margin, head, { track: 0.14, align: 'right', alpha })
    const rule = head + 1.1 * small
    // The length follows `lt` alone and stays full once drawn, so at the end the rule fades with
    // `left` and does not shrink back.
    const length = (W - 2 * margin) * E.inOutCubic(ramp(lt, 0, 0.6))
    const left = remaining(env)
    brush.segs([[margin, rule, margin + length, rule]], sc.sub, Math.max(1, 0.0016 * short), 0.6 * left)
    if (bar) {
      // Grows down from the top of the resting block until it is as high as the lyric.
      const high = block.h * E.outExpo(ramp(lt, 0, 0.45))
      brush.rects([[margin, block.y0, Math.max(3, 0.008 * short), high]], sc.accent, left)
    }
    drawPageDots(env, alpha)
    return mainDraw(env, lyric)
  },
})
