import type { Ctx } from '../contract'
import { mk } from '../core'

/** Chromium keeps every text that was measured on a surface for as long as that lives. */
const USES = 256

let pen: Ctx
let uses = 0

/** Measures text in a CSS font, set about its middle as glyphs are drawn. */
export const textMetrics = (font: string, text: string): TextMetrics => {
  if (uses++ % USES === 0) {
    pen = mk(1, 1).getContext('2d')!
    pen.textAlign = 'center'
    pen.textBaseline = 'middle'
  }
  pen.font = font
  return pen.measureText(text)
}
