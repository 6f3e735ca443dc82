/*
 * Gathers the entrances of thirteen sibling modules into one pack. Each module is imported as a
 * namespace and handed to `inOrder` together with a list of names.
 */
import { inOrder, type Pack } from '../pack'
import * as falling from './falling'
import * as ink from './ink'
import * as lensesAndFilm from './lenses-and-film'
import * as light from './light'
import * as machines from './machines'
import * as outOfStep from './out-of-step'
import * as paper from './paper'
import * as print from './print'
import * as screens from './screens'
import * as signs from './signs'
import * as springs from './springs'
import * as turning from './turning'
import * as waterAndWind from './water-and-wind'

/**
 * The names in the string are those of exports, such as `rockSettle` in `falling` or `glint` in
 * `light`, so renaming an entrance there means changing its entry here too.
 */
export const materialEntrances: Pack = {
  name: 'enterB',
  enter: inOrder(
    `
    springIn pendulum rollIn slingshot rockSettle bounceBall snapRail fanOpen cylinder shuffle
    stopMotion ripple zipper zoomAlt tiltUp stickerPeel crumple noteUnfold tornJoin splitFlap overexpose
    glint loupe filmFeed backlight lightLeak heatHaze crtOn interlace loadingBar dither odometer
    matrixRain hatchFill brushReveal inkDrop quarters invertBox printRegister echoCount liquidFill
    windBlown strokeOrder clockWipe shadowFirst bubbles tokoroten
    `,
    falling,
    ink,
    lensesAndFilm,
    light,
    machines,
    outOfStep,
    paper,
    print,
    screens,
    signs,
    springs,
    turning,
    waterAndWind,
  ),
}
