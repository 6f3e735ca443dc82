/** Rows of small type in great numbers: pages, crawls, text along an edge. A row is one call to the surface. */
import type { DrawEnv, FontKey, TextItem } from '../contract'
import { saved } from '../core'
import { fontCSS, metrics } from '../fonts'

/** How wide a row comes out, without letter spacing. */
export const rowW = (text: string, font: FontKey | undefined, size: number): number => {
  let em = 0
  for (const ch of text) em += metrics.adv(font, ch)
  return em * size
}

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
