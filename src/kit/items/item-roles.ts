/** What an item is in its layout. Recipes leave alone what is only there to go with the lyric. */
import type { DrawEnv, LyricItem, TextItem } from '../../contract'
import { entryOf } from '../../registry'
import { glyphCount } from '../../text'

/** The lyric itself, not a faint or hollow copy that the layout draws of it. */
export const isMain = ({ alpha, fill }: LyricItem, least = 0.85): boolean => fill !== false && alpha >= least

/** The lyric as one item: marks that belong to a whole line are drawn for no other. */
export const isPrimary = (it: LyricItem): boolean => isMain(it) && glyphCount(it.text) > 1

/** Text that a treatment may dress. */
export const alive = (it: LyricItem, least = 0.9): boolean =>
  isMain(it, least) && it.text !== '' && it.size > 1

/** The item's strokes are flying, or about to. They do so in flat colour only. */
export const inPieces = (
  { cut, lt }: Pick<DrawEnv, 'cut' | 'lt'>,
  it: Pick<LyricItem, 'enter' | 'exit' | 'delay'>,
): boolean => {
  const { dur, inDur, outDur } = cut
  const arrives = entryOf('enter', it.enter || cut.enter)?.pieces && lt - it.delay < 1.3 * inDur + 0.05
  const leaves = entryOf('exit', it.exit || cut.exit)?.pieces && outDur > 0 && lt > dur - outDur - 0.3
  return Boolean(arrives || leaves)
}

/** Only flat text can fly in pieces. Any other needs another way to go. */
export const canFlyInPieces = ({ fill, gradient, pattern, dash }: TextItem): boolean =>
  fill !== false && !gradient && !pattern && dash === undefined
