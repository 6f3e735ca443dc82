import { inOrder, type Pack } from '../pack'
import * as aroundTheLyric from './around-the-lyric'
import * as fallingGlyphs from './falling-glyphs'
import * as litSigns from './lit-signs'
import * as tapesAndStickers from './tapes-and-stickers'
import * as toTheBeat from './to-the-beat'

export const movingLayouts: Pack = {
  name: 'layoutsB',
  layout: inOrder(
    `
    rain hanging orbit tunnel (wordCloud) bounceLine elastic crossBands stickerBomb neon (keycaps bubbles
    slotMachine flipBoard credits zoomRepeat splitHalves columnsBig circleWords) dotMatrix (depthStack
    typeSpecimen kanjiFocus halfVertical curtain) equalizer tape
    `,
    fallingGlyphs,
    aroundTheLyric,
    toTheBeat,
    litSigns,
    tapesAndStickers,
  ),
}
