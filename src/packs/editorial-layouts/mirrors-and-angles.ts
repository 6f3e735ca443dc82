/** The lyric against a surface: its reflection, its sides, its copies in depth. */
import { clamp, E } from '../../core'
import {
  brk,
  clipped,
  fitted,
  furniture,
  isPort,
  ramp,
  remaining,
  restBox,
  type Segment,
  shortSide,
} from '../../kit'
import { mainDraw } from '../../motion'
import { layout } from '../../recipe'
import { fontsOf } from '../../styles'
import { measure } from '../../text'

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
    const { ctx, W, H, cut, sc, lt, ltb } = env
    const { font, strength, squash, ripple, ticks } = cut.params
    const short = shortSide(env)
    const set = { text: brk(cut.text, isPort(env) ? 6 : 12), font, track: 0.04, lead: 1.15 }
    const lyric = fitted({ ...set, x: W / 2, y: 0, color: sc.fg }, 0.84 * W, 0.3 * H, 0.22 * short)
    const { size } = lyric
    const depth = measure(lyric).h * squash + 0.1 * size
    lyric.y = H / 2 - 0.42 * depth
    const block = restBox(lyric)
    const horizon = block.y1 + 0.08 * size

    const open = E.inOutCubic(ramp(lt, 0, 0.7)) * remaining(env)
    if (env.pass === 'main' && open > 0) {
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

    // In strips, each fainter than the one above it. They go through `mainDraw` and so move as the lyric does.
    const strips = env.pass === 'main' ? 9 : 0
    for (let k = 0; k < strips; k++) {
      const sway = ripple ? (Math.sin(2.4 * ltb + 0.9 * k) * 0.035 * size * (k + 1)) / strips : 0
      const alpha = strength * clamp(1 - (k + 0.5) / strips) ** 1.5
      clipped(ctx, -W, horizon + (k * depth) / strips, 3 * W, depth / strips + 0.6, () => {
        ctx.transform(1, 0, 0, -squash, sway, horizon * (1 + squash))
        mainDraw(env, { ...lyric, alpha, ghost: false })
      })
    }
    return mainDraw(env, lyric) ?? block
  },
})
