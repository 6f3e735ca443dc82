import { inOrder, type Pack } from '../pack'

export const materialExitsAndHolds: Pack = {
  name: 'exitB',
  hold: inOrder(`
    (glowFlicker windGust dangle eqBounce flashBox glintSweep flipSwap shadowSway magnetJiggle
    typeRattle focusRack pluckString)
  `),
  exit: inOrder(`
    (peelOff crumpleOut tearOut scorchOut overexposeOut scanOut stripesOut halftoneOut eraserOut
    vacuumOut sandOut shredOut dominoOut hingeOut rocketOff bounceOff balloonOff deflateOut hazeOut
    glassBreak zipOut clapShut lampOff slotOut clockOut matrixOut tornadoOut rollUpOut snakeOut
    flutterOut rollOff fanClose rgbSplitOut shockOut floodOut slashOut mosaicOut scribbleOut candleOut)
  `),
}
