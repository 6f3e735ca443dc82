import { gloss, type } from './annotated'
import { mixed, ring, scatter, wave } from './glyph-placement'
import { labels } from './labels'
import { circle, diag, pill } from './plates'
import { condensed, marquee, stack, tile, vcols } from './repetition'
import { center, huge } from './single-block'
import { interlude, title } from './title-and-interlude'

/** In pick order. */
export const coreLayouts = {
  center,
  mixed,
  vcols,
  marquee,
  tile,
  scatter,
  ring,
  wave,
  huge,
  labels,
  condensed,
  gloss,
  type,
  diag,
  circle,
  stack,
  pill,
  title,
  interlude,
}
