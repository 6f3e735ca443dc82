import { bars, blobs, counter, grid, shapes, stripes } from './back-accents'
import { arrows, barcode, brackets, dots, leaders, rings, slash, sparks, waveform } from './front-accents'

/** In pick order. */
export const coreDecor = {
  brackets,
  rings,
  dots,
  arrows,
  slash,
  sparks,
  leaders,
  waveform,
  barcode,
  grid,
  stripes,
  blobs,
  bars,
  shapes,
  counter,
}
