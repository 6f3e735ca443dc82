import { fitContrast, hsl, lum, toHsl } from './colour'

/** The colours of one frame, each "#RRGGBB" in upper case. */
export interface Scheme {
  /** The ground every frame starts from. */
  bg: string
  /** The lyric. */
  fg: string
  /** Captions, labels, annotations. */
  sub: string
  /** Marks, highlights, rules. */
  accent: string
  accent2: string
  /** Stickers, plates and boxes; text on them takes `bg`. */
  ink: string
  /** Faint text and shapes drawn into the ground. */
  dim: string
  /** The two colour ghosts that lag behind the lyric. */
  ghostA: string
  ghostB: string
  /** Start and end of gradient fills. */
  grad?: [start: string, end: string]
  /** A paper ground: its texture shows in full, whatever the style says. */
  paper?: boolean
}

/** An accent and the two ghost colours that go with it. */
interface Palette extends Pick<Scheme, 'accent' | 'ghostA' | 'ghostB'> {
  mode: 'curated' | 'harmony'
}

export const GHOST_PAIRS: readonly (readonly [first: string, second: string])[] = [
  ['#16F4D4', '#F5A50C'],
  ['#FF2A2A', '#2AA8FF'],
  ['#FF2BD6', '#2BFF88'],
  ['#FFE600', '#7B2BFF'],
  ['#FF6A00', '#00C2B8'],
  ['#FF6FAE', '#B6FF3B'],
  ['#00E0FF', '#FF3D6E'],
  ['#C8FF00', '#FF00A8'],
  ['#4D6BFF', '#FFB000'],
  ['#FF4B2B', '#2BD9FF'],
]

const curated = (dark: boolean, rnd: () => number): readonly [string, string] => {
  const pair = GHOST_PAIRS[Math.floor(rnd() * GHOST_PAIRS.length)]
  const [a, b] = rnd() < 0.5 ? [pair[1], pair[0]] : pair
  return dark ? [a, b] : [hsl(toHsl(a)[0], 0.95, 0.47), hsl(toHsl(b)[0], 0.95, 0.47)]
}

const harmony = (dark: boolean, rnd: () => number): readonly [string, string] => {
  const hue = rnd() * 360
  const gap = [180, 165, 150, 135][Math.floor(rnd() * 4)]
  const sign = rnd() < 0.5 ? 1 : -1
  const s = 0.82 + rnd() * 0.18
  const l = dark ? 0.52 + rnd() * 0.1 : 0.44 + rnd() * 0.08
  return [hsl(hue, s, l), hsl(hue + sign * gap, s, l)]
}

/** Draws an accent that reads on `bg`, and two ghost colours, which are not fitted to it. */
export const randomPalette = (bg: string, rnd: () => number = Math.random): Palette => {
  const dark = lum(bg) < 0.5
  const mode = rnd() < 0.4 ? 'curated' : 'harmony'
  const [ghostA, ghostB] = mode === 'curated' ? curated(dark, rnd) : harmony(dark, rnd)
  const between = (): string => {
    const hue = (toHsl(ghostA)[0] + toHsl(ghostB)[0]) / 2
    return hsl(hue + (rnd() < 0.5 ? 0 : 180), 0.9, dark ? 0.6 : 0.45)
  }
  const choice = rnd()
  const accent = choice < 0.35 ? ghostA : choice < 0.6 ? ghostB : between()
  return { accent: fitContrast(accent, bg, 3), ghostA, ghostB, mode }
}
