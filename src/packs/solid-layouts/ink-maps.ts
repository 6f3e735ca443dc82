import type { DrawEnv, FontKey, TextItem } from '../../contract'
import { mk } from '../../core'
import { faceCache } from '../../kit'
import { measure } from '../../text'

/** Where a text has ink: an alpha for every pixel of a small print of it, whose middle is the text's. */
interface InkMap {
  w: number
  h: number
  /** Row by row, 0 to 255. */
  alpha: Uint8Array
}

const maps = faceCache<InkMap>(40)

/** A sheet with 8 pixels to spare on either side. */
export const withMargin = (length: number): number => Math.ceil(length) + 16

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
    const ctx = mk(w, h).getContext('2d', { willReadFrequently: true })!
    const plain = { ctx, scale: 1, pass: 'main', hideText: false, glyphLog: null } as const
    env.derive(plain).draw({ ...print, x: w / 2, y: h / 2 })
    const { data } = ctx.getImageData(0, 0, w, h)
    return { w, h, alpha: new Uint8Array(w * h).map((_, i) => data[4 * i + 3]) }
  })
}

/** How long the edges are, in cells, between the inked and the blank ones of a grid. */
export const edgeLength = (w: number, h: number, inked: (x: number, y: number) => boolean): number => {
  let length = 0
  for (let y = 1; y < h; y++) {
    for (let x = 1; x < w; x++) {
      if (inked(x, y) !== inked(x - 1, y)) length++
      if (inked(x, y) !== inked(x, y - 1)) length++
    }
  }
  return length
}

const outlines = faceCache<number>(600)

/**
 * How long a text's outline is when a stroke fattens it, both in em. Where the gaps within its characters
 * close, their edges are lost.
 */
export const outlineLength = (env: DrawEnv, text: string, font: FontKey, stroke: number): number =>
  outlines.getOrMake(`${text}|${font}|${stroke}`, () => {
    const size = 64
    const { w, h, alpha } = inkMap(env, { text, font, size, stroke: stroke * size }, withMargin)
    return edgeLength(w, h, (x, y) => alpha[y * w + x] > 127) / size
  })

/** With less than this of its outline a character is a blot; it is thinned until it has that much again. */
export const BLOT = 0.7
export const LEGIBLE = 0.8

/** The stroke that fattens a glyph, in em: `wanted`, or less for a dense one that would close to a blot. */
export const safeStroke = (env: DrawEnv, ch: string, font: FontKey, wanted: number): number => {
  const whole = outlineLength(env, ch, font, 0)
  const keeps = (stroke: number, share: number) => outlineLength(env, ch, font, stroke) >= share * whole
  if (keeps(wanted, BLOT)) return wanted
  return [0.75, 0.5, 0.25].map((part) => part * wanted).find((stroke) => keeps(stroke, LEGIBLE)) ?? 0
}
