import { inOrder, type Pack } from '../pack'

export const screenEffects: Pack = {
  name: 'fxB',
  fx: inOrder(`
    (bloomFlash bulge pixelSort interlace macroBlock halftone duotone ditherBit rotateSnap echoFrames
    kaleido bandInvert lightRays anamorphic heartbeat tvStatic dustScratches filmAdvance perspectiveTilt
    ripple focusLines speedLines starGlint colorBars zoomStutter negativeRing edgeDetect shatter
    snapshot squash scanBar)
  `),
}
