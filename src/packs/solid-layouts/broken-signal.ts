/** The lyric in pieces that don't quite fit: in slices, on the channels of a wall of monitors. */
import type { BBox, DrawEnv, FontKey, TextItem } from '../../contract'
import { contrast, DEG, E, h, mix, padNumber, r, rr, rs, TAU } from '../../core'
import {
  box,
  clipped,
  darkOf,
  fitted,
  flat,
  furniture,
  isPort,
  plateCol,
  presence,
  type Rect,
  ramp,
  restBox,
  shortSide,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { fadingBrush, settled, shade } from './kit'
import { blockOfRows } from './rows'

/**
 * Both drawers take nearly all their measures from `size`, so it must be set here; the block is
 * expected to be centred at W / 2, H / 2, as they place their own parts around that point.
 */
type SizedText = Pick<TextItem, 'text' | 'font' | 'track' | 'lead' | 'x' | 'y'> & { size: number }

const COMES = 0.45 // seconds that a slat takes to turn open, and a slice to fly in

/** The uppermost slat, at f = 0, turns first. */
const slatFrom = (f: number): number => 0.05 + 0.25 * f
/**
 * Eight slices start within 0.175 s: the last has i = 7.
 */
const sliceFrom = (i: number): number => 0.025 * i

/** A blind whose slats turn open with the lyric on them, ripple, and turn shut. */
const drawBlind = (env: DrawEnv, block: SizedText, slats: number, plate: string): BBox | null => {
  const { ctx, H, sc, fx, lt, ltb, pOut } = env
  const { size } = block
  const rest = restBox(block)
  // Adds 0.3 of the size above and below the lyric; the slats share out this whole height evenly.
  const high = rest.h + 0.6 * size
  const pitch = high / slats
  const [left, top, wide] = [rest.x0 - 0.45 * size, (H - high) / 2, rest.w + 0.9 * size]
  const wanted = plate === 'accent' ? [sc.accent, sc.ink] : [sc.ink, sc.accent]
  const plateColour = plateCol(wanted, sc)
  const textColour = textOnPlate(plateColour, sc)

  const there = presence(env, E.outCubic, 0.3)
  const hanging = furniture(env).fainter(there)
  const rail: Rect = [left - 0.08 * size, top - 0.55 * pitch, wide + 0.16 * size, 0.3 * pitch]
  // The lower ends follow `there`, so the cords lengthen as the blind arrives and shorten as it
  // leaves.
  const cords = [0.2, 0.8].map((f) => {
    return [left + f * wide, top - 0.3 * pitch, left + f * wide, top + high * there] as const
  })
  hanging.rects([rail], shade(sc, plateColour, -0.2))
  hanging.segs(cords, sc.sub, Math.max(1, 0.0015 * shortSide(env)), 0.6)

  const brush = fadingBrush(env)
  let shown = false
  for (let i = 0; i < slats; i++) {
    // Needs two slats or more, as a single one would divide 0 by 0.
    const f = i / (slats - 1)
    // Up to 16 degrees at full motion. Each slat lags 0.7 radians behind the one above, so the
    // wave runs downwards. It fades in from 0.6 s, when the last slat, which starts at 0.3 s, is
    // nearly open.
    const ripple = 16 * fx.motion * Math.sin(2.4 * ltb - 0.7 * i) * ramp(lt, 0.6, 0.4)
    // 0 is edge-on and 1 lies flat. Leaving adds up to 1 more, so a slat turns on in the same
    // direction until it is edge-on again at 2. The top one gets there at a pOut of about 0.77,
    // the bottom one at 1.
    const open = E.outBack((lt - slatFrom(f)) / COMES, 1.3) + E.inCubic(1.3 * pOut - 0.3 * f)
    // The cosine of the tilt is the share of its height that a slat shows: half open is 45
    // degrees, so 0.71. Below 0 it shows its back.
    const squeezed = Math.cos((90 * (1 - open) + ripple) * DEG)
    const seen = 0.92 * pitch * Math.abs(squeezed)
    if (seen < 0.6) continue
    const middle = top + (i + 0.5) * pitch
    const slat = [left, middle - seen / 2, wide, seen] as const
    const edge = [left, middle + seen / 2, left + wide, middle + seen / 2] as const
    brush.rects([slat], shade(sc, plateColour, squeezed > 0 ? -0.35 * (1 - squeezed) : -0.45))
    brush.segs([edge], darkOf(sc), Math.max(1, 0.04 * pitch), 0.35)
    // A back has no lyric on it, and a negative scale would turn the glyphs upside down.
    if (squeezed < 0.08) continue
    // The whole lyric is drawn for each slat, squeezed about the slat's own middle, and the clip
    // keeps just the part that lies there. With all slats flat the parts line up, save for the 8%
    // of the pitch left open between them.
    const drawn = clipped(ctx, ...slat, () => {
      ctx.translate(0, middle)
      ctx.scale(1, squeezed)
      ctx.translate(0, -middle)
      return mainDraw(env, { ...block, color: textColour, plain: true, noHold: true })
    })
    shown ||= Boolean(drawn)
  }
  return shown ? box(left, top, left + wide, top + high) : null
}

/**
 * `slices` must be 2 or more, since the place of a slice in the stack is divided by one less than
 * their number.
 */
interface Slices {
  slices: number
  /** Between two slices, × their height. */
  gap: number
  /**
   * 'accent' takes the accent colour for the edges; other values take a blend of foreground and
   * ground.
   */
  side: string
  /** How far they swing, × the lyric's size. */
  amp: number
  /**
   * 1 or -1: which way the wave runs, or to which side the stack leans.
   */
  dir: number
  waving: boolean
}

/** Thick slices of the lyric, one over the other, that come from both sides and swing. */
const drawStack = (
  env: DrawEnv,
  block: SizedText,
  { slices, gap, side, amp, dir, waving }: Slices,
): BBox | null => {
  const { ctx, W, H, sc, fx, lt, ltb, pOut } = env
  const { size } = block
  const rest = restBox(block)
  const high = (rest.h + 0.1 * size) / slices
  const pitch = high * (1 + gap)
  // There is no gap after the last slice, so one is taken off before centring. Six slices of 50
  // with a gap of 0.4 have a pitch of 70 and stand 400 high.
  const top = (H - slices * pitch + high * gap) / 2
  const swing = size * amp * (0.5 + 0.7 * fx.motion)
  // Kept below the gap, so that the edge under a slice doesn't reach the next one.
  const thick = Math.min(0.9 * high * gap, 0.08 * size)
  const edge = side === 'accent' ? sc.accent : mix(sc.fg, sc.bg, 0.55)

  let shown = false
  for (let i = 0; i < slices; i++) {
    const f = i / (slices - 1)
    const way = i % 2 ? 1 : -1
    // A wave spreads 0.9 of a turn over the stack. Otherwise the stack leans: the top and bottom
    // slices go opposite ways, the middle stays, and the lean varies between half and all of its
    // reach.
    const aside = waving
      ? swing * Math.sin(0.9 * TAU * f + 2.2 * ltb * dir)
      : 1.4 * swing * (2 * f - 1) * dir * (0.75 + 0.25 * Math.cos(1.1 * ltb))
    // Falls from 0.7 to 0 as a slice comes in, then goes down to -0.8, so each slice leaves on the
    // side opposite to the one it came from.
    const away = 0.7 * (1 - E.outExpo((lt - sliceFrom(i)) / COMES)) - 0.8 * E.inCubic(1.3 * pOut - 0.3 * f)
    const x = aside + way * away * W
    const y = top + i * pitch
    // How far slice i moves from its place in the uncut lyric. With six slices of 50 and a gap of
    // 0.4, the first goes up by 50 and the last down by 50.
    const down = y - (H / 2 + (i - slices / 2) * high)
    /** What of the lyric, moved to the side and down, lies in a strip of the frame. */
    const strip = (from: number, height: number, dx: number, dy: number, look: Partial<TextItem>) =>
      clipped(ctx, -W, from, 3 * W, height, () => {
        // The clip is set before this shift, so the window stays put in the frame while the lyric
        // moves behind it.
        ctx.translate(dx, dy)
        return mainDraw(env, { ...block, ...look, noHold: true })
      })
    // The same slice, moved down by its thickness, shows below as a lower edge. It has to be drawn
    // first, so that the front covers the half pixel where they overlap.
    if (env.pass === 'main') {
      strip(y + high - 0.5, thick + 0.5, x + thick / 2, down + thick, { color: edge })
    }
    // The strip is called before the `||`; the other way round, drawing would stop after the first
    // slice that shows.
    shown = Boolean(strip(y, high + 0.5, x, down, { color: sc.fg })) || shown
  }
  // Allows for the widest lean but not for the flight in and out, so the box holds still.
  const half = rest.w / 2 + 1.4 * swing
  return shown ? box(W / 2 - half, top, W / 2 + half, H - top) : null
}

/** The lyric in slices: the slats of a blind that turns open, or a stack that swings to and fro. */
export const sliceStack = layout({
  name: 'スライス積層',
  tags: ['glitch', 'graphic', 'pop'],
  w: 0.9,
  fits: (n) => n >= 1 && n <= 14,
  emph: 1.2,
  enterBias: { cut: 2, blur: 0.8, flicker: 0.8, slice: 0.2, wipe: 0.4 },

  plan: (rng, _input, style) => {
    // Picked first because the number of slices depends on it. 'blinds' is listed twice to come up
    // more often.
    const mode = rng.pick(['blinds', 'blinds', 'stack', 'wave'])
    return {
      mode,
      font: rng.pick(fontsOf(style, ['display'])),
      slices: rng.int(6, mode === 'blinds' ? 9 : 8),
      gap: rng.range(0.3, 0.55),
      side: rng.pick(['accent', 'accent', 'sub']), // of the slices
      amp: rng.range(0.08, 0.16),
      dir: rng.pick([1, -1]),
      plate: rng.pick(['ink', 'accent']), // of the slats
    }
  },

  buildUp({ cut }) {
    const { mode, slices } = cut.params
    // Waits for the last slat or slice to settle, but not less than the cut's own entrance.
    return Math.max((mode === 'blinds' ? slatFrom(1) : sliceFrom(slices - 1)) + settled(COMES), cut.inDur)
  },

  render(env) {
    const { W, H, cut } = env
    const { mode, font, slices, plate } = cut.params
    const blind = mode === 'blinds'
    const text = blockOfRows(cut.text, isPort(env) ? 5 : 8)
    const set = { text, font, track: 0.02, lead: 1.02, x: W / 2, y: H / 2 }
    // The blind gets a little less width because its slats reach 0.45 of the size beyond the lyric
    // on either side.
    const [wide, high] = blind ? [0.74 * W, 0.46 * H] : [0.78 * W, 0.42 * H]
    const block = fitted(set, wide, high, 0.3 * shortSide(env))
    if (blind) return drawBlind(env, block, slices, plate)
    return drawStack(env, block, { ...cut.params, waving: mode === 'wave' })
  },
})

/** Each monitor flickers on at a moment of its own, and goes off at another as the cut leaves. */
const isOnAir = ({ cut, lt, pOut, step }: DrawEnv, id: number): boolean => {
  const { seed } = cut
  // Seconds since this monitor came on; the starts are spread from 0.03 to 0.38 s.
  const on = lt - 0.03 - 0.35 * r(seed, id, 1)
  // For its first 0.12 s a monitor draws anew at each step whether it is dark, with a chance of
  // 0.4.
  const flickers = on < 0.12 && r(seed, id, step, 2) >= 0.6
  return on >= 0 && !flickers && pOut <= 0.1 + 0.8 * r(seed, id, 3)
}

type Channels = { font: FontKey; rate: number; inv: number; labels: boolean }

/** A monitor with a blown-up scrap of the lyric, which jumps to another every few drawings. */
const drawChannel = (env: DrawEnv, id: number, cell: Rect, { font, rate, inv, labels }: Channels) => {
  const { ctx, cut, sc, step } = env
  const { seed } = cut
  const { bg, fg, sub, accent, ghostA, ghostB } = sc
  const [x, y, w, high] = cell
  const short = shortSide(env)
  // Leaves out colours too close to the ground. If none remain, the index below is NaN and `fg`
  // steps in.
  const colours = [fg, accent, sub, ghostA, ghostB].filter((c) => contrast(c, bg) > 1.4)
  const brush = fadingBrush(env, { track: 0 })
  const text = flat(cut.text)

  // The offset of 0 to 6 keeps the monitors from all changing at once. `roll` seeds the look,
  // which therefore holds for `rate` steps: at a rate of 4 and an offset of 3, step 4 gives roll
  // 1, and step 5 gives roll 2 and a jump.
  const phase = step + (h(seed, id, 4) % 7)
  const roll = Math.floor(phase / rate)
  const inverted = r(seed, id, roll, 5) < inv
  const cellColour = mix(colours[h(seed, id, roll, 6) % colours.length] ?? fg, bg, 0.25)
  const textColour = inverted ? textOnPlate(cellColour, sc) : cellColour
  const zoom = rr(1.4, 3.6, seed, id, roll, 7)
  const jumps = phase % rate === 0
  const jolt = jumps ? 0.12 * rs(seed, id, step, 10) : 0
  brush.rects([cell], inverted ? cellColour : mix(bg, fg, 0.04), inverted ? 0.85 : 1)
  clipped(ctx, x, y, w, high, () => {
    brush.label(
      text,
      x + w * (0.5 + 0.5 * rs(seed, id, roll, 8) + jolt),
      y + high * (0.5 + 0.3 * rs(seed, id, roll, 9)),
      {
        font,
        size: 0.45 * zoom * Math.min(high, w),
        align: 'center',
        color: textColour,
        alpha: inverted ? 0.9 : 0.6,
      },
    )
    if (jumps) brush.rects([[x, y + high * r(seed, id, step, 11), w, 0.06 * high]], textColour, 0.6)
  })
  const size = Math.max(10, 0.013 * short)
  const label = { size, color: inverted ? textColour : sub, alpha: 0.8 }
  const channel = `CH.${padNumber(id + 1)}  x${zoom.toFixed(1)}`
  if (labels) brush.label(channel, x + 0.01 * short, y + 0.016 * short, label)
  brush.frames([cell], mix(bg, fg, 0.2), Math.max(1, 0.0015 * short))
}

/**
 * The lyric stands on the one clean monitor of a wall of them; the others show scraps of it that jump about.
 */
export const glitchGrid = layout({
  name: 'グリッチ格子',
  tags: ['glitch', 'graphic'],
  w: 0.8,
  fits: (n) => n >= 1 && n <= 14,
  busy: true,
  enterBias: { cut: 2.5, flicker: 1.5, scramble: 1.2, blur: 0.4, slice: 0.8, wipe: 0.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    rate: rng.int(3, 6), // drawings until a channel shows something else
    inv: rng.range(0.1, 0.22), // how many are inverted
    labels: rng.chance(0.75),
    gut: rng.range(0.008, 0.016), // between the monitors
  }),

  render(env) {
    const { W, H, cut, sc, lt, step, pass } = env
    const { font, labels, gut } = cut.params
    const short = shortSide(env)
    const port = isPort(env)
    // The number of rows is odd in each case, so there is a middle one for the lyric. A 16:9 frame
    // gets four columns.
    const [columns, rows] = port ? [3, 5] : W < 1.45 * H ? [3, 3] : [4, 3]
    const gap = gut * short
    const w = (0.92 * W - (columns - 1) * gap) / columns
    const high = (0.9 * H - (rows - 1) * gap) / rows
    const place = (row: number, column: number) =>
      [0.04 * W + column * (w + gap), 0.05 * H + row * (high + gap)] as const

    const cleanRow = Math.floor(rows / 2)
    // The lyric's monitor spans the two middle columns of four, or all three.
    const cleanColumns = columns === 4 ? [1, 2] : [0, columns - 1]
    // Just the main pass draws the other monitors. Ids count the lyric's cells too, so their
    // channel numbers are skipped.
    for (let id = 0; id < rows * columns && pass === 'main'; id++) {
      const [row, column] = [Math.floor(id / columns), id % columns]
      if (row === cleanRow && column >= cleanColumns[0] && column <= cleanColumns[1]) continue
      if (isOnAir(env, id)) drawChannel(env, id, [...place(row, column), w, high], cut.params)
    }

    const [x, y] = place(cleanRow, cleanColumns[0])
    // Measured to the right edge of the last column, so the gaps inside are included.
    const wide = place(cleanRow, cleanColumns[1])[0] + w - x
    const { fg, accent } = sc
    const brush = fadingBrush(env, { track: 0 })
    // The frame opens sideways from its middle in 0.35 s; the lyric doesn't wait for it.
    const open = wide * E.outExpo(lt / 0.35)
    brush.frames([[x + (wide - open) / 2, y, open, high]], accent, Math.max(2, 0.003 * short))
    // Dims on one step in four, like a recording light.
    const rec = { size: Math.max(10, 0.014 * short), color: accent, alpha: step % 4 < 3 ? 1 : 0.3 }
    if (labels) brush.label('REC ● CLEAN', x + 0.012 * short, y + 0.018 * short, rec)
    const set = { text: blockOfRows(flat(cut.text), port ? 5 : 8), font, track: 0.04, lead: 1.1 }
    const block = fitted(set, 0.88 * wide, 0.8 * high, 0.24 * short)
    return mainDraw(env, { ...block, x: x + wide / 2, y: y + high / 2, color: fg })
  },
})
