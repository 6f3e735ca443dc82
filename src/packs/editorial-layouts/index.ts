/*
 * Gathers the layouts that the sibling modules export into a single pack: each module comes in as
 * a whole namespace, and `inOrder` gets these together with one list of names.
 */
import { inOrder, type Pack } from '../pack'
import * as bordersAndRulers from './borders-and-rulers'
import * as comicsAndFilm from './comics-and-film'
import * as edgesAndCorners from './edges-and-corners'
import * as framesAndQuotes from './frames-and-quotes'
import * as mirrorsAndAngles from './mirrors-and-angles'
import * as onAir from './on-air'
import * as pages from './pages'
import * as phoneScreens from './phone-screens'
import * as sealsAndTickets from './seals-and-tickets'
import * as squares from './squares'
import * as stepsAndArcs from './steps-and-arcs'

/**
 * The names in the string are the modules' export names, so a renamed export must be renamed here
 * by hand too. Their order is not grouped by module: `frameBox` and `quote` share one, yet stand
 * far apart.
 */
export const editorialLayouts: Pack = {
  name: 'layoutsA',
  layout: inOrder(
    `
    lowerThird corners staircase zigzag arcTop spiral gridCells dropCap justified frameBox bubble subtitleBar
    ticker splitScreen mirror sideways edgeFrame perspective hanko genkou panels filmstrip quote ruler
    searchBar chat notification ticket
    `,
    edgesAndCorners,
    stepsAndArcs,
    squares,
    pages,
    framesAndQuotes,
    bordersAndRulers,
    comicsAndFilm,
    onAir,
    mirrorsAndAngles,
    sealsAndTickets,
    phoneScreens,
  ),
}
