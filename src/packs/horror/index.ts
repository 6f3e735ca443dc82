import { inOrder, type Pack } from '../pack'
import * as backdrops from './backdrops'
import * as entrances from './entrances'
import * as exits from './exits'
import * as holds from './holds'
import * as inTheDark from './in-the-dark'
import * as papers from './papers'
import * as screens from './screens'
import * as styles from './styles'
import * as treatments from './treatments'
import * as writtenByNobody from './written-by-nobody'

export const horror: Pack = {
  name: 'horror',
  layout: inOrder(
    `
    hrFlashlight hrDoorGap hrWallScrawl hrCctv hrOuija hrMissing hrWrongOne hrRisingDark hrRedacted
    hrStaticTv hrSpiritPhoto hrWrongShadow
    `,
    inTheDark,
    papers,
    screens,
    writtenByNobody,
  ),
  enter: inOrder('hrBlinkCreep hrJumpScare hrUneasy hrVhold hrMirrorSnap hrManifest hrClawReveal', entrances),
  hold: inOrder('hrTwitch hrStare hrLagOne hrFlickerLight', holds),
  exit: inOrder('hrPulledDown hrLookBack hrTurnAway hrShiver hrSwallow hrFlickerDie hrDrain', exits),
  decor: inOrder(`
    (hrScratches hrSigil hrWatchEye hrStaticPatch hrDustBeam hrDrips hrCracks)
  `),
  treat: inOrder('hrInkBleed hrEroded hrRedact hrDoubleExp', treatments),
  bg: inOrder('hrFailingLamp hrCorridor hrMold', backdrops),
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
