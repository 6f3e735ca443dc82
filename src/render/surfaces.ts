import type { FrameRenderer } from '../contract'
import { mk, shrink } from '../core'
import { makeGrain } from './paper-and-grain'
import { penOf } from './pixels'

const honoursFilters = () => {
  const ctx = penOf(mk(4, 4))
  if (!('filter' in ctx)) return false
  ctx.filter = 'blur(2px)'
  return ctx.filter === 'blur(2px)'
}

const spare = () => mk(2, 2)

/** The renderer's own pictures. Each is sized when it is used; only `transA` is kept from frame to frame. */
export class Surfaces {
  /** The frame as effects redraw it. */
  readonly scratch = spare()
  /** Small copies of it: for glows and wide blurs, for the mosaic and whoever asks, and for a second one. */
  readonly small = spare()
  readonly tiny = spare()
  readonly small2 = spare()
  /** The lyric and its accents, while a camera blurs them. */
  readonly camLayer = spare()
  /** What a transition goes from and to, and a spare one for it. */
  readonly transA = spare()
  readonly transB = spare()
  readonly transC = spare()
  /** Where a morph's glyphs are read off. */
  readonly morphCv = spare()
  /** Transparent output: the frame before an effect, and how much of it may stay after. */
  readonly guardP = spare()
  readonly guardM = spare()

  /** Four tiles, taken in turn. */
  readonly grain = makeGrain()

  /** Blur and colour filters work here. */
  readonly filterOK = honoursFilters()

  /** Gives the pixels back, for good. */
  dispose(): void {
    for (const held of Object.values(this).flat()) {
      if (held instanceof HTMLCanvasElement) shrink(held)
    }
  }
}

/** What the steps of a frame draw with. */
export type Stage = Surfaces & FrameRenderer
