/*
 * Gathers the treatments and transitions of the sibling modules into one pack. Each module is
 * imported as a namespace, so its exports arrive under their own identifiers, and `inOrder` gets
 * these along with a written list of names.
 */
import { inOrder, type Pack } from '../pack'
import * as transBlends from './trans-blends'
import * as transMoves from './trans-moves'
import * as transOpenings from './trans-openings'
import * as transPieces from './trans-pieces'
import * as treatAlongTheLine from './treat-along-the-line'
import * as treatCopies from './treat-copies'
import * as treatFills from './treat-fills'
import * as treatMarks from './treat-marks'
import * as treatSetting from './treat-setting'
import * as treatSlices from './treat-slices'
import * as treatStrokes from './treat-strokes'

/**
 * The lists use export identifiers, not the Japanese `name` inside each entry, so renaming an
 * export means changing its list too. Their order cuts across modules: `spinOut` from `transMoves`
 * follows `blockDissolve` from `transPieces`.
 */
export const treatmentsAndTransitions: Pack = {
  name: 'treattrans',
  treat: inOrder(
    `
    neonOutline chrome rainbow glitchSplit shadowStack stencilGap waterline karaoke sizeWave rotateAlt
    baselineShift fauxBold circled bracketsQuote reflection inline sticker gradientSweep kerningWide
    monoGrid outlineOffset toneShadow fadeChars cutShift focusPull spotChar ransom
    `,
    treatAlongTheLine,
    treatCopies,
    treatFills,
    treatMarks,
    treatSetting,
    treatSlices,
    treatStrokes,
  ),
  trans: inOrder(
    `
    wipe diagonalWipe clockWipe irisOpen pushSlide cover uncover zoomThrough doorsOpen blinds checker
    blockDissolve spinOut inkBlob shatterTiles sliceShift cubeTurn flashCross pixelate
    `,
    transOpenings,
    transMoves,
    transPieces,
    transBlends,
  ),
}
