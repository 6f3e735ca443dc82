import { inOrder, type Pack } from '../pack'
import * as styles from './styles'

export const horror: Pack = {
  name: 'horror',
  layout: inOrder(`
    (hrFlashlight hrDoorGap hrWallScrawl hrCctv hrOuija hrMissing hrWrongOne hrRisingDark hrRedacted
    hrStaticTv hrSpiritPhoto hrWrongShadow)
  `),
  enter: inOrder(`
    (hrBlinkCreep hrJumpScare hrUneasy hrVhold hrMirrorSnap hrManifest hrClawReveal)
  `),
  hold: inOrder(`
    (hrTwitch hrStare hrLagOne hrFlickerLight)
  `),
  exit: inOrder(`
    (hrPulledDown hrLookBack hrTurnAway hrShiver hrSwallow hrFlickerDie hrDrain)
  `),
  decor: inOrder(`
    (hrScratches hrSigil hrWatchEye hrStaticPatch hrDustBeam hrDrips hrCracks)
  `),
  treat: inOrder(`
    (hrInkBleed hrEroded hrRedact hrDoubleExp)
  `),
  bg: inOrder(`
    (hrFailingLamp hrCorridor hrMold)
  `),
  cam: inOrder(`
    (hrNervous hrDutchSnap)
  `),
  fx: inOrder(`
    (hrSubliminal hrSignalLoss hrPassingShadow)
  `),
  trans: inOrder(`
    (hrStaticCut hrBlink)
  `),
  styles: inOrder('hrRuin hrNightRec hrCurse', styles),
}
