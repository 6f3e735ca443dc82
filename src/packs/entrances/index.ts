import { inOrder, type Pack } from '../pack'
import * as flipsAndFolds from './flips-and-folds'
import * as masksAndSlides from './masks-and-slides'

export const entrances: Pack = {
  name: 'enter',
  enter: inOrder(
    `
    riseMask dropMask slideL slideR slideWhole flipX flipY domino fold unroll (strokeDraw outlineFill
    splitJoin vSlice shutter iris diagWipe blinds checker randomOrder bounceBig squashDrop rubber
    glitchIn echoIn whip skewIn trackIn trackOut blurStagger fadeStagger waveIn spiralIn zoomOut resolve
    magnet inkBleed neonOn cursorSweep stamp)
    `,
    masksAndSlides,
    flipsAndFolds,
  ),
}
