import { inOrder, type Pack } from '../../src/packs/pack'
import * as light from './backdrops-of-light'
import * as lines from './backdrops-of-lines'
import * as paperAndSilk from './backdrops-of-paper-and-silk'
import * as water from './backdrops-of-water'

export const house: Pack = {
  name: 'sorvane',
  layout: inOrder(`
    (svScrollTrio svStaff svLinerNote svTimeline svHorizon svCenterline svDial svDialogue svSlide
    svTiltCard svSpotDisc svPosterStack svGlassPanel svDuoSplit)
  `),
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
