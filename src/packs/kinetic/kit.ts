import type { DrawEnv, LyricItem, Scheme } from '../../contract'
import { clamp, h, isKanji } from '../../core'
import { accentOn } from '../../kit'

/** What the layouts stress a word or a mark with: the accent, where it stands out from the ground. */
export const stressColour = (sc: Scheme): string => accentOn(sc, 1.7)

/**
 * A push that swings out: 1 until it starts, then back and forth and less and less. `time` since then, in
 * seconds.
 */
export const spring = (time: number, decay = 7, pace = 18): number =>
  time > 0 ? Math.exp(-decay * time) * Math.cos(pace * time) : 1

/** The share of its time after which a move eased by `outExpo` is all but over. */
export const AS_GOOD_AS_THERE = 0.6

/** One of two ways, -1 or 1: every item of a cut has its own. The salt keeps recipes from choosing alike. */
export const ownSideOf = (
  { cut }: Pick<DrawEnv, 'cut'>,
  { mi }: Pick<LyricItem, 'mi'>,
  salt: number,
): number => (h(cut.seed, mi, salt) & 1 ? 1 : -1)

/** The glyph to dive into: a kanji if there is one, else that in the middle. */
export const focusOf = <G extends { ch: string }>(glyphs: readonly G[]): G | undefined =>
  glyphs.find(({ ch }) => isKanji(ch)) ?? glyphs[glyphs.length >> 1]

/** How long words take to come one by one in a cut of `dur` seconds, and to leave. */
export const wordsArrive = (dur: number): number => clamp(0.45 * dur, 0.32, 1)
export const wordsLeave = (dur: number): number => clamp(0.32 * dur, 0.3, 0.75)
