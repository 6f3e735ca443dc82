/** What the planner puts where no lyric is: never picked at random. */
import { clamp, E } from '../core'
import { box, fixedCaption, ramp, styleFont } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize } from '../text'

/** The song's title with the artist under it. */
export const title = layout({
  name: 'タイトル',
  special: true,
  fits: () => false,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display', 'serif'])),
  }),

  render(env) {
    const { W, H, cut, sc, lt, pOut } = env
    const { text, params } = cut
    const set = { font: params.font, track: 0.08 }
    const size = Math.min(0.16 * H, fitSize(text, set.font, 0.7 * W, 0.2 * H, set))
    const titleBox = mainDraw(env, { text, size, ...set, x: W / 2, y: H / 2, color: sc.fg })
    if (cut.note) {
      fixedCaption(env, {
        text: cut.note,
        size: clamp(0.03 * H, 16, 32),
        x: W / 2,
        y: H / 2 + 0.95 * size,
        track: 0.3,
        color: sc.sub,
        alpha: E.outCubic(ramp(lt, 0.3, 0.4)) * (1 - pOut),
      })
    }
    return titleBox
  },
})

/** A pause in the song: breathing rings, with or without a countdown, or only its title near the foot. */
export const interlude = layout({
  name: '間奏',
  special: true,
  fits: () => false,

  // Marked interludes are "quiet"; the planner writes their params itself.
  plan: (rng): { variant: string; showTitle: boolean; titleText: string } => ({
    variant: rng.pick(['counter', 'rings']),
    showTitle: false,
    titleText: '',
  }),

  render(env) {
    const { W, H, cut, sc, st, lt, ltb } = env
    const { variant, showTitle, titleText } = cut.params
    const size = clamp(0.022 * H, 12, 22)

    if (variant === 'quiet') {
      const alpha = clamp(lt / 0.8) * clamp((cut.dur - lt) / 0.8)
      if (showTitle) {
        fixedCaption(env, {
          text: titleText,
          size: 1.1 * size,
          x: W / 2,
          y: 0.88 * H,
          track: 0.3,
          color: sc.sub,
          alpha,
        })
      }
      return box(0.3 * W, 0.3 * H, 0.7 * W, 0.7 * H)
    }

    if (variant === 'counter') {
      const text = Math.max(0, cut.dur - lt).toFixed(1)
      const font = styleFont(st, 'display')
      const fitting = fitSize(cut.dur.toFixed(1), font, 0.86 * W, H) // any larger, it leaves a tall frame
      const large = Math.min(0.36 * H, fitting)
      env.draw({ text, font, size: large, x: W / 2, y: H / 2, color: sc.fg, alpha: 0.9 })
    }
    for (let k = 0; k < 3; k++) {
      const radius = (0.2 + 0.1 * k) * (1 + 0.04 * Math.sin(2 * ltb + k)) * H
      env.circle(W / 2, H / 2, radius, null, sc.sub, 1.2, 0.5, false)
    }
    const text = cut.text || '— interlude —'
    fixedCaption(env, { text, size, x: W / 2, y: 0.82 * H, track: 0.4, color: sc.sub })
    return box(0.35 * W, 0.3 * H, 0.65 * W, 0.7 * H)
  },
})
