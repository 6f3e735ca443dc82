import type { FontKey } from '../contract'
import { cache, isWidthless, lasting } from '../core'
import { fontCSS } from './font-description'
import { onLangChange } from './lyric-language'
import { textMetrics } from './text-metrics'

// Asked for every glyph of every layout: the key is one whole number, a block of code points for each font.
const widths = lasting(cache<number, number>(4096))
const blocks = new Map<FontKey | undefined, number>()

const measureAdvance = (font: FontKey | undefined, ch: string): number => {
  if (isWidthless(ch)) return 0
  const width = textMetrics(fontCSS(font, 100), ch).width / 100
  if (!(width > 0)) return ch === ' ' ? 0.3 : 1
  // Broad faces have narrow spaces, in which Latin words would run together.
  return ch === ' ' ? Math.max(width, 0.38 * measureAdvance(font, 'n')) : width
}

/** The advance width in em of one character, a single code point. */
const adv = (font: FontKey | undefined, ch: string): number => {
  let block = blocks.get(font)
  if (block === undefined) {
    block = blocks.size * 0x110000
    blocks.set(font, block)
  }
  const key = block + ch.codePointAt(0)!
  const known = widths.get(key)
  if (known !== undefined) return known
  const width = measureAdvance(font, ch)
  widths.set(key, width)
  return width
}

export const metrics = { adv, clear: () => widths.clear() }
onLangChange(metrics.clear)
