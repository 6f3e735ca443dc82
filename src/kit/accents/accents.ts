/** What all graphic accents around the lyric have in common, whichever pack they are in. */
import type { BBox, DecorEntry, DecorParams, DrawEnv, Scheme } from '../../contract'
import { clamp, contrast, lum } from '../../core'
import { centerBB } from '../../text'
import { Brush } from '../brush'
import { remaining } from '../timing'
import { type LyricBox, spanned } from './lyric-box'

export interface AccentEnv extends DrawEnv {
  /** Where the lyric is; never missing. Accents behind it are not told, and get the middle of the frame. */
  box: LyricBox
  /** The frame's short side. */
  short: number
  /** Unit of length: the short side has 1080 of them. */
  u: number
  /** Width of a fine line of `k` units, never thinner than `least` pixels, or one. */
  hair: (k?: number, least?: number) => number
  /** What accents leave free along the frame's edges. */
  margin: number
  /** Size of the small print. */
  small: number
  /** The ground is dark. */
  dark: boolean
  /** The colours as the cut has them: `sc` may have the lyric's in place of an accent that hardly shows. */
  scheme: Scheme
}

export interface Accent extends Omit<DecorEntry, 'draw'> {
  /** Also drawn in the colour-ghost passes, which show only what is painted with `ghosts`. */
  ghosts?: boolean
  /** Waits until the lyric has nearly arrived, so as not to jump with it. Its times count from then. */
  settles?: boolean
  draw(env: AccentEnv, brush: Brush, P: DecorParams): void
}

interface Kind {
  /** Finds the lyric: `lyricBoxes`, with a memory that only this kind of accent uses. */
  boxOf(env: DrawEnv, given: BBox | null): LyricBox
  /** The least contrast to the ground that an accent colour needs to be used. */
  contrast?: number
  /** Least size of the small print, and its tracking. */
  small?: number
  track?: number
}

const withShownAccents = (sc: Scheme, least: number): Scheme => {
  const shown = (colour: string) => (contrast(colour, sc.bg) >= least ? colour : sc.fg)
  return { ...sc, accent: shown(sc.accent), accent2: shown(sc.accent2 || sc.accent) }
}

/**
 * Makes the function that a pack writes its accents with: `accent({ name, layer, draw })`. They draw in the
 * main pass while the cut lasts, and their brush fades as it leaves.
 */
export const accentsOf =
  (kind: Kind) =>
  ({ ghosts, settles, draw, ...entry }: Accent): DecorEntry => ({
    ...entry,
    draw(env, given, P) {
      const { W, H, sc: scheme, cut } = env
      const wait = settles ? clamp(0.6 * cut.inDur, 0, 0.35) : 0
      const left = remaining(env)
      if ((env.pass !== 'main' && !ghosts) || env.lt < wait || left <= 0.003) return
      const short = Math.min(W, H)
      const u = short / 1080
      const own = {
        lt: env.lt - wait,
        ltb: env.ltb - wait,
        sc: kind.contrast ? withShownAccents(scheme, kind.contrast) : scheme,
        scheme,
        box: entry.layer === 'back' ? spanned(centerBB(env, null)) : kind.boxOf(env, given),
        short,
        u,
        hair: (k = 1, least = 1) => Math.max(least, k * u),
        margin: Math.round(0.05 * short),
        small: Math.max(kind.small ?? 12, 16 * u),
        dark: lum(scheme.bg) < 0.5,
      }
      const accentEnv = env.derive(own) as AccentEnv
      draw(accentEnv, new Brush(accentEnv, left, { size: own.small, track: kind.track ?? 0.08 }), P)
    },
  })
