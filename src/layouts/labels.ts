import type { BBox, DrawEnv, FontKey } from '../contract'
import { DEG, E, isPunct, r, rs } from '../core'
import { box, boxAbout, flat, placed, ramp, remaining, textOn, widthOf } from '../kit'
import { mainDraw } from '../motion'
import { layout } from '../recipe'
import { fontsOf } from '../styles'
import { fitSize, glyphCount } from '../text'

type Env = DrawEnv<{ variant: string; unit: string; center: string; font: FontKey; fontC: FontKey }>

interface Label {
  text: string
  /** The width of its plate. */
  ems: number
}

interface Plate extends Label {
  x: number
  y: number
  rot: number
  size: number
}

const TRACK = 0.04
const PAD = 0.35 // em, on either side of the text
const HEIGHT = 1.36 // em
const POP = 0.22 // seconds

/** Seconds from one plate to the next. */
const waitOf = ({ cut }: Env): number => (cut.params.variant === 'radial' ? 0.025 : 0.05)

/** What the plates read: the lyric's glyphs without its marks, or its words. */
const labelsOf = ({ cut }: Env): Label[] => {
  const { unit, font } = cut.params
  const lyric = flat(cut.text)
  const texts = unit === 'word' ? cut.words : [...lyric].filter((ch) => ch !== ' ' && !isPunct(ch))
  return (texts.length ? texts : [lyric]).map((text) => ({
    text,
    ems: 2 * PAD + widthOf({ text, font, size: 1, track: TRACK }),
  }))
}

const widest = (printed: Label[]): number => Math.max(...printed.map(({ ems }) => ems))

/** The plates pop up in turn. */
const drawPlates = (env: Env, plates: Plate[]) => {
  const { ctx, cut, sc, lt } = env
  const print = { font: cut.params.font, track: TRACK, color: textOn(sc.ink, sc.bg, sc), ghost: false }
  for (const [i, { text, ems, x, y, rot, size }] of plates.entries()) {
    const open = E.outBack(ramp(lt, waitOf(env) * i, POP), 2) * remaining(env)
    if (open <= 0) continue
    const [w, h] = [ems * size, HEIGHT * size]
    placed(ctx, x, y, rot, open, () => {
      env.rect(-w / 2, -h / 2, w, h, sc.ink)
      env.draw({ ...print, text, size, x: 0, y: 0 })
    })
  }
}

/** Ten plates or more turn round an orb, the whole lyric or nothing. */
const drawRing = (env: Env, printed: Label[]): BBox => {
  const { W, H, cut, sc, lt, ltb } = env
  const { center, fontC } = cut.params
  const radius = Math.min(0.3 * H, 0.36 * W)
  const fitting = (0.74 * radius) / widest(printed) // any larger, long words would leave the frame
  const size = Math.min(0.062 * H, 0.052 * W, fitting)
  if (center === 'orb') {
    env.circle(W / 2, H / 2, 0.52 * radius * E.outBack(ramp(lt, 0, 0.35), 1.4) * remaining(env), sc.accent)
  }
  const count = Math.max(printed.length, 10)
  const plates = Array.from({ length: count }, (_, i) => {
    const rot = (360 * i) / count + 7 * ltb - 90
    const x = W / 2 + Math.cos(rot * DEG) * radius
    const y = H / 2 + Math.sin(rot * DEG) * radius
    return { ...printed[i % printed.length], x, y, rot, size }
  })
  drawPlates(env, plates)

  const ring = boxAbout(W / 2, H / 2, 2 * radius, 2 * radius)
  if (center !== 'word') return ring
  const text = flat(cut.text)
  const large = Math.min(0.18 * H, fitSize(text, fontC, 1.1 * radius, 0.7 * radius))
  return mainDraw(env, { text, font: fontC, size: large, x: W / 2, y: H / 2, color: sc.fg }) ?? ring
}

/** One plate under the other, a little askew. */
const drawRows = (env: Env, printed: Label[]): BBox => {
  const { W, H, cut } = env
  const n = printed.length
  const fitting = (0.72 * W) / widest(printed) // any larger, long words would leave the frame
  const size = Math.min(0.1 * H, (0.7 * H) / (1.5 * n), fitting)
  const plates = printed.map((label, i) => ({
    ...label,
    x: (0.5 + 0.12 * rs(cut.seed, i, 5)) * W,
    y: H / 2 + (i - (n - 1) / 2) * 1.55 * size,
    rot: 4 * rs(cut.seed, i, 6),
    size,
  }))
  drawPlates(env, plates)
  return boxAbout(W / 2, H / 2, 0.4 * W, 1.6 * n * size)
}

/** Whether `upper` comes within a quarter of an em of the middle of a letter on `lower`. */
const hides = (upper: Plate, lower: Plate): boolean => {
  const near = 0.25 * lower.size
  const [cos, sin] = [Math.cos(upper.rot * DEG), Math.sin(upper.rot * DEG)]
  return [...lower.text].some((_, k, { length }) => {
    const along = ((k + 0.5) / length - 0.5) * (lower.ems - 2 * PAD) * lower.size
    const dx = lower.x + Math.cos(lower.rot * DEG) * along - upper.x
    const dy = lower.y + Math.sin(lower.rot * DEG) * along - upper.y
    return (
      Math.abs(dx * cos + dy * sin) < (upper.ems * upper.size) / 2 + near &&
      Math.abs(dy * cos - dx * sin) < (HEIGHT * upper.size) / 2 + near
    )
  })
}

/** A plate that would hide a letter of those laid before it moves up or down, no farther than it must. */
const offTheLetters = (plate: Plate, laid: Plate[], H: number): Plate => {
  for (let step = 0; step < 60; step++) {
    for (const way of [1, -1]) {
      const moved = { ...plate, y: plate.y + way * step * 0.01 * H }
      const inFrame = Math.abs(moved.y - H / 2) < 0.4 * H
      if (inFrame && !laid.some((lower) => hides(moved, lower))) return moved
    }
  }
  return plate
}

/** Plates of many sizes and tilts, from left to right at any height. */
const drawStrewn = (env: Env, printed: Label[]): BBox => {
  const { W, H, cut } = env
  const { seed } = cut
  const plates: Plate[] = []
  for (const [i, label] of printed.entries()) {
    const x = (0.15 + (0.7 * (i + 0.5)) / printed.length + 0.04 * rs(seed, i, 7)) * W
    const y = (0.5 + 0.25 * rs(seed, i, 8)) * H
    const room = 2 * (0.47 * W - Math.abs(x - W / 2)) // for the letters, or a long word would leave the frame
    const size = Math.min(0.085 * H * (0.8 + 0.5 * r(seed, i, 10)), room / (label.ems - 2 * PAD))
    plates.push(offTheLetters({ ...label, x, y, rot: 22 * rs(seed, i, 9), size }, plates, H))
  }
  drawPlates(env, plates)
  return box(0.15 * W, 0.3 * H, 0.85 * W, 0.7 * H)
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

  buildUp: (env) => waitOf(env) * (labelsOf(env).length - 1) + POP,

  render(env) {
    const { variant } = env.cut.params
    const draw = variant === 'radial' ? drawRing : variant === 'rows' ? drawRows : drawStrewn
    return draw(env, labelsOf(env))
  },
})
