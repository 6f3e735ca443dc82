/*
 * Assembles the typographic pack as a single object, with one list for each kind of effect, from
 * layouts to transitions. Every list pairs a string of export names with the module namespaces
 * that supply them, so the effects themselves stay in their own modules. Only the exits pass
 * through a further wrapper, applied to their list as a whole.
 */
import { leavingNothing } from '../../kit'
import { inOrder, type Pack } from '../pack'
import * as annotatedLines from './annotated-lines'
import * as blocks from './blocks'
import * as cutLines from './cut-lines'
import * as enterAlongLines from './enter-along-lines'
import * as enterGlyphByGlyph from './enter-glyph-by-glyph'
import * as exitAlongLines from './exit-along-lines'
import * as exitGlyphByGlyph from './exit-glyph-by-glyph'
import * as holds from './holds'
import * as keyGlyphs from './key-glyphs'
import * as lineFocus from './line-focus'
import * as manySizes from './many-sizes'
import * as openSpace from './open-space'
import * as partlyHidden from './partly-hidden'
import * as smallPrint from './small-print'
import * as specimens from './specimens'
import * as tablesAndRulers from './tables-and-rulers'
import * as transitions from './transitions'
import * as treatments from './treatments'

/**
 * The names are plain strings that repeat the export names, so renaming an effect in its module
 * means changing it here too. Their sequence is independent of the modules': tyKeyFirst from
 * enterGlyphByGlyph stands before tyLineWipe from enterAlongLines, though the latter namespace is
 * passed first.
 */
export const typographic: Pack = {
  name: 'typo',
  layout: inOrder(
    `
    tyKeySplit tyCropGiant tyCross tyBandHide tyRuby tyBaseline tyScaleSteps tyJustify tyIndexTable
    tySplitType tyErode tyVRuler tyFullTrack tyStatCount tyMargin tyRotBlock tySquare tyLineFocus
    `,
    annotatedLines,
    blocks,
    cutLines,
    keyGlyphs,
    lineFocus,
    manySizes,
    openSpace,
    partlyHidden,
    tablesAndRulers,
  ),
  enter: inOrder(
    'tyKeyFirst tyLineWipe tyZoomOne tyUnderLift tyDotGrow tyBracketOpen tyRetype tyRubyDrop',
    enterAlongLines,
    enterGlyphByGlyph,
  ),
  hold: inOrder('tyKeyPulse tyReadCursor tyOutlineBlink tyTrackStep', holds),
  exit: leavingNothing(
    inOrder(
      'tyStrike tyToDot tyLineFeed tyBracketClose tyToIndex tyKeyLast tyUnderSink tyFoldVert',
      exitAlongLines,
      exitGlyphByGlyph,
    ),
  ),
  decor: inOrder(
    'tyColophon tyRunningHead tyGlyphBody tyTextRule tyTypeScale tyBigPunct',
    smallPrint,
    specimens,
  ),
  treat: inOrder('tyHollowKey tyHeadRules tyHeadBig tyIndexSup', treatments),
  trans: inOrder('tyRuleWipe tyGridCells', transitions),
}
