/*
 * Gathers the effects of seven sibling modules into one pack. A single string lists them by export
 * name, such as tvStatic or bulge, and goes to inOrder together with the module namespaces, so
 * renaming an export means changing the list too.
 */
import { inOrder, type Pack } from '../pack'
import * as drawnShapes from './drawn-shapes'
import * as filmAndTelevision from './film-and-television'
import * as frameMoves from './frame-moves'
import * as glass from './glass'
import * as glitches from './glitches'
import * as light from './light'
import * as prints from './prints'

export const screenEffects: Pack = {
  name: 'fxB',
  fx: inOrder(
    `
    bloomFlash bulge pixelSort interlace macroBlock halftone duotone ditherBit rotateSnap echoFrames
    kaleido bandInvert lightRays anamorphic heartbeat tvStatic dustScratches filmAdvance perspectiveTilt
    ripple focusLines speedLines starGlint colorBars zoomStutter negativeRing edgeDetect shatter
    snapshot squash scanBar
    `,
    drawnShapes,
    filmAndTelevision,
    frameMoves,
    glass,
    glitches,
    light,
    prints,
  ),
}
