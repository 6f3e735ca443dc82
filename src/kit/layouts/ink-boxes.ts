import type { FontKey } from '../../contract'
import { fontCSS, textMetrics } from '../../fonts'
import { faceCache } from './face-caches'

interface InkBox {
  l: number
  r: number
  t: number
  b: number
}

const boxes = faceCache<InkBox>(40)

/**
 * How far a character's ink reaches from where it is set, in em: left and up are negative. For marks whose
 * ink lies off the middle of their body.
 */
export const inkBox = (font: FontKey, ch: string): InkBox =>
  boxes.getOrMake(`${font}|${ch}`, () => {
    const ink = textMetrics(fontCSS(font, 100), ch)
    return {
      l: -ink.actualBoundingBoxLeft / 100,
      r: ink.actualBoundingBoxRight / 100,
      t: -ink.actualBoundingBoxAscent / 100,
      b: ink.actualBoundingBoxDescent / 100,
    }
  })
