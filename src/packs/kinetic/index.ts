/*
 * Gathers the kinetic modules into one `Pack`, with a slot for each kind of effect. Each slot
 * hands `inOrder` a string of export names along with the modules that hold them. The layouts come
 * from six modules and the entrances from two, and their names are mixed across those modules, so
 * the sequence is set here and not by the imports.
 */
import { leavingNothing } from '../../kit'
import { inOrder, type Pack } from '../pack'
import * as accents from './accents'
import * as cameras from './cam-on-words'
import * as chainsOfWords from './chains-of-words'
import * as enterTrains from './enter-trains'
import * as enterWordByWord from './enter-word-by-word'
import * as exitWholeLine from './exit-whole-line'
import * as exitWordByWord from './exit-word-by-word'
import * as gearsAndPads from './gears-and-pads'
import * as glyphJourneys from './glyph-journeys'
import * as holds from './hold-words'
import * as shotsAndSlams from './shots-and-slams'
import * as transitions from './transitions'
import * as wordTreatments from './word-treatments'
import * as wordsInTheMiddle from './words-in-the-middle'
import * as wordsWithWeight from './words-with-weight'

/**
 * The names are plain text, so an export that is renamed, such as `knGearWords`, has to be renamed
 * here as well. Only the exits pass through `leavingNothing` after they are put in order.
 */
export const kinetic: Pack = {
  name: 'kinetic',
  layout: inOrder(
    `
    knSlamStack knQuarterTurn knSwapCenter knZoomDive knFlowSnap knSeesaw knTypeSlam knRhythmCuts
    knPathRide knGearWords knCollide knTumble knReflow knPadGrid
    `,
    chainsOfWords,
    gearsAndPads,
    glyphJourneys,
    shotsAndSlams,
    wordsInTheMiddle,
    wordsWithWeight,
  ),
  enter: inOrder(
    `
    knWordSlam knTypeToSlam knReplaceIn knHingeDrop knLoopIn knPushIn knInertia knWordSpin knDiveIn
    knStretchOut
    `,
    enterTrains,
    enterWordByWord,
  ),
  hold: inOrder('knWordPulse knCounterRock knWordRide knTickShift knBeatLean knGapBreath', holds),
  exit: leavingNothing(
    inOrder(
      'knWordKick knPushOut knDiveGlyph knLaunch knWordBlink knCloseGap knJumpCutOut knStackAway',
      exitWholeLine,
      exitWordByWord,
    ),
  ),
  decor: inOrder('knSpeedTrail knWordTicks', accents),
  treat: inOrder('knWordScale knWordPlate', wordTreatments),
  cam: inOrder('knReadPan knTiltKick knCardFlip knShearKick knJumpCut knRushIn', cameras),
  trans: inOrder('knCornerSwing knStutterCut knStripSlam', transitions),
}
