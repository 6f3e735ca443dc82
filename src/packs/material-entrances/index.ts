import { inOrder, type Pack } from '../pack'

export const materialEntrances: Pack = {
  name: 'enterB',
  enter: inOrder(`
    (springIn pendulum rollIn slingshot rockSettle bounceBall snapRail fanOpen cylinder shuffle
    stopMotion ripple zipper zoomAlt tiltUp stickerPeel crumple noteUnfold tornJoin splitFlap overexpose
    glint loupe filmFeed backlight lightLeak heatHaze crtOn interlace loadingBar dither odometer
    matrixRain hatchFill brushReveal inkDrop quarters invertBox printRegister echoCount liquidFill
    windBlown strokeOrder clockWipe shadowFirst bubbles tokoroten)
  `),
}
