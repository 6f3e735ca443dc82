/*
 * Gathers the holds and exits exported by the neighbouring modules into the single pack
 * `exitHold`. Two texts of names go to `inOrder`, each with the modules that hold the effects. The
 * holds then pass through `byMotion` and the exits through `leavingNothing` before they become the
 * pack's `hold` and `exit`.
 */
import { byMotion, leavingNothing } from '../../kit'
import { inOrder, type Pack } from '../pack'
import * as typing from './exit-backspace'
import * as closings from './exit-closings'
import * as cutUp from './exit-cut-up'
import * as flipsAndFolds from './exit-flips-and-folds'
import * as masksAndSlides from './exit-masks-and-slides'
import * as outlines from './exit-outlines'
import * as signals from './exit-signals'
import * as togetherAndApart from './exit-together-and-apart'
import * as tumbles from './exit-tumbles'
import * as vanishing from './exit-vanishing'
import * as beats from './hold-beats'
import * as glyphs from './hold-glyphs'
import * as lines from './hold-lines'
import * as holdSignals from './hold-signals'

/**
 * These words are export names: shimmer, colorRun, scanBand and glitchJump are constants in
 * `hold-signals`. As plain text they don't follow a rename, so change both together.
 */
const holds = inOrder(
  `
  float sway pulse shimmer colorRun rotateSlow trackBreathe skewWobble beatHop hWave heartbeat
  orbitSmall jelly scanBand noiseDrift tilt zoomSlow stretchPulse glitchJump echoTrail
  `,
  beats,
  glyphs,
  lines,
  holdSignals,
)

const exits = inOrder(
  `
  sinkMask riseOut slideOutL slideOutR flipOutX flipOutY foldOut squash trackOutWide collapse
  zoomThrough zoomFar spinOut twist waveOut blurOutStagger undraw outlineOut irisClose blindsClose
  checkerOut splitApart vSliceDrop melt dissolve backspace scrambleOut glitchDissolve echoOut whipOut
  gravity popOut burn sweepCover shatterLite
  `,
  typing,
  closings,
  cutUp,
  flipsAndFolds,
  masksAndSlides,
  outlines,
  signals,
  togetherAndApart,
  tumbles,
  vanishing,
)

export const exitsAndHolds: Pack = {
  name: 'exitHold',
  hold: byMotion(holds),
  exit: leavingNothing(exits),
}
