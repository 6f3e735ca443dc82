import { DEG, E, isPunct, r, rs, sum } from '../core'
import { box, flat, placed, ramp, remaining, textOn, widthOf } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, glyphCount } from '../text'

/** What the plates read: the lyric's glyphs without its marks, or its words. */
const unitsOf = (unit: string, lyric: string, words: string[]): string[] => {
  const units = unit === 'word' ? words : [...lyric].filter((ch) => ch !== ' ' && !isPunct(ch))
  return units.length ? units : [lyric]
}

/** Glyphs or words on small plates pop up one after another: around a turning ring, in rows or anywhere. */
export const labels = layout({
  name: 'ラベル貼り',
  fits: (n) => n >= 1 && n <= 16,

  plan: (rng, { text }, style) => ({
    variant: rng.pick(['radial', 'rows', 'scatter']),
    unit: glyphCount(text) <= 6 ? 'char' : rng.pick(['char', 'word']),
    center: rng.pick(['orb', 'word', 'none']), // of the ring
    font: rng.pick(fontsOf(style, ['display', 'body'])),
    fontC: rng.pick(fontsOf(style, ['display'])),
  }),

  render(env) {
    const { ctx, W, H, cut, sc, lt, ltb } = env
    const { variant, unit, center, font, fontC } = cut.params
    const { seed } = cut
    const text = flat(cut.text)
    const units = unitsOf(unit, text, cut.words)
    const n = units.length
    const left = remaining(env)

    // Long words take smaller plates, so that they stay apart and in the frame.
    const widths = units.map((text) => 0.7 + widthOf({ text, font, size: 1, track: 0.04 })) // em
    const widest = Math.max(...widths)
    const total = sum(widths)

    /** Plate i of a row, `wait` seconds after the one before it. */
    const plate = (i: number, x: number, y: number, rot: number, size: number, wait = 0.05) => {
      const open = E.outBack(ramp(lt, wait * i, 0.22), 2) * left
      if (open <= 0) return
      const w = widths[i % n] * size
      const h = 1.36 * size
      placed(ctx, x, y, rot, open, () => {
        env.rect(-w / 2, -h / 2, w, h, sc.ink)
        const print = { text: units[i % n], font, size, track: 0.04, color: textOn(sc.ink, sc.bg, sc) }
        env.draw({ ...print, x: 0, y: 0, ghost: false })
      })
    }

    if (variant === 'radial') {
      const radius = Math.min(0.3 * H, 0.36 * W)
      const size = Math.min(0.062 * H, 0.052 * W, (0.74 * radius) / widest)
      if (center === 'orb') {
        env.circle(W / 2, H / 2, 0.52 * radius * E.outBack(ramp(lt, 0, 0.35), 1.4) * left, sc.accent)
      }
      const count = n * Math.ceil(10 / n) // whole repeats
      for (let i = 0; i < count; i++) {
        const angle = (360 * i) / count + 7 * ltb - 90
        const x = W / 2 + Math.cos(angle * DEG) * radius
        const y = H / 2 + Math.sin(angle * DEG) * radius
        plate(i, x, y, angle, size, 0.025)
      }
      const ring = box(W / 2 - radius, H / 2 - radius, W / 2 + radius, H / 2 + radius)
      if (center !== 'word') return ring
      const large = Math.min(0.18 * H, fitSize(text, fontC, 1.1 * radius, 0.7 * radius))
      return mainDraw(env, { text, font: fontC, size: large, x: W / 2, y: H / 2, color: sc.fg }) ?? ring
    }

    if (variant === 'rows') {
      const size = Math.min(0.1 * H, (0.7 * H) / (1.5 * n), (0.72 * W) / widest)
      for (let i = 0; i < n; i++) {
        const x = (0.5 + 0.12 * rs(seed, i, 5)) * W
        const y = H / 2 + (i - (n - 1) / 2) * 1.55 * size
        plate(i, x, y, 4 * rs(seed, i, 6), size)
      }
      return box(0.3 * W, H / 2 - 0.8 * n * size, 0.7 * W, H / 2 + 0.8 * n * size)
    }

    const size = Math.min(0.085 * H, (0.7 * W) / total)
    for (let i = 0; i < n; i++) {
      const x = (0.15 + (0.7 * (i + 0.5)) / n + 0.04 * rs(seed, i, 7)) * W
      const y = (0.5 + 0.25 * rs(seed, i, 8)) * H
      plate(i, x, y, 22 * rs(seed, i, 9), size * (0.8 + 0.5 * r(seed, i, 10)))
    }
    return box(0.15 * W, 0.3 * H, 0.85 * W, 0.7 * H)
  },
})
