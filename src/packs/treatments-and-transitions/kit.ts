import type { DrawEnv, LyricItem, Rng, TextItem } from '../../contract'
import { contrast } from '../../core'
import {
  addPre,
  type Direction,
  distinct,
  type FrameAxis,
  frameAxis,
  inPieces,
  type TransEnv,
} from '../../kit'

/** Which way something travels: to the left, to the right, up or down. */
type Way = 'L' | 'R' | 'U' | 'D'

/** One of the ways, by the weight of each. */
export const dirPick = (rng: Rng, L: number, R: number, U: number, D: number): Way =>
  rng.wpick<Way>([
    ['L', L],
    ['R', R],
    ['U', U],
    ['D', D],
  ])

/** The frame in the direction of travel: 0 is where it begins. */
export const along = (env: TransEnv<{ dir: Way }>): FrameAxis => {
  const { dir } = env.P
  return frameAxis(env, dir === 'L' || dir === 'R' ? 'x' : 'y', dir === 'L' || dir === 'U')
}

/**
 * Text in nearly the colour of the ground: it stands on a plate that the layout has drawn, and is best left
 * alone.
 */
export const isPlated = ({ sc }: DrawEnv, { color }: LyricItem): boolean => contrast(color, sc.bg) < 1.5

/** The text's outline is being written, or taken back. For hooks and glyph functions. */
export const isTracing = ({ dash = 1 }: LyricItem): boolean => dash < 1

/**
 * Whether copies of the text may show. Those of text that is still being written, or that flies in pieces,
 * may not.
 */
export const mayCopy = (env: DrawEnv, it: LyricItem): boolean => !isTracing(it) && !inPieces(env, it)

/** What leaves a copy the text's colour and outline, and nothing of its other dress. */
export const UNDRESSED = {
  gradient: undefined,
  pattern: undefined,
  shadow: null,
  extrude: null,
  strokeUnder: false,
} satisfies Partial<TextItem>

/** Draws copies under the text. The colour ghosts have none. */
export const addUnder = (env: DrawEnv, it: LyricItem, draw: () => void): void =>
  addPre(it, () => {
    if (env.pass === 'main' && mayCopy(env, it)) draw()
  })

/** Where a copy of the text stands that lies so far off. */
export const shifted = ({ x, y }: LyricItem, [dx, dy]: Direction, by: number): { x: number; y: number } => ({
  x: x + dx * by,
  y: y + dy * by,
})

/**
 * Those of the colours that stand out from the ground by `least`, and by `apart` from each other and those
 * taken.
 */
export const toldApart = (
  colours: readonly string[],
  ground: string,
  least: number,
  apart: number,
  taken: readonly string[] = [],
): string[] => {
  const found: string[] = []
  for (const colour of distinct(colours, ground, least)) {
    if ([...taken, ...found].every((other) => contrast(colour, other) >= apart)) found.push(colour)
  }
  return found
}
