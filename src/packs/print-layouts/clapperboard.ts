/*
 * Draws a lyric on the upper half of a slate, with film fields on the lower half and two sticks
 * above. `plan` picks the font, tilt, roll and take; `render` then derives size, colours and
 * position from the frame's `lt` and `pOut`, so the code here keeps no state between frames. The
 * measures go as one `Board` to the helpers, which draw about the board's centre inside the tilted
 * frame that `placed` sets up. Painting runs from back to front: shadow, slate, sticks, fields,
 * lyric.
 */
import type { DrawEnv } from '../../contract'
import { clamp, contrast, E, fmtTime, rs } from '../../core'
import {
  type Brush,
  boxAbout,
  furniture,
  isPort,
  lineNo,
  miAt,
  pivoted,
  placed,
  plateCol,
  plateHold,
  ramp,
  type Segment,
  shortSide,
  smallSize,
  textOnPlate,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { darkestOf, dropShadow, fittedLines } from './kit'
import { stripes } from './ornaments'

/** Seconds until the board is up, until the lyric on it begins, and until its sticks meet. */
const [RISES, CHALKED_AT, CLAP] = [0.4, 0.25, 0.42]

type Take = { font: string; tilt: number; roll: string; take: number }

/** The board about the origin, the room that its print keeps from a rule, and its colours. */
type Board = Record<'left' | 'top' | 'w' | 'h' | 'pad', number> & { slate: string; chalk: string }

/** Two striped sticks on top: the upper one opens on its hinge and snaps shut. */
const drawSticks = (env: DrawEnv, brush: Brush, { left, top, w, h, slate, chalk }: Board) => {
  const { ctx, lt } = env
  // The two factors overlap nowhere: the stick is fully open at 0.25 s, starts to fall at 0.28 s
  // and is shut at 0.42 s. By then the board, up at 0.4 s, stands still.
  const opened = 28 * E.outCubic(ramp(lt, 0, 0.25)) * (1 - E.inQuad(ramp(lt, CLAP - 0.14, 0.14)))
  const thick = 0.14 * h
  const hinge = top - thick - 0.01 * h
  const drawStick = (at: number) => {
    const stick = [left, at, w, thick] as const
    brush.rects([stick], slate)
    stripes(env, brush, stick, chalk, 0.055 * w, -35)
    brush.frames([stick], chalk, 1.5)
  }
  drawStick(hinge)
  // Turns about the top left corner of the lower stick, so the closed sticks keep a gap of 0.01 h.
  // Closed, they reach 0.3 h above the board, the height that `render` gives the shadow.
  pivoted(ctx, [left, hinge], -opened, 1, () => drawStick(hinge - thick - 0.01 * h))
  brush.dots([[left + 0.5 * thick, top - 1.05 * thick, 0.22 * thick]], chalk)
}

/** Two rows of three fields fill the board's lower half. */
const drawFields = (env: DrawEnv<Take>, brush: Brush, { left, top, w, h, pad, chalk }: Board) => {
  const { cut, lt } = env
  const { font, roll, take } = cut.params
  const short = shortSide(env)
  const small = smallSize(env)
  // With the origin in the board's centre, r1 is 0 and `-left` is the right edge. The rows are
  // 0.26 h and 0.24 h high.
  const [r1, r2, foot] = [top + 0.5 * h, top + 0.76 * h, top + h]
  const rules: Segment[] = [
    [left, r1, -left, r1],
    [left, r2, -left, r2],
    [left + w / 3, r1, left + w / 3, foot],
    [left + (2 * w) / 3, r1, left + (2 * w) / 3, foot],
  ]
  brush.segs(rules, chalk, Math.max(1.5, 0.0022 * short), 0.8)
  const written = { font, track: 0, alpha: ramp(lt, 0.2, 0.25) }
  brush.label('PROD.', left + pad, top + pad + 0.4 * small, { alpha: 0.75 })
  const takeRow = [
    ['SCENE', lineNo(cut)],
    ['TAKE', String(take)],
    ['ROLL', roll],
  ]
  for (const [i, [label, value]] of takeRow.entries()) {
    const x = left + (i * w) / 3 + pad
    brush.label(label, x, r1 + 0.6 * small, { alpha: 0.75 })
    brush.label(value, x, r1 + 0.62 * (r2 - r1), { ...written, size: 0.46 * (r2 - r1) })
  }
  // DATE carries the time at which the cut starts, not a day.
  const crewRow = [
    ['DATE', fmtTime(cut.start)],
    ['DIR.', 'TESSIK'],
    ['CAM.', 'A'],
  ]
  for (const [i, [label, value]] of crewRow.entries()) {
    const x = left + (i * w) / 3 + pad
    brush.label(label, x, r2 + 0.6 * small, { alpha: 0.75 })
    const size = Math.min(0.42 * (foot - r2), 1.3 * small)
    brush.label(value, x + 3.2 * small, r2 + 0.55 * (foot - r2), { ...written, size })
  }
}

/** The lyric in chalk on a film's clapperboard, which comes up and claps. */
export const clapper = layout<Take>({
  name: 'カチンコ',
  tags: ['pop', 'graphic', 'editorial'],
  w: 0.6,
  fits: (n) => n >= 1 && n <= 16,
  treat: 'safe',
  enterBias: { cut: 1.8, pop: 1.2, blur: 0.5 },

  plan: (rng, _input, style) => ({
    font: rng.chance(0.5) ? 'klee' : rng.pick(fontsOf(style, ['display', 'body'])), // of the chalk writing
    tilt: rng.range(-6, 6), // degrees
    roll: `A${rng.int(1, 9)}`,
    take: rng.int(1, 12),
  }),

  // The later of the two ends counts: an `inDur` of 0.5 gives 0.75 s, while one under 0.15 leaves
  // the 0.4 s of the rise.
  buildUp: ({ cut }) => Math.max(RISES, CHALKED_AT + cut.inDur),

  render(env) {
    const { ctx, W, H, cut, sc, lt, pOut, step } = env
    const { font, tilt } = cut.params
    const short = shortSide(env)
    const small = smallSize(env)
    const w = isPort(env) ? 0.88 * W : Math.min(0.56 * W, 1.3 * 0.74 * H)
    const h = 0.62 * w
    const slate = plateCol([darkestOf(sc), sc.ink, sc.fg], sc, sc.bg, 1.4)
    const chalk = textOnPlate(slate, sc)

    const risen = E.outCubic(ramp(lt, 0, RISES))
    const gone = E.inCubic(pOut)
    const brush = furniture(env, { size: 0.72 * small, track: 0.2, color: chalk }).fainter(
      clamp(2 * risen) * (1 - gone),
    )
    // At `lt` 0 and at the end of the exit the brush has no strength, so nothing is drawn and no
    // box is reported.
    if (brush.a <= 0.01) return null
    // The 0.1 h makes room for the sticks above. The board comes from half a screen lower and
    // sinks by a fifth of one as it leaves.
    const middle = H / 2 + 0.1 * h + 0.5 * H * (1 - risen) + 0.2 * H * gone
    // The shake starts with the clap and fades evenly over 0.15 s: at 0.495 s half its strength is
    // left.
    const jolt = lt > CLAP && lt < CLAP + 0.15 ? rs(step, 7) * 0.006 * short * (1 - (lt - CLAP) / 0.15) : 0

    const [left, top, pad] = [-w / 2, -h / 2, 0.025 * w]
    const parts = { left, top, w, h, pad, slate, chalk }
    const shown = placed(ctx, W / 2 + jolt, middle + 0.6 * jolt, tilt, 1, () => {
      const board = [left, top, w, h, 0.03 * h] as const
      const whole = [left, top - 0.3 * h, w, 1.3 * h, 0.03 * h] as const
      dropShadow(env, brush, whole, 0.016 * short)
      brush.rects([board], slate)
      // A slate too close to the background would lose its edge, so it gets a frame.
      if (contrast(slate, sc.bg) < 1.5) brush.frames([board], sc.fg, 2)

      drawSticks(env, brush, parts)
      drawFields(env, brush, parts)

      const set = { text: cut.text, font, lead: 1.08, align: 'left', color: chalk, plate: slate } as const
      const lyric = fittedLines(set, w - 2 * pad, h / 2 - 1.6 * small, 2, 0.3 * h)
      // The fields begin at y = 0, so half of `top + 1.2 * small` is the middle of the free strip.
      const place = { x: left + 1.4 * pad, y: (top + 1.2 * small) / 2 } // between PROD. and the fields
      return mainDraw(env, { ...lyric, ...place, mi: miAt(env, CHALKED_AT), noHold: plateHold(env) })
    })
    // The box is the upright board at rest, without tilt, shake or sticks; a null from the lyric
    // is passed on.
    return shown && boxAbout(W / 2, middle, w, h)
  },
})
