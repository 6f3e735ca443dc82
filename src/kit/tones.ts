import type { Scheme } from '../contract'
import { contrast, fitContrast, lum, mix } from '../core'

type Colour = string | undefined

const present = (colours: readonly Colour[]): string[] => colours.filter((c): c is string => !!c)

/** A dark ground. Yellow, pink and other mid-light ones count as light. */
export const isDark = (ground: string): boolean => lum(ground) < 0.45

/** The ground with a little of the lyric's colour in it, or of the accent's. */
export const layC = ({ bg, fg }: Scheme, k: number): string => mix(bg, fg, k)
export const tintC = ({ bg, accent }: Scheme, k: number): string => mix(bg, accent, k)

/** The lightest and the darkest of some colours; the first of those that are alike. */
export const lightest = (...colours: string[]): string => colours.reduce((a, b) => (lum(b) > lum(a) ? b : a))
export const darkest = (...colours: string[]): string => colours.reduce((a, b) => (lum(b) < lum(a) ? b : a))

/** The first colour that passes the test. */
export const firstOK = (colours: readonly Colour[], test: (c: string) => boolean, fallback: string): string =>
  present(colours).find(test) ?? fallback

/** The colour that stands out most against another; the earlier one of two alike. */
export const best = (colours: readonly Colour[], against: string): string =>
  present(colours).reduce((a, b) => (contrast(b, against) > contrast(a, against) ? b : a))

/** Those that can be told from the ground, each once, by the contrast `least`. */
export const distinct = (colours: readonly Colour[], ground: string, least = 1.25): string[] => {
  const found = new Map<string, string>()
  for (const c of present(colours)) {
    const name = c.toUpperCase()
    if (!found.has(name) && contrast(c, ground) >= least) found.set(name, c)
  }
  return [...found.values()]
}

/** The scheme's colours that can be told from its ground, the accent first; at least one. */
export const hues = ({ bg, fg, accent, accent2, ghostA, ghostB }: Scheme): string[] => {
  const found = distinct([accent, accent2, ghostA, ghostB, fg], bg)
  return found.length ? found : [fg]
}

/** A tone lighter than the ground, for what shines on it. */
export const glowOf = ({ bg, fg, accent, accent2, ghostA, ghostB }: Scheme): string =>
  firstOK([accent, accent2, ghostA, ghostB, fg], (c) => lum(c) > lum(bg) + 0.25, fg)

/** What shines on any ground: white where it still shows, else a touch of the accent on paper. */
export const lightOn = (sc: Scheme): string => {
  if (isDark(sc.bg)) return glowOf(sc)
  return lum(sc.bg) < 0.78 ? '#FFFFFF' : mix(sc.accent, '#FFFFFF', 0.2)
}

/** An accent that differs from the text's colour and reads on the ground. */
export const accentFor = (sc: Scheme, text: string, min = 1.6): string => {
  const { bg, accent, accent2, ghostA, ghostB } = sc
  return firstOK(
    [accent, accent2, ghostA, ghostB],
    (c) => contrast(c, text) >= min && contrast(c, bg) >= 1.5,
    fitContrast(accent, text, min + 0.3),
  )
}

/** The colour of text on a shape of the colour `plate`: the wanted one where it reads. */
export const textOn = (plate: string, wanted: string, { bg, fg, ink }: Scheme): string =>
  contrast(wanted, plate) >= 3 ? wanted : best([bg, fg, ink, '#111111', '#FFFFFF'], plate)

/** The colour of marks beside the text: an accent where it shows, else the text's own. */
export const markCol = ({ bg, accent, accent2 }: Scheme, text: string): string =>
  firstOK([accent, accent2, text], (c) => contrast(c, bg) >= 2, text)

/** The accent where it shows on the ground, else the lyric's colour. */
export const accentOn = ({ bg, fg, accent }: Scheme, least = 1.8): string =>
  contrast(accent, bg) >= least ? accent : fg
