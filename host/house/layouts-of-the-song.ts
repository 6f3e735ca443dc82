/**
 * The sung line with its place in the song: between its neighbours, on a page of the booklet, on an axis of
 * time.
 */
import type { DrawEnv } from '../../src/contract'
import { clamp, E } from '../../src/core'
import {
  fitted,
  isPort,
  lineNo,
  presence,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
} from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { fontsOf } from '../../src/styles'
import { captionSize, clock, houseBrush, lineProgress, lineSpan, lineText, lyricIn } from './song-lines'

/**
 * The line before it and the one behind it, faint, above and below the lyric, which glides up between them.
 */
export const svScrollTrio = layout({
  name: '歌詞送り',
  tags: ['calm', 'emotional', 'editorial'],
  w: 0.9,
  fits: (n) => n <= 28,
  treat: 'safe',

  // All draws come from one generator, so adding or moving one shifts the values of those after
  // it. 'left' stands twice to weigh more than 'center'.
  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    side: rng.pick(['center', 'left', 'left']),
    gap: rng.range(0.9, 1.15), // to the neighbours
  }),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { font, side, gap } = cut.params
    const tall = isPort(env)
    const short = shortSide(env)
    const wide = (tall ? 0.86 : 0.78) * W
    const set = { text: lyricIn(env, 16, 7), font, lead: 1.15 }
    const sized = fitted(set, wide, 0.26 * H, 0.12 * short)
    const { size } = sized
    const step = 1.1 * size * gap
    // In steps from the middle of the frame, with y growing downwards: at a step of 100 the lyric
    // starts 60 below, settles at 0 and leaves until it is 50 above.
    const rise = 0.6 * (1 - E.outCubic(ramp(lt, 0, 0.55))) - 0.5 * E.inCubic(pOut)
    const left = side === 'left'
    const place = { x: left ? 0.1 * W : W / 2, y: H / 2 + rise * step, align: side, color: sc.fg }
    const lyric = { ...sized, ...place }
    // Since this box already contains the rise, the neighbours and the tick that are measured from
    // it travel with the lyric.
    const block = restBox(lyric)

    const brush = houseBrush(env)
    const shown = presence(env, E.outCubic, 0.5, 0.05)
    const most = Math.max(1.1 * captionSize(env), 0.42 * size)
    /** Draws a neighbour. Gives its outer edge. */
    const neighbour = (offset: number, alpha: number): number => {
      const text = lineText(env, offset)
      // Without a neighbour on that side, the edge falls back to half the block's height from the
      // lyric, so the surroundings claim no extra room.
      if (!text) return lyric.y + (offset * block.h) / 2
      const print = fitted({ text, font, align: side, track: 0 }, wide, 1.4 * most, most)
      // Half of either height is added, so that the space between block and neighbour stays 0.55
      // of a step, however many rows the lyric has or however small a long neighbour is set.
      const away = block.h / 2 + 0.55 * step + print.size / 2
      brush.label(text, lyric.x, lyric.y + offset * away, { ...print, alpha: alpha * shown })
      return lyric.y + offset * (away + print.size / 2)
    }
    // Building this box also draws both neighbours, the line before fainter than the one to come.
    // Only the height grows; the sides remain those of the lyric.
    const around = { ...block, y0: neighbour(-1, 0.34), y1: neighbour(1, 0.5) }

    const tick = 0.42 * size * E.outExpo(ramp(lt, 0, 0.4))
    const thick = Math.max(2, 0.05 * size)
    // The tick's right end is fixed and it grows to the left: at a size of 100 it ends 35 before
    // the block and becomes 42 long.
    const end = block.x0 - 0.35 * size
    if (tick > 1) brush.rects([[end - tick, lyric.y - thick / 2, tick, thick]], sc.accent, remaining(env))
    // The lyric is drawn last, over its neighbours. Where mainDraw gives no box, the resting one
    // stands in, so the layout has a box to return in either case.
    return { ...(mainDraw(env, lyric) ?? block), around }
  },
})

/**
 * A page of the booklet: the line's large number, a rule, and under the lyric its time and the line to come.
 */
export const svLinerNote = layout({
  name: '歌詞カード',
  tags: ['editorial', 'calm', 'emotional'],
  w: 0.9,
  fits: (n) => n <= 26,
  treat: 'safe',
  portrait: 0.9,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['serif', 'display'])),
    numFont: rng.pick(fontsOf(style, ['serif', 'body'])),
    right: rng.chance(0.3), // the column starts in the middle
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, numFont, right } = cut.params
    const tall = isPort(env)
    const short = shortSide(env)
    const x = (right ? 0.52 : tall ? 0.12 : 0.3) * W
    const set = { text: lyricIn(env, 11, 6), font, lead: 1.3 }
    // The width depends on where the column starts: from 0.52 W it may take 0.4 W less a little,
    // and so ends before 0.92 W.
    const sized = fitted(set, (right ? 0.4 : 0.6) * W - 0.04 * short, 0.4 * H, 0.11 * short)
    const lyric = { ...sized, x, y: H / 2, align: 'left' as const, color: sc.fg }
    const block = restBox(lyric)

    const brush = houseBrush(env)
    const small = captionSize(env)
    const shown = presence(env, E.outCubic, 0.5)
    const ruleX = x - 0.05 * short
    const large = (tall ? 0.2 : 0.26) * short
    const number = lineNo(cut)
    const look = { font: numFont, size: large, track: 0, alpha: 0.3 * shown }
    // The number needs 0.035 of the short side between itself and the rule, and as much again at
    // the frame's edge. In portrait with the column at the left, 0.12 − 0.05 − 0.07 leaves
    // nothing, so the number goes above the lyric.
    if (brush.widthOf(number, look) < ruleX - 0.07 * short) {
      brush.label(number, ruleX - 0.035 * short, block.y0 + 0.36 * large, { ...look, align: 'right' })
    } else brush.label(number, x, block.y0 - small - 0.5 * large, look) // there it would leave the frame
    // The rule starts one caption size above the block and, fully grown, ends two below it, about
    // level with the line's time.
    const length = (block.h + 3 * small) * presence(env, E.inOutCubic, 0.6)
    brush.rects([[ruleX, block.y0 - small, Math.max(1, 0.002 * short), length]], sc.accent)

    const { start, end } = lineSpan(env)
    const credit = `${clock(start)} — ${clock(end)}`
    brush.label(credit, x, block.y1 + 2.1 * small, { track: 0.14, alpha: shown })
    const text = lineText(env, 1)
    const next = fitted({ text, font }, 0.5 * W, 1.6 * small, 1.15 * small)
    // The fitted size is spread first, so that the track and alpha given here win. After the last
    // line there is no text, and nothing is drawn.
    if (text) brush.label(text, x, block.y1 + 4 * small, { ...next, track: 0, alpha: 0.42 * shown })
    return mainDraw(env, lyric) ?? block
  },
})

/** The time of the line as a scale at the height `axis`; the playhead's needle reaches up to `tip`. */
const drawTimeAxis = (env: DrawEnv, axis: number, ticks: number, tip: number): void => {
  const { W, cut, sc, lt } = env
  // The fade at the end is put into the brush once, so the calls below state only their own
  // strength.
  const brush = houseBrush(env).fainter(remaining(env))
  const small = captionSize(env)
  const fine = Math.max(1, 0.0016 * shortSide(env))
  const [x0, x1] = [0.1 * W, 0.9 * W]
  const length = x1 - x0
  // The right end of the axis as drawn so far; ticks, played bar and playhead all wait for it.
  const reach = x0 + length * E.inOutCubic(ramp(lt, 0, 0.7))
  const places = Array.from({ length: ticks + 1 }, (_, i) => x0 + (length * i) / ticks)
  const marks = (major: boolean) =>
    places
      .filter((x, i) => x <= reach && (i % 4 === 0) === major)
      .map((x): Segment => [x, axis, x, axis + (major ? 0.7 : 0.35) * small])
  brush.segs([[x0, axis, reach, axis], ...marks(true)], sc.sub, fine, 0.7)
  brush.segs(marks(false), sc.sub, fine, 0.4)

  const head = x0 + length * lineProgress(env)
  // While the axis is still growing, the played part is cut off at its end; the needle and dot
  // appear once it has reached the playhead.
  brush.rects([[x0, axis - 1.5 * fine, Math.min(head, reach) - x0, 3 * fine]], sc.accent)
  if (reach >= head) {
    brush.segs([[head, axis, head, tip]], sc.accent, fine, 0.45)
    brush.dots([[head, axis, 0.32 * small]], sc.accent)
  }

  const { start, end } = lineSpan(env)
  const alpha = E.outCubic(ramp(lt, 0.15, 0.4))
  brush.label(clock(start), x0, axis + 1.7 * small, { alpha })
  brush.label(clock(end), x1, axis + 1.7 * small, { alpha, align: 'right' })
  // The label is centred on the playhead but held four caption sizes inside either end. Its time
  // is counted from the cut's start, so holding the label back does not alter what it says.
  const now = clamp(head, x0 + 4 * small, x1 - 4 * small)
  brush.label(clock(cut.start + lt), now, axis - 1.2 * small, { alpha, align: 'center', color: sc.accent })
}

/** The lyric over an axis of the time in which its line is sung, along which a playhead runs. */
export const svTimeline = layout({
  name: '時間軸',
  tags: ['editorial', 'graphic', 'calm'],
  w: 0.9,
  fits: (n) => n <= 24,
  treat: 'safe',
  portrait: 0.8,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
    ticks: rng.pick([24, 32, 40]),
    low: rng.range(0.64, 0.7), // the axis, × H
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, ticks, low } = cut.params
    const short = shortSide(env)
    const set = { text: lyricIn(env, 15, 7), font, lead: 1.14 }
    const sized = fitted(set, 0.8 * W, 0.3 * H, 0.12 * short)
    const { size } = sized
    const axis = low * H
    // Only the height is wanted here, and y depends on it, so the block is measured at a makeshift
    // position.
    const { h } = restBox({ ...sized, x: 0, y: 0 })
    // The block's foot stays 0.8 of the size above the axis. With the axis at 700, a size of 100
    // and a height of 100, y is 570, the foot 620 and the needle's tip 645.
    const y = axis - 0.8 * size - h / 2

    // The axis comes first, so that the lyric lies over the needle where a taller block reaches
    // down past its tip.
    drawTimeAxis(env, axis, ticks, y + 0.75 * size)
    return mainDraw(env, { ...sized, x: W / 2, y, color: sc.fg })
  },
})
