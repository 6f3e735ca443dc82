/*
 * Puts the holds and exits of the sibling modules together as one pack. Each list names its
 * motions by their export names, with the modules that define them after it. The finished lists
 * pass through `byMotion` and `leavingNothing` before the pack offers them as `hold` and `exit`.
 */
import { byMotion, leavingNothing } from '../../kit'
import { inOrder, type Pack } from '../pack'
import * as airborne from './exit-airborne'
import * as broken from './exit-broken'
import * as devices from './exit-devices'
import * as fireAndLight from './exit-fire-and-light'
import * as gathered from './exit-gathered'
import * as paper from './exit-paper'
import * as screens from './exit-screens'
import * as solidThings from './exit-solid-things'
import * as wiped from './exit-wiped'
import * as light from './hold-light'
import * as oneGlyph from './hold-one-glyph'
import * as swings from './hold-swings'

/**
 * The names need not follow the order of the modules: `flashBox` from `oneGlyph` stands right
 * after `eqBounce` from `swings`.
 */
const holds = inOrder(
  `
  glowFlicker windGust dangle eqBounce flashBox glintSweep flipSwap shadowSway magnetJiggle
  typeRattle focusRack pluckString
  `,
  light,
  oneGlyph,
  swings,
)

const exits = inOrder(
  `
  peelOff crumpleOut tearOut scorchOut overexposeOut scanOut stripesOut halftoneOut eraserOut
  vacuumOut sandOut shredOut dominoOut hingeOut rocketOff bounceOff balloonOff deflateOut hazeOut
  glassBreak zipOut clapShut lampOff slotOut clockOut matrixOut tornadoOut rollUpOut snakeOut
  flutterOut rollOff fanClose rgbSplitOut shockOut floodOut slashOut mosaicOut scribbleOut candleOut
  `,
  airborne,
  broken,
  devices,
  fireAndLight,
  gathered,
  paper,
  screens,
  solidThings,
  wiped,
)

export const materialExitsAndHolds: Pack = {
  name: 'exitB',
  hold: byMotion(holds),
  exit: leavingNothing(exits),
}
