/** The lyric at an angle: over its reflection, on its side, before copies that go into the distance. */
import type { DrawEnv, FontKey, TextItem } from '../../contract'
import { clamp, E, fmtTime, lerp } from '../../core'
import {
  box,
  brk,
  clipped,
  fitted,
  furniture,
  isPort,
  lineNo,
  nonLatinReading,
  placed,
  presence,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
  smallSize,
  styleFont,
  wrap,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { glyphCount, measure } from '../../text'

/** A line that opens from the middle, with a dot at either end and, if wanted, ticks like a scale's. */
const drawHorizon = (env: DrawEnv, horizon: number, ticks: boolean) => {
  const { W, sc, lt } = env
  const open = E.inOutCubic(ramp(lt, 0, 0.7)) * remaining(env)
  if (open <= 0) return
  const short = shortSide(env)
  const brush = furniture(env)
  const half = 0.44 * W * open
  const [left, right] = [W / 2 - half, W / 2 + half]
  brush.segs([[left, horizon, right, horizon]], sc.sub, Math.max(1.2, 0.0016 * short), 0.85)
  const marks: Segment[] = []
  for (let k = -8; k <= 8 && ticks; k++) {
    const x = (0.5 + 0.05 * k) * W
    const tick = 0.006 * short
    if (x >= left && x <= right) marks.push([x, horizon - tick, x, horizon + (k % 4 ? tick : 2 * tick)])
  }
  brush.segs(marks, sc.sub, 1.2, 0.6)
  const ends = [left, right].map((x) => [x, horizon, 0.005 * short] as const)
  brush.dots(ends, sc.accent)
}

/** The reflection, in strips that grow fainter. They go through `mainDraw` and so move as the lyric does. */
const drawReflection = (
  env: DrawEnv<{ strength: number; squash: number; ripple: boolean }>,
  lyric: TextItem,
  horizon: number,
  depth: number,
) => {
  const { ctx, W, cut, ltb } = env
  const { strength, squash, ripple } = cut.params
  const { size } = lyric
  const strips = 9
  for (let k = 0; k < strips; k++) {
    const sway = ripple ? (Math.sin(2.4 * ltb + 0.9 * k) * 0.035 * size * (k + 1)) / strips : 0
    const alpha = strength * clamp(1 - (k + 0.5) / strips) ** 1.5
    clipped(ctx, -W, horizon + (k * depth) / strips, 3 * W, depth / strips + 0.6, () => {
      ctx.transform(1, 0, 0, -squash, sway, horizon * (1 + squash))
      mainDraw(env, { ...lyric, alpha, ghost: false })
    })
  }
}

/** The lyric stands on a horizon over its reflection, which fades downward and may sway like water. */
export const mirror = layout({
  name: '鏡像',
  tags: ['calm', 'emotional', 'graphic'],
  fits: (n) => n <= 16,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
    strength: rng.range(0.34, 0.5), // of the reflection, at the horizon
    squash: rng.pick([1, 0.7, 0.85]), // its height
    ripple: rng.chance(0.5),
    ticks: rng.chance(0.6),
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, squash, ticks } = cut.params
    const short = shortSide(env)
    const set = { text: brk(cut.text, isPort(env) ? 6 : 12), font, track: 0.04, lead: 1.15 }
    const lyric = fitted({ ...set, x: W / 2, y: 0, color: sc.fg }, 0.84 * W, 0.3 * H, 0.22 * short)
    const { size } = lyric
    const depth = measure(lyric).h * squash + 0.1 * size
    lyric.y = H / 2 - 0.42 * depth
    const block = restBox(lyric)
    const horizon = block.y1 + 0.08 * size

    if (env.pass === 'main') {
      drawHorizon(env, horizon, ticks)
      drawReflection(env, lyric, horizon, depth)
    }
    return mainDraw(env, lyric) ?? block
  },
})

/** The line's number and its text in small type, in the column that a lyric on its side leaves free. */
const drawCopyColumn = (env: DrawEnv, left: number, width: number, font: FontKey, heading: string) => {
  const { H, cut, sc, st } = env
  const short = shortSide(env)
  const alpha = presence(env, E.outCubic, 0.45, 0.2)
  if (env.pass !== 'main' || alpha <= 0.01 || width <= 0.2 * short) return
  const slide = (1 - alpha) * 0.03 * short
  const small = smallSize(env)
  const brush = furniture(env, { size: small, track: 0.15 }).fainter(alpha)

  const line = cut.lineText || cut.text
  const body = { font: styleFont(st, 'body'), lead: 1.5, track: 0 }
  const broken = (em: number) => brk(line, Math.max(4, Math.floor(width / em)))
  const { size } = fitted({ ...body, text: broken(0.05 * short) }, width, 0.3 * H, 0.05 * short)
  const copy = { ...body, size, text: broken(1.02 * size) }
  const { h } = measure({ ...copy, x: 0, y: 0 })
  const top = 0.9 * H - h - slide
  brush.label(copy.text, left, top + h / 2, { ...copy, color: sc.fg, alpha: 0.9 })
  const reading = nonLatinReading(cut.text)
  const print = { size: 0.85 * small, track: 0.2 }
  if (reading && reading !== line)
    brush.label(brush.shortened(reading, width, print), left, top - 1.4 * small, print)

  const y = 0.1 * H + slide
  if (heading === 'number') {
    const large = Math.min(0.5 * width, 0.3 * H)
    const look = { font, size: large, track: 0, fill: false, stroke: Math.max(1.5, 0.012 * large) }
    brush.label(lineNo(cut), left - 0.04 * large, y + 0.45 * large, look)
  } else {
    brush.label(`No.${lineNo(cut)}`, left, y, { color: sc.accent })
    brush.label(fmtTime(cut.start), left, y + 1.6 * small)
  }
}

/**
 * The lyric lies on its side along the frame's edge, behind a rule; a column of small copy fills the rest.
 */
export const sideways = layout({
  name: '縦倒し',
  tags: ['editorial', 'graphic', 'pop'],
  fits: (n) => n >= 3 && n <= 16,
  portrait: 1.3,
  emph: 1.3,
  enterBias: { wipe: 1.4, slice: 1.3, stretch: 1.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    side: rng.pick(['left', 'right']),
    copy: rng.pick(['stack', 'number']), // what heads the column
    rule: rng.chance(0.75),
  }),

  render(env) {
    const { ctx, W, H, cut, sc } = env
    const { font, side, copy, rule } = cut.params
    const tall = isPort(env)
    const short = shortSide(env)
    const n = glyphCount(cut.text)
    const text = n > (tall ? 12 : 6) ? brk(cut.text, Math.ceil(n / 2)) : cut.text.trim()
    const set = { text, font, track: 0.02, lead: 1.02, x: 0, y: 0, color: sc.fg }
    const lyric = fitted(set, 0.88 * H, (tall ? 0.4 : 0.3) * W, (tall ? 0.34 : 0.3) * short)
    const { w, h } = restBox(lyric)

    const left = side === 'left'
    const inward = left ? 1 : -1
    const edge = (left ? 0.05 : 0.95) * W
    const x = edge + (inward * h) / 2
    const ruleX = edge + inward * (h + 0.035 * W)
    const drawn = 0.88 * H * presence(env, E.inOutCubic, 0.6, 0.05)
    if (rule && drawn > 0) {
      furniture(env).segs([[ruleX, 0.06 * H, ruleX, 0.06 * H + drawn]], sc.accent, Math.max(2, 0.003 * short))
    }
    const [from, to] = left ? [ruleX + 0.04 * W, 0.93 * W] : [0.07 * W, ruleX - 0.04 * W]
    drawCopyColumn(env, from, to - from, font, copy)
    const shown = placed(ctx, x, H / 2, -90 * inward, 1, () => mainDraw(env, lyric))
    return shown && box(x - h / 2, (H - w) / 2, x + h / 2, (H + w) / 2)
  },
})

/** Copies of the lyric recede from it without end, along a floor or a wall, to a point far off. */
export const perspective = layout({
  name: '奥行き',
  tags: ['graphic', 'emotional', 'glitch'],
  w: 0.9,
  fits: (n) => n <= 14,
  emph: 1.3,
  enterBias: { zoom: 1.6, stretch: 1.3 },

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    mode: rng.pick(['floor', 'side', 'floor']),
    copies: rng.int(4, 6),
    speed: rng.range(0.25, 0.45), // copies a second
    guides: rng.chance(0.7), // rails to the far point
    vx: rng.pick([1, -1]), // the wall is on the right or on the left
  }),

  render(env) {
    const { W, H, cut, sc, ltb } = env
    const { font, mode, copies, speed, guides, vx } = cut.params
    const short = shortSide(env)
    const wall = mode === 'side'
    const set = { text: brk(cut.text, isPort(env) ? 6 : 12), font, track: 0.03, lead: 1.1 }
    const lyric = fitted({ ...set, x: W / 2, y: 0 }, (wall ? 0.7 : 0.84) * W, 0.22 * H, 0.18 * short)
    const { size } = lyric
    const { w, h } = measure(lyric)
    lyric.y = 0.74 * H - h / 2 + 0.5 * size
    if (wall) lyric.x -= vx * 0.12 * W
    const { x, y } = lyric
    const [farX, farY] = wall ? [W / 2 + vx * 0.36 * W, 0.12 * H] : [W / 2, 0.1 * H]

    // From copy to copy everything shrinks alike, so that they neither touch nor fall apart.
    const squash = wall ? 1 : 0.8
    const spread = (2 * Math.abs(y - farY)) / (1.35 * h * squash)
    const ratio = clamp((spread - 1) / (spread + 1), 0.45, 0.8)

    if (env.pass === 'main') {
      const drawn = presence(env, E.inOutCubic, 0.8)
      if (guides && drawn > 0) {
        const rails = [-1, 1].map((side): Segment => {
          const [fromX, fromY] = [x + side * (w / 2 + 0.3 * size), y + h / 2 + 0.12 * size]
          return [fromX, fromY, lerp(fromX, farX, drawn), lerp(fromY, farY, drawn)]
        })
        const brush = furniture(env)
        brush.segs(rails, sc.sub, 1.2, 0.4)
        brush.dots([[farX, farY, 0.005 * short]], sc.accent, drawn)
      }
      const shown = presence(env, E.outCubic, 0.4, 0.05)
      for (let i = copies; i > 0; i--) {
        const depth = i + wrap(ltb * speed, 1)
        const scale = ratio ** depth
        const fade = clamp((depth - 1) / 0.6) * clamp((copies + 1 - depth) / 1.2)
        const alpha = shown * fade * (0.8 - (0.45 * depth) / (copies + 1))
        if (alpha <= 0.01) continue
        const place = { x: lerp(farX, x, scale), y: lerp(farY, y, scale), size: size * scale }
        const lean = { sy: squash, skew: wall ? -vx * 14 * (1 - scale) : 0 }
        env.draw({ ...set, ...place, ...lean, color: sc.sub, alpha, ghost: false })
      }
    }
    const block = restBox(lyric)
    return mainDraw(env, { ...lyric, color: sc.fg }) ?? block
  },
})
