/** The lyric in one block, and little besides. */
import { clamp, E, lerp } from '../core'
import { fixedCaption, flat, ramp, styleFont, textOn, widthOf } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, splitLines } from '../text'

/** The lyric in the middle, with the whole line small below it or a rule that grows under it. */
export const center = layout({
  name: '中央',
  fits: () => true,

  // Drawn in this order: moving a line changes every song.
  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, [rng.chance(0.7) ? 'display' : 'serif'])),
    sx: rng.pick([1, 1, 1, 1.25, 1.45, 0.78]),
    track: rng.range(0.02, 0.14),
    sub: rng.chance(0.45), // the whole line below
    under: rng.chance(0.3), // the rule
    accent: rng.chance(0.18),
    ox: rng.range(-0.05, 0.05), // × W
    oy: rng.range(-0.06, 0.06), // × H
  }),

  render(env) {
    const { W, H, cut, sc, pIn, pOut } = env
    const { font, sx, track, sub, under, accent, ox, oy } = cut.params
    const text = splitLines(cut.text, W < H ? 5 : 11)
    const set = { sx, track, lead: 1.2 }
    const size = Math.min(0.33 * H, fitSize(text, font, 0.84 * W, 0.5 * H, set))
    // Set off to one side, a block of full width touches the frame once camera and hold enlarge it.
    const slack = 0.45 * W - widthOf({ text, font, size, ...set }) / 2
    const x = W / 2 + clamp(ox * W, -slack, slack)
    const y = H / 2 + oy * H
    const box = mainDraw(env, { text, font, size, ...set, x, y, color: accent ? sc.accent : sc.fg })
    if (!box) return null // the lyric has not arrived yet

    if (sub && cut.lineText !== cut.text) {
      fixedCaption(env, {
        text: cut.lineText,
        size: clamp(0.026 * H, 16, 34),
        x,
        y: box.y1 + 0.07 * H,
        track: 0.22,
        color: sc.sub,
        alpha: E.outCubic(pIn),
      })
    }
    if (under) {
      const x0 = lerp(box.x0, box.x1, E.inCubic(pOut))
      const x1 = lerp(box.x0, box.x1, E.outExpo(1.2 * pIn - 0.2))
      const heavy = Math.max(2, 0.03 * size)
      if (x0 < x1) env.rect(x0, box.y1 + 0.14 * size - heavy / 2, x1 - x0, heavy, sc.accent)
    }
    return box
  },
})

/** Lettering larger than the frame, drifting across it, and a small label that reads the same. */
export const huge = layout({
  name: '画面突き抜け',
  fits: (n) => n <= 8,

  plan: (rng, _input, style) => ({
    font: rng.pick(fontsOf(style, ['display'])),
    grad: !!style.useGrad && rng.chance(0.75),
    dir: rng.pick([1, -1]),
    label: rng.chance(0.8),
  }),

  render(env) {
    const { W, H, cut, sc, st, lt, pOut } = env
    const { font, grad, dir, label } = cut.params
    const lyric = flat(cut.text)
    const n = [...lyric].length
    const half = Math.ceil(n / 2)
    const text = n < 5 ? lyric : splitLines(lyric, half)
    const inTwo = Math.min(0.56 * H, (1.2 * W) / (0.98 * half))
    const inOne = Math.min(0.98 * H, (1.3 * W) / (0.96 * n))
    const box = mainDraw(env, {
      text,
      font,
      size: text.includes('\n') ? inTwo : inOne,
      x: W / 2 + (0.5 - lt / cut.dur) * 0.16 * W * dir,
      y: 0.52 * H,
      lead: 0.98,
      track: -0.02,
      color: sc.fg,
      gradient: grad ? sc.grad : undefined,
    })

    if (label) {
      const alpha = E.outCubic(ramp(lt, 0.5 * cut.inDur, 0.2)) * (1 - pOut)
      const size = clamp(0.028 * H, 16, 30)
      const print = { text: cut.text, font: styleFont(st, 'body'), size, track: 0.12 }
      const x = 0.05 * W
      const y = 0.86 * H
      env.rect(x, y - size, widthOf(print) + 1.4 * size, 2 * size, sc.ink, alpha, false)
      const color = textOn(sc.ink, sc.bg, sc)
      env.draw({ ...print, x: x + 0.7 * size, y, align: 'left', color, alpha, ghost: false })
    }
    return box
  },
})
