/*
 * Gathers the horror recipes into one `Pack` object, kind by kind; the drawing itself is done in
 * the imported modules, and layouts alone are spread over four of them.
 */
import { inOrder, type Pack } from '../pack'
import * as accents from './accents'
import * as backdrops from './backdrops'
import * as cameras from './cameras'
import * as effects from './effects'
import * as entrances from './entrances'
import * as exits from './exits'
import * as holds from './holds'
import * as inTheDark from './in-the-dark'
import * as papers from './papers'
import * as screens from './screens'
import * as styles from './styles'
import * as transitions from './transitions'
import * as treatments from './treatments'
import * as writtenByNobody from './written-by-nobody'

/**
 * Every field but `name` hands `inOrder` a string of recipe names and the module or modules that
 * export them, so an export renamed in its module must be renamed here too. The string sets its
 * own sequence across modules: in `layout`, hrCctv from `screens` stands before hrMissing from
 * `papers`, and hrStaticTv, again from `screens`, comes after hrRedacted.
 */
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
  decor: inOrder('hrScratches hrSigil hrWatchEye hrStaticPatch hrDustBeam hrDrips hrCracks', accents),
  treat: inOrder('hrInkBleed hrEroded hrRedact hrDoubleExp', treatments),
  bg: inOrder('hrFailingLamp hrCorridor hrMold', backdrops),
  cam: inOrder('hrNervous hrDutchSnap', cameras),
  fx: inOrder('hrSubliminal hrSignalLoss hrPassingShadow', effects),
  trans: inOrder('hrStaticCut hrBlink', transitions),
  styles: inOrder('hrRuin hrNightRec hrCurse', styles),
}
