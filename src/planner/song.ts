import type { Enabled, Picked } from '../choices'
import type {
  LayoutPlanInput,
  LineOverride,
  LockedCut,
  LyricLine,
  Params,
  Plan,
  Project,
  Rng,
  SideBand,
} from '../contract'
import type { Unifier } from './unify'

/** One planning call: the plan as far as it has come, and what later picks look back on. */
export interface Song {
  project: Project
  lines: LyricLine[]
  /** When each line begins and ends. */
  starts: number[]
  ends: number[]
  plan: Plan
  /** What random picks may use. */
  enabled: Enabled
  /** The picks of lyric cuts, the lines' backgrounds and the edge effects, oldest first. */
  history: Picked[]
  bgHistory: string[]
  fxHistory: string[]
  /** The colour scheme that the song is in. */
  scheme: number
  /** In unify mode. */
  unifier: Unifier | null
}

/** What one cut shows of its line. */
export interface Unit {
  text: string
  /** Says the whole line once more after its parts. */
  recap: boolean
  /** Its share of the line's time. */
  weight: number
}

/** What all lines begin with, interludes too. */
export interface BareLine {
  index: number
  lyric: LyricLine
  /** What the user chose for it. */
  own: LineOverride
  seed: number
  rng: Rng
}

/** A lyric line while its cuts are made. */
export interface Line extends BareLine {
  units: Unit[]
  /** Unit k lasts from bound k to bound k + 1. */
  bounds: number[]
  /** What a locked line showed, cut by cut. */
  locked: LockedCut[] | null
  /** The unifier, unless the line has choices of its own. */
  hooks: Unifier | null
  kime: boolean
  /** The background that goes on from cut to cut. */
  bg: string
  bgP: Params
}

/** What is fixed of a cut before anything is picked for it; a layout plans by the inherited fields. */
export interface Shot extends LayoutPlanInput {
  /** Its place in the line. */
  k: number
  recap: boolean
  /** The unit's text, and in centre-free mode its two halves: the cut itself shows the first. */
  utext: string
  halves: readonly [string, string] | null
  start: number
  end: number
  emph: boolean
  /** The side band it is laid out in. */
  zone: SideBand | null
}
