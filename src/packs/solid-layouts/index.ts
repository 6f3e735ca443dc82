/*
 * Gathers the layouts that the sibling modules export into one pack, by handing `inOrder` a
 * written list of names together with the modules' whole namespaces.
 */
import { inOrder, type Pack } from '../pack'
import * as balloons from './balloons'
import * as brokenSignal from './broken-signal'
import * as cardsAndFolds from './cards-and-folds'
import * as cloth from './cloth'
import * as comicBurst from './comic-burst'
import * as foldedPaper from './folded-paper'
import * as heapsAndBlocks from './heaps-and-blocks'
import * as hugeLetters from './huge-letters'
import * as letterGrids from './letter-grids'
import * as lightAndGlass from './light-and-glass'
import * as pendulum from './pendulum'
import * as signs from './signs'
import * as speechBalloons from './speech-balloons'
import * as stencil from './stencil'
import * as toyLetters from './toy-letters'
import * as toys from './toys'
import * as turningSolids from './turning-solids'
import * as wall from './wall'
import * as zip from './zip'

/**
 * The words in the string match export names, not the layouts' own `name` fields: `crossword` and
 * `wordSearch` are constants of ./letter-grids, so renaming one there means changing its word here
 * too. The list doesn't follow the order of the arguments, where `letterGrids` comes last. A
 * namespace carries whatever its module exports, so a helper exported beside a layout reaches
 * `inOrder` as well.
 */
export const solidLayouts: Pack = {
  name: 'layoutsD',
  layout: inOrder(
    `
    cube cylinder flipCards accordion flag ribbon pendulum pile blocks balloons magnets tiles bulbs
    ledScroll billboard crowdBubbles crossword wordSearch puzzle shadowPlay kaleido dominoes burst fisheye
    wall origami zipper sliceStack glitchGrid mosaicTiles maskReveal contour halftoneBig stencil
    `,
    cardsAndFolds,
    cloth,
    pendulum,
    heapsAndBlocks,
    balloons,
    speechBalloons,
    toyLetters,
    signs,
    turningSolids,
    zip,
    comicBurst,
    foldedPaper,
    hugeLetters,
    brokenSignal,
    wall,
    stencil,
    lightAndGlass,
    toys,
    letterGrids,
  ),
}
