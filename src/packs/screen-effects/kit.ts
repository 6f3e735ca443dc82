import type { Scheme } from '../../contract'
import { toHsl } from '../../core'
import { darkest, effectsOf } from '../../kit'

export const effect = effectsOf(9127)

/** Colours by how much of a colour they are, the strongest first: neither grey nor near black or white. */
const byStrength = (colours: string[], middle: number, least: number, loss: number) =>
  colours
    .map((colour) => {
      const [hue, s, l] = toHsl(colour)
      return { colour, hue, strength: s * (1 - loss * Math.abs(l - middle)) }
    })
    .filter(({ strength }) => strength > least)
    .sort((a, b) => b.strength - a.strength)

/** The scheme's most colourful colour; a bright blue where all is grey. */
export const vivid = ({ accent, accent2, ghostA, ghostB, fg }: Scheme): string =>
  byStrength([accent, accent2, ghostA, ghostB, fg], 0.55, 0.18, 1.1)[0]?.colour ?? '#4FB8FF'

const apart = (a: number, b: number) => Math.min(Math.abs(a - b), 360 - Math.abs(a - b))

/** Two hues of the scheme that differ clearly, for a picture of two tones. */
export const huePair = ({ accent, accent2, ghostA, ghostB, fg, bg }: Scheme): [number, number] => {
  const [first, ...others] = byStrength([accent, accent2, ghostA, ghostB, fg, bg], 0.5, 0.15, 1.2)
  if (!first) return [330, 195]
  return [first.hue, others.find(({ hue }) => apart(hue, first.hue) > 50)?.hue ?? first.hue + 170]
}

/** The colour of drawn lines: white on a dark ground, the scheme's darkest on a light one. */
export const inkCol = ({ fg, ink }: Scheme, dark: boolean): string =>
  dark ? '#FFFFFF' : darkest(fg, ink, '#111111')
