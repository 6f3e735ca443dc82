/*
 * Gathers the looks of the sibling modules into one pack with four lists: treatments of text,
 * backdrops, camera moves and effects. Each module is imported whole, so that its exports can be
 * found by name, and each list is made by inOrder from a string of names and the modules that hold
 * them.
 */
import { inOrder, type Pack } from '../pack'
import * as backdropLights from './backdrop-lights'
import * as backdropPatterns from './backdrop-patterns'
import * as backdropPlanes from './backdrop-planes'
import * as backdropScreens from './backdrop-screens'
import * as camJolts from './cam-jolts'
import * as camTravels from './cam-travels'
import * as effectCovers from './effect-covers'
import * as effectFrames from './effect-frames'
import * as effectGlitches from './effect-glitches'
import * as effectLightAndColour from './effect-light-and-colour'
import * as fills from './fills'
import * as letterShapes from './letter-shapes'
import * as marks from './marks'
import * as outlines from './outlines'
import * as shadows from './shadows'

/**
 * The names are those of the exported constants, such as gradientV, and not the Japanese ones in
 * their name fields, so a renamed export must be renamed here too. The lists don't follow the
 * modules: dotted from the outlines stands between hatch and alternate from the fills.
 */
export const looks: Pack = {
  name: 'looks',
  treat: inOrder(
    `
    outline outlineFill doubleOutline extrude longShadow hardShadow softShadow glow marker underline
    strike boxed gradientV splitColor halftone stripes hatch dotted alternate italic wide tall
    echoOutline emphasisDots
    `,
    outlines,
    shadows,
    marks,
    fills,
    letterShapes,
  ),
  bg: inOrder(
    `
    halftoneFade bigStripes splitH splitDiag gradientSweep spotlight tvBars checker bigChar speedLines
    scanBars dotGrid retroGrid bokehBg particlesBg ripples polka letterbox noiseField
    `,
    backdropPatterns,
    backdropPlanes,
    backdropScreens,
    backdropLights,
  ),
  cam: inOrder(
    `
    pullOut panL panR tiltUp dutch handheld beatPunch whipIn crashZoom bounce roll driftDiag shakeHard
    dollyIn stepZoom
    `,
    camTravels,
    camJolts,
  ),
  fx: inOrder(
    `
    panelWipe irisTrans doors blindsTrans smear vhsRoll trackingNoise mirrorFlash strobe posterize
    hueShift tileShift filmBurn blackFrame whiteFrame gridRepeat waveWarp pixelDrift zoomPunch
    lightSweep crtOff splitSlide
    `,
    effectCovers,
    effectFrames,
    effectGlitches,
    effectLightAndColour,
  ),
}
