/**
 * Treatments and holds choose their colours for the ground. On a plate, which is often in the accent itself,
 * the letter that they mark would vanish.
 */
import type { GlyphFn, GlyphOp, LyricItem } from '../contract'
import { contrast, mix } from '../core'
import { combineChar } from '../glyphs'

const LEAST_CONTRAST = 2

/** Whether a colour that is to replace a letter's own would be lost on the plate. */
const lostOn = (plate: string, own: string) => {
  const least = Math.min(LEAST_CONTRAST, contrast(own, plate))
  return (colour: string) => contrast(colour, plate) < least
}

/** `op` without a colour that is lost on the plate, and with no more of its tint than leaves the letter seen. */
const readableOp = (op: GlyphOp, own: string, plate: string): GlyphOp => {
  const lost = lostOn(plate, own)
  const color = op.color && lost(op.color) ? undefined : op.color
  if (!op.tint) return { ...op, color }
  let [dye, share] = op.tint
  while (share > 0 && lost(mix(color ?? own, dye, share))) share -= 0.02
  return { ...op, color, tint: share > 0 ? [dye, share] : undefined }
}

/**
 * A letter of two tones would lose half of itself: that half takes the item's colour. Clear stops stay. Not for
 * a glint or a bright edge, which takes too little of the letter to do harm.
 */
export const keepGradientReadable = (it: LyricItem): void => {
  const { gradient, plate, color } = it
  if (!gradient || !plate) return
  const lost = lostOn(plate, color)
  it.gradient = gradient.map((stop, i): [number, string] => {
    const [at, tone] = typeof stop === 'string' ? [i, stop] : stop
    return [at, tone.startsWith('#') && lost(tone) ? color : tone]
  })
}

/** A glyph function, maybe in place of the one that a recipe has given. */
type StandIn = GlyphFn & { given?: GlyphFn }

/** The function that a recipe has added to `charFns`, for one that stands there now. */
export const asGiven = (fn: StandIn): GlyphFn => fn.given ?? fn

/** Marks a function that takes another's place in `charFns`, so that copies can still leave that one out. */
export const standingIn = (fn: GlyphFn, standIn: GlyphFn): GlyphFn =>
  Object.assign(standIn, { given: asGiven(fn) })

/** A letter's plate and its own colour are the item's, unless the `earlier` functions give it others. */
const readableFn = (given: GlyphFn, it: LyricItem, earlier: GlyphFn | null): GlyphFn =>
  standingIn(given, (i, g, n) => {
    const op = given(i, g, n)
    const recolours = op?.color || op?.tint
    if (!recolours || op.plate) return op // a colour that comes with a plate was chosen for it
    const before = earlier?.(i, g, n)
    const plate = before?.plate ?? it.plate
    return plate ? readableOp(op, before?.color ?? it.color, plate) : op
  })

/** Lets `apply` add its glyph functions, and takes from them what would be lost on the plate. */
export const keepingReadable = (it: LyricItem, apply: () => void): void => {
  const { charFns } = it
  const from = charFns.length
  apply()
  if (charFns.length === from) return
  const earlier = combineChar(charFns.slice(0, from))
  for (let k = from; k < charFns.length; k++) charFns[k] = readableFn(charFns[k], it, earlier)
}
