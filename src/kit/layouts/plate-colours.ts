/** The colours of plates, tags and keys that a layout sets its lyric on, and of the text on them. */
import type { DrawEnv, Scheme } from '../../contract'
import { contrast, lum } from '../../core'
import { best, firstOK } from '../tones'

/** Of these colours the one that stands out most on a plate; near-black or white where none reads. */
export const readableOn = (plate: string, colours: (string | undefined)[], least: number): string => {
  const found = best(colours, plate)
  if (contrast(found, plate) >= least) return found
  return lum(plate) > 0.5 ? '#111111' : '#FFFFFF'
}

/** The same among the scheme's colours. */
export const textOnPlate = (plate: string, { bg, fg, ink, accent, sub }: Scheme, least = 2.4): string =>
  readableOn(plate, [bg, fg, ink, accent, sub], least)

/** The same for a picture of two tones: the ground's colour or the lyric's. */
export const textOnPlateTwoTone = (plate: string, { bg, fg }: Scheme): string =>
  readableOn(plate, [bg, fg], 2.4)

/**
 * The first of the wanted colours that stands out from the ground, or from a plate; else the lyric's or the
 * ground's.
 */
export const plateCol = (
  wanted: (string | undefined)[],
  { bg, fg }: Scheme,
  against = bg,
  least = 1.6,
): string => firstOK(wanted, (c) => contrast(c, against) >= least, best([fg, bg], against))

/** The environment for lyric on a plate, whose colour treatments and motion then take for the ground. */
export const withGround = (env: DrawEnv, plate: string, text: string): DrawEnv =>
  env.derive({ sc: { ...env.sc, bg: plate, fg: text, ink: text } })

/** The lighter and the darker of the ground and the lyric. */
export const lightOf = ({ bg, fg }: Scheme): string => (lum(fg) > lum(bg) ? fg : bg)
export const darkOf = ({ bg, fg }: Scheme): string => (lum(fg) > lum(bg) ? bg : fg)
