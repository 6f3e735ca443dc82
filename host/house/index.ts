import { inOrder, type Pack } from '../../src/packs/pack'
import * as light from './backdrops-of-light'
import * as lines from './backdrops-of-lines'
import * as paperAndSilk from './backdrops-of-paper-and-silk'
import * as water from './backdrops-of-water'
import * as layoutsOfTheSong from './layouts-of-the-song'
import * as layoutsOnLines from './layouts-on-lines'

export const house: Pack = {
  name: 'sorvane',
  layout: inOrder(
    `
    svScrollTrio svStaff svLinerNote svTimeline svHorizon (svCenterline svDial svDialogue svSlide
    svTiltCard svSpotDisc svPosterStack svGlassPanel svDuoSplit)
    `,
    layoutsOfTheSong,
    layoutsOnLines,
  ),
  exit: inOrder(`
    (svTapeStop svNoteRise)
  `),
  bg: inOrder(
    `
    svGrooves svHalftoneWave svBlindLight svPaperHills svFlowLines svOrbits svSunsetSea svGlassOrbs
    svSilk svLanterns svMoonWater svPrism
    `,
    light,
    lines,
    paperAndSilk,
    water,
  ),
}
