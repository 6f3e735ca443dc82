/*
 * Gathers the layouts of the sibling modules into one pack, handing `inOrder` a written list of
 * names along with the modules that export them.
 */
import { inOrder, type Pack } from '../pack'
import * as aroundTheLyric from './around-the-lyric'
import * as copiesInDepth from './copies-in-depth'
import * as fallingGlyphs from './falling-glyphs'
import * as keysAndBubbles from './keys-and-bubbles'
import * as litSigns from './lit-signs'
import * as mixedSettings from './mixed-settings'
import * as partingHalves from './parting-halves'
import * as reelsAndFlaps from './reels-and-flaps'
import * as tapesAndStickers from './tapes-and-stickers'
import * as toTheBeat from './to-the-beat'
import * as wordsAround from './words-around'

/**
 * The list uses export names, not the `name` a layout carries: `neon` and `dotMatrix` both come
 * from `litSigns` yet stand far apart, so the sequence here is independent of how layouts are
 * grouped into modules. Renaming an export means changing its entry too.
 */
export const movingLayouts: Pack = {
  name: 'layoutsB',
  layout: inOrder(
    `
    rain hanging orbit tunnel wordCloud bounceLine elastic crossBands stickerBomb neon keycaps bubbles
    slotMachine flipBoard credits zoomRepeat splitHalves columnsBig circleWords dotMatrix depthStack
    typeSpecimen kanjiFocus halfVertical curtain equalizer tape
    `,
    fallingGlyphs,
    aroundTheLyric,
    toTheBeat,
    wordsAround,
    copiesInDepth,
    partingHalves,
    mixedSettings,
    litSigns,
    reelsAndFlaps,
    keysAndBubbles,
    tapesAndStickers,
  ),
}
