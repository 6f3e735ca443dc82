/*
 * Gathers the layouts of this folder's modules into one pack. Each module is imported whole, as a
 * namespace, so that its exports arrive under their own names, and a single written list beside
 * them gives the order. One module can supply several layouts.
 */
import { inOrder, type Pack } from '../pack'
import * as bookshelf from './bookshelf'
import * as calendars from './calendars'
import * as clapperboard from './clapperboard'
import * as fortuneSlip from './fortune-slip'
import * as hangingScroll from './hanging-scroll'
import * as headlineDeck from './headline-deck'
import * as hungInTheWind from './hung-in-the-wind'
import * as labelsAndTags from './labels-and-tags'
import * as letterPaper from './letter-paper'
import * as magazine from './magazine'
import * as newspaper from './newspaper'
import * as numberedParts from './numbered-parts'
import * as paperScreen from './paper-screen'
import * as photosAndNotes from './photos-and-notes'
import * as playingCards from './playing-cards'
import * as post from './post'
import * as poster from './poster'
import * as proofSheet from './proof-sheet'
import * as railway from './railway'
import * as ransomNote from './ransom-note'
import * as recordsAndTapes from './records-and-tapes'
import * as referencePages from './reference-pages'
import * as swissGrid from './swiss-grid'
import * as wishPlaque from './wish-plaque'

/**
 * The words in the string are export names, not the layouts' Japanese `name` fields: `chochin`,
 * `noren` and `tanzaku` all come from `hungInTheWind`. Their order is independent of the modules'
 * order below, for `routeMap` and `stationSign` stand between `chochin` and `noren`. Being text,
 * the list doesn't follow when an export is renamed, so change both together.
 */
export const printLayouts: Pack = {
  name: 'layoutsC',
  layout: inOrder(
    `
    magazine headlineDeck contents footnote proofread numbered poster swissGrid dictionary ema ransom
    newspaper vinyl cassette
    bookSpine polaroid stampSheet postcard letterPaper calendar chochin
    routeMap stationSign noren tanzaku omikuji kakejiku shoji clapper warningLabel priceTag nameTag
    stickyNotes karuta
    `,
    bookshelf,
    calendars,
    clapperboard,
    fortuneSlip,
    hangingScroll,
    headlineDeck,
    hungInTheWind,
    labelsAndTags,
    letterPaper,
    magazine,
    newspaper,
    numberedParts,
    paperScreen,
    photosAndNotes,
    playingCards,
    post,
    poster,
    proofSheet,
    railway,
    ransomNote,
    recordsAndTapes,
    referencePages,
    swissGrid,
    wishPlaque,
  ),
}
