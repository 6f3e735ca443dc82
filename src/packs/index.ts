import { accents } from './accents'
import { backdropsAndCameras } from './backdrops-and-cameras'
import { editorialLayouts } from './editorial-layouts'
import { entrances } from './entrances'
import { exitsAndHolds } from './exits-and-holds'
import { horror } from './horror'
import { kinetic } from './kinetic'
import { looks } from './looks'
import { materialEntrances } from './material-entrances'
import { materialExitsAndHolds } from './material-exits-and-holds'
import { motifAccents } from './motif-accents'
import { movingLayouts } from './moving-layouts'
import type { Pack } from './pack'
import { printLayouts } from './print-layouts'
import { screenEffects } from './screen-effects'
import { solidLayouts } from './solid-layouts'
import { styles } from './styles'
import { treatmentsAndTransitions } from './treatments-and-transitions'
import { typographic } from './typographic'

/** In load order, which is part of every plan: by name. */
export const PACKS: Pack[] = [
  backdropsAndCameras,
  accents,
  motifAccents,
  entrances,
  materialEntrances,
  materialExitsAndHolds,
  exitsAndHolds,
  screenEffects,
  horror,
  kinetic,
  editorialLayouts,
  movingLayouts,
  printLayouts,
  solidLayouts,
  looks,
  styles,
  treatmentsAndTransitions,
  typographic,
]
