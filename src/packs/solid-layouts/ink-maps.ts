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
 * Prints a text `em` pixels a glyph, with `margin` pixels around it, and reads it. Each is made once, and
 * kept.
 */
export const inkMap = (
  env: DrawEnv,
  it: Pick<TextItem, 'text' | 'font' | 'track' | 'lead'>,
  em: number,
  margin: number,
): InkMap => {
  const { text, font, track, lead } = it
  const key = [text, font, track, lead, em, margin, env.plan.typeset].join('|')
  return maps.getOrMake(key, () => {
    const print = { text, font, track, lead, size: em, color: '#FFFFFF', noWeight: true }
    const { w: wide, h: high } = measure({ ...print, x: 0, y: 0 })
    const [w, h] = [Math.ceil(wide) + 2 * margin, Math.ceil(high) + 2 * margin]
    const sheet = painted(w, h, (ctx) => {
      const plain = { ctx, scale: 1, pass: 'main', hideText: false, glyphLog: null } as const
      env.derive(plain).draw({ ...print, x: w / 2, y: h / 2 })
    })
    const { data } = sheet.getContext('2d')!.getImageData(0, 0, w, h)
    return { w, h, alpha: Uint8Array.from({ length: w * h }, (_, i) => data[4 * i + 3]) }
  })
}
