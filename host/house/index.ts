/*
 * Gathers the layouts, exits and backdrops of the neighbouring modules into one pack. Each list
 * spells out exports by their identifiers, and the modules that hold them follow as further
 * arguments.
 */
import { inOrder, type Pack } from '../../src/packs/pack'
import * as light from './backdrops-of-light'
import * as lines from './backdrops-of-lines'
import * as paperAndSilk from './backdrops-of-paper-and-silk'
import * as water from './backdrops-of-water'
import * as exits from './exits'
import * as layoutsInParts from './layouts-in-parts'
import * as layoutsInTwoTones from './layouts-in-two-tones'
import * as layoutsOfTheSong from './layouts-of-the-song'
import * as layoutsOnCards from './layouts-on-cards'
import * as layoutsOnLines from './layouts-on-lines'
import * as layoutsThatCount from './layouts-that-count'

/**
 * A name here has to match its export letter for letter. The lists cut across the modules:
 * svCenterline, svDialogue and svPosterStack share one module, yet stand apart.
 */
export const house: Pack = {
  name: 'sorvane',
  layout: inOrder(
    `
    svScrollTrio svStaff svLinerNote svTimeline svHorizon svCenterline svDial svDialogue svSlide
    svTiltCard svSpotDisc svPosterStack svGlassPanel svDuoSplit
    `,
    layoutsInParts,
    layoutsInTwoTones,
    layoutsOfTheSong,
    layoutsOnCards,
    layoutsOnLines,
    layoutsThatCount,
  ),
  exit: inOrder('svTapeStop svNoteRise', exits),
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
