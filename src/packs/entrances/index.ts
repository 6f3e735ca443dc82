/*
 * Gathers the entrances of the sibling modules into one pack. The modules are handed over whole,
 * as namespaces, next to a list that names their exports.
 */
import { inOrder, type Pack } from '../pack'
import * as cursors from './cursors'
import * as flights from './flights'
import * as flipsAndFolds from './flips-and-folds'
import * as halvesAndSlices from './halves-and-slices'
import * as masksAndSlides from './masks-and-slides'
import * as openings from './openings'
import * as outlines from './outlines'
import * as signals from './signals'
import * as softGlyphs from './soft-glyphs'
import * as squashAndStretch from './squash-and-stretch'
import * as wholeLine from './whole-line'

/**
 * The list uses export names such as `cursorSweep`, not the `name` inside each entrance, so
 * renaming an export means changing it here too. Its sequence is independent of the modules:
 * `resolve` and `cursorSweep` share one but stand apart.
 */
export const entrances: Pack = {
  name: 'enter',
  enter: inOrder(
    `
    riseMask dropMask slideL slideR slideWhole flipX flipY domino fold unroll strokeDraw outlineFill
    splitJoin vSlice shutter iris diagWipe blinds checker randomOrder bounceBig squashDrop rubber
    glitchIn echoIn whip skewIn trackIn trackOut blurStagger fadeStagger waveIn spiralIn zoomOut resolve
    magnet inkBleed neonOn cursorSweep stamp
    `,
    cursors,
    flights,
    flipsAndFolds,
    halvesAndSlices,
    masksAndSlides,
    openings,
    outlines,
    signals,
    softGlyphs,
    squashAndStretch,
    wholeLine,
  ),
}
