/*
 * Gathers the backdrops and camera moves of this folder into one pack. Each module is imported
 * whole, as a namespace, and goes to `inOrder` beside a list of names spelled like the exports, so
 * renaming an export means changing the list too.
 */
import { inOrder, type Pack } from '../pack'
import * as camDrifts from './cam-drifts'
import * as camJolts from './cam-jolts'
import * as charts from './charts'
import * as filmAndTape from './film-and-tape'
import * as geometry from './geometry'
import * as landAndWeather from './land-and-weather'
import * as paperAndStone from './paper-and-stone'
import * as skies from './skies'
import * as softLight from './soft-light'
import * as wovenPatterns from './woven-patterns'

/**
 * The lists keep an order of their own: `tornPaper`, `marble` and `paperCut` share a module but
 * stand apart.
 */
export const backdropsAndCameras: Pack = {
  name: 'bgcamB',
  bg: inOrder(
    `
    auroraRibbons meshBlobs duotoneSweep horizonGlow seigaiha asanoha houndstooth herringbone argyle
    tartan chevron isoCubes hexGrid triTess moire squareTunnel spiralArms topoLines ridgePlot starfield
    nightMoon skyline sunsetSun oceanWaves rainWindow snowLayers cloudLayers mountains filmStrip vhsBand
    tornPaper godRays vignettePulse kaleidoscope marble paperCut
    `,
    softLight,
    wovenPatterns,
    geometry,
    charts,
    skies,
    landAndWeather,
    filmAndTape,
    paperAndStone,
  ),
  cam: inOrder(
    `
    orbitDrift barrelRoll pendulumSway focusIn rackFocus earthquake floatNoise vertigo tiltDown spiralIn
    snapPan jelly
    `,
    camDrifts,
    camJolts,
  ),
}
