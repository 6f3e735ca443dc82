/*
 * Gathers the accents of this folder's modules into a single pack for the rest of the program.
 * Each module is imported whole, as a namespace, and handed to inOrder together with one string of
 * accent names.
 */
import { inOrder, type Pack } from '../pack'
import * as badges from './badges-and-counters'
import * as crests from './crests-and-patterns'
import * as panels from './data-panels'
import * as festival from './festival'
import * as garden from './garden'
import * as music from './music'
import * as shapes from './pop-shapes'
import * as printing from './printing'
import * as instruments from './round-the-lyric'
import * as screens from './screens'
import * as skies from './skies'
import * as stationery from './stationery'
import * as water from './water'

/**
 * The words are export names, listed apart from the modules: spectrumRing and musicNotes both come
 * from music yet stand far from each other. Renaming such an export means renaming its word here
 * too.
 */
export const motifAccents: Pack = {
  name: 'decorB',
  decor: inOrder(
    `
    kamon seigaiha asanoha hanabi chochin shimenawa sensu tsukiKumo momiji namiGashira kasumi hexGrid
    spectrumRing dataColumns spinner headingTape glyphLock atomOrbit sonarArcs circuit swatches
    ruledLines registration punchHoles staple paperClip indexTabs vines cloudPuffs starField moonPhases
    sunRays rainRipples bubbles smoke dandelion fireflies memphis zigzagRibbon polkaPatch stripeCircle
    decoCorners halfCircles loopArrows starburst tally cursorClick windowChrome progressBar toggleSwitch
    notifBell likeCounter mediaControls volumeBars musicNotes
    `,
    badges,
    crests,
    panels,
    festival,
    garden,
    music,
    shapes,
    printing,
    instruments,
    screens,
    skies,
    stationery,
    water,
  ),
}
