/** The lyric on a card that is dealt, and on a pane of glass. */
import type { DrawEnv } from '../../src/contract'
import { E, lum, mix, r, rgba, TAU } from '../../src/core'
import {
  boxAbout,
  fitted,
  isDark,
  linear,
  lineNo,
  placed,
  presence,
  ramp,
  remaining,
  restBox,
  shortSide,
  textOnPlateTwoTone,
} from '../../src/kit'
import { mainDraw } from '../../src/motion'
import { layout } from '../../src/recipe'
import { fontsOf } from '../../src/styles'
import { type Density, softShadow } from './colours-and-light'
import { captionSize, houseBrush, lyricIn } from './song-lines'

/** The lyric on a card of the accent's colour, which tilts as it is dealt; a second one lies under it. */
export const svTiltCard = layout({
  name: '斜めカード',
  tags: ['pop', 'graphic', 'emotional'],
  w: 0.9,
  fits: (n) => n <= 22,
  treat: false,
  portrait: 0.9,

  // Drawn in this order: moving a line changes every song.
  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'display', 'serif'])),
    rot: rng.range(2.5, 5) * rng.pick([1, -1]), // degrees
    back: rng.pick<'accent2' | 'fg'>(['accent2', 'fg']), // the colour of the other card
    x: rng.range(0.44, 0.56), // × W
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt } = env
    const { font, rot, back } = cut.params
    const [x, y] = [cut.params.x * W, H / 2]
    const set = { text: lyricIn(env, 11, 6), font, lead: 1.12 }
    const lyric = fitted(set, 0.62 * W, 0.3 * H, 0.12 * shortSide(env))
    const { size } = lyric
    const block = restBox({ ...lyric, x: 0, y: 0 })
    const [w, h] = [block.w + 1.3 * size, block.h + size]
    const tilt = rot * E.outBack(ramp(lt, 0, 0.6))
    const color = textOnPlateTwoTone(sc.accent, sc)

    const brush = houseBrush(env)
    const card = [-w / 2, -h / 2, w, h, 0.12 * size] as const
    const left = remaining(env)
    placed(ctx, x + 0.35 * size, y + 0.3 * size, -1.6 * tilt, 1, () =>
      brush.rects([card], mix(sc[back], sc.bg, 0.15), 0.9 * left),
    )
    return placed(ctx, x, y, tilt, 1, () => {
      softShadow(env, card, 0.12 * size, 0.5 * size, left * (isDark(sc.bg) ? 0.45 : 0.18))
      brush.rects([card], sc.accent, left)
      const small = captionSize(env)
      const [labelX, labelY] = [-w / 2 + 0.35 * size, -h / 2 + 1.2 * small]
      brush.label(`No.${lineNo(cut)}`, labelX, labelY, { track: 0.12, color, alpha: 0.7 * left })
      return (
        mainDraw(env, { ...lyric, x: 0, y: 0.05 * size, color, plate: sc.accent, plain: true }) &&
        boxAbout(x, y, w, h)
      )
    })
  },
})

/** A pane of w x h where it rests, and how far it has come. */
interface Pane {
  midX: number
  midY: number
  w: number
  h: number
  shown: number
}

/** The glass rises into place over its shadow, and a light runs over it once. `size` is the lyric's. */
const drawPane = (env: DrawEnv, { midX, midY, w, h, shown }: Pane, size: number): void => {
  const { ctx, sc, lt } = env
  const dim = lum(sc.fg) > lum(sc.bg) // brighter glass would swallow light letters
  const [x, y] = [midX - w / 2, midY - h / 2 + 0.4 * size * (1 - shown)]
  const corner = 0.35 * size
  /** White light that falls aslant on the pane, from `x0` to `x1`. */
  const light = (x0: number, x1: number, ...stops: [offset: number, alpha: number][]) =>
    linear(
      ctx,
      [x0, y],
      [x1, y + h],
      stops.map(([offset, alpha]) => [offset, rgba('#FFFFFF', alpha)]),
    )
  const density: Density = dim ? [0.16, 0.05] : [0.5, 0.22]
  const shadow = shown * (isDark(sc.bg) ? 0.35 : 0.12)
  softShadow(env, [x, y, w, h, corner], 0.2 * size, 0.8 * size, shadow, density)
  const edge = rgba('#FFFFFF', dim ? 0.35 : 0.85)
  const glass = light(x, x + w, [0, density[0]], [1, density[1]])
  env.rrect(x, y, w, h, corner, glass, shown, false, edge, Math.max(1, 0.0018 * shortSide(env)))
  const sweep = ramp(lt, 0.15, 1.2)
  if (sweep > 0 && sweep < 1) {
    const at = x + (1.6 * sweep - 0.3) * w
    const sheen = light(at - size, at + size, [0, 0], [0.5, dim ? 0.18 : 0.45], [1, 0])
    env.rrect(x, y, w, h, corner, sheen, shown, false)
  }
}

/** Seven glints twinkle and drift about the pane. */
const drawGlints = (env: DrawEnv, { midX, midY, w, h, shown }: Pane, seed: number): void => {
  const { sc, t } = env
  const brush = houseBrush(env)
  for (let i = 0; i < 7; i++) {
    const angle = r(seed, i, 1) * TAU + 0.15 * t * (r(seed, i, 2) - 0.5)
    const far = 0.55 + 0.25 * r(seed, i, 3)
    const twinkle = 0.4 + 0.6 * Math.abs(Math.sin(t * (1 + r(seed, i, 4)) + i))
    const radius = 0.006 * shortSide(env) * (0.6 + r(seed, i, 5))
    const glint = [midX + Math.cos(angle) * w * far, midY + 1.4 * Math.sin(angle) * h * far, radius] as const
    brush.dots([glint], mix(sc.accent, '#FFFFFF', 0.3), twinkle * shown)
  }
}

/** The lyric on a pane of glass. A light runs over it as it comes, and glints drift about it. */
export const svGlassPanel = layout({
  name: '硝子板',
  tags: ['calm', 'emotional', 'graphic'],
  w: 0.9,
  fits: (n) => n <= 24,
  treat: 'safe',

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif', 'body'])),
    lift: rng.range(-0.04, 0.04), // × H
    seed: rng.int(1, 1e6),
  }),

  render(env) {
    const { W, H, cut, sc } = env
    const { font, lift, seed } = cut.params
    const short = shortSide(env)
    const sized = fitted({ text: lyricIn(env, 13, 7), font, lead: 1.2 }, 0.66 * W, 0.3 * H, 0.11 * short)
    const { size } = sized
    const [midX, midY] = [W / 2, (0.5 + lift) * H]
    const lyric = { ...sized, x: midX, y: midY, color: sc.fg }
    const block = restBox(lyric)
    const [w, h] = [Math.max(block.w + 1.6 * size, 0.5 * W), block.h + 1.5 * size]

    const pane = { midX, midY, w, h, shown: presence(env, E.outCubic, 0.6) }
    drawPane(env, pane, size)
    drawGlints(env, pane, seed)
    return mainDraw(env, lyric)
  },
})
