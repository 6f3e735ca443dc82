import { inOrder, type Pack } from '../pack'
import * as chainsOfWords from './chains-of-words'
import * as wordsInTheMiddle from './words-in-the-middle'

export const kinetic: Pack = {
  name: 'kinetic',
  layout: inOrder(
    `
    knSlamStack knQuarterTurn knSwapCenter knZoomDive (knFlowSnap knSeesaw knTypeSlam knRhythmCuts
    knPathRide knGearWords knCollide knTumble knReflow knPadGrid)
    `,
    chainsOfWords,
    wordsInTheMiddle,
  ),
  enter: inOrder(`
    (knWordSlam knTypeToSlam knReplaceIn knHingeDrop knLoopIn knPushIn knInertia knWordSpin knDiveIn
    knStretchOut)
  `),
  hold: inOrder(`
    (knWordPulse knCounterRock knWordRide knTickShift knBeatLean knGapBreath)
  `),
  exit: inOrder(`
    (knWordKick knPushOut knDiveGlyph knLaunch knWordBlink knCloseGap knJumpCutOut knStackAway)
  `),
  decor: inOrder(`
    (knSpeedTrail knWordTicks)
  `),
  treat: inOrder(`
    (knWordScale knWordPlate)
  `),
  cam: inOrder(`
    (knReadPan knTiltKick knCardFlip knShearKick knJumpCut knRushIn)
  `),
  trans: inOrder(`
    (knCornerSwing knStutterCut knStripSlam)
  `),
}
