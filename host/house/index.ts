import { inOrder, type Pack } from '../../src/packs/pack'

export const house: Pack = {
  name: 'sorvane',
  layout: inOrder(`
    (svScrollTrio svStaff svLinerNote svTimeline svHorizon svCenterline svDial svDialogue svSlide
    svTiltCard svSpotDisc svPosterStack svGlassPanel svDuoSplit)
  `),
  exit: inOrder(`
    (svTapeStop svNoteRise)
  `),
  bg: inOrder(`
    (svGrooves svHalftoneWave svBlindLight svPaperHills svFlowLines svOrbits svSunsetSea svGlassOrbs
    svSilk svLanterns svMoonWater svPrism)
  `),
}
