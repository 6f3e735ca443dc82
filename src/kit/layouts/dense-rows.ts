/**
 * Rows of small type in great numbers: pages, crawls, text along an edge. A row is one call to the surface.
 */
import type { DrawEnv, FontKey, TextItem } from '../../contract'
import { saved } from '../../core'
import { fontCSS, textMetrics } from '../../fonts'
import { faceCache } from './face-caches'

const widths = faceCache<number>(400)

/** How wide a row comes out, without letter spacing. The surface draws some pairs of characters together. */
export const rowW = (text: string, font: FontKey | undefined, size: number): number =>
  size * widths.getOrMake(`${font}|${text}`, () => textMetrics(fontCSS(font, 100), text).width / 100)

/** How far a row that repeats `unit` moves until it looks the same again. */
export const rowPeriod = (unit: string, font: FontKey | undefined, size: number, track = 0): number =>
  rowW(unit.repeat(3), font, size) - rowW(unit.repeat(2), font, size) + [...unit].length * track * size

type Row = Pick<TextItem, 'text' | 'font' | 'size' | 'x' | 'y' | 'track' | 'color' | 'alpha' | 'align'>

/** A row in the main pass, set plainly: no typesetting. Letter spacing follows its last glyph too. */
export const fastRow = (env: DrawEnv, row: Row): void => {
  const { ctx, pass } = env
  const { text, font, size, x, y, track = 0, color = '#fff', alpha = 1, align = 'left' } = row
  if (pass !== 'main' || !(alpha > 0.01) || !text) return
  if (!('letterSpacing' in ctx)) {
    env.draw({ ...row, align, ghost: false })
    return
  }
  saved(ctx, () => {
    ctx.font = fontCSS(font, size)
    ctx.letterSpacing = `${(track * size).toFixed(2)}px`
    ctx.textAlign = align
    ctx.textBaseline = 'middle'
    ctx.fillStyle = color
    ctx.globalAlpha = alpha
    ctx.fillText(text, x, y)
  })
}
