import type { DrawEnv, TextItem } from '../../contract'
import { faceCache, painted } from '../../kit'
import { measure } from '../../text'

/** Where a text has ink: an alpha for every pixel of a small print of it, whose middle is the text's. */
export interface InkMap {
  w: number
  h: number
  /** Row by row, 0 to 255. */
  alpha: Uint8Array
}

const maps = faceCache<InkMap>('ink maps', 40)

/**
 * Prints a small text and reads it. `sheetFor` gives the sheet's width or height for the text's, in whole
 * pixels. Each is made once, and kept.
 */
export const inkMap = (
  env: DrawEnv,
  it: Pick<TextItem, 'text' | 'font' | 'size' | 'track' | 'lead' | 'stroke'>,
  sheetFor: (length: number) => number,
): InkMap => {
  const { text, font, size, track, lead, stroke } = it
  const key = [text, font, size, track, lead, stroke, env.plan.typeset].join('|')
  return maps.getOrMake(key, () => {
    const print = { ...it, color: '#FFFFFF', noWeight: true }
    const { w: wide, h: high } = measure({ ...print, x: 0, y: 0 })
    const [w, h] = [sheetFor(wide), sheetFor(high)]
    const sheet = painted(w, h, (ctx) => {
      const plain = { ctx, scale: 1, pass: 'main', hideText: false, glyphLog: null } as const
      env.derive(plain).draw({ ...print, x: w / 2, y: h / 2 })
    })
    const { data } = sheet.getContext('2d')!.getImageData(0, 0, w, h)
    return { w, h, alpha: Uint8Array.from({ length: w * h }, (_, i) => data[4 * i + 3]) }
  })
}
