import { inOrder, type Pack } from '../pack'
import * as headlines from './headlines'
import * as magazine from './magazine'
import * as newspaper from './newspaper'
import * as numberedParts from './numbered-parts'
import * as proofSheet from './proof-sheet'
import * as referencePages from './reference-pages'
import * as scrapsAndPlaques from './scraps-and-plaques'

export const printLayouts: Pack = {
  name: 'layoutsC',
  layout: inOrder(
    `
    magazine headlineDeck contents footnote proofread numbered poster swissGrid dictionary ema ransom
    newspaper (vinyl cassette)
    (bookSpine polaroid stampSheet postcard letterPaper calendar chochin
    routeMap stationSign noren tanzaku omikuji kakejiku shoji clapper warningLabel priceTag nameTag
    stickyNotes karuta)
    `,
    headlines,
    magazine,
    newspaper,
    numberedParts,
    proofSheet,
    referencePages,
    scrapsAndPlaques,
  ),
}
