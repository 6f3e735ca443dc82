import { inOrder, type Pack } from '../pack'

export const movingLayouts: Pack = {
  name: 'layoutsB',
  layout: inOrder(`
    (rain hanging orbit tunnel wordCloud bounceLine elastic crossBands stickerBomb neon keycaps bubbles
    slotMachine flipBoard credits zoomRepeat splitHalves columnsBig circleWords dotMatrix depthStack
    typeSpecimen kanjiFocus halfVertical curtain equalizer tape)
  `),
}
